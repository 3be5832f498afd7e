// Proves that the goods and buildings that the code lists have their words and pictures.
#include "Checks.h"
#include "state/bases/eBuilding.h"
#include "state/cargo/Cargo.h"
#include "ui/text/Trl.h"

namespace {

// Logs each missing text and goes on, so that one run shows them all.
void RequireTexts(std::initializer_list<std::string> keys) {
  for (const std::string& key : keys) {
    if (!Trl::Has(key)) Log::Error("The text {} is needed", key);
  }
}

void CheckNames() {
  // Numbers are cast to the enum, so the kinds must run from 0 without gaps. The good ball needs
  // tCargo_ball, tCargoOf_ball and tCargoD_ball.
  for (int number = 0; number < kCargoKinds; ++number) {
    const std::string good = EnumName(eCargo(number));
    RequireTexts({"tCargo_" + good, "tCargoOf_" + good, "tCargoD_" + good});
    if (!Cargo::GetIcon(eCargo(number))) Log::Error("The material cargo/{} is needed", good);
  }
  for (int kind = 0; kind < kBuildingKinds; ++kind) {
    const std::string building = EnumName(eBuilding(kind));
    RequireTexts({"t" + building, "t" + building + "_Descr"});
  }
}

const bool kRegistered = Checks::Add("names", CheckNames);

}  // namespace
