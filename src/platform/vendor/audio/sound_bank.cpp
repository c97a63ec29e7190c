/*
 * Loads a bank's JSON map into the public maps of events, initial values and parameters, and hands
 * out decoded sounds by file name. The constructor reads the whole map and checks that the files
 * it names to play exist, but decodes none of them. SoundOf starts the decoding of a file at its
 * first request and keeps the result in sounds_, where later requests and IsDecoded find it.
 * DecodeAll goes the same way ahead of time for every file of every event.
 */
#include "platform/vendor/audio/sound_bank.h"

#include <algorithm>

#include "platform/base/device.h"
#include "platform/base/digest.h"
#include "platform/base/errors.h"
#include "platform/base/files.h"
#include "platform/base/json.h"
#include "platform/base/log.h"
#include "platform/base/paths.h"
#include "platform/base/text.h"
#include "platform/reflect/json_reader.h"
#include "platform/scene/content.h"

namespace Engine {
namespace {

// A misspelt member would otherwise be a sound that silently never plays.
void CheckMembers(const Json& object, std::initializer_list<std::string_view> known) {
  if (!object.is_object()) throw FormatError("expected an object");
  for (const auto& [name, value] : object.items()) {
    if (std::ranges::find(known, name) == known.end()) throw FormatError("unknown member " + name);
  }
}

// A section that is missing counts as empty, so every section of the map is optional.
template <class Read>
void ForEachMember(const Json& parent, std::string_view section, Read read) {
  const Json* object = FindMember(parent, section);
  if (!object) return;
  for (const auto& member : object->items()) ReadAt(member.key(), [&] { read(member.key(), member.value()); });
}

// Where a list is wanted, its one element will do.
Json AsList(const Json& json) { return json.is_array() ? json : Json::array({json}); }

SoundAction ReadAction(const Json& json, std::string_view folder) {
  CheckMembers(json, {"When", "Play", "Stop", "Loop", "Volume", "VolumeParameter"});
  SoundAction action{.stop = OptionalMember<std::string>(json, "Stop").value_or(""),
                     .loop = OptionalMember<bool>(json, "Loop").value_or(false),
                     .volume = OptionalMember<float>(json, "Volume").value_or(1),
                     .volume_parameter = OptionalMember<std::string>(json, "VolumeParameter").value_or("")};
  ForEachMember(json, "When", [&](const std::string& group, const Json& value) { action.when[group] = value; });
  // Play may be one name or a list: "tap.ogg" is read as ["tap.ogg"].
  if (const Json* files = FindMember(json, "Play")) action.play = AsList(*files).get<std::vector<std::string>>();
  for (const std::string& file : action.play) {
    // A missing file fails the whole bank while it loads, not the event that would play it much
    // later.
    if (!Resources::Library().Locate(Paths::WithoutExtension(Paths::Inside(folder, file)), Paths::Extension(file))) {
      throw FormatError("there is no sound " + file);
    }
  }
  return action;
}

// Without a default the parameter starts at its maximum: {"Max": 10} gives the range 0 to 10 and
// starts at 10.
SoundParameter ReadParameter(const Json& json) {
  CheckMembers(json, {"Min", "Max", "Default"});
  const float max = OptionalMember<float>(json, "Max").value_or(1);
  return {OptionalMember<float>(json, "Min").value_or(0), max, OptionalMember<float>(json, "Default").value_or(max)};
}

// Decodes the sound, unless a run has saved its samples in the folder.
Samples DecodeOrFind(SoundDevice& device, const std::string& path, const Bytes& encoded, const std::string& folder,
                     bool save) {
  // Named for the file's content, so a changed sound never finds its old samples.
  const std::string saved = Paths::Combine(folder, Text::ToHex(Md5(encoded)));
  // A hit here skips the device's decoder altogether; the encoded file is still read, since its
  // digest is the name to look for.
  if (auto samples = Files::TryRead(saved)) return std::make_shared<const Bytes>(std::move(*samples));
  auto samples = device.Decode(encoded);
  if (!samples) throw FormatError(path + " is no sound that can be played");
  // A failed write is only logged, because the samples are already in hand and the next run can
  // decode them again.
  if (save) CatchAndLog([&] { Files::Write(saved, *samples, {.durable = false}); });
  return std::make_shared<const Bytes>(std::move(*samples));
}

}  // namespace

SoundBank::SoundBank(std::string_view name) : folder_(Paths::Inside("audio", name)) {
  const std::string path = Paths::Combine(folder_, "bank.json");
  const Bytes text = Resources::Library().Read(path);
  ReadAt(path, [&] { Read(text); });
}

void SoundBank::Read(std::string_view text) {
  const Json map = ParseJson(text);
  CheckMembers(map, {"Events", "States", "Switches", "Parameters"});
  ForEachMember(map, "Events", [&](const std::string& name, const Json& actions) {
    // The entry is made before its actions are read, so an event with an empty list still exists
    // and does nothing.
    auto& event = events[name];
    for (const Json& action : AsList(actions)) event.push_back(ReadAction(action, folder_));
  });
  // Both sections share one map, so a group named in both keeps the value from Switches, which is
  // read last.
  for (const char* section : {"States", "Switches"}) {
    ForEachMember(map, section, [&](const std::string& group, const Json& value) { initial_values[group] = value; });
  }
  ForEachMember(map, "Parameters",
                [&](const std::string& name, const Json& range) { parameters[name] = ReadParameter(range); });
}

// Files that several actions share are decoded once, as SoundOf finds them in sounds_ the second
// time.
void SoundBank::DecodeAll(bool save) {
  for (const auto& [name, actions] : events) {
    for (const SoundAction& action : actions) {
      for (const std::string& file : action.play) SoundOf(file, save);
    }
  }
}

bool SoundBank::IsDecoded() const {
  // An entry is null when its decoding could not start. It counts as done, or a caller waiting for
  // the bank would wait forever.
  return std::ranges::all_of(sounds_, [](const auto& entry) { return !entry.second || entry.second->IsDone(); });
}

// The bank keeps a share in the result, so the pointer is good for as long as the bank lives.
// `save` counts only in the first request for a file.
DecodedSound* SoundBank::SoundOf(const std::string& file, bool save) {
  const auto [entry, added] = sounds_.try_emplace(file);
  // The entry is added before decoding starts and stays null if that fails, so a file that could
  // not start is not tried again by this bank.
  if (added) CatchAndLog([&] { entry->second = Decode(file, save); });
  return entry->second.get();
}

std::shared_ptr<DecodedSound> SoundBank::Decode(const std::string& file, bool save) const {
  const std::shared_ptr<SoundDevice> device = SoundOutput::Shared().Device();
  if (!device) return nullptr;
  const std::string path = Paths::Combine(folder_, file);
  // The work holds copies and a share in the device, and nothing of the bank itself, so the bank
  // may go while a sound is still being decoded.
  const auto decode = [device, path, save, read = Resources::Library().Reader(path),
                       folder = Paths::Combine(Device::HomeDirectory(), "decoded_sounds")] {
    // Stays null when reading or decoding fails: the error is logged inside the work, and whoever
    // asks for the result sees only null samples.
    Samples samples;
    CatchAndLog([&] { samples = DecodeOrFind(*device, path, read(), folder, save); });
    return samples;
  };
  // Before any pictures: a sound that comes seconds after its tap is worse than none.
  return Background::Start(decode, true);
}

}  // namespace Engine
