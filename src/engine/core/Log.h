#pragma once

#include <fmt/core.h>

#include <functional>
#include <string_view>

/// The game's log, written to standard error; safe on any thread. An error means a fault in the
/// program or its content and fails any test or journey that did not expect it. Trouble that comes
/// from outside (no network, a peer's bad packet) is a warning.
namespace Log {

enum class Level { info, warning, error, nothing };

void Write(Level level, std::string_view line);
void WriteFormatted(Level level, fmt::string_view format, fmt::format_args values);

template <class... Values>
void Info(fmt::format_string<Values...> format, Values&&... values) {
  WriteFormatted(Level::info, format, fmt::make_format_args(values...));
}

template <class... Values>
void Warning(fmt::format_string<Values...> format, Values&&... values) {
  WriteFormatted(Level::warning, format, fmt::make_format_args(values...));
}

template <class... Values>
void Error(fmt::format_string<Values...> format, Values&&... values) {
  WriteFormatted(Level::error, format, fmt::make_format_args(values...));
}

/// Lines below this level reach the listeners but are not printed; `nothing` is for this use only.
void SetPrintLevel(Level level);

/// Hears every line for as long as it lives, on the thread that wrote the line.
class Listener {
public:
  explicit Listener(std::function<void(Level, std::string_view)> hear);
  Listener(const Listener&) = delete;
  Listener& operator=(const Listener&) = delete;
  ~Listener();

  const std::function<void(Level, std::string_view)> hear;
};

}  // namespace Log
