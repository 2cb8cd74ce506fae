# make run      opens the program with a sample label
# make test     builds everything and runs the tests
# make dist     lays out the program for Windows users in build/dist, to be copied or installed, for 64 and 32 bits
# make test-32  runs the tests of the 32-bit build in a small virtual machine (slow; without those that need servers)
# make bench    measures what must stay fast
CONFIGURE = cmake -G Ninja -S . -B build
PROGRAM = Quorvantel_Server program_data
.PHONY: setup build build-32 test test-32 run dist bench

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

run: build/x64/build.ninja
	@cmake --build build/x64 --target $(PROGRAM) print_label
	@tools/run.sh build/x64/program build/run

test: build
	@tools/test.sh build/x64
test-32: build build-32
	@cp -r build/x64/program/vorlagen build/x86/program  # samples are written by a program that runs here
	@tools/vm32.sh build/x86 $$(cd build/x86 && ls *_test.exe | grep -v servers)

dist: build/release/build.ninja build/x86/build.ninja
	@cmake --build build/release --target $(PROGRAM) Setup Dismantler
	@cmake --build build/x86 --target $(PROGRAM) Setup Dismantler
	@rm -rf build/dist
	@tools/lay_out.sh build/release build/dist 64
	@tools/lay_out.sh build/x86 build/dist 32
	@echo "build/dist has Quorvantel-64 and -32 to be copied to Windows, Setup-64 and -32 to install from"

bench: build/release/build.ninja
	@cmake --build build/release --target $(PROGRAM) program_bench && tools/awake.sh tools/winerun build/release/program_bench.exe
