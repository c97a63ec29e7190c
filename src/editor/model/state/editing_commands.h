// The commands that edit the open level, each with the type of its body. Views never change the model themselves:
//
//   EditorBus::Notify<PaintOneCommand>(PaintArgs{x, y, page});
#pragma once

#include "editor/model/bus/editor_bus.h"
#include "editor/model/state/bodies.h"

namespace Match3Editor {

// Painting
LUMO_EDITOR_COMMAND(PaintOneCommand);  // PaintArgs.
LUMO_EDITOR_COMMAND(BatchPaintBeginCommand);
LUMO_EDITOR_COMMAND(BatchPaintStepCommand);  // PaintArgs.
LUMO_EDITOR_COMMAND(BatchPaintEndedCommand);
LUMO_EDITOR_COMMAND(UndoCommand);
LUMO_EDITOR_COMMAND(RedoCommand);

// The brush and the layers
LUMO_EDITOR_COMMAND(SelectElementCommand);  // ItemPtr.
LUMO_EDITOR_COMMAND(EditorDeleteCommand);   // Takes the eraser.
LUMO_EDITOR_COMMAND(EditorCopyCommand);
LUMO_EDITOR_COMMAND(ToggleLayerCommand);     // LayerSwitch: whether it is visible.
LUMO_EDITOR_COMMAND(LockLayerCommand);       // LayerSwitch: whether it is locked.
LUMO_EDITOR_COMMAND(LEDetailCommand);        // ItemPtr, whose size is made to fit its direction and hit points.
LUMO_EDITOR_COMMAND(EditDropDetailCommand);  // ItemPtr.

// Pages
LUMO_EDITOR_COMMAND(ResizeCommand);               // std::string: "<side>,<add or sub>,<page>".
LUMO_EDITOR_COMMAND(UpdatePageCommand);           // std::string: "<add, add_last or sub>,<page>".
LUMO_EDITOR_COMMAND(SizePanelPageChangeCommand);  // int32_t, the page.
LUMO_EDITOR_COMMAND(ScrollToPageCommand);         // int32_t, the page.
LUMO_EDITOR_COMMAND(ToggleCoordinateCommand);     // bool.

// Levels
LUMO_EDITOR_COMMAND(EnterLevelCommand);   // int32_t, the id.
LUMO_EDITOR_COMMAND(CreateLevelCommand);  // int32_t, the id.
LUMO_EDITOR_COMMAND(CopyLevelCommand);    // IntPair: from which id, to which.
LUMO_EDITOR_COMMAND(SaveLevelCommand);
LUMO_EDITOR_COMMAND(SelectLevelListItemCommand);  // int32_t, the id to preview.
LUMO_EDITOR_COMMAND(OnLevelConfigChangeCommand);
LUMO_EDITOR_COMMAND(OnTestLevelCommand);  // int32_t, the id; none for the open level.

void RegisterEditingCommands();

}  // namespace Match3Editor
