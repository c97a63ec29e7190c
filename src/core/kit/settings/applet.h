// The settings that every part of the host reads. Initialize fills them before the first scene loads; until then the
// build record and the local settings are a NullReferenceError. Main thread only.
//
// Addresses and secrets come from the deployment settings, and a missing one is an error only for whoever asks for it.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "core/kit/settings/changable_configuration.h"
#include "platform/base/log.h"

namespace Match3 {

class Applet {
 public:
  // A second call starts afresh, and so drops unsaved local settings.
  static void Initialize();

  // The file "local.json" of the writable directory.
  static std::shared_ptr<LumoKit::IChangableConfiguration> LocalConfiguration();

  static const std::string& Platform();
  // These end in "/". The last holds script patches and hot-update files.
  static const std::string& StreamingDirectory();
  static const std::string& PersistentDirectory();
  static const std::string& PersistentAssetsDirectory();

  static bool GameProduction();
  static bool GameCheat();
  static int64_t BuildTime();
  static std::optional<std::string> BuildCode();
  static std::optional<std::string> BuildHash();
  // False, rather than an error, before Initialize. Safe on any thread.
  static bool IsKnownProduction();

  // Whether the publisher's SDK runs in its production environment. This, not the build, chooses the addresses.
  static bool SdkProduction();
  // The game server's request endpoint.
  static std::string GameServer();
  static std::string PaymentServer() { return GameServer(); }
  // What a reachability probe asks for.
  static std::string TestUrl();
  // The A/B-test service: one address for the scripts, and two to be tried in order for the platform configuration.
  static std::string PmtServer();
  static std::vector<std::string> PmtServerList();
  static std::string PmtSecret();

  static std::string DeviceId();
  // Seconds from the application's start to the end of Initialize.
  static float LaunchTime();
  // Unix time.
  static int64_t Timestamp();
  static int64_t TimestampMs();

  // The switch of the periodic hot-update check.
  static bool HotUpdateEnable();
  static void SetHotUpdateEnable(bool enable);
  // The filter of the engine's log.
  static Engine::LogType LogType() { return Engine::Log::Filter(); }
  static void SetLogType(Engine::LogType mildest) { Engine::Log::SetFilter(mildest); }
  static bool LogMore() { return LogType() > Engine::LogType::Assert; }
  static void SetLogMore(bool more) { SetLogType(more ? Engine::LogType::Log : Engine::LogType::Assert); }
};

}  // namespace Match3
