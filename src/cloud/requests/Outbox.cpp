/*
 * Keeps changes meant for the server in the preferences, one list for each account, until they are
 * answered. `Keep` notes an errand and takes its price; the sender posts it and hands the reply to
 * `Settle`, which strikes it off and runs its effect. `Update` starts `AskAgain` for whatever is
 * still open. Sender and `AskAgain` may both get an answer to the same errand, and the number lets
 * `Settle` act on the first alone.
 */
#include "cloud/requests/Outbox.h"

#include "cloud/account/CloudSave_UserSession.h"
#include "cloud/requests/AccountForm.h"
#include "cloud/save/CloudSave_GameInterface.h"
#include "engine/core/Encoding.h"
#include "engine/services/Prefs.h"

COMPONENT(Outbox);

namespace {

/// The shortest gives whoever has just sent an errand the time to hear the answer himself.
constexpr float kShortestPauseSeconds = 2, kLongestPauseSeconds = 60;

struct Consequences {
  Outbox::Effect effect;
  Outbox::Price price;
};

// The map is made on the first call. `SetEffect` may run while another source file initialises its
// constants, before a global map here would be sure to exist.
std::map<std::string, Consequences>& OfActions() {
  static std::map<std::string, Consequences> consequences;
  return consequences;
}

std::string KeyOf(const std::string& account) { return "Outbox_" + account; }

/// "number,action,note,name=value,name=value", with the note and the values in Base64.
std::string Write(const Errand& errand) {
  // Base64 has no comma or semicolon, so a note or a value cannot split the text. Number, action
  // and field names are written as they are and must be free of both.
  std::string text = fmt::format("{},{},{}", errand.number, errand.action, Encoding::ToBase64(errand.note));
  for (const auto& [name, value] : errand.fields) text += fmt::format(",{}={}", name, Encoding::ToBase64(value));
  return text;
}

Errand Read(const std::string& account, const std::string& text) {
  FieldReader parts(text, ',');
  // Initialisers in braces run from left to right, so the calls of `Text` read number, action and
  // note in the order in which `Write` put them.
  Errand errand{account, parts.Text(), parts.Text(), {}, Encoding::FromBase64(parts.Text()).value_or("")};
  while (!parts.AtEnd()) {
    const std::string field = parts.Text();
    // Only the first '=' separates, since Base64 may end in one: "Code=QUI=" gives the name "Code"
    // and the value "QUI=". Without any '=' the whole field is the name, and `std::min` keeps the
    // start of the value within the string.
    const std::string name = field.substr(0, field.find('='));
    errand.fields.emplace_back(
        name, Encoding::FromBase64(field.substr(std::min(name.size() + 1, field.size()))).value_or(""));
  }
  return errand;
}

std::vector<Errand> Kept(const std::string& account) {
  std::vector<Errand> errands;
  for (const std::string& text : Str::Words(Prefs::GetString(KeyOf(account)), ";"))
    errands.push_back(Read(account, text));
  return errands;
}

void Store(const std::string& account, const std::vector<Errand>& errands) {
  std::vector<std::string> texts;
  for (const Errand& errand : errands) texts.push_back(Write(errand));
  texts.empty() ? Prefs::DeleteKey(KeyOf(account)) : Prefs::SetString(KeyOf(account), Str::Join(texts, ";"));
  Prefs::Save();
}

}  // namespace

HttpFields Errand::Form() const {
  HttpFields form = AccountForm::OfSession(action);
  form.insert(form.end(), fields.begin(), fields.end());
  form.emplace_back("RequestId", number);
  return form;
}

bool Outbox::SetEffect(const std::string& action, Effect effect, Price price) {
  OfActions()[action] = {std::move(effect), std::move(price)};
  return true;
}

