#include <unordered_map>

#include "bench/bench.h"
#include "platform/base/ordered_map.h"
#include "platform/base/random.h"

namespace {

using namespace Engine;

constexpr int32_t kRows = 50'000;

template <class Map>
Map Fill(const std::vector<std::string>& keys) {
  Map map;
  for (const std::string& key : keys) map[key] = 1;
  return map;
}

template <class Map>
void FindAll(const Map& map, const std::vector<std::string>& keys) {
  for (const std::string& key : keys) Bench::Keep(map.at(key));
}

}  // namespace

LUMO_BENCH(ordered_map, bench) {
  using Ordered = OrderedMap<std::string, int32_t>;
  using Plain = std::unordered_map<std::string, int32_t>;
  std::vector<std::string> keys;
  for (int32_t row = 0; row < kRows; ++row) keys.push_back(Format("reward_of_level_{0}", row));
  const auto ordered = Fill<Ordered>(keys);
  const auto plain = Fill<Plain>(keys);
  Random(1).Shuffle(keys);

  bench.Compare(
      "add one of 50,000 rows", 1.2, [&] { Bench::Keep(Fill<Ordered>(keys)); }, [&] { Bench::Keep(Fill<Plain>(keys)); },
      kRows);
  bench.Compare("find one of 50,000 rows", 1.5, [&] { FindAll(ordered, keys); }, [&] { FindAll(plain, keys); }, kRows);
  bench.Allocations("allocations to find by a literal", 0, [&] { Bench::Keep(ordered.at("reward_of_level_4000")); });
}
