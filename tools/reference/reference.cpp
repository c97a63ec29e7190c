#include "tools/reference/reference.h"

#include "platform/base/text.h"
#include "platform/reflect/containers.h"
#include "platform/reflect/type.h"
#include "platform/reflect/type_registry.h"

namespace Reference {
namespace {

using namespace Engine;

constexpr std::string_view kNotice = "<!-- Made from the type descriptions by ./dev docs. -->\n";

// The namespace that holds a type, which for a nested one is that of the class round it.
std::string PageOf(const TypeRegistry& types, const Type& type) {
  const std::string space = type.Namespace();
  if (const Type* outer = types.Find(space)) return PageOf(types, *outer);
  return space.empty() ? "Globals" : space;
}

std::string NameOf(const Type& type) {
  if (type.list) return "List<" + NameOf(type.list->ElementType()) + ">";
  if (type.map) return Format("Map<{0}, {1}>", NameOf(type.map->KeyType()), NameOf(type.map->ElementType()));
  return type.ShortName();
}

std::string Signature(std::string_view name, const Overload& overload) {
  std::vector<std::string> parameters;
  const size_t first_default = overload.parameters.size() - overload.defaults.size();
  for (size_t i = overload.is_static ? 0 : 1; i < overload.parameters.size(); ++i) {
    const Parameter& parameter = overload.parameters[i];
    parameters.push_back(NameOf(parameter.type()) + (i >= first_default || parameter.nullable ? "?" : ""));
  }
  if (overload.variadic) parameters.push_back("...");
  return Format("{0}({1}){2}", name, Text::Join(", ", parameters),
                overload.result ? " -> " + NameOf(overload.result()) : "");
}

std::vector<std::string> MemberLines(const Type& type) {
  std::vector<std::string> lines;
  if (type.enum_names) {
    for (const auto& [name, value] : type.enum_names->Members()) lines.push_back(Format("{0} = {1}", name, value));
  }
  for (const Overload& constructor : type.Constructors().overloads) {
    lines.push_back(std::string(Text::SplitOnce(Signature(type.ShortName(), constructor), " -> ").first));
  }
  for (const Field* field : type.Fields()) {
    if (field->owner != &type || field->host_only) continue;
    lines.push_back(Format("{0}{1}: {2}{3}", field->is_static ? "static " : "", field->name, NameOf(field->GetType()),
                           field->setter || field->GetType().event ? "" : ", read-only"));
  }
  for (const Method* method : type.Methods()) {
    if (method->owner != &type || method->host_only) continue;
    for (const Overload& overload : method->overloads)
      lines.push_back(Signature((overload.is_static ? "static " : ":") + method->name, overload));
  }
  return lines;
}

std::string Section(const Type& type) {
  std::string text = Format("\n## {0}\n", type);
  std::vector<std::string> bases;
  for (const Type::Base& base : type.Bases()) bases.push_back(base.type->Name());
  if (!bases.empty()) text += Format("\nAlso has the members of {0}.\n", Text::Join(", ", bases));
  if (const auto lines = MemberLines(type); !lines.empty())
    text += Format("\n```\n{0}\n```\n", Text::Join("\n", lines));
  return text;
}

}  // namespace

std::map<std::string, std::string> WritePages(const TypeRegistry& types) {
  std::map<std::string, std::map<std::string, const Type*>> spaces;
  // Asking a schema for its members may describe further types, so the list grows during this walk.
  for (size_t i = 0; i < types.All().size(); ++i) {
    const Type& type = *types.All()[i];
    for (const Field* field : type.Fields()) field->GetType();
    spaces[PageOf(types, type)][type.Name()] = &type;
  }

  std::map<std::string, std::string> pages;
  std::string& index = pages["README.md"];
  index = Format(
      "{0}# Script reference\n\nAll that scripts can reach; [scripting.md](../scripting.md) says how. A `?` marks an "
      "argument that may be\n"
      "nil or left out. Out parameters and further results are not shown.\n\n",
      kNotice);
  for (const auto& [space, members] : spaces) {
    index += Format("- [{0}]({0}.md)\n", space);
    std::string& page = pages[space + ".md"] = Format("{0}# {1}\n", kNotice, space);
    for (const auto& [name, type] : members) page += Section(*type);
  }
  return pages;
}

}  // namespace Reference
