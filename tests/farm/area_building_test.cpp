/*
 * Tests the scene whose buttons play a skeleton's building animations by group number. Clicks go
 * to named buttons, and `Playing` then reads the current animation of each track.
 */
#include "farm/tools/area_building_buttons.h"
#include "platform/motion/skeleton/skeleton_player.h"
#include "platform/scene/scene_manager.h"
#include "tests/farm/farm_fixture.h"

namespace Match3::Mainland {
namespace {

using namespace Engine;
using testing::ElementsAre;

// The scene's skeleton has the buildings 1, 3a and 3b.
class AreaBuildingTest : public FarmTest {
 protected:
  AreaBuildingTest() {
    SceneManager::LoadScene("AreaBuilding");
    StepFrames(2);
  }

  // Lists the tracks in order, and each one must have a current animation.
  static std::vector<std::string> Playing() {
    SkeletonState& state = Get<UiSkeleton>("Buildings").State();
    std::vector<std::string> names;
    for (int32_t track = 0; track < state.TrackCount(); ++track)
      names.push_back(state.GetCurrent(track)->AnimationName());
    return names;
  }
};

TEST_F(AreaBuildingTest, AButtonPlaysTheGroupWithItsNumber) {
  Named("Groups")->GetTransform().GetChild(2)->GetObject().SetName("Second");
  EXPECT_EQ(TextOf("Second"), "3");
  Click("Second");
  EXPECT_THAT(Playing(), ElementsAre("3a_chuxian", "3b_chuxian"));
  Run(1);
  Click("Play");
  // Play continues from the clicked group 3 and wraps round to 1, while the finished buildings
  // have gone over to idle.
  EXPECT_THAT(Playing(), ElementsAre("3a_idle", "3b_idle", "1_chuxian"));
  Click("Reset");
  Click("All");
  EXPECT_THAT(Playing(), ElementsAre("1_chuxian", "3a_chuxian", "3b_chuxian"));
  Click("Play");
  Click("Play");
  EXPECT_EQ(TakeErrors().size(), 1u);
}

TEST_F(AreaBuildingTest, SurplusButtonsAreUsedAgain) {
  auto& buttons = Get<Testings::AreaBuildingButtons>("Groups");
  buttons.SyncView({});
  EXPECT_FALSE(IsShown("Groups/Number"));
  // An empty list hides the first button, and the next list shows it again with a new number. The
  // count of 4 would be exceeded if earlier copies were left unused.
  buttons.SyncView({7, 8, 9});
  EXPECT_EQ(buttons.GetTransform().ChildCount(), 4);
  EXPECT_EQ(TextOf("Groups/Number"), "7");
  buttons.original = &buttons.GetObject();
  EXPECT_THROW(buttons.SyncView({1, 2, 3, 4}), InvalidOperationError) << "each copy would hold all earlier ones";
}

}  // namespace
}  // namespace Match3::Mainland
