/*
 * Covers files, path names, preferences and deployment settings on a real file system, each test
 * mostly in a temporary folder of its own. FailureHook makes chosen file operations fail or lets a
 * test act in the middle of one, which is how interrupted and overlapping saves are produced. The
 * preference tests open several stores on one file to play the part of several programs: a store
 * reads when it is constructed, collects changes in memory, and merges them with the file's
 * present content in Save.
 */
#include "platform/base/files.h"

#include <fcntl.h>
#include <gmock/gmock.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include "platform/base/deployment.h"
#include "platform/base/device.h"
#include "platform/base/paths.h"
#include "platform/base/preferences.h"
#include "tests/support/child_process.h"
#include "tests/support/log_capture.h"
#include "tests/support/temp_dir.h"

namespace Engine {
namespace {

using namespace std::string_literals;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::ThrowsMessage;

TEST(Files, AFailureAtAnyStepLeavesTheOldFileAndNothingElse) {
  const Testing::TempDir folder;
  const std::string path = folder.Write("save", "old");
  for (const int32_t step : {1, 2}) {
    // Lets the first and then the second step of the write fail. The listing afterwards shows that
    // no half-written helper file stays next to the old one.
    const Files::FailureHook hook(step);
    EXPECT_THROW(Files::Write(path, "new"), IoError);
    EXPECT_EQ(Files::Read(path), "old");
    EXPECT_THAT(Files::List(folder.Path()), ElementsAre("save"));
  }
  Files::Write(path, "new");
  EXPECT_EQ(Files::Read(path), "new");
}

TEST(Files, CopiesMovesListsAndDeletes) {
  const Testing::TempDir folder;
  const Bytes large(700'000, '\0');
  // The folders a and b do not exist yet, so Copy has to make them, as Move does below for c.
  Files::Copy(folder.Write("z", large), folder.Path("a/b/copy"));
  Files::Append(folder.Path("a/b/copy"), "!");
  Files::Move(folder.Path("a/b"), folder.Path("c/d"));
  // Compared inside EXPECT_TRUE, so that a failure does not print 700,000 bytes twice.
  EXPECT_TRUE(folder.Read("c/d/copy") == large + "!");
  EXPECT_THAT(Files::ListRecursive(folder.Path() + "/"), ElementsAre("c/d/copy", "z"));
  // Moving b away leaves its parent a in place, now empty.
  EXPECT_THAT(Files::ListDirectories(folder.Path()), ElementsAre("a", "c"));
  EXPECT_TRUE(Files::DeleteDirectory(folder.Path("c")));
  EXPECT_FALSE(Files::Delete(folder.Path("c/d/copy")));
  // A folder that is gone lists as empty instead of raising, and the free space below can still be
  // asked for a path that no longer exists.
  EXPECT_THAT(Files::List(folder.Path("c")), ElementsAre());
  EXPECT_GT(Files::FreeSpace(folder.Path("c/d")), 0);
}

TEST(Files, ReplacesNoDevice) {
  const Testing::TempDir folder;
  const std::string pipe = folder.Path("pipe");
  ASSERT_EQ(mkfifo(pipe.c_str(), 0600), 0);
  // Putting a new file in the pipe's place would succeed unnoticed, so the status at the end
  // checks that the name still belongs to a pipe.
  EXPECT_THROW(Files::Write(pipe, "text"), IoError);
  EXPECT_THROW(Files::Move(folder.Write("a", ""), pipe), IoError);
  EXPECT_THAT(Files::List(folder.Path()), ElementsAre("a"));
  struct stat status;
  ASSERT_EQ(stat(pipe.c_str(), &status), 0);
  EXPECT_TRUE(S_ISFIFO(status.st_mode));
}

TEST(Files, WhatRootMakesBelongsToTheFoldersOwner) {
  if (geteuid() != 0) GTEST_SKIP() << "only root can give files away";
  constexpr uid_t kPlayer = 12345;
  const Testing::TempDir home;
  ASSERT_EQ(chown(home.Path().c_str(), kPlayer, kPlayer), 0);
  Files::Write(home.Path("a/b/state"), "text", {.owner_only = true});
  Files::Append(home.Path("a/log"), "text");
  // The folders made on the way count too: if a belonged to root, the player could not add files
  // to it later.
  for (const char* made : {"a", "a/b", "a/b/state", "a/log"}) {
    struct stat status;
    ASSERT_EQ(stat(home.Path(made).c_str(), &status), 0);
    EXPECT_EQ(status.st_uid, kPlayer) << made;
  }
}

TEST(Files, RefusesAPathOfVeryManyFolders) {
  const Testing::TempDir folder;
  std::string path = folder.Path();
  // Gives 200,000 characters, far beyond the 4096 that Linux takes in one path. The empty listing
  // shows that not even the first folder stays behind.
  for (int i = 0; i < 100'000; ++i) path += "/a";
  EXPECT_THROW(Files::CreateDirectories(path), IoError);
  EXPECT_THAT(Files::ListDirectories(folder.Path()), ElementsAre());
}

TEST(Files, TellsMissingFromUnreadable) {
  const Testing::TempDir folder;
  EXPECT_EQ(Files::TryRead(folder.Path("none")), std::nullopt);
  EXPECT_THAT([&] { folder.Read("none"); }, ThrowsMessage<FileNotFoundError>(HasSubstr(folder.Path("none"))));
  // The path is there but is a folder, so this is an error and not the empty answer for a missing
  // file.
  EXPECT_THROW(Files::TryRead(folder.Path()), IoError);
  // The s suffix keeps the zero byte and what follows it. Cut at the zero, the name would be that
  // of the file just written, and the read would succeed.
  EXPECT_THROW(Files::Read(folder.Write("a", "") + "\0.png"s), IoError);
}

TEST(Paths, KeepOutsideNamesInTheirFolder) {
  // The folder itself is refused as well as what leads out of it, and a backslash counts as a
  // separator.
  for (const std::string& bad : {""s, "."s, "./"s, ".."s, "a/../../b"s, "/etc"s, "..\\a"s, "a\0b"s}) {
    EXPECT_THROW(Paths::Inside("home", bad), ArgumentError) << bad;
  }
  // A name that merely begins with two dots is an ordinary one.
  EXPECT_EQ(Paths::Inside("home/", "a/..b"), "home/a/..b");
  EXPECT_EQ(Paths::Extension("a.b/c"), "");
  EXPECT_EQ(Paths::Stem("a/b.tar.gz"), "b.tar");
  EXPECT_EQ(Paths::Directory("/a"), "/");
}

TEST(Preferences, ComeBackExactlyFromAPrivateFile) {
  Preferences first;
  first.SetInt("level", -3);
  first.SetFloat("volume", 1.0f / 3);
  // Neither text is valid UTF-8 and the value ends in a zero byte, so storing them in JSON needs
  // an encoding that brings back the exact bytes.
  first.SetString("100%\xFF", "\xFF\0"s);
  EXPECT_FALSE(Preferences().HasKey("level"));
  first.Save();

  const Preferences second;
  EXPECT_EQ(second.GetInt("level"), -3);
  EXPECT_EQ(second.GetFloat("volume"), 1.0f / 3);
  EXPECT_EQ(second.GetString("100%\xFF"), "\xFF\0"s);
  // The key exists but holds an integer, so asking for a string yields the fallback.
  EXPECT_EQ(second.GetString("level", "other type"), "other type");
  struct stat status;
  ASSERT_EQ(stat((Device::HomeDirectory() + "/preferences.json").c_str(), &status), 0);
  EXPECT_EQ(status.st_mode & 0777, 0600u);
}

TEST(Preferences, KeepWhatAnotherProgramHasStoredMeanwhile) {
  const Testing::TempDir folder;
  const auto open = [&] { return Preferences(folder.Path("p")); };
  Preferences game = open();
  for (const char* key : {"level", "lives", "old"}) game.SetInt(key, 1);
  game.Save();
  Preferences editor = open();
  game.SetInt("level", 2);
  game.DeleteKey("old");
  game.Save();
  // The editor still remembers level 1 and the key "old" from when it opened. Its save must apply
  // just its own change, lives 5, to what the game has stored since; writing out its whole memory
  // would undo level 2 and bring "old" back.
  editor.SetInt("lives", 5);
  editor.Save();
  // The editor is checked beside a fresh store because Save also brings the saver's own memory up
  // to date.
  for (const Preferences& store : {open(), editor}) {
    EXPECT_EQ(store.GetInt("level"), 2);
    EXPECT_EQ(store.GetInt("lives"), 5);
    EXPECT_FALSE(store.HasKey("old"));
  }
  // Its own changes outlast the loss of the file.
  Files::Delete(folder.Path("p"));
  editor.SetInt("level", 3);
  editor.Save();
  EXPECT_EQ(open().GetInt("lives"), 5);
}

TEST(Preferences, SetAsideWhatCannotBeRead) {
  const Testing::TempDir folder;
  const std::string path = folder.Path("p");
  // In turn: an object with one entry of the wrong shape, a folder, a link that points to itself,
  // and JSON that is no object. The first also shows that the good entry "a" is not picked out of
  // a bad file.
  const std::function<void()> obstacles[] = {
      [&] { folder.Write("p", R"({"a": {"int": "1"}, "b": 2})"); },
      [&] { Files::CreateDirectories(path); },
      [&] { ASSERT_EQ(symlink("p", path.c_str()), 0); },
      [&] { folder.Write("p", "[]"); },
  };
  for (int number = 1; const auto& put : obstacles) {
    const Testing::LogCapture log;
    put();
    Preferences store(path);
    EXPECT_FALSE(store.HasKey("a"));
    EXPECT_EQ(log.Lines(), log.Warnings());
    // The number goes up by one each time, so an earlier file set aside is not overwritten.
    EXPECT_THAT(log.Warnings(), ElementsAre(HasSubstr(Format("p.damaged-{0}", number++))));
    store.SetInt("a", 1);
    store.Save();
    EXPECT_TRUE(Preferences(path).HasKey("a"));
    Files::Delete(path);
  }
  EXPECT_EQ(folder.Read("p.damaged-4"), "[]");

  // What can be neither read nor set aside is not written over.
  folder.Write("p", "damaged");
  const Testing::LogCapture log;
  // Fails operations on the fifth name, so the damaged file cannot be moved out of the way, and
  // Save has to raise instead of replacing it.
  const Files::FailureHook stuck([](auto, std::string_view file) { return file.ends_with(".damaged-5"); });
  Preferences store(path);
  store.SetInt("a", 1);
  EXPECT_THROW(store.Save(), IoError);
  EXPECT_EQ(folder.Read("p"), "damaged");
}

TEST(Preferences, ASaveSetsNothingAsideThatItCannotRead) {
  const Testing::TempDir folder;
  const std::string path = folder.Write("p", R"({"a": {"int": "1"}})");
  Preferences store(path);
  std::optional<Preferences> started;
  const auto reads = [](FileOperation operation, std::string_view) { return operation == FileOperation::Read; };
  store.SetInt("b", 2);
  {
    // Running out of descriptors says nothing about the file, so the save raises and leaves it
    // alone. The store constructed here could not read either and knows nothing of "a"; its later
    // save must pick up "a" and "b" from the file.
    const Files::FailureHook no_descriptors(reads, EMFILE);
    EXPECT_THROW(store.Save(), IoError);
    started.emplace(path);
  }
  store.Save();
  started->SetInt("c", 3);
  started->Save();
  for (const char* key : {"a", "b", "c"}) EXPECT_TRUE(started->HasKey(key)) << key;

  started->SetInt("d", 4);
  {
    // With the hook's default error the save goes through although the file cannot be read, and
    // the listing shows that nothing was set aside.
    const Files::FailureHook bad_sector(reads);
    started->Save();
  }
  EXPECT_TRUE(Preferences(path).HasKey("d"));
  EXPECT_THAT(Files::List(folder.Path()), ElementsAre("p"));
}

TEST(Preferences, ASlowSaveKeepsWhatAnotherProgramSavesMeanwhile) {
  const Testing::TempDir folder;
  Preferences slow(folder.Path("p")), quick(folder.Path("p"));
  slow.SetInt("slow", 1);
  folder.Write("p", R"({"quick": {"int": "00"}})");  // Not as the programs would write it.
  const auto must_wait = [&] {
    // A lock from flock belongs to the opened description, so this fresh one conflicts even with a
    // lock held by the same process. If the lock is granted, close gives it back.
    const int descriptor = open(folder.Path().c_str(), O_RDONLY | O_DIRECTORY);
    const bool locked = flock(descriptor, LOCK_EX | LOCK_NB) != 0;
    close(descriptor);
    return locked;
  };
  constexpr int kMost = 5;
  int saves = 0;
  {
    // Whenever the slow store is about to write and the folder is not locked, the quick one saves
    // first. The saving flag keeps the quick store's own writes from starting another save, and
    // kMost ends the game if the lock never comes.
    const Files::FailureHook disk([&, saving = false](FileOperation operation, auto) mutable {
      if (operation == FileOperation::Write && saves < kMost && !saving && !must_wait()) {
        saving = true;
        quick.SetInt("quick", ++saves);
        quick.Save();
        saving = false;
      }
      return false;
    });
    slow.Save();
  }
  // One intrusion is possible; any later write by the slow store must have found the folder
  // locked.
  EXPECT_EQ(saves, 1) << "a program that saves on and on holds up the others";
  const Preferences stored(folder.Path("p"));
  EXPECT_EQ(stored.GetInt("quick"), saves);
  EXPECT_TRUE(stored.HasKey("slow"));
}

TEST(Deployment, NamesWhatIsMissingOrUnsafe) {
  const Testing::TempDir folder;
  // Load accepts the wrong entries, and they raise only when asked for, under their full name. The
  // tool address begins like the loopback address but names another host, so plain http is not
  // allowed for it.
  Deployment::Load(folder.Write("s.json", R"({"production": true, "secrets": {"textKey": 5}, "hosts": {"chat": "",
      "game": "https://example.org/", "cdn": "http://127.0.0.1:80", "tool": "http://127.0.0.1.example.org"}})"));
  EXPECT_THROW(Deployment::Load(folder.Write("bad.json", "[]")), FormatError);
  // Still answers from the first file, as the failed load replaced nothing; the closing slash is
  // dropped.
  EXPECT_EQ(Deployment::Host("game"), "https://example.org");
  EXPECT_EQ(Deployment::Host("cdn"), "http://127.0.0.1:80");
  EXPECT_THAT([] { Deployment::Host("chat"); }, ThrowsMessage<MissingKeyError>(HasSubstr("hosts.chat")));
  EXPECT_THAT([] { Deployment::Host("tool"); }, ThrowsMessage<FormatError>(HasSubstr("https")));
  EXPECT_THAT([] { Deployment::Secret("textKey"); }, ThrowsMessage<FormatError>(HasSubstr("secrets.textKey")));
}

TEST(Device, ReportsWhatTheSystemsToolsReport) {
  EXPECT_EQ(Testing::RunProcess({"uname", "-n"}).output, Device::Facts().name + "\n");
  // The kernel reports kilobytes, and int() cuts the fraction: 16,000,000 becomes 15,625.
  EXPECT_THAT(Testing::RunProcess({"awk", "/MemTotal/ { print int($2 / 1024) }", "/proc/meminfo"}).output,
              ToText(Device::Facts().memory_megabytes) + "\n");
}

}  // namespace
}  // namespace Engine
