/*
 * Wraps a script environment and treats a null pointer as disposed. Running a chunk or making a
 * table then raises an error, while the other calls do nothing or report zero. The bridge count,
 * summary and details all start from Bridges, which copies out the live callbacks and fills the
 * gaps in their descriptions.
 */
#include "core/lua/lua_script_env.h"

#include <algorithm>
#include <map>

#include "platform/base/text.h"

using namespace Engine;

namespace LuaModule {
namespace {

constexpr std::string_view kEnvironment = "the Lua environment";

std::string JoinFirst(std::string_view separator, std::span<const std::string> entries, int32_t limit) {
  // The limit is clamped because first() must not exceed the size: of three entries, -1 gives
  // none, 2 gives two and 9 gives three.
  return Text::Join(separator, entries.first(std::min(entries.size(), static_cast<size_t>(std::max(limit, 0)))));
}

}  // namespace

// The global table is read from mEnv, so mEnv must stay declared before mGlobalTable.
LuaScriptEnv::LuaScriptEnv(std::shared_ptr<ScriptEnvironment> environment)
    : mEnv(std::move(environment)), mGlobalTable(Deref(mEnv, kEnvironment).Globals()) {}

std::vector<Value> LuaScriptEnv::DoString(std::string_view chunk, std::string_view chunk_name) {
  // The copy keeps the environment alive if the chunk disposes this object while it runs.
  const auto environment = mEnv;
  return Deref(environment, kEnvironment).DoString(chunk, chunk_name);
}

LuaTableWrapper LuaScriptEnv::NewTable() { return LuaTableWrapper(Deref(mEnv, kEnvironment).NewTable()); }

void LuaScriptEnv::Tick() {
  if (mEnv) mEnv->Tick();
}

void LuaScriptEnv::GC() {
  if (mEnv) mEnv->CollectGarbage();
}

int64_t LuaScriptEnv::MemoryBytes() const { return mEnv ? mEnv->MemoryBytes() : 0; }

void LuaScriptEnv::Dispose() {
  if (mEnv) mEnv->Dispose();
  // Reached only when Dispose did not raise, so after a refusal this object still works.
  mEnv = nullptr;
}

std::vector<ScriptEnvironment::Callback> LuaScriptEnv::Bridges() const {
  if (!mEnv) return {};
  auto bridges = mEnv->AliveCallbacks();
  for (auto& bridge : bridges) {
    // Without a placeholder the summary's loop over types would pass over this bridge.
    if (bridge.types.empty()) bridge.types = {"<no-delegate-type>"};
    if (bridge.created_at.empty()) bridge.created_at = "<no-create-info>";
  }
  return bridges;
}

int32_t LuaScriptEnv::GetAliveDelegateBridgeCount() const { return static_cast<int32_t>(Bridges().size()); }

std::string LuaScriptEnv::GetAliveDelegateBridgeSummary(int32_t max_types) const {
  const auto bridges = Bridges();
  std::map<std::string, int32_t> by_name;
  for (const auto& bridge : bridges) {
    // A bridge with two types counts under both, so the counts can add up to more than the alive
    // figure.
    for (const std::string& type : bridge.types) ++by_name[type];
  }
  std::vector<std::pair<std::string, int32_t>> counts(by_name.begin(), by_name.end());
  // The map yields names in order and the stable sort keeps that order among equal counts: a:1,
  // b:1, c:2 becomes c:2, a:1, b:1.
  std::ranges::stable_sort(counts, std::greater(), [](const auto& entry) { return entry.second; });

  std::vector<std::string> entries;
  for (const auto& [type, count] : counts) entries.push_back(Format("{0}:{1}", type, count));
  return Format("alive={0} types=[{1}]", bridges.size(), JoinFirst(", ", entries, max_types));
}

std::string LuaScriptEnv::GetAliveDelegateBridgeDetails(int32_t max_items) const {
  std::vector<std::string> entries;
  for (const auto& [reference, types, created_at] : Bridges()) {
    entries.push_back(Format("ref={0} types=[{1}] create={2}", reference, Text::Join("|", types), created_at));
  }
  return "aliveDetails=[" + JoinFirst("; ", entries, max_items) + "]";
}

int32_t LuaScriptEnv::ForceReleaseDelegateBridgesForSoftRestart() { return mEnv ? mEnv->ReleaseCallbacks() : 0; }

}  // namespace LuaModule
