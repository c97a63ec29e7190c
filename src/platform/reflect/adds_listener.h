#pragma once

namespace Engine {

// An attribute of a method whose last parameter is a listener. Nil adds nothing, but is mostly a misspelt name, so a
// script that passes it gets a warning.
struct AddsListener {};

}  // namespace Engine
