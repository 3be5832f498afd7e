#include "ui/hints/Message.h"

#include <algorithm>

#include "engine/core/TimeControl.h"
#include "engine/render/Text.h"
#include "frame/components/SceneHelpers.h"
#include "harbour/boarding/Ship_UI_Fight.h"
#include "sea/camera/CameraMovement.h"
#include "sea/controller/Mission_UI.h"
#include "state/Player.h"
#include "ui/UI.h"
#include "ui/hints/IngameUI.h"
#include "ui/input/MUI_Input.h"
#include "ui/layout/MUI_setup_Scaler.h"
#include "ui/scroll/MUI_Scroll.h"
#include "ui/text/Trl.h"

COMPONENT(Message, FIELDS(text, bkg));

namespace {

constexpr Vec2 kPadding{0.5f, 0.2f};
/// The local height of its top edge; a port has its name above it.
constexpr float kTopAtSea = 5.3f;
constexpr float kTopInPort = 4.3f;
/// Of the ship's panel to the left, and of the enemy's to the right, with a gap.
constexpr float kPanelWidth = 5.3f;

/// A glance up from the sea, and then a hurried reader's pace.
float ReadingSeconds(std::string_view line) { return 3 + float(line.size()) / 16; }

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
}

void Message::Tell(std::string_view line, Test isTrue, std::optional<float> seconds) {
  if (!inst) return;
  std::vector<News>& news = inst->news;
  std::erase_if(news, [&](const News& known) { return known.line == line; });
  // The newest is read at once, below the line that he has begun.
  news.insert(news.begin() + int(!news.empty()),
              {std::string(line), seconds.value_or(ReadingSeconds(line)), std::move(isTrue)});
  Hide();
}

void Message::Show(std::string_view line, float seconds) {
  if (!inst) return;
  inst->status = line;
  inst->statusEnd = Time::Now() + seconds;
}

void Message::Hide() {
  if (inst) inst->statusEnd = 0;
}

void Message::Remind(std::string_view line, float seconds) {
  if (inst) inst->orders[std::string(line)] = Time::Now() + seconds;
}

void Message::ScopeOn() {
  if (inst) inst->object->SetParent(inst->myParent->Parent());
}

void Message::ScopeOff() {
  if (inst) inst->object->SetParent(inst->myParent);
}

void Message::LateUpdate() {
  std::erase_if(news, [](const News& item) { return item.seconds <= 0 || (item.isTrue && !item.isTrue()); });
  std::erase_if(orders, [](const auto& order) { return IsCovered() || Time::Now() >= order.second; });
  if (const std::string line = Compose(); line != written) Write(line);
  const float top = Player::IsInBaseOrTown() ? kTopInPort : kTopAtSea;
  object->SetLocalPosition(WithY(object->LocalPosition(), top - bkg->LocalScale().y * object->LocalScale().y / 2));
  const bool readable = !written.empty() && !IsCovered();
  Switch(readable);
  if (Time::Scale() == 0) statusEnd -= Time::RealDelta();  // Or it would cover news for as long as he pauses.
  if (!readable || Time::Scale() == 0 || Time::Now() < statusEnd) return;
  for (News& item : Current()) item.seconds -= Time::RealDelta();
}

/// The others wait behind these.
std::span<Message::News> Message::Current() { return std::span(news).first(std::min(news.size(), size_t(2))); }

std::string Message::Compose() {
  std::vector<std::string> lines;
  // Nothing else on screen tells why the sea stands still.
  if (Time::ChosenScale() == 0) lines.push_back(Trl::Get("tTimePaused"));
  if (Time::Now() < statusEnd) {
    lines.push_back(status);
  } else if (!news.empty()) {
    for (const News& item : Current()) lines.push_back(item.line);
  } else {
    for (const auto& [order, end] : orders) lines.push_back(order);
  }
  return Str::Join(lines, "\n");
}

void Message::Write(const std::string& line) {
  written = line;
  Switch(true);
  UI::SetText(text, line);
  const Vec2 size = text->LocalBounds().Size() * text->object->LocalScale();
  bkg->SetLocalScale(Vec3(size + kPadding, 1));
  bkg->Send("Calculate");
  object->SetLocalScale(Vec3(ScaleFor(size.x + kPadding.x)));
}

void Message::Switch(bool on) {
  SetActive(text, on);
  SetActive(bkg, on);
}

/// Windows hide the HUD. So does the spyglass, but not this line.
bool Message::IsCovered() {
  const bool warning = Mission_UI::inst && Mission_UI::inst->MultiplayerWarningWindow->IsActive();
  return (!IngameUI::IsVisible() && !CameraMovement::spyglass) || warning || Ship_UI_Fight::fight;
}
