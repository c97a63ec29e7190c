/*
 * Registers the screen, layers, sorting layers and cameras, and runs the registration of the whole
 * render library. RegisterRenderTypes is the entry point: it includes the scene types, then calls
 * one function for each group of types, some of them defined in other files. They all add to the
 * same registry, which the caller passes in.
 */
#include "platform/render/render_types.h"

#include "platform/reflect/describe.h"
#include "platform/render/camera.h"
#include "platform/render/layer_mask.h"
#include "platform/render/screen.h"
#include "platform/render/sorting_layer.h"
#include "platform/render/texture.h"
#include "platform/scene/scene_types.h"

namespace Engine {
namespace {

// Takes any number of layer names from a script and joins their masks with OR. Names with the
// masks 1 and 8 give 9, and a call without arguments gives 0.
int32_t MaskOf(Arguments arguments) {
  int32_t mask = 0;
  for (size_t i = 0; i < arguments.Count(); ++i) mask |= LayerMask::GetMask({arguments[i].AsString()});
  return mask;
}

void RegisterScreen(TypeRegistry& types) {
  // Width, Height and the other properties with a single accessor have no setter, so a script
  // changes the size through SetResolution. Its last parameter is false when left out.
  types.StaticClass("Engine.Screen")
      .StaticProperty<&Screen::Width>("Width")
      .StaticProperty<&Screen::Height>("Height")
      .StaticProperty<&Screen::CurrentResolution>("CurrentResolution")
      .StaticProperty<&Screen::SafeArea>("SafeArea")
      .StaticProperty<&Screen::Dpi>("Dpi")
      .StaticProperty<&Screen::FullScreen, &Screen::SetFullScreen>("FullScreen")
      .Static<&Screen::SetResolution>("SetResolution")
      .Defaults(false);
  types.StaticClass("Engine.RenderScale")
      .StaticProperty<&RenderScale::WidthScaleFactor>("WidthScaleFactor")
      .StaticProperty<&RenderScale::HeightScaleFactor>("HeightScaleFactor")
      .Static<&RenderScale::ResizeBuffers>("ResizeBuffers");
  types.StaticClass("Engine.OnDemandRendering")
      .StaticProperty<&OnDemandRendering::RenderFrameInterval, &OnDemandRendering::SetRenderFrameInterval>(
          "RenderFrameInterval")
      .StaticProperty<&OnDemandRendering::WillCurrentFrameRender>("WillCurrentFrameRender");
  // GetMask goes through MaskOf, since LayerMask::GetMask takes a list of names and not the
  // separate arguments of a script call.
  types.StaticClass("Engine.LayerMask")
      .Static<&LayerMask::NameToLayer>("NameToLayer")
      .Static<&LayerMask::LayerToName>("LayerToName")
      .Static<&MaskOf>("GetMask");
  types.StaticClass("Engine.SortingLayer")
      .Static<&SortingLayer::Define>("Define")
      .StaticProperty<&SortingLayer::Names>("Names")
      .Static<&SortingLayer::NameToID>("NameToID")
      .Static<&SortingLayer::IDToName>("IDToName")
      .Static<&SortingLayer::IsValid>("IsValid")
      .Static<&SortingLayer::GetLayerValueFromID>("GetLayerValueFromID");
}

void RegisterCamera(TypeRegistry& types) {
  types.Enum<CameraClearFlags>("Engine.CameraClearFlags");
  // Transient belongs to Aspect, the property just before it, and must stay next to it. The pixel
  // rectangle, width and height can only be read here; ViewportRect and TargetTexture are the
  // fields to set.
  types.Class<Camera, Component>("Engine.Camera")
      .StaticProperty<&Camera::Main>("Main")
      .StaticProperty<&Camera::AllCameras>("AllCameras")
      .Field<&Camera::OrthographicSize>("OrthographicSize")
      .Field<&Camera::NearClipPlane>("NearClipPlane")
      .Field<&Camera::FarClipPlane>("FarClipPlane")
      .Field<&Camera::Depth>("Depth")
      .Field<&Camera::ClearFlags>("ClearFlags")
      .Field<&Camera::BackgroundColor>("BackgroundColor")
      .Field<&Camera::CullingMask>("CullingMask")
      .Field<&Camera::ViewportRect>("ViewportRect")
      .Field<&Camera::TargetTexture>("TargetTexture")
      .Field<&Camera::AllowDynamicResolution>("AllowDynamicResolution")
      .Property<&Camera::PixelRect>("PixelRect")
      .Property<&Camera::PixelWidth>("PixelWidth")
      .Property<&Camera::PixelHeight>("PixelHeight")
      .Property<&Camera::Aspect, &Camera::SetAspect>("Aspect")
      .Transient()
      .Method<&Camera::ResetAspect>("ResetAspect")
      .Method<&Camera::WorldToScreenPoint>("WorldToScreenPoint")
      .Method<&Camera::ScreenToWorldPoint>("ScreenToWorldPoint")
      .Method<&Camera::WorldToViewportPoint>("WorldToViewportPoint")
      .Method<&Camera::ViewportToWorldPoint>("ViewportToWorldPoint")
      .Method<&Camera::ScreenToViewportPoint>("ScreenToViewportPoint")
      .Method<&Camera::ViewportToScreenPoint>("ViewportToScreenPoint")
      .Method<&Camera::Render>("Render");
}

}  // namespace

void RegisterRenderTypes(TypeRegistry& types) {
  // Scene types go first because later registrations build on them, as Camera does on Component.
  // Pictures and materials likewise come ahead of the cameras and renderers that refer to them.
  types.Include(RegisterSceneTypes);
  RegisterScreen(types);
  RegisterPictureTypes(types);
  RegisterMaterialTypes(types);
  RegisterCamera(types);
  RegisterRendererTypes(types);
  RegisterPhysicsTypes(types);
}

}  // namespace Engine
