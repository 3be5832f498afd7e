/*
 * Models a human figure out of tubes, lathed shapes and draped rings, from a pose that gives the
 * hip, chest, elbow and hand. Figure adds the trunk with its head, then the arms, the legs or a
 * skirt, and what the hands hold; the parts choose their shapes by the level of detail. The limbs
 * can also be built alone, for a figure whose joints move. All draw into one builder, whose paint
 * and transform carry over from call to call, so a part sets its paint before it draws, and one
 * that moves the transform puts it back.
 */
#include "models/figures/Sculptor.h"

#include <utility>

namespace {

constexpr float kLean = 0.74f;  ///< A trunk's depth over its width.

/// A skull with a jaw, a chin and hollows for the eyes, in a direction from its middle.
Vec3 SkullAt(Vec3 way) {
  const float jaw = SmoothStep(0.1f, -0.95f, way.y), front = std::max(way.z, 0.0f);
  // Deepest at a height of 0.12 and gone 0.2 above and below it. The last factor keeps the middle
  // line of the face free, so a ridge is left between the eyes.
  const float hollow = front * std::max(0.0f, 1 - std::abs(way.y - 0.12f) * 5) * std::min(1.0f, 3 * std::abs(way.x));
  return {way.x * 0.095f * (1 - 0.2f * jaw), way.y * 0.13f,
          way.z * 0.112f * (way.z < 0 ? 1 - 0.4f * jaw : 1) + front * (0.014f * jaw - 0.006f * hollow)};
}

/// The skin at a point of the face as seen from before it.
Vec3 FaceAt(Vec2 at) {
  // Undoes the scaling of SkullAt, so that the result lies at the same x and y as `at`. The
  // numbers here have to match those in SkullAt.
  const float up = at.y / 0.13f, across = at.x / (0.095f * (1 - 0.2f * SmoothStep(0.1f, -0.95f, up)));
  return SkullAt({across, up, std::sqrt(std::max(0.0f, 1 - up * up - across * across))});
}

}  // namespace

Sculptor& Sculptor::Figure(const Pose& pose) {
  Trunk(pose);
  b.BothSides([&] { Arm(pose.chest + Vec3(0.18f, -0.06f, 0), pose.elbow, pose.hand); });
  if (wardrobe.skirt || !b.fine) {
    Skirt(pose.hip);
  } else {
    for (const float side : {-1.0f, 1.0f}) {
      // A stride of 0.6 puts the right foot at z -0.3 and the left at 0.3.
      const Vec3 hip = pose.hip + kRight * 0.08f * side, foot = Vec3(0.15f, 0, -pose.stride / 2) * side;
      const Vec3 knee = Lerp(hip, foot, 0.52f) + kForward * 0.05f;
      Thigh(hip, knee).Shin(knee, foot);
    }
  }
  // The staff has a fixed place, so a pose with a rammer must bring its hand there: at the height
  // of 1.12 in "ram" it passes z 0.37, next to the hand at 0.36.
  if (pose.rammer) b.Paint(Finishes::kPine).Tube({0, 0.1f, 0.5f}, {0, 2, 0.26f}, 0.022f, 0.03f, 3, false);
  if (pose.sabre) Sabre(pose.hand);
  return *this;
}

Sculptor& Sculptor::Trunk(const Pose& pose) {
  const float back = Distance(pose.hip, pose.chest);
  const Vec3 spine = Normalize(pose.chest - pose.hip);
  // In this frame the hip is the origin, y runs up the spine and depth is pressed to 0.74, so
  // round sections turn oval. DressTrunk gives its heights in it, with the chest at `back`.
  b.transform = Compose(pose.hip, FromToRotation(kUp, spine), {1, 1, kLean});
  if (b.closeUp) {
    DressTrunk(back);
    b.Place(kZero).Paint(wardrobe.skin).Tube(pose.chest, pose.chest + spine * 0.14f, 0.062f, 0.055f, Round(5), false);
  } else if (b.fine) {
    b.Paint(wardrobe.headgear).Lathe({{0.19f, -0.04f}, {0.175f, 0.1f}}, 5);
    b.Paint(wardrobe.shirt).Lathe({{0.175f, 0.1f}, {0.225f, back - 0.05f}, {0.05f, back + 0.06f}}, 5);
  } else {
    b.Paint(wardrobe.shirt).Lathe({{0.17f, -0.05f}, {0.24f, back}}, 3);
  }
  // The head sits on the end of the spine but stays upright. Place(kZero) has to follow it, as
  // arms and legs are given in the figure's own space.
  b.Place(pose.chest + spine * (b.closeUp ? 0.21f : 0.17f));
  b.closeUp ? Portrait() : Head();
  b.Place(kZero);
  return *this;
}

