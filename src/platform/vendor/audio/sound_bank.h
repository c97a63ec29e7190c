// A bank: the folder "audio/<name>" of the built-in content, with its sounds and the "bank.json" that maps events to
// them. docs/script_helpers.md describes the file.
#pragma once

#include <map>
#include <vector>

#include "platform/scene/background.h"
#include "platform/vendor/audio/sound_output.h"

namespace Engine {

template <class T>
using ByName = std::map<std::string, T, std::less<>>;

struct SoundParameter {
  float min = 0;
  float max = 1;
  float initial = 1;
};

// One step of an event.
struct SoundAction {
  ByName<std::string> when;       // The switches and states that must have these values.
  std::vector<std::string> play;  // One of these files, at random.
  std::string stop;               // The sounds of this event on the same object.
  bool loop = false;
  float volume = 1;
  std::string volume_parameter;  // Scales the volume, from silence at its minimum.
};

// The samples are null for a damaged file.
using DecodedSound = BackgroundWork<Samples>;

class SoundBank {
 public:
  // Raises a FileNotFoundError when there is no such bank, and a FormatError for a bad one.
  explicit SoundBank(std::string_view name);

  // With `save`, the samples are kept in the writable directory, and later runs take them from there.
  void DecodeAll(bool save);
  // Whether no sound that was asked for is still being decoded.
  bool IsDecoded() const;
  // Begins to decode it on first use. Null without a device, and for a file that cannot be read.
  DecodedSound* SoundOf(const std::string& file, bool save = false);

  ByName<std::vector<SoundAction>> events;
  ByName<std::string> initial_values;  // Of state groups and switch groups.
  ByName<SoundParameter> parameters;

 private:
  void Read(std::string_view text);
  std::shared_ptr<DecodedSound> Decode(const std::string& file, bool save) const;

  std::string folder_;
  ByName<std::shared_ptr<DecodedSound>> sounds_;
};

}  // namespace Engine
