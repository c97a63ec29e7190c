/*
 * Checks that the ordered map and set keep insertion order, through long random use and in the
 * cases where a caller holds on to something inside the container while changing it. The random
 * test runs the same changes on a plain vector of pairs and compares the two after each step. The
 * others cover errors, allocation, growth and erasing during a walk.
 */
#include "platform/base/ordered_map.h"

#include <memory>

#include <gmock/gmock.h>

#include "platform/base/random.h"
#include "platform/base/vector_int.h"
#include "tests/support/allocation_counter.h"

namespace Engine {
namespace {

using testing::ElementsAre;
using testing::Pair;

static_assert(std::ranges::bidirectional_range<OrderedMap<std::string, int>>);

TEST(OrderedMap, AgreesWithAPlainListThroughRandomChanges) {
  OrderedMap<int32_t, int32_t> map;
  std::vector<std::pair<int32_t, int32_t>> model;
  Random random(7);
  for (int32_t step = 0; step < 5000; ++step) {
    // Sixty keys keep hits and misses both frequent, and multiples of 1024 share their low bits,
    // which is hard on a hash table that picks slots by them.
    const int32_t key = random.Range(0, 60) * 1024;
    const auto known = std::ranges::find(model, key, &std::pair<int32_t, int32_t>::first);
    ASSERT_EQ(map.contains(key), known != model.end());
    if (random.Range(0, 2) == 0) {
      map.erase(key);
      if (known != model.end()) model.erase(known);
    } else {
      map[key] = step;
      (known != model.end() ? known->second : model.emplace_back(key, 0).second) = step;
    }
    // Goes on with a copy now and then, so that a copy has to work as well as the map it came
    // from.
    if (step % 97 == 0) map = OrderedMap(map);
    ASSERT_EQ(map.size(), model.size());
    ASSERT_TRUE(std::ranges::equal(map, model));
  }
}

TEST(OrderedMap, NamesTheKeyInItsErrors) {
  OrderedMap<std::string, int> map = {{"a", 1}};
  EXPECT_THAT([&] { map.at("b"); }, testing::ThrowsMessage<MissingKeyError>(testing::HasSubstr("'b'")));
  EXPECT_THROW(map.Add("a", 2), ArgumentError);
  EXPECT_THAT(map, ElementsAre(Pair("a", 1)));
}

TEST(OrderedMap, FindsStringKeysWithoutAllocating) {
  const Testing::AllocationCounter filling;
  OrderedMap<std::string, std::unique_ptr<int>> map;
  map.Add("a key too long for the small-string buffer", std::make_unique<int>(3));
  EXPECT_GT(filling.Count(), 0);

  const Testing::AllocationCounter finding;
  // The literal is too long for the small-string buffer, so a temporary std::string key would show
  // up in the count. The value is read before any EXPECT, whose own allocations must not be
  // counted.
  const int found = *map["a key too long for the small-string buffer"];
  EXPECT_EQ(finding.Count(), 0);
  EXPECT_EQ(found, 3);
}

TEST(OrderedMap, TakesAnEntryMadeFromItsOwnAsItGrows) {
  OrderedMap<std::string, std::string> map = {{"", "x"}};
  for (int i = 0; i < 40; ++i) {
    // A reference into the map, which must stay readable until the new entry is built, even if the
    // storage moves. Each round adds one x, so the 40th key has 40 and its value 41.
    const std::string& last = std::prev(map.end())->second;
    map.try_emplace(last, last + "x");
  }
  EXPECT_EQ(map.at(std::string(40, 'x')), std::string(41, 'x'));
}

TEST(OrderedSet, AllowsErasingDuringAWalk) {
  OrderedSet<Vector2Int> cells = {{3, 0}, {1, 0}, {3, 0}, {2, 0}, {0, 0}};
  std::vector<int32_t> seen;
  // The cell is a copy because its entry is erased in the body. The repeated {3, 0} adds nothing,
  // and {2, 0} goes before the walk reaches it.
  for (const Vector2Int cell : cells) {
    seen.push_back(cell.x);
    cells.erase(cell);
    cells.erase({2, 0});
  }
  EXPECT_THAT(seen, ElementsAre(3, 1, 0));
  EXPECT_TRUE(cells.empty());
}

}  // namespace
}  // namespace Engine