Sculptor& Sculptor::Arm(Vec3 shoulder, Vec3 elbow, Vec3 hand) {
  if (b.closeUp) {
    Sleeve(shoulder, elbow);
    Forearm(elbow, hand);
  } else if (b.fine) {
    b.Paint(wardrobe.shirt).Tube(shoulder, Lerp(elbow, hand, 0.08f), 0.075f, 0.062f, 3, false);
    b.Paint(wardrobe.skin).Tube(elbow, hand, 0.052f, 0.036f, 3, false);
  }
  return *this;
}

Sculptor& Sculptor::Sleeve(Vec3 shoulder, Vec3 elbow) {
  b.Paint(wardrobe.shirt);
  Drape({{elbow + (elbow - shoulder) * 0.16f, 0.03f},
         {elbow, 0.064f},
         {Lerp(elbow, shoulder, 0.4f), 0.076f},
         {Lerp(elbow, shoulder, 0.85f), 0.084f},
         {shoulder + (shoulder - elbow) * 0.06f, 0.077f},
         {shoulder + (shoulder - elbow) * 0.19f, 0.035f}},
        Round(7), 0.06f);
  return *this;
}

Sculptor& Sculptor::Forearm(Vec3 elbow, Vec3 hand) {
  // With a forearm of 0.29 the wrist is 0.052 short of `hand`, which puts that point in the middle
  // of the palm, where a sabre starts.
  const Vec3 wrist = Lerp(elbow, hand, 0.82f);
  b.Paint(wardrobe.shirt);
  Drape({{wrist, 0.04f}, {Lerp(elbow, hand, 0.62f), 0.066f}, {elbow, 0.063f}, {elbow + (elbow - hand) * 0.12f, 0.03f}},
        Round(7), 0.09f);
  Hand(wrist, Normalize(hand - elbow));
  return *this;
}

Sculptor& Sculptor::Thigh(Vec3 hip, Vec3 knee) {
  b.Paint(wardrobe.trousers);
  if (b.closeUp)
    Drape({{knee - (hip - knee) * 0.12f, 0.05f},
           {knee, 0.086f},
           {Lerp(knee, hip, 0.5f), 0.1f},
           {hip, 0.108f},
           {hip + (hip - knee) * 0.15f, 0.075f}},
          Round(7), 0.045f);
  else
    b.Tube(hip, knee, 0.105f, 0.085f, 4, false);
  return *this;
}

Sculptor& Sculptor::Shin(Vec3 knee, Vec3 foot) {
  if (!b.closeUp) {
    b.Paint(Finishes::kDarkOak).Tube(knee, foot, 0.07f, 0.058f, 3, false);
    return *this;
  }
  const Vec3 ankle = foot + kUp * 0.07f;
  b.Paint(wardrobe.trousers);
  Drape({{Lerp(knee, foot, 0.4f), 0.076f}, {Lerp(knee, foot, 0.2f), 0.088f}, {knee, 0.083f}}, Round(7), 0.06f);
  b.Paint(Shaded(Finishes::kWhiteLead, 0.92f)).Tube(ankle, knee, 0.038f, 0.062f, Round(5), false);
  b.Paint(Finishes::kGloom).Sphere(foot + Vec3(0, 0.038f, 0.05f), {0.048f, 0.042f, 0.135f}, Round(6));
  b.Paint(Finishes::kGilt);
  b.Panel(foot + Vec3(0, 0.081f, 0.075f), kRight * 0.02f, {0, -0.005f, 0.014f}, kUp);
  return *this;
}

