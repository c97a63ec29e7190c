#!/usr/bin/python3
"""Reads from the C++ declarations what the type descriptions do not keep: the names of parameters and results, the
signatures of callbacks, what is held by value, and the comments. Writes them as JSON for lumo-reference (declarations.h).

It follows each function that describes types, and the helpers that it calls, to the calls of the builder. The first
line names Debian's own Python, the one that has the clang package.
"""

import argparse
import json
import re
import shlex
import sys
from concurrent.futures import ProcessPoolExecutor
from dataclasses import dataclass
from functools import cache
from itertools import islice, takewhile
from pathlib import Path

from clang.cindex import Cursor, CursorKind, Diagnostic, Index, TypeKind, conf

FUNCTIONS = {CursorKind.FUNCTION_DECL, CursorKind.CXX_METHOD}
VARIABLES = {CursorKind.FIELD_DECL, CursorKind.VAR_DECL}
COMPUTED = {CursorKind.BINARY_OPERATOR, CursorKind.CONDITIONAL_OPERATOR, CursorKind.INIT_LIST_EXPR}
ALIASES = {CursorKind.TYPE_ALIAS_DECL, CursorKind.TYPEDEF_DECL}

# How types cross, after reflect/convert.h.
BASIC_CLASSES = {
    "std::basic_string": "string",
    "std::basic_string_view": "string",
    "Engine::Value": "any",
    "Engine::Table": "table",
}
HOLDERS = {"Engine::Ref", "std::shared_ptr"}
MAPS = {"std::map", "std::unordered_map", "Engine::OrderedMap"}
TUPLES = {"std::pair", "std::tuple"}


# Cursors


def children(cursor, kinds):
    return [child for child in cursor.get_children() if child.kind in kinds]


def descendants(cursor):
    """Those of a lambda are left out: it is read where it is called or described."""
    for child in cursor.get_children():
        yield child
        if child.kind != CursorKind.LAMBDA_EXPR:
            yield from descendants(child)


@cache
def file_bytes(path):
    return Path(path).read_bytes()


def text_between(start, end):
    return file_bytes(start.file.name)[start.offset:end.offset].decode()


def place(cursor):
    return f"{cursor.location.file.name}:{cursor.location.line}"


def call_operator(closure):
    return next(method for method in children(closure, FUNCTIONS) if method.spelling == "operator()")


def template_arguments(function):
    """The functions, lambdas and variables that an instantiation has for its template parameters, in order of use."""
    found = []
    for use in (function.get_definition() or function).walk_preorder():
        # Clang shows a substituted parameter as a reference without a name.
        if use.kind != CursorKind.DECL_REF_EXPR or use.spelling:
            continue
        closure = use.type.get_canonical().get_declaration()
        if closure.spelling.startswith("(lambda"):
            argument = call_operator(closure)
        else:
            references = (part.referenced for part in descendants(use) if part.kind == CursorKind.DECL_REF_EXPR)
            argument = next((to for to in references if to is not None and to.kind in FUNCTIONS | VARIABLES), None)
            if argument is not None and argument.spelling == "__invoke":
                argument = call_operator(argument.semantic_parent)
        if argument is not None and argument not in found:
            found.append(argument)
            yield argument


# Names


def comment_after(declaration):
    end = declaration.extent.end
    comment = re.compile(rb"\s*/\*(.*?)\*/").match(file_bytes(end.file.name), end.offset)
    return comment[1].decode() if comment else ""


def comment_above(lines):
    found = takewhile(bool, (re.fullmatch(r"\s*///? ?(.*)", line) for line in reversed(lines)))
    return [comment[1] for comment in found][::-1]


def in_script_terms(text):
    return re.sub(r"\bnull\b", "nil", re.sub(r"\bNull\b", "Nil", text)).replace("::", ".")


