/*
 * Appends each text to a cache held by the World and returns its position, by which GetString
 * finds it again. Nothing here removes or reorders entries, and the indices rely on that.
 */
#include "core/kit/utilities/optimize_lua_gc.h"

#include <deque>

#include "core/kit/logging/lumo_log.h"
#include "platform/base/numbers.h"
#include "platform/scene/world.h"

using namespace Engine;
using LumoKit::LumoLog;

namespace Match3 {
namespace {

struct StringCache {
  // A deque, because adding at its end leaves references to the earlier texts valid.
  std::deque<std::optional<std::string>> texts;
  // Outgrowing it is reported: it usually means that a script registers the same texts again and again.
  size_t room = 1024;
};

constinit const std::optional<std::string> kNoText;

}  // namespace

int32_t OptimizeLuaGC::CacheString(std::optional<std::string> text) {
  StringCache& cache = World::Get<StringCache>();
  const auto index = Narrow<int32_t>(cache.texts.size());
  cache.texts.push_back(std::move(text));
  if (cache.texts.size() > cache.room) {
    // Only the threshold for the next report grows: the 1025th text raises it to 2048, and the
    // 2049th to 4096.
    cache.room *= 2;
    LumoLog::DebugFormat("OptimizeLuaGC.CacheString: stringBuffer resized: {0}", cache.room);
  }
  return index;
}

const std::optional<std::string>& OptimizeLuaGC::GetString(int32_t index) {
  const auto& texts = World::Get<StringCache>().texts;
  if (index >= 0 && std::cmp_less(index, texts.size())) return texts[static_cast<size_t>(index)];
  LumoLog::DebugFormat("OptimizeLuaGC.GetString: NO string by index: {0}", index);
  return kNoText;
}

}  // namespace Match3
