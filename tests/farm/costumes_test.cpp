/*
 * Dresses figures in costume parts and checks that each part hangs on the right skeleton. Costumes
 * are published for an id through the facade, and the figures with that id put them on, at once or
 * when they are next switched on. Parts are matched by key: common ones stay, dropped ones are
 * destroyed and new ones are copied and bound to bones by name. A last test checks which tool a
 * worker holds in each animator state.
 */
#include "platform/motion/clips/skinned_mesh.h"
#include "platform/render/layer_mask.h"
#include "tests/farm/farm_fixture.h"

namespace Match3::Mainland {
namespace {

using namespace Engine;
using testing::ElementsAre;
using testing::HasSubstr;

class CostumesTest : public FarmTest {
 protected:
  CostumesTest() {
    // Registered before the farm is loaded, because the worker's animator refers to it by name.
    AddContent("worker.controller.json", R"({ "States": [ { "Name": "idle" },
      { "Name": "dig", "Behaviours": ["PelkAnimatorUseEquipment"] },
      { "Name": "water", "Behaviours": ["PelkAnimatorUseEquipment"] } ] })");
    // Ann and Twin share the id 7, so one change concerns both. Shirt's bone has a namesake in
    // their rigs, while the bone `Back` of Wings has none.
    LoadFarm(R"(
      { "name": "Ann", "PelkFarmerFigure": { "id": 7, "skeleton": "Rig" }, "PelkRendererFade": {},
        "children": [ { "name": "Rig", "Animator": {}, "children": [ { "name": "Hip" } ] } ] },
      { "name": "Twin", "active": false, "PelkFarmerFigure": { "id": 7, "skeleton": "Rig" },
        "children": [ { "name": "Rig", "children": [ { "name": "Hip" } ] } ] },
      { "name": "Doll", "PelkFigure": {} },
      { "name": "Shirt", "SkinnedMeshRenderer": { "Bones": ["Hip"] }, "children": [ { "name": "Hip" } ] },
      { "name": "Wings", "SkinnedMeshRenderer": { "Bones": ["Back"] }, "children": [ { "name": "Back" } ] },
      { "name": "Worker", "Animator": { "Controller": "worker" },
        "PelkRoleEquipments": { "animationUses": [ ["dig", "Spade"], ["Base Layer.water", "Can"], ["plant", "Spade"] ] },
        "children": [ { "name": "Spade" }, { "name": "Can" } ] })");
    RunLua(R"(
      function shirt(key) return { Key = key, Obj = object("Shirt") } end
      function publish(parts) Farm.PelkFacade.Instance:ChangeCostumes(7, parts) end)");
  }

  // The path of the first bone tells whose skeleton moves the part: the figure's own, or still the
  // one it was copied with.
  static std::string BoneOf(std::string_view part) {
    return The<SkinnedMeshRenderer>(part).Bones[0]->GetObject().Path();
  }
};