def comment_of(declaration):
    """The lines above it and behind it. A comment on several declarations stands above the first of them."""
    start, end = declaration.extent.start, declaration.extent.end
    lines = file_bytes(start.file.name).decode().splitlines()
    before = lines[:start.line - 1]
    comment = comment_above(before)
    if not comment:
        group = list(takewhile(lambda line: line.strip() and not comment_above([line]), reversed(before)))
        shared = comment_above(before[:len(before) - len(group)])
        if shared and group and (re.match("These|Both", shared[0]) or f" {declaration.spelling}(" in group[-1]):
            comment = shared
    behind = re.search(r"\s// (?!NOLINT)(.*)", lines[end.line - 1][end.column - 1:])
    return [in_script_terms(line) for line in comment + ([behind[1]] if behind else [])]


def name_of(parameter):
    """Its own, or the comment that stands in for that of an unused one."""
    return parameter.spelling or comment_after(parameter)


def written_type(declaration):
    """The text of a declaration without its own parameters and its body."""
    bodies = children(declaration, {CursorKind.COMPOUND_STMT})
    start, end = declaration.extent.start, bodies[0].extent.start if bodies else declaration.extent.end
    own = list(declaration.get_arguments()) if declaration.kind in FUNCTIONS else []
    if not own:
        return text_between(start, end)
    return text_between(start, own[0].extent.start) + text_between(own[-1].extent.end, end).partition(")")[2]


def inner_names(declarations, count):
    """The parts of the callback or tuple that one of the declarations has for its type, as (name, declarations).

    They are named in a function type, Delegate<void(int code)>, or by comments, Event<int /*code*/>; or in an alias.
    """
    for declaration in declarations:
        own = list(declaration.get_arguments()) if declaration.kind in FUNCTIONS else []
        parameters = [inner for inner in children(declaration, {CursorKind.PARM_DECL}) if inner not in own]
        if len(parameters) == count and any(map(name_of, parameters)):
            return [(name_of(parameter), [parameter]) for parameter in parameters]
        comments = re.findall(r"/\*(\w+)\*/", written_type(declaration))
        if len(comments) == count:
            return [(comment, []) for comment in comments]
        aliases = [use.referenced for use in children(declaration, {CursorKind.TYPE_REF})]
        parts = inner_names([alias for alias in aliases if alias.kind in ALIASES], count)
        if any(name for name, _ in parts):
            return parts
    return [("", [])] * count


# Types


def bare(cpp_type):
    cpp_type = cpp_type.get_canonical()
    return cpp_type.get_pointee() if cpp_type.kind in (TypeKind.LVALUEREFERENCE, TypeKind.RVALUEREFERENCE) else cpp_type


def class_name(cpp_type):
    return bare(cpp_type).spelling.removeprefix("const ")


def template_name(cpp_type):
    return class_name(cpp_type).partition("<")[0]


def type_arguments(cpp_type):
    cpp_type = bare(cpp_type)
    return [cpp_type.get_template_argument_type(i) for i in range(cpp_type.get_num_template_arguments())]


def is_writable_reference(cpp_type):
    return cpp_type.get_canonical().kind == TypeKind.LVALUEREFERENCE and not bare(cpp_type).is_const_qualified()


def shares_itself(declaration):
    return declaration.spelling == "enable_shared_from_this" or any(
        shares_itself(base.type.get_canonical().get_declaration())
        for base in children(declaration, {CursorKind.CXX_BASE_SPECIFIER}))


def slots(cpp_types, declarations):
    names = inner_names(declarations, len(cpp_types))
    return [slot(name, cpp_type, inner) for cpp_type, (name, inner) in zip(cpp_types, names)]


def slot(name, cpp_type, declarations):
    return {"name": name, "type": script_type(cpp_type, declarations)}


def callable_type(declarations):
    """A Callable has no signature in C++, so a comment gives it: step /*function(frame: integer) -> any*/."""

    def written_slots(text):
        return [{"name": name, "type": {"name": written, "optional": bool(mark)}}
                for name, written, mark in re.findall(r"(?:(\w+): )?(\w+)(\??)", text or "")]

    for declaration in declarations:
        if found := re.fullmatch(r"function\((.*)\)(?: -> (.*))?", comment_after(declaration)):
            return {"name": "function", "called": True, "parts": written_slots(found[1]),
                    "results": written_slots(found[2])}
    return {"name": "function"}


