#pragma once

#include "engine/Engine.h"

/// The curtain of rain before the camera, its patter, and a storm's lightning and thunder. It removes itself from a dry
/// scene.
class Rain : public Component {
public:
  float speed = 10;  ///< Heights of the texture in a real second.
  Ref<Object> lightning, patter;
  std::vector<std::shared_ptr<Sound>> clip;
  Ref<SoundSource> audios;

private:
  void OnCreated() override;
  void Start() override { StartTask(SetInOrLeave()); }
  void LateUpdate() override;
  Task SetInOrLeave();
  void HangBefore(const Object& camera);
  void Strike(const Object& camera);
  Task Play(float afterSeconds);

  Ref<Renderer> r;
  Vec2 offset;
  double time = 0;  ///< No lightning before this.
  bool hasSetIn = false;
};
