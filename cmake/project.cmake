# Our own code: Windows-1252 texts from UTF-8 sources, every warning an error, faults caught in test builds
add_library(project_options INTERFACE)
target_include_directories(project_options INTERFACE ${CMAKE_SOURCE_DIR}/src ${CMAKE_BINARY_DIR}/generated)
target_compile_definitions(project_options INTERFACE
    WINVER=0x0501 _WIN32_WINNT=0x0501 _WIN32_IE=0x0600 STRICT
    _IMMINTRIN_H_INCLUDED _FMA4INTRIN_H_INCLUDED _XOPMMINTRIN_H_INCLUDED)  # the last three halve the time of <windows.h>
target_compile_options(project_options INTERFACE
    $<$<COMPILE_LANGUAGE:CXX>:-fexec-charset=CP1252 -Wall -Wextra -Werror -Wno-unused-parameter -Wno-cast-function-type
        -Wno-restrict -Wno-maybe-uninitialized>  # GCC 12 reports both of std::string where nothing is wrong
    $<$<AND:$<CONFIG:Debug>,$<COMPILE_LANGUAGE:CXX>>:-gdwarf-4 -g1 -fsanitize=undefined -fsanitize-undefined-trap-on-error
        -fstack-protector-strong -D_GLIBCXX_ASSERTIONS>)
target_link_options(project_options INTERFACE $<$<CONFIG:Debug>:-fstack-protector-strong>)
target_link_libraries(project_options INTERFACE
    comctl32 comdlg32 gdi32 gdiplus msimg32 odbc32 ole32 oleaut32 shell32 shlwapi uuid version vfw32 winmm winspool)

# data/strings-NAME.tsv becomes a string table and <strings_NAME.h> with the names of its texts
function(add_string_table name namespace)
    set(table ${CMAKE_SOURCE_DIR}/data/strings-${name}.tsv)
    set(out ${CMAKE_BINARY_DIR}/generated/strings_${name})
    add_custom_command(OUTPUT ${out}.rc ${out}.h
        COMMAND ${CMAKE_COMMAND} -E make_directory ${CMAKE_BINARY_DIR}/generated
        COMMAND ${Python3_EXECUTABLE} ${CMAKE_SOURCE_DIR}/tools/make_strings.py ${table} ${out}.rc ${out}.h ${namespace}
        DEPENDS ${table} ${CMAKE_SOURCE_DIR}/tools/make_strings.py)
    add_custom_target(strings_${name} DEPENDS ${out}.rc ${out}.h)
endfunction()

# The numbers of data/NAME.tsv, without its first line and column, as the rows of an array: <NAME.inc>
function(add_number_table name)
    set(table ${CMAKE_SOURCE_DIR}/data/${name}.tsv)
    file(STRINGS ${table} rows REGEX "^[0-9]")
    list(TRANSFORM rows REPLACE "^[0-9]+\t(.*)$" "{\\1}")
    list(TRANSFORM rows REPLACE "\t" ", ")
    list(JOIN rows ",\n" rows)
    file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/generated/${name}.inc CONTENT "${rows}\n")
    set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${table})
endfunction()

# data/NAME.tsv becomes <FOLDER/command_numbers.h>, <FOLDER/command_looks.inc> and the strips of their pictures
function(add_commands name folder prefix)
    set(table ${CMAKE_SOURCE_DIR}/data/${name}.tsv)
    set(out ${CMAKE_BINARY_DIR}/generated)
    set(made ${out}/${folder}/command_numbers.h ${out}/${folder}/command_looks.inc ${out}/pictures-${name}.tsv)
    add_custom_command(OUTPUT ${made}
        COMMAND ${Python3_EXECUTABLE} ${CMAKE_SOURCE_DIR}/tools/make_commands.py ${table} ${prefix} ${made}
        DEPENDS ${table} ${CMAKE_SOURCE_DIR}/tools/make_commands.py)
    add_custom_target(${name} DEPENDS ${made})
    add_pictures(${name} ${out})
endfunction()

# pictures-NAME.tsv in data/ or the folder given becomes bitmaps, icons and cursors, listed in pictures_NAME.rc
function(add_pictures name)
    set(table ${CMAKE_SOURCE_DIR}/data/pictures-${name}.tsv)
    if(ARGN)
        set(table ${ARGN}/pictures-${name}.tsv)
    endif()
    set(svgs ${CMAKE_SOURCE_DIR}/resources/svg)
    set(out ${CMAKE_BINARY_DIR}/generated/pictures_${name})
    file(GLOB icons CONFIGURE_DEPENDS ${svgs}/*.svg)
    add_custom_command(OUTPUT ${out}.rc
        COMMAND ${Python3_EXECUTABLE} ${CMAKE_SOURCE_DIR}/tools/make_pictures.py ${table} ${svgs} ${out} ${out}.rc
        DEPENDS ${table} ${icons} ${CMAKE_SOURCE_DIR}/tools/make_pictures.py)
endfunction()

# One resource object of all .rc files given: dialogs, menus and texts of a module belong together
function(add_resources target)
    set(all ${CMAKE_BINARY_DIR}/generated/${target}.rc)
    set(text "#include <windows.h>\n#include <commctrl.h>\n")
    foreach(file ${ARGN})
        string(APPEND text "#include \"${file}\"\n")
    endforeach()
    file(CONFIGURE OUTPUT ${all} CONTENT "${text}" @ONLY)
    add_library(${target} OBJECT ${all})
    target_include_directories(${target} PRIVATE ${CMAKE_SOURCE_DIR}/resources ${CMAKE_BINARY_DIR}/generated)
    file(GLOB included CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/resources/*.rc ${CMAKE_SOURCE_DIR}/src/*/controls.h
        ${CMAKE_SOURCE_DIR}/src/support/version.h)
    set_source_files_properties(${all} PROPERTIES OBJECT_DEPENDS "${ARGN};${included}")
endfunction()

# A test program. It runs in parts of some 20 tests, side by side.
function(add_windows_test name)
    add_executable(${name} ${ARGN} ${CMAKE_SOURCE_DIR}/tests/crash.cpp ${CMAKE_SOURCE_DIR}/tests/freed_memory.cpp)
    target_include_directories(${name} PRIVATE ${CMAKE_SOURCE_DIR}/tests)
    target_link_libraries(${name} GTest::gtest_main project_options)
    set(tests)
    foreach(source ${ARGN})
        file(STRINGS ${source} found REGEX "^TEST")
        list(APPEND tests ${found})
    endforeach()
    list(LENGTH tests parts)
    math(EXPR parts "${parts} / 20 + 1")
    foreach(part RANGE 1 ${parts})
        add_test(NAME ${name}-${part}
            COMMAND ${Python3_EXECUTABLE} ${CMAKE_SOURCE_DIR}/tools/run_tests.py $<TARGET_FILE:${name}> ${part} ${parts})
    endforeach()
endfunction()
