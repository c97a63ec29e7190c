// The real programs, run as a user runs them: lumo-servers in the background, and lumo pointed at it.
#pragma once

#include <gmock/gmock.h>

#include "platform/base/files.h"
#include "tests/support/child_process.h"
#include "tests/support/paths.h"
#include "tests/support/temp_dir.h"

namespace Testing {

class SystemTest : public testing::Test {
 protected:
  using Command = std::vector<std::string>;

  void SetUp() override { ASSERT_TRUE(servers_.WaitForOutput("ready")); }

  static std::string Program(const std::string& name) { return BuildPath("bin/" + name); }

  Command Lumo(const Command& more, const std::string& home = "home") const {
    Command command = {Program("lumo"), "--home", folder.Path(home), "--settings",
                       folder.Path("servers/settings.json")};
    command.insert(command.end(), more.begin(), more.end());
    return command;
  }

  // Takes the place of a module of the game, as a downloaded patch does.
  void Patch(const std::string& module_path, std::string_view source, const std::string& home = "home") const {
    folder.Write(home + "/assets/" + module_path + ".lua", source);
  }

  // A copy of the sample's content folder, for a test to change.
  std::string CopyContent(const std::string& name) const { return CopyFolder(SourcePath("content"), name); }
  std::string CopyFolder(const std::string& from, const std::string& name) const {
    for (const std::string& file : Engine::Files::ListRecursive(from)) {
      Engine::Files::Copy(from + "/" + file, folder.Path(name + "/" + file), {.durable = false});
    }
    return folder.Path(name);
  }

  // As the packed content of an application's folder, and as an update.
  void Ship(const std::string& content, const std::string& version, const std::string& app = "app") const {
    Pack(content, version, app + "/packages/Default");
  }
  void Publish(const std::string& content, const std::string& version) const {
    Pack(content, version, "servers/cdn/ovk/android_0.1");
  }

  TempDir folder;

 private:
  void Pack(const std::string& content, const std::string& version, std::string_view out) const {
    const auto packed = RunProcess({Program("lumo-pack"), content, "--version", version, "--out", folder.Path(out)});
    ASSERT_EQ(packed.exit_code, 0) << packed.output;
  }

  ChildProcess servers_{{Program("lumo-servers"), "--data", folder.Path("servers")}};
};

MATCHER(EndedCleanly, "exits with 0 and logs no error") {
  *result_listener << "exit code " << arg.exit_code << ", output:\n" << arg.output;
  return arg.exit_code == 0 && arg.output.find("[Error]") == std::string::npos &&
         arg.output.find("[Exception]") == std::string::npos;
}

}  // namespace Testing
