// The two ways from a script's table to an event's JSON text. Both begin with "eventName", write the table's entries as
// the event's members, and make a nested table with the keys 1 to n an array. They differ in what they do otherwise:
//
//                                         tree                 streamed
//   a table that is met again             null, unless array   null only inside itself
//   {[1] = "a", [3] = "c"}                ["a",null,"c"]       {"1":"a","3":"c"}
//   {1, 2, n = 2} and {1, 2, foo = "x"}   objects              [1,2]
//   a member "eventName"                  replaces the name    is written a second time
//
// Tables that nest too deeply, or that make too long a text, are an ArgumentError.
#pragma once

#include <string>

#include "platform/reflect/table.h"

namespace Match3 {

// Each appends to `out`. There may be no parameters.
void WriteEventByTree(std::string& out, std::string_view name, const Engine::Table* parameters);
void WriteEventStreamed(std::string& out, std::string_view name, const Engine::Table* parameters);

}  // namespace Match3
