// The settings of the tool that edits the merge map. The host only keeps them.
#pragma once

#include <string>

#include "platform/scene/component.h"

namespace Match3::Mainland {

class MMMapEditorData : public Engine::Component {
 public:
  std::string savePath;
  std::string taskItemsRootName = "TaskItemsRoot";
  std::string fogRootName = "FogRoot";
  std::string exportDirectory;
  bool newTaskUsesPreviousAsPreTask = false;
  bool newTaskFacesRight = true;
  bool newTaskFlipped = false;
  bool previewSelectedTaskCharacter = false;

  std::string GetSavePath() const {
    return savePath.empty() ? "Assets/Art/Groups/big_map_merge/MMMapData.json" : savePath;
  }
  std::string GetExportDirectory() const { return exportDirectory.empty() ? "export" : exportDirectory; }
};

}  // namespace Match3::Mainland
