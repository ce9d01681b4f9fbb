# An installed suite: all that belongs together lies in one folder, as programs look for each other and
# for their data beside themselves. The desktop finds it by the usual places.
set(suite ${CMAKE_INSTALL_LIBDIR}/juv-orthane-5)
set(data Resources Licenses "Juv Orthane 5 Samples")
set(applications ${CMAKE_INSTALL_DATADIR}/applications)
set(icons ${CMAKE_INSTALL_DATADIR}/icons/hicolor)
set(icon_sizes 16 32 48 96 128 256 512)
set(built ${CMAKE_RUNTIME_OUTPUT_DIRECTORY})

# Folders come first: CMake would leave their permissions to the umask, and their removal to nobody.
set(folders ${CMAKE_INSTALL_BINDIR} ${applications})
foreach(name IN LISTS data)
    list(APPEND folders ${suite}/${name})
endforeach()
foreach(size IN LISTS icon_sizes)
    list(APPEND folders ${icons}/${size}x${size}/apps)
endforeach()
set(list_of_folders ${PROJECT_BINARY_DIR}/install_folders.txt)
install(CODE "
    include(\"${CMAKE_CURRENT_LIST_DIR}/InstallSteps.cmake\")
    cmake_path(ABSOLUTE_PATH CMAKE_INSTALL_PREFIX NORMALIZE)
    set(prefix \"\$ENV{DESTDIR}\${CMAKE_INSTALL_PREFIX}\")
    file(REMOVE_RECURSE \"\${prefix}/${suite}\") # an older version may have had more in it
    set(folders \"${folders}\")
    foreach(folder IN LISTS folders)
        make_folder(\"\${prefix}/\${folder}\" \"${list_of_folders}\")
    endforeach()")

install(TARGETS ${JUV_SUITE} UtilsDllortv5
        RUNTIME DESTINATION ${suite} LIBRARY DESTINATION ${suite})
set_target_properties(${JUV_SUITE} UtilsDllortv5 PROPERTIES INSTALL_RPATH "$ORIGIN")
foreach(name IN LISTS data)
    install(DIRECTORY ${built}/${name} DESTINATION ${suite})
endforeach()
install(FILES ${built}/FT.lua DESTINATION ${suite})

set(link ${PROJECT_BINARY_DIR}/resources/ortv5)
file(CREATE_LINK ../${suite}/ortv5 ${link} SYMBOLIC)
install(FILES ${link} DESTINATION ${CMAKE_INSTALL_BINDIR})
install(FILES ${PROJECT_SOURCE_DIR}/resources/desktop/juv-orthane-5.desktop
        DESTINATION ${applications})

# Photographs keep opening in the viewer from before, and we are one more program to open them with.
# Our desktop entry names no types, or it would come before all those in /usr. Instead a list names us
# behind the others, also those that may still come. KDE puts that list above its own, and so has to be
# told its viewer.
install(CODE "
    set(lists mimeapps.list)
    if(\"\$ENV{DESTDIR}\" STREQUAL \"\")
        list(APPEND lists kde-mimeapps.list) # a package would bring it where KDE has its own
    endif()
    foreach(name IN LISTS lists)
        set(list \"${PROJECT_SOURCE_DIR}/resources/desktop/\${name}\")
        set(installed \"\${prefix}/${applications}/\${name}\")
        is_foreign(\"\${installed}\" \"\${list}\" foreign)
        if(NOT foreign)
            file(INSTALL \"\${list}\" DESTINATION \"\${CMAKE_INSTALL_PREFIX}/${applications}\")
            put_present_programs_first(\"\${installed}\")
        endif()
    endforeach()
    foreach(desktop xfce mate lxde lxqt) # which had lists in an older version
        set(installed \"\${prefix}/${applications}/\${desktop}-mimeapps.list\")
        is_foreign(\"\${installed}\" \"\${list}\" foreign)
        if(NOT foreign)
            file(REMOVE \"\${installed}\")
        endif()
    endforeach()")

foreach(size IN LISTS icon_sizes)
    install(FILES ${PROJECT_BINARY_DIR}/resources/icons/app_icon_orthane/logo_${size}.png
            DESTINATION ${icons}/${size}x${size}/apps RENAME juv-orthane-5.png)
endforeach()

install(CODE "
    if(\"\$ENV{DESTDIR}\" STREQUAL \"\") # else it becomes a package, which is unpacked elsewhere
        refresh_desktop(\"\${prefix}/${CMAKE_INSTALL_DATADIR}\")
    endif()")
configure_file(${CMAKE_CURRENT_LIST_DIR}/uninstall.cmake.in
               ${PROJECT_BINARY_DIR}/uninstall.cmake @ONLY)
