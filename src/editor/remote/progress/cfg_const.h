// The step-progress tool's files, and the names of its messages with their payloads.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Match3Editor::CfgConst {

inline constexpr std::string_view CsvImportCompleted = "CfgEditor.CsvImportCompleted";  // CurvesByLevel.
inline constexpr std::string_view CsvImportFailed = "CfgEditor.CsvImportFailed";        // std::string.
inline constexpr std::string_view ConfigListUpdated = "CfgEditor.ConfigListUpdated";
inline constexpr std::string_view ClickLvCfgListItem = "CfgEditor.ClickLvCfgListItem";  // std::string, a level's id.
inline constexpr std::string_view UpdateItemData = "CfgEditor.UpdateItemData";          // std::string, a level's id.
inline constexpr std::string_view Toast = "CfgEditor.Toast";                            // std::string.
inline constexpr std::string_view WaitingShow = "CfgEditor.WaitingShow";
inline constexpr std::string_view WaitingHide = "CfgEditor.WaitingHide";

std::string WritableRoot();
std::string VersionFilePath();

struct CurveFile {
  std::string level;  // The digits that end the file's name; empty when there are none.
  std::string path;
};
// The "*.bytes" files of WritableRoot, sorted by name.
std::vector<CurveFile> ListCurveFiles();

}  // namespace Match3Editor::CfgConst
