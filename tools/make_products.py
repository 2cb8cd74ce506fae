#!/usr/bin/env python3
"""Turns what is known of single label sheets beyond their measures into the records of src/formats/product.h.

make_products.py DATA_FOLDER RECORDS_INC
products.tsv has a row for each sheet of formats.tsv of which there is more to tell. Some of its cells name rows of the
tables products-*.tsv, where all rows of one name belong together. Measures are millimetres. What makes no sense ends
the build.
"""
import os
import sys

import data_table

PRODUCTS = 'code arrangement parts marks paper outline picture window back strips cover_sheet rings in_lists'.split()
PARTS = 'parts shape_code x y width height'.split()
MARKS = 'marks shape_codes mark x y to_x to_y width height corner pen color points'.split()
OUTLINES = 'outline view points'.split()
COVER_SHEETS = ('cover_sheet tabs last_number distance first_line from to inset '
                'fields field_distance field_from field_to field_height '
                'entries entry_for entry_at entry_side entry_font').split()
OLD_CODES = 'old_code document code'.split()

# What a cell asks of the row in formats.tsv
NEEDS = {'three discs': {'columns': '1', 'rows': '3'}, 'staggered': {'columns': '1', 'rows': '2'},
         'window': {'group': '8'}, 'back': {'group': '8'}, 'strips': {'group': '6'}, 'cover_sheet': {'group': '12'},
         'rings': {'shape_code': '35'}}
# Which cells each mark may have
SHAPES = {'line': 'x y to_x to_y pen', 'half ring': 'x y to_x to_y pen', 'frame': 'x y width height pen',
          'ellipse': 'x y width height pen', 'centred ellipse': 'width height pen', 'block': 'x y width height color',
          'round frame': 'x y to_x to_y width height corner pen', 'polyline': 'x y pen points'}
# For documents of which kind an old code holds, and in which groups of formats.tsv these find their sheets
DOCUMENTS = {'': (-1, range(1, 13)), 'label': (1, (1, 2, 3, 4, 5, 6, 7, 12)), 'card': (2, (9, 10, 11, 12))}
ENTRIES = '', 'numbers', 'digits and bars', 'letters', 'letters apart', 'months'
NUMBER = r'-?\d+(?:\.\d+)?'

arrays = []  # that the records point to, in the order in which they must stand


def array(of, items):
    values = ', '.join(items)  # which may make arrays of their own
    arrays.append(f'static constexpr {of} data_{len(arrays)}[] = {{{values}}};\n')
    return f'data_{len(arrays) - 1}'


# ---- Cells

def literal(text):
    return '"' + text.replace('\\', '\\\\').replace('"', '\\"') + '"'


def constant(of, text):
    return f'{of}::{text.replace(" ", "_")}'


def color(row, column):
    return 'RGB(0x{}, 0x{}, 0x{})'.format(*row.match(column, '#(..)(..)(..)', '#FF8000').groups())


def points(row):
    row.match('points', f'{NUMBER},{NUMBER}( {NUMBER},{NUMBER})+', '0,8 66.5,8 66.5,0')
    return array('PointMm', [f'{{{point}}}' for point in row['points'].split()])


def guide_place(row, column):
    """Millimetres from the left or top side of the label, with a minus from the other one, or a place by its name"""
    place, px, units = row.match(
        column, rf'(start|end|middle|third|two thirds|{NUMBER})(?: ([+-]\d+)px)?(?: ([+-]\d+)u)?', '-12.5').groups('0')
    if place[-1].isdigit():
        place, mm = 'far_side' if place[0] == '-' else 'near_side', place.lstrip('-')
    else:
        mm = 0
    return f'{{{constant("GuidePlace", place)}, {mm}, {int(px)}, {int(units)}}}'


def extent(row, begin, end):
    """From one place to another. Without the second a mark stays at the first, without both it goes all the way."""
    if not row[begin]:
        return '{GuidePlace::start}', '{GuidePlace::end}'
    return guide_place(row, begin), guide_place(row, end if row[end] else begin)


# ---- Rows of the other tables

def parts(rows):
    return array('PartRect', ['{' + ', '.join(row.number(column) for column in PARTS[1:]) + '}' for row in rows])


