/*
 * Turns what a script names into scene objects and points on the screen. Find gathers the objects
 * that match a text or a path, and ProbeAt sends a ray through the middle of each to learn whether
 * a click would arrive there. ClickPoint takes the first that is reached, while the listings of
 * captions and clickables run the same probe over the whole scene. Nothing is remembered between
 * calls, so each answer holds for the scene as it is at that moment.
 */
#include "Target.h"

#include "Pilot.h"
#include "Survey.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "engine/render/Text.h"

namespace {

// When several cameras draw the object's layer, the last one in the list wins. The result is null
// if none does.
Camera* CameraOf(const Object& object) {
  Camera* last = nullptr;
  for (Camera* camera : Camera::All()) {
    if (camera->layers.Has(object.Layer())) last = camera;
  }
  return last;
}

// The collider comes first because it is what the ray of ProbeAt can hit. A drawn object without
// one is aimed at by its picture.
Vec3 CenterOf(const Object& object) {
  if (const Collider* collider = object.Get<Collider>()) return collider->WorldBounds().Center();
  if (const Renderer* renderer = object.Get<Renderer>()) return renderer->WorldBounds().Center();
  return object.Position();
}

// A text counts as clipped away only if its box lies wholly outside the clip rectangle. Having
// _ClipMinY stands for having all four limits.
bool IsClippedAway(const Text& text) {
  const Material& material = *text.SharedMaterial();
  if (!material.Has("_ClipMinY")) return false;
  const Bounds box = text.WorldBounds();
  return box.max.x < material.GetFloat("_ClipMinX") || box.min.x > material.GetFloat("_ClipMaxX") ||
         box.max.y < material.GetFloat("_ClipMinY") || box.min.y > material.GetFloat("_ClipMaxY");
}

// Covered texts are still among these, so callers that care must probe them. Each text returned
// has a camera, which Captions relies on.
std::vector<Text*> ShownTexts() {
  std::vector<Text*> texts = Scene::FindComponents<Text>();
  std::erase_if(texts, [](const Text* text) {
    const Camera* camera = CameraOf(*text->object);
    return !text->IsEnabled() || text->text.empty() || !camera || !camera->Sees(text->WorldBounds()) ||
           IsClippedAway(*text);
  });
  return texts;
}

// Works from the last step upwards, and takes the steps by value because it uses them up. For
// "Shop/Buy" and an object at Shop/Panel/Buy, Buy must match the object itself, Panel is passed
// over, and Shop empties the list.
bool MatchesPath(const Object& object, std::vector<std::string> steps) {
  if (steps.empty() || object.name != steps.back()) return false;
  steps.pop_back();
  for (const Object* above = object.Parent(); above && !steps.empty(); above = above->Parent()) {
    if (above->name == steps.back()) steps.pop_back();
  }
  return steps.empty();
}

/// What the pointer meets when it is put on an object.
struct Probe {
  std::optional<Vec2> point;  ///< Nothing when the object is off the screen.
  Object* hit = nullptr;
  bool covered = false;
  bool reached = false;
};

Probe ProbeAt(Object& object) {
  const Camera* camera = CameraOf(object);
  if (!camera) return {};
  const Vec3 onScreen = camera->WorldToScreen(CenterOf(object));
  // A depth of zero or less means that the point is not in front of the camera.
  if (onScreen.z <= 0 || !camera->PixelRect().Contains(Vec2(onScreen))) return {};

  Probe probe{.point = Vec2(onScreen)};
  const Ray ray = camera->ScreenPointToRay(*probe.point);
  // Only the object's own layer is searched, so things in other layers never count as covering it.
  const std::optional<RayHit> hit = Physics::Raycast(ray, camera->farClip, 1u << object.Layer());
  if (!hit) return probe;
  probe.hit = hit->object;
  const bool own = object.IsInside(probe.hit) || probe.hit->IsInside(&object);
  // A label may lie beside the collider that it belongs to, rather than inside it.
  const bool neighbour = !object.Get<Collider>() && probe.hit->Parent() == object.Parent();
  probe.reached = own || neighbour;
  // A foreign hit behind the object's middle does not cover it. Then neither flag is set, and
  // RequireClickPoint says that it takes no clicks.
  probe.covered = !probe.reached && hit->distance < Distance(ray.origin, CenterOf(object));
  return probe;
}

}  // namespace

// The quotes must be looked for before Text takes the word. The order of the fields in the class,
// isText before name, ensures that.
Target::Target(Words& words) : isText(words.NextIsQuoted()), name(words.Text()) {}

