add_compile_options(-Wall -Wextra -Werror -Wno-missing-field-initializers -g1)
# g++ 12 raises these in its own library's strings and optionals.
add_compile_options(-Wno-restrict -Wno-maybe-uninitialized)

if(HEARTS_CHECKED)
    add_compile_options(-fsanitize=address,undefined -fno-sanitize-recover=all -fno-omit-frame-pointer)
    # A third of the compile time, for faults that crash or that the address sanitizer finds anyway.
    add_compile_options(-fno-sanitize=null,alignment,pointer-overflow)
    add_compile_definitions(_GLIBCXX_ASSERTIONS)
    add_link_options(-fsanitize=address,undefined)
else()
    add_compile_options(-O2 -Wno-array-bounds -Wno-stringop-overflow -Wno-stringop-overread)  # likewise
endif()

find_program(CCACHE ccache)
if(CCACHE AND CMAKE_CXX_COMPILER_ID STREQUAL GNU)
    # With these settings precompiled headers are cached too, and checkouts in different folders share one cache.
    set(CMAKE_CXX_COMPILER_LAUNCHER
        env CCACHE_BASEDIR=${PROJECT_SOURCE_DIR} CCACHE_NOHASHDIR=1 CCACHE_COMPILERTYPE=gcc
        CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime
        ${CMAKE_CURRENT_LIST_DIR}/cached ${CCACHE})
    add_compile_options(-fpch-preprocess)
endif()

find_program(MOLD mold)
if(MOLD)
    add_link_options(-fuse-ld=mold)
endif()

# A new file is part of the build by being there.
function(sources_below result folder)
    file(GLOB_RECURSE found CONFIGURE_DEPENDS RELATIVE ${PROJECT_SOURCE_DIR} ${PROJECT_SOURCE_DIR}/${folder}/*.cpp)
    set(${result} ${found} PARENT_SCOPE)
endfunction()
