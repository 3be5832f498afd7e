#pragma once

#include "engine/Engine.h"
#include "state/cargo/eCargo.h"

class Mission;
enum class eParty;

ENUM(eJob, none, passenger, cargo, smuggle, escort, attackTown, cure, protectTown, captureShip, sideQuest);

/// The player's one job: what the tavern offered, or the active side quest. It is settled in the next port. A fight at
/// sea waits until then, through an ambush, a retreat, a defeat or repairs where it was taken. A job is never saved.
class Job {
public:
  eJob type = eJob::none;
  int area = 0;   ///< The destination, or the place of the fight.
  int area2 = 0;  ///< The treasure island of a side quest.
  int startArea = 0;
  int day = 0;    ///< When it was offered.
  int price = 0;  ///< For cargo and contraband, of each unit.
  eCargo cargo = eCargo::rum;
  int ship = 0;    ///< The type of the merchantman to escort.
  eParty party{};  ///< The employer, or the attacker of a town to protect.
  eJob lastJobType = eJob::none;
  std::shared_ptr<Mission> mission;  ///< The fight at `area`, when that is a spot at sea.

  bool Has() const { return type != eJob::none; }
  eJob GetJobType() const { return type; }
  int GetArea() const { return Has() ? area : -1; }
  int GetArea2() const { return Has() ? area2 : -1; }
  int GetStartArea() const { return Has() ? startArea : -1; }
  bool IsJobOnMission() const;
  bool IsJobCaptureShip() const;
  bool IsJobAttackTown() const;
  static bool IsTownArea(int area);

  /// The offer, for the tavern.
  std::string GetText() const;
  /// The line under the destination on the chart.
  std::string GetLocationText() const;

  /// What the tavern offers: the same all day, and no job until the player takes it.
  static const Job& TodaysOffer();
  /// Makes this today's offer.
  void Generate();
  void Take(const Job& offer);
  void ActivateSideQuest(int questArea, int questArea2);
  /// On arrival, pays or cancels the job and returns what to tell the player; empty while it goes on.
  std::string Check();
  void Clear();
  /// Whoever calls at another port, be it to take it, or goes cruising comes too late for a fight at sea.
  bool HasMissedFight() const;

private:
  // JobOffers.cpp.
  void GenerateFor(int dayOfCycle);
  void GenerateTrip(eJob kind);
  void GeneratePassenger();
  void GenerateCargo();
  void GenerateSmuggle();
  void GenerateEscort();
  void GenerateCure();
  void GenerateCaptureShip(const std::vector<int>& freeMisLoc);
  void GenerateAttackTown();
  void GenerateProtectTown();

  // JobSettlement.cpp.
  std::string CheckPassenger();
  std::string CheckCure();
  std::string CheckEscort();
  std::string CheckCargo();
  std::string CheckCaptureShip();
  std::string CheckTownBattle(std::string_view wrongPortKey);
  bool HasArrived() const;
  bool IsInAnotherTown() const;
  std::string Pay(int gold, std::string message);
  std::string Fail(std::string message);
};
