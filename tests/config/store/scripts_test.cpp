/*
 * Runs the store from Lua, as scripts see it through the reflected types. The constructor installs
 * a script-side provider that encodes text from the Lua table `tables` when a query first needs
 * it, so the tests cross from Lua to C++ and back. They check columns, queries, lifetimes and
 * errors, mostly with asserts inside the chunks. The last test goes through the catalogue and
 * reaches each column by its schema name.
 */
#include <google/protobuf/descriptor.h>

#include "config/schemas/table_schema.h"
#include "config/store/data.h"
#include "config/store/store_types.h"
#include "platform/reflect/convert.h"
#include "tests/support/scene/scene_test.h"

namespace gen::conf::conf_loader {
namespace {

using testing::HasSubstr;

// The provider's helpers are Lua globals, so later chunks in the same test can use `encode`,
// `tables`, `asked`, `reports` and `joined`.
class Scripts : public Testing::SceneTest {
 protected:
  // Gives the scripts `encode(file_name, text)`, and a provider that serves the texts in `tables`.
  Scripts() : SceneTest({RegisterTypes}) {
    using Encode = Engine::Delegate<std::string(std::string, std::string)>;
    // The chunk returns a function so that the host can hand it the encoder. A table missing from
    // `tables` makes the provider return nil, which counts as a failed load. The lists of the
    // store start at index 0 and have a Count, hence the loop in `joined`. A closing bracket right
    // before a double quote would end the raw string.
    const Engine::Value install = RunLua(R"(return function(host_encode)
      encode, Data, ConfManager = host_encode, gen.conf.conf_loader.Data, gen.conf.conf_loader.ConfManager
      asked, reports = {}, {}
      tables = {
        ItemConf = [[ItemMap { key: 30 value { id: 30 name: "rocket" hpLimit: [1, 3] prop: "color" targetUISize: 0.5 } }
                     ItemMap { key: 5 value { id: 5 } }
                     ItemMap { key: 12 value { id: 12 } }
                     ItemMapABPatch { key: "B" value { ItemMap { key: 5 value { id: 5 name: "patched" } } } }]],
        MiscConf = "MiscSlice { ActivityReward: true BMMTokenReward { Value: [1, 2] } BMMTokenReward { } }",
        PushConf = "PushMap { key: 'b' value { switch: true } } PushMap { key: 'A' value { } }",
        LevelHardConf = "LevelHardMap { key: 1 value { type: super } }",
      }
      for _, install in pairs(Data.LazyLoaderSetter) do
        install(function(name)
          asked[#asked + 1] = name
          return tables[name] and encode(name, tables[name])
        end)
      end
      ConfManager.OnDataNotFound = function(...) reports[#reports + 1] = table.concat({...}, "|") end
      function joined(list)
        local parts = {}
        for i = 0, list.Count - 1 do parts[i + 1] = list[i] end
        return table.concat(parts, " ")
      end
    end)");
    // Runs the returned function once, with EncodeTable wrapped as a delegate that Lua can call.
    Engine::CallFunction(*install.AsFunction(), Encode(EncodeTable));
  }

  // Wraps the expression in a return statement, so it must be a single expression and not a chunk.
  std::string TextOf(const std::string& expression) { return RunLua("return " + expression).ToString(); }
};

TEST_F(Scripts, ReadColumnsAsTheSchemaSpellsThem) {
  // Columns that are not set read as an empty text, 0, false or an empty list, not as nil, so
  // scripts need no check before using them.
  RunLua(R"(
    local rocket, bare = Data.GetItem(30), Data.GetItem(5)
    assert(rocket.name == "rocket" and rocket.targetUISize == 0.5 and joined(rocket.hpLimit) == "1 3")
    assert(rocket.prop[0] == "color")
    assert(bare.name == "" and bare.layer == 0 and bare.hpLimit.Count == 0)
    assert(Data.GetPush("b").switch == true and Data.GetPush("A").switch == false)
    assert(Data.GetLevelHard(1).type == rawdata.EHard.super and rawdata.EHard.super == 2)
    local rewards = Data.GetMiscByIndex(0).BMMTokenReward
    assert(rewards.Count == 2 and joined(rewards[0].Value) == "1 2" and rewards[1].Value.Count == 0))");
  // Two items and two push rows were read, yet each file was asked for once, in the order of first
  // use.
  EXPECT_EQ(TextOf("table.concat(asked, ' ')"), "ItemConf PushConf LevelHardConf MiscConf");
}

TEST_F(Scripts, QueryByKeyTagAndFilter) {
  // This query also loads the table; the sorted keys on the next line would otherwise fail.
  EXPECT_EQ(TextOf("joined(Data.KeysItemMap())"), "30 5 12");
  EXPECT_EQ(TextOf("joined(Data.SortedKeysItemMap('B'))"), "5 12 30");
  // Lua evaluates from left to right, so GetPushMap loads the table before its sorted keys are
  // read.
  EXPECT_EQ(TextOf("joined(Data.GetPushMap().Keys) .. ' ' .. joined(Data.SortedKeysPushMap())"), "b A A b");
  EXPECT_EQ(TextOf("Data.GetItem(5, 'B').name"), "patched");
  // The same row must be the same Lua object by whichever way it is reached, even through tag B,
  // whose patch leaves row 30 alone. A filter may return any true value, as find does with its
  // position. At the end C falls back past D, which has no rows, to B, and the report names B.
  RunLua(R"(
    local rocket = Data.GetItem(30)
    assert(rawequal(rocket, Data.GetItem(30, "B")) and rawequal(rocket, Data.GetItemMap()[30]))
    assert(rawequal(rocket, Data.GetMapFunctions["ItemConf"]("")[30]) and Data.GetItemMap()[7] == nil)
    assert(rawequal(Data.GetMapFunctions, Data.GetMapFunctions))
    assert(Data.GetCountItemMap() == 3 and Data.GetMiscSlice()[0].ActivityReward)

    local function small(row) return row.id < 20 end
    assert(Data.GetItemByFilter(small).Count == 2 and Data.GetOneItemByFilter(small, "B").name == "patched")
    assert(Data.GetOneItemByFilter(function(row) return tostring(row.id):find("5") end).id == 5)
    local walked = {}
    Data.RangeItemMap(function(key, row) walked[#walked + 1] = key .. "=" .. row.id end)
    Data.RangeMiscSlice(function(index) walked[#walked + 1] = index end)
    assert(table.concat(walked, " ") == "30=30 5=5 12=12 0")

    ConfManager.SetABFallback("C", {"D", "B"})
    ConfManager.SetABDefault("C")
    assert(Data.GetItem(7) == nil and reports[1] == "ItemConf|B|key: 7 not exist"))");
}

TEST_F(Scripts, KeepWhatTheyHoldThroughLoadsAndUpdates) {
  // Both lists lie inside rows that Clear drops, so they must keep those rows alive, even through
  // a garbage collection. A load inside the update is not visible until the function has returned;
  // then key 2 replaces key 1. The context keeps the fields the script gave it, also after the
  // update.
  RunLua(R"(
    local limits, inner = Data.GetItem(30).hpLimit, Data.GetMiscByIndex(0).BMMTokenReward[0].Value
    Data.Clear()
    Data.Loaders["ItemConf"](encode("ItemConf", "ItemMap { key: 1 value { } }"))
    assert(joined(Data.KeysItemMap()) == "1" and Data.GetCountMiscSlice() == 0)
    ConfManager.LockUpdate({ reason = "patch" }, function(context)
      context.count = 1
      kept = context
      ConfManager.Loaders["ItemConf"](context, "ItemConf", encode("ItemConf", "ItemMap { key: 2 value { } }"))
      assert(joined(Data.KeysItemMap()) == "1")
      return {}
    end)
    assert(joined(Data.KeysItemMap()) == "2")
    collectgarbage()
    assert(kept.reason == "patch" and kept.count == 1)
    assert(joined(limits) == "1 3" and joined(inner) == "1 2"))");
}

TEST_F(Scripts, GetAnErrorForEveryMisuse) {
  // Keys are 32-bit, so 1 << 40 is refused rather than cut short. The bytes 10 and 127 announce a
  // row of 127 bytes that does not follow. LayerConf has no text in `tables`, so its load fails,
  // and hpLimit has two values, so index 2 is just past the end.
  const std::pair<const char*, const char*> cases[] = {
      {"Data.GetItem('30')", "bad argument #1 to 'gen.conf.conf_loader.Data.GetItem'"},
      {"Data.GetItem(1 << 40)", "bad argument #1"},
      {"Data.GetItem(30, {})", "bad argument #2"},
      {"Data.GetItemByFilter(nil)", "filterFunc"},
      {"Data.GetItemByFilter(function() error('from the filter') end)", "from the filter"},
      {"Data.GetLayer(1)", "FileName: LayerConf, Message: lazy load failed"},
      {"Data.Loaders['ItemConf']('\\10\\127')", "ItemConf is malformed"},
      {"Data.SortedKeysLayerMap()", "LayerConf is not loaded yet"},
      {"Data.GetItem(30).name = 'x'", "read-only"},
      {"Data.GetItem(30).hpLimit:Add(1)", "read-only"},
      {"Data.GetItemMap():Remove(30)", "read-only"},
      {"Data.SortedKeysItemMap():Clear()", "read-only"},
      {"return Data.GetItem(30).hpLimit[2]", "OutOfRangeError"},
  };
  for (const auto& [chunk, message] : cases) EXPECT_THAT(LuaErrorOf(chunk), HasSubstr(message)) << chunk;
}

TEST_F(Scripts, ReachEveryOperationAndEveryColumnOfEveryTable) {
  const Engine::Type& data = *Engine::Types().Find("gen.conf.conf_loader.Data");
  // A new query on Data changes this number; Clear is counted apart because it belongs to no
  // table.
  EXPECT_EQ(data.Methods().size(), 1147u + 1);  // And Clear.

  for (const TableInfo& table : kCatalogue) {
    const std::string name(table.name), suffix = table.IsMap() ? "Map" : "Slice";
    // Loads one row with nothing set directly from C++, as `tables` covers just a few files.
    Data::Loaders().at(table.file_name)(EncodeTable(table.file_name, name + suffix + " { }"));
    const Engine::Value row = RunLua("return Data.GetOne" + name + "ByFilter(function() return true end)");
    const google::protobuf::Descriptor& schema = RowSchema(*FindTableSchema(table.file_name));
    for (int i = 0; i < schema.field_count(); ++i) {
      // The type must know the column under the spelling of the schema, and an unset column must
      // still give a value.
      EXPECT_FALSE(row.GetType()->FindField(schema.field(i)->name())->Get(row).IsNil());
    }
  }
}

}  // namespace
}  // namespace gen::conf::conf_loader
