// Pops the characters of the rich text beside it in, one after another, in real time. A run goes on until it is stopped
// or the text is rebuilt.
#pragma once

#include "platform/scene/component.h"
#include "platform/scene/task.h"

namespace Engine {
class RichText;
}

namespace Match3::Animation {

class TextScaleOut : public Engine::Component {
 public:
  // Between the starts of two characters, visible or not.
  float charInterval = 0.1f;
  // A character grows to twice its size, and then settles.
  float scaleOutSpan = 0.5f;
  float scaleInSpan = 0.5f;

  // From the beginning; nothing on an inactive object.
  void StartAnimation();
  // The characters stay as they are.
  void StopAnimation() { std::exchange(run_, {}).Stop(); }
  // A character's scale at its own time.
  float ScaleFunc(float t) const;

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  void OnTextChanged(Engine::Ref<Engine::RichText> text);
  Engine::Task<> Run();

  Engine::Ref<Engine::RichText> _text;
  Engine::TaskHandle run_;
};

}  // namespace Match3::Animation
