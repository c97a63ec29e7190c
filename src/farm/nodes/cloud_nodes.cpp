/*
 * Animates a cloud group with one tween sequence per node. Init makes the sequence, the subclass's
 * Fill adds the tweens for each cloud, and completion stops the node. The dispersing nodes note
 * each start position in Fill, and their Free uses those notes to put the clouds back before it
 * switches the group off.
 */
#include "farm/nodes/cloud_nodes.h"

#include "animation/timeline/tl_leaves.h"
#include "core/kit/logging/lumo_log.h"
#include "farm/map/pelk_clouds.h"
#include "farm/nodes/holds.h"
#include "platform/motion/tween/tween_engine.h"
#include "platform/render/sprite_renderer.h"
#include "platform/scene/scene_object.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/rect_transform.h"

namespace Match3::Mainland {
namespace {

using namespace Engine;

constexpr float kWorldDistance = 3;
constexpr float kCanvasDistance = 200;
constexpr float kDriftSeconds = 1;
// The delay and the fade add up to the drift time, 0.3 + 0.7 = 1, so both end together; change
// them as a set.
constexpr float kFadeDelay = 0.3f;
constexpr float kFadeSeconds = 0.7f;

// With the centre at (1, 0), a cloud at (4, 0, 0) and a distance of 3, the result is (7, 0, 0).
Vector3 Outward(Vector3 position, const PelkClouds& group, float distance) {
  return position + (position - ToVector3(group.center)).Normalized() * distance;
}

template <class Picture>
void AddDrift(Sequence sequence, Ref<Picture> cloud, Vector3 end, float alpha) {
  sequence.Insert(0, TweenEngine::A().LocalMove(cloud->GetTransform(), end, kDriftSeconds));
  sequence.Insert(kFadeDelay, TweenEngine::A().Fade(cloud, alpha, kFadeSeconds));
}

template <class Picture>
Ref<Picture> PictureOf(Ref<SceneObject> cloud) {
  return cloud ? cloud->GetComponent<Picture>() : nullptr;
}

}  // namespace

// The list is read through _target, which must therefore stay declared before _clouds.
CloudNode::CloudNode(Ref<Object> target)
    : _target(Timeline::AsSceneObject(target)->GetComponent<PelkClouds>()), _clouds(_target->clouds) {}

void CloudNode::Init() {
  if (!_target) return;
  _seq = TweenEngine::A().NewSequence();
  Fill(_seq);
  _seq.OnComplete(Bind<&CloudNode::Stop>(this));
}

void CloudNode::Vary(float) {
  // A sequence that is killed from outside does not report completion, so its state is polled
  // here.
  if (!_seq.IsActive()) Stop();
}

void PelkAnimCloudsFadeTo::Fill(Sequence sequence) {
  for (const Ref<SceneObject> cloud : _clouds) {
    if (const auto sprite = PictureOf<SpriteRenderer>(cloud)) {
      sequence.Insert(0, TweenEngine::A().Fade(sprite, _color.a, _duration));
    }
  }
  sequence.OnComplete([] { LumoKit::LumoLog::Debug("ovk/pelk/> PelkAnimCloudsFadeTo tween done"); });
}

void PelkAnimCloudsDisperse::Init() {
  if (!_target) return;
  const Ref<SceneObject> group = _target->GetObject();
  const bool shown = group->ActiveSelf();
  // A dispersal that this ends switches the group off.
  Hold(group, weak_from_this());
  // Hold can end another node, so the group and this node are checked again before anything
  // starts.
  if (!group || IsOver()) return;
  group->SetActive(shown);
  CloudNode::Init();
}

void PelkAnimCloudsDisperse::Fill(Sequence sequence) {
  for (const Ref<SceneObject> cloud : _clouds) {
    const auto sprite = PictureOf<SpriteRenderer>(cloud);
    if (!sprite) continue;
    // An earlier dispersal has been ended by Init and has put its clouds back, so this is the
    // resting place and not a point in mid-flight.
    const Vector3 start = sprite->GetTransform().LocalPosition();
    _positions.emplace_back(sprite, start);
    AddDrift(sequence, sprite, Outward(start, *_target, kWorldDistance), 0);
  }
}

void PelkAnimCloudsDisperse::Free() {
  // The sequence is killed first, so that no tween moves a cloud after it is put back.
  CloudNode::Free();
  for (const auto& [sprite, start] : _positions) {
    if (!sprite) continue;
    sprite->GetTransform().SetLocalPosition(start);
    sprite->Color = Color::White();
  }
  if (_target) _target->GetObject().SetActive(false);
}

void PelkAnimCloudsDisperseUI::Fill(Sequence sequence) {
  for (size_t i = 0; i < _clouds.size(); ++i) {
    const auto image = PictureOf<Image>(_clouds[i]);
    if (!image) continue;
    const Vector3 start = image->GetComponent<RectTransform>()->AnchoredPosition3D();
    _positions.emplace_back(image, start);
    // The index counts skipped clouds too, because the saved positions have a slot for each listed
    // cloud.
    const Vector3 end = _reverse ? At(_target->OriginPostions(), i) : Outward(start, *_target, kCanvasDistance);
    AddDrift<Graphic>(sequence, image, end, _reverse ? 1 : 0);
  }
}

void PelkAnimCloudsDisperseUI::Free() {
  CloudNode::Free();
  for (const auto& [image, start] : _positions) {
    if (!image) continue;
    image->GetTransform().SetLocalPosition(start);
    image->SetColor(Color::White());
  }
  if (_target) _target->GetObject().SetActive(false);
}

}  // namespace Match3::Mainland
