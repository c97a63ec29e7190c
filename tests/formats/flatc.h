// flatc's own parser and JSON conversion over our .fbs files: the second opinion on every buffer.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include <nlohmann/json.hpp>

namespace Testing::Flatc {

using Json = nlohmann::json;

// Qualified, as in "gen.fbs.UserData". The functions below also take the short name.
std::vector<std::string> TableNames();

std::string ToBinary(std::string_view table, const Json& json);
// Holds exactly the fields that the buffer stores.
Json ToJson(std::string_view table, const std::string& bytes);

// Every field at every depth set to a value of its own, none of them a default; vectors have `vector_length` elements.
Json FullSample(std::string_view table, int vector_length);

}  // namespace Testing::Flatc
