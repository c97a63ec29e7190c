// A fresh store that records its not-found reports, and short ways to write table files.
#pragma once

#include <string>
#include <vector>

#include <gmock/gmock.h>

#include "config/schemas/table_schema.h"
#include "config/store/data.h"
#include "platform/base/errors.h"
#include "platform/scene/world.h"
#include "rawdata/LayerConf.pb.h"
#include "rawdata/TeamIconConf.pb.h"

namespace gen::conf::conf_loader {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::ThrowsMessage;
using Texts = std::vector<std::string>;

// Layer rows with these ids, all with the same name, in text format.
inline std::string Layers(const std::vector<int>& ids, const std::string& name = "base") {
  std::string text;
  for (int id : ids) {
    const std::string number = std::to_string(id);
    // The trailing space lets results be joined with + to make one longer text.
    text += "LayerMap { key: " + number + " value { id: " + number + " name: '" + name + "' } } ";
  }
  return text;
}

inline std::string Tagged(const std::string& field, const std::string& tag, const std::string& rows) {
  // A protobuf map entry in text format. The tag goes between single quotes unescaped, so it must
  // not contain a quote or a backslash.
  return field + " { key: '" + tag + "' value { " + rows + " } } ";
}

inline std::string LayerFile(const std::string& text) { return EncodeTable("LayerConf", text); }

inline std::string TwoIcons() {
  // Key a has index 0 and b index 1; repeated loads keep that pattern of even and odd.
  return EncodeTable("TeamIconConf", "TeamIconSlice { key: 'a' } TeamIconSlice { key: 'b' }");
}

// Makes a new list on each call, so tests that change one later must keep the pointer they passed.
inline Engine::List<std::string> Names(Texts names = {}) { return Engine::MakeList(std::move(names)); }

// Tests built on this start with no table loaded and no provider set.
class StoreFixture : public testing::Test {
 protected:
  StoreFixture() {
    // The handler holds a pointer to the fixture, so it must not be called once the fixture is
    // gone.
    ConfManager::SetOnDataNotFound([this](const std::string& file, const std::string& tag, const std::string& message) {
      reports_.push_back(file + "|" + tag + "|" + message);
    });
  }

  // Goes through Data's loader, which adds to the rows already there and does not involve the
  // provider.
  static void Merge(const std::string& file_name, const std::string& text) {
    Data::Loaders().at(file_name)(EncodeTable(file_name, text));
  }

  void Provide(const std::string& file_name, std::optional<std::string> bytes) {
    // No bytes means that the file cannot be had. The provider adds to asked_ without a lock, so
    // its calls must not overlap.
    Data::LazyLoaderSetter().at(file_name)([this, bytes](const std::string& asked) {
      asked_.push_back(asked);
      return bytes;
    });
  }

  static void LoadLayers(UpdateContext& context, const std::string& bytes) {
    // In contrast to Merge, this replaces the table; inside an update the change waits in the
    // context until the end.
    ConfManager::Loaders().at("LayerConf")(context, "LayerConf", bytes);
  }

  // One update with a context of its own.
  static void Update(const std::function<void(UpdateContext&)>& load, const Texts& external_loaders = {}) {
    // The returned names are those of external loaders, none by default.
    UpdateContext context;
    ConfManager::LockUpdate(context, [&](UpdateContext& given) {
      load(given);
      return Names(external_loaders);
    });
  }

  // Being the first member, the world is built before the two lists and destroyed after them.
  Engine::World world_;
  Texts reports_;
  Texts asked_;
};

}  // namespace gen::conf::conf_loader
