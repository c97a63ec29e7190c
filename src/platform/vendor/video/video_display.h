// Shows the frames of a video player in its rectangle, and nothing while there is no player or no frame.
#pragma once

#include "platform/ui/graphics/raw_image.h"
#include "platform/vendor/video/video_player.h"

namespace Engine {

class VideoDisplay : public RawImage {
 public:
  Ref<VideoPlayer> Player;

 protected:
  void OnPopulateMesh(MeshBuilder& mesh) override;

 private:
  void LateUpdate() override;
};

}  // namespace Engine
