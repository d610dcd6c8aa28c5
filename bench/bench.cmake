sources_below(bench_sources bench)
add_program(hearts_bench ${bench_sources} tools/gallery/pages.cpp)
target_include_directories(hearts_bench PRIVATE bench tools)
target_precompile_headers(hearts_bench REUSE_FROM game)
