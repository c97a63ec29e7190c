/*
 * Loads three sound banks on creation and passes event names on to the audio layer, where a
 * component's own key is posted unless blank.
 */
#include "farm/map/pelk_sound.h"

#include "platform/base/text.h"
#include "script_api/audio_ext.h"

namespace Match3::Mainland {

using LumoKit::AudioExt;

void PelkSoundBanks::OnCreate() {
  for (const std::string_view bank : {"all", "ui", "area_sound"}) AudioExt::LoadBank(bank, false, false);
}

void PelkSoundBanks::PlaySound(std::string_view key) { AudioExt::PostEvent(key); }

void PelkSound::PlaySelfSound() const {
  if (!Engine::Text::IsBlank(key)) PlaySound(key);
}

}  // namespace Match3::Mainland
