#pragma once

#include "engine/Engine.h"

/// Puts a random piece of advice on its object's text, for the loading screen.
class ShowHint : public Component {
public:
  static constexpr int kHintCount = 33;

  static std::string GetHintText(int number);

private:
  void OnCreated() override;
};

/// Opens a message box for beginners shortly after its object starts.
class ShowMessaageBox : public Component {
public:
  /// A text key.
  std::string text = "text";
  int maxLevel = 3;
  float delay = 1;

  void Verify() const override;

private:
  void Start() override;
};
