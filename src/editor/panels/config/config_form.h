// The form of the configuration dialog. It knows no field by name: level_config_fields.h lists them, and the mark of
// each says how it is shown. A field's view is named after the field.
#pragma once

#include "editor/panels/config/le_config_main_panel.h"

namespace Match3Editor {

// Appends the views to the dialog's panelMain. They edit the record in place and keep it alive.
void CreateConfigForm(Engine::Ref<LEConfigMainPanel> dialog, const LEConfigMainPanel::Record& record);

}  // namespace Match3Editor
