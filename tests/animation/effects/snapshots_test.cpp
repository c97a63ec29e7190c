/*
 * Checks two holders of object snapshots, ObjectsStateSave and ComponentsSaveLoad, and the
 * conversion of saved RectTransform poses into the former. Each snapshot entry pairs a numeric
 * property code with an index, which either picks from a list or is itself the value. The Lua
 * helpers build one snapshot and apply it through one holder: applyOwn puts the lists into the
 * snapshot, while applyStored relies on the storage loaded with the scene. Results are read back
 * as printed text, and logged errors are compared as well.
 */
#include "animation/effects/snapshots/objects_state_save.h"
#include "animation/effects/snapshots/rect_transform_pose_save.h"
#include "platform/base/format.h"
#include "tests/animation/effects/effects_test.h"
#include "ui/text/text_ex.h"

namespace Testing {
namespace {

using namespace Engine;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class Snapshots : public EffectsTest {
 protected:
  Snapshots() {
    // Added before the canvas is loaded, because the scene's material lists refer to it by name.
    AddContent("glow.material.json", R"({ "Shader": "Sprites/Additive" })");
    LoadCanvas(R"({ "name": "Save", "ObjectsStateSave": {}, "ComponentsSaveLoad": { "storage": {
        "Vector2List": [[0, 0], [0.25, 0.75]], "Vector3List": [[0, 0, 0], [0, 0, 30]], "ColorList": ["#000000", "#ff0000"],
        "SpriteList": ["ui/controls#check", "ui/controls#knob"], "MaterialList": [null, "glow"] } } },
      { "name": "Box", "RectTransform": {} }, { "name": "Grid", "GridLayoutGroup": {} }, { "name": "Row", "HorizontalLayoutGroup": {} },
      { "name": "Plain", "Image": {} }, { "name": "Rich", "RichText": {} },
      { "name": "Picture", "ImageEx": { "colors": ["#000000", "#00ff00"], "sprites": ["ui/controls#check", "ui/controls#arrow"],
                                        "materials": [null, "glow"], "pixelsPerUnitMultipliers": [1, 4] } },
      { "name": "Text", "TextEx": { "colors": ["#000000", "#00ff00"], "underlayColors": ["#000000", "#0000ff"], "materials": [null, "glow"] } })");
    // state turns {code, index} pairs into the entries for one target. The lists hold a zero value
    // at index 0 and a telling one at index 1, so a case with index 1 shows that the list was
    // really read.
    RunLua(R"(
      local V2, V3 = Engine.Vector2, Engine.Vector3
      own, stored = get("Save", Match3.ObjectsStateSave), get("Save", Match3.ComponentsSaveLoad)
      object, box, rich, plain = Engine.SceneObject.Find("Box"), get("Box", Engine.RectTransform), get("Rich", Engine.RichText), get("Plain", Engine.Image)
      grid, row = get("Grid", Engine.GridLayoutGroup), get("Row", Engine.HorizontalLayoutGroup)
      picture, text = get("Picture", UI.ImageEx), get("Text", UI.TextEx)
      function state(target, ...)
        local properties = {}
        for i, entry in ipairs{...} do properties[i] = { property = entry[1], index = entry[2] } end
        return { target = target, properties = properties }
      end
      function applyOwn(...)
        own.snapshots = { { key = "it", objectStates = {...}, vector2List = { V2(), V2(0.25, 0.75) },
                            vector3List = { V3(), V3(0, 0, 30) }, rectList = { Engine.RectOffset(1, 2, 3, 4) } } }
        own:ApplyKey("it")
      end
      function applyStored(...)
        stored.snapshots = { { key = "it", objectStates = {...} } }
        stored:ApplyIndex(0)
      end)");
  }

  // Any Lua expression will do, since it is wrapped in tostring. The text is copied because the
  // returned value is a temporary.
  std::string Printed(std::string_view expression) {
    return std::string(RunLua(Format("return tostring({0})", expression)).AsString());
  }
};

