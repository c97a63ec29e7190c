#include "platform/vendor/device_types.h"

#include "platform/reflect/describe.h"
#include "platform/render/texture.h"
#include "platform/ui/ui_types.h"
#include "platform/vendor/audio/audio_emitter.h"
#include "platform/vendor/audio/audio_engine.h"
#include "platform/vendor/console/console_views.h"
#include "platform/vendor/console/debug_console.h"
#include "platform/vendor/haptics/haptics.h"
#include "platform/vendor/java/java_bridge.h"
#include "platform/vendor/video/video_display.h"

namespace Engine {
namespace {

void DescribeVideo(TypeRegistry& types) {
  types.Enum<VideoEvent>("Engine.VideoEvent");
  types.Enum<VideoError>("Engine.VideoError");
  types.Class<VideoPlayer, Component>("Engine.VideoPlayer")
      .Method<&VideoPlayer::OpenMedia>("OpenMedia")
      .Method<&VideoPlayer::CloseMedia>("CloseMedia")
      .Method<&VideoPlayer::Play>("Play")
      .Method<&VideoPlayer::Pause>("Pause")
      .Method<&VideoPlayer::Rewind>("Rewind")
      .Property<&VideoPlayer::IsPlaying>("IsPlaying")
      .Property<&VideoPlayer::Position>("Position")
      .Property<&VideoPlayer::Texture>("Texture")
      .Field<&VideoPlayer::Loop>("Loop")
      .Field<&VideoPlayer::AudioMuted>("AudioMuted")
      .Field<&VideoPlayer::MaxResolution>("MaxResolution")
      .Field<&VideoPlayer::Events>("Events");
  types.Class<VideoDisplay, RawImage>("Engine.VideoDisplay").Field<&VideoDisplay::Player>("Player");
}

void DescribeConsole(TypeRegistry& types) {
  types.Class<DebugConsole, Component>("Engine.DebugConsole")
      .StaticProperty<&DebugConsole::Instance>("Instance")
      .StaticProperty<&DebugConsole::IsPanelVisible>("IsPanelVisible")
      .Static<&DebugConsole::ShowPanel>("ShowPanel")
      .Static<&DebugConsole::HidePanel>("HidePanel");
  types.Class<ConsoleTrigger, UiComponent>("Engine.ConsoleTrigger");
  types.Class<ConsolePanel, Component>("Engine.ConsolePanel")
      .Field<&ConsolePanel::Rows>("Rows")
      .Method<&ConsolePanel::Hide>("Hide");
  // For the templates alone: each member counts on the kind of option that its template is chosen for.
  types.Class<OptionRow, Component>("Engine.OptionRow")
      .Field<&OptionRow::Label>("Label")
      .HostOnly()
      .Field<&OptionRow::Readout>("Readout")
      .HostOnly()
      .Field<&OptionRow::Switch>("Switch")
      .HostOnly()
      .Field<&OptionRow::Choice>("Choice")
      .HostOnly()
      .Field<&OptionRow::Field>("Field")
      .HostOnly()
      .Method<&OptionRow::OnPressed>("OnPressed")
      .HostOnly()
      .Method<&OptionRow::OnSwitched>("OnSwitched")
      .HostOnly()
      .Method<&OptionRow::OnChosen>("OnChosen")
      .HostOnly()
      .Method<&OptionRow::OnEdited>("OnEdited")
      .HostOnly();
}

}  // namespace

void RegisterDeviceTypes(TypeRegistry& types) {
  types.Include(RegisterUiTypes);
  types.Enum<BankResult>("Engine.BankResult");
  types.Class<AudioEmitter, Component>("Engine.AudioEmitter").Method<&AudioEmitter::PostEvent>("PostEvent");
  types.StaticClass("Engine.Haptics").Static<&Haptics::Played>("Played");
  types.StaticClass("Engine.JavaBridge").Static<&JavaBridge::Calls>("Calls");
  DescribeVideo(types);
  DescribeConsole(types);
}

}  // namespace Engine
