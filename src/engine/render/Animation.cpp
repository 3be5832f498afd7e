/*
 * Plays keyed clips as changes to a remembered pose and blends them while one replaces another.
 * CrossFade puts the wanted clip last in the layers, and Update advances their times, shifts the
 * weights towards that last one and has Pose add up the weighted keys for each joint. Joints are
 * bound once and shared by the clips, so switching clips does not shift the pose they start from.
 */
#include "engine/render/Animation.h"

#include <fmt/core.h>

#include "engine/core/Time.h"
#include "engine/scene/Reflection.h"

RECORD(AnimationTrack, FIELDS(path, kind, keys));
RECORD(AnimationClip, FIELDS(name, length, speed, loop, track));
COMPONENT(Animation, FIELDS(clip));

namespace {

/// A Catmull-Rom spline through the keys, at a share of the clip's length.
Vec3 SampleKeys(const std::vector<Vec3>& keys, float share, bool loop) {
  // Both the last index and the number of stretches between keys. There must be at least one key;
  // Pose skips tracks without.
  const int last = int(keys.size()) - 1;
  if (last == 0) return keys[0];
  const float place = Clamp01(share) * last;
  // Held back by one so that the end still has a stretch: with three keys a share of 1 gives place
  // 2, from 1 and t 1, which is exactly the last key.
  const int from = std::min(FloorToInt(place), last - 1);
  // Across the seam a loop goes on from where it ended, so a wheel keyed 0 to 360 turns evenly.
  const Vec3 lap = keys[last] - keys[0];
  // For looped keys 0, 180, 360 the key before the first becomes 180 - 360 = -180, so the slope at
  // the start is 180, the same as in the middle.
  const Vec3 before = from > 0 ? keys[from - 1] : loop ? keys[last - 1] - lap : keys[0];
  const Vec3 after = from + 1 < last ? keys[from + 2] : loop ? keys[1] + lap : keys[last];
  const Vec3 a = keys[from], b = keys[from + 1], leaving = (b - before) / 2.0f, arriving = (after - a) / 2.0f;
  const float t = place - from;
  return a +
         t * (leaving + t * (3.0f * (b - a) - 2.0f * leaving - arriving + t * (2.0f * (a - b) + leaving + arriving)));
}

}  // namespace

int Animation::FindClip(std::string_view name) const {
  const auto found = name.empty() ? clip.begin() : std::ranges::find(clip, name, &AnimationClip::name);
  if (found != clip.end()) return int(found - clip.begin());
  ReportProblem(fmt::format("there is no clip \"{}\"", name));
  return -1;
}

void Animation::Verify() const {
  for (const AnimationClip& each : clip) {
    for (const AnimationTrack& track : each.track) {
      // BindJoints passes over a missing object in silence, so a wrong path is reported here.
      if (!object->Find(track.path)) ReportProblem(fmt::format("there is no object \"{}\" to animate", track.path));
    }
  }
}

void Animation::CrossFade(std::string_view name, float seconds) {
  const int index = FindClip(name);
  // Asks with the name of the clip found, because an empty name would match whatever is playing.
  if (index < 0 || IsPlaying(clip[index].name)) return;
  BindJoints(clip[index]);
  // A clip that is still fading out comes back from where it is.
  Layer layer{index};
  if (const auto fading = std::ranges::find(layers, index, &Layer::clip); fading != layers.end()) {
    layer = *fading;
    layers.erase(fading);
  }
  // A new layer starts with no weight, and being last makes it the one that Update raises.
  layers.push_back(layer);
  fadeSeconds = seconds;
}

bool Animation::IsPlaying(std::string_view name) const {
  return !layers.empty() && (name.empty() || clip[layers.back().clip].name == name);
}

void Animation::SetSpeed(std::string_view name, float speed) {
  if (const int index = FindClip(name); index >= 0) clip[index].speed = speed;
}

void Animation::BindJoints(const AnimationClip& played) {
  for (const AnimationTrack& track : played.track) {
    // A path bound earlier keeps its first pose. Taking the pose again in the middle of a clip
    // would add the movement to itself.
    if (std::ranges::find(joints, track.path, &Joint::path) != joints.end()) continue;
    if (Object* moved = object->Find(track.path)) {
      joints.push_back({track.path, moved, moved->LocalPosition(), moved->LocalRotation(), moved->LocalScale()});
    }
  }
}

void Animation::Update() {
  if (layers.empty()) return;
  // The share of a whole fade that this frame covers: 0.03 of 0.3 seconds moves each weight by
  // 0.1. Without a fade the weights jump at once.
  const float fade = fadeSeconds > 0 ? Time::Delta() / fadeSeconds : 1;
  for (Layer& layer : layers) {
    const AnimationClip& played = clip[layer.clip];
    layer.time += Time::Delta() * played.speed;
    if (played.loop) layer.time = Repeat(layer.time, played.length);
    layer.weight = MoveTowards(layer.weight, &layer == &layers.back() ? 1.0f : 0.0f, fade);
  }
  for (const Joint& joint : joints) Pose(joint);

  // A copy, since the assignment below replaces the element it comes from.
  const Layer current = layers.back();
  if (current.weight < 1) return;
  layers.assign(1, current);
  // The joints have been posed already, with the time clamped to the last key, so they stay in the
  // clip's final pose.
  if (!clip[current.clip].loop && current.time >= clip[current.clip].length) Stop();
}

void Animation::Pose(const Joint& joint) const {
  if (!joint.object) return;
  std::optional<Vec3> turn, shift, growth;
  for (const Layer& layer : layers) {
    const AnimationClip& played = clip[layer.clip];
    for (const AnimationTrack& track : played.track) {
      if (track.path != joint.path || track.keys.empty()) continue;
      const Vec3 key = SampleKeys(track.keys, layer.time / played.length, played.loop);
      std::optional<Vec3>& sum = track.kind == TrackKind::rotation   ? turn
                                 : track.kind == TrackKind::position ? shift
                                                                     : growth;
      // Scale is summed as its distance from one, so that a weight of zero changes nothing: a key
      // of 1.5 at weight 0.5 adds 0.25 and gives a factor of 1.25.
      sum = sum.value_or(kZero) + layer.weight * (track.kind == TrackKind::scale ? key - kOne : key);
    }
  }
  // A kind without keys stays unset and is not written, which leaves that part of the object to
  // other code.
  if (turn) joint.object->SetLocalRotation(joint.rotation * Euler(*turn));
  if (shift) joint.object->SetLocalPosition(joint.position + *shift);
  if (growth) joint.object->SetLocalScale(joint.scale * (kOne + *growth));
}
