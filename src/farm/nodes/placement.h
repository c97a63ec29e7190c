// Two ways to hang an object into a template's instance and to put it back exactly where it was. Putting back accepts
// that any of the objects has been destroyed meanwhile.
#pragma once

#include <optional>
#include <string>

#include "platform/scene/transform.h"

namespace Match3::Mainland {

// The name under which a template's clips look for what they move.
inline constexpr std::string_view kHungName = "obj";

// Remembers a transform's place piece by piece. The calls chain; an empty `tf` means the target.
class TransformHandler {
 public:
  using Handle = Engine::Ref<Engine::Transform>;

  // Renames the target at once.
  explicit TransformHandler(Handle target, std::string_view new_name = kHungName);

  TransformHandler& SaveLocal();
  TransformHandler& SaveParent();
  TransformHandler& SaveSiblingIndex();
  // At its parent's origin, unturned and unscaled.
  TransformHandler& SetDefault(Handle tf);
  TransformHandler& LoadLocal(Handle tf);
  // Puts `tf` in the saved place.
  TransformHandler& ApplyTo(Handle tf);
  // Puts the target there, and gives it back its name.
  TransformHandler& Recover();
  TransformHandler& SetParent(Handle tf, bool world_position_stays);

 private:
  Handle _target;
  std::string _name;
  Handle _parent;
  int32_t _siblingIndex = 0;
  Engine::Vector3 _localPosition;
  Engine::Quaternion _localRotation;
  Engine::Vector3 _localScale = Engine::Vector3::One();
};

// Puts `replace` in the target's place, and the target, renamed and unmoved in the world, under `hang_to`.
class TransformReplacement {
 public:
  using Handle = TransformHandler::Handle;

  TransformReplacement(Handle target, Handle replace, Handle hang_to, std::string_view new_name)
      : _target(target), _replace(replace), _hangTo(hang_to), _newName(new_name) {}

  void Replace();
  void Recover();

 private:
  Handle _target;
  Handle _replace;
  Handle _hangTo;
  std::string _newName;
  std::optional<TransformHandler> original_;
};

}  // namespace Match3::Mainland
