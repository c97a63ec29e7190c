// The editor without its windows, signed in as "ann" to all the local servers.
#pragma once

#include "editor/model/editor_host.h"
#include "editor/model/le_path_utility.h"
#include "editor/model/state/editing_commands.h"
#include "editor/model/state/level_data_proxy.h"
#include "editor/remote/auth_proxy.h"
#include "editor/remote/remote_commands.h"
#include "editor/remote/server/level_upload_object.h"
#include "platform/base/deployment.h"
#include "platform/base/files.h"
#include "platform/base/text.h"
#include "platform/render/texture.h"
#include "tests/support/editor/sample_levels.h"
#include "tests/support/scene/scene_test.h"
#include "tests/support/working_directory.h"
#include "tools/servers/chat_webhook.h"
#include "tools/servers/job_service.h"
#include "tools/servers/level_server.h"

namespace Match3Editor {

// Stands in for the windows: it keeps the toasts and the results, and counts the holds on the overlay.
class Screen final : public Mediator, public EditorHost {
 public:
  Screen() : Mediator("Screen") {}

  std::vector<std::string_view> NotificationInterests() const override {
    using namespace Notifications;
    // Only notes with these names reach `notes`, so a test can compare the whole list without
    // other traffic in it.
    return {LevelSyncDone, LevelPushFailed, LevelListUpdate, LevelSetUpdate, Authenticated};
  }
  void HandleNotification(const Notification& note) override { notes.push_back(note); }
  // Toasts and errors go into one list: tests see their order, but not which kind each was.
  void ShowToast(std::string_view text, float) override { toasts.emplace_back(text); }
  void ShowError(std::string_view text, float) override { toasts.emplace_back(text); }
  // Two overlapping commands take the count through 1, 2, 1, 0, so it is 0 only when both have let
  // go.
  void SetWaiting(bool waiting) override { holds += waiting ? 1 : -1; }
  void SetWaitingText(std::string_view text) override { waiting_text = text; }

  std::vector<Notification> notes;
  std::vector<std::string> toasts;
  std::string waiting_text;
  int holds = 0;
};

class RemoteTest : public Testing::SceneTest {
 protected:
  RemoteTest() {
    Testing::LoadSampleTables();
    // Has to be on disk before the AuthProxy is made below, which takes the signed-in account from
    // this file.
    Engine::Files::Write(AuthProxy::AuthFilepath(), "ann\r\n" + Servers::LevelServer::TokenFor(servers, "ann") + "\n");
    EditorBus::Setup();
    RegisterEditingCommands();
    RegisterRemoteCommands();
    EditorBus::RegisterProxy(std::make_shared<AuthProxy>());
    EditorBus::RegisterProxy(proxy = std::make_shared<LevelDataProxy>());
    EditorBus::RegisterMediator(screen);
    EditorHost::Install(screen);
    proxy->OnEditorStart();
  }

  // Each frame is `seconds` long, to pass the pauses between tries.
  template <class T>
  T Await(Engine::Task<T> task, float seconds = 0) {
    task.State()->Observe();
    // EXPECT and not ASSERT, because ASSERT returns without a value and this function has to
    // return one.
    EXPECT_TRUE(StepUntil([&] { return task.IsDone(); }, seconds));
    return task.Result();
  }
  // Runs a command until it lets go of the overlay.
  template <class Command>
  void Run(std::any body) {
    // Relies on the command taking its hold during Notify. With the count still at 0, the wait
    // below could end before the work has begun.
    EditorBus::Notify<Command>(std::move(body));
    EXPECT_TRUE(StepUntil([&] { return screen->holds == 0; }));
  }
  // A copy of a sample level that is in step with the server's version 1.
  void AddLevel(int32_t id, int32_t sample) {
    // The two numbers may differ: AddLevel(1, 2) stores sample 2 as level 1, so that a later pull
    // of the server's level 1 visibly changes the file.
    Engine::Files::Write(LEPathUtility::GetBinaryLevelPath(id), Testing::SampleLevel(sample), {.durable = false});
    // Set in this proxy alone; a test with a second editor also calls SaveLocalVersion to put it
    // on disk.
    proxy->SetLocalVersion(id, 1, 0);
    proxy->LoadLocalLevelIds();
  }
  // An upload with plain pictures.
  static std::shared_ptr<ETServer::LevelUploadObject> UploadOf(int32_t id) {
    using Upload = ETServer::LevelUploadObject;
    const auto picture = [] { return std::make_shared<Engine::Texture2D>(8, 8); };
    // Keep this free of captures: a coroutine reaches them through the lambda object, which can be
    // gone before the body has run.
    const auto later = [](int32_t) -> Engine::Task<Upload::Picture> {
      co_return std::make_shared<Engine::Texture2D>(8, 8);
    };
    return std::make_shared<Upload>(id, "", Upload::Captures{picture, later});
  }
  static Engine::Bytes FileOf(int32_t id) { return Engine::Files::Read(LEPathUtility::GetBinaryLevelPath(id)); }

  // The order of these members matters, as they are initialised from top to bottom before the
  // constructor's body runs. The servers need the directory, the references need `servers`, and
  // the job service needs `files`.
  Testing::TempDir server_data;
  Testing::WorkingDirectory working_directory{home.Path() + "/work"};
  Servers::LocalServers servers{server_data.Path()};
  Servers::LevelServer& level_server = servers.Start<Servers::LevelServer>();
  Servers::Host& tool = level_server.GetHost();
  Servers::StaticFiles& files = servers.Start<Servers::StaticFiles>();
  Servers::Host& jobs = servers.Start<Servers::JobService>(files).GetHost();
  Servers::ChatWebhook& webhook = servers.Start<Servers::ChatWebhook>();
  // Comes after the servers above have started, so that their settings are in it. A test that
  // changes a setting later lays another override on top.
  Engine::Deployment::Override settings{servers.Settings()};
  std::shared_ptr<LevelDataProxy> proxy;
  const std::shared_ptr<Screen> screen = std::make_shared<Screen>();
};

}  // namespace Match3Editor
