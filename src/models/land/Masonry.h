// The builder's yard for everything ashore: walls, roofs and openings, for the material "land/town".
#pragma once

#include "engine/render/MeshBuilder.h"

namespace Masonry {

/// The pattern that the town's shader lays over a colour. Glass glows at night.
enum class Surface { plain, plaster, tiles, stone, planks, glass, slats, beads };

/// The surface travels in the colour's alpha.
constexpr Color Finish(uint32_t rgb, Surface surface = Surface::plain) { return Hex(rgb, float(surface) / 8); }
constexpr Color Shade(Color paint, float light) { return {paint.r * light, paint.g * light, paint.b * light, paint.a}; }

inline constexpr Color kWhitewash = Finish(0xFFF8E8, Surface::plaster);
inline constexpr Color kTerracotta = Finish(0xD2683C, Surface::tiles);
inline constexpr Color kLimestone = Finish(0xCDBB98, Surface::stone);
inline constexpr Color kDressedStone = Finish(0xE6D8B8, Surface::plaster);
inline constexpr Color kDeal = Finish(0xA37F55, Surface::planks);
inline constexpr Color kTimber = Finish(0x573B26, Surface::planks);
inline constexpr Color kThatch = Finish(0xB99B5C, Surface::planks);
inline constexpr Color kIron = Finish(0x2A2A2C);
inline constexpr Color kGilt = Finish(0xE2B84E);
inline constexpr Color kShadow = Finish(0x30261F);
inline constexpr Color kGlass = Finish(0x26323C, Surface::glass);

/// Lime washes, mostly white, and paints for doors and shutters. Any index will do.
Color Wash(int index);
Color Joinery(int index);
Color RoofTiles(int index);

/// A point on the compass: clockwise from +z.
inline Vec3 Around(float degrees, float radius, float height = 0) {
  return Euler(0, degrees, 0) * Vec3(0, height, radius);
}

/// A flat, convex face that looks towards `outward`, whichever way its corners run.
void Face(MeshBuilder& b, std::vector<Vec3> corners, Vec3 outward);
/// An upright rectangle that faces +z; `foot` is the middle of its lower edge.
void Panel(MeshBuilder& b, Vec3 foot, Vec2 size, Color paint);
/// The same with a round head, which `size` includes.
void Arch(MeshBuilder& b, Vec3 foot, Vec2 size, Color paint);
/// A level rectangle that faces up.
void Floor(MeshBuilder& b, Vec3 centre, Vec2 size, Color paint);
/// Four walls, open above and below, with their light graded from foot to head in place of shadows.
void Walls(MeshBuilder& b, Vec3 foot, Vec3 size, Color paint, float footLight = 0.82f, float headLight = 1);
/// The one of those walls that looks towards `outward`, where the others are never seen.
void Front(MeshBuilder& b, Vec3 foot, Vec3 size, Color paint, float footLight, float headLight,
           Vec3 outward = kForward);
/// Walls with a top.
void Block(MeshBuilder& b, Vec3 foot, Vec3 size, Color paint);
/// The ridge runs along the longer side; `size` is the plan with the rise between. The eaves stand out beyond it.
void HipRoof(MeshBuilder& b, Vec3 foot, Vec3 size, Color tiles);
/// The ridge runs along z.
void GableRoof(MeshBuilder& b, Vec3 foot, Vec3 size, Color tiles, Color gable);
/// A roof of one pitch that falls from a wall towards +z; `size` is its width, fall and reach.
void Awning(MeshBuilder& b, Vec3 head, Vec3 size, Color paint);
/// A window with open shutters, in a wall that faces +z.
void Window(MeshBuilder& b, Vec3 sill, Color shutters, float height = 1.45f);
void Door(MeshBuilder& b, Vec3 threshold, Color paint, bool arched);

// Plants and rocks (Plants.cpp). They go into a sub-mesh of their own, for the material "land/flora".

inline constexpr int kPlants = 1;

/// Or a branch, in bark.
void Trunk(MeshBuilder& b, const std::vector<Vec3>& path, float fromRadius, float toRadius, Color bark);
void Palm(MeshBuilder& b, Vec3 foot, float height, float leanHeading);
/// `ground` is the way that the ground faces.
void Shrub(MeshBuilder& b, Vec3 foot, float radius, Color leaves, Vec3 ground = kUp);
void Tuft(MeshBuilder& b, Vec3 foot, float height, float heading, Color grass);
void Fern(MeshBuilder& b, Vec3 foot, float height, Color leaves);
/// What grows knee-high, and has colours of its own.
enum class Herb { croton, agave, flowers };
void Grow(MeshBuilder& b, Herb herb, Vec3 foot, float height, float heading);
void Boulder(MeshBuilder& b, Vec3 centre, Vec3 radii, Color stone);
void Cactus(MeshBuilder& b, const std::vector<Vec3>& stem, float radius, Color skin);

// Goods and woodwork, from the same picture.

void PackingCase(MeshBuilder& b, Vec3 foot, float size);
void Cask(MeshBuilder& b, Vec3 foot, float height);
/// Round a balcony that stands out from a wall by a metre.
void Balustrade(MeshBuilder& b, Vec3 foot, float length, Color paint);
/// A heap that slopes towards +z; `foot` is the middle of its rear edge.
enum class Wares { oranges, limes, flowers };
void Pile(MeshBuilder& b, Wares wares, Vec3 foot, Vec3 size);

/// Lays the patterns over all that is built, level with the ground, and hands the mesh over.
std::shared_ptr<Mesh> Complete(MeshBuilder& b);

/// Names a generator of numbered designs: "cottage 3".
struct Designs {
  Designs(std::string_view name, void (*build)(MeshBuilder& b, int design));
};

}  // namespace Masonry
