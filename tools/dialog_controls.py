#!/usr/bin/env python3
"""Names each control that the sources of a folder speak to although none of the dialogs that this folder shows has it:
then its name stands for another number in another dialog, and the control that was meant does nothing."""
import re
import sys
from pathlib import Path

top = Path(__file__).parent.parent
controls = {}  # of each dialog
for script in (top / "resources/main").glob("*.rc"):
    for dialog, lines in re.findall(r"^(\w+) DIALOG(.*?)^END", script.read_text(), re.M | re.S):
        controls[dialog] = set(re.findall(r"\bid_\w+", lines))
everywhere = set(re.findall(r"#define (id_\w+)", (top / "src/ui/controls/ui.h").read_text()))
of_dialogs = set().union(*controls.values()) - everywhere

found = 0
for folder in sorted((top / "src").iterdir()):
    sources = {path: path.read_text() for path in sorted(folder.rglob("*.cpp"))}
    shown = re.findall(r'(?:"#?|MAKEINTRESOURCEA\()(\w+)', "".join(sources.values()))
    there = set().union(*(controls.get(dialog, set()) for dialog in shown))
    for path, text in sources.items():
        own = set(re.findall(r"\b(id_\w+) = ", text))
        for name in sorted((set(re.findall(r"\bid_\w+", text)) & of_dialogs) - there - own) if there else ():
            print(f"{path.relative_to(top)}: no dialog of src/{folder.name} has {name}")
            found += 1
sys.exit(bool(found))
