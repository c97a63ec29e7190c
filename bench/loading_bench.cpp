/*
 * Measures how loading holds up the frames and how much it costs. Pictures, a template and a sound
 * bank are generated into a temporary directory, then loaded from there. For the pictures and the
 * bank, LongestFrame runs the world until the load is done, and the worst frame is set against
 * decoding one file in a single go. The template is timed directly against parsing its JSON.
 */
#include <cstdlib>

#include "bench/bench.h"
#include "platform/base/errors.h"
#include "platform/base/files.h"
#include "platform/base/json.h"
#include "platform/base/random.h"
#include "platform/packages/package.h"
#include "platform/reflect/type_registry.h"
#include "platform/render/texture.h"
#include "platform/scene/content.h"
#include "platform/scene/world.h"
#include "platform/ui/ui_types.h"
#include "platform/vendor/audio/audio_engine.h"
#include "tests/support/temp_dir.h"

namespace {

using namespace Engine;

// The seconds of the longest frame until `done`.
double LongestFrame(const std::function<bool()>& done) {
  // `done` is asked before each frame, so work that is already finished gives 0. There is no limit
  // on the frames: `done` has to become true at some point.
  double longest = 0;
  while (!done()) longest = std::max(longest, Bench::Seconds([] { World::RunFrame(); }));
  return longest;
}

Bytes MakePicture() {
  constexpr int32_t kSide = 1024;
  Texture2D picture(kSide, kSide);
  std::vector<uint8_t> pixels(picture.RawData().size());
  Random random(1);
  // Noise does not compress away as a flat colour would, so decoding has real work to do. The
  // fixed seed gives the same picture in every run.
  for (uint8_t& byte : pixels) byte = static_cast<uint8_t>(random.Range(0, 8));
  picture.Write({0, 0, kSide, kSide}, pixels);
  return picture.EncodeToPNG();
}

// Three minutes of mono at half the rate that the device takes.
Bytes MakeTune() {
  // Writes the lowest byte first, as WAV needs: 22050 is 0x5622 and becomes 22 56 00 00 in four
  // bytes.
  const auto number = [](uint64_t value, size_t size) {
    Bytes text;
    for (; size > 0; --size, value >>= 8) text += static_cast<char>(value & 0xFF);
    return text;
  };
  // Two bytes for each sample make 7,938,000 bytes of sound.
  constexpr uint32_t kRate = 22050, kSize = kRate * 180 * 2;
  // The RIFF size leaves out its own first 8 bytes, which makes 36 bytes of header plus the
  // samples. The format fields say PCM, one channel, the rate, the bytes per second, 2 bytes a
  // frame and 16 bits.
  Bytes tune = "RIFF" + number(kSize + 36, 4) + "WAVEfmt " + number(16, 4) + number(1, 2) + number(1, 2) +
               number(kRate, 4) + number(kRate * 2, 4) + number(2, 2) + number(16, 2) + "data" + number(kSize, 4);
  // A sawtooth that climbs by 300 a sample and wraps at 20,000, about 331 times a second. It stays
  // within the positive range of a signed 16-bit sample.
  for (uint32_t i = 0; i < kSize / 2; ++i) tune += number(i * 300 % 20000, 2);
  return tune;
}

// A column of rows, each with a picture and a text of its own.
std::string MakeTemplate(int rows) {
  Json list = {{"RectTransform", Json::object()}, {"VerticalLayoutGroup", Json::object()}, {"children", Json::array()}};
  for (int row = 0; row < rows; ++row) {
    const Json text = {{"name", "Text"}, {"RichText", {{"Text", "Row " + std::to_string(row)}, {"FontSize", 20}}}};
    // The row carries the image and its child the text, so 750 rows make the 1,500 widgets that
    // the measure names.
    list["children"].push_back({{"name", "Row"}, {"Image", {{"Color", "#d5dbe3"}}}, {"children", Json::array({text})}});
  }
  return DumpJson(list);
}

}  // namespace

LUMO_BENCH(loading, bench) {
  Types().Include(RegisterUiTypes);
  const Testing::TempDir content;
  constexpr int kPictures = 100;
  const Bytes picture = MakePicture();
  for (int i = 0; i < kPictures; ++i) content.Write("pictures/" + std::to_string(i) + ".png", picture);
  const std::string rows = MakeTemplate(750);
  content.Write("ui/rows.template.json", rows);
  const Bytes tune = MakeTune();
  content.Write("audio/Music/tune.wav", tune);
  content.Write("audio/Music/bank.json", R"({"Events": {"Play": {"Play": "tune.wav"}}})");

  const World world;
  const auto package = std::make_shared<Package>("Default");
  package->Initialize({PlayMode::LooseFiles, content.Path()});
  package->UpdateManifest("Loose");
  const auto load_pictures = [&] {
    std::vector<std::shared_ptr<AssetHandle>> loads;
    // All loads are requested before the first frame runs, so they compete for the same frames.
    for (int i = 0; i < kPictures; ++i)
      loads.push_back(package->LoadAssetAsync("pictures/" + std::to_string(i), ClassType<Texture2D>()));
    const double longest =
        LongestFrame([&] { return std::ranges::all_of(loads, [](const auto& load) { return load->IsDone(); }); });
    for (const auto& load : loads) load->Release();
    // Runs two more frames after the releases, untimed, before the next round asks for the same
    // pictures. The counter reaches 3 on the third question and ends the loop.
    LongestFrame([frames = 0]() mutable { return ++frames > 2; });
    return longest;
  };
  // No frame may take longer than half of one decoding, a goal that a picture decoded whole within
  // a frame would miss.
  bench.CompareTimes(
      "longest frame of 100 picture loads, against decoding one", 0.5, load_pictures,
      [&] { return Bench::Seconds([&] { Bench::Keep(Texture2D::Decode(picture)); }); }, 3);

  ContentLibrary library(std::make_shared<FolderSource>(content.Path()));
  const auto load_template = [&] {
    // Unloading and the frame after it stay outside the timing, so each round loads the template
    // anew.
    library.UnloadAll();
    World::RunFrame();
    return Bench::Seconds([&] { library.LoadTemplate("ui/rows"); });
  };
  bench.CompareTimes("load a template of 1,500 widgets, against parsing its JSON", 10, load_template,
                     [&] { return Bench::Seconds([&] { Bench::Keep(ParseJson(rows)); }); });

  // SDL picks its audio driver when audio starts, so this has to come before the engine is first
  // used. The dummy driver needs no sound hardware.
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  Resources::Library().Mount(std::make_shared<FolderSource>(content.Path()));
  AudioEngine& audio = AudioEngine::Shared();
  const auto load_bank = [&] {
    // The callback writes to this local, so the function must not return before it has run.
    // Waiting for `loaded` sees to that, and only a successful load ends the wait.
    bool loaded = false;
    audio.LoadBankAsync("Music", [&](BankResult result) { loaded = result == BankResult::Success; });
    const double longest = LongestFrame([&] { return loaded; });
    audio.UnloadBank("Music");
    audio.DoUnloadBanks();
    return longest;
  };
  const auto device = SoundOutput::Shared().Device();
  // The floor decodes through the device, so the group stops here if there is none.
  if (!device) throw InvalidOperationError("there is no sound device");
  bench.CompareTimes("longest frame of a sound bank's load, against decoding it", 0.5, load_bank,
                     [&] { return Bench::Seconds([&] { Bench::Keep(device->Decode(tune)); }); });
}
