#pragma once

#include "engine/Engine.h"

/// Turns text keys into the texts of the player's language. English is loaded first and the chosen
/// language laid over it, so a missing translation shows in English and an unknown key shows itself.
/// Everything is loaded on first use. Language codes are the game's own ("GE", "CH"), not ISO codes.
class Trl {
public:
  // Looking up.

  static std::string Get(std::string_view key);
  static bool Has(std::string_view key);
  /// Fills "{0}" to "{8}" with texts or integers. A parameter that is itself a key is translated.
  template <class... Parameters>
  static std::string GetFormat(std::string_view key, const Parameters&... parameters) {
    return Format(Get(key), {Parameter(parameters)...});
  }
  /// Fills the numbered placeholders of a text. One that is malformed or has no value stays as written.
  static std::string Format(std::string_view format, const std::vector<std::string>& values);
  /// The "tGuide_" keys in the order of the English text.
  static const std::vector<std::string>& GetGuide_order();

  // Choosing the language.

  static std::string GetLanguage();
  /// The language in use or about to be used; loads nothing.
  static std::string GetCurrentLanguageCode();
  /// Stores the choice and loads the language. Texts on screen follow `Translate::TranslateAll`.
  static void SetLanguage(std::string_view code);
  static void SetLanguage(std::string_view code, bool reportDuplicates, bool setIfIsCurrent, bool initOrder);
  /// Loads a language that has just arrived and translates the scene again.
  static void SetDownloadedLanguage(std::string_view code, bool setInPrefs);
  /// Adds the entries of a language file.
  static void SetLanguageFromText(std::string_view text, bool reportDuplicates, bool initOrder);
  static std::string GetSystemLanguageID();
  /// Forgets the stored choice when the device's language is no longer that of the last start.
  static void UpdateChangedSystemLanguageID();

  // For translators.

  static void Reload();
  /// Logs the keys that a language has beyond English, and those it lacks.
  static void Test(std::string_view code);

private:
  static void Init();
  static std::string Parameter(std::string_view text);
  template <std::integral Number>
  static std::string Parameter(Number number) {
    return std::to_string(number);
  }
};
