// Components that only carry references and texts from a scene file to the scripts and the level editor.
#pragma once

#include <optional>
#include <string>

#include "platform/base/list.h"
#include "platform/scene/component.h"

namespace LumoKit::LuaExt {

// `comps[i]` goes by `names[i]`: the level editor injects it into its view's field of that name.
class ConcernedComponents final : public Engine::Component {
 public:
  // Options of the authoring tools.
  bool autoSave = true;
  bool luaDeclare = false;
  std::string rootToken = "root";

  Engine::List<std::string> names;
  Engine::List<Engine::Ref<Engine::Object>> comps;
  // The text components that are localised.
  Engine::List<std::string> i18nNames;
  Engine::List<Engine::Ref<Engine::Object>> i18nComps;
};

// Tells the scripts which of their classes belongs on this object, and what it refers to.
class LuaComponentBinder final : public Engine::Component {
 public:
  bool activeScript = true;
  std::optional<std::string> metaName;
  std::optional<std::string> metaPath;  // Of the class's module.
  Engine::List<Engine::Ref<Engine::Object>> compList;
  Engine::List<Engine::Ref<LuaComponentBinder>> itemList;
  Engine::List<Engine::Ref<Engine::Object>> i18nComps;
  Engine::List<std::string> i18nNames;
};

// A note on an object.
class InspectorLog final : public Engine::Component {
 public:
  std::optional<std::string> text;
};

}  // namespace LumoKit::LuaExt
