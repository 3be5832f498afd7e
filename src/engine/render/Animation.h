#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/Enum.h"
#include "engine/core/Math.h"
#include "engine/scene/Component.h"

ENUM(TrackKind, rotation, position, scale);

/// The movement of one object. Keys are relative to the pose it had when the animation first moved it:
/// Euler angles to turn by, an offset, or a factor.
struct AnimationTrack {
  std::string path = ".";
  TrackKind kind = TrackKind::rotation;
  /// Spread evenly over the clip and joined smoothly. A loop ends with its first key again.
  std::vector<Vec3> keys;
};

struct AnimationClip {
  std::string name;
  float length = 1;  ///< Seconds.
  float speed = 1;
  bool loop = true;
  std::vector<AnimationTrack> track;
};

/// Plays clips that move the objects below it: a walker's legs, a gull's wings, an engine's beam.
///
///     <Animation>
///       <clip name="walk" length="0.8"><track path="LegLeft" keys="30 0 0, -30 0 0, 30 0 0"/></clip>
///     </Animation>
class Animation : public Component {
public:
  std::vector<AnimationClip> clip;

  /// Plays from the start, unless it is playing already. No name means the first clip.
  void Play(std::string_view name = "") { CrossFade(name, 0); }
  void CrossFade(std::string_view name, float seconds = 0.3f);
  /// Leaves the objects where they are.
  void Stop() { layers.clear(); }
  /// No name means any clip.
  bool IsPlaying(std::string_view name = "") const;
  void SetSpeed(std::string_view name, float speed);

  void Verify() const override;

private:
  struct Layer {
    int clip = 0;
    float time = 0;
    float weight = 0;
  };
  struct Joint {
    std::string path;
    Ref<Object> object;
    Vec3 position;
    Quat rotation;
    Vec3 scale;
  };

  void Update() override;
  int FindClip(std::string_view name) const;
  void BindJoints(const AnimationClip& played);
  void Pose(const Joint& joint) const;

  /// The last one is the clip being played; those before it are fading out.
  std::vector<Layer> layers;
  std::vector<Joint> joints;
  float fadeSeconds = 0;
};
