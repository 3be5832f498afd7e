/*
 * Pins down the engine's basic value helpers: angles, rounding, random numbers, dates, text, field
 * parsing, enum names and curves. The tests use plain gtest without a scene, and mostly probe the
 * edges, where a rewrite would most easily change a result that other code relies on.
 */
#include <gtest/gtest.h>

#include "engine/Engine.h"

// The values are 0, 1, 10 and 11, which leaves a gap from 2 to 9 for the enum test.
ENUM(eTide, ebb, flood, spring = 10, neap);

namespace {

void ExpectNear(Vec3 actual, Vec3 expected) {
  EXPECT_LT(Distance(actual, expected), 0.01f) << actual.x << " " << actual.y << " " << actual.z;
}

TEST(Math, AnglesFollowTheCompass) {
  ExpectNear(Euler(0, 90, 0) * kForward, kRight);
  ExpectNear(Euler(90, 0, 0) * kForward, -kUp);
  ExpectNear(Euler(0, 0, 90) * kRight, kUp);
  // The angles must return in the same form, so 350 may not become -10. At a pitch of 90 yaw and
  // roll turn about the same axis, and the whole turn is expected in the yaw.
  for (Vec3 angles : {Vec3(10, 200, 30), Vec3(350, 0, 0), Vec3(0, 359, 181), Vec3(90, 40, 0)}) {
    ExpectNear(ToEuler(Euler(angles)), angles);
  }
  ExpectNear(ToEuler(LookRotation({-1, 0, 0})), {0, 270, 0});
  // Looking straight up and turning to the exact opposite both leave the axis open, so the plain
  // formulas would divide by zero.
  ExpectNear(LookRotation(kUp) * kForward, kUp);
  ExpectNear(FromToRotation(kForward, -kForward) * kForward, -kForward);
  EXPECT_EQ(Normalize(kZero), kZero);
  EXPECT_EQ(DeltaAngle(350, 10), 20);
}

TEST(Math, RoundingGoesToEvenAndSaturates) {
  EXPECT_EQ(RoundToInt(0.5f), 0);
  EXPECT_EQ(RoundToInt(1.5f), 2);
  EXPECT_EQ(RoundToInt(-2.5f), -2);
  // A plain cast of a float outside the int range is undefined in C++, hence the fixed results for
  // huge values and NaN.
  EXPECT_EQ(TruncateToInt(1e20f), INT32_MAX);
  EXPECT_EQ(FloorToInt(NAN), 0);
}

TEST(Random, RangesKeepTheirBounds) {
  RandomStream stream(7);
  std::set<int> rising, reversed;
  for (int i = 0; i < 200; ++i) {
    rising.insert(stream.Range(-1, 2));
    // The first bound is included and the second is not, also when they are reversed: 3 can be
    // drawn and 0 cannot.
    reversed.insert(stream.Range(3, 0));
  }
  EXPECT_EQ(rising, (std::set{-1, 0, 1}));
  EXPECT_EQ(reversed, (std::set{1, 2, 3}));
  EXPECT_EQ(stream.Range(5, 5), 5);
}

TEST(Random, SequenceIsFixedAndNeighbouringSeedsAreUnrelated) {
  EXPECT_EQ(RandomStream(0).Next(), 0xE220A839u);
  std::array<int, 4> firstDraws{};
  // Takes just the first draw of 400 successive seeds. Four equally likely results should come up
  // about 100 times each.
  for (int seed = 0; seed < 400; ++seed) ++firstDraws[RandomStream(seed).Range(0, 4)];
  for (int count : firstDraws) EXPECT_NEAR(count, 100, 30);

  const RandomStream state = Random::State();
  const float drawn = Random::Value();
  Random::Restore(state);
  EXPECT_EQ(Random::Value(), drawn);
}

TEST(DateTime, ReadsAndWritesTheSortableForm) {
  EXPECT_EQ(DateTime().ToString(), "0001-01-01T00:00:00");
  EXPECT_EQ(DateTime::Parse("2024-02-28 23:59:59")->AddSeconds(1).ToString(), "2024-02-29T00:00:00");
  // 2025 is no leap year, hours end at 23 and years start at 1.
  for (const char* bad : {"", "2025-02-29T00:00:00", "2025-01-01T24:00:00", "0000-01-01", "2025-1-1", "yesterday"}) {
    EXPECT_FALSE(DateTime::Parse(bad)) << bad;
  }
}

TEST(Str, CountsCharactersRatherThanBytes) {
  EXPECT_EQ(Str::Length("añ船😀"), 4);
  EXPECT_EQ(Str::Slice("añ船😀", 1, 2), "ñ船");
  EXPECT_EQ(Str::Slice("abc", 9), "");
  // The second character takes three bytes, so a limit of 3 leaves room for the first alone and
  // must not split the other.
  EXPECT_EQ(Str::CutToBytes("a船", 3), "a");
  EXPECT_EQ(Str::ToUpper("año корабль"), "AÑO КОРАБЛЬ");
  // The two bytes of the overlong form give one replacement each, the cut-off sequence at the end
  // gives one in total.
  EXPECT_EQ(Str::Decode("\xC0\xAF\xE2\x82"), U"\uFFFD\uFFFD\uFFFD");
}

TEST(Str, NumbersMustFillTheText) {
  EXPECT_EQ(Str::ParseInt(" +12 "), 12);
  for (const char* bad : {"", "1.5", "12x", "+-1", "2147483648"}) EXPECT_FALSE(Str::ParseInt(bad)) << bad;
  for (const char* bad : {"nan", "inf", "1,5", "1e99"}) EXPECT_FALSE(Str::ParseFloat(bad)) << bad;
  EXPECT_EQ(Str::FromFloat(0.1f), "0.1");
  // Rounding would leave a negative zero, whose sign must not be printed.
  EXPECT_EQ(Str::FromFloat(-0.001f, 1), "0.0");
}

TEST(FieldReader, FailsOnceAndStaysHarmless) {
  FieldReader good("2;7;0.5;8;1", ';');
  EXPECT_EQ(good.Int(0, 2), 2);
  EXPECT_EQ(good.Int(0, 7), 7);
  EXPECT_EQ(good.Float(), 0.5f);
  EXPECT_TRUE(good.Ok());

  // Too high, too low, not a number and empty. In the first text good fields follow, yet after the
  // failure the reader hands out nothing more.
  for (const char* bad : {"3;7;0.5;8;1", "-1", "x", ""}) {
    FieldReader reader(bad, ';');
    EXPECT_EQ(reader.Int(0, 2), 0) << bad;
    reader.Skip(99);
    EXPECT_EQ(reader.Text(), "");
    EXPECT_FALSE(reader.Ok()) << bad;
  }
}

TEST(Enum, KnowsItsNamesAcrossGaps) {
  EXPECT_EQ(EnumName(eTide::neap), "neap");
  // A value in the gap is written as its number, but such a number is not read back.
  EXPECT_EQ(EnumName(eTide(5)), "5");
  EXPECT_EQ(ParseEnum<eTide>("10"), eTide::spring);
  EXPECT_FALSE(ParseEnum<eTide>("5"));
}

TEST(Curve, PassesThroughItsKeysWithoutOvershooting) {
  const Curve curve = *Curve::Parse("0 0, 0.1 1, 1 1, 2 0");
  EXPECT_FLOAT_EQ(curve.Evaluate(0.1f), 1);
  // Runs past both ends of the keys. The steep rise before the flat stretch would swing above 1
  // with careless tangents.
  for (float time = -1; time < 3; time += 0.03f) EXPECT_NEAR(curve.Evaluate(time), 0.5f, 0.5001f) << time;
  EXPECT_FALSE(Curve::Parse("1 0, 0 1"));
}

}  // namespace
