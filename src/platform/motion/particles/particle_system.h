// Emits flat particles and moves them; the ParticleRenderer beside it draws them. With a seed of its own it plays the
// same way each time. `with_children` extends an operation to the systems on the active objects below.
#pragma once

#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "platform/base/random.h"
#include "platform/motion/animation_curve.h"
#include "platform/motion/playhead.h"
#include "platform/render/sprite_renderer.h"

namespace Engine {

// Each particle draws its own value between the two.
struct FloatRange {
  float Min = 0;
  float Max = 0;
};

struct ParticleBurst {
  // Within each loop of the system.
  float Time = 0;
  float Count = 10;
};

// Where particles start. They fly away from the middle, but for Cone, which sends them upwards.
enum class EmitterShape : int32_t { Point, Circle, Box, Cone, Sprite };
LUMO_ENUM_NAMES(EmitterShape, Point, Circle, Box, Cone, Sprite)

struct Particle {
  Vector3 position;
  Vector3 velocity;
  float age;
  float lifetime;
  float size;
  float rotation;
  float spin;
};

class ParticleSystem : public Component {
 public:
  // How long it emits, in seconds; the length of a loop.
  float Duration = 5;
  bool Loop = true;
  bool PlayOnEnable = true;
  // Particles stay where they are when the object moves.
  bool WorldSpace = false;
  int32_t MaxParticles = 1000;
  // Without one, each play differs.
  std::optional<uint32_t> RandomSeed;

  // Particles a second.
  float Rate = 10;
  std::vector<ParticleBurst> Bursts;
  EmitterShape Shape = EmitterShape::Point;
  // The width and height of a circle or a box.
  Vector2 ShapeSize{1, 1};
  // Half a cone's opening, in degrees.
  float ConeAngle = 25;
  // The shape Sprite covers its area.
  Ref<SpriteRenderer> ShapeSprite;

  FloatRange Lifetime{1, 1};
  FloatRange Speed{1, 1};
  FloatRange Size{1, 1};
  // In degrees, and degrees a second.
  FloatRange Rotation;
  FloatRange Spin;
  Vector3 Gravity;
  Color StartColor = Color::White();
  // Without one the colour stays.
  std::optional<Color> EndColor;
  // A factor, over the age from 0 to 1.
  std::shared_ptr<AnimationCurve> SizeOverLifetime;

  // Goes on after a pause, and starts from time 0 unless it is emitting.
  void Play(bool with_children = true);
  void Pause(bool with_children = true);
  // Ends the emission; the particles live on.
  void Stop(bool with_children = true);
  void Clear(bool with_children = true);
  // Runs that many seconds at once, and pauses.
  void Simulate(float seconds, bool with_children = true, bool restart = true, bool fixed_time_step = true);
  void Emit(int32_t count);

  // Until it is paused, or has ended and its last particle is gone.
  bool IsPlaying() const { return HasWork() && !paused_; }
  bool IsEmitting() const { return emitting_ && !paused_; }
  bool IsPaused() const { return HasWork() && paused_; }
  bool IsStopped() const { return !HasWork(); }
  // Whether it emits or has particles. (IsAlive is about the component.)
  bool IsLive(bool with_children = true) const;
  int32_t ParticleCount() const { return static_cast<int32_t>(particles_.size()); }
  std::span<const Particle> Particles() const { return particles_; }
  // Within the loop.
  float Time() const { return playhead_.ShownTime(Mathf::Max(Duration, 0), Loop); }
  void SetTime(float seconds) { playhead_ = Playhead(seconds); }

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  template <class Operation>
  void ForEach(bool with_children, Operation operation);
  bool HasWork() const { return emitting_ || !particles_.empty(); }
  void Restart();
  void Step(float delta);
  Particle Spawn();
  Vector3 StartPosition();
  void LateUpdate() override;

  std::vector<Particle> particles_;
  Playhead playhead_;
  Random random_{Random::Shared().NextBits()};
  float owed_ = 0;  // The fraction of a particle that the rate has earned.
  bool emitting_ = false;
  bool paused_ = false;
};

class ParticleRenderer : public Renderer {
 public:
  // Stretched to a square of the particle's size. Without one that square is plain.
  std::shared_ptr<Engine::Sprite> Sprite;

  Engine::Bounds LocalBounds() const override;

 protected:
  Matrix4 ToWorld() const override;

 private:
  void Draw(const View& view, DrawList& list) override;
};

}  // namespace Engine
