/*
 * Keeps a row of button copies in step with a list of numbers. SyncView moves surplus nodes from
 * _list to _pool, then fills gaps through TakeNode, which reuses a pooled node before it copies
 * the original. A click passes the node's current number to _callback.
 */
#include "farm/tools/area_building_buttons.h"

#include "platform/scene/scene_object.h"
#include "platform/ui/controls/button.h"
#include "platform/ui/text/text_graphic.h"

namespace Testings {

using namespace Engine;

void AreaBuildingButtons::OnCreate() { original->SetActive(false); }

void AreaBuildingButtons::OnItemClick(int32_t index) const {
  if (_callback) _callback(index);
}

std::shared_ptr<AreaBuildingButtons::Node> AreaBuildingButtons::TakeNode() {
  if (!_pool.empty()) {
    auto recycled = std::move(_pool.back());
    _pool.pop_back();
    return recycled;
  }
  // Copies go below this object. If it lay within the original, which OnCreate hides, they would
  // be hidden with it.
  if (GetTransform().IsChildOf(original->GetTransform()))
    throw InvalidOperationError("The template of '" + Name() + "' is or holds the place of its copies");
  const auto node = std::make_shared<Node>(Node{Instantiate(original, GetTransform())});
  // The handler reads _index at the click, so a recycled node needs no second handler.
  node->_root->GetComponent<Button>()->OnClick.Add(Guarded(this, [this, node] { OnItemClick(node->_index); }));
  return node;
}

void AreaBuildingButtons::SyncView(std::vector<int32_t> indexes) {
  while (_list.size() > indexes.size()) {
    _pool.push_back(std::move(_list.back()));
    _list.pop_back();
    _pool.back()->_root->SetActive(false);
  }
  for (size_t i = 0; i < indexes.size(); ++i) {
    while (_list.size() <= i) _list.push_back(TakeNode());
    const auto node = _list[i];
    node->_index = indexes[i];
    node->_root->SetActive(true);
    node->_root->GetComponentInChildren<TextGraphic>()->SetText(std::to_string(indexes[i]));
  }
}

}  // namespace Testings
