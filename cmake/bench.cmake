# What must stay fast. `make bench` builds it as users get it and runs it; here it is only kept compiling.
file(GLOB bench_sources CONFIGURE_DEPENDS bench/*.cpp)
add_executable(program_bench ${bench_sources} tests/crash.cpp)
target_include_directories(program_bench PRIVATE bench tests)
target_link_libraries(program_bench GTest::gtest_main program program_resources Postvane psapi)
