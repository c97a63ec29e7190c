// Shows its object's name in a label while the pointer is over it: for the elements, which have only a picture.
#pragma once

#include "platform/ui/events/event_handlers.h"
#include "platform/ui/text/text_graphic.h"
#include "platform/ui/ui_component.h"

namespace Match3Editor {

class NameOnHover final : public Engine::UiComponent,
                          public Engine::PointerEnterHandler,
                          public Engine::PointerExitHandler {
 public:
  void OnPointerEnter(const Engine::PointerEvent&) override {
    hovered_ = true;
    label->SetText(Name());
  }
  void OnPointerExit(const Engine::PointerEvent&) override { OnDisable(); }

  Engine::Ref<Engine::TextGraphic> label;

 private:
  // What is hidden under the pointer gets no exit.
  void OnDisable() override {
    if (std::exchange(hovered_, false) && label) label->SetText("");
  }

  bool hovered_ = false;
};

}  // namespace Match3Editor
