// A row of numbered buttons, copied from one authored button and recycled.
#pragma once

#include <vector>

#include "platform/base/delegate.h"
#include "platform/scene/component.h"

namespace Testings {

class AreaBuildingButtons : public Engine::Component {
 public:
  // It has a Button, and a text on or below it. It is hidden itself. Scenes call it "template".
  Engine::Ref<Engine::SceneObject> original;

  // One button for each number, in this order.
  void SyncView(std::vector<int32_t> indexes);
  void SetCallback(Engine::Action<int32_t /*index*/> callback) { _callback = std::move(callback); }
  void OnItemClick(int32_t index) const;

 protected:
  void OnCreate() override;

 private:
  struct Node {
    Engine::Ref<Engine::SceneObject> _root;
    int32_t _index = -1;
  };

  std::shared_ptr<Node> TakeNode();

  std::vector<std::shared_ptr<Node>> _pool;
  std::vector<std::shared_ptr<Node>> _list;
  Engine::Action<int32_t> _callback;
};

}  // namespace Testings
