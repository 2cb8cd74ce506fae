"""Reads tables of data/ for the tools that make something of them."""
import re
import sys


class Row(dict):
    """The cells of a line by the names of their columns. What is wrong with one ends the build and names the line."""

    def fail(self, fault):
        sys.exit(f'{self.place}: {fault}')

    def match(self, column, pattern, example):
        return re.fullmatch(pattern, self[column]) or self.fail(
            f'{column} is {self[column]!r} and should look like {example!r}')

    def number(self, column):  # as it is written; an empty cell is 0
        return self.match(column, r'(-?\d+(\.\d+)?)?', '12.5')[0] or '0'

    def one_of(self, column, known):
        if self[column] not in known:
            self.fail(f'{column} is {self[column]!r} and should be one of: {", ".join(filter(None, known))}')
        return self[column]


def read(path, columns=None):
    with open(path, encoding='utf-8', newline='') as lines:
        header = next(lines).rstrip('\r\n').split('\t')
        if columns and header != columns:
            sys.exit(f'{path}:1: the columns should be: {" ".join(columns)}')
        rows = []
        for number, line in enumerate(lines, 2):
            cells = line.rstrip('\r\n').split('\t')
            rows.append(Row(zip(header, cells)))
            rows[-1].place = f'{path}:{number}'
            if len(cells) != len(header):
                rows[-1].fail(f'{len(cells)} cells for {len(header)} columns')
    return rows
