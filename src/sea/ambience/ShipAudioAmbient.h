#pragma once

#include "engine/Engine.h"

class Ship;

/// The sounds around the controlled ship: wind or storm, water along the hull, the port that she lies in, gulls,
/// timbers and canvas.
class ShipAudioAmbient : public Component {
public:
  using Clips = std::vector<std::shared_ptr<Sound>>;

  static inline Ref<ShipAudioAmbient> instance;

  Ref<SoundSource> windAudio, stormAudio, waterAudio, portAudio, workAudio, seagullsAudio, sailsOnAudio;
  Clips clipCreek, clipWork, clipSeagulls, clipSailsOn;

  static void OpenSails();

private:
  void OnCreated() override;
  void Start() override;
  void Update() override;
  void StepWind();
  void StepSeagulls();
  void StepPort();
  void StepWork();
  void StepWater(const Ship& ship);
  void Creak();

  Ref<SoundSource> asrc;
  Vec3 offset;  ///< From the ship to the timber that creaked last.
  /// Real times of the next main step, seagull check, water check and sound of work.
  double time = 0, sTime = 0, wTime = 0, workTime = 0;
};
