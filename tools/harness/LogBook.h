#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "engine/core/Log.h"
#include "engine/core/Str.h"

/// All that is logged while it lives, and the errors among it that nobody has forgiven yet.
class LogBook {
public:
  bool Has(std::string_view text) const {
    return std::ranges::any_of(lines, [&](const std::string& line) { return Str::Contains(line, text); });
  }
  /// Forgives the errors that contain the text, and tells whether there were any.
  bool Forgive(std::string_view text) {
    return std::erase_if(errors, [&](const std::string& error) { return Str::Contains(error, text); }) > 0;
  }
  const std::vector<std::string>& Errors() const { return errors; }

private:
  std::vector<std::string> lines;
  std::vector<std::string> errors;
  Log::Listener listener{[this](Log::Level level, std::string_view line) {
    lines.emplace_back(line);
    if (level == Log::Level::error) errors.emplace_back(line);
  }};
};
