/*
 * Simulates particles on the CPU and turns them into one mesh of quads. Each update ages, moves
 * and removes the living particles, and only then emits what the rate and the burst call for;
 * other code may also emit directly. Particles live in the world or in the emitter's space
 * depending on `worldSpace`, and spawning, gravity, bounds and geometry each allow for that. The
 * clock, the pending burst and the owed fraction carry the emission from one step to the next, and
 * Play resets them.
 */
#include "engine/render/Particles.h"

#include <utility>

#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/scene/Reflection.h"

COMPONENT(Particles, BASE(Renderer),
          FIELDS(rate, burst, delay, duration, maxParticles, prewarm, destroyWhenDone, radius, box, spread, lifetime,
                 speed, size, rotation, spin, startColor, worldSpace, gravity, wind, drag, growth, colors, facing,
                 stretch, tiles),
          MESSAGES(Play, Stop, Emit));

namespace {

constexpr int kPrewarmSteps = 30;
/// Half the diagonal of a sprite of size 1.
constexpr float kSpriteReach = 0.71f;

/// Effects differ from machine to machine, so they keep away from the generator that a match shares.
RandomStream chance;

float Draw(Vec2 range) { return chance.Range(range.x, range.y); }

Vec3 DrawDirection(float spreadDegrees) {
  // Drawing the cosine evenly, not the angle, spreads directions evenly over the sphere's surface.
  // At 180 degrees it runs from -1 to 1, which covers the whole sphere.
  const float ahead = chance.Range(std::cos(spreadDegrees * kDegToRad), 1.0f);
  const float around = chance.Range(0.0f, 2 * kPi);
  const float aside = std::sqrt(std::max(0.0f, 1 - ahead * ahead));
  return {aside * std::cos(around), aside * std::sin(around), ahead};
}

Vec3 DrawPlace(float radius, Vec3 box) {
  Vec3 place = DrawDirection(180);
  // The cube root fills the ball evenly, where a plain factor would crowd the centre. A draw of
  // 0.125 lands at half the radius, which encloses an eighth of the volume.
  place *= radius * std::cbrt(chance.Value());
  for (int axis = 0; axis < 3; ++axis) place[axis] += box[axis] * chance.Range(-0.5f, 0.5f);
  return place;
}

/// The unit right and up of a sprite.
std::pair<Vec3, Vec3> SpriteAxes(ParticleFacing facing, const Mat4& eye, float rotation, Vec3 velocity) {
  if (facing == ParticleFacing::motion) {
    // A particle at rest has no direction to normalize.
    const Vec3 up = velocity == kZero ? kUp : Normalize(velocity);
    return {Normalize(Cross(up, Vec3(eye[2]))), up};
  }
  const bool flat = facing == ParticleFacing::flat;
  const Vec3 right = flat ? kRight : Vec3(eye[0]), up = flat ? kForward : Vec3(eye[1]);
  const float sine = std::sin(rotation * kDegToRad), cosine = std::cos(rotation * kDegToRad);
  // At 90 degrees up becomes the old right, and right the old down: a clockwise turn.
  return {right * cosine - up * sine, right * sine + up * cosine};
}

}  // namespace

void Particles::OnEnabled() {
  Renderer::OnEnabled();
  particles.clear();
  Play();
}

void Particles::Play() {
  emitting = played = burstDue = true;
  // Below zero the clock counts off the delay, and EmitDue emits nothing.
  clock = -delay;
  owed = 0;
}

void Particles::Update() {
  if (prewarm && emitting && burstDue) {
    // The steps together cover the longest lifetime: with a lifetime of "2 4", 30 steps of about
    // 0.13 seconds.
    for (int step = 0; step < kPrewarmSteps; ++step) Advance(lifetime.y / kPrewarmSteps);
  }
  Advance(Time::Delta());
  // Comes after Advance, so that particles emitted in this frame still count as playing.
  if (destroyWhenDone && played && IsDoneWithChildren()) object->Destroy();
}

bool Particles::IsDoneWithChildren() const {
  return !IsPlaying() && std::ranges::none_of(object->GetAllInChildren<Particles>(), [](const Particles* emitter) {
    return emitter->IsEnabled() && emitter->IsPlaying();
  });
}

void Particles::Advance(float seconds) {
  if (seconds <= 0) return;
  // Exponential decay makes drag independent of the frame rate: two half steps keep the same share
  // as one whole step.
  const float kept = std::exp(-drag * seconds);
  // World velocities already contain the emitter's scale, so gravity must too. Local ones get it
  // from the world matrix when drawn.
  const float fall = gravity * seconds * (worldSpace ? Scale() : 1);
  for (Particle& particle : particles) {
    particle.age += seconds;
    particle.velocity = particle.velocity * kept - kUp * fall;
    // Wind is added to the movement and not to the velocity, so drag does not wear it down.
    particle.position += (particle.velocity + wind) * seconds;
    particle.rotation += particle.spin * seconds;
  }
  // Removal comes before emission, which frees places under `maxParticles` and spares new
  // particles this step's ageing. It also keeps the oldest first.
  std::erase_if(particles, [](const Particle& particle) { return particle.age >= particle.lifetime; });
  if (emitting) EmitDue(seconds);
}

