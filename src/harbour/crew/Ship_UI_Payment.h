#pragma once

#include "engine/Engine.h"

/// The weekly wages. When they are due on arrival in port, buttons that open the prompt cover the ways of moving on,
/// until the captain has paid or put the crew off for a day.
class Ship_UI_Payment : public Component {
public:
  Ref<Text> textPay;  ///< A child of the prompt.
  Ref<Object> buttonPay;
  /// What paying, and what waiting, does to the captain's reputation.
  std::array<Ref<Text>, 2> textInfoButton;
  Ref<Object> buttonPayOnMap, buttonPayOnSkipDay, buttonPayOnSkipDay2;
  Ref<Object> windowInfo;
  Ref<Text> textInfo;

  /// The key of the word for that many coins, for languages with two plurals.
  static const char* CoinsKey(int amount);
  bool IsPaymentRequired() const { return buttonPayOnMap && buttonPayOnMap->IsActiveSelf(); }
  /// Opens the prompt.
  void UpdatePaymentText();
  void PaymentPay();
  void PaymentWait();

private:
  void Start() override { StartTask(StartYielded()); }
  Task StartYielded();
  void ShowPayButtons(bool on);

  int toPay = 0;
};
