// One row of the element table, as the editor needs it.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace rawdata {
class Item;
}

namespace Match3Editor {

class ElementData {
 public:
  // The column editFeature, whose entries are "name" or "name=value". A value of the wrong form is an error.
  struct Features {
    Features() = default;
    explicit Features(const std::vector<std::string>& entries);

    bool showHp = false;
    bool target = false;
    bool drop = false;
    bool eraseGroup = false;
    std::optional<std::vector<int32_t>> hp_scale;
    std::optional<int32_t> hp_init;
    int32_t hp_fake = 0;
    // Every name, known or not, joined with ";".
    std::string features;
  };

  ElementData() = default;
  explicit ElementData(const rawdata::Item& row);
  ElementData(int32_t id, std::string name, std::string path, int32_t layer);

  bool ShowHp() const { return features_.showHp; }
  bool Target() const { return features_.target; }
  bool Drop() const { return features_.drop; }
  // Erasing one cell erases every cell of its group.
  bool EraseGroup() const { return features_.eraseGroup; }
  // The hit points that can be chosen; the second is the default.
  const std::optional<std::vector<int32_t>>& HpScale() const { return features_.hp_scale; }
  // Added to the hit points wherever they are shown.
  int32_t HpFake() const { return features_.hp_fake; }
  std::optional<int32_t> InitHp() const { return features_.hp_init; }
  // `name` is a regular expression that must match the end of a feature's name: "Hp" finds "showHp".
  bool ContainFeature(std::string_view name) const;

  int32_t Id = 0;
  std::vector<std::string> Attr;
  // Rows of one category are variants of one element, told apart by hit points and size.
  std::string Category;
  std::string EditCategory;
  std::string editTargetCategory;
  std::string editTargetCategory2;
  std::string CollectPrefab;
  std::string CollectSprite;
  std::string Comment;
  std::string FlyCurve;
  std::vector<int32_t> HpLimit;  // [minimum, maximum], or empty.
  int32_t Layer = 0;
  std::string Name;
  std::string Path;  // "atlas|sprite", or the location of a sprite.
  std::string Prefab;
  std::string PrefabPattern;
  std::vector<std::string> Prop;  // The properties that a newly placed element has.
  std::string ShadowCurve;
  std::vector<int32_t> Size;  // [width, height], or empty.
  std::string SpritePattern;

 private:
  Features features_;
};

using ElementRow = std::shared_ptr<const ElementData>;

}  // namespace Match3Editor
