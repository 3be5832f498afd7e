#include "ui/hints/Message.h"

#include <algorithm>
#include <utility>

#include "engine/core/TimeControl.h"
#include "engine/render/Text.h"
#include "frame/components/SceneHelpers.h"
#include "sea/controller/Mission_UI.h"
#include "state/Player.h"
#include "ui/UI.h"
#include "ui/hints/IngameUI.h"
#include "ui/input/MUI_Input.h"
#include "ui/layout/MUI_setup_Scaler.h"
#include "ui/layout/SetupComponents.h"
#include "ui/scroll/MUI_Scroll.h"
#include "ui/text/Trl.h"
#include "world/map/Map.h"

COMPONENT(Message, FIELDS(text, bkg));

namespace {

constexpr Vec2 kPadding{0.5f, 0.2f};
/// The local height of its top edge; a port has its name above it.
constexpr float kTopAtSea = 5.3f;
constexpr float kTopInPort = 4.3f;
/// Clear of the windows that speak to him at sea, which hide the HUD.
constexpr float kTopWithoutHud = 6.25f;
/// Of the ship's panel to the left, and of the enemy's to the right, with a gap.
constexpr float kPanelWidth = 5.3f;
constexpr float kMissedSeconds = 6;
/// A shorter line answers an order or a touch of the shore, and is soon stale.
constexpr float kShortestNews = 5;

/// While he pauses, nothing else on screen tells why the sea stands still.
std::string AfterPause(std::string_view line) {
  if (Time::ChosenScale() != 0) return std::string(line);
  const std::string paused = Trl::Get("tTimePaused");
  return line.empty() || line == paused ? paused : fmt::format("{}\n{}", paused, line);
}

/// On the smallest screens a long line shrinks, so that it covers neither panel.
float ScaleFor(float width) {
  const float hud = MUI_setup_Scaler::HudScale();
  const float screen = MUI_Scroll::GetFrustrumSizeAt(MUI_Input::pCamera).x / hud;
  return hud * std::min(1.0f, (screen - 2 * kPanelWidth) / width);
}

}  // namespace

void Message::OnCreated() {
  inst = this;
  HideMarker(object);
  myParent = object->Parent();
  Hide();
}

void Message::Show(std::string_view line, float seconds) {
  if (!inst) return;
  const bool mayWait = seconds >= kShortestNews && seconds < kUntilHidden;
  if (!mayWait || inst->object->IsActiveSelf()) return inst->Write(line, seconds);
  if (std::ranges::count(inst->missed, line) == 0) inst->missed.emplace_back(line);
}

void Message::Write(std::string_view line, float seconds) {
  shown = line;
  time = Time::Now() + seconds;
  Switch(!IsCovered());
  UI::SetText(text, AfterPause(line));
  updateBkg = true;
  isNews = seconds < kUntilHidden;
}

void Message::Remind(std::string_view line, float seconds) {
  if (!inst || inst->ShowsNews()) return;
  line.empty() ? Hide() : inst->Write(line, seconds);
  inst->isNews = false;
}

bool Message::ShowsNews() const { return isNews && time >= Time::Now(); }

void Message::Hide() {
  if (!inst) return;
  inst->time = 0;
  inst->Switch(false);
}

void Message::Hide(std::string_view line) {
  if (!inst) return;
  std::erase(inst->missed, line);
  if (inst->shown == line) Hide();
}

void Message::Switch(bool on) {
  SetActive(text, on);
  SetActive(bkg, on);
}

/// At sea there is room for it above most windows, though not on the chart, and its seconds stand still with the game.
bool Message::IsCovered() const {
  if (Player::IsInBaseOrTown()) return IngameUI::GetWindow() && !IngameUI::IsVisible();
  if (Map::instance && Map::instance->object->IsActive()) return true;
  return MUI_FitToScreen::ReachesTo(object->Position().y - bkg->WorldScale().y / 2);
}

void Message::ScopeOn() {
  if (inst && inst->myParent && inst->object->Parent() == inst->myParent) {
    inst->object->SetParent(inst->myParent->Parent());
  }
}

void Message::ScopeOff() {
  if (inst) inst->object->SetParent(inst->myParent);
}

void Message::LateUpdate() {
  if (!missed.empty() && !ShowsNews()) {
    Write(missed.front(), kMissedSeconds);
    missed.erase(missed.begin());
  }
  if (Time::ChosenScale() == 0 && IngameUI::IsVisible() && time < Time::Now()) Show("", 0);
  if (std::exchange(updateBkg, false)) FitBackground();
  const float top = Player::IsInBaseOrTown() ? kTopInPort : IngameUI::IsVisible() ? kTopAtSea : kTopWithoutHud;
  object->SetLocalPosition(WithY(object->LocalPosition(), top - bkg->LocalScale().y * object->LocalScale().y / 2));
  const bool covered = IsCovered();
  if (covered) time += Time::Delta();
  // A match warns him in the same place, and its news is soon stale.
  const bool warned = Mission_UI::inst && Mission_UI::inst->MultiplayerWarningWindow->IsActive();
  Switch(!covered && !warned && time >= Time::Now());
}

void Message::FitBackground() {
  const Vec2 size = text->LocalBounds().Size() * text->object->LocalScale();
  const float scale = ScaleFor(size.x + kPadding.x);
  bkg->SetLocalScale(Vec3(size + kPadding, 1));
  bkg->Send("Calculate");
  object->SetLocalScale(Vec3(scale));
}
