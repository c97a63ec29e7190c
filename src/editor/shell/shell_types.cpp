/*
 * Describes the shell's components to the type registry, so that scene files and name lookups can
 * reach their fields and methods. The lower layers are included first, then the shell's own views,
 * dialogs and panel interfaces are described, and the widget, grid and tool parts follow. The
 * strings are the names seen from outside and need not match the C++ members. Renaming a member is
 * therefore free, while changing a string breaks what refers to it.
 */
#include "editor/shell/shell_types.h"

#include "core/lua/lua_types.h"
#include "editor/model/model_types.h"
#include "editor/shell/describe_views.h"
#include "editor/shell/dialogs/auth_view.h"
#include "editor/shell/dialogs/dialogs.h"
#include "editor/shell/dialogs/le_waiting_view.h"
#include "editor/shell/dialogs/toast_view.h"
#include "editor/shell/level_editor.h"
#include "editor/shell/panel_interfaces.h"
#include "editor/shell/templates.h"
#include "platform/motion/motion_types.h"
#include "platform/render/camera.h"
#include "platform/scene/asset.h"
#include "platform/scene/transform.h"
#include "platform/ui/ui_types.h"

namespace Match3Editor {

using namespace Engine;

// Each Include hands the registry a function, not the result of a call; the three parts at the end
// are called directly.
void RegisterEditorShellTypes(TypeRegistry& types) {
  types.Include(&RegisterUiTypes);
  types.Include(&LumoKit::RegisterLuaTypes);
  types.Include(&RegisterMotionTypes);
  types.Include(&RegisterEditorModelTypes);

  // The field elementTemplates goes by the name "template" outside. OnReturnGame is static, so a
  // lambda that takes the instance and ignores it stands in for a member function.
  DescribeView<LevelEditor>(types)
      .Field<&LevelEditor::mainCamera>("mainCamera")
      .Field<&LevelEditor::toastView>("toastView")
      .Field<&LevelEditor::textLevelName>("textLevelName")
      .Field<&LevelEditor::elementTemplates>("template")
      .Field<&LevelEditor::windowRoot>("windowRoot")
      .Field<&LevelEditor::bytesAssets>("bytesAssets")
      .Field<&LevelEditor::isQor>("isQor")
      .Method<[](LevelEditor&) { LevelEditor::OnReturnGame(); }>("OnReturnGame");
  // Has no fields to describe, because the object collects its children by itself when it is
  // created.
  DescribeView<Templates>(types);
  // Described ahead of the views below that name UINode as their second type.
  DescribeView<UINode>(types).Method<&UINode::Show>("Show").Method<&UINode::Hide>("Hide").Method<&UINode::Close>(
      "Close");
  // These are plain interfaces, not components. They are registered here, before the widget, grid
  // and tool parts, so that a component's description can say that it implements one.
  types.Class<PropertyEditor>("Match3Editor.PropertyEditor");
  types.Class<ConfigEditor>("Match3Editor.ConfigEditor");

  DescribeView<ToastItem>(types).Field<&ToastItem::text>("text").Field<&ToastItem::canvasGroup>("canvasGroup");
  // Here too the outside name differs: rowTemplate is "template".
  DescribeView<ToastView>(types).Field<&ToastView::rowTemplate>("template");
  DescribeView<LEAlertView>(types)
      .Field<&LEAlertView::richContent>("richContent")
      .Field<&LEAlertView::bg>("bg")
      .Field<&LEAlertView::main>("main")
      .Method<&LEAlertView::OnButtonOK>("OnButtonOK")
      .Method<&LEAlertView::OnButtonCancel>("OnButtonCancel");
  DescribeView<LEInputView, UINode>(types)
      .Field<&LEInputView::bg>("bg")
      .Field<&LEInputView::main>("main")
      .Field<&LEInputView::title>("title")
      .Field<&LEInputView::info>("info")
      .Field<&LEInputView::input>("input")
      .Method<&LEInputView::OnButtonOK>("OnButtonOK")
      .Method<&LEInputView::OnButtonCancel>("OnButtonCancel");
  DescribeView<LEWaitingView, UINode>(types)
      .Field<&LEWaitingView::imageLoading>("imageLoading")
      .Field<&LEWaitingView::textContent>("textContent");
  DescribeView<AuthView, UINode>(types)
      .Field<&AuthView::StateText>("StateText")
      .Field<&AuthView::OperationText>("OperationText")
      .Field<&AuthView::ConfirmButton>("ConfirmButton")
      .Field<&AuthView::WaitingPart>("WaitingPart")
      .Field<&AuthView::AddressField>("AddressField")
      .Method<&AuthView::OnCopyButtonClicked>("OnCopyButtonClicked")
      .HostOnly()
      .Method<&AuthView::OnCloseButtonClicked>("OnCloseButtonClicked")
      .HostOnly();
  DescribeMediator<AuthViewMediator>(types)
      .Method<&AuthViewMediator::OnOperationButtonClicked>("OnOperationButtonClicked")
      .HostOnly()
      .Method<&AuthViewMediator::OnConfirmButtonClicked>("OnConfirmButtonClicked")
      .HostOnly();

  RegisterEditorWidgetTypes(types);
  RegisterEditorGridTypes(types);
  RegisterEditorToolTypes(types);
}

}  // namespace Match3Editor
