/*
 * Gives access to the registries that Data keeps in StoreState, and empties the tables of the
 * current snapshot.
 */
#include "config/store/data.h"

#include "config/store/store_state.h"

namespace gen::conf::conf_loader {

Registry<FuncGetMap>& Data::GetMapFunctions() { return StoreState::Get().data.get_map_functions; }
Registry<StreamLoader>& Data::Loaders() { return StoreState::Get().data.loaders; }
Registry<ProviderSetter>& Data::DataStreamProviderSetter() { return StoreState::Get().data.provider_setters; }

void Data::Clear() {
  const Snapshot current = ConfManager::GetCurrent();
  // Resets `rows` on a copy of each table, so a reader holding the old table keeps its rows.
  for (const TableInfo& info : kCatalogue) current->ChangeTable(info.id, [](Table& table) { table.rows = {}; });
}

}  // namespace gen::conf::conf_loader
