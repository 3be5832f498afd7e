#include "ui/hints/Tooltips.h"

#include <limits>
#include <utility>

#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Text.h"
#include "frame/platform/Platform.h"
#include "state/Player.h"
#include "ui/UI.h"
#include "ui/buttons/MUI_click_Effect.h"
#include "ui/hints/Said.h"
#include "ui/input/MUI_Input.h"
#include "ui/keyboard/KeyboardShortcuts.h"
#include "ui/settings/MUI_data.h"
#include "ui/text/Trl.h"

COMPONENT(TooltipText, FIELDS(text, kbdShortcut));
COMPONENT(TooltipManager, FIELDS(tooltipObject, tooltipBkg, tooltipText, showDelay, upperLeftAnchor, lowerRightAnchor));
COMPONENT(TooltipShowCompass);

namespace {

/// Pixels that a resting mouse may still move.
constexpr float kRestRadius = 5;
constexpr Vec2 kTooltipPadding{0.5f, 0.2f};
constexpr float kTooltipGap = 0.1f;
constexpr float kDistanceInFront = 2;
/// The mouse may be left lying on a button, with the ship behind the tooltip.
constexpr float kTooltipSeconds = 6;
/// Half a tooltip's height each.
constexpr int kStepsAbove = 8;

constexpr const char* kCompassCountKey = "TooltipShowCompass";
constexpr int kCompassShowings = 3;
/// A glimpse shorter than this does not count as a showing.
constexpr float kCompassSeenSeconds = 0.5f;
constexpr float kCompassSeconds = 6;

std::string TextOf(const TooltipText& target) {
  std::string text = Trl::Get(target.text);
  if (target.kbdShortcut == KbdShortcut::None) return text;
  return text + "\n" + Trl::GetFormat("tShortcutLabelFormat", KeyboardShortcuts::GetKeyName(target.kbdShortcut));
}

float SharedArea(const Bounds& a, const Bounds& b) {
  const Vec3 overlap = glm::min(a.max, b.max) - glm::max(a.min, b.min);
  return std::max(overlap.x, 0.0f) * std::max(overlap.y, 0.0f);
}

/// A place beside the target, within the screen, where the tooltip hides as little as can be of the target and of the
/// buttons around it. It hangs below and to the right of the pointer if that is as good as any.
Vec2 PlaceBeside(const Bounds& target, Vec2 pointer, Vec2 size, const Bounds& screen) {
  const Vec2 half = size / 2.0f;
  const float below = target.min.y - kTooltipGap - half.y;
  const float level = pointer.y - half.y;
  const float above = target.max.y + kTooltipGap + half.y;
  std::vector<Vec2> candidates{{pointer.x + half.x, below},
                               {pointer.x - half.x, below},
                               {pointer.x + half.x, above},
                               {pointer.x, above},
                               {target.min.x - kTooltipGap - half.x, level},
                               {target.max.x + kTooltipGap + half.x, level}};
  // Over the menu that the target has opened above itself.
  for (int step = 1; step <= kStepsAbove; ++step)
    candidates.push_back({pointer.x + half.x, above + float(step) * half.y});
  const std::vector<MUI_click_Effect*> buttons = Scene::FindComponents<MUI_click_Effect>();
  Vec2 best;
  float leastHidden = std::numeric_limits<float>::max();
  for (Vec2 place : candidates) {
    place = glm::max(glm::min(place, Vec2(screen.max) - half), Vec2(screen.min) + half);
    const Bounds tooltip = Bounds::FromCenter(Vec3(place, 0), Vec3(size, 0));
    float hidden = SharedArea(tooltip, target);
    for (const MUI_click_Effect* button : buttons) {
      if (const auto* box = button->object->Get<Collider>()) hidden += SharedArea(tooltip, box->WorldBounds());
    }
    if (hidden < leastHidden) {
      leastHidden = hidden;
      best = place;
    }
  }
  return best;
}

}  // namespace

void TooltipText::Verify() const { UI::VerifyKey(*this, text); }

void TooltipManager::LateUpdate() {
  if (!MUI_data::Get(eCheck::showMouseTooltips) || !Platform::mouseAvailable()) return Hide();

  const Vec2 mouse = Input::MousePosition();
  // A finger leaves the pointer lying on whatever it tapped, which is no mouse at rest.
  if (!Input::Touches().empty()) lastFingerPos = mouse;
  if (mouse == lastFingerPos) return Hide();

  const std::optional<RayHit> hit = MUI_Input::Probe(mouse, MUI_Input::GetAdditionalMUIlayerMask());
  TooltipText* target = hit && !hit->object->Get<MUI_Continous>() ? hit->object->Get<TooltipText>() : nullptr;
  if (!target || target != currentTarget) Hide();
  // Who has pressed a button knows it, and looks at what it has opened. Another may have taken its place.
  if (target != currentTarget && pressedAt && Distance(mouse, *pressedAt) > kRestRadius) pressedAt.reset();
  if (Input::IsHeld(Key::Mouse0)) pressedAt = mouse;
  if (target != currentTarget || Distance(mouse, lastMousePos) > kRestRadius) {
    currentTarget = target;
    startDelayTime = Time::Real();
    lastMousePos = mouse;
  }
  const double rested = Time::Real() - startDelayTime;
  if (pressedAt || rested > showDelay + kTooltipSeconds) return Hide();
  if (target && !tooltipObject->IsActiveSelf() && rested > showDelay) Show(*target, hit->point);
}

void TooltipManager::Show(const TooltipText& target, Vec3 point) {
  tooltipObject->SetActive(true);
  tooltipObject->SetLocalScale(Vec3(MUI_data::scale));
  UI::SetText(tooltipText, TextOf(target));
  const Vec2 size = Vec2(tooltipText->LocalBounds().Size() * tooltipText->object->LocalScale()) + kTooltipPadding;
  tooltipBkg->SetLocalScale(Vec3(size, 1));
  tooltipBkg->SendRequired("Calculate");

  const Vec3 upperLeft = upperLeftAnchor->Position();
  const Vec3 lowerRight = lowerRightAnchor->Position();
  const Bounds screen{{upperLeft.x, lowerRight.y, 0}, {lowerRight.x, upperLeft.y, 0}};
  const Vec2 place =
      PlaceBeside(target.object->Require<Collider>().WorldBounds(), point, size * MUI_data::scale, screen);
  tooltipObject->SetPosition({place, point.z - kDistanceInFront});
}

void TooltipShowCompass::Start() {
  timeStart = Time::Now();
  if (Said::ForGood(kCompassCountKey, kCompassShowings)) object->SetActive(false);
}

void TooltipShowCompass::Update() {
  const float shown = Time::Now() - timeStart;
  if (shown > kCompassSeenSeconds && !std::exchange(increasedCount, true) && Player::task >= eTask::towns) {
    Said::Note(kCompassCountKey);
  }
  if (shown > kCompassSeconds) object->SetActive(false);
}
