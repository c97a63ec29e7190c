/*
 * Holds the console's state in the World and offers it through static methods. Init makes the
 * object with the trigger, and ShowPanel makes the panel below it when there is none, then only
 * switches it on. Containers are kept apart from both, so they can come and go without a panel.
 * Any change to them or their options raises one revision number, by which the panel knows to
 * rebuild.
 */
#include "platform/vendor/console/debug_console.h"

#include <algorithm>
#include <tuple>

#include "platform/scene/content.h"
#include "platform/scene/preference_store.h"
#include "platform/scene/scene_object.h"
#include "platform/scene/transform.h"
#include "platform/scene/world.h"

namespace Engine {
namespace {

constexpr std::string_view kSingleClickKey = "debug_console:single_click";

struct ConsoleState {
  Ref<DebugConsole> instance;
  Ref<SceneObject> panel;
  std::vector<std::shared_ptr<OptionContainer>> containers;
  uint32_t revision = 0;
};

ConsoleState& State() { return World::Get<ConsoleState>(); }

// Uses Find and tests the result, since a container can still change when there is no console
// state; nothing is counted then.
void OnOptionsChanged() {
  if (auto* state = World::Find<ConsoleState>()) ++state->revision;
}

}  // namespace

void DebugConsole::Init() {
  if (Instance()) return;
  State().instance = Instantiate(Resources::Library().LoadTemplate("console/console"))->GetComponent<DebugConsole>();
  Instance()->GetObject().MakePersistent();
}

Ref<DebugConsole> DebugConsole::Instance() { return State().instance; }

bool DebugConsole::IsPanelVisible() { return State().panel && State().panel->ActiveSelf(); }

void DebugConsole::ShowPanel() {
  if (!Instance()) return;
  // A reference to the state's own slot, so the new panel is remembered and the next call merely
  // activates it.
  Ref<SceneObject>& panel = State().panel;
  if (!panel) panel = Instantiate(Resources::Library().LoadTemplate("console/panel"), Instance()->GetTransform());
  panel->SetActive(true);
}

void DebugConsole::HidePanel() {
  if (State().panel) State().panel->SetActive(false);
}

void DebugConsole::DestroyPanel() { DestroyImmediate(State().panel); }

bool DebugConsole::SingleClickTrigger() { return SharedPreferences().GetInt(kSingleClickKey) != 0; }

void DebugConsole::SetSingleClickTrigger(bool single) {
  SharedPreferences().SetInt(kSingleClickKey, single);
  SharedPreferences().Save();
}

void DebugConsole::AddOptionContainer(std::shared_ptr<OptionContainer> container) {
  // Adding a container again moves it to the end instead of listing it twice, and keeps
  // OnOptionsChanged from being subscribed to it twice.
  RemoveOptionContainer(container);
  container->Changed.Add(OnOptionsChanged);
  State().containers.push_back(std::move(container));
  OnOptionsChanged();
}

void DebugConsole::RemoveOptionContainer(const std::shared_ptr<OptionContainer>& container) {
  // A container's owner may outlive the console when the world ends.
  auto* state = World::Find<ConsoleState>();
  // A container that is not listed leaves the revision alone, which spares the panel a rebuild.
  if (!state || std::erase(state->containers, container) == 0) return;
  container->Changed.Remove(OnOptionsChanged);
  OnOptionsChanged();
}

std::vector<OptionContainer::Option> DebugConsole::Options() {
  std::vector<OptionContainer::Option> options;
  for (const auto& container : State().containers) {
    options.insert(options.end(), container->Options().begin(), container->Options().end());
  }
  // The keys are references into the options, so no category is copied. The sort must be stable to
  // keep equal ones in the order gathered above: priorities 5, 0, 5 within a category come out as
  // second, first, third.
  std::ranges::stable_sort(options, {},
                           [](const auto& option) { return std::tie(option->category, option->sort_priority); });
  return options;
}

uint32_t DebugConsole::OptionsRevision() { return State().revision; }

}  // namespace Engine