def mark(row):
    (x, to_x), (y, to_y) = extent(row, 'x', 'to_x'), extent(row, 'y', 'to_y')
    shape = row.one_of('mark', SHAPES)
    for column in MARKS[3:]:
        if row[column] and column not in SHAPES[shape].split():
            row.fail(f'a {shape} has no {column}')
    way = f'.way = {points(row)}, ' if shape == 'polyline' else ''
    pen = row.one_of('pen', ('', 'dashed', 'solid', 'dotted', 'black')) or 'dashed'
    return (f'{{.shape = {constant("GuideMark", shape)}, .a = {{{x}, {y}}}, .b = {{{to_x}, {to_y}}}, '
            f'.size = {{{row.number("width")}, {row.number("height")}}}, .corner_mm = {row.number("corner")}, {way}'
            f'.pen = GuidePen::{pen}, .color = {color(row, "color") if row["color"] else 0}}}')


def marks(rows):
    return array('GuideMark', map(mark, rows))


def outline(rows):
    return points(rows[0]) if len(rows) == 1 else rows[1].fail('the outline of a label is one line')


def back(rows):
    """Of an envelope. The user chooses a view by a text of strings-main.tsv or by a single letter."""
    views = []
    for view in dict.fromkeys(row['view'] for row in rows):
        text = f'0, {literal(view)}' if len(view) == 1 else f'txt::{view}, nullptr'
        lines = [points(row) for row in rows if row['view'] == view]
        views.append(f'{{{text}, {array("std::span<const PointMm>", lines)}}}')
    return array('EnvelopeView', views)


def cover_sheet(rows):
    row, = rows
    number = [row.number(column) for column in COVER_SHEETS[1:13]]
    entries = constant('TabEntries', row.one_of('entries', ENTRIES) or 'none')
    per, side = ('tab', 'begins') if not row['entries'] else (
        row.one_of('entry_for', ('tab', 'line')), row.one_of('entry_side', ('begins', 'ends')))
    return array('CoverSheet', [f'{{{", ".join(number[:7])}, {{{", ".join(number[7:])}}}, {{{entries}, '
                                f'TabEntries::per_{per}, {row.number("entry_at")}, TabEntries::{side}, '
                                f'{row.number("entry_font")}}}}}'])


class Groups:
    """The rows of another table by their name in the first column, and what was made of them"""

    def __init__(self, path, columns):
        self.rows, self.made = {}, {}
        for row in data_table.read(path, columns):
            self.rows.setdefault(row[columns[0]], []).append(row)

    def of(self, row, column, make):
        name = row.one_of(column, self.rows)
        if name not in self.made:
            self.made[name] = make(self.rows[name])
        return self.made[name]

    def refuse_unused(self):
        for name in self.rows.keys() - self.made.keys():
            self.rows[name][0].fail(f'no sheet has {name!r}')


# ---- Sheets

def window(row):
    width, height, x, y = row.match(
        'window', rf'({NUMBER})x({NUMBER}) at ({NUMBER}) ({NUMBER})', '90x45 at 120 50').groups()
    return f'{{{x}, {y}, {width}, {height}}}'


def strips(row):
    count, along, first, distance = row.match(
        'strips', rf'(\d+)( along)?(?: from ({NUMBER}) every ({NUMBER}))?', '4 from 71 every 29').groups('0')
    return f'{{{count}, {first}, {distance}, {"false" if along == "0" else "true"}}}'


def check_needs(row, sheet):
    for column in filter(row.get, PRODUCTS[1:]):
        for needed, value in NEEDS.get(column, NEEDS.get(row[column], {})).items():
            if sheet[needed] != value:
                row.fail(f'{column} {row[column]!r} needs {needed} {value}, not {sheet[needed]} as in {sheet.place}')


