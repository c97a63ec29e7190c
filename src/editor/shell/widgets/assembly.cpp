// GridItem::AssemblyGraphics: the elements that are drawn from parts. Positions are offsets from the middle of the
// element's box, with y upwards.
#include <array>
#include <map>

#include "editor/model/bus/editor_bus.h"
#include "editor/model/state/level_data_proxy.h"
#include "editor/model/tables/element_ids.h"
#include "editor/shell/grid/grid_converter.h"
#include "editor/shell/grid/grid_sync_data.h"
#include "editor/shell/services.h"
#include "editor/shell/view_objects.h"
#include "editor/shell/widgets/grid_item.h"
#include "platform/base/log.h"
#include "platform/base/random.h"
#include "platform/scene/world.h"

namespace Match3Editor {

using namespace Engine;

namespace {

constexpr int32_t kSheepId = 990067;
// No board is longer, whatever number a designer has typed.
constexpr int32_t kMostParts = LEGlobal::GRID_ROW_MAX;

// What a painter gets for one call. It refers to the view and the record and must not be kept. The
// cell's size is in the view's own units, and the position is column, then row. Without a snapshot
// in data, neighbours are looked up in the open level.
struct Context {
  GridItem& view;
  const ItemProperty& item;
  Vector2 cell;
  Vector2Int position;
  const GridSyncData* data;
  Ref<GridConverter> converter;
  int32_t page;
};

struct Part {
  std::string sprite;
  Vector2 position;
  float rotation = 0;
  Vector2 scale{1, 1};
};

// By Direction.
constexpr Vector2 kSteps[] = {{0, 1}, {1, 0}, {0, -1}, {-1, 0}};
// The parts of a chain point to the right. To the left only the tail is turned, by mirroring it.
constexpr float kChainRotations[] = {90, 0, -90, 0};
// By Direction, for strips whose art points to the left: a quarter turn clockwise, -90, makes them
// point up.
constexpr float kShutterRotations[] = {-90, 180, 90, 0};
// By Direction, for a picture that points up.
constexpr float kMowerRotations[] = {0, -90, -180, 90};

// Goes with kChainRotations, which gives 0 for left as for right and so leaves the difference to
// this mirroring.
Vector2 TailScale(Direction direction) { return {direction == kLeft ? -1.0f : 1.0f, 1}; }

void Turn(Transform& transform, float rotation) { transform.SetLocalEulerAngles({0, 0, rotation}); }

Ref<Image> AddPart(const Context& c, const Part& part) {
  const Ref<Image> image = ActiveCopy(c.view.bodyPart, Ref<Transform>(c.view.bodyRoot));
  // Without a sprite the part is a plain rectangle, which PaintStrips colours.
  image->SetSprite(part.sprite.empty() ? nullptr : Services::LoadSprite(part.sprite));
  RectTransform& box = image->Box();
  Turn(box, part.rotation);
  box.SetLocalScale({part.scale.x, part.scale.y, 1});
  box.SetSizeDelta(c.cell);
  box.SetAnchoredPosition(part.position);
  return image;
}

// AssemblyGraphics has made the main picture transparent, so a painter that wants it must call
// this. An empty name keeps the sprite that is already set.
void ShowMainPicture(const Context& c, const std::string& sprite = {}) {
  c.view.image->SetColor(Color::White());
  if (!sprite.empty()) c.view.image->SetSprite(Services::LoadSprite(sprite));
}

std::optional<Direction> DirectionOf(const ItemProperty& item) {
  // If the element faces several ways, the first in this order decides.
  for (Direction direction : {kUp, kRight, kDown, kLeft}) {
    if (item.dirs && item.Faces(direction)) return direction;
  }
  return std::nullopt;
}

// A new element has no direction yet. It shows its plain picture until it gets one.
template <void (*Paint)(const Context&, Direction)>
void WithDirection(const Context& c) {
  // Adapts a painter that needs a direction to the signature in kAssemblyMap. The painter can rely
  // on dirs being set.
  if (const auto direction = DirectionOf(c.item)) return Paint(c, *direction);
  Log::Warning("property direction parse error..");
  ShowMainPicture(c);
}

// The middle of the n-th cell of the box, counted along the direction.
Vector2 CellAlong(const Context& c, Direction direction, int32_t n) {
  // For a box of 40 by 160 with cells of 40, going up, cell 0 lies at y = -60 and cell 3 at y =
  // 60. Going down the signs are reversed, so cell 0 is the top one. The step also clears the axis
  // across the direction.
  const Vector2 to_first = (BoxOf(Ref(c.view)).Size() - c.cell) * -0.5f;
  return (to_first + c.cell * static_cast<float>(n)) * kSteps[direction];
}

void PaintChain(const Context& c, Direction direction) {
  using Sprites = std::array<const char*, 3>;  // Head, body and tail.
  static const std::map<int32_t, Sprites> sprites = {
      {31,
       {"atlastp/play_common|beaver-wood_3", "atlastp/play_common|beaver-wood_2", "atlastp/play_common|beaver-wood_1"}},
      {52,
       {"atlastp/play_common|bayinhe-music_box", "atlastp/play_common|bayinhe-music_box1",
        "atlastp/play_common|bayinhe-music_box2"}},
      {kSheepId,
       {"EGame/Prefabs/SheepEatGrass/Sprite/grass", "EGame/Prefabs/SheepEatGrass/Sprite/grass",
        "atlastp/play_common|sheep-sheep"}},
  };
  // The parts are placed from the middle of the root, which is made one cell large whatever the
  // length of the element.
  c.view.bodyRoot->SetSizeDelta(c.cell);
  // hp is the index of the last part, not their number: hp 3 gives head, body, body and tail over
  // four cells, and hp 0 the head alone.
  const int32_t last = std::min(Deref(c.item.hp, "hp"), kMostParts);
  for (int32_t i = 0; i <= last; ++i) {
    const size_t kind = i == 0 ? 0 : i < last ? 1 : 2;
    // Each chain element in kAssemblyMap needs its row in this table, since at() throws for an id
    // without one.
    Part part{sprites.at(c.item.id)[kind], CellAlong(c, direction, i), kChainRotations[direction]};
    if (c.item.id == kSheepId) {
      // These pictures point up, a quarter turn from the other chains, so up becomes 0 and right
      // -90. Left needs its own value, because its 0 in the table relies on mirroring, which is
      // not used here.
      part.rotation = direction == kLeft ? 90 : part.rotation - 90;
    } else if (kind == 2) {
      part.scale = TailScale(direction);
    }
    AddPart(c, part);
  }
}

void PaintRadish(const Context& c, Direction direction) {
  ShowMainPicture(c);
  c.view.SetDirs(*c.item.dirs);
  // Here hp counts cells including the element's own: with hp 4 and cells of 40, the target lies
  // 120 from the middle.
  const float distance = static_cast<float>(Deref(c.item.hp, "hp")) - 1;
  AddPart(c, {"atlastp/play_common|snake-target", c.cell * kSteps[direction] * distance, kChainRotations[direction],
              TailScale(direction)});
}

void PaintShutter(const Context& c, Direction direction) {
  c.view.bodyRoot->SetSizeDelta(c.cell);
  const bool upright = direction == kUp || direction == kDown;
  const int32_t width = Deref(c.item.width, "width"), height = Deref(c.item.height, "height");
  // Length runs along the direction and thickness across it. A box 2 wide and 5 high that faces up
  // has 5 strips, each stretched to 2 cells.
  const int32_t length = std::min(upright ? height : width, kMostParts);
  const auto thickness = static_cast<float>(upright ? width : height);
  for (int32_t i = 0; i < length; ++i) {
    // The last strip is the edge, and those before it alternate. A length of 5 gives top, bottom,
    // top, bottom, top_side.
    const char* strip = i == length - 1 ? "top_side" : i % 2 == 0 ? "top" : "bottom";
    AddPart(c, {Format("atlastp/play_top|paper-paper_dark_{0}", strip),
                CellAlong(c, direction, i),
                kShutterRotations[direction],
                {1, thickness}});
  }
  // Keeps the end piece visible when the thickness is 0. That piece is not turned, so its
  // stretched axis is chosen by direction, while the strips stretch their own y and are then
  // rotated.
  const float across = thickness > 0 ? thickness : 1;
  AddPart(c, {"atlastp/play_top|paper-Shredder_4", CellAlong(c, direction, 0), 0,
              upright ? Vector2{across, 1} : Vector2{1, across}});
}

void PaintMower(const Context& c) {
  // A file drops an empty list.
  const int32_t color = c.item.targets && !c.item.targets->empty() ? c.item.targets->front() : 0;
  // Only colours 1 to 6 have a picture here. For others the main picture stays transparent.
  if (color < 1 || color > 6) return;
  ShowMainPicture(c, Format("Assets/Art/atlastp/play_common|weeder-mower_color_{0}", color));
  const Direction direction = DirectionOf(c.item).value_or(kUp);
  Turn(c.view.image->GetTransform(), kMowerRotations[direction]);
  // Scaling precedes the quarter turn: a picture of 80 by 40 becomes 40 by 80 and, once turned,
  // covers 80 by 40 again.
  if (direction == kRight || direction == kLeft) c.view.image->GetTransform().SetLocalScale({0.5f, 2, 1});
}

void PaintCow(const Context& c) {
  ShowMainPicture(c, Format("EGame/Prefabs/Qor/CowBalloon/group{0}/icon", Deref(c.item.group, "group")));
}

// Paths: the cells of one group, joined in the order of their indices.

struct Side {
  Vector2Int step;  // In cells, so y is downwards.
  // Turns a picture that points up towards this side.
  float head_rotation;

