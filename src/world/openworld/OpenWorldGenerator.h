#pragma once

#include "engine/Engine.h"

class Location;
class OpenWorldEncounters;
class ShoreGenerator;
enum class eSoundFX;

/// The director of the open world. Each time the camera shifts the scene back to the origin, it raises the shore that
/// the chart has there, and the town or island of the nearest place.
class OpenWorldGenerator : public Component {
public:
  static inline Ref<OpenWorldGenerator> instance;
  static inline Ref<Location> townLocation;  ///< The town whose model is shown.

  Ref<ShoreGenerator> shore;
  Ref<Object> startPlayer;
  Ref<OpenWorldEncounters> encounters;
  /// The side of the shore's mesh, in metres and as a share of the coast texture. Together they set the world's scale.
  float shoreSize = 2000;
  float mapSize = 0.3f;

  void Generate();
  /// Has the lookout call out, unless the voyage has only just begun.
  void Announce(eSoundFX sound) const;

  /// From the fleet back to the place where the voyage began, in chart units; zero outside the open world.
  static Vec3 GetPlayerMapOffset();
  static bool IsPointOnIsland(Vec3 pos);
  /// Open water near `pos`, or the zero vector when there is none. It settles for less room than asked.
  static Vec3 GetFreeRandomPointAround(Vec3 pos, float maxSearchRadius, float sphereRadius);
  /// Keeps an island that has just been dug out standing when the player comes back from it.
  static void SetPrevTreasureIslandId(int id) { s_prevTreasureIslandId = id; }
  static int PrevTreasureIslandId() { return s_prevTreasureIslandId; }

private:
  /// The model that stands for a place.
  struct Marker {
    Ref<Object> model;
    Ref<Location> place;
  };

  void OnCreated() override;
  void OnEnabled() override { startScriptTime = Time::Now(); }
  void Start() override;
  void Update() override;

  void Calibrate();
  void GenerateShore();
  void GenerateNearestPlace();
  void GenerateTreasureIsland();
  /// True when the marker has come to show another place, which lies in sight.
  bool Show(Marker& marker, Location* place, std::string_view model) const;

  static inline int s_prevTreasureIslandId = 0;  ///< Taken by the next open world.

  float mapMul = 0.1f;    ///< Texture coordinates to a chart unit.
  float mapMulUI = 0.1f;  ///< Chart units to a metre.
  /// Where the place at which the voyage began lies in the scene.
  Vec3 shoreScenePos;
  double startScriptTime = 0;
  int lastShoreMeshFaces = -1;
  int prevTreasureIslandId = 0;
  Marker nearestPlace, treasureIsland, prevTreasureIsland;
};