Errand Outbox::Keep(const std::string& action, const HttpFields& fields, const std::string& note) {
  Resume();
  // Must follow `Resume`, which sets the time to 0. Otherwise the next `Update` could post the
  // errand while the caller is sending it.
  instance->nextTime = Time::Real() + kShortestPauseSeconds;
  const std::string account = CloudSave_UserSession::AccountKey();
  std::vector<Errand> errands = Kept(account);
  for (const Errand& errand : errands) {
    // The repeat gets the old number, and no second price is taken.
    if (errand.action == action && errand.fields == fields && errand.note == note) return errand;
  }
  // An old wish must neither be sent nor arrive after a newer one.
  if (action == "SetNewsletter" && std::erase_if(errands, [&](const Errand& kept) { return kept.action == action; })) {
    // A running `AskAgain` goes through its own copy of the list and could still post the wish
    // just removed. Once stopped it cannot clear `asking` itself, and `Update` would wait for
    // ever.
    instance->StopAllTasks();
    instance->asking = false;
  }
  errands.push_back({account, AccountForm::NewNumber(), action, fields, note});
  const Prefs::OneWrite together;
  Store(account, errands);
  if (const Price& price = OfActions()[action].price) price(errands.back());
  return errands.back();
}

// A reply that begins with "<ERROR=" is final unless it names one of the passing troubles. Any
// other reply must bear an "OK>" or begin with "<RESULT>", so an unrelated web page leaves the
// errand open.
bool Outbox::IsAnswer(const HttpRequest& request) {
  if (!request.Succeeded()) return false;
  const std::string& reply = request.Body();
  if (!reply.starts_with("<ERROR=")) return Str::ContainsIgnoreCase(reply, "OK>") || reply.starts_with("<RESULT>");
  constexpr std::array kPassing{"ServerFault", "TooManyAttempts", "WrongLogin", "WrongGame"};
  return std::ranges::none_of(kPassing, [&](const char* trouble) { return Str::Contains(reply, trouble); });
}

bool Outbox::Settle(const Errand& errand, const HttpRequest& request) {
  // The answer is for an account that has logged out meanwhile. It will be there for the next login.
  if (errand.account != CloudSave_UserSession::AccountKey()) return false;
  if (!IsAnswer(request)) return false;
  const Prefs::OneWrite together;
  std::vector<Errand> errands = Kept(errand.account);
  // Struck off already, so it counts as answered, but its effect must not run twice.
  if (std::erase_if(errands, [&](const Errand& kept) { return kept.number == errand.number; }) == 0) return true;
  Store(errand.account, errands);
  if (const Effect& effect = OfActions()[errand.action].effect) effect(errand, request.Body());
  return true;
}

void Outbox::Resume() {
  if (!instance) {
    instance = Object::Create("Outbox")->Add<Outbox>();
    instance->object->KeepAcrossScenes();
  }
  instance->nextTime = 0;
  instance->pause = kShortestPauseSeconds;
}

void Outbox::Update() {
  if (asking || Time::Real() < nextTime || !CloudSave_UserSession::IsLoggedIn()) return;
  // Set before the check below, so that a game that cannot receive anything is looked at every 2
  // seconds and not every frame.
  nextTime = Time::Real() + kShortestPauseSeconds;
  // An effect on the career must be stored at once.
  if (CloudSave_GameInterface::instance && CloudSave_GameInterface::instance->CanReceiveDeliveries())
    StartTask(AskAgain());
}

Task Outbox::AskAgain() {
  asking = true;
  bool allAnswered = true;
  for (const Errand& errand : Kept(CloudSave_UserSession::AccountKey())) {
    const HttpRequest request = AccountForm::Post(errand.Form());
    co_await request.Done();
    if (Settle(errand, request)) continue;
    allAnswered = false;
    // Without a connection the others would fare no better. After a reply that settles nothing,
    // the next errand still gets its turn.
    if (!request.Succeeded()) break;
  }
  asking = false;
  // One open errand is enough to double the pause: 2 seconds become 4, 8, 16, 32 and then 60,
  // where it stays. `Resume` puts it back to 2.
  pause = allAnswered ? kShortestPauseSeconds : std::min(2 * pause, kLongestPauseSeconds);
  nextTime = Time::Real() + pause;
}
