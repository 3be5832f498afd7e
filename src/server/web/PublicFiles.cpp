#include "server/web/PublicFiles.h"

#include <fstream>
#include <set>
#include <sstream>

#include "server/ServerOptions.h"

namespace {

namespace fs = std::filesystem;

/// Nothing when the path does not exist, or leaves the folder by ".." or by a link.
std::optional<fs::path> Resolve(const fs::path& folder, const fs::path& path) {
  std::error_code noFolder, noFile;
  fs::path root = fs::canonical(folder, noFolder), found = fs::canonical(folder / path.relative_path(), noFile);
  if (noFolder || noFile || !found.string().starts_with(root.string() + '/')) return std::nullopt;
  return found;
}

std::string Read(const fs::path& file) {
  std::ostringstream bytes;
  bytes << std::ifstream(file, std::ios::binary).rdbuf();
  return bytes.str();
}

/// "/Galleonix/<store>/locES.txt" is the files of the folder "locES", joined as the game joins them.
std::optional<std::string> ReadBuiltInText(const fs::path& content, const fs::path& path) {
  if (path.parent_path().parent_path() != "/Galleonix" || path.extension() != ".txt") return std::nullopt;
  const std::optional<fs::path> folder = Resolve(content / "text/Localization", path.stem());
  if (!folder || !fs::is_directory(*folder)) return std::nullopt;
  std::string joined;
  for (const fs::path& topic : std::set<fs::path>(fs::directory_iterator(*folder), {})) joined += Read(topic) + '\n';
  return joined;
}

/// "/Galleonix/<store>/name.png" is a picture of the other games, as the bake left it beside the content.
std::optional<std::string> ReadPromoPicture(const fs::path& content, const fs::path& path) {
  if (path.parent_path().parent_path() != "/Galleonix" || path.extension() != ".png") return std::nullopt;
  const std::optional<fs::path> file = Resolve(content.parent_path() / "baked/art/GamesPromo", path.filename());
  return file ? std::optional(Read(*file)) : std::nullopt;
}

}  // namespace

std::optional<std::string> ReadPublicFile(const ServerOptions& options, const std::string& path) {
  if (path.find('\0') != path.npos) return std::nullopt;
  for (const fs::path& folder : {options.data / "files", options.content / "served"}) {
    const auto file = Resolve(folder, path);
    // One that is empty may be about to take this very reply.
    if (file && fs::is_regular_file(*file) && !fs::is_empty(*file)) return Read(*file);
  }
  if (auto picture = ReadPromoPicture(options.content, path)) return picture;
  return ReadBuiltInText(options.content, path);
}
