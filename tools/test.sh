#!/bin/bash
# test.sh BUILD_FOLDER [CTEST OPTIONS]: runs the tests side by side. At the end it names those that failed or passed only
# at the second try, and how many passed.
cd "$1" || exit; shift
ctest -j"$(nproc)" --timeout 7200 --output-on-failure "$@"
result=$?
log=Testing/Temporary/LastTest.log

name_tests() {  # heading, mark of run_tests.py
    grep -aq "^$2 " $log || return
    echo; echo "$1"; sed -n "s/^$2 /    /p" $log
}
name_tests "Passed only at the second try; see whether that is a fault of ours:" "SECOND TRY"
name_tests "Failed:" FAILED

# Test programs say how many passed; whatever else runs is one test.
awk '/^[0-9]+ passed, [0-9]+ failed$/ { passed += $1; failed += $3; told = 1 }
     /^Test (Passed|Failed)\.$/ { if (!told) { if ($2 == "Passed.") passed++; else failed++ } told = 0 }
     END { printf "\n%d passed, %d failed\n", passed, failed }' $log
exit $result
