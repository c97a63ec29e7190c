# How a folder of FlatBuffers schemas becomes a library.

find_program(FLATC flatc REQUIRED)

# lumo_schema_library(arguments of lumo_library...)
#
# flatc parses each x.fbs of the folder into a binary schema, from which lumo-codegen writes x.h and x_accessors.h, and
# for the whole folder catalog.{h,cpp} and types.{h,cpp}. They are included as if they stood beside the schemas.
function(lumo_schema_library)
  lumo_folder_name(library)
  set(root ${PROJECT_SOURCE_DIR}/src)
  file(RELATIVE_PATH folder ${root} ${CMAKE_CURRENT_SOURCE_DIR})
  set(out ${PROJECT_BINARY_DIR}/generated/${folder})

  file(GLOB schemas CONFIGURE_DEPENDS *.fbs)
  # A schema may include those of a neighbouring folder.
  file(GLOB includable CONFIGURE_DEPENDS ../*/*.fbs)
  set(binary_schemas)
  set(outputs ${out}/catalog.h ${out}/catalog.cpp ${out}/types.h ${out}/types.cpp)
  foreach(schema IN LISTS schemas)
    get_filename_component(stem ${schema} NAME_WE)
    list(APPEND binary_schemas ${CMAKE_CURRENT_BINARY_DIR}/${stem}.bfbs)
    list(APPEND outputs ${out}/${stem}.h ${out}/${stem}_accessors.h)
  endforeach()

  # flatc's warnings are about field names that are not in snake_case, which the scripts rely on.
  add_custom_command(OUTPUT ${outputs}
    COMMAND ${FLATC} --binary --schema --bfbs-comments --bfbs-filenames ${root} --no-warnings -I ${root}
            -o ${CMAKE_CURRENT_BINARY_DIR} ${schemas}
    COMMAND lumo-codegen --folder ${folder} --out ${out} ${binary_schemas}
    DEPENDS lumo-codegen ${includable}
    COMMENT "Generating the tables of ${folder}"
    VERBATIM)
  lumo_library(${ARGN} SOURCES ${outputs})
  target_include_directories(${library} PUBLIC ${PROJECT_BINARY_DIR}/generated)
endfunction()
