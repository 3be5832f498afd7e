#pragma once

#include "engine/Engine.h"

enum class eCargo;
enum class eParty;

ENUM(eJob, none, passenger, cargo, smuggle, escort, attackTown, cure, protectTown, captureShip, sideQuest);

/// The player's tavern job or active side quest. It is not saved.
class Job {
public:
  eJob type = eJob::none;
  int area = 0;
  int area2 = 0;
  int startArea = 0;
  int price = 0;
  eCargo cargo{};
  int ship = 0;
  eParty party{};
  eJob lastJobType = eJob::none;

  bool Has() const { return type != eJob::none; }
  eJob GetJobType() const { return type; }
  int GetArea() const { return Has() ? area : -1; }
  int GetArea2() const { return Has() ? area2 : -1; }
  int GetStartArea() const { return Has() ? startArea : -1; }
  bool IsJobOnMission() const;
  bool IsJobCaptureShip() const;
  bool IsJobAttackTown() const;
  void Clear();

  std::string GetLocationText() const;
};
