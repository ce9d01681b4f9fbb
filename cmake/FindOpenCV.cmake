# The two modules of OpenCV that we use. Debian has packages of them, but keeps OpenCV's own
# configuration for CMake in one that installs all other modules, too.
find_path(OpenCV_INCLUDE_DIR opencv2/core.hpp PATH_SUFFIXES opencv4)
foreach(module core imgproc)
    find_library(OpenCV_${module}_LIBRARY opencv_${module})
    list(APPEND libraries OpenCV_${module}_LIBRARY)
endforeach()
include(FindPackageHandleStandardArgs)
find_package_handle_standard_args(OpenCV REQUIRED_VARS OpenCV_INCLUDE_DIR ${libraries})
if(OpenCV_FOUND AND NOT TARGET opencv_core)
    foreach(module core imgproc)
        add_library(opencv_${module} UNKNOWN IMPORTED)
        set_target_properties(opencv_${module} PROPERTIES
            IMPORTED_LOCATION ${OpenCV_${module}_LIBRARY}
            INTERFACE_INCLUDE_DIRECTORIES ${OpenCV_INCLUDE_DIR})
    endforeach()
    target_link_libraries(opencv_imgproc INTERFACE opencv_core)
endif()
