/*
 * Starts the level editor, ties it to the bus and passes the screen between it and the game's
 * scripts. OnCreate sets up the bus and binds the scene's components, and the editor is
 * initialized once the assets are ready and Start has run. From then on Link turns bus
 * notifications and requests from the layers below into calls on the editor and its services.
 * Tests and captures hide the editor and call a script, and OnReturnEditor shows it again or loads
 * its scene. Closing goes through MayDropEdits, which asks first when there are unsaved edits.
 */
#include "editor/shell/level_editor.h"

#include <algorithm>

#include "assets/asset_api.h"
#include "core/kit/settings/scene_entry_values.h"
#include "core/lua/lua_utils.h"
#include "editor/model/editor_host.h"
#include "editor/model/state/editing_commands.h"
#include "editor/model/state/level_data_proxy.h"
#include "editor/model/tables/tables.h"
#include "editor/remote/auth_proxy.h"
#include "editor/remote/remote_commands.h"
#include "editor/shell/dialogs/dialogs.h"
#include "editor/shell/dialogs/le_waiting_view.h"
#include "editor/shell/dialogs/toast_view.h"
#include "editor/shell/panel_interfaces.h"
#include "editor/shell/services.h"
#include "editor/shell/view_objects.h"
#include "platform/base/log.h"
#include "platform/render/camera.h"
#include "platform/scene/application.h"
#include "platform/scene/scene_manager.h"
#include "platform/scene/world.h"
#include "platform/ui/text/text_graphic.h"

namespace Match3Editor {

using namespace Engine;

using LumoKit::LuaUtils;

namespace {

// Kept in the World rather than in a static variable, so the static methods reach the editor
// through Instance.
struct EditorState {
  Ref<LevelEditor> instance;
};

// Whether each is shown at the start; any other window stays as the scene has it.
constexpr std::pair<std::string_view, bool> kInitialWindows[] = {
    {"LELevelListPanel", true}, {"LEAIBatchPanel", false}, {"LEConfigMainPanel", false}, {"LEItemSelectorPanel", false},
    {"LELayerPanel", false},    {"LEDetailPanel", false},  {"LEInputView", false},       {"LEAlertView", false},
};

// The open level has them, or a dialog in which its rules are being edited.
bool HasUnsavedEdits() {
  const auto dialogs = LevelEditor::Instance()->GetComponentsInChildren<ConfigEditor>();
  return LevelDataProxy::Get()->HasChange() ||
         std::ranges::any_of(dialogs, [](const auto& dialog) { return dialog->HasEdits(); });
}

// Otherwise the game's own camera is there to draw the screen.
bool OwnsScreen() { return Match3::SceneEntryValues::Get().FromEditor; }

std::vector<Ref<Component>> BindableComponents() {
  // Components of the platform itself, known by the "Engine." prefix of their type names, are left
  // out. The rest are offered to the binder.
  auto components = FindObjectsOfType<Component>(true);
  std::erase_if(components,
                [](Ref<Component> component) { return component->GetType().Name().starts_with("Engine."); });
  return components;
}

}  // namespace

// The editor's place on the bus, and what the layers below see of it.
class LevelEditor::Link final : public Mediator, public EditorHost {
 public:
  Link() : Mediator(ClassName<LevelEditor>()) {}

  std::vector<std::string_view> NotificationInterests() const override { return {Notifications::LevelDataLoaded}; }
  void HandleNotification(const Notification& note) override {
    Instance()->textLevelName->SetText(Format("Lv. {0}", Deref(note.Body<LevelPtr>(), "the level").level));
    Instance()->OnEditorLevelChanged.Invoke();
  }

