/*
 * Turns one layer of the cane into a list of vertex pairs and a list of triangles, then hands both
 * to the mesh. Build first stores the half width, offset, length and cap steps, because the
 * helpers read them from the members. Every step along the strip or a cap adds a left and then a
 * right vertex, and JoinPairs links that pair to the one before. A path with some visible length
 * gives a strip with optional caps; a drawable one without any gives at most a sliver of the end
 * cap.
 */
#include "animation/effects/candy_cane/ribbon_builder.h"

#include <cmath>

namespace Match3::Effects::CandyCane {
namespace {

using namespace Engine::Mathf;

constexpr Vector2 DisabledCapMaskUv{-1, -1};
constexpr float CapMaskSeamV = 0.5f;
constexpr float CapMaskTipV = 0.05f;
constexpr float kShortestLength = 0.01f;

}  // namespace

float RibbonBuilder::Build(const CandyCaneShape& shape, const ResolvedPath& path, float layer_width, float z_offset,
                           Engine::Mesh& mesh) {
  half_width_ = layer_width / 2;
  z_offset_ = z_offset;
  // This value is returned unchanged when nothing gets drawn.
  length_ = 1;
  cap_steps_ = Clamp(shape.capVertices, shape.MinimumRoundCapVertices, shape.kMostArcSteps);
  vertices_.clear();
  triangles_.clear();

  const float visible = path.length - Max(shape.tailIndentDistance, 0);
  if (path.IsDrawable() && visible <= kTolerance) {
    AddFinalStepCap(shape, path);
  } else if (centerline_.Build(shape, path, layer_width, visible); centerline_.Samples().size() >= 2) {
    const auto samples = centerline_.Samples();
    // The floor keeps the divisions by length_ finite for a tiny strip.
    length_ = Max(samples.back().distance, kShortestLength);
    AddStrip();
    // The start cap counts back from 0: with a half width of 0.5 and a length of 4, its tip is at
    // -0.125 and that of the end cap at 1.125.
    if (shape.RoundStart()) AddCap({samples.front().point, centerline_.TangentAt(0), -1, 0});
    if (shape.RoundEnd()) AddCap({samples.back().point, centerline_.TangentAt(samples.size() - 1), 1, length_});
  }
  mesh.Assign(vertices_, triangles_);
  return length_;
}

void RibbonBuilder::AddStrip() {
  std::span<const CornerArcInfo> corners = centerline_.Corners();
  for (size_t i = 0; const auto& [point, station, distance] : centerline_.Samples()) {
    const Vector3 to_left = Left2D(centerline_.TangentAt(i)) * half_width_;
    Vector3 left = point + to_left, right = point - to_left;
    // An inner edge that followed an arc tighter than the half width would fold over.
    while (!corners.empty() && corners.front().EndStation() + kTolerance < station) corners = corners.subspan(1);
    // Samples and corners are both walked once, in order of station. Within a corner's arc the
    // inner vertex stays on the miter point while the outer one goes round.
    if (!corners.empty() && corners.front().StartStation() - kTolerance <= station) {
      (corners.front().sign > 0 ? left : right) = ToVector3(corners.front().innerMiterPoint.XY(), point.z);
    }
    AddVertex(left, {distance / length_, 1}, DisabledCapMaskUv);
    AddVertex(right, {distance / length_, 0}, DisabledCapMaskUv);
    if (i++ > 0) JoinPairs(false);
  }
}

void RibbonBuilder::AddCap(const Cap& cap) {
  for (int32_t step = 0; step <= cap_steps_; ++step) {
    // At step 0 the chord has the full width and lies on the strip's end; at the last it shrinks
    // to the tip.
    const float angle = static_cast<float>(step) / cap_steps_ * (kPi / 2);
    AddChord(cap, std::sin(angle), std::cos(angle));
    // The start cap grows against the path, so its pairs come in reverse and the winding must be
    // swapped.
    if (step > 0) JoinPairs(cap.direction < 0);
  }
}

// With the whole path hidden, the end cap slides into the head; only what is still outside is drawn.
void RibbonBuilder::AddFinalStepCap(const CandyCaneShape& shape, const ResolvedPath& path) {
  if (shape.roundCapMode != RoundCapMode::End || shape.tailIndentSteps < 1) return;
  // For a length of 2, a half width of 0.5, an indent of 2.2 and a unit of 1, 0.3 is outside and
  // 0.2 gone. Depth then runs from 0.4 to 1, and the first UV channel from 0 to 1.
  const float outside =
      Min(Min(path.length + half_width_ - Max(shape.tailIndentDistance, 0), half_width_), shape.tailIndentUnit);
  if (!(outside > kTolerance)) return;
  length_ = Max(outside, kShortestLength);
  const float gone = half_width_ - outside;
  const Cap cap{path.points.front() - path.StartTangent() * gone, path.StartTangent(), 1, -gone};
  for (int32_t step = 0; step <= cap_steps_; ++step) {
    const float depth = Lerp(gone / half_width_, 1, static_cast<float>(step) / cap_steps_);
    AddChord(cap, depth, Sqrt(Max(1 - depth * depth, 0)));
    if (step > 0) JoinPairs(false);
  }
}

void RibbonBuilder::AddChord(const Cap& cap, float depth, float half_chord) {
  const float along = cap.direction * depth * half_width_;
  for (const float side : {half_chord, -half_chord}) {
    // The clamp removes rounding errors; at the tip both vertices get 0.5.
    const float across = Clamp01(side / 2 + 0.5f);
    AddVertex(cap.center + cap.tangent * along + Left2D(cap.tangent) * (side * half_width_),
              {(cap.distance + along) / length_, across}, {across, Lerp(CapMaskSeamV, CapMaskTipV, depth)});
  }
}

void RibbonBuilder::AddVertex(Vector3 position, Vector2 uv, Vector2 mask_uv) {
  vertices_.push_back(
      {.position = position + Vector3{0, 0, z_offset_}, .uv0 = {uv.x, uv.y}, .uv1 = {mask_uv.x, mask_uv.y}});
}

void RibbonBuilder::JoinPairs(bool backwards) {
  // Needs two pairs already added. Vertices 0 to 3 give 0 1 2 and 2 1 3, or backwards 0 2 1 and 1
  // 2 3.
  const auto first = static_cast<int32_t>(vertices_.size()) - 4;
  const int32_t second = first + (backwards ? 2 : 1), third = first + (backwards ? 1 : 2);
  triangles_.insert(triangles_.end(), {first, second, third, third, second, first + 3});
}

}  // namespace Match3::Effects::CandyCane
