/*
 * Describes rectangles, the component base and canvases to the type registry, and gathers the
 * registration of the whole toolkit. RegisterUiTypes is the entry: it includes the render and
 * input layers, then calls the toolkit's parts one by one. The small functions at the top adapt
 * RectTransform to forms that suit scripts and scene files, such as a single anchor name or four
 * margins.
 */
#include "platform/ui/ui_types.h"

#include "platform/input/input_types.h"
#include "platform/reflect/describe.h"
#include "platform/render/camera.h"
#include "platform/render/fonts/text_style.h"
#include "platform/render/render_types.h"
#include "platform/ui/canvas.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/canvas_scaler.h"
#include "platform/ui/screen_projection.h"

namespace Engine {
namespace {

// Two shorthands for scene files. This one puts both anchors and the pivot at one of the nine places.
void SetAnchor(RectTransform& box, TextAnchor anchor) {
  // The vertical share is turned over here, and NearestAnchor turns it back when reading.
  const Vector2 point{AlignmentOnAxis(anchor, 0), 1 - AlignmentOnAxis(anchor, 1)};
  // Anchors and pivot change in one call, with the anchored position and size delta handed back as
  // they were.
  box.SetShape({point, point, point, box.AnchoredPosition(), box.SizeDelta()});
}

// Rounds AnchorMin to the nearest of three columns and three rows, and counts the places row by
// row from the top. AnchorMin (0.5, 1) gives 1 + 3 * 0 = 1, and (1, 0) gives 2 + 3 * 2 = 8, so the
// cast relies on TextAnchor having that order. AnchorMax and the pivot are not looked at, so a
// stretched box reports only where its lower left anchor lies.
TextAnchor NearestAnchor(RectTransform& box) {
  const auto third = [](float fraction) { return Mathf::RoundToInt(2 * Mathf::Clamp01(fraction)); };
  return static_cast<TextAnchor>(third(box.AnchorMin().x) + 3 * third(1 - box.AnchorMin().y));
}

// The margins are left, bottom, right and top. The upper offsets are negated so that a positive
// margin means inward on every side: offsets (10, 20) and (-30, -40) give (10, 20, 30, 40).
Vector4 MarginsOf(RectTransform& box) {
  return {box.OffsetMin().x, box.OffsetMin().y, -box.OffsetMax().x, -box.OffsetMax().y};
}

// Copies the fixed array into a vector, the list form that is handed to scripts.
std::vector<Vector3> WorldCorners(RectTransform& box) {
  const std::array<Vector3, 4> corners = box.WorldCorners();
  return {corners.begin(), corners.end()};
}

// Each Transient marks the property just before it. Those are Anchor, AnchoredPosition3D,
// OffsetMin, OffsetMax and Stretch, which are further views of the anchors, pivot, position and
// size. A property put between a pair would take over the mark.
void RegisterRectangles(TypeRegistry& types) {
  // A scene file's fields are set in this order: Pivot refines Anchor, and Stretch allows for the pivot.
  types.Class<RectTransform, Transform>("Engine.RectTransform")
      .Property<&NearestAnchor, &SetAnchor>("Anchor")
      .Transient()
      .Property<&RectTransform::AnchorMin, &RectTransform::SetAnchorMin>("AnchorMin")
      .Property<&RectTransform::AnchorMax, &RectTransform::SetAnchorMax>("AnchorMax")
      .Property<&RectTransform::Pivot, &RectTransform::SetPivot>("Pivot")
      .Property<&RectTransform::SizeDelta, &RectTransform::SetSizeDelta>("SizeDelta")
      .Property<&RectTransform::AnchoredPosition, &RectTransform::SetAnchoredPosition>("AnchoredPosition")
      .Property<&RectTransform::AnchoredPosition3D, &RectTransform::SetAnchoredPosition3D>("AnchoredPosition3D")
      .Transient()
      .Property<&RectTransform::OffsetMin, &RectTransform::SetOffsetMin>("OffsetMin")
      .Transient()
      .Property<&RectTransform::OffsetMax, &RectTransform::SetOffsetMax>("OffsetMax")
      .Transient()
      .Property<&RectTransform::Rect>("Rect")
      .Property<&RectTransform::WorldRect>("WorldRect")
      .Method<&RectTransform::SetSizeWithCurrentAnchors>("SetSizeWithCurrentAnchors")
      .Property<&MarginsOf, &RectTransform::Stretch>("Stretch")
      .Transient()
      .Method<&WorldCorners>("GetWorldCorners")
      .Method<[](RectTransform& box, Vector2 point, Ref<Camera> camera) {
        // The camera may be left out, in which case the projection is made with null.
        return ScreenProjection(camera).ToLocal(box, point);
      }>("ScreenPointToLocalPoint")
      .Defaults(nullptr)
      .Method<[](RectTransform& box, Vector2 point, Ref<Camera> camera) {
        return ScreenProjection(camera).Contains(box, point);
      }>("ContainsScreenPoint")
      .Defaults(nullptr);
  // Box looks up the RectTransform of the component's object, which is why the type requires one.
  // Scripts see it under the name RectTransform.
  types.Class<UiComponent, Component>("Engine.UiComponent")
      .Method<&UiComponent::IsActive>("IsActive")
      .Method<&UiComponent::SetLayoutDirty>("SetLayoutDirty")
      .Property<&UiComponent::Box>("RectTransform")
      .Requires<RectTransform>();
}

void RegisterCanvases(TypeRegistry& types) {
  types.Enum<RenderMode>("Engine.RenderMode");
  types.Enum<ScaleMode>("Engine.ScaleMode");
  types.Enum<ScreenMatchMode>("Engine.ScreenMatchMode");
  // The sorting layer is offered by ID and by name, and only the name is marked Transient.
  // RootCanvas and IsRootCanvas have no setter.
  types.Class<Canvas, UiComponent>("Engine.Canvas")
      .Property<&Canvas::RenderMode, &Canvas::SetRenderMode>("RenderMode")
      .Property<&Canvas::WorldCamera, &Canvas::SetWorldCamera>("WorldCamera")
      .Field<&Canvas::PlaneDistance>("PlaneDistance")
      .Field<&Canvas::OverrideSorting>("OverrideSorting")
      .Field<&Canvas::SortingOrder>("SortingOrder")
      .Field<&Canvas::SortingLayerID>("SortingLayerID")
      .Property<&Canvas::SortingLayerName, &Canvas::SetSortingLayerName>("SortingLayerName")
      .Transient()
      .Property<&Canvas::ScaleFactor, &Canvas::SetScaleFactor>("ScaleFactor")
      .Property<&Canvas::RootCanvas>("RootCanvas")
      .Property<&Canvas::IsRootCanvas>("IsRootCanvas")
      .Static<&Canvas::ForceUpdateCanvases>("ForceUpdateCanvases");
  // These are plain fields, so a write by a script runs no code at that moment. This ScaleFactor
  // is the scaler's own and distinct from the Canvas property of the same name, which has a
  // setter.
  types.Class<CanvasScaler, UiComponent>("Engine.CanvasScaler")
      .Field<&CanvasScaler::ScaleMode>("ScaleMode")
      .Field<&CanvasScaler::ScaleFactor>("ScaleFactor")
      .Field<&CanvasScaler::ReferenceResolution>("ReferenceResolution")
      .Field<&CanvasScaler::ScreenMatchMode>("ScreenMatchMode")
      .Field<&CanvasScaler::MatchWidthOrHeight>("MatchWidthOrHeight")
      .Requires<Canvas>();
  // Unlike the scaler's fields, all four go through setters, so a script's write runs the same
  // code as a call from C++.
  types.Class<CanvasGroup, UiComponent>("Engine.CanvasGroup")
      .Property<&CanvasGroup::Alpha, &CanvasGroup::SetAlpha>("Alpha")
      .Property<&CanvasGroup::Interactable, &CanvasGroup::SetInteractable>("Interactable")
      .Property<&CanvasGroup::BlocksRaycasts, &CanvasGroup::SetBlocksRaycasts>("BlocksRaycasts")
      .Property<&CanvasGroup::IgnoreParentGroups, &CanvasGroup::SetIgnoreParentGroups>("IgnoreParentGroups");
}

}  // namespace

void RegisterUiTypes(TypeRegistry& types) {
  // The lower layers are passed to Include as functions, whereas the toolkit's own parts are
  // called directly.
  types.Include(RegisterRenderTypes);
  types.Include(RegisterInputTypes);
  // This comes before the canvases because it describes UiComponent, the base of all three classes
  // there.
  RegisterRectangles(types);
  RegisterCanvases(types);
  RegisterGraphicTypes(types);
  RegisterTextTypes(types);
  RegisterLayoutTypes(types);
  RegisterEventTypes(types);
  RegisterControlTypes(types);
  RegisterScrollingTypes(types);
}

}  // namespace Engine
