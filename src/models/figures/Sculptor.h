#pragma once

#include "models/ships/Joinery.h"

enum class Hat { kerchief, tricorn, straw, bonnet };

/// What a figure wears: the coats of its material, or colours of its own.
struct Wardrobe {
  Color skin = Finish(Coat::skin), shirt = Finish(Coat::shirt), trousers = Finish(Coat::trousers);
  Color headgear = Finish(Coat::headgear), hair = Finishes::kDarkOak;
  Hat hat = Hat::kerchief;
  bool skirt = false;
};

/// Where the joints of a figure's right side are; it faces z with its feet at the origin.
struct Pose {
  std::string_view name;
  Vec3 hip, chest, elbow, hand;
  float stride;  ///< How far the left foot is ahead of the right.
  Hat hat = Hat::kerchief;
  bool rammer = false, sabre = false;
};

/// Makes figures, and single limbs of them. A figure bears a look from two metres, is a hundred triangles from the
/// orbiting camera, and a speck beyond that.
class Sculptor {
public:
  static constexpr float kPortraitWithinMetres = 20;
  /// How much rounder than a portrait he is who stands beside the player.
  static constexpr float kShipmateRoundness = 1.7f;

  /// Whoever stands alone may be rounder than one of a crowd.
  explicit Sculptor(Detail detail, Wardrobe clothes = {}, float roundness = 1)
      : wardrobe(clothes), roundness(roundness), b(detail) {}

  Sculptor& Figure(const Pose& pose);
  Sculptor& Trunk(const Pose& pose);
  Sculptor& Arm(Vec3 shoulder, Vec3 elbow, Vec3 hand);
  Sculptor& Sleeve(Vec3 shoulder, Vec3 elbow);
  /// The shirt is full above the wrist, and gathered in a cuff.
  Sculptor& Forearm(Vec3 elbow, Vec3 hand);
  Sculptor& Thigh(Vec3 hip, Vec3 knee);
  /// Breeches to below the knee, a stocking and a shoe.
  Sculptor& Shin(Vec3 knee, Vec3 foot);
  /// Tells the shader how a posed figure stirs: it sways the more the higher it is, and works with its hands. The whole
  /// part says whose time it keeps.
  Sculptor& Enliven(int beat = 0);
  std::shared_ptr<Mesh> Build() { return b.Build(); }

private:
  struct Girth {
    Vec3 at;
    float radius;
  };

  int Round(int sides) const { return RoundToInt(float(sides) * roundness); }
  /// Cloth about a limb, in folds that are darker the deeper they are. The girths run upward.
  void Drape(const std::vector<Girth>& limb, int sides, float folds);
  void DressTrunk(float back);
  /// Open in front, where its edges lie against the shirt.
  void Waistcoat(float back);
  /// Half closed, with the thumb ahead.
  void Hand(Vec3 wrist, Vec3 along);
  void Sabre(Vec3 hand);
  void Skirt(Vec3 hip);
  void Head();
  void Portrait();
  /// An eye, a brow or a lip: it follows the face, so far off the skin.
  void Feature(Color paint, Vec2 middle, Vec2 reach, float off);
  void PutOnHat();
  /// Turned up on three sides, with a corner to the front.
  void Brim();

  const Wardrobe wardrobe;
  const float roundness;
  Joinery b;
};
