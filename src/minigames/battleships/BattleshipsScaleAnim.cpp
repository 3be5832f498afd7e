/*
 * Drives an object's scale through three factors of the scale it had at Start, then removes
 * itself.
 */
#include "minigames/battleships/BattleshipsScaleAnim.h"

COMPONENT(BattleshipsScaleAnim, FIELDS(startScale, midScale, endScale, midTime, endTime), MESSAGES(EndAnim));

void BattleshipsScaleAnim::Start() {
  constexpr float kShortestSwell = 0.01f;
  startTime = Time::Real();
  initScale = object->LocalScale();
  // The second stretch must not be empty, for InverseLerp divides by its length.
  if (endTime <= midTime) endTime = midTime + kShortestSwell;
}

void BattleshipsScaleAnim::Update() {
  // Once ended, the age jumps to the end, so the next update sets the final scale.
  const float age = ended ? endTime : Time::Real() - startTime;
  const float factor = age < midTime ? Lerp(startScale, midScale, age / midTime)
                                     : Lerp(midScale, endScale, InverseLerp(midTime, endTime, age));
  object->SetLocalScale(initScale * factor);
  if (age >= endTime) DestroyComponent();
}
