/*
 * Sizes the object to its measured minimum or preferred size, one axis at a time, and asks for a
 * new layout when a mode changes.
 */
#include "platform/ui/layout/content_size_fitter.h"

namespace Engine {

void ContentSizeFitter::SetHorizontalFit(FitMode mode) {
  if (Change(horizontal_, mode)) SetLayoutDirty();
}

void ContentSizeFitter::SetVerticalFit(FitMode mode) {
  if (Change(vertical_, mode)) SetLayoutDirty();
}

void ContentSizeFitter::Fit(int32_t axis, FitMode mode) {
  // Leaves the current size alone, without measuring.
  if (mode == FitMode::Unconstrained) return;
  const LayoutSize size = LayoutSizeOf(Box(), axis);
  Box().SetSizeWithCurrentAnchors(axis, mode == FitMode::MinSize ? size.min : size.preferred);
}

}  // namespace Engine
