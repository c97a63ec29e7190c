// LevelDataProxy: the brush and what it does to a cell.
#include <algorithm>

#include "editor/model/bus/editor_bus.h"
#include "editor/model/editor_host.h"
#include "editor/model/state/level_data_proxy.h"
#include "editor/model/tables/element_ids.h"
#include "editor/model/tables/markers.h"
#include "editor/model/tables/tables.h"

namespace Match3Editor {

using namespace Engine;
using namespace LEGlobal;

namespace {

// Stands for no single layer. The eraser carries it, and so does a paste for which no layer was
// copied; ClearFootprint then has nothing to do.
constexpr std::string_view kEraserLayer = "all";

// A missing width or height counts as 1, and so does a missing record, as with the eraser.
Vector2Int Footprint(const ItemPtr& item) {
  return item ? Vector2Int{item->width.value_or(1), item->height.value_or(1)} : Vector2Int{1, 1};
}

// The level may have lost spawns since the element was chosen or copied, or be another one.
void FitSpawn(const LevelMeta& level, const ItemPtr& item) {
  if (!item || item->id != kSpawnPointId) return;
  // The upper bound is the count itself: with three spawn configs, 3 is kept and 4 becomes 3. The
  // record is changed in place, so whoever shares it sees the new value.
  item->spawn = std::clamp(item->spawn.value_or(0), 0, static_cast<int32_t>(level.config->spawnConfigs.size()));
}

void Toast(std::string_view text) { EditorHost::Current()->ShowToast(text, kToastSeconds); }

bool ErasesAsGroup(const ItemProperty& item) {
  const ElementRow row = Tables::GetItem(item.id);
  return row && row->EraseGroup() && item.group;
}

// The elements that form paths are numbered in the order in which they are painted.
bool IsNumbered(const ItemProperty& item) {
  // An unset index compares as less than any number, so a carpet or plant without one is not
  // numbered. The other two ids count even then, which is why AdvanceBrushIndex looks for an index
  // before it adds to it.
  return (item.id == kCarpetId && item.index > 0) || (item.id == kPlantId && item.index >= 0) || item.id == 94 ||
         item.id == 102;
}

}  // namespace

// One touch of the brush. It holds the level and the brush as they were when it began, whatever the handlers of its
// notifications do.
class LevelDataProxy::Touch {
 public:
  Touch(LevelDataProxy& proxy, const PaintArgs& cell)
      : proxy_(proxy),
        level_(proxy.RequireLevel()),
        brush_(proxy.PresentBrush()),
        copied_(brush_.id == COPY_ID ? proxy.copied_.value_or(CopiedCell()) : CopiedCell()),
        x_(cell.X),
        y_(cell.Y),
        page_(cell.PageIndex) {
    // Layers locked or hidden since the copy was made drop out of this touch only; the proxy's
    // copied cell keeps them.
    copied_.erase_if([&](const auto& entry) { return !proxy.IsEditable(entry.first); });
    for (const ItemPtr& item : {brush_.property, copied_.GetOr(LAYER_SPAWN_POINT)}) FitSpawn(*level_, item);
  }

  void Apply() {
    // Asked before anything is cleared, because ClearFootprint empties the very layer that is
    // compared, and an equal element would no longer be found.
    const bool erases = proxy_.Same0(x_, y_, brush_.layer, brush_.property, page_);
    ClearFootprint();
    ClearOwners();
    // Has to come before the painting below, or it would take away the marker that has just been
    // put on the cell.
    if (RemovesThisCell()) ClearRemovedCell();

    if (brush_.id == COPY_ID) {
      Paste();
    } else if (brush_.id == ERASER_ID) {
      Erase();
    } else if (erases) {
      Clear(x_, y_, brush_.layer, brush_.id, brush_.property);
    } else {
      level_->Set(x_, y_, brush_.layer, brush_.property, page_);
      NotifyAdd({x_, y_, brush_.layer, brush_.id, brush_.property, page_});
      // Comes last, as it gives the proxy another brush. This touch goes on with its own.
      proxy_.AdvanceBrushIndex();
    }
  }

 private:
  std::vector<std::string> Layers() const { return level_->Page(page_).layerDataRuntime.Keys(); }

  void Clear(int32_t x, int32_t y, std::string_view layer, int32_t id, ItemPtr property = nullptr) const {
    level_->Set(x, y, layer, nullptr, page_);
    NotifyDel({x, y, std::string(layer), id, std::move(property), page_});
  }

