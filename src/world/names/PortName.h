#pragma once

#include "engine/Engine.h"

/// The plate that tells, in port, today's date and where the player is.
class PortName : public Component {
public:
  Ref<Text> text;
  Ref<Object> bkg;

  /// Today as it is written: "19 III 1768".
  static std::string DateText();

private:
  Task Write();
  void OnEnabled() override { StartTask(Write()); }
};
