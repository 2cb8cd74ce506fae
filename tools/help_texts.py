"""Reads the texts in help/, from which the help file and the manual are made. Each file is a chapter:
  # Chapter
  ## Title of a page
  @ Name_of_page Other_name ...     the program opens pages by these names; all show the same text
  Paragraphs, "- " and "1. " lists, **words of the program**, [links|Name_of_page]
  {keys}                             the keys of all commands that stand in the main menu
"""
import os
import re

MENUS = os.path.join(os.path.dirname(__file__), '../resources/main/menus.rc')
KEYS = {'VK_BACK': 'Rücktaste', 'VK_DELETE': 'Entf', 'VK_APPS': 'Menütaste', 'VK_OEM_102': '<'}


def ways_through_menus(lines):
    """Each item with all menus above it, and its command."""
    above = []
    for line in lines:
        if item := re.match(r'\s*(POPUP|MENUITEM) "(.+?)"(?:, (\w+))?', line):
            way = above + [item[2].replace('&', '')]
            yield way, item[3]
            if item[1] == 'POPUP':
                above = way
        elif line.strip() == 'END':
            above = above[:-1]


def list_of_keys():
    with open(MENUS, encoding='utf-8') as file:
        menus, accelerators = file.read().split(' ACCELERATORS\n')
    keys = {}
    for key, command, modifiers in re.findall(r'(?m)^ +"?(\w+)"?, (command_\w+), VIRTKEY(.*)', accelerators):
        name = KEYS.get(key, key.removeprefix('VK_'))
        held = [german for word, german in (('CONTROL', 'Strg'), ('ALT', 'Alt'), ('SHIFT', 'Umschalt')) if word in modifiers]
        keys.setdefault(command, []).append('+'.join(held + [name]))
    for way, command in ways_through_menus(menus.split('IDR_MENU1')[0].splitlines()):
        if command in keys:
            yield f'- {" oder ".join(keys.pop(command))}: **{" > ".join(way)}**'


def read_chapter(path):
    chapter, pages, name = '', [], os.path.splitext(os.path.basename(path))[0]
    with open(path, encoding='utf-8') as lines:
        for line in map(str.strip, lines):
            if line.startswith('## '):
                pages.append({'title': line[3:], 'names': [], 'lines': [], 'chapter': chapter, 'file': name})
            elif line.startswith('# '):
                chapter = line[2:]
            elif line.startswith('@ '):
                pages[-1]['names'] += line[2:].split()
            elif pages:
                pages[-1]['lines'] += list_of_keys() if line == '{keys}' else [line]
    return pages


def read_pages(folder):
    return [page for file in sorted(os.listdir(folder)) for page in read_chapter(os.path.join(folder, file))]


def named_in_sources(folder):
    """The pages that the program opens, each with the last place that names it."""
    places = {}
    for where, _, files in os.walk(folder):
        for file in files:
            path = os.path.join(where, file)
            with open(path, encoding='utf-8') as source:
                for number, line in enumerate(source, 1):
                    places.update((name, f'{path}:{number}') for name in re.findall(r'"([^"/\\]+)\.htm"', line))
    return places


def blocks(lines):
    """What stands between empty lines: ('p', [text]), or ('ul' or 'ol', items)."""
    for block in re.split(r'\n{2,}', '\n'.join(lines).strip()):
        items = re.split(r'(?m)^(?:- |\d+\. )', block)
        if len(items) > 1 and not items[0]:
            yield 'ul' if block.startswith('- ') else 'ol', [item.strip() for item in items[1:]]
        else:
            yield 'p', [block]
