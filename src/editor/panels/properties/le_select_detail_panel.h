// The picker's own editor, for the element that a detail pick is about to answer with. It tells the rest of the editor
// nothing; OK hands over a copy of the record.
#pragma once

#include "editor/panels/properties/element_property_panel.h"
#include "editor/shell/view_mediator.h"

namespace Match3Editor {

class LESelectDetailPanel final : public ElementPropertyPanel {
 public:
  void Show() { GetObject().SetActive(true); }
  void Hide() { GetObject().SetActive(false); }
  // Binds the first record at once, so that OK never answers with that of an earlier pick.
  void SetProperties(const std::vector<ItemPtr>& properties, bool show_extra_properties);
  void SetCallBack(Engine::Action<ItemPtr> callback) { m_cb = std::move(callback); }
  void OnOkBtnClick();

  Engine::Ref<Engine::Button> okbtn;

 private:
  void OnCreate() override { okbtn->OnClick.Add(Engine::Bind<&LESelectDetailPanel::OnOkBtnClick>(this)); }
  const LEGlobal::TargetPresets* PresetsOf(int32_t id) const override;
  void OnRecordShown(const ItemProperty& prop) override { m_proxy = prop.Clone(); }

  ItemPtr m_proxy;
  Engine::Action<ItemPtr> m_cb;
};

class LESelectDetailPanelMediator final : public ViewMediator<LESelectDetailPanel> {
 public:
  using ViewMediator::ViewMediator;

  std::vector<std::string_view> NotificationInterests() const override { return {Notifications::ItemSelectCancel}; }
  void HandleNotification(const Notification&) override { view_->Hide(); }
};

}  // namespace Match3Editor
