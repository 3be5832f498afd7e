#pragma once

#include "engine/core/Curve.h"
#include "engine/render/Renderer.h"

/// `camera` sprites face the viewer, `flat` ones lie on the water, `motion` ones stretch along their path.
ENUM(ParticleFacing, camera, flat, motion);

struct Particle {
  Vec3 position;  ///< In the world, or relative to the emitter if that is not `worldSpace`.
  Vec3 velocity;
  Color color = kWhite;
  float size = 1;
  float rotation = 0;  ///< Degrees, clockwise as seen from the front or from above.
  float spin = 0;
  float age = 0;
  float lifetime = 1;
  int tile = 0;
};

/// Emits and draws sprites: smoke, spray, sparks, splinters, rain. They leave along the object's forward.
/// A `Vec2` is a range that each particle draws from; content may give one number for both ends.
/// The object's scale applies to sizes, speeds and the emitting shape.
///
///     <Particles material="particle/smoke" burst="8" lifetime="2 4" speed="3 9" spread="15" drag="2"
///                size="1 2" growth="0 0.5, 1 3" colors="white 0.8, white 0" destroyWhenDone="true"/>
class Particles : public Renderer {
public:
  // When.

  float rate = 0;  ///< Particles a second.
  int burst = 0;   ///< Particles at the start.
  float delay = 0;
  /// How long `rate` goes on, in seconds; 0 for ever.
  float duration = 0;
  int maxParticles = 200;
  /// Starts as if it had been running for a lifetime.
  bool prewarm = false;
  /// Destroys the object, with its children, when this emitter and those below it have ended.
  bool destroyWhenDone = false;

  // Where and how they start.

  float radius = 0;  ///< Of a ball that they start in.
  Vec3 box;          ///< The size of a box that they start in.
  float spread = 0;  ///< Degrees off the forward direction; 180 is every way.
  Vec2 lifetime{1};
  Vec2 speed;
  Vec2 size{1};
  Vec2 rotation;  ///< Degrees.
  Vec2 spin;      ///< Degrees a second.
  Color startColor = kWhite;

  // How they go on.

  /// Whether they stay behind when the emitter moves.
  bool worldSpace = true;
  float gravity = 0;  ///< Downward, in units a second squared; negative rises.
  Vec3 wind;          ///< A steady drift.
  float drag = 0;     ///< The share of speed lost in a second, as a rate.
  /// Multiplies the size over the life, 0 to 1.
  Curve growth;
  /// Multiply the colour, spread evenly over the life.
  std::vector<Color> colors;

  // How they look.

  ParticleFacing facing = ParticleFacing::camera;
  /// Length over width.
  float stretch = 1;
  /// The columns and rows of pictures in the texture; each particle shows one at random.
  Vec2 tiles{1};

  /// The living particles, oldest first, to read and change.
  std::vector<Particle> particles;

  void Play();
  /// Stops emitting; the living particles carry on.
  void Stop() { emitting = false; }
  /// Still emitting, or with particles alive.
  bool IsPlaying() const { return emitting || !particles.empty(); }
  void Emit(int count);
  /// Moves every living particle, as when the world is recentred.
  void Shift(Vec3 offset);

  Bounds LocalBounds() const override;
  Bounds WorldBounds() const override;

private:
  void OnEnabled() override;
  void Update() override;
  const Mesh* Geometry(const Mat4& eye, float distance) override;
  bool IsInWorldSpace() const override { return true; }
  const char* DefaultMaterial() const override { return "particle"; }

  void Advance(float seconds);
  void EmitDue(float seconds);
  Particle Spawn() const;
  bool IsDoneWithChildren() const;
  float Scale() const;
  float SizeOf(const Particle& particle) const;
  Color ColorOf(const Particle& particle) const;

  bool emitting = false;
  bool played = false;
  bool burstDue = false;
  float clock = 0;
  float owed = 0;  ///< The fraction of a particle that `rate` has not yet emitted.
  Mesh sprites;
};
