// Sets up the sandbox services, and checks what the store has handed over.
#include "../Pilot.h"
#include "engine/services/Settings.h"
#include "state/Player.h"

namespace {

// The steps are kept as one string under a single setting, so they must all be given in one
// command.
void FailServices(Pilot&, Words& words) { Settings::Set("sandbox_failures", words.Rest()); }

void ExpectHoldings(Pilot&, Words& words) {
  const std::string what = words.Text();
  // All five figures are fetched on every call, whichever is asked for. A new one needs just
  // another entry here and a word in the usage text.
  const std::map<std::string, int> holdings{{"gold", Player::GetGold()},
                                            {"points", Player::GetSkillPoints()},
                                            {"kits", Player::special.GetRepairKitCount()},
                                            {"ships", Player::TotalShipsCount()},
                                            {"purchases", int(Player::GetInAppPurchaseLog().size())}};
  // Asking first turns a misspelt word into a readable failure, where at() would throw
  // std::out_of_range.
  if (!holdings.contains(what)) throw PilotFailure("nobody counts " + what);
  // The count must match exactly; having more fails too.
  if (holdings.at(what) != words.Int()) throw PilotFailure(fmt::format("he has {} {}", holdings.at(what), what));
}

const bool kRegistered = Pilot::AddCommands({
    {"services-fail STEP...", "makes these steps of the sandbox services go wrong", FailServices},
    {"expect-owned WHAT COUNT", "fails unless he has so much gold, points, kits, ships or purchases", ExpectHoldings},
});

}  // namespace
