// A mesh whose vertices follow bones and blend shapes, and the renderer that deforms and draws it.
#pragma once

#include <memory>
#include <span>
#include <string>
#include <vector>

#include "platform/render/mesh.h"
#include "platform/render/renderer.h"

namespace Engine {

// Where a bone stands, in the mesh's space, when the mesh is undeformed.
struct BindPose {
  Vector3 Position;
  Vector3 EulerAngles;
};

struct BoneWeight {
  int32_t Bone = 0;
  float Weight = 1;
};

struct BlendShape {
  std::string Name;
  // For each vertex, at the weight 100.
  std::vector<Vector3> Offsets;
};

class SkinnedMesh : public Mesh {
 public:
  std::vector<BindPose> BindPoses;
  // For each vertex; what its weights leave short of 1 stays with the renderer's object.
  std::vector<std::vector<BoneWeight>> BoneWeights;
  std::vector<BlendShape> BlendShapes;

  int32_t BlendShapeCount() const { return static_cast<int32_t>(BlendShapes.size()); }
  // Raises FormatError unless the lists fit the vertices and each other.
  void Check() const;
};

class SkinnedMeshRenderer : public Renderer {
 public:
  std::shared_ptr<SkinnedMesh> SharedMesh;
  // In the order of the mesh's bind poses. The vertices of a missing one stay with this object.
  std::vector<Ref<Transform>> Bones;
  // From 0 to 100; those that are not listed are 0.
  std::vector<float> BlendShapeWeights;

  // An index that the mesh has no shape for is an OutOfRangeError.
  float GetBlendShapeWeight(int32_t index) const;
  void SetBlendShapeWeight(int32_t index, float weight);

  // As they are now, in the object's space. Valid until the next call.
  std::span<const Vertex> DeformedVertices() const;
  Engine::Bounds LocalBounds() const override;

 private:
  size_t ShapeIndex(int32_t index) const;
  void Draw(const View& view, DrawList& list) override;

  mutable std::vector<Vertex> deformed_;
  mutable std::vector<Matrix4> bone_matrices_;
};

}  // namespace Engine
