#!/usr/bin/env python3
"""Makes the manual, a PDF for reading and printing, from the texts in help/ (see help_texts.py).

make_manual.py HELP_FOLDER MANUAL
"""
import html
import re
import sys

from help_texts import blocks, read_pages
from reportlab.lib.colors import HexColor
from reportlab.lib.pagesizes import A4
from reportlab.lib.styles import ParagraphStyle
from reportlab.lib.units import mm
from reportlab.platypus import ListFlowable, PageBreak, Paragraph, SimpleDocTemplate, Spacer

ORANGE = HexColor('#c8501e')
TEXT = ParagraphStyle('text', fontName='Helvetica', fontSize=10, leading=14, spaceAfter=2 * mm)
TITLE = ParagraphStyle('title', TEXT, fontName='Helvetica-Bold', fontSize=28, leading=34, textColor=ORANGE)
CHAPTER = ParagraphStyle('chapter', TITLE, fontSize=18, leading=24, spaceAfter=4 * mm)
PAGE = ParagraphStyle('page', TEXT, fontName='Helvetica-Bold', fontSize=12, spaceBefore=4 * mm, keepWithNext=True)


def marked(text):
    text = re.sub(r'\[([^|\]]+)\|[^\]]+\]', r'\1', html.escape(text, quote=False))
    return re.sub(r'\*\*(.+?)\*\*', r'<b>\1</b>', text)


def flow(page):
    yield Paragraph(marked(page['title']), PAGE)
    for kind, items in blocks(page['lines']):
        texts = [Paragraph(marked(item), TEXT) for item in items]
        if kind == 'p':
            yield texts[0]
        else:
            yield ListFlowable(texts, bulletType='1' if kind == 'ol' else 'bullet', leftIndent=6 * mm)


def number_page(canvas, document):
    canvas.setFont('Helvetica', 8)
    canvas.drawRightString(A4[0] - 20 * mm, 12 * mm, str(document.page))


def main(texts, manual):
    story, chapter = [Spacer(1, 60 * mm), Paragraph('Quorvantel', TITLE), Paragraph('Etiketten gestalten und drucken', TEXT)], None
    for page in read_pages(texts):
        if page['chapter'] != chapter:
            chapter = page['chapter']
            story += [PageBreak(), Paragraph(marked(chapter), CHAPTER)]
        story += flow(page)
    document = SimpleDocTemplate(manual, pagesize=A4, title='Quorvantel', author='', leftMargin=25 * mm, rightMargin=25 * mm,
                                 topMargin=20 * mm, bottomMargin=20 * mm)
    document.build(story, onLaterPages=number_page)


main(*sys.argv[1:])
