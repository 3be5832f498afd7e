#pragma once

#include "engine/Engine.h"

/// The helm: the HUD's wheel, turned by dragging, by the steering keys, by two hold buttons or by tilting the device.
/// It alone reads the steering keys, so it stays active while the wheel is not drawn.
class koloSterowe : public Component {
public:
  static inline float maxAngle = 60;

  Ref<Camera> pCamera;
  Ref<Object> kolo;                     ///< The part that turns; its collider takes the touches.
  std::array<Ref<Renderer>, 2> arrows;  ///< Keep left, keep right.
  std::shared_ptr<Material> matGreenArrow, matGrayArrow;
  Ref<Object> accelerometer;  ///< The switch for tilt steering.

  float angle = 0;  ///< Degrees; positive turns left.
  bool right = false;
  bool left = false;

  /// Either button lets go of a hold that is on.
  void KeepRight() { ToggleHold(right); }
  void KeepLeft() { ToggleHold(left); }

private:
  void Update() override;
  void ShowButtons();
  void ToggleHold(bool& side);
  void EaseTo(float target, float rate);
  void FindPoint();
  void FollowPointer();
  void FollowKeys();

  Vec3 point, startPoint;
  bool hasPoint = false;
  bool drag = false;
};

/// Gives the HUD's wheel another look while tilt steers.
class SteerWheelMaterial : public Component {
public:
  std::array<std::shared_ptr<Material>, 2> mat;  ///< Normal, tilt.

private:
  void OnCreated() override;
  void Update() override;

  Ref<Renderer> r;
};
