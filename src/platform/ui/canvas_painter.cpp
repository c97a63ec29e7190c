/*
 * Paints a canvas by walking its transforms depth first, each graphic before those of its
 * children. Every step down works on its own copy of the state, so the fade, clipping and mask
 * depth of one branch never reach its siblings. A mask draws its shape into the stencil before its
 * children and takes it out again after them.
 */
#include "platform/ui/canvas_painter.h"

#include <cmath>

#include "platform/render/draw_list.h"
#include "platform/scene/scene_object.h"
#include "platform/ui/canvas_walk.h"
#include "platform/ui/graphics/graphic.h"
#include "platform/ui/graphics/mask.h"

namespace Engine {
namespace {

class Painter {
 public:
  struct State {
    GroupState groups;
    std::optional<Rect> clip;
    Vector2 softness;  // Of the nearest rectangle mask, in world units.
    uint8_t masks = 0;
  };

  Painter(const View& view, DrawList& list) : view_(view), list_(list) {}

  void Visit(Transform& transform, State state) {
    const UiParts& parts = PartsOf(transform);
    state.groups = state.groups.With(parts.group);
    // The depth is a single byte, so beyond 255 nested masks a further one is painted as a plain
    // graphic.
    const bool masking = parts.mask && parts.graphic && state.masks < UINT8_MAX;
    // Leaving the mask must cover the same pixels as entering it, so the clip is kept as it was
    // before this transform's own rectangle narrows it.
    const State outside = state;
    if (masking) {
      PaintShape(*parts.graphic, state, Stencil::EnterMask(state.masks, parts.mask->ShowMaskGraphic));
      ++state.masks;
    } else if (parts.graphic) {
      Paint(*parts.graphic, state);
    }
    if (parts.clips) {
      const RectMask& mask = *transform.GetComponent<RectMask>();
      const Rect own = BoxAround(mask.CutRect(), transform.LocalToWorld());
      state.softness = mask.Softness.ToFloat() * transform.LossyScale().XY();
      state.clip = state.clip ? state.clip->Intersection(own) : own;
    }
    ForEachChild(transform, [&](Transform& child) {
      if (IsDrawnWithParent(child)) Visit(child, state);
    });
    if (masking) PaintShape(*parts.graphic, outside, Stencil::LeaveMask(outside.masks));
  }

 private:
  void Paint(Graphic& graphic, State state) {
    if (state.groups.alpha * graphic.Renderer().Tint.a <= 0) return;
    // Keeps the groups' fade but drops the clip, the softness and the masks.
    if (!graphic.Maskable()) state = {state.groups};
    const Matrix4& to_world = graphic.Box().LocalToWorld();
    if (state.clip && !state.clip->Overlaps(BoxAround(graphic.Renderer().Bounds(), to_world))) return;
    list_.SetClip(state.clip, state.softness);
    list_.SetStencil(Stencil::InsideMasks(state.masks));
    const bool snaps = graphic.Renderer().SnapToPixels;
    if (snaps) graphic.OnDrawn(PixelsPerUnit(to_world));
    graphic.Renderer().Draw(list_, snaps ? Snapped(to_world) : to_world, state.groups.alpha);
  }

  // Unlike Paint, skips nothing for being transparent or outside the clip, so each entry into the
  // stencil has its exit.
  void PaintShape(Graphic& graphic, const State& state, Stencil stencil) {
    list_.SetClip(state.clip);
    list_.SetStencil(stencil);
    graphic.Renderer().Draw(list_, graphic.Box().LocalToWorld(), state.groups.alpha);
  }

  float PixelsPerUnit(const Matrix4& to_world) const {
    const Vector3 unit = view_.world_to_clip.MultiplyVector(to_world.columns[0].XYZ());
    // Clip space is 2 wide, hence the half: a unit that spans 0.002 of it on 1000 pixels covers 1
    // pixel.
    return (unit.XY() * view_.pixel_size / 2).Magnitude();
  }

  Matrix4 Snapped(Matrix4 to_world) const {
    const Vector3 clip = view_.world_to_clip.MultiplyPoint(to_world.Position());
    for (int32_t axis : {0, 1}) {
      // A turned view has no pixel grid along the world's axes.
      if (view_.world_to_clip.columns[axis][1 - axis] != 0) break;
      const float half = view_.pixel_size[axis] / 2;
      // With half at 500, a clip position of 0.2007 is pixel 600.35 and moves back by 0.35. The
      // division below turns that into world units.
      const float pixel = (clip[axis] + 1) * half;
      // Not at one half: centred text lands just there, and would shiver with every rounding error.
      to_world.columns[3][axis] +=
          (std::floor(pixel + 0.49f) - pixel) / (half * view_.world_to_clip.columns[axis][axis]);
    }
    return to_world;
  }

  const View& view_;
  DrawList& list_;
};

}  // namespace

void PaintCanvas(RectTransform& root, const View& view, DrawList& list) {
  // Only the groups above the root carry over; clip and masks start empty.
  Painter(view, list).Visit(root, {GroupState::Above(root)});
}

}  // namespace Engine
