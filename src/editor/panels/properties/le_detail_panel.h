// The side bar's editor of the brush, of a copied cell or of a spawn item. There is no cancel: each edit goes straight
// into the record.
#pragma once

#include "editor/panels/properties/element_property_panel.h"
#include "editor/shell/panel_interfaces.h"

namespace Match3Editor {

class LEDetailPanel final : public ElementPropertyPanel, public PropertyEditor {
 public:
  void SetProperties(const std::vector<ItemPtr>& properties, bool show_extra_properties) override;

  // Its first child is not an entry.
  Engine::Ref<Engine::SceneObject> detailTargetsContainer;
  Engine::Ref<Engine::Button> m_okBtn;

 private:
  void OnCreate() override;
  void BindProperty(Engine::Ref<DetailEdit> view, const ItemPtr& prop, std::string_view field_name) override;
  ElementFilter GetFilterFunc(int32_t id) const override;
  const LEGlobal::TargetPresets* PresetsOf(int32_t id) const override;
  void Announce(const ItemPtr& prop, Edit edit) override;

  void CreateDetailTargetItem(int32_t target_id, const ItemPtr& prop);
  Engine::Task<> AddDetailTarget(ItemPtr prop);
  Engine::Task<> ChangeDetailTarget(Engine::Ref<DetailEdit> entry, ItemPtr prop);
};

}  // namespace Match3Editor
