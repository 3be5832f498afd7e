#pragma once

#include "engine/render/Renderer.h"
#include "state/Player.h"
#include "support/EngineTest.h"
#include "ui/settings/MUI_data.h"

/// Areas by themselves, without ships or screens.
class LandTest : public EngineTest {
protected:
  LandTest() {
    Player::Init();
    SetQuality(1);
  }

  static void SetQuality(float quality) { MUI_data::SetFloat(eSlider::graphicsQuality, quality); }

  /// Replaces the area visited before, and waits until the new one is complete.
  Object& Visit(std::string_view kind, int area) {
    if (visited) visited->Destroy();
    RunFrames();
    Player::area = area;
    visited = Templates::Spawn(fmt::format("Area/Area_{}", kind));
    RunFrames(8);
    return *visited;
  }

  static Vec3 Marker(std::string_view tag) { return Scene::FindWithTag(tag)->Position(); }
  static const Mesh& MeshOf(const Object* object) { return *object->Require<Renderer>().mesh; }

private:
  Ref<Object> visited;
};
