// A shader with values for its properties. A value is looked for in the renderer's overrides, then in the material,
// then in the shader's header. Draws batch when they share the material object, so share materials where you can.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "platform/base/color.h"
#include "platform/base/vector.h"
#include "platform/render/shader.h"
#include "platform/render/texture.h"

namespace Engine {

// Property values by name. One that was never set reads as zero or null.
class MaterialPropertyBlock {
 public:
  struct Value {
    PropertyId id;
    Vector4 numbers;
    std::shared_ptr<Texture> texture;
  };

  void SetFloat(PropertyId id, float value) { At(id).numbers = {value, 0, 0, 0}; }
  void SetVector(PropertyId id, Vector4 value) { At(id).numbers = value; }
  void SetColor(PropertyId id, Color value) { At(id).numbers = {value.r, value.g, value.b, value.a}; }
  void SetTexture(PropertyId id, std::shared_ptr<Texture> value) { At(id).texture = std::move(value); }
  float GetFloat(PropertyId id) const { return GetVector(id).x; }
  Vector4 GetVector(PropertyId id) const;
  Color GetColor(PropertyId id) const;
  std::shared_ptr<Texture> GetTexture(PropertyId id) const;

  const Value* Find(PropertyId id) const;
  bool IsEmpty() const { return values_.empty(); }
  void Clear() { values_.clear(); }

 private:
  Value& At(PropertyId id);

  std::vector<Value> values_;
};

class Material : public Asset {
 public:
  static constexpr int32_t kDefaultRenderQueue = 3000;

  explicit Material(std::shared_ptr<Engine::Shader> shader);
  // Texture times vertex colour, alpha-blended: what sprites, UI graphics and glyphs use unless told otherwise.
  static const std::shared_ptr<Material>& Default();
  std::shared_ptr<Material> Copy() const;
  void CopyPropertiesFromMaterial(const Material& other) { values_ = other.values_; }

  const std::shared_ptr<Engine::Shader>& Shader() const { return shader_; }
  void SetShader(std::shared_ptr<Engine::Shader> shader);
  // Orders renderers whose sorting layer and order are equal.
  int32_t RenderQueue() const { return render_queue_; }
  void SetRenderQueue(int32_t queue) { render_queue_ = queue; }

  bool HasProperty(PropertyId id) const { return shader_->FindProperty(id) != nullptr; }
  // A value that the shader does not declare is kept, for a later shader.
  void SetFloat(PropertyId id, float value) { values_.SetFloat(id, value); }
  void SetVector(PropertyId id, Vector4 value) { values_.SetVector(id, value); }
  void SetColor(PropertyId id, Color value) { values_.SetColor(id, value); }
  void SetTexture(PropertyId id, std::shared_ptr<Texture> value) { values_.SetTexture(id, std::move(value)); }
  float GetFloat(PropertyId id) const { return GetVector(id).x; }
  Vector4 GetVector(PropertyId id) const;
  Color GetColor(PropertyId id) const;
  std::shared_ptr<Texture> GetTexture(PropertyId id) const { return values_.GetTexture(id); }

  Color MainColor() const { return GetColor(PropertyId::MainColor()); }
  void SetMainColor(Color color) { SetColor(PropertyId::MainColor(), color); }
  std::shared_ptr<Texture> MainTexture() const { return GetTexture(PropertyId::MainTexture()); }
  void SetMainTexture(std::shared_ptr<Texture> texture) { SetTexture(PropertyId::MainTexture(), std::move(texture)); }

 private:
  std::shared_ptr<Engine::Shader> shader_;
  MaterialPropertyBlock values_;
  int32_t render_queue_ = kDefaultRenderQueue;
};

}  // namespace Engine
