/*
 * Takes each scene through one course: built unloaded, put in the list, opened, and at the end
 * emptied, retired and handed to Lifecycle. The static calls look up the world's SceneList and
 * work on it; loading fills a scene that is still outside the list and only then passes it to Add.
 * Callbacks run inside these steps and may create, unload or destroy in turn, so the code works on
 * snapshots and tests its Refs again.
 */
#include "platform/scene/scene_manager.h"

#include <algorithm>

#include "platform/base/paths.h"
#include "platform/base/text.h"
#include "platform/scene/content.h"
#include "platform/scene/lifecycle.h"
#include "platform/scene/scene_file.h"
#include "platform/scene/world.h"

namespace Engine {

std::vector<Ref<SceneObject>> Scene::RootObjects() const {
  std::vector<Ref<SceneObject>> roots;
  for (const auto& root : roots_) roots.push_back(*root);
  return roots;
}

void Scene::Open() {
  // Set before the callbacks run: CreateIn copies this flag, so an object that one of them makes
  // here starts active.
  loaded_ = true;
  World::Get<Lifecycle>().ForEach(
      [this](auto& affected) {
        for (const auto& root : roots_) root->MarkActivity(true, affected);
      },
      [](Component& component) { component.Refresh(); });
}

void Scene::DestroyObjects() {
  // Callbacks may make new objects, and those go too. They appear inactive, so they run no callbacks of their own.
  loaded_ = false;
  // The second pass takes the roots that callbacks added after the first pass took its snapshot.
  for (int pass = 0; pass < 2; ++pass) {
    // From the back, which is where removing is cheap and where the objects that depend on others are.
    for (const auto roots = RootObjects(); const Ref<SceneObject> root : std::vector(roots.rbegin(), roots.rend())) {
      // A callback may have destroyed a root further on or moved it to another scene, and the
      // snapshot still lists it.
      if (root && root->scene_ == this) DestroyImmediate(root);
    }
  }
}

SceneList::SceneList() { persistent.Open(); }

Scene& SceneList::Active() {
  if (active) return *active;
  // Opened directly and not through Add, so SceneLoaded is not raised for it.
  if (scenes.empty()) scenes.emplace_back(std::make_unique<Scene>("Untitled"))->Open();
  active = *scenes.front();
  return *active;
}

Ref<Scene> SceneList::Add(std::unique_ptr<Scene> scene, LoadSceneMode mode) {
  const Ref<Scene> added = *scene;
  const auto former = SceneManager::LoadedScenes();
  // In the list before the others go. If Town replaces Cave and a callback in Cave makes an
  // object, Active finds Town; with the list empty it would make an "Untitled" scene.
  scenes.push_back(std::move(scene));
  if (mode == LoadSceneMode::Single) {
    for (const Ref<Scene> other : former) SceneManager::UnloadScene(other);
    active = added;
  }
  // Callbacks of the unloading may have removed the new scene, and those of Open may too, so each
  // step tests the Ref and the caller can get an empty one.
  if (added) added->Open();
  if (added) CatchAndLog([&] { scene_loaded.Invoke(added, mode); });
  return added;
}

void SceneList::Remove(Scene& scene) {
  const auto place = std::ranges::find(scenes, &scene, &std::unique_ptr<Scene>::get);
  if (place == scenes.end()) return;
  // Out of the list before its objects are destroyed, so a callback that unloads the same scene
  // again ends at the search above.
  std::unique_ptr<Scene> removed = std::move(*place);
  scenes.erase(place);
  if (active == &scene) active = nullptr;
  Discard(std::move(removed));
}

void SceneList::Discard(std::unique_ptr<Scene> scene) {
  scene->DestroyObjects();
  scene->Retire();
  World::Get<Lifecycle>().Bury(std::move(scene));
}

void SceneList::DestroyEverything() {
  // Objects that are made during the teardown go into the persistent scene, where they stay inactive.
  persistent.loaded_ = false;
  // Keeps Active from making a new scene once the list is empty.
  active = persistent;
  while (!scenes.empty()) Remove(*scenes.back());
  persistent.DestroyObjects();
  workshop.DestroyObjects();
}

Ref<Scene> SceneManager::LoadScene(std::string_view name, LoadSceneMode mode) {
  return LoadScene(Resources::Library(), name, mode);
}

std::string SceneManager::LocateScene(const ContentLibrary& content, std::string_view name) {
  auto path = content.Locate(name, kSceneExtension);
  if (!path) path = content.Locate(Paths::Combine("scenes", name), kSceneExtension);
  if (!path) throw FileNotFoundError(Format("There is no scene '{0}'", name));
  return *path;
}

Ref<Scene> SceneManager::LoadScene(ContentLibrary& content, std::string_view name, LoadSceneMode mode) {
  const std::string path = LocateScene(content, name);
  SceneList& list = World::Get<SceneList>();
  auto scene = std::make_unique<Scene>(std::string(Text::SplitOnce(Paths::FileName(path), ".").first));
  ScopeExit discard([&] { list.Discard(std::move(scene)); });
  ReadScene(content, path, *scene);
  // Must come before the move, after which the guard would pass Discard a null pointer.
  discard.Dismiss();
  return list.Add(std::move(scene), mode);
}

Ref<Scene> SceneManager::CreateScene(std::string name) {
  return World::Get<SceneList>().Add(std::make_unique<Scene>(std::move(name)), LoadSceneMode::Additive);
}

void SceneManager::UnloadScene(Ref<Scene> scene) {
  if (scene) World::Get<SceneList>().Remove(*scene);
}

Event<Ref<Scene>, LoadSceneMode>& SceneManager::SceneLoaded() { return World::Get<SceneList>().scene_loaded; }

Scene& SceneManager::ActiveScene() { return World::Get<SceneList>().Active(); }

void SceneManager::SetActiveScene(Scene& scene) {
  if (!scene.IsLoaded()) throw ArgumentError(Format("The scene '{0}' is not loaded", scene));
  World::Get<SceneList>().active = scene;
}

std::vector<Ref<Scene>> SceneManager::LoadedScenes() {
  std::vector<Ref<Scene>> loaded;
  for (const auto& scene : World::Get<SceneList>().scenes) {
    if (scene->IsLoaded()) loaded.push_back(*scene);
  }
  return loaded;
}

Ref<Scene> SceneManager::GetSceneByName(std::string_view name) {
  for (const Ref<Scene> scene : LoadedScenes()) {
    if (scene->Name() == name) return scene;
  }
  return nullptr;
}

Scene& SceneManager::PersistentScene() { return World::Get<SceneList>().persistent; }

Scene& SceneManager::Workshop() { return World::Get<SceneList>().workshop; }

std::vector<Ref<SceneObject>> SceneManager::RootObjects() {
  auto scenes = LoadedScenes();
  scenes.push_back(PersistentScene());
  std::vector<Ref<SceneObject>> roots;
  for (const Ref<Scene> scene : scenes) std::ranges::copy(scene->RootObjects(), std::back_inserter(roots));
  return roots;
}

std::vector<Ref<SceneObject>> SceneManager::AllObjects(bool include_inactive) {
  std::vector<Ref<SceneObject>> objects;
  for (const Ref<SceneObject> root : RootObjects()) {
    // Walk does not test the object it starts at, so the root is tested here.
    if (!include_inactive && !root->ActiveInHierarchy()) continue;
    root->Walk(include_inactive, [&](SceneObject& object) { return objects.push_back(object), true; });
  }
  return objects;
}

}  // namespace Engine
