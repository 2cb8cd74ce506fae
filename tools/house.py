#!/usr/bin/env python3
"""Names each include that breaks the order of the house: a folder of src/ calls only those above it in the list of
ARCHITECTURE.md."""
import re
import sys
from pathlib import Path

top = Path(__file__).parent.parent
rooms = re.findall(r"^src/(\w+)/", (top / "ARCHITECTURE.md").read_text(), re.M)
missing = {path.name for path in (top / "src").iterdir()} ^ set(rooms)
if missing:
    sys.exit(f"ARCHITECTURE.md and src/ differ: {', '.join(sorted(missing))}")

broken = 0
for path in sorted((top / "src").rglob("*.[ch]*")):
    room = path.relative_to(top / "src").parts[0]
    for number, line in enumerate(path.read_text().splitlines(), 1):
        called = re.match(r'#include "(\w+)/', line)
        if called and rooms.index(called[1]) > rooms.index(room):
            print(f"{path.relative_to(top)}:{number}: {room} rests on {called[1]}, which lies above it")
            broken += 1
sys.exit(bool(broken))
