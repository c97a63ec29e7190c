/*
 * Registers the renderer base class, the renderers for sprites, ribbons, meshes and tilemaps, and
 * the components and assets they use. RegisterRendererTypes describes Renderer first, then calls
 * the helpers for the classes derived from it. Small adapter functions stand in where C++
 * overloads have to appear to scripts as one method. Modifiers such as Transient and HostOnly
 * apply to the member named just before them.
 */
#include "platform/reflect/describe.h"
#include "platform/render/importers.h"
#include "platform/render/line_renderer.h"
#include "platform/render/mesh_renderer.h"
#include "platform/render/render_types.h"
#include "platform/render/sorting_group.h"
#include "platform/render/sprite_mask.h"
#include "platform/render/sprite_renderer.h"
#include "platform/render/tilemap.h"

namespace Engine {
namespace {

// Adds the sorting members to a class that has them, and returns the builder so that the caller
// can continue the chain. SortingLayerName is a second way to set what SortingLayerID holds, hence
// its Transient mark.
template <class T>
ClassBuilder<T> WithSorting(ClassBuilder<T> builder) {
  return builder.template Field<&T::SortingLayerID>("SortingLayerID")
      .template Field<&T::SortingOrder>("SortingOrder")
      .template Property<&T::SortingLayerName, &T::SetSortingLayerName>("SortingLayerName")
      .Transient();
}

// Joins the two overloads under one script name. The test asks whether an index was given, not
// whether it is zero: index 0 reads the first material's overrides, and no index reads those of
// the whole renderer.
void GetOverrides(const Renderer& renderer, MaterialPropertyBlock& block, std::optional<int32_t> material_index) {
  material_index ? renderer.GetPropertyBlock(block, *material_index) : renderer.GetPropertyBlock(block);
}

void SetOverrides(Renderer& renderer, const MaterialPropertyBlock* block, std::optional<int32_t> material_index) {
  // A null block becomes an empty one, which clears the overrides. Clearing those of one material
  // brings the whole renderer's back into force for it, because PaintFor falls back to them when a
  // slot has none.
  const MaterialPropertyBlock values = block ? *block : MaterialPropertyBlock();
  material_index ? renderer.SetPropertyBlock(values, *material_index) : renderer.SetPropertyBlock(values);
}

void RegisterSprites(TypeRegistry& types) {
  types.Enum<SpriteDrawMode>("Engine.SpriteDrawMode");
  // HostOnly belongs to CustomSize and Transient to Size. A member inserted between one of these
  // pairs would take over the mark.
  types.Class<SpriteRenderer, Renderer>("Engine.SpriteRenderer")
      .Field<&SpriteRenderer::Sprite>("Sprite")
      .Field<&SpriteRenderer::Color>("Color")
      .Field<&SpriteRenderer::FlipX>("FlipX")
      .Field<&SpriteRenderer::FlipY>("FlipY")
      .Field<&SpriteRenderer::DrawMode>("DrawMode")
      .Field<&SpriteRenderer::CustomSize>("CustomSize")
      .HostOnly()
      .Property<&SpriteRenderer::Size, &SpriteRenderer::SetSize>("Size")
      .Transient();
  // A mask is a plain Component, so it gets none of the material or sorting members of Renderer.
  // It carries its own range instead, as a back and a front pair of layer and order.
  types.Class<SpriteMask, Component>("Engine.SpriteMask")
      .Field<&SpriteMask::Sprite>("Sprite")
      .Field<&SpriteMask::AlphaCutoff>("AlphaCutoff")
      .Field<&SpriteMask::IsCustomRangeActive>("IsCustomRangeActive")
      .Field<&SpriteMask::BackSortingLayerID>("BackSortingLayerID")
      .Field<&SpriteMask::BackSortingOrder>("BackSortingOrder")
      .Field<&SpriteMask::FrontSortingLayerID>("FrontSortingLayerID")
      .Field<&SpriteMask::FrontSortingOrder>("FrontSortingOrder");
}

void RegisterRibbons(TypeRegistry& types) {
  // The width, color and vertex settings are described once here, and lines and trails take them
  // over through their base.
  types.Class<RibbonRenderer, Renderer>("Engine.RibbonRenderer")
      .Field<&RibbonRenderer::StartWidth>("StartWidth")
      .Field<&RibbonRenderer::EndWidth>("EndWidth")
      .Field<&RibbonRenderer::WidthMultiplier>("WidthMultiplier")
      .Field<&RibbonRenderer::StartColor>("StartColor")
      .Field<&RibbonRenderer::EndColor>("EndColor")
      .Field<&RibbonRenderer::NumCornerVertices>("NumCornerVertices")
      .Field<&RibbonRenderer::NumCapVertices>("NumCapVertices");
  // PositionCount can be set but repeats what Positions already holds, so it is Transient. The one
  // of TrailRenderer has no setter and goes without the mark.
  types.Class<LineRenderer, RibbonRenderer>("Engine.LineRenderer")
      .Field<&LineRenderer::Positions>("Positions")
      .Field<&LineRenderer::UseWorldSpace>("UseWorldSpace")
      .Field<&LineRenderer::Loop>("Loop")
      .Property<&LineRenderer::PositionCount, &LineRenderer::SetPositionCount>("PositionCount")
      .Transient()
      .Method<&LineRenderer::GetPosition>("GetPosition")
      .Method<&LineRenderer::SetPosition>("SetPosition")
      .Method<&LineRenderer::SetPositions>("SetPositions");
  types.Class<TrailRenderer, RibbonRenderer>("Engine.TrailRenderer")
      .Field<&TrailRenderer::Time>("Time")
      .Field<&TrailRenderer::MinVertexDistance>("MinVertexDistance")
      .Field<&TrailRenderer::Emitting>("Emitting")
      .Property<&TrailRenderer::PositionCount>("PositionCount")
      .Method<&TrailRenderer::GetPosition>("GetPosition")
      .Method<&TrailRenderer::Clear>("Clear");
}

void RegisterTilemaps(TypeRegistry& types) {
  // Tile files end in .tile.json, and ImportDescribed is given the Tile type whose fields are
  // listed here.
  types.Class<Tile, Asset>("Engine.Tile")
      .With(Importer{{".tile.json"}, &ImportDescribed<Tile>})
      .Constructor<>()
      .Field<&Tile::Sprite>("Sprite")
      .Field<&Tile::Color>("Color");
  // TileCell has no base class. It is described ahead of Tilemap, whose Cells property reads and
  // writes the whole map at once, while SetTile and its companions work on the map through single
  // calls.
  types.Class<TileCell>("Engine.TileCell")
      .Constructor<>()
      .Field<&TileCell::Position>("Position")
      .Field<&TileCell::Tile>("Tile")
      .Field<&TileCell::Color>("Color")
      .Field<&TileCell::Matrix>("Matrix");
  types.Class<Tilemap, Component>("Engine.Tilemap")
      .Field<&Tilemap::CellSize>("CellSize")
      .Field<&Tilemap::TileAnchor>("TileAnchor")
      .Field<&Tilemap::Color>("Color")
      .Property<&Tilemap::Cells, &Tilemap::SetCells>("Cells")
      .Method<&Tilemap::SetTile>("SetTile")
      .Method<&Tilemap::GetTile>("GetTile")
      .Method<&Tilemap::HasTile>("HasTile")
      .Method<&Tilemap::ClearAllTiles>("ClearAllTiles")
      .Method<&Tilemap::GetColor>("GetColor")
      .Method<&Tilemap::SetColor>("SetColor")
      .Method<&Tilemap::GetTransformMatrix>("GetTransformMatrix")
      .Method<&Tilemap::SetTransformMatrix>("SetTransformMatrix")
      .Method<&Tilemap::CellToLocal>("CellToLocal")
      .Method<&Tilemap::CellToWorld>("CellToWorld")
      .Method<&Tilemap::GetCellCenterWorld>("GetCellCenterWorld")
      .Method<&Tilemap::WorldToCell>("WorldToCell");
  // Requires ties the renderer to a Tilemap, which holds the cells; the renderer adds no members
  // of its own.
  types.Class<TilemapRenderer, Renderer>("Engine.TilemapRenderer").Requires<Tilemap>();
}

}  // namespace

void RegisterRendererTypes(TypeRegistry& types) {
  types.Enum<SpriteMaskInteraction>("Engine.SpriteMaskInteraction");
  WithSorting(types.Class<SortingGroup, Component>("Engine.SortingGroup"));
  // Four properties reach the same material slots, and SharedMaterials is the one without
  // Transient. That matters because reading Material or Materials replaces the shared materials
  // with copies, so even a getter changes the renderer. Their setters are the shared ones, as a
  // material that is assigned needs no copy.
  WithSorting(types.Class<Renderer, Component>("Engine.Renderer"))
      .Field<&Renderer::MaskInteraction>("MaskInteraction")
      .Property<&Renderer::SharedMaterials, &Renderer::SetSharedMaterials>("SharedMaterials")
      .Property<&Renderer::SharedMaterial, &Renderer::SetSharedMaterial>("SharedMaterial")
      .Transient()
      .Property<&Renderer::Materials, &Renderer::SetSharedMaterials>("Materials")
      .Transient()
      .Property<&Renderer::Material, &Renderer::SetSharedMaterial>("Material")
      .Transient()
      .Property<&Renderer::Bounds>("Bounds")
      .Property<&Renderer::LocalBounds>("LocalBounds")
      .Method<&Renderer::HasPropertyBlock>("HasPropertyBlock")
      .Method<&GetOverrides>("GetPropertyBlock")
      .Method<&SetOverrides>("SetPropertyBlock");
  // Mesh has the same pairing as the materials above: SharedMesh is the plain field, and Mesh goes
  // through accessors and is Transient.
  types.Class<MeshFilter, Component>("Engine.MeshFilter")
      .Field<&MeshFilter::SharedMesh>("SharedMesh")
      .Property<&MeshFilter::Mesh, &MeshFilter::SetMesh>("Mesh")
      .Transient();
  types.Class<MeshRenderer, Renderer>("Engine.MeshRenderer");
  // These come after Renderer because most of the classes in them name it, or RibbonRenderer, as
  // their base.
  RegisterSprites(types);
  RegisterRibbons(types);
  RegisterTilemaps(types);
}

}  // namespace Engine
