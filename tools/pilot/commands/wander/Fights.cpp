/*
 * Ends a meeting at sea in one of four ways, drawn by MeetFate: he wins, flees, loses or leaves
 * the game. Win and Lose read the stored save before the first shot, because a beaten captain goes
 * home to that state and GoHomeBeaten compares him with it. A winner is held to the belongings he
 * had before the fight instead.
 */
#include "Fights.h"

#include "Belongings.h"
#include "missions/jobs/Job.h"
#include "sea/command/ShipControl.h"
#include "ships/Ship.h"
#include "ships/ShipRules.h"
#include "ships/ShipsManager.h"
#include "state/Player.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "ui/hints/IngameUI.h"

void Fights::MeetFate() {
  captain.Settle();  // Nothing happens to him while he looks at the chart.
  // One roll decides: 0 to 59 wins, 60 to 74 flees, 75 to 89 loses, and 90 to 99 leaves the game.
  const int roll = captain.Roll(0, 100);
  if (roll < 60) return Win();
  if (roll < 75) return Flee();
  if (roll < 90) return Lose();
  restarts.ComeBackLater();
}

void Fights::Win() {
  captain.Note("fights in {}", Drifter::Place());
  const Belongings before;
  const std::string stored = Player::LoadGameSave();
  captain.Forget();
  const bool mauled = captain.Chance(30);
  if (mauled) TakeDamage();
  if (Captain::HasFoes() || Player::attackTown) {
    // No prizes are taken while he attacks a town. Otherwise he tries for them 80 times in 100 if
    // his job is a capture, and 50 if not.
    const bool takesPrizes = !Player::attackTown && captain.Chance(Player::job.IsJobCaptureShip() ? 80 : 50);
    captain.Do("{}", takesPrizes ? "subdue-foes" : Player::attackTown ? "rout" : "sink-foes");
  }
  if (!mauled) TakePrize();  // Coming alongside could sink a wreck.
  captain.ClearTheSea();
  // Must come before the checks below, which expect him to have kept everything; a beaten man is
  // measured by the stored save.
  if (Captain::IsBeaten()) {
    captain.Note("goes down by the last shot");
    return GoHomeBeaten(stored);
  }
  // A quest that has failed sends him back there.
  if (Player::IsInBaseOrTown()) return restarts.RequireBelongings();
  before.RequireKept(captain);
  // A base that is his by name but still besieged does not count as held.
  const bool heldBase = Player::IsOwnBase(Player::area) && Player::area != Player::special.GetBaseUnderSiege();
  if ((Player::attackTown && !Player::attackTownVictory) || (Player::attackingEnemyBase && !heldBase))
    throw PilotFailure("he may sail away before the port that he has won is his");
}

void Fights::TakePrize() {
  const ShipsManager::Ships ships = ShipsManager::GetShips();
  const auto prize = std::ranges::find_if(ships, [](const Ref<Ship>& ship) {
    return ship && ship->party == eParty::whiteFlag && !ShipData::IsCargo(ship->manifest->typeID);
  });
  // Without a ship of his own there is nothing to bring alongside.
  if (prize == ships.end() || !ShipControl::GetShip()) return;
  captain.Settle();
  (*prize)->object->name = "Prize";
  captain.Do("alongside Prize 12");
  // Not getting close enough in time is no failure; he just goes without the prize.
  if (!captain.pilot.RunUntil([] { return Captain::CanClick("BoardButton"); }, 4 * 60)) return;
  captain.Do("click BoardButton");
  // Capture may be offered twice in a row, and each order is given only if its button is there by
  // then.
  for (const char* order : {"Capture", "Capture", "CastOff"}) {
    if (Captain::CanClick(order)) captain.Do("click {}", order);
  }
  captain.Note("boards a prize, and has {} ships", ShipControl::GetShips().size());
}

void Fights::TakeDamage() {
  const std::vector<Ref<Ship>> fleet = ShipControl::GetShips();
  for (const Ref<Ship>& ship : fleet) {
    Manifest& papers = *ship->manifest;
    // The roll leaves out its upper end, so a hull of 100 gives 25 to 99, and with the one added
    // 26 to 100: damaged perhaps, but never sunk or mended.
    papers.SetHull(captain.Roll(papers.GetHull() / 4, papers.GetHull()) + 1);
    papers.crew = captain.Roll(1, papers.crew + 1);
  }
  // An only ship is never lost here, and a fleet is spared half the time.
  if (fleet.size() < 2 || captain.Chance(50)) return;
  captain.Note("loses a ship");
  const Ref<Ship> victim = captain.Pick(fleet);
  // She goes down, or strikes for want of hands.
  captain.Chance(50) ? victim->HitHull(ShipRules::kFatalDamage, eParty::player, false)
                     : victim->HitCrew(ShipRules::kFatalDamage, false, eParty::player);
  captain.Do("wait 1s");
  captain.Look();
  captain.Do("wait 8s");
}

void Fights::Flee() {
  constexpr float kOutOfSight = 3000;
  captain.Note("flees from {}", Drifter::Place());
  // Each try pushes strangers nearer than 1500 to the right by 3000, from 1000 to 4000 for
  // instance. Those already beyond stay put, so further tries do not drive them on.
  captain.Await("his escape", [&] {
    for (const Ref<Ship>& ship : ShipsManager::GetShips()) {
      if (ship && ship->party != eParty::player && ship->object->Position().x < kOutOfSight / 2)
        ship->object->Move(kRight * kOutOfSight);
    }
    captain.Settle();
    return captain.TryChart();
  });
}

void Fights::Lose() {
  const std::string stored = Player::LoadGameSave();
  if (captain.Chance(50) || !ShipControl::GetShip()) {
    captain.Note("is beaten in {}", Drifter::Place());
    captain.Do("defeat");
  } else {
    captain.Note("goes down with all hands in {}", Drifter::Place());
    for (const Ref<Ship>& ship : ShipControl::GetShips()) ship->HitHull(ShipRules::kFatalDamage, eParty::player, false);
  }
  GoHomeBeaten(stored);
}

void Fights::GoHomeBeaten(const std::string& stored) {
  // The home port may be a scene of the same name, so the name cannot tell when he has left. This
  // reference turns empty once the window goes with its scene.
  const Ref<Object> ofThisScene = IngameUI::GetWindow();
  captain.Await("the way home", [&] {
    if (Captain::IsBeaten()) {
      captain.Do("click DefeatWindow/BackToPort");
    } else if (ofThisScene) {
      captain.AnswerWindow();
    }
    return !ofThisScene;
  });
  restarts.RequireRestored(stored);
}