  bool IsUpright() const { return step.x == 0; }
};
constexpr Side kBelow{{0, 1}, 180}, kAbove{{0, -1}, 0}, kRightSide{{1, 0}, -90}, kLeftSide{{-1, 0}, 90};

// Kept in the World, so that the views of a path share one colour and a redraw does not change it.
struct GroupColors {
  std::map<std::pair<int32_t, int32_t>, Color> by_group_and_element;
};

Color GetGroupColor(int32_t group, int32_t id) {
  const auto [entry, is_new] = World::Get<GroupColors>().by_group_and_element.try_emplace({group, id});
  // Drawn at random only on the first request for this group and element.
  if (is_new) entry->second = {Random::Shared().Value(), Random::Shared().Value(), Random::Shared().Value(), 1};
  return entry->second;
}

// A snapshot is complete, and may be of another level than the open one: the level list previews any.
ItemPtr ElementAt(const Context& c, Vector2Int cell) {
  if (!c.converter->ValidGrid(cell.x, cell.y)) return nullptr;
  // With a snapshot, the answer comes from it alone: a missing layer or cell is empty and does not
  // fall back on the open level.
  if (c.data) {
    const auto* grid = At(c.data->Pages, c.page).Matrix.TryGet(LEGlobal::LAYER_ELEMENTS);
    return grid && grid->Contains(cell.x, cell.y) ? grid->At(cell.x, cell.y) : nullptr;
  }
  const LevelPtr level = LevelDataProxy::Get()->LevelMeta();
  return level ? level->Get(cell.x, cell.y, LEGlobal::LAYER_ELEMENTS, c.page) : nullptr;
}

std::vector<Side> LinkedSides(const Context& c) {
  const int32_t group = c.item.group.value_or(0);
  // 64 bits wide, so that the difference of two extreme indices cannot overflow.
  const int64_t index = c.item.index.value_or(0);
  std::vector<Side> sides;
  for (const Side& side : {kBelow, kAbove, kRightSide, kLeftSide}) {
    const ItemPtr other = ElementAt(c, {c.position.x + side.step.x, c.position.y + side.step.y});
    if (!other || other->id != c.item.id) continue;
    const int32_t other_group = other->group.value_or(0);
    // Index 4 links to a neighbour with 3 or 5 in its own group, but not to one with 6. A missing
    // index or group counts as 0.
    const bool is_next = other_group == group && std::abs(other->index.value_or(0) - index) == 1;
    // A neighbour in group 0 is a spawner, and joins the cell with index 1 of any other group.
    const bool is_spawner = other_group == 0 && group != 0 && index == 1;
    if (is_next || is_spawner) sides.push_back(side);
  }
  return sides;
}

void PaintStrips(const Context& c, const std::vector<Side>& sides) {
  constexpr float kWidth = 0.1f, kHalfLength = 0.55f, kHalfOffset = 22.5f;
  const auto add_strip = [&](bool upright, float length, Vector2 position) {
    const Ref<Image> strip = AddPart(c, {.position = position});
    strip->SetColor(GetGroupColor(c.item.group.value_or(0), c.item.id));
    strip->Box().SetSizeDelta(c.cell * (upright ? Vector2{kWidth, length} : Vector2{length, kWidth}));
  };
  const auto upright = std::ranges::count_if(sides, &Side::IsUpright);
  const auto level = std::ssize(sides) - upright;
  // One link still gives a strip across the whole cell, centred, along the axis of that link.
  if (sides.size() == 1) return add_strip(upright == 1, 1, {});
  // Opposite links make one straight strip, and a link on the other axis then adds nothing.
  if (upright == 2 || level == 2) return add_strip(upright == 2, 1, {});
  for (const Side& side : sides) {
    // A corner is two half strips. Below and right gives an upright one at (0, -22.5) and a level
    // one at (22.5, 0); y is negated because cells count downwards and positions upwards. Without
    // links nothing is drawn.
    add_strip(side.IsUpright(), kHalfLength, {kHalfOffset * side.step.x, -kHalfOffset * side.step.y});
  }
}

void PaintCarpet(const Context& c) {
  const bool is_spawner = c.item.group.value_or(0) == 0;
  is_spawner ? ShowMainPicture(c) : PaintStrips(c, LinkedSides(c));
}

void PaintPlant(const Context& c) {
  const std::vector<Side> sides = LinkedSides(c);
  // Index 0 is the head and shows the pen; the other cells of the path are strips.
  if (c.item.index.value_or(0) != 0) return PaintStrips(c, sides);
  ShowMainPicture(c, "atlastp/play_common|plant-tm_pen_11");
  // The head points to its linked neighbour. With several, the last in the order below, above,
  // right, left decides.
  if (!sides.empty()) Turn(c.view.image->GetTransform(), sides.back().head_rotation);
}

struct Painter {
  int32_t element;
  void (*paint)(const Context&);
};

// Elements absent from this table are left to the caller, which AssemblyGraphics tells by
// returning false.
constexpr Painter kAssemblyMap[] = {
    {31, WithDirection<PaintChain>},
    {52, WithDirection<PaintChain>},
    {kSheepId, WithDirection<PaintChain>},
    {45, WithDirection<PaintRadish>},
    {74, WithDirection<PaintShutter>},
    {kCarpetId, PaintCarpet},
    {kPlantId, PaintPlant},
    {kMowerId, PaintMower},
    {990074, PaintCow},
};

}  // namespace

bool GridItem::AssemblyGraphics(int32_t cell_w, int32_t cell_h, int32_t y, int32_t x, const GridSyncData* data,
                                Ref<GridConverter> converter, int32_t page_index) {
  const Painter* painter = std::ranges::find(kAssemblyMap, itemId, &Painter::element);
  if (painter == std::end(kAssemblyMap)) {
    image->SetColor(Color::White());
    return false;
  }
  // Hidden first, as most of these elements consist of parts alone.
  image->SetColor({0, 0, 0, 0});
  // Drops the parts of the previous drawing, which would otherwise pile up with each redraw.
  DestroyChildren(*bodyRoot);
  // In the view's own units: one without a width and height has been scaled to fit its cell.
  const Vector3 scale = GetTransform().LocalScale();
  // With cells of 40 and a view scaled by 0.5 this gives 80, which covers 40 again on the canvas.
  const Vector2 cell{static_cast<float>(cell_w) / scale.x, static_cast<float>(cell_h) / scale.y};
  // One record that cannot be drawn must not stop a stroke or a redraw halfway.
  const bool drawn = CatchAndLog(
      [&] { painter->paint({*this, Deref(property, "the element"), cell, {x, y}, data, converter, page_index}); });
  // After a failure the main picture shows with whatever sprite it has. The result is still true,
  // since the element is one that this method draws.
  if (!drawn) image->SetColor(Color::White());
  return true;
}

}  // namespace Match3Editor
