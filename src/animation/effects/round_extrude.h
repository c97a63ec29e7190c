// Replaces a graphic's mesh with an arch: a band up the left side, along the top and down the right side.
//
// The first UV channel runs along the band, and across it from 0 inside to 1 outside. The second holds the position and
// the number of the outline: 0, 1 or 2. The arch is built anew only for another size in whole units, so until then it
// keeps its colour and pivot.
#pragma once

#include <vector>

#include "platform/base/vector_int.h"
#include "platform/ui/graphics/mesh_effect.h"

namespace Match3 {

class RoundExtrude : public Engine::MeshEffect {
 public:
  // A graphic outside these sizes keeps its own mesh.
  static constexpr int32_t MIN_LEN = 160;  // The height; the width is twice that.
  static constexpr int32_t kLargestSide = 65536;

  void ModifyMesh(Engine::MeshBuilder& mesh) override;

 private:
  void Build(Engine::Vector2 corner, Engine::Vector2 size, Engine::Color32 color);

  Engine::Vector2Int _lastSize{-1, -1};
  Engine::MeshBuilder arch_;
};

}  // namespace Match3
