# Each folder of the house is one library of the files that stand in it. A new file is picked up by
# itself; a folder sees only the layers that it names, so that a call upwards cannot link.

function(house_layer name)
    cmake_parse_arguments(ARG "" "" "FOLDERS;LINKS" ${ARGN})
    if(NOT ARG_FOLDERS)
        set(ARG_FOLDERS .)
    endif()
    set(sources)
    foreach(folder ${ARG_FOLDERS})
        file(GLOB_RECURSE found CONFIGURE_DEPENDS ${folder}/*.cpp ${folder}/*.h ${folder}/*.ui ${folder}/*.qrc)
        list(APPEND sources ${found})
    endforeach()
    add_library(${name} STATIC ${sources})
    set_target_properties(${name} PROPERTIES LINKER_LANGUAGE CXX)
    target_include_directories(${name} PUBLIC ${PROJECT_SOURCE_DIR})
    target_link_libraries(${name} PUBLIC ${ARG_LINKS})
endfunction()

# Every tst_*.cpp of a folder is a test program of its own, run without a display.
function(house_tests)
    cmake_parse_arguments(ARG "" "" "LINKS" ${ARGN})
    find_package(Qt6 REQUIRED COMPONENTS Test)
    file(GLOB_RECURSE tests CONFIGURE_DEPENDS tst_*.cpp)
    file(RELATIVE_PATH room ${PROJECT_SOURCE_DIR}/tests ${CMAKE_CURRENT_SOURCE_DIR})

    # Every machine tests alike and stays as it was: no display, printer or sound, and a home of their own,
    # since Qt remembers there what its file dialogs have seen.
    set(home ${PROJECT_BINARY_DIR}/home)
    file(MAKE_DIRECTORY ${home})
    set(environment QT_QPA_PLATFORM=offscreen LC_ALL=C.UTF-8 CUPS_SERVER=/nowhere PULSE_SERVER=unix:/nowhere
        HOME=${home} XDG_CONFIG_HOME=${home}/.config XDG_DATA_HOME=${home}/.local/share
        UBSAN_OPTIONS=halt_on_error=1:print_stacktrace=1 ASAN_OPTIONS=detect_leaks=0)

    string(REPLACE "/" "_" room ${room})
    foreach(source ${tests})
        get_filename_component(name ${source} NAME_WE)
        string(REPLACE "tst_" "${room}_" name ${name})
        add_executable(${name} ${source})
        target_link_libraries(${name} PRIVATE ${ARG_LINKS} Qt6::Test)
        target_compile_definitions(${name} PRIVATE TEST_DATA="${CMAKE_CURRENT_SOURCE_DIR}/data")
        add_test(NAME ${name} COMMAND ${name})
        set_tests_properties(${name} PROPERTIES TIMEOUT 300 ENVIRONMENT "${environment}")
    endforeach()
endfunction()