def record(row, groups):
    """What the sheet has beyond the usual, as the fields of its record"""
    cells = {
        'arrangement': lambda: constant('Arrangement', row.one_of('arrangement', ('three discs', 'staggered'))),
        'parts': lambda: groups['parts'].of(row, 'parts', parts),
        'marks': lambda: groups['marks'].of(row, 'marks', marks),
        'paper': lambda: color(row, 'paper'),
        'outline': lambda: groups['outlines'].of(row, 'outline', outline),
        'picture': lambda: literal(row['picture']),
        'window': lambda: window(row),
        'back': lambda: groups['outlines'].of(row, 'back', back),
        'strips': lambda: strips(row),
        'cover_sheet': lambda: groups['cover-sheets'].of(row, 'cover_sheet', cover_sheet),
        'rings': lambda: constant('Rings', row.one_of('rings', ('hole', 'edge'))),
        'in_lists': lambda: constant('InLists', row.one_of('in_lists', ('plastic card', 'DIN', 'with marks')))}
    if row['outline'] == 'none':
        cells['outline'] = lambda: '{}, .is_cut_to_shape = false'
    fields = [f'.{column} = {make()}' for column, make in cells.items() if row[column]]
    if not fields:
        row.fail('says nothing of this sheet')
    return f'{{.code = {literal(row["code"])}, {", ".join(fields)}}}'


def marks_by_shape(groups, known):
    """Older sheets name their marks by a shape code, in which they go with the label into its file."""
    shapes = {}
    for row in (row for rows in groups.rows.values() for row in rows if row['shape_codes']):
        for code in row['shape_codes'].split():
            if code in shapes or code not in known:
                row.fail(f'shape code {code!r} ' + ('stands there twice' if code in shapes else 'has no sheet'))
            shapes[code] = groups.of(row, 'marks', marks)
    return [f'{{{code}, {name}}}' for code, name in shapes.items()]


def old_code(row, sheets):
    """A sheet under a code that older versions used for it, in documents of a kind or in all"""
    doc_kind, groups = DOCUMENTS[row.one_of('document', DOCUMENTS)]
    today = sheets.get(row['old_code'])
    if today and int(today['group']) in groups:
        today.fail(f'code {row["old_code"]!r} means another sheet in older files, see {row.place}')
    if row['code'] not in sheets:
        row.fail(f'there is no sheet {row["code"]!r}')
    return f'{{{literal(row["old_code"])}, {doc_kind}, {literal(row["code"])}}}'


def main(folder, records_inc):
    formats, products = os.path.join(folder, 'formats.tsv'), os.path.join(folder, 'products.tsv')
    sheets = {row['code']: row for row in data_table.read(formats)}
    groups = {table: Groups(os.path.join(folder, f'products-{table}.tsv'), columns)
              for table, columns in (('parts', PARTS), ('marks', MARKS), ('outlines', OUTLINES),
                                     ('cover-sheets', COVER_SHEETS))}
    records, part_counts = {}, {}
    for row in data_table.read(products, PRODUCTS):
        code = row['code']
        if code not in sheets or code in records:
            row.fail(f'sheet {code!r} ' + ('stands there twice' if code in records else f'is not in {formats}'))
        check_needs(row, sheets[code])
        records[code] = record(row, groups)
        part_counts[code] = len(groups['parts'].rows.get(row['parts'], ()))
    for code, sheet in sheets.items():
        if code.startswith('@') or code in ('°°', '**'):
            sheet.fail(f'code {code!r} is kept for own formats, banners and marks in files')
        count = part_counts.get(code, 0)
        if int(sheet['extra_labels']) != count:
            sheet.fail(f'extra_labels is {sheet["extra_labels"]}, but {products} gives it {count} parts')

    shape_codes = {sheet['shape_code'] for sheet in sheets.values()}
    shape_codes |= {part['shape_code'] for rows in groups['parts'].rows.values() for part in rows}
    by_shape = marks_by_shape(groups['marks'], shape_codes)
    for group in groups.values():
        group.refuse_unused()
    old_codes = [old_code(row, sheets)
                 for row in data_table.read(os.path.join(folder, 'products-old-codes.tsv'), OLD_CODES)]
    os.makedirs(os.path.dirname(records_inc), exist_ok=True)
    with open(records_inc, 'w', encoding='utf-8') as out:
        out.writelines(arrays)
        out.write(f'static constexpr ShapeMarks marks_by_shape[] = {{{", ".join(by_shape)}}};\n')
        out.write(f'static constexpr OldCode old_codes[] = {{{", ".join(old_codes)}}};\n')
        in_order = [records[code] for code in sorted(records, key=lambda code: code.encode('cp1252'))]
        out.write(f'static constexpr Product products[] = {{{", ".join(in_order)}}};\n')


main(*sys.argv[1:])
