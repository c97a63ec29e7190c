// The loaded scenes. There is always an active one, in which new objects appear.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/event.h"
#include "platform/scene/scene_object.h"

namespace Engine {

class ContentLibrary;

enum class LoadSceneMode { Single, Additive };
LUMO_ENUM_NAMES(LoadSceneMode, Single, Additive)

class Scene final : public Object {
 public:
  explicit Scene(std::string name) : name_(std::move(name)) {}

  const std::string& Name() const { return name_; }
  std::string ToString() const override { return name_; }
  // Nothing is active in a scene that is not loaded.
  bool IsLoaded() const { return loaded_; }
  std::vector<Ref<SceneObject>> RootObjects() const;

 private:
  friend class SceneList;
  friend class SceneObject;

  // Activates all its objects together, so that each OnCreate finds the others active.
  void Open();
  void DestroyObjects();

  std::string name_;
  bool loaded_ = false;
  SceneObject::List roots_;
};

// What the world keeps; everyone else uses SceneManager.
class SceneList {
 public:
  SceneList();

  Ref<Scene> Add(std::unique_ptr<Scene> scene, LoadSceneMode mode);
  void Remove(Scene& scene);
  void Discard(std::unique_ptr<Scene> scene);
  void DestroyEverything();
  Scene& Active();

  std::vector<std::unique_ptr<Scene>> scenes;
  Ref<Scene> active;
  Scene persistent{"Persistent"};
  Scene workshop{"Workshop"};
  Event<Ref<Scene>, LoadSceneMode> scene_loaded;
};

class SceneManager {
 public:
  // A name is a scene file's location, or its name in "scenes/". The file is read whole first, so a bad one raises an
  // error and changes nothing. A single load then destroys all but the persistent objects. When the call returns, every
  // OnCreate has run and no Start has.
  static Ref<Scene> LoadScene(std::string_view name, LoadSceneMode mode = LoadSceneMode::Single);
  static Ref<Scene> LoadScene(ContentLibrary& content, std::string_view name, LoadSceneMode mode);
  // The path of that scene's file; a FileNotFoundError when there is none.
  static std::string LocateScene(const ContentLibrary& content, std::string_view name);
  // An empty one, beside those that are loaded.
  static Ref<Scene> CreateScene(std::string name);
  static void UnloadScene(Ref<Scene> scene);
  static Event<Ref<Scene>, LoadSceneMode>& SceneLoaded();

  static Scene& ActiveScene();
  static void SetActiveScene(Scene& scene);
  static std::vector<Ref<Scene>> LoadedScenes();
  static Ref<Scene> GetSceneByName(std::string_view name);
  static Scene& PersistentScene();
  // Never loaded: it holds the templates, and trees that are still being built.
  static Scene& Workshop();

  // Of the loaded scenes, then the persistent ones; templates are left out.
  static std::vector<Ref<SceneObject>> RootObjects();
  static std::vector<Ref<SceneObject>> AllObjects(bool include_inactive);
};

template <class T>
std::vector<Ref<T>> FindObjectsOfType(bool include_inactive = false) {
  std::vector<Ref<T>> found;
  for (const Ref<SceneObject> root : SceneManager::RootObjects()) {
    if (!include_inactive && !root->ActiveInHierarchy()) continue;
    for (const Ref<T> component : root->GetComponentsInChildren<T>(include_inactive)) found.push_back(component);
  }
  return found;
}

template <class T>
Ref<T> FindObjectOfType(bool include_inactive = false) {
  const auto found = FindObjectsOfType<T>(include_inactive);
  return found.empty() ? nullptr : found.front();
}

}  // namespace Engine
