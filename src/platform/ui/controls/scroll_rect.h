// Moves its content under a viewport, by drag, wheel or scrollbar. It does not cut the content: give the viewport a
// mask. Content smaller than the viewport rests where its pivot says.
#pragma once

#include <array>
#include <optional>

#include "platform/base/event.h"
#include "platform/ui/controls/scrollbar.h"

namespace Engine {

// What happens at the content's ends.
enum class MovementType : int32_t { Unrestricted, Elastic, Clamped };
LUMO_ENUM_NAMES(MovementType, Unrestricted, Elastic, Clamped)

class ScrollRect : public UiComponent,
                   public PotentialDragHandler,
                   public BeginDragHandler,
                   public DragHandler,
                   public EndDragHandler,
                   public ScrollHandler {
 public:
  // The viewport, or else its own rectangle.
  RectTransform& ViewRect() { return Viewport ? *Viewport : Box(); }
  Ref<Scrollbar> HorizontalScrollbar() const { return bars_[0]; }
  void SetHorizontalScrollbar(Ref<Scrollbar> bar);
  Ref<Scrollbar> VerticalScrollbar() const { return bars_[1]; }
  void SetVerticalScrollbar(Ref<Scrollbar> bar);

  // 0 shows the content's left or bottom end, 1 its right or top end. Setting one does pending layout first.
  Vector2 NormalizedPosition() { return {PositionOn(0), PositionOn(1)}; }
  void SetNormalizedPosition(Vector2 position);
  float HorizontalNormalizedPosition() { return PositionOn(0); }
  void SetHorizontalNormalizedPosition(float position) { ScrollTo(0, position); }
  float VerticalNormalizedPosition() { return PositionOn(1); }
  void SetVerticalNormalizedPosition(float position) { ScrollTo(1, position); }

  bool IsDragging() const { return dragging_; }
  void StopMovement() { Velocity = {}; }
  // Moves the content without disturbing a drag or the velocity.
  void ShiftContent(Vector2 shift);

  void OnPotentialDrag(const PointerEvent& event) override;
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override { EndDragOf(event); }
  void OnScroll(const PointerEvent& event) override;

  Ref<RectTransform> Content;
  Ref<RectTransform> Viewport;
  bool Horizontal = true;
  bool Vertical = true;
  Engine::MovementType MovementType = Engine::MovementType::Elastic;
  float Elasticity = 0.1f;  // About the seconds it takes to spring back.
  bool Inertia = true;
  float DecelerationRate = 0.135f;  // What is left of the velocity after a second.
  float ScrollSensitivity = 48;     // Units for each notch of the wheel.
  bool AutoHideScrollbars = true;   // Deactivates a scrollbar while all the content is in view.
  Vector2 Velocity;                 // Of the content, in units a second.
  // With the normalised position, once in each frame in which it changed.
  Event<Vector2> OnValueChanged;

 protected:
  void OnEnable() override;
  void OnDisable() override;
  void LateUpdate() override;

 private:
  // How far the content reaches beyond the low and the high end of the view; negative past its end.
  struct Overhang {
    float Total() const { return low + high; }
    // The move that brings the content back within its ends, were it first moved by `shift`.
    float Correction(float shift) const { return low < shift ? low - shift : high < -shift ? -high - shift : 0; }

    float low;
    float high;
  };

  bool Scrolls(int32_t axis) const { return axis == 0 ? Horizontal : Vertical; }
  Overhang OverhangOn(int32_t axis);
  float CorrectionOn(int32_t axis, float shift = 0);
  float PositionOn(int32_t axis);
  void ScrollTo(int32_t axis, float position);
  void MoveBy(int32_t axis, float shift);
  void EndDragOf(const PointerEvent& event);
  void Coast(int32_t axis, float seconds);
  void Settle();
  void ShowOnBar(int32_t axis);
  template <int32_t kAxis>
  void OnBarMoved(float position);
  template <int32_t kAxis>
  void SetBar(Ref<Scrollbar> bar);

  std::array<Ref<Scrollbar>, 2> bars_;
  bool dragging_ = false;
  bool showing_on_bar_ = false;
  int32_t drag_pointer_ = 0;
  Vector2 drag_start_;
  Vector2 content_at_drag_start_;
  Vector2 content_last_frame_;
  std::optional<Vector2> announced_;
};

}  // namespace Engine
