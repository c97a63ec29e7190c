# How a folder becomes a library, and a folder of tests a test program.

function(lumo_add_folders)
  foreach(folder IN LISTS ARGN)
    add_subdirectory(${folder})
  endforeach()
endfunction()

# The name of the current folder's target: src/platform/base gives platform_base.
function(lumo_folder_name out)
  file(RELATIVE_PATH path ${PROJECT_SOURCE_DIR} ${CMAKE_CURRENT_SOURCE_DIR})
  string(REGEX REPLACE "^(src|tests)/" "" path ${path})
  string(REPLACE "/" "_" path ${path})
  set(${out} ${path} PARENT_SCOPE)
endfunction()

# lumo_library([PUBLIC target...] [PRIVATE target...] [SOURCES generated...])
#
# Makes one library, named for the folder, of every source file below it but main.cpp and *_module.cpp. Only targets
# that already exist may be linked, which keeps the layers free of cycles.
function(lumo_library)
  cmake_parse_arguments(PARSE_ARGV 0 arg "" "" "PUBLIC;PRIVATE;SOURCES")
  lumo_folder_name(name)
  foreach(dependency IN LISTS arg_PUBLIC arg_PRIVATE)
    if(NOT TARGET ${dependency})
      message(FATAL_ERROR "${name} links ${dependency}, which is not in a layer below it")
    endif()
  endforeach()
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS *.cpp)
  list(FILTER sources EXCLUDE REGEX "(/main|_module)\\.cpp$")
  add_library(${name} STATIC ${sources} ${arg_SOURCES})
  target_include_directories(${name} PUBLIC ${PROJECT_SOURCE_DIR}/src ${PROJECT_SOURCE_DIR})
  target_link_libraries(${name} PUBLIC ${arg_PUBLIC} PRIVATE ${arg_PRIVATE})
endfunction()

# lumo_program(name): links the folder's main.cpp with the folder's library.
function(lumo_program name)
  lumo_folder_name(library)
  add_executable(${name} main.cpp)
  target_link_libraries(${name} PRIVATE ${library} CLI11::CLI11)
endfunction()

# lumo_module(name source library...)
#
# Makes name.so beside the programs, for the folder's library to load on first use (platform/vendor/module.h).
function(lumo_module name source)
  lumo_folder_name(library)
  add_library(${name} MODULE ${source})
  set_target_properties(${name} PROPERTIES PREFIX "" LIBRARY_OUTPUT_DIRECTORY ${CMAKE_RUNTIME_OUTPUT_DIRECTORY})
  target_include_directories(${name} PRIVATE ${PROJECT_SOURCE_DIR}/src)
  target_link_libraries(${name} PRIVATE ${ARGN})
  add_dependencies(${library} ${name})
endfunction()

# lumo_tests([THREADS] [LINK target...] [NEEDS program...])
#
# Makes the program test_<folder> of the sources in this folder of tests/, linked with the library that it mirrors.
# THREADS also runs its *_threads_test.cpp files under the thread sanitizer.
function(lumo_tests)
  cmake_parse_arguments(PARSE_ARGV 0 arg "THREADS" "" "LINK;NEEDS")
  lumo_folder_name(library)
  set(name test_${library})
  file(GLOB sources CONFIGURE_DEPENDS *.cpp)
  if(LUMO_SANITIZERS STREQUAL "thread")
    if(NOT arg_THREADS)
      return()
    endif()
    list(FILTER sources INCLUDE REGEX "_threads_test\\.cpp$")
  endif()
  add_executable(${name} ${sources})
  target_link_libraries(${name} PRIVATE $<TARGET_NAME_IF_EXISTS:${library}> ${arg_LINK} test_support)
  if(arg_NEEDS)
    add_dependencies(${name} ${arg_NEEDS})
  endif()
  add_dependencies(all_tests ${name})
  # Not brief: when a program hangs, its last line names the test.
  add_test(NAME ${library} COMMAND ${name})
  set_tests_properties(${library} PROPERTIES TIMEOUT 900)
  if(CMAKE_CROSSCOMPILING)
    # Mesa's compiling rasteriser draws some triangles wrongly under the emulator; its plain one does not.
    list(JOIN CMAKE_CROSSCOMPILING_EMULATOR "|" emulator)
    set_tests_properties(${library} PROPERTIES TIMEOUT 3600
      ENVIRONMENT "LUMO_EMULATOR=${emulator};GALLIUM_DRIVER=softpipe")
  endif()
endfunction()
