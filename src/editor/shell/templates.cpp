/*
 * Lists the children of a Templates object by name when it is created, and answers the static
 * lookups from the object created last.
 */
#include "editor/shell/templates.h"

#include "platform/scene/scene_object.h"
#include "platform/scene/world.h"

namespace Match3Editor {

using namespace Engine;

namespace {

struct TemplatesState {
  Ref<Templates> latest;
};

}  // namespace

void Templates::OnCreate() {
  // A later object replaces this one for all lookups; the two lists are not merged.
  World::Get<TemplatesState>().latest = this;
  for (const auto& child : GetObject().Children()) template_map_.Add(child->Name(), *child);
}

Ref<SceneObject> Templates::GetTemplateObject(std::string_view name) {
  return World::Get<TemplatesState>().latest->template_map_.at(name);
}

Ref<SceneObject> Templates::TryGetTemplateObject(std::string_view name) {
  return World::Get<TemplatesState>().latest->template_map_.GetOr(name);
}

}  // namespace Match3Editor
