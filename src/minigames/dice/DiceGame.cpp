/*
 * Plays a dice game of up to two throws and pays a prize for the sum. Throw and Throw2 share
 * RollFreeDice, which rolls the dice not held and waits until all are locked; OfferNextStep then
 * chooses between another throw and the claim. In result, 0 marks a free die and another value the
 * face of a held one. The stage limits throwing and holding, and roll keeps a second throw from
 * starting during the first.
 */
#include "minigames/dice/DiceGame.h"

#include "engine/render/Text.h"
#include "frame/startup/LoadingLevel.h"
#include "minigames/dice/Dice.h"
#include "minigames/dice/FaceButton.h"
#include "state/daily/DailyReward.h"
#include "ui/UI.h"
#include "ui/scroll/MUI_Scroll.h"
#include "ui/sound/MUI_Sound.h"
#include "ui/text/Trl.h"

COMPONENT(DiceGame,
          FIELDS(dice, button, text, rewardList, buttonThrow, buttonThrow2, buttonClaim, buttonClose, rewardInfoScroll),
          MESSAGES(Throw, Throw2, HoldDice, Claim, Close, OnShowHideRewardInfo));

namespace {

constexpr float kFlightSeconds = 1;
constexpr float kPollSeconds = 0.5f;
// With a poll each half second, dice that will not settle are shaken every two seconds.
constexpr int kPollsBetweenShakes = 4;
constexpr int kFirstGoldSum = 4;
constexpr Color kHeldTint = Rgb(0.5f, 1, 0.5f);

struct Prize {
  int gold = 0;
  int skillPoints = 0;
  int repairKits = 0;
  std::string words;
};

Prize PrizeFor(int sum) {
  if (sum == 2) return {.repairKits = 2, .words = Trl::Get("tTwoRepairKits")};
  if (sum == 3) return {.repairKits = 1, .words = Trl::Get("tOneRepairKit")};
  if (sum == 12) return {.skillPoints = 1, .words = Trl::Get("tOneSkillPoint")};
  if (sum < 2 || sum > 12) return {};
  // The sums 2, 3 and 12 and those out of range have returned above, so 4 to 11 remain and give
  // the indices 0 to 7.
  const int gold = DiceGame::goldRewards[size_t(sum - kFirstGoldSum)];
  return {.gold = gold, .words = fmt::format("{} {}", gold, Trl::Get("tcoins"))};
}

/// Two blanks are as wide as a digit. The scene puts an icon at the end of each line.
std::string RewardList() {
  std::string list = "  2   =    2x\n  3   =    1x\n";
  for (int sum = kFirstGoldSum; const int gold : DiceGame::goldRewards) {
    list += fmt::format("{}{}   =  {}\n", sum < 10 ? "  " : "", sum, gold);
    ++sum;
  }
  return list + "12   =  1x";
}

}  // namespace

void DiceGame::Start() {
  UI::SetText(rewardList, RewardList());
  ResetGame();
}

void DiceGame::ResetGame() {
  stage = 1;
  result.assign(dice.size(), 0);
  for (Renderer* face : button) SetActive(face, false);
  for (Object* later : {buttonThrow2, buttonClaim, buttonClose}) later->SetActive(false);
  buttonThrow->SetActive(true);
  UI::SetKey(text, "tRewardWelcome");
}

Task DiceGame::Throw() {
  // A second press while the task is waiting would throw the dice again in mid-roll.
  if (roll) co_return;
  buttonThrow->SetActive(false);
  co_await RollFreeDice();
  OfferNextStep();
}

Task DiceGame::Throw2() {
  if (roll) co_return;
  // Set before the roll, so that HoldDice is closed and OfferNextStep can offer only the claim.
  stage = 2;
  buttonThrow2->SetActive(false);
  co_await RollFreeDice();
  OfferNextStep();
}

Task DiceGame::RollFreeDice() {
  roll = true;
  UI::SetKey(text, "tRolling");
  for (size_t i = 0; i < dice.size(); ++i) {
    if (result[i] == 0) {
      dice[i]->Throw();
      SetActive(button[i], false);
    } else {
      // A held die leaves the table but stays locked from the first roll, so it counts as ready at
      // once and still gives its face; its button stays to show it.
      SetActive(dice[i], false);
      FaceButton::Tint(*button[i], kWhite);
    }
  }
  co_await Seconds(kFlightSeconds);
  for (int poll = 1;; ++poll) {
    co_await Seconds(kPollSeconds);
    if (Dice::LockIfReady(dice)) break;
    // No free die is locked yet, so those that already lie flat hop too; held dice are inactive
    // and are skipped.
    if (poll % kPollsBetweenShakes == 0) Shake();
  }
  for (size_t i = 0; i < dice.size(); ++i) FaceButton::Show(*button[i], dice[i]->Result());
  roll = false;
}

void DiceGame::Shake() {
  for (Dice* die : dice) die->Shake();
}

void DiceGame::HoldDice(int i) {
  if (stage != 1) return;
  int& held = result.at(size_t(i));
  // Works as a switch: a free die takes on its face, and a held one becomes free again.
  held = held == 0 ? dice[i]->Result() : 0;
  FaceButton::Tint(*button[i], held == 0 ? kWhite : kHeldTint);
  // Holding the last free die leaves nothing to throw, so the button changes to the claim, and
  // freeing one changes it back.
  OfferNextStep();
}

void DiceGame::OfferNextStep() {
  const bool mayThrow = stage == 1 && std::ranges::count(result, 0) > 0;
  UI::SetKey(text, mayThrow ? "tRewardStage2" : "tClaimRewardInfo");
  buttonThrow2->SetActive(mayThrow);
  buttonClaim->SetActive(!mayThrow);
}

void DiceGame::Claim() {
  // Otherwise a die could be freed now, and the prize claimed again.
  stage = 2;
  buttonClaim->SetActive(false);
  buttonClose->SetActive(true);

  int sum = 0;
  // Held and thrown dice are both locked, so the sum agrees with the faces on the buttons.
  for (const Dice* die : dice) sum += die->Result();
  const Prize prize = PrizeFor(sum);
  DailyReward::AddPrize(prize.gold, prize.skillPoints, prize.repairKits);
  UI::SetText(text, Str::Trim(Trl::Get("tRewardReceived") + " " + prize.words));
  MUI_Sound::Play(MUI_Sound::kCoins);
}

void DiceGame::Close() { LoadingLevel::LoadLevel(LoadingLevel::levelMainMenu, false); }

void DiceGame::OnShowHideRewardInfo() {
  // Goes to the end it is farther from: below the middle to 1, otherwise to 0.
  if (rewardInfoScroll) rewardInfoScroll->SetPosYScaled(rewardInfoScroll->GetPosYScaled() < 0.5f ? 1 : 0);
}
