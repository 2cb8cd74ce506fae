#!/usr/bin/env python3
"""Mails written by Python's email library are read by ours to the same parts and texts, and ours by Python's.

interchange_test.py COMMAND...    the command that runs mime_parts
"""
import subprocess
import sys
import tempfile
from email import message_from_bytes
from email.charset import BASE64, QP, Charset
from email.header import Header, decode_header, make_header
from email.mime.application import MIMEApplication
from email.mime.multipart import MIMEMultipart
from email.mime.nonmultipart import MIMENonMultipart

TEXT = 'Grüße aus Köln\n.\nKomma, "Zitat" = Gleichheit; Blank am Ende \n' + 'eine sehr lange Zeile ' * 20 + '\n'


def text_part(text, charset, encoding, kind='plain'):
    chosen = Charset(charset)
    chosen.body_encoding = encoding
    part = MIMENonMultipart('text', kind, charset=charset)
    part.set_payload(text, chosen)
    return part


def with_header(part, subject, charset):
    part['Subject'] = Header(subject, charset)
    part['From'] = Header('Jörg Müller' if charset else 'Max Muster', charset).encode() + ' <max@muster.de>'
    return part


def samples():
    yield with_header(text_part(TEXT, 'utf-8', QP), 'Käse und Öl, ' * 12, 'utf-8')
    yield with_header(text_part(TEXT, 'iso-8859-1', BASE64), 'Maße: 12,5 × 3 mm', 'iso-8859-1')
    yield with_header(text_part('Ελλάδα\n', 'iso-8859-7', QP), 'Plain', None)

    inner = MIMEMultipart('alternative', boundary='grenze.1')  # begins like the outer one
    inner.attach(text_part(TEXT, 'utf-8', BASE64))
    inner.attach(text_part('<p>Grüße</p>', 'iso-8859-1', QP, 'html'))
    outer = MIMEMultipart('mixed', boundary='grenze')
    outer.preamble = 'This is a message with parts.\n'
    outer.attach(inner)
    outer.attach(MIMEApplication(bytes(range(256)), name=Header('Etikett ä.zds', 'utf-8').encode()))
    outer.attach(MIMEApplication(b'', name='leer.bin'))
    yield with_header(outer, 'Etiketten für Öl', 'utf-8')


def value_of(field):
    """Charset and bytes of a value with encoded words."""
    pieces = decode_header(field)
    charset = next((charset for _, charset in pieces if charset), '')
    return charset, b''.join(text if isinstance(text, bytes) else text.encode() for text, _ in pieces)


def seen_by_python(text):
    message = message_from_bytes(text)
    leaves = [part for part in message.walk() if not part.is_multipart()]
    return ([value_of(message[name]) for name in ('Subject', 'From')] +
            [(part.get_content_maintype(), value_of(part.get_param('name', ''))[1], part.get_payload(decode=True))
             for part in leaves])


def seen_by_ours(listing):
    rows = [line.split(' ') for line in listing.splitlines()]
    return [(first, *map(bytes.fromhex, rest)) for first, *rest in rows]


def main(command):
    failures = 0
    with tempfile.TemporaryDirectory() as folder:
        texts = [sample.as_bytes().replace(b'\n', b'\r\n') for sample in samples()]
        for number, text in enumerate(texts):
            with open(f'{folder}/{number}.eml', 'wb') as file:
                file.write(text)
        subprocess.run([*command, 'Z:' + folder.replace('/', '\\')], check=True)
        for number, text in enumerate(texts):
            expected = seen_by_python(text)
            with open(f'{folder}/{number}.parts') as file:
                read = seen_by_ours(file.read())
            with open(f'{folder}/{number}.stored', 'rb') as file:
                stored = file.read()
            for what, found in (('read', read), ('stored', seen_by_python(stored))):
                if found != expected:
                    failures += 1
                    print(f'message {number} {what}:\n  {found}\ninstead of\n  {expected}\n{stored[:2000].decode("latin-1")}')
    return failures > 0


sys.exit(main(sys.argv[1:]))
