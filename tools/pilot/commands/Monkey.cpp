// A player who understands nothing and tries everything. Whatever he does, the game must log no error.
#include <deque>

#include "../Pilot.h"
#include "../Target.h"
#include "cloud/save/CloudSave_Game.h"
#include "engine/input/Input.h"
#include "engine/render/Graphics.h"
#include "engine/render/Screen.h"
#include "engine/scene/Hooks.h"
#include "ui/keyboard/KeyboardShortcuts.h"
#include "ui/layout/SetupComponents.h"

namespace {

constexpr size_t kRememberedActions = 25;
/// With nothing to click for this long, a window has no way out.
constexpr int kDeadEndFrames = 60 * 60;
constexpr float kLongestAbsenceDays = 3;

/// Pressed besides the keys of the keyboard window, or more often than those.
constexpr Key kFavouriteKeys[] = {Key::W, Key::Space, Key::Escape, Key::Escape, Key::Return, Key::Tab, Key::T};
constexpr const char* kTexts[] = {"Anne", "7", "-1", "99999999999", "a@b.c", ";,:=|<>{0}", "ñ船", "\b\b\b", " ", "\n"};

class Monkey {
public:
  Monkey(Pilot& pilot, int seed) : pilot(pilot), dice(seed) {}

  void Play(int frames) {
    const int first = Time::Frame();
    try {
      while (Time::Frame() < first + frames) {
        Look();
        Act();
      }
    } catch (const PilotFailure&) {
      for (const std::string& action : actions) fmt::print("{}\n", action);
      throw;
    }
    for (const std::string& scene : scenes) fmt::print("monkey scene {}\n", scene);
    for (const auto& [window, seen] : windows) fmt::print("monkey {} {}\n", seen ? "window" : "missed", window);
    for (const auto& [thing, count] : clicks) fmt::print("monkey clicked {}\n", thing);
    fmt::print("monkey frames {} drawn {}\n", Time::Frame() - first, drawnFrames);
  }

private:
  void Act() {
    const int roll = dice.Range(0, 100);
    if (roll < 70) {
      ClickSomething();
    } else if (roll < 84) {
      const Key key = AnyKey();
      Note("key " + EnumName(key));
      Press(key, dice.Range(1, 20));
    } else if (roll < 90) {
      Drag();
    } else if (roll < 93) {
      Input::PostWheel(float(dice.Range(-3, 4)));
    } else if (roll < 97) {
      Input::PostText(Pick(kTexts));
    } else if (roll < 98) {
      GoAway();
    } else {
      pilot.RunFrames(dice.Range(30, 300));
    }
    // Often with no pause at all: a second click before the first has taken effect finds faults of its own.
    pilot.RunFrames(dice.Range(0, 8));
  }

  /// Notes where it has come to, and draws that if there is a screen.
  void Look() {
    scenes.insert(Scene::Name());
    for (const auto* window : Scene::FindComponents<MUI_FitToScreen>(true))
      windows[window->object->Path()] |= window->object->IsActive();
    if (!Graphics::IsOpen()) return;
    App::Step(Pilot::kFrameSeconds);
    ++drawnFrames;
  }

  /// Prefers what it has clicked least, so that it gets everywhere.
  void ClickSomething() {
    const std::vector<Clickable> all = Clickables();
    if (all.empty()) {
      if (Time::Frame() - lastClickFrame > kDeadEndFrames)
        throw PilotFailure("there has been nothing to click for a minute");
      return pilot.RunFrames(10);
    }
    Clickable chosen = Pick(all);
    for (int rival = dice.Range(0, 4); rival > 0; --rival) {
      const Clickable other = Pick(all);
      if (TimesClicked(other) < TimesClicked(chosen)) chosen = other;
    }
    ++clicks[chosen.object->Path()];
    lastClickFrame = Time::Frame();
    Note("click " + chosen.object->Path());
    Input::PostPointer(chosen.point);
    Press(Key::Mouse0, 1);
  }

  void Drag() {
    Note("drag");
    const Vec2 from = AnyPoint(), to = dice.Range(0, 2) ? AnyPoint() : from;
    Input::PostPointer(from);
    Input::PostKey(Key::Mouse0, true);
    for (int step = 1; step <= 5; ++step) {
      pilot.RunFrames();
      Input::PostPointer(Lerp(from, to, float(step) / 5));
    }
    Input::PostKey(Key::Mouse0, false);
    pilot.RunFrames();
  }

  /// Puts the game in the background, and comes back at once or days later.
  void GoAway() {
    Note("away");
    Hooks::PauseChanged(true);
    if (dice.Range(0, 2)) DateTime::SetClock(DateTime::Now().AddDays(dice.Value() * kLongestAbsenceDays));
    Hooks::PauseChanged(false);
  }

  void Press(Key key, int frames) {
    Input::PostKey(key, true);
    pilot.RunFrames(frames);
    Input::PostKey(key, false);
    pilot.RunFrames();
  }

  int TimesClicked(const Clickable& thing) const {
    const auto found = clicks.find(thing.object->Path());
    return found == clicks.end() ? 0 : found->second;
  }

  Key AnyKey() {
    return dice.Range(0, 3) == 0 ? Pick(kFavouriteKeys) : Pick(KeyboardShortcuts::GetCustomShortcutKeys()).key;
  }

  Vec2 AnyPoint() { return Vec2{dice.Value(), dice.Value()} * Screen::Size(); }

  template <class Choices>
  std::ranges::range_value_t<Choices> Pick(const Choices& choices) {
    return choices[dice.Range(0, int(std::size(choices)))];
  }

  void Note(const std::string& action) {
    actions.push_back(fmt::format("frame {} in {}: {}", Time::Frame(), Scene::Name(), action));
    if (actions.size() > kRememberedActions) actions.pop_front();
  }

  Pilot& pilot;
  RandomStream dice;
  std::map<std::string, int> clicks;
  std::set<std::string> scenes;
  std::map<std::string, bool> windows;  ///< Whether each that exists has been open.
  std::deque<std::string> actions;
  int drawnFrames = 0;
  int lastClickFrame = Time::Frame();
};

void LetLoose(Pilot& pilot, Words& words) {
  const int frames = words.Frames();
  // A journey may have skipped the start-up, and the main menu needs this of it.
  if (!CloudSave_GameInterface::instance) Object::Create("CloudSave_Game")->Add<CloudSave_Game>();
  Monkey(pilot, words.AtEnd() ? Random::Range(0, INT32_MAX) : words.Int()).Play(frames);
}

const bool kRegistered = Pilot::AddCommands({
    {"monkey TIME [SEED]", "clicks, drags and types at random, and prints where that took it", LetLoose},
});

}  // namespace
