/*
 * Builds the tool server's addresses from the deployment's host on each call, takes the AI
 * server's from the deployment's settings, and fetches the shared values from the World.
 */
#include "core/kit/settings/scene_entry_values.h"

#include "platform/base/deployment.h"
#include "platform/scene/world.h"

using namespace Engine;

namespace Match3 {

std::string SceneEntryValues::LevelDataUrl() { return Deployment::Host("tool") + "/api/m3/level/data"; }
std::string SceneEntryValues::ConfigDataUrl() { return Deployment::Host("tool") + "/api/m3/config/data"; }
std::string SceneEntryValues::AiServerUrl() { return Deployment::String("aiJobs.address"); }

SceneEntryValues& SceneEntryValues::Get() { return World::Get<SceneEntryValues>(); }

}  // namespace Match3
