/*
 * Keeps the start of each item along the scrolling direction and holds views only for the cells
 * that the viewport touches. Setters mostly just mark sizes or views as stale; Follow, called
 * after each canvas layout and directly by reloads and jumps, does the work in a fixed order: read
 * sizes, recycle stale views, wrap a looping list, show what is in sight. Update moves the content
 * for glides and snaps, and the next Follow picks up the new position. A cell number counts
 * through all laps, and its remainder by the item count is the data index.
 */
#include "platform/ui/controls/recycling_list.h"

#include <algorithm>
#include <cmath>

#include "platform/base/log.h"
#include "platform/base/numbers.h"
#include "platform/scene/time.h"
#include "platform/ui/canvas_updates.h"
#include "platform/ui/hierarchy.h"

namespace Engine {
namespace {

// Also bounds the laps in SizeContent, so a looping list has at most 3 * 2^24 cells and cell
// numbers fit an int32_t.
constexpr int32_t kMostItems = 1 << 24;
// The least step from one start to the next, spacing included. It keeps the starts rising, even
// with a negative spacing, and the length of a lap above zero, which StartOf, CellAt and
// WrapAround rely on.
constexpr float kSmallestCell = 1;
constexpr float kSnapBelowSpeed = 200;
// More than any screen shows. A view that takes its size from the laps in it would grow for ever.
constexpr float kLargestFilledView = 16384;

// The source behind Initialize. The provider gets the data index but not the cell index, so it
// cannot tell the laps of a looping list apart.
class UniformItems : public ListDataSource {
 public:
  explicit UniformItems(RecyclingList::ItemProvider provider) : provider_(std::move(provider)) {}

  int32_t GetNumberOfCells(RecyclingList&) override { return count; }
  float GetCellViewSize(RecyclingList& list, int32_t) override {
    // ReadSizes has already emptied the list when this is thrown, so the list stays empty until
    // the next reload.
    if (list.Templates.empty())
      throw InvalidOperationError("The list '" + list.GetObject().Name() + "' has no template");
    return RectTransform::Of(*list.Templates[0]).Size()[list.Horizontal ? 0 : 1];
  }
  Ref<CellView> GetCellView(RecyclingList& list, int32_t data_index, int32_t) override {
    return provider_(list, data_index);
  }
  bool Expired() const override { return provider_ && provider_.GetBody()->Expired(); }

  int32_t count = 0;

