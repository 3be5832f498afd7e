#pragma once

#include "harbour/trade/AmountPicker.h"

/// An amount picker that is a window of its own, for any screen that needs a number.
class CargoHelper : public AmountPicker {
public:
  Ref<Renderer> icon;
  Ref<Text> weightText;

  /// Asks for 1 to `max` + 1 units of weight `w` each (0 hides the weight). The answer goes to `parentGO` as the
  /// message "CargoHelperEnd"; none is sent when the player backs out. Without a suggestion, all lie ready.
  void StartHelper(int max, int w, std::string cname, std::shared_ptr<Material> iconMaterial, Object* parentGO,
                   std::optional<int> suggested = std::nullopt);
  void End();

private:
  void OnDisabled() override;
  std::string PickedName() const override { return cargoName; }
  void ShowPickedFigures() override { ShowFigure(weightText, weight * moveAmount); }

  Ref<Object> parent;
  std::string cargoName;
  int weight = 0;
};
