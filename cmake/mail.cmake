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

foreach(user Quorvantel_Server files_test app_test)
    if(TARGET ${user})
        target_link_libraries(${user} Postvane)
    endif()
endforeach()