 private:
  RecyclingList::ItemProvider provider_;
};

}  // namespace

// The old views stay until the next Follow, which reads the new source and recycles them.
void RecyclingList::SetDataSource(std::shared_ptr<ListDataSource> source) {
  source_ = std::move(source);
  sizes_stale_ = true;
}

void RecyclingList::Initialize(int32_t count, ItemProvider provider) {
  SetDataSource(std::make_shared<UniformItems>(std::move(provider)));
  // Must come after SetDataSource, since SetItemCount looks for the UniformItems that was just put
  // in place.
  SetItemCount(count, false);
}

void RecyclingList::SetItemCount(int32_t count, bool keep_position) {
  // The cast gives null for a list without any source too, so that case raises the same error.
  auto* items = dynamic_cast<UniformItems*>(source_.get());
  if (!items) throw InvalidOperationError("Only a list that was initialised with a provider takes an item count");
  items->count = count;
  ReloadData(keep_position);
}

void RecyclingList::ReloadData(bool keep_position) {
  sizes_stale_ = true;
  // With the position kept, ReadSizes still pulls it back if the new content is too short for it.
  if (!keep_position) SetScrollPosition(0);
  // Does nothing when called from within a Follow; the mark set above then waits for the next one.
  Follow();
}

void RecyclingList::RefreshShownItems() {
  views_stale_ = true;
  Follow();
}

Ref<CellView> RecyclingList::GetCellView(Ref<SceneObject> model) {
  const Ref<CellView> own = model->GetComponent<CellView>();
  // The kind under which a view is later found among the spare ones, so templates that share an
  // identifier share their views.
  const std::string kind = own && !own->CellIdentifier.empty() ? own->CellIdentifier : model->Name();
  const auto spare =
      std::ranges::find_if(spare_, [&](const auto& view) { return view && view->CellIdentifier == kind; });
  if (spare != spare_.end()) {
    // Copied out first, because erasing invalidates the iterator.
    const Ref<CellView> view = *spare;
    spare_.erase(spare);
    view->GetObject().SetActive(true);
    CellReused.Invoke(*this, *view);
    return view;
  }
  // Such a copy would put the Content, with all the views in it, inside itself.
  if (Scroll().Content->IsChildOf(model->GetTransform()))
    throw InvalidOperationError("The template '" + model->Name() + "' of the list '" + Name() + "' holds its Content");
  const Ref<SceneObject> copy = Instantiate(*model, *Scroll().Content);
  const Ref<CellView> view = own ? copy->GetComponent<CellView>() : copy->AddComponent<CellView>();
  // Written to the copy because a template without an identifier goes by its name, and the search
  // above compares only identifiers.
  view->CellIdentifier = kind;
  copy->SetActive(true);
  CellInstantiated.Invoke(*this, *view);
  return view;
}

Ref<CellView> RecyclingList::NewItem(std::string_view template_name) {
  for (const Ref<SceneObject>& model : Templates) {
    if (model && model->Name() == template_name) return GetCellView(model);
  }
  throw ArgumentError("The list '" + GetObject().Name() + "' has no template '" + std::string(template_name) + "'");
}

// A looping list can show an item in several laps at once; the one nearest the start is returned.
Ref<CellView> RecyclingList::ShownItem(int32_t data_index) const {
  const auto found =
      std::ranges::find_if(shown_, [&](const auto& view) { return view && view->DataIndex == data_index; });
  return found == shown_.end() ? nullptr : *found;
}

double RecyclingList::StartOf(int32_t cell) const {
  // Whole laps plus the start within the lap. With starts {0, 60, 140}, cell 5 is item 1 of lap 2:
  // 140 * 2 + 60 = 340. An empty list has no item count to divide by.
  return ItemCount() == 0 ? 0 : starts_.back() * (cell / ItemCount()) + starts_[cell % ItemCount()];
}

// There must be a cell.
int32_t RecyclingList::CellAt(double position) const {
  // Positions before the first or past the last cell give that cell, so an overstretched list
  // still finds one.
  const int32_t lap = std::clamp(ToInt(position / starts_.back()), 0, laps_ - 1);
  // The first start beyond the position, so the cell is the one before it. With starts {0, 60,
  // 140} and three laps, position 340 is lap 2 with 60 left; the bound is 140 at index 2, which
  // gives item 1 and cell 5.
  const auto after = std::ranges::upper_bound(starts_, position - lap * starts_.back());
  return lap * ItemCount() + std::clamp(static_cast<int32_t>(after - starts_.begin()) - 1, 0, ItemCount() - 1);
}

float RecyclingList::Reachable(double position) {
  const float end = Scroll().Content->Size()[Axis()] - ViewportSize();
  // Zero is applied last, so content shorter than the viewport, whose end is negative, rests at
  // its start.
  return Mathf::Max(Mathf::Min(static_cast<float>(position), end), 0);
}

float RecyclingList::ScrollPosition() { return Vector2::Dot(Scroll().Content->AnchoredPosition(), Forward()); }

// Its scroll rect is added with it, if need be, but a content is not.
bool RecyclingList::RequireContent() {
  if (Scroll().Content) return true;
  // The flag is set only once there is a source, so a list that gets its source late still
  // reports. After the one error, callers just see false and return.
  if (source_ && !std::exchange(reported_, true)) {
    throw InvalidOperationError("The list '" + GetObject().Path() + "' shows nothing: its ScrollRect has no Content");
  }
  return false;
}

void RecyclingList::SetScrollPosition(float position) {
  if (!RequireContent()) return;
  // A glide left running would move the content back in the next Update.
  EndGlide();
  Scroll().StopMovement();
  Scroll().Content->SetAnchoredPosition(Forward() * Reachable(position));
}

void RecyclingList::JumpTo(int32_t data_index, float offset, float seconds) {
  // Reads any stale sizes first, so that the target is worked out from the current cells.
  Follow();
  if (ItemCount() == 0) return;
  const float target =
      Reachable(StartOf(laps_ / 2 * ItemCount() + std::clamp(data_index, 0, ItemCount() - 1)) - offset);
  if (seconds > 0) return StartGlide({ScrollPosition(), target, seconds});
  SetScrollPosition(target);
  Follow();
}

void RecyclingList::Snap() {
  snap_pending_ = false;
  if (ItemCount() == 0) return;
  const float position = ScrollPosition();
  int32_t cell = CellAt(position);
  // CellAt gives the cell that covers the position; the next one wins if its start is nearer. With
  // starts 0 and 50, position 30 is 30 from the first and 20 from the second, so it snaps to the
  // second. A tie stays.
  if (cell + 1 < CellCount() && StartOf(cell + 1) - position < position - StartOf(cell)) ++cell;
  StartGlide({position, Reachable(StartOf(cell)), SnapSeconds, cell % ItemCount()});
}

void RecyclingList::StartGlide(Glide glide) {
  Scroll().StopMovement();
  // Replacing a running glide raises nothing, since the list was tweening already.
  if (!std::exchange(glide_, glide)) TweeningChanged.Invoke(*this, true);
}

void RecyclingList::EndGlide() {
  // Cleared before the event, so a glide that a handler starts is not lost.
  if (std::exchange(glide_, std::nullopt)) TweeningChanged.Invoke(*this, false);
}

void RecyclingList::Update() {
  if (!RequireContent()) return;
  ScrollRect& scroll = Scroll();
  // A snap waits for the finger to lift and the coasting to slow down, then takes over from it.
  if (snap_pending_ && !scroll.IsDragging() && std::abs(scroll.Velocity[Axis()]) < kSnapBelowSpeed) Snap();
  if (glide_) {
    glide_->elapsed += Time::UnscaledDeltaTime();
    // A copy, because EndGlide and the handlers it calls can clear or replace the member.
    const Glide glide = *glide_;
    const bool arrived = glide.elapsed >= glide.seconds;
    // Arrival is tested first, so a glide of zero seconds never divides by zero and ends exactly
    // on its target.
    const float position = arrived ? glide.to : Mathf::SmoothStep(glide.from, glide.to, glide.elapsed / glide.seconds);
    scroll.Content->SetAnchoredPosition(Forward() * position);
    if (arrived) EndGlide();
    // Glides from JumpTo carry no index and raise no Snapped.
    if (arrived && glide.snaps_to) Snapped.Invoke(*this, *glide.snaps_to);
  }
  if (Change(scrolling_, scroll.IsDragging() || scroll.Velocity != Vector2{}))
    ScrollingChanged.Invoke(*this, scrolling_);
}

void RecyclingList::OnBeginDrag(const PointerEvent& event) {
  EndGlide();
  snap_pending_ = Snapping;
  DragBegan.Invoke(*this, event);
}

void RecyclingList::OnPointerExit(const PointerEvent& event) {
  if (Scroll().IsDragging()) DragExited.Invoke(*this, event);
}

void RecyclingList::ReadSizes() {
  // Empty first, so that a failing source leaves no cell that it would be asked for.
  starts_ = {0};
  laps_ = 1;
  views_stale_ = true;
  HideTemplates();
  // Holds the source alive even if one of its own callbacks replaces it.
  const std::shared_ptr<ListDataSource> source = source_;
  const int32_t count = source ? source->GetNumberOfCells(*this) : 0;
  if (count < 0 || count > kMostItems) throw OutOfRangeError("A list cannot have " + std::to_string(count) + " cells");
  // One more than the cells, for the end of the last. Sizes 50 and 70 with spacing 10 give {0, 60,
  // 140}.
  std::vector<double> starts(count + 1);
  for (int32_t i = 0; i < count; ++i) {
    starts[i + 1] = starts[i] + Mathf::Max(source->GetCellViewSize(*this, i) + Spacing, kSmallestCell);
  }
  starts_ = std::move(starts);
  SizeContent();
  // The content may have become shorter than the old position. A drag in progress keeps its place.
  if (!Scroll().IsDragging()) Scroll().Content->SetAnchoredPosition(Forward() * Reachable(ScrollPosition()));
}

void RecyclingList::SizeContent() {
  const bool loops = Loop && ItemCount() > 0;
  const float view = Mathf::Min(ViewportSize(), kLargestFilledView);
  // Enough laps on each side of the middle one to fill the view. A view of 500 and a lap of 140
  // give 3 + 1 = 4 per side, so 9 in all; the count is always odd.
  laps_ = loops ? 2 * std::clamp(ToInt(view / starts_.back()) + 1, 1, kMostItems / ItemCount()) + 1 : 1;
  // No spacing follows the last cell.
  const float length = Mathf::Max(static_cast<float>(starts_.back() * laps_) - Spacing, 0);
  ScrollRect& scroll = Scroll();
  scroll.Horizontal = Horizontal;
  scroll.Vertical = !Horizontal;
  scroll.Content->SetShape({.anchor_min = Horizontal ? Vector2{0, 0} : Vector2{0, 1},
                            .anchor_max = Horizontal ? Vector2{0, 1} : Vector2{1, 1},
                            .pivot = {0, 1},
                            .anchored_position = Forward() * ScrollPosition(),
                            .size_delta = Horizontal ? Vector2{length, 0} : Vector2{0, length}});
}

// A callback that reloads the list only leaves its mark, which is seen the next time.
void RecyclingList::Follow() {
  if (!RequireContent()) return;
  if (std::exchange(following_, true)) return;
  // Resets the flag even if a source or handler throws; otherwise the list would never follow
  // again.
  const ScopeExit done([&] { following_ = false; });
  if (source_ && source_->Expired()) SetDataSource(nullptr);
  // The mark is cleared before the reading, so a reload asked for meanwhile is kept, and a source
  // that throws is not read again in every frame.
  if (std::exchange(sizes_stale_, false)) ReadSizes();
  if (std::exchange(views_stale_, false)) {
    for (const Ref<CellView>& view : std::exchange(shown_, {})) Recycle(view);
  }
  if (laps_ > 1) WrapAround();
  if (IsActive()) ShowCellsInSight();
  if (Change(last_position_, ScrollPosition())) Scrolled.Invoke(*this, last_position_);
}

void RecyclingList::WrapAround() {
  // The viewport may have changed its size, and with it the number of laps needed.
  SizeContent();
  // With 9 laps of 140, position 850 lies in lap 6, two past the middle lap 4. Moving back 280
  // gives 570, where the same items show.
  const int32_t laps_ahead = std::clamp(ToInt(ScrollPosition() / starts_.back()), 0, laps_ - 1) - laps_ / 2;
  if (laps_ahead == 0) return;
  const auto shift = static_cast<float>(-laps_ahead * starts_.back());
  Scroll().ShiftContent(Forward() * shift);
  // Both ends move along, so a running glide goes on without a jump.
  if (glide_)
    glide_ = Glide{glide_->from + shift, glide_->to + shift, glide_->seconds, glide_->snaps_to, glide_->elapsed};
  first_shown_ -= laps_ahead * ItemCount();
  for (int32_t i = 0; i < ShownCount(); ++i) {
    const Ref<CellView> view = shown_[i];
    if (!view) continue;
    // Not from the view's own indices, which scripts can write.
    view->CellIndex = first_shown_ + i;
    // A cell that fell before the first has no start to be placed at. ShowCellsInSight recycles it
    // next.
    if (view->CellIndex >= 0) Place(*view);
  }
}

void RecyclingList::ShowCellsInSight() {
  const float position = ScrollPosition();
  const int32_t first = CellCount() > 0 ? CellAt(position) : 0;
  // One past the last cell in sight. The small deduction leaves out a cell that starts exactly
  // where the viewport ends.
  const int32_t end = CellCount() > 0 ? CellAt(static_cast<double>(position) + ViewportSize() - 0.01) + 1 : 0;
  const auto shown_end = [&] { return first_shown_ + ShownCount(); };
  // Cells out of sight go first, so that their views are spare when new cells ask for some. After
  // a long jump this empties the list.
  while (!shown_.empty() && (first_shown_ < first || shown_end() > end)) {
    const bool front = first_shown_ < first;
    const Ref<CellView> view = front ? shown_.front() : shown_.back();
    front ? shown_.pop_front() : shown_.pop_back();
    first_shown_ += front ? 1 : 0;
    Recycle(view);
  }
  // The range starts afresh here. The loops below grow it both ways and stop once a callback marks
  // the sizes stale, leaving the rest to the next Follow.
  if (shown_.empty()) first_shown_ = first;
  while (!sizes_stale_ && first_shown_ > first) shown_.push_front(Show(--first_shown_));
  while (!sizes_stale_ && shown_end() < end) shown_.push_back(Show(shown_end()));
}

Ref<CellView> RecyclingList::Show(int32_t cell) {
  Ref<CellView> view;
  // A cell that fails is a gap, and is not asked for again in every frame.
  CatchAndLog([&] {
    // The temporary pointer keeps the source alive while its own call may replace it.
    view = std::shared_ptr(source_)->GetCellView(*this, cell % ItemCount(), cell);
    if (!view) return;
    view->DataIndex = cell % ItemCount();
    view->CellIndex = cell;
    view->Active = true;
    Place(*view);
    // Raised last, when the indices and the place are set. If a handler throws, the view is still
    // kept as shown.
    CellVisibilityChanged.Invoke(*view);
  });
  return view;
}

void RecyclingList::Place(CellView& view) {
  const auto start = static_cast<float>(StartOf(view.CellIndex));
  const int32_t item = view.CellIndex % ItemCount();
  const float size = static_cast<float>(starts_[item + 1] - starts_[item]) - Spacing;
  // Starting from the content's shape gives the view the same anchors, so it stretches across the
  // other direction.
  RectTransform::Shape shape = Scroll().Content->GetShape();
  shape.pivot = view.Box().Pivot();
  shape.size_delta[Axis()] = size;
  // Places the pivot, not the edge. In a vertical list, start 60, size 70 and pivot 0.5 give y =
  // -(60 + 35) = -95.
  shape.anchored_position = Forward() * -(start + size * (Horizontal ? shape.pivot.x : 1 - shape.pivot.y));
  view.Box().SetShape(shape);
}

void RecyclingList::Recycle(Ref<CellView> view) {
  if (view) CatchAndLog([&] { CellWillRecycle.Invoke(*view); });
  // Tested again because a handler may have destroyed the view. Gaps arrive here empty as well.
  if (!view) return;
  view->Active = false;
  spare_.push_back(view);
  view->GetObject().SetActive(false);
  if (view) CatchAndLog([&] { CellVisibilityChanged.Invoke(*view); });
}

void RecyclingList::HideTemplates() {
  for (const Ref<SceneObject>& model : Templates) {
    if (model) model->SetActive(false);
  }
}

void RecyclingList::OnEnable() {
  HideTemplates();
  // After layout the viewport has its final size, which decides the cells in sight.
  CanvasUpdates::Shared().LaidOut.Add(Bind<&RecyclingList::Follow>(this));
}

void RecyclingList::OnDisable() { CanvasUpdates::Shared().LaidOut.Remove(Bind<&RecyclingList::Follow>(this)); }

}  // namespace Engine