  // Column by column, as far as the box lies on the page.
  template <class Visit>
  void ForEachCell(Vector2Int box, Visit visit) const {
    // The box is cut at the page's edge: 2 cells wide at column 8 of 9, it covers one column.
    // ValidPosition measures the brush's record and not a copied element, so a pasted one may
    // reach further than the page.
    const int32_t width = std::min(box.x, level_->Page(page_).Columns() - x_);
    const int32_t height = std::min(box.y, level_->Page(page_).Rows() - y_);
    for (int32_t column = 0; column < width; ++column) {
      for (int32_t row = 0; row < height; ++row) visit(x_ + column, y_ + row);
    }
  }

  // Whatever is painted on a removed cell brings it back, but for a drop exit, which may stand there.
  void ClearFootprint() const {
    if (brush_.layer == LAYER_DROP_EXIT || brush_.layer == kEraserLayer) return;
    for (std::string_view layer : {std::string_view(brush_.layer), LAYER_DELETE_GRID, LAYER_PIPE_GRID}) {
      // A page without a layer for removed cells has nothing to bring back there, so neither a
      // change nor a notification is made for it.
      if (RemovesCell(MarkerOfLayer(layer)) && !level_->Page(page_).layerDataRuntime.contains(layer)) continue;
      ForEachCell(Footprint(brush_.property), [&](int32_t x, int32_t y) { Clear(x, y, layer, brush_.id); });
    }
  }

  // An element that covers several cells goes as a whole when one of them is needed.
  void ClearOwners() const {
    const bool paints_elements = brush_.layer == LAYER_ELEMENTS;
    if (!proxy_.IsEditable(LAYER_ELEMENTS)) return;
    if (!paints_elements && brush_.id != ERASER_ID && !RemovesCell(brush_.id)) return;

    const bool pastes = brush_.id == COPY_ID && paints_elements;
    // A paste needs room for the copied element, not for the record that the copy brush still
    // carries.
    const Vector2Int box = Footprint(pastes ? copied_.GetOr(LAYER_ELEMENTS) : brush_.property);
    ForEachCell(box.x <= 1 && box.y <= 1 ? Vector2Int{1, 1} : box, [&](int32_t x, int32_t y) {
      // The owner may start outside the box: a 2 by 2 element at (3, 3) also covers (4, 4). It is
      // therefore cleared at its own x and y. The eraser goes through EraseElement, so that a
      // group goes as a whole.
      const ItemPtr owner = level_->GetOwnerBox(x, y, page_);
      if (!owner) return;
      if (brush_.id == ERASER_ID) return EraseElement(*owner, LAYER_ELEMENTS);
      Clear(owner->x, owner->y, LAYER_ELEMENTS, brush_.id);
    });
  }

  bool RemovesThisCell() const {
    return RemovesCell(brush_.id) || copied_.GetOr(LAYER_DELETE_GRID) || copied_.GetOr(LAYER_PIPE_GRID);
  }

  // Locked and hidden layers too: nothing can stand on a cell that is not there.
  void ClearRemovedCell() const {
    for (const std::string& layer : Layers()) {
      if (layer != LAYER_DROP_EXIT) Clear(x_, y_, layer, brush_.id, brush_.property);
    }
  }

  void Paste() const {
    // All layers are written before the first notification, so its handlers find the whole cell in
    // place. A copied layer without an item empties that layer here.
    for (const auto& [layer, item] : copied_) level_->Set(x_, y_, layer, item, page_);
    for (const auto& [layer, item] : copied_) {
      item ? NotifyAdd({x_, y_, layer, item->id, item, page_}) : NotifyDel({x_, y_, layer, ERASER_ID, nullptr, page_});
    }
  }

  void Erase() const {
    for (const std::string& layer : Layers()) {
      const ItemPtr item = level_->Get(x_, y_, layer, page_);
      if (item && proxy_.IsEditable(layer)) EraseElement(*item, layer);
    }
  }

  // The callers hold a pointer to the item, so the reference stays valid while the element is
  // taken off the board.
  void EraseElement(const ItemProperty& item, std::string_view layer) const {
    if (!ErasesAsGroup(item)) return Clear(item.x, item.y, layer, ERASER_ID);
    for (Vector2Int cell : level_->Query(layer, item.id, *item.group, page_)) Clear(cell.x, cell.y, layer, ERASER_ID);
  }

