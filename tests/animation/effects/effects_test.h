// The effects' tests: the widget kit's fixture, with the effects' types.
#pragma once

#include "animation/effects/effects_types.h"
#include "tests/ui/kit_test.h"

namespace Testing {

class EffectsTest : public KitTest {
 protected:
  EffectsTest() : KitTest(Match3::RegisterEffectsTypes) {}
};

}  // namespace Testing
