#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "engine/core/Math.h"

/// A smooth function through a few keys that never overshoots them, and is level beyond its ends.
/// Content writes it as "time value" pairs: "0 1, 0.5 1.2, 1 1".
class Curve {
public:
  Curve() = default;
  /// Each key is a time and a value, in rising order of time.
  explicit Curve(std::vector<Vec2> keys);
  static std::optional<Curve> Parse(std::string_view text);

  /// 0 for a curve without keys.
  float Evaluate(float time) const;
  float Duration() const { return keys.empty() ? 0 : keys.back().x; }
  bool IsEmpty() const { return keys.empty(); }

private:
  float SlopeAt(size_t key) const;

  std::vector<Vec2> keys;
};
