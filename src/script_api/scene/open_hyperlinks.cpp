/*
 * Finds the link under a click, with the camera looked up at start, and passes its id to the
 * browser.
 */
#include "script_api/scene/open_hyperlinks.h"

#include "platform/base/browser.h"
#include "platform/base/errors.h"
#include "platform/base/format.h"
#include "platform/base/json.h"
#include "platform/base/log.h"
#include "platform/render/camera.h"
#include "platform/scene/scene_object.h"
#include "services/support.h"

using namespace Engine;

namespace Match3 {

void OpenHyperlinks::Start() {
  if (!richText) richText = GetComponent<RichText>();
  if (const auto system = SceneObject::Find("UISystem")) camera = system->GetComponent<Camera>();
}

void OpenHyperlinks::OnPointerClick(const PointerEvent& event) {
  const auto link = richText->FindLink(event->Position, camera);
  // Clicks beside a link are not reported.
  if (!link) return;
  // A refusal comes as an error; it is caught so that the click is still reported below.
  try {
    Browser::Open(link->Id);
  } catch (const Error& error) {
    Log::Warning(Format("The link \"{0}\" is not opened: {1}", link->Id, error.Message()));
  }
  Supports::Support::TraceEvent("linkClick", DumpJson({{"link", link->Id}}));
}

}  // namespace Match3
