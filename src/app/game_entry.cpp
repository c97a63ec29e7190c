/*
 * Takes the game from its first scene to running scripts. Start readies the scene, the services
 * and the tools, then OpenGates sets the remaining work going; each completion handler records its
 * result in a member and calls TryStartGame, which runs StartLuaBusiness once all five conditions
 * hold, in whatever order they came. A failure of the services or of the remote gate sets a flag
 * that blocks the start for good. A soft restart drops the environment and the started flag but
 * leaves the other gates open. The static accessors reach the component through a reference kept
 * in the World, set in OnCreate.
 */
#include "app/game_entry.h"

#include "app/soft_restart/soft_restart_manager.h"
#include "assets/asset_api.h"
#include "assets/update/asset_update_controller.h"
#include "core/kit/events/event_dispatcher.h"
#include "core/kit/logging/lumo_log.h"
#include "core/kit/settings/applet.h"
#include "core/kit/settings/scene_entry_values.h"
#include "core/lua/lua_initializer.h"
#include "core/lua/lua_plugin.h"
#include "core/lua/lua_utils.h"
#include "editor/remote/amazon_s3.h"
#include "platform/base/device.h"
#include "platform/motion/tween/tween_engine.h"
#include "platform/render/camera.h"
#include "platform/render/sprite_renderer.h"
#include "platform/scene/preference_store.h"
#include "platform/scene/time.h"
#include "platform/vendor/audio/audio_emitter.h"
#include "platform/vendor/console/debug_console.h"
#include "script_api/audio_ext.h"
#include "script_api/debug_helper.h"
#include "script_api/scene/screen_adaptor.h"
#include "services/models/ump_model.h"
#include "services/startup_remote_gate_operation.h"
#include "services/support.h"