// Call it after the last part: it adds one entry for each vertex now in the draft, and vertices
// added later would have none.
Sculptor& Sculptor::Enliven(int beat) {
  for (const Vec3& point : b.Draft().vertices) {
    const float aloft = std::clamp(point.y - 0.6f, 0.0f, 0.99f), away = Length(Vec2(point.x, point.z));
    // The whole part of the first number is the beat, its fraction the height above 0.6, capped so
    // that it can't spill into the next beat: a height of 1.4 in beat 2 gives 2.8. The second
    // grows from 0 at 0.25 from the axis to 1 at 0.5.
    b.Draft().uv2.emplace_back(aloft + float(beat), aloft > 0 ? Clamp01(4 * (away - 0.25f)) : 0);
  }
  return *this;
}

// List the rings from the lower end up, two at least and not at one place, as the direction comes
// from the neighbours. Set the paint before the call, since the shades are made from b.color.
void Sculptor::Drape(const std::vector<Girth>& limb, int sides, float folds) {
  constexpr float kGloomInFolds = 2.2f;
  std::vector<Path> rings;
  std::vector<float> light;
  for (size_t i = 0; i < limb.size(); ++i) {
    const Vec3 along = limb[std::min(i + 1, limb.size() - 1)].at - limb[i > 0 ? i - 1 : 0].at;
    const Quat frame = FromToRotation(kUp, Normalize(along));
    rings.push_back(Trace(sides, [&](float t) {
      const float crease = folds * std::sin(6 * kPi * t + 2.3f * float(i));
      // The crest of a fold keeps the full colour; with folds of 0.06 the bottom falls to 0.736 of
      // it.
      light.push_back(1 - kGloomInFolds * (folds - crease));
      return limb[i].at + frame * Euler(0, -360 * t, 0) * Vec3(0, 0, -limb[i].radius * (1 + crease));
    }));
  }
  const int first = b.VertexCount();
  b.Loft(rings);
  // Shades and vertices are matched by order alone, so Loft must add the points of the rings just
  // as Trace made them.
  for (size_t i = 0; i < light.size(); ++i) b.Draft().colors[first + i] = Shaded(b.color, light[i]);
}

void Sculptor::DressTrunk(float back) {
  b.Paint(wardrobe.trousers).Lathe({{0.02f, -0.13f}, {0.155f, -0.07f}, {0.18f, 0.02f}}, Round(7));
  b.Paint(wardrobe.shirt);
  Drape({{kUp * 0.07f, 0.168f},
         {kUp * 0.17f, 0.186f},
         {kUp * 0.33f, 0.2f},
         {kUp * (back - 0.07f), 0.206f},
         {kUp * (back + 0.01f), 0.16f},
         {kUp * (back + 0.055f), 0.066f}},
        Round(10), 0.03f);
  Waistcoat(back);
  b.Paint(wardrobe.headgear);
  if (!wardrobe.skirt) b.Lathe({{0.2f, -0.05f}, {0.206f, -0.01f}, {0.2f, 0.07f}, {0.165f, 0.11f}}, Round(8));
  // A kerchief, knotted before the throat.
  b.Lathe({{0.115f, back + 0.005f}, {0.112f, back + 0.04f}, {0.07f, back + 0.075f}}, Round(7));
  for (const float side : {-1.0f, 1.0f})
    b.Panel({0.028f * side, back - 0.03f, 0.2f}, Vec3(0.02f, 0, 0), Vec3(-0.014f * side, 0.05f, -0.042f), kForward);
}

void Sculptor::Waistcoat(float back) {
  // `opening` is the angle in degrees from the front to either edge: with 38 the cloth runs from
  // -38 round the back to -322 and leaves 76 open.
  const auto edge = [&](float up, float radius, float opening) {
    const int steps = Round(9) + 2;
    return Trace(steps, [&](float t) {
      // The first two points share one angle, and so do the last two. The outermost of each pair
      // is drawn in to 0.88, which turns the edge towards the shirt.
      const float along = Clamp01((t * float(steps) - 1) / float(steps - 2));
      const float inward = t == 0 || t == 1 ? 0.88f : 1;
      return Euler(0, Lerp(-opening, opening - 360, along), 0) * Vec3(0, up, radius * inward);
    });
  };
  b.Paint(Shaded(wardrobe.trousers, 0.72f));
  b.Loft({edge(0.03f, 0.213f, 38), edge(0.2f, 0.216f, 30), edge(back - 0.08f, 0.232f, 34),
          edge(back - 0.005f, 0.19f, 36), edge(back + 0.03f, 0.146f, 48)});
}

