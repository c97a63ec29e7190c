/*
 * Keeps the preferences as part of the world and saves them when it ends.
 */
#include "platform/scene/preference_store.h"

#include "platform/base/log.h"
#include "platform/scene/world.h"

namespace Engine {
namespace {

struct PreferenceStore {
  ~PreferenceStore() {
    // An exception must not leave a destructor.
    CatchAndLog([this] { preferences.Save(); });
  }

  Preferences preferences;
};

}  // namespace

Preferences& SharedPreferences() { return World::Get<PreferenceStore>().preferences; }

}  // namespace Engine
