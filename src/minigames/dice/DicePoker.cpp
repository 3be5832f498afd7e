/*
 * Plays one game of dice poker through button messages and coroutines. `Start` gives each side
 * five dice and sets the table, and `Bet` lays the first stake. `Throw` then rolls the player's
 * free dice, lets the computer choose its holds and rolls for it. `stage` decides whether that
 * ends in `OfferRound` or `CountResult`. Stakes leave the purse as they are laid, and `gold` holds
 * them doubled until the game is decided.
 */
#include "minigames/dice/DicePoker.h"

#include "engine/render/Text.h"
#include "frame/startup/LoadingLevel.h"
#include "minigames/dice/Dice.h"
#include "minigames/dice/FaceButton.h"
#include "state/Player.h"
#include "ui/UI.h"
#include "ui/text/Trl.h"
#include "ui/widgets/MUI_Fade.h"

COMPONENT(DicePoker,
          FIELDS(dice, button, text, goldText, pGoldText, buttonThrow, buttonRaise, buttonWait, buttonBet, buttonClose,
                 buttonOK),
          MESSAGES(Bet, Raise, HoldDice, Throw, GetMoney, Close));

namespace {

constexpr int kLastRound = 3;
constexpr float kFadeSeconds = 2;
constexpr float kFlightSeconds = 1;
constexpr float kPollSeconds = 0.5f;
constexpr float kShakeSeconds = 1.5f;
constexpr float kThinkingSeconds = 1;
constexpr Color kHeldTint = Rgb(0.5f, 0.5f, 0.5f);
constexpr PokerHolds kAllHeld{true, true, true, true, true};

/// Where each die leaves the hand, from the pattern die, in steps of `kStartSpacing`.
constexpr Vec3 startPos[] = {{0, 0, 0},    {-1, 0, 0.3f}, {1, 0, 0.2f}, {-0.5f, 1, 1},    {0.5f, 1, 0},
                             {0, 0, 7.4f}, {-1, 0, 6.8f}, {1, 0, 7},    {-0.5f, 1, 7.2f}, {0.5f, 1, 7}};
constexpr float kStartSpacing = 0.4f;

void ChangePurse(int amount) {
  Player::AddGold(amount);
  Player::SaveInPoker();
}

}  // namespace

void DicePoker::Start() {
  MUI_Fade::In(kFadeSeconds);
  Random::Seed(TruncateToInt(Time::Real()));
  MakeDice();
  ResetGame();
  StartTask(ShakeWhileRolling());
}

// `index` runs through both sides, 0 to 4 for the player and 5 to 9 for the computer, so `button`
// and `startPos` must keep that order.
void DicePoker::MakeDice() {
  size_t index = 0;
  for (Side* side : {&player, &computer}) {
    for (int slot = 0; slot < kPokerDice; ++slot, ++index) {
      Object* die = dice->object->Clone(dice->object->Position() + kStartSpacing * startPos[index]);
      die->SetActive(false);
      side->dice[slot] = &die->Require<Dice>();
      side->buttons[slot] = button.at(index);
    }
  }
  dice->object->Destroy();
}

void DicePoker::ResetGame() {
  bet = kLowestStake;
  stage = 1;
  gold = 0;
  for (Side* side : {&player, &computer}) {
    side->result = {};
    side->hold = {};
  }
  for (Renderer* face : button) FaceButton::Show(*face, 0);
  for (Object* later : {buttonOK, buttonThrow, buttonRaise, buttonWait}) later->SetActive(false);
  buttonClose->SetActive(true);
  buttonBet->SetActive(CanAffordBet());
  Say(Trl::Get("tPokerBet"));
  PrintGold();
}

void DicePoker::Close() { LoadingLevel::LoadLevel(LoadingLevel::levelGame, true); }

// Gold.

bool DicePoker::CanAffordBet() const { return Player::GetGold() >= bet; }

// Checks the stake itself, because the button was offered against the lowest one. The stake stays
// in `bet`, so a raise costs the same again.
void DicePoker::Bet(int stake) {
  if (Player::GetGold() < stake) return;
  bet = stake;
  buttonClose->SetActive(false);
  buttonBet->SetActive(false);
  buttonThrow->SetActive(true);
  Say(Trl::Get("tPokerRound1"));
  Stake();
}

void DicePoker::Raise() {
  buttonRaise->SetActive(false);
  Stake();
}

void DicePoker::Stake() {
  // The computer's half comes from no purse: a stake of 5 takes 5 from the player and puts 10 on
  // the table.
  ChangePurse(-bet);
  gold += 2 * bet;
  PrintGold();
}

void DicePoker::PrintGold() {
  UI::SetText(pGoldText, std::to_string(Player::GetGold()));
  UI::SetText(goldText, fmt::format("{} {}", Trl::Get("tBetOnTable"), gold));
}

