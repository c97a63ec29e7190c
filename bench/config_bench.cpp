/*
 * Measures the config store against plain protobuf and a bare hash map: loading a serialised
 * table, finding rows by key, and the allocations of a lookup. The order matters, as the last
 * round of the loading measure leaves the table in the store, and the keys, the bare map and the
 * later queries all read it from there.
 */
#include <thread>
#include <unordered_map>

#include "bench/bench.h"
#include "config/store/data.h"
#include "platform/base/format.h"
#include "platform/base/random.h"
#include "platform/scene/world.h"
#include "rawdata/ItemConf.pb.h"

namespace {

using namespace gen::conf::conf_loader;

constexpr int32_t kRows = 50'000;

rawdata::ItemConf MakeItems() {
  rawdata::ItemConf table;
  for (int32_t id = 1; id <= kRows; ++id) {
    // The map key and the row's own id are the same number, from 1 to 50,000.
    rawdata::Item& item = (*table.mutable_itemmap())[id];
    item.set_id(id);
    item.set_name(Engine::Format("item_{0}", id));
    item.set_path(Engine::Format("sprites/elements.atlas|item_{0}", id));
    item.set_layer(id % 7);
    item.add_prop("color");
    for (int32_t value : {1, 3}) {
      item.add_hplimit(value);
      item.add_size(value);
    }
  }
  return table;
}

}  // namespace

LUMO_BENCH(config, bench) {
  const Engine::World world;
  // Reference counts are atomic only once a process has had a second thread, as the game has.
  std::jthread([] {}).join();
  const std::string file = MakeItems().SerializeAsString();

  // Neither side pays for freeing its rows.
  bench.CompareTimes(
      "load a table of 50,000 rows", 1.5,
      [&] {
        // Empties the store outside the timed part, so that each round loads from nothing.
        Data::Clear();
        return Bench::Seconds([&] { Data::Loaders().at("ItemConf")(file); });
      },
      [&] {
        rawdata::ItemConf table;
        return Bench::Seconds([&] { Bench::Keep(table.ParseFromString(file)); });
      });

  std::vector<int32_t> keys = Data::KeysItemMap();
  std::unordered_map<int32_t, const rawdata::Item*> bare;
  // Raw pointers that own nothing, so the table must stay loaded until the last query through this
  // map.
  for (int32_t key : keys) bare[key] = Data::GetItem(key).get();
  Engine::Random(1).Shuffle(keys);
  bench.Compare(
      "query one of 50,000 rows by key", 8,
      [&] {
        for (int32_t key : keys) Bench::Keep(Data::GetItem(key));
      },
      [&] {
        for (int32_t key : keys) Bench::Keep(bare.find(key)->second);
      },
      kRows);
  bench.Allocations("allocations of a query by key", 0, [] { Bench::Keep(Data::GetItem(7)); });
  // The tag has 34 characters, too many for a typical std::string's inline buffer, so turning it
  // into a string on the way would show up as an allocation.
  bench.Allocations("allocations of a query that falls back", 0,
                    [] { Bench::Keep(Data::GetItem(7, "a tag that the table does not have")); });
}
