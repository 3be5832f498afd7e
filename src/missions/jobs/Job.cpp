#include "missions/jobs/Job.h"

bool Job::IsJobOnMission() const {
  // TODO
  return false;
}

bool Job::IsJobCaptureShip() const {
  // TODO
  return false;
}

bool Job::IsJobAttackTown() const {
  // TODO
  return false;
}

void Job::Clear() {
  // TODO
  type = eJob::none;
}

std::string Job::GetLocationText() const {
  // TODO
  return "";
}
