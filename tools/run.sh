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

wait_for_window() {  # title, seconds
    timeout ${2:-30} xdotool search --sync --onlyvisible --name "$1" >/dev/null 2>&1
}

newest_page() { ls -t ~/PDF/*.pdf 2>/dev/null | head -1; }

print_label() {
    local before; before=$(newest_page)
    xdotool key ctrl+p
    if wait_for_window '^Drucken'; then
        sleep 1
        xdotool key Return
        for _ in $(seq 60); do
            sleep 0.5
            [ "$(newest_page)" = "$before" ] && continue
            sleep 1  # until it is written whole
            cp "$(newest_page)" "$pictures/label.pdf"
            echo "  $pictures/label.pdf     the printed label"
            return
        done
    fi
    echo "  Nothing was printed."
}

on_virtual_display() {
    local slot=0
    export DISPLAY; DISPLAY=$(slot_display $slot)
    echo "There is no display: the program runs on a virtual one. See what it did:"
    SLOT=$slot "$here/winerun" $program &
    local running=$!
    if ! wait_for_window '^Quorvantel'; then
        echo "  The program did not open." >&2
        exit 1
    fi
    sleep 2
    xdotool key Return  # past the start screen
    wait_for_window '^Quorvantel Server'
    sleep 3
    import -window root "$pictures/window.png"
    echo "  $pictures/window.png    its window"
    print_label
    WINEPREFIX=$(slot_prefix $slot) $wine taskkill /im $program /f >/dev/null 2>&1
    wait $running || true
}

if [ -n "$DISPLAY" ] && xdotool getdisplaygeometry >/dev/null 2>&1; then
    on_own_display
else
    on_virtual_display
fi
