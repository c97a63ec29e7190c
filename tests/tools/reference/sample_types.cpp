/*
 * Supplies the types that the reference tests turn into pages. The code is hardly run: what counts
 * are its signatures, registrations and comments, since unused parameters, pair elements and event
 * arguments have their names in comments that the reference reads. DescribeNamed registers types
 * with every needed name, DescribeUnnamed one whose names are missing. A changed name, comment or
 * order here changes the text that the tests expect.
 */
#include "tests/tools/reference/sample_types.h"

#include "platform/reflect/describe.h"

namespace Sample {
namespace {

using namespace Engine;

struct Cell {
  int32_t column = 0, row = 0;
};

struct Clip {
  std::string name;
};

using Loaded = Action<int32_t /*code*/, const Clip& /*clip*/>;

struct Board {
  explicit Board(int32_t /*size*/) {}
  explicit Board(const std::string& /*level*/) {}

  // The cell is the first of that name,
  // from the top.
  bool Find(std::string_view name, Cell& cell) const { return cell = {}, name.empty(); }
  std::pair<int32_t /*width*/, int32_t /*height*/> Size() const { return {}; }
  void Load(Loaded /*loaded*/, float /*delay*/) {}
  void Drop(int32_t /*column*/, bool /*at_once*/) {}
  const std::vector<Clip>& Played() const { return clips; }

  // Both are null at first.
  Cell cursor;
  Clip intro;

  // A trailing comment ends up above its field on the page, just as a preceding one does.
  std::vector<Clip> clips;  // In seconds.
  std::vector<std::shared_ptr<Clip>> shared;
  Event<bool /*won*/> Ended;
  Delegate<bool(int32_t moves)> MayGoOn;
};

// Makes a static function with the board as first parameter out of a method. The pack has no names
// to offer, so column and at_once on the page have to come from Board::Drop itself.
template <auto Method, class... Args>
void Forward(Board& board, Args... args) {
  (board.*Method)(args...);
}

template <auto Function>
void DescribeTool(TypeRegistry& types, std::string_view name) {
  types.StaticClass(name).Static<Function>("Use");
}

struct Careless {
  Event<int32_t> Changed;
};

}  // namespace

void DescribeNamed(TypeRegistry& types) {
  // The constructor is registered by types alone; Cell declares none, and the page names the
  // parameters after its fields, column and row.
  types.Class<Cell>("Sample.Cell").Constructor<int32_t, int32_t>().Field<&Cell::column>("column");
  types.Class<Clip>("Sample.Clip").Field<&Clip::name>("name");
  // The order of this chain matters: Defaults applies to Load and HostOnly to Hidden, each the
  // method registered just before it. The three Find entries stay separate overloads, and the
  // Cell& of the first is shown as a second result.
  types.Class<Board>("Sample.Board")
      .Constructor<int32_t>()
      .Constructor<std::string>()
      .Field<&Board::cursor>("cursor")
      .Field<&Board::intro>("intro")
      .Field<&Board::clips>("clips")
      .Field<&Board::shared>("shared")
      .Property<&Board::Played>("Played")
      .Field<&Board::Ended>("Ended")
      .Field<&Board::MayGoOn>("MayGoOn")
      .Method<&Board::Find>("Find")
      .Method<[](Board&, int32_t index) { return index; }>("Find")
      .Method<[](Board&, float x) { return x; }>("Find")
      .Method<&Board::Size>("Size")
      .Method<&Board::Load>("Load")
      .Defaults(0.1f)
      .Static<&Forward<&Board::Drop, int32_t, bool>>("Drop")
      .Method<[](Board&, std::shared_ptr<Callable> step /*function(move: integer, clip: Clip?) -> any*/) {
        // A Callable does not tell its signature, so the comment after the parameter states it for
        // the page.
        return step != nullptr;
      }>("Run")
      .Method<[](Board&, int32_t) {}>("Hidden")
      .HostOnly();
  DescribeTool<[](int32_t /*row*/) {}>(types, "Sample.Rocket");
  DescribeTool<[](int32_t /*radius*/) {}>(types, "Sample.Bomb");
}

// Each entry lacks one kind of name: an event's argument, a parameter, the signature of a callback
// and the results of a pair.
void DescribeUnnamed(TypeRegistry& types) {
  types.Class<Careless>("Sample.Careless")
      .Field<&Careless::Changed>("Changed")
      .Static<[](int32_t) {}>("Take")
      .Static<[](std::shared_ptr<Callable> /*step*/) {}>("Run")
      .Static<[] { return std::pair(1, 2); }>("Give");
}

}  // namespace Sample