  void ShowToast(std::string_view text, float seconds) override { Services::ShowToast(text, seconds); }
  void ShowError(std::string_view text, float seconds) override { Services::ShowError(text, seconds); }
  void ShowWindow(std::string_view name) override { Services::ShowView<UINode>(name); }
  void SetWaiting(bool waiting) override { waiting ? LEWaitingView::Show() : LEWaitingView::Hide(); }
  void SetWaitingText(std::string_view text) override { LEWaitingView::SetText(text); }
  void TestLevel(int32_t level_id) override { OnTestLevel(level_id); }
};

Ref<LevelEditor> LevelEditor::Instance() {
  const EditorState* state = World::Find<EditorState>();
  // Null until OnCreate has run, and again after OnDestroy.
  return state ? state->instance : nullptr;
}

void LevelEditor::OnCreate() {
  if (!OwnsScreen()) SetShown(mainCamera, false);
  // Must come before the bus is set up, because Link's handlers reach the editor through Instance.
  World::Get<EditorState>().instance = this;
  Application::SetCloseHandler(Bind<&LevelEditor::AskBeforeClosing>(this));
  Assets::AssetApi::Initialize(Bind<&LevelEditor::OnAssetsReady>(this));
  SetShown(toastView, true);
  SetUpBus();
  BindScene();
}

void LevelEditor::SetUpBus() {
  EditorBus::Setup();
  // One object serves as both the mediator on the bus and the installed EditorHost, and the two
  // share its ownership.
  const auto link = std::make_shared<Link>();
  EditorBus::RegisterMediator(link);
  EditorHost::Install(link);
  RegisterEditingCommands();
  RegisterRemoteCommands();
  EditorBus::RegisterProxy(std::make_shared<AuthProxy>());
  EditorBus::RegisterProxy(std::make_shared<LevelDataProxy>());
}

void LevelEditor::BindScene() {
  binder_.emplace();
  // Taken once, before any window is switched, so that both loops work on the same components.
  const auto components = BindableComponents();
  for (const Ref<Component> component : components) {
    // Matched by the method's name. The subscriptions are made during OnCreate, ahead of Start, so
    // no component misses the first OnEditorInitialize.
    ViewBinder::Subscribe(*component, "OnEditorInitialize", OnEditorInitialize);
    ViewBinder::Subscribe(*component, "OnEditorLevelChanged", OnEditorLevelChanged);
  }
  for (const auto& [name, shown] : kInitialWindows) {
    // A window that the scene lacks is passed over.
    if (const auto window = windowRoot->Find(name)) SetShown(window, shown);
  }
  for (const Ref<Component> component : components) {
    // Switching the windows may have removed a component that is still in the list.
    if (component) BindView(*component);
  }
}

void LevelEditor::BindView(Component& view, std::string mediator_name) const {
  // Needs the binder that BindScene makes, so no view can be bound before that.
  Deref(binder_, "the editor's binding").BindView(view, std::move(mediator_name));
}

void LevelEditor::OnAssetsReady(bool /*success*/) {
  Tables::Initialize(bytesAssets, isQor);
  Services::Initialize(windowRoot, elementTemplates);
  // Set after the tables and services, which the handlers of OnEditorInitialize may then use.
  asset_initialized_ = true;
  InitializeEditor();
}

void LevelEditor::Start() {
  editor_started_ = true;
  InitializeEditor();
}

void LevelEditor::InitializeEditor() {
  // Assets and Start may finish in either order. The first to call returns here, and the second
  // goes on.
  if (!asset_initialized_ || !editor_started_) return;
  Log::Info("setup");
  OnEditorInitialize.Invoke();
  Log::Info("setup notify");
  // Sent after the components have been initialized, so they are ready for whatever the command
  // sets off.
  EditorBus::Notify("OnEditorStartCommand");
}

void LevelEditor::Update() {
  // Takes at most one message a frame, so several waiting errors appear one after another.
  if (const auto message = Deref(errors_).TakeUnsaid()) ShowError(*message, kToastSeconds);
}

void LevelEditor::ShowError(std::string_view text, float seconds) {
  toastView->AddError(text, seconds);
  // The toast appears even while errors_ is unset, and just the note of it is left out.
  if (errors_) errors_->NoteShown(text, seconds);
}

void LevelEditor::OnDestroy() {
  // An editor that is no longer the current instance must not take down the bus and host of the
  // one that replaced it.
  if (Instance() != this) return;
  World::Get<EditorState>().instance = nullptr;
  EditorHost::Install(nullptr);
  EditorBus::Repeal();
}

Task<bool> LevelEditor::MayDropEdits() {
  if (!HasUnsavedEdits()) co_return true;
  Task<std::string>& question = Instance()->question_;
  // A new question is put only when the last one is answered. Asked twice while the dialog is
  // open, both callers wait for the same answer.
  if (question.IsDone()) question = LEAlertView::Popup("Quit?\nAll changes will not be saved");
  co_return co_await question == LEAlertView::kOk;
}

bool LevelEditor::AskBeforeClosing() {
  // False lets the window close at once. True holds it open while CloseIfAllowed, which is not
  // awaited here, waits for the answer and quits by itself.
  if (!HasUnsavedEdits()) return false;
  CloseIfAllowed();
  return true;
}

Task<> LevelEditor::CloseIfAllowed() {
  // The game may have the screen.
  OnReturnEditor();
  if (co_await MayDropEdits()) Application::Quit();
}

void LevelEditor::HandOver() {
  // Switched off, not destroyed, so the open level and its unsaved edits are still there on
  // return.
  GetObject().SetActive(false);
  if (!OwnsScreen()) SetShown(mainCamera, false);
}

template <class... Args>
void LevelEditor::CallScripts(std::string_view action, Args... args) {
  // Looked up first: without the function nobody would bring the editor back.
  const auto function = LuaUtils::QueryFunction(action);
  // The editor is hidden before the script runs, so a script that brings it back at once is not
  // undone afterwards.
  Instance()->HandOver();
  function.InvokeAction(args...);
}

void LevelEditor::OnTestLevel(int32_t level_id, bool maximum_prop, bool super_color_ball, bool super_bomb,
                              int32_t step_offset, List<float> progress) {
  Log::Info(Format("test level {0}", level_id));
  CallScripts("EDITOR_GAME", level_id, maximum_prop, super_color_ball, super_bomb, step_offset, progress);
}

bool LevelEditor::OnTestLevel_Recover(int32_t level_id) {
  Log::Info(Format("test level {0}", level_id));
  Instance()->HandOver();
  const auto results = LuaUtils::CallMethod("EGAppFlow", "TryLevelEditorRestore", {level_id});
  // No results count as nil, and so as not restored. By a script's rules only nil and false fail,
  // so a result of 0 still means success.
  const Value restored = results && !results->empty() ? results->front() : Value();
  return !restored.IsNil() && restored != Value(false);  // As a script would test it.
}

void LevelEditor::OnCaptureLevel(int32_t level_id) {
  Log::Info(Format("Capture level {0}", level_id));
  CallScripts("CAPTURE_LEVEL", level_id);
}

void LevelEditor::OnCaptureEnded() { LuaUtils::InvokeAction("CAPTURE_ENDED"); }

void LevelEditor::OnReturnGame() { CallScripts("EDITOR_CLOSE", 0); }

void LevelEditor::OnReturnEditor() {
  Log::Info("return to editor");
  const Ref<LevelEditor> editor = Instance();
  if (!editor) {
    // Loaded beside the scenes already open, so the game's scene stays. The new editor sets itself
    // up in OnCreate, and there is nothing to show yet.
    SceneManager::LoadScene("Match3Editor", LoadSceneMode::Additive);
    return;
  }
  if (OwnsScreen()) SetShown(editor->mainCamera, true);
  editor->GetObject().SetActive(true);
}

}  // namespace Match3Editor
