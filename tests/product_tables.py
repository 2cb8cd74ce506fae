#!/usr/bin/env python3
"""Looks whether a mistake in the tables of label sheets ends the build and names the row.

product_tables.py PROJECT_FOLDER
"""
import shutil
import subprocess
import sys
import tempfile
from pathlib import Path

MISTAKES = (  # table, a text that stands there, what is written for it, what the build should say
    ('products.tsv', '\nC1\t', '\n!?\t', "sheet '!?' is not in"),
    ('products.tsv', '\nCG\t', '\nC1\t', "sheet 'C1' stands there twice"),
    ('products.tsv', '\nC1\tthree discs', '\nC1\tstaggered', "'staggered' needs rows 2, not 3"),
    ('products.tsv', '\nC1\tthree discs', '\nC1\tthree disks', 'arrangement is'),
    ('products.tsv', '\nC1\tthree discs', '\nC1\t', 'says nothing'),
    ('products.tsv', '\thalved\t', '\tquartered\t', 'marks is'),
    ('products.tsv', '#FFFF00', 'yellow', 'paper is'),
    ('products.tsv', '\tpaper\t', '\tcolour\t', 'the columns should be'),
    ('products-parts.tsv', '\t138\t24.5\t', '\t13,8\t24.5\t', 'x is'),
    ('products-parts.tsv', '7 discs 40\t35\t120\t11.2\t40\t40\n', '', 'extra_labels is 7'),
    ('products-marks.tsv', '\t32 33\t', '\t32 36\t', "shape code '36' stands there twice"),
    ('products-marks.tsv', '\tellipse\t', '\tline\t', 'a line has no width'),
    ('products-outlines.tsv', '\nstar\t', '\nmoon\t', 'outline is'),
    ('products-old-codes.tsv', '\tv1\n', '\tV1\n', "there is no sheet 'V1'"),
    ('formats.tsv', '\n2\t00\t', '\n2\tV1\t', "'V1' means another sheet in older files"),
    ('formats.tsv', '\n2\t00\t', '\n2\t@0\t', "'@0' is kept"),
    ('products-cover-sheets.tsv', '\tdigits and bars\t', '\tdigits\t', 'entries is'),
)


def main(project):
    missed = 0
    for table, before, after, message in MISTAKES:
        with tempfile.TemporaryDirectory() as folder:
            for path in Path(project, 'data').glob('*.tsv'):
                shutil.copy(path, folder)
            text = Path(folder, table).read_text('utf-8')
            Path(folder, table).write_text(text.replace(before, after, 1), 'utf-8')
            command = [sys.executable, f'{project}/tools/make_products.py', folder, f'{folder}/out/products.inc']
            done = subprocess.run(command, capture_output=True, text=True)
        if before not in text or not done.returncode or message not in done.stderr or '.tsv:' not in done.stderr:
            print(f'{table}, {before!r} as {after!r}: expected {message!r}, but got {done.stderr!r}')
            missed += 1
    return missed


sys.exit(bool(main(sys.argv[1])))
