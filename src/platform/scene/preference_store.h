// The world's key-value store. It is saved when the world ends, and whenever somebody calls Save.
#pragma once

#include "platform/base/preferences.h"

namespace Engine {

Preferences& SharedPreferences();

}  // namespace Engine
