#pragma once

#include "engine/Engine.h"
#include "engine/input/Key.h"

/// Turns the mouse and touches into messages to UI objects, and into this frame's drag and zoom, which
/// cameras, maps and lists read. It sits on the UI camera, one to a scene.
///
/// A pressed object gets "Down", then "Up", then "Click" if it is released where it was pressed; a slider
/// gets "MoveSlider" in between. An object that answers "RequiresExtInput" (`SendMessageParams::bret1`)
/// also gets "DownExt", "DragExt", "UpExt" and "ClickExt", each with the `RayHit`.
class MUI_Input : public Component {
public:
  static inline Key backKeyCode = Key::Escape;
  /// From screen pixels to those of the world camera's target.
  static inline float camera2ResolutionMul = 1;

  // This frame's gestures, in pixels from the bottom left.

  static inline bool drag = false;
  static inline Vec2 vDrag;
  /// Where the drag has got to; x is negative when there is none.
  static inline Vec2 dragStart;
  static inline bool zoom = false;
  /// Positive zooms in.
  static inline float zoomVal = 0;
  /// Frames for which zooming is ignored.
  static inline int blockZoom = 0;
  static inline bool lastUpdateClickDown = false;

  // The press.

  static inline Ref<Object> MUIObject;
  static inline Vec3 hitPointMUI;
  static inline bool moveSlider = false;
  static inline bool moveScrollbar = false;
  /// What a press that missed the UI hit in the world, for that frame only.
  static inline Ref<Object> hitObject;
  static inline Vec3 hitPoint;

  // Cameras and layers.

  static inline Ref<Camera> pCamera;
  static inline Ref<Camera> pCamera2;
  static inline LayerMask MUIlayerMask;
  /// The world layers that a press can hit.
  static inline LayerMask layerMask;

  std::vector<std::string> initLayers;
  /// The world camera.
  Ref<Camera> cam;

  static void AddLayer(std::string_view layer);
  static void RemoveLayer(std::string_view layer);
  static void ClearLayerMask() { layerMask = {}; }
  static void SetCamera(Camera* worldCamera);
  static Camera* GetCamera() { return pCamera; }
  static LayerMask GetMUIlayerMask() { return MUIlayerMask; }
  static LayerMask GetAdditionalMUIlayerMask() { return layerMask; }
  static bool WasNowClickDown() { return lastUpdateClickDown; }
  /// The drag belongs to a slider or a list, so a camera should not follow it.
  static bool IsDraggingItem();
  /// Lets go of the pressed object, so that no "Click" follows.
  static void CancelPress();
  /// The nearest object under a screen point, on the UI layer or the extra ones.
  static std::optional<RayHit> Probe(Vec2 screenPoint, LayerMask extraLayers = {});

private:
  void OnCreated() override;
  void Update() override;
  bool UpdatesFirst() const override { return true; }

  static void DetectZoom();
  void TrackDrag();
  void DragTo(Vec2 pointer, float deadZoneSquared);
  void Press(Vec2 tapPos);
  void MovePress(Vec2 tapPos) const;
  void Release(Vec2 tapPos) const;
  static void ProbeWorld(Vec2 tapPos);

  bool extMessages = false;
  float dragDistance = 0;
};

/// Makes its object get "Click" on every frame while it is held, and nothing else.
class MUI_Continous : public Component {
  void Update() override;
  bool ClickIfUnder(Vec2 pointer);
};
