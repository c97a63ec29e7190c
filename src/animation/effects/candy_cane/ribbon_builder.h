// Builds the mesh of one layer of a candy cane: a strip along the centreline, and half discs at the round ends.
//
// The first UV channel runs along the strip from 0 to 1, and on beyond that in the caps, and across it from the right
// edge to the left. The second lays the cap mask over the caps, and is (-1, -1) on the strip.
#pragma once

#include "animation/effects/candy_cane/centerline.h"
#include "platform/render/mesh.h"

namespace Match3::Effects::CandyCane {

class RibbonBuilder {
 public:
  // Refills the mesh, and gives the length that its first UV channel spans. Allocates only for a larger mesh than any
  // before.
  float Build(const CandyCaneShape& shape, const ResolvedPath& path, float layer_width, float z_offset,
              Engine::Mesh& mesh);

 private:
  // A half disc that points along or against the path.
  struct Cap {
    Vector3 center;
    Vector3 tangent;
    float direction;  // 1 at the end, -1 at the start.
    float distance;   // Of the centre, along the texture.
  };

  void AddStrip();
  void AddCap(const Cap& cap);
  void AddFinalStepCap(const CandyCaneShape& shape, const ResolvedPath& path);
  // Adds the two ends of the chord that lies `depth` from the centre towards the tip, both in half widths.
  void AddChord(const Cap& cap, float depth, float half_chord);
  void AddVertex(Vector3 position, Vector2 uv, Vector2 mask_uv);
  // Joins the last two pairs of vertices; the later one is the further along the path unless `backwards`.
  void JoinPairs(bool backwards);

  float half_width_ = 0;
  float z_offset_ = 0;
  float length_ = 1;
  int32_t cap_steps_ = 0;
  Centerline centerline_;
  std::vector<Engine::Vertex> vertices_;
  std::vector<int32_t> triangles_;
};

}  // namespace Match3::Effects::CandyCane
