// The two questions that the editor asks. Each Popup opens a copy of its window above all others, which goes once it
// is answered; a further press changes nothing.
//
//   if (co_await LEAlertView::Popup("Remove all elements ??") == LEAlertView::kOk) ...
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "editor/shell/ui_node.h"
#include "platform/scene/task.h"
#include "platform/ui/controls/input_field.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/text/text_graphic.h"

namespace Match3Editor {

// Dims the backdrop, which has a graphic, and lets the body spring up.
void PlayOpenAnimation(Engine::Ref<Engine::SceneObject> backdrop, Engine::Ref<Engine::SceneObject> body);

class LEAlertView final : public Engine::Component {
 public:
  static constexpr std::string_view kOk = "OK";
  static constexpr std::string_view kCancel = "CANCEL";

  // The content may have colour tags. A long one scrolls.
  static Engine::Task<std::string> Popup(std::string content);

  void OnButtonOK() { answer_.SetResult(kOk); }
  void OnButtonCancel() { answer_.SetResult(kCancel); }

  Engine::Ref<Engine::TextGraphic> richContent;
  Engine::Ref<Engine::SceneObject> bg;
  Engine::Ref<Engine::SceneObject> main;

 private:
  Engine::Task<std::string> WaitForResult();

  Engine::CompletionSource<std::string> answer_;
};

class LEInputView final : public UINode {
 public:
  // Nothing when the designer cancels.
  using Answer = std::optional<std::string>;

  static Engine::Task<Answer> Popup(std::string title, std::string default_text = {},
                                    Engine::InputContentType type = Engine::InputContentType::Standard);
  static Engine::Task<Answer> Popup(std::string title, std::string info, std::string default_text,
                                    Engine::InputContentType type);

  void OnButtonOK() { Finish(input->Text()); }
  void OnButtonCancel() { Finish(std::nullopt); }

  Engine::Ref<Engine::SceneObject> bg;
  Engine::Ref<Engine::SceneObject> main;
  Engine::Ref<Engine::TextGraphic> title;
  Engine::Ref<Engine::TextGraphic> info;
  Engine::Ref<Engine::InputField> input;

 private:
  Engine::Task<Answer> WaitForResult();
  void Finish(Answer answer);

  Engine::CompletionSource<Answer> answer_;
};

}  // namespace Match3Editor
