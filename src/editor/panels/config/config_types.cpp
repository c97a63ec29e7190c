/*
 * Describes the configuration dialog, the detail panel and the detail panel's mediator to the type
 * registry, tying members to the names they are registered under. The property types are included
 * first, and then each view is described with its bases, fields and callable methods. The names
 * are plain strings that the compiler does not compare with the members, so renaming a member does
 * not change its registered name.
 */
#include "editor/panels/config/config_types.h"

#include "editor/panels/config/le_config_main_panel.h"
#include "editor/panels/properties/property_types.h"
#include "editor/shell/describe_views.h"

namespace Match3Editor {

using namespace Engine;

void RegisterEditorConfigTypes(TypeRegistry& types) {
  types.Include(RegisterEditorPropertyTypes);

  // Several of the templates registered here are what the form builder copies for its views. The
  // two button methods are registered differently: saving is bound directly, while closing goes
  // through kStart.
  DescribeView<LEConfigMainPanel, UINode, ConfigEditor>(types)
      .Field<&LEConfigMainPanel::mainPanel>("mainPanel")
      .Field<&LEConfigMainPanel::panelMain>("panelMain")
      .Field<&LEConfigMainPanel::buttonContainer>("buttonContainer")
      .Field<&LEConfigMainPanel::templatePanelVertical>("templatePanelVertical")
      .Field<&LEConfigMainPanel::templatePanelFlow>("templatePanelFlow")
      .Field<&LEConfigMainPanel::templateInputWithTitle>("templateInputWithTitle")
      .Field<&LEConfigMainPanel::templateInputWithItem>("templateInputWithItem")
      .Field<&LEConfigMainPanel::templateTitle>("templateTitle")
      .Field<&LEConfigMainPanel::templateTitleWithAdd>("templateTitleWithAdd")
      .Field<&LEConfigMainPanel::templateAdd>("templateAdd")
      .Field<&LEConfigMainPanel::templateDelete>("templateDelete")
      .Field<&LEConfigMainPanel::templateItem>("templateItem")
      .Field<&LEConfigMainPanel::templateSpawnPoint>("templateSpawnPoint")
      .Field<&LEConfigMainPanel::templateButtonWithDropdown>("templateButtonWithDropdown")
      .Field<&LEConfigMainPanel::templateButton>("templateButton")
      .Field<&LEConfigMainPanel::modified>("modified")
      .Field<&LEConfigMainPanel::textTitle>("textTitle")
      .Field<&LEConfigMainPanel::DetailPanel>("DetailPanel")
      .Method<&LEConfigMainPanel::OnSaveBtnClicked>("OnSaveBtnClicked")
      .Method<kStart<&LEConfigMainPanel::OnCloseBtnClicked>>("OnCloseBtnClicked");
  DescribeView<LEConfigDetailPanel, UINode>(types)
      .Field<&LEConfigDetailPanel::m_content>("m_content")
      .Field<&LEConfigDetailPanel::m_root>("m_root")
      .Field<&LEConfigDetailPanel::m_showBtn>("m_showBtn")
      .Field<&LEConfigDetailPanel::templateItem>("templateItem")
      .Field<&LEConfigDetailPanel::m_addBtn>("m_addBtn")
      .Field<&LEConfigDetailPanel::m_toggle>("m_toggle");
  // Only the detail panel gets a mediator here. The main panel is opened by a direct call to
  // LEConfigMainPanel::Show, as the form does for nested records.
  DescribeMediator<LEConfigDetailPanelMediator>(types);
}

}  // namespace Match3Editor
