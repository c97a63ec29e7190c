// What the figures of each id wear. The scripts publish a costume here, and figures that come later find it.
#pragma once

#include "farm/costumes/wardrobe.h"
#include "platform/base/event.h"

namespace Match3::Mainland {

class PelkFarmerFigure;

struct PelkCostumeInfo {
  int32_t id = 0;
  // The version: each change raises it.
  int32_t st = 1;
  // Absent until the first change.
  PartList parts;
};

using CostumeInfoPtr = std::shared_ptr<PelkCostumeInfo>;

class PelkCostumeInfoManager {
 public:
  // After the figures have heard of it.
  Engine::Event<int32_t /*id*/, CostumeInfoPtr /*info*/> OnCostumeChanged;

  // Made on first use, and kept.
  CostumeInfoPtr GetInfo(int32_t id);
  // The figure hears at once of a costume that is there already.
  void RegisterFigure(Engine::Ref<PelkFarmerFigure> figure);
  void UnregisterFigure(Engine::Ref<PelkFarmerFigure> figure) { std::erase(figureList_, figure); }
  void ChangeCostumes(int32_t id, PartList parts);

 private:
  std::map<int32_t, CostumeInfoPtr> infoMap_;
  std::vector<Engine::Ref<PelkFarmerFigure>> figureList_;
};

}  // namespace Match3::Mainland
