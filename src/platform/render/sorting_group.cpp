/*
 * Keeps the group registered with the stage for as long as it is enabled.
 */
#include "platform/render/sorting_group.h"

#include "platform/render/stage.h"

namespace Engine {

void SortingGroup::OnEnable() { Stage::Get().Add(*this); }
void SortingGroup::OnDisable() { Stage::Get().Remove(*this); }

}  // namespace Engine
