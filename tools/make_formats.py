#!/usr/bin/env python3
"""Turns the table of label sheets into the format database of the program.

make_formats.py TABLE DATABASE
The table has one sheet a line; its first line names the columns. Measures are millimetres. Lines of one group keep
their order. What the bytes mean stands in src/formats/format_record.cpp.
"""
import struct
import sys

import data_table

VERSION = 11
GROUPS = 12
# Texts are moved up by these values and by the place of each character; see FieldShift
SHIFT = {'name': 0x35, 'brand': 0x5B, 'article_number': 0x17, 'description': 0x71, 'extra_text': 0x17}
WIDTH = {'name': 128, 'brand': 33, 'article_number': 33, 'description': 128, 'extra_text': 33}
WORDS = ('category paper_code shape_code orientation corner_style inner_diameter hole_diameter hide_sheet_panel '
         'zoom_command max_zoom turn').split()
COUNTS = 'columns rows extra_labels'.split()
MEASURES = 'label_width label_height left_offset top_offset pitch_x pitch_y'.split()


def text_field(row, name):
    text = row[name].encode('cp1252')
    if len(text) > WIDTH[name]:
        raise ValueError(f'{name} is longer than {WIDTH[name]} characters')
    return bytes((byte + SHIFT[name] + place) % 256 for place, byte in enumerate(text.ljust(WIDTH[name], b'\0')))


def code_field(row):
    code = row['code'].encode('cp1252')
    if len(code) != 2:
        raise ValueError('a code has two characters')
    return bytes((byte + SHIFT['name']) % 256 for byte in code)


def size_field(row, name):
    return f'{float(row[name]):3.1f}'.encode().ljust(9, b'\0')


def record(row):
    return b''.join((
        code_field(row), struct.pack('<H', int(row['number'])),
        *(text_field(row, name) for name in ('name', 'brand', 'article_number', 'description')),
        struct.pack('<H', 0), *(struct.pack('<H', int(row[name])) for name in WORDS),
        struct.pack('<2f', float(row['sheet_width']), float(row['sheet_height'])),
        struct.pack('<h', 0), *(struct.pack('<h', int(row[name])) for name in COUNTS),
        *(struct.pack('<f', float(row[name])) for name in MEASURES),
        size_field(row, 'label_width'), size_field(row, 'label_height'), text_field(row, 'extra_text')))


def main(table, database):
    groups = [[] for _ in range(GROUPS)]
    known = {'code': set(), 'name': set()}
    for row in data_table.read(table):
        try:
            for column, values in known.items():
                if row[column] in values:
                    raise ValueError(f'{column} {row[column]!r} stands there twice')
                values.add(row[column])
            groups[int(row['group']) - 1].append(record(row))
        except (ValueError, IndexError, struct.error) as fault:
            row.fail(fault)
    with open(database, 'wb') as out:
        out.write(struct.pack('<H', VERSION))
        for records in groups:
            out.write(struct.pack('<H', len(records)) + b''.join(records))


main(*sys.argv[1:])
