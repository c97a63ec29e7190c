/*
 * Keeps the filled cells in a map sorted in drawing order, and draws one quad for each whose tile
 * has a sprite. A cell exists only while it has a tile: drawing and colour lookup dereference the
 * tile unchecked, so SetTile and SetCells keep null tiles out. CellSize takes a cell to local
 * units, and the object's transform takes those to the world.
 */
#include "platform/render/tilemap.h"

#include "platform/scene/scene_object.h"
#include "platform/scene/transform.h"

namespace Engine {
namespace {

Color ColorOf(const TileCell& cell) { return cell.Color.value_or(cell.Tile->Color); }

}  // namespace

void Tilemap::SetTile(Vector3Int cell, std::shared_ptr<Tile> tile) {
  if (tile) {
    cells_[cell] = {cell, std::move(tile)};
  } else {
    cells_.erase(cell);
  }
}

std::shared_ptr<Tile> Tilemap::GetTile(Vector3Int cell) const { return HasTile(cell) ? cells_.at(cell).Tile : nullptr; }

Color Tilemap::GetColor(Vector3Int cell) const {
  return HasTile(cell) ? ColorOf(cells_.at(cell)) : Engine::Color::White();
}

void Tilemap::SetColor(Vector3Int cell, Engine::Color color) {
  // Without the test, operator[] would create a cell that has no tile.
  if (HasTile(cell)) cells_[cell].Color = color;
}

Matrix4 Tilemap::GetTransformMatrix(Vector3Int cell) const {
  return HasTile(cell) ? cells_.at(cell).Matrix : Matrix4{};
}

void Tilemap::SetTransformMatrix(Vector3Int cell, const Matrix4& matrix) {
  if (HasTile(cell)) cells_[cell].Matrix = matrix;
}

std::vector<TileCell> Tilemap::Cells() const {
  std::vector<TileCell> cells;
  for (const auto& [position, cell] : cells_) cells.push_back(cell);
  return cells;
}

void Tilemap::SetCells(const std::vector<TileCell>& cells) {
  cells_.clear();
  for (const TileCell& cell : cells) {
    if (cell.Tile) cells_[cell.Position] = cell;
  }
}

Vector3 Tilemap::CellToLocal(Vector3Int cell) const { return ToVector3(cell.ToFloat().XY() * CellSize); }

Vector3 Tilemap::CellToWorld(Vector3Int cell) const { return GetTransform().TransformPoint(CellToLocal(cell)); }

// This is the anchor, which is the cell's centre only while TileAnchor is (0.5, 0.5).
Vector3 Tilemap::GetCellCenterWorld(Vector3Int cell) const { return GetTransform().TransformPoint(AnchorOf(cell)); }

Vector3Int Tilemap::WorldToCell(Vector3 point) const {
  // Rounds down and not towards zero: with cells 1 wide, a local x of -0.2 lies in cell -1.
  return Vector3Int::FloorToInt(ToVector3(GetTransform().InverseTransformPoint(point).XY() / CellSize));
}

Bounds TilemapRenderer::LocalBounds() const {
  const Ref<Tilemap> map = GetComponent<Tilemap>();
  if (!map || map->cells_.empty()) return {};
  // Starting from a filled cell keeps the origin out of the bounds when the cells lie elsewhere.
  Engine::Bounds bounds{map->CellToLocal(map->cells_.begin()->first)};
  for (const auto& [position, cell] : map->cells_) {
    bounds.Encapsulate(map->CellToLocal(position));
    bounds.Encapsulate(map->CellToLocal(position + Vector3Int::One()));
  }
  return bounds;
}

void TilemapRenderer::Draw(const View&, DrawList& list) {
  const Ref<Tilemap> map = GetComponent<Tilemap>();
  if (!map) return;
  const Matrix4 to_world = ToWorld();
  for (const auto& [position, cell] : map->cells_) {
    const Sprite* sprite = cell.Tile->Sprite.get();
    if (!sprite) continue;
    // The matrices apply from right to left: the cell's own about the pivot, the shift to the
    // anchor, then the object's transform.
    list.AddQuad(PaintFor(0, sprite->Texture().get()), sprite->Quad(), sprite->OuterUV(),
                 to_world * Matrix4::Translate(map->AnchorOf(position)) * cell.Matrix,
                 Color32::From(ColorOf(cell) * map->Color));
  }
}

}  // namespace Engine
