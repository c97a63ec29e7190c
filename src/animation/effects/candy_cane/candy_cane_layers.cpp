/*
 * Draws the candy cane as a stack of layers, each with a child object, a mesh and a material of
 * its own. EnsureLayerRenderers finds or creates these, ApplyLayerMeshes fills the meshes from the
 * resolved path, and ApplyMaterialRuntime turns the settings into shader values. They must run in
 * this order, because the texture repeat depends on the length measured while a mesh is built.
 * Most setters change a setting and then refresh the materials alone. ApplyMaterialDynamicRuntime
 * writes just the few values that an animation changes.
 */
#include <algorithm>

#include "animation/effects/candy_cane/candy_cane_path.h"
#include "platform/base/format.h"
#include "platform/base/numbers.h"
#include "platform/render/line_renderer.h"
#include "platform/scene/scene_object.h"

namespace Match3::Effects::CandyCane {
namespace {

using namespace Engine;
using Mathf::Clamp01;
using Mathf::Max;

constexpr float kRecommendedUnit = 1.4f;

struct PropertyIds {
  PropertyId repeat = "_Repeat", cross_repeat = "_CrossRepeat", cross_min = "_TextureCrossMin",
             cross_max = "_TextureCrossMax", flow_offset = "_FlowOffset", path_padding = "_PathPadding",
             cap_mask = "_CapMaskTex", use_cap_mask = "_UseCapMask", cap_rim = "_CapRimTex", use_cap_rim = "_UseCapRim",
             stripes = "_ProceduralStripe", use_texture_alpha = "_UseTextureAlpha", stripe_a = "_StripeColorA",
             stripe_b = "_StripeColorB", stripe_width = "_StripeWidth", stripe_softness = "_StripeSoftness",
             stripe_slope = "_StripeSlope", clip_start = "_ClipStart", clip_end = "_ClipEnd",
             clip_softness = "_ClipSoftness", fade_alpha = "_FadeAlpha", edge_feather = "_EdgeFeather";
};

// Made at the first call and not at program start, then shared by all candy canes.
const PropertyIds& Ids() {
  static const PropertyIds ids;
  return ids;
}

// A texture that is newly bound is set to smooth and clamped sampling: the shader does the repeating.
void BindTexture(Material& material, PropertyId id, const CandyCanePath::Picture& texture) {
  // A texture already bound keeps the sampling it has. Filter and wrap mode are set on the texture
  // itself, not on the material.
  if (material.GetTexture(id) == texture) return;
  // A null texture is bound too, to clear the one before it.
  material.SetTexture(id, texture);
  if (!texture) return;
  texture->SetFilter(FilterMode::Bilinear);
  texture->SetWrapMode(TextureWrapMode::Clamp);
}

// From the two digits after the prefix.
std::optional<int32_t> TryParseLayerChildIndex(std::string_view name) {
  constexpr std::string_view kPrefix = CandyCanePath::LayerObjectPrefix;
  // Both digits must be there before they are cut out. The prefix followed by "03_Body" gives 3.
  if (!name.starts_with(kPrefix) || name.size() < kPrefix.size() + 2) return std::nullopt;
  return TryParse<int32_t>(name.substr(kPrefix.size(), 2));
}

}  // namespace

// Never returns an empty list or one with null layers.
List<std::shared_ptr<Layer>> CandyCanePath::Layers() {
  EnsureLayerDefaults();
  return layers;
}

void CandyCanePath::EnsureLayerDefaults() {
  if (!layers || layers->empty()) layers = MakeList(Layer::DefaultSet());
  for (int32_t index = 0; std::shared_ptr<Layer> & layer : *layers) {
    // A null entry gets a plain layer named after its place, such as "Layer 2". The other layers
    // keep their index, by which their child objects are found.
    if (!layer) layer = Layer::CreateDefaultLayer(Format("Layer {0}", index), 1, true, 0, index);
    ++index;
  }
}

// Gives -1 for an unknown or empty name, which LayerAt turns into null, so the two can be chained.
// Of layers with the same name the first is found.
int32_t CandyCanePath::FindLayerIndex(std::string_view name) {
  EnsureLayerDefaults();
  const auto found = std::ranges::find(*layers, name, &Layer::name);
  return name.empty() || found == layers->end() ? -1 : static_cast<int32_t>(found - layers->begin());
}

Layer* CandyCanePath::LayerAt(int32_t index) {
  EnsureLayerDefaults();
  return index >= 0 && index < std::ssize(*layers) ? (*layers)[index].get() : nullptr;
}

void CandyCanePath::SetLayerTexture(int32_t index, Picture texture) {
  Layer* layer = LayerAt(index);
  if (!layer) return;
  layer->texture = std::move(texture);
  ApplyMaterialRuntime();
}

void CandyCanePath::SetLayerAlpha(std::string_view name, float alpha) {
  Layer* layer = LayerAt(FindLayerIndex(name));
  if (!layer) return;
  layer->alpha = Clamp01(alpha);
  ApplyMaterialRuntime();
}

void CandyCanePath::SetBodyCapRimTexture(Picture texture) {
  if (Layer* body = LayerAt(FindLayerIndex("Body"))) body->capRimTexture = std::move(texture);
  ApplyMaterialRuntime();
}

void CandyCanePath::SetCapMaskTexture(Picture texture) {
  capMaskTexture = std::move(texture);
  ApplyMaterialRuntime();
}

void CandyCanePath::SetUseCapMask(bool use) {
  useCapMask = use;
  ApplyMaterialRuntime();
}

void CandyCanePath::SetSortingOrder(int32_t order) {
  sortingOrder = order;
  ForEachLayer([&](Layer& layer, int32_t) {
    // Wraps around at the ends of the integer range, where a plain sum would be undefined. A layer
    // without a renderer is passed over; EnsureLayerRenderers calls this again once it has made
    // one.
    if (layer.meshRenderer) layer.meshRenderer->SortingOrder = WrappingAdd(order, layer.sortingOrderOffset);
  });
}

// Sets each textured layer's repeat length so that the picture keeps its proportions. A layer 1
// unit wide with a texture of 128 by 256 pixels gets 1 * 256 / 128 = 2 units.
void CandyCanePath::FitTextureLengthsToAspect() {
  EnsureLayerDefaults();
  ForEachLayer([&](Layer& layer, int32_t) {
    if (!layer.texture) return;
    layer.useTextureLengthInUnits = true;
    layer.textureLengthInUnits = Max(layer.WidthIn(width) * layer.texture->Height() / layer.texture->Width(), 0.01f);
  });
  ApplyMaterialRuntime();
}

void CandyCanePath::ApplyRecommendedSettings() {
  pathTexturePadding = 0;
  tailCornerStraightenDistance = tailIndentUnit = kRecommendedUnit;
  roundCapMode = RoundCapMode::End;
  tailIndentTextureAdvanceCyclesPerUnit = 2;
  // Only ever raises the number, so a finer setting stays.
  capVertices = std::max(capVertices, MinimumRoundCapVertices);
  constexpr std::pair<std::string_view, float> kAlphas[] = {
      {"Outer Shadow", 0.55f}, {"Body", 1}, {"Spec", 0}, {"Inner Shadow", 0}, {"Highlight", 0}};
  for (const auto& [name, alpha] : kAlphas) {
    // A name without a layer is skipped, and a layer that is not in the table keeps its settings.
    Layer* layer = LayerAt(FindLayerIndex(name));
    if (layer) layer->ConfigureTextureLayer(layer->texture, kRecommendedUnit, alpha, name != "Body");
  }
  // Caps and lengths have changed, so new material values alone would not do.
  Rebuild();
}

bool CandyCanePath::HasUsableLayerRenderers() const {
  // The check for an empty list is needed, since all_of is true for one. Nothing is created here,
  // which lets RebuildCurrentGeometry ask before each of its updates.
  return layers && !layers->empty() && std::ranges::all_of(*layers, [](const std::shared_ptr<Layer>& layer) {
           return layer && layer->mesh && layer->material && layer->meshFilter && layer->meshRenderer;
         });
}

void CandyCanePath::EnsureLayerRenderers() {
  EnsureLayerDefaults();
  if (!flowShader) flowShader = Shader::Find(ShaderName);
  // The default material's shader stands in when the named one is missing. It is then kept, so the
  // search is not repeated.
  if (!flowShader) flowShader = Material::Default()->Shader();
  DestroySurplusLayerChildren();
  ForEachLayer([&](Layer& layer, int32_t index) {
    const Ref<SceneObject> child = LayerChild(layer, index);
    child->GetTransform().SetLocalPosition(ToVector3(layer.planarOffset));
    // A reused child may still carry a line renderer, which would draw besides the mesh.
    Destroy(child->GetComponent<LineRenderer>());
    // A material made for another shader is replaced. The new one has no settings yet, so
    // ApplyMaterialRuntime has to follow.
    if (!layer.material || layer.material->Shader() != flowShader) {
      layer.material = std::make_shared<Material>(flowShader);
      layer.material->SetName("CandyCane_" + layer.name);
    }
    if (!layer.mesh) {
      layer.mesh = std::make_shared<Mesh>();
      layer.mesh->SetName("CandyCaneMesh_" + layer.name);
    }
    layer.meshFilter = child->GetOrAddComponent<MeshFilter>();
    layer.meshFilter->SharedMesh = layer.mesh;
    layer.meshRenderer = child->GetOrAddComponent<MeshRenderer>();
    layer.meshRenderer->SetSharedMaterial(layer.material);
    layer.meshRenderer->SetSortingLayerName(sortingLayerName);
  });
  // Comes last, because it needs the renderers made above.
  SetSortingOrder(sortingOrder);
}

// At once: a rebuild later in this frame must not take one of them for a new layer.
void CandyCanePath::DestroySurplusLayerChildren() {
  const SceneObject::List& children = GetObject().Children();
  const auto count = static_cast<int32_t>(layers->size());
  // Goes backwards, as destroying a child shortens the list. The limit to the current size keeps
  // the index valid even if more than one child has gone.
  for (size_t i = children.size(); i > 0; i = std::min(i - 1, children.size())) {
    // A child without a layer number gives an empty optional, which compares as less than any
    // count. Such children are therefore left alone.
    if (TryParseLayerChildIndex(children[i - 1]->Name()) >= count) DestroyImmediate(children[i - 1].get());
  }
}

// Finds a layer's child by prefix and number only, so a renamed layer keeps its child and the
// child takes the new name. Layer 3 named "Body" gets the prefix and then "03_Body".
Ref<SceneObject> CandyCanePath::LayerChild(const Layer& layer, int32_t index) {
  child_name_.assign(LayerObjectPrefix).append(ToText(index, "D2"));
  const SceneObject::List& children = GetObject().Children();
  const auto found =
      std::ranges::find_if(children, [&](const auto& child) { return child->Name().starts_with(child_name_); });
  // Must come after the search: the lambda reads this same string, which may hold only prefix and
  // number until then.
  child_name_.append("_").append(layer.name.empty() ? "Layer" : std::string_view(layer.name));
  if (found == children.end()) return SceneObject::Create(child_name_, GetTransform());
  if ((*found)->Name() != child_name_) (*found)->SetName(child_name_);
  return found->get();
}

// Lets go of meshes and materials in the layers and in their components, but keeps the child
// objects for reuse. Afterwards HasUsableLayerRenderers is false for these layers.
void CandyCanePath::DestroyRuntimeMaterials() {
  ForEachLayer([](Layer& layer, int32_t) {
    layer.mesh = nullptr;
    layer.material = nullptr;
    if (layer.meshFilter) layer.meshFilter->SharedMesh = nullptr;
    if (layer.meshRenderer) layer.meshRenderer->SetSharedMaterial(nullptr);
  });
}

void CandyCanePath::ApplyLayerMeshes() {
  ForEachLayer([&](Layer& layer, int32_t) {
    // The returned length is kept for the repeat count in ApplyMaterialRuntime.
    if (layer.mesh) layer.pathLength = builder_.Build(*this, path_, layer.WidthIn(width), layer.zOffset, *layer.mesh);
  });
}

void CandyCanePath::ApplyMaterialRuntime() {
  ForEachLayer([&, &ids = Ids()](Layer& layer, int32_t) {
    if (!layer.material) return;
    Material& material = *layer.material;
    BindTexture(material, PropertyId::MainTexture(), layer.texture);
    // Both alphas count: 0.5 in the color and 0.5 on the layer give 0.25. The layer's own color
    // stays as set.
    material.SetMainColor(layer.color.WithAlpha(layer.color.a * layer.alpha));
    material.SetFloat(ids.use_texture_alpha, layer.useTextureAlpha);
    // A path of 7 units with a repeat length of 1.4 shows the texture 5 times.
    material.SetFloat(ids.repeat, Max(layer.pathLength / layer.RepeatLengthIn(width), 0.01f));
    material.SetFloat(ids.cross_repeat, 1);
    // The two limits may be given in either order: 0.8 and 0.2 become 0.2 to 0.8. The upper one is
    // kept at least 0.0001 above the lower, so the range never has zero width.
    const auto [low, high] = std::minmax(layer.textureCrossMin, layer.textureCrossMax);
    material.SetFloat(ids.cross_min, Clamp01(low));
    material.SetFloat(ids.cross_max, Max(Clamp01(high), Clamp01(low) + 0.0001f));

    BindTexture(material, ids.cap_mask, capMaskTexture);
    material.SetFloat(ids.use_cap_mask, useCapMask && capMaskTexture && !layer.ignoreCapMask);
    BindTexture(material, ids.cap_rim, layer.capRimTexture);
    material.SetFloat(ids.use_cap_rim, layer.capRimTexture != nullptr);

    material.SetFloat(ids.stripes, layer.proceduralStripe);
    // Padding applies to procedural stripes alone.
    material.SetFloat(ids.path_padding, layer.proceduralStripe ? pathTexturePadding : 0);
    material.SetColor(ids.stripe_a, stripeLightColor);
    material.SetColor(ids.stripe_b, stripePurpleColor);
    material.SetFloat(ids.stripe_width, stripeWidth);
    material.SetFloat(ids.stripe_softness, stripeSoftness);
    material.SetFloat(ids.stripe_slope, stripeSlope);

    material.SetFloat(ids.clip_softness, clipSoftness);
    material.SetFloat(ids.edge_feather, Clamp01(layer.edgeFeather));
  });
  // A material made a moment ago also needs the flow, clip and fade values.
  ApplyMaterialDynamicRuntime();
}

void CandyCanePath::ApplyMaterialDynamicRuntime() {
  ForEachLayer([&, &ids = Ids()](Layer& layer, int32_t) {
    if (!layer.material) return;
    // Adds up the layer's own flow from Update, its fixed phase, and the shift that the tail
    // indent gives to all layers alike.
    layer.material->SetFloat(ids.flow_offset, layer.flowOffset + layer.texturePhaseOffset + tailIndentFlowOffset);
    layer.material->SetFloat(ids.clip_start, clipStart);
    // The end is never clipped; only the start moves.
    layer.material->SetFloat(ids.clip_end, 1);
    layer.material->SetFloat(ids.fade_alpha, fadeAlpha);
  });
}

}  // namespace Match3::Effects::CandyCane
