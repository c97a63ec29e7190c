// The three things that can be done with a build step, for each action.
#pragma once

#include "animation/timeline/tl_node.h"
#include "farm/steps/pelk_build_step.h"

namespace Engine {
class SceneObject;
}

namespace Match3::Mainland {

class PelkAnimFactory;

struct ActionRule {
  // For a step whose target exists. The node is not started, and may be null.
  using Play = Timeline::TlNodePtr (*)(const PelkBuildStep& step, PelkAnimFactory& factory);
  using Apply = void (*)(const PelkBuildStep& step, Engine::SceneObject& target);
  // The target may be of any kind, or missing.
  using Reverse = void (*)(const PelkBuildStep& step);

  PelkActions action;
  Play play;
  Apply apply;
  Reverse reverse;
};

// A number that is no action plays nothing, and is applied and undone like Show.
const ActionRule& RuleOf(PelkActions action);

}  // namespace Match3::Mainland
