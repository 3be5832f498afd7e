// The languages that the configuration lists: their built-in texts, their downloads, and the offer
// to switch to the language of the device.

#include <utility>

#include "engine/services/HttpRequest.h"
#include "engine/services/Prefs.h"
#include "frame/config/DownloadedText.h"
#include "frame/config/GameConfig.h"
#include "frame/server/CloudSave_Utils.h"
#include "ui/text/Trl.h"

namespace {

constexpr int kFileNameLength = 9;  // "locFR.txt"
constexpr int kCodeLength = 2;
// The file name, version and language name come before this field. The question takes all the
// words from here on.
constexpr size_t kQuestionField = 3;

// For "FR" this gives "locFR", the same key that StripExtFromLanguageFileName makes from
// "locFR.txt", so DeleteOldDownloads finds what a download stored.
std::string TextKey(const std::string& code) { return GameConfig::languageFilePrefix + code; }
std::string VersionKey(const std::string& code) { return TextKey(code) + "_ver"; }
/// Present once the offer of this language is settled.
std::string OfferedKey(const std::string& code) { return TextKey(code) + "_available"; }
/// Present once this has been seen as the device's language.
std::string SeenKey(const std::string& code) { return TextKey(code) + "_syschecked"; }

// Only the presence of the key matters, so an existing mark is left alone and costs no save.
void Mark(const std::string& key) {
  if (Prefs::HasKey(key)) return;
  Prefs::SetInt(key, 1);
  Prefs::Save();
}

std::optional<std::string> BuiltInText(const std::string& name) {
  return Content::TextResource(GameConfig::languageLocalizationDir + "/" + name);
}

// Splits one "loc" value at its spaces. "locPT.txt 1.2 Portugues_BR Mudar o idioma?" gives the
// code "PT", the version "1.2", the name "Portugues BR" and the question "Mudar o idioma?". An
// underscore stands for a space in the name, which must stay a single word.
std::optional<LocalizationInfo> ReadLanguageEntry(const std::string& value) {
  const std::vector<std::string> fields = Str::Words(value, " ");
  if (fields.size() <= kQuestionField) {
    Log::Error("GetLocalizationsInfo - not enough params in GameConfig loc={}", value);
    return std::nullopt;
  }
  // The code is cut out by position, two characters after the prefix, so a name of another length
  // is refused.
  if (Str::Length(fields[0]) != kFileNameLength) {
    Log::Error("GetLocalizationsInfo - invalid file name length in GameConfig loc={}", value);
    return std::nullopt;
  }
  return LocalizationInfo{.fileName = fields[0],
                          .languageCode = Str::Slice(fields[0], GameConfig::languageFilePrefix.size(), kCodeLength),
                          .version = fields[1],
                          .name = Str::Replace(fields[2], "_", " "),
                          .changeLanguageQuestion = Str::Join({fields.begin() + kQuestionField, fields.end()}, " ")};
}

}  // namespace

std::vector<LocalizationInfo> GameConfig::GetLocalizationsInfo() {
  Initialize();
  return GetLocalizationsInfo(configValues);
}

std::vector<LocalizationInfo> GameConfig::GetLocalizationsInfo(const ConfigList& list) {
  std::vector<LocalizationInfo> infos;
  for (const std::string& value : GetConfigValues(list, languageFilePrefix)) {
    // A malformed line is logged and left out, so indexes refer to the returned list and not to
    // the lines of the configuration.
    if (auto info = ReadLanguageEntry(value)) infos.push_back(std::move(*info));
  }
  return infos;
}

// Returns the index of the first match, or -1, which callers must check before they use it.
int GameConfig::FindLanguageInConfig(const std::vector<LocalizationInfo>& infos, std::string_view code) {
  for (size_t i = 0; i < infos.size(); ++i) {
    if (Str::EqualsIgnoreCase(infos[i].languageCode, code)) return int(i);
  }
  return -1;
}

std::string GameConfig::StripExtFromLanguageFileName(const std::string& fileName) {
  if (Str::Length(fileName) == kFileNameLength) return Str::Slice(fileName, 0, languageFilePrefix.size() + kCodeLength);
  Log::Error("StripExtFromLanguageFileName - invalid file name length: {}", fileName);
  return "EN";
}

bool GameConfig::HaveLanguageData(const std::string& code) {
  return Prefs::HasKey(TextKey(code)) || BuiltInText(TextKey(code));
}

// A stored download takes the place of the main built-in text, but the built-in second part, such
// as "locFR2", is still added after it. The newline keeps the last line of one from running into
// the first line of the other.
std::string GameConfig::GetLanguageData(const std::string& code) {
  const std::string key = TextKey(code);
  const auto text = Prefs::HasKey(key) ? Prefs::GetString(key) : BuiltInText(key);
  if (!text) return "";
  const auto secondPart = BuiltInText(key + "2");
  return secondPart ? *text + "\n" + *secondPart : *text;
}

std::string GameConfig::GetLanguageDataVersion(const std::string& code) {
  Initialize();
  // A stored pack without a version counts as "0", so any higher listed version replaces it.
  if (Prefs::HasKey(TextKey(code))) return Prefs::GetString(VersionKey(code), "0");
  // The built-in text is described by the built-in list. Asking configValues would give the
  // version on offer from the server, and the update would never be noticed.
  return GetLanguageVersionFromConfig(resourcesConfigValues, code);
}

