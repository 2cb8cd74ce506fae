# Libraries that are installed as source and built for Windows here
set(INSTALL_GTEST OFF)
add_subdirectory(/usr/src/googletest gtest EXCLUDE_FROM_ALL)

file(READ /usr/src/minizip/unzip.c unzip)  # Debian's text leaves decryption out
string(REPLACE "#define NOUNCRYPT" "" unzip "${unzip}")
file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/unzip.c CONTENT "${unzip}" @ONLY)
add_library(minizip STATIC ${CMAKE_BINARY_DIR}/unzip.c /usr/src/minizip/ioapi.c /usr/src/minizip/iowin32.c)
target_include_directories(minizip PUBLIC /usr/src/minizip)
target_compile_definitions(minizip PUBLIC USE_FILE32API)
target_compile_options(minizip PRIVATE -w)
target_link_libraries(minizip PUBLIC z)

file(GLOB openjpeg_sources /usr/src/openjpeg/*.c)
list(FILTER openjpeg_sources EXCLUDE REGEX "bench|generate|test|manager")  # tools and a server
file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/openjpeg/opj_config.h CONTENT "#define OPJ_HAVE_STDINT_H 1\n")
file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/openjpeg/opj_config_private.h
    CONTENT "#define OPJ_PACKAGE_VERSION \"\"\n#define OPJ_HAVE__ALIGNED_MALLOC\n#define MUTEX_win32\n")
add_library(openjpeg STATIC ${openjpeg_sources})
target_include_directories(openjpeg SYSTEM PUBLIC /usr/src/openjpeg ${CMAKE_BINARY_DIR}/openjpeg)
target_compile_definitions(openjpeg PUBLIC OPJ_STATIC)
target_compile_options(openjpeg PRIVATE -w -O2)

file(GLOB lcms_sources /usr/src/lcms2/*.c)
add_library(lcms2 STATIC ${lcms_sources})
target_include_directories(lcms2 SYSTEM PUBLIC /usr/src/lcms2)
target_compile_options(lcms2 PRIVATE -w -O2)
