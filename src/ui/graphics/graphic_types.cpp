/*
 * Registers the kit's graphics and mesh effects, each under a dotted name and with its base class
 * as the second template argument. The classes with methods to call are described on Class
 * directly; the effects and PartialSliced9 go through Settings and list fields alone. Members are
 * bound by pointer, but the strings beside them stand apart: renaming a member in C++ leaves its
 * registered name as it was until the string is changed too.
 */
#include "platform/ui/describe_settings.h"
#include "ui/graphics/graphic_replacer.h"
#include "ui/graphics/image_ex.h"
#include "ui/graphics/mesh_effects.h"
#include "ui/graphics/sliced_images.h"
#include "ui/ui_kit_types.h"

namespace LumoKit::UI {

using namespace Engine;

void RegisterKitGraphicTypes(TypeRegistry& types) {
  types.Class<ImageEx, Image>("LumoKit.UI.ImageEx")
      .Field<&ImageEx::materials>("materials")
      .Field<&ImageEx::sprites>("sprites")
      .Field<&ImageEx::colors>("colors")
      .Field<&ImageEx::pixelsPerUnitMultipliers>("pixelsPerUnitMultipliers")
      .Method<&ImageEx::SelectMaterial>("SelectMaterial")
      .Method<&ImageEx::SelectSprite>("SelectSprite")
      .Method<&ImageEx::SelectColor>("SelectColor")
      .Method<&ImageEx::SelectPixelsPerUnitMultiplier>("SelectPixelsPerUnitMultiplier");
  // These lists are members of GraphicReplacer itself and not those of ImageEx, so a change to one
  // registration does not reach the other.
  types.Class<GraphicReplacer, Component>("LumoKit.UI.GraphicReplacer")
      .Field<&GraphicReplacer::materials>("materials")
      .Field<&GraphicReplacer::sprites>("sprites")
      .Field<&GraphicReplacer::colors>("colors")
      .Method<&GraphicReplacer::SetImageMaterial>("SetImageMaterial")
      .Method<&GraphicReplacer::SetImageSprite>("SetImageSprite")
      .Method<&GraphicReplacer::SetImageColor>("SetImageColor")
      .Method<&GraphicReplacer::SetTextColor>("SetTextColor")
      .Method<&GraphicReplacer::SetTextMaterial>("SetTextMaterial")
      .Method<&GraphicReplacer::SetTextUnderlayColor>("SetTextUnderlayColor")
      .Method<&GraphicReplacer::SetSkeletonMaterial>("SetSkeletonMaterial");

  Settings(types.Class<GradientImageEffect, MeshEffect>("LumoKit.UI.GradientImageEffect"))
      .Add<&GradientImageEffect::leftTop>("leftTop")
      .Add<&GradientImageEffect::rightTop>("rightTop")
      .Add<&GradientImageEffect::leftBottom>("leftBottom")
      .Add<&GradientImageEffect::rightBottom>("rightBottom");
  // The vector points_ is left out, since ModifyMesh clears and refills it before reading it.
  Settings(types.Class<RepeatedShadingEffect, MeshEffect>("LumoKit.UI.RepeatedShadingEffect"))
      .Add<&RepeatedShadingEffect::space>("space")
      .Add<&RepeatedShadingEffect::oddOffset>("oddOffset")
      .Add<&RepeatedShadingEffect::angle>("angle")
      .Add<&RepeatedShadingEffect::scale>("scale");
  Settings(types.Class<Effect::LightSweep, MeshEffect>("LumoKit.UI.Effect.LightSweep"))
      .AddHostOnly<&Effect::LightSweep::_image>("_image");

  // The remembered frame is left out as well: it is worked out anew from the target or the canvas.
  Settings(types.Class<PartialSliced9, MaskableGraphic>("LumoKit.UI.PartialSliced9"))
      .AddHostOnly<&PartialSliced9::target>("target")
      .AddHostOnly<&PartialSliced9::mainSprite>("mainSprite")
      .AddHostOnly<&PartialSliced9::alphaSprite>("alphaSprite");
  // Nothing to add here, because the class only overrides how the mesh is built.
  types.Class<TruncatedSliced9, Image>("LumoKit.UI.TruncatedSliced9");
}

}  // namespace LumoKit::UI