std::vector<Object*> Target::Find() const {
  std::vector<Object*> found;
  if (isText) {
    const std::vector<std::string> wordings = Survey::Wordings(name);
    std::vector<Object*> partly;
    for (const Text* text : ShownTexts()) {
      const std::string shown = OneLine(text->text);
      const auto isPart = [&](const std::string& wording) { return Str::Contains(shown, wording); };
      if (std::ranges::none_of(wordings, isPart)) continue;
      (std::ranges::count(wordings, shown) > 0 ? found : partly).push_back(text->object);
    }
    // Whole matches go ahead of partial ones, so "Play" prefers a button "Play" to one that says
    // "Play again".
    found.insert(found.end(), partly.begin(), partly.end());
    return found;
  }
  // Names may hold blanks, which a script writes as "+".
  const std::vector<std::string> steps = Str::Words(Str::Replace(name, "+", " "), "/");
  // The path is also tried as it is written, for names with a real plus sign: "A+B" finds both "A
  // B" and "A+B".
  const std::vector<std::string> literal = Str::Words(name, "/");
  for (Object* root : Scene::Roots()) {
    for (Object* object : root->Subtree()) {
      if (object->IsActive() && (MatchesPath(*object, steps) || MatchesPath(*object, literal))) found.push_back(object);
    }
  }
  return found;
}

// Matches that are covered or off the screen are passed over, so a later match may give the point.
std::optional<Vec2> Target::ClickPoint() const {
  for (Object* object : Find()) {
    if (const Probe probe = ProbeAt(*object); probe.reached) return probe.point;
  }
  return std::nullopt;
}

// The reason given is that of the first match only. A covering object's path can be read because
// covered is set only after a hit.
Vec2 Target::RequireClickPoint() const {
  if (const std::optional<Vec2> point = ClickPoint()) return *point;
  const std::vector<Object*> found = Find();
  if (found.empty()) throw PilotFailure(fmt::format("{} is not shown", name));
  const Probe probe = ProbeAt(*found.front());
  const std::string reason = !probe.point    ? "is off the screen"
                             : probe.covered ? "is covered by " + probe.hit->Path()
                                             : "takes no clicks";
  throw PilotFailure(fmt::format("{} {}", found.front()->Path(), reason));
}

std::string OneLine(std::string_view text) { return Str::Join(Str::Words(text), " "); }

Vec2 ReadPoint(Words& words) {
  if (!words.NextIsNumber()) return Target(words).RequireClickPoint();
  // x is read in a statement of its own, since C++ does not fix the order in which arguments are
  // evaluated. On a screen of 1920 by 1080, "0.5 0.25" gives 960, 270.
  const float x = words.Float();
  return Vec2(x, words.Float()) * Screen::Size();
}

std::vector<Caption> Captions() {
  std::vector<Caption> captions;
  for (const Text* text : ShownTexts()) {
    const Camera& camera = *CameraOf(*text->object);
    // Leaves out perspective cameras and those that draw into a target of their own, as well as
    // covered texts.
    if (!camera.orthographic || camera.target || ProbeAt(*text->object).covered) continue;
    Bounds box = text->WorldBounds();
    const Material& material = *text->SharedMaterial();
    const bool scrolls = material.Has("_ClipMinY");
    // Cuts the box down to the part inside the clip rectangle, and leaves its depth alone.
    if (scrolls) {
      box.min = glm::max(box.min, Vec3(material.GetFloat("_ClipMinX"), material.GetFloat("_ClipMinY"), box.min.z));
      box.max = glm::min(box.max, Vec3(material.GetFloat("_ClipMaxX"), material.GetFloat("_ClipMaxY"), box.max.z));
    }
    // orthographicSize is half the visible height. With 1080 pixels and a size of 5, a unit is 108
    // pixels, so a text of size 0.5 at scale 1 is 54 pixels high.
    const float pixelsPerUnit = camera.PixelRect().height / (2 * camera.orthographicSize);
    captions.push_back({text, Vec2(camera.WorldToScreen(box.min)), Vec2(camera.WorldToScreen(box.max)),
                        text->size * text->object->WorldScale().y * pixelsPerUnit, scrolls});
  }
  return captions;
}

void PrintScreenContents() {
  fmt::print("-- scene {}\n", Scene::Name());
  for (const Text* text : ShownTexts()) {
    if (!ProbeAt(*text->object).covered) fmt::print("text   \"{}\"\n", OneLine(text->text));
  }
  for (const Clickable& each : Clickables()) fmt::print("click  {}\n", each.object->Path());
}

std::vector<Clickable> Clickables() {
  std::vector<Clickable> found;
  for (const Collider* collider : Scene::FindComponents<Collider>()) {
    const Camera* camera = CameraOf(*collider->object);
    if (!camera || !camera->orthographic) continue;
    const Probe probe = ProbeAt(*collider->object);
    // Stricter than ClickPoint: the ray must meet this very object, not a parent, child or
    // neighbour. A hit implies a point, so the point can be read unchecked.
    if (probe.hit == collider->object) found.push_back({probe.hit, *probe.point});
  }
  return found;
}
