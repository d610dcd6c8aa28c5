sources_below(bench_sources bench)
add_program(hearts_bench ${bench_sources})
target_include_directories(hearts_bench PRIVATE bench)
target_precompile_headers(hearts_bench REUSE_FROM game)
