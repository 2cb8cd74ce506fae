#!/usr/bin/env python3
"""Names each include that breaks the order of the house, each call that goes round the gate for changes of the open
document, and each type that two files define under one name. A folder of src/ calls only those above it in the list of
ARCHITECTURE.md."""
import re
import sys
from pathlib import Path

top = Path(__file__).parent.parent
rooms = re.findall(r"^src/(\w+)/", (top / "ARCHITECTURE.md").read_text(), re.M)
missing = {path.name for path in (top / "src").iterdir()} ^ set(rooms)
if missing:
    sys.exit(f"ARCHITECTURE.md and src/ differ: {', '.join(sorted(missing))}")

# What belongs to each change, and the files that see to it
gate = "src/canvas/label_change.cpp"
kept = {
    r"\bundo_take_step\(": (gate, "src/doc/undo.cpp", "src/doc/undo.h"),
    r"\bser_follow_change\(": (gate, "src/geometry/series_following.cpp", "src/geometry/series_following.h"),
    r"\bg_open\.modified\s*\|?=[^=]": ("src/doc/open_document.cpp",),
    r"\bg_document_events\.(repaint|update_menus)\(": ("src/doc/open_document.cpp",),
}

broken = 0
homes = {}
for path in sorted((top / "src").rglob("*.[ch]*")):
    name = str(path.relative_to(top))
    room = path.relative_to(top / "src").parts[0]
    text = path.read_text()
    # No compiler tells: the program then treats one as the other.
    shared = re.sub(r"(?ms)^namespace \{$.*?^\}  // namespace", "", text)
    for kind in re.findall(r"^(?:struct|class) (\w+)[^;\n]*\{", shared, re.M):
        if homes.setdefault(kind, name) != name:
            print(f"{name}: {homes[kind]} has a {kind}, too; put what one file uses into a namespace without a name")
            broken += 1
    for number, line in enumerate(text.splitlines(), 1):
        called = re.match(r'#include "(\w+)/', line)
        if called and rooms.index(called[1]) > rooms.index(room):
            print(f"{name}:{number}: {room} rests on {called[1]}, which lies above it")
            broken += 1
        if any(re.search(call, line) and name not in files for call, files in kept.items()):
            print(f"{name}:{number}: {line.strip()} is left to canvas/label_change.h and doc/open_document.h")
            broken += 1
sys.exit(bool(broken))
