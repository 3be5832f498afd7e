#pragma once

#include "models/ships/HullShape.h"

struct ShipDataElement;

/// Where everything stands on a ship of one type: its guns, and what shares the centre line of its deck.
/// All places are in the ship's own space; stations are those of `HullShape`.
class ShipLayout {
public:
  struct Gun {
    Vec3 position;  ///< Of a port's middle, or of the deck under a carriage's tail.
    float yaw = 0;
    bool inWall = false;
    float lean = 0;  ///< Degrees that the wall around a port leans inboard.
    float station = 0, level = 0;
    float turn = 0;  ///< Degrees from where the gun points to where that wall faces.
  };

  /// Something of a certain length on the centre line.
  struct Berth {
    float station;
    float metres;
  };

  ShipLayout(const ShipDesign& lines, const ShipDataElement& row);

  const HullShape hull;
  const ShipDesign& design;
  const RigDesign rig;
  /// Deck guns are made to fit under the rail.
  const float gunScale;

  std::vector<Gun> broadside, bowGuns, sternGuns;  ///< The broadside is the starboard one.
  float helm = 0;
  std::optional<Berth> mortar, funnel, house, boat, tryworks, capstan;
  std::vector<Berth> hatches, stores;

  static constexpr float kPaddleStation = 0.56f;
  float PaddleRadius() const { return 0.95f * hull.deck; }

private:
  void ArmBroadside(int count);
  void ArmTier(int tier, int count);
  void ArmOpenDecks(int count);
  std::vector<HullShape::Deck> GunPlatforms() const;
  void ArmBow(int count);
  void ArmStern(int count);
  void ArmEnd(std::vector<Gun>& guns, int count, float end, float level);

  void FurnishDeck(bool withMortar);
  /// Takes the free stretch of deck nearest to a station, if there is one.
  std::optional<Berth> Claim(float metres, float near);
  bool IsFree(Berth wanted) const;

  std::vector<Berth> taken;
};
