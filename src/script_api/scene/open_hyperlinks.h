// Opens the address of the link that is clicked in a rich text, and reports the event "linkClick". A link without a
// scheme, or to a file, could start a local program: it is reported, but is a warning instead of being opened.
#pragma once

#include "platform/ui/events/event_handlers.h"
#include "platform/ui/text/rich_text.h"

namespace Match3 {

class OpenHyperlinks : public Engine::UiComponent, public Engine::PointerClickHandler {
 public:
  void OnPointerClick(const Engine::PointerEvent& event) override;

  Engine::Ref<Engine::RichText> richText;  // Without one, that of this object.
  Engine::Ref<Engine::Camera> camera;      // That of the object "UISystem", if there is one.

 protected:
  void Start() override;
};

}  // namespace Match3
