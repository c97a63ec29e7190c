#include "platform/render/material.h"

#include <algorithm>

#include "platform/base/errors.h"
#include "platform/render/built_in_shaders.h"
#include "platform/scene/world.h"

namespace Engine {
namespace {

Color AsColor(Vector4 numbers) { return {numbers.x, numbers.y, numbers.z, numbers.w}; }

}  // namespace

const MaterialPropertyBlock::Value* MaterialPropertyBlock::Find(PropertyId id) const {
  const auto found = std::ranges::find(values_, id, &Value::id);
  return found == values_.end() ? nullptr : &*found;
}

MaterialPropertyBlock::Value& MaterialPropertyBlock::At(PropertyId id) {
  const auto found = std::ranges::find(values_, id, &Value::id);
  return found == values_.end() ? values_.emplace_back(id) : *found;
}

Vector4 MaterialPropertyBlock::GetVector(PropertyId id) const {
  const Value* value = Find(id);
  return value ? value->numbers : Vector4{};
}

Color MaterialPropertyBlock::GetColor(PropertyId id) const { return AsColor(GetVector(id)); }

std::shared_ptr<Texture> MaterialPropertyBlock::GetTexture(PropertyId id) const {
  const Value* value = Find(id);
  return value ? value->texture : nullptr;
}

Material::Material(std::shared_ptr<Engine::Shader> shader) { SetShader(std::move(shader)); }

const std::shared_ptr<Material>& Material::Default() {
  struct Shared {
    std::shared_ptr<Material> material = std::make_shared<Material>(BuiltInShader(kSpriteShader));
  };
  return World::Get<Shared>().material;
}

std::shared_ptr<Material> Material::Copy() const {
  auto copy = std::make_shared<Material>(shader_);
  copy->SetName(Name());
  copy->values_ = values_;
  copy->render_queue_ = render_queue_;
  return copy;
}

void Material::SetShader(std::shared_ptr<Engine::Shader> shader) {
  if (!shader) throw ArgumentError("A material needs a shader");
  shader_ = std::move(shader);
}

Vector4 Material::GetVector(PropertyId id) const {
  if (const MaterialPropertyBlock::Value* value = values_.Find(id)) return value->numbers;
  const Shader::Property* property = shader_->FindProperty(id);
  return property ? property->initial : Vector4{};
}

Color Material::GetColor(PropertyId id) const { return AsColor(GetVector(id)); }

}  // namespace Engine
