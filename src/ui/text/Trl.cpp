/*
 * Keeps one table of texts that the lookups share, filled from language files when the first of
 * them calls Init. Init drops a stale stored choice, settles the language code, loads English and
 * then the chosen language. Loading a language clears the table, writes the English entries and
 * lets those of the other language replace them. SetLanguage stores a new choice and loads it,
 * while SetDownloadedLanguage also translates the scene. Get gives back a text, and Format fills
 * its placeholders.
 */
#include "ui/text/Trl.h"

#include <utility>

#include "engine/services/Device.h"
#include "engine/services/Prefs.h"
#include "frame/config/DownloadedText.h"
#include "frame/config/GameConfig.h"
#include "frame/platform/Platform.h"
#include "ui/settings/MUI_data.h"
#include "ui/text/MUI_setup_LineBreak.h"
#include "ui/text/Translate.h"

namespace {

constexpr const char* kEnglish = "EN";
constexpr const char* kLastSystemLanguageKey = "LastSystemLanguageID";
/// Downloaded texts could otherwise ask for any amount of padding.
constexpr int kMaxPlaceholderWidth = 1000;

/// From ISO 639 to the game's codes. Thai devices are offered the Malay texts.
constexpr std::pair<std::string_view, std::string_view> kSystemLanguages[] = {
    {"af", "AF"}, {"ar", "AR"}, {"eu", "BS"}, {"be", "BL"}, {"bg", "BG"}, {"ca", "CL"}, {"zh", "CH"}, {"cs", "CZ"},
    {"da", "DN"}, {"nl", "NL"}, {"en", "EN"}, {"et", "ET"}, {"fo", "FA"}, {"fi", "FI"}, {"fr", "FR"}, {"de", "GE"},
    {"el", "GR"}, {"he", "IL"}, {"hu", "HU"}, {"is", "IC"}, {"id", "IN"}, {"it", "IT"}, {"ja", "JP"}, {"ko", "KO"},
    {"lv", "LV"}, {"lt", "LT"}, {"no", "NO"}, {"nb", "NO"}, {"nn", "NO"}, {"pl", "PL"}, {"pt", "PT"}, {"ro", "RO"},
    {"ru", "RU"}, {"sr", "SC"}, {"hr", "SC"}, {"sk", "SK"}, {"sl", "SL"}, {"es", "ES"}, {"sv", "SE"}, {"th", "MA"},
    {"tr", "TR"}, {"uk", "UA"}, {"vi", "VT"}};

struct KeyHash : std::hash<std::string_view> {
  using is_transparent = void;
};
using Texts = std::unordered_map<std::string, std::string, KeyHash, std::equal_to<>>;

Texts data;
std::string current;
bool initialized = false;
std::vector<std::string> tGuide_order;
bool updatedCHangedSystemLanguageID = false;

void Unload() {
  data.clear();
  current.clear();
  initialized = false;
}

void StoreChoice(std::string_view code) {
  Prefs::SetString(GameConfig::languagePlayerProfileKey, code);
  Prefs::Save();
}

// For a text of blanks alone the search gives npos, and npos + 1 wraps to 0, which leaves an empty
// text.
std::string_view TrimEnd(std::string_view text) { return text.substr(0, text.find_last_not_of(" \r") + 1); }

std::string EntryValue(std::string_view afterEquals) {
  if (afterEquals.starts_with(' ')) afterEquals.remove_prefix(1);
  // Trailing spaces go only where the line ends in a carriage return. The value " a^b" becomes a,
  // a line feed and b.
  return Str::Replace(afterEquals.ends_with('\r') ? TrimEnd(afterEquals) : afterEquals, "^", "\n");
}

/// The promotion list overrides its built-in texts on purpose.
bool MayRepeat(std::string_view key) { return key.starts_with("tGamesPromo") || key.starts_with("tGamePromo"); }

/// The value for "number[,width][:format]"; a negative width pads on the right.
std::optional<std::string> FillPlaceholder(std::string_view inside, const std::vector<std::string>& values) {
  const std::vector<std::string> fields = Str::Split(inside.substr(0, inside.find(':')), ',');
  const std::optional<int> index = Str::ParseInt(fields[0]);
  const std::optional<int> width = fields.size() > 1 ? Str::ParseInt(fields[1]) : 0;
  if (fields.size() > 2 || !index || *index < 0 || *index >= std::ssize(values)) return std::nullopt;
  if (!width || *width < -kMaxPlaceholderWidth || *width > kMaxPlaceholderWidth) return std::nullopt;

  const std::string& value = values[*index];
  // For the value 42, a width of 5 puts three spaces before it and -5 puts them after it; a longer
  // value is not cut.
  const std::string padding(std::max(0, std::abs(*width) - Str::Length(value)), ' ');
  return *width < 0 ? value + padding : padding + value;
}

std::vector<std::string> KeysLackedBy(const Texts& lacking, const Texts& having) {
  std::vector<std::string> keys;
  for (const auto& [key, text] : having) {
    if (!lacking.contains(key)) keys.push_back(key);
  }
  std::ranges::sort(keys);
  return keys;
}

}  // namespace

