#!/bin/bash
# lay_out.sh BUILD TARGET BITS: makes the program folder that users copy (Quorvantel-BITS) and the medium that they
# install from (Setup-BITS). The one of 64 bits comes first.
set -e
program=$2/Quorvantel-$3 medium=$2/Setup-$3
cmake --install "$1" --prefix "$program" --strip >/dev/null
# The program's own code makes the samples and the pictures in the manual, and with 32 bits it does not run everywhere
[ "$3" = 64 ] || cp -r "$2"/Quorvantel-64/{vorlagen,s1.pdf} "$program"

cmake --install "$1" --prefix "$medium" --strip --component medium >/dev/null
cp -r "$program/." "$medium/EXE"
# An installed program is named as the settings file that tells where it is
mv "$medium/EXE/Quorvantel_Server.exe" "$medium/EXE/Quorvantel_Server_Demo.exe"

find "$program" "$medium" -name '*.exe' -o -name '*.dll' | xargs python3 "$(dirname "$0")/run_from_memory.py"
