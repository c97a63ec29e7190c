// The step-progress tool's list of levels, coloured by how each stands to the server, with a field to jump to one.
#pragma once

#include <string>

#include "editor/remote/progress/lv_cfg_list_data.h"
#include "platform/ui/controls/button.h"
#include "platform/ui/controls/input_field.h"
#include "platform/ui/controls/recycling_list.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/text/text_graphic.h"

namespace Match3Editor {

class LvCfgListItem final : public Engine::Component {
 public:
  void SetData(const std::string& name, const LvCfgListData::ItemStatus& item);
  void OnSelect() { selected_mask->SetActive(true); }
  void OnDeselect() { selected_mask->SetActive(false); }
  void SetActive(bool active) { GetObject().SetActive(active); }
  // These paint `bg` in a full colour, where SetData gives `imageBg` the status's pale one.
  void SetNew() { bg->SetColor({0, 1, 0, 1}); }
  void SetLocalNewer() { bg->SetColor({0, 0, 1, 1}); }
  // It gets the level's id.
  void SetCallback(Engine::Action<const std::string&> callback) { callback_ = std::move(callback); }
  void OnClick();

  Engine::Ref<Engine::Image> imageBg;
  Engine::Ref<Engine::TextGraphic> textName;
  Engine::Ref<Engine::TextGraphic> authorText;
  Engine::Ref<Engine::TextGraphic> timeText;
  Engine::Ref<Engine::TextGraphic> versionText;
  Engine::Ref<Engine::Button> button;
  Engine::Ref<Engine::Image> bg;
  Engine::Ref<Engine::SceneObject> selected_mask;

 private:
  void OnCreate() override { button->OnClick.Add(Engine::Bind<&LvCfgListItem::OnClick>(this)); }

  std::string lv;
  Engine::Action<const std::string&> callback_;
};

class LvCfgListPanel final : public Engine::Component {
 public:
  void UpdateListView();
  void UpdateItem(const std::string& lv);
  void SetSelect(const std::string& lv, bool select);
  void ClickItem(const std::string& lv);

  Engine::Ref<Engine::SceneObject> listItemMeta;
  Engine::Ref<Engine::InputField> lvInput;
  Engine::Ref<Engine::Button> go_btn;
  Engine::Ref<Engine::RecyclingList> listView;

 private:
  void OnCreate() override;
  void Update() override;
  Engine::Ref<Engine::CellView> MakeRow(Engine::RecyclingList& list, int32_t index);
  // Empty while the level is out of sight.
  Engine::Ref<LvCfgListItem> ShownRow(const std::string& lv) const;
  void Jump();

  std::string currentSelectedLv;
  bool rebuild_due_ = false;  // Once for the frame: an import announces thousands of levels one by one.
};

}  // namespace Match3Editor
