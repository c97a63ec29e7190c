// One page of a level on the screen: a view for each occupied cell of each layer, walls round the removed cells, rulers
// and a marker under the pointer. It never changes the level. Decorations that the template lacks are left out.
#pragma once

#include <string>
#include <string_view>

#include "editor/shell/grid/grid_event_emitter.h"
#include "editor/shell/grid/grid_sync_data.h"
#include "editor/shell/widgets/grid_item.h"

namespace Match3Editor {

class GridPage final : public Engine::Component {
 public:
  // Once, for a new copy of the page template.
  void EditorInitialize(int32_t index);
  int32_t PageIndex() const { return page_index_; }

  // Draws everything anew. Walls change only here.
  void Sync(const GridSyncData& data);
  void Cleanup();
  void Resize(int32_t w, int32_t h);

  // These touch one cell's view, and ignore a layer that the page does not have.
  void AddElement(std::string_view layer, int32_t x, int32_t y, const ItemProperty& property);
  void DelElement(std::string_view layer, int32_t x, int32_t y);
  // Redraws the neighbours that join up with a changed cell of a carpet or a plant.
  void TryRefreshAround(std::string_view layer, int32_t x, int32_t y, std::string_view element_type);

  void ToggleLayer(std::string_view layer, bool visible);
  void ToggleCoordinate(bool visible);
  void SetPointer(Engine::Vector2Int cell);

  Engine::Ref<GridConverter> gridConverter;
  Engine::Ref<GridEventEmitter> gridEventEmitter;
  Engine::Ref<Engine::SceneObject> metaLayer;
  Engine::Ref<GridItem> GridTemplate;
  Engine::Ref<Engine::Image> tiledImage;
  Engine::Ref<Engine::Image> Pointer;
  Engine::Ref<Engine::SceneObject> rulerX;
  Engine::Ref<Engine::SceneObject> rulerY;
  Engine::Ref<Engine::SceneObject> cordContainer;
  Engine::Ref<Engine::SceneObject> cordItemTemplate;
  Engine::Ref<Engine::SceneObject> wallTemplate;
  Engine::Ref<Engine::TextGraphic> pageText;

 private:
  struct Layer {
    Engine::Ref<Engine::Transform> container;
    Grid<Engine::Ref<GridItem>> views;
  };

  Engine::Ref<Engine::Transform> AddContainer(std::string name) const;
  void BlinkPointer() const;
  void BuildRulers() const;
  void BuildCoordinates() const;
  void Place(Engine::RectTransform& view, int32_t x, int32_t y) const;
  void FitToCell(Engine::RectTransform& view) const;
  void ShowElement(Layer& layer, int32_t x, int32_t y, const ItemProperty& property, const GridSyncData* data) const;
  void Assemble(GridItem& view, int32_t x, int32_t y, const GridSyncData* data) const;
  void ShowWall(const Grid<ItemPtr>& removed, int32_t x, int32_t y) const;

  Engine::OrderedMap<std::string, Layer> layers_;
  // Apart from the layers, one of which is also named "wall".
  Engine::Ref<Engine::Transform> walls_;
  Engine::Vector2Int size_;
  int32_t page_index_ = 0;
};

}  // namespace Match3Editor
