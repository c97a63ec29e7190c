/*
 * Tests the loading of sprites through AtlasCache, the targets in an ObjectKeyList and the restart
 * of saved particle systems. The first two start the game and run scripts in it, so they cover the
 * script bindings too; the third calls EffectCollect directly. The order of steps matters: the
 * cache is queried before the load that fills it, and a system is destroyed after it was saved.
 */
#include "animation/effects/atlas_cache.h"

#include <gmock/gmock.h>

#include "animation/effects/effect_holders.h"
#include "platform/motion/particles/particle_system.h"
#include "platform/render/sprite.h"
#include "tests/support/app/app_test.h"

namespace Match3 {

using namespace Engine;

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using Effects = Testing::AppTest;

TEST_F(Effects, OneSpriteBringsItsAtlasAndWhatIsMissingIsLeftOut) {
  StartGame();
  // A query does not load, so there is nothing yet. The next line loads another sprite of the same
  // atlas, after which cursor is found as well.
  EXPECT_EQ(AtlasCache::QueryCache("atlastp/edit|cursor"), nullptr);
  EXPECT_EQ(RunInGame("return Match3.AtlasCache.LoadSprite('atlastp/edit|lost').Name").AsString(), "lost");
  EXPECT_NE(AtlasCache::QueryCache("atlastp/edit|cursor"), nullptr);

  // The first name has no sprite after the bar and the last an unknown atlas; both are reported,
  // in that order, and the middle one alone gives a sprite.
  const auto sprites = AtlasCache::LoadSpriteArray({"atlastp/edit|", "editor/cell", "nowhere|x"});
  ASSERT_EQ(sprites.size(), 1u);
  EXPECT_EQ(sprites[0]->Name(), "cell");
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("what happened to sprite[atlastp/edit|] in atlas[atlastp/edit]"),
                                        HasSubstr("load atlas error [nowhere]")));
  EXPECT_TRUE(AtlasCache::LoadAtlas("samples/effects/arch")) << "a material, which has no sprites";
}

TEST_F(Effects, AKeyListHoldsObjectsComponentsAndAssetsInClonesToo) {
  StartGame();
  LoadSceneText(R"({ "objects": [{ "name": "Keys", "children": [{ "name": "Child" }], "ObjectKeyList": { "list": [
    { "key": "object", "target": "Child" }, { "key": "component", "target": "Child:Transform" },
    { "key": "sprite", "target": "@atlastp/edit#cursor" }, { "key": "none" }] } }] })");
  // The clone's targets must be its own child, not the original's. A sprite may then take the
  // place of an object, but a number is refused.
  RunInGame(R"(local copy = Engine.Object.Instantiate(Engine.SceneObject.Find("Keys"))
    local list, child = copy:GetComponent(Match3.ObjectKeyList).list, copy.Transform:Find("Child")
    assert(list[0].target.Transform == child and list[1].target == child)
    assert(list[2].target.Name == "cursor" and list[3].target == nil)
    list[0].target, list[2].target = list[2].target, nil
    assert(list[0].target.Name == "cursor" and list[2].target == nil)
    assert(not pcall(function() list[0].target = 5 end)))");
}

TEST_F(Effects, SavedParticleSystemsRestartWithOneSeed) {
  const auto effect = Make<EffectCollect>();
  const auto kept = Make<ParticleSystem>(), gone = Make<ParticleSystem>();
  // The system that will be destroyed goes in first, so SetRandom has to get past it to reach the
  // other.
  effect->AddParticle(gone);
  effect->AddParticle(kept);
  effect->Save();
  effect->Clear();
  DestroyImmediate(gone);
  effect->SetRandom(-1);
  // As an unsigned 32-bit number, the seed -1 is 0xFFFFFFFF.
  EXPECT_EQ(kept->RandomSeed, 0xFFFFFFFFu);
  EXPECT_TRUE(kept->IsPlaying());
}

}  // namespace

}  // namespace Match3
