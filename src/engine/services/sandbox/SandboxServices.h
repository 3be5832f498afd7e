#pragma once

#include "engine/Engine.h"

/// What our stand-ins for a purchase store and the ad networks share: like the real ones they answer some time
/// later, and they can be told to go wrong.
class SandboxServices : public Component {
public:
  /// Runs `reply` in a later frame, whichever scene is running by then.
  static void Later(std::function<void()> reply, float realSeconds = 0);
  /// Whether the setting `sandbox_failures` lists the step, alone or as "step:subject".
  static bool Fails(std::string_view step, std::string_view subject = {});

private:
  static Task Reply(std::function<void()> reply, float realSeconds);

  static inline Ref<SandboxServices> instance;
};