namespace Match3 {
namespace {

using namespace Engine;
using Assets::AssetUpdateController;
using LumoKit::LumoLog;
using Supports::Support;

// Addresses loaded as SceneObject; those in the next array are loaded as Sprite. The type goes
// into the request, so an address belongs in the array that matches its asset.
constexpr const char* kPreloadedTemplates[] = {"Groups/Home/WireUI",
                                               "Groups/Home/MainUI",
                                               "Groups/shop/ShopUI",
                                               "Groups/leaderboard/LeaderBoardUI",
                                               "Groups/album/AlbumUI",
                                               "Groups/Team/TeamUI",
                                               "Groups/Level/LevelUI",
                                               "Groups/Level/LevelEnterUI",
                                               "Groups/Level/LevelEnter_RewardGroup",
                                               "Groups/Level/LevelEnter_TargetGroup",
                                               "Groups/Level/LevelEnter_WinStreakCount",
                                               "Groups/Level/LevelEnter_WinStreakChallenge",
                                               "Groups/Level/LevelEnter_WinStreak",
                                               "Groups/Level/LevelSuccessUI",
                                               "Groups/Level/LevelVictoryUI",
                                               "Groups/Level/LevelQuitUI",
                                               "Groups/Level/LevelFailureUI",
                                               "Groups/Level/LevelUI_Portrait"};
constexpr const char* kPreloadedSprites[] = {"atlastp/play_common", "atlastp/play_under"};

// Held by the World rather than by the component, so that static functions can find the entry. The
// reference is null until OnCreate has run.
struct EntryState {
  Ref<GameEntry> entry;
};

float Now() { return Time::RealtimeSinceStartup(); }

// Ends the line with the time since the start; some lines have no unit after it.
void LaunchLog(std::string_view what, std::string_view unit = "s") {
  // At 1.5 seconds, LaunchLog("X") writes "LaunchLog X ET=1.5s", and LaunchLog("X", "") writes the
  // same without the "s".
  LumoLog::DebugFormat("LaunchLog {0} ET={1:0.###}{2}", what, Now(), unit);
}

// The text is sent as it is given, spaces included.
void TraceLoadingStep(const std::string& json) {
  if (Applet::GameProduction()) Support::TraceEvent("loadingStep", json);
}

// Asks for 20 assets in one batch, 18 templates and 2 sprites. Nothing waits for the batch: its
// callback only logs the time taken, and the scripts may start before it ends.
void PreloadWindows(Assets::AssetPreload& preload) {
  LaunchLog("GameEntry.AssetPreload start");
  std::vector<Assets::AssetPreload::Request> requests;
  for (const char* address : kPreloadedTemplates) requests.push_back({address, &ClassType<SceneObject>()});
  for (const char* address : kPreloadedSprites) requests.push_back({address, &ClassType<Sprite>()});
  // The start time is taken as the lambda is made, after the list is built, so the cost covers the
  // loading alone.
  preload.LoadBatchAsync(requests, [start = Now()](const auto&) {
    LumoLog::DebugFormat("LaunchLog GameEntry.AssetPreload end cost={0:0.###}s", Now() - start);
  });
}

// Needs the controller that StartTools creates, since Current() is used without a test.
void StartHotUpdate() {
  LaunchLog("GameEntry.HotUpdate.StartUpdate start");
  AssetUpdateController::Current()->StartUpdate([](bool ok) {
    LaunchLog(Format("GameEntry.HotUpdate.StartUpdate end ok={0}", ok));
    // Reported only after a successful update, with the version read at that moment.
    if (ok) Supports::NotifyEvent("HotDownload_Complete", AssetUpdateController::Current()->PreDownloadedVersion());
  });
}

// The local configuration wins over the scene's setting, and "START_GAME" is the last resort. An
// empty string counts as not set: with "" in the configuration and "TEST" in the scene the result
// is "TEST".
std::string StartFunctionName() {
  const std::string local = Applet::LocalConfiguration()->GetString("lua_start_method", "").value_or("");
  const std::string& authored = SceneEntryValues::Get().LuaStartMethod;
  return !local.empty() ? local : !authored.empty() ? authored : "START_GAME";
}

}  // namespace

Ref<GameEntry> GameEntry::Instance() { return World::Get<EntryState>().entry; }
bool GameEntry::Exists() { return static_cast<bool>(Instance()); }
std::shared_ptr<LuaModule::LuaPlugin> GameEntry::Lua() { return Exists() ? Instance()->lua_ : nullptr; }
Ref<AudioEmitter> GameEntry::AudioGameObject() { return Exists() ? Instance()->audio_ : nullptr; }
Ref<SceneObject> GameEntry::AudioSceneObject() { return AudioGameObject() ? &AudioGameObject()->GetObject() : nullptr; }
// Needs an existing entry, unlike the accessors around it, which answer null or false without one.
float GameEntry::LaunchTime() { return Instance()->launch_time_; }
bool GameEntry::HasLaunchLoading() { return Exists() && Instance()->launch_loading_; }

bool GameEntry::ShowLaunchLoading() {
  if (!HasLaunchLoading()) return false;
  const Ref<SpriteRenderer> picture = Instance()->launch_loading_;
  // Fitted before it is made active, so it is not shown at the wrong size. Without a camera it is
  // still shown, as it stands.
  if (const auto camera = SceneEntryValues::Get().GameCamera)
    ScreenAdaptor::AdaptBackgroundSpriteRenderer(camera, picture);
  picture->GetObject().SetActive(true);
  return true;
}

void GameEntry::HideLaunchLoading() {
  if (HasLaunchLoading()) Instance()->launch_loading_->GetObject().SetActive(false);
}

void GameEntry::OnCreate() {
  World::Get<EntryState>().entry = this;
  launch_time_ = Now();
}

// The order matters: the scene parts come first so that the launch picture covers the rest, and
// the tools and gates use services that StartSupport has set up. If that fails, no gate is opened
// and only the failure view appears.
void GameEntry::Start() {
  const float start = Now();
  LaunchLog("GameEntry.Start begin");
  GetObject().MakePersistent();
  TakeSceneParts();
  if (!StartSupport()) return ShowStartupFailure();
  StartTools();
  // Step 0 is sent here, 1 when the assets are ready, 2 when the environment is, and 101 after the
  // scripts have started. Steps 1 and 2 may come in either order.
  TraceLoadingStep(R"({"step":0})");
  OpenGates();
  LaunchLog(Format("GameEntry.Start end cost={0:0.###}s", Now() - start));
}

// Static and working through Instance(), so it needs an existing entry, and a game camera in the
// scene values. The camera is sized before the picture is fitted to it. A scene without a launch
// picture is accepted; one without an emitter is not.
void GameEntry::TakeSceneParts() {
  const Ref<Camera> camera = SceneEntryValues::Get().GameCamera;
  ScreenAdaptor::AdaptCameraOrthographicSize(camera);
  Instance()->launch_loading_ = camera->GetComponentInChildren<SpriteRenderer>();
  ShowLaunchLoading();
  const auto emitter = Instance()->audio_ = FindObjectOfType<AudioEmitter>();
  // Thrown inside Start, this ends the launch before the services are begun.
  if (!emitter) throw NullReferenceError("The first scene has no AudioEmitter");
  LumoKit::AudioExt::SetEmitter(emitter);
}

// Turns an exception into a diagnostic report and false, so that Start can show the failure
// instead of breaking off.
bool GameEntry::StartSupport() {
  try {
    Support::Initialize();
    return true;
  } catch (const std::exception&) {
    Support::ReportDiagnostic("game-entry-support", "Initialization retry failed", std::current_exception());
    return false;
  }
}

void GameEntry::StartTools() {
  // Any one of the three is enough to bring up the console; the local setting counts as false when
  // absent.
  if (Applet::GameCheat() || Device::IsEditor() || Applet::LocalConfiguration()->GetBool("prodd", false))
    DebugConsole::Init();
  if (Applet::GameProduction()) TweenEngine::B().WarnOnDestroyedTarget = false;
  // A failure of this tool is logged and does not stop the launch.
  if (!Applet::GameProduction()) CatchAndLog(Match3Editor::AmazonS3::Launch);
  // Must come before OpenGates and StartHotUpdate, which use the controller without testing for
  // null.
  AssetUpdateController::Create();
  SoftRestartManager::Initialize(*this);
}

// Handlers may finish in any order, as each only opens its own gate and asks TryStartGame to look
// at all of them.
void GameEntry::OpenGates() {
  LaunchLog("GameEntry.AssetApply start");
  AssetUpdateController::Current()->StartApply(Bind<&GameEntry::OnAssetApplyCompleted>(this));

  // Open from the outset when no consent display is due. This is set before the callback is
  // registered below, so it cannot overwrite an answer that the callback has already given.
  consent_done_ = !Support::Inst()->UMP()->ShouldWaitUMPDisplay();
  LaunchLog(Format("GameEntry.UMPGate start ready={0}", consent_done_));

  LaunchLog("GameEntry.StartupRemoteGate start");
  remote_gate_ = std::make_shared<Supports::StartupRemoteGateOperation>();
  // Added before Perform, so that a gate which completes at once is still noticed.
  remote_gate_->Completed().Add(Bind<&GameEntry::OnStartupRemoteGateCompleted>(this));
  remote_gate_->Perform();

  LaunchLog("GameEntry.LuaInitialize start");
  LumoKit::LuaInitializer::Initialize(Bind<&GameEntry::OnLuaEnvironmentReady>(this));

  LaunchLog("GameEntry.AssetApi.Initialize start");
  Assets::AssetApi::Initialize(Bind<&GameEntry::OnAssetInitialized>(this));

  Support::SetUMPCheckCallback(Bind<&GameEntry::OnUMPCheckCompleted>(this));
}

// No result is passed in, so this gate says that applying has ended, not how it went.
void GameEntry::OnAssetApplyCompleted() {
  LaunchLog("GameEntry.AssetApply end", "");
  asset_apply_done_ = true;
  TryStartGame();
}

void GameEntry::OnUMPCheckCompleted() {
  // Only the first opening counts. When no consent was due the flag is already true, and a later
  // check changes nothing.
  if (std::exchange(consent_done_, true)) return;
  LaunchLog("GameEntry.UMPGate end", "");
  TryStartGame();
}

void GameEntry::OnStartupRemoteGateCompleted(LumoKit::Operation& gate) {
  LaunchLog(Format("GameEntry.StartupRemoteGate end ok={0}", gate.IsSuccess()));
  if (!gate.IsSuccess()) return ShowStartupFailure();
  remote_gate_passed_ = true;
  TryStartGame();
}

// The stored plugin is itself the gate; a null one leaves it shut.
void GameEntry::OnLuaEnvironmentReady(std::shared_ptr<LuaModule::LuaPlugin> plugin) {
  LaunchLog("GameEntry.LuaInitialize end", "");
  TraceLoadingStep(R"({"step":2})");
  lua_ = std::move(plugin);
  TryStartGame();
}

void GameEntry::OnAssetInitialized(bool success) {
  LaunchLog(Format("GameEntry.AssetApi.Initialize end success={0}", success));
  // Leaves the gate shut and skips both the preload and the hot update.
  if (!success) return LumoLog::Error("LaunchLog GameEntry.AssetApi.Initialize failed");
  TraceLoadingStep(R"({"step": 1 })");
  // Requested before the gate opens, because TryStartGame may run the scripts at once.
  PreloadWindows(preload_);
  asset_api_ready_ = true;
  // An entry script that fails must not keep the update that would mend it from being fetched.
  CatchAndLog([this] { TryStartGame(); });
  StartHotUpdate();
  LaunchLog("GameEntry.AssetApi.Initialize post end");
}

// May be called any number of times: it returns early after a failure or once the scripts run.
// While it waits it logs the state of the gates, but only when that differs from the last line
// logged.
void GameEntry::TryStartGame() {
  if (startup_failed_ || lua_business_started_) return;
  if (asset_api_ready_ && asset_apply_done_ && consent_done_ && remote_gate_passed_ && lua_) return StartLuaBusiness();
  const std::string waiting = Format("assetApi={0} assetApply={1} ump={2} remote={3} lua={4}", asset_api_ready_,
                                     asset_apply_done_, consent_done_, remote_gate_passed_, lua_ != nullptr);
  if (std::exchange(last_wait_state_, waiting) != waiting) LaunchLog("GameEntry.TryStartGame wait " + waiting);
}

// Called by TryStartGame on a cold start, with the gates checked; other callers can arrive without
// an environment, which is logged and ignored.
void GameEntry::StartLuaBusiness(std::optional<SoftRestartReason> reason) {
  if (!lua_) return LumoLog::WarningFormat("LaunchLog GameEntry.StartLuaBusiness ignored lua=null reason={0}", reason);
  const float start = Now();
  const std::string why = reason ? EnumName(*reason) : "ColdStart";
  LaunchLog("GameEntry.StartLuaBusiness begin reason=" + why);
  // Lua's require runs a module once per environment, so running the entry script again takes a
  // fresh environment. It comes before the start function, which is invoked by name.
  Deref(LuaModule::LuaPlugin::LuaEnv(), "the Lua environment").DoString("require 'Bootstrap.main'", "chunk");
  if (ShouldInitDebugHelper(Device::IsEditor(), Applet::GameCheat())) DebugHelper::Init();

  const bool from_editor = SceneEntryValues::Get().FromEditor;
  // From the editor the start function is not invoked, and "editor-skip" only appears in the log.
  const std::string start_function = from_editor ? "editor-skip" : StartFunctionName();
  if (!from_editor) LumoKit::LuaUtils::InvokeAction(start_function);
  LaunchLog("lua加载启动成功 startMethod=" + start_function);
  TraceLoadingStep(R"({"step":101})");
  // Done once for the process; a soft restart does not clear this flag.
  if (!std::exchange(tweens_initialized_, true)) TweenEngine::A().Reserve(200, 5);
  // Set near the end, so an exception from the entry script or the start function leaves the
  // scripts marked as not started.
  lua_business_started_ = true;
  LaunchLog(Format("GameEntry.StartLuaBusiness end costTime={0:0.###}s reason={1}", Now() - start, why));
}

// The environment must be set anew before StartLuaBusiness can run again. The preload is released
// and not requested again here.
void GameEntry::ResetLuaBusinessForSoftRestart() {
  preload_.Release();
  SetLuaEnvironmentForSoftRestart(nullptr);
  lua_business_started_ = false;
}

void GameEntry::SetLuaEnvironmentForSoftRestart(std::shared_ptr<LuaModule::LuaPlugin> plugin) {
  lua_ = std::move(plugin);
  // Cleared so that the next wait is logged even if the gates stand as they did before.
  last_wait_state_.clear();
}

// The flag is never cleared, so TryStartGame stays blocked, and a second failure does not show the
// view again.
void GameEntry::ShowStartupFailure() {
  if (!std::exchange(startup_failed_, true))
    failure_view_.ShowFailure("Unable to start the game. Please restart the app.");
}

// The soft restart is ticked first and `lua_` tested afterwards, so an environment dropped or
// replaced during that tick is respected in the same frame. Both tests are needed because updates
// can come before the environment is ready, or after a failed start that never created the
// controller.
void GameEntry::Update() {
  SoftRestartManager::Tick();
  if (lua_) lua_->Update(Time::DeltaTime(), Time::UnscaledDeltaTime());
  if (const auto controller = AssetUpdateController::Current()) controller->Tick();
}

// A paused application may be ended without further notice.
void GameEntry::OnApplicationPause(bool paused) {
  if (paused) SharedPreferences().Save();
}

void GameEntry::OnDestroy() {
  // Null when Start ended before OpenGates. A gate that is already done is not aborted.
  if (remote_gate_) {
    remote_gate_->Clear();
    if (!remote_gate_->IsDone()) remote_gate_->Abort();
  }
  failure_view_.Hide();
  Support::Destroy();
}

}  // namespace Match3
