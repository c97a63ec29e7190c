// The platform SDK's settings, which are part of the deployment's.
#pragma once

#include "platform/base/deployment.h"

namespace brisvanegame {

struct KQSettings {
  // True for the SDK's production environment.
  static bool Environment() { return Engine::Deployment::Production(); }
};

}  // namespace brisvanegame
