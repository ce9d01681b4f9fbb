# A folder is a room: one library of the folder's name, made of all sources in it.

# Most of a build goes into reading Qt's headers. The common ones are read once, for all rooms
# together. Sources name what they use all the same; CMAKE_DISABLE_PRECOMPILE_HEADERS checks that.
file(CONFIGURE OUTPUT ${PROJECT_BINARY_DIR}/qtheaders.cpp CONTENT "")
add_library(qtheaders OBJECT EXCLUDE_FROM_ALL ${PROJECT_BINARY_DIR}/qtheaders.cpp)
target_link_libraries(qtheaders PRIVATE Qt6::Widgets)
target_precompile_headers(qtheaders PRIVATE <QApplication> <QGraphicsView>)

# Lets moc look again when a file was added: it only follows the files that it knows.
function(watch_sources target)
    if(NOT "${ARGN}" STREQUAL "${${target}_sources}")
        file(REMOVE ${CMAKE_CURRENT_BINARY_DIR}/${target}_autogen/timestamp)
        set(${target}_sources "${ARGN}" CACHE INTERNAL "")
    endif()
endfunction()

# add_room(<name> [QT] [OBJECT] [LINKS <library>...])
#   QT      the room has widgets, signals or forms
#   OBJECT  the room becomes a part of the shared library UtilsDllortv5
function(add_room name)
    cmake_parse_arguments(arg "QT;OBJECT" "" "LINKS" ${ARGN})
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS *.cpp *.h *.ui)
    list(FILTER sources EXCLUDE REGEX "/main\\.cpp$") # belongs to a program
    if(arg_OBJECT)
        add_library(${name} OBJECT ${sources})
    else()
        add_library(${name} STATIC ${sources})
    endif()
    set_target_properties(${name} PROPERTIES AUTOMOC ${arg_QT} AUTOUIC ${arg_QT})
    if(arg_QT)
        target_precompile_headers(${name} REUSE_FROM qtheaders)
    endif()
    watch_sources(${name} ${sources})
    target_include_directories(${name} PUBLIC ${PROJECT_SOURCE_DIR}/src)
    target_link_libraries(${name} PUBLIC ${arg_LINKS})
endfunction()

# add_room_tests(<library>...)
#   One test program for the folder, made of all sources in it. The first library gives the name.
function(add_room_tests room)
    file(GLOB sources CONFIGURE_DEPENDS *.cpp *.h)
    add_executable(tst_${room} ${sources})
    set_target_properties(tst_${room} PROPERTIES AUTOMOC ON)
    target_precompile_headers(tst_${room} REUSE_FROM testsupport)
    watch_sources(tst_${room} ${sources})
    target_link_libraries(tst_${room} PRIVATE ${room} ${ARGN} testsupport)
    add_test(NAME ${room} COMMAND tst_${room})
    set(seconds 600)
    if(JUV_SANITIZE) # takes ten times as long
        set(seconds 6000)
    endif()
    set_tests_properties(${room} PROPERTIES
                         ENVIRONMENT "QT_QPA_PLATFORM=offscreen" TIMEOUT ${seconds})
endfunction()
