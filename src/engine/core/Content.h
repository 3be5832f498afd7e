#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Math.h"
#include "engine/core/Xml.h"

/// The game's files: those in `content/` and, under the same relative paths, those that the bake made
/// from them. Paths use "/" and ignore case.
namespace Content {

/// Adds a folder whose files hide those mounted before. `content` and `baked` beside the program, or
/// under its install prefix, are mounted from the start.
void Mount(const std::string& folder);

/// The file's path on disk, for libraries that read files themselves.
std::optional<std::string> Locate(std::string_view path);
bool Exists(std::string_view path);
/// The paths of all files in and below a folder that end in `suffix`, in name order.
std::vector<std::string> List(std::string_view folder, std::string_view suffix = "");

/// Throws ContentError when the file is missing.
std::string Read(std::string_view path);
/// The root element, parsed once. Throws ContentError when the file is missing or malformed.
const XmlElement& Xml(std::string_view path);
/// A text resource: `text/<name>.txt` or `.xml`, or else the files of the folder `text/<name>/`
/// joined in name order.
std::optional<std::string> TextResource(std::string_view name);

/// A colour of `palette.xml`.
std::optional<Color> PaletteColor(std::string_view name);

}  // namespace Content
