// The engine's setters with plain numbers in place of vectors, rotations and colours, so that a script's call makes no
// temporary value. Only CacheAnimationKey and SetValidTextExString allocate. Angles are Euler angles in degrees.
#pragma once

#include <string>
#include <tuple>

#include "platform/reflect/value.h"
#include "platform/scene/transform.h"

namespace Engine {
class Animator;
class Camera;
class Image;
class RectTransform;
class SpriteRenderer;
class TextGraphic;
class Tilemap;
class WorldSkeleton;
}  // namespace Engine

namespace Match3 {

class UPerf {
  using Animator = Engine::Animator;
  using RectTransform = Engine::RectTransform;
  using SceneObject = Engine::SceneObject;
  using Transform = Engine::Transform;

 public:
  using Point = std::tuple<float /*x*/, float /*y*/>;

  // 1 selects tween backend B, and any other number backend A.
  static void SetTweenBackend(int32_t backend);

  static void SetPosition(Transform& transform, float x, float y, float z) { transform.SetPosition({x, y, z}); }
  static void SetLocalPosition(Transform& transform, float x, float y, float z) {
    transform.SetLocalPosition({x, y, z});
  }
  static void SetRotate(Transform& transform, float x, float y, float z) { transform.SetEulerAngles({x, y, z}); }
  static void SetLocalRotate(Transform& transform, float x, float y, float z) {
    transform.SetLocalEulerAngles({x, y, z});
  }
  static void SetScale(Transform& transform, float x, float y, float z) { transform.SetLocalScale({x, y, z}); }
  // Of the object's sorting group, if it has one.
  static void SetOrder(Transform& transform, int32_t order);
  static void SetOrderAndLocalPos(Transform& transform, int32_t order, float x, float y, float z);

  // These set the axes that they do not take, too: positions and angles to 0, scales to 1.
  static void SetLocalPosAndLocalRotate(Transform& transform, float x, float y, float rx, float ry, float rz);
  static void SetLocalPosAndRotateZAndScaleX(Transform& transform, float x, float y, float rz, float sx);
  static void SetLocalPosAndScale(Transform& transform, float x, float y, float sx, float sy);
  static void SetRotateZAndLocalScale(Transform& transform, float rz, float sx, float sy);
  static void SetRotateAndLocalScale(Transform& transform, float rx, float ry, float rz, float sx, float sy);

  static void SetPositionByTarget(SceneObject& object, SceneObject& target);
  static void SetPositionByTargetAndOffset(Transform& transform, Transform& target, float ox, float oy, float oz);
  static void CopyTranformByTarget(SceneObject& object, SceneObject& target);
  // Turns its up axis along the way from (sx, sy) to (tx, ty).
  static void SetLookForward(Transform& transform, float sx, float sy, float tx, float ty);

  static void SetSizeDelta(RectTransform& box, float x, float y);
  static void SetAnchoredPosition(RectTransform& box, float x, float y);
  static void SetAnchoredPosition3D(RectTransform& box, float x, float y, float z);
  static void SetUIPos2DAndRotate(RectTransform& box, float x, float y, float rx, float ry, float rz);
  // Anchors `box` where `source` lies in the space of `root`.
  static void RelAnchoredPosition(Transform& source, Transform& root, RectTransform& box);

  // Yes is 1 and no is -1. The second asks for a skeleton component that has not built its skeleton yet.
  static int32_t ObjIsNull(const Engine::Value& object);
  static int32_t SkeletonIsNull(Engine::Ref<Engine::Component> component);

  static void SetImageColor(Engine::Image& image, float r, float g, float b, float a);
  static void SetSpriteRendererColor(Engine::SpriteRenderer& renderer, float r, float g, float b, float a);

  // (0, 0) when the rectangle is seen edge-on. No camera is an overlay.
  static Point ScreenPointToWorldPointInRectangle(RectTransform& box, Engine::Ref<Engine::Camera> camera, float x,
                                                  float y);
  // Through the main camera.
  static Point Screen2World(float x, float y);
  static Point World2Screen(float x, float y);

  // A name's key is the number of names that were registered before it.
  static void CacheAnimationKey(std::string name);
  // For when the scripts start again: they count the keys themselves, from 0.
  static void ForgetAnimationKeys();
  static void PlayIntAnimation(Animator& animator, int32_t key, int32_t value);
  static void PlayFloatAnimation(Animator& animator, int32_t key, float value);
  // Only 1 is true.
  static void PlayBoolAnimation(Animator& animator, int32_t key, int32_t value);
  static void PlayTriggerAnimation(Animator& animator, int32_t key);
  static void ResetTrigger(Animator& animator, int32_t key);
  static void PlayAnimation(Animator& animator, int32_t key, float normalized_time, int32_t layer);

  static void SetTileMapMatrix(Engine::Tilemap& map, int32_t x, int32_t y, float ox, float oy, float ry, float rz,
                               float sx);
  // The row comes first.
  static void SetTileColor(Engine::Tilemap& map, int32_t y, int32_t x, float r, float g, float b, float a);

  // Shortens the text with "..." until it is at most `max_width` wide.
  static void SetValidTextExString(Engine::TextGraphic& label, const std::string& text, float max_width);
  static void HideSlot(Engine::WorldSkeleton& skeleton, std::string_view name);
};

}  // namespace Match3
