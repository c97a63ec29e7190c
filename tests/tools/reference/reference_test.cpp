/*
 * Checks the pages that WritePages makes from two sources: the type registry, which knows the
 * types, and the declarations of the sample sources, which supply names and comments. PageOf joins
 * the two for one describing function. One test compares the page of well-named types, the other
 * expects a refusal that lists the missing names.
 */
#include "tools/reference/reference.h"

#include <gmock/gmock.h>

#include "platform/base/errors.h"
#include "tests/tools/reference/sample_types.h"

namespace Reference {
namespace {

using testing::AllOf;
using testing::ContainsRegex;
using testing::HasSubstr;
using testing::ThrowsMessage;

std::string PageOf(Engine::TypeRegistry::Registration describe) {
  Engine::TypeRegistry types;
  types.Include(describe);
  return WritePages(types, ReadDeclarations(SAMPLE_DECLARATIONS)).at("Sample.md");
}

TEST(Reference, TakesNamesResultsCallbacksCopiesAndCommentsFromTheDeclarations) {
  const std::string page = PageOf(Sample::DescribeNamed);
  // One unbroken block up to the closing fence, so order counts and no extra line may slip in.
  // That also proves that Hidden, registered last and as host only, is left off the page.
  EXPECT_THAT(page, HasSubstr(R"(
Board(size: integer)
Board(level: string)
-- Both are nil at first.
cursor: Cell, a copy
intro: Clip
-- In seconds.
clips: List<Clip>, its elements are copies
shared: List<Clip>
Played: List<Clip>, read-only, a copy, as are its elements
Ended: Event(won: boolean)
MayGoOn: function(moves: integer) -> boolean
-- The cell is the first of that name,
-- from the top.
:Find(name: string) -> boolean, cell: Cell
:Find(index: integer) -> integer
:Find(x: number) -> number
:Size() -> width: integer, height: integer
:Load(loaded: function(code: integer, clip: Clip)?, delay: number = 0.1)
static Drop(board: Board, column: integer, at_once: boolean)
:Run(step: (function(move: integer, clip: Clip?) -> any)?) -> boolean
```)"));
  EXPECT_THAT(page, HasSubstr("\nCell(column: integer, row: integer)"));
  EXPECT_THAT(page, HasSubstr("Sample.Clip\n\nCrosses as a copy"));
  EXPECT_THAT(page, HasSubstr("Sample.Board\n\n```"));
  // Rocket and Bomb are registered through the same template, yet each shows the parameter name of
  // its own lambda.
  EXPECT_THAT(page, HasSubstr("Sample.Rocket\n\n```\nstatic Use(row: integer)"));
  EXPECT_THAT(page, HasSubstr("Sample.Bomb\n\n```\nstatic Use(radius: integer)"));
}

TEST(Reference, IsRefusedWhileANameIsMissing) {
  // One exception has to carry all four complaints, so the search must go on after the first
  // missing name.
  EXPECT_THAT([] { PageOf(Sample::DescribeUnnamed); },
              ThrowsMessage<Engine::InvalidOperationError>(
                  AllOf(ContainsRegex("sample_types.cpp:[0-9]+: Sample.Careless.Take: a parameter has no name"),
                        HasSubstr("Sample.Careless.Give: a result has no name"),
                        HasSubstr("Sample.Careless.Run: a callback's parameter has no name"),
                        HasSubstr("Sample.Careless.Changed: a callback's parameter has no name"))));
}

}  // namespace
}  // namespace Reference
