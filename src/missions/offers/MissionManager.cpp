/*
 * Draws the rumours' prices once a day, lays those for sale on the buttons and swaps the list for
 * a result page when one is bought. Prices and the day of the draw live in the player's career, so
 * reopening the window neither redraws them nor brings back a sold rumour. A price of zero means
 * not for sale. Rummors relies on the numbers that FillButtons has stored for the buttons.
 */
#include "missions/offers/MissionManager.h"

#include "engine/render/Text.h"
#include "missions/offers/MissionManagerNew.h"
#include "missions/sea/Mission.h"
#include "state/Player.h"
#include "ui/UI.h"
#include "ui/text/Trl.h"

COMPONENT(MissionManager, FIELDS(buttons, bText, window, text, result, newMissionText), MESSAGES(Rummors));

namespace {

constexpr int kBeginnersPrice = 2;
constexpr size_t kMerchant = 1;

int& lastDay = Player::career.business.visit.rumourDay;
auto& price = Player::career.business.visit.rumourPrice;

// With maxMap at 2, rumours 0, 1 and 4 cost 8, 9 and 24 coins.
int PriceOf(size_t rumour) { return Player::maxMap * 3 + int(rumour * rumour) + 2; }

/// Orders that send him after a rumour come at a time when there is one.
bool AreRumoursOrdered() { return Player::task >= eTask::towns && Player::task <= eTask::abordage; }

}  // namespace

void MissionManager::OnEnabled() {
  SetActive(newMissionText, false);
  if (lastDay != Player::day) DrawPrices();
  const bool wasted = MissionManagerNew::IsWordWasted();
  UI::SetKey(text, wasted                        ? "tRumorsBusy"
                   : std::ranges::max(price) > 0 ? MissionManagerNew::KeyForMarked("tRumors")
                                                 : "tNoRumors");
  ShowResultPage(false);
  FillButtons(!wasted);
}

void MissionManager::DrawPrices() {
  lastDay = Player::day;
  // Rumour 0 costs two coins and the others zero, which is all a beginner gets.
  price = {kBeginnersPrice};
  if (Player::task < eTask::sailToPirateBase) return;
  // Each rumour is drawn by itself, so a day may bring none, or more than there are buttons.
  for (size_t i = 0; i < price.size(); ++i) price[i] = Random::Range(0, 3) == 0 ? PriceOf(i) : 0;
  if (AreRumoursOrdered() && std::ranges::max(price) == 0) price[kMerchant] = PriceOf(kMerchant);
}

void MissionManager::FillButtons(bool forSale) {
  size_t used = 0;
  // Prices 0, 9, 0, 0, 24 put rumours 1 and 4 on the first two buttons and hide the third. Rumours
  // beyond the last button are not shown.
  for (size_t rumour = 0; forSale && rumour < price.size() && used < buttons.size(); ++rumour) {
    if (price[rumour] <= 0) continue;
    UI::SetText(buttons[used], fmt::format("{} {}", price[rumour], Trl::Get("tcoins")));
    UI::SetKey(bText[used], fmt::format("tRumors{}", rumour));
    type[used++] = int(rumour);
  }
  for (size_t i = 0; i < buttons.size(); ++i) buttons[i]->object->Parent()->SetActive(i < used);
}

void MissionManager::ShowResultPage(bool on) {
  window[0]->SetActive(!on);
  window[1]->SetActive(on);
}

void MissionManager::Rummors(int b) {
  ShowResultPage(true);
  UI::SetText(result, Buy(type.at(size_t(b))));
}

std::string MissionManager::Buy(int rumour) {
  int& cost = price[size_t(rumour)];
  if (Player::GetGold() < cost) return Trl::Get("tNoRumorsNoCash");
  Player::AddGold(-cost);
  // This is a reference to the saved price, so the rumour is off sale until the next draw.
  cost = 0;

  const MissionPtr mission = MissionManagerNew::Rummors(rumour);
  if (!mission) return Trl::Get("tNoRumorsCheat");
  UI::SetKey(newMissionText, MissionManagerNew::KeyForMarked("tRumorsMarked"));
  SetActive(newMissionText, true);
  MissionManagerNew::PointOut(*mission);
  return Trl::Get("tHadRumors") + "\n\n" + mission->GetDescription();
}
