#!/usr/bin/env python3
"""Finds types of one name that several files define. The linker takes one of their constructors for all of them, without
a word, and the program crashes. Types of a file alone belong into a namespace without a name, or get a name that says
more."""
import re
import sys
from collections import defaultdict
from pathlib import Path

places = defaultdict(list)
for folder in sys.argv[1:]:
    for path in sorted(Path(folder).rglob("*.[ch]*")):
        inside = False
        for number, line in enumerate(path.read_text().splitlines(), 1):
            if re.match(r"namespace( \w+)? \{", line):
                inside = True
            elif line.startswith("}"):
                inside = inside and "namespace" not in line
            found = re.match(r"(?:struct|class|enum class|enum) (\w+)(?: final)?(?: : [^;]*)? \{", line)
            if found and not inside:
                places[found[1]].append(f"{path}:{number}")

twice = {name: where for name, where in places.items() if len(where) > 1}
for name, where in sorted(twice.items()):
    print(f"{name}: {', '.join(where)}")
sys.exit(bool(twice))
