// The parsers of "keyword: [from, to, duration]", anywhere in a text, in lower case and without signs.
//
// The target is a renderer, or a scene object with a mesh renderer or a skinned one. In play the value goes into the
// renderer's overrides, beside the others; outside play, into its shared material.
#pragma once

#include "farm/materials/property_modifier.h"
#include "platform/base/regex.h"

namespace Match3::Mainland {

class PelkRegexParser : public PelkInfoParser {
 public:
  bool IsMatch(std::string_view text) const override { return regex_.IsMatch(text); }

 protected:
  explicit PelkRegexParser(std::string_view pattern) : regex_(pattern) {}
  const Engine::Regex& Regex() const { return regex_; }

 private:
  Engine::Regex regex_;
};

class MaterialTweenParser : public PelkRegexParser {
 public:
  // The texts are literals.
  struct Kind {
    std::string_view keyword;
    std::string_view property;
    std::string_view log_name;
    // The property is a colour, and the value its grey level.
    bool is_grey = false;
  };

  Info Parse(std::string_view text) const override;
  Timeline::TlNodePtr Create(Target target, const Info& info) const override;
  void Apply(Target target, const Info& info) const override;
  void Reverse(Target target, const Info& info) const override;

 protected:
  explicit MaterialTweenParser(Kind kind);

 private:
  Kind kind_;
};

namespace PelkInfoParsers {

struct MatSaturation : MaterialTweenParser {
  MatSaturation() : MaterialTweenParser({"saturation", "_Saturation", "PelkInfoParser_Saturation"}) {}
};

struct MatBrightness : MaterialTweenParser {
  MatBrightness() : MaterialTweenParser({"brightness", "_Brightness", "PelkInfoParser_Brightness"}) {}
};

struct MatColor : MaterialTweenParser {
  MatColor() : MaterialTweenParser({"matcolor", "_Color", "MatColor", true}) {}
};

}  // namespace PelkInfoParsers
}  // namespace Match3::Mainland
