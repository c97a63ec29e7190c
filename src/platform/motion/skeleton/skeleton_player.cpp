/*
 * Drives a skeleton from a component and hands its quads to the world's draw list or to canvas
 * layers. State builds the skeleton on demand, Step advances it by the scaled frame time, and
 * bounds and drawing read Skeleton::Quads. Without data there is no skeleton, so stepping changes
 * nothing and the quads are empty.
 */
#include "platform/motion/skeleton/skeleton_player.h"

#include "platform/scene/time.h"

namespace Engine {
namespace {

constexpr int32_t kQuadTriangles[] = {0, 1, 2, 2, 3, 0};

std::span<const Skeleton::Quad> QuadsOf(const SkeletonPlayer& player) {
  return player.GetSkeleton() ? player.GetSkeleton()->Quads() : std::span<const Skeleton::Quad>();
}

std::array<Vertex, 4> VerticesOf(const Skeleton::Quad& quad, float scale, Color tint) {
  std::array<Vertex, 4> vertices;
  const Color32 color = Color32::From(quad.color * tint);
  for (size_t i = 0; i < 4; ++i) vertices[i] = FlatVertex(quad.corners[i] * scale, quad.uv[i], color);
  return vertices;
}

}  // namespace

// Drops the old skeleton and its tracks; the next call of State builds one from the new data.
void SkeletonPlayer::SetData(std::shared_ptr<SkeletonData> data) {
  data_ = std::move(data);
  state_.SetSkeleton(nullptr);
}

SkeletonState& SkeletonPlayer::State() {
  if (data_ && !GetSkeleton()) {
    // The skeleton goes in first, since SetAnimation looks the name up in its data. An unknown
    // StartingAnimation throws from here.
    state_.SetSkeleton(std::make_shared<Skeleton>(data_));
    if (!StartingAnimation.empty()) state_.SetAnimation(0, StartingAnimation, StartingLoop);
  }
  return state_;
}

void SkeletonPlayer::Step() { State().Update(Time::DeltaTime() * TimeScale); }

Bounds WorldSkeleton::LocalBounds() const {
  const auto quads = QuadsOf(*this);
  // Starts from a real corner, because starting at the origin would stretch the bounds to it.
  Engine::Bounds bounds{quads.empty() ? Vector3{} : ToVector3(quads[0].corners[0])};
  for (const Skeleton::Quad& quad : quads) {
    for (const Vector2 corner : quad.corners) bounds.Encapsulate(ToVector3(corner));
  }
  return bounds;
}

void WorldSkeleton::Draw(const View&, DrawList& list) {
  for (const Skeleton::Quad& quad : QuadsOf(*this)) {
    list.Add(PaintFor(0, quad.sprite->Texture().get()), VerticesOf(quad, 1, Color::White()), kQuadTriangles, ToWorld());
  }
}

void UiSkeleton::OnCreate() {
  MaskableGraphic::OnCreate();
  State();
}

void UiSkeleton::Update() {
  SetVerticesDirty();
  Step();
}

// One layer for each run of slots that share a texture.
void UiSkeleton::UpdateGeometry() {
  CanvasRenderer& renderer = Renderer();
  renderer.GetLayer().mesh.Clear();
  int32_t layers = 0;
  for (const Skeleton::Quad& quad : QuadsOf(*this)) {
    // Only neighbouring slots share a layer, which keeps the drawing order: textures A, A, B, A
    // make three layers.
    if (layers == 0 || renderer.GetLayer(layers - 1).texture != quad.sprite->Texture()) {
      // The count only grows inside the loop, so a layer may still hold an earlier mesh and is
      // cleared before use.
      renderer.SetLayerCount(std::max(renderer.LayerCount(), ++layers));
      CanvasRenderer::Layer& begun = renderer.GetLayer(layers - 1);
      begun.mesh.Clear();
      begun.texture = quad.sprite->Texture();
    }
    renderer.GetLayer(layers - 1).mesh.AddQuad(VerticesOf(quad, Scale, Color()));
  }
  // Drops the layers that an earlier, longer run left over, but keeps one even when no slot is
  // visible.
  renderer.SetLayerCount(std::max(layers, 1));
  for (int32_t i = 0; i < layers; ++i) ApplyMeshEffects(renderer.GetLayer(i).mesh);
  UpdateMaterial();
}

void UiSkeleton::UpdateMaterial() {
  for (int32_t i = 0; i < Renderer().LayerCount(); ++i) Renderer().GetLayer(i).material = Material();
}

}  // namespace Engine
