// Setting the stage: what no player can do, for journeys that start in the middle.
#include "../Pilot.h"
#include "engine/CloseRequest.h"
#include "engine/scene/Hooks.h"
#include "engine/services/Prefs.h"
#include "frame/platform/Platform.h"

namespace {

/// A name and then a path from there, active or not.
Object& ReadObject(Words& words) {
  // The word is read once, before the loop, since each read consumes it. Roots are tried in order
  // and the first match wins, so of two objects with the same path the later one is out of reach.
  const std::string path = words.Text();
  for (Object* root : Scene::Roots()) {
    if (Object* found = root->Find("~" + path)) return *found;
  }
  throw PilotFailure("there is no object " + path);
}

// Two frames pass before the next command, so that it meets a scene that has begun to run.
void LoadScene(Pilot& pilot, Words& words) {
  Scene::Load(words.Text());
  pilot.RunFrames(2);
}

void Spawn(Pilot& pilot, Words& words) {
  const std::string path = words.Text();
  // The parent is looked up before anything is spawned, so a wrong name fails without leaving a
  // stray copy behind.
  Object* parent = words.AtEnd() ? nullptr : &ReadObject(words);
  Object* spawned = Templates::Spawn(path, parent);
  // A child takes over its parent's layer, with everything beneath it. Without a parent the
  // template's own layer stays.
  if (parent) spawned->SetLayerOfTree(parent->Layer());
  spawned->SetActive(true);
  pilot.RunFrames(2);
}

// Shared by show and hide, which differ only in the flag.
void Switch(Pilot& pilot, Words& words, bool on) {
  ReadObject(words).SetActive(on);
  pilot.RunFrames(3);
}

void Send(Pilot& pilot, Words& words) {
  Object& object = ReadObject(words);
  const std::string message = words.Text();
  // The rest of the line is one argument, spaces included. A message that nothing takes is a
  // failure, so a misspelt name cannot pass unnoticed.
  if (!object.Send(message, words.Rest()))
    throw PilotFailure(fmt::format("{} did not take {}", object.Path(), message));
  pilot.RunFrames();
}

void Place(Pilot&, Words& words) {
  Object& object = ReadObject(words);
  // Braces make the three reads happen from left to right. With parentheses the compiler could
  // read X, Y and Z in another order.
  object.SetPosition(Vec3{words.Float(), words.Float(), words.Float()});
  // The angles are optional, but come as a pair; roll is set to zero.
  if (!words.AtEnd()) object.SetEulerAngles(Vec3{words.Float(), words.Float(), 0});
}

void SetField(Pilot&, Words& words) {
  Object& object = ReadObject(words);
  const std::string field = words.Text();
  // The first component whose class has the field gets the value, and the search ends there. A
  // field of the same name in a later component is left as it was.
  for (const auto& component : object.Components()) {
    if (!component->Class().FindField(field)) continue;
    // The value goes through the class's own reader, as a set of attributes holding just this one
    // field, so the text is converted there and not here.
    return component->Class().Read(component.get(), {.attributes = {{field, words.Rest()}}}, &object);
  }
  throw PilotFailure(fmt::format("{} has no field {}", object.Path(), field));
}

void SetPreference(Pilot&, Words& words) {
  const std::string key = words.Text();
  // A number is stored as an integer and everything else as text, with the rest of the line as the
  // value, so the kind of a preference follows from how it is written.
  if (words.NextIsNumber()) return Prefs::SetInt(key, words.Int());
  Prefs::SetString(key, words.Rest());
}

void SetClock(Pilot&, Words& words) {
  // Parse gives nothing for a malformed moment, and the clock is then left alone.
  const std::optional<DateTime> moment = DateTime::Parse(words.Text());
  if (!moment) throw PilotFailure("a moment is written 2026-06-15T12:00:00");
  DateTime::SetClock(*moment);
}

void CloseWindow(Pilot& pilot, Words& words) {
  const std::string answer = words.Text();
  CloseRequest::Make();
  // Only "ends" expects the game to be quitting; any other word expects that it is not. The check
  // comes before any frame runs, so the decision has to fall within the request itself.
  if (App::IsQuitting() != (answer == "ends")) throw PilotFailure("the game does not do that");
  pilot.RunFrames(2);
}

// The config command adds a line break after each entry, so that several of them stay separate
// lines.
const bool kRegistered = Pilot::AddCommands({
    {"scene NAME", "loads a scene", LoadScene},
    {"spawn TEMPLATE [PARENT]", "puts a copy of a template into the scene", Spawn},
    {"show OBJECT", "switches an object on", [](Pilot& pilot, Words& words) { Switch(pilot, words, true); }},
    {"hide OBJECT", "switches an object off", [](Pilot& pilot, Words& words) { Switch(pilot, words, false); }},
    {"send OBJECT MESSAGE [ARGUMENT]", "sends a message by name", Send},
    {"place OBJECT X Y Z [PITCH YAW]", "moves an object", Place},
    {"set OBJECT FIELD VALUE", "sets a field of one of its components", SetField},
    {"pref KEY VALUE", "sets a preference", SetPreference},
    {"config KEY = VALUE", "as a first line, overrides a key of the configuration",
     [](Pilot&, Words& words) { Platform::dev_mode_contents += words.Rest() + "\n"; }},
    {"clock MOMENT", "sets the calendar, which starts at 2026-06-15T12:00:00", SetClock},
    {"background on|off", "pauses or resumes the application",
     [](Pilot&, Words& words) { Hooks::PauseChanged(words.Text() == "on"); }},
    {"close-window asks|ends", "closes it by its X, and fails unless the game asks first, or is about to end",
     CloseWindow},
    {"restart [killed]", "quits, or is killed outright, and goes on in a new process with the same data",
     [](Pilot& pilot, Words& words) { pilot.restart(words.Take("killed")); }},
});

}  // namespace
