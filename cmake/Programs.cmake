# A program is its main.cpp and the library `name`_windows. resources/ holds its icons, its desktop entry and
# the types of its documents; help/`name` holds its help pages.
function(add_program name)
    set(resources ${CMAKE_CURRENT_SOURCE_DIR}/resources)
    set(help ${PROJECT_SOURCE_DIR}/help/${name})
    set(data ${CMAKE_INSTALL_DATADIR})

    set(CMAKE_AUTOMOC OFF) # resources and main.cpp have nothing for it
    add_icons(${name}_windows ${resources}/icons)

    add_executable(${name} main.cpp)
    target_compile_definitions(${name} PRIVATE PROGRAM_VERSION="${PROJECT_VERSION}")
    target_link_libraries(${name} PRIVATE ${name}_windows)

    # The build tree has the places of an installation, so that the program finds its help there as well.
    file(MAKE_DIRECTORY ${PROJECT_BINARY_DIR}/share/${name})
    file(CREATE_LINK ${help} ${PROJECT_BINARY_DIR}/share/${name}/help SYMBOLIC)

    install(TARGETS ${name} RUNTIME DESTINATION ${CMAKE_INSTALL_BINDIR})
    install(FILES ${resources}/${name}.desktop DESTINATION ${data}/applications)
    install(FILES ${resources}/${name}.xml DESTINATION ${data}/mime/packages)
    install(FILES ${resources}/icons/${name}.svg DESTINATION ${data}/icons/hicolor/scalable/apps)
    install(DIRECTORY ${help}/ DESTINATION ${data}/${name}/help)

    # A package does this for itself; here the desktop is to see the program at once.
    install(CODE [[
        if(NOT DEFINED ENV{DESTDIR})
            set(data "${CMAKE_INSTALL_PREFIX}/share")
            execute_process(COMMAND update-mime-database ${data}/mime ERROR_QUIET)
            execute_process(COMMAND update-desktop-database ${data}/applications ERROR_QUIET)
            execute_process(COMMAND gtk-update-icon-cache -qtf ${data}/icons/hicolor ERROR_QUIET)
        endif()
    ]])
endfunction()
