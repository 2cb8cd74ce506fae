#!/usr/bin/env python3
"""Names German sentences in the sources. What users read stands in the tables of texts in data/, where it can be found,
corrected and translated."""
import re
import sys
from pathlib import Path

LITERALS = re.compile(r'"(?:[^"\\\n]|\\.)*"(?:\s*"(?:[^"\\\n]|\\.)*")*')  # those that follow each other are one
COMMENT = re.compile(r'^\s*#.*|//.*')
GERMAN = re.compile(r'\b(?:aber|als|auf|bitte|das|dem|den|der|des|die|diese[mnrs]?|ein|eine[mnrs]?|für|hat|haben|ihre?n?|'
                    r'ist|kann|keine?n?|mit|möchten|nicht|noch|oder|sie|sind|und|vom?|von|wird|wollen|wurden?|zum?)\b',
                    re.IGNORECASE)

found = 0
for path in sorted(Path(sys.argv[1]).rglob("*.[ch]*")):
    code = "\n".join(line if '"' in line.split("//")[0] and not line.lstrip().startswith("#") else COMMENT.sub("", line)
                     for line in path.read_text().splitlines())
    for literal in LITERALS.finditer(code):
        text = re.sub(r'"\s*"|\\[nrt]|%\w+', " ", literal[0])
        if any(len(re.findall(r"\b[^\W\d_]{2,}\b", part)) > 2 and GERMAN.search(part) for part in text.split("|")):
            print(f"{path}:{code.count(chr(10), 0, literal.start()) + 1}: {literal[0]}")
            found += 1
sys.exit(bool(found))
