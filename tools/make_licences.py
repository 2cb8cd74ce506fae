#!/usr/bin/env python3
"""Puts together the licences that libraries and icons in the program ask to pass on.

make_licences.py FILE... OUT   files as Debian has them: .../PACKAGE/copyright or .../LICENCE
"""
import os
import sys

*files, out = sys.argv[1:]
text = 'Das Programm enthält Bibliotheken und Symbole, die unter diesen Lizenzen stehen.\n'
for path in files:
    folder, name = os.path.split(path)
    title = os.path.basename(folder) if name == 'copyright' else name
    text += f'\n\n{"=" * 80}\n{title}\n{"=" * 80}\n\n' + open(path, encoding='utf-8').read()
with open(out, 'w', encoding='utf-8-sig', newline='\r\n') as file:
    file.write(text)