// One code applied to one target, and the text its member must then contain. What the index means
// depends on the code: {25, 1} takes the second Vector2 of a list, while {275, 33} sets a font
// size of 33. A code also depends on the target, as 8291 sets the grid's CellSize but leaves the
// row as it was, without an error.
struct Case {
  // The holders do not agree on every code: 4355 selects a material when stored but a colour when
  // own, where 4356 is the material.
  enum Family { kBoth, kOwn, kStored } family;
  const char* target;
  int32_t code, index;
  const char* member;
  const char* shows;
};

// These follow the way vectors print, with two decimals, and match the values at index 1 of both
// holders' lists.
constexpr const char *kPair = "(0.25, 0.75)", *kTriple = "(0.00, 0.00, 30.00)";
// Alpha is left out, so the substring matches whatever it is.
constexpr const char *kRed = "1.000, 0.000, 0.000", *kGreen = "0.000, 1.000, 0.000";

// clang-format off
constexpr Case kCases[] = {
    {Case::kBoth, "object", 1, 0, "ActiveSelf", "false"}, {Case::kBoth, "own", 0, 0, "Enabled", "true"},
    {Case::kBoth, "stored", 2, 0, "Enabled", "false"}, {Case::kOwn, "plain", 2, 0, "Enabled", "false"},
    {Case::kBoth, "box", 17, 1, "Position", kTriple}, {Case::kBoth, "box", 18, 1, "LocalPosition", kTriple},
    {Case::kBoth, "box", 19, 1, "EulerAngles", kTriple}, {Case::kBoth, "box", 20, 1, "LocalEulerAngles", kTriple},
    {Case::kBoth, "box", 21, 1, "LocalScale", kTriple}, {Case::kBoth, "box", 22, 1, "AnchoredPosition", kPair},
    {Case::kBoth, "box", 23, 1, "AnchorMin", kPair}, {Case::kBoth, "box", 24, 1, "AnchorMax", kPair},
    {Case::kBoth, "box", 25, 1, "SizeDelta", kPair}, {Case::kBoth, "box", 26, 1, "Pivot", kPair},
    {Case::kBoth, "box", 27, 1, "OffsetMin", kPair}, {Case::kBoth, "box", 28, 1, "OffsetMax", kPair},
    {Case::kOwn, "box", 29, 1, "LocalEulerAngles", kTriple}, {Case::kStored, "box", 25, 9, "SizeDelta", "(0.00, 0.00)"},
    {Case::kBoth, "rich", 273, 1, "AutoSize", "true"}, {Case::kBoth, "rich", 274, 23, "Alignment", "5"},
    {Case::kBoth, "rich", 274, 31, "Alignment", "6"}, {Case::kBoth, "rich", 274, 17, "Alignment", "4"},
    {Case::kBoth, "rich", 274, 45, "Justification", "2"}, {Case::kBoth, "rich", 274, 45, "AlignedExtent", "1"},
    {Case::kBoth, "rich", 275, 33, "FontSize", "33"}, {Case::kBoth, "text", 276, 55, "FontSizeMax", "55"},
    {Case::kBoth, "rich", 277, 7, "FontSizeMin", "7"}, {Case::kBoth, "rich", 278, 5, "FontStyle", "5"},
    {Case::kBoth, "rich", 279, 1, "Overflow", "2"}, {Case::kBoth, "rich", 280, 0, "Alignment", "3"},
    {Case::kBoth, "rich", 281, 3, "Alignment", "2"}, {Case::kOwn, "text", 275, 33, "FontSize", "33"},
    {Case::kStored, "rich", 288, 1, "Color", kRed}, {Case::kStored, "text", 289, 1, "Material.Name", "glow"},
    {Case::kBoth, "row", 513, 8, "ChildAlignment", "8"}, {Case::kOwn, "row", 608, 0, "Padding.Top", "3"},
    {Case::kBoth, "grid", 609, 3, "StartCorner", "3"}, {Case::kBoth, "row", 8291, 9, "Enabled", "true"},
    {Case::kBoth, "grid", 8290, 1, "StartAxis", "1"}, {Case::kBoth, "grid", 8291, 1, "CellSize", kPair},
    {Case::kBoth, "grid", 8292, 1, "Spacing", kPair}, {Case::kBoth, "grid", 8293, 2, "Constraint", "2"},
    {Case::kBoth, "grid", 8294, 6, "ConstraintCount", "6"},
    {Case::kStored, "plain", 769, 1, "Sprite.Name", "knob"}, {Case::kStored, "picture", 770, 1, "Color", kRed},
    {Case::kStored, "picture", 4353, 1, "Color", kGreen}, {Case::kBoth, "picture", 4354, 9, "Sprite.Name", "arrow"},
    {Case::kStored, "picture", 4355, 1, "Material.Name", "glow"}, {Case::kOwn, "picture", 4355, 1, "Color", kGreen},
    {Case::kOwn, "picture", 4356, 1, "Material.Name", "glow"}, {Case::kOwn, "picture", 4357, 1, "PixelsPerUnitMultiplier", "4"},
    {Case::kBoth, "text", 4609, 1, "Color", kGreen}, {Case::kBoth, "text", 4610, 1, "UnderlayColor", "0.000, 0.000, 1.000"},
    {Case::kBoth, "text", 4611, 1, "Material.Name", "glow"},
};
// clang-format on

