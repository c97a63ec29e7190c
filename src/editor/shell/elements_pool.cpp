/*
 * Hands out copies of named templates, either fresh or from a pool kept for each name. Generate
 * and Recycle work on the pool, while New bypasses it.
 */
#include "editor/shell/elements_pool.h"

#include "editor/shell/view_objects.h"

namespace Match3Editor {

using namespace Engine;

ElementsPool::ElementsPool(const std::vector<Element>& templates) {
  for (const Element original : templates) {
    templates_.Add(original->Name(), original);
    pools_.Add(original->Name(), Pool<Element>([original] { return ActiveCopy(original, nullptr); }));
  }
}

ElementsPool::Element ElementsPool::Generate(std::string_view name) {
  Pool<Element>* pool = pools_.TryGet(name);
  if (!pool) return nullptr;
  Element element;
  // A spare one is gone if its parent was destroyed meanwhile.
  while (!element) element = pool->Generate();
  // Recycle switched a spare one off.
  element->SetActive(true);
  return element;
}

ElementsPool::Element ElementsPool::New(std::string_view name) const {
  const Element original = templates_.GetOr(name);
  return original ? ActiveCopy(original, nullptr) : nullptr;
}

void ElementsPool::Recycle(Element element) {
  // The pool is chosen by the object's present name, so one that was renamed after it was handed
  // out won't return to its old pool.
  Pool<Element>* pool = pools_.TryGet(element->Name());
  if (!pool) return;
  element->SetActive(false);
  pool->Recycle(element);
}

}  // namespace Match3Editor
