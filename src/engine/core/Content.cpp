/*
 * Indexes the content folders by lower-case relative path, and answers lookups, listings and reads
 * from that index. It is built on first use. FindFile serves callers that accept a missing file,
 * RequireFile those that must throw. Parsed XML lives in the index entry, so a reference from Xml
 * lasts until a mount replaces that file.
 */
#include "engine/core/Content.h"

#include <fmt/core.h>

#include <filesystem>
#include <fstream>
#include <map>
#include <sstream>

#include "engine/core/Str.h"
#include "engine/scene/Reflection.h"

namespace {

namespace fs = std::filesystem;

struct File {
  std::string path;  ///< As spelt on disk, relative to its mount.
  std::string onDisk;
  std::optional<XmlElement> xml;
};

using FileIndex = std::map<std::string, File>;

void AddFolder(FileIndex& index, const fs::path& folder) {
  std::error_code ignored;
  // Counts the trailing slash too: for "/a/content" it is 11, which leaves "text/x.txt" without a
  // leading slash.
  const size_t prefixLength = (folder / "").string().size();
  // With the error code, a missing folder gives an empty walk instead of an exception.
  for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder, ignored)) {
    if (!entry.is_regular_file()) continue;
    const std::string path = entry.path().string().substr(prefixLength);
    index[Str::ToLower(path)] = {path, entry.path().string()};
  }
}

FileIndex& Index() {
  static FileIndex index = [] {
    fs::path home = fs::read_symlink("/proc/self/exe").parent_path();
    // A program in /usr/bin with no content beside it uses /usr/share/galleonix-game.
    if (!fs::exists(home / "content")) home = home.parent_path() / "share" / "galleonix-game";
    FileIndex found;
    AddFolder(found, home / "content");
    // Added second, so a baked file replaces a content file of the same path.
    AddFolder(found, home / "baked");
    return found;
  }();
  return index;
}

File* FindFile(std::string_view path) {
  const auto found = Index().find(Str::ToLower(path));
  return found == Index().end() ? nullptr : &found->second;
}

File& RequireFile(std::string_view path) {
  if (File* file = FindFile(path)) return *file;
  throw ContentError(fmt::format("the content file {} is missing", path));
}

}  // namespace

void Content::Mount(const std::string& folder) { AddFolder(Index(), folder); }

std::optional<std::string> Content::Locate(std::string_view path) {
  const File* file = FindFile(path);
  return file ? std::optional(file->onDisk) : std::nullopt;
}

bool Content::Exists(std::string_view path) { return FindFile(path); }

std::vector<std::string> Content::List(std::string_view folder, std::string_view suffix) {
  std::string prefix = Str::ToLower(folder);
  // The slash keeps "text" from also matching "textures/".
  if (!prefix.empty() && !prefix.ends_with('/')) prefix += '/';
  std::vector<std::string> paths;
  // The map is sorted, so the keys that share a prefix stand together.
  for (auto file = Index().lower_bound(prefix); file != Index().end() && file->first.starts_with(prefix); ++file) {
    // The suffix is compared with the lower-case key, so it must be lower case itself.
    if (file->first.ends_with(suffix)) paths.push_back(file->second.path);
  }
  return paths;
}

std::string Content::Read(std::string_view path) {
  const std::ifstream stream(RequireFile(path).onDisk, std::ios::binary);
  if (!stream) throw ContentError(fmt::format("the content file {} cannot be read", path));
  std::ostringstream bytes;
  bytes << stream.rdbuf();
  return std::move(bytes).str();
}

const XmlElement& Content::Xml(std::string_view path) {
  File& file = RequireFile(path);
  if (!file.xml) file.xml = XmlElement::Parse(Read(path), "content/" + file.path);
  return *file.xml;
}

std::optional<std::string> Content::TextResource(std::string_view name) {
  const std::string stem = fmt::format("text/{}", name);
  // A .txt file wins over .xml, and either over the folder.
  for (const char* extension : {".txt", ".xml"}) {
    if (Exists(stem + extension)) return Read(stem + extension);
  }
  std::optional<std::string> joined;
  for (const std::string& path : List(stem)) {
    // Set only once a file is found, so a folder without files gives nullopt, not an empty text.
    if (!joined) joined.emplace();
    *joined += Read(path);
    if (!joined->ends_with('\n')) *joined += '\n';
  }
  return joined;
}

std::optional<Color> Content::PaletteColor(std::string_view name) {
  for (const XmlElement& entry : Xml("palette.xml").children) {
    if (entry.Get("name") != name) continue;
    Color color;
    ReadValue(color, entry.Get("value"));
    return color;
  }
  return std::nullopt;
}
