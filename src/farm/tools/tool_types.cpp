/*
 * Registers the components of the farm's tools with the type registry, under the names by which
 * they are found from outside C++. Each registration pairs such a name with a C++ member, and the
 * two need not agree: a member can be renamed here freely as long as its string stays.
 */
#include "farm/farm_types.h"
#include "farm/map/mainland.h"
#include "farm/tools/area_building_buttons.h"
#include "farm/tools/area_building_testing.h"
#include "farm/tools/build_preview_player.h"
#include "farm/tools/map_editor_data.h"
#include "farm/tools/test_farmer_controller.h"
#include "platform/motion/skeleton/skeleton_player.h"
#include "platform/motion/spline.h"
#include "platform/reflect/describe.h"
#include "platform/scene/scene_object.h"
#include "platform/ui/rect_transform.h"

namespace Match3::Mainland {

using namespace Engine;

// The using directive only shortens the C++ names. The registered names spell out their namespace,
// "Testings." or "Match3.", so they don't depend on it.
void RegisterToolTypes(TypeRegistry& types) {
  using namespace Testings;
  // "InitializePreview" and "ResetPreview" are two names for one method, so a change to
  // ResetPreview reaches the callers of both. IsPlaying and VisibleAreaCount are registered as
  // properties, although they are functions in C++: each read computes the value anew, from the
  // main coroutine's handle or from the list of areas.
  types.Class<PelkAreaBuildPreviewPlayer, Component>("Match3.Mainland.PelkAreaBuildPreviewPlayer")
      .Field<&PelkAreaBuildPreviewPlayer::mainland>("mainland")
      .Field<&PelkAreaBuildPreviewPlayer::playOnStart>("playOnStart")
      .Field<&PelkAreaBuildPreviewPlayer::restoreOnPlay>("restoreOnPlay")
      .Field<&PelkAreaBuildPreviewPlayer::applyIdleAfterEachBuild>("applyIdleAfterEachBuild")
      .Field<&PelkAreaBuildPreviewPlayer::loopPlayback>("loopPlayback")
      .Field<&PelkAreaBuildPreviewPlayer::parallelArea>("parallelArea")
      .Field<&PelkAreaBuildPreviewPlayer::parallelTask>("parallelTask")
      .Field<&PelkAreaBuildPreviewPlayer::playBuildEndParticle>("playBuildEndParticle")
      .Field<&PelkAreaBuildPreviewPlayer::startDelay>("startDelay")
      .Field<&PelkAreaBuildPreviewPlayer::intervalBetweenTasks>("intervalBetweenTasks")
      .Field<&PelkAreaBuildPreviewPlayer::startTaskIndex>("startTaskIndex")
      .Field<&PelkAreaBuildPreviewPlayer::endTaskIndex>("endTaskIndex")
      .Property<&PelkAreaBuildPreviewPlayer::IsPlaying>("IsPlaying")
      .Property<&PelkAreaBuildPreviewPlayer::VisibleAreaCount>("VisibleAreaCount")
      .Method<&PelkAreaBuildPreviewPlayer::PlayAll>("PlayAll")
      .Method<&PelkAreaBuildPreviewPlayer::PlayConfiguredRange>("PlayConfiguredRange")
      .Method<&PelkAreaBuildPreviewPlayer::PlayRange>("PlayRange")
      .Method<&PelkAreaBuildPreviewPlayer::StopPreview>("StopPreview")
      .Method<&PelkAreaBuildPreviewPlayer::ResetPreview>("InitializePreview")
      .Method<&PelkAreaBuildPreviewPlayer::ResetPreview>("ResetPreview")
      .Method<&PelkAreaBuildPreviewPlayer::RefreshAreas>("RefreshAreas")
      .Method<&PelkAreaBuildPreviewPlayer::Reset>("Reset")
      .Method<&PelkAreaBuildPreviewPlayer::OnValidate>("OnValidate");
  // The path fields hold the raw settings, and the two methods put defaults in place of empty
  // ones. With nothing set, "exportDirectory" reads as an empty string while "GetExportDirectory"
  // returns "export", so a caller that needs a usable path has to take the method.
  types.Class<MMMapEditorData, Component>("Match3.Mainland.MMMapEditorData")
      .Field<&MMMapEditorData::savePath>("savePath")
      .Field<&MMMapEditorData::taskItemsRootName>("taskItemsRootName")
      .Field<&MMMapEditorData::fogRootName>("fogRootName")
      .Field<&MMMapEditorData::exportDirectory>("exportDirectory")
      .Field<&MMMapEditorData::newTaskUsesPreviousAsPreTask>("newTaskUsesPreviousAsPreTask")
      .Field<&MMMapEditorData::newTaskFacesRight>("newTaskFacesRight")
      .Field<&MMMapEditorData::newTaskFlipped>("newTaskFlipped")
      .Field<&MMMapEditorData::previewSelectedTaskCharacter>("previewSelectedTaskCharacter")
      .Method<&MMMapEditorData::GetSavePath>("GetSavePath")
      .Method<&MMMapEditorData::GetExportDirectory>("GetExportDirectory");
  // This class lives in Match3 and not in Mainland, hence the shorter name. Its two fields are
  // read only in OnCreate, so a value set later has no effect.
  types.Class<TestFarmerController, Component>("Match3.TestFarmerController")
      .Field<&TestFarmerController::farmerController>("farmerController")
      .Field<&TestFarmerController::splineContainer>("splineContainer");
  // The button to copy is "template" outside, a word that C++ reserves, so the member is called
  // original.
  types.Class<AreaBuildingButtons, Component>("Testings.AreaBuildingButtons")
      .Field<&AreaBuildingButtons::original>("template")
      .Method<&AreaBuildingButtons::SyncView>("SyncView")
      .Method<&AreaBuildingButtons::SetCallback>("SetCallback")
      .Method<&AreaBuildingButtons::OnItemClick>("OnItemClick");
  // GetAllSkeletonAnimationNames needs no component, only a skeleton, and is therefore registered
  // as static. The grouped form, GetAllSkeletonAnimationGroups, is not registered and remains for
  // C++ callers.
  types.Class<AreaBuildingTesting, Component>("Testings.AreaBuildingTesting")
      .Field<&AreaBuildingTesting::root>("root")
      .Field<&AreaBuildingTesting::buttons>("buttons")
      .Static<&AreaBuildingTesting::GetAllSkeletonAnimationNames>("GetAllSkeletonAnimationNames")
      .Method<&AreaBuildingTesting::OnItemClick>("OnItemClick")
      .Method<&AreaBuildingTesting::OnPlayButtonClick>("OnPlayButtonClick")
      .Method<&AreaBuildingTesting::OnAllButtonClick>("OnAllButtonClick")
      .Method<&AreaBuildingTesting::OnResetButtonClick>("OnResetButtonClick");
}

}  // namespace Match3::Mainland
