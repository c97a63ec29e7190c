// The side panel that hides and locks layers. It lists those that the open level uses, or that are hidden or locked.
#pragma once

#include <string_view>
#include <vector>

#include "platform/ui/controls/toggle.h"
#include "platform/ui/text/text_graphic.h"

namespace Match3Editor {

// A row; its object has the layer's name.
class LELayerItem final : public Engine::Component {
 public:
  Engine::Ref<Engine::TextGraphic> layerName;
  Engine::Ref<Engine::Toggle> toggleVisible;
  Engine::Ref<Engine::Toggle> toggleLock;
};

class LELayerPanel final : public Engine::Component {
 public:
  // "visible" or "lock": turns that column on, or off when all of it is on.
  void OnToggleAll(std::string_view type);

  Engine::Ref<LELayerItem> templateLayer;
  Engine::Ref<Engine::Transform> layerContainer;

 private:
  // Shows the edit state as it is, whatever has changed it.
  void LateUpdate() override;
  void AddRow(const std::string& layer);
  std::vector<Engine::Ref<LELayerItem>> ListedRows() const {
    return layerContainer->GetComponentsInChildren<LELayerItem>();
  }

  std::vector<Engine::Ref<LELayerItem>> rows_;
};

}  // namespace Match3Editor
