# The e-mail library
add_string_table(postvane mail_txt)
file(GLOB mail_sources CONFIGURE_DEPENDS src/mail/*.cpp)
add_library(mail OBJECT ${mail_sources})
target_compile_definitions(mail PUBLIC WIN32_LEAN_AND_MEAN)  # <windows.h> would bring the old sockets
add_dependencies(mail strings_postvane)
target_link_libraries(mail PUBLIC program ws2_32)

file(GLOB mail_resource_files CONFIGURE_DEPENDS resources/mail/*.rc)
add_resources(mail_resources ${mail_resource_files} ${CMAKE_BINARY_DIR}/generated/strings_postvane.rc)

add_library(Postvane SHARED src/mail/postvane.def)
set_target_properties(Postvane PROPERTIES PREFIX "" LINKER_LANGUAGE CXX)
target_link_libraries(Postvane PRIVATE mail mail_resources)

# ---- Tests
file(GLOB mail_tests CONFIGURE_DEPENDS tests/mail/*.cpp)
add_windows_test(mail_test ${mail_tests})
target_link_libraries(mail_test mail mail_resources)

add_library(mapi_stand_in SHARED tests/mail/stand_ins/mapi32.cpp tests/mail/stand_ins/mapi32.def)
set_target_properties(mapi_stand_in PROPERTIES PREFIX "" OUTPUT_NAME mapi32
    RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/stand_ins)
target_include_directories(mapi_stand_in PRIVATE tests)
target_link_libraries(mapi_stand_in PRIVATE project_options)
target_link_options(mapi_stand_in PRIVATE -Wl,--enable-stdcall-fixup)
add_dependencies(mail_test mapi_stand_in)
add_dependencies(files_test mapi_stand_in)

add_executable(mail_servers_test tests/mail/servers/servers_test.cpp tests/crash.cpp)
target_link_libraries(mail_servers_test mail mail_resources GTest::gtest_main)
add_dependencies(mail_servers_test Postvane)
add_test(NAME MailServers COMMAND ${Python3_EXECUTABLE} ${CMAKE_SOURCE_DIR}/tests/mail/servers/with_mail_servers.py
    ${CMAKE_SOURCE_DIR}/tools/winerun $<TARGET_FILE:mail_servers_test>)
set_tests_properties(MailServers PROPERTIES TIMEOUT 120)

add_executable(mime_parts tests/mail/interchange/mime_parts.cpp tests/crash.cpp)
target_link_libraries(mime_parts mail mail_resources)
add_test(NAME MailInterchange COMMAND ${Python3_EXECUTABLE}
    ${CMAKE_SOURCE_DIR}/tests/mail/interchange/interchange_test.py
    ${CMAKE_SOURCE_DIR}/tools/winerun $<TARGET_FILE:mime_parts>)
set_tests_properties(MailInterchange PROPERTIES TIMEOUT 120)
