/*
 * Keeps an index into a list of options, mirrors the chosen one in a caption, and opens a list to
 * choose from. Show puts a full-size blocker under the root canvas, clones the template, fills the
 * clone with one toggle per option, activates it and fits it to the screen. A change of an item's
 * toggle leads to Choose, a click on the blocker to Hide. The handle to the clone doubles as the
 * expanded state, so Hide clears it together with the blocker's.
 */
#include "platform/ui/controls/dropdown.h"

#include <algorithm>

#include "platform/ui/canvas.h"
#include "platform/ui/controls/scroll_rect.h"
#include "platform/ui/controls/toggle.h"
#include "platform/ui/events/event_trigger.h"
#include "platform/ui/hierarchy.h"
#include "platform/ui/layout/layout_element.h"
#include "platform/ui/layout/layout_rebuilder.h"

namespace Engine {
namespace {

// The blocker sorts one lower, at 29999: under the list, but over canvases of the same layer with
// smaller orders.
constexpr int32_t kListSortingOrder = 30000;

// Sorts `object` at `order` in the layer of `canvas`.
void Lift(SceneObject& object, Canvas& canvas, int32_t order) {
  const Ref<Canvas> own = object.AddComponent<Canvas>();
  own->OverrideSorting = true;
  // A canvas that does not sort itself is drawn in its root's layer, so the layer is taken from
  // there.
  own->SortingLayerID = (canvas.SortsItself() ? canvas : canvas.RootCanvas()).SortingLayerID;
  own->SortingOrder = order;
  // Keeps a layout group on the parent from placing the object among its children.
  object.AddComponent<LayoutElement>()->SetIgnoreLayout(true);
}

}  // namespace

void Dropdown::SetOptions(std::vector<std::string> options) {
  Hide();
  options_ = std::move(options);
  // An emptied list resets the index to 0. Otherwise the old index is clamped: 4 becomes 2 when
  // three options remain.
  SetValueWithoutNotify(options_.empty() ? 0 : value_);
}

void Dropdown::AddOptions(const std::vector<std::string>& options) {
  std::vector<std::string> all = options_;
  all.insert(all.end(), options.begin(), options.end());
  SetOptions(std::move(all));
}

void Dropdown::SetValue(int32_t index) {
  const int32_t before = value_;
  SetValueWithoutNotify(index);
  // Compares after clamping, so asking for index 9 of three options while 2 is chosen raises
  // nothing.
  if (value_ != before && !options_.empty()) OnValueChanged.Invoke(value_);
}

void Dropdown::SetValueWithoutNotify(int32_t index) {
  // With no options yet the index waits for them.
  value_ = std::clamp(index, 0, options_.empty() ? INT32_MAX : static_cast<int32_t>(options_.size()) - 1);
  if (caption_) caption_->SetText(SelectedText());
}

std::string Dropdown::SelectedText() const { return options_.empty() ? "" : options_[value_]; }

void Dropdown::SetCaptionText(Ref<TextGraphic> caption) {
  caption_ = caption;
  SetValueWithoutNotify(value_);
}

void Dropdown::OnPointerClick(const PointerEvent& event) {
  if (Accepts(event)) Show();
}

void Dropdown::Show() {
  Canvas* canvas = Box().NearestCanvas();
  if (!IsUsable() || IsExpanded() || !canvas || options_.empty()) return;
  // The template is inactive, hence the search with `true`. Checked before anything is created, so
  // a throw leaves the dropdown closed.
  if (!Template || !Template->GetComponentInChildren<Toggle>(true)) {
    throw InvalidOperationError("The dropdown '" + GetObject().Name() + "' needs a template with a toggle in it");
  }
  AddBlocker(*canvas);
  list_ = Instantiate(Template->GetObject(), Template->Parent());
  list_->SetName("List");
  Lift(*list_, *canvas, kListSortingOrder);
  // Filled while the clone is still inactive; FitList comes after activation because its search
  // for the scroll rect leaves out inactive objects.
  RectTransform& items = FillList();
  list_->SetActive(true);
  FitList(items, canvas->RootCanvas());
  Select();
}

RectTransform& Dropdown::FillList() {
  // The model is the toggle inside the clone, so the template itself stays unchanged.
  SceneObject& model = list_->GetComponentInChildren<Toggle>(true)->GetObject();
  RectTransform& items = Deref(RectTransform::Of(model).ParentBox(), "the parent of the dropdown's item");
  for (int32_t index = 0; const std::string& option : options_) {
    const Ref<SceneObject> item = Instantiate(model, items);
    item->SetName(option);
    if (const auto label = item->GetComponentInChildren<TextGraphic>(true)) label->SetText(option);
    const Ref<Toggle> toggle = item->GetComponent<Toggle>();
    // Set silently and before the listener is added, or filling the list would already choose an
    // option. The listener ignores the new state, so switching off the current option also closes
    // the list.
    toggle->SetIsOnWithoutNotify(index == value_);
    toggle->OnValueChanged.Add(Guarded(this, [this, index](bool) { Choose(index); }));
    ++index;
  }
  model.SetActive(false);
  return items;
}

void Dropdown::FitList(RectTransform& items, Canvas& root) {
  RectTransform& list = RectTransform::Of(*list_);
  // The sizes read below must be those of the new items, so the layout cannot wait for the next
  // frame.
  LayoutRebuilder::ForceRebuildLayoutImmediate(items);
  const Ref<ScrollRect> scroll = list.GetComponentInChildren<ScrollRect>();
  const float spare = (scroll ? scroll->ViewRect() : list).Size().y - items.Size().y;
  // With a view 200 high and items of 120, 80 are spare, and a list 220 high shrinks to 140.
  if (spare > 0) list.SetSizeWithCurrentAnchors(1, list.Size().y - spare);
  // Scrolls to the chosen option, where 1 is the top: the second of five gives 1 - 1/4 = 0.75.
  if (scroll && spare < 0)
    scroll->SetVerticalNormalizedPosition(1 - Mathf::InverseLerp(0, options_.size() - 1, value_));

  const Rect room = root.Box().WorldRect();
  const float below = list.WorldRect().y - room.y;
  // Stays below if the list fits, or if there is less room above the control than beneath it.
  if (below >= 0 || room.YMax() - Box().WorldRect().YMax() < Box().WorldRect().y - room.y) return;
  const RectTransform::Shape down = list.GetShape();
  RectTransform::Shape up = down;
  // Mirrors the shape vertically. The new minimum comes from the old maximum, which keeps the two
  // in order: anchors at 0 with pivot 1 become anchors at 1 with pivot 0.
  up.anchor_min.y = 1 - down.anchor_max.y;
  up.anchor_max.y = 1 - down.anchor_min.y;
  up.pivot.y = 1 - down.pivot.y;
  up.anchored_position.y = -down.anchored_position.y;
  list.SetShape(up);
}

void Dropdown::AddBlocker(Canvas& canvas) {
  RectTransform& box = RectTransform::Create("Blocker", canvas.RootCanvas().Box());
  box.Stretch();
  blocker_ = box.GetObject();
  Lift(*blocker_, canvas, kListSortingOrder - 1);
  blocker_->AddComponent<Graphic>()->Renderer().Tint = Color::Clear();
  blocker_->AddComponent<EventTrigger>()->PointerClick.Add(Guarded(this, [this](PointerEvent) { Hide(); }));
}

void Dropdown::Choose(int32_t index) {
  // Closed before the value changes, so listeners find the list gone and may open it again.
  Hide();
  Select();
  SetValue(index);
}

void Dropdown::Hide() {
  for (Ref<SceneObject>* part : {&list_, &blocker_}) {
    // The member is cleared first, so a Hide reached through SetActive or Destroy finds nothing
    // left to do.
    const Ref<SceneObject> object = std::exchange(*part, nullptr);
    if (!object) continue;
    object->SetActive(false);
    Destroy(object);
  }
}

void Dropdown::OnCreate() {
  Selectable::OnCreate();
  // A scene file may have given the caption a text of its own after the options were set.
  if (!options_.empty()) SetValueWithoutNotify(value_);
}

void Dropdown::OnDisable() {
  // The list and the blocker hang under other parents and would otherwise outlast the disabled
  // control.
  Hide();
  Selectable::OnDisable();
}

}  // namespace Engine
