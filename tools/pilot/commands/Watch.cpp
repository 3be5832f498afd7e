// Waiting, looking and expecting.
#include "../Pilot.h"
#include "../Survey.h"
#include "../Target.h"
#include "engine/render/Graphics.h"

namespace {

// The help of until promises 30 s, which are these 1800 frames at 60 a second. Change both
// together.
constexpr int kDefaultTimeoutFrames = 30 * 60;

// The time is read from the words only here, so a caller must have taken its target, scene or text
// first. The conditions refer to locals of their callers, so RunUntil must be done with them when
// it returns.
void Await(Pilot& pilot, Words& words, std::string_view what, const std::function<bool()>& condition) {
  if (!pilot.RunUntil(condition, words.Frames(kDefaultTimeoutFrames))) {
    throw PilotFailure(fmt::format("waited in vain for {}", what));
  }
}

void Until(Pilot& pilot, Words& words) {
  const Target target(words);
  Await(pilot, words, target.Name(), [&] { return target.IsShown(); });
}

void UntilNot(Pilot& pilot, Words& words) {
  const Target target(words);
  // A target that was never shown counts as gone.
  Await(pilot, words, target.Name() + " to go", [&] { return !target.IsShown(); });
}

void UntilScene(Pilot& pilot, Words& words) {
  const std::string scene = words.Text();
  Await(pilot, words, "the scene " + scene, [&] { return Str::EqualsIgnoreCase(Scene::Name(), scene); });
}

void UntilLog(Pilot& pilot, Words& words) {
  const std::string text = words.Text();
  Await(pilot, words, "the log to say " + text, [&] { return pilot.WasLogged(text); });
}

// Judges the present moment and lets no frame pass, unlike until.
void Expect(Pilot&, Words& words) {
  const Target target(words);
  if (!target.IsShown()) throw PilotFailure(target.Name() + " is not shown");
}

void ExpectNot(Pilot&, Words& words) {
  const Target target(words);
  // front() needs at least one find, so this counts on IsShown() being true only when Find() is
  // not empty.
  if (target.IsShown())
    throw PilotFailure(fmt::format("{} is shown at {}", target.Name(), target.Find().front()->Path()));
}

void ExpectTidy(Pilot&, Words&) {
  if (const std::vector<std::string> faults = Survey::Faults(); !faults.empty()) {
    throw PilotFailure(Str::Join(faults, "\n"));
  }
}

void PrintTree(const Object& object, int depth, int maxDepth) {
  std::string components;
  for (const auto& component : object.Components()) components += " " + component->Class().name;
  const Vec3 at = object.Position();
  // An empty string padded to twice the depth makes the indent: four spaces at depth 2.
  fmt::print("{:{}}{}{} ({:.2f} {:.2f} {:.2f}){}\n", "", depth * 2, object.name, object.IsActiveSelf() ? "" : " [off]",
             at.x, at.y, at.z, components);
  // Tested after the line is printed, so an object at the limit or switched off still shows
  // itself, but not its children. A limit of 2 prints three levels, and a negative one is never
  // met.
  if (depth == maxDepth || !object.IsActiveSelf()) return;
  for (const Object* child : object.Children()) PrintTree(*child, depth + 1, maxDepth);
}

void Tree(Pilot&, Words& words) {
  // A leading number is the depth and not a path: tree 3 prints the roots and three levels below
  // them. A target must be read before the depth, as both come from the same words.
  const std::vector<Object*> tops = words.AtEnd() || words.NextIsNumber() ? Scene::Roots() : Target(words).Find();
  const int maxDepth = words.AtEnd() ? 2 : words.Int();
  for (const Object* top : tops) PrintTree(*top, 0, maxDepth);
}

void Shot(Pilot&, Words& words) {
  const std::string file = words.Text();
  // With no graphics open the command passes and writes nothing, so the same script can run
  // without drawing.
  if (Graphics::IsOpen() && !Graphics::SaveScreenshot(file)) throw PilotFailure(file + " cannot be written");
}

void Draw(Pilot&, Words& words) {
  for (int frames = words.Frames(); frames > 0; --frames) App::Step(Pilot::kFrameSeconds);
}

// Nothing reads this constant. Initialising it at start-up is what adds the commands.
const bool kRegistered = Pilot::AddCommands({
    {"wait TIME", "lets frames pass", [](Pilot& pilot, Words& words) { pilot.RunFrames(words.Frames()); }},
    {"draw TIME", "lets frames pass and draws each, as the pilot otherwise does only for a screenshot", Draw},
    {"until TARGET [TIME]", "waits for it to be shown, 30 s at most", Until},
    {"until-not TARGET [TIME]", "waits for it to go", UntilNot},
    {"until-scene NAME [TIME]", "waits for a scene", UntilScene},
    {"until-log \"TEXT\" [TIME]", "waits until the log has said this", UntilLog},
    {"expect TARGET", "fails unless it is shown", Expect},
    {"expect-not TARGET", "fails if it is shown", ExpectNot},
    {"expect-tidy", "fails if a text is tiny, untranslated, off the screen or on another", ExpectTidy},
    {"allow-error [TEXT]", "lets errors that contain the text pass from now on",
     [](Pilot& pilot, Words& words) { pilot.AllowError(words.Rest()); }},
    {"texts", "prints what is visible and clickable", [](Pilot&, Words&) { PrintScreenContents(); }},
    {"tree [PATH] [DEPTH]", "prints objects with their positions and components", Tree},
    {"shot FILE", "saves a screenshot, unless nothing is drawn", Shot},
});

}  // namespace
