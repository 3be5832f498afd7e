/*
 * Hands out shared entries that callers poll, and fills them from a built-in picture, the picture
 * folder or the network, in that order. GetTexture tries the first two at once; if both fail,
 * Update starts a download, and FinishDownload decodes and saves it. Entries stay in the list, so
 * a failed download is not tried again in the same run.
 */
#include "net/web/TextureWWWDownloader.h"

#include <fstream>

#include "engine/render/Texture.h"
#include "engine/services/Device.h"
#include "frame/server/CloudSave_Utils.h"

COMPONENT(TextureWWWDownloader);

namespace {

using Entry = TextureWWWDownloader::DownloadedTexture;

constexpr int kMostDownloads = 3;

void Warn(std::string_view problem, const std::string& url) {
  Log::Warning("TextureWWWDownloader: {} {}", problem, url);
}

/// The name comes from outside, so it gets a folder of its own and may not lead out of it.
std::optional<std::filesystem::path> CacheFile(const std::string& url) {
  const std::string name = TextureWWWDownloader::GetFileName(url);
  // A forward slash cannot occur here, since GetFileName cuts after the last one. The length 2 is
  // needed, or the view would end before the zero byte.
  const bool hasSeparator = name.find_first_of(std::string_view("\\\0", 2)) != name.npos;
  if (name.empty() || name == "." || name == ".." || hasSeparator) return std::nullopt;
  return Device::DataFolder() / "pictures" / name;
}

std::shared_ptr<Texture> LoadBuiltIn(const std::string& url, const std::string& folder) {
  if (folder.empty()) return nullptr;
  const std::string name = TextureWWWDownloader::GetFileName(url);
  // "logo.png" with the folder "clans" loads "clans/logo". A name without a dot is used whole.
  return Texture::Load(folder + "/" + name.substr(0, name.rfind('.')));
}

std::shared_ptr<Texture> LoadCached(const std::string& url) {
  // Without a usable name the path is empty, opening it fails, and the picture is downloaded
  // instead.
  std::ifstream file(CacheFile(url).value_or(""), std::ios::binary);
  if (!file) return nullptr;
  const auto texture = Texture::Decode(std::string(std::istreambuf_iterator<char>(file), {}));
  if (!texture) Warn("Load from cache exception", url);
  return texture;
}

void SaveToCache(const std::string& url, const std::string& bytes) {
  const std::optional<std::filesystem::path> path = CacheFile(url);
  if (!path) return;
  std::error_code shownByTheWrite;
  std::filesystem::create_directories(path->parent_path(), shownByTheWrite);
  std::ofstream file(*path, std::ios::binary);
  // The flush brings out write errors before the stream is tested.
  if (!(file << bytes << std::flush)) Warn("Texture save to cache exception", url);
}

void FinishDownload(Entry& entry) {
  if (entry.request->Succeeded()) {
    entry.texture = Texture::Decode(entry.request->Body());
    if (entry.texture) {
      SaveToCache(entry.filePath, entry.request->Body());
    } else {
      Warn("Texture cast exception", entry.filePath);
    }
  }
  // Dropping the request frees its slot in Update. The entry is done after a failure too, so that
  // callers stop waiting.
  entry.request.reset();
  entry.done = true;
}

}  // namespace

std::shared_ptr<const Entry> TextureWWWDownloader::GetTexture(const std::string& filePath,
                                                              const std::string& resourcesFolder) {
  // Relies on Add running OnCreated, which sets the instance, before the next line uses it.
  if (!instance) Object::Create("TextureWWWDownloader")->Add<TextureWWWDownloader>();
  for (const auto& entry : instance->textures) {
    if (Str::EqualsIgnoreCase(entry->filePath, filePath)) return entry;
  }
  const auto entry = instance->textures.emplace_back(std::make_shared<Entry>());
  entry->filePath = filePath;
  entry->texture = LoadBuiltIn(filePath, resourcesFolder);
  if (!entry->texture) entry->texture = LoadCached(filePath);
  entry->done = entry->texture != nullptr;
  return entry;
}

void TextureWWWDownloader::OnCreated() {
  if (instance) return object->Destroy();
  instance = this;
  object->KeepAcrossScenes();
}

void TextureWWWDownloader::Update() {
  // Entries start in list order, so those under way stand before those waiting. Of five entries
  // three start; once the first finishes, the count is 2 on reaching the fourth, which starts in
  // the same frame.
  int active = 0;
  for (const auto& entry : textures) {
    if (entry->request && entry->request->IsDone()) FinishDownload(*entry);
    if (!entry->done && !entry->request && active < kMostDownloads) {
      entry->request = HttpRequest::Get(CloudSave_Utils::GetUrlWithSecureProtocol(entry->filePath));
    }
    if (entry->request) ++active;
  }
}
