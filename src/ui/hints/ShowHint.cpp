/*
 * Puts a random hint on a text object as it is created, and opens a delayed message box for
 * players up to a given level.
 */
#include "ui/hints/ShowHint.h"

#include "frame/platform/Platform.h"
#include "sea/controller/Mission_UI.h"
#include "state/Player.h"
#include "ui/UI.h"
#include "ui/text/Trl.h"

COMPONENT(ShowHint);
COMPONENT(ShowMessaageBox, FIELDS(text, maxLevel, delay));

namespace {

constexpr int kConquestHint = 6;
/// It speaks of other platforms, which some stores do not allow.
constexpr int kCrossPlatformHint = 25;

}  // namespace

std::string ShowHint::GetHintText(int number) {
  const std::string key = fmt::format("tHint{}", number);
  // Only this hint's text is formatted with the gold reward.
  return number == kConquestHint ? Trl::GetFormat(key, Player::attackTownGoldReward) : Trl::Get(key);
}

void ShowHint::OnCreated() {
  int number = Random::Range(0, kHintCount);
  // Hint 26 stands in for 25 here, and is still below kHintCount, so the key stays in range.
  if (number == kCrossPlatformHint && (Platform::iOS || (Platform::macOsStandalone && !Platform::steam))) ++number;
  UI::SetText(object, GetHintText(number));
}

void ShowMessaageBox::Start() {
  if (Player::GetLevel() <= maxLevel) CallAfter(delay, [this] { Mission_UI::MessageBox(text); });
}

void ShowMessaageBox::Verify() const { UI::VerifyKey(*this, text); }
