# The clips are made from their recipes, whenever one of those changes.
sources_below(sound_tool_sources tools/sounds)
add_executable(make_sounds ${sound_tool_sources})
target_include_directories(make_sounds PRIVATE src)
# Optimised and without the sanitizers in every build: everybody waits for it.
set_target_properties(make_sounds PROPERTIES
    COMPILE_OPTIONS "-O2;-ffast-math;-Wall;-Wextra;-Wno-missing-field-initializers;$<$<CXX_COMPILER_ID:GNU>:-Wno-restrict>"
    LINK_OPTIONS -ffast-math)

file(GLOB sound_recipes CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/assets/sounds/*.txt)
set(sound_folder ${PROJECT_BINARY_DIR}/generated/sounds)
add_custom_command(
    OUTPUT ${sound_folder}.made
    COMMAND ${CMAKE_COMMAND} -E rm -rf ${sound_folder}
    COMMAND make_sounds ${sound_folder} ${sound_recipes}
    COMMAND ${CMAKE_COMMAND} -E touch ${sound_folder}.made
    DEPENDS make_sounds ${sound_recipes}
    COMMENT "Making the sounds")
add_custom_target(sounds DEPENDS ${sound_folder}.made)
