// A list of any length that has views only for the cells in sight, and reuses them as it scrolls. It drives the
// ScrollRect on its object and owns the size and the children of that one's content.
//
// Cells come from a ListDataSource or, when all are as large as the first template, from a count and a provider:
//
//   list.Initialize(levels.size(), [](RecyclingList& list, int32_t index) { return Fill(list.NewItem("Row"), index);
//   });
#pragma once

#include <deque>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/base/event.h"
#include "platform/ui/controls/scroll_rect.h"

namespace Engine {

class RecyclingList;

class CellView : public UiComponent {
 public:
  // Views with the same identifier stand in for each other. Empty: the template's name.
  std::string CellIdentifier;
  int32_t DataIndex = -1;
  // Differs from the data index in a looping list, which shows the data several times over.
  int32_t CellIndex = -1;
  bool Active = false;
  // The owner's, untouched by the list.
  int32_t UserInteger = 0;
};

class ListDataSource {
 public:
  virtual ~ListDataSource() = default;
  virtual int32_t GetNumberOfCells(RecyclingList& list) = 0;
  // Along the direction of scrolling.
  virtual float GetCellViewSize(RecyclingList& list, int32_t data_index) = 0;
  // A view from the list's GetCellView or NewItem, filled in. An empty one leaves a gap.
  virtual Ref<CellView> GetCellView(RecyclingList& list, int32_t data_index, int32_t cell_index) = 0;
  // True once the scripts that it asks are gone. The list then drops it.
  virtual bool Expired() const { return false; }
};

class RecyclingList : public UiComponent,
                      public BeginDragHandler,
                      public DragHandler,
                      public EndDragHandler,
                      public PointerExitHandler {
 public:
  using ItemProvider = Delegate<Ref<CellView>(RecyclingList& list, int32_t data_index)>;

  const std::shared_ptr<ListDataSource>& DataSource() const { return source_; }
  // The cells are read before the next frame is drawn, or at ReloadData. With none, the list is empty.
  void SetDataSource(std::shared_ptr<ListDataSource> source);
  void Initialize(int32_t count, ItemProvider provider);
  // After Initialize.
  void SetItemCount(int32_t count, bool keep_position = true);
  int32_t ItemCount() const { return static_cast<int32_t>(starts_.size()) - 1; }
  // Reads the count and the sizes again, and asks for all views anew.
  void ReloadData(bool keep_position = false);
  void RefreshShownItems();

  // A spare view of the template's kind, or a new copy of it.
  Ref<CellView> GetCellView(Ref<SceneObject> model);
  Ref<CellView> NewItem(std::string_view template_name);
  // Empty when the cell is out of sight.
  Ref<CellView> ShownItem(int32_t data_index) const;
  int32_t ShownCount() const { return static_cast<int32_t>(shown_.size()); }

  ScrollRect& Scroll() { return *GetComponent<ScrollRect>(); }
  // These three are lengths along the direction of scrolling, from the top or the left.
  float ViewportSize() { return Scroll().ViewRect().Size()[Axis()]; }
  float ScrollPosition();
  void SetScrollPosition(float position);
  // Brings a cell to `offset` from the start of the viewport, as far as the ends allow.
  void JumpTo(int32_t data_index, float offset = 0, float seconds = 0);
  // Glides to the nearest start of a cell.
  void Snap();
  bool IsScrolling() const { return scrolling_; }
  bool IsTweening() const { return glide_.has_value(); }

  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override { Dragging.Invoke(*this, event); }
  void OnEndDrag(const PointerEvent& event) override { DragEnded.Invoke(*this, event); }
  void OnPointerExit(const PointerEvent& event) override;

  // Settings; a change shows at the next reload.
  std::vector<Ref<SceneObject>> Templates;  // The list deactivates them.
  bool Horizontal = false;
  float Spacing = 0;
  bool Loop = false;
  bool Snapping = false;  // Snaps whenever a drag has nearly come to rest.
  float SnapSeconds = 0.2f;

  Event<RecyclingList&, PointerEvent> DragBegan;
  Event<RecyclingList&, PointerEvent> Dragging;
  Event<RecyclingList&, PointerEvent> DragEnded;
  Event<RecyclingList&, PointerEvent> DragExited;
  Event<CellView&> CellVisibilityChanged;
  Event<CellView&> CellWillRecycle;
  Event<RecyclingList&, CellView&> CellInstantiated;
  Event<RecyclingList&, CellView&> CellReused;
  Event<RecyclingList& /*list*/, float /*position*/> Scrolled;
  Event<RecyclingList& /*list*/, int32_t /*data_index*/> Snapped;
  Event<RecyclingList& /*list*/, bool /*scrolling*/> ScrollingChanged;
  Event<RecyclingList& /*list*/, bool /*tweening*/> TweeningChanged;

 protected:
  void OnEnable() override;
  void OnDisable() override;
  void Update() override;

 private:
  struct Glide {
    float from, to, seconds;
    std::optional<int32_t> snaps_to;
    float elapsed = 0;
  };

  int32_t Axis() const { return Horizontal ? 0 : 1; }
  // The content's move for a step forward of one unit.
  Vector2 Forward() const { return Horizontal ? Vector2{-1, 0} : Vector2{0, 1}; }
  int32_t CellCount() const { return ItemCount() * laps_; }
  double StartOf(int32_t cell) const;
  int32_t CellAt(double position) const;
  float Reachable(double position);

  // Raises an error the first time that a list with cells has none.
  bool RequireContent();
  void HideTemplates();
  void ReadSizes();
  void SizeContent();
  void Follow();
  void WrapAround();
  void ShowCellsInSight();
  Ref<CellView> Show(int32_t cell);
  void Place(CellView& view);
  void Recycle(Ref<CellView> view);
  void StartGlide(Glide glide);
  void EndGlide();

  std::shared_ptr<ListDataSource> source_;
  std::vector<double> starts_ = {0};  // Of each cell, and of the one after the last.
  int32_t laps_ = 1;                  // How many times over the data is laid out; the middle lap is the one in use.
  int32_t first_shown_ = 0;
  std::deque<Ref<CellView>> shown_;
  std::vector<Ref<CellView>> spare_;
  std::optional<Glide> glide_;
  float last_position_ = 0;
  bool sizes_stale_ = false;
  bool views_stale_ = false;
  bool following_ = false;
  bool scrolling_ = false;
  bool snap_pending_ = false;
  bool reported_ = false;  // That there is no content.
};

}  // namespace Engine
