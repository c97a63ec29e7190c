/*
 * Measures frames of the user interface without the drawing itself: a canvas at rest, one changed
 * text in a long column, and a scrolled list. Window holds the world, the canvas and the draw
 * list, and its RunFrame first advances the world and then collects what is to be drawn. Each
 * measurement lets one frame pass beforehand, so that the first layout is not counted.
 */
#include "bench/bench.h"
#include "platform/input/input.h"
#include "platform/reflect/type_registry.h"
#include "platform/render/draw_list.h"
#include "platform/render/screen.h"
#include "platform/render/stage.h"
#include "platform/scene/world.h"
#include "platform/ui/canvas.h"
#include "platform/ui/canvas_updates.h"
#include "platform/ui/controls/recycling_list.h"
#include "platform/ui/events/graphic_raycaster.h"
#include "platform/ui/graphics/mask.h"
#include "platform/ui/layout/grid_layout_group.h"
#include "platform/ui/layout/linear_layout_group.h"
#include "platform/ui/text/rich_text.h"
#include "platform/ui/ui_types.h"

namespace {

using namespace Engine;

// An overlay canvas under a resting mouse.
class Window {
 public:
  Window() {
    Types().Include(RegisterUiTypes);
    root_ = SceneObject::Create("Canvas")->AddComponent<GraphicRaycaster>()->Box();
    Input::Inject({.kind = InputEvent::Kind::MouseMove, .position = Screen::Size() / 2});
  }

  RectTransform& Root() const { return *root_; }

  // All of a frame but the graphics driver's part.
  void RunFrame() {
    World::RunFrame();
    const Vector2 size = Screen::Size();
    // There is no camera here. The matrix maps screen pixels straight to clip space, so on a
    // screen of 1280 by 720 the point {640, 360} lands in the middle.
    Stage::Get().Collect({nullptr, Matrix4::Ortho(0, size.x, 0, size.y, -1, 1), size}, list_);
  }

 private:
  // Must stay the first member: the canvas is created in a world that already exists, and the
  // reference to it goes before the world does.
  World world_;
  Ref<RectTransform> root_;
  DrawList list_;
};

template <class T>
T& Add(Transform& parent, std::string name = "Object") {
  return *RectTransform::Create(std::move(name), parent).GetObject().AddComponent<T>();
}

RecyclingList& AddList(Transform& parent, int32_t rows) {
  auto& list = Add<RecyclingList>(parent);
  list.Box().Stretch();
  list.GetObject().AddComponent<RectMask>();
  list.Scroll().Content = RectTransform::Create("Content", list.Box());
  auto& row = Add<RichText>(list.Box(), "Row");
  row.Box().SetSizeDelta({100, 30});
  // The row is only a template, which NewItem asks for by its name. Being inactive, it does not
  // show up itself.
  row.GetObject().SetActive(false);
  list.Templates = {row.GetObject()};
  list.Initialize(rows, [](RecyclingList& owner, int32_t index) {
    const Ref<CellView> view = owner.NewItem("Row");
    // The offset gives each label six digits, up to 159999 in the longest list, so the texts are
    // equally long at both sizes.
    view->GetComponent<RichText>()->SetText("Level " + std::to_string(100000 + index));
    return view;
  });
  return list;
}

// The time of 200 frames of scrolling, a row and a half in each, from the middle of the list towards its start.
double ScrollingSeconds(int32_t rows) {
  Window window;
  RecyclingList& list = AddList(window.Root(), rows);
  // 600 rows start at row 350. The 200 steps of 45 cover 9,000 units, or 300 rows of 30, so even
  // the short list ends near row 50 and does not run into its start.
  list.JumpTo(rows / 2 + 50);
  window.RunFrame();
  return Bench::Seconds([&] {
    for (int frame = 0; frame < 200; ++frame) {
      list.SetScrollPosition(list.ScrollPosition() - 45);
      window.RunFrame();
    }
  });
}

// The shortest of 20 frames, in each of which one text in a column of rows changes.
double ChangedTextSeconds(int32_t rows) {
  Window window;
  const auto column = window.Root().GetObject().AddComponent<VerticalLayoutGroup>();
  // After the loop this is the text of the last row, the one that changes below.
  Ref<RichText> text;
  while (rows-- > 0) text = Add<RichText>(Add<HorizontalLayoutGroup>(column->Box()).Box());
  window.RunFrame();
  double shortest = 1;
  for (int frame = 0; frame < 20; ++frame) {
    // A new string in each frame, so that no frame finds the text unchanged.
    text->SetText("Changed " + std::to_string(frame));
    shortest = std::min(shortest, Bench::Seconds([&] { window.RunFrame(); }));
  }
  return shortest;
}

}  // namespace

LUMO_BENCH(canvas, bench) {
  Window window;
  window.Root().GetObject().AddComponent<GridLayoutGroup>()->SetCellSize({40, 20});
  // Each pass adds an image and a text on top of it, so 500 passes make the 1,000 graphics.
  for (int i = 0; i < 500; ++i) Add<RichText>(Add<Image>(window.Root()).Box()).SetText(std::to_string(i));
  window.RunFrame();

  const CanvasUpdates& updates = CanvasUpdates::Shared();
  // The counters keep growing, so the result is a difference. This must be read before the
  // allocations are measured, as the frames run there are the ones checked for rebuilds.
  const int64_t before = updates.RebuiltGraphics() + updates.RebuiltLayouts();
  bench.Allocations("1,000 unchanged graphics: allocations a frame", 0, [&] { window.RunFrame(); });
  bench.Count("1,000 unchanged graphics: rebuilds", 0, updates.RebuiltGraphics() + updates.RebuiltLayouts() - before);
}

LUMO_BENCH(list, bench) {
  // Ten times the rows against a goal of 12 leaves room for growth in proportion. The list below
  // has a hundred times the rows and a goal of 1.2, so its cost must hardly depend on them.
  bench.CompareTimes(
      "change a text in 2,000 rows, against 200", 12, [] { return ChangedTextSeconds(2000); },
      [] { return ChangedTextSeconds(200); });
  bench.CompareTimes(
      "scroll 60,000 rows, against 600", 1.2, [] { return ScrollingSeconds(60000); },
      [] { return ScrollingSeconds(600); });
}
