// A sparse grid of sprites. A TilemapRenderer on the same object draws it, row by row from the bottom left, in one
// draw call when the sprites share an atlas. Cell (0, 0) has its lower left corner at the object's origin.
#pragma once

#include <map>
#include <memory>
#include <tuple>
#include <vector>

#include "platform/base/vector_int.h"
#include "platform/render/renderer.h"
#include "platform/render/sprite.h"

namespace Engine {

struct Tile : Asset {
  std::shared_ptr<Engine::Sprite> Sprite;
  // What a cell starts with.
  Engine::Color Color = Engine::Color::White();
};

struct TileCell {
  Vector3Int Position;
  std::shared_ptr<Engine::Tile> Tile;
  // Unset, the tile's.
  std::optional<Engine::Color> Color;
  // Around the cell's anchor.
  Matrix4 Matrix;
};

class Tilemap : public Component {
 public:
  Vector2 CellSize{1, 1};
  // Where in its cell a sprite's pivot lies, as a fraction of the cell.
  Vector2 TileAnchor{0.5f, 0.5f};
  Engine::Color Color = Engine::Color::White();

  // Null empties the cell. Either way its colour and matrix are reset.
  void SetTile(Vector3Int cell, std::shared_ptr<Tile> tile);
  std::shared_ptr<Tile> GetTile(Vector3Int cell) const;
  bool HasTile(Vector3Int cell) const { return cells_.contains(cell); }
  void ClearAllTiles() { cells_.clear(); }
  // An empty cell is white and untransformed, and stays so.
  Engine::Color GetColor(Vector3Int cell) const;
  void SetColor(Vector3Int cell, Engine::Color color);
  Matrix4 GetTransformMatrix(Vector3Int cell) const;
  void SetTransformMatrix(Vector3Int cell, const Matrix4& matrix);

  // All at once, for scene files and clones.
  std::vector<TileCell> Cells() const;
  void SetCells(const std::vector<TileCell>& cells);

  Vector3 CellToLocal(Vector3Int cell) const;
  Vector3 CellToWorld(Vector3Int cell) const;
  Vector3 GetCellCenterWorld(Vector3Int cell) const;
  Vector3Int WorldToCell(Vector3 point) const;

 private:
  friend class TilemapRenderer;

  struct DrawingOrder {
    bool operator()(Vector3Int a, Vector3Int b) const { return std::tie(a.z, a.y, a.x) < std::tie(b.z, b.y, b.x); }
  };

  Vector3 AnchorOf(Vector3Int cell) const { return CellToLocal(cell) + ToVector3(TileAnchor * CellSize); }

  std::map<Vector3Int, TileCell, DrawingOrder> cells_;
};

class TilemapRenderer : public Renderer {
 public:
  // Of the cells that are filled.
  Engine::Bounds LocalBounds() const override;

 private:
  void Draw(const View& view, DrawList& list) override;
};

}  // namespace Engine
