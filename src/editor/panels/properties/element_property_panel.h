// What the two editors of element records share: a thumbnail for each record, and a row for each property of the chosen
// one. A row is any DetailEdit below the panel, and its Tag names the field that it edits. Records are edited in place.
#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "editor/model/tables/le_global.h"
#include "editor/panels/properties/element_filter.h"
#include "editor/shell/widgets/detail_edit.h"
#include "editor/shell/widgets/grid_item.h"
#include "platform/scene/task.h"

namespace Match3Editor {

class ElementPropertyPanel : public Engine::Component {
 public:
  // Shows the rows of this record's properties. False when it has none to edit.
  bool SetProperty(const ItemPtr& prop);
  void Clear();
  // Hides the rows.
  void OnEditorLevelChanged();

  Engine::Ref<DetailEdit> templateItem;
  Engine::Ref<GridItem> templateGrid;
  // Its first child is not an entry.
  Engine::Ref<Engine::SceneObject> targetsContainer;
  // Has the thumbnails' toggle group.
  Engine::Ref<Engine::SceneObject> selectedGridContainer;

 protected:
  // Who besides the thumbnail has to know of an edit.
  enum class Edit { Quiet, Property, PropertyAndSize, DetailTargets };

  // The first one, which is switched on; none when all records are null.
  Engine::Ref<GridItem> ShowThumbnails(const std::vector<ItemPtr>& properties, bool show_extra_properties);
  virtual void BindProperty(Engine::Ref<DetailEdit> view, const ItemPtr& prop, std::string_view field_name);
  // Announces the edit and redraws the record's thumbnail.
  void Edited(const ItemPtr& prop, Edit edit);

  // For the lists of targets. An entry that has left its container has no index.
  Engine::Ref<DetailEdit> CreateEntry(Engine::Ref<Engine::SceneObject> container, int32_t id) const;
  static std::optional<size_t> IndexOf(Engine::Ref<DetailEdit> entry);
  static void DestroyEntries(Engine::Ref<Engine::SceneObject> container);
  static void SetClick(Engine::Ref<DetailEdit> view, const Engine::Action<>& listener);

  // What the picker offers as targets of this element.
  virtual ElementFilter GetFilterFunc(int32_t id) const;

 private:
  // Null for an element without presets.
  virtual const LEGlobal::TargetPresets* PresetsOf(int32_t id) const = 0;
  virtual void Announce(const ItemPtr& /*prop*/, Edit /*edit*/) {}
  // After the record has been bound, and after each edit.
  virtual void OnRecordShown(const ItemProperty& /*prop*/) {}

  void UpdateProperty(const ItemPtr& prop);
  void BindNumber(DetailEdit& view, const ItemPtr& prop, std::optional<int32_t> ItemProperty::* field, int32_t max);
  void BindHp(DetailEdit& view, const ItemPtr& prop);
  void BindColor(DetailEdit& view, const ItemPtr& prop);
  void BindDirections(DetailEdit& view, const ItemPtr& prop);
  void BindPreset(DetailEdit_Preset& view, const ItemPtr& prop);

  void ShowTargets(const ItemPtr& prop);
  void CreateTargetItem(int32_t target_id, const ItemPtr& prop);
  void ApplyPresetTargets(const ItemPtr& prop, const std::vector<int32_t>& targets);
  Engine::Task<> PickTarget(Engine::Ref<DetailEdit> view, ItemPtr prop);
  Engine::Task<> AddTarget(ItemPtr prop);
  Engine::Task<> ChangeTarget(Engine::Ref<DetailEdit> entry, ItemPtr prop);
};

}  // namespace Match3Editor
