#include "platform/reflect/describe.h"
#include "platform/render/importers.h"
#include "platform/render/material.h"
#include "platform/render/mesh.h"
#include "platform/render/render_types.h"

namespace Engine {

// Scripts give a property by its name, or by the number from Shader.PropertyToID.
template <>
struct Convert<PropertyId> : Detail::ConvertBasic<TypeKind::Any> {
  static PropertyId From(const Value& value) {
    return value.Kind() == ValueKind::String ? PropertyId(value.AsString())
                                             : PropertyId::FromNumber(FromValue<int32_t>(value));
  }
  static Value To(PropertyId id) { return id.Number(); }
};

namespace {

template <class T>
ClassBuilder<T> WithPropertyAccess(ClassBuilder<T> builder) {
  return builder.template Method<&T::SetFloat>("SetFloat")
      .template Method<&T::SetVector>("SetVector")
      .template Method<&T::SetColor>("SetColor")
      .template Method<&T::SetTexture>("SetTexture")
      .template Method<&T::GetFloat>("GetFloat")
      .template Method<&T::GetVector>("GetVector")
      .template Method<&T::GetColor>("GetColor")
      .template Method<&T::GetTexture>("GetTexture");
}

}  // namespace

void RegisterMaterialTypes(TypeRegistry& types) {
  types.Class<Shader, Asset>("Engine.Shader")
      .With(Importer{{".shader"}, &ImportShader})
      .Static<&Shader::Find>("Find")
      .Static<[](std::string_view name) { return PropertyId(name).Number(); }>("PropertyToID");
  types.Class<ShaderVariantCollection, Asset>("Engine.ShaderVariantCollection")
      .With(Importer{{".shaders.json"}, &ImportDescribed<ShaderVariantCollection>})
      .Constructor<>()
      .Field<&ShaderVariantCollection::Shaders>("Shaders")
      .Method<&ShaderVariantCollection::WarmUp>("WarmUp");
  WithPropertyAccess(types.Class<MaterialPropertyBlock>("Engine.MaterialPropertyBlock"))
      .Constructor<>()
      .Property<&MaterialPropertyBlock::IsEmpty>("IsEmpty")
      .Method<&MaterialPropertyBlock::Clear>("Clear");
  WithPropertyAccess(
      types.Class<Material, Asset>("Engine.Material").With(Importer{{".material.json"}, &ImportMaterial}))
      .Constructor<std::shared_ptr<Shader>>()
      .Factory<[](const Material& original) { return original.Copy(); }>()
      .Property<&Material::Shader, &Material::SetShader>("Shader")
      .Property<&Material::RenderQueue, &Material::SetRenderQueue>("RenderQueue")
      .Property<&Material::MainColor, &Material::SetMainColor>("Color")
      .Property<&Material::MainTexture, &Material::SetMainTexture>("MainTexture")
      .Method<&Material::HasProperty>("HasProperty")
      .Method<&Material::CopyPropertiesFromMaterial>("CopyPropertiesFromMaterial");

  // The positions come first, since the other channels are checked against them.
  types.Class<Mesh, Asset>("Engine.Mesh")
      .With(Importer{{".mesh.json"}, &ImportDescribed<Mesh>})
      .Constructor<>()
      .Property<&Mesh::Vertices, &Mesh::SetVertices>("Vertices")
      .Property<[](const Mesh& mesh) { return mesh.Triangles(); },
                [](Mesh& mesh, const std::vector<int32_t>& triangles) { mesh.SetTriangles(triangles); }>("Triangles")
      .Property<[](const Mesh& mesh) { return mesh.GetUVs(0); },
                [](Mesh& mesh, const std::vector<Vector2>& uvs) { mesh.SetUVs(0, uvs); }>("UV")
      .Property<&Mesh::Colors, &Mesh::SetColors>("Colors")
      .Property<&Mesh::Normals, &Mesh::SetNormals>("Normals")
      .Property<&Mesh::SubMeshCount, &Mesh::SetSubMeshCount>("SubMeshCount")
      .Property<&Mesh::VertexCount>("VertexCount")
      .Property<&Mesh::Bounds>("Bounds")
      .Method<&Mesh::Triangles>("GetTriangles")
      .Method<&Mesh::SetTriangles>("SetTriangles")
      .Defaults(0)
      .Method<&Mesh::GetUVs>("GetUVs")
      .Method<&Mesh::SetUVs>("SetUVs")
      .Method<&Mesh::RecalculateNormals>("RecalculateNormals")
      .Method<&Mesh::Clear>("Clear");
}

}  // namespace Engine
