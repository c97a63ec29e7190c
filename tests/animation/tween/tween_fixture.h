#pragma once

#include "animation/tween/tween_types.h"
#include "tests/support/scene/near.h"
#include "tests/support/scene/scene_test.h"

namespace Testing {

class TweenFixture : public SceneTest {
 protected:
  TweenFixture() : SceneTest({Match3::Animation::RegisterAnimationTweenTypes}) {
    RunLua("UTween, Linear, calls = Match3.Animation.UTween, 1, 0; function done() calls = calls + 1 end");
  }

  // Replaces the mover, which is `t` in Lua. It has these members, and lies at the origin of a parent at (10, 0).
  void NewMover(const std::string& members = "") {
    if (mover) Engine::DestroyImmediate(mover->Root().GetObject());
    LoadSceneText(R"({ "objects": [ { "name": "Parent", "Transform": { "LocalPosition": [10, 0] }, "children": [ { )" +
                  members + (members.empty() ? "" : ",") + R"( "name": "Mover" } ] } ] })");
    mover = Find("Parent/Mover")->GetTransform();
    RunLua("o = Engine.SceneObject.Find('Parent/Mover'); t, calls = o.Transform, 0");
  }

  double Number(const std::string& expression) { return RunLua("return " + expression).AsNumber(); }

  Engine::Ref<Engine::Transform> mover;
};

}  // namespace Testing
