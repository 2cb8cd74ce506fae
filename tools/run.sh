#!/bin/bash
# run.sh PROGRAM_FOLDER PICTURE_FOLDER: opens the program with its sample label. Without a display it uses a virtual one
# and leaves a picture of the window and the printed label.
set -e
here=$(cd "$(dirname "$0")" && pwd)
. "$here/slots.sh"
pictures=$2; mkdir -p "$pictures"; pictures=$(cd "$pictures" && pwd)
program=Quorvantel_Server.exe
cd "$1"

on_own_display() {
    local prefix=$slot_folder/desk
    if [ ! -d "$prefix" ]; then
        cp -a "$slot_folder/base" "$prefix"
        WINEPREFIX=$prefix $wine reg add 'HKCU\Software\Wine\X11 Driver' /v Managed /d Y /f >/dev/null 2>&1
    fi
    WINEPREFIX=$prefix WINEDLLOVERRIDES="mscoree=;mshtml=" $wine $program
}

# A free slot, ours until the end
take_slot() {
    while :; do
        for slot in $(seq 0 $((slots - 1))); do
            exec 9>"$slot_folder/lock$slot"
            flock -n 9 && break 2
        done
        sleep 0.2
    done
    export WINEPREFIX DISPLAY WINEDLLOVERRIDES=$unwatched
    WINEPREFIX=$(slot_prefix "$slot")
    DISPLAY=$(slot_display "$slot")
}

in_slot() { $wine "$@" >/dev/null 2>&1 </dev/null 9>&-; }  # its helpers live on and must not keep the slot

wait_for_window() { timeout 60 xdotool search --sync --onlyvisible --name "$1" >/dev/null 2>&1; }  # title

newest_page() { ls -t ~/PDF/*.pdf 2>/dev/null | head -1; }

print_label() {
    local before; before=$(newest_page)
    in_slot ../print_label.exe Quorvantel_Server.lib vorlagen/Demostart.dv1 || true
    for _ in $(seq 60); do
        if [ "$(newest_page)" != "$before" ]; then
            sleep 1  # until it is written whole
            cp "$(newest_page)" "$pictures/label.pdf"
            echo "  $pictures/label.pdf     the printed sheet"
            return
        fi
        sleep 0.5
    done
    echo "  Nothing was printed." >&2
    return 1
}

on_virtual_display() {
    echo "There is no display: the program runs on a virtual one. See what it did:"
    take_slot
    in_slot $program &
    local running=$!
    if ! wait_for_window '^Quorvantel'; then
        echo "  The program did not open." >&2
        exit 1
    fi
    sleep 2
    xdotool key Return  # past the greeting
    wait_for_window '^Quorvantel Server' || true
    sleep 3
    import -window root "$pictures/window.png"
    echo "  $pictures/window.png    its window"
    in_slot taskkill /im $program /f || true
    wait $running || true
    print_label
}

if [ -n "$DISPLAY" ] && xdotool getdisplaygeometry >/dev/null 2>&1; then
    on_own_display
else
    on_virtual_display
fi
