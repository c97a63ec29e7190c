/*
 * Describes the grid's components and mediators to the type registry, giving each component's
 * reference fields under the names by which they are known there. The names are plain strings, so
 * renaming a field in the class does not rename it here.
 */
#include "editor/shell/describe_views.h"
#include "editor/shell/grid/grid_mediators.h"
#include "editor/shell/shell_types.h"

namespace Match3Editor {

using namespace Engine;

void RegisterEditorGridTypes(TypeRegistry& types) {
  DescribeView<GridConverter, UiComponent>(types);
  DescribeView<GridEventEmitter, UiComponent>(types).Field<&GridEventEmitter::gridConverter>("gridConverter");
  DescribeView<GridPage>(types)
      .Field<&GridPage::gridConverter>("gridConverter")
      .Field<&GridPage::gridEventEmitter>("gridEventEmitter")
      .Field<&GridPage::metaLayer>("metaLayer")
      .Field<&GridPage::GridTemplate>("GridTemplate")
      .Field<&GridPage::tiledImage>("tiledImage")
      .Field<&GridPage::Pointer>("Pointer")
      .Field<&GridPage::rulerX>("rulerX")
      .Field<&GridPage::rulerY>("rulerY")
      .Field<&GridPage::cordContainer>("cordContainer")
      .Field<&GridPage::cordItemTemplate>("cordItemTemplate")
      .Field<&GridPage::wallTemplate>("wallTemplate")
      .Field<&GridPage::pageText>("pageText");
  DescribeView<GridView>(types)
      .Field<&GridView::pageTemp>("pageTemp")
      .Field<&GridView::scrollRect>("scrollRect")
      .Field<&GridView::scrollViewContent>("scrollViewContent")
      .Field<&GridView::scrollbar>("scrollbar");
  // GridPreview names GridView as its base and has no fields of its own to list. The mediators
  // below are described without fields.
  DescribeView<GridPreview, GridView>(types);
  DescribeView<EditView>(types);
  DescribeMediator<GridViewMediator>(types);
  DescribeMediator<GridPreviewMediator>(types);
  DescribeMediator<EditViewMediator>(types);
}

}  // namespace Match3Editor
