/*
 * Lists the fuzz targets by name, each with a function that makes its seed inputs and one that
 * runs a single input. Seeds are fixed text, freshly written empty data, or files of the source
 * tree, some of them converted first. A run hands the bytes to one parser or text label and mostly
 * goes on to use or write back what came out, so that later steps see odd data too. Two runs also
 * check a result and throw std::logic_error when it is wrong. Some seeds and runs share the
 * harness's scratch folder.
 */
#include <stdexcept>

#include "assets/update/pharon.h"
#include "config/store/data.h"
#include "core/kit/quasi/zip_ext.h"
#include "editor/model/level/level_meta.h"
#include "editor/remote/ai/ai_tasks_parser.h"
#include "editor/remote/progress/curve_csv.h"
#include "formats/messages/catalog.h"
#include "formats/save/user_data.h"
#include "fuzz/harness.h"
#include "platform/base/files.h"
#include "platform/base/json.h"
#include "platform/base/text.h"
#include "platform/net/url.h"
#include "platform/packages/package_store.h"
#include "platform/scene/content.h"
#include "platform/scene/scene_manager.h"
#include "platform/ui/text/rich_text.h"
#include "platform/vendor/chat/chat_protocol.h"
#include "rawdata/ItemConf.pb.h"
#include "tools/pack/pack.h"
#include "ui/emoji/emoji_text.h"

namespace Fuzz {
namespace {

using namespace Engine;
using Match3Editor::LevelMeta;
using Inputs = std::vector<Bytes>;

// Makes a seed function from a fixed list. The list is captured by value, because the returned
// function outlives the argument. An empty list, as "zip" has, gives a target without seeds.
auto Literally(Inputs inputs) {
  return [inputs](const Harness&) { return inputs; };
}

// The first byte chooses the table.
void ReadMessage(const Harness&, const Bytes& input) {
  const auto& tables = Formats::Messages::kTables;
  // The remainder turns every byte value into a valid index: with 10 tables, byte 255 picks table
  // 5.
  const Formats::TableLayout& layout = *tables[static_cast<uint8_t>(At(input, 0)) % tables.size()];
  const auto message = layout.create();
  Formats::DeserializeInto(layout, std::string_view(input).substr(1), message.get());
  // Written back so that the serializer also meets whatever the reader has accepted.
  Formats::Serialize(layout, message.get());
}

// One seed for each table, in the layout that ReadMessage expects.
Inputs EmptyMessages(const Harness&) {
  Inputs inputs;
  for (const Formats::TableLayout* layout : Formats::Messages::kTables) {
    // The size is read before the push, so it is the index of this table: the first seed starts
    // with byte 0, the second with byte 1. ReadMessage then picks the same table again, as long as
    // there are no more than 256.
    inputs.push_back(static_cast<char>(inputs.size()) + Formats::Serialize(*layout, layout->create().get()));
  }
  return inputs;
}

// Adds the whole input at once and takes frames until the reader has no more. One input can thus
// hold several messages.
void ReadChatLines(const Harness&, const Bytes& input) {
  ChatProtocol::LineReader reader;
  reader.Add(input);
  while (const auto frame = reader.Next()) ChatProtocol::MessageFrom(*frame);
}

Inputs LevelFiles(const Harness& harness) {
  Inputs levels = harness.SourceFiles("content/editor/levels", ".json");
  // The sources are JSON, but the "level_file" target reads the binary form. Each source has to
  // parse, as the result is used without a check.
  for (Bytes& level : levels) level = LevelMeta::Deserialize(level)->SerializeToBinary(1);
  return levels;
}

Inputs TableFiles(const Harness& harness) { return {harness.SampleTable("ItemConf")->GetBytes()}; }

void ReadTable(const Harness&, const Bytes& input) {
  using gen::conf::conf_loader::Data;
  // The tables are shared by the whole process. Without this, rows of the previous input would
  // still be there and a finding might depend on the order of inputs.
  Data::Clear();
  Deref(Data::Loaders().TryGet("ItemConf"))(input);
  // The visitor takes anything and does nothing; only the walk over the loaded rows matters.
  Data::RangeItemMap([](auto&&...) {});
}

// Packing also fills the scratch folder "package", the one ReadManifest opens its store on. The
// seeds must therefore be made before the first run with the same harness.
Inputs Manifests(const Harness& harness) {
  return {Pack::PackContent({harness.SourcePath("content/Groups"), harness.Scratch().Path("package"), "1", "Area"})
              .manifest.ToJson()};
}

// With a hash file that matches, and the bundles of the sound manifest to read from.
void ReadManifest(const Harness& harness, const Bytes& input) {
  // The hash is computed from the input itself, so that a mutated manifest still agrees with its
  // hash.
  const Manifest manifest = Manifest::Parse(input, PackageFiles::HashOf(input));
  PackageStore store("Default", {.folder = harness.Scratch().Path("package")});
  for (const PackedFile& file : manifest.files) {
    manifest.BundlesFor(file.path);
    store.Read(manifest.bundles[file.bundle], file);
  }
}

// Unpacks into "jail/out", deletes that folder, and then expects "jail" to be empty. An entry
// named "../x" that got out would lie at "jail/x" and survive the deletion. Deleting also leaves a
// clean start for the next input.
void Unzip(const Harness& harness, const Bytes& input) {
  const std::string archive = harness.Scratch().Path("in.zip"), folder = harness.Scratch().Path("jail/out");
  Files::Write(archive, input, {.durable = false});
  LumoKit::Quasi::ZipExt::UnZipToDirectory(archive, folder);
  Files::DeleteDirectory(folder);
  if (!Files::ListRecursive(harness.Scratch().Path("jail")).empty()) throw std::logic_error("an entry left its folder");
}

// A content source with exactly one file. Read ignores the path, so callers have to ask Contains
// first.
class OneFile final : public ContentSource {
 public:
  OneFile(std::string path, Bytes bytes) : path_(std::move(path)), bytes_(std::move(bytes)) {}
  bool Contains(std::string_view path) const override { return path == path_; }
  Bytes Read(std::string_view) const override { return bytes_; }

