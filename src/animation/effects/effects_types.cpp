/*
 * Fills the type registry in one call: the widget kit first, then the three partial registrations,
 * then the image, mesh effect and hint classes described here.
 */
#include "animation/effects/effects_types.h"

#include "animation/effects/effect_images.h"
#include "animation/effects/eliminate_reminder.h"
#include "animation/effects/round_extrude.h"
#include "platform/ui/describe_settings.h"
#include "ui/ui_kit_types.h"

namespace Match3 {

using namespace Engine;

void RegisterEffectsTypes(TypeRegistry& types) {
  types.Include(LumoKit::UI::RegisterUiKitTypes);
  RegisterCandyCaneTypes(types);
  RegisterSnapshotTypes(types);
  RegisterEffectHolderTypes(types);
  Settings(types.Class<LayeredImage, Image>("Match3.LayeredImage")).Add<&LayeredImage::colorSprite>("colorSprite");
  // A property rather than a field, so that a write goes through SetEffect and marks the image
  // dirty.
  types.Class<UfxFlowing, Image>("Match3.UfxFlowing").Property<&UfxFlowing::Effect, &UfxFlowing::SetEffect>("Effect");
  types.Class<RoundExtrude, MeshEffect>("Match3.RoundExtrude");
  // Scripts and scene files go by these strings, so the spellings must stay even if a C++ member
  // is renamed.
  types.Class<EliminateReminder, Component>("Match3.EliminateReminder")
      .Field<&EliminateReminder::_lineRenderer>("_lineRenderer")
      .HostOnly()
      .Field<&EliminateReminder::_gridWdth>("_gridWdth")
      .HostOnly()
      .Method<&EliminateReminder::StartPropmrtView>("StartPropmrtView")
      .Method<&EliminateReminder::ClosePropmrtView>("ClosePropmrtView");
}

}  // namespace Match3