// A round.

void DicePoker::HoldDice(int slot) {
  // In round 1 there are no values to keep, and after round 3 the game is decided.
  if (roundUnderWay || stage < 2 || stage > kLastRound || slot < 0 || slot >= kPokerDice) return;
  PokerHolds holds = player.hold;
  holds[slot] = !holds[slot];
  Hold(player, holds);
  buttonThrow->SetActive(holds != kAllHeld);
  buttonWait->SetActive(holds == kAllHeld);
}

Task DicePoker::Throw() {
  if (roundUnderWay) co_return;
  roundUnderWay = true;
  for (Object* choice : {buttonThrow, buttonWait, buttonRaise}) choice->SetActive(false);
  SetActive(text, false);
  co_await Roll(&player);
  // `CountDices` has cleared the holds. The player enters the next round with all five held, and
  // frees those he wants to throw.
  Hold(player, kAllHeld);

  // In round 1 the computer has no hand yet and its holds are empty, so it throws all five.
  if (stage > 1) {
    Hold(computer, ComputerHolds(computer.result, player.result, stage == kLastRound));
    co_await Seconds(kThinkingSeconds);
  }
  co_await Roll(&computer);
  roundUnderWay = false;
  ++stage > kLastRound ? CountResult() : OfferRound();
}

Task DicePoker::Roll(Side* side) {
  ThrowActiveDices(*side);
  co_await Seconds(kFlightSeconds);
  // The first look comes 1.5 seconds after the throw, then one every half second. `roll` stays
  // true between looks, which lets `ShakeWhileRolling` shake the dice.
  do {
    co_await Seconds(kPollSeconds);
    roll = !Dice::LockIfReady(side->dice);
  } while (roll);
  CountDices(*side);
  for (Dice* die : side->dice) SetActive(die, false);
}

void DicePoker::ThrowActiveDices(Side& side) {
  for (int slot = 0; slot < kPokerDice; ++slot) {
    if (side.hold[slot]) {
      FaceButton::Tint(*side.buttons[slot], kWhite);
      continue;
    }
    &side == &player ? side.dice[slot]->Throw() : side.dice[slot]->ThrowBack();
    SetActive(side.buttons[slot], false);
  }
}

// Held slots keep their values, so the holds are read before they are cleared. With 5 5 held in
// the last two slots and 2 6 1 thrown, sorting gives 1 2 5 5 6: the old holds would now mark the
// wrong slots.
void DicePoker::CountDices(Side& side) {
  for (int slot = 0; slot < kPokerDice; ++slot) {
    if (!side.hold[slot]) side.result[slot] = side.dice[slot]->Result();
  }
  side.hold = {};
  std::ranges::sort(side.result);
  for (int slot = 0; slot < kPokerDice; ++slot) FaceButton::Show(*side.buttons[slot], side.result[slot]);
}

void DicePoker::Hold(Side& side, const PokerHolds& holds) {
  side.hold = holds;
  for (int slot = 0; slot < kPokerDice; ++slot) FaceButton::Tint(*side.buttons[slot], holds[slot] ? kHeldTint : kWhite);
}

Task DicePoker::ShakeWhileRolling() {
  for (;;) {
    co_await Seconds(kShakeSeconds);
    if (!roll) continue;
    for (Side* side : {&player, &computer}) {
      for (Dice* die : side->dice) die->Shake();
    }
  }
}

void DicePoker::OfferRound() {
  Say(Trl::Get(stage == kLastRound ? "tPokerRound3" : "tPokerRound2"));
  buttonWait->SetActive(true);
  buttonRaise->SetActive(CanAffordBet());
}

void DicePoker::CountResult() {
  for (Renderer* face : button) FaceButton::Tint(*face, kWhite);
  const int own = HandValue(player.result);
  const int theirs = HandValue(computer.result);
  Log::Info("{}  {}", own, theirs);
  // With 5 staked and raised twice, `gold` is 30. A win pays 30 and reports the gain of 15, a tie
  // returns 15, and a loss pays nothing, since the stakes have already left the purse.
  if (own > theirs) {
    Say(fmt::format("{} {} {}.", Trl::Get("tPokerWin"), gold / 2, Trl::Get("tcoins")));
    ChangePurse(gold);
  } else if (own == theirs) {
    Say(Trl::Get("tPokerTie"));
    ChangePurse(gold / 2);
  } else {
    Say(Trl::Get("tPokerLoose"));
  }
  gold = 0;
  PrintGold();
  buttonOK->SetActive(CanAffordBet());
  buttonClose->SetActive(true);
}

// Switches the text back on, because `Throw` hides it.
void DicePoker::Say(const std::string& message) {
  SetActive(text, true);
  UI::SetText(text, message);
}
