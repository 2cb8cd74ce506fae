#!/usr/bin/env python3
"""Turns a table of texts (number, name, text) into a string table resource and a header of names.

make_strings.py TABLE RC HEADER NAMESPACE [FIRST]
In the texts \\r \\n \\t \\0 and \\" stand for these characters; any other backslash is a backslash.
FIRST leaves out the texts with lower numbers.
"""
import os
import re
import sys


def rc_text(text):
    parts = re.split(r'(\\[rnt0"])', text)
    return ''.join('""' if part == r'\"' else part if re.fullmatch(r'\\[rnt0]', part) else part.replace('\\', '\\\\').replace('"', '""')
                   for part in parts)


def write_if_new(path, text):
    """Whatever includes a file that stays as it was is not compiled again. New names alone are nothing to the others:
    the file keeps its time."""
    before = open(path, encoding='utf-8').read() if os.path.exists(path) else None
    if before == text:
        return
    only_new = before is not None and set(before.split('\n')) <= set(text.split('\n'))
    time = os.stat(path).st_mtime_ns if only_new else None
    with open(path, 'w', encoding='utf-8') as out:
        out.write(text)
    if only_new:
        os.utime(path, ns=(time, time))


def main(table, rc, header, namespace, first=0):
    rows = [line.rstrip('\n').split('\t', 2) for line in open(table, encoding='utf-8')]
    numbers = [row[0] for row in rows]
    if twice := {number for number in numbers if numbers.count(number) > 1}:
        sys.exit(f'{table}: two texts have the number {", ".join(twice)}')
    rows = [row for row in rows if int(row[0]) >= int(first)]
    with open(rc, 'w', encoding='utf-8') as out:
        out.write('STRINGTABLE\nBEGIN\n')
        out.writelines(f'    {number} "{rc_text(text)}"\n' for number, _, text in rows)
        out.write('END\n')
    names = ''.join(f'constexpr int {name} = {number};\n' for number, name, _ in rows)
    write_if_new(header, f'#pragma once\nnamespace {namespace} {{\n{names}}}\n')


main(*sys.argv[1:])