void Particles::EmitDue(float seconds) {
  clock += seconds;
  if (clock < 0) return;
  // A step that crosses the end of the delay counts only from there. With a rate of 50, a delay of
  // 0.05 and a step of 0.1, 2.5 are owed: 2 go out and 0.5 waits.
  owed += std::max(rate, 0.0f) * std::min(seconds, clock);
  const int due = FloorToInt(owed);
  owed -= float(due);
  Emit(due + (std::exchange(burstDue, false) ? burst : 0));
  // A lone burst is over at once, but an idle emitter waits for code to give it a rate.
  if (duration > 0 ? clock >= duration : burst > 0 && rate <= 0) emitting = false;
}

// What exceeds `maxParticles` is dropped, not owed for later.
void Particles::Emit(int count) {
  for (; count > 0 && int(particles.size()) < maxParticles; --count) particles.push_back(Spawn());
}

Particle Particles::Spawn() const {
  Particle particle;
  particle.position = DrawPlace(radius, box);
  particle.velocity = DrawDirection(spread);
  particle.velocity *= Draw(speed);
  particle.color = startColor;
  particle.size = Draw(size);
  particle.rotation = Draw(rotation);
  particle.spin = Draw(spin);
  particle.lifetime = Draw(lifetime);
  particle.tile = chance.Range(0, RoundToInt(tiles.x * tiles.y));
  if (worldSpace) {
    // Converted once at birth, so the particle stays behind when the emitter moves. The size stays
    // unscaled, because drawing and bounds apply the scale.
    particle.position = object->ToWorld(particle.position);
    particle.velocity = object->Rotation() * particle.velocity * Scale();
  }
  return particle;
}

void Particles::Shift(Vec3 offset) {
  if (!worldSpace) return;
  for (Particle& particle : particles) particle.position += offset;
}

float Particles::Scale() const { return Length(Vec3(object->WorldMatrix()[0])); }

float Particles::SizeOf(const Particle& particle) const {
  return particle.size * (growth.IsEmpty() ? 1 : growth.Evaluate(particle.age / particle.lifetime));
}

Color Particles::ColorOf(const Particle& particle) const {
  if (colors.empty()) return particle.color;
  const int last = int(colors.size()) - 1;
  // With three colours at three quarters of the life, the place is 1.5: halfway between the second
  // and the third.
  const float place = InverseLerp(0, particle.lifetime, particle.age) * last;
  const int stop = FloorToInt(place);
  return particle.color * Lerp(colors[stop], colors[std::min(stop + 1, last)], place - stop);
}

Bounds Particles::WorldBounds() const {
  if (particles.empty()) return Bounds::FromCenter(object->Position(), kZero);
  Bounds centers{particles[0].position, particles[0].position};
  float largest = 0;
  for (const Particle& particle : particles) {
    centers.Enclose(particle.position);
    largest = std::max(largest, SizeOf(particle));
  }
  if (!worldSpace) centers = centers.Transformed(object->WorldMatrix());
  // Reaches at least half a sprite's diagonal, so it fits at any rotation. Size 2 with stretch 3
  // at scale 1 gives 4.26, where half the diagonal is 3.16.
  const float reach = largest * Scale() * std::max(stretch, 1.0f) * kSpriteReach;
  return {centers.min - reach, centers.max + reach};
}

Bounds Particles::LocalBounds() const { return WorldBounds().Transformed(glm::inverse(object->WorldMatrix())); }

const Mesh* Particles::Geometry(const Mat4& eye, float) {
  if (particles.empty()) return nullptr;
  sprites.Clear();
  std::vector<int>& triangles = sprites.Triangles();
  // Vertices go out in world space in either mode, as IsInWorldSpace promises.
  const Mat4 toWorld = worldSpace ? Mat4(1) : object->WorldMatrix();
  const float scale = Scale();
  const int columns = std::max(1, RoundToInt(tiles.x));
  for (const Particle& particle : particles) {
    const Vec3 center = toWorld * Vec4(particle.position, 1);
    const auto [right, up] = SpriteAxes(facing, eye, particle.rotation, toWorld * Vec4(particle.velocity + wind, 0));
    const Vec2 extent = Vec2(1, stretch) * (SizeOf(particle) * scale);
    // With 4 columns, tile 6 is column 2, row 1, counted from 0.
    const Vec2 tile(particle.tile % columns, particle.tile / columns);
    const int first = int(sprites.vertices.size());
    for (const Vec2& corner : {Vec2(0, 0), Vec2(0, 1), Vec2(1, 1), Vec2(1, 0)}) {
      const Vec2 place = (corner - 0.5f) * extent;
      sprites.vertices.push_back(center + right * place.x + up * place.y);
      sprites.uv.push_back((tile + corner) / tiles);
    }
    // Only the four new vertices take this colour; resizing leaves the earlier ones alone.
    sprites.colors.resize(sprites.vertices.size(), ColorOf(particle));
    triangles.insert(triangles.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
  }
  sprites.Apply();
  return &sprites;
}
