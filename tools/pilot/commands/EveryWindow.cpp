// Opens every window that a button of the scene opens, and leaves it again.
#include "../Captain.h"
#include "../Target.h"
#include "engine/render/Screen.h"
#include "ui/buttons/MUI_backButton.h"
#include "ui/buttons/MUI_click_ShowHideObjects.h"
#include "ui/hints/IngameUI.h"

namespace {

// Time for a window to open or close before its state is looked at.
constexpr int kOpeningFrames = 30;
// How many times OpenAndLeave tries to leave before it reports that the window stays open.
constexpr int kDeepestStack = 4;

enum class WayOut { button, backKey };

using Door = MUI_click_ShowHideObjects;

/// Null for a button that opens none.
Object* WindowBehind(const Door& door) {
  for (Object* shown : door.objectToShow) {
    // The window must be closed itself while its parent is showing, or switching it on would not
    // make it visible. It must also hold a back button, which sets it apart from other things a
    // button reveals.
    if (shown && !shown->IsActiveSelf() && shown->Parent() && shown->Parent()->IsActive() &&
        shown->GetInChildren<MUI_backButton>(true)) {
      return shown;
    }
  }
  return nullptr;
}

/// The nearest of the buttons that the back key stands for.
void ClickWayOut(Captain& captain) {
  std::vector<Clickable> buttons = Clickables();
  std::erase_if(buttons, [](const Clickable& each) { return !each.object->Get<MUI_backButton>(); });
  if (buttons.empty()) throw PilotFailure("no button to leave by can be clicked");
  // The smallest z is nearest to the viewer, so with windows stacked the top one is left first.
  const auto depth = [](const Clickable& each) { return each.object->Position().z; };
  // The point is in pixels, and the click command takes fractions of the screen.
  const Vec2 point = std::ranges::min(buttons, {}, depth).point / Screen::Size();
  captain.Do("click {} {}", point.x, point.y);
}

// The window may be gone once it is left, so OpenAndLeave tests the reference again before each
// use.
struct Window {
  Ref<Object> object;
  bool replacesHud = false;
};

/// By path.
std::map<std::string, Window> FindWindows() {
  std::map<std::string, Window> windows;
  for (const Door* door : Scene::FindComponents<Door>(true)) {
    Object* behind = WindowBehind(*door);
    if (!behind || behind == IngameUI::GetWindow()) continue;
    // Doors that lead to the same window share one entry, and replacesHud is set if even one of
    // them hides the HUD.
    Window& window = windows[behind->Path()];
    window.object = behind;
    for (const Object* hidden : door->objectToHide) window.replacesHud |= hidden && hidden == IngameUI::GetWindow();
  }
  return windows;
}

void OpenAndLeave(Pilot& pilot, const Window& entry, WayOut way) {
  Captain captain(pilot);
  const Ref<Object>& window = entry.object;
  if (entry.replacesHud) IngameUI::Hide();
  // Switched on directly, not by clicking its button, so the HUD has to be hidden by hand above.
  SetActive(window, true);
  pilot.RunFrames(kOpeningFrames);
  // One step back may only close something that lies on top. With two windows over this one, it
  // takes three of the four tries.
  for (int left = 0; left < kDeepestStack && window && window->IsActive(); ++left) {
    way == WayOut::button ? ClickWayOut(captain) : captain.Do("key Escape");
    pilot.RunFrames(kOpeningFrames);
  }
  if (window && window->IsActive()) throw PilotFailure("it stays open");
  if (IngameUI::GetWindow()) captain.Settle();
}

void LeaveEveryWindow(Pilot& pilot, Words&) {
  // All windows are collected before the first is opened, as opening one changes what WindowBehind
  // finds.
  const std::map<std::string, Window> windows = FindWindows();
  std::vector<std::string> faults;
  for (const auto& [path, window] : windows) {
    try {
      // If leaving by button fails, the back key is not tried for that window.
      for (const WayOut way : {WayOut::button, WayOut::backKey}) OpenAndLeave(pilot, window, way);
    } catch (const PilotFailure& failure) {
      faults.push_back(fmt::format("{}: {}", path, failure.what()));
      // Closes the window by hand and brings back the HUD, so that its fault does not spoil the
      // next one.
      SetActive(window.object, false);
      IngameUI::Show();
    }
  }
  fmt::print("left {} windows\n", windows.size());
  if (!faults.empty()) throw PilotFailure(Str::Join(faults, "\n"));
}

// Registers the command when the program's static objects are initialised.
const bool kRegistered = Pilot::AddCommands({
    {"leave-every-window", "opens what each button of the scene opens, and leaves by button and by the back key",
     LeaveEveryWindow},
});

}  // namespace
