/*
 * Keeps the installed shell in the World and supplies the base class's fallback behaviour, which
 * logs messages and refuses to test levels.
 */
#include "editor/model/editor_host.h"

#include "platform/base/errors.h"
#include "platform/base/format.h"
#include "platform/base/log.h"
#include "platform/scene/world.h"

namespace Match3Editor {

using namespace Engine;

namespace {

struct HostState {
  std::shared_ptr<EditorHost> host;
};

}  // namespace

std::shared_ptr<EditorHost> EditorHost::Current() {
  const HostState* state = World::Find<HostState>();
  // Never null, so callers need no check. With nothing installed, each call makes a new base
  // object, so nothing should be stored in it.
  return state && state->host ? state->host : std::make_shared<EditorHost>();
}

void EditorHost::Install(std::shared_ptr<EditorHost> host) { World::Get<HostState>().host = std::move(host); }

void EditorHost::ShowToast(std::string_view text, float) { Log::Info(text); }

void EditorHost::ShowError(std::string_view text, float) { Log::Warning(text); }

void EditorHost::TestLevel(int32_t level_id) {
  throw InvalidOperationError(Format("level {0} cannot be tested: the editor is not open", level_id));
}

}  // namespace Match3Editor