std::string Trl::Get(std::string_view key) {
  Init();
  const auto entry = data.find(key);
  return entry == data.end() ? std::string(key) : entry->second;
}

bool Trl::Has(std::string_view key) {
  Init();
  return data.contains(key);
}

// A text that begins with t but is no key comes back unchanged, as Get returns what it does not
// find.
std::string Trl::Parameter(std::string_view text) { return text.starts_with('t') ? Get(text) : std::string(text); }

std::string Trl::Format(std::string_view format, const std::vector<std::string>& values) {
  std::string result;
  for (size_t i = 0; i < format.size(); ++i) {
    const std::string_view rest = format.substr(i);
    // Skips the first of two equal braces, and the line at the end of the loop writes one: {{0}}
    // gives {0}.
    if (rest.starts_with("{{") || rest.starts_with("}}")) {
      ++i;
    } else if (const size_t end = rest.starts_with('{') ? rest.find('}') : rest.npos; end != rest.npos) {
      if (const auto value = FillPlaceholder(rest.substr(1, end - 1), values)) {
        result += *value;
        i += end;
        continue;
      }
    }
    result += rest.front();
  }
  return result;
}

const std::vector<std::string>& Trl::GetGuide_order() {
  Init();
  return tGuide_order;
}

void Trl::Init() {
  if (initialized) return;
  // Comes before the code is read, because it may delete the stored choice.
  UpdateChangedSystemLanguageID();
  // Read before English is loaded, for from then on current holds EN and would be returned.
  const std::string code = GetCurrentLanguageCode();
  SetLanguage(kEnglish, true, false, true);
  if (code == kEnglish) return;  // No choice yet: it may stand in for a language that is still to be downloaded.
  SetLanguage(code, false, false, false);
  StoreChoice(code);
}

std::string Trl::GetLanguage() {
  Init();
  return current;
}

std::string Trl::GetCurrentLanguageCode() {
  if (!current.empty()) return current;
  const std::string wanted = Prefs::GetString(GameConfig::languagePlayerProfileKey, GetSystemLanguageID());
  return GameConfig::HaveLanguageData(wanted) ? wanted : kEnglish;
}

void Trl::SetLanguage(std::string_view code) {
  // Were the choice stored first, Init could delete it again on finding that the device's language
  // has changed.
  Init();
  StoreChoice(code);
  SetLanguage(code, false, false, false);
}

void Trl::SetLanguage(std::string_view code, bool reportDuplicates, bool setIfIsCurrent, bool initOrder) {
  if (initialized && code == current && !setIfIsCurrent) return;
  // Set even when no data is found, so that later lookups do not try to load again.
  initialized = true;
  const std::string text = GameConfig::GetLanguageData(std::string(code));
  if (text.empty()) return Log::Info("Trl.SetLanguage {} no langauge data -> not changing", code);

  current = code;
  MUI_data::lineBreakCH = MUI_setup_LineBreak::dontRemoveLineBreaks = current == "CH" || current == "KO";
  data.clear();
  if (code != kEnglish) SetLanguageFromText(GameConfig::GetLanguageData(kEnglish), false, false);
  SetLanguageFromText(text, reportDuplicates, initOrder);
}

