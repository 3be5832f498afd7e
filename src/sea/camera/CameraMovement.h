#pragma once

#include "engine/Engine.h"

class Ship;
enum class eBuilding;

/// The camera of the sea scene: an orbit around the ship, the captain's eye on deck, the spyglass, the view of a
/// town, or free flight.
///
/// It also keeps the floating origin. When it strays far from the scene's origin, everything is shifted back under
/// it, so that a point W of the world stands in the scene at W + `worldOffset`. Subtract the offset from a position
/// that is sent or kept, and add it to one that is received or recalled.
class CameraMovement : public Component {
public:
  /// The camera's own object.
  static inline Ref<Object> t;
  static inline Vec3 worldOffset;
  static inline Vec3 backFromTreasureIslandWorldOffset;  ///< Taken by the next sea scene.
  /// Cleared by screens that take the whole touch area.
  static inline bool moveEnabled = true;
  static inline float kbdZoomSpeed = 10;

  static inline bool firstPerson = false;
  static inline bool topView = false;
  static inline Vec3 topViewOffset = kOne;

  static inline bool spyglass = false;
  static inline Vec3 spyglassDir;
  static inline Ref<Object> zoomFrom;       ///< The spyglass's eye point.
  static inline float zoomSpyglass = 0.5f;  ///< 0 to 1.

  /// While set, the camera circles this instead of a ship.
  static inline Ref<Object> town;
  /// The building that keeps `town` on itself; `num` for none.
  static eBuilding lookAtBuilding;

  static bool Spyglass() { return spyglass; }
  /// From a switch of the spyglass until the end of the next frame.
  static bool IsSpyglassChanged() { return spyglassChanged > 0; }
  static void SpyglassOn();
  static void SpyglassOff();
  static void SetSpyglassDir(Vec3 d) { spyglassDir = d; }
  static Vec3 GetSpyglassDir() { return spyglassDir; }

  static void SwitchTopView();
  static bool IsTopViewOn();
  static bool FirstPersonMode() { return firstPerson; }

  /// Whether a point is too far away for fine detail. Nothing is, through the spyglass.
  static bool LOD(Vec3 pos);
  static bool LOD2(Vec3 pos) { return LOD(pos); }

  static void SetBackFromTreasureIslandWorldOffset(Vec3 offset) { backFromTreasureIslandWorldOffset = offset; }
  static void ResetCameraOnSetShipBookMode(bool on) { resetLerp = on ? Reset::intoShipBook : Reset::outOfShipBook; }
  static void ResetCameraOnChangeShipBook() { resetFirstPerson = true; }

  /// For the screens of a port that show a ship off: backs away until all of her is in view, and circles to a side.
  /// A closer view shows a part of her, but never from on deck.
  static void FrameShip(const Ship& ship, float closeness = 1);
  /// `sidestep`, in metres at zoom 1, moves the eye to the right, and so the ship clear of a panel on that side.
  static void TurnOrbitTo(float yaw, float sidestep = 0);

  void SetZoom(float value);
  void TiltOrbit(float degrees);
  void NextCamera(int a);
  void ResetWorldToZero();

  Ref<Object> cubemap;            ///< The sky, which travels with the camera.
  Ref<Object> pointsGO;           ///< The pivot that follows the ship.
  Ref<Object> freeCameraRotator;  ///< Its child: turned by dragging, scaled by zooming.
  Ref<Object> freeCameraPos;      ///< The rotator's child: where the camera stands.
  std::vector<Ref<Object>> point;
  Ref<Object> MUI_Camera;  ///< What shares its layer is no part of the world, and never shifted.

  int index = 0;
  float zoom = 1;  ///< Scales the distance from the pivot.
  float zoomMax = 2.5f;
  float view = 25;        ///< Degrees that the rotator looks down.
  float view2 = 0;        ///< Degrees that the camera looks up once the orbit is level; never positive.
  bool isTurned = false;  ///< The player, or a screen, has turned the orbit: no fight turns it any more.

private:
  enum class Reset { none, intoShipBook, outOfShipBook };

  void OnCreated() override;
  void Start() override;
  void Update() override;
  void LateUpdate() override;

  void UpdatePalmDirectionAndLight();
  void AimSpyglass();
  void ReadDrag();
  static bool IsUnlocked();
  bool IsDraggingView() const;

  void MovePivot(Object& target);
  void ShipCamera(Ship& ship, bool spectator);
  void SpyglassCamera(Ship& ship);
  void OrbitCamera(Ship& ship, bool spectator);
  void FirstPersonCamera(Ship& ship);
  void TownCamera();
  void FreeCamera();
  void SetLens(float fieldOfView, float sideMargin = 0);
  void StandOnRig();

  static inline int spyglassChanged = 0;
  static inline Reset resetLerp = Reset::none;
  static inline bool resetFirstPerson = false;

  Ref<Camera> myCamera;
  Ref<Object> follow;
  float standOff = 0;    ///< Metres, at zoom 1, to the right of the rig.
  bool lookDown = true;  ///< Which of the two pitches a vertical drag moves.
  bool drag = false;
  Vec2 vDrag;       ///< Pixels in this frame.
  Vec2 vStartDrag;  ///< Zero while unset.
};
