/*
 * Tests how the editor binds views to their handlers and how single widgets show and report their
 * data. Probe and its mediator are a small made-up view, registered with the type registry so that
 * the binder can find their members by name. Widget cases open a template inside a running editor,
 * fill it and compare its texts, sprites and callbacks. The swipe cases feed drags to a
 * SlipEventTrigger, first by direct calls and then through the simulated mouse.
 */
#include <gmock/gmock.h>

#include "core/lua/bridges/scene_references.h"
#include "editor/model/tables/tables.h"
#include "editor/shell/describe_views.h"
#include "editor/shell/level_editor.h"
#include "editor/shell/services.h"
#include "editor/shell/view_mediator.h"
#include "editor/shell/view_objects.h"
#include "editor/shell/widgets/button_with_dropdown.h"
#include "editor/shell/widgets/detail_edit.h"
#include "editor/shell/widgets/grid_item.h"
#include "editor/shell/widgets/level_item_view.h"
#include "editor/shell/widgets/slip_event_trigger.h"
#include "platform/scene/content.h"
#include "tests/support/display/injected_input.h"
#include "tests/support/display/pixels.h"
#include "tests/support/editor/editor_test.h"

namespace Match3Editor {

using namespace Engine;

namespace {

using LumoKit::LuaExt::ConcernedComponents;
using testing::ElementsAre;

class Probe final : public Component {
 public:
  // Its parameter is one that a button's click cannot supply, so binding a control named "Wrong"
  // has to throw.
  void OnWrongClicked(int32_t) {}

  Ref<Button> apply;
  Ref<Button> open;
};

class ProbeMediator final : public ViewMediator<Probe> {
 public:
  using ViewMediator::ViewMediator;
  // Found by name: the control "apply" leads to OnApplyClicked.
  void OnApplyClicked() { ++clicks; }

  int32_t clicks = 0;
};

void RegisterProbe(TypeRegistry& types) {
  auto view = DescribeView<Probe>(types);
  view.Field<&Probe::apply>("apply").HostOnly();
  // Not marked HostOnly, unlike the others, so the binding must leave this field null.
  view.Field<&Probe::open>("open");
  view.Method<&Probe::OnWrongClicked>("OnWrongClicked").HostOnly();
  DescribeMediator<ProbeMediator>(types).Method<&ProbeMediator::OnApplyClicked>("OnApplyClicked").HostOnly();
}

class Widgets : public Testing::EditorTest {
 protected:
  // Runs before SetUp, so the types are known by the time the editor starts.
  Widgets() { Types().Include(RegisterProbe); }
  void SetUp() override { EditLevel(3); }

