# Read by the tools beside it. Programs run in slots: each has its own Wine prefix (registry, win.ini, clipboard, COM
# ports) and its own display, so that tests running side by side do not meet.
#   SLOT_FOLDER, SLOT_DISPLAY   another folder and first display, for a second set of slots on one machine
#   SLOTS                       their number, usually one for each core
#   WINE_BITS                   32 where the machine runs such programs
slot_folder=${SLOT_FOLDER:-/tmp/wintest}
first_display=${SLOT_DISPLAY:-100}
slots=${SLOTS:-$(nproc)}

bits=${WINE_BITS:-64}
wine=/usr/lib/wine/wine$([ "$bits" = 32 ] || echo 64)
wineserver=/usr/lib/wine/wineserver$bits

# A German Windows: decimal comma, ANSI code page 1252. The locale must exist, or names with umlauts fail.
{ export LC_ALL=de_DE.UTF-8; } 2>/dev/null  # a new machine gets it from up.sh
export WINEARCH=win$bits WINEDEBUG="${WINEDEBUG:--all}" CUPS_SERVER=$slot_folder/cups/sock

slot_prefix() { echo "$slot_folder/s$1"; }
slot_display() { echo ":$((first_display + $1))"; }

# For programs that run unwatched: crashes end them at once (no debugger, no question), and e-mail and camera libraries
# that lie beside a test come first.
unwatched="mscoree=;mshtml=;winedbg.exe=d;winhlp32.exe=d;mapi32,avicap32=n,b"

sudo=; [ "$(id -u)" = 0 ] || sudo=sudo  # before what only root may do

# The ids that an earlier run noted may belong to other programs now.
is_running() {  # name of the note, program
    [ -f "$slot_folder/$1.pid" ] && grep -qsa "$2" "/proc/$(cat "$slot_folder/$1.pid")/cmdline"
}
