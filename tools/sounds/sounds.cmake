sources_below(sound_tool_sources tools/sounds)
add_executable(make_sounds ${sound_tool_sources})
target_include_directories(make_sounds PRIVATE src)

# The clips are made from their recipes, whenever one of those changes.
file(GLOB sound_recipes CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/assets/sounds/*.txt)
# Optimised and without the sanitizers in every build: everybody waits for it.
set_target_properties(make_sounds PROPERTIES
    COMPILE_OPTIONS "-O2;-ffast-math;-Wall;-Wextra;-Wno-missing-field-initializers;$<$<CXX_COMPILER_ID:GNU>:-Wno-restrict>"
    LINK_OPTIONS -ffast-math
    LINK_DEPENDS "${sound_recipes}")
add_custom_command(TARGET make_sounds POST_BUILD
    COMMAND ${CMAKE_COMMAND} -E rm -rf generated/new_sounds
    COMMAND make_sounds generated/new_sounds ${sound_recipes}
    COMMAND ${CMAKE_COMMAND} -E rm -rf generated/sounds
    COMMAND ${CMAKE_COMMAND} -E rename generated/new_sounds generated/sounds
    COMMENT "Making the sounds"
    VERBATIM)  # the path to the recipes may have a blank, an "&" or a "(" in it
