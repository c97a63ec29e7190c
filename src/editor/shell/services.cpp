/*
 * Backs the static calls that the editor's windows share: finding and copying windows, loading
 * sprites, building element pictures, showing messages and sending HTTP requests. Initialize fills
 * one ServicesState kept in the World with the window root, a fallback sprite and a pool of
 * elements. Window lookups and pooled elements read that state, so Initialize has to run before
 * them. Toasts, errors and requests go through the LevelEditor instance instead.
 */
#include "editor/shell/services.h"

#include "animation/effects/atlas_cache.h"
#include "editor/model/tables/tables.h"
#include "editor/shell/dialogs/toast_view.h"
#include "editor/shell/elements_pool.h"
#include "editor/shell/level_editor.h"
#include "editor/shell/templates.h"
#include "editor/shell/view_objects.h"
#include "editor/shell/widgets/detail_edit.h"
#include "editor/shell/widgets/grid_item.h"
#include "platform/base/log.h"
#include "platform/net/web_request.h"
#include "platform/scene/waits.h"
#include "platform/scene/world.h"
#include "platform/ui/text/rich_text.h"

namespace Match3Editor {

using namespace Engine;

namespace {

const std::string kLostSprite = "atlastp/edit|lost";

// Set by Initialize and shared by all the functions below; until then the root and the sprite are
// empty.
struct ServicesState {
  Ref<Transform> root;
  std::shared_ptr<Sprite> lost;
  ElementsPool elements;
};

ServicesState& State() { return World::Get<ServicesState>(); }

// Tries up to HttpRetry times and calls the callback once, after the first success or the last
// failure. Each attempt asks make_request for a new request object. The arguments are taken by
// value because the coroutine outlives the call that started it.
Task<> RequestWithRetries(Delegate<std::shared_ptr<WebRequest>()> make_request, Services::HttpCallback callback) {
  for (int32_t attempt = 1;; ++attempt) {
    const auto request = make_request();
    // The limit grows with each attempt: 20, then 30, then 40 for the third and last.
    request->timeout = static_cast<float>(10 + 10 * attempt);
    co_await request->Send();
    if (request->Ok()) co_return callback(0, request->Text());

    const int32_t status = request->ResponseCode();
    const std::string message = Format("request error: {0}\n{1}\n{2}", request->url, status, request->ErrorText());
    Log::Warning(message);
    if (attempt == Services::HttpRetry) {
      Log::Error(message);
      // A reply such as 404 is passed on as it is. A status of 0 becomes -1, since the callback
      // reads 0 as success.
      co_return callback(status != 0 ? status : -1, request->ErrorText());
    }
  }
}

}  // namespace

void Services::Initialize(Parent window_root, Parent element_templates) {
  State().root = window_root;
  // Has to be loaded before the elements are made, because CreateElement falls back on it for a
  // picture that can't be loaded.
  State().lost = LoadSprite(kLostSprite);
  std::vector<Object> elements = CreateElementList(element_templates);
  // The pool gets one extra element under the name for unknown ones, which CreateElement by name
  // asks for when its first try finds nothing.
  elements.push_back(CreateElement(element_templates, kLostSprite, std::string(Tables::kUnknownElementName)));
  State().elements = ElementsPool(elements);
}

Services::Parent Services::WindowRoot() { return State().root; }

Services::Object Services::FindView(std::string_view name) { return FindViewEx(WindowRoot(), name); }

Services::Object Services::FindViewEx(Parent root, std::string_view name) {
  const Ref<Transform> view = root->Find(name);
  return view ? &view->GetObject() : nullptr;
}

Services::Object Services::OpenNewView(Object source, Parent parent) {
  return ActiveCopy(source, parent ? parent : WindowRoot());
}

// Looks the source up by name below the window root, whatever the parent of the copy is to be. A
// missing name throws here, while FindView only returns nothing.
Services::Object Services::OpenNewView(std::string_view source, Parent parent) {
  const Object window = FindView(source);
  if (!window) throw MissingKeyError(Format("the editor has no window {0}", source));
  return OpenNewView(window, parent);
}

std::shared_ptr<Sprite> Services::LoadSprite(const std::string& sprite_path) {
  return Match3::AtlasCache::LoadSprite(sprite_path);
}

std::shared_ptr<Sprite> Services::LoadElementSprite(int32_t element_id) {
  const ElementRow row = Tables::GetItem(element_id);
  return row ? LoadSprite(row->Path) : nullptr;
}

std::vector<Services::Object> Services::CreateElementList(Parent parent, const Action<Object, ElementRow>& notify) {
  Tables::SortItemList();
  std::vector<Object> elements;
  // Runs over a copy of the list, so a notify that changes the table can't upset the loop.
  for (const ElementRow& row : std::vector(Tables::ItemList())) {
    elements.push_back(CreateElement(parent, row->Path, row->Name));
    if (notify) notify(elements.back(), row);
  }
  return elements;
}

// Builds a picture with a child "text" for a label. Neither takes raycasts, so they don't catch
// the pointer in place of what lies behind them.
Services::Object Services::CreateElement(Parent parent, const std::string& icon_path, std::string element_name) {
  const Object element = SceneObject::Create(std::move(element_name), parent);
  // Switched off before the components are added, so the picture stays hidden while it is built
  // and after it is returned.
  element->SetActive(false);
  const auto sprite = LoadSprite(icon_path);
  const Ref<Image> image = element->AddComponent<Image>();
  image->SetSprite(sprite ? sprite : State().lost);
  // Comes after SetSprite, as the native size is that of the sprite just set.
  image->SetNativeSize();
  image->SetRaycastTarget(false);
  SceneObject::Create("text", element->GetTransform())->AddComponent<RichText>()->SetRaycastTarget(false);
  return element;
}

// Falls back on the unknown element, so a name that the pool lacks still gives a picture.
Services::Object Services::CreateElement(std::string_view element_type) {
  const Object element = State().elements.Generate(element_type);
  return element ? element : State().elements.Generate(Tables::kUnknownElementName);
}

// Unlike the call by name, an id without a row gives nothing rather than the unknown element.
Services::Object Services::CreateElement(int32_t element_id) {
  const ElementRow row = Tables::GetItem(element_id);
  return row ? State().elements.Generate(row->Name) : nullptr;
}

Services::Object Services::NewElement(const ItemProperty& item) {
  const ElementRow row = Tables::GetItem(item.id);
  return row ? State().elements.New(row->Name) : nullptr;
}

void Services::RecycleElement(Object element) { State().elements.Recycle(element); }

Services::Object Services::NewElement(Parent parent, const ItemProperty& item) {
  const Object element = ActiveCopy(Templates::GetTemplateObject("GridItem"), parent);
  // An id without a row still gives a copy of the template, but its sprite is set to null and not
  // to the fallback.
  element->GetComponent<GridItem>()->image->SetSprite(LoadElementSprite(item.id));
  return element;
}

Services::Object Services::NewElementTarget(Parent parent, int32_t id) {
  const Object element = ActiveCopy(Templates::GetTemplateObject("Item"), parent);
  element->GetComponent<DetailEdit>()->ItemImage->SetSprite(LoadElementSprite(id));
  return element;
}

void Services::ShowToast(std::string_view text, float seconds) {
  LevelEditor::Instance()->toastView->AddToast(text, seconds);
}

void Services::ShowError(std::string_view text, float seconds) { LevelEditor::Instance()->ShowError(text, seconds); }

void Services::HttpGet(std::string url, HttpCallback callback) {
  // The lambda keeps its own copy of the url, since it is called again for each attempt after this
  // function has returned. Starting the coroutine on the LevelEditor ties the request to that
  // object.
  LevelEditor::Instance()->StartCoroutine(RequestWithRetries([url] { return WebRequest::Get(url); }, callback));
}

void Services::HttpPost(std::string url, std::string json, HttpCallback callback) {
  const auto make_request = [url, json] { return WebRequest::Post(url, json, "application/json"); };
  LevelEditor::Instance()->StartCoroutine(RequestWithRetries(make_request, callback));
}

}  // namespace Match3Editor
