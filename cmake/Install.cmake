# An installed suite: all that belongs together lies in one folder, as programs look for each other and
# for their data beside themselves. The desktop finds it by the usual places.
set(suite ${CMAKE_INSTALL_LIBDIR}/juv-orthane-5)
set(built ${CMAKE_RUNTIME_OUTPUT_DIRECTORY})

install(TARGETS ${JUV_SUITE} UtilsDllortv5
        RUNTIME DESTINATION ${suite} LIBRARY DESTINATION ${suite})
set_target_properties(${JUV_SUITE} UtilsDllortv5 PROPERTIES INSTALL_RPATH "$ORIGIN")
install(DIRECTORY ${built}/Resources ${built}/Licenses "${built}/Juv Orthane 5 Samples"
        DESTINATION ${suite})
install(FILES ${built}/FT.lua DESTINATION ${suite})

install(CODE "
    set(bin \$ENV{DESTDIR}\${CMAKE_INSTALL_PREFIX}/${CMAKE_INSTALL_BINDIR})
    file(MAKE_DIRECTORY \${bin})
    file(CREATE_LINK ../${suite}/ortv5 \${bin}/ortv5 SYMBOLIC)")
install(FILES ${PROJECT_SOURCE_DIR}/resources/desktop/juv-orthane-5.desktop
        DESTINATION ${CMAKE_INSTALL_DATADIR}/applications)
foreach(size 16 32 48 96 128 256 512)
    install(FILES ${PROJECT_BINARY_DIR}/resources/icons/app_icon_orthane/logo_${size}.png
            DESTINATION ${CMAKE_INSTALL_DATADIR}/icons/hicolor/${size}x${size}/apps
            RENAME juv-orthane-5.png)
endforeach()
