// The configuration store for scripts: gen.conf.conf_loader.Data and ConfManager, and the enumerations of rawdata.
//
//   local Data = gen.conf.conf_loader.Data
//   for name, install in pairs(Data.LazyLoaderSetter) do install(read_table_file) end  -- name -> bytes, or nil
//   local item = Data.GetItem(1001, "B")
//   print(item.name, item.hpLimit[0], Data.GetMiscByIndex(0).BMMTokenReward[0].Value[1])
#pragma once

#include <string>
#include <string_view>

namespace Engine {
class TypeRegistry;
}

namespace gen::conf {

namespace conf_loader {
struct TableInfo;
}

// What scripts call a table's query: `pattern` with the table's name for {0}, and "Map" or "Slice" for {1}.
std::string QueryName(std::string_view pattern, const conf_loader::TableInfo& table);

// Only names the types; their members are described when a script first asks.
void RegisterTypes(Engine::TypeRegistry& types);

}  // namespace gen::conf
