#pragma once

#include "state/fleet/Manifest.h"

class MUI_InputText;

/// Gives the selected ship a new name, typed or drawn by lot, for the painter's fee.
class Ship_UI_Rename : public Component {
public:
  static constexpr int maxNameLength = 16;

  Ref<MUI_InputText> inputName;
  Ref<Text> infoText;
  Ref<Object> buttonRename, buttonClose;

  /// Cuts a name to length and blanks the characters that saves and packets use as separators.
  static std::string CutOffName(std::string_view name);
  void OnGenerateShipName();
  void OnRename();

private:
  void OnEnabled() override;
  void SetManifest(ManifestPtr mi);

  ManifestPtr m;
  std::string startInputName;
};
