#pragma once

#include "engine/Engine.h"
#include "engine/render/MeshBuilder.h"
#include "models/ships/Finish.h"

using Path = std::vector<Vec3>;

/// Each part of a ship is made in full, and simplified for when it is far away. Some are rounder for whoever stands by.
enum class Detail { closeUp, fine, coarse };

/// A mesh builder for ship's carpentry. Its surfaces measure their texture coordinates in metres, as
/// the patterns of `Finish` want, and are told roughly which way they face, so corners go in any order.
class Joinery : public MeshBuilder {
public:
  static constexpr float kCoarseBeyondMetres = 115, kCloseUpMetres = 20;

  /// Builds a mesh and the coarse one that replaces it at a distance.
  static std::shared_ptr<Mesh> Make(const std::function<void(Joinery&)>& build);
  /// The same, with a close-up for those on deck.
  static std::shared_ptr<Mesh> MakeForDeck(const std::function<void(Joinery&)>& build);

  explicit Joinery(Detail detail = Detail::fine) : fine(detail != Detail::coarse), closeUp(detail == Detail::closeUp) {}

  const bool fine, closeUp;

  /// The radius to give a mast or a yard: what is thinner than a pixel would leave its flag or sail in the air.
  float Pole(float radius) const { return std::max(radius, fine ? 0.065f : 0.2f); }
  /// The sides to give something round: few when it is far away.
  int Sides(int usual) const { return closeUp ? 2 * usual : fine ? usual : std::max(3, usual / 2); }

  /// A flat face with its corners in order around it; `corners[0]` to `corners[1]` runs along the grain.
  void Panel(const std::array<Vec3, 4>& corners, Vec3 outward);
  void Panel(Vec3 center, Vec3 halfAlong, Vec3 halfAcross, Vec3 outward);
  /// Glass with a whole number of panes.
  void Window(const std::array<Vec3, 4>& corners, Vec3 outward, Vec2 panes = {2, 2});
  /// The smooth surface between two paths of equally many points, with the grain along them.
  void Strip(const Path& first, const Path& second, Vec3 outward);
  /// A box with the pattern on its walls and lid, and no floor.
  void Chest(Vec3 floorCenter, Vec3 size);
  void Barrel(Vec3 foot, float height);

  /// Joins two rows of vertices that were added one after the other from `firstVertex`.
  void Stitch(int firstVertex, int rowLength, bool reversed);
  /// Calls `build` for the starboard side, then again mirrored to port.
  void BothSides(const std::function<void()>& build);

private:
  void FlatFace(const std::array<Vec3, 4>& corners, Vec3 outward, Vec2 uvSize);
};

/// `steps` + 1 points of a curve over 0..1.
Path Trace(int steps, const std::function<Vec3(float)>& point);
Path Shifted(Path path, Vec3 offset);
/// A curve from `from` to `to` that is pulled towards `control`.
Vec3 Bend(Vec3 from, Vec3 control, Vec3 to, float t);
