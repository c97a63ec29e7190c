/*
 * Holds one shared costume record per figure id and passes each change on to the registered
 * figures. ChangeCostumes puts the parts and a raised version into the record before it tells a
 * figure, so one that registers later is handed the same record by RegisterFigure. The figures
 * compare versions to skip what they already wear.
 */
#include "farm/costumes/costume_info_manager.h"

#include <algorithm>

#include "farm/copy_of.h"
#include "farm/costumes/figures.h"
#include "platform/base/numbers.h"
#include "platform/scene/scene_object.h"

namespace Match3::Mainland {

using namespace Engine;

CostumeInfoPtr PelkCostumeInfoManager::GetInfo(int32_t id) {
  CostumeInfoPtr& info = infoMap_[id];
  if (!info) info = std::make_shared<PelkCostumeInfo>(PelkCostumeInfo{.id = id});
  return info;
}

void PelkCostumeInfoManager::RegisterFigure(Ref<PelkFarmerFigure> figure) {
  const CostumeInfoPtr info = GetInfo(figure->id);
  if (std::ranges::find(figureList_, figure) == figureList_.end()) figureList_.push_back(figure);
  if (info->parts) figure->OnCostumeChanged(figure->id, info);
}

void PelkCostumeInfoManager::ChangeCostumes(int32_t id, PartList parts) {
  // These checks come before the record is touched, so a throw leaves the old costume and its
  // version in place.
  for (const auto& part : CopyOf(parts)) {
    if (!part || !part->Obj) continue;
    // Its copies would wear copies of it in their turn.
    for (const Ref<PelkFarmerFigure> figure : part->Obj->GetComponentsInChildren<PelkFarmerFigure>()) {
      if (figure->id == id)
        throw InvalidOperationError("The part " + part->Key + " is or holds a figure that wears it");
    }
  }
  const CostumeInfoPtr info = GetInfo(id);
  info->parts = std::move(parts);
  // A fresh record goes from 1 to 2 with its first costume.
  info->st = WrappingAdd(info->st, 1);
  for (const Ref<PelkFarmerFigure> figure : std::vector(figureList_)) {
    if (figure && figure->id == id) figure->OnCostumeChanged(id, info);
  }
  OnCostumeChanged.Invoke(id, info);
}

}  // namespace Match3::Mainland
