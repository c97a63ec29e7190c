// The snippets of the README and the guides, taken from their text and run against the sample game.
#include <filesystem>
#include <set>
#include <sstream>

#include "platform/base/deployment.h"
#include "platform/base/files.h"
#include "platform/base/format.h"
#include "platform/reflect/convert.h"
#include "platform/scene/content.h"
#include "tests/support/app/app_test.h"
#include "tests/support/paths.h"
#include "tools/pack/pack.h"

namespace Match3 {
namespace {

using namespace Engine;
using Testing::SourcePath;

// One fenced block of a guide. ReadSnippets fills the first two fields by position, so they have
// to stay first and in this order.
struct Snippet {
  std::string guide;  // "scripting"
  std::string place;  // "scripting.md:12"
  std::string language;
  std::string kind;  // The fence's second word.
  std::string text;
};

// Each line that holds a fence flips between text and snippet: an opening fence adds a snippet,
// the lines after it go to the last one added, and a closing fence adds nothing. Lines count from
// 1, and `place` names the opening fence.
void ReadSnippets(const std::filesystem::path& file, std::vector<Snippet>& snippets) {
  std::istringstream lines(Files::Read(file.string()));
  bool inside = false;
  int number = 0;
  for (std::string line; std::getline(lines, line);) {
    ++number;
    const size_t fence = line.find("```");
    if (fence == std::string::npos) {
      if (inside) snippets.back().text += line + '\n';
    } else if ((inside = !inside)) {
      Snippet& snippet = snippets.emplace_back(file.stem(), Format("{0}:{1}", file.filename().string(), number));
      // A fence followed by "json template" gives the language "json" and the kind "template". A
      // bare fence leaves both empty, and neither test picks such a snippet up.
      std::istringstream(line.substr(fence + 3)) >> snippet.language >> snippet.kind;
    }
  }
}

std::vector<Snippet> AllSnippets() {
  std::vector<Snippet> snippets;
  ReadSnippets(SourcePath("README.md"), snippets);
  for (const auto& entry : std::filesystem::directory_iterator(SourcePath("docs"))) {
    if (entry.path().extension() == ".md") ReadSnippets(entry.path(), snippets);
  }
  // A directory is listed in no fixed order, hence the sort. It is stable, so the snippets of one
  // guide still run in the order of their text.
  std::ranges::stable_sort(snippets, {}, &Snippet::guide);
  return snippets;
}

using GuidesTest = Testing::AppTest;

TEST_F(GuidesTest, EveryLuaSnippetRuns) {
  const Testing::TempDir area;
  area.Write("package.json", R"({ "tags": { "forest": ["forest"] } })");
  area.Write("forest/map.template.json", R"({ "name": "Forest" })");
  // Packed into the folder behind the cdn host, at the same ovk/area path that the snippets are
  // given below.
  Pack::PackContent({area.Path(), servers.DataPath("cdn/ovk/area"), "12", "Area"});

  StartGame();
  // The script returns a function, which is then called once for each Lua snippet.
  const Value run = RunInGame(Files::Read(SourcePath("tests/app/guides.lua")));
  for (const Snippet& snippet : AllSnippets()) {
    if (snippet.language != "lua") continue;
    SCOPED_TRACE(snippet.place);
    EXPECT_NO_THROW(CallFunction(*run.AsFunction(), snippet.guide, snippet.place, snippet.text,
                                 Deployment::Host("cdn") + "/ovk/area"));
    // Delayed work gets ten frames to fail in, so that its error is reported under the snippet
    // that caused it.
    StepFrames(10, 0.1f);
    EXPECT_THAT(TakeErrors(), testing::IsEmpty());
  }

  for (const std::string line :
       {"landed", "a frame later", "answered", "loaded\tForest", "Crate\t1", "1\t0\t15", "collect\t20\tof\t15"}) {
    // The spaces keep the index bracket apart from Lua's long string brackets: PRINTED[ [[landed]]
    // ]. Comparing with true turns a missing entry into false.
    const std::string printed = Format("return PRINTED[ [[{0}]] ] == true", line);
    EXPECT_TRUE(StepUntil([&] { return RunInGame(printed).AsBool(); })) << "nothing printed " << line;
  }
}

TEST_F(GuidesTest, EverySceneSnippetLoads) {
  StartGame();
  std::set<std::string> kinds;
  int count = 0;
  for (const Snippet& snippet : AllSnippets()) {
    // A JSON block without a second word is skipped, as nothing says what to load it as.
    if (!snippet.language.starts_with("json") || snippet.kind.empty()) continue;
    SCOPED_TRACE(snippet.place);
    kinds.insert(snippet.kind);
    // The counter gives each snippet a path of its own, such as guide/1, so none replaces an
    // earlier one.
    const std::string location = Format("guide/{0}", ++count);
    AddContent(Format("{0}.{1}.json", location, snippet.kind), snippet.text);
    if (snippet.kind == "template") {
      EXPECT_NO_THROW(Instantiate(Resources::Library().LoadTemplate(location)));
    } else {
      EXPECT_NO_THROW(Resources::Library().Load(location, ClassType<Asset>()));
    }
    StepFrames(2);
    EXPECT_THAT(TakeErrors(), testing::IsEmpty());
  }
  // Shows that the loop found something to load.
  EXPECT_THAT(kinds, testing::Contains("template"));
}

}  // namespace
}  // namespace Match3
