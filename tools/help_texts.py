"""Reads the texts in help/, from which the help file and the manual are made. Each file is a chapter:
  # Chapter
  ## Title of a page
  @ Name_of_page Other_name ...     the program opens pages by these names; all show the same text
  Paragraphs, "- " and "1. " lists, **words of the program**, [links|Name_of_page]
"""
import os
import re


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
                pages[-1]['lines'].append(line)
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