TEST_F(CostumesTest, AChangeKeepsCommonPartsAndBindsNewOnes) {
  RunLua(R"(
    Farm.PelkFacade.Instance.CostumeInfoManager.OnCostumeChanged:AddListener(function(id, info) version = info.st end)
    publish { shirt "A", shirt "B" })");
  // Kept from before the second change, to tell a part that stayed from a new copy under the same
  // name.
  const Ref<SceneObject> a = At("Ann/A"), b = At("Ann/B");
  RunLua("publish { shirt 'B', shirt 'C', shirt 'C' }; assert(version == 3)");
  Step();
  EXPECT_FALSE(a);
  EXPECT_EQ(At("Ann/B"), b);
  // The rig, B and C make three. C was listed twice but is worn once.
  EXPECT_EQ(PlaceOf("Ann").ChildCount(), 3);
  EXPECT_EQ(BoneOf("Ann/C"), "Farm/Ann/Rig/Hip");
  EXPECT_EQ(At("Ann/C/Hip")->Layer(), LayerMask::NameToLayer("Scene"));

  RunLua(
      "get('Ann', Farm.PelkFarmerFigure):GetFadeModifier().Fade = 0.5; get('Ann', Farm.PelkRendererFade).Fade = 0.25");
  MaterialPropertyBlock block;
  // The figure's modifier writes to the block of material 0 and the fade component to that of the
  // whole renderer. Both values must be there side by side, so neither fade overwrites the other.
  The<SkinnedMeshRenderer>("Ann/C").GetPropertyBlock(block, 0);
  EXPECT_EQ(block.GetFloat("_Fade"), 0.5f);
  The<SkinnedMeshRenderer>("Ann/C").GetPropertyBlock(block);
  EXPECT_EQ(block.GetFloat("_Fade"), 0.25f);

  // A figure that wears itself would be copied without end.
  for (const char* wrong : {"publish { { Key = 'D' } }", "publish { { Key = 'D', Obj = object('Ann') } }",
                            "get('Doll', Farm.PelkFigure):ChangeCostumes { { Key = 'D', Obj = object('Doll') } }"}) {
    EXPECT_THAT(LuaErrorOf(wrong), HasSubstr("part D"));
  }
  // A part with a missing bone is reported, and the parts that were already on stay the same
  // objects.
  RunLua("publish { { Key = 'W', Obj = object('Wings') }, shirt 'B' }");
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Bone not found: Back for part: W")));
  EXPECT_EQ(At("Ann/B"), b);
}

TEST_F(CostumesTest, AFigureThatWasAwayDressesWhenItIsBack) {
  At("Ann")->SetActive(false);
  RunLua("publish { shirt 'A' }");
  // Just the rig is there: a figure that is switched off is not dressed when the change is
  // published.
  EXPECT_EQ(PlaceOf("Ann").ChildCount(), 1);
  // The last costume is remembered for the id, so Twin puts it on when switched on, without
  // another publish.
  At("Twin")->SetActive(true);
  EXPECT_EQ(BoneOf("Twin/A"), "Farm/Twin/Rig/Hip");
  At("Ann")->SetActive(true);
  Step();
  EXPECT_EQ(BoneOf("Ann/A"), "Farm/Ann/Rig/Hip");
}

TEST_F(CostumesTest, KeptPartsMoveOverToANewSkeleton) {
  // Uses Ann's rig as the source, so the key alone decides whether the skeleton counts as new. The
  // frame afterwards lets replaced objects disappear.
  const auto dress = [&](std::string_view key) {
    RunLua(Format(R"(get("Doll", Farm.PelkFigure):ChangeSkeletonAndCostumes(
      {{ Key = "{0}", Scale = 2, Obj = object("Ann/Rig") }}, {{ shirt "A" }}))",
                  key));
    Step();
  };
  dress("Small");
  const Ref<SceneObject> skeleton = At("Doll/Small");
  dress("Small");
  // The same key keeps the same object, and its scale is set and not multiplied: a second dressing
  // at 2 must not give 4.
  EXPECT_THAT(skeleton->GetTransform().LocalScale(), Testing::IsAt(2, 2, 2));
  dress("Tall");
  EXPECT_FALSE(skeleton);
  // The old skeleton is gone, so the shirt has to find its bone in the new one by name.
  EXPECT_EQ(BoneOf("Doll/A"), "Farm/Doll/Tall/Hip");
  EXPECT_TRUE(Holds("get('Doll', Farm.PelkFigure).Animator.Name == 'Tall'"));
}

TEST_F(CostumesTest, EquipmentFollowsTheAnimatorsState) {
  // A use may name its state alone, as `dig` does, or with the layer in front, as `Base
  // Layer.water` does. `idle` has no use, so both tools are put away.
  for (const auto& [state, spade, can] :
       {std::tuple("dig", true, false), {"water", false, true}, {"idle", false, false}}) {
    The<Animator>("Worker").Play(state);
    Step();
    EXPECT_EQ(IsOn("Worker/Spade"), spade) << state;
    EXPECT_EQ(IsOn("Worker/Can"), can) << state;
  }
  The<Animator>("Worker").Play("dig");
  Step();
  At("Worker")->SetActive(false);
  EXPECT_FALSE(IsOn("Worker/Spade")) << "it will start again with nothing in hand";
}

}  // namespace
}  // namespace Match3::Mainland
