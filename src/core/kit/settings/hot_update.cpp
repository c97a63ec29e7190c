/*
 * Passes the hot update's questions on to the application's settings and keeps no state of its
 * own. The switch is therefore the one in Applet: a change made through either class shows in
 * both, and Applet::Initialize sets it anew.
 */
#include "core/kit/settings/hot_update.h"

#include "core/kit/logging/lumo_log.h"
#include "core/kit/settings/applet.h"
#include "core/kit/settings/config.h"

namespace AssetUpdate {
std::string HotUpdate::Platform() { return Match3::Config::PlatformName(); }
std::string HotUpdate::StreamingDirectory() { return Match3::Config::StreamingDirectory(); }
std::string HotUpdate::PersistentDirectory() { return Match3::Config::PersistentDirectory(); }

bool HotUpdate::Enabled() { return Match3::Applet::HotUpdateEnable(); }

void HotUpdate::SetEnabled(bool enabled) { Match3::Applet::SetHotUpdateEnable(enabled); }

void HotUpdate::Log(std::string_view message) { LumoKit::LumoLog::DebugFormat("asset/update/> {0}", message); }

}  // namespace AssetUpdate
