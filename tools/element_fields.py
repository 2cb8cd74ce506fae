#!/usr/bin/env python3
"""Names each place that touches a field of an element which means something else for some kinds: those marked with * in
doc/element_record.h. All but the label files say what they mean, by the functions of ElementRecord."""
import re
import sys
from pathlib import Path

source = Path(__file__).parent.parent / "src"
marked = re.findall(r"^ +\w+ (.*); +// \*$", (source / "doc/element_record.h").read_text(), re.M)
fields = [name for line in marked for name in re.findall(r"(\w+) = ", line)]
if not fields:
    sys.exit("no field is marked in doc/element_record.h")
use = re.compile(rf"(?:\.|->|::)({'|'.join(fields)})\b")
knows_elements = re.compile(r'#include "(?:doc|geometry|text|picture|barcode|canvas|\w+_dialogs)/')

found = 0
for path in sorted(source.rglob("*.[ch]*")):
    text = path.read_text()
    if path.stem in ("element_record", "element_file") or not knows_elements.search(text):
        continue
    for number, line in enumerate(text.splitlines(), 1):
        for name in use.findall(line):
            print(f"src/{path.relative_to(source)}:{number}: {name} means several things")
            found += 1
sys.exit(bool(found))
