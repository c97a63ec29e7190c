#include <sys/stat.h>

#include "tests/support/display/virtual_display.h"
#include "tests/support/emulator.h"
#include "tests/system/system_test.h"

namespace Testing {
namespace {

using Engine::Files;
using testing::HasSubstr;

using JourneyTest = SystemTest;

// The steps are in journey.lua.
TEST_F(JourneyTest, FromTheColdStartThroughAHotUpdateToTheEditorsAiBatch) {
  const std::string content = CopyContent("source");
  Files::Append(content + "/lua/Bootstrap/main.lua", "require 'journey'\n");
  Files::Copy(SourcePath("tests/system/journey.lua"), content + "/lua/journey.lua");
  Ship(content, "100");
  // Changed after shipping, so that the published revision differs from the built-in one.
  Files::Append(content + "/lua/Home/home.lua", "-- Changed by the update.\n");
  Publish(content, "105");
  // The local provider signs in whoever follows its redirect.
  const std::string browser = folder.Write("browser",
                                           "#!/usr/bin/env python3\nimport sys, urllib.request as web\n"
                                           "web.build_opener(web.ProxyHandler({})).open(sys.argv[1]).read()\n");
  // The game starts it as a program, which needs the execute permission.
  ASSERT_EQ(chmod(browser.c_str(), 0700), 0);

  // Unloaded with the window, the graphics driver would leave its own globals behind as leaks with no name.
  const std::string keep_driver = "LD_PRELOAD=/usr/$LIB/dri/swrast_dri.so";
  // The height follows at 16 to 9: 1280 by 720, or 512 by 288 under an emulator, where drawing
  // costs more.
  const int width = Emulator() ? 512 : 1280, height = width * 9 / 16;
  const std::string size = std::to_string(width) + "x" + std::to_string(height);
  const VirtualDisplay desk(width, height);
  const auto result =
      RunProcess(Lumo({"--content", folder.Path("app"), "--size", size, "--screenshot", BuildPath("journey.png")}),
                 {.environment = {"BROWSER=" + browser, "SDL_AUDIODRIVER=dummy", keep_driver},
                  .directory = folder.Path(),
                  .timeout_seconds = 600});
  ASSERT_THAT(result, EndedCleanly());
  EXPECT_THAT(result.output, HasSubstr("journey: done"));
  EXPECT_THAT(result.output, testing::Not(HasSubstr("waiting callbacks")));
  // The level as the server stored it must equal the game's own copy byte for byte.
  EXPECT_EQ(folder.Read("servers/s3/m3/level_repo/1_v2.bytes"), folder.Read("home/game/editor/text/level/1.bytes"));
}

}  // namespace
}  // namespace Testing