void Sculptor::Hand(Vec3 wrist, Vec3 along) {
  // The caller's transform is kept and put back at the end, not reset, as Arm runs within
  // BothSides and a reset could lose what was set there.
  const Mat4 frame = std::exchange(b.transform, b.transform * Compose(wrist, FromToRotation(kUp, along)));
  b.Paint(wardrobe.skin).Sphere({-0.004f, 0.045f, 0}, {0.024f, 0.056f, 0.042f}, Round(5));
  for (int finger = 0; finger < 4; ++finger) {
    const float across = 0.03f - 0.02f * float(finger), length = finger == 0 ? 0.024f : 0.034f;
    b.Tube({0, 0.08f, across}, {-0.012f - 0.4f * length, 0.088f + length, across}, 0.013f, 0.01f, 3, false);
  }
  b.Tube({-0.004f, 0.035f, -0.036f}, {-0.022f, 0.088f, -0.05f}, 0.014f, 0.01f, 3, false);
  b.transform = frame;
}

void Sculptor::Sabre(Vec3 hand) {
  constexpr Color kSteel = Finish(Hex(0xD4DADF));
  b.Paint(kSteel).Tube(hand, hand + Vec3(-0.06f, 0.62f, 0.38f), 0.03f, 0.012f, 3, false);
}

// Also stands in for both legs of the coarsest figure, with a hem of 0.15 in place of 0.38.
void Sculptor::Skirt(Vec3 hip) {
  b.Paint(wardrobe.trousers);
  if (b.closeUp)
    Drape({{kUp * 0.03f, 0.37f},
           {kUp * 0.4f, 0.3f},
           {hip - kUp * 0.1f, 0.2f},
           {hip + kUp * 0.06f, 0.16f},
           {hip + kUp * 0.08f, 0.1f}},
          Round(15), 0.07f);
  else
    b.Tube(kUp * 0.03f, hip + kUp * 0.05f, wardrobe.skirt ? 0.38f : 0.15f, 0.16f, b.fine ? 6 : 3, false);
}

void Sculptor::Head() {
  if (!b.fine) {
    b.Paint(wardrobe.skin).Lathe({{0.08f, -0.15f}, {0.13f, 0.05f}}, 3);
    const bool shady = wardrobe.hat == Hat::straw || wardrobe.hat == Hat::tricorn;
    b.Paint(wardrobe.headgear).Lathe({{shady ? 0.27f : 0.15f, 0.05f}, {0, 0.17f}}, 3);
    return;
  }
  b.Paint(wardrobe.skin).Lathe({{0.06f, -0.13f}, {0.115f, 0.05f}}, 5);
  b.Paint(wardrobe.headgear).Lathe({{0.116f, 0.045f}, {0.09f, 0.125f}, {0, 0.155f}}, 5);
  if (wardrobe.hat == Hat::tricorn) b.Lathe({{0.15f, 0.045f}, {0.24f, 0.12f}, {0, 0.08f}}, 3);
  if (wardrobe.hat == Hat::straw) b.Lathe({{0.25f, 0.04f}, {0.1f, 0.075f}}, 6);
}