 private:
  std::string path_;
  Bytes bytes_;
};

// The windows' building blocks come from the sample content. What the file describes also runs for a frame.
void ReadSceneFile(const Harness& harness, const Bytes& input) {
  ContentLibrary content(std::make_shared<FolderSource>(harness.SourcePath("content")));
  content.Mount(std::make_shared<OneFile>("in.template.json", input));
  const Ref<SceneObject> canvas = Instantiate(Resources::Library().LoadTemplate("ui/canvas"));
  // Declared after the content and the canvas, so it runs before either of them goes away, and
  // also when instantiating throws.
  const ScopeExit clean_up([&] {
    DestroyImmediate(canvas);
    content.UnloadAll();
    World::RunFrame();
  });
  Instantiate(content.LoadTemplate("in"), canvas->GetTransform());
  World::RunFrame();
}

// Works for any component with SetText, and is used with two label types. The frame makes the
// label process its text; the canvas is destroyed even if that throws.
template <class Label>
void ShowText(const Harness&, const Bytes& input) {
  const Ref<SceneObject> canvas = Instantiate(Resources::Library().LoadTemplate("ui/canvas"));
  const ScopeExit clean_up([&] { DestroyImmediate(canvas); });
  SceneObject::Create("Label", canvas->GetTransform())->AddComponent<Label>()->SetText(input);
  World::RunFrame();
}

void ReadRedirect(const Harness&, const Bytes& input) {
  Url::TryParse(input);
  // Uses the text after the "?" whether or not the whole URL parsed. The seed gives
  // "code=a%20b&state=c", which is taken apart and put together again.
  BuildQuery(ParseQuery(Text::SplitOnce(input, "?").second));
}

// Whatever is imported must come back from the server as it was pushed.
void ImportCurves(const Harness&, const Bytes& input) {
  using Match3Editor::LCEFlatBufferHelper;
  for (const auto& [level, curves] : Match3Editor::ParseCurveCsv(input)) {
    // Both sides are dereferenced, so the curves are compared by value and not by address.
    if (*LCEFlatBufferHelper::Deserialize(LCEFlatBufferHelper::Serialize(*curves)) != *curves) {
      throw std::logic_error("the curves of level " + level + " changed in their file");
    }
  }
}

}  // namespace

// Built at the first call and kept until the program ends, so a caller may hold a pointer to an
// entry. Names should differ, since a search by name stops at the first match.
const std::vector<Target>& Targets() {
  static const std::vector<Target> targets = {
      {"message", EmptyMessages, ReadMessage},
      {"status_file",
       Literally(
           {R"({"_meta_auto_gen_": {"id": "7"}, "servers": [{"url": "u", "version_min": "1.0", "version_max": "2.0.1"}]})"}),
       [](const Harness&, const Bytes& input) {
         // Version 1.8 lies between the seed's 1.0 and 2.0.1, so the unchanged seed has a server
         // in range.
         Assets::AssetUpdate::Pharon::Parse(input).QueryServer(Assets::Version({1, 8}));
       }},
      {"chat",
       Literally({R"({"id": 1, "from": 2, "to": 3, "type": 52, "text": "hello", "time": 4})"
                  "\n"}),
       ReadChatLines},
      {"save", Literally({Formats::Serialize(gen::fbs::UserDataT())}),
       [](const Harness&, const Bytes& input) {
         Formats::Serialize(*Formats::Deserialize<gen::fbs::UserDataT>(input));
       }},
      {"level_file", LevelFiles,
       [](const Harness&, const Bytes& input) {
         // A refused input gives null and ends here. What is accepted is written in the other
         // format: binary to JSON here, JSON to binary in "level_json".
         if (const auto level = LevelMeta::DeserializeFlatbuffers(input, true)) level->SerializeToJson(1);
       }},
      {"level_json", [](const Harness& harness) { return harness.SourceFiles("content/editor/levels", ".json"); },
       [](const Harness&, const Bytes& input) {
         if (const auto level = LevelMeta::Deserialize(input)) level->SerializeToBinary(1);
       }},
      {"table", TableFiles, ReadTable},
      {"manifest", Manifests, ReadManifest},
      {"zip", Literally({}), Unzip},
      {"scene", [](const Harness& harness) { return harness.SourceFiles("content/ui", ".template.json"); },
       ReadSceneFile},
      {"rich_text",
       Literally({"<b>a<color=#ff0000>b</color></b> <size=80%>你好</size><br><link=x>مرحبا</link><sprite=0>"}),
       ShowText<RichText>},
      {"emoji", Literally({"a👨‍👩‍👧 🇩🇪 1️⃣ 👍🏽"}), ShowText<LumoKit::UI::EmojiText>},
      {"sign_in_redirect", Literally({"http://127.0.0.1:8080/?code=a%20b&state=c"}), ReadRedirect},
      {"tasks",
       Literally({R"({"result": {"is_win": false, "is_win_1": true, "message": {"completion": [0.2, 0.7, 1]}}})"}),
       [](const Harness&, const Bytes& input) { Match3Editor::AiTasksParser::ExtractWinProgress(input); }},
      {"curve_csv", Literally({"1,0,3,0.25,0.5,1\n1,-2,1,1\n"}), ImportCurves},
  };
  return targets;
}

}  // namespace Fuzz
