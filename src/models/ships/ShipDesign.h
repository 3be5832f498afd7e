// The description that a ship's model is built from. content/tables/ship_designs.xml explains each value.
#pragma once

#include "engine/Engine.h"

ENUM(BowStyle, plain, head, beak, clipper, spur, junk);
ENUM(SternStyle, plain, windows, gallery, round, wings, junk);
ENUM(Livery, plain, stripe, broad, panels, ribbons);
ENUM(Feature, boat, deckhouse, pagoda, awning, whaleboats, oars, paddles, shields, roundTops, gilding, weed);

struct MastDesign {
  float at = 0.5f;
  // `ShipProfile` measures this from the rail in hull lengths, multiplied by the design's `spars`.
  float height = 1;
  float rake = 0;
  // The number of yards. Without a `course` the lowest one carries no sail in the profile.
  int square = 0;
  bool course = true;
  float lower = 0;  ///< 0 for the usual height.
  float spread = 0.5f;
  float gaff = 0;
  bool gaffTopsail = false;
  float lateen = 0;
  float lug = 0;
  std::vector<int> stays;
  int extraStay = -1;
};

struct RigDesign {
  std::string name;
  float bowsprit = 0;
  float steeve = 0;
  bool spritsail = false;
  // From bow to stern: `ShipProfile` sets the jibs on the first mast, and `ShipLayout` places the
  // helm by the last.
  std::vector<MastDesign> Mast;
};

struct ShipDesign {
  int id = 0;
  std::string rig;
  float spars = 1;

  float length = 20;
  float beam = 6;
  int gunDecks = 0;
  float bulwark = 1;
  Vec2 sheer{0.6f, 0.6f};
  float tumblehome = 0.07f;
  float fullness = 2.5f;
  float stem = 0.3f;
  float counter = 0.3f;
  float transom = 0.66f;
  BowStyle bow = BowStyle::plain;
  SternStyle stern = SternStyle::plain;
  // Raised decks, each by how far it reaches from its end of the ship as a share of her length.
  // The first is one `step` above the main deck, the second two.
  std::vector<float> aft, fore;
  float step = 1;

  Livery livery = Livery::plain;
  Color accent = Hex(0x5A3A22);
  std::string canvas = "sails_cream";
  std::string device;
  std::vector<Feature> with;

  /// Nothing when no design has that id.
  static std::optional<ShipDesign> Find(int id);

  bool Has(Feature feature) const { return std::ranges::find(with, feature) != with.end(); }
  RigDesign Rig() const;
};
