// The farm's sound. Events go to the default emitter, and are dropped while there is none.
#pragma once

#include <string>

#include "platform/scene/component.h"

namespace Match3::Mainland {

// Loads the farm's banks when it is created.
class PelkSoundBanks : public Engine::Component {
 public:
  static void PlaySound(std::string_view key);

 protected:
  void OnCreate() override;
};

// For a button or an animation event.
class PelkSound : public Engine::Component {
 public:
  std::string key;

  // Nothing when `key` is blank.
  void PlaySelfSound() const;
  void PlaySound(std::string_view event) const { PelkSoundBanks::PlaySound(event); }
};

}  // namespace Match3::Mainland
