// A part of a scene object. Derive from it and override the callbacks that you need; those left alone cost nothing.
//
// OnCreate and OnEnable run inside the call that adds, clones or first activates the component; OnCreate does so even
// when the component is disabled. Start runs once, before the first update. OnDisable comes before OnDestroy, which
// only a created component gets. An error in a callback is logged and the rest goes on.
//
// The constructor has no object yet, and a scene file or a clone sets the fields after it and before OnCreate. A
// destroyed component's memory stays until the end of the frame, so a method may destroy its own object and return.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/base/ref.h"
#include "platform/reflect/class_type.h"

namespace Engine {

class SceneObject;
class TaskHandle;
class TaskState;
class Transform;

enum class FrameCallback : uint8_t { FixedUpdate, Update, LateUpdate };

class Component : public Object {
 public:
  ~Component() override;

  SceneObject& GetObject() const { return *object_; }
  Transform& GetTransform() const;
  const Type& GetType() const { return *type_; }
  // Its object's.
  const std::string& Name() const;
  std::string ToString() const override;

  bool Enabled() const { return enabled_; }
  void SetEnabled(bool enabled);
  // Between OnEnable and OnDisable.
  bool IsActiveAndEnabled() const { return running_; }

  // As on SceneObject; scene_object.h defines them.
  template <class T>
  Ref<T> GetComponent() const;
  template <class T>
  Ref<T> GetComponentInChildren(bool include_inactive = false) const;
  template <class T>
  Ref<T> GetComponentInParent(bool include_inactive = false) const;
  template <class T>
  std::vector<Ref<T>> GetComponents() const;
  template <class T>
  std::vector<Ref<T>> GetComponentsInChildren(bool include_inactive = false) const;

  // Ties a task to this component: it stops when the object is deactivated or destroyed, but not when the component is
  // disabled. On an inactive object that is an error line, and the task stops at its first wait.
  TaskHandle StartCoroutine(const TaskHandle& task);
  void StopAllCoroutines();

  // Calls a described method without arguments after `delay` scaled seconds, active or not.
  void Invoke(std::string_view method, float delay);
  // Of that method; of all for the empty name.
  void CancelInvoke(std::string_view method = {});
  bool IsInvoking(std::string_view method = {}) const;

 protected:
  Component();

  virtual void OnCreate() {}
  virtual void OnEnable() {}
  virtual void Start() {}
  virtual void OnDisable() {}
  virtual void OnDestroy() {}

  // These reach every created component of an active object, enabled or not.
  virtual void OnApplicationPause(bool /*paused*/) {}
  virtual void OnApplicationFocus(bool /*focused*/) {}
  virtual void OnApplicationQuit() {}
  // The object or one of its ancestors has another parent.
  virtual void OnTransformParentChanged() {}
  // A direct child has come, gone or changed places. This one reaches an inactive object too.
  virtual void OnTransformChildrenChanged() {}

 private:
  friend class Application;
  friend class Lifecycle;
  friend class Scene;
  friend class SceneObject;

  struct DelayedCall;

  // Private so that no override calls them: being called tells the frame loop not to call again.
  virtual void FixedUpdate() { Ignore(FrameCallback::FixedUpdate); }
  virtual void Update() { Ignore(FrameCallback::Update); }
  virtual void LateUpdate() { Ignore(FrameCallback::LateUpdate); }

  static constexpr uint8_t Bit(FrameCallback callback) { return 1 << static_cast<int>(callback); }
  void Ignore(FrameCallback callback) { ignored_ |= Bit(callback); }
  // Runs the callbacks that bring the component in line with its object and its own switch.
  void Refresh();
  void RunOnDestroy();

  SceneObject* object_ = nullptr;
  const Type* type_ = nullptr;
  bool enabled_ = true;
  bool created_ = false;
  bool creating_ = false;
  bool started_ = false;
  bool running_ = false;
  bool destroying_ = false;
  uint8_t ignored_ = 0;  // Frame callbacks that it does not override.
  uint8_t listed_ = 0;   // Frame callbacks in whose list it stands.
  std::vector<std::shared_ptr<TaskState>> tasks_;
  std::vector<DelayedCall> delayed_calls_;
};

}  // namespace Engine
