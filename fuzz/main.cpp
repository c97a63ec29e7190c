// The fuzzer's entry points. LUMO_FUZZ_TARGET names the target, and LUMO_FUZZ_CORPUS the folder that gets its seeds.
// Without a target the program lists them all.

#include <algorithm>
#include <iostream>

#include "fuzz/harness.h"
#include "platform/base/files.h"
#include "platform/base/format.h"

namespace {

const Fuzz::Target* target = nullptr;
const Fuzz::Harness* harness = nullptr;

std::string_view Setting(const char* name) { return std::getenv(name) ? std::getenv(name) : ""; }

}  // namespace

extern "C" int LLVMFuzzerInitialize(int*, char***) {
  const auto chosen = std::ranges::find(Fuzz::Targets(), Setting("LUMO_FUZZ_TARGET"), &Fuzz::Target::name);
  if (chosen == Fuzz::Targets().end()) {
    for (const Fuzz::Target& known : Fuzz::Targets()) std::cout << known.name << '\n';
    std::exit(Setting("LUMO_FUZZ_TARGET").empty() ? 0 : 2);
  }
  target = &*chosen;
  harness = new Fuzz::Harness(LUMO_SOURCE_DIR);
  int number = 0;
  for (const Engine::Bytes& seed : harness->Inputs(*target)) {
    Engine::Files::Write(Engine::Format("{0}/seed{1}", Setting("LUMO_FUZZ_CORPUS"), ++number), seed,
                         {.durable = false});
  }
  return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  harness->Run(*target, Engine::Bytes(data, data + size));
  return 0;
}
