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
    """The pages that the program opens."""
    names = set()
    for where, _, files in os.walk(folder):
        for file in files:
            with open(os.path.join(where, file), encoding='utf-8') as source:
                names.update(re.findall(r'"([^"/\\]+)\.htm"', source.read()))
    return names


def blocks(lines):
    """What stands between empty lines: ('p', [text]), or ('ul' or 'ol', items)."""
    for block in re.split(r'\n{2,}', '\n'.join(lines).strip()):
        items = re.split(r'(?m)^(?:- |\d+\. )', block)
        if len(items) > 1 and not items[0]:
            yield 'ul' if block.startswith('- ') else 'ol', [item.strip() for item in items[1:]]
        else:
            yield 'p', [block]
