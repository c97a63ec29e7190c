/*
 * Registers the graphics classes and their enums with the type registry, under names such as
 * "Engine.Image". Each class names its base, and the calls chained to it add its properties,
 * methods and fields. Calls such as Transient, HostOnly and Defaults qualify the member just
 * before them, so moving a line can change what they apply to. Properties go through getters and
 * setters, so a write by name clamps and marks dirty as a direct call does, while fields are
 * written straight into the object.
 */
#include "platform/reflect/describe.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/mask.h"
#include "platform/ui/graphics/mesh_effect.h"
#include "platform/ui/graphics/raw_image.h"
#include "platform/ui/ui_types.h"

namespace Engine {

void RegisterGraphicTypes(TypeRegistry& types) {
  types.Enum<ImageType>("Engine.ImageType");
  types.Enum<FillMethod>("Engine.FillMethod");
  // Defaults fills the last parameters: CrossFadeColor gets ignore_time_scale false and use_alpha
  // true, CrossFadeAlpha gets ignore_time_scale false. OwnMaterial and Material share a setter,
  // but only OwnMaterial reads null when no material was set.
  types.Class<Graphic, UiComponent>("Engine.Graphic")
      .Property<&Graphic::Color, &Graphic::SetColor>("Color")
      .Property<&Graphic::RaycastTarget, &Graphic::SetRaycastTarget>("RaycastTarget")
      .Property<&Graphic::MainTexture>("MainTexture")
      .Method<&Graphic::SetAllDirty>("SetAllDirty")
      .Method<&Graphic::SetVerticesDirty>("SetVerticesDirty")
      .Method<&Graphic::SetMaterialDirty>("SetMaterialDirty")
      .Method<&Graphic::CrossFadeColor>("CrossFadeColor")
      .Defaults(false, true)
      .Method<&Graphic::CrossFadeAlpha>("CrossFadeAlpha")
      .Defaults(false)
      // A clone must not inherit the default material as one that was set.
      .Property<&Graphic::OwnMaterial, &Graphic::SetMaterial>("OwnMaterial")
      .HostOnly()
      .Property<&Graphic::Material, &Graphic::SetMaterial>("Material")
      .Transient()
      .Property<[](Graphic& graphic) { return graphic.Box().NearestCanvas(); }>("Canvas");
  types.Class<MaskableGraphic, Graphic>("Engine.MaskableGraphic")
      .Property<&MaskableGraphic::Maskable, &MaskableGraphic::SetMaskable>("Maskable");
  // OverrideSprite is marked Transient and Sprite is not. PixelsPerUnit and HasBorder follow from
  // the active sprite, so they have no setter.
  types.Class<Image, MaskableGraphic>("Engine.Image")
      .Property<&Image::Sprite, &Image::SetSprite>("Sprite")
      .Property<&Image::OverrideSprite, &Image::SetOverrideSprite>("OverrideSprite")
      .Transient()
      .Property<&Image::Type, &Image::SetType>("Type")
      .Property<&Image::PreserveAspect, &Image::SetPreserveAspect>("PreserveAspect")
      .Property<&Image::FillCenter, &Image::SetFillCenter>("FillCenter")
      .Property<&Image::FillMethod, &Image::SetFillMethod>("FillMethod")
      .Property<&Image::FillOrigin, &Image::SetFillOrigin>("FillOrigin")
      .Property<&Image::FillAmount, &Image::SetFillAmount>("FillAmount")
      .Property<&Image::FillClockwise, &Image::SetFillClockwise>("FillClockwise")
      .Property<&Image::PixelsPerUnitMultiplier, &Image::SetPixelsPerUnitMultiplier>("PixelsPerUnitMultiplier")
      .Property<&Image::PixelsPerUnit>("PixelsPerUnit")
      .Property<&Image::HasBorder>("HasBorder")
      .Method<&Image::SetNativeSize>("SetNativeSize");
  types.Class<RawImage, MaskableGraphic>("Engine.RawImage")
      .Property<&RawImage::Texture, &RawImage::SetTexture>("Texture")
      .Property<&RawImage::UvRect, &RawImage::SetUvRect>("UvRect");
  // ModifyMesh is pure virtual, so this entry is only a base for concrete effects.
  types.Class<MeshEffect, UiComponent>("Engine.MeshEffect");
  types.Class<Mask, UiComponent>("Engine.Mask").Field<&Mask::ShowMaskGraphic>("ShowMaskGraphic");
  // CutRect() reads Padding at each call, so a write to the field needs no setter to take effect
  // there.
  types.Class<RectMask, UiComponent>("Engine.RectMask")
      .Field<&RectMask::Padding>("Padding")
      .Field<&RectMask::Softness>("Softness");
}

}  // namespace Engine
