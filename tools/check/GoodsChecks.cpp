// Proves that every trade good has its words and its picture.
#include "Checks.h"
#include "state/cargo/Cargo.h"
#include "ui/text/Trl.h"

namespace {

void CheckGoods() {
  for (int number = 0; number < kCargoKinds; ++number) {
    const std::string name = EnumName(eCargo(number));
    for (const char* text : {"tCargo_", "tCargoOf_", "tCargoD_"}) {
      if (!Trl::Has(text + name)) Log::Error("The good {} needs the text {}{}", name, text, name);
    }
    if (!Cargo::GetIcon(eCargo(number))) Log::Error("The good {} needs the material cargo/{}", name, name);
  }
}

const bool kRegistered = Checks::Add("goods", CheckGoods);

}  // namespace