def script_type(cpp_type, declarations):
    """A DeclaredType. `declarations` are those in which the parts of a callback may be named."""
    cpp_type = bare(cpp_type)
    template, arguments = template_name(cpp_type), type_arguments(cpp_type)
    if cpp_type.kind == TypeKind.POINTER:
        if class_name(cpp_type.get_pointee()) == "char":
            return {"name": "string"}
        return script_type(cpp_type.get_pointee(), declarations) | {"by_value": False}
    if cpp_type.kind == TypeKind.BOOL:
        return {"name": "boolean"}
    if cpp_type.kind in (TypeKind.FLOAT, TypeKind.DOUBLE):
        return {"name": "number"}
    if cpp_type.kind == TypeKind.ENUM:
        return {"name": class_name(cpp_type)}
    if cpp_type.kind != TypeKind.RECORD:
        return {"name": "integer"}
    if template in BASIC_CLASSES:
        return {"name": BASIC_CLASSES[template]}
    if template == "std::optional":
        return script_type(arguments[0], declarations) | {"optional": True}
    if template in HOLDERS:
        return script_type(arguments[0], declarations) | {"by_value": False}
    if template == "std::vector":
        return {"name": "List", "parts": [slot("", arguments[0], declarations)], "by_value": True}
    if template in MAPS:
        return {"name": "Map", "parts": [slot("", part, declarations) for part in arguments[:2]], "by_value": True}
    if template == "Engine::Event":
        return {"name": "Event", "called": True, "parts": slots(arguments, declarations)}
    if template == "Engine::Delegate":
        return {"name": "function", "called": True, "parts": slots(list(arguments[0].argument_types()), declarations),
                "results": results(arguments[0].get_result(), [])}
    if template == "Engine::Callable":
        return callable_type(declarations)
    return {"name": class_name(cpp_type), "by_value": True, "shares_itself": shares_itself(cpp_type.get_declaration())}


def results(cpp_type, declarations):
    if cpp_type.get_canonical().kind == TypeKind.VOID:
        return []
    if template_name(cpp_type) in TUPLES:
        return slots(type_arguments(cpp_type), declarations)
    return [slot("", cpp_type, declarations)]


# Members


def signature(parameters, result, declarations):
    """`parameters` are (declaration, type). Which of the references are out parameters is for the reader to say."""
    return {
        "parameters": [
            slot(name_of(parameter), cpp_type, [parameter]) | {"writable": is_writable_reference(cpp_type)}
            for parameter, cpp_type in parameters
        ],
        "results": results(result, declarations) if result else [],
    }


def is_pack(parameter):
    return "..." in text_between(parameter.extent.start, parameter.extent.end)


@dataclass
class Call:
    """The call of a helper, through which the builder is reached."""

    cursor: Cursor = None
    texts: dict = None  # What is known of its arguments, by the hashes of the parameters.

    def written_callee(self):
        callee = next(self.cursor.get_children())
        while callee.kind == CursorKind.UNEXPOSED_EXPR:
            callee = next(callee.get_children())
        return callee

    def written_parameters(self):
        """Those of a function type among the template arguments: Add<void(int code)>()."""
        return children(self.written_callee(), {CursorKind.PARM_DECL})

    def written_names(self):
        """The first text in each template argument after the object: list.Add<Op{"Login"}, Op{"Logout"}>()."""
        for argument in islice(self.written_callee().get_children(), 1, None):
            texts = (part for part in descendants(argument) if part.kind == CursorKind.STRING_LITERAL)
            yield from (known_text(text, self) for text in islice(texts, 1))


def function_signature(function, has_self, call):
    own = list(function.get_arguments())[has_self:]
    names = [parameter for parameter in own if not is_pack(parameter)]
    if len(names) < len(own):
        # A pack is only handed on. Its names are those of the function that gets it, or of a signature given with it.
        target = next(template_arguments(function), None)
        names += target.get_arguments() if target is not None else call.written_parameters()
    return signature(zip(names, (parameter.type for parameter in own)), function.result_type, [function])


