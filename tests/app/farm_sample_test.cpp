/*
 * Plays the farm sample in the launched game and checks what its host components do when a soft
 * restart takes the scripts away. The first test clicks through the tasks, the farmer, a reset and
 * the way back. The other two build components themselves, let a script attach callbacks to them,
 * restart, and then look for what is left of those callbacks.
 */
#include "farm/farmers/pelk_farmer_controller.h"
#include "farm/farmers/pelk_path.h"
#include "farm/map/pelk_area.h"
#include "farm/materials/fades.h"
#include "platform/render/camera.h"
#include "platform/ui/controls/button.h"
#include "tests/support/app/app_test.h"

namespace Match3::Mainland {
namespace {

using namespace Engine;
using FarmSampleTest = Testing::AppTest;

TEST_F(FarmSampleTest, EveryTaskBuildsAndTheFarmerGreets) {
  StartGame();
  Click("Samples/farm");
  EXPECT_FALSE(IsShown("Barn"));
  for (const std::string task : {"Yard0", "Yard1", "Yard2", "Field0", "Field1", "Field2"}) {
    Click(task);
    // Field1 alone gets this extra click before its frames are run.
    if (task == "Field1") Click("Skip");
    // Forty frames of 0.1 give the task four seconds to finish; a button that can't be pressed any
    // more then marks it as done.
    StepFrames(40, 0.1f);
    EXPECT_FALSE(Get<Button>(task).Interactable()) << task;
  }
  for (const char* built : {"Lawn", "Barn", "Tree3", "Soil", "Carrot8", "Fence5", "Hen"})
    EXPECT_TRUE(IsShown(built)) << built;
  for (const char* gone : {"Weed1", "Ruin", "Cloud1"}) EXPECT_FALSE(IsShown(gone)) << gone;
  EXPECT_THAT(TextOf("Status"), testing::StartsWith("The farmer is at"));

  // The click has to land on the figure, so a point 0.7 above the farmer's position is projected
  // through the sample's own camera.
  const Vector3 farmer = Named("Farmer")->GetTransform().Position() + Vector3::Up() * 0.7f;
  ClickAt(Get<Camera>("Mainland/Camera").WorldToScreenPoint(farmer).XY());
  EXPECT_TRUE(Get<PelkPath>("Round").IsPlayingHello());

  Click("Reset");
  EXPECT_TRUE(IsShown("Weed1") && IsShown("Cloud1") && !IsShown("Barn"));
  // Leaves right after a task has been started, so that the way out is also tried with work under
  // way.
  Click("Yard0");
  Click("Back");
  StepFrames(3);
  EXPECT_THAT(log.Warnings(), testing::Not(testing::Contains(testing::ContainsRegex("sound bank|animat"))));
}

TEST_F(FarmSampleTest, ASoftRestartCutsTheScriptsOffFromAFarmThatStays) {
  StartGame();
  const auto path = Make<PelkPath>("Kept");
  SceneObject& kept = path->GetObject();
  const auto fade = kept.AddComponent<PelkRendererFade>();
  // One area is assigned to both the crop and the path, so the restart has two host references to
  // clear.
  const auto area = path->Area = kept.AddComponent<PelkCrop>()->Area = kept.AddComponent<PelkArea>();
  RunInGame(R"(
    local area = SceneObject.Find("Kept"):GetComponent(Match3.Mainland.PelkArea)
    area:GetComponent(Match3.Mainland.PelkRendererFade):StartFade(0, 1, 1000, nil)
    area.OnArriveNewPoint:AddListener(print)
    area.OnHarvestCrop:AddListener(print)
    Match3.Mainland.PelkFacade.Instance.CostumeInfoManager.OnCostumeChanged:AddListener(print)
    area.SceneObject:SetActive(false)
    LumoKit.Bridge.RequestSoftRestart("Developer"))");
  FinishRestart();
  EXPECT_TRUE(area->OnArriveNewPoint.IsEmpty() && area->OnHarvestCrop.IsEmpty());
  EXPECT_FALSE(path->Area);
  // The object was deactivated straight after the fade began, yet the fade has to stand at 1, the
  // second number given to StartFade.
  EXPECT_EQ(fade->Fade(), 1) << "it stays half transparent";
  EXPECT_FALSE(kept.GetComponent<PelkCrop>()->Area);
  RunInGame("Match3.Mainland.PelkFacade.Instance:ChangeCostumes(1, {})");
}

TEST_F(FarmSampleTest, AFarmerThatOutlivesTheScriptsForgetsTheirClickActionAndStillGreets) {
  StartGame();
  const auto farmer = Make<PelkFarmerController>("Farmer");
  RunInGame("SceneObject.Find('Farmer'):GetComponent(Match3.Mainland.PelkFarmerController).OnClickAction = print");
  const auto road = SceneObject::Create("Road");
  // The road stays inactive until the path has its target and is disabled, so the path never gets
  // to run half set up.
  road->SetActive(false);
  const auto path = road->AddComponent<PelkPath>();
  path->Target = farmer->GetObject();
  path->SetEnabled(false);  // It has no waypoints to walk.
  road->SetActive(true);
  RunInGame("LumoKit.Bridge.RequestSoftRestart('Developer')");
  FinishRestart();
  // The script's action went with the old scripts, so the greeting has to come from the host's own
  // handling of the click.
  farmer->OnClick();
  EXPECT_TRUE(path->IsPlayingHello());
}

}  // namespace
}  // namespace Match3::Mainland
