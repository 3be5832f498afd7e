/*
 * Translates a chat line through a configured web address and hands the result to a callback.
 * Translate settles at once what needs no request; otherwise it starts a task on a single
 * component that is kept across scenes. The task builds a GET or POST request, waits for it frame
 * by frame up to the time limit, and reports either the marked translation or a failure.
 */
#include "lobby/chat/GoogleTranslator.h"

#include "engine/core/Json.h"
#include "engine/services/HttpRequest.h"
#include "frame/config/GameConfig.h"
#include "lobby/menu/PlayerNames.h"
#include "ui/settings/MUI_data.h"
#include "ui/text/Trl.h"

COMPONENT(GoogleTranslator);

namespace {

constexpr const char* kAddressKey = "CustomEditorTranslateAddress";
constexpr const char* kUserAgentKey = "CustomEditorTranslateUseragent";
constexpr const char* kBrowserUserAgent =
    "Mozilla/5.0 (Windows NT 10.0; Win64; x64) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/74.0.3729.169 "
    "Safari/537.36";

/// The service's name for the player's language. Most of the game's own codes serve as they are.
std::string TargetLanguage() {
  // Only codes that differ from the service's are listed: "GE" becomes "de" here, in whatever case
  // it is written, while a code not in the list is returned unchanged.
  constexpr std::pair<std::string_view, const char*> kExceptions[] = {
      {"GE", "de"}, {"CH", "zh"}, {"UA", "uk"}, {"MA", "ms"}, {"IN", "id"}};
  std::string code = Trl::GetCurrentLanguageCode();
  for (const auto& [own, standard] : kExceptions) {
    if (Str::EqualsIgnoreCase(code, own)) return standard;
  }
  return code;
}

HttpRequest RequestTranslation(const std::string& text) {
  // A configured value of "null" becomes empty, and then no such header is set at all. The
  // browser's name is used only when the key is absent.
  const std::string agent = GameConfig::HaveConfigValue(kUserAgentKey)
                                ? Str::Replace(GameConfig::GetConfigValue(kUserAgentKey), "null", "")
                                : kBrowserUserAgent;
  HttpFields headers;
  if (!agent.empty()) headers.emplace_back("user-agent", agent);

  const bool post = GameConfig::HaveConfigValue("CustomEditorTranslatePOST");
  const std::string target = post ? Str::ToLower(TargetLanguage()) : TargetLanguage();
  const HttpFields fields{{"client", "gtx"}, {"sl", "auto"}, {"tl", target}, {"ie", "UTF-8"},
                          {"oe", "UTF-8"},   {"dt", "t"},    {"q", text}};
  const std::string address = GameConfig::GetConfigValue(kAddressKey);
  if (post) return HttpRequest::Post(address, fields, headers);

  std::vector<std::string> query;
  // The values go into the address, so each is escaped; chat text may well contain "&" or spaces.
  // The POST branch passes the same fields unescaped.
  for (const auto& [name, value] : fields) query.push_back(name + "=" + HttpRequest::EscapeURL(value));
  return HttpRequest::Get(address + "?" + Str::Join(query, "&"), headers);
}

/// The reply begins with one segment for each sentence: [[["Hello. ", ...], ["Ready?", ...]], ...].
std::string ReadTranslation(const std::string& reply) {
  const Json segments = Json::Parse(reply)[size_t(0)];
  std::string translation;
  // A segment without text adds nothing. The two in the example above give "Hello. Ready?".
  for (size_t i = 0; i < segments.Size(); ++i) translation += segments[i][size_t(0)].AsString().value_or("");
  return translation;
}

}  // namespace

void GoogleTranslator::Translate(const std::string& fromText, Callback callbackReturn) {
  if (!callbackReturn) return;
  // Read from the configuration at first use, then kept in the static field.
  if (useAutoTranslate < 0) useAutoTranslate = GameConfig::GetConfigValueAsInt("MultiplayerAutoTranslate");
  const bool offered = useAutoTranslate != 0 && !GameConfig::GetConfigValue(kAddressKey).empty();
  // Reports success with the text unchanged and without the prefix, before any component is
  // created.
  if (!offered || !MUI_data::Get(eCheck::autoTranslateChat)) return callbackReturn(true, fromText);

  // Created at the first request. It must survive a change of scene, or a task under way could not
  // call back.
  if (!instance) {
    instance = Object::Create("GoogleTranslator")->Add<GoogleTranslator>();
    instance->object->KeepAcrossScenes();
  }
  instance->StartTask(instance->AutoTranslateText(fromText, std::move(callbackReturn)));
}

// Takes the text and the callback by value, because the task runs on after Translate has returned
// and its references may have ended.
Task GoogleTranslator::AutoTranslateText(std::string fromText, Callback callbackReturn) {
  const double startTime = Time::Real();
  Log::Info("GoogleTranslator start t={:.2f}", startTime);
  const HttpRequest request = RequestTranslation(fromText);
  while (!request.IsDone() && Time::Real() - startTime <= timeout) co_await NextFrame();

  // Stays empty on a timeout or an error, which makes the callback report failure below.
  std::string translation;
  if (!request.IsDone()) {
    Log::Warning("GoogleTranslator timeout");
  } else if (!request.Succeeded()) {
    Log::Warning("GoogleTranslator end t={:.2f} error={} text={}", Time::Real(), request.Error(), request.Body());
  } else {
    Log::Info("GoogleTranslator end t={:.2f} text={}", Time::Real(), request.Body());
    translation = ReadTranslation(request.Body());
  }
  // A reply equal to the original counts as no translation, so a line already in the player's
  // language does not get the prefix. Otherwise "Hello" arrives as "[T] Hello".
  const bool translated = !translation.empty() && translation != fromText;
  callbackReturn(translated, translated ? fmt::format("{} {}", autoPrefix, PlayerNames::OneLine(translation)) : "");
}
