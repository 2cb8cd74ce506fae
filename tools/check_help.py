#!/usr/bin/env python3
"""Names the pages that the program opens and that the directory of the help file does not list, and the ways through
menus of which the help tells and that are not there.

check_help.py HELP_FILE SOURCE_FOLDER HELP_FOLDER MENU_FILE...
"""
import re
import struct
import sys

from help_texts import named_in_sources, read_pages, ways_through_menus


def number_at(data, place):
    """Seven bits in a byte, the highest first; gives the place behind it too."""
    value = 0
    while True:
        value = value << 7 | data[place] & 0x7F
        place += 1
        if data[place - 1] < 0x80:
            return value, place


def listed_pages(data):
    """Reads block after block, from the one that the header calls the first."""
    directory, = struct.unpack_from('<Q', data, 0x48)
    header_size, _, block_size = struct.unpack_from('<3I', data, directory + 8)
    block, = struct.unpack_from('<i', data, directory + 0x20)
    while block >= 0:
        start = directory + header_size + block * block_size
        unused, _, _, block = struct.unpack_from('<IIii', data, start + 4)
        place = start + 20
        while place < start + block_size - unused:
            length, place = number_at(data, place)
            yield data[place:place + length].decode()
            place += length
            for _ in range(3):  # where it lies
                _, place = number_at(data, place)


def main(help_file, sources, texts, *menus):
    with open(help_file, 'rb') as file:
        listed = {name.lower() for name in listed_pages(file.read())}
    missing = [name for name in sorted(named_in_sources(sources)) if f'/{name}.htm'.lower() not in listed]
    ways = set()
    for menu in menus:
        with open(menu, encoding='utf-8') as file:
            for way, _ in ways_through_menus(file):
                ways.update(' > '.join(way[start:]) for start in range(len(way)))  # with all menus above it, or some
    for page in read_pages(texts):
        told = re.findall(r'\*\*([^*]+ > [^*]+)\*\*', '\n'.join(page['lines']))
        missing += [f'{page["title"]}: {way}' for way in told if way not in ways]
    sys.exit('\n'.join(missing) or 0)


main(*sys.argv[1:])
