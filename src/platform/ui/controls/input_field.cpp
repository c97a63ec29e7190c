/*
 * Turns pointer, key and input-method events into edits of a buffer, and shows the result through
 * a label, a placeholder and a caret. OnKey sends text to Type and other keys to OnMoveKey, then
 * to OnCommandKey; edits end in UpdateLabel, which derives the visible text from the buffer. Focus
 * hooks UpdateCaret into the LaidOut event, so scrolling and caret follow each layout, and Unfocus
 * undoes this. The buffer holds the real text; password dots, replaced line breaks and unfinished
 * composition exist only in the label.
 */
#include "platform/ui/controls/input_field.h"

#include <cmath>

#include "platform/base/text.h"
#include "platform/input/input.h"
#include "platform/scene/time.h"
#include "platform/ui/canvas_updates.h"
#include "platform/ui/controls/text_caret.h"
#include "platform/ui/screen_projection.h"

namespace Engine {
namespace {

constexpr float kBlinkSeconds = 1.1f;
constexpr char32_t kPasswordDot = U'•';
constexpr int32_t kLastCodePoint = 0x10FFFF;

// `text` is the content without the selection. Nothing may go in front of a leading minus, a minus
// fits only at the start, and a second point is refused.
bool FitsNumber(char32_t code, const std::u32string& text, int32_t position, bool decimal) {
  if (position == 0 && text.starts_with('-')) return false;
  if (code == '-') return position == 0;
  if (code == '.') return decimal && text.find('.') == text.npos;
  return code >= '0' && code <= '9';
}

}  // namespace

std::string InputField::Text() const { return Text::Encode(buffer_.Text()); }

void InputField::SetText(const std::string& text) {
  const std::u32string before = buffer_.Text();
  SetTextWithoutNotify(text);
  if (buffer_.Text() != before) OnValueChanged.Invoke(Text());
}

void InputField::SetTextWithoutNotify(const std::string& text) {
  // A limit of 0 or less means no limit. Text set this way is cut but does not pass through
  // Validated.
  buffer_.SetText(Text::Decode(CharacterLimit > 0 ? Text::Left(text, CharacterLimit) : text));
  UpdateLabel();
}

void InputField::SelectRange(int32_t anchor, int32_t caret) {
  buffer_.Select(anchor, caret);
  blink_start_ = Time::UnscaledTime();
}

void InputField::ActivateInputField() {
  if (!IsUsable()) return;
  Select();
  Focus();
  SelectRange(0, buffer_.Length());
}

void InputField::DeactivateInputField() {
  if (!focused_) return;
  Unfocus();
  OnEndEdit.Invoke(Text());
}

void InputField::Focus() {
  // The exchange comes last, so a field that is unusable or has no label is not marked as focused.
  // A repeated call stops here too, which matters because OnSelect leads back through
  // ActivateInputField.
  if (!IsUsable() || !label_ || std::exchange(focused_, true)) return;
  // Escape restores this text.
  text_at_focus_ = Text();
  caret_ = TextCaret::CreateOn(*label_);
  // Forgets the last announced place, so that UpdateCaret starts text entry anew.
  announced_caret_ = {};
  CanvasUpdates::Shared().LaidOut.Add(Bind<&InputField::UpdateCaret>(this));
  UpdateCaret();
}

void InputField::Unfocus() {
  if (!std::exchange(focused_, false)) return;
  CanvasUpdates::Shared().LaidOut.Remove(Bind<&InputField::UpdateCaret>(this));
  Input::StopTextEntry();
  if (const Ref<TextCaret> caret = std::exchange(caret_, nullptr)) Destroy(caret->GetObject());
  composition_.clear();
  // Moves the label back to where it was before scrolling.
  ScrollTo({});
  UpdateLabel();
}

void InputField::OnSelect() {
  Selectable::OnSelect();
  ActivateInputField();
  Selected.Invoke(Text());
}

void InputField::OnDeselect() {
  Selectable::OnDeselect();
  DeactivateInputField();
  Deselected.Invoke(Text());
}

int32_t InputField::PositionUnder(const PointerEvent& event) {
  const auto point = ScreenProjection(event->PressEventCamera()).ToLocal(label_->Box(), event->Position);
  // When the pointer cannot be projected onto the label, the caret stays where it is.
  return point ? label_->Layout().CaretNearest(*point) : buffer_.Caret();
}

void InputField::OnPointerDown(const PointerEvent& event) {
  if (!Accepts(event)) return;
  // Read before the base call, which may bring the focus: shift extends a selection only in a
  // field that already had it.
  const bool extend = focused_ && (Input::GetKey(KeyCode::LeftShift) || Input::GetKey(KeyCode::RightShift));
  // Asked first: taking the focus may scroll the text.
  const int32_t position = label_ ? PositionUnder(event) : 0;
  const Vector2 scroll = scroll_;
  Selectable::OnPointerDown(event);
  Focus();
  // Puts the scroll back so that the text under the pointer stays there. The range is set last, as
  // taking the focus through OnSelect selects everything.
  ScrollTo(scroll);
  SelectRange(extend ? buffer_.Anchor() : position, position);
  if (event->ClickCount == 2) buffer_.SelectWordAt(position);
  if (event->ClickCount > 2) buffer_.Select(0, buffer_.Length());
}

void InputField::OnDrag(const PointerEvent& event) {
  // Leaves out drags after a double click, which would replace the selected word.
  if (Accepts(event) && focused_ && label_ && event->ClickCount < 2)
    SelectRange(buffer_.Anchor(), PositionUnder(event));
}

bool InputField::OnKey(const InputEvent& event) {
  if (!focused_ || !label_ || !IsInteractable()) return false;
  // Restarts the blinking, so the caret is lit right after a key.
  blink_start_ = Time::UnscaledTime();
  // Finished text replaces the composition. While one is open, other keys are swallowed without
  // effect here, since they belong to the input method.
  if (event.kind == InputEvent::Kind::Text) {
    composition_.clear();
    Type(event.text);
  } else if (event.kind == InputEvent::Kind::Composition) {
    if (!ReadOnly) composition_ = Text::Decode(event.text);
    UpdateLabel();
  } else if (composition_.empty() && !OnMoveKey(event)) {
    OnCommandKey(event);
  }
  return true;
}

bool InputField::OnMoveKey(const InputEvent& event) {
  const TextLayout& layout = label_->Layout();
  const int32_t caret = buffer_.Caret();
  // Kept as a reference because the first and last line are recognised below by address.
  const TextLine& line = layout.Lines()[layout.LineOfCaret(caret)];
  // Without shift, an arrow leaves a selection at its edge: with 2 to 5 selected, left goes to 2
  // and right to 5.
  const bool collapse = buffer_.HasSelection() && !event.shift;
  const auto vertical = [&](float lines) {
    // Y points up, so 1 means one line higher: with ascent 12 and descent 4 the nearest caret is
    // sought 16 above.
    return layout.CaretNearest(layout.CaretPosition(caret) + Vector2{0, lines * (line.ascent + line.descent)});
  };
  const bool first_line = &line == &layout.Lines().front();
  const bool last_line = &line == &layout.Lines().back();
  int32_t target = 0;
  switch (event.key) {
    case KeyCode::LeftArrow: target = collapse ? buffer_.SelectionStart() : buffer_.Step(-1, event.control); break;
    case KeyCode::RightArrow: target = collapse ? buffer_.SelectionEnd() : buffer_.Step(1, event.control); break;
    case KeyCode::UpArrow: target = first_line ? 0 : vertical(1); break;
    case KeyCode::DownArrow: target = last_line ? buffer_.Length() : vertical(-1); break;
    case KeyCode::Home: target = event.control ? 0 : line.first; break;
    case KeyCode::End: target = event.control || last_line ? buffer_.Length() : line.end - 1; break;
    default: return false;
  }
  buffer_.MoveCaret(target, event.shift);
  return true;
}

void InputField::OnCommandKey(const InputEvent& event) {
  // Control with alt is how some layouts type letters.
  const auto shortcut = [&](KeyCode key) { return event.control && !event.alt && event.key == key; };
  if (shortcut(KeyCode::A)) buffer_.Select(0, buffer_.Length());
  if (shortcut(KeyCode::C) || shortcut(KeyCode::X)) Copy();
  // The check is needed: with nothing selected, Erase would call Step with direction 0, which
  // makes no progress.
  if (shortcut(KeyCode::X) && buffer_.HasSelection()) Erase(0, false);
  if (shortcut(KeyCode::V)) Type(Clipboard::Text());
  if (event.key == KeyCode::Backspace) Erase(-1, event.control);
  if (event.key == KeyCode::Delete) Erase(1, event.control);
  if (event.key == KeyCode::Escape) {
    SetText(std::string(text_at_focus_));
    DeactivateInputField();
  }
  if (event.key == KeyCode::Return || event.key == KeyCode::KeypadEnter) {
    if (multi_line_ && !event.control) return Type("\n");
    // Unfocuses directly instead of through DeactivateInputField, so that Submitted is raised
    // before OnEndEdit.
    Unfocus();
    Submitted.Invoke(Text());
    OnEndEdit.Invoke(Text());
  }
}

void InputField::Copy() const {
  if (buffer_.HasSelection() && content_type_ != InputContentType::Password) {
    Clipboard::SetText(Text::Encode(buffer_.Selection()));
  }
}

char32_t InputField::Validated(char32_t code, const std::u32string& text, int32_t position) const {
  // 0 means refused. Control characters are, except a line break in a multi-line field.
  if ((code < ' ' && !(code == '\n' && multi_line_)) || code == 0x7F) return 0;
  if (CharacterLimit > 0 && std::cmp_greater_equal(text.size(), CharacterLimit)) return 0;
  // A live validator replaces the content type's rules. It may answer with another character;
  // anything outside 1 to the last code point refuses.
  if (OnValidateInput && !OnValidateInput.GetBody()->Expired()) {
    const int32_t answer = OnValidateInput(Text::Encode(text), position, static_cast<int32_t>(code));
    return answer > 0 && answer <= kLastCodePoint ? answer : 0;
  }
  const bool decimal = content_type_ == InputContentType::DecimalNumber;
  const bool numeric = decimal || content_type_ == InputContentType::IntegerNumber;
  return !numeric || FitsNumber(code, text, position, decimal) ? code : 0;
}

void InputField::Type(std::string_view text) {
  if (ReadOnly) return;
  const std::u32string before = buffer_.Text();
  const int32_t start = buffer_.SelectionStart();
  // Each character is checked against the text as it would stand after those accepted before it.
  // Pasting "1.2.3" into an empty decimal field gives "1.23", as the second point is refused.
  std::u32string result = std::u32string(before).erase(start, buffer_.Selection().size());
  std::u32string accepted;
  for (char32_t typed : Text::Decode(text)) {
    const int32_t position = start + static_cast<int32_t>(accepted.size());
    if (const char32_t code = Validated(typed, result, position)) {
      result.insert(position, 1, code);
      accepted += code;
    }
  }
  // A refused key leaves the selection as it is.
  if (!accepted.empty()) buffer_.ReplaceSelection(accepted);
  UpdateLabel();
  if (buffer_.Text() != before) OnValueChanged.Invoke(Text());
}

void InputField::Erase(int32_t direction, bool by_word) {
  if (ReadOnly) return;
  // Without a selection, one is stretched over the letter or word to remove. At the text's edge it
  // stays empty, and nothing is raised.
  if (!buffer_.HasSelection()) buffer_.MoveCaret(buffer_.Step(direction, by_word), true);
  if (!buffer_.HasSelection()) return;
  buffer_.ReplaceSelection({});
  UpdateLabel();
  OnValueChanged.Invoke(Text());
}

void InputField::UpdateLabel() {
  std::u32string shown = std::u32string(buffer_.Text()).insert(buffer_.Caret(), composition_);
  // One dot for each character, so that caret positions match those of the buffer.
  if (content_type_ == InputContentType::Password) shown.assign(shown.size(), kPasswordDot);
  if (!multi_line_) std::ranges::replace(shown, U'\n', U' ');
  if (placeholder_) placeholder_->SetEnabled(shown.empty());
  if (!label_) return;
  label_->SetText(Text::Encode(shown));
  // The label must have one character in view for each of the buffer. After the text, with which some turn tags on.
  label_->SetSupportRichText(false);
  label_->SetOverflow(TextOverflow::Overflow);
  label_->SetWordWrap(multi_line_);
}

void InputField::UpdateCaret() {
  if (!label_ || !caret_ || !IsInteractable()) return Unfocus();
  // During composition the caret stands behind the unfinished text.
  const int32_t position = buffer_.Caret() + static_cast<int32_t>(composition_.size());
  const Rect caret = TextCaret::CaretRect(*label_, position);
  const Rect window = label_->Box().Rect();
  const Rect last = TextCaret::CaretRect(*label_, INT32_MAX);
  Vector2 scroll = scroll_;
  // No further than needed to show the text's end, then far enough to show the caret.
  scroll.x = Mathf::Max(scroll.x, Mathf::Min(window.XMax() - last.XMax(), 0));
  // With a window from 0 to 100, a caret at 130 to 132 and no scroll yet, the bounds are -130 and
  // -32. The result, -32, brings the caret's right edge to 100.
  scroll.x = Mathf::Clamp(scroll.x, window.x - caret.x, window.XMax() - caret.XMax());
  scroll.y = Mathf::Min(scroll.y, Mathf::Max(window.y - last.y, 0));
  scroll.y = multi_line_ ? Mathf::Clamp(scroll.y, window.y - caret.y, window.YMax() - caret.YMax()) : 0;
  ScrollTo(scroll);

  if (!composition_.empty() || buffer_.HasSelection()) {
    const bool composing = !composition_.empty();
    caret_->Show(TextCaret::RectsOf(label_->Layout(), composing ? buffer_.Caret() : buffer_.SelectionStart(),
                                    composing ? position : buffer_.SelectionEnd()),
                 SelectionColor);
  } else {
    // Lit for the first 0.55 of every 1.1 seconds: 1.3 seconds after a key, the remainder is 0.2
    // and the caret shows.
    const bool lit = std::fmod(Time::UnscaledTime() - blink_start_, kBlinkSeconds) < kBlinkSeconds / 2;
    caret_->Show({caret}, lit && !ReadOnly ? label_->Color() : Color::Clear());
  }
  const Rect on_screen = ScreenProjection::Of(Box()).ToScreen(label_->Box(), caret);
  // Runs in each layout pass, so the place is announced only when it has changed.
  if (Change(announced_caret_, on_screen)) Input::StartTextEntry(on_screen);
}

void InputField::ScrollTo(Vector2 scroll) {
  // Moves the label by the difference alone, which preserves the position it was given: going to
  // -32 and back to 0 shifts it by -32, then by 32.
  const Vector2 shift = scroll - std::exchange(scroll_, scroll);
  if (label_) label_->Box().SetAnchoredPosition(label_->Box().AnchoredPosition() + shift);
}

void InputField::OnEnable() {
  Selectable::OnEnable();
  UpdateLabel();
}

void InputField::OnDisable() {
  // Takes UpdateCaret off the shared event and destroys the caret before the base class is
  // disabled.
  Unfocus();
  Selectable::OnDisable();
}

}  // namespace Engine
