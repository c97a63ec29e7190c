// A drawing program: GLSL ES 3.00 with a short header that names it and declares its properties (docs/content.md).
//
//   shader Effects/Grey
//   blend alpha
//   float _Amount 1
//   fragment
//   void main() {
//     vec4 c = texture(_MainTex, v_uv0.xy) * v_color * _Color;
//     o_color = vec4(mix(c.rgb, vec3(dot(c.rgb, vec3(0.3, 0.59, 0.11))), _Amount), c.a);
//   }
//
// Every shader has the properties _MainTex and _Color. The header is checked at once; the GLSL when first
// drawn with, and if that is faulty the error is logged once and the geometry comes out magenta.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/vector.h"
#include "platform/render/gpu_object.h"
#include "platform/scene/asset.h"

namespace Engine {

// A property's name as a number that holds for the life of the process. Keep one in a static where speed matters.
class PropertyId {
 public:
  PropertyId(std::string_view name);
  PropertyId(const char* name) : PropertyId(std::string_view(name)) {}
  PropertyId(const std::string& name) : PropertyId(std::string_view(name)) {}
  // Refuses a number that no name has been given.
  static PropertyId FromNumber(int32_t number);
  static PropertyId MainTexture() { return PropertyId(0, {}); }
  static PropertyId MainColor() { return PropertyId(1, {}); }

  int32_t Number() const { return number_; }
  const std::string& Name() const;
  bool operator==(const PropertyId&) const = default;

 private:
  struct Unchecked {};
  PropertyId(int32_t number, Unchecked) : number_(number) {}

  int32_t number_;
};

enum class PropertyType { Float, Vector, Color, Texture };
enum class BlendMode { Opaque, Alpha, Premultiplied, Additive, Multiply, Screen };
// Write tests too.
enum class DepthMode { Off, Test, Write };

class Shader : public Asset {
 public:
  struct Property {
    PropertyId id;
    PropertyType type;
    Vector4 initial;
  };

  // Errors name the line. `file` is for those of the GLSL, which come later.
  static std::shared_ptr<Shader> Parse(std::string_view text, std::string_view file);
  // A built-in shader, or the file "shaders/NAME.shader": that of the running revision, or else of the application's
  // own content. Null when there is none.
  static std::shared_ptr<Shader> Find(std::string_view name);
  // How Find looks for a location in the running revision.
  static void SetRevision(std::function<std::shared_ptr<Shader>(const std::string& location)> revision);
  static std::shared_ptr<Shader> FindIn(ContentLibrary& content, std::string_view name);

  const std::vector<Property>& Properties() const { return properties_; }
  // Null when the shader has no such property.
  const Property* FindProperty(PropertyId id) const;
  BlendMode Blend() const { return blend_; }
  DepthMode Depth() const { return depth_; }
  // False when a PlainVertex holds all that the shader reads.
  bool ReadsFullVertex() const { return reads_full_vertex_; }
  // True when the shader reads positions before the object's transform, which rules out batching.
  bool ReadsObjectSpace() const { return reads_object_space_; }

 private:
  friend class GlProgram;
  friend class ShaderParser;

  std::string file_;
  std::string vertex_source_;
  std::string fragment_source_;
  std::vector<Property> properties_;
  BlendMode blend_ = BlendMode::Alpha;
  DepthMode depth_ = DepthMode::Off;
  bool reads_full_vertex_ = false;
  bool reads_object_space_ = false;
  mutable std::unique_ptr<GpuObject> gpu_;
};

// Shaders to compile ahead of their first use, which would otherwise stall a frame.
class ShaderVariantCollection : public Asset {
 public:
  // Does nothing while nothing is being drawn.
  void WarmUp() const;

  std::vector<std::shared_ptr<Shader>> Shaders;
};

}  // namespace Engine
