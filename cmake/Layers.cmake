# Each layer is a static library of all files below its folders: a new file needs no entry anywhere.
# tools/check keeps includes from going up a layer.

# Headers that nearly every file reads. Precompiling them halves the time of a build.
set(CORE_HEADERS <algorithm> <functional> <map> <memory> <optional> <vector>
    <QDir> <QHash> <QMap> <QObject> <QRegularExpression> <QSet> <QStringList> <QTextDocument> <QVariant>)
set(WIDGET_HEADERS ${CORE_HEADERS} <QAction> <QApplication> <QBoxLayout> <QCheckBox> <QComboBox> <QDialog>
    <QGridLayout> <QKeyEvent> <QLabel> <QLineEdit> <QListView> <QPushButton> <QTextEdit>)

# Makes ui_NAME.h of each NAME.ui below the folders. CMake's AUTOUIC needs two builds to follow a change of a
# form in a sub-folder. A target of their own makes them: as sources of the layer they would wait, and all its
# files with them, until the layers below are linked.
function(add_forms target)
    set(headers ${CMAKE_CURRENT_BINARY_DIR}/${target}_forms)
    set(outputs)
    foreach(folder ${ARGN})
        file(GLOB_RECURSE forms CONFIGURE_DEPENDS ${folder}/*.ui)
        foreach(form ${forms})
            get_filename_component(name ${form} NAME_WE)
            add_custom_command(OUTPUT ${headers}/ui_${name}.h
                COMMAND Qt6::uic -o ${headers}/ui_${name}.h ${form} DEPENDS ${form} VERBATIM)
            list(APPEND outputs ${headers}/ui_${name}.h)
        endforeach()
    endforeach()
    add_custom_target(${target}_forms DEPENDS ${outputs})
    add_dependencies(${target} ${target}_forms)
    target_include_directories(${target} PRIVATE ${headers})
endfunction()

# WIDGETS says that the layer has windows.
function(add_layer name)
    cmake_parse_arguments(ARG "WIDGETS" "" "FOLDERS;LINKS" ${ARGN})
    if(NOT ARG_FOLDERS)
        set(ARG_FOLDERS .)
    endif()
    add_library(${name} STATIC)
    foreach(folder ${ARG_FOLDERS})
        file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${folder}/*.cpp ${folder}/*.h)
        target_sources(${name} PRIVATE ${sources})
    endforeach()
    add_forms(${name} ${ARG_FOLDERS})
    # moc runs again only when a file that it knows has changed, CMake's own scripts among them.
    # This one changes with the list of sources, and so tells it of a new file.
    get_target_property(sources ${name} SOURCES)
    file(CONFIGURE OUTPUT ${name}_sources.cmake CONTENT "# ${sources}\n" @ONLY)
    include(${CMAKE_CURRENT_BINARY_DIR}/${name}_sources.cmake)
    set_target_properties(${name} PROPERTIES LINKER_LANGUAGE CXX)
    target_include_directories(${name} PUBLIC ${PROJECT_SOURCE_DIR})
    target_link_libraries(${name} PUBLIC ${ARG_LINKS})
    if(CMAKE_UNITY_BUILD)
        # each batch of sources reads them once
    elseif(ARG_WIDGETS)
        target_precompile_headers(${name} PRIVATE ${WIDGET_HEADERS})
    else()
        target_precompile_headers(${name} PRIVATE ${CORE_HEADERS})
    endif()
endfunction()

# Every picture of `folder` is ":/icons/NAME.svg" in whatever links `target`.
function(add_icons target folder)
    set(CMAKE_AUTOMOC OFF)
    file(GLOB icons CONFIGURE_DEPENDS ${folder}/*.svg)
    qt_add_resources(${target} ${target}_icons PREFIX /icons BASE ${folder} FILES ${icons})
endfunction()

# Several small programs with the same flags share the precompiled headers of the first.
function(share_precompiled_headers targets)
    list(POP_FRONT targets first)
    if(first)
        target_precompile_headers(${first} PRIVATE ${ARGN})
    endif()
    foreach(target ${targets})
        target_precompile_headers(${target} REUSE_FROM ${first})
    endforeach()
endfunction()
