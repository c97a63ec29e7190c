/*
 * Dresses two kinds of figures through a Wardrobe. PelkFarmerFigure registers with the costume
 * manager, which calls its OnCostumeChanged; the info then waits in waiting_ until
 * WearWaitingCostume puts it on, at once or from Update. PelkFigure is given its skeleton and
 * parts directly by its caller.
 */
#include "farm/costumes/figures.h"

#include "farm/pelk_facade.h"
#include "platform/motion/clips/animator.h"
#include "platform/motion/clips/skinned_mesh.h"
#include "platform/render/layer_mask.h"
#include "platform/scene/scene_object.h"

namespace Match3::Mainland {

using namespace Engine;

void PelkFarmerFigure::OnCreate() {
  // The bones must be known before registering, because RegisterFigure may dress the figure within
  // that call.
  if (skeleton) wardrobe_.UseSkeleton(*skeleton);
  registry_ = PelkFacade::Instance()->CostumeInfoManager();
  registry_->RegisterFigure(this);
}

void PelkFarmerFigure::OnDestroy() {
  if (registry_) registry_->UnregisterFigure(this);
}

void PelkFarmerFigure::OnCostumeChanged(int32_t, CostumeInfoPtr info) {
  if (Deref(info, "the costume").st == costumeSt_) return;
  waiting_ = std::move(info);
  if (GetObject().ActiveSelf()) WearWaitingCostume();
}

void PelkFarmerFigure::WearWaitingCostume() {
  // Emptied first, so that Update finds nothing to do until the next change. If several versions
  // arrive while the figure is inactive, only the last one is worn.
  const CostumeInfoPtr info = std::exchange(waiting_, nullptr);
  if (!info) return;
  // Noted before dressing, so that hearing of the same version again meanwhile does not start a
  // second change.
  costumeSt_ = info->st;
  ChangeCostumes(info->parts);
}

void PelkFarmerFigure::ChangeCostumes(PartList parts) {
  const int32_t layer = LayerMask::NameToLayer("Scene");
  for (const Ref<SceneObject> part : wardrobe_.Change(parts, skeleton->GetTransform().Parent())) {
    if (part && layer >= 0) part->Walk(true, [&](SceneObject& object) { return object.SetLayer(layer), true; });
  }
  materialModifier_->ReplaceRange(GetComponentsInChildren<Renderer>());
  if (const auto fade = GetComponent<PelkRendererFade>()) {
    const auto meshes = GetComponentsInChildren<SkinnedMeshRenderer>();
    fade->meshRenderers.assign(meshes.begin(), meshes.end());
  }
}

void PelkFigure::ChangeSkeletonAndCostumes(const PelkFigurePart& skeleton, PartList costumes) {
  const bool replaces = !skeleton_ || skeleton_key_ != skeleton.Key;
  if (replaces) {
    // The old one lasts to the end of the frame, so the worn parts can still read their bones' names.
    Destroy(std::exchange(skeleton_, Instantiate(skeleton.Obj, GetTransform())));
    skeleton_key_ = skeleton.Key;
    skeleton_->SetName(skeleton.Key);
    skeleton_->GetTransform().SetLocalScale(Vector3::One() * skeleton.Scale);
  }
  // The new bones come first, because ChangeCostumes binds the parts that it makes to the bones
  // known by then. It leaves kept parts on the old skeleton, so BindWornParts has to move them
  // over afterwards.
  wardrobe_.UseSkeleton(*skeleton_);
  ChangeCostumes(std::move(costumes));
  if (replaces) wardrobe_.BindWornParts();
}

Ref<Animator> PelkFigure::Animator() const { return skeleton_ ? skeleton_->GetComponent<Engine::Animator>() : nullptr; }

}  // namespace Match3::Mainland
