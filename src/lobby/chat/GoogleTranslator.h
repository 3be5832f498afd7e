#pragma once

#include "engine/Engine.h"

/// Translates the chat lines of other players into the player's language, through the web service that the
/// configuration names. Without one, or with the option off, lines stay as written. It outlives scenes.
class GoogleTranslator : public Component {
public:
  /// With `ok` false the caller shows the line as it came.
  using Callback = std::function<void(bool ok, const std::string& text)>;

  static constexpr float timeout = 3;  ///< Real seconds.
  static constexpr std::string_view autoPrefix = "[T]";

  static inline Ref<GoogleTranslator> instance;
  /// Negative until the configuration has been read.
  static inline int useAutoTranslate = -1;

  /// Calls back exactly once, at once or later, when the caller may be gone.
  static void Translate(const std::string& fromText, Callback callbackReturn);

private:
  Task AutoTranslateText(std::string fromText, Callback callbackReturn);
};
