/*
 * Takes in the path and the settings, and rebuilds the candy cane when they change. A path by
 * cells is given through BeginRuntimeCellPath, the added points, an optional start direction and
 * then EndRuntimeCellPath, which shows it; the other path setters show theirs at once. ResolvePath
 * chooses between these points and the ones set in the scene, and everything drawn starts from its
 * result.
 */
#include "animation/effects/candy_cane/candy_cane_path.h"

#include "platform/scene/application.h"
#include "platform/scene/scene_object.h"

namespace Match3::Effects::CandyCane {

using namespace Engine;
using Mathf::Max;

void CandyCanePath::ConfigureCarpetSpawnerRuntime(Picture body_texture, Picture mask_texture, float unit_size,
                                                  float indent_duration, float board_edge_offset,
                                                  int32_t renderer_sorting_order) {
  const float unit = Max(unit_size, 0.01f);
  // The indent must not go on while its distances are reset below, and the materials must be
  // released while the old layers are still in the list.
  indent_.Stop();
  DestroyRuntimeMaterials();
  BeginRuntimeCellPath();
  runtimeLocalPath.clear();

  const auto shadow = Layer::CreateDefaultLayer("Shadow", 0.82f, true, 0, -1);
  shadow->ConfigureTextureLayer(body_texture, unit, 0.606f, false);
  shadow->color = Color::Black();
  shadow->planarOffset = {0.06f, -0.1f};
  shadow->edgeFeather = 0.4f;
  shadow->ignoreCapMask = true;
  const auto body = Layer::CreateDefaultLayer("Body", 1, true, 0, 0);
  body->ConfigureTextureLayer(body_texture, unit, 1, true);
  layers = MakeList({shadow, body});

  // Read before the next line moves the texture away.
  useCapMask = mask_texture != nullptr;
  capMaskTexture = std::move(mask_texture);
  sortingOrder = renderer_sorting_order;
  roundCapMode = RoundCapMode::End;
  pathPointsAreCellCenters = true;
  // One cell is the measure for all of these.
  pathUnitScale = width = tailCornerStraightenDistance = tailIndentUnit = unit;
  tailBoardEdgeOffset = Max(board_edge_offset, 0);
  cornerVertices = std::max(cornerVertices, MinimumRoundCapVertices);
  capVertices = std::max(capVertices, MinimumRoundCapVertices);
  tailIndentDuration = Max(indent_duration, 0);
  tailIndentTextureAdvanceCyclesPerUnit = 2;
  tailIndentSteps = 0;
  tailIndentDistance = tailIndentTargetDistance = 0;
  ShowNewPath();
}

void CandyCanePath::Rebuild() {
  ResolvePath();
  EnsureLayerRenderers();
  ApplyLayerMeshes();
  ApplyMaterialRuntime();
}

// For changes that leave the path itself alone, such as each step of the tail indent: the points
// are not resolved again, and renderers are only made if some are missing.
void CandyCanePath::RebuildCurrentGeometry() {
  if (!HasUsableLayerRenderers()) EnsureLayerRenderers();
  ApplyLayerMeshes();
  ApplyMaterialRuntime();
}

// Undoes fading, clipping and extra flow, and shows the object again. Position and scale are not
// touched.
void CandyCanePath::ResetVisibility() {
  tailIndentFlowOffset = clipStart = 0;
  fadeAlpha = flowMultiplier = 1;
  ApplyMaterialDynamicRuntime();
  GetObject().SetActive(true);
}

void CandyCanePath::SetWidth(float value) {
  width = Max(value, 0.01f);
  Rebuild();
}

void CandyCanePath::SetRoundCapMode(RoundCapMode mode) {
  roundCapMode = mode;
  Rebuild();
}

void CandyCanePath::SetRoundCaps(bool round_start, bool round_end) {
  using enum RoundCapMode;
  SetRoundCapMode(round_start ? (round_end ? Both : RoundCapMode::Start) : (round_end ? End : None));
}

void CandyCanePath::SetTailBoardEdgeOffset(float offset) {
  tailBoardEdgeOffset = Max(offset, 0);
  Rebuild();
}

void CandyCanePath::BeginRuntimeCellPath() {
  runtimeCellPath.clear();
  runtimeStartDirection.reset();
}

void CandyCanePath::AddRuntimeGridPoint(int32_t head_y, int32_t head_x, int32_t y, int32_t x) {
  // Makes the cell relative to the head and turns rows, which count downwards, into an upward y.
  // With the head at row 3, column 2, the cell at row 5, column 2 becomes (0, -2). The 64-bit
  // differences cannot overflow.
  AddRuntimeCellPoint(int64_t{x} - head_x, int64_t{head_y} - y);
}

void CandyCanePath::SetRuntimeStartDirection(float x, float y) {
  runtimeStartDirection.reset();
  // A direction of almost no length cannot be normalized and counts as none.
  if (Vector2{x, y}.Magnitude() > kTolerance) runtimeStartDirection = Normalize2D({x, y});
}

void CandyCanePath::SetRuntimeStartGridDirection(int32_t head_y, int32_t head_x, int32_t first_y, int32_t first_x) {
  // Points from the first cell to the head, with y upwards as above: first row 4 and head row 3 in
  // one column give (0, 1).
  SetRuntimeStartDirection(int64_t{head_x} - first_x, int64_t{first_y} - head_y);
}

void CandyCanePath::EndRuntimeCellPath() {
  runtimeLocalPath.clear();
  BuildScaledLocalPath(runtimeCellPath, runtimeStartDirection, runtimeLocalPath);
  ShowNewPath();
}

void CandyCanePath::SetLocalPath(List<Vector3> points) {
  runtimeLocalPath.clear();
  // A null list leaves the runtime path empty, so ResolvePath falls back to the points set in the
  // scene.
  if (points) runtimeLocalPath = *points;
  runtimeStartDirection.reset();
  ShowNewPath();
}

void CandyCanePath::SetWorldPath(List<Vector3> points) {
  // Works on a copy, so the caller's points stay in world space. They are converted once, with the
  // transform as it is now.
  const List<Vector3> local = points ? MakeList(*points) : MakeList<Vector3>();
  for (Vector3& point : *local) point = GetTransform().InverseTransformPoint(point);
  SetLocalPath(local);
}

void CandyCanePath::ShowNewPath() {
  ResetVisibility();
  Rebuild();
}

void CandyCanePath::ResolvePath() {
  path_.points.clear();
  // Fewer than two points make no line, so the next source is tried: first the runtime path, then
  // the world transforms if preferred, then the local path.
  if (runtimeLocalPath.size() > 1) {
    path_.points = runtimeLocalPath;
  } else if (preferWorldPointTransforms && worldPointTransforms.size() > 1) {
    for (const Ref<Transform>& point : worldPointTransforms) {
      if (point) path_.points.push_back(GetTransform().InverseTransformPoint(point->Position()));
    }
  } else {
    BuildScaledLocalPath(localPath, runtimeStartDirection, path_.points);
  }
  // Has to follow every change of the points, as the stations are derived from them.
  path_.RebuildStations();
}

// What a designer has written in a scene file.
void CandyCanePath::ValidateSettings() {
  for (float* setting :
       {&collectFlowMultiplier, &collectDuration, &tailBoardEdgeOffset, &cornerRadiusMultiplier, &tailIndentDuration,
        &tailIndentTextureAdvanceCyclesPerUnit, &tailCornerStraightenDistance, &tailIndentDistance}) {
    *setting = Max(*setting, 0);
  }
  tailIndentSteps = std::max(tailIndentSteps, 0);
  // Must stay above zero, because the motion code divides by it.
  tailIndentUnit = Max(tailIndentUnit, 0.01f);
  // Outside play the distance simply follows the step count; in play the animation may be
  // somewhere in between.
  if (!Application::IsPlaying()) tailIndentDistance = tailIndentUnit * tailIndentSteps;
  width = Max(width, 0.01f);
  clipSoftness = Mathf::Clamp(clipSoftness, 0.0001f, 0.1f);
  pathTexturePadding = Mathf::Clamp(pathTexturePadding, 0, 0.49f);
  stripeWidth = Mathf::Clamp(stripeWidth, 0.05f, 0.95f);
  stripeSoftness = Mathf::Clamp(stripeSoftness, 0.001f, 0.25f);
}

void CandyCanePath::OnCreate() {
  // Comes first, so that the first build already uses settings within their limits.
  ValidateSettings();
  Rebuild();
}

void CandyCanePath::OnDisable() {
  collect_.Stop();
  indent_.Stop();
}

}  // namespace Match3::Effects::CandyCane
