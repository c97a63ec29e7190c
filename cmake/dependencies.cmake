# Libraries that several folders use. One that a single folder needs is looked up in that folder.

find_package(Threads REQUIRED)
find_package(PkgConfig REQUIRED)
find_package(fmt REQUIRED)
find_package(nlohmann_json REQUIRED)
find_package(OpenSSL REQUIRED)
# Linked statically, which takes 3 ms off each start.
set(Protobuf_USE_STATIC_LIBS ON)
find_package(Protobuf REQUIRED)
find_package(CLI11 REQUIRED)
pkg_check_modules(Icu REQUIRED IMPORTED_TARGET icu-uc icu-i18n)
pkg_check_modules(Minizip REQUIRED IMPORTED_TARGET minizip)
pkg_check_modules(Httplib REQUIRED IMPORTED_TARGET cpp-httplib)
pkg_check_modules(Sdl REQUIRED IMPORTED_TARGET sdl2)
# The C++ build of Lua: with the C build a Lua error would skip destructors.
pkg_check_modules(Lua REQUIRED IMPORTED_TARGET lua5.4-c++)
# Linked statically: the binding makes many tiny calls into it, and each would otherwise jump through a table.
find_library(LUA_ARCHIVE liblua5.4-c++.a REQUIRED)
set_target_properties(PkgConfig::Lua PROPERTIES INTERFACE_LINK_LIBRARIES "${LUA_ARCHIVE};${CMAKE_DL_LIBS}")
