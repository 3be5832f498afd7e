#include "missions/jobs/IndependentMissionsReport.h"

Task CheckInfoAboutIndependentMissions() {
  // TODO
  co_return;
}
