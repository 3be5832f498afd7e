/*
 * Lays out rows of buttons on a rail and runs the trays that open from them. In each LateUpdate a
 * row gathers its shown entries, spaces them by the pitch and fits the rail to their number. A
 * group asks its tray for the same entries to decide on its button and marker, and a row in turn
 * leaves out a group whose tray is empty.
 */
#include "harbour/menu/PortMenu.h"

#include "engine/render/Renderer.h"
#include "ui/conditions/ShowGameCondition.h"
#include "ui/input/MUI_Input.h"
#include "ui/scroll/MUI_Scroll.h"

COMPONENT(PortMenuRow, FIELDS(entries, guests, rail, pitch), MESSAGES(OnEntryClicked));
COMPONENT(PortMenuGroup, FIELDS(button, tray, whileOpen, marker), MESSAGES(Toggle, Close));

namespace {

constexpr float kRailMargin = 0.5f;
constexpr float kTrayHeight = 2.2f;
constexpr float kParkedHeight = -40;
/// On wide screens, too, a tray stays near the bar.
constexpr float kFarthestEdge = 10.5f;

bool IsShown(const Object* entry) {
  if (!entry->IsActiveSelf() || entry->IsDoomed()) return false;
  // A group is judged by its tray alone; a ShowGameCondition on the same entry is not asked.
  if (const auto* group = entry->Get<PortMenuGroup>()) return !group->IsEmpty();
  const auto* condition = entry->Get<ShowGameCondition>();
  return !condition || condition->IsShown();
}

bool ShowsMarker(const Object* entry) {
  return std::ranges::any_of(entry->Children(), [](const Object* child) {
    const auto* look = child->name.ends_with("Marker") ? child->GetInChildren<Renderer>() : nullptr;
    return look && look->IsActiveAndEnabled();
  });
}

}  // namespace

std::vector<Object*> PortMenuRow::ShownEntries() const {
  std::vector<Object*> shown;
  for (const Object* holder : {entries.get(), guests.get()}) {
    std::ranges::copy_if(holder->Children(), std::back_inserter(shown), IsShown);
  }
  return shown;
}

float PortMenuRow::Width() const { return float(shownCount) * pitch + kRailMargin; }

float PortMenuRow::Reach() const {
  const float screenEdge = MUI_Scroll::GetFrustrumSizeAt(MUI_Input::pCamera).x / 2 / object->WorldScale().x;
  // With a screen edge at 12 and a width of 9.75, this gives 10.5 - 4.875 = 5.625. Zero as the
  // floor keeps the bounds of the clamps that use it in order.
  return std::max(std::min(kFarthestEdge, screenEdge) - Width() / 2, 0.0f);
}

void PortMenuRow::OnEntryClicked() {
  if (auto* group = object->GetInParents<PortMenuGroup>()) group->Close();
}

void PortMenuRow::LateUpdate() {
  const std::vector<Object*> shown = ShownEntries();
  const auto guestCount = std::ranges::count(shown, guests.get(), &Object::Parent);
  // Must be set before the calls below, since Width and Reach measure by it.
  shownCount = int(shown.size());
  // Most days bring one guest.
  const auto surplus = guestCount - int(!guests->Children().empty());
  // Shifting the middle by half a pitch per surplus guest keeps the other buttons still. Four
  // entries and one guest start at 0 - 1.85 * 2 = -3.7; with two guests the middle is 0.925 and
  // the start 0.925 - 1.85 * 2.5 = -3.7 again. Only the clamp at the screen's edge breaks this.
  const float middle = Clamp(pitch * float(surplus) / 2, -Reach(), Reach());
  float x = middle - pitch * float(shownCount - 1) / 2;
  for (Object* entry : shown) {
    if (entry->LocalPosition().x != x) entry->SetLocalPosition(WithX(entry->LocalPosition(), x));
    x += pitch;
  }
  if (rail->LocalPosition().x != middle) rail->SetLocalPosition(WithX(rail->LocalPosition(), middle));
  if (rail->LocalScale().x == Width()) return;
  rail->SetLocalScale(WithX(rail->LocalScale(), Width()));
  rail->Send("Calculate");
}

void PortMenuGroup::Update() {
  const std::vector<Object*> shown = tray->ShownEntries();
  button->SetActive(!shown.empty());
  marker->SetActive(!open && std::ranges::any_of(shown, ShowsMarker));

  const Object* pressed = MUI_Input::MUIObject;
  // A press inside the group is left to its own buttons, or a Toggle from the same click could
  // reopen the tray just closed.
  if (open && MUI_Input::WasNowClickDown() && !(pressed && pressed->IsInside(object))) Close();
}

void PortMenuGroup::SetOpen(bool on) {
  open = on;
  whileOpen->SetActive(on);
  const float x = object->LocalPosition().x;
  const float reach = tray->Reach();
  // The tray's x is relative to the group: at x 7 with a reach of 5.625 it is set to -1.375.
  tray->object->SetLocalPosition({Clamp(x, -reach, reach) - x, on ? kTrayHeight : kParkedHeight, -1});
}
