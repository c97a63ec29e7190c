/*
 * Draws a page as one container for each layer, with a grid of views that finds the view of a
 * cell. EditorInitialize makes the containers as copies of metaLayer, and Sync then empties them,
 * sets the size and fills them from the snapshot. Later edits go through AddElement and DelElement
 * for one cell, followed by TryRefreshAround for its neighbours. The view grids and gridConverter
 * get their size in Resize, so it has to run before anything is placed.
 */
#include "editor/shell/grid/grid_page.h"

#include "editor/model/state/level_data_proxy.h"
#include "editor/model/tables/element_ids.h"
#include "editor/model/tables/tables.h"
#include "editor/shell/view_objects.h"
#include "platform/motion/tween/tween_engine.h"

namespace Match3Editor {

using namespace Engine;

namespace {

constexpr float kRulerThickness = 100;

struct Side {
  std::string_view name;
  Vector2Int step;
};
// Rows count downwards, so the Bottom neighbour of (3,4) is (3,5). The names must match the
// children of wallTemplate, where ShowWall looks them up.
constexpr Side kSides[] = {{"Bottom", {0, 1}}, {"Top", {0, -1}}, {"Right", {1, 0}}, {"Left", {-1, 0}}};

// With a count of 3 and five children, the first three are shown and the last two hidden. A count
// above the number of children shows them all.
void ShowFirstChildren(SceneObject& parent, int32_t count) {
  for (const Ref<Transform> child : parent.GetTransform().Children()) SetShown(child, count-- > 0);
}

}  // namespace

void GridPage::EditorInitialize(int32_t index) {
  page_index_ = index;
  pageText->SetText(Format("page {0}", index));
  for (const std::string& name : Tables::LayerNameList()) layers_.try_emplace(name, Layer{AddContainer(name)});
  if (wallTemplate) walls_ = AddContainer("wall");
  // Hidden only after the containers have been copied from it.
  metaLayer->SetActive(false);
  if (Pointer) BlinkPointer();
}

Ref<Transform> GridPage::AddContainer(std::string name) const {
  const Ref<SceneObject> container = ActiveCopy(metaLayer, metaLayer->GetTransform().Parent());
  container->SetName(std::move(name));
  return container->GetTransform();
}

// One round takes 0.15 + 0.2 + 0.05 + 0.4 = 0.8 seconds: the marker dims to 0.7, waits, returns to
// full and waits again.
void GridPage::BlinkPointer() const {
  TweenEngine& tweens = TweenEngine::A();
  tweens.NewSequence()
      .Append(tweens.Fade(Ref<Graphic>(Pointer), 0.7f, 0.15f))
      .AppendInterval(0.2f)
      .Append(tweens.Fade(Ref<Graphic>(Pointer), 1, 0.05f))
      .AppendInterval(0.4f)
      .SetLoops(-1)
      .SetTarget(Pointer);
}

void GridPage::Sync(const GridSyncData& data) {
  // Must come before Resize, which replaces the view grids when the size changes and with them the
  // record of which view stands in which cell.
  Cleanup();
  const GridSyncDataItem& page = At(data.Pages, page_index_);
  Resize(page.Width, page.Height);
  for (const auto& [name, cells] : page.Matrix) {
    Layer* layer = layers_.TryGet(name);
    if (!layer) continue;
    cells.ForEachFilled([&](int32_t x, int32_t y, const ItemPtr& item) {
      // The matrix may reach beyond the page's Width and Height. Such cells have no place in the
      // view grid and are skipped.
      if (!layer->views.Contains(x, y)) return;
      if (walls_ && name == LEGlobal::LAYER_DELETE_GRID) ShowWall(cells, x, y);
      ShowElement(*layer, x, y, *item, &data);
    });
  }
}

void GridPage::Cleanup() {
  for (const auto& [name, layer] : layers_) DestroyChildren(*layer.container);
  if (walls_) DestroyChildren(*walls_);
}

void GridPage::Resize(int32_t w, int32_t h) {
  if (CheckGridSize(w, h) > 0 && tiledImage) {
    // The tile and the marker are made for the cells of the largest board.
    const float cells =
        std::max(static_cast<float>(w) / LEGlobal::GRID_WIDTH, static_cast<float>(h) / LEGlobal::GRID_HEIGHT);
    // A board with half the largest width and a quarter of the largest height gives max(0.5, 0.25)
    // = 0.5, and the marker is then drawn at twice its own size.
    tiledImage->SetPixelsPerUnitMultiplier(cells);
    if (Pointer) Pointer->GetTransform().SetLocalScale({1 / cells, 1 / cells, 1});
  }
  // With an unchanged size the view grids, rulers and labels are kept, which spares a redraw the
  // work of making the labels again.
  if (std::exchange(size_, {w, h}) == Vector2Int{w, h}) return;
  for (auto& [name, layer] : layers_) layer.views = Grid<Ref<GridItem>>(w, h);
  gridConverter->ResetSize(w, h);
  if (rulerX) BuildRulers();
  if (cordContainer) BuildCoordinates();
}

void GridPage::BuildRulers() const {
  const Vector2 area = gridConverter->Box().Size();
  BoxOf(rulerX).SetSizeDelta({area.x, kRulerThickness});
  BoxOf(rulerY).SetSizeDelta({kRulerThickness, area.y});
  // The ruler's marks are already children of the template, enough or not for the board, and are
  // only switched on and off here.
  ShowFirstChildren(*rulerX, size_.x);
  ShowFirstChildren(*rulerY, size_.y);
}

void GridPage::BuildCoordinates() const {
  DestroyChildren(cordContainer->GetTransform());
  for (int32_t x = 0; x < size_.x; ++x) {
    for (int32_t y = 0; y < size_.y; ++y) {
      const Ref<SceneObject> label = ActiveCopy(cordItemTemplate, cordContainer->GetTransform());
      // Labels count from 1, so cell (0,0) reads "(1,1)".
      label->GetComponentInChildren<TextGraphic>()->SetText(Format("({0},{1})", x + 1, y + 1));
      // Offsets down the page are negative, so row -1 yields the height of one cell as a positive
      // number.
      BoxOf(label).SetSizeDelta(gridConverter->Grid2LeftTopPoint(1, -1));
      Place(BoxOf(label), x, y);
    }
  }
}

void GridPage::Place(RectTransform& view, int32_t x, int32_t y) const {
  RectTransform::Shape shape = view.GetShape();
  // Anchors and pivot all go to the top left corner, the point from which gridConverter measures.
  // With others the same offset would land elsewhere.
  shape.anchor_min = shape.anchor_max = shape.pivot = {0, 1};
  shape.anchored_position = gridConverter->Grid2LeftTopPoint(x, y);
  view.SetShape(shape);
}

void GridPage::FitToCell(RectTransform& view) const {
  // The smaller ratio keeps the proportions and lets the whole view fit. In a cell of 80 by 80, a
  // view of 100 by 160 gets min(0.8, 0.5) = 0.5 and covers 50 by 80. CellH is negative, hence the
  // sign.
  const float scale = std::min(gridConverter->CellW() / view.Size().x, -gridConverter->CellH() / view.Size().y);
  view.SetLocalScale({scale, scale, 1});
}

void GridPage::ShowElement(Layer& layer, int32_t x, int32_t y, const ItemProperty& property,
                           const GridSyncData* data) const {
  const Ref<GridItem> view = layer.views.At(x, y) = ActiveCopy(GridTemplate, layer.container);
  view->GetObject().SetName(std::to_string(property.id));
  view->Reset();
  view->EnableToggle(false);
  // The view gets a clone and so does not share the level's own record.
  view->SetProperty(property.Clone());
  Place(BoxOf(view), x, y);
  // An element of 2 by 3 is stretched over two cell widths and three cell heights. If either
  // measure is missing, it is scaled to fit a single cell.
  if (property.width && property.height) {
    BoxOf(view).SetSizeDelta(gridConverter->Grid2LeftTopPoint(*property.width, *property.height) * Vector2{1, -1});
  } else {
    FitToCell(BoxOf(view));
  }
  Assemble(*view, x, y, data);
}

void GridPage::Assemble(GridItem& view, int32_t x, int32_t y, const GridSyncData* data) const {
  // The row goes before the column here, and the cell's height is turned positive.
  view.AssemblyGraphics(gridConverter->CellW(), -gridConverter->CellH(), y, x, data, gridConverter, page_index_);
}

// A side is drawn where the removed cell meets one that is kept, and so never along the board's edge.
void GridPage::ShowWall(const Grid<ItemPtr>& removed, int32_t x, int32_t y) const {
  const Ref<SceneObject> wall = ActiveCopy(wallTemplate, walls_);
  for (const auto& [name, step] : kSides) {
    // Between two removed cells that touch, neither draws a side. The bounds are tested first
    // because At needs a cell inside the grid.
    const bool meets_board = removed.Contains(x + step.x, y + step.y) && !removed.At(x + step.x, y + step.y);
    SetShown(wall->GetTransform().Find(name), meets_board);
  }
  Place(BoxOf(wall), x, y);
  FitToCell(BoxOf(wall));
}

void GridPage::AddElement(std::string_view layer, int32_t x, int32_t y, const ItemProperty& property) {
  if (!gridConverter->ValidGrid(x, y) || !layers_.contains(layer)) return;
  // The old view goes first, so that a cell never holds two views of one layer.
  DelElement(layer, x, y);
  ShowElement(layers_.at(layer), x, y, property, nullptr);
}

void GridPage::DelElement(std::string_view layer, int32_t x, int32_t y) {
  if (!layers_.contains(layer)) return;
  if (const Ref<GridItem> view = layers_.at(layer).views.At(x, y)) DestroyImmediate(view->GetObject());
}

void GridPage::TryRefreshAround(std::string_view layer, int32_t x, int32_t y, std::string_view element_type) {
  // Zero stands for a type that joins with nothing. A changed CarpetSpawner affects neighbours
  // with the carpet's id, and a changed Plant those with the plant's.
  const int32_t joining = element_type == "CarpetSpawner" ? kCarpetId : element_type == "Plant" ? kPlantId : 0;
  if (joining == 0 || !layers_.contains(layer)) return;
  const LevelPtr level = LevelDataProxy::Get()->RequireLevel();
  for (const auto& [name, step] : kSides) {
    const Vector2Int cell{x + step.x, y + step.y};
    // The ids are read from the open level and the views from this page, so the page must already
    // show what the level holds around the cell.
    const ItemPtr neighbour = level->Get(cell.x, cell.y, layer, page_index_);
    if (neighbour && neighbour->id == joining)
      Assemble(*layers_.at(layer).views.At(cell.x, cell.y), cell.x, cell.y, nullptr);
  }
}

void GridPage::ToggleLayer(std::string_view layer, bool visible) {
  // The container is switched, not its views, so an element added to a hidden layer stays hidden
  // with it.
  if (const Layer* found = layers_.TryGet(layer)) SetShown(found->container, visible);
}

void GridPage::ToggleCoordinate(bool visible) {
  if (cordContainer) cordContainer->SetActive(visible);
}

void GridPage::SetPointer(Vector2Int cell) {
  if (!Pointer) return;
  const bool on_page = cell.x >= 0 && cell.x < size_.x && cell.y >= 0 && cell.y < size_.y;
  SetShown(Pointer, on_page);
  if (on_page) Place(BoxOf(Pointer), cell.x, cell.y);
}

}  // namespace Match3Editor
