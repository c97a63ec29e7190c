/*
 * Saves each cloud's position and sprite at creation, so that the group can be recoloured or put
 * back later. The saved lists run parallel to the cloud list.
 */
#include "farm/map/pelk_clouds.h"

#include "farm/nodes/cloud_nodes.h"
#include "platform/render/sprite_renderer.h"
#include "platform/scene/scene_object.h"

namespace Match3::Mainland {

using namespace Engine;

void PelkClouds::OnCreate() {
  cloudSprites.clear();
  for (const Ref<SceneObject> cloud : clouds) {
    // A missing cloud still takes a slot: in {A, none, B}, B's position stays at index 2.
    origins_.push_back(cloud ? cloud->GetTransform().LocalPosition() : Vector3::Zero());
    cloudSprites.push_back(cloud ? cloud->GetComponent<SpriteRenderer>() : nullptr);
  }
}

void PelkClouds::SetDisplayColor(Color display_color) {
  for (const Ref<SpriteRenderer> sprite : cloudSprites) {
    if (sprite) sprite->Color = display_color;
  }
}

void PelkClouds::Reset() {
  // Clouds listed after creation have no saved position, so the shorter list sets the limit.
  for (size_t i = 0; i < std::min(clouds.size(), origins_.size()); ++i) {
    const Ref<SceneObject> cloud = clouds[i];
    if (!cloud) continue;
    cloud->GetTransform().SetLocalPosition(origins_[i]);
    if (const auto sprite = cloud->GetComponent<SpriteRenderer>()) sprite->Color = color;
    cloud->SetActive(true);
  }
}

Timeline::TlNodePtr PelkClouds::CreateFadeTo(Color to, float duration) {
  return std::make_shared<PelkAnimCloudsFadeTo>(GetObject(), to, duration);
}

}  // namespace Match3::Mainland