def constructors(definition):
    """The parameters of each, inherited ones too."""
    definition = conf.lib.clang_getSpecializedCursorTemplate(definition) or definition
    for constructor in children(definition, {CursorKind.CONSTRUCTOR}):
        yield children(constructor, {CursorKind.PARM_DECL})
    if children(definition, {CursorKind.USING_DECLARATION}):
        for base in children(definition, {CursorKind.CXX_BASE_SPECIFIER}):
            yield from constructors(base.type.get_canonical().get_declaration())


def constructor_signature(owner, function):
    """Constructor<Args...>() names no function: it calls a constructor of the class, or else fills its fields."""
    wanted = [parameter.type for parameter in function.get_arguments()]
    definition = owner.get_declaration()
    choices = list(constructors(definition)) or [children(definition, {CursorKind.FIELD_DECL})]
    choices = [choice for choice in choices if len(choice) >= len(wanted)]

    def misfit(choice):
        differing = sum(script_type(a.type, [])["name"] != script_type(b, [])["name"] for a, b in zip(choice, wanted))
        return differing, len(choice)

    return signature(zip(min(choices, key=misfit, default=[]), wanted), None, [])


def field_type(accessors):
    """Of a variable, or of a getter with perhaps a setter."""
    first = accessors[0]
    if first.kind in VARIABLES:
        return script_type(first.type, [first]), not first.type.is_const_qualified()
    declarations = [first] + [parameter for setter in accessors[1:] for parameter in setter.get_arguments()]
    return script_type(first.result_type, declarations), is_writable_reference(first.result_type)


def builder_class(function):
    """The T of a member of ClassBuilder<T>; None for any other function."""
    parent = function.semantic_parent
    return type_arguments(parent.type)[0] if parent.spelling == "ClassBuilder" else None


def known_text(expression, call):
    """The text that an expression comes to, or for a builder the name of its class. None if it is computed."""
    if expression.kind == CursorKind.STRING_LITERAL:
        return json.loads(expression.spelling)
    if expression.kind == CursorKind.DECL_REF_EXPR and expression.spelling:
        variable = expression.referenced
        if variable.kind == CursorKind.PARM_DECL:
            return call.texts.get(variable.hash)
        expression = variable
    if expression.kind == CursorKind.CALL_EXPR and expression.spelling in ("StaticClass", "Define", "QueryName"):
        return known_text(next(expression.get_arguments()), call)
    if expression.kind in COMPUTED or expression.spelling.startswith("operator+"):
        return None
    inner = next((child for child in expression.get_children() if child.kind.is_expression()), None)
    return known_text(inner, call) if inner is not None else None


def described_member(cursor, call):
    """What a call of the builder describes. None if it describes nothing, or nothing that can be read."""
    callee, how = cursor.referenced, cursor.spelling
    owner = builder_class(callee)
    if how not in ("Method", "Static", "Factory", "Field", "Property", "StaticProperty", "Event"):
        return None
    bound = list(islice(template_arguments(callee), 2 if how.endswith("Property") else 1))
    if not bound:
        return None
    function = bound[0]
    member = {
        "owner": known_text(cursor, call) if class_name(owner) == "Engine::NoInstances" else class_name(owner),
        "name": "" if how == "Factory" else known_text(next(cursor.get_arguments()), call),
        "place": place(function),
        "comment": list(dict.fromkeys(line for accessor in bound for line in comment_of(accessor))),
    }
    if how == "Event":
        listener = list(function.get_arguments())[-1]
        return member | {"type": script_type(listener.type, [listener]) | {"name": "Event"}, "lent": True}
    if how not in ("Method", "Static", "Factory"):
        return member | dict(zip(("type", "lent"), field_type(bound)))
    if builder_class(function) is not None:
        return member | constructor_signature(owner, function) | {"place": place(owner.get_declaration())}
    is_member = function.kind == CursorKind.CXX_METHOD and not function.is_static_method() and (
        not function.semantic_parent.spelling.startswith("(lambda"))
    return member | function_signature(function, how == "Method" and not is_member, call)


