// Turns a polyline into a band of triangles, for lines and trails. The texture's u runs along the whole band.
#pragma once

#include <span>
#include <vector>

#include "platform/render/vertex.h"

namespace Engine {

struct RibbonStyle {
  float start_width = 1;
  float end_width = 1;
  Color start_color = Color::White();
  Color end_color = Color::White();
  // Further vertices that round each corner and each end. Without them corners are pointed and ends square.
  int32_t corner_vertices = 0;
  int32_t cap_vertices = 0;
  bool loop = false;
};

// Keeps its memory from one build to the next.
class Ribbon {
 public:
  // The band lies flat against a viewer who looks along `forward`.
  void Build(std::span<const Vector3> points, const RibbonStyle& style, Vector3 forward);

  const std::vector<PlainVertex>& Vertices() const { return vertices_; }
  const std::vector<int32_t>& Triangles() const { return triangles_; }

 private:
  struct Station {
    Vector3 position;
    float half_width;
    Color32 color;
    float u;
  };

  Vector3 LeftOf(Vector3 direction) const { return Vector3::Cross(forward_, direction).Normalized(); }
  void AddRung(const Station& at, Vector3 left, Vector3 right);
  void AddCap(const Station& at, Vector3 direction, int32_t steps, bool start);
  void AddCorner(const Station& at, Vector3 in, Vector3 out, int32_t steps, bool only_leaving);

  Vector3 forward_;
  std::vector<Vector3> path_;
  std::vector<PlainVertex> vertices_;
  std::vector<int32_t> triangles_;
};

}  // namespace Engine
