# The installer and the uninstaller. They share the dialogs of the main program, whose texts come along: those have the
# numbers from 1000 on, the small programs' own the lower ones.
set(shared_texts ${CMAKE_BINARY_DIR}/generated/strings_shared)
add_custom_command(OUTPUT ${shared_texts}.rc
    COMMAND ${Python3_EXECUTABLE} ${CMAKE_SOURCE_DIR}/tools/make_strings.py ${CMAKE_SOURCE_DIR}/data/strings-main.tsv
        ${shared_texts}.rc ${shared_texts}.h txt 1000
    DEPENDS ${CMAKE_SOURCE_DIR}/data/strings-main.tsv ${CMAKE_SOURCE_DIR}/tools/make_strings.py)

file(READ ${CMAKE_SOURCE_DIR}/resources/program.manifest manifest)  # both write into the Windows folder
string(REPLACE asInvoker requireAdministrator manifest "${manifest}")
file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/generated/administrator.manifest CONTENT "${manifest}" @ONLY)

foreach(part setup dismantler)
    add_string_table(${part} ${part}_txt)
    add_pictures(${part})
    file(GLOB resource_files CONFIGURE_DEPENDS resources/${part}/*.rc)
    add_resources(${part}_resources ${resource_files} ${CMAKE_BINARY_DIR}/generated/strings_${part}.rc
        ${CMAKE_BINARY_DIR}/generated/pictures_${part}.rc ${shared_texts}.rc)
endforeach()

file(GLOB setup_sources CONFIGURE_DEPENDS src/setup/*.cpp)
list(FILTER setup_sources EXCLUDE REGEX "_main\\.cpp$")
add_library(setup STATIC ${setup_sources})
add_dependencies(setup strings_setup strings_dismantler)
target_link_libraries(setup PUBLIC program)

add_executable(Setup WIN32 src/setup/setup_main.cpp)
target_link_libraries(Setup setup setup_resources)
add_executable(Dismantler WIN32 src/setup/dismantler_main.cpp)
target_link_libraries(Dismantler setup dismantler_resources)

# What a set-up medium has beside the program folder, which becomes its "EXE"
install(TARGETS Setup RUNTIME DESTINATION . COMPONENT medium EXCLUDE_FROM_ALL)
install(TARGETS Dismantler RUNTIME DESTINATION EXE COMPONENT medium EXCLUDE_FROM_ALL)
install(FILES resources/setup/SETUP.INI DESTINATION . COMPONENT medium EXCLUDE_FROM_ALL)

foreach(part setup dismantler)
    file(GLOB part_tests CONFIGURE_DEPENDS tests/${part}/*.cpp)
    add_windows_test(${part}_test ${part_tests} tests/ui/dialog_templates_test.cpp)
    target_link_libraries(${part}_test setup ${part}_resources)
endforeach()
