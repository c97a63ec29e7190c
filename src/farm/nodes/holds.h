// Which node is moving an object. Only one may: a second would take the first one's arrangement for the object's place
// and put it back there, or wait for an animator that the first switches off.
#pragma once

#include <memory>

#include "animation/timeline/tl_node.h"
#include "platform/base/ref.h"

namespace Engine {
class SceneObject;
}

namespace Match3::Mainland {

// Makes `node` the object's holder until it is over, and stops the holder before it. That may run scripts.
void Hold(Engine::Ref<Engine::SceneObject> object, std::weak_ptr<Timeline::TlNode> node);
// Stops the holders of all that is below `root`, so that no template's instance stands among its children.
void EndHoldsBelow(Engine::Ref<Engine::SceneObject> root);

}  // namespace Match3::Mainland
