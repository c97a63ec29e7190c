/*
 * Packs small content folders and checks the resulting files, manifests and complaints. Some tests
 * run the built lumo-pack program and look at its exit code and output, others call PackContent
 * directly and look at the manifest or the exception. Content and output live in temporary folders
 * made anew for each case, so cases cannot affect one another. Where a pack is refused, the output
 * folder is expected to stay as it was.
 */
#include "tools/pack/pack.h"

#include <filesystem>

#include <gmock/gmock.h>

#include "platform/base/errors.h"
#include "platform/base/files.h"
#include "platform/base/text.h"
#include "tests/support/child_process.h"
#include "tests/support/paths.h"
#include "tests/support/temp_dir.h"

namespace Pack {
namespace {

using namespace Engine;
using testing::ElementsAre;
using testing::HasSubstr;

Testing::ProcessResult RunPack(const Testing::TempDir& content, const std::string& out) {
  return Testing::RunProcess(
      {Testing::BuildPath("bin/lumo-pack"), content.Path(), "--package", "Area", "--version", "7", "--out", out});
}

TEST(LumoPack, GivesTheSameBytesWhereverAndWheneverTheContentWasWritten) {
  const Testing::TempDir first, second, out;
  for (const char* name : {"a/1.txt", "a/2.txt", "b.txt"}) first.Write(name, name);
  // The same files in another order, plus one with a leading dot. The equal results below show
  // that neither the order of writing nor the dot file has an effect.
  for (const char* name : {"b.txt", "a/.swap", "a/2.txt", "a/1.txt"}) second.Write(name, name);
  // Each file holds its own path as text, which gives 7 + 7 + 5 = 19 bytes. The two files of
  // folder a share a bundle.
  EXPECT_EQ(RunPack(first, out.Path("1")).output, "Area 7: 3 files in 2 bundles, 2 of them new (19 bytes)\n");
  EXPECT_EQ(RunPack(second, out.Path("2")).exit_code, 0);
  EXPECT_EQ(Testing::RunProcess({"diff", "-r", out.Path("1"), out.Path("2")}).output, "");
  // sha256sum prints the digest, then a space and the file name, so the .hash file must hold
  // exactly the digest of the manifest, with no line break after it.
  EXPECT_THAT(Testing::RunProcess({"sha256sum", out.Path("1/Area_7.manifest")}).output,
              testing::StartsWith(out.Read("1/Area_7.hash") + " "));
}

TEST(LumoPack, NamesTheFaultyFileInOneLineAndPublishesNothing) {
  // Path, text and a part of the expected complaint. In the third script the long string ends on
  // the second line, so that is the line to be named.
  const std::tuple<const char*, const char*, const char*> faults[] = {
      {"ui/a.template.json", "{", "line 1"},
      {"lua/a.lua", "local a = 1\nlocal b = = 2", "line 2"},
      {"lua/a.lua", "local a = 1 [[one\ntwo]]", "line 2"},
      {"lua/a.lua", "\x1bLua", "binary"},
      {"tables/LayerConf.textproto", "Nonsense: 1", "Nonsense"},
      {"tables/NoSuchConf.textproto", "", "NoSuchConf"},
      {"package.json", R"({"tag": {}})", "\"tag\""},
      {"package.json", R"({"tags": {"a": ["typo"]}})", "typo"},
      {"package.json", R"({"onDemand": ["typo"]})", "typo"}};
  for (const auto& [path, text, complaint] : faults) {
    const Testing::TempDir content, out;
    // A sound neighbour in every case. It starts with a byte order mark and would raise an error
    // if it were run, so the single line expected below also shows that it is accepted and only
    // compiled.
    content.Write("a/sound.lua",
                  "\xEF\xBB\xBF"
                  "error 'compiled, but never run'");
    content.Write(path, text);
    const auto [exit_code, output] = RunPack(content, out.Path());
    EXPECT_EQ(exit_code, 2);
    // The matcher wants one line with both the path and the complaint, so any further output fails
    // the test as well.
    EXPECT_THAT(Text::Lines(output), ElementsAre(AllOf(HasSubstr(path), HasSubstr(complaint))));
    EXPECT_THAT(Files::List(out.Path()), ElementsAre());
  }
}

TEST(LumoPack, RefusesAVersionThatWouldNotReachThePlayersOrWouldNotStart) {
  const struct {
    std::string script;
    std::vector<std::string> options;
    std::string complaint;  // Empty where it is accepted.
  } cases[] = {{"return 2", {"--version", "7"}, "Default 7 is published"},
               {"return 1", {"--version", "7"}, ""},
               {"return 2", {"--version", "7", "--ship"}, ""},
               {"return 2", {"--version", "8"}, ""},
               {"", {"--version", "8"}, "lua/Bootstrap/main.lua is missing, excluded or empty"},
               {"return 2", {"--version", "8", "--ship"}, "buildCode is 7"},
               {"return 2", {"--version", "8.1"}, "integer"},
               {"return 2", {"--version", "07"}, "leading zero"},
               {"return 2", {"--version", "0"}, "positive"},
               {"return 2", {"--version", "4294967296"}, "integer"},
               {"return 2", {"--version", "8.1", "--ship", "--package", "Area"}, ""}};
  for (const auto& [script, options, complaint] : cases) {
    const Testing::TempDir content, out;
    content.Write("BuildInfos.json", R"({"buildCode": "7"})");
    content.Write("lua/Bootstrap/main.lua", "return 1");
    // Version 7 is published twice with the same content: "before" stays untouched as the
    // reference, and "after" is where the program under test writes.
    PackContent({content.Path(), out.Path("before"), "7"});
    PackContent({content.Path(), out.Path("after"), "7"});

    // Changed only after version 7 was published. "return 1" repeats the published content, so
    // packing 7 again is accepted, while "return 2" differs and is refused unless it is shipped.
    content.Write("lua/Bootstrap/main.lua", script);
    std::vector<std::string> command = {Testing::BuildPath("bin/lumo-pack"), content.Path(), "--out",
                                        out.Path("after")};
    command.insert(command.end(), options.begin(), options.end());
    const auto [exit_code, output] = Testing::RunProcess(command);
    EXPECT_EQ(exit_code, complaint.empty() ? 0 : 2) << output;
    // An accepted pack may change its folder, so only refused ones are compared with the
    // reference.
    if (complaint.empty()) continue;
    EXPECT_THAT(Text::Lines(output), ElementsAre(HasSubstr(complaint)));
    EXPECT_EQ(Testing::RunProcess({"diff", "-r", out.Path("before"), out.Path("after")}).output, "");
  }
}

TEST(Pack, MakesNoGameThatWouldNotStart) {
  // The rules tag everything under lua as late and put that tag on demand, which would keep the
  // entry script out of what the game starts with.
  const std::pair<std::string, std::string> entry = {"lua/Bootstrap/main.lua", "return 1"},
                                            build = {"BuildInfos.json", R"({"buildCode": "7"})"},
                                            rules = {"package.json",
                                                     R"({"tags": {"late": ["lua"]}, "onDemand": ["late"]})"};
  // Files, whether to ship, and the complaint. The first and last cases ship; the middle one shows
  // that the entry script is needed for an update too.
  const std::tuple<std::map<std::string, std::string>, bool, const char*> cases[] = {
      {{entry}, true, "BuildInfos.json is missing"},
      {{{"lua/main.lua", "return 1"}}, false, "lua/Bootstrap/main.lua is missing"},
      {{entry, build, rules}, true, "lua/Bootstrap/main.lua is on demand"}};
  for (const auto& [files, ship, complaint] : cases) {
    const Testing::TempDir content, out;
    for (const auto& [path, text] : files) content.Write(path, text);
    EXPECT_THAT([&] { PackContent({content.Path(), out.Path(), "7", "Default", ship}); },
                testing::ThrowsMessage<FormatError>(HasSubstr(complaint)));
    EXPECT_THAT(Files::List(out.Path()), ElementsAre());
  }
}

TEST(LumoPack, WarnsOfAnUpdateThatNobodyTakesAndOfARepeatedKey) {
  const Testing::TempDir content, out;
  content.Write("lua/Bootstrap/main.lua", "return 1");
  // Version 10 is published first, so that the 9 packed into the same folder below is older than
  // what is there.
  PackContent({content.Path(), out.Path("android_1.1"), "10"});
  // As text, 1.10.3 begins with 1.1, but its update folder is android_1.10. The versions must
  // therefore be compared by their numbers and not as a prefix.
  content.Write("application.json", R"({"version": "1.10.3"})");
  content.Write("tables/LayerConf.textproto", "LayerMap { key: 3 value { } } LayerMap { key: 3 value { id: 1 } }");
  const auto pack = [&](const std::string& folder) {
    return Text::Lines(Testing::RunProcess({Testing::BuildPath("bin/lumo-pack"), content.Path(), "--version", "9",
                                            "--out", out.Path(folder)})
                           .output);
  };
  // These are warnings only: the last line still reports the finished pack, with the script,
  // application.json and the table as its 3 files.
  EXPECT_THAT(pack("android_1.1"),
              ElementsAre(HasSubstr("LayerMap has the key 3 twice"), HasSubstr("Default 10 is published already"),
                          HasSubstr("players of version 1.10.3"), HasSubstr("Default 9: 3 files")));
  // Nothing was published in this folder and its name suits version 1.10.3, so just the repeated
  // key is left to warn of.
  EXPECT_THAT(pack("android_1.10"), ElementsAre(HasSubstr("the key 3 twice"), HasSubstr("Default 9: 3 files")));
}

TEST(LumoPack, PacksALinkedFileAndRefusesAnyOtherLink) {
  const Testing::TempDir elsewhere;
  elsewhere.Write("folder/a.lua", "return 1");
  // The target of the link and the expected line. A link to a file counts like a file, so with
  // lua/main.lua there are 2; a link to a folder or to nothing is refused.
  const std::pair<const char*, const char*> cases[] = {{"folder/a.lua", "2 files"},
                                                       {"folder", "lua/link: a link must lead to a file"},
                                                       {"nothing", "lua/link: a link must lead to a file"}};
  for (const auto& [target, line] : cases) {
    const Testing::TempDir content, out;
    content.Write("lua/main.lua", "return 1");
    // The second link has a leading dot and the same target, yet it must neither raise the count
    // nor add a complaint.
    for (const char* link : {"lua/link", "lua/.left-out"})
      std::filesystem::create_symlink(elsewhere.Path(target), content.Path(link));
    EXPECT_THAT(Text::Lines(RunPack(content, out.Path()).output), ElementsAre(HasSubstr(line)));
  }
}

TEST(Pack, EncodesTablesFromTheirText) {
  const Testing::TempDir content, out;
  content.Write("tables/LayerConf.textproto", "LayerMap { key: 1 value { id: 1 } }");
  const Manifest manifest = PackContent({content.Path(), out.Path(), "1", "Area"}).manifest;
  // The table is listed under .bytes instead of .textproto, the name by which it is found once
  // encoded.
  ASSERT_TRUE(manifest.FindFile("tables/LayerConf.bytes"));
  // The bundle consists of the encoded table alone, 8 bytes here, with no header around it.
  EXPECT_EQ(Text::ToHex(out.Read(manifest.bundles[0].FileName())), "0a06080112020801");
}

TEST(Pack, FollowsReferencesThroughCycles) {
  const Testing::TempDir content, out;
  // x leads to y and y leads back to x, so the search has to remember where it has been in order
  // to end. The caption "d" equals the name of a folder but names no file in it, so it must not
  // draw in bundle d.
  content.Write("a/x.json", R"({"next": ["@b/y"], "caption": "d"})");
  content.Write("b/y.template.json", R"({"back": "a/x", "sprite": "c/atlas#star"})");
  // The sprite reference c/atlas#star leads here: the part after # is no part of the file's name.
  content.Write("c/atlas.png", "picture");
  content.Write("d/unused.png", "unused");
  std::vector<std::string> needed;
  for (const Bundle& bundle : PackContent({content.Path(), out.Path(), "1", "Area"}).manifest.BundlesFor("a/x"))
    needed.push_back(bundle.name);
  EXPECT_THAT(needed, ElementsAre("a", "b", "c"));
}

TEST(Pack, ShippingLeavesOnlyThisVersionAndOtherPeoplesFiles) {
  const Testing::TempDir content, out;
  out.Write("notes.txt", "");
  content.Write("a.txt", "1");
  PackContent({content.Path(), out.Path(), "1", "Area"});
  content.Write("a.txt", "abc");
  PackContent({content.Path(), out.Path(), "2", "Area", /*ship=*/true});
  // The manifest, hash and bundle of version 1 are gone, but notes.txt, which the packer did not
  // write, stays. The bundle is named by the SHA-256 of its bytes, here those of "abc".
  EXPECT_THAT(Files::List(out.Path()),
              ElementsAre("Area.version", "Area_2.hash", "Area_2.manifest",
                          "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad.bundle", "notes.txt"));
}

}  // namespace
}  // namespace Pack
