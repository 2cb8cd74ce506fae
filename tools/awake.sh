#!/bin/bash
# awake.sh COMMAND: runs it while idle work keeps the processors awake. Sleeping ones make whatever waits for another
# process up to three times slower, and differently each time.
for _ in $(seq "$(nproc)"); do
    chrt --idle 0 sh -c 'while kill -0 "$0" 2>/dev/null; do :; done' $$ &
done
"$@"