void Trl::SetDownloadedLanguage(std::string_view code, bool setInPrefs) {
  // English is loaded with initOrder for the guide order, which the second loading leaves alone.
  if (!initialized) SetLanguage(kEnglish, true, false, true);
  if (setInPrefs) StoreChoice(code);
  SetLanguage(code, false, true, false);
  Translate::TranslateAll();
}

void Trl::SetLanguageFromText(std::string_view text, bool reportDuplicates, bool initOrder) {
  text = WithoutByteOrderMark(text);
  if (initOrder) tGuide_order.clear();

  // A line that begins with t starts an entry, or is skipped if it has no equals sign. Lines that
  // begin otherwise continue the entry, less their first character: "tHint=One" and " two" give
  // One, a line feed and two. Empty lines are skipped, so a blank line within a text needs a lone
  // space.
  const std::vector<std::string> lines = Str::Split(Str::Replace(text, Platform::str0xA0, " "), '\n');
  std::string key, value;
  for (size_t number = 0; number < lines.size(); ++number) {
    const std::string_view line = lines[number];
    if (line.empty() || line == "\r" || line.starts_with("//")) continue;
    if (line.starts_with('t')) {
      const size_t equals = line.find('=');
      if (equals == line.npos) continue;
      key = TrimEnd(line.substr(0, equals));
      value = EntryValue(line.substr(equals + 1));
      // Tested before the entry is stored below. A language laid over English repeats its keys, so
      // such loadings pass false.
      if (reportDuplicates && data.contains(key) && !MayRepeat(key)) Log::Error("Trl ERROR: Duplicate Entry: {}", key);
      if (initOrder && key.starts_with("tGuide_")) tGuide_order.push_back(key);
    } else {
      const std::string continuation = Str::Slice(line, 1);
      if (!continuation.empty() && !line.starts_with(' ')) {
        Log::Warning("######################## Error in  entry: {} line: {}", key, number);
      }
      value += '\n' + continuation;
    }
    // Stored after each line, so a continuation updates its entry; of two entries with one key the
    // later stays.
    data[key] = value;
  }
}

std::string Trl::GetSystemLanguageID() {
  const std::string language = Device::Language();
  for (const auto& [iso, code] : kSystemLanguages) {
    if (iso == language) return std::string(code);
  }
  return kEnglish;
}

void Trl::UpdateChangedSystemLanguageID() {
  if (std::exchange(updatedCHangedSystemLanguageID, true)) return;
  const std::string system = GetSystemLanguageID();
  // On the first start nothing is stored yet, the default equals system, and no choice is
  // forgotten.
  const std::string last = Prefs::GetString(kLastSystemLanguageKey, system);
  if (last != system) {
    Prefs::DeleteKey(GameConfig::languagePlayerProfileKey);
    for (const std::string& code : {last, system}) Prefs::DeleteKey("loc" + code + "_syschecked");
  }
  Prefs::SetString(kLastSystemLanguageKey, system);
}

void Trl::Reload() {
  Log::Info("Trl.Reload()");
  // current is kept, so Init, called through GetLanguage, reads the same language afresh.
  initialized = false;
  data.clear();
  SetLanguage(GetLanguage());
}

void Trl::Test(std::string_view code) {
  // Without English beneath it, a language shows what it lacks itself. The table is copied,
  // because the next call clears it.
  const auto loadAlone = [](std::string_view language) {
    Unload();
    SetLanguageFromText(GameConfig::GetLanguageData(std::string(language)), true, language == kEnglish);
    return data;
  };
  const Texts english = loadAlone(kEnglish);
  const Texts tested = loadAlone(code);
  // The next lookup loads the player's language again through Init.
  Unload();

  if (const auto extra = KeysLackedBy(english, tested); !extra.empty()) {
    Log::Info("----------- loc{} - {} extra keys:\n{}\n", code, extra.size(), Str::Join(extra, "\n"));
  }
  if (const auto missing = KeysLackedBy(tested, english); !missing.empty()) {
    std::string entries;
    // A space after each line feed makes the entry fit for a language file, where it marks a
    // continuation.
    for (const std::string& key : missing) entries += key + "=" + Str::Replace(english.at(key), "\n", "\n ") + "\n";
    Log::Info("----------- loc {} - {} missing keys:\n{}\n\n\n----------- Full\n{}", code, missing.size(),
              Str::Join(missing, "\n"), entries);
  }
}
