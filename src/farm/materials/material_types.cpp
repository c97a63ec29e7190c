/*
 * Describes the fade and material classes to the type registry under dotted names, with the
 * members that can be reached through it. Interfaces are registered before the classes that name
 * them as bases, and those classes add only their own members.
 */
#include "farm/farm_types.h"
#include "farm/materials/fades.h"
#include "farm/materials/property_modifier.h"
#include "platform/reflect/describe.h"
#include "platform/render/sprite_renderer.h"
#include "platform/scene/scene_object.h"

namespace Match3::Mainland {

using namespace Engine;

void RegisterMaterialTypes(TypeRegistry& types) {
  // Getter and setter form one property. The single default belongs to StartFade's last parameter,
  // on_complete, so a call may leave the callback out.
  types.Class<IFade>("Match3.Mainland.IFade")
      .Property<&IFade::Fade, &IFade::SetFade>("Fade")
      .Transient()
      .Method<&IFade::Reset>("Reset")
      .Method<&IFade::StartFade>("StartFade")
      .Defaults(nullptr)
      .Method<&IFade::StopFade>("StopFade");
  // The fade itself comes from IFade; only the two renderer lists are added.
  types.Class<PelkRendererFade, Component, IFade>("Match3.Mainland.PelkRendererFade")
      .Field<&PelkRendererFade::meshRenderers>("meshRenderers")
      .Field<&PelkRendererFade::spriteRenderers>("spriteRenderers");
  types.Class<IFadeModifier>("Match3.Mainland.IFadeModifier")
      .Property<&IFadeModifier::Fade, &IFadeModifier::SetFade>("Fade");
  types.Class<IFadeModifierProvider>("Match3.Mainland.IFadeModifierProvider")
      .Method<&IFadeModifierProvider::GetFadeModifier>("GetFadeModifier");
  // Add and AddRange skip a renderer that is already listed, while ReplaceRange takes the list as
  // it comes, duplicates included.
  types.Class<RendererMaterialModifier, IFadeModifier>("Match3.Mainland.RendererMaterialModifier")
      .Constructor<>()
      .Method<&RendererMaterialModifier::Add>("Add")
      .Method<&RendererMaterialModifier::AddRange>("AddRange")
      .Method<&RendererMaterialModifier::ReplaceRange>("ReplaceRange")
      .Method<&RendererMaterialModifier::Remove>("Remove")
      .Method<&RendererMaterialModifier::Clear>("Clear");
  // Only the match test is exposed; parsing and changing a target go through the facade below.
  types.Class<PelkInfoParser>("Match3.Mainland.PelkInfoParser").Method<&PelkInfoParser::IsMatch>("IsMatch");
  types.Class<PelkPropertyModifierFacade>("Match3.Mainland.PelkPropertyModifierFacade")
      .Constructor<>()
      .Method<&PelkPropertyModifierFacade::AddParser>("AddParser")
      .Method<&PelkPropertyModifierFacade::FindParser>("FindParser")
      .Method<&PelkPropertyModifierFacade::Create>("Create")
      .Method<&PelkPropertyModifierFacade::Apply>("Apply")
      .Method<&PelkPropertyModifierFacade::Reverse>("Reverse");
}

}  // namespace Match3::Mainland
