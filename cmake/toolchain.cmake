# The compiler and the flags that every target shares.

if(NOT CMAKE_CXX_COMPILER_ID STREQUAL "Clang" OR CMAKE_CXX_COMPILER_VERSION VERSION_LESS 19)
  message(FATAL_ERROR
    "Lumo Host needs clang++ 19 or later. Debian's g++ 12.2 miscompiles coroutines: a temporary in a co_await "
    "expression is freed twice. Use ./dev, or one of the presets.")
endif()

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_RUNTIME_OUTPUT_DIRECTORY ${PROJECT_BINARY_DIR}/bin)

# Floats must round the same on every processor, hence no contraction.
add_compile_options(-Wall -Wextra -Werror -Wno-missing-field-initializers -ffp-contract=off)
# Clang 19 reports a deprecated call inside libstdc++ 12's own std::stable_sort.
add_compile_options(-Wno-deprecated-declarations)
add_link_options(-fuse-ld=mold LINKER:--as-needed)

if(LUMO_SANITIZERS)
  add_compile_options(-fsanitize=${LUMO_SANITIZERS} -fno-sanitize-recover=all -fno-omit-frame-pointer
                      -gline-tables-only -fdebug-compilation-dir=. -D_GLIBCXX_ASSERTIONS)
  add_link_options(-fsanitize=${LUMO_SANITIZERS})
endif()

# Paths are hashed relative to the checkout, so that all checkouts share their objects.
find_program(CCACHE ccache)
if(CCACHE)
  set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_BASEDIR=${PROJECT_SOURCE_DIR} CCACHE_NOHASHDIR=1 ${CCACHE})
endif()
