/*
 * Sets the ordered map against std::unordered_map, and JSON parsing and building against the same
 * work at a smaller size. In the map group one list of keys fills both maps, is shuffled, and then
 * drives the timings, which call the helpers above them. In the JSON group there is no other
 * library as floor: the ratio of a large object to a small one shows how the cost grows with the
 * number of keys.
 */
#include <unordered_map>

#include <malloc.h>

#include "bench/bench.h"
#include "platform/base/json.h"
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

Json ObjectOf(int32_t keys) {
  Json object;
  for (int32_t key = 0; key < keys; ++key) object[ToText(key)] = key;
  return object;
}

}  // namespace

LUMO_BENCH(ordered_map, bench) {
  using Ordered = OrderedMap<std::string, int32_t>;
  using Plain = std::unordered_map<std::string, int32_t>;
  std::vector<std::string> keys;
  for (int32_t row = 0; row < kRows; ++row) keys.push_back(Format("reward_of_level_{0}", row));
  const auto ordered = Fill<Ordered>(keys);
  const auto plain = Fill<Plain>(keys);
  // The maps are filled by now, so the lookups run in another order than the insertions. The
  // adding measure below uses the shuffled keys too.
  Random(1).Shuffle(keys);

  bench.Compare(
      "add one of 50,000 rows", 1.2, [&] { Bench::Keep(Fill<Ordered>(keys)); }, [&] { Bench::Keep(Fill<Plain>(keys)); },
      kRows);
  bench.Compare("find one of 50,000 rows", 1.5, [&] { FindAll(ordered, keys); }, [&] { FindAll(plain, keys); }, kRows);
  // The literal has 20 characters, too many for the inline buffer of the common std::string
  // implementations, so a lookup that made a temporary string would allocate and miss the goal of
  // 0.
  bench.Allocations("allocations to find by a literal", 0, [&] { Bench::Keep(ordered.at("reward_of_level_4000")); });
}

LUMO_BENCH(json, bench) {
  constexpr int32_t kMany = 100'000, kFew = 10'000;
  // Each object starts with no free memory in the process. Otherwise only the small one would fit into what the last
  // one left, and the ratio would compare work with page faults to work without.
  const auto compare = [&](std::string_view name, const std::function<Json(int32_t keys)>& make) {
    const auto seconds_each = [&](int32_t keys) {
      double seconds = 0;
      for (int32_t made = 0; made < kMany; made += keys) {
        malloc_trim(0);
        seconds += Bench::Seconds([&] { Bench::Keep(make(keys)); });
      }
      // Gives the mean for one object: with 10,000 keys the loop makes ten objects and this takes
      // a tenth of their sum. Linear cost therefore gives a ratio of 10, and the goal of 15 leaves
      // room for half as much again.
      return seconds * keys / kMany;
    };
    bench.CompareTimes(name, 15, [&] { return seconds_each(kMany); }, [&] { return seconds_each(kFew); }, 21);
  };
  const std::string many = DumpJson(ObjectOf(kMany)), few = DumpJson(ObjectOf(kFew));
  compare("parse 100,000 keys against 10,000", [&](int32_t keys) { return ParseJson(keys == kMany ? many : few); });
  compare("build 100,000 keys against 10,000", ObjectOf);
}
