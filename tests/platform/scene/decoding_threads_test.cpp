/*
 * Tests how a content library decodes files on other threads before they are loaded. A latch holds
 * up each decoding of a sheet off the main thread, so a test can look at the library while that
 * work is unfinished and then let it go. A sheet notes whether the main thread decoded it, which
 * tells a result made ahead from one that the load made itself. The fixture renews the latch and
 * the files, and Finish opens the latch and steps until the given assets are done.
 */
#include <latch>
#include <thread>

#include "platform/reflect/describe.h"
#include "platform/scene/content.h"
#include "tests/support/scene/scene_test.h"

namespace Engine {
namespace {

using testing::HasSubstr;

struct Sheet final : Asset {
  std::string text;
  bool decoded_here = false;
};

// Made of the sheet in the same file, as a sprite is of its picture.
struct Print final : Asset {
  std::shared_ptr<Sheet> sheet;
};

struct Easel final : Component {
  std::shared_ptr<Sheet> sheet;
  Ref<SceneObject> spare;
};

const std::thread::id kMainThread = std::this_thread::get_id();
std::unique_ptr<std::latch> gate;

// On another thread it waits for the gate.
std::shared_ptr<Asset> DecodeSheet(std::string_view bytes) {
  const auto sheet = std::make_shared<Sheet>();
  sheet->decoded_here = std::this_thread::get_id() == kMainThread;
  // The main thread must not wait here: it is the one that opens the gate, so it would hang.
  if (!sheet->decoded_here) gate->wait();
  if (bytes == "damaged") throw FormatError("it is damaged");
  sheet->text = bytes;
  return sheet;
}

std::shared_ptr<Asset> ImportPrint(ImportedFile& file) {
  const auto print = std::make_shared<Print>();
  // Asks the library for the sheet, so one that was decoded ahead is taken over and not decoded
  // again.
  print->sheet = file.library.Load<Sheet>(file.path);
  return print;
}

void RegisterTestTypes(TypeRegistry& types) {
  types.Class<Sheet, Asset>("Tests.Sheet")
      .With(Importer{{".sheet"}, [](ImportedFile& file) { return file.decoded; }, &DecodeSheet});
  // Both types claim the same extension, so the type asked for decides which importer runs. This
  // one has no decoding function of its own.
  types.Class<Print, Asset>("Tests.Print").With(Importer{{".sheet"}, &ImportPrint});
  types.Class<Easel, Component>("Tests.Easel").Field<&Easel::sheet>("Sheet").Field<&Easel::spare>("Spare");
}

class DecodingAhead : public Testing::SceneTest {
 protected:
  DecodingAhead() : SceneTest({RegisterTestTypes}) {
    gate = std::make_unique<std::latch>(1);
    // Each file holds its own name as its text, so "damaged" is the one that DecodeSheet rejects.
    for (const std::string name : {"one", "two", "three", "damaged"}) AddContent("art/" + name + ".sheet", name);
  }

  void Finish(const ContentLibrary::DecodedAssets& assets) {
    gate->count_down();
    EXPECT_TRUE(StepUntil([&] { return std::ranges::all_of(assets, [](const auto& a) { return a->IsDone(); }); }));
  }

  ContentLibrary& library = Resources::Library();
};

TEST_F(DecodingAhead, OtherThreadsDecodeWhatATemplateAndThoseInItName) {
  AddContent("ui/row.template.json", R"({ "Easel": { "Sheet": "art/two" } })");
  AddContent("ui/spare.template.json", R"({ "Easel": { "Sheet": "art/three" } })");
  AddContent("ui/window.template.json",
             R"({ "name": "a \"quoted\" name", "Easel": { "Sheet": "art/one", "Spare": "@ui/spare" },
    "children": [ { "template": "ui/row" }, { "template": "ui/row" } ] })");
  const auto ahead = library.DecodeAhead("ui/window", ClassType<SceneObject>());
  // One comes from the window, two from the row, which is included twice but counted once, and
  // three from the template that Spare names.
  EXPECT_EQ(ahead.size(), 3);
  EXPECT_EQ(library.DecodeAhead("ui/window", ClassType<Asset>()), ahead) << "An asset may be a template";
  // The gate is still shut, so this sheet can only have been decoded here.
  EXPECT_TRUE(library.Load<Sheet>("art/three")->decoded_here) << "A load never waits for the threads";
  Finish(ahead);
  const auto window = library.LoadTemplate("ui/window");
  for (const auto& easel : window->GetComponentsInChildren<Easel>(true)) EXPECT_FALSE(easel->sheet->decoded_here);
  // The template has been loaded by now, so nothing is left to decode ahead.
  EXPECT_TRUE(library.DecodeAhead("ui/window", ClassType<SceneObject>()).empty());
}

TEST_F(DecodingAhead, WhatIsMadeOfADecodedAssetLeavesItToThat) {
  const auto ahead = library.DecodeAhead("art/one", ClassType<Print>());
  Finish(ahead);
  EXPECT_FALSE(library.Load<Print>("art/one")->sheet->decoded_here);
}

TEST_F(DecodingAhead, WhatNeedsNoDecodingIsReadThereForOneLoad) {
  for (const Type* type : {&ClassType<TextAsset>(), &ClassType<Object>()}) {
    AddContent("notes.txt", "first");
    const auto ahead = library.DecodeAhead("notes", *type);
    Finish(ahead);
    AddContent("notes.txt", "second");
    // The text read ahead is served although the file has changed since. It serves until the
    // unload, after which the file is read anew.
    EXPECT_EQ(library.Load<TextAsset>("notes")->Text(), "first");
    library.UnloadAll();
    EXPECT_EQ(library.Load<TextAsset>("notes")->Text(), "second");
    library.UnloadAll();
  }
}

TEST_F(DecodingAhead, AnErrorIsRaisedByTheLoad) {
  // A failed decoding counts as done too. Its error is kept for the load.
  Finish(library.DecodeAhead("art/damaged", ClassType<Sheet>()));
  EXPECT_THROW(library.Load<Sheet>("art/damaged"), FormatError);
}

TEST_F(DecodingAhead, NobodyWaitsForWhatIsNotWantedAnyMore) {
  for (const char* sheet : {"art/one", "art/two", "art/three"}) library.DecodeAhead(sheet, ClassType<Sheet>());
  EXPECT_EQ(library.Load<Sheet>("art/one")->text, "one");
  library.UnloadAll();
  gate->count_down();
  // The unloaded decodings were still held at the gate, so they need a few steps to run out.
  EXPECT_TRUE(StepUntil([&] { return !library.IsDecodingUnloaded(); }));
}

TEST_F(DecodingAhead, AnUnloadNeitherServesNorAwaitsTheLoadsThatBeginAfterIt) {
  const auto decode = [&] { return library.DecodeAhead("art/one", ClassType<Sheet>()); };
  library.UnloadAll();
  const auto before = decode();
  EXPECT_FALSE(library.IsDecodingUnloaded());
  library.UnloadAll();
  EXPECT_TRUE(library.IsDecodingUnloaded());
  // The earlier decoding began before the unload, so a new request must start another.
  EXPECT_NE(decode(), before) << "The file may have changed";
  Finish(before);
}

}  // namespace
}  // namespace Engine
