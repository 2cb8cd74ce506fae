#!/usr/bin/env python3
"""Makes the help file from the texts in help/ (see help_texts.py).

make_help.py HELP_FOLDER SOURCE_FOLDER HELP_FILE
Refuses links and sources that name a page that is not there.
"""
import html
import os
import re
import struct
import subprocess
import sys
import tempfile

from help_texts import blocks, named_in_sources, read_pages

STYLE = '''body { font: 10pt Tahoma, Arial, sans-serif; margin: 1.5em; max-width: 42em; color: #222; }
h1 { font-size: 15pt; color: #c8501e; border-bottom: 1px solid #ccc; padding-bottom: .2em; }
li { margin: .25em 0; } a { color: #0a5a9c; } .chapter { color: #777; font-size: 9pt; }'''
START = 'willkommen'
PROJECT = f'''[OPTIONS]
Compatibility=1.1 or later
Compiled file=help.chm
Contents file=contents.hhc
Index file=index.hhk
Default topic={START}.htm
Title=Quorvantel
Language=0x407 Deutsch
Full-text search=Yes

[FILES]
'''


def inline(text, known):
    def link(match):
        if match[2].lower() not in known:
            sys.exit(f'help: there is no page {match[2]!r}')
        return f'<a href="{match[2]}.htm">{match[1]}</a>'
    text = re.sub(r'\*\*(.+?)\*\*', r'<b>\1</b>', html.escape(text, quote=False))
    return re.sub(r'\[([^|\]]+)\|([^\]]+)\]', link, text)


def body(lines, known):
    out = []
    for kind, items in blocks(lines):
        texts = [inline(item, known) for item in items]
        if kind == 'p':
            out.append(f'<p>{texts[0]}</p>')
        else:
            out.append(f'<{kind}>' + ''.join(f'<li>{text}</li>' for text in texts) + f'</{kind}>')
    return '\n'.join(out)


def document(title, chapter, content):
    return (f'<html><head><meta http-equiv="Content-Type" content="text/html; charset=windows-1252"><title>{title}</title>'
            f'<style>{STYLE}</style></head>\n<body><div class="chapter">{chapter}</div><h1>{title}</h1>\n{content}\n</body></html>\n')


def site_map(entries):
    """The format of the viewer for contents and index: (depth, title, page)."""
    out, depth = ['<html><body>'], 0
    for level, title, page in entries:
        out += ['<ul>'] * (level - depth) + ['</ul>'] * (depth - level)
        depth = level
        place = f'<param name="Local" value="{page}.htm">' if page else ''
        out.append(f'<li><object type="text/sitemap"><param name="Name" value="{html.escape(title)}">{place}</object>')
    return '\n'.join(out + ['</ul>'] * depth + ['</body></html>'])


def write(path, text):
    with open(path, 'w', encoding='cp1252', errors='xmlcharrefreplace') as out:
        out.write(text)


def write_pages(work, pages, sources):
    """Gives the names of all pages."""
    known = {name.lower() for page in pages for name in page['names']}
    missing = [f'{place}: there is no help page {name!r}' for name, place in named_in_sources(sources).items()
               if name.lower() not in known]
    if missing:
        sys.exit('\n'.join(missing))
    texts = {name: document(html.escape(page['title']), page['chapter'], body(page['lines'], known))
             for page in pages for name in page['names']}
    for name, text in texts.items():
        write(f'{work}/{name}.htm', text)
    return list(texts)


def write_contents(work, pages):
    entries, chapter = [], None
    for page in pages:
        if page['chapter'] != chapter:
            chapter = page['chapter']
            entries.append((1, chapter, ''))
        entries.append((2, page['title'], page['names'][0]))
    write(f'{work}/contents.hhc', site_map(entries))
    by_title = sorted(pages, key=lambda page: page['title'].lower())
    write(f'{work}/index.hhk', site_map([(1, page['title'], page['names'][0]) for page in by_title]))


def compile_pages(work, names):
    with open(f'{work}/help.hhp', 'w', encoding='utf-8') as project:
        project.write(PROJECT + ''.join(f'{name}.htm\n' for name in names))
    made = subprocess.run(['chmcmd', 'help.hhp'], cwd=work, stdout=subprocess.PIPE, stderr=subprocess.STDOUT)
    if made.returncode or not os.path.exists(f'{work}/help.chm'):
        sys.exit(made.stdout.decode(errors='replace'))


def with_whole_directory(help_file):
    """The compiler's header begins the directory of pages with its second block; not all readers notice."""
    directory, = struct.unpack_from('<Q', help_file, 0x48)
    struct.pack_into('<I', help_file, directory + 0x20, 0)
    return help_file


def main(texts, sources, target):
    pages = read_pages(texts)
    with tempfile.TemporaryDirectory() as work:
        names = write_pages(work, pages, sources)
        write_contents(work, pages)
        compile_pages(work, names)
        with open(f'{work}/help.chm', 'rb') as made, open(target, 'wb') as out:
            out.write(with_whole_directory(bytearray(made.read())))


main(*sys.argv[1:])
