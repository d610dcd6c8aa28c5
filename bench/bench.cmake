sources_below(bench_sources bench)
# The season's player is the one of the tests.
sources_below(season_sources tests/season)
list(FILTER season_sources EXCLUDE REGEX "_test.cpp$")
add_program(hearts_bench ${bench_sources} ${season_sources} tests/stage/sight.cpp tools/gallery/pages.cpp)
target_include_directories(hearts_bench PRIVATE bench tests tools)
target_precompile_headers(hearts_bench REUSE_FROM game)
