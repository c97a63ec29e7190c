/*
 * Finds the graphics under a screen point by walking the tree of each canvas that sorts itself,
 * parents before children. The walk carries down the group state and whether a mask has cut the
 * point off. Hits are sorted as they are inserted, and among equals the later one goes first, so a
 * child comes out in front of its parent.
 */
#include "platform/ui/events/graphic_raycaster.h"

#include <algorithm>
#include <tuple>

#include "platform/render/camera.h"
#include "platform/render/sorting_layer.h"
#include "platform/ui/canvas_updates.h"
#include "platform/ui/canvas_walk.h"
#include "platform/ui/events/event_system.h"
#include "platform/ui/graphics/graphic.h"
#include "platform/ui/graphics/mask.h"
#include "platform/ui/screen_projection.h"

namespace Engine {
namespace {

// A raycaster further up serves nested canvases as well.
bool TakesInput(Canvas& canvas) {
  for (Transform* above = &canvas.Box(); above; above = ParentOf(*above)) {
    if (FindEnabled<GraphicRaycaster>(*above)) return true;
  }
  return false;
}

// Inserts each hit before the earlier ones that are not in front of it.
void Insert(std::vector<RaycastResult>& results, const RaycastResult& hit) {
  const auto rank = [](const RaycastResult& result) {
    // Without a camera the canvas is an overlay, and infinite depth puts it before what cameras
    // show.
    const float depth = result.EventCamera ? result.EventCamera->Depth : Mathf::kInfinity;
    return std::tuple(depth, SortingLayer::GetLayerValueFromID(result.SortingLayer), result.SortingOrder);
  };
  // With orders 5, 2, 2 in the list and all else equal, a new 2 goes in right after the 5.
  results.insert(std::ranges::find_if(results, [&](const auto& other) { return rank(other) <= rank(hit); }), hit);
}

struct Search {
  void Visit(Transform& transform, GroupState groups, bool cut_off) {
    const UiParts& parts = PartsOf(transform);
    groups = groups.With(parts.group);
    const auto covers = [&] { return projection.Contains(static_cast<RectTransform&>(transform), hit.ScreenPosition); };
    Graphic* graphic = parts.graphic;
    // A cut only affects maskable graphics; others can still be hit outside the mask.
    if (graphic && graphic->RaycastTarget() && groups.blocks_raycasts && !(cut_off && graphic->Maskable()) &&
        covers()) {
      hit.Target = transform.GetObject();
      Insert(results, hit);
    }
    // Set after the object's own test, so a mask does not cut its own graphic. Passed by value, it
    // holds for everything below but not for siblings.
    cut_off = cut_off || (parts.mask && graphic && !covers()) || (parts.clips && !InsideCut(transform));
    ForEachChild(transform, [&](Transform& child) {
      if (IsDrawnWithParent(child)) Visit(child, groups, cut_off);
    });
  }

  bool InsideCut(Transform& transform) const {
    const RectMask& mask = *transform.GetComponent<RectMask>();
    const auto point = projection.ToLocal(mask.Box(), hit.ScreenPosition);
    // A point that cannot be projected onto the mask's plane counts as outside.
    return point && mask.CutRect().Contains(*point);
  }

  ScreenProjection projection;
  RaycastResult hit;
  std::vector<RaycastResult>& results;
};

}  // namespace

// The event system starts with its first use.
void GraphicRaycaster::OnEnable() { EventSystem::Current(); }

void GraphicRaycaster::RaycastAll(Vector2 screen_point, std::vector<RaycastResult>& results) {
  results.clear();
  for (Canvas* canvas : CanvasUpdates::Shared().Canvases()) {
    if (!canvas->SortsItself() || canvas->IsHidden() || !TakesInput(*canvas)) continue;
    const Ref<Camera> camera = canvas->EventCamera();
    // A camera that renders to a texture, or whose part of the screen lies elsewhere, cannot show
    // anything at this point.
    if (camera ? camera->TargetTexture || !camera->PixelRect().Contains(screen_point) : !canvas->IsOverlay()) continue;
    // Target stays empty until Visit fills it in; the other values hold for the whole canvas.
    Search search{
        ScreenProjection(camera), {{}, camera, screen_point, canvas->SortingLayerID, canvas->SortingOrder}, results};
    search.Visit(canvas->Box(), GroupState::Above(canvas->Box()), false);
  }
}

}  // namespace Engine
