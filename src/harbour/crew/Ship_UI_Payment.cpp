/*
 * Asks for the crew's wages in port once seven days have passed since the last payment day.
 * StartYielded decides whether the buttons appear, UpdatePaymentText works out the sum, and
 * PaymentPay or PaymentWait settles the matter, hides the buttons and takes the week's wear from
 * neglected ships. PaymentPay charges what UpdatePaymentText left in toPay, so the prompt has to
 * be opened first.
 */
#include "harbour/crew/Ship_UI_Payment.h"

#include "engine/render/Text.h"
#include "state/Player.h"
#include "state/fleet/Manifest.h"
#include "ui/UI.h"
#include "ui/hints/Message.h"
#include "ui/text/Trl.h"

COMPONENT(Ship_UI_Payment,
          FIELDS(textPay, buttonPay, textInfoButton, buttonPayOnMap, buttonPayOnSkipDay, buttonPayOnSkipDay2,
                 windowInfo, textInfo),
          MESSAGES(UpdatePaymentText, PaymentPay, PaymentWait));

namespace {

constexpr int kWeekDays = 7;
constexpr int kReputationForPaying = 3;
constexpr int kReputationForWaiting = -6;

// Whole weeks, but at least one: 16 days make 2.
int WeeksDue() { return std::max((Player::day - Player::lastPaymentDay) / kWeekDays, 1); }

std::string ReputationText(int change) {
  return Trl::GetFormat("tCaptainReputationChange", fmt::format("{:+}", change));
}

std::string DesertersText(int count) {
  if (Trl::GetLanguage() == "CH") return Trl::GetFormat("tSailorsDeserted", count);
  return fmt::format("{} {}", count, Trl::Get("tSailorsDeserted"));
}

int Condition(const Manifest& ship) { return ship.hull + ship.hullLeft + ship.sail + ship.sailBack; }

/// Takes what a week costs ships that have too few hands to look after them, wherever they lie. Names them; empty when
/// there are none.
std::string Neglect() {
  // Neglect is found by comparing each ship before and after, index by index, so this relies on
  // the upkeep leaving the order of the fleet alone.
  std::vector<int> before;
  for (const ManifestPtr& item : Player::manifest) before.push_back(Condition(*item));
  Player::WeeklyMaintanence();
  std::vector<std::string> ships;
  for (size_t i = 0; i < before.size(); ++i) {
    if (Condition(*Player::manifest[i]) < before[i]) ships.push_back(Player::manifest[i]->myName);
  }
  return ships.empty() ? "" : Trl::GetFormat("tShipsRot", Str::Join(ships, ", "));
}

}  // namespace

const char* Ship_UI_Payment::CoinsKey(int amount) {
  // Numbers ending in 2 to 4 take this form, except the teens: 3 and 22 do, 12 and 113 do not.
  const bool few = amount % 10 >= 2 && amount % 10 <= 4 && amount % 100 / 10 != 1;
  return few ? "tcoins24" : "tcoins";
}

Task Ship_UI_Payment::StartYielded() {
  UI::SetText(textInfoButton[0], ReputationText(kReputationForPaying));
  UI::SetText(textInfoButton[1], ReputationText(kReputationForWaiting));
  ShowPayButtons(false);
  co_await Frames(2);
  if (!Player::IsInBaseOrTown()) co_return;
  // A payment day that lies ahead of today would put off the wages until a week after it.
  Player::lastPaymentDay = std::min(Player::lastPaymentDay, Player::day);
  ShowPayButtons(Player::day >= Player::lastPaymentDay + kWeekDays);
}

void Ship_UI_Payment::ShowPayButtons(bool on) {
  for (Object* opener : {buttonPayOnMap, buttonPayOnSkipDay, buttonPayOnSkipDay2}) SetActive(opener, on);
}

void Ship_UI_Payment::UpdatePaymentText() {
  textPay->object->Parent()->SetActive(true);
  toPay = Player::GetCrewPayment() * WeeksDue();
  // If he is short of gold, he cannot pay and is left with waiting.
  buttonPay->SetActive(Player::GetGold() >= toPay);
  UI::SetText(textPay, fmt::format("{} {} {}", Trl::Get("tCrewNeedPayment"), toPay, Trl::Get(CoinsKey(toPay))));
}

void Ship_UI_Payment::PaymentPay() {
  // Moves on by the weeks paid, not to today, so odd days still count: after 16 days, 14 are
  // settled and 2 remain. The cap keeps the minimum of one week from reaching past today.
  Player::lastPaymentDay = std::min(Player::lastPaymentDay + kWeekDays * WeeksDue(), Player::day);
  Player::AddGold(-toPay);
  Player::RaiseChangesCounter();
  ShowPayButtons(false);
  Player::AddReputationCaptain(kReputationForPaying);
  if (const std::string loss = Neglect(); !loss.empty()) Message::Tell(loss);
}

void Ship_UI_Payment::PaymentWait() {
  const int deserters = Player::Deserters();
  // They will ask again tomorrow.
  Player::lastPaymentDay = Player::day - (kWeekDays - 1);
  ShowPayButtons(false);

  std::string news = Trl::Get("tCrewIsUnhappy");
  if (deserters > 0) news += "\n" + DesertersText(deserters);
  windowInfo->SetActive(true);
  if (const std::string loss = Neglect(); !loss.empty()) news += "\n" + loss;
  UI::SetText(textInfo, news + "\n\n" + ReputationText(kReputationForWaiting));
  Player::AddReputationCaptain(kReputationForWaiting);
}
