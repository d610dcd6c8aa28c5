# The clips are made from their recipes, whenever one of those changes.
sources_below(sound_tool_sources tools/sounds)
add_executable(make_sounds ${sound_tool_sources})
target_include_directories(make_sounds PRIVATE src)
# Optimised and without the sanitizers in every build: everybody waits for it.
set_target_properties(make_sounds PROPERTIES
    COMPILE_OPTIONS "-O2;-ffast-math;-Wall;-Wextra;-Wno-missing-field-initializers;$<$<CXX_COMPILER_ID:GNU>:-Wno-restrict>"
    LINK_OPTIONS -ffast-math)

file(GLOB sound_recipes CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/assets/sounds/*.txt)
add_custom_command(
    OUTPUT generated/sounds.made
    COMMAND ${CMAKE_COMMAND} -E rm -rf generated/sounds
    COMMAND make_sounds generated/sounds ${sound_recipes}
    COMMAND ${CMAKE_COMMAND} -E touch generated/sounds.made
    DEPENDS make_sounds ${sound_recipes}
    COMMENT "Making the sounds"
    VERBATIM)  # the path to the recipes may have a blank, an "&" or a "(" in it
add_custom_target(sounds DEPENDS generated/sounds.made)
