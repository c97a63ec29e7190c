// What every window of the editor uses: the other windows, sprites, messages, pictures and time stamps. It works once
// the editor has its assets.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "editor/model/bus/editor_bus.h"
#include "editor/model/editor_host.h"
#include "editor/model/level/item_property.h"
#include "editor/model/tables/element_data.h"
#include "editor/model/time_stamps.h"
#include "editor/shell/ui_node.h"
#include "platform/base/vector_int.h"
#include "platform/scene/task.h"
#include "platform/scene/transform.h"

namespace Engine {
class Camera;
class RectTransform;
class Sprite;
class Texture2D;
}  // namespace Engine

namespace Match3Editor {

class Services : public TimeStamps {
 public:
  using Object = Engine::Ref<Engine::SceneObject>;
  using Parent = Engine::Ref<Engine::Transform>;
  using Picture = std::shared_ptr<Engine::Texture2D>;
  // Gets 0 and the reply's text; or the HTTP status, -1 when there was no reply, and the error's text.
  using HttpCallback = Engine::Action<int32_t, const std::string&>;

  static constexpr int32_t HttpRetry = 3;

  static void Initialize(Parent window_root, Parent element_templates);

  // Windows: the children of the window root, named after their classes. These give none for one that is missing.

  static Object FindView(std::string_view name);
  static Object FindViewEx(Parent root, std::string_view name);
  template <class T>
  static Engine::Ref<T> FindView(std::string_view name = ClassName<T>()) {
    const Object view = FindView(name);
    return view ? view->GetComponent<T>() : nullptr;
  }
  template <std::derived_from<UINode> T>
  static Engine::Ref<T> ShowView(std::string_view name = ClassName<T>()) {
    const Engine::Ref<T> view = FindView<T>(name);
    if (view) view->UINode::Show();
    return view;
  }
  // The first component below the window root that is a T, shown or not: for those of panel_interfaces.h.
  template <class T>
  static Engine::Ref<T> FindPanel() {
    return WindowRoot()->GetComponentInChildren<T>(true);
  }

  // An active copy, on top of the others. The default parent is the window root. A missing window is an error.
  static Object OpenNewView(Object source, Parent parent = nullptr);
  static Object OpenNewView(std::string_view source, Parent parent = nullptr);
  template <class T>
  static Engine::Ref<T> OpenNewView(Parent parent = nullptr) {
    return OpenNewView(std::string_view(ClassName<T>()), parent)->template GetComponent<T>();
  }

  // Sprites and element objects. An element without a row gives none.

  static std::shared_ptr<Engine::Sprite> LoadSprite(const std::string& sprite_path);
  static std::shared_ptr<Engine::Sprite> LoadElementSprite(int32_t element_id);
  // One inactive picture for each element, in the order of their ids, in which it leaves Tables::ItemList.
  static std::vector<Object> CreateElementList(Parent parent, const Engine::Action<Object, ElementRow>& notify = {});
  static Object CreateElement(Parent parent, const std::string& icon_path, std::string element_name);
  // From the pool. An unknown name gives the element "??".
  static Object CreateElement(std::string_view element_type);
  static Object CreateElement(int32_t element_id);
  static Object NewElement(const ItemProperty& item);
  static void RecycleElement(Object element);
  // A copy of the shared template "GridItem" that shows the element's picture.
  static Object NewElement(Parent parent, const ItemProperty& item);
  // The same of the template "Item", which has a DetailEdit.
  static Object NewElementTarget(Parent parent, int32_t id);

  // Messages

  static void ShowToast(std::string_view text, float seconds = kToastSeconds);
  static void ShowError(std::string_view text, float seconds = kToastSeconds);

  // HTTP. The requests stop when the editor is switched off.

  static void HttpGet(std::string url, HttpCallback callback);
  static void HttpPost(std::string url, std::string json, HttpCallback callback);

  // Pictures; see capture.h. With `debug_output` the picture is also written to ./Temp/_Capture.jpg.

  static Picture CaptureGameView(int32_t level_id, bool debug_output = false);
  static Engine::Task<Picture> CaptureGameViewAsync(int32_t level_id, bool debug_output = false);
  // What the screen shows of a grid of `size` cells, at 50 pixels a cell.
  static Picture CaptureEditView(Engine::Ref<Engine::Camera> camera, Engine::RectTransform& area,
                                 Engine::Vector2Int size);

 private:
  static Parent WindowRoot();
};

}  // namespace Match3Editor
