/*
 * Measures what it costs to draw many small objects: lit cubes in one benchmark, labelled plates
 * in the other. Each builds its scene in front of a camera and leaves the rest to ReportFrames,
 * which draws 60 frames and reports their median time and the draw calls.
 */
#include "Bench.h"
#include "engine/Engine.h"
#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/render/Text.h"

namespace {

constexpr int kFrames = 60;

Camera& AddCamera() {
  Object* eye = Object::Create("Eye");
  eye->SetPosition({0, 0, -10});
  return *eye->Add<Camera>();
}

void AddShape(const char* mesh, Vec3 position, Vec3 scale) {
  Object* shape = Object::Create("Shape");
  shape->SetPosition(position);
  shape->SetLocalScale(scale);
  Renderer* renderer = shape->Add<Renderer>();
  renderer->mesh = Mesh::Load(mesh);
  renderer->OwnMaterial()->SetColor(Rgb(Random::Value(), 0.5f, 0.3f));
}

void ReportFrames(std::string_view name) {
  Bench::Report(fmt::format("{}_ms", name), Bench::Percentile(Bench::TimeFrames(kFrames, true), 0.5), "ms");
  // Reads the last of the frames drawn by the line above, so the two reports must keep this order.
  Bench::Report(fmt::format("{}_draw_calls", name), Graphics::LastFrame().drawCalls, "calls");
}

/// 2,000 small lit things, each in a colour of its own.
void MeasureProps() {
  AddCamera();
  // Fills a grid of 50 columns and 40 rows, in a plane 40 units from the camera.
  for (int i = 0; i < 2000; ++i) AddShape("cube", Vec3(i % 50 - 25, i / 50 - 20, 30), Vec3(0.5f));
  ReportFrames("props2k");
}

/// A screen full of plates, each with a label.
void MeasureLabels() {
  AddCamera().orthographic = true;
  for (int i = 0; i < 200; ++i) {
    const int column = i % 10, row = i / 10;
    // Centres ten columns and twenty rows on the origin: x runs from -7.65 to 7.65 and y from
    // -4.75 to 4.75.
    const Vec3 place((column - 4.5f) * 1.7f, (row - 9.5f) * 0.5f, 0);
    AddShape("quad", place, {1.6f, 0.4f, 1});
    Text* label = Object::Create("Label")->Add<Text>();
    label->object->SetPosition(place);
    label->size = 0.3f;
    label->text = fmt::format("Cargo {}", i);
  }
  ReportFrames("labels200");
}

const bool kRegistered = Bench::Add("props", App::Display::offscreen, MeasureProps) &&
                         Bench::Add("labels", App::Display::offscreen, MeasureLabels);

}  // namespace
