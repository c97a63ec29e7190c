// Children in rows that wrap like words. A child has its preferred size, or else the size it already has.
#pragma once

#include "platform/ui/layout/layout_group.h"

namespace Engine {

class FlowLayoutGroup : public LayoutGroup {
 public:
  Vector2 Spacing() const { return spacing_; }
  void SetSpacing(Vector2 spacing) { SetProperty(spacing_, spacing); }

  void SetLayoutHorizontal() override;
  void SetLayoutVertical() override;

 protected:
  LayoutSize MeasureChildren(int32_t axis) override;

 private:
  struct Row {
    size_t first;
    size_t end;
    float width;
  };

  float SizeOfChild(size_t index, int32_t axis) const;
  float HeightOf(const Row& row) const;

  Vector2 spacing_;
  std::vector<Row> rows_;
};

}  // namespace Engine
