// What the tavern and the chart say about a mission.
#include "missions/quests/SideQuestsManager.h"
#include "missions/sea/Mission.h"
#include "state/Player.h"
#include "state/cargo/Cargo.h"
#include "state/fleet/ShipData.h"
#include "ui/text/Trl.h"

namespace {

bool SpeaksIn(std::string_view code) { return Trl::GetCurrentLanguageCode() == code; }

/// One of the texts whose keys end in a number from `first` up to, but without, `end`.
std::string Phrase(std::string_view stem, int end, int first = 0) {
  // Random::Range leaves out its upper bound, so 4 and 1 give an ending of 1, 2 or 3. Each call
  // takes a number from the shared generator, so adding or moving one changes the phrases after it
  // in the same description.
  return Trl::Get(fmt::format("{}{}", stem, Random::Range(first, end)));
}

std::string Who() { return Phrase("tMissionInterceptWhos_", 6); }
std::string Heading() { return Phrase("tMissionInterceptHeading_", 5); }
std::string Whereabouts() { return Phrase("tMissionLocation_", 11); }
std::string NationKey(const Mission& mission) {
  return fmt::format("tMissionInterceptStart_{}", EnumName(mission.party));
}
std::string Nation(const Mission& mission) { return Trl::Get(NationKey(mission)); }

/// French puts the nation inside the phrase; the others begin with it.
std::string WithNation(const Mission& mission, const std::string& key) {
  return SpeaksIn("FR") ? Trl::GetFormat(key, NationKey(mission)) : Nation(mission) + " " + Trl::Get(key);
}

std::string Armed(int id) {
  return fmt::format("{} ({}: {})", ShipData::GetTypeName(id), Trl::Get("tGuns"),
                     ShipData::Get(id).GetInitialTotalGunsCount());
}

std::string Armed(int id, size_t count) { return count > 1 ? fmt::format("{}x {}", count, Armed(id)) : Armed(id); }

std::string Roll(const std::vector<int>& ships, const std::string& names) {
  return Trl::Get(ships.size() > 1 ? "tShips" : "tShip") + ": " + names;
}

std::string Prize(const Mission& mission) { return Roll(mission.ships, ShipData::GetTypeName(mission.ships.front())); }

// Names the first ship, then the second with `escorts` as the count, as if all the escorts were of
// that one type. A tax ship passes 1 and so shows a single escort, however many sail.
std::string PrizeAndEscorts(const Mission& mission, size_t escorts) {
  return mission.ships.size() < 2 ? Prize(mission) : Prize(mission) + ", " + Armed(mission.ships[1], escorts);
}

std::string Warships(const std::vector<int>& ships) {
  std::vector<std::string> names;
  for (int id : ships) names.push_back(Armed(id));
  // An empty list gives no text at all, or the label would stand there without a name.
  return names.empty() ? "" : Roll(ships, Str::Join(names, ", "));
}

std::string FromGovernor(const std::string& errand, const std::string& roll) {
  return Trl::Get("tGovernorsMission") + "\n\n" + errand + "\n" + roll;
}

std::string DescribeIntercept(const Mission& mission) {
  const bool korean = SpeaksIn("KO");
  std::vector<std::string> words{Nation(mission), Who()};
  if (SpeaksIn("FR")) std::swap(words[0], words[1]);
  // Korean draws the place before the heading, so the same seed may pick other phrases there than
  // in the other languages.
  words.push_back(korean ? Whereabouts() : Heading());
  words.push_back(korean ? Heading() : Whereabouts());
  return Str::Join(words, " ") + ".\n" + Prize(mission);
}

std::string DescribeFight(const Mission& mission) {
  const std::string news = WithNation(mission, fmt::format("tMissionFightWho_{}", Random::Range(0, 5)));
  return news + ".\n" + Roll(mission.ships, Armed(mission.ships.front(), mission.ships.size()));
}

std::string DescribeConvoy(const Mission& mission) {
  const size_t escorts = mission.ships.size() - 1;
  std::vector<std::string> words{Nation(mission), Who()};
  if (SpeaksIn("FR")) std::swap(words[0], words[1]);
  // The cast comes before the subtraction, so a merchantman alone gives -1, clamped to 0, and not
  // a huge unsigned number. Two escorts pick key 1; four are clamped from 3 to 2.
  words.push_back(Trl::Get(fmt::format("tMissionEscort_{}", Clamp(int(escorts) - 1, 0, 2))));
  words.push_back(Whereabouts());
  return Str::Join(words, " ") + ".\n" + PrizeAndEscorts(mission, escorts);
}

std::string DescribeCargo() {
  // The comparisons rely on the order of eTask: before sellAllCargo the first text is shown, from
  // there up to equipYourShip the second, and after that one of three at random.
  if (Player::task < eTask::sellAllCargo) return Trl::Get("tMission0_Description");
  if (Player::task < eTask::equipYourShip) return Trl::Get("tMission1_Description");
  return Phrase("tMissionCargoStart", 4, 1);
}

std::string DescribeSmuggler(int area) {
  const eCargo goods = Cargo::GetSmugglerCargo(area);
  return fmt::format("{} {}.\n\n{} {} {}", Trl::Get("tMissionSmuggler"), Str::ToLower(Cargo::GetName(goods)),
                     Trl::Get("tMissionSmugglersPrice"), Cargo::SellPriceSmuggler(goods),
                     Trl::Get("tMissionSmugglersEnd"));
}

std::string DescribeShips(const Mission& mission) {
  using enum eMission;
  switch (mission.type) {
    case intercept: return DescribeIntercept(mission);
    case fight: return DescribeFight(mission);
    case convoy: return DescribeConvoy(mission);
    case helpMerchant:
      return FromGovernor(WithNation(mission, "tMissionFlee_0"), PrizeAndEscorts(mission, mission.ships.size() - 1));
    case taxShip:
      return FromGovernor(Nation(mission) + " " + Trl::Get("tMissionTaxShip_0"), PrizeAndEscorts(mission, 1));
    case killPirates:
      return FromGovernor(Trl::GetFormat("tMissionPirate_0", mission.PiratesReward()), Warships(mission.ships));
    case slaveShip: return Trl::Get("tMissionSlaveShipStart") + "\n" + Prize(mission);
    case captureShip: return Trl::Get("tJobCaptureShip") + "\n\n" + Warships(mission.ships);
    default: return "";
  }
}

}  // namespace

std::string Mission::GetDescription() const {
  // The sum is taken unsigned, so that it wraps instead of overflowing and an area of -1 is
  // allowed. It has to come before the first phrase is drawn.
  Random::Seed(int(uint32_t(party) + uint32_t(area)));
  // Cargo, smuggler and side quest come before the test for ships, as their texts can do without
  // any. The other kinds reach DescribeShips with at least one ship, which Prize, DescribeFight
  // and the subtraction of one from the size depend on.
  switch (type) {
    case eMission::cargo: return DescribeCargo();
    case eMission::smuggler: return DescribeSmuggler(area);
    case eMission::sideQuest:
      // StartMission begins a side quest at wave 0, so the first wave is listed if there is one,
      // whatever `ships` holds by now.
      return SideQuestsManager::ActiveQuestJob_DescriptionText() + "\n\n" +
             Warships(firstWave.empty() ? ships : firstWave);
    default: return ships.empty() ? "" : DescribeShips(*this);
  }
}
