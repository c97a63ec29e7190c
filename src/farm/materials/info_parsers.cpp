/*
 * Reads a keyword with three numbers from a text and turns it into a change of one material
 * property. Parse makes a record, which Create, Apply and Reverse later combine with a target. All
 * three go through Prepare, which finds the renderer and checks the record, and their values are
 * written by InternalSet.
 */
#include "farm/materials/info_parsers.h"

#include "animation/timeline/tl_leaves.h"
#include "core/kit/logging/lumo_log.h"
#include "platform/base/numbers.h"
#include "platform/motion/clips/skinned_mesh.h"
#include "platform/render/mesh_renderer.h"
#include "platform/scene/application.h"
#include "platform/scene/scene_object.h"

namespace Match3::Mainland {
namespace {

using namespace Engine;

// The groups are from, to and duration: "[0, 1, 0.5]" gives 0, 1 and 0.5. A minus sign does not
// match, while "1.2.3" does and fails only when it is read as a number.
constexpr const char* kThreeNumbers = R"(\s*:\s*\[\s*([\d.]+)\s*,\s*([\d.]+)\s*,\s*([\d.]+)\s*\])";

struct Change {
  Ref<Renderer> renderer;
  const PelkPropertyInfo_FloatTween* tween;
};

Ref<Renderer> RendererOf(Ref<Object> target) {
  const auto object = target.As<SceneObject>();
  if (!object) return target.As<Renderer>();
  if (const auto mesh = object->GetComponent<MeshRenderer>()) return mesh;
  return object->GetComponent<SkinnedMeshRenderer>();
}

std::optional<Change> Prepare(Ref<Object> target, const PelkInfoParser::Info& info) {
  const Change change{RendererOf(target), dynamic_cast<const PelkPropertyInfo_FloatTween*>(info.get())};
  // A missing record is let through and gives no change; one of another class throws, even if the
  // target has no renderer.
  if (info && !change.tween) throw InvalidCastError("The record is no PelkPropertyInfo_FloatTween");
  return change.renderer && change.tween ? std::optional(change) : std::nullopt;
}

void InternalSet(const MaterialTweenParser::Kind& kind, Ref<Renderer> renderer, float value) {
  if (!renderer) return;
  const auto write = [&](auto& values) {
    kind.is_grey ? values.SetColor(kind.property, {value, value, value, 1}) : values.SetFloat(kind.property, value);
  };
  if (Application::IsPlaying()) {
    MaterialPropertyBlock overrides;
    // Setting a block replaces the whole set, so the present overrides are read first to keep the
    // others.
    renderer->GetPropertyBlock(overrides);
    write(overrides);
    renderer->SetPropertyBlock(overrides);
  } else if (const auto material = renderer->SharedMaterial()) {
    write(*material);
  }
}

}  // namespace

MaterialTweenParser::MaterialTweenParser(Kind kind)
    : PelkRegexParser(std::string(kind.keyword) + kThreeNumbers), kind_(kind) {}

PelkInfoParser::Info MaterialTweenParser::Parse(std::string_view text) const {
  const auto match = Regex().Match(text);
  if (!match) {
    LumoKit::LumoLog::ErrorFormat("ovk/mainalnd/> {0}.Parse: {1} not match '{2}:[from,to,duration]'", kind_.log_name,
                                  text, kind_.keyword);
    return nullptr;
  }
  // The text has no easing, so the record keeps its linear default.
  const auto info = std::make_shared<PelkPropertyInfo_FloatTween>();
  // The link is weak, so a record does not keep its parser alive.
  info->Owner = weak_from_this();
  info->from = Engine::Parse<float>(match->Group(1));
  info->to = Engine::Parse<float>(match->Group(2));
  info->duration = Engine::Parse<float>(match->Group(3));
  return info;
}

Timeline::TlNodePtr MaterialTweenParser::Create(Target target, const Info& info) const {
  const auto change = Prepare(target, info);
  if (!change) return nullptr;
  // The setter holds copies of the kind and the renderer reference, so it does not need the parser
  // to live on. If the renderer is gone by then, InternalSet does nothing.
  const auto set = [kind = kind_, renderer = change->renderer](float value) { InternalSet(kind, renderer, value); };
  const PelkPropertyInfo_FloatTween& tween = *change->tween;
  return std::make_shared<Timeline::TlNumberTween>(set, tween.from, tween.to, tween.duration, tween.easeMethod);
}

void MaterialTweenParser::Apply(Target target, const Info& info) const {
  // With "saturation: [0, 1, 0.5]" this writes 1 and Reverse writes 0; the duration plays no part.
  if (const auto change = Prepare(target, info)) InternalSet(kind_, change->renderer, change->tween->to);
}

void MaterialTweenParser::Reverse(Target target, const Info& info) const {
  if (const auto change = Prepare(target, info)) InternalSet(kind_, change->renderer, change->tween->from);
}

}  // namespace Match3::Mainland
