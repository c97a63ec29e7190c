# lumo_protobuf(name)
#
# Makes the library `name` of every .proto file below the current folder. Paths count from that folder, in imports and
# in includes alike: rawdata/ItemConf.proto gives "rawdata/ItemConf.pb.h". Every schema is linked, used or not, so that
# messages can be found by name.
function(lumo_protobuf name)
  file(GLOB_RECURSE schemas CONFIGURE_DEPENDS RELATIVE ${CMAKE_CURRENT_SOURCE_DIR} *.proto)
  set(out ${CMAKE_CURRENT_BINARY_DIR}/${name})
  list(TRANSFORM schemas REPLACE "(.+)\\.proto$" "${out}/\\1.pb.cc" OUTPUT_VARIABLE sources)
  list(TRANSFORM schemas REPLACE "(.+)\\.proto$" "${out}/\\1.pb.h" OUTPUT_VARIABLE headers)
  file(MAKE_DIRECTORY ${out})
  add_custom_command(
    OUTPUT ${sources} ${headers}
    COMMAND protobuf::protoc --proto_path=. --cpp_out=${out} ${schemas}
    DEPENDS ${schemas} protobuf::protoc
    WORKING_DIRECTORY ${CMAKE_CURRENT_SOURCE_DIR}
    COMMENT "Generating ${name}"
    VERBATIM)

  add_library(${name}_code OBJECT ${sources})
  target_include_directories(${name}_code SYSTEM PUBLIC ${out})
  target_link_libraries(${name}_code PUBLIC protobuf::libprotobuf)
  # Generated code is slow to compile, and no more ours to check than the protobuf library that it calls. It gets the
  # release flags and nothing else in every preset, so that all presets and checkouts share one set of cached objects.
  set_property(TARGET ${name}_code PROPERTY COMPILE_OPTIONS "$<$<NOT:$<CONFIG:Release>>:-O2;-DNDEBUG>" -w)

  add_library(${name} INTERFACE)
  target_link_libraries(${name} INTERFACE ${name}_code $<TARGET_OBJECTS:${name}_code>)
endfunction()
