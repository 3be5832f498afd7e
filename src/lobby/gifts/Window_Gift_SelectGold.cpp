/*
 * Keeps an exact amount in step with a slider and a text field, then passes it to the giving
 * window. The slider writes the field through ShowAmount; the field is polled in Update and moves
 * the slider.
 */
#include "lobby/gifts/Window_Gift_SelectGold.h"

#include "lobby/gifts/Window_GiftGiver.h"
#include "state/Player.h"
#include "ui/widgets/MUI_InputText.h"
#include "ui/widgets/MUI_Slider.h"

COMPONENT(Window_Gift_SelectGold, FIELDS(inputValue, sliderValue, windowGiftGiver), MESSAGES(OnShowGiftGiverWindow));

void Window_Gift_SelectGold::OnEnabled() {
  sliderValue->SetValChangedCallback([this](MUI_Slider*, float, float) { FollowSlider(); });
  sliderValue->SetCustomVal(Player::GetGold() > 0 ? 0.5f : 0);
  sliderValue->UpdateSquarePos();
  FollowSlider();
}

void Window_Gift_SelectGold::FollowSlider() {
  amount = int(double(Clamp01(sliderValue->Value())) * Player::GetGold());
  ShowAmount();
}

void Window_Gift_SelectGold::FollowField() {
  // ShowAmount records what it writes, so its own text is not mistaken for typing.
  if (inputValue->GetText() == prevInputValue) return;
  prevInputValue = inputValue->GetText();
  if (prevInputValue.empty()) return;

  const int gold = Player::GetGold();
  const std::optional<int64_t> typed = Str::ParseInt64(prevInputValue);
  // With 1200 gold, "2000" becomes 1200; text that is no number keeps the last amount.
  amount = int(std::clamp<int64_t>(typed.value_or(amount), 0, gold));
  if (typed != amount) ShowAmount();
  if (gold == 0) return;
  sliderValue->SetCustomVal(float(amount) / float(gold));
  sliderValue->UpdateSquarePos();
}

void Window_Gift_SelectGold::ShowAmount() {
  prevInputValue = std::to_string(amount);
  inputValue->SetText(prevInputValue);
}

void Window_Gift_SelectGold::OnShowGiftGiverWindow() {
  // Takes in what was typed since the last Update.
  FollowField();
  windowGiftGiver->SetGivingGold(inputValue->GetText().empty() ? 0 : amount);
}
