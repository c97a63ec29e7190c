/*
 * Both graphics reduce to AddSlices, which is given a frame and a slicing and emits the cells that
 * fall inside the graphic's own rectangle. They differ in where the frame comes from and in what
 * the second UV channel holds. PartialSliced9 depends on the box of another object, so while
 * enabled it compares that frame after each canvas layout and asks for a new mesh when it has
 * changed.
 */
#include "ui/graphics/sliced_images.h"

#include "platform/ui/canvas.h"
#include "platform/ui/canvas_updates.h"
#include "ui/graphics/ui_utils.h"

namespace LumoKit::UI {
namespace {

using namespace Engine;

// Each is (left, bottom, right, top).
struct Slicing {
  // Padding stays zero here; TruncatedSliced9 fills it in afterwards.
  static Slicing Of(const Sprite& sprite) { return {sprite.Border(), sprite.OuterUV(), sprite.InnerUV()}; }

  Vector4 border;
  Vector4 outer_uv;
  Vector4 inner_uv;
  Vector4 padding;
};

// For want of a sprite: one texel all over.
constexpr Slicing kDefaultSlicing{.border = {0, 0, 1, 1}};

enum class SecondUv { Zero, AcrossRect };

// Each axis has four lines, at the padding and the border of either side, and Parse cuts them to
// the graphic's own span. With a frame from 0 to 200, borders of 20, no padding and an own span of
// 0 to 100, the lines are 0, 20 and 100, which makes two cells.
void AddSlices(MeshBuilder& mesh, const Graphic& graphic, Rect frame, const Slicing& slicing, SecondUv second_uv) {
  const Rect own = graphic.Box().Rect();
  // A flat rectangle has nothing to show, and its size is a divisor below.
  if (Mathf::Approximately(own.x, own.XMax()) || Mathf::Approximately(own.y, own.YMax())) return;
  const auto lines_on = [&](int32_t axis) {
    const int32_t far = axis + 2;
    const float start = frame.Min()[axis], end = frame.Max()[axis];
    const float positions[] = {start + slicing.padding[axis], start + slicing.border[axis], end - slicing.border[far],
                               end - slicing.padding[far]};
    const float coordinates[] = {slicing.outer_uv[axis], slicing.inner_uv[axis], slicing.inner_uv[far],
                                 slicing.outer_uv[far]};
    return UiUtils::Parse(positions, coordinates, own.Min()[axis], own.Max()[axis]);
  };
  const auto [x, u] = lines_on(0);
  const auto [y, v] = lines_on(1);
  const Color32 color = Color32::From(graphic.Color());
  const Vector4 origin{own.x, own.y, own.x, own.y}, size{own.width, own.height, own.width, own.height};
  for (size_t i = 0; i + 1 < x.size(); ++i) {
    for (size_t j = 0; j + 1 < y.size(); ++j) {
      const Vector4 cell{x[i], y[j], x[i + 1], y[j + 1]};
      UiUtils::AddQuad(mesh, color, cell, {u[i], v[j], u[i + 1], v[j + 1]},
                       second_uv == SecondUv::AcrossRect ? (cell - origin) / size : Vector4{});
    }
  }
}

}  // namespace

std::shared_ptr<Texture> PartialSliced9::MainTexture() const {
  return mainSprite ? mainSprite->Texture() : MaskableGraphic::MainTexture();
}

void PartialSliced9::UpdateMaterial() {
  MaskableGraphic::UpdateMaterial();
  // Null is passed on purpose, so that the texture of a removed alpha sprite does not linger.
  Renderer().SetAlphaTexture(alphaSprite ? alphaSprite->Texture() : nullptr);
}

std::optional<Rect> PartialSliced9::Frame() const {
  const Canvas* canvas = Box().NearestCanvas();
  if (!target && !canvas) return std::nullopt;
  const RectTransform& frame = target ? target->Box() : canvas->Box();
  // Only the corner changes spaces; the size counts as it is.
  const Vector3 corner = frame.LocalTo(Box()).MultiplyPoint(ToVector3(frame.Rect().Min()));
  return Rect{corner.x, corner.y, frame.Size().x, frame.Size().y};
}

void PartialSliced9::FollowFrame() {
  // Moving the target or the canvas does not by itself mark this graphic as changed, hence the
  // comparison.
  if (Change(followed_frame_, Frame())) SetVerticesDirty();
}

void PartialSliced9::OnPopulateMesh(MeshBuilder& mesh) {
  const std::shared_ptr<Sprite>& sprite = target && target->Sprite() ? target->Sprite() : mainSprite;
  const Slicing slicing = sprite ? Slicing::Of(*sprite) : kDefaultSlicing;
  // The default slicing has a border of 1 at the right and top, so a graphic without a sprite
  // passes this test and is still cut from the frame.
  if (slicing.border == Vector4{}) return MaskableGraphic::OnPopulateMesh(mesh);
  if (const auto frame = Frame()) AddSlices(mesh, *this, *frame, slicing, SecondUv::AcrossRect);
}

void PartialSliced9::OnEnable() {
  MaskableGraphic::OnEnable();
  CanvasUpdates::Shared().LaidOut.Add(Bind<&PartialSliced9::FollowFrame>(this));
}

void PartialSliced9::OnDisable() {
  CanvasUpdates::Shared().LaidOut.Remove(Bind<&PartialSliced9::FollowFrame>(this));
  MaskableGraphic::OnDisable();
}

void TruncatedSliced9::OnPopulateMesh(MeshBuilder& mesh) {
  if (Type() != ImageType::Sliced || !HasBorder()) return Image::OnPopulateMesh(mesh);
  Slicing slicing = Slicing::Of(*ActiveSprite());
  slicing.padding = ActiveSprite()->Padding() / MultipliedPixelsPerUnit();
  // Only the width and height of the full rectangle are used. With a parent 200 wide, anchors from
  // 0 to 0.4 and no offsets, the image is 80 wide and its frame 200.
  const Rect own = Box().Rect(), full = UiUtils::CalcRect(Box(), Vector2::Zero(), Vector2::One());
  AddSlices(mesh, *this, {own.x, own.y, full.width, full.height}, slicing, SecondUv::Zero);
}

}  // namespace LumoKit::UI
