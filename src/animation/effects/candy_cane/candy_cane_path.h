// A thick ribbon through board cells, from a head to a tail: the carpet element. It can be shortened from the tail and
// collected into a point. Each layer is a child object with a mesh and a material of its own.
//
// candy_cane_path.cpp has the path and the life cycle, candy_cane_layers.cpp the layers, and candy_cane_motion.cpp the
// two animations. Once the layers exist, a rebuild allocates only when the ribbon has grown.
//
// Outside play both animations show their end at once, and a collect leaves the object active.
#pragma once

#include "animation/effects/candy_cane/layer.h"
#include "animation/effects/candy_cane/ribbon_builder.h"
#include "platform/base/list.h"
#include "platform/motion/animation_curve.h"
#include "platform/scene/task.h"

namespace Match3::Effects::CandyCane {

class CandyCanePath : public Engine::Component, public CandyCaneShape {
 public:
  static constexpr std::string_view ShaderName = "Match3/CandyCaneFlow";
  static constexpr std::string_view LayerObjectPrefix = "CandyCaneLayer_";

  using Picture = std::shared_ptr<Engine::Texture2D>;
  using Curve = std::shared_ptr<Engine::AnimationCurve>;

  // Makes it a carpet one cell wide, of a shadow and a body, with no path and no indent.
  void ConfigureCarpetSpawnerRuntime(Picture body_texture, Picture mask_texture, float unit_size, float indent_duration,
                                     float board_edge_offset, int32_t renderer_sorting_order);
  void Rebuild();
  // Makes it whole, opaque and active again after a collect. It stays where, and as small as, that left it.
  void ResetVisibility();

  void SetWidth(float value);
  void SetRoundCapMode(RoundCapMode mode);
  void SetRoundCaps(bool round_start, bool round_end);
  void SetTailBoardEdgeOffset(float offset);

  // The path. One given at run time goes before the point transforms, and those before the designer's.
  const std::vector<Vector3>& LocalPath() const { return path_.points; }
  void BeginRuntimeCellPath();
  void AddRuntimeCellPoint(float x, float y) { runtimeCellPath.push_back({x, y}); }
  // Board rows count downwards; the head's cell is the origin.
  void AddRuntimeGridPoint(int32_t head_y, int32_t head_x, int32_t y, int32_t x);
  // From the first cell towards the head.
  void SetRuntimeStartDirection(float x, float y);
  void SetRuntimeStartGridDirection(int32_t head_y, int32_t head_x, int32_t first_y, int32_t first_x);
  void EndRuntimeCellPath();
  // These points are neither scaled nor extended.
  void SetLocalPath(Engine::List<Vector3> points);
  void SetWorldPath(Engine::List<Vector3> points);
  void ClearRuntimePath() { SetLocalPath(nullptr); }

  // The layers. An index or a name that there is not does nothing.
  Engine::List<std::shared_ptr<Layer>> Layers();
  int32_t FindLayerIndex(std::string_view name);
  void SetLayerTexture(int32_t index, Picture texture);
  void SetLayerAlpha(std::string_view name, float alpha);
  void SetBodyCapRimTexture(Picture texture);
  void SetCapMaskTexture(Picture texture);
  void SetUseCapMask(bool use);
  void SetSortingOrder(int32_t order);
  void FitTextureLengthsToAspect();
  void ApplyRecommendedSettings();

  // The tail indent. It adds at least one step; a running animation takes over the new target.
  void StepTailIndent(int32_t units, bool animate);
  void SetTailIndentSteps(int32_t steps, bool animate);
  void SetTailIndentDistance(float distance, bool animate);
  void ResetTailIndent() { SetTailIndentSteps(0, false); }

  // The collect: it shrinks and fades while its tail end flies to a point of the world.
  void PlayCollectTo(Vector3 terminal, std::optional<float> duration);
  void PlayCollectToTerminal(Engine::Ref<Engine::Transform> terminal);

  std::vector<Vector3> localPath = {{-1, 1, 0}, {-1, -1, 0}, {1, -1, 0}};
  bool preferWorldPointTransforms = false;
  std::vector<Engine::Ref<Engine::Transform>> worldPointTransforms;

  Engine::List<std::shared_ptr<Layer>> layers;
  std::shared_ptr<Engine::Shader> flowShader;
  std::string sortingLayerName = "Default";
  int32_t sortingOrder = 0;
  float clipSoftness = 0.01f;
  float pathTexturePadding = 0;
  Picture capMaskTexture;
  bool useCapMask = true;
  Engine::Color stripeLightColor{1, 0.86f, 0.96f, 1};
  Engine::Color stripePurpleColor{0.46f, 0.19f, 0.9f, 1};
  float stripeWidth = 0.44f;
  float stripeSoftness = 0.08f;
  float stripeSlope = 0.72f;

  float collectDuration = 0.55f;
  float collectEndScale = 0.18f;
  float collectFlowMultiplier = 4;
  bool clipFromStartOnCollect = true;
  bool hideOnCollectComplete = true;
  // A missing or empty curve is the straight line.
  Curve collectMoveCurve = std::make_shared<Engine::AnimationCurve>(Engine::AnimationCurve::EaseInOut(0, 0, 1, 1));
  Curve collectFadeCurve = std::make_shared<Engine::AnimationCurve>(Engine::AnimationCurve::EaseInOut(0.65f, 0, 1, 1));
  float tailIndentDuration = 0.18f;  // Of one step.
  float tailIndentTextureAdvanceCyclesPerUnit = 2;

 protected:
  void OnCreate() override;
  void OnEnable() override { Rebuild(); }
  void OnDisable() override;
  void OnDestroy() override { DestroyRuntimeMaterials(); }

 private:
  void Update() override;

  void ValidateSettings();
  void ResolvePath();
  void ShowNewPath();
  void RebuildCurrentGeometry();

  // Visits the layers that exist; `visit` may change the list.
  template <class Visit>
  void ForEachLayer(Visit visit) {
    for (size_t i = 0; layers && i < layers->size(); ++i) {
      if (const std::shared_ptr<Layer> layer = (*layers)[i]) visit(*layer, static_cast<int32_t>(i));
    }
  }
  Layer* LayerAt(int32_t index);
  void EnsureLayerDefaults();
  bool HasUsableLayerRenderers() const;
  void EnsureLayerRenderers();
  void DestroySurplusLayerChildren();
  Engine::Ref<Engine::SceneObject> LayerChild(const Layer& layer, int32_t index);
  void DestroyRuntimeMaterials();
  void ApplyLayerMeshes();
  void ApplyMaterialRuntime();
  void ApplyMaterialDynamicRuntime();

  void BeginTailIndent(float distance, bool animate);
  Engine::Task<> TailIndentDriveRoutine();
  Engine::Task<> CollectRoutine(Vector3 terminal, float duration);

  std::vector<Vector3> runtimeCellPath;
  std::vector<Vector3> runtimeLocalPath;  // It counts once it has two points.
  std::optional<Vector3> runtimeStartDirection;
  ResolvedPath path_;
  RibbonBuilder builder_;
  std::string child_name_;  // Scratch space.

  float tailIndentTargetDistance = 0;
  float tailIndentFlowOffset = 0;
  float fadeAlpha = 1;
  float clipStart = 0;
  float flowMultiplier = 1;
  Engine::TaskHandle collect_;
  Engine::TaskHandle indent_;
};

}  // namespace Match3::Effects::CandyCane
