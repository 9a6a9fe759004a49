# Compiler and linker settings that hold for every target.

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)
set(CMAKE_RUNTIME_OUTPUT_DIRECTORY ${PROJECT_BINARY_DIR}/bin)
set(CMAKE_CXX_FLAGS_DEBUG "-O0 -g1")
set(CMAKE_CXX_FLAGS_RELEASE "-O2 -DNDEBUG")

add_compile_options(
    -Wall -Wextra
    -Wno-missing-field-initializers # parameter records are filled in part by designated initialisers
    -Wno-invalid-offsetof           # field tables take offsets in components, which have virtual functions
    -Wno-overloaded-virtual         # INITIALIZABLE hides the hook Init() behind Init(record) on purpose
    -ffp-contract=off               # single-precision rules must give the same bits on every machine
    -fmacro-prefix-map=${PROJECT_SOURCE_DIR}/=)
if(CMAKE_BUILD_TYPE STREQUAL "Debug")
    # Never for a player, nor for a newer compiler, which may know warnings that ours does not.
    if(CMAKE_CXX_COMPILER_VERSION VERSION_LESS 13)
        add_compile_options(-Werror)
    endif()
    # The library names an empty optional, a wrong index or an empty container where it is read.
    add_compile_definitions(_GLIBCXX_ASSERTIONS)
endif()
if(CMAKE_CXX_COMPILER_ID STREQUAL "GNU")
    add_compile_options(-Wno-restrict) # GCC 12 reports overlaps inside std::string that cannot happen
    if(CMAKE_CXX_COMPILER_VERSION VERSION_GREATER_EQUAL 13)
        add_compile_options(-Wno-dangling-reference) # GCC 14 takes what a registry owns for a temporary
    endif()
endif()
add_link_options(-rdynamic -Wl,--as-needed)

set(SANITIZE "" CACHE STRING "Sanitizers, as given to -fsanitize=")
if(SANITIZE)
    add_compile_options(-fsanitize=${SANITIZE} -fno-sanitize-recover=all -fno-omit-frame-pointer)
    add_link_options(-fsanitize=${SANITIZE})
endif()

find_program(MOLD mold)
if(MOLD)
    add_link_options(-fuse-ld=mold)
    # An archive that only names its objects is written in no time; a copy of them takes longer than the compiler.
    # Mold needs no index of symbols, which other linkers do.
    set(CMAKE_CXX_ARCHIVE_CREATE "<CMAKE_AR> qcS --thin <TARGET> <LINK_FLAGS> <OBJECTS>")
    set(CMAKE_CXX_ARCHIVE_APPEND "<CMAKE_AR> qS --thin <TARGET> <LINK_FLAGS> <OBJECTS>")
    set(CMAKE_CXX_ARCHIVE_FINISH "")
endif()

find_program(CCACHE ccache)
if(CCACHE)
    # Relative paths let several checkouts share one cache. Those with a space the cache cannot shorten, and another
    # checkout that got an object from there would wait for changes of the headers here.
    if(NOT PROJECT_SOURCE_DIR MATCHES " ")
        set(sharing CCACHE_BASEDIR=${PROJECT_SOURCE_DIR} CCACHE_NOHASHDIR=1)
    endif()
    # The rest lets it work with the precompiled header. Without the inode cache that header is hashed anew for every
    # file, which makes a hit fifteen times as slow.
    set(CMAKE_CXX_COMPILER_LAUNCHER env ${sharing} CCACHE_INODECACHE=1 CCACHE_DEPEND=1
        CCACHE_SLOPPINESS=pch_defines,time_macros ${CCACHE})
    if(CMAKE_CXX_COMPILER_ID STREQUAL "GNU")
        add_compile_options(-fpch-preprocess)
    endif()
endif()

find_package(PkgConfig REQUIRED)
find_package(Threads REQUIRED)
