/*
 * Keeps the worn parts by their Key and binds their skinned meshes to the bones of one skeleton by
 * name. UseSkeleton has to come before Change, which binds each new instance to the bones known at
 * that moment. After a switch of skeletons, BindWornParts binds the kept instances again.
 */
#include "farm/costumes/wardrobe.h"

#include <algorithm>

#include "core/kit/logging/lumo_log.h"
#include "farm/copy_of.h"
#include "platform/motion/clips/skinned_mesh.h"
#include "platform/scene/scene_object.h"

namespace Match3::Mainland {

using namespace Engine;

void Wardrobe::UseSkeleton(const SceneObject& skeleton) {
  bones_.clear();
  for (const Ref<Transform> bone : skeleton.GetComponentsInChildren<Transform>()) bones_.emplace(bone->Name(), bone);
}

void Wardrobe::Bind(SkinnedMeshRenderer& mesh) const {
  for (Ref<Transform>& bone : mesh.Bones) {
    if (!bone) continue;
    const auto found = bones_.find(bone->Name());
    if (found == bones_.end()) {
      LumoKit::LumoLog::ErrorFormat("ShareSkeletonInstanceWith: Bone not found: {0} for part: {1}", bone->Name(),
                                    mesh.Name());
    }
    // The name goes with the old bone, so an entry emptied here is passed over by later calls.
    bone = found != bones_.end() ? found->second : nullptr;
  }
}

void Wardrobe::BindAll(Ref<SceneObject> part) const {
  if (!part) return;
  for (const Ref<SkinnedMeshRenderer> mesh : part->GetComponentsInChildren<SkinnedMeshRenderer>()) Bind(*mesh);
}

void Wardrobe::BindWornParts() const {
  for (const auto& [key, part] : parts_) BindAll(part);
}

std::vector<Ref<SceneObject>> Wardrobe::Change(const PartList& parts, Ref<Transform> parent) {
  const auto wanted = CopyOf(parts);
  for (const auto& part : wanted) {
    // For a new key this lookup adds an empty entry. It counts as not worn, outlives the erasing
    // below because its key is wanted, and is filled by the last loop.
    if (parts_[Deref(part, "a part").Key]) continue;
    const SceneObject& original = Deref(part->Obj, "the Obj of the part " + part->Key);
    if (parent && parent->IsChildOf(original.GetTransform()))
      throw InvalidOperationError("The part " + part->Key + " is or holds the figure that wears it");
  }
  // With a and b worn and b and c wanted, a is destroyed, b keeps its instance and only c is made.
  std::erase_if(parts_, [&](const auto& worn) {
    const bool stays = std::ranges::any_of(wanted, [&](const auto& part) { return part->Key == worn.first; });
    if (!stays) Destroy(worn.second);
    return !stays;
  });

  std::vector<Ref<SceneObject>> made;
  for (const auto& part : wanted) {
    // A key that is listed twice is made once, since the first pass has filled its entry.
    if (parts_[part->Key]) continue;
    const Ref<SceneObject> instance = Instantiate(part->Obj, parent);
    instance->SetName(part->Key);
    BindAll(instance);
    made.push_back(parts_[part->Key] = instance);
  }
  return made;
}

}  // namespace Match3::Mainland