TEST_F(Snapshots, EveryCodeSetsItsMember) {
  for (const Case& each : kCases) {
    for (const Case::Family family : {Case::kOwn, Case::kStored}) {
      // A case marked kBoth goes through both holders and must give the same text.
      if (each.family != Case::kBoth && each.family != family) continue;
      // On a copy, so that no case inherits from another.
      RunLua(Format("copy = Engine.Object.Instantiate({0}); {1}(state(copy, {{{2}, {3}}}))", each.target,
                    family == Case::kOwn ? "applyOwn" : "applyStored", each.code, each.index));
      EXPECT_THAT(Printed(Format("copy.{0}", each.member)), HasSubstr(each.shows)) << each.code << " of " << family;
      // Taking the errors also empties the log, so a failure is reported with the case that caused
      // it.
      EXPECT_THAT(TakeErrors(), IsEmpty()) << each.code << " of " << family;
    }
  }
}

TEST_F(Snapshots, ABadEntryIsLoggedOnceAndTheNextApplies) {
  RunLua("applyOwn(state(box, {22, 7}, {99, 0}, {25, 1}), state(nil, {1, 0}), state(object, {1, 0}))");
  // Index 7 is past the own list of two, and 99 is not a known code. Each costs one error but does
  // not stop the entries after it, and the state without a target is passed over silently.
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("/RectTransformAnchoredPosition"), HasSubstr("/99")));
  EXPECT_EQ(Printed("box.SizeDelta"), kPair);
  EXPECT_EQ(Printed("object.ActiveSelf"), "false");

  RunLua("applyStored(state(picture, {0, 0}, {770, 1}, {770, 7}), state(text, {275, 30}), state(plain, {4353, 0}))");
  // The stored holder refuses 275 on a TextEx, which the own one accepts, and a plain Image has no
  // colour list for 4353 to pick from.
  EXPECT_THAT(TakeErrors(),
              ElementsAre(HasSubstr("/Empty"), HasSubstr("/RichTextFontSize"), HasSubstr("/ImageColorIndex")));
  // Past the end of a stored list there is no error but a default: {770, 7} replaces the red of
  // {770, 1} with white, just as {25, 9} gives a size of zero.
  EXPECT_THAT(Printed("picture.Color"), HasSubstr("1.000, 1.000, 1.000"));
}