def method_by_hand(cursor, call):
    """A helper that makes an Overload itself has the signature as its first template argument."""
    declared = call.cursor.referenced.get_template_argument_type(0).get_canonical()
    name = known_text(next(cursor.get_arguments()), call)
    member = {"owner": known_text(cursor, call), "name": name, "place": place(call.cursor)}
    return member | signature(zip(call.written_parameters(), declared.argument_types()), declared.get_result(), [])


def members_in(function, call, callers=()):
    for cursor in descendants(function):
        callee = cursor.referenced if cursor.kind == CursorKind.CALL_EXPR else None
        if callee is None or callee.kind not in FUNCTIONS or callee.location.is_in_system_header:
            continue
        if builder_class(callee) is not None and cursor.spelling not in ("Constructor", "Indexer"):
            if member := described_member(cursor, call):
                names = list(call.written_names()) if member["name"] is None and call.cursor is not None else []
                yield from (member | {"name": name} for name in names or [member["name"]])
        elif cursor.spelling == "DescribeLater":
            later = next(next(cursor.get_arguments()).get_children()).referenced.get_definition()
            yield from members_in(later, Call(cursor, {next(later.get_arguments()).hash: known_text(cursor, call)}))
        elif cursor.spelling == "AddMethod":
            yield method_by_hand(cursor, call)
        elif callee.semantic_parent.spelling != "TypeRegistry":
            helper = callee.get_definition()
            if helper is not None and helper not in callers:
                # The arguments of an operator begin with its object.
                arguments = zip(reversed(list(helper.get_arguments())), reversed(list(cursor.get_arguments())))
                texts = {parameter.hash: known_text(argument, call) for parameter, argument in arguments}
                yield from members_in(helper, Call(cursor, texts), (*callers, helper))


def describing_functions(scope, source):
    """Those that take the registry, and nothing else."""
    for cursor in scope.get_children():
        if cursor.location.file is None or cursor.location.file.name != source:
            continue
        if cursor.kind == CursorKind.NAMESPACE:
            yield from describing_functions(cursor, source)
        elif cursor.kind in FUNCTIONS and cursor.is_definition():
            taken = [parameter.type.get_canonical().spelling for parameter in cursor.get_arguments()]
            if taken == ["Engine::TypeRegistry &"]:
                yield cursor


def read_source(command):
    flags = [flag for flag in shlex.split(command["command"])[1:] if flag != command["file"]]
    unit = Index.create().parse(command["file"], flags + ["-w"])
    errors = [str(problem) for problem in unit.diagnostics if problem.severity >= Diagnostic.Error]
    if errors:
        raise RuntimeError("\n".join(errors))
    functions = describing_functions(unit.cursor, command["file"])
    return [member for function in functions for member in members_in(function, Call(texts={}))]


def main():
    parser = argparse.ArgumentParser(description=__doc__)
    parser.add_argument("commands", type=Path, help="the compile_commands.json of a build whose code is generated")
    parser.add_argument("output", type=Path)
    parser.add_argument("sources", type=Path, nargs="+", help="the files that describe types, or folders above them")
    parser.add_argument("--jobs", type=int)
    options = parser.parse_args()

    def describes_types(source):
        return (any(source.is_relative_to(path.resolve()) for path in options.sources) and source.exists() and
                b"TypeRegistry" in source.read_bytes())

    commands = [command for command in json.loads(options.commands.read_text())
                if describes_types(Path(command["file"]).resolve())]
    with ProcessPoolExecutor(options.jobs) as pool:
        members = {json.dumps(member) for found in pool.map(read_source, commands) for member in found}
    options.output.write_text("[\n" + ",\n".join(sorted(members)) + "\n]\n")


sys.setrecursionlimit(10_000)  # A chain of builder calls is as deep as it is long.

if __name__ == "__main__":
    main()
