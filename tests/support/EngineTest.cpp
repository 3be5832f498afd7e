/*
 * Opens the engine for a test, moves it on in fixed steps and closes it again. Time here is a
 * count of frames: RunSeconds and RunUntil both go through RunFrames, so a slow machine gives the
 * same result as a fast one.
 */
#include "support/EngineTest.h"

#include <fstream>

#include "engine/scene/SceneFile.h"

EngineTest::EngineTest(App::Display display) { App::Open({.display = display, .arguments = {"test"}}); }

EngineTest::~EngineTest() {
  App::Close();
  Time::SetScale(1);
  // Read after Close, so errors logged during the shutdown fail the test too.
  for (const std::string& error : logBook.Errors()) ADD_FAILURE() << "logged: " << error;
}

void EngineTest::RunFrames(int count) {
  for (int i = 0; i < count; ++i) App::Step(kFrameSeconds, false);
}

// Rounds to the nearest frame: 0.25 seconds are 15 frames.
void EngineTest::RunSeconds(float seconds) { RunFrames(RoundToInt(float(seconds / kFrameSeconds))); }

bool EngineTest::RunUntil(const std::function<bool()>& condition, float timeoutSeconds) {
  // The condition is asked before the first frame and again after the last.
  for (double waited = 0; !condition(); waited += kFrameSeconds) {
    if (waited >= timeoutSeconds) return false;
    RunFrames();
  }
  return true;
}

Object* EngineTest::Build(std::string_view xml) {
  // The wrapper lets the text hold several objects side by side.
  const XmlElement scene = XmlElement::Parse(fmt::format("<Scene>{}</Scene>", xml), "test");
  const std::vector<Object*> roots = SceneFile::BuildScene(Blueprint::OfScene(scene));
  SceneFile::Activate(roots);
  return roots.at(0);
}

void EngineTest::AddContent(const std::string& path, std::string_view text) {
  const std::filesystem::path folder = sandbox.DataFolder() / "content";
  std::filesystem::create_directories((folder / path).parent_path());
  std::ofstream(folder / path, std::ios::binary) << text;
  Content::Mount(folder);
}

Object& EngineTest::Part(std::string_view name) {
  Object* part = Scene::Find("MUI_Camera")->Find(fmt::format("~{}", name));
  if (!part) throw std::out_of_range(fmt::format("the screen has no {}", name));
  return *part;
}
