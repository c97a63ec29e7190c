/*
 * Deforms a mesh on the CPU and hands the result to the draw list. DeformedVertices copies the
 * mesh's vertices into a buffer, adds the blend shapes and then moves the positions with the
 * bones; LocalBounds and Draw both run it anew. The buffers are mutable members that each run
 * refills, so a span from an earlier call does not outlast the next one.
 */
#include "platform/motion/clips/skinned_mesh.h"

#include <algorithm>

#include "platform/base/format.h"
#include "platform/scene/transform.h"

namespace Engine {

// Stops at the first mismatch. A mesh without any bone weights passes, and weights need not add up
// to 1.
void SkinnedMesh::Check() const {
  if (!BoneWeights.empty() && BoneWeights.size() != VertexData().size()) {
    throw FormatError("BoneWeights needs one entry for each vertex");
  }
  for (const auto& weights : BoneWeights) {
    for (const BoneWeight& weight : weights) {
      if (weight.Bone < 0 || std::cmp_greater_equal(weight.Bone, BindPoses.size())) {
        throw FormatError(Format("the bone {0} has no bind pose", weight.Bone));
      }
    }
  }
  for (const BlendShape& shape : BlendShapes) {
    if (shape.Offsets.size() != VertexData().size()) {
      throw FormatError(Format("the blend shape '{0}' needs one offset for each vertex", shape.Name));
    }
  }
}

size_t SkinnedMeshRenderer::ShapeIndex(int32_t index) const {
  return CheckIndex(index, SharedMesh ? SharedMesh->BlendShapes.size() : 0);
}

float SkinnedMeshRenderer::GetBlendShapeWeight(int32_t index) const {
  return ShapeIndex(index) < BlendShapeWeights.size() ? BlendShapeWeights[index] : 0;
}

void SkinnedMeshRenderer::SetBlendShapeWeight(int32_t index, float weight) {
  // Grows the list with zeros and never shrinks it: setting index 3 in a list of one makes it four
  // long. ShapeIndex checks the index before anything is resized.
  BlendShapeWeights.resize(std::max(BlendShapeWeights.size(), ShapeIndex(index) + 1));
  BlendShapeWeights[index] = weight;
}

// Scripts can change the mesh's lists after it was checked, so none is trusted to fit.
std::span<const Vertex> SkinnedMeshRenderer::DeformedVertices() const {
  deformed_.clear();
  if (!SharedMesh) return deformed_;
  const SkinnedMesh& mesh = *SharedMesh;
  deformed_.assign(mesh.VertexData().begin(), mesh.VertexData().end());

  for (size_t shape = 0; shape < std::min(mesh.BlendShapes.size(), BlendShapeWeights.size()); ++shape) {
    const std::vector<Vector3>& offsets = mesh.BlendShapes[shape].Offsets;
    const float weight = BlendShapeWeights[shape] / 100;
    for (size_t i = 0; weight != 0 && i < std::min(offsets.size(), deformed_.size()); ++i) {
      deformed_[i].position += offsets[i] * weight;
    }
  }

  const Matrix4 to_local = GetTransform().WorldToLocal();
  // Starts as identity, so a missing bone adds no movement to its vertices.
  bone_matrices_.assign(std::min(Bones.size(), mesh.BindPoses.size()), Matrix4::Identity());
  for (size_t bone = 0; bone < bone_matrices_.size(); ++bone) {
    if (!Bones[bone]) continue;
    const BindPose& rest = mesh.BindPoses[bone];
    // Read from right to left: out of the bind pose into the bone's own space, from there to the
    // world, and back into this object's space.
    bone_matrices_[bone] = to_local * Bones[bone]->LocalToWorld() *
                           Matrix4::Rotate(Quaternion::Euler(rest.EulerAngles).Inverse()) *
                           Matrix4::Translate(-rest.Position);
  }
  for (size_t i = 0; i < std::min(mesh.BoneWeights.size(), deformed_.size()); ++i) {
    // Taken after the blend shapes, and kept fixed while the bones add their shares. With rest at
    // 2, a bone that carries it to 4 at weight 0.5 gives 2 + 2 * 0.5 = 3.
    const Vector3 rest = deformed_[i].position;
    for (const auto [bone, weight] : mesh.BoneWeights[i]) {
      // The cast turns a negative index into a huge one, so this one comparison covers both ends.
      if (static_cast<uint32_t>(bone) >= bone_matrices_.size()) continue;
      deformed_[i].position += (bone_matrices_[bone].MultiplyPoint(rest) - rest) * weight;
    }
  }
  return deformed_;
}

Bounds SkinnedMeshRenderer::LocalBounds() const {
  DeformedVertices();
  return BoundsOf(deformed_);
}

void SkinnedMeshRenderer::Draw(const View&, DrawList& list) {
  const std::span<const Vertex> vertices = DeformedVertices();
  for (int32_t i = 0; SharedMesh && i < SharedMesh->SubMeshCount(); ++i) {
    list.Add(PaintFor(i), vertices, SharedMesh->Triangles(i), ToWorld());
  }
}

}  // namespace Engine
