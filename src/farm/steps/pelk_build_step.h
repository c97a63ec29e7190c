// What happens to one object when a task is built. steps/action_table.cpp says what each action does.
#pragma once

#include <optional>
#include <string>

#include "platform/base/enum_names.h"
#include "platform/base/list.h"
#include "platform/base/ref.h"

namespace Match3::Mainland {

// The numbers are stored in scenes.
enum class PelkActions : int32_t {
  None = 0,
  Hide = 1,
  Show = 2,
  Popup = 3,
  Build = 4,
  GroupCrops = 5,
  GroupPopup = 6,
  Ground3 = 7,
  Ground4 = 8,
  Ground5 = 9,
  Magnify = 10,
  ParalCloud = 11,
  PropertyModify = 12,
  ParalPopup100 = 110,
  ParalMagnify100 = 120,
  AloneArg = 900,
  AloneHideArg = 901,
  ParalArg = 910,
  ParalHideArg = 915,
  AloneObjectArg = 920,
  ParalObjectArg = 930,
  ItsAnimator = 999,
  PlayAnimation = 1000,
  FadeIn = 1100,
  FadeOut = 1110,
  ShowPathOnce = 1120,
  ApplyPath = 1130,
  DogActiveState = 1140,
};
LUMO_ENUM_NAMES(PelkActions, None, Hide, Show, Popup, Build, GroupCrops, GroupPopup, Ground3, Ground4, Ground5, Magnify,
                ParalCloud, PropertyModify, ParalPopup100, ParalMagnify100, AloneArg, AloneHideArg, ParalArg,
                ParalHideArg, AloneObjectArg, ParalObjectArg, ItsAnimator, PlayAnimation, FadeIn, FadeOut, ShowPathOnce,
                ApplyPath, DogActiveState)

struct PelkBuildStep {
  // Normally a scene object. A step without one does nothing.
  Engine::Ref<Engine::Object> target;
  PelkActions action = PelkActions::None;
  // A template's name, a property change, a state's name or a duration, as the action wants it.
  std::optional<std::string> arg;
  // For the scripts.
  int32_t num = 0;
};

using StepPtr = std::shared_ptr<PelkBuildStep>;
using StepList = Engine::List<StepPtr>;

}  // namespace Match3::Mainland
