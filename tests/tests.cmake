find_package(GTest REQUIRED)

sources_below(test_sources tests)
add_program(hearts_tests ${test_sources})
target_include_directories(hearts_tests PRIVATE tests)
target_link_libraries(hearts_tests PRIVATE GTest::gmock GTest::gtest GTest::gtest_main)
target_precompile_headers(hearts_tests PRIVATE ${common_headers} <engine/core.h> <gtest/gtest.h> <gmock/gmock.h>)
