// Lays its children out along an arc that touches their anchor in its middle; the first child is at the anticlockwise
// end. It is no layout group: it works in its first frame, when something has changed, and when it is told to.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "platform/base/enum_names.h"
#include "platform/ui/ui_component.h"

namespace LumoKit::UI {

class CurvatureArcLayout : public Engine::UiComponent {
 public:
  // Where the arc's ends point, for Up and Down; where it bulges, for Left and Right.
  enum class ArcDirection : int32_t { Up, Down, Left, Right };
  // The first three all centre the run. Justified spreads it over half the circle, whatever the spacing.
  enum class Alignment : int32_t { Left, Center, Right, Justified };
  enum class RotationMode : int32_t { None, Tangent, Radial, Custom };
  using Children = std::vector<Engine::Ref<Engine::RectTransform>>;

  float Curvature() const { return curvature; }
  void SetCurvature(float factor);
  float Spacing() const { return spacing; }
  void SetSpacing(float length);

  // Without a refresh these use the children last collected: switching one on or off does not count as a change.
  void UpdateLayout(bool force_refresh);
  const Children& GetChildren(bool force_refresh);
  void ForceUpdate() { UpdateLayout(true); }

  float GetCurrentRadius() const;
  // In degrees, without the gaps of a justified run.
  float GetCurrentTotalAngle();
  std::string GetDebugInfo();

  float curvature = 0.3f;      // From 0 to 1, of the following.
  float maxCurvature = 0.01f;  // One over the radius.
  ArcDirection direction = ArcDirection::Up;
  float directionOffset = 0;
  Alignment alignment = Alignment::Center;
  float spacing = 20;  // Along the arc.
  RotationMode rotationMode = RotationMode::Tangent;
  float rotationOffset = 0;
  bool autoUpdate = true;
  bool includeInactive = false;

 protected:
  void Start() override { UpdateLayout(true); }
  void OnTransformChildrenChanged() override;
  void OnRectChanged() override { needsUpdate = true; }
  void OnPropertiesAnimated() override { needsUpdate = true; }

 private:
  void Update() override;
  float AngleOf(float length) const { return length / GetCurrentRadius() * Engine::Mathf::kRad2Deg; }
  float GetDirectionAngle() const;
  Engine::Vector2 PointAt(float degrees) const;
  float CalculateRotation(float degrees) const;

  std::optional<Children> cachedChildren;
  bool needsUpdate = true;
};
LUMO_ENUM_NAMES(CurvatureArcLayout::ArcDirection, Up, Down, Left, Right)
LUMO_ENUM_NAMES(CurvatureArcLayout::Alignment, Left, Center, Right, Justified)
LUMO_ENUM_NAMES(CurvatureArcLayout::RotationMode, None, Tangent, Radial, Custom)

}  // namespace LumoKit::UI
