# The folder that users get: the program and its data files, ready to start from. `cmake --install` copies it.
set(program_folder ${CMAKE_BINARY_DIR}/program)
file(MAKE_DIRECTORY ${program_folder}/Ordner)  # where users keep their labels
set_target_properties(Quorvantel_Server PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${program_folder})

# A file of the program folder that a tool of ours makes from files and folders of the project
function(add_program_file name tool)
    set(command ${Python3_EXECUTABLE} ${CMAKE_SOURCE_DIR}/tools/${tool})
    foreach(input ${ARGN})
        list(APPEND command ${CMAKE_SOURCE_DIR}/${input})
        file(GLOB inside CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${input}/*.*)
        list(APPEND inputs ${CMAKE_SOURCE_DIR}/${input} ${inside})
    endforeach()
    add_custom_command(OUTPUT ${program_folder}/${name} COMMAND ${command} ${program_folder}/${name}
        DEPENDS ${inputs} ${CMAKE_SOURCE_DIR}/tools/${tool})
    set_property(GLOBAL APPEND PROPERTY program_files ${program_folder}/${name})
endfunction()

add_program_file(Quorvantel_Server.lib make_formats.py data/formats.tsv)
add_program_file(Quorvantel.chm make_help.py help src)

# The label that a fresh installation opens with. The program's own writer makes it, so that needs Wine; 32-bit programs
# do not run everywhere.
if(CMAKE_SIZEOF_VOID_P EQUAL 8)
    add_executable(demostart samples/demostart.cpp)
    target_link_libraries(demostart program program_resources)
    set(sample ${program_folder}/vorlagen/Demostart)
    add_custom_command(OUTPUT ${sample}.dv1 ${sample}.png
        COMMAND ${CMAKE_COMMAND} -E make_directory ${program_folder}/vorlagen
        COMMAND rsvg-convert -w 600 ${CMAKE_SOURCE_DIR}/samples/honey.svg -o ${sample}.png
        COMMAND demostart ${program_folder}/Quorvantel_Server.lib ${sample}.dv1
        DEPENDS ${program_folder}/Quorvantel_Server.lib samples/demostart.cpp samples/honey.svg)
    set_property(GLOBAL APPEND PROPERTY program_files ${sample}.dv1)
endif()

get_property(program_files GLOBAL PROPERTY program_files)
add_custom_target(program_data ALL DEPENDS ${program_files})
