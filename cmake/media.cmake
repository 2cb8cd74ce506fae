# A camera for the tests
add_library(capture_stand_in SHARED tests/media/stand_ins/avicap32.cpp tests/media/stand_ins/avicap32.def)
set_target_properties(capture_stand_in PROPERTIES PREFIX "" OUTPUT_NAME avicap32
    RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/stand_ins)
target_include_directories(capture_stand_in PRIVATE tests)
target_link_libraries(capture_stand_in PRIVATE project_options)
target_link_options(capture_stand_in PRIVATE -Wl,--enable-stdcall-fixup)
add_dependencies(media_test capture_stand_in)
