// The one window in which an element is chosen. A new pick drops the one that was waiting, except that a plain pick
// only interrupts a detail pick: the picker's own editor asks for targets in that way.
//
//   const int32_t id = co_await LEItemSelectorPanel::Popup(false, filter);
#pragma once

#include <optional>
#include <string>

#include "editor/model/tables/element_data.h"
#include "editor/panels/properties/le_select_detail_panel.h"
#include "editor/shell/ui_node.h"
#include "editor/shell/widgets/toolkit_group.h"
#include "platform/base/ordered_map.h"

namespace Match3Editor {

// On the picker's views that its filter applies to.
class LESelectableItem final : public Engine::Component {
 public:
  int32_t itemId = 0;
};

class LEItemSelectorPanel final : public UINode {
 public:
  // The ids that are answered in place of an element's.
  static constexpr int32_t kClosed = 0;
  static constexpr int32_t kDelete = -1;

  static Engine::Task<int32_t> Popup(bool can_delete, ElementFilter filter);
  // Also offers the level's spawn items, to which only the rules can refer.
  static Engine::Task<int32_t> PopupWithItems(bool can_delete, ElementFilter filter);
  // The detail pick, whatever `show_detail` says: answers the record that the designer has adjusted.
  static Engine::Task<ItemPtr> Popup(bool can_delete, ElementFilter filter, bool show_detail);

  void onButtonClose();
  void onButtonDelete() { Dismiss(kDelete); }
  // For a button that the scene binds: answers a plain pick with a decimal id, "CLOSE" or "DELETE".
  void onItemSelected(const std::string& arg);

  Engine::Ref<Engine::Button> btnDelete;
  Engine::Ref<Engine::SceneObject> ItemTemplate;
  Engine::Ref<Engine::SceneObject> ItemContainer;
  Engine::Ref<Engine::SceneObject> templateGroup;
  Engine::Ref<LESelectDetailPanel> detail;
  Engine::Ref<Engine::SceneObject> bg;
  Engine::Ref<Engine::SceneObject> main;
  Engine::Ref<GridItem> templateGrid;

 private:
  struct Offer {
    bool can_delete = false;
    ElementFilter filter;
    bool spawn_items = false;
  };

  static Engine::Ref<LEItemSelectorPanel> Open();
  void Init();
  void Inititems();
  Engine::Ref<ToolkitGroup> GetOrNewGroup(const std::string& group_name);
  void SetOffer(Offer offer);

  Engine::Task<int32_t> WaitForResult(Offer offer);
  Engine::Task<ItemPtr> WaitForResult_DetailTargets(Offer offer);
  void OnElementClicked(int32_t id);
  void AnswerPlain(int32_t id);
  void AnswerDetail(const ItemPtr& record);
  void Dismiss(int32_t id);

  // At most one is pending. With the second, a click on an element opens `detail`.
  std::optional<Engine::CompletionSource<int32_t>> tcs;
  std::optional<Engine::CompletionSource<ItemPtr>> tcs_detail_targets;
  Offer offer_;
  bool initialized_ = false;
  Engine::OrderedMap<std::string, Engine::Ref<ToolkitGroup>> group_map_;
};

}  // namespace Match3Editor
