/*
 * Runs the offer wall and an account that collects its credits. A finished `HouseOffer` reports
 * its credits as a text to the wall's screen, whose listener takes a number for credits and
 * another word for the close. `OfferAccount` puts the same wall in front of a balance kept in the
 * preferences.
 */
#include "engine/services/sandbox/HouseOfferWall.h"

#include "engine/services/Prefs.h"
#include "engine/services/sandbox/SandboxServices.h"
#include "engine/services/sandbox/ServiceScreen.h"

COMPONENT(HouseOffer, FIELDS(credits, button, doneMark), MESSAGES(Complete));

namespace {

constexpr const char* kBalance = "OfferAccount_Balance";

void ChangeBalance(int credits) {
  Prefs::SetInt(kBalance, Prefs::GetInt(kBalance) + credits);
  Prefs::Save();
}

}  // namespace

void HouseOfferWall::Show(std::function<void(int)> credited, std::function<void()> closed) {
  ServiceScreen::Open("OfferWall", [credited, closed](const std::string& word) {
    // "50" calls `credited(50)` and the wall stays open, so credits can come several times before
    // `closed`.
    const std::optional<int> credits = Str::ParseInt(word);
    credits ? credited(*credits) : closed();
  });
}

void HouseOffer::Complete() {
  Prefs::SetInt(DoneKey(), 1);
  ShowState();
  object->Root()->SendRequired("Report", std::to_string(credits));
}

void HouseOffer::ShowState() const {
  // The key's presence alone marks the errand as done. It is built from the object's name, so
  // renaming the object offers the errand again.
  button->SetActive(!Prefs::HasKey(DoneKey()));
  doneMark->SetActive(Prefs::HasKey(DoneKey()));
}

void OfferAccount::Connect(const std::string& key, std::function<void(bool)> done) {
  SandboxServices::Later([done, connected = !key.empty() && !SandboxServices::Fails("connect")] { done(connected); });
}

void OfferAccount::RequestContent(std::function<void()> ready) {
  // A failure is silent: `ready` is not called.
  if (!SandboxServices::Fails("content")) SandboxServices::Later(std::move(ready));
}

void OfferAccount::ShowContent(std::function<void()> earned, std::function<void()> dismissed) {
  const auto credit = [earned](int credits) {
    // Booked before `earned` runs, so a balance asked for from there includes these credits.
    ChangeBalance(credits);
    earned();
  };
  HouseOfferWall::Show(credit, std::move(dismissed));
}

void OfferAccount::GetBalance(std::function<void(int)> done) {
  SandboxServices::Later([done] { done(Prefs::GetInt(kBalance)); });
}

void OfferAccount::Spend(int credits, std::function<void(bool)> done) {
  SandboxServices::Later([credits, done] {
    const Prefs::OneWrite together;
    // Checked when the answer is due, not at the call: with a balance of 100, two quick requests
    // for 60 cannot both succeed.
    const bool spent = credits <= Prefs::GetInt(kBalance) && !SandboxServices::Fails("spend");
    if (spent) ChangeBalance(-credits);
    done(spent);
  });
}
