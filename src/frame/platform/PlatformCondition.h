#pragma once

#include "engine/Engine.h"

/// Shows its object only in the chosen builds.
class PlatformCondition : public Component {
public:
  bool showIfGoogle = true;  ///< On a phone or tablet.
  bool showIfGoogle_4_PC = true;
  bool showIfGoogle_ChromeOS = true;
  bool showIfAmazonAppstore = true;
  bool showIfUDP = true;
  bool showIfWindowsPhone = true;
  bool showIfWindowsStore = true;
  bool showIfWindowsSteam = true;
  bool showIfWindowsOther = true;
  bool showIfIOS = true;
  bool showIfMacOsAppStore = true;
  bool showIfMacOsSteam = true;
  bool showIfLinuxSteam = true;  ///< Also stands for the plain desktop build.
  bool destroyIfNotShow = false;

private:
  void OnCreated() override;
  bool SuitsBuild() const;
};
