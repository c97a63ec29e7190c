// A row of the level list.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "editor/model/state/level_records.h"
#include "platform/base/delegate.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/text/text_graphic.h"

namespace Match3Editor {

// Holds one level's id and the parts that show it. SetLevel fills the row, after which the time,
// the status and the selection can each change alone; a click passes the id to the callback.
class LevelItemView final : public Engine::Component {
 public:
  // Static, so that the colour can be had without a row.
  static Engine::Color StatusColor(LevelItemStatus status);

  void SetLevel(int32_t id, const std::optional<std::string>& author, int32_t timestamp, LevelItemStatus status);
  // A time stamp below 1 shows nothing.
  void UpdateTime(int32_t timestamp);
  void UpdateStatus(LevelItemStatus status) { imageStatus->SetColor(StatusColor(status)); }
  // Touches only the frame, so it leaves the colour of the status alone.
  void SetSelect(bool selected) { frame->SetColor(selected ? selectColor : normalColor); }
  void SetActive(bool active) { GetObject().SetActive(active); }
  // It gets the level's id when the row is clicked.
  void SetCallback(Engine::Action<int32_t> callback) { callback_ = std::move(callback); }
  // Registered by name in RegisterEditorWidgetTypes; nothing in this class attaches it to a
  // button.
  void OnButtonClick();
  int32_t Id() const { return id_; }

  Engine::Ref<Engine::Image> frame;
  Engine::Ref<Engine::TextGraphic> textName;
  Engine::Ref<Engine::TextGraphic> textAuthor;
  Engine::Ref<Engine::TextGraphic> textTime;
  Engine::Ref<Engine::Image> imageStatus;
  Engine::Color normalColor{0.7f, 0.7f, 0.7f, 1};
  Engine::Color selectColor{0.6f, 1, 1, 1};

 private:
  int32_t id_ = 0;
  Engine::Action<int32_t> callback_;
};

}  // namespace Match3Editor
