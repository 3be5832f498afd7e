#pragma once

#include "engine/Engine.h"
#include "engine/render/TextStyle.h"
#include "world/sky/Ambient.h"

class SkyBuilder;

/// Turns the sea scene into the port, mission, open world or match that the player's state asks for. Behind the
/// loading curtain it picks the ambience of the hour, has the sky painted, starts the area and launches the fleet.
class SceneBuilder : public Component {
public:
  static inline float sunAngle = 0;  ///< The sun's yaw in the last build, in degrees.
  /// A colour style whose ambience the next build must use, whatever the hour.
  static inline eColorSetupMaterial forceNextLoadColorSetup = eColorSetupMaterial::_none_;

  FontStyle loadingFont = FontStyle::regular;
  Ref<SkyBuilder> sky;
  Ref<Renderer> specular;
  Ref<Object> Map_UI;

  std::vector<Ambient> ambient;
  int ambientType = -1;  ///< The chosen one of `ambient`.

  /// The preset that the clock and the calendar call for: the match's, or else the career's.
  static int AmbientOfTheHour();

private:
  void OnCreated() override;
  void Start() override { StartTask(StartYielded()); }
  Task StartYielded();

  int ChooseAmbient() const;
  void ApplyAmbient(const Ambient& amb);
};
