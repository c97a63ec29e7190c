/*
 * Lays a grid of square tiles row by row under the root, taking the renderers already there before
 * it copies the template. GenerateEarth checks its input, prepares the template, shifts the root
 * by half the size to centre the grid, then places the tiles and records them.
 */
#include "script_api/scene/earth.h"

#include "platform/base/errors.h"
#include "platform/base/random.h"
#include "platform/scene/scene_object.h"
#include "platform/scene/transform.h"

using namespace Engine;

namespace Match3 {
namespace {

constexpr float kTileSize = 10.24f;
// Far beyond any map, and far below where adding a tile to a float would change nothing.
constexpr float kMaxSide = 5000;

}  // namespace

void Earth::GenerateEarth(float side_x, float side_y) {
  // Written as a negation so that NaN is refused too.
  if (!(side_x <= kMaxSide && side_y <= kMaxSide)) throw OutOfRangeError("The ground is too large");
  if (sprites.empty()) throw OutOfRangeError("The ground has no sprites");
  auto reusable = root->GetComponentsInChildren<SpriteRenderer>();
  // The template may be below the root; used as a tile, it would vanish when it is switched off at
  // the end.
  std::erase(reusable, _template);
  if (!_template) {
    _template = SceneObject::Create("template")->AddComponent<SpriteRenderer>();
    _template->Sprite = sprites.front();
    _template->SetSortingLayerName("mainland_ground_1");
  }
  if (root->GetTransform().IsChildOf(_template->GetTransform()))
    throw InvalidOperationError("The _template of '" + Name() + "' is or holds its root");
  root->GetTransform().SetLocalPosition({-side_x / 2, -side_y / 2, 0});

  std::vector<Ref<SpriteRenderer>> placed;
  for (float y = 0; y < side_y; y += kTileSize) {
    // A row has at least one tile however narrow the ground is; a side of 200 gives 20 columns,
    // the last at 194.56.
    for (float x = 0; x == 0 || x <= side_x; x += kTileSize) {
      const auto tile =
          placed.size() < reusable.size() ? reusable[placed.size()] : Instantiate(_template, root->GetTransform());
      tile->GetObject().SetActive(true);
      tile->Sprite = At(sprites, Random::Shared().Range(0, static_cast<int32_t>(sprites.size())));
      tile->GetTransform().SetLocalPosition({x + kTileSize / 2, y + kTileSize / 2, 0});
      placed.push_back(tile);
    }
  }
  _spriteRenderers = std::move(placed);
  _template->GetObject().SetActive(false);
}

}  // namespace Match3