void Sculptor::Portrait() {
  b.Paint(wardrobe.skin).Grid(Round(10), Round(7), [](float u, float v) {
    // The sine of pi isn't exactly 0 in floating point, so both poles are set to 0 and close in
    // one point. u starts behind the head, where the hair covers the seam.
    const float up = -std::cos(kPi * v), out = v > 0 && v < 1 ? std::sin(kPi * v) : 0;
    return SkullAt({std::sin(2 * kPi * u) * out, up, -std::cos(2 * kPi * u) * out});
  });
  const Vec3 bridge = FaceAt({0, 0.036f}), nostrils = FaceAt({0, -0.032f});
  b.Tube({bridge - kForward * 0.004f, Lerp(bridge, nostrils, 0.45f) + kForward * 0.008f,
          Lerp(bridge, nostrils, 0.85f) + kForward * 0.017f, nostrils},
         0.008f, 0.0165f, Round(4));
  b.BothSides([&] {
    b.Paint(wardrobe.skin).Sphere({0.1f, -0.004f, 0}, {0.012f, 0.028f, 0.019f}, Round(6));
    // The last argument rises from layer to layer, 0.002, 0.003 and 0.0036, so that each part of
    // the eye lies over the one before.
    Feature(Finishes::kWhiteLead, {0.036f, 0.013f}, {0.0165f, 0.0085f}, 0.002f);
    Feature(wardrobe.hair, {0.0355f, 0.013f}, {0.0075f, 0.0082f}, 0.003f);
    Feature(Finishes::kGloom, {0.0355f, 0.013f}, {0.0038f, 0.0042f}, 0.0036f);
    Feature(wardrobe.hair, {0.038f, 0.034f}, {0.021f, 0.0048f}, 0.004f);
  });
  Color lips = Shaded(wardrobe.skin, 0.78f);
  lips.y *= 0.8f;
  Feature(lips, {0, -0.0595f}, {0.024f, 0.0042f}, 0.003f);
  Feature(Shaded(lips, 1.12f), {0, -0.067f}, {0.019f, 0.005f}, 0.004f);

  // Thick enough for its flat sides to lie over the skull.
  b.Paint(wardrobe.hair).Sphere({0, -0.008f, -0.034f}, {0.113f, 0.112f, 0.106f}, Round(8));
  if (wardrobe.hat == Hat::kerchief) b.Sphere({0, -0.092f, 0.036f}, {0.068f, 0.05f, 0.068f}, Round(7));  // a beard
  if (wardrobe.hat == Hat::tricorn) b.Tube({0, -0.01f, -0.12f}, {0, -0.22f, -0.145f}, 0.024f, 0.01f, Round(4), false);
  PutOnHat();
}

void Sculptor::Feature(Color paint, Vec2 middle, Vec2 reach, float off) {
  std::vector<Vec3> outline;
  const int corners = Round(4);
  for (int i = 0; i < corners; ++i) {
    const float turn = 2 * kPi * float(i) / float(corners);
    // Each corner is laid on the skin first and then lifted, so a feature follows the curve of the
    // face.
    outline.push_back(FaceAt(middle + reach * Vec2(std::cos(turn), std::sin(turn))) + kForward * off);
  }
  b.Paint(paint).Polygon(outline);
}

void Sculptor::PutOnHat() {
  b.Paint(wardrobe.headgear);
  if (wardrobe.hat == Hat::bonnet) {
    b.Sphere({0, 0.045f, -0.012f}, {0.125f, 0.112f, 0.121f}, Round(9));
    return;
  }
  // Its hem is turned in, so that nobody looks between it and the temples.
  b.Lathe({{0.08f, 0.052f}, {0.12f, 0.045f}, {0.116f, 0.09f}, {0.094f, 0.127f}, {0.055f, 0.15f}, {0, 0.158f}},
          Round(8));
  if (wardrobe.hat == Hat::tricorn) Brim();
  if (wardrobe.hat == Hat::straw) b.Lathe({{0.11f, 0.045f}, {0.24f, 0.035f}, {0.24f, 0.045f}, {0.11f, 0.065f}}, 12);
  if (wardrobe.hat != Hat::kerchief) return;
  b.Sphere({0, 0.05f, -0.12f}, Vec3(0.026f), 5);  // its knot
  b.Tube({0, 0.05f, -0.12f}, {0.03f, -0.05f, -0.16f}, 0.01f, 0.03f, 3, false);
}

void Sculptor::Brim() {
  const auto edge = [this](float out) {
    return Trace(Round(18), [&](float t) {
      // Reaches 1 three times round, the first time in front. There the outer edge is 0.08 high
      // and 0.192 out; halfway between two corners it is 0.14 high and 0.142 out.
      const float corner = 0.5f + 0.5f * std::cos(6 * kPi * t);
      return Euler(0, 360 * t, 0) *
             Vec3(0, 0.055f + out * (0.085f - 0.06f * corner), 0.112f + out * (0.03f + 0.05f * corner));
    });
  };
  // Lofted in both orders, so that the brim shows from above and from below.
  b.Loft({edge(0), edge(1)}).Loft({edge(1), edge(0)});
}