  // Opens a copy of the template as a view and returns its T. The position keeps several widgets
  // apart, so that clicks reach the right one.
  template <class T>
  Ref<T> Open(std::string_view widget, Vector2 position = {}) {
    const auto original = Resources::Library().LoadTemplate(Format("editor/widgets/{0}", widget));
    const Ref<SceneObject> copy = Services::OpenNewView(original);
    BoxOf(copy).SetAnchoredPosition(position);
    return copy->GetComponent<T>();
  }
};

TEST_F(Widgets, BindingFillsHostOnlyMembersAndRefusesWhatDoesNotFit) {
  const Ref<Probe> view = Make<Probe>();
  const Ref<Button> button = Make<Button>();
  const auto bridge = view->GetObject().AddComponent<ConcernedComponents>();
  // Names are matched without regard to case, and one that fits no member is passed over, even
  // with a null control.
  bridge->names = MakeList<std::string>({"APPLY", "Open", "Unknown"});
  bridge->comps = MakeList<Ref<Object>>({button, button, nullptr});
  // Binding has to replace older listeners, or the Invoke below would reach this failure.
  button->OnClick.Add([] { ADD_FAILURE() << "an earlier listener"; });
  LevelEditor::Instance()->BindView(*view);
  button->OnClick.Invoke();
  EXPECT_EQ(EditorBus::RetrieveMediator<ProbeMediator>()->clicks, 1);
  EXPECT_EQ(view->apply, button);
  EXPECT_EQ(view->open, nullptr);

  // Overwrites the contents of the bridge's two lists, which are matched by position, and binds
  // again.
  const auto inject = [&](std::string name, std::vector<Ref<Object>> controls) {
    *bridge->names = {name};
    *bridge->comps = controls;
    ViewBinder::InjectComponents(*bridge, ToValue(view));
  };
  EXPECT_THROW(inject("Wrong", {button}), ArgumentError);
  EXPECT_THROW(inject("Apply", {view}), InvalidCastError);
  // A name without a control at the same position is an error and is not skipped.
  EXPECT_THROW(inject("Apply", {}), OutOfRangeError);
}

TEST_F(Widgets, AnElementsViewShowsItsMarks) {
  const auto view = Open<GridItem>("grid_item");
  const ItemPtr pizza = Tables::GetItemDefaultProperty(82);
  pizza->group = 2;
  // The unknown id in the middle must do no harm: three targets give two children, and one Image
  // among them.
  pizza->targets = MakeList({5, 999999, 6});
  view->SetProperty(pizza);
  EXPECT_EQ(view->text->Text(), "x4\n(2)");
  EXPECT_EQ(view->subContainer->Children().size(), 2u);
  EXPECT_EQ(view->subContainer->GetComponentsInChildren<Image>().size(), 1u);

  view->Reset();
  const ItemPtr crate = Tables::GetItemDefaultProperty(47);
  crate->color = 3;
  view->SetProperty(crate);
  EXPECT_EQ(view->image->Sprite()->Name(), "color-crate_3");
  const ItemPtr stone = Tables::GetItemDefaultProperty(37);
  stone->hp = 2;
  view->SetProperty(stone);
  EXPECT_EQ(view->image->Sprite()->Name(), "stone-2") << "as it will look once it is saved";
  // The same view is filled again without a Reset, and no text may remain from an earlier element.
  view->SetProperty(crate);
  EXPECT_EQ(view->text->Text(), "");

  const auto group = view->GetObject().AddComponent<ToggleGroup>();
  view->SetToggle(group);
  Step();
  Click("grid_item");
  EXPECT_EQ(group->ActiveToggle(), view->toggle);
}

TEST_F(Widgets, RowsAndButtonsReportWhatTheyStandFor) {
  std::vector<std::string> heard;
  const auto item = Open<DetailEdit>("item", {-420, 0});
  item->SetItem(90000);
  EXPECT_EQ(item->richTitle->Text(), "90000");
  EXPECT_EQ(item->ItemImage->Sprite()->Name(), "color-crate_1");
  EXPECT_THROW(item->SetItem(90001), OutOfRangeError);

  const auto row = Open<LevelItemView>("level_item", {-350, 100});
  // 86400 seconds are exactly one day, hence the time 1970-01-02 00:00:00 below.
  row->SetLevel(12, "ann", 86400, LevelItemStatus::NEW);
  row->SetSelect(true);
  row->SetCallback([&](int32_t id) { heard.push_back(ToText(id)); });
  const auto copy = Open<ButtonWithDropdown>("button_with_dropdown", {-350, 200});
  // Option 1 is chosen at the start, so the first click on Act reports the key "b" and not the
  // label "Banana".
  copy->SetOption({{"a", "Apple"}, {"b", "Banana"}, {"c", "Cherry"}}, 1);
  copy->SetButtonText("Copy From");
  copy->onDoAction = [&](std::string key) { heard.push_back(key); };
  Step();
  Testing::Screenshot().Save("editor_widgets");
  Click("level_item");
  Click("Act");
  Choose("Choice", "Cherry");
  Click("Act");
  EXPECT_THAT(heard, ElementsAre("12", "b", "c"));
  EXPECT_EQ(TextOf("level_item/Time"), "1970-01-02 00:00:00");
}

TEST_F(Widgets, OnlyAQuickStraightDragIsASwipe) {
  const auto trigger = Make<SlipEventTrigger>();
  std::string heard;
  trigger->SlipUp.Add([&] { heard += "up "; });
  trigger->SlipDown.Add([&] { heard += "down "; });
  const auto drag = [&](double seconds, std::vector<float> steps) {
    const auto event = std::make_shared<PointerEventData>();
    trigger->OnBeginDrag(event);
    for (float step : steps) {
      event->Delta.y = step;
      event->Position.y += step;
      trigger->OnDrag(event);
    }
    // The whole duration passes before the drag ends, as the steps themselves take no time on the
    // test clock.
    clock.Advance(seconds);
    trigger->OnEndDrag(event);
  };
  // Of these five, the first counts as up and the last as down, its 4 pixels back being forgiven.
  // The others turn back by 20, last 1.2 seconds or cover only 6 pixels.
  drag(0.5, {100, 100});
  drag(0.5, {-100, 20, -100});
  drag(1.2, {200});
  drag(0.5, {6});
  drag(0.5, {-100, 4, -100});
  EXPECT_EQ(heard, "up down ");

  // Hiding the trigger drops the drag in progress. If its start time were kept, the next drag
  // would seem to last 2.5 seconds and be refused.
  trigger->OnBeginDrag(std::make_shared<PointerEventData>());
  trigger->GetObject().SetActive(false);
  trigger->GetObject().SetActive(true);
  clock.Advance(2);
  drag(0.5, {100});
  EXPECT_EQ(heard, "up down up ") << "the one before it was hidden";
}

TEST_F(Widgets, ASwipeMayLieWithinOneFrame) {
  LoadSceneText(R"({ "objects": [ { "template": "ui/canvas", "Canvas": { "SortingOrder": 999 }, "children": [
    { "name": "Pad", "RectTransform": { "Stretch": [0, 0, 0, 0] }, "Image": {}, "SlipEventTrigger": {} } ] } ] })");
  bool heard = false;
  Get<SlipEventTrigger>("Pad").SlipUp.Add([&] { heard = true; });
  Step();
  Testing::Mouse::Press({100, 100});
  // No frame runs between these moves, so the trigger gets the whole 100 pixels at once.
  for (const float y : {115, 160, 200}) Testing::Mouse::MoveTo({100, y});
  StepFrames(2);
  Testing::Mouse::Release({100, 200});
  Step();
  EXPECT_TRUE(heard);
}

}  // namespace

}  // namespace Match3Editor
