#!/usr/bin/env python3
"""Turns a table of commands (number, name, icon, tooltip, the other that it acts as) into what the program needs of it.

make_commands.py TABLE PREFIX NUMBERS_H LOOKS_INC PICTURES_TSV
PREFIX       of the names; the strips are called MENU_ and BAR_ with it
NUMBERS_H    names of the numbers, for sources and resources
LOOKS_INC    number, cell, tooltip and other number of each command that has any; the table names the text of
             strings-main.tsv. One that acts as another looks like it
PICTURES_TSV a strip of these pictures for menus and one for toolbars, for make_pictures.py
"""
import os
import sys


def main(table, prefix, numbers_h, looks_inc, pictures_tsv):
    with open(table, encoding='utf-8') as lines:
        next(lines)
        rows = [(line.rstrip('\n').split('\t') + [''])[:5] for line in lines]
    icons = list(dict.fromkeys(icon for _, _, icon, _, _ in rows if icon))
    by_name = {name: (number, icon, tooltip) for number, name, icon, tooltip, _ in rows}
    os.makedirs(os.path.dirname(numbers_h), exist_ok=True)
    with open(numbers_h, 'w', encoding='utf-8') as out:
        out.write('#pragma once\n#ifdef RC_INVOKED\n')
        out.writelines(f'#define {prefix}_{name} {number}\n' for number, name, *_ in rows)
        out.write('#else\n')
        out.writelines(f'constexpr int {prefix}_{name} = {number};\n' for number, name, *_ in rows)
        out.write('#endif\n')
    with open(looks_inc, 'w', encoding='utf-8') as out:
        for number, _, icon, tooltip, other in rows:
            other_number, other_icon, other_tooltip = by_name[other] if other else (0, '', '')
            icon, tooltip = icon or other_icon, tooltip or other_tooltip
            if icon or tooltip or other:
                cell, text = icons.index(icon) if icon else -1, f'txt::{tooltip}' if tooltip else 0
                out.write(f'{{{number}, {cell}, {text}, {other_number}}},\n')
    with open(pictures_tsv, 'w', encoding='utf-8') as out:
        out.write('kind\tname\tsize\tplace\ticon\tshows\n')
        for bar, size in ('MENU', 13), ('BAR', 16):
            out.writelines(f'bitmap\t{bar}_{prefix.upper()}\t{size}\t{cell}\t{icon}\t\n' for cell, icon in enumerate(icons))


main(*sys.argv[1:])
