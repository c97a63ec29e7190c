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
  EXPECT_EQ(AtlasCache::QueryCache("atlastp/edit|cursor"), nullptr);
  EXPECT_EQ(RunInGame("return Match3.AtlasCache.LoadSprite('atlastp/edit|lost').Name").AsString(), "lost");
  EXPECT_NE(AtlasCache::QueryCache("atlastp/edit|cursor"), nullptr);

  const auto sprites = AtlasCache::LoadSpriteArray({"atlastp/edit|", "editor/cell", "nowhere|x"});
  ASSERT_EQ(sprites.size(), 1u);
  EXPECT_EQ(sprites[0]->Name(), "cell");
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("what happened to sprite[atlastp/edit|] in atlas[atlastp/edit]"),
                                        HasSubstr("load atlas error [nowhere]")));
}

TEST_F(Effects, SavedParticleSystemsRestartWithOneSeed) {
  const auto effect = Make<EffectCollect>();
  const auto kept = Make<ParticleSystem>(), gone = Make<ParticleSystem>();
  effect->AddParticle(gone);
  effect->AddParticle(kept);
  effect->Save();
  effect->Clear();
  DestroyImmediate(gone);
  effect->SetRandom(-1);
  EXPECT_EQ(kept->RandomSeed, 0xFFFFFFFFu);
  EXPECT_TRUE(kept->IsPlaying());
}

}  // namespace

}  // namespace Match3