TEST_F(Snapshots, ATextExTakesAutoSizingOnlyInTheCompanyOfASize) {
  RunLua("applyOwn(state(text, {273, 1}))");
  EXPECT_EQ(Printed("text.AutoSize"), "false");
  RunLua("applyOwn(state(text, {273, 1}, {276, 50}))");
  EXPECT_EQ(Printed("text.AutoSize"), "true");
  // Counted over both calls, since the log was not emptied in between.
  EXPECT_EQ(TakeErrors().size(), 2u);
}

TEST_F(Snapshots, NestedOnesApplyButNeverLeadBackToThemselves) {
  // Snapshot a applies b through code 8449, and b applies a again, which would never end if it
  // were not refused.
  RunLua(R"(own.snapshots = { { key = "a", objectStates = { state(own, {8449, 1}, {8449, 1}), state(object, {1, 0}) } },
                              { key = "b", objectStates = { state(own, {8449, 0}), state(plain, {2, 0}) } } }
            own:ApplyIndex(0))");
  // The nested entry is listed twice in a, yet b leads back only once, so the repetition does not
  // run it again.
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("/ObjectsStateSaveIndex"), HasSubstr("'a' leads back to itself")));
  // Both are switched off, which shows that the states after the refused ones still apply.
  EXPECT_EQ(Printed("object.ActiveSelf or plain.Enabled"), "false");
}

TEST_F(Snapshots, AMissingOneIsAWarningUnlessItWasOnlyTried) {
  // Prints false only if both calls return false. The exact list of warnings below also proves
  // that neither of them left one.
  EXPECT_EQ(Printed("stored:TryApplyKey('x') or stored:HasKey('x')"), "false");
  RunLua("own.snapshots = nil; own:ApplyIndex(-1); stored:ApplyKey('x')");
  EXPECT_THAT(log.Warnings(), ElementsAre(HasSubstr("] has no snapshot index -1"), HasSubstr("] has no snapshot x")));
}

TEST_F(Snapshots, APoseLoadsTheSameBeforeAndAfterItsConversionAndInAClone) {
  // The pose is saved from the box after all its values are set, and stands at index 1 behind a
  // pose that has nothing but a name.
  RunLua(R"(local V2 = Engine.Vector2
            box.AnchorMax, box.AnchoredPosition, box.SizeDelta, box.Pivot = V2(1, 0.75), V2(3, 4), V2(5, 6), V2(0, 1)
            box.LocalEulerAngles, box.LocalScale = Engine.Vector3(0, 0, 45), Engine.Vector3(2, 2, 2)
            local pose = Match3.RectTransformPose(); pose.name = "wide"; pose:Save(box)
            poses = object:AddComponent(Match3.RectTransformPoseSave)
            poses.poses = { { name = "none" }, pose })");
  const RectTransform& box = Get<RectTransform>("Box");
  const RectTransform::Shape wide = box.GetShape();
  // Loading index 0 first moves the box away, so that the named pose has something to restore.
  // Index 2 is past the end and must leave the shape alone.
  RunLua("poses:LoadPose(0); poses:LoadPose('wide'); poses:LoadPose(2); poses:LoadPose('')");
  EXPECT_EQ(box.GetShape(), wide);

  // Leaves the box in the other pose, so the clone can only reach the wide shape through the
  // converted snapshot.
  RunLua("poses:LoadPose('none')");
  Get<Match3::RectTransformPoseSave>("Box").ConvertToObjectsStateSave();
  const Ref<SceneObject> clone = Instantiate(box.GetObject());
  // The conversion keeps the pose's name as the snapshot's key.
  clone->GetComponent<Match3::ObjectsStateSave>()->ApplyKey("wide");
  EXPECT_FALSE(clone->GetComponent<Match3::RectTransformPoseSave>());
  EXPECT_EQ(RectTransform::Of(*clone).GetShape(), wide);
  EXPECT_NEAR(clone->GetTransform().LocalEulerAngles().z, 45, 0.01f);
  // The clone's states point at the clone's own RectTransform, so applying them does not touch the
  // box they were copied from.
  EXPECT_NE(box.GetShape(), wide);
}

}  // namespace
}  // namespace Testing
