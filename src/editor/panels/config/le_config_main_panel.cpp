/*
 * Runs a configuration dialog from opening to result. Show makes the dialog, LoadObject keeps the
 * original record beside a deep copy and builds the buttons and the form, and the caller waits on
 * the task of `tcs`. The form works on the copy: Save assigns it to the original, Close leaves the
 * original as it was, and Delete takes the original out of the rules. A result may be set once
 * only, so Save and Close first check whether the task is done.
 */
#include "editor/panels/config/le_config_main_panel.h"

#include <algorithm>

#include "editor/model/level/level_json.h"
#include "editor/model/level/level_meta_attribute.h"
#include "editor/model/state/level_data_proxy.h"
#include "editor/panels/config/config_form.h"
#include "editor/shell/dialogs/dialogs.h"
#include "editor/shell/services.h"
#include "editor/shell/view_objects.h"
#include "platform/base/checked.h"
#include "platform/base/log.h"
#include "platform/base/numbers.h"
#include "platform/motion/tween/tween_engine.h"
#include "platform/reflect/type.h"
#include "platform/render/screen.h"
#include "platform/ui/canvas_group.h"

namespace Match3Editor {

using namespace Engine;

namespace {

constexpr float kSlideSeconds = 0.2f;
const std::string kMainDropKey = "main";

// Gives one text form for the log and for HasEdits, where two records count as equal if their JSON
// is equal.
std::string JsonOf(const LEConfigMainPanel::Record& record) {
  return std::visit([](const auto& held) { return ToJson(Deref(held, "the edited record")); }, record);
}

template <class T>
int32_t PositionOf(const std::vector<T>& list, const T& element) {
  // Shared pointers are compared by identity, not by content. An element that is not in the list
  // gives the list's size, for example 3 for a list of three.
  return static_cast<int32_t>(std::ranges::find(list, element) - list.begin());
}

}  // namespace

Task<std::string> LEConfigMainPanel::Show(Record obj, std::shared_ptr<LevelConfig> config, bool dont_close_detail) {
  const auto dialog = Services::OpenNewView<LEConfigMainPanel>();
  dialog->dont_close_detail = dont_close_detail;
  dialog->LoadObject(std::move(obj), std::move(config));
  dialog->ShowOpenAnimation();
  // The task is handed out while the dialog is still open. It completes with kSave, kClose or
  // kDelete.
  return dialog->tcs.GetTask();
}

void LEConfigMainPanel::LoadObject(Record obj, std::shared_ptr<LevelConfig> config) {
  originalConfigObject = std::move(obj);
  // Has to be set before the visit, because the CreateMenuButton overloads look up the record and
  // its siblings in these rules.
  levelConfig = std::move(config);
  std::visit(
      [&](const auto& original) {
        // The copy takes the same variant alternative as the original. OnSaveBtnClicked relies on
        // that when it calls std::get with the original's type.
        copiedConfigObject = DeepCopy(Deref(original, "the edited record"));
        CreateMenuButton(original);
      },
      originalConfigObject);
  SetModified(false);
  RebuildForm();
  // Has to come after RebuildForm, which destroys all children of panelMain.
  if (const auto* orders = std::get_if<std::shared_ptr<PageOrderTargets>>(&originalConfigObject)) {
    CreateTargetView(PositionOf(levelConfig->orderTargets, *orders));
  }
}

void LEConfigMainPanel::RebuildForm() {
  DestroyChildren(panelMain->GetTransform());
  CreateConfigForm(this, copiedConfigObject);
}

void LEConfigMainPanel::CreateMenuButton(const std::shared_ptr<LevelConfig>&) {
  const auto* mark = ClassType<LevelConfig>().attributes.Find<LevelMetaAttribute>();
  textTitle->SetText(std::string(Deref(mark).DisplayName));
}

void LEConfigMainPanel::CreateMenuButton(const std::shared_ptr<SpawnConfig>& spawn) {
  const auto& spawns = levelConfig->spawnConfigs;
  textTitle->SetText(Format("Spawn {0}", PositionOf(spawns, spawn) + 1));
  // The lambda holds both pointers and finds the spawn by identity, so the removal still hits the
  // right entry if positions have shifted since the button was made.
  CreateDeleteButton([config = levelConfig, spawn] { std::erase(config->spawnConfigs, spawn); });

  std::vector<ButtonWithDropdown::Option> sources = {{kMainDropKey, "Main Drop"}};
  // The key is the index from zero while the label counts from one: index 2 has the key "2" and
  // the label "Spawn 3". The edited spawn is not offered as its own source.
  for (size_t i = 0; i < spawns.size(); ++i) {
    if (spawns[i] != spawn) sources.emplace_back(std::to_string(i), Format("Spawn {0}", i + 1));
  }
  const auto copy_from = ActiveCopy(templateButtonWithDropdown, buttonContainer->GetTransform());
  copy_from->SetButtonText("Copy From");
  copy_from->SetOption(std::move(sources), 0);
  copy_from->onDoAction = Bind<&LEConfigMainPanel::CopySpawnFrom>(this);
}

void LEConfigMainPanel::CreateMenuButton(const std::shared_ptr<PageOrderTargets>& orders) {
  textTitle->SetText(Format("OrderTargets {0}", PositionOf(levelConfig->orderTargets, orders) + 1));
  CreateDeleteButton([config = levelConfig, orders] { std::erase(config->orderTargets, orders); });
}

void LEConfigMainPanel::CreateDeleteButton(const Action<>& remove) {
  ActiveCopy(templateButton, buttonContainer->GetTransform())->OnClick.Add(Guarded(this, [this, remove] {
    // The record leaves its list before the result is set, so a caller that resumes on kDelete
    // sees the shortened list.
    remove();
    OnDeleteBtnClicked();
  }));
}

void LEConfigMainPanel::CopySpawnFrom(const std::string& key) {
  // The main drop supplies weights only, so the other settings of the spawn stay. Another spawn
  // replaces the copy as a whole, and is itself deep-copied so that later edits here do not reach
  // it.
  if (key == kMainDropKey) {
    std::get<std::shared_ptr<SpawnConfig>>(copiedConfigObject)->weights = levelConfig->mainDrop;
  } else {
    copiedConfigObject = DeepCopy(Deref(At(levelConfig->spawnConfigs, Parse<int32_t>(key)), "the spawn"));
  }
  // The form was built for the former copy, so it has to be made anew for the present one.
  RebuildForm();
  SetModified(true);
}

// Lists the page's targets as the current level gives them, below the form. A page without targets
// gets neither title nor list.
void LEConfigMainPanel::CreateTargetView(int32_t page_index) {
  const auto targets = LevelDataProxy::Get()->RequireLevel()->GetPageAllItemsButColorBooster(page_index);
  if (!targets || targets->empty()) return;
  ActiveCopy(templateTitle, panelMain->GetTransform())->SetTitle("all targets");
  const Ref<DetailEdit> flow = ActiveCopy(templatePanelFlow, panelMain->GetTransform());
  flow->GetObject().SetName("AllTargets");
  // In each entry the item id stands at position 0 and its number at position 1.
  for (const IntArray& target : *targets) {
    const int32_t id = At(target, 0);
    if (id == 17 || id == 82) continue;
    const Ref<DetailEdit> view = ActiveCopy(templateInputWithItem, flow->GetTransform());
    view->SetItem(id);
    view->SetNumber(At(target, 1), 0, NumberEditor::kNoLimit);
    view->ShowMask();
  }
}

// Compares contents and ignores the modified mark, so a value that was changed and then set back
// does not count as an edit.
bool LEConfigMainPanel::HasEdits() const { return JsonOf(originalConfigObject) != JsonOf(copiedConfigObject); }

void LEConfigMainPanel::OnSaveBtnClicked() {
  if (tcs.IsDone()) return;
  std::visit(
      [&]<class Held>(const Held& original) {
        // Assigns through the pointer, so the rules keep the same object and its other holders see
        // the saved values. Replacing the pointer would change only this dialog's variant.
        Deref(original, "the edited record") = Deref(std::get<Held>(copiedConfigObject), "its copy");
      },
      originalConfigObject);
  Log::Info(JsonOf(originalConfigObject));
  // Starts before the result is set, so a caller that resumes finds the form locked and the dialog
  // on its way out.
  ShowCloseAnimation();
  tcs.SetResult(kSave);
}

Task<> LEConfigMainPanel::OnCloseBtnClicked() {
  if (tcs.IsDone()) co_return;
  if (HasEdits()) {
    const std::string answer = co_await LEAlertView::Popup("Discard all changes?");
    // The dialog may have been finished in another way while the question was open. Without the
    // second check a result could be set twice.
    if (answer != LEAlertView::kOk || tcs.IsDone()) co_return;
  }
  ShowCloseAnimation();
  tcs.SetResult(kClose);
}

// Removes the dialog without the closing slide.
void LEConfigMainPanel::OnDeleteBtnClicked() {
  Destroy(GetObject());
  tcs.SetResult(kDelete);
}

void LEConfigMainPanel::ShowOpenAnimation() {
  DetailPanel->ShowPanel();
  Transform& body = mainPanel->GetTransform();
  // Starts one screen width to the right and moves x to 0. On a screen 1920 wide, that is from
  // 1920 to 0 within 0.2 seconds.
  body.SetLocalPosition({static_cast<float>(Screen::Width()), 0, 0});
  TweenEngine::A().LocalMoveAxis(body, 0, 0, kSlideSeconds).SetEase(Ease::OutSine);
}

void LEConfigMainPanel::ShowCloseAnimation() {
  if (!dont_close_detail) DetailPanel->HidePanel();
  // A saved record shares its parts with the copy, so the form must take no more edits.
  mainPanel->GetComponent<CanvasGroup>()->SetInteractable(false);
  // The opening slide may still be running. It would go on pulling x towards 0 against the closing
  // slide.
  TweenEngine::A().KillTarget(mainPanel->GetTransform());
  // Moves x to two screen widths, 3840 on a screen 1920 wide. Close waits for the end of the
  // slide, so the dialog exists until then.
  TweenEngine::A()
      .LocalMoveAxis(mainPanel->GetTransform(), 0, 2.0f * static_cast<float>(Screen::Width()), kSlideSeconds)
      .SetEase(Ease::OutSine)
      .OnComplete(Bind<&LEConfigMainPanel::Close>(this));
}

}  // namespace Match3Editor
