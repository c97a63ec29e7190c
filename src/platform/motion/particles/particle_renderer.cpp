/*
 * Draws the particles of the ParticleSystem on the same object as one quad each. Bounds and
 * drawing share SizeOf, so that they agree on how large a particle is at its age.
 */
#include "platform/motion/particles/particle_system.h"
#include "platform/scene/scene_object.h"

namespace Engine {
namespace {

float AgeOf(const Particle& particle) { return Mathf::InverseLerp(0, particle.lifetime, particle.age); }

float SizeOf(const ParticleSystem& system, const Particle& particle) {
  return particle.size * (system.SizeOverLifetime ? system.SizeOverLifetime->Evaluate(AgeOf(particle)) : 1);
}

}  // namespace

// Particles of a world-space system were already placed in the world when they spawned, so the
// object's own matrix would move them twice.
Matrix4 ParticleRenderer::ToWorld() const {
  const Ref<ParticleSystem> system = GetComponent<ParticleSystem>();
  return system && system->WorldSpace ? Matrix4::Identity() : Renderer::ToWorld();
}

Bounds ParticleRenderer::LocalBounds() const {
  const Ref<ParticleSystem> system = GetComponent<ParticleSystem>();
  if (!system || system->Particles().empty()) return {};
  // Begins at a particle rather than at the origin, which may lie far from all of them.
  Engine::Bounds bounds{system->Particles()[0].position};
  for (const Particle& particle : system->Particles()) {
    // Half the diagonal, since it may be turned.
    const Vector3 reach = ToVector3(Vector2::One() * (SizeOf(*system, particle) * 0.7072f));
    // For size 2 the reach is 1.4144, just over the exact 1.4142, so rounding does not cut off a
    // corner.
    bounds.Encapsulate(particle.position - reach);
    bounds.Encapsulate(particle.position + reach);
  }
  return bounds;
}

void ParticleRenderer::Draw(const View&, DrawList& list) {
  const ParticleSystem* system = GetComponent<ParticleSystem>().Get();
  if (!system) return;
  const Paint paint = PaintFor(0, Sprite ? Sprite->Texture().get() : nullptr);
  const Vector4 uv = Sprite ? Sprite->OuterUV() : Vector4{0, 0, 1, 1};
  const Matrix4 to_world = ToWorld();
  // Without an end colour both ends of the Lerp are the same, and the colour stays.
  const Color end_color = system->EndColor.value_or(system->StartColor);
  for (const Particle& particle : system->Particles()) {
    const Matrix4 place = Matrix4::Trs(particle.position, Quaternion::Euler(0, 0, particle.rotation),
                                       Vector3::One() * SizeOf(*system, particle));
    list.AddQuad(paint, {-0.5f, -0.5f, 0.5f, 0.5f}, uv, to_world * place,
                 Color32::From(Color::Lerp(system->StartColor, end_color, AgeOf(particle))));
  }
}

}  // namespace Engine
