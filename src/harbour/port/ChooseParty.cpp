/*
 * Shows where the player's allegiance stands and lets him change it, for gold towards the nation
 * that holds the town, or for nothing back to freelancer. OnEnabled looks up the place, its party
 * and the price once, and the buttons, the advice and the purchase work from those values. Both
 * changes pass through ChangeAllegiance, which sets the new home party first because the flag and
 * the text are then drawn from it.
 */
#include "harbour/port/ChooseParty.h"

#include "engine/render/Text.h"
#include "missions/jobs/Job.h"
#include "missions/quests/SideQuestsManager.h"
#include "missions/sea/Mission.h"
#include "ships/flags/Flag.h"
#include "state/Player.h"
#include "state/factions/Party.h"
#include "state/factions/Reputation.h"
#include "ui/UI.h"
#include "ui/settings/MUI_data.h"
#include "ui/text/Trl.h"
#include "world/map/Location.h"
#include "world/map/Map.h"

COMPONENT(ChooseParty, FIELDS(text, buttonBuy, buttonFree, checkBoxFreelanceSmugglerFlag, flag),
          MESSAGES(BuyLetter, Freelancer, UpdateFlags));

namespace {

/// Gold, by eParty up to the Netherlands.
constexpr std::array<int, 6> costP{0, 1300, 2000, 1500, 700, 600};
constexpr int kYoungNationPrice = 1000;

bool IsFreelancer() { return Player::homeParty == eParty::freelancer; }

bool HasGovernorsJob() { return Player::job.type == eJob::attackTown || Player::job.type == eJob::protectTown; }

bool HasGovernorsWork() {
  const auto isGovernors = [](const MissionPtr& mission) { return mission && mission->IsGovernors(); };
  return HasGovernorsJob() || std::ranges::any_of(Player::mis, isGovernors);
}

// The same job in another area does not count, and leaves the player free to give up his letter.
bool IsFightingForThisTown() { return HasGovernorsJob() && Player::job.GetArea() == Player::area; }

}  // namespace

int ChooseParty::LetterPrice(eParty nation) {
  // Guards the index below: costP has entries up to the Netherlands and no further.
  if (nation < eParty::british || nation > eParty::netherland) return kYoungNationPrice;
  // A reputation of 1 gives the listed price and 0 twice as much; 1300 at 0.25 becomes 1.75 * 1300
  // = 2275.
  return TruncateToInt((2 - Player::GetReputation(nation)) * float(costP[size_t(nation)]));
}

void ChooseParty::OnEnabled() {
  loc = Map::GetLocation(Player::area);
  party = loc ? loc->party : eParty::freelancer;
  cost = LetterPrice(party);
  Print(true);
  buttonFree->SetActive(!IsFreelancer() && !IsFightingForThisTown());
  buttonBuy->SetActive(IsBuyActive());
  // Too little gold greys the button without hiding it, and Advice then prints the price with a
  // line on the missing money.
  UI::SetEnabled(buttonBuy, Player::GetGold() >= cost);
}

bool ChooseParty::IsBuyActive() const {
  if (!Player::IsInTown() || !loc || loc->type != eLoc::town || !IsFreelancer() || !Party::IsNation(party))
    return false;
  if (party == eParty::portugal && SideQuestsManager::IsLockedPortugalMarque()) return false;
  return Player::GetReputation(party) >= Reputation::smuggler;
}

// Empty when there is nothing to add, in which case Print leaves out the blank line too.
std::string ChooseParty::Advice(bool printPrice) const {
  if (!IsFreelancer()) return Trl::Get(HasGovernorsWork() ? "tPoliticsHaveJob" : "tPoliticsHave");
  if (!Player::IsInTown() || party == eParty::player || party == eParty::smugglers)
    return Trl::Get("tPoliticsSailToTown");
  if (!printPrice || !IsBuyActive()) return "";
  const std::string price = Trl::GetFormat("tLetterCost", cost);
  return Player::GetGold() < cost ? price + "\n" + Trl::Get("tPoliticsSailNotMoney") : price;
}

void ChooseParty::Print(bool printPrice) {
  const std::string advice = Advice(printPrice);
  UI::SetText(text, Trl::Get("tPoliticsInfo") + (advice.empty() ? "" : "\n\n" + advice));
  checkBoxFreelanceSmugglerFlag->SetActive(IsFreelancer());
}

void ChooseParty::Freelancer() {
  buttonFree->SetActive(false);
  ChangeAllegiance(eParty::freelancer);
}

void ChooseParty::BuyLetter() {
  // The gold is read again here, whereas the price is the one from when the screen was enabled.
  if (Player::GetGold() < cost) return;
  Player::AddGold(-cost);
  buttonBuy->SetActive(false);
  ChangeAllegiance(party);
}

void ChooseParty::ChangeAllegiance(eParty home) {
  Player::SetHomeParty(home);
  Flag::updateFlags = true;
  flag->SetMaterial(Party::GetFlagMaterial(Player::homeParty));
  // The buy button stays hidden after either change until the screen is enabled again, so no price
  // is printed.
  Print(false);
}

void ChooseParty::UpdateFlags() {
  if (MUI_data::Get(eCheck::allFlagsHome)) MUI_data::Set(eCheck::allFlagsPirates, false);
  MUI_data::Save();
  flag->SetMaterial(Party::GetFlagMaterial(Player::homeParty));
  Flag::updateFlags = true;
}
