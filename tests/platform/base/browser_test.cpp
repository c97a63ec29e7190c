/*
 * Checks how an address reaches the program named in BROWSER. A small shell script stands in for
 * the browser and reports what it was given through a named pipe.
 */
#include "platform/base/browser.h"

#include <cstdlib>
#include <fstream>

#include <gtest/gtest.h>
#include <sys/stat.h>

#include "platform/base/checked.h"
#include "tests/support/emulator.h"
#include "tests/support/temp_dir.h"

namespace Engine {
namespace {

TEST(Browser, GetsAWebAddressAsOneArgumentAndNothingElse) {
  const Testing::TempDir folder;
  const std::string program = folder.Path("browser"), pipe = folder.Path("heard");
  folder.Write("browser", "#!/bin/sh\necho \"$# $1\" > '" + pipe + "'\n");
  ASSERT_EQ(chmod(program.c_str(), S_IRWXU), 0);
  ASSERT_EQ(mkfifo(pipe.c_str(), S_IRUSR | S_IWUSR), 0);
  setenv("BROWSER", program.c_str(), 1);
  const ScopeExit restore([] { unsetenv("BROWSER"); });

  Browser::Open("https://example.org/?a=1&b=$(id) c");
  // Opening the pipe blocks until the script opens its end, so no sleeping or polling is needed.
  std::string heard;
  std::getline(std::ifstream(pipe), heard);
  // The leading 1 is the argument count, and the unexpanded $(id) shows that no shell read the
  // address.
  EXPECT_EQ(heard, "1 https://example.org/?a=1&b=$(id) c");

  // A program would take a leading dash for an option.
  EXPECT_THROW(Browser::Open("--help"), ArgumentError);
  // Under qemu the child shares no memory with posix_spawn, which then cannot learn that the start failed.
  if (Testing::Emulator()) return;
  setenv("BROWSER", folder.Path("missing").c_str(), 1);
  EXPECT_THROW(Browser::Open("https://example.org/"), IoError);
}

}  // namespace
}  // namespace Engine
