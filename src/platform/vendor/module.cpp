#include "platform/vendor/module.h"

#include <dlfcn.h>

#include "platform/base/device.h"
#include "platform/base/errors.h"
#include "platform/base/format.h"

namespace Engine {

void* FindInModule(std::string_view module, const char* function) {
  const std::string path = Format("{0}/{1}.so", Device::ExecutableDirectory(), module);
  void* library = dlopen(path.c_str(), RTLD_LAZY | RTLD_LOCAL);
  void* found = library ? dlsym(library, function) : nullptr;
  if (!found) throw IoError(Format("Cannot load {0}: {1}", module, dlerror()));
  return found;
}

}  // namespace Engine
