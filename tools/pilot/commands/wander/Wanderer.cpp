// A captain who never tires. He lives careers by chance, through the real screens, and only his fights are cut short.
// Whatever he does, the game must log no error, take him where he wanted or into a fight, and take nothing from him
// without a word.
#include <regex>

#include "Errands.h"
#include "Voyages.h"
#include "engine/services/Prefs.h"
#include "missions/quests/project/Project.h"
#include "state/Player.h"
#include "ui/text/Trl.h"

namespace {

using Quests = SideQuestsManager;

constexpr std::array kShipTypes{304, 451, 651, 751, 851, 951, 1051, 1286};

class Wanderer {
public:
  Wanderer(Pilot& pilot, int seed) : captain(pilot, seed) {}

  void Wander(int count) {
    try {
      // A scene that has only just begun may not have read the career yet.
      if (Scene::Name() == "sea") captain.Settle();
      restarts.Remember();
      for (int voyage = 0; voyage < count; ++voyage) {
        if (Scene::Name() != "sea" || captain.Chance(4)) BeginCareer();
        if (Player::IsInBaseOrTown()) {
          errands.Run(frugal);
          if (captain.Chance(5)) restarts.ComeBackLater();
        } else {
          fights.MeetFate();
        }
        captain.Chance(20) ? voyages.ByOpenSea() : voyages.ByChart();
      }
      captain.PrintTally();
      fmt::print("wander voyages {}\n", count);
    } catch (const PilotFailure&) {
      captain.PrintLastDeeds();
      throw;
    }
  }

private:
  /// At some point of the story, with a fleet that can stand it.
  void BeginCareer() {
    Scene::Load("mainmenu");
    captain.pilot.RunFrames(2);
    Player::ClearSavegame(false);
    Prefs::DeleteKey("SandboxStore_Owned");  // Or what money has bought would come back to him.
    Player::Init();
    RequireUnusedCareer();
    Player::RemoveAllMissions();
    const auto step = eTask(captain.Roll(int(eTask::towns), int(eTask::unavailable) + 1));
    while (Player::task < step) AdvanceStory();
    Player::day = Player::lastPaymentDay = captain.Roll(0, captain.Chance(10) ? 100000 : 400);
    for (const auto& line : Quests::project.root->childs) {
      if (captain.Chance(70))
        Quests::SetSolvedQuest(line->uid, line->childs[size_t(captain.Roll(0, int(line->childs.size())))]->uid, 0);
    }
    Player::AddExperience(captain.Roll(0, 20000));
    for (int skills = captain.Roll(0, 12); skills > 0; --skills)
      Player::upgrade.Add(captain.Pick(EnumValues<eSkill>()));
    Quests::addExtraBaseAsReward = Player::maxMap > 3 && captain.Chance(40);
    if (captain.Chance(50))
      Player::SetHomeParty(eParty(captain.Roll(int(eParty::british), int(eParty::netherland) + 1)));
    Player::RemoveManifest(*Player::manifest.begin());
    Player::area = 101;
    for (int ships = captain.Roll(1, Player::GetMaxFleetSize() + 1); ships > 0; --ships)
      Player::AddShip(captain.Pick(kShipTypes));
    frugal = captain.Chance(30);
    if (frugal) Player::SetGold(captain.Roll(0, 1000));
    Player::StoreGameSave(Player::GetSaveString());
    captain.Note("begins a {} career", frugal ? "frugal" : "carefree");
    captain.Note("at {}, on day {}, for {}", EnumName(Player::task), Player::day, EnumName(Player::homeParty));
    Scene::Load("sea");
    captain.Settle();
    restarts.Remember();
  }

  /// Whatever has happened before, every career begins alike, but for the colour of the first ship and the language of
  /// her name.
  void RequireUnusedCareer() {
    static const std::regex kDrawn("\\d+,cc0,uid\\d+");
    const std::string fresh = std::regex_replace(Player::GetSaveString(true), kDrawn, "");
    const std::string& first = newCareer.try_emplace(Trl::GetLanguage(), fresh).first->second;
    if (fresh != first) throw PilotFailure(fmt::format("a new career is not new:\n{}\n{}", first, fresh));
  }

  static void AdvanceStory() {
    const std::string step = EnumName(Player::task);
    if (Player::task == eTask::destroyPirateShip) Player::maxBaseArea = 0;
    if (step.starts_with("base")) ++Player::maxBaseArea;
    if (step.starts_with("map") || Player::task == eTask::nextMap) ++Player::maxMap;
    Player::task = eTask(int(Player::task) + 1);
  }

  Drifter captain;
  Restarts restarts{captain};
  Errands errands{captain};
  Fights fights{captain, restarts};
  Voyages voyages{captain, restarts, fights};
  std::map<std::string, std::string> newCareer;  ///< By language.
  bool frugal = false;                           ///< Pays for everything himself.
};

const bool kRegistered = Pilot::AddCommands({
    {"haggle CLICKS [SEED]", "does business in port by chance; fails if a click makes him richer, or takes for nothing",
     [](Pilot& pilot, Words& words) {
       const int clicks = words.Int();
       Drifter captain(pilot, words.AtEnd() ? Random::Range(0, INT32_MAX) : words.Int());
       try {
         Errands(captain).Haggle(clicks);
       } catch (const PilotFailure&) {
         captain.PrintLastDeeds();
         throw;
       }
     }},
    {"wander VOYAGES [SEED]", "lives by chance, in this career and others; fails if one loses anything without a word",
     [](Pilot& pilot, Words& words) {
       const int voyages = words.Int();
       Wanderer(pilot, words.AtEnd() ? Random::Range(0, INT32_MAX) : words.Int()).Wander(voyages);
     }},
});

}  // namespace
