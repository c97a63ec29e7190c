// The view of one element record, wherever the editor shows one: its picture, small marks for its properties, and, if
// asked for, a toggle or a button. An element without a row has no picture.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "editor/model/level/item_property.h"
#include "platform/ui/controls/button.h"
#include "platform/ui/controls/toggle.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/text/text_graphic.h"

namespace Match3Editor {

class GridConverter;
struct GridSyncData;

// These elements have pale pictures, which the editor tints green.
constexpr bool IsGroupBItemId(int32_t id) { return id >= 41 && id <= 43; }

class GridItem final : public Engine::Component {
 public:
  // Clears the marks, which SetProperty only adds, and hides the toggle and the button.
  void Reset();
  // Keeps the record itself.
  void SetProperty(ItemPtr record);
  void SetItem(int32_t id);
  void SetItemByColor(int32_t id, int32_t color);
  void SetSubItem(int32_t id);
  // An icon for each, up to the first that has no row.
  void SetSubItems(const std::vector<int32_t>& ids);
  void SetSubItems_detail_target(const std::vector<ItemPtr>& items);
  void SetDirs(const std::vector<int32_t>& dirs);
  // The number by which the rules refer to a spawn item. A `pos_y` of 0 leaves it where the template has it.
  void SetSpawnId(int32_t id, float pos_y = 0);

  void SetToggle(Engine::Ref<Engine::ToggleGroup> group);
  void UseButton(const Engine::Action<>& listener);
  // Whether the picture takes the pointer.
  void EnableToggle(bool enable) { image->SetRaycastTarget(enable); }

  // Draws an element that is made of parts, in the cell (x, y) of a page; false for any other. Without a snapshot,
  // neighbours are looked up in the open level.
  bool AssemblyGraphics(int32_t cell_w, int32_t cell_h, int32_t y, int32_t x, const GridSyncData* data,
                        Engine::Ref<GridConverter> converter, int32_t page_index);

  int32_t itemId = 0;
  ItemPtr property;

  Engine::Ref<Engine::RectTransform> bodyRoot;
  Engine::Ref<Engine::Image> bodyPart;
  Engine::Ref<Engine::Image> image;
  Engine::Ref<Engine::Image> subImage;
  Engine::Ref<Engine::SceneObject> subContainer;
  Engine::Ref<Engine::Toggle> toggle;
  Engine::Ref<Engine::Button> button;
  Engine::Ref<Engine::SceneObject> dirContainer;
  Engine::Ref<Engine::TextGraphic> text;
  Engine::Ref<Engine::TextGraphic> textSpawn;
  Engine::Ref<Engine::TextGraphic> textSpawnId;
  Engine::Ref<Engine::TextGraphic> textIndex;

 private:
  void ShowPicture(int32_t id, std::shared_ptr<Engine::Sprite> sprite);
};

}  // namespace Match3Editor
