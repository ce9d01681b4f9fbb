# What installing and uninstalling do beside copying files. Everyone can read the results, whatever
# the umask.

# Makes a folder, and adds those that were missing to a list, parents first.
function(make_folder folder list)
    if(IS_DIRECTORY "${folder}")
        return()
    endif()
    cmake_path(GET folder PARENT_PATH parent)
    make_folder("${parent}" "${list}")
    file(MAKE_DIRECTORY "${folder}")
    file(CHMOD "${folder}" PERMISSIONS OWNER_READ OWNER_WRITE OWNER_EXECUTE
                                       GROUP_READ GROUP_EXECUTE WORLD_READ WORLD_EXECUTE)
    file(APPEND "${list}" "${folder}\n")
endfunction()

# Whether somebody else has written the installed file, by the first line of ours.
function(is_foreign installed ours result)
    set(${result} FALSE PARENT_SCOPE)
    if(EXISTS "${installed}")
        file(STRINGS "${installed}" their_line LIMIT_COUNT 1)
        file(STRINGS "${ours}" our_line LIMIT_COUNT 1)
        if(NOT their_line STREQUAL our_line)
            set(${result} TRUE PARENT_SCOPE)
        endif()
    endif()
endfunction()

# Lets our list of programs for photographs begin with those that open them now, in their order.
function(put_present_programs_first list)
    file(READ "${list}" text)
    if(NOT text MATCHES "Added Associations" OR NOT "$ENV{DESTDIR}" STREQUAL "")
        return()
    endif()
    set(folders "$ENV{XDG_DATA_DIRS}")
    if(folders STREQUAL "")
        set(folders /usr/local/share:/usr/share)
    endif()
    string(REPLACE ":" ";" folders "${folders}")
    list(REVERSE folders)
    foreach(folder IN LISTS folders)
        set(present "")
        if(EXISTS "${folder}/applications/mimeinfo.cache")
            file(READ "${folder}/applications/mimeinfo.cache" present)
            string(REPLACE "juv-orthane-5.desktop;" "" present "${present}") # an older version
        endif()
        foreach(type image/jpeg image/tiff)
            if(present MATCHES "\n${type}=([^\n]+)")
                string(REPLACE "${type}=" "${type}=${CMAKE_MATCH_1}" text "${text}")
            endif()
        endforeach()
    endforeach()
    file(WRITE "${list}" "${text}")
endfunction()

# Lets the desktop notice which programs and icons a folder share/ has now.
function(refresh_desktop share)
    set(readable sh -c "umask 022 && exec \"$@\"" sh)
    set(programs "${share}/applications/mimeinfo.cache")
    execute_process(COMMAND ${readable} update-desktop-database "${share}/applications" ERROR_QUIET)
    if(EXISTS "${programs}")
        file(STRINGS "${programs}" lines)
        if(lines STREQUAL "[MIME Cache]") # nothing in it
            file(REMOVE "${programs}")
        endif()
    endif()

    # Icons are found without a cache, but not beside an old one.
    set(icons "${share}/icons/hicolor")
    execute_process(COMMAND touch -c "${icons}")
    if(EXISTS "${icons}/icon-theme.cache")
        execute_process(COMMAND ${readable} gtk-update-icon-cache -qtf "${icons}" ERROR_QUIET)
    endif()
endfunction()
