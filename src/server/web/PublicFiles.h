#pragma once

#include <optional>
#include <string>

struct ServerOptions;

/// The file that a GET of this path is given: the operator's own from `<data>/files`, else the game's
/// from `content/served`, else the configuration or language pack that the game was built with.
std::optional<std::string> ReadPublicFile(const ServerOptions& options, const std::string& path);
