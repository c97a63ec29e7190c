// Everything that parses bytes from outside, as targets for a fuzzer. A target may raise one of our errors; anything
// else, or a report of the sanitizers, is a fault. Inputs that once showed a fault are kept in corpus/<target>.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "platform/base/bytes.h"
#include "platform/base/device.h"
#include "platform/scene/asset.h"
#include "platform/scene/world.h"
#include "tests/support/temp_dir.h"

namespace Fuzz {

class Harness;

struct Target {
  std::string name;
  // Sound inputs to start from.
  std::function<std::vector<Engine::Bytes>(const Harness& harness)> seeds;
  std::function<void(const Harness& harness, const Engine::Bytes& input)> run;
};

const std::vector<Target>& Targets();

// A silent world with every type, the sample content and a temporary home.
class Harness {
 public:
  explicit Harness(std::string source_directory);
  ~Harness();

  // The target's own seeds, and its corpus.
  std::vector<Engine::Bytes> Inputs(const Target& target) const;
  void Run(const Target& target, const Engine::Bytes& input) const;

  // The files below that folder of the checkout whose names end so.
  std::vector<Engine::Bytes> SourceFiles(std::string_view folder, std::string_view ending) const;
  std::shared_ptr<Engine::TextAsset> SampleTable(const std::string& name) const;
  std::string SourcePath(std::string_view relative) const;
  const Testing::TempDir& Scratch() const { return scratch_; }

 private:
  std::string source_directory_;
  Testing::TempDir scratch_;
  Engine::Device::Override device_;
  bool was_printing_;
  std::optional<Engine::World> world_;
};

}  // namespace Fuzz
