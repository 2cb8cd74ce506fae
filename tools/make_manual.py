#!/usr/bin/env python3
"""Makes the manual, a PDF for reading and printing, from the texts in help/ (see help_texts.py).

make_manual.py HELP_FOLDER [PICTURE ...] MANUAL
Its pages are those of the help file, with the same links between them. A picture stands at the head of the chapter whose
file has its name.
"""
import html
import os
import re
import sys

from help_texts import blocks, read_pages
from reportlab.lib.colors import HexColor
from reportlab.lib.pagesizes import A4
from reportlab.lib.styles import ParagraphStyle
from reportlab.lib.units import mm
from reportlab.platypus import CondPageBreak, Image, ListFlowable, PageBreak, Paragraph, SimpleDocTemplate, Spacer
from reportlab.platypus.tableofcontents import TableOfContents

ORANGE = HexColor('#c8501e')
TEXT = ParagraphStyle('text', fontName='Helvetica', fontSize=10, leading=14, spaceAfter=2 * mm)
TITLE = ParagraphStyle('title', TEXT, fontName='Helvetica-Bold', fontSize=28, leading=34, textColor=ORANGE)
CHAPTER = ParagraphStyle('chapter', TITLE, fontSize=18, leading=24, spaceAfter=4 * mm)
PAGE = ParagraphStyle('page', TEXT, fontName='Helvetica-Bold', fontSize=12, spaceBefore=4 * mm)


PLACES = {}  # of all names of pages: the name by which the manual knows the page
CONTENTS = [ParagraphStyle('contents', TEXT, fontName='Helvetica-Bold', spaceBefore=3 * mm, spaceAfter=0),
            ParagraphStyle('contents of a chapter', TEXT, leftIndent=6 * mm, spaceAfter=0)]


class Manual(SimpleDocTemplate):
    def afterFlowable(self, flowable):
        """Headings go into the table of contents and the bookmarks."""
        level = {CHAPTER.name: 0, PAGE.name: 1}.get(getattr(flowable, 'style', TEXT).name)
        if level is None:
            return
        title, place = flowable.getPlainText(), flowable.place
        self.canv.bookmarkPage(place)
        self.canv.addOutlineEntry(title, place, level, closed=True)
        self.notify('TOCEntry', (level, title, self.page, place))


def heading(title, style, place):
    paragraph = Paragraph(marked(title), style)
    paragraph.place = place
    return paragraph


def marked(text):
    text = re.sub(r'\[([^|\]]+)\|([^\]]+)\]', lambda link: f'<a href="#{PLACES[link[2].lower()]}" color="#0a5a9c">{link[1]}</a>',
                  html.escape(text, quote=False))
    return re.sub(r'\*\*(.+?)\*\*', r'<b>\1</b>', text)


def flow(page):
    yield CondPageBreak(30 * mm)  # a heading has its first lines with it, also those of a list
    yield heading(page['title'], PAGE, page['names'][0])
    for kind, items in blocks(page['lines']):
        texts = [Paragraph(marked(item), TEXT) for item in items]
        if kind == 'p':
            yield texts[0]
        else:
            yield ListFlowable(texts, bulletType='1' if kind == 'ol' else 'bullet', leftIndent=6 * mm)


def shown(picture):
    image = Image(picture, 90 * mm, 90 * mm, kind='proportional', hAlign='LEFT')
    image.spaceAfter = 4 * mm
    return image


def number_page(canvas, document):
    canvas.setFont('Helvetica', 8)
    canvas.drawRightString(A4[0] - 20 * mm, 12 * mm, str(document.page))


def main(texts, *others):
    *pictures, manual = others
    picture_of = {os.path.splitext(os.path.basename(picture))[0]: picture for picture in pictures}
    pages, chapter = read_pages(texts), None
    PLACES.update((name.lower(), page['names'][0]) for page in pages for name in page['names'])
    story = [Spacer(1, 60 * mm), Paragraph('Quorvantel', TITLE), Paragraph('Etiketten gestalten und drucken', TEXT), PageBreak(),
             Paragraph('Inhalt', ParagraphStyle('heading of the contents', CHAPTER)), TableOfContents(levelStyles=CONTENTS, dotsMinLevel=0)]
    for page in pages:
        if page['chapter'] != chapter:
            chapter = page['chapter']
            story += [PageBreak(), heading(chapter, CHAPTER, chapter)]
            if page['file'] in picture_of:
                story.append(shown(picture_of[page['file']]))
        story += flow(page)
    document = Manual(manual, pagesize=A4, title='Quorvantel', author='', leftMargin=25 * mm, rightMargin=25 * mm,
                      topMargin=20 * mm, bottomMargin=20 * mm)
    document.multiBuild(story, onLaterPages=number_page)


main(*sys.argv[1:])
