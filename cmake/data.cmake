# The folder that users get: the program and its data files, ready to start from. `cmake --install` copies it.
set(program_folder ${CMAKE_BINARY_DIR}/program)
file(MAKE_DIRECTORY ${program_folder}/Ordner)  # where users keep their labels
set_target_properties(Quorvantel_Server PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${program_folder})
add_custom_command(TARGET Postvane POST_BUILD
    COMMAND ${CMAKE_COMMAND} -E copy_if_different $<TARGET_FILE:Postvane> ${program_folder})
install(TARGETS Quorvantel_Server Postvane RUNTIME DESTINATION .)

# A file of the program folder that a tool of ours makes from files and folders, most of them of the project
function(add_program_file name tool)
    set(command ${Python3_EXECUTABLE} ${CMAKE_SOURCE_DIR}/tools/${tool})
    foreach(input ${ARGN})
        cmake_path(ABSOLUTE_PATH input BASE_DIRECTORY ${CMAKE_SOURCE_DIR})
        list(APPEND command ${input})
        file(GLOB_RECURSE inside CONFIGURE_DEPENDS ${input}/*)
        list(APPEND inputs ${input} ${inside})
    endforeach()
    add_custom_command(OUTPUT ${program_folder}/${name} COMMAND ${command} ${program_folder}/${name}
        DEPENDS ${inputs} ${CMAKE_SOURCE_DIR}/tools/${tool} ${CMAKE_SOURCE_DIR}/tools/help_texts.py
            ${CMAKE_SOURCE_DIR}/tools/data_table.py ${CMAKE_SOURCE_DIR}/resources/main/menus.rc)
    set_property(GLOBAL APPEND PROPERTY program_files ${program_folder}/${name})
endfunction()

add_program_file(Quorvantel_Server.lib make_formats.py data/formats.tsv)
add_test(NAME MistakesInProductTablesEndTheBuild
    COMMAND ${Python3_EXECUTABLE} ${CMAKE_SOURCE_DIR}/tests/product_tables.py ${CMAKE_SOURCE_DIR})
add_program_file(Quorvantel.chm make_help.py help src)
add_test(NAME HelpKnowsPagesAndMenus COMMAND ${Python3_EXECUTABLE} ${CMAKE_SOURCE_DIR}/tools/check_help.py
    ${program_folder}/Quorvantel.chm ${CMAKE_SOURCE_DIR}/src ${CMAKE_SOURCE_DIR}/help
    ${CMAKE_SOURCE_DIR}/resources/main/menus.rc ${CMAKE_SOURCE_DIR}/resources/main/paint.rc)
add_program_file(aufruf.BMP make_backdrop.py resources/backdrops/start.svg)              # behind the start screen
add_program_file(Quorvantel_Server.bmp make_backdrop.py resources/backdrops/desk.svg)  # "Hintergrundgrafik anzeigen"
add_program_file(ppd_m.hl4 make_backdrop.py resources/backdrops/motif-card-lying.svg)  # below the labels of such cards
add_program_file(ppd_m.vl4 make_backdrop.py resources/backdrops/motif-card-upright.svg)

# Sample labels and templates with their pictures. The program's own writer makes them, so that needs Wine; 32-bit
# programs do not run everywhere.
if(CMAKE_SIZEOF_VOID_P EQUAL 8)
    foreach(tool make_samples print_label draw_label)
        add_executable(${tool} samples/${tool}.cpp)
        target_link_libraries(${tool} program program_resources)
    endforeach()
    file(GLOB_RECURSE samples RELATIVE ${CMAKE_SOURCE_DIR}/samples CONFIGURE_DEPENDS samples/*.txt samples/*.svg)
    foreach(sample ${samples})
        set(source ${CMAKE_SOURCE_DIR}/samples/${sample})
        cmake_path(REMOVE_EXTENSION sample LAST_ONLY)
        set(made ${program_folder}/${sample})
        if(source MATCHES "svg$")
            string(APPEND made .png)
            set(command rsvg-convert -w 284 ${source} -o ${made})  # 24 mm at 300 dots an inch
        else()
            set(command make_samples ${program_folder}/Quorvantel_Server.lib ${source} ${made})
        endif()
        cmake_path(GET made PARENT_PATH folder)
        file(MAKE_DIRECTORY ${folder})
        add_custom_command(OUTPUT ${made} COMMAND ${command} DEPENDS ${source} ${program_folder}/Quorvantel_Server.lib)
        set_property(GLOBAL APPEND PROPERTY program_files ${made})
    endforeach()

    # A picture of a sample, "label" or "sheet", at the head of a chapter of the manual
    function(add_manual_picture chapter sample shown)
        set(made ${CMAKE_BINARY_DIR}/manual/${chapter}.png)
        add_custom_command(OUTPUT ${made}
            COMMAND draw_label ${program_folder}/Quorvantel_Server.lib ${program_folder}/${sample} ${shown} ${made}
            DEPENDS ${program_folder}/${sample} ${ARGN})
        set_property(GLOBAL APPEND PROPERTY manual_pictures ${made})
    endfunction()
    file(MAKE_DIRECTORY ${CMAKE_BINARY_DIR}/manual)
    add_manual_picture(01-erste-schritte vorlagen/Demostart.dv1 label ${program_folder}/vorlagen/Demostart.png)
    add_manual_picture(02-formate vorlagen/Demostart.dv1 sheet ${program_folder}/vorlagen/Demostart.png)
    add_manual_picture(03-texte "vorlagen/Standard/85x54/Visitenkarte mittig.dv1" label)
    add_manual_picture(09-dateien vorlagen/quittung.dsx sheet)
endif()

get_property(manual_pictures GLOBAL PROPERTY manual_pictures)
add_program_file(s1.pdf make_manual.py help ${manual_pictures})

set(of_packages mingw-w64-common libz-mingw-w64 libopenjp2-7 liblcms2-2 unzip breeze-icon-theme)  # minizip decrypts like unzip
list(TRANSFORM of_packages REPLACE "(.+)" "/usr/share/doc/\\1/copyright")
add_program_file(Lizenzen.txt make_licences.py ${of_packages} /usr/share/common-licenses/LGPL-3
    /usr/share/common-licenses/GPL-3)

get_property(program_files GLOBAL PROPERTY program_files)
add_custom_target(program_data ALL DEPENDS ${program_files})
foreach(file ${program_files})
    cmake_path(GET file PARENT_PATH folder)
    cmake_path(RELATIVE_PATH folder BASE_DIRECTORY ${program_folder})
    install(FILES ${file} DESTINATION ${folder})
endforeach()
install(FILES resources/Liesmich.txt DESTINATION .)
# Opens by itself at start until the user switches that off. Not here, where Wine has no viewer for it.
install(FILES ${program_folder}/Quorvantel.chm DESTINATION . RENAME E1.chm)
install(DIRECTORY DESTINATION Ordner)
