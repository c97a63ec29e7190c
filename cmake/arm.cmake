# Cross-compiling for 32-bit ARM, the phones' processor, against the sysroot that tools/arm_sysroot.sh unpacks.
# The programs, the code generator among them, run under qemu.

set(CMAKE_SYSTEM_NAME Linux)
set(CMAKE_SYSTEM_PROCESSOR arm)
set(CMAKE_CXX_COMPILER_TARGET arm-linux-gnueabihf)
set(CMAKE_LIBRARY_ARCHITECTURE arm-linux-gnueabihf)
get_filename_component(CMAKE_SYSROOT ${CMAKE_CURRENT_LIST_DIR}/../build/arm-sysroot/root ABSOLUTE)
set(CMAKE_EXE_LINKER_FLAGS_INIT -fuse-ld=mold)
set(libraries lib/arm-linux-gnueabihf usr/lib/arm-linux-gnueabihf usr/lib/arm-linux-gnueabihf/pulseaudio)
list(TRANSFORM libraries PREPEND ${CMAKE_SYSROOT}/)
list(JOIN libraries ":" libraries)
set(CMAKE_CROSSCOMPILING_EMULATOR qemu-arm -L ${CMAKE_SYSROOT} -E LD_LIBRARY_PATH=${libraries})

set(CMAKE_FIND_ROOT_PATH_MODE_PROGRAM NEVER)
set(CMAKE_FIND_ROOT_PATH_MODE_LIBRARY ONLY)
set(CMAKE_FIND_ROOT_PATH_MODE_INCLUDE ONLY)
set(CMAKE_FIND_ROOT_PATH_MODE_PACKAGE ONLY)
set(ENV{PKG_CONFIG_SYSROOT_DIR} ${CMAKE_SYSROOT})
set(ENV{PKG_CONFIG_LIBDIR} ${CMAKE_SYSROOT}/usr/lib/arm-linux-gnueabihf/pkgconfig:${CMAKE_SYSROOT}/usr/share/pkgconfig)
