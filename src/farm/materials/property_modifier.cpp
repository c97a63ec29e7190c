/*
 * Picks a parser for a text, has it parsed, and hands the record to that parser together with the
 * target. Two maps keyed by the exact text remember the parser and the record, so a repeated step
 * costs only lookups.
 */
#include "farm/materials/property_modifier.h"

#include <algorithm>

#include "farm/materials/info_parsers.h"

namespace Match3::Mainland {

// The order decides when a text fits several parsers: one with both a brightness and a saturation
// entry changes only the saturation.
PelkPropertyModifierFacade::PelkPropertyModifierFacade()
    : _parsers{std::make_shared<PelkInfoParsers::MatSaturation>(), std::make_shared<PelkInfoParsers::MatColor>(),
               std::make_shared<PelkInfoParsers::MatBrightness>()} {}

void PelkPropertyModifierFacade::AddParser(std::shared_ptr<PelkInfoParser> parser) {
  if (!parser) return;
  // On a reference to a polymorphic object, typeid gives the actual class, not PelkInfoParser.
  const auto class_of = [](const PelkInfoParser& one) -> const std::type_info& { return typeid(one); };
  const auto is_alike = [&](const auto& other) { return class_of(*other) == class_of(*parser); };
  if (std::ranges::none_of(_parsers, is_alike)) _parsers.push_back(std::move(parser));
}

std::shared_ptr<PelkInfoParser> PelkPropertyModifierFacade::FindParser(const std::string& text) {
  if (const auto known = _parserMap.find(text); known != _parserMap.end()) return known->second;
  const auto found = std::ranges::find_if(_parsers, [&](const auto& parser) { return parser->IsMatch(text); });
  // Only a hit is remembered. An unknown text is searched again, so a parser added later can still
  // take it.
  return found != _parsers.end() ? _parserMap[text] = *found : nullptr;
}

const PelkInfoParser::Info& PelkPropertyModifierFacade::InfoOf(const PelkInfoParser& parser, const std::string& text) {
  auto known = _infoMap.find(text);
  // If Parse throws, nothing is stored and the next call parses again. A null record is stored
  // like any other.
  if (known == _infoMap.end()) known = _infoMap.emplace(text, parser.Parse(text)).first;
  return known->second;
}

Timeline::TlNodePtr PelkPropertyModifierFacade::Create(PelkInfoParser::Target target, const std::string& text) {
  const auto parser = FindParser(text);
  return parser ? parser->Create(target, InfoOf(*parser, text)) : nullptr;
}

void PelkPropertyModifierFacade::Apply(PelkInfoParser::Target target, const std::string& text) {
  if (const auto parser = FindParser(text)) parser->Apply(target, InfoOf(*parser, text));
}

void PelkPropertyModifierFacade::Reverse(PelkInfoParser::Target target, const std::string& text) {
  if (const auto parser = FindParser(text)) parser->Reverse(target, InfoOf(*parser, text));
}

}  // namespace Match3::Mainland
