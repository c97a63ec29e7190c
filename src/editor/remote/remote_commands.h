// The commands that reach the account and the level-tool server, each with the type of its body and the notification
// that tells of its success. One that fails leaves the local files and their change marks as they were.
#pragma once

#include <cstdint>
#include <string>
#include <utility>

#include "editor/model/bus/editor_bus.h"

namespace Match3Editor {

// A level's id and its comment.
using LevelComment = std::pair<int32_t, std::string>;
// A level's id and what went wrong.
using LevelFailure = std::pair<int32_t, std::string>;

LUMO_EDITOR_COMMAND(StartAuthCommand);
LUMO_EDITOR_COMMAND(EraseAuthCommand);
LUMO_EDITOR_COMMAND(FirstAuthCommand);
LUMO_EDITOR_COMMAND(OnEditorStartCommand);  // Pulls the list, or else asks to sign in.

LUMO_EDITOR_COMMAND(PullLevelCommand);           // int32_t, the id. LevelSyncDone.
LUMO_EDITOR_COMMAND(PullLevelListCommand);       // bool: whether with the level files. LevelListUpdate.
LUMO_EDITOR_COMMAND(PullSelectedLevelsCommand);  // std::string: ids and commas. LevelSetUpdate, whose handler stores.
LUMO_EDITOR_COMMAND(PushLevelCommand);  // shared_ptr<ETServer::LevelUploadObject>. LevelSyncDone, or LevelPushFailed.
LUMO_EDITOR_COMMAND(PushCommentLevelCommand);  // LevelComment. LevelPushCommentDone.

// These, and those of ai/ai_commands.h.
void RegisterRemoteCommands();

}  // namespace Match3Editor
