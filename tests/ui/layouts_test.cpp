/*
 * Checks where layout groups put their children. Load builds a fresh object "L" with one layout
 * component for each case, and the children are found by index since they have no names. Grid
 * results are compared as one string of corners, arc results by the first child's place and turn.
 * The last tests change a living layout through its script interface and its children.
 */
#include "platform/base/text.h"
#include "tests/support/scene/near.h"
#include "tests/ui/kit_test.h"

namespace Testing {
namespace {

using namespace Engine;

class KitLayouts : public KitTest {
 protected:
  // An object "L" of 400 by 400 with that component, and that many children of 50 by 50.
  void Load(std::string_view component, std::string_view settings, int32_t count) {
    // Removes the canvas of the case before, so that "L" names one object.
    DestroyImmediate(SceneObject::Find("Canvas"));
    const std::vector<std::string> children(count, R"({ "RectTransform": { "SizeDelta": [50, 50] } })");
    LoadCanvas(Format(
        R"({{ "name": "L", "RectTransform": {{ "SizeDelta": [400, 400] }}, "{0}": {{ {1} }}, "children": [{2}] }})",
        component, settings, Text::Join(",", children)));
  }

  // Follows the order of the children under "L", which is the order of their creation until a test
  // removes some.
  static RectTransform& Child(int32_t index) { return *Named("L")->GetTransform().GetChild(index).As<RectTransform>(); }
};

TEST_F(KitLayouts, GridsPlaceTheirShortLine) {
  const std::string columns = R"("Constraint": "FixedColumnCount", "ConstraintCount": 3)";
  const std::string rows = R"("Constraint": "FixedRowCount", "ConstraintCount": 3, "StartAxis": "Vertical")";
  const std::string centred = R"(, "centerDeficientRow": true)", first = R"(, "deficientRowAtStart": true)";
  const struct {
    std::string kind, settings;
    int32_t count;
    std::string corners;  // The upper left one of each child, rightward and downward.
  } cases[] = {
      {"Eh", columns, 4, "0,0 110,0 220,0 0,110"},
      {"Eh", columns + centred, 4, "0,0 110,0 220,0 150,110"},
      {"Eh", columns + centred + first + R"(, "StartCorner": "LowerLeft")", 4, "150,110 0,0 110,0 220,0"},
      {"Eh", columns + centred, 2, "0,0 110,0"},
      {"Eh", rows + centred + first, 5, "0,95 0,205 110,0 110,110 110,220"},
      {"Ex", columns, 4, "110,0 0,110 110,110 220,110"},
      {"Ex", columns, 3, "0,0 110,0 220,0"},
      {"Ex", R"("Constraint": "Flexible")", 2, "55,0 165,0"},
      {"Ex", columns + R"(, "StartCorner": "UpperRight")", 5, "165,0 55,0 220,110 110,110 0,110"},
      {"Ex", rows, 4, "0,110 110,0 110,110 110,220"},
      {"Ex", rows + R"(, "StartCorner": "LowerLeft")", 4, "0,110 110,220 110,110 110,0"},
      {"Ex", R"("Constraint": "FixedColumnCount", "ConstraintCount": 0)", 2, "0,0 0,110"},
  };
  for (const auto& [kind, settings, count, corners] : cases) {
    Load("GridLayoutGroup" + kind, R"("Spacing": [10, 10], )" + settings, count);
    std::vector<std::string> found;
    // Subtracting from 0 turns an offset of zero into "0", where a plain minus sign would print
    // "-0".
    for (int32_t i = 0; i < count; ++i)
      found.push_back(Format("{0},{1}", Child(i).OffsetMin().x, 0 - Child(i).OffsetMax().y));
    EXPECT_EQ(Text::Join(" ", found), corners) << kind << settings;
  }
}

TEST_F(KitLayouts, AScriptRunsAGridsPassesAtOnce) {
  Load("GridLayoutGroupEx", R"("Constraint": "FixedColumnCount", "ConstraintCount": 3)", 4);
  RunLua("grid = get('L', UI.GridLayoutGroupEx); grid.CellSize = Engine.Vector2(20, 30)");
  // No Step follows, so the two calls alone must place the children.
  RunLua("grid:SetLayoutHorizontal() grid:SetLayoutVertical()");
  // With three columns the short line of one comes first, so child 3 is the last of the second
  // line. Its left edge is 2 * 20 = 40 and its lower edge 2 * 30 = 60 down.
  EXPECT_EQ(Child(3).OffsetMin(), (Vector2{40, -60}));
}

TEST_F(KitLayouts, AnArcPlacesAndTurnsItsChildren) {
  const struct {
    const char* settings;
    int32_t count;
    Vector2 first;
    float turn;
  } cases[] = {
      {R"("alignment": "Center")", 2, {34.29f, 6.06f}, 200.05f},
      {R"("alignment": "Right", "rotationMode": "Radial")", 2, {34.29f, 6.06f}, 249.95f},
      {R"("direction": "Right")", 2, {-6.06f, 34.29f}, 110.05f},
      {R"("alignment": "Justified", "direction": "Down")", 3, {-96.89f, -75.26f}, 255.68f},
      {R"("alignment": "Justified", "rotationMode": "Custom", "rotationOffset": 15)", 1, {0, 0}, 30},
  };
  for (const auto& [settings, count, first, turn] : cases) {
    SCOPED_TRACE(settings);
    Load("CurvatureArcLayout", std::string(R"("curvature": 1, )") + settings, count);
    EXPECT_THAT(Child(0).AnchoredPosition(), IsWithin(0.02f, first));
    EXPECT_NEAR(Child(0).LocalEulerAngles().z, turn, 0.02f);
  }
}

TEST_F(KitLayouts, AnArcFollowsItsSettingsAndItsChildren) {
  Load("CurvatureArcLayout", "", 3);
  RunLua("arc = get('L', UI.CurvatureArcLayout); arc.Curvature = 2; arc.Spacing = -5");
  DestroyImmediate(Child(2).GetObject());
  Step();
  // Two children of 50 side by side on a radius of 100 have their centres at 0.25 radians either
  // way, and 100 * sin(0.25) = 24.74. The negative spacing thus counts as none, and the destroyed
  // third child no longer takes up room.
  EXPECT_NEAR(Child(0).AnchoredPosition().x, 24.74f, 0.01f);
  Child(1).GetObject().SetActive(false);
  // The hidden child still counts until the next update, so the angle is 2 * 50 / 100 = 1 radian,
  // or 57.3 degrees. The pattern allows for a negative zero.
  EXPECT_THAT(std::string(RunLua("return arc:GetDebugInfo()").AsString()),
              testing::ContainsRegex(
                  R"(^Children: 2, Radius: 100.0, TotalAngle: 57.3°, ParentPos: \(-?0.0, -100.0\), Direction: Up$)"));
  RunLua("arc:ForceUpdate()");
  // A child left alone sits at the top of the arc, which is the origin.
  EXPECT_THAT(Child(0).AnchoredPosition(), IsWithin(0.001f, Vector2{}));

  // Cards are dealt while the hand is hidden.
  const Ref<SceneObject> hand = Named("L");
  const Ref<RectTransform> left = Child(0);
  hand->SetActive(false);
  // The child leaves while the hand is inactive, so the arc has to find out when it is shown
  // again.
  left->SetParent(nullptr);
  for (const char* name : {"A", "B"}) RectTransform::Create(name, hand->GetTransform());
  hand->SetActive(true);
  Step();
  // The new spacing forces another layout. An arc that still held the departed child would
  // overwrite this position.
  left->SetAnchoredPosition({7, 7});
  RunLua("arc.Spacing = 10");
  Step();
  EXPECT_EQ(left->AnchoredPosition(), (Vector2{7, 7}));
  // Index 0 is the child hidden above, which takes no place. The cards A and B are 1 and 2, and
  // the earlier one lies to the right.
  EXPECT_GT(Child(1).AnchoredPosition().x, 10);
  EXPECT_LT(Child(2).AnchoredPosition().x, -10);
}

}  // namespace
}  // namespace Testing
