/*
 * Finds a spot for a mark that lies on screen and clear of the HUD. Show tests the wanted place
 * first, then walks from it toward a point on the water near the middle of the picture and narrows
 * down the first free spot. The HUD's rectangles are gathered four times a second and kept between
 * calls, so one instance should serve from frame to frame.
 */
#include "sea/hud/FreeWater.h"

#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/render/Screen.h"
#include "sea/camera/CameraMovement.h"
#include "ui/hints/IngameUI.h"
#include "ui/input/MUI_Input.h"

namespace {

constexpr float kLookSeconds = 0.25f;
constexpr float kMarkRadius = 2.5f;   // Metres.
constexpr float kNearest = 22;        // Metres ahead of the eye, which on deck would see little else than the mark.
constexpr float kLeastRoom = 0.025f;  // Of the screen's height.
constexpr float kMiddle = 0.42f;      // Of the screen's height; what lies higher may be sky.
constexpr float kLeastSlope = 0.05f;
constexpr int kSteps = 24;
constexpr int kRefinements = 5;

/// Never so near that a mark on the way there would fill the view from the deck.
Vec3 MiddleOfPicture(const Camera& lens) {
  const Ray view = lens.ScreenPointToRay(Screen::Size() * Vec2(0.5f, kMiddle));
  const Vec3 ahead = WithY(view.direction, 0);
  // The drop per metre ahead, kept at 0.05 or more so that a level or upward view still meets the
  // water. An eye 30 m up with slope 0.3 looks 100 m ahead; one 5 m up with slope 0.5 would get 10
  // m, and the minimum makes it 44.
  const float slope = std::max(-view.direction.y / Length(ahead), kLeastSlope);
  return WithY(view.origin, 0) + Normalize(ahead) * std::max(view.origin.y / slope, 2 * kNearest);
}

}  // namespace

Vec3 FreeWater::Show(Vec3 mark) {
  const Camera* lens = Camera::Main();
  if (!lens || CameraMovement::spyglass || !IngameUI::IsVisible()) return mark;
  if (Time::Now() >= time) LookOverHud();
  if (IsFree(*lens, mark)) return mark;

  const Vec3 middle = WithY(MiddleOfPicture(*lens), mark.y);
  const auto at = [&](float way) { return Lerp(mark, middle, way); };
  for (int step = 1; step <= kSteps; ++step) {
    if (!IsFree(*lens, at(float(step) / kSteps))) continue;
    // The last step was covered and this one is free, so the edge lies between. Five halvings
    // narrow it to 1/768 of the way, and `free` holds a tested free place throughout.
    float covered = float(step - 1) / kSteps, free = float(step) / kSteps;
    for (int i = 0; i < kRefinements; ++i) {
      const float between = (covered + free) / 2;
      (IsFree(*lens, at(between)) ? free : covered) = between;
    }
    return at(free);
  }
  return mark;
}

void FreeWater::LookOverHud() {
  time = Time::Now() + kLookSeconds;
  panels.clear();
  const Camera* lens = MUI_Input::GetCamera();
  if (!lens) return;
  for (const Renderer* part : IngameUI::go->GetAllInChildren<Renderer>()) {
    if (!part->IsEnabled()) continue;
    const Bounds box = part->WorldBounds();
    const Vec2 low = lens->WorldToScreen(box.min), high = lens->WorldToScreen(box.max);
    panels.push_back({low.x, low.y, high.x - low.x, high.y - low.y});
  }
}

bool FreeWater::IsFree(const Camera& lens, Vec3 place) const {
  const Vec3 seen = lens.WorldToScreen(place);
  // Also rejects places behind the camera, whose depth is negative.
  if (seen.z < kNearest) return false;
  const float height = float(Screen::Height());
  // At a 60 degree field of view, 1080 pixels of height and 100 m, a metre takes about 9.4 pixels.
  // The mark's 2.5 m then need 23, and the minimum of 27 applies.
  const float pixelsPerMetre = height / (2 * std::tan(lens.fieldOfView / 2 * kDegToRad) * seen.z);
  const float room = std::max(kMarkRadius * pixelsPerMetre, kLeastRoom * height);
  const auto spreads = [&](Vec2 low, Vec2 high) {
    return seen.x > low.x && seen.x < high.x && seen.y > low.y && seen.y < high.y;
  };
  if (!spreads(Vec2(room), Screen::Size() - room)) return false;
  return std::ranges::none_of(panels, [&](const Rect& panel) {
    return spreads(Vec2(panel.x, panel.y) - room, Vec2(panel.x + panel.width, panel.y + panel.height) + room);
  });
}
