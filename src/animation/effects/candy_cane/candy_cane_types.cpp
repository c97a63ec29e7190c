/*
 * Describes the candy cane ribbon to the type registry, so that scene files and scripts reach it
 * by name. RegisterCandyCaneTypes is the way in: it adds the cap mode and the layer, then opens
 * the ribbon's class and passes that one builder to two helpers, first for the stored settings and
 * then for the callable operations. The strings are the outward names and stand apart from the C++
 * ones, so a member can be renamed in the code while its string has to stay for saved scenes to
 * match.
 */
#include "animation/effects/candy_cane/candy_cane_path.h"
#include "animation/effects/effects_types.h"
#include "platform/reflect/describe.h"
#include "platform/scene/transform.h"

namespace Match3 {
namespace {

using namespace Engine;
using namespace Effects::CandyCane;
using Cane = CandyCanePath;

// The list leaves out what the ribbon makes at run time: mesh filter, renderer, mesh, material,
// flow offset and path length. A new setting of Layer needs its own entry here to be reachable by
// name.
void RegisterLayer(TypeRegistry& types) {
  types.Class<Layer>("Match3.Effects.CandyCane.CandyCanePath.Layer")
      .Constructor<>()
      .Field<&Layer::name>("name")
      .Field<&Layer::texture>("texture")
      .Field<&Layer::color>("color")
      .Field<&Layer::alpha>("alpha")
      .Field<&Layer::widthMultiplier>("widthMultiplier")
      .Field<&Layer::textureLengthInWidths>("textureLengthInWidths")
      .Field<&Layer::useTextureLengthInUnits>("useTextureLengthInUnits")
      .Field<&Layer::textureLengthInUnits>("textureLengthInUnits")
      .Field<&Layer::texturePhaseOffset>("texturePhaseOffset")
      .Field<&Layer::textureCrossMin>("textureCrossMin")
      .Field<&Layer::textureCrossMax>("textureCrossMax")
      .Field<&Layer::useTextureAlpha>("useTextureAlpha")
      .Field<&Layer::proceduralStripe>("proceduralStripe")
      .Field<&Layer::flow>("flow")
      .Field<&Layer::flowSpeed>("flowSpeed")
      .Field<&Layer::zOffset>("zOffset")
      .Field<&Layer::planarOffset>("planarOffset")
      .Field<&Layer::edgeFeather>("edgeFeather")
      .Field<&Layer::ignoreCapMask>("ignoreCapMask")
      .Field<&Layer::capRimTexture>("capRimTexture")
      .Field<&Layer::sortingOrderOffset>("sortingOrderOffset");
}

// For scene files; scripts go through the operations, which rebuild.
void DescribeSettings(ClassBuilder<Cane>& cane) {
  cane.Field<&Cane::localPath>("localPath").HostOnly();
  // When true, the points are cell centres and the line is extended at both ends; when false, they
  // are only multiplied by pathUnitScale, so (1, -1) at 1.42 becomes (1.42, -1.42).
  cane.Field<&Cane::pathPointsAreCellCenters>("pathPointsAreCellCenters").HostOnly();
  cane.Field<&Cane::pathUnitScale>("pathUnitScale").HostOnly();
  // A negative value counts as 0. With the default cell and width, 0.31 brings the end of the line
  // back to the middle of the last cell, and more pulls it towards the cell before.
  cane.Field<&Cane::tailBoardEdgeOffset>("tailBoardEdgeOffset").HostOnly();
  cane.Field<&Cane::preferWorldPointTransforms>("preferWorldPointTransforms").HostOnly();
  cane.Field<&Cane::worldPointTransforms>("worldPointTransforms").HostOnly();
  // Once the width reaches the cell size, a round end gets no extension, since half the width
  // covers the half cell.
  cane.Field<&Cane::width>("width").HostOnly();
  cane.Field<&Cane::roundCapMode>("roundCapMode").HostOnly();
  cane.Field<&Cane::capVertices>("capVertices").HostOnly();
  // Held between 1 and 1024 for a round corner, and between 4 and 1024 for a tail that is swinging
  // straight.
  cane.Field<&Cane::cornerVertices>("cornerVertices").HostOnly();
  // At 0 or below the corners stay sharp. At 0.5 a layer 0.8 wide gets a radius of 0.4, or less
  // where a neighbouring segment is short.
  cane.Field<&Cane::cornerRadiusMultiplier>("cornerRadiusMultiplier").HostOnly();
  // A value above the arc's tangent length changes nothing more, as the smaller of the two is
  // taken.
  cane.Field<&Cane::tailCornerStraightenDistance>("tailCornerStraightenDistance").HostOnly();
  cane.Field<&Cane::layers>("layers").HostOnly();
  cane.Field<&Cane::flowShader>("flowShader").HostOnly();
  cane.Field<&Cane::sortingLayerName>("sortingLayerName").HostOnly();
  cane.Field<&Cane::sortingOrder>("sortingOrder").HostOnly();
  cane.Field<&Cane::clipSoftness>("clipSoftness").HostOnly();
  cane.Field<&Cane::pathTexturePadding>("pathTexturePadding").HostOnly();
  cane.Field<&Cane::capMaskTexture>("capMaskTexture").HostOnly();
  cane.Field<&Cane::useCapMask>("useCapMask").HostOnly();
  cane.Field<&Cane::stripeLightColor>("stripeLightColor").HostOnly();
  cane.Field<&Cane::stripePurpleColor>("stripePurpleColor").HostOnly();
  cane.Field<&Cane::stripeWidth>("stripeWidth").HostOnly();
  cane.Field<&Cane::stripeSoftness>("stripeSoftness").HostOnly();
  cane.Field<&Cane::stripeSlope>("stripeSlope").HostOnly();
  cane.Field<&Cane::collectDuration>("collectDuration").HostOnly();
  cane.Field<&Cane::collectEndScale>("collectEndScale").HostOnly();
  cane.Field<&Cane::collectFlowMultiplier>("collectFlowMultiplier").HostOnly();
  cane.Field<&Cane::clipFromStartOnCollect>("clipFromStartOnCollect").HostOnly();
  cane.Field<&Cane::hideOnCollectComplete>("hideOnCollectComplete").HostOnly();
  cane.Field<&Cane::collectMoveCurve>("collectMoveCurve").HostOnly();
  cane.Field<&Cane::collectFadeCurve>("collectFadeCurve").HostOnly();
  cane.Field<&Cane::tailIndentUnit>("tailIndentUnit").HostOnly();
  cane.Field<&Cane::tailIndentDuration>("tailIndentDuration").HostOnly();
  cane.Field<&Cane::tailIndentTextureAdvanceCyclesPerUnit>("tailIndentTextureAdvanceCyclesPerUnit").HostOnly();
  cane.Field<&Cane::tailIndentSteps>("tailIndentSteps").HostOnly();
  cane.Field<&Cane::tailIndentDistance>("tailIndentDistance").HostOnly();
}

void DescribeOperations(ClassBuilder<Cane>& cane) {
  // The same number is also described as the field "width", but a write through this property goes
  // through SetWidth. LocalPath has no setter, and its getter returns a copy, so changing the
  // result leaves the ribbon as it was.
  cane.Property<[](Cane& self) { return self.width; }, &Cane::SetWidth>("Width")
      .Transient()
      .Property<[](Cane& self) { return self.LocalPath(); }>("LocalPath")
      .Property<&Cane::Layers>("Layers")
      .Method<&Cane::ConfigureCarpetSpawnerRuntime>("ConfigureCarpetSpawnerRuntime")
      .Method<&Cane::Rebuild>("Rebuild")
      .Method<&Cane::ResetVisibility>("ResetVisibility")
      .Method<&Cane::SetRoundCapMode>("SetRoundCapMode")
      .Method<&Cane::SetRoundCaps>("SetRoundCaps")
      .Method<&Cane::SetTailBoardEdgeOffset>("SetTailBoardEdgeOffset")
      .Method<&Cane::BeginRuntimeCellPath>("BeginRuntimeCellPath")
      .Method<&Cane::AddRuntimeCellPoint>("AddRuntimeCellPoint")
      .Method<&Cane::AddRuntimeGridPoint>("AddRuntimeGridPoint")
      .Method<&Cane::SetRuntimeStartDirection>("SetRuntimeStartDirection")
      .Method<&Cane::SetRuntimeStartGridDirection>("SetRuntimeStartGridDirection")
      .Method<&Cane::EndRuntimeCellPath>("EndRuntimeCellPath")
      .Method<&Cane::SetLocalPath>("SetLocalPath")
      .Method<&Cane::SetWorldPath>("SetWorldPath")
      .Method<&Cane::ClearRuntimePath>("ClearRuntimePath")
      .Method<&Cane::SetLayerAlpha>("SetLayerAlpha")
      .Method<&Cane::SetBodyCapRimTexture>("SetBodyCapRimTexture")
      .Method<&Cane::SetCapMaskTexture>("SetCapMaskTexture")
      .Method<&Cane::SetUseCapMask>("SetUseCapMask")
      .Method<&Cane::SetSortingOrder>("SetSortingOrder")
      .Method<&Cane::FitTextureLengthsToAspect>("FitTextureLengthsToAspect")
      .Method<&Cane::ApplyRecommendedSettings>("ApplyRecommendedSettings")
      .Method<&Cane::SetTailIndentSteps>("SetTailIndentSteps")
      .Method<&Cane::SetTailIndentDistance>("SetTailIndentDistance")
      .Method<&Cane::ResetTailIndent>("ResetTailIndent")
      .Method<&Cane::PlayCollectToTerminal>("PlayCollectToTerminal")
      .Method<&Cane::SetLayerTexture>("SetLayerTexture")
      .Method<[](Cane& self, std::string_view name, Cane::Picture texture) {
        // A second form under the same name, told apart by its first argument: a layer name here,
        // an index above. The name is looked up on each call, so it still finds the layer after
        // the list has been reordered.
        self.SetLayerTexture(self.FindLayerIndex(name), std::move(texture));
      }>("SetLayerTexture")
      .Method<&Cane::StepTailIndent>("StepTailIndent")
      .Defaults(1, true)
      .Method<&Cane::PlayCollectTo>("PlayCollectTo")
      .Defaults(nullptr);
}

}  // namespace

// The enum and the layer go in before the ribbon, whose settings refer to both.
void RegisterCandyCaneTypes(TypeRegistry& types) {
  types.Enum<RoundCapMode>("Match3.Effects.CandyCane.RoundCapMode");
  RegisterLayer(types);
  // Only Component is named as the base. The ribbon's other base, CandyCaneShape, is not, which is
  // why DescribeSettings lists the inherited outline settings as the ribbon's own.
  auto cane = types.Class<Cane, Component>("Match3.Effects.CandyCane.CandyCanePath");
  DescribeSettings(cane);
  DescribeOperations(cane);
}

}  // namespace Match3
