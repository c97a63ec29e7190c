// Turns the text of a PropertyModify step, such as "saturation: [0, 1, 0.5]", into a change of a material.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "animation/timeline/easing_methods.h"
#include "animation/timeline/tl_node.h"
#include "platform/base/ref.h"

namespace Match3::Mainland {

class PelkInfoParser;

// What a text says. Shared by all steps with that text, and never changed.
struct PelkPropertyInfo {
  virtual ~PelkPropertyInfo() = default;
  std::weak_ptr<const PelkInfoParser> Owner;
};

struct PelkPropertyInfo_FloatTween : PelkPropertyInfo {
  float from = 0;
  float to = 0;
  float duration = 1;
  std::string ease = "linear";
  Timeline::EasingMethod easeMethod = Timeline::EasingMethods::Linear;
};

// Understands one kind of text. A target that it cannot change, or a missing record, is ignored.
class PelkInfoParser : public std::enable_shared_from_this<PelkInfoParser> {
 public:
  using Info = std::shared_ptr<const PelkPropertyInfo>;
  using Target = Engine::Ref<Engine::Object>;

  virtual ~PelkInfoParser() = default;
  virtual bool IsMatch(std::string_view text) const = 0;
  virtual Info Parse(std::string_view text) const = 0;
  // The node is not started.
  virtual Timeline::TlNodePtr Create(Target target, const Info& info) const = 0;
  // These set the end value and the start value.
  virtual void Apply(Target target, const Info& info) const = 0;
  virtual void Reverse(Target target, const Info& info) const = 0;
};

// Parses each text once, with the first parser that understands it. A text that none understands changes nothing; a
// malformed number is a FormatError.
class PelkPropertyModifierFacade {
 public:
  // With the parsers of PelkInfoParsers.
  PelkPropertyModifierFacade();

  // Ignores a second parser of the same class.
  void AddParser(std::shared_ptr<PelkInfoParser> parser);
  std::shared_ptr<PelkInfoParser> FindParser(const std::string& text);

  Timeline::TlNodePtr Create(PelkInfoParser::Target target, const std::string& text);
  void Apply(PelkInfoParser::Target target, const std::string& text);
  void Reverse(PelkInfoParser::Target target, const std::string& text);

 private:
  const PelkInfoParser::Info& InfoOf(const PelkInfoParser& parser, const std::string& text);

  std::vector<std::shared_ptr<PelkInfoParser>> _parsers;
  std::map<std::string, std::shared_ptr<PelkInfoParser>> _parserMap;
  std::map<std::string, PelkInfoParser::Info> _infoMap;
};

}  // namespace Match3::Mainland
