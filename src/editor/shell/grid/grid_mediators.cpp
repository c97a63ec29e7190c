/*
 * Pointer events from a page's emitter go out here as paint commands, and the model's
 * notifications come back as drawing calls on the view. A change of one cell is patched in place,
 * while a loaded level, an undo or a redo makes the view draw a fresh snapshot of the level. The
 * preview's mediator takes the same snapshot but binds no commands.
 */
#include "editor/shell/grid/grid_mediators.h"

#include "editor/model/state/editing_commands.h"
#include "editor/model/state/level_data_proxy.h"
#include "editor/model/tables/tables.h"
#include "platform/base/log.h"

namespace Match3Editor {

using namespace Engine;

namespace {

GridSyncData SnapshotOf(const Notification& note) {
  return GridSyncData::FromLevelMeta(Deref(note.Body<LevelPtr>(), "the level"));
}

// Each gesture has two lines: the page's and the mediator's.
void Trace(std::string_view line) {
  Log::Info(line);
  Log::Info(line);
}

}  // namespace

// The handlers keep a copy of the page's index, so EditorInitialize must have numbered the page
// first. Bound earlier, they would send the default index 0 with the paint commands.
void GridViewMediator::BindPageEvent(GridPage& page) {
  if (!page.gridEventEmitter) return;
  GridEventEmitter& events = *page.gridEventEmitter;
  const int32_t index = page.PageIndex();
  events.PointerClick.Add([index](Vector2Int cell) {
    Trace(Format("/> pointer click at [{0},{1}]", cell.x, cell.y));
    EditorBus::Notify<PaintOneCommand>(PaintArgs{cell.x, cell.y, index});
  });
  events.DragBegin.Add([](Vector2Int) {
    Trace("/> OnDragBegin ");
    EditorBus::Notify<BatchPaintBeginCommand>();
  });
  events.Dragging.Add([index](Vector2Int cell) {
    Trace("/> OnDragging ");
    EditorBus::Notify<BatchPaintStepCommand>(PaintArgs{cell.x, cell.y, index});
  });
  events.DragEnded.Add([] {
    Trace("/> OnDragEnded ");
    EditorBus::Notify<BatchPaintEndedCommand>();
  });
  // The marker follows the pointer without the bus, since it changes nothing in the level.
  events.Moving.Add(Bind<&GridPage::SetPointer>(&page));
}

std::vector<std::string_view> GridViewMediator::NotificationInterests() const {
  using namespace Notifications;
  return {AddElement, DelElement, LevelDataLoaded, EditingUnDo, EditingReDo, ToggleLayer, JumpToPage, ToggleCoordinate};
}

void GridViewMediator::HandleNotification(const Notification& note) {
  using namespace Notifications;
  const std::string& name = note.Name();
  if (name == AddElement || name == DelElement) {
    PatchCell(note);
  } else if (name == ToggleLayer) {
    const auto& [layer, visible] = note.Body<LayerSwitch>();
    Log::Info(Format("/> toggly layer ({0}, {1})", layer, visible));
    view_->ToggleLayer(layer, visible);
  } else if (name == JumpToPage) {
    const auto [page, page_count] = note.Body<IntPair>();
    view_->JumpToPage(page, page_count);
  } else if (name == ToggleCoordinate) {
    view_->ToggleCoordinate(note.Body<bool>());
  } else {
    // A loaded level, an undo and a redo end here, and their body must be the level. An interest
    // with another body needs a branch of its own above.
    view_->Sync(SnapshotOf(note));
    // The proxy's list outlives the pages. The coordinates need no such step, because GridView
    // puts them back itself.
    for (const std::string& layer : LevelDataProxy::Get()->HiddenLayers()) view_->ToggleLayer(layer, false);
  }
}

void GridViewMediator::PatchCell(const Notification& note) const {
  if (!note.BodyIs<UpdateElementArgs>()) {
    throw InvalidCastError(Format("!> ConvertBody {0} to {1}", note.BodyTypeName(), ClassName<UpdateElementArgs>()));
  }
  const auto& [x, y, layer, element_id, property, page] = note.Body<UpdateElementArgs>();
  if (note.Name() == Notifications::AddElement) {
    view_->AddElement(layer, x, y, Deref(property, "the added element"), page);
  } else {
    view_->DelElement(layer, x, y, page);
  }
  // The neighbours come last, after the cell's own view has been replaced or removed.
  view_->TryRefreshAround(layer, x, y, Tables::GetElementNameById(element_id), page);
}

void GridPreviewMediator::HandleNotification(const Notification& note) { view_->Sync(SnapshotOf(note)); }

}  // namespace Match3Editor