  LevelDataProxy& proxy_;
  const LevelPtr level_;
  const Brush brush_;
  // Declared after brush_, because its initial value depends on the brush's id and members are
  // initialised in this order.
  CopiedCell copied_;
  const int32_t x_, y_, page_;
};

// A paste paints the layers that were copied, whatever the brush before it painted.
LevelDataProxy::Brush LevelDataProxy::PresentBrush() const {
  Brush brush = brush_;
  if (brush.id != COPY_ID || !copied_) return brush;
  brush.layer = copied_->empty() ? kEraserLayer : copied_->begin()->first;
  // Elements win over the first copied layer, so that ClearOwners makes room for them, and Paint
  // refuses the whole paste when their layer is locked or hidden.
  if (copied_->contains(LAYER_ELEMENTS)) brush.layer = LAYER_ELEMENTS;
  return brush;
}

void LevelDataProxy::SetPaintElement(ItemPtr property) {
  const int32_t id = Deref(property, "the brush").id;
  const LayerRow layer = Tables::GetLayerByElement(id);
  // Raised before brush_ is touched, so the former brush stays in use.
  if (!layer) throw ArgumentError(Format("element {0} has no layer to be painted on", id));
  if (id == kSpawnPointId) FitSpawn(*RequireLevel(), property);
  brush_ = {id, layer->name, property, property};
  EditorBus::Notify(Notifications::SetElement, property);
}

void LevelDataProxy::SetEraser() {
  brush_ = {ERASER_ID, std::string(kEraserLayer), nullptr};
  EditorBus::Notify(Notifications::SetElement);
}

// Layer and record stay as they were. Without a copied cell, IsAboutToCopy holds and the next
// Paint copies.
void LevelDataProxy::SetCopy() {
  copied_.reset();
  brush_.id = COPY_ID;
}

void LevelDataProxy::AnnounceBrush() const {
  const bool copies = brush_.id == COPY_ID;
  if (copies && copied_) return EditorBus::Notify(Notifications::CopyCell, *copied_);
  if (copies || !brush_.property) return EditorBus::Notify(Notifications::CloseDetail);
  EditorBus::Notify(Notifications::SetElement, brush_.property);
}

void LevelDataProxy::ResetDefaultProperty() { brush_.property = Tables::GetItemDefaultProperty(brush_.id); }

void LevelDataProxy::SetLayerLock(std::string_view layer, bool is_lock) {
  if (is_lock) {
    locked_.Add(layer);
  } else {
    locked_.erase(layer);
  }
}

void LevelDataProxy::SetLayerVisible(std::string_view layer, bool is_visible) {
  if (is_visible) {
    hidden_.erase(layer);
  } else {
    hidden_.Add(layer);
  }
  EditorBus::Notify(Notifications::ToggleLayer, LayerSwitch(layer, is_visible));
}

void LevelDataProxy::OnLevelConfigChange() {
  changed_ = true;
  EditorBus::Notify(Notifications::LevelConfigChanged);
}

bool LevelDataProxy::ValidPosition(int32_t x, int32_t y, int32_t page_index) const {
  const LevelPtr level = RequireLevel();
  if (page_index < 0 || page_index >= level->PageCount()) return false;
  const PageItem& page = level->Page(page_index);
  const Vector2Int box = Footprint(brush_.property);
  // Subtracting from the page's size cannot overflow, as x and y are known to lie on the page by
  // then. On 9 columns a brush 2 wide fits at x = 7 but not at x = 8.
  return x >= 0 && y >= 0 && x < page.Columns() && y < page.Rows() && box.x <= page.Columns() - x &&
         box.y <= page.Rows() - y;
}

void LevelDataProxy::CopyCell(int32_t x, int32_t y, int32_t page_index) {
  const LevelPtr level = RequireLevel();
  const std::vector<std::string> layers = level->Page(page_index).layerDataRuntime.Keys();
  // Set even if no layer can be copied: an empty cell still counts as copied, and the next click
  // pastes.
  CopiedCell& cell = copied_.emplace();
  for (const std::string& layer : layers) {
    if (!IsEditable(layer)) continue;
    const ItemPtr item = level->Get(x, y, layer, page_index);
    // A clone, so later edits of the source do not reach the copy. Empty layers are kept as null
    // and will empty the target.
    cell[layer] = item ? item->Clone() : nullptr;
  }
  EditorBus::Notify(Notifications::CopyCell, cell);
  Toast(Format("Copy {0} layer!", layers.size()));
}

void LevelDataProxy::Paint(const PaintArgs& cell) {
  if (!ValidPosition(cell.X, cell.Y, cell.PageIndex)) return;
  // Comes before the checks for locked and hidden layers, which CopyCell leaves out by itself.
  if (IsAboutToCopy()) return CopyCell(cell.X, cell.Y, cell.PageIndex);
  const std::string layer = PresentBrush().layer;
  if (locked_.contains(layer)) return Toast("Layer[" + layer + "] has been locked!");
  if (hidden_.contains(layer)) return Toast("Layer[" + layer + "] is not available!");
  // First, so that an edit is saved even if a view fails to draw it.
  changed_ = unrecorded_ = true;
  Touch(*this, cell).Apply();
}

void LevelDataProxy::OnPaintOne(const PaintArgs& cell) {
  Paint(cell);
  RecordPainting();
}

void LevelDataProxy::WriteToData(int32_t x, int32_t y, int32_t page_index) {
  if (brush_.id == COPY_ID) {
    for (const auto& [layer, item] : Deref(copied_, "the copied cell")) Write0(x, y, layer, item, page_index);
  } else if (brush_.id == ERASER_ID) {
    for (const std::string& layer : RequireLevel()->Page(page_index).layerDataRuntime.Keys()) {
      if (IsEditable(layer)) Write0(x, y, layer, nullptr, page_index);
    }
  } else {
    Write0(x, y, brush_.layer, brush_.property, page_index);
  }
}

void LevelDataProxy::Write0(int32_t x, int32_t y, std::string_view layer, const ItemPtr& property, int32_t page_index) {
  RequireLevel()->Set(x, y, layer, property, page_index);
}

bool LevelDataProxy::Same0(int32_t x, int32_t y, std::string_view layer, const ItemPtr& property,
                           int32_t page_index) const {
  // The eraser has no record, so the order of these conditions also keeps a null from being
  // dereferenced.
  return erase_by_same_element_ && property && property->id != kDeleteGridId &&
         RequireLevel()->Same(x, y, layer, *property, page_index);
}

void LevelDataProxy::NotifyAdd(UpdateElementArgs change) {
  EditorBus::Notify(Notifications::AddElement, std::move(change));
}

void LevelDataProxy::NotifyDel(UpdateElementArgs change) {
  EditorBus::Notify(Notifications::DelElement, std::move(change));
}

void LevelDataProxy::AdvanceBrushIndex() {
  if (!brush_.property || !IsNumbered(*brush_.property)) return;
  const ItemPtr next = brush_.property->Clone();
  if (next->index) next->index = SaturatingAdd(*next->index, 1);
  // Successive elements share one Numbering: painting 3, 4 and 5 leaves `before` at 3 and `after`
  // at 6. A brush that is no longer equal to `after` was changed in between, and a new range
  // starts from it.
  if (!numbering_.after || !numbering_.after->Equals(*brush_.property)) numbering_.before = brush_.property->Clone();
  numbering_.after = next->Clone();
  TakeNumbered(next);
}

void LevelDataProxy::TakeNumbered(const ItemPtr& brush) {
  // SetPaintElement makes its argument the picked record too, so the designer's original is put
  // back afterwards; RestartPath needs it.
  const ItemPtr picked = brush_.picked;
  SetPaintElement(brush);
  brush_.picked = picked;
  EditorBus::Notify(Notifications::CloseDetail);
}

void LevelDataProxy::RestartPath() {
  if (!brush_.picked || brush_.picked == brush_.property) return;
  // With 1 picked and the brush at 5, this notes 5 before and 1 after. The next element painted
  // finds the brush equal to `after`, so 5 stays as `before` and `after` becomes 2.
  numbering_ = {brush_.property->Clone(), brush_.picked->Clone()};
  brush_.property = brush_.picked;
}

void LevelDataProxy::Renumber(const ItemPtr& from, const ItemPtr& to) {
  // A brush that was changed or swapped since is left alone, the copy brush included, as its id
  // differs. The clone keeps the caller's record apart from the brush.
  if (from && brush_.id == from->id && brush_.property->Equals(*from)) TakeNumbered(to->Clone());
}

}  // namespace Match3Editor
