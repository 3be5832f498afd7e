#pragma once

#include "engine/Engine.h"

struct BoolRef;

/// The feel of a button: it shrinks, changes colour and sounds while pressed, and can be greyed out.
/// "Enabled" here is the button's state, not the component's.
class MUI_click_Effect : public Component {
public:
  Vec3 offset2;
  Vec3 scaleMul{0.95f, 0.95f, 1};
  std::shared_ptr<Material> material;
  std::shared_ptr<Material> materialDisabled;
  /// UI sound numbers; negative for none.
  int SoundNumDown = 0;
  int SoundNumUp = -1;
  int SoundNumClick = -1;

  void Down();
  void Up();
  void Click() const;
  void IsDown(BoolRef& answer) const;
  bool IsPressed() const { return down; }

  void Enable();
  void Disable();
  void SetEnabled(bool on) { on ? Enable() : Disable(); }
  void SetDisabled(bool off) { SetEnabled(!off); }
  bool IsEnabled() const { return !disabled; }
  bool IsDisabled() const { return disabled; }

private:
  void OnDisabled() override { SpringBack(); }
  void SpringBack();
  void Wear(const std::shared_ptr<Material>& look);
  void TakeOff(const std::shared_ptr<Material>& look);

  Vec3 orgPos, orgScale;
  std::shared_ptr<Material> orgMaterial;
  bool down = false;
  bool disabled = false;
};
