/*
 * Brings an area's look in line with progress that is kept elsewhere. Calls for the whole area
 * apply step lists directly. A single task travels upward as a message in play, and is applied at
 * once outside it. A crop reports its harvest through its area's event.
 */
#include "farm/map/pelk_area.h"

#include "farm/copy_of.h"
#include "farm/steps/pelk_anim_factory.h"
#include "platform/base/format.h"
#include "platform/base/log.h"
#include "platform/reflect/convert.h"
#include "platform/scene/application.h"
#include "platform/scene/scene_object.h"

namespace Match3::Mainland {

using namespace Engine;

void PelkArea::Restore() {
  for (const TaskPtr& task : CopyOf(tasks)) {
    if (task) PelkAnimFactory::ApplySteps(task->initial);
  }
  // The area's own list comes last here and so wins over the tasks; Complete starts with it and
  // builds the tasks on top.
  PelkAnimFactory::ApplySteps(initial);
}

void PelkArea::Complete() {
  PelkAnimFactory::ApplySteps(initial);
  for (const TaskPtr& task : CopyOf(tasks)) {
    if (task) PelkAnimFactory::ApplySteps(task->build);
  }
}

void PelkArea::Send(std::string_view message, int32_t index) {
  const TaskPtr task = index >= 0 && index < Count() ? (*tasks)[index] : nullptr;
  if (!task) return;
  if (!Application::IsPlaying()) return PelkAnimFactory::ApplySteps(task->build);
  const Value steps = ToValue(task->build);
  bool received = false;
  for (const Ref<Transform> above : GetObject().GetComponentsInParent<Transform>()) {
    // Every transform found gets the message, even after one has received it.
    if (above) received |= above->GetObject().SendMessage(message, steps);
  }
  if (!received) Log::Error(Format("The message {0} of '{1}' has no receiver", message, Name()));
}

void PelkCrop::Harvest() {
  if (!Area) return;
  Area->OnHarvestCrop.Invoke(this);
  Area = nullptr;
}

void PelkCropTrigger::Harvest() {
  if (const auto crop = GetComponentInChildren<PelkCrop>()) crop->Harvest();
}

}  // namespace Match3::Mainland