std::string GameConfig::GetLanguageVersionFromConfig(const ConfigList& list, std::string_view code) {
  const std::vector<LocalizationInfo> infos = GetLocalizationsInfo(list);
  const int index = FindLanguageInConfig(infos, code);
  return index < 0 ? "0" : infos[index].version;
}

void GameConfig::CheckDownloadNewerLanguage(const std::string& lan, bool setLanguageAfterDownload,
                                            bool setLanguageInPrefs) {
  const std::string current = GetLanguageDataVersion(lan);
  const std::string listed = GetLanguageVersionFromConfig(configValues, lan);
  const int currentNumber = GetVersionNumber(current);
  const int listedNumber = GetVersionNumber(listed);
  Log::Info("GameConfig: CheckDownloadNewerLanguage curr={} verCurr={} verCurrNum={} verNew={} verNewNum={}", lan,
            current, currentNumber, listed, listedNumber);
  // A language that is not listed has version "0" and so starts no download. Equal versions start
  // none either.
  if (currentNumber < listedNumber)
    StartTask(DownloadLanguageFromServer(lan, listed, setLanguageAfterDownload, setLanguageInPrefs));
}

void GameConfig::CheckUpdateChangedLanguage(const std::string& lan) { CheckDownloadNewerLanguage(lan, true, true); }

// The strings are taken by value because the task goes on over later frames, when the caller's
// strings may be gone.
Task GameConfig::DownloadLanguageFromServer(std::string locCode, std::string locVer, bool setLanguageAfterDownload,
                                            bool setLanguageInPrefs) {
  const std::string name = TextKey(locCode);
  const std::string address = CloudSave_Utils::GetUrlWithSecureProtocol(GetServerUrl() + "/" + name + ".txt");
  Log::Info("GameConfig: Downloading localization file from: {}", address);
  const HttpRequest request = HttpRequest::Get(address);
  while (!request.IsDone()) co_await NextFrame();

  // A file without texts, once stored, would hide the built-in text.
  if (!request.Succeeded() || !SetsKnownKey(request.Body(), Trl::Has)) {
    Log::Info("GameConfig: Download localization file failed with error: {}",
              request.Succeeded() ? "no texts in the reply" : request.Error());
    // Nothing has been stored at this point, so the earlier text and its version stay in use.
    co_return;
  }
  Log::Info("GameConfig: Download localization file {} with version {} succeeded.", name, locVer);
  // Text and version are stored before the language is set, so that GetLanguageData already finds
  // the new text and later checks compare against its version.
  Prefs::SetString(name, request.Body());
  Prefs::SetString(VersionKey(locCode), locVer);
  Prefs::Save();
  if (setLanguageAfterDownload) Trl::SetDownloadedLanguage(locCode, setLanguageInPrefs);
}

// Decides once for each device language whether to switch to it, offer it or leave things as they
// are. Unless it switches at once, it ends by looking for a newer pack of the current language.
void GameConfig::CheckDeviceLanguage() {
  const std::string device = Trl::GetSystemLanguageID();
  const std::vector<LocalizationInfo> infos = GetLocalizationsInfo();
  const int index = FindLanguageInConfig(infos, device);
  // This must be read before the mark below is set, or each language would look as if it had been
  // seen before.
  const bool seenBefore = Prefs::HasKey(SeenKey(device));
  Mark(SeenKey(device));

  if (index >= 0 && !Prefs::HasKey(OfferedKey(device))) {
    if (Trl::GetCurrentLanguageCode() == device) {
      // The language is already in use, so there is nothing left to offer, even if the player
      // later picks another.
      Mark(OfferedKey(device));
    } else if (seenBefore) {
      // The offer is only prepared here. It is marked as settled when its message is fetched, so
      // an offer that was never shown comes up again on the next run.
      newLanguageInfoCode = device;
      newLanguageInfoVersion = infos[index].version;
      newLanguageInfoMessage = infos[index].changeLanguageQuestion;
    } else {
      // A new player has made no choice yet, and is switched without a question.
      Mark(OfferedKey(device));
      StartTask(DownloadLanguageFromServer(device, infos[index].version, true, false));
      // Leaving here avoids a second download, for the current language, that could set the
      // language back when it finishes.
      return;
    }
  }
  CheckDownloadNewerLanguage(Trl::GetCurrentLanguageCode(), true, false);
}

// Fetching the message settles the offer. The code moves to applyNewLanguageInfoCode, so
// HaveNewLanguageInfo turns false, while later calls still return the same text.
std::string GameConfig::GetNewLanguageInfoMessage() {
  if (HaveNewLanguageInfo()) {
    Mark(OfferedKey(newLanguageInfoCode));
    applyNewLanguageInfoCode = std::exchange(newLanguageInfoCode, "");
  }
  return newLanguageInfoMessage;
}

void GameConfig::OnApplyNewLanguageChange() {
  // Taking the code out makes a second call do nothing, as does a call before the message was
  // fetched.
  const std::string code = std::exchange(applyNewLanguageInfoCode, "");
  if (code.empty()) return;
  // Text that is already there, stored or built in, is used at once. Otherwise the switch waits
  // for the download, which stores the version remembered from the offer.
  if (HaveLanguageData(code)) {
    Trl::SetDownloadedLanguage(code, true);
  } else {
    StartTask(DownloadLanguageFromServer(code, newLanguageInfoVersion, true, true));
  }
}
