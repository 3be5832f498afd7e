/*
 * Turns keys of time and value into a smooth curve. Between two keys runs a cubic whose end slopes
 * come from SlopeAt, so neighbouring stretches meet without a kink. All of it relies on strictly
 * rising times, which Parse enforces and the constructor takes as given.
 */
#include "engine/core/Curve.h"

#include "engine/core/Str.h"

Curve::Curve(std::vector<Vec2> keys) : keys(std::move(keys)) {}

std::optional<Curve> Curve::Parse(std::string_view text) {
  std::vector<Vec2> keys;
  for (const std::string& key : Str::Words(text, ",")) {
    const std::vector<std::string> numbers = Str::Words(key);
    if (numbers.size() != 2) return std::nullopt;
    const std::optional<float> time = Str::ParseFloat(numbers[0]), value = Str::ParseFloat(numbers[1]);
    if (!time || !value || (!keys.empty() && *time <= keys.back().x)) return std::nullopt;
    keys.emplace_back(*time, *value);
  }
  return Curve(std::move(keys));
}

float Curve::Evaluate(float time) const {
  if (keys.empty()) return 0;
  // Written as a negation so that NaN also ends here. Past both checks there are at least two
  // keys, and the search below must stop.
  if (!(time > keys.front().x)) return keys.front().y;
  if (time >= keys.back().x) return keys.back().y;
  size_t after = 1;
  while (keys[after].x < time) ++after;
  const Vec2 span = keys[after] - keys[after - 1];
  const float t = (time - keys[after - 1].x) / span.x;
  const float leaving = SlopeAt(after - 1) * span.x - span.y, arriving = span.y - SlopeAt(after) * span.x;
  return keys[after - 1].y + t * span.y + t * (1 - t) * ((1 - t) * leaving + t * arriving);
}

// The harmonic mean of the slopes on either side, which keeps a cubic from overshooting.
float Curve::SlopeAt(size_t key) const {
  const auto slopeAfter = [this](size_t i) { return (keys[i + 1].y - keys[i].y) / (keys[i + 1].x - keys[i].x); };
  if (key == 0) return slopeAfter(0);
  if (key + 1 == keys.size()) return slopeAfter(key - 1);
  const float before = slopeAfter(key - 1), after = slopeAfter(key);
  // Slopes 1 and 3 give 2 * 3 / 4 = 1.5. Slopes of opposite sign, as at a peak, give 0, so the
  // curve turns at the key itself.
  return before * after > 0 ? 2 * before * after / (before + after) : 0;
}
