// Editable text. While it has the focus it takes the keyboard: typing and input methods, arrows, Home and End (with
// shift to select, control by words), control with A, C, X and V, return to finish and escape to take the edit back.
//
// The text component is moved to keep the caret in its rectangle, so its parent should have a mask.
#pragma once

#include <string>

#include "platform/base/event.h"
#include "platform/ui/controls/edit_buffer.h"
#include "platform/ui/controls/selectable.h"
#include "platform/ui/text/text_graphic.h"

namespace Engine {

class TextCaret;

// What may be typed or pasted; text set from code is not checked.
enum class InputContentType : int32_t { Standard, IntegerNumber, DecimalNumber, Password };
LUMO_ENUM_NAMES(InputContentType, Standard, IntegerNumber, DecimalNumber, Password)

class InputField : public Selectable,
                   public PotentialDragHandler,
                   public DragHandler,
                   public PointerClickHandler,
                   public KeyHandler,
                   public SubmitHandler {
 public:
  std::string Text() const;
  void SetText(const std::string& text);
  void SetTextWithoutNotify(const std::string& text);

  Ref<TextGraphic> TextComponent() const { return label_; }
  void SetTextComponent(Ref<TextGraphic> label) { SetSetting(label_, label); }
  // Shown while the field is empty.
  Ref<Graphic> Placeholder() const { return placeholder_; }
  void SetPlaceholder(Ref<Graphic> placeholder) { SetSetting(placeholder_, placeholder); }
  InputContentType ContentType() const { return content_type_; }
  void SetContentType(InputContentType type) { SetSetting(content_type_, type); }
  // The text wraps, and return starts a new line.
  bool MultiLine() const { return multi_line_; }
  void SetMultiLine(bool multi_line) { SetSetting(multi_line_, multi_line); }

  bool IsFocused() const { return focused_; }
  // Takes the focus and selects all the text.
  void ActivateInputField();
  // Gives up the focus, which raises OnEndEdit.
  void DeactivateInputField();
  int32_t CaretPosition() const { return buffer_.Caret(); }
  void SetCaretPosition(int32_t position) { SelectRange(position, position); }
  int32_t SelectionAnchorPosition() const { return buffer_.Anchor(); }
  void SelectRange(int32_t anchor, int32_t caret);

  void OnPointerDown(const PointerEvent& event) override;
  void OnPotentialDrag(const PointerEvent& event) override { Deref(event).UseDragThreshold = false; }
  void OnDrag(const PointerEvent& event) override;
  // Keeps the click from whatever stands behind the field.
  void OnPointerClick(const PointerEvent&) override {}
  bool OnKey(const InputEvent& event) override;
  void OnSubmit() override { ActivateInputField(); }
  void OnSelect() override;
  void OnDeselect() override;

  int32_t CharacterLimit = 0;  // 0: none.
  bool ReadOnly = false;       // The text can still be selected and copied.
  Color SelectionColor{0.25f, 0.5f, 1, 0.35f};
  // Given the text, the position and a typed code point; answers the code point to insert, or 0 for none.
  Delegate<int32_t(std::string text, int32_t position, int32_t code_point)> OnValidateInput;

  // Return raises Submitted, then OnEndEdit.
  Event<std::string /*text*/> OnValueChanged;
  Event<std::string /*text*/> OnEndEdit;
  Event<std::string /*text*/> Submitted;
  Event<std::string /*text*/> Selected;
  Event<std::string /*text*/> Deselected;

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  template <class T>
  void SetSetting(T& field, const T& value) {
    if (Change(field, value)) UpdateLabel();
  }
  void Focus();
  void Unfocus();
  void OnCommandKey(const InputEvent& event);
  bool OnMoveKey(const InputEvent& event);
  void Copy() const;
  void Type(std::string_view text);
  char32_t Validated(char32_t code, const std::u32string& text, int32_t position) const;
  void Erase(int32_t direction, bool by_word);
  int32_t PositionUnder(const PointerEvent& event);
  void UpdateLabel();
  void UpdateCaret();
  void ScrollTo(Vector2 scroll);

  EditBuffer buffer_;
  std::u32string composition_;  // Shown at the caret, but not yet part of the text.
  std::string text_at_focus_;
  Ref<TextGraphic> label_;
  Ref<Graphic> placeholder_;
  Ref<TextCaret> caret_;
  InputContentType content_type_ = InputContentType::Standard;
  bool multi_line_ = false;
  bool focused_ = false;
  Vector2 scroll_;
  Rect announced_caret_;
  float blink_start_ = 0;
};

}  // namespace Engine
