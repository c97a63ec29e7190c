/*
 * Runs the finished program as a separate process and judges it from outside, by its exit code,
 * its output and the files it leaves. Most tests replace the game's main script with a short one
 * that brings about one situation, such as a signal, a full pipe or a request still in flight. The
 * shared concern is how the program ends: in good order where it can, and with a telling exit code
 * where it cannot.
 */
#include <csignal>

#include <netinet/in.h>
#include <unistd.h>

#include "platform/base/checked.h"
#include "platform/base/text.h"
#include "tests/support/emulator.h"
#include "tests/system/system_test.h"
#include "tools/servers/local_servers.h"

namespace Testing {
namespace {

using testing::HasSubstr;

using ProgramTest = SystemTest;

TEST_F(ProgramTest, TheSampleGameStartsLogsInAndQuitsWhenItIsInterrupted) {
  ChildProcess lumo(Lumo({"--headless", "--size", "320x200", "--screenshot", folder.Path("last.png")}));
  ASSERT_TRUE(lumo.WaitForOutput("The sample game has started")) << lumo.Output();
  lumo.Signal(SIGINT);
  const ProcessResult result = lumo.Wait();
  EXPECT_THAT(result, EndedCleanly());
  EXPECT_THAT(result.output, HasSubstr("StartupRemoteGate end ok=True"));
  EXPECT_THAT(result.output, testing::Not(HasSubstr("FAILED")));
  // Bytes 16 to 23 of a PNG file are its width and height, big-endian: 0x140 is 320 and 0xc8 is
  // 200. The length is given because the string contains zero bytes, which would otherwise end it.
  EXPECT_EQ(folder.Read("last.png").substr(16, 8), std::string("\0\0\x01\x40\0\0\0\xc8", 8));
}

TEST_F(ProgramTest, TheGameStartsWithNoServersAtAll) {
  const auto result = RunProcess({Program("lumo"), "--home", folder.Path("home"), "--headless", "--frames", "60"});
  EXPECT_THAT(result.output, HasSubstr("The sample game has started"));
  // The missing setting is reported, but it neither stops the start nor changes the exit code.
  EXPECT_THAT(result.output, HasSubstr("the deployment setting \"hosts.tool\" is missing"));
  EXPECT_EQ(result.exit_code, 0);
}

TEST_F(ProgramTest, AScriptMayEndTheProcessWhileRequestsAreInFlight) {
  Patch("Bootstrap/main", "function START_GAME() io.write('last words') os.exit(7) end");
  const auto result = RunProcess(Lumo({"--headless"}));
  EXPECT_EQ(result.exit_code, 7);
  // Nothing may be printed after the script's text, and that text must not be lost in a buffer.
  EXPECT_THAT(result.output, testing::EndsWith("last words"));
}

TEST_F(ProgramTest, ItEndsCleanlyAfterAnyFrameOfALaunchAndOfASoftRestart) {
  Servers::LocalServers elsewhere(folder.Path("elsewhere"));
  Servers::Host& silent = elsewhere.GetHost("silent");
  silent.Hold();
  const std::string script = Engine::Files::Read(SourcePath("tests/system/busy_game.lua"));
  int runs = 0;
  // How many frames a launch takes depends on the load, so past the usual number the steps grow.
  for (int frames = 0; runs < 2; frames += frames < 40 ? 1 : frames) {
    // Each length of run has its own home, so no run finds the preferences of an earlier one.
    const std::string home = "home" + std::to_string(frames);
    SCOPED_TRACE(home);
    Patch("Bootstrap/main", script, home);
    const auto result = RunProcess(Lumo({"--headless", "--frames", std::to_string(frames)}, home),
                                   {.environment = {"SILENT_URL=" + silent.Origin()}});
    ASSERT_THAT(result, EndedCleanly());
    // Stops the search if a second start never comes. The steps double from 40, so 2560 is the
    // last length allowed and 5120 fails here.
    ASSERT_LT(frames, 5000) << result.output;
    const auto started = [&](int run) {
      return Engine::Text::Contains(result.output, Engine::Format("run {0} has started", run));
    };
    // Counts how far the run got: 0 before the first start, 1 after it, 2 once the soft restart
    // has started the game again. The loop ends at 2.
    runs = started(1) + started(2);
    if (runs == 0) continue;
    // The run that was active at the end must have been finalised and its preferences saved,
    // however few frames it had.
    EXPECT_THAT(folder.Read(home + "/preferences.json"), HasSubstr(Engine::Format("run {0} was finalised", runs)));
  }
}

TEST_F(ProgramTest, WritingToAPipeThatNobodyReadsOrPastTheSizeLimitIsAnOrdinaryFailure) {
  // The text is 16 MiB. "true" exits without reading, so the pipe breaks, and the file goes past
  // its limit halfway. By default either would kill the process with a signal; here the script
  // must get an ordinary failure and go on to quit.
  Patch("Bootstrap/main", R"(
    function START_GAME()
      local text = ("x"):rep(1 << 24)
      print("written:", io.popen("true", "w"):write(text))
      print("stored:", pcall(File.WriteAllText, Application.PersistentDataPath .. "/large", text))
      Application.Quit()
    end)");
  Command limited = Lumo({"--headless"});
  // bash counts the limit in units of 1024 bytes, so 8192 means 8 MiB. The program arrives as $0
  // and its arguments as $@, and exec puts it in the place of the shell, so the exit code is its
  // own.
  limited.insert(limited.begin(), {"bash", "-c", "ulimit -f 8192 && exec \"$0\" \"$@\""});
  const auto result = RunProcess(limited);
  EXPECT_THAT(result, EndedCleanly());
  EXPECT_THAT(result.output, HasSubstr("written:\tnil"));
  EXPECT_THAT(result.output, HasSubstr("stored:\tfalse"));
}

TEST_F(ProgramTest, AClosedTerminalEndsItInGoodOrderUnlessThatIsIgnored) {
  Patch("Bootstrap/main", R"(
    function START_GAME()
      Preferences.SetInt("unsaved", 42)
      print("playing")
      LumoKit.Bridge.AttachMono(Engine.SceneObject(), {
        Update = function() if File.Exists(Application.PersistentDataPath .. "/closed") then print("alone") end end
      })
    end)");
  for (const bool ignored : {false, true}) {
    Command command = Lumo({"--headless"});
    // nohup starts the program with the hangup signal already ignored, and the program has to
    // leave it so.
    if (ignored) command.insert(command.begin(), "nohup");
    ChildProcess lumo(command);
    ASSERT_TRUE(lumo.WaitForOutput("playing")) << lumo.Output();
    lumo.Signal(SIGHUP);
    if (ignored) {
      // The script prints "alone" only once this file exists, which shows that frames still run
      // after the hangup. The process then needs another signal to end.
      folder.Write("home/closed", "");
      EXPECT_TRUE(lumo.WaitForOutput("alone"));
      lumo.Signal(SIGTERM);
    }
    EXPECT_THAT(lumo.Wait(), EndedCleanly());
    EXPECT_THAT(folder.Read("home/preferences.json"), HasSubstr("42"));
    // Otherwise the second pass could find the 42 that the first one saved.
    Engine::Files::Delete(folder.Path("home/preferences.json"));
  }
}

TEST_F(ProgramTest, AnInterruptEndsEvenAScriptThatNeverReturns) {
  Patch("Bootstrap/main", "function START_GAME() print('stuck') while true do end end");
  ChildProcess lumo(Lumo({"--headless"}));
  ASSERT_TRUE(lumo.WaitForOutput("stuck")) << lumo.Output();
  lumo.Signal(SIGINT);
  // The loop never gives control back, so an orderly end is impossible. The expected code is the
  // usual one for a process ended by SIGALRM, 128 + 14 = 142 on Linux.
  EXPECT_EQ(lumo.Wait().exit_code, 128 + SIGALRM);
}

TEST_F(ProgramTest, SilentNameServersHoldUpNeitherAFrameNorTheEnd) {
  // The socket is bound but never read, so lookups wait for an answer. With nothing bound to the
  // port they would be refused at once.
  const int silent = socket(AF_INET, SOCK_DGRAM, 0);
  const Engine::ScopeExit hang_up([&] { close(silent); });
  // Of its own, so that runs side by side do not meet.
  const auto own = static_cast<uint32_t>(getpid());
  const sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(53), .sin_addr = {htonl(0x7F800000 | own)}};
  // Much longer than the test waits.
  const std::string lookup = folder.Write(
      "resolv.conf",
      Engine::Format("nameserver 127.{0}.{1}.{2}\noptions timeout:30", 0x80 | (own >> 16), own >> 8 & 255, own & 255));
  // In a mount namespace of its own, the process sees the replaced file while the rest of the
  // system keeps the real one. Mapping the user to root is what permits the mount without real
  // privileges.
  const Command isolated = {
      "unshare", "--map-root-user", "--mount", "sh", "-c", "mount --bind \"$0\" /etc/resolv.conf && exec \"$@\"",
      lookup};
  const auto run = [&](const Command& command) {
    Command whole = isolated;
    whole.insert(whole.end(), command.begin(), command.end());
    return RunProcess(whole, {.timeout_seconds = 50});
  };
  // Binding port 53 and making a namespace both depend on the user's rights, so the setup is first
  // tried out with a command that does nothing.
  if (Emulator() || bind(silent, reinterpret_cast<const sockaddr*>(&address), sizeof address) != 0 ||
      run({"true"}).exit_code != 0) {
    GTEST_SKIP() << "this user may not put another name server in the place of the system's";
  }
  // Two lookups are started: one is aborted, the other is still open when the game quits. The
  // coroutine counts five frames first, so reaching the print shows that a waiting lookup does not
  // block them.
  Patch("Bootstrap/main", R"(
    function START_GAME()
      local get = function() return Engine.WebRequest.Get("http://silent.invalid"):Send() end
      aborted, left_behind, frames = get(), get(), 0
      Engine.SceneObject("Pool").Transform:StartCoroutine(function()
        frames = frames + 1
        if frames < 5 then return true end
        print("looking up:", not aborted.IsDone)
        aborted:Abort()
        Application.Quit()
      end)
    end)");
  const auto result = run(Lumo({"--headless"}));
  EXPECT_THAT(result, EndedCleanly());
  EXPECT_THAT(result.output, HasSubstr("looking up:\ttrue"));
}

TEST_F(ProgramTest, WithoutADisplayItRefusesToRunUnseen) {
  // One frame is enough: if the program did start, it would end by itself and the exit code would
  // show it.
  const auto result = RunProcess(Lumo({"--frames", "1"}), {.environment = {"DISPLAY", "WAYLAND_DISPLAY"}});
  EXPECT_EQ(result.exit_code, 2);
  EXPECT_THAT(result.output, HasSubstr("there is no display"));
}

TEST_F(ProgramTest, ABadArgumentOrFileIsOneLineAndAFailure) {
  folder.Write("broken.json", "{");
  const std::pair<Command, std::string> cases[] = {{{"--size", "wide"}, "WIDTHxHEIGHT"},
                                                   {{"--frames", "-1"}, "--frames"},
                                                   {{"--nonsense"}, "--nonsense"},
                                                   {{"--settings", folder.Path("broken.json")}, "broken.json"},
                                                   {{"--content", folder.Path("nowhere")}, "nowhere"},
                                                   {{"--scene", "Atlantis"}, "Atlantis"}};
  for (auto [arguments, mention] : cases) {
    arguments.insert(arguments.begin(), {Program("lumo"), "--home", folder.Path("home"), "--headless"});
    const auto result = RunProcess(arguments);
    EXPECT_EQ(result.exit_code, 2) << mention;
    // ElementsAre with one matcher demands exactly one line, so a stack trace or a second message
    // fails the test even if the right word is in it.
    EXPECT_THAT(Engine::Text::Lines(result.output), testing::ElementsAre(HasSubstr(mention)));
  }
}

}  // namespace
}  // namespace Testing
