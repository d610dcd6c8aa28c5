add_compile_options(-Wall -Wextra -Wno-missing-field-initializers -g1)
if(CMAKE_CXX_COMPILER_ID STREQUAL GNU)
    # g++ 12 raises these in its own library's strings, optionals and vectors.
    add_compile_options(-Wno-restrict -Wno-maybe-uninitialized)
    # It takes files that are compiled with others for headers.
    add_compile_options(-Wno-subobject-linkage)
    if(NOT HEARTS_CHECKED)
        add_compile_options(-Wno-array-bounds -Wno-stringop-overflow -Wno-stringop-overread)
    endif()
endif()

if(HEARTS_CHECKED)
    # Players' builds go on where a newer compiler has a new warning.
    set(CMAKE_COMPILE_WARNING_AS_ERROR ON)
    add_compile_options(-fsanitize=address,undefined -fno-sanitize-recover=all -fno-omit-frame-pointer)
    # A third of the compile time, for faults that crash or that the address sanitizer finds anyway.
    add_compile_options(-fno-sanitize=null,alignment,pointer-overflow)
    add_compile_definitions(_GLIBCXX_ASSERTIONS)
    add_link_options(-fsanitize=address,undefined)
    set(busy_code_options -O1)
elseif(NOT CMAKE_BUILD_TYPE STREQUAL Debug)
    add_compile_options(-O1)
    set(busy_code_options -O2)
endif()

find_program(CCACHE ccache)
if(CCACHE AND CMAKE_CXX_COMPILER_ID MATCHES "^(GNU|Clang)$")
    # With these settings precompiled headers are cached too, and checkouts in different folders share one cache.
    if(CMAKE_CXX_COMPILER_ID STREQUAL GNU)
        set(compiler_type gcc)
        add_compile_options(-fpch-preprocess)
    else()
        set(compiler_type clang)
        add_compile_options("SHELL:-Xclang -fno-pch-timestamp")
    endif()
    set(CMAKE_CXX_COMPILER_LAUNCHER
        env CCACHE_BASEDIR=${PROJECT_SOURCE_DIR} CCACHE_NOHASHDIR=1 CCACHE_COMPILERTYPE=${compiler_type}
        CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime
        ${CMAKE_CURRENT_LIST_DIR}/cached ${CCACHE})
endif()

find_program(MOLD mold)
if(MOLD)
    add_link_options(-fuse-ld=mold)
endif()

# A new file is part of the build by being there. It is compiled as one with those beside it, so no two files of a
# folder may use one name for different things, not even in their unnamed namespaces.
function(sources_below result folder)
    file(GLOB_RECURSE found CONFIGURE_DEPENDS RELATIVE ${PROJECT_SOURCE_DIR} ${PROJECT_SOURCE_DIR}/${folder}/*.cpp)
    foreach(source ${found})
        cmake_path(GET source PARENT_PATH group)
        string(MAKE_C_IDENTIFIER ${group} group)
        set_source_files_properties(${source} PROPERTIES UNITY_GROUP ${group})
    endforeach()
    set(${result} ${found} PARENT_SCOPE)
endfunction()
