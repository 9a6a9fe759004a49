# The kinds of target. Each takes every .cpp file below the calling folder, so a new file needs no entry anywhere.
#
#   USES      modules of ours, named like their folder without the slash: EngineScene, Runtime
#   PACKAGES  pkg-config names of outside libraries; only this target's own .cpp files see their headers
#   LINKS     outside libraries that pkg-config does not know

# A journey spends most of its time in the engine, which seldom changes.
option(OPTIMISE_ENGINE "Optimise the engine in debug builds too; switch it off to step through the engine" ON)

set(precompiled_headers
    <algorithm> <array> <cmath> <coroutine> <cstdint> <deque> <functional> <map> <memory> <optional> <span>
    <stdexcept> <string> <string_view> <unordered_map> <unordered_set> <utility> <vector>)
# A precompiled header serves only code with its own options.
foreach(target Precompiled PrecompiledOptimised)
    add_library(${target} OBJECT EXCLUDE_FROM_ALL ${PROJECT_SOURCE_DIR}/cmake/Precompiled.cpp)
    target_precompile_headers(${target} PRIVATE ${precompiled_headers})
endforeach()
target_compile_options(PrecompiledOptimised PRIVATE -O1)

function(add_folders)
    list(TRANSFORM ARGN APPEND /CMakeLists.txt)
    file(GLOB lists CONFIGURE_DEPENDS ${ARGN})
    foreach(list IN LISTS lists)
        cmake_path(GET list PARENT_PATH folder)
        add_subdirectory(${folder})
    endforeach()
endfunction()

function(fill_target target)
    cmake_parse_arguments(arg "" "" "USES;PACKAGES;LINKS" ${ARGN})
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS *.cpp)
    target_sources(${target} PRIVATE ${sources})
    target_include_directories(${target} PUBLIC ${PROJECT_SOURCE_DIR}/src)
    target_link_libraries(${target} PUBLIC ${arg_USES} PRIVATE ${arg_LINKS})
    foreach(package IN LISTS arg_PACKAGES)
        # Only paths and libraries are taken: a package's own flags would rule out the shared precompiled header.
        pkg_check_modules(${package} REQUIRED QUIET ${package})
        target_include_directories(${target} SYSTEM PRIVATE ${${package}_INCLUDE_DIRS})
        target_link_libraries(${target} PRIVATE ${${package}_LINK_LIBRARIES})
    endforeach()
    if(target MATCHES "^Engine.*Code$" AND CMAKE_BUILD_TYPE STREQUAL "Debug" AND OPTIMISE_ENGINE)
        target_compile_options(${target} PRIVATE -O1)
        target_precompile_headers(${target} REUSE_FROM PrecompiledOptimised)
    elseif(NOT target MATCHES "Tests$")
        target_precompile_headers(${target} REUSE_FROM Precompiled)
    endif()
endfunction()

# A library. It is linked whole, because types that only asset files name register themselves.
function(add_module name)
    add_library(${name}Code STATIC)
    fill_target(${name}Code ${ARGN})
    add_library(${name} INTERFACE)
    target_link_libraries(${name} INTERFACE $<LINK_LIBRARY:WHOLE_ARCHIVE,${name}Code>)
    set_property(GLOBAL APPEND PROPERTY MODULES ${name})
endfunction()

function(add_program name)
    add_executable(${name})
    fill_target(${name} ${ARGN})
endfunction()

# The modules whose names match a regular expression.
function(find_modules result pattern)
    get_property(modules GLOBAL PROPERTY MODULES)
    list(FILTER modules INCLUDE REGEX ${pattern})
    set(${result} ${modules} PARENT_SCOPE)
endfunction()

# The test program of one top folder of src/, which is the label of its tests.
function(add_tests folder)
    add_program(${folder}Tests ${ARGN})
    target_link_libraries(${folder}Tests PRIVATE TestSupport)
    target_precompile_headers(${folder}Tests REUSE_FROM TestSupportCode)
    gtest_discover_tests(${folder}Tests TEST_PREFIX ${folder}. DISCOVERY_MODE PRE_TEST DISCOVERY_TIMEOUT 600
        NO_PRETTY_VALUES PROPERTIES LABELS ${folder})
endfunction()
