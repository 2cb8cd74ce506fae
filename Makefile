# make run    opens the program with a sample label
# make test   builds everything and runs the tests
# make bench  measures what must stay fast
CONFIGURE = cmake -G Ninja -S . -B build
.PHONY: setup build test build-32 bench

setup:
	@tools/up.sh

build/x64/build.ninja: | setup
	@$(CONFIGURE)/x64 -DCMAKE_BUILD_TYPE=Debug -DCMAKE_TOOLCHAIN_FILE=cmake/x86_64.cmake
build/x86/build.ninja: | setup
	@$(CONFIGURE)/x86 -DCMAKE_BUILD_TYPE=Release -DCMAKE_TOOLCHAIN_FILE=cmake/i686.cmake
build/release/build.ninja: | setup
	@$(CONFIGURE)/release -DCMAKE_BUILD_TYPE=Release -DCMAKE_TOOLCHAIN_FILE=cmake/x86_64.cmake

build: build/x64/build.ninja
	@cmake --build build/x64
build-32: build/x86/build.ninja
	@cmake --build build/x86

test: build
	@cd build/x64 && ctest -j$$(nproc) --output-on-failure

bench: build/release/build.ninja
	@cmake --build build/release --target program_bench && tools/winerun build/release/program_bench.exe
