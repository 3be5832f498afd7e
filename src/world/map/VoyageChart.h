#pragma once

#include "engine/Engine.h"

/// The picture on the curtain between two places: the chart about them, with the course pricked out on it. It is drawn
/// once, in the first frames of the fade, while there is time.
class VoyageChart : public Component {
public:
  /// Call it as the screen fades out. The points are `Location::ChartPos`; without a goal there is no course.
  static void Unroll(Vec2 from, std::optional<Vec2> to = std::nullopt);
  /// The same about the end of the last course, for a scene that has no chart.
  static void UnrollAgain() { Unroll(lastGoal); }

  Ref<Camera> eye;
  Ref<Object> dash;  ///< Copied along the course.
  Ref<Object> ship, cross;

private:
  Task Draw();
  void PrickCourse(Vec2 from, Vec2 to) const;

  /// Outlives its scene, as a word to the next.
  static inline Vec2 lastGoal;
};
