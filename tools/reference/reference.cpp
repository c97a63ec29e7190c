/*
 * Sorts the described types into one Markdown page for each namespace, and adds an index and a
 * page for the configuration tables. WritePages walks the registry to its end first, then builds
 * each page from the sections of its types, which in turn join the lines of their members. One
 * MemberWriter serves all pages and gathers problems while lines are written, so they can be
 * judged only after the last page; a single problem makes the call throw instead of returning
 * pages.
 */
#include "tools/reference/reference.h"

#include "platform/base/errors.h"
#include "platform/base/text.h"
#include "platform/reflect/type.h"
#include "platform/reflect/type_registry.h"
#include "tools/reference/member_writer.h"
#include "tools/reference/tables_page.h"

namespace Reference {
namespace {

using namespace Engine;

constexpr std::string_view kNotice = "<!-- Made from the type descriptions by ./dev docs. -->\n";
// Its own section links to tables.md, and that page is made only when the registry has this type.
constexpr std::string_view kTableQueries = "gen.conf.conf_loader.Data";

constexpr std::string_view kIntroduction = R"(# Script reference

All that scripts can reach; [scripting.md](../scripting.md) says how, and lists the members of lists, maps and events.

| written | means |
|---|---|
| `static Find(...)`, `:Play(...)` | called with a dot on the class; called with a colon on an object |
| `parent: Transform?` | may be nil; at the end of the arguments it may be left out |
| `delay: number = 0` | the value when nil or left out |
| `...parts` | any number of further arguments |
| `-> boolean, point: Vector3` | the result, and further results. An absent object is nil, even without a `?` |
| `function(code: integer)`, `Event(on: boolean)` | what a callback or a listener is called with |
| `a copy` | reading it makes a copy, and a change to that is lost unless it is assigned back |
| `its elements are copies` | `list[0].x = 1` is lost. Write `local e = list[0]; e.x = 1; list[0] = e` |
| `-- ...` | on the member that follows, or on several where it says "these" or "both" |

The [configuration tables](tables.md) have a page of their own. The namespaces:

)";

constexpr std::string_view kTablesIntroduction = R"(# Configuration tables

Each table's queries, which are members of `gen.conf.conf_loader.Data`, and the columns of its rows. Rows and their
lists are read-only. [configuration.md](../configuration.md) explains loading and the A/B tags.
)";

// The namespace that holds a type, which for a nested one is that of the class round it.
std::string PageOf(const TypeRegistry& types, const Type& type) {
  // For a nested type this is the name of the class round it, so a hit in the registry means one
  // more step outwards. A type nested in class "A.B" finds "A.B" as a type and ends on the page
  // "A".
  const std::string space = type.Namespace();
  if (const Type* outer = types.Find(space)) return PageOf(types, *outer);
  return space.empty() ? "Globals" : space;
}

std::vector<std::string> MemberLines(const Type& type, MemberWriter& writer) {
  std::vector<std::string> lines;
  if (type.enum_names) {
    for (const auto& [name, value] : type.enum_names->Members()) lines.push_back(Format("{0} = {1}", name, value));
  }
  for (const Overload& constructor : type.Constructors().overloads) lines.push_back(writer.CallLine(constructor));
  for (const Field* field : type.Fields()) {
    // Inherited fields are left out: the base's section has them, and Section names the bases.
    if (field->owner == &type && !field->host_only) lines.push_back(writer.FieldLine(*field));
  }
  for (const Method* method : type.Methods()) {
    if (method->owner != &type || method->host_only) continue;
    for (const Overload& overload : method->overloads) {
      // TableSections writes the queries, each under its table.
      if (!IsTableQuery(overload)) lines.push_back(writer.CallLine(overload));
    }
  }
  return lines;
}

// A comment on several members is left out where it would follow itself.
std::string JoinMembers(const std::vector<std::string>& members) {
  std::string text, last;
  for (const std::string& member : members) {
    // Without a line break rfind gives npos, and npos + 1 wraps to 0, so the comment is empty and
    // the whole text is the line. Two members with the same comment "-- x" and the lines "a" and
    // "b" come out as "-- x", "a", "b".
    const size_t line = member.rfind('\n') + 1;
    const std::string comment = member.substr(0, line);
    text += (comment == last ? member.substr(line) : member) + "\n";
    last = comment;
  }
  return text;
}

std::string Section(const Type& type, MemberWriter& writer) {
  std::string text = Format("\n## {0}\n", type);
  std::vector<std::string> bases;
  for (const Type::Base& base : type.Bases()) bases.push_back(base.type->Name());
  if (!bases.empty()) text += Format("\nAlso has the members of {0}.\n", Text::Join(", ", bases));
  if (writer.IsCopied(type)) text += "\nCrosses as a copy where a member says so: change it, then assign it back.\n";
  if (type.Name() == kTableQueries) text += "\nThe queries of each table are in [tables.md](tables.md).\n";
  // JoinMembers ends each member with a line break, which puts the closing fence on a line of its
  // own. A type without lines gets no empty block.
  if (const auto lines = MemberLines(type, writer); !lines.empty())
    text += Format("\n```\n{0}```\n", JoinMembers(lines));
  return text;
}

}  // namespace

std::map<std::string, std::string> WritePages(const TypeRegistry& types, std::span<const Declaration> declarations) {
  // Ordered maps, so that pages and sections come out by name, whatever the order of registration.
  std::map<std::string, std::map<std::string, const Type*>> spaces;
  // Asking a schema for its members may describe further types, so the list grows during this walk.
  for (size_t i = 0; i < types.All().size(); ++i) {
    // Refers to the type itself and not to its place in the list, so it stays good when the list
    // grows.
    const Type& type = *types.All()[i];
    for (const Field* field : type.Fields()) field->GetType();
    spaces[PageOf(types, type)][type.Name()] = &type;
  }

  std::map<std::string, std::string> pages;
  // Adding further pages leaves this reference valid, as a std::map does not move its elements.
  std::string& index = pages["README.md"];
  index = Format("{0}{1}", kNotice, kIntroduction);
  MemberWriter writer(types, declarations);
  for (const auto& [space, members] : spaces) {
    index += Format("- [{0}]({0}.md)\n", space);
    std::string& page = pages[space + ".md"] = Format("{0}# {1}\n", kNotice, space);
    for (const auto& [name, type] : members) page += Section(*type, writer);
  }
  // Comes after the namespace pages because TableSections substitutes classes in the shared writer
  // and does not take that back.
  if (const Type* data = types.Find(kTableQueries))
    pages["tables.md"] = Format("{0}{1}{2}", kNotice, kTablesIntroduction, TableSections(*data, declarations, writer));
  if (!writer.Problems().empty()) {
    throw InvalidOperationError("The reference would not be whole; docs/architecture.md says where names go.\n" +
                                Text::Join("\n", writer.Problems()));
  }
  return pages;
}

}  // namespace Reference
