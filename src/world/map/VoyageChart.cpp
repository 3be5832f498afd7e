#include "world/map/VoyageChart.h"

#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "engine/render/Texture.h"
#include "ui/widgets/MUI_Fade.h"
#include "world/map/Map.h"

COMPONENT(VoyageChart, FIELDS(eye, dash, ship, cross));

namespace {

// In units of the chart.
constexpr float kLeastView = 5, kDashStep = 0.42f, kClearOfPlaces = 0.5f;
/// Less than half the sheet.
constexpr float kWidestMargin = 20;
/// Sailors keep off the straight line.
constexpr float kBend = 0.12f;

}  // namespace

void VoyageChart::Unroll(Vec2 from, std::optional<Vec2> to) {
  lastGoal = to.value_or(from);
  // Out of sight of the screen's own camera.
  Object* sheet = Templates::Spawn("map/Voyage", {0, 0, 3000});
  auto& chart = sheet->Require<VoyageChart>();
  const float view = std::max(kLeastView, 0.75f * Distance(from, lastGoal));
  const Vec2 middle = (from + lastGoal) / 2.0f;
  // Off the coast of Brazil the sheet ends, and beside it is only the table.
  const auto inside = [&](float reach) { return Map::OntoSheet(middle, std::min(reach, kWidestMargin)); };
  const float breadth = view * Screen::Size().x / Screen::Size().y;
  chart.eye->object->SetLocalPosition({inside(breadth).x, inside(view).y, chart.eye->object->LocalPosition().z});
  chart.eye->object->SetLocalScale({view, view, 1});
  chart.eye->orthographicSize = view;
  chart.ship->SetLocalPosition(Vec3(from, chart.ship->LocalPosition().z));
  if (to && Distance(from, *to) > 2 * kClearOfPlaces) chart.PrickCourse(from, *to);
  chart.StartTask(chart.Draw());
}

void VoyageChart::PrickCourse(Vec2 from, Vec2 to) const {
  const Vec2 way = to - from;
  const float length = Length(way);
  cross->SetActive(true);
  cross->SetLocalPosition(Vec3(to, cross->LocalPosition().z));
  const auto at = [&](float run) {
    const float t = run / length;
    return from + way * t + Vec2(-way.y, way.x) * (4 * kBend * t * (1 - t));
  };
  for (float run = kClearOfPlaces; run < length - kClearOfPlaces; run += kDashStep) {
    const Vec2 along = at(run + 0.01f) - at(run - 0.01f);
    Object& mark = *dash->Clone(kZero, kNoRotation, object);
    mark.SetLocalPosition(Vec3(at(run), dash->LocalPosition().z));
    mark.SetLocalEuler({0, 0, std::atan2(along.y, along.x) * kRadToDeg});
    mark.SetActive(true);
  }
}

Task VoyageChart::Draw() {
  co_await Frames(2);  // the texts have been set
  const auto picture = std::make_shared<RenderTexture>(Screen::Width(), Screen::Height());
  eye->target = picture;
  eye->Render();
  MUI_Fade::picture = picture;
  object->Destroy();
}
