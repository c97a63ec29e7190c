/*
 * Describes the AI panels, their list items and the shared form to the type registry. For each
 * view it pairs member pointers with the strings under which they are registered, controls and
 * settings as fields and handlers as methods. The mediator of each panel follows its view. A new
 * control or handler that is to be known by name needs an entry here.
 */
#include "editor/panels/ai/ai_types.h"

#include "editor/panels/ai/le_ai_batch_custom_panel.h"
#include "editor/panels/ai/le_ai_batch_panel.h"
#include "editor/panels/ai/le_ai_panel.h"
#include "editor/shell/describe_views.h"
#include "editor/shell/shell_types.h"

namespace Match3Editor {

using namespace Engine;

void RegisterEditorAiTypes(TypeRegistry& types) {
  // Passes on the shell's registration function, so that whoever includes this one need not name
  // the shell's types as well.
  types.Include(&RegisterEditorShellTypes);

  // The compiler checks the member pointer but not the string: renaming a member breaks the build
  // here, while the registered name stays until it is changed by hand. No methods are listed,
  // since the form adds its own listeners in OnCreate.
  DescribeView<AiRequestForm>(types)
      .Field<&AiRequestForm::toggleSuperBall>("toggleSuperBall")
      .Field<&AiRequestForm::toggleFront1>("toggleFront1")
      .Field<&AiRequestForm::toggleFront2>("toggleFront2")
      .Field<&AiRequestForm::toggleFront3>("toggleFront3")
      .Field<&AiRequestForm::inputWinStreak>("inputWinStreak")
      .Field<&AiRequestForm::totalTaskCount>("totalTaskCount")
      .Field<&AiRequestForm::dropdownModelLevel>("dropdownModelLevel");
  // The three panels name UINode as a second type, which the form and the list items leave out.
  DescribeView<LEAiPanel, UINode>(types)
      .Field<&LEAiPanel::form>("form")
      .Field<&LEAiPanel::btnDownloadDetail>("btnDownloadDetail")
      .Field<&LEAiPanel::textLevelName>("textLevelName")
      .Field<&LEAiPanel::statusText>("statusText")
      .Field<&LEAiPanel::progressText>("progressText")
      .Field<&LEAiPanel::useInputJobId>("useInputJobId")
      .Field<&LEAiPanel::jobId>("jobId")
      .Method<&LEAiPanel::OnPlayClicked>("OnPlayClicked")
      .Method<&LEAiPanel::OnProgressClicked>("OnProgressClicked")
      .Method<&LEAiPanel::OnResultClicked>("OnResultClicked")
      .Method<&LEAiPanel::OnDetailClicked>("OnDetailClicked")
      .Method<&LEAiPanel::OnDownloadDetailClicked>("OnDownloadDetailClicked");
  DescribeMediator<LEAiPanelMediator>(types);

  // The four colours are fields like the controls, so they too can be reached by name.
  DescribeView<LEAIBatchItem>(types)
      .Field<&LEAIBatchItem::textLvName>("textLvName")
      .Field<&LEAIBatchItem::textStatus>("textStatus")
      .Field<&LEAIBatchItem::bg>("bg")
      .Field<&LEAIBatchItem::idleColor>("idleColor")
      .Field<&LEAIBatchItem::pendingColor>("pendingColor")
      .Field<&LEAIBatchItem::completedColor>("completedColor")
      .Field<&LEAIBatchItem::failedColor>("failedColor");
  // The last four handlers go through kStart and the others are given directly, but both kinds are
  // registered under the plain method name. Moving a handler from one kind to the other leaves its
  // name as it is.
  DescribeView<LEAIBatchPanel, UINode>(types)
      .Field<&LEAIBatchPanel::form>("form")
      .Field<&LEAIBatchPanel::btnRedownloadResult>("btnRedownloadResult")
      .Field<&LEAIBatchPanel::inputField>("inputField")
      .Field<&LEAIBatchPanel::titleField>("titleField")
      .Field<&LEAIBatchPanel::toggleProfiler>("toggleProfiler")
      .Field<&LEAIBatchPanel::toggleCut>("toggleCut")
      .Field<&LEAIBatchPanel::dropdownHistory>("dropdownHistory")
      .Field<&LEAIBatchPanel::listView>("listView")
      .Field<&LEAIBatchPanel::toolPanel>("toolPanel")
      .Field<&LEAIBatchPanel::toolPanelTitle>("toolPanelTitle")
      .Field<&LEAIBatchPanel::stepSpace>("stepSpace")
      .Field<&LEAIBatchPanel::loopCount>("loopCount")
      .Field<&LEAIBatchPanel::m_speed>("m_speed")
      .Method<&LEAIBatchPanel::OnImportClicked>("OnImportClicked")
      .Method<&LEAIBatchPanel::OnCustomClicked>("OnCustomClicked")
      .Method<&LEAIBatchPanel::OnAnalyzeClicked>("OnAnalyzeClicked")
      .Method<&LEAIBatchPanel::OnToolClicked>("OnToolClicked")
      .Method<kStart<&LEAIBatchPanel::OnStartClicked>>("OnStartClicked")
      .Method<kStart<&LEAIBatchPanel::OnResultClicked>>("OnResultClicked")
      .Method<kStart<&LEAIBatchPanel::OnDownloadClicked>>("OnDownloadClicked")
      .Method<kStart<&LEAIBatchPanel::OnRedownloadClicked>>("OnRedownloadClicked");
  DescribeMediator<LEAIBatchPanelMediator>(types);

  // The toggle and each of the four inputs have a handler of their own, so a further input of this
  // kind needs both a field and a method here.
  DescribeView<LEAIBatchCustomItem>(types)
      .Field<&LEAIBatchCustomItem::textLvName>("textLvName")
      .Field<&LEAIBatchCustomItem::totalStepText>("totalStepText")
      .Field<&LEAIBatchCustomItem::toggleUseCustom>("toggleUseCustom")
      .Field<&LEAIBatchCustomItem::inputFirstProb>("inputFirstProb")
      .Field<&LEAIBatchCustomItem::inputSampleProb>("inputSampleProb")
      .Field<&LEAIBatchCustomItem::inputFinishProb>("inputFinishProb")
      .Field<&LEAIBatchCustomItem::inputLastStepProb>("inputLastStepProb")
      .Method<&LEAIBatchCustomItem::OnUseCustomChanged>("OnUseCustomChanged")
      .Method<&LEAIBatchCustomItem::OnFirstProbChanged>("OnFirstProbChanged")
      .Method<&LEAIBatchCustomItem::OnSampleProbChanged>("OnSampleProbChanged")
      .Method<&LEAIBatchCustomItem::OnFinishProbChanged>("OnFinishProbChanged")
      .Method<&LEAIBatchCustomItem::OnLastStepProbChanged>("OnLastStepProbChanged");
  // Only the list is registered here: this panel has no handlers known by name, as the changes are
  // handled by its items.
  DescribeView<LEAIBatchCustomPanel, UINode>(types).Field<&LEAIBatchCustomPanel::listView>("listView");
  DescribeMediator<LEAIBatchCustomPanelMediator>(types);
}

}  // namespace Match3Editor
