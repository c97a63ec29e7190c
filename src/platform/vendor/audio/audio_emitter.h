// An object that makes sounds. Its sounds stop when it is destroyed. Until it posts an event it costs nothing.
#pragma once

#include "platform/scene/component.h"

namespace Engine {

class AudioEmitter : public Component {
 public:
  void PostEvent(std::string_view event);

 protected:
  void OnDestroy() override;
};

}  // namespace Engine
