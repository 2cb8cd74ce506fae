#!/usr/bin/env python3
"""Makes the bitmaps, icons and cursors of a module from SVG icons.

make_pictures.py TABLE SVG_FOLDER OUT_FOLDER RC
A line of the table is one picture: kind, resource name, size in pixels ("16", "50x30", icons "16,32,48"), place, icon
and what it shows. The kinds:
  bitmap  32 bits a pixel with transparency (see ui/pictures.h); the place is its cell in a strip of pictures
  image   a bitmap on a plain ground, which is its place ("white"; the colour of dialogs if empty)
  icon    with all sizes given
  cursor  black with a white edge; the place is its hot spot

An icon is the name of a file in the SVG folder or of the installed icon theme; "base+emblem" lays a small sign over
its lower right corner. Icons are drawn on a grid of 16 pixels. Those for 13 pixels are cut out of it, since shrinking
would blur them.
"""
import io
import os
import re
import struct
import subprocess
import sys
from concurrent.futures import ThreadPoolExecutor
from functools import lru_cache

from PIL import Image, ImageChops, ImageFilter, ImageStat

THEME = '/usr/share/icons/breeze'
DIALOG_COLOUR = '#f0f0f0'
FOLDERS = ('actions', 'devices', 'places', 'mimetypes', 'status', 'apps')
GRID = 16
svg_folder = ''


def icon_file(icon):
    for path in (f'{svg_folder}/{icon}.svg', *(f'{THEME}/{folder}/{GRID}/{icon}.svg' for folder in FOLDERS)):
        if os.path.exists(path):
            return path
    raise ValueError(f'there is no icon {icon!r}')


@lru_cache(maxsize=None)
def render(icon, width, height):
    png = subprocess.run(['rsvg-convert', '--keep-aspect-ratio', '-w', str(width), '-h', str(height), icon_file(icon)],
                         check=True, stdout=subprocess.PIPE).stdout
    picture = Image.open(io.BytesIO(png)).convert('RGBA')
    canvas = Image.new('RGBA', (width, height))
    canvas.paste(picture, ((width - picture.width) // 2, (height - picture.height) // 2))
    return canvas


def draw(icon, width, height):
    base, _, emblem = icon.partition('+')
    picture = render(base, width, height).copy()
    if emblem:
        sign = render(emblem, width, height)
        edge = max(1, width // GRID)
        left, top, right, bottom = sign.getbbox()
        picture.paste((0, 0, 0, 0), (left - edge, top - edge, min(right + edge, width), min(bottom + edge, height)))
        picture.alpha_composite(sign)
    return picture


def narrowed(picture, width):
    """Leaves out columns that look like their neighbours, those in the middle first. All lines stay sharp."""
    def loss(x):
        column, following = (picture.crop((at, 0, at + 1, picture.height)) for at in (x, x + 1))
        return sum(ImageStat.Stat(ImageChops.difference(column, following)).sum), abs(2 * x + 1 - picture.width)
    while picture.width > width:
        x = min(range(picture.width - 1), key=loss)
        rest = picture.crop((x + 1, 0, picture.width, picture.height))
        picture = picture.crop((0, 0, picture.width - 1, picture.height))
        picture.paste(rest, (x, 0))
    return picture


def fit(icon, width, height):
    """The icon in the middle of its cell, as large as whole steps of the grid allow."""
    if is_square(icon):
        side = max(1, (min(width, height) + 3) // GRID) * GRID
        picture = draw(icon, side, side)
        if side > min(width, height):
            picture = narrowed(picture.crop(picture.getbbox()), width).transpose(Image.TRANSPOSE)
            picture = narrowed(picture, height).transpose(Image.TRANSPOSE)
    else:
        picture = draw(icon, width, height)
    cell = Image.new('RGBA', (width, height))
    cell.paste(picture, ((width - picture.width) // 2, (height - picture.height) // 2))
    return cell


def is_square(icon):
    with open(icon_file(icon.partition('+')[0]), encoding='utf-8') as svg:
        box = re.search(r'viewBox="0 0 (\S+) ([^"]+)"', svg.read())
    return not box or box[1] == box[2]


def with_outline(picture):
    """A white edge, so that a cursor is seen on every ground."""
    alpha = picture.getchannel('A').filter(ImageFilter.MaxFilter(3))
    edge = Image.new('RGBA', picture.size, 'white')
    edge.putalpha(alpha)
    edge.alpha_composite(picture)
    return edge


def dib(picture, icon=False):
    """Header and pixels; icons have a mask behind them and count it in their height."""
    bits = 8 * len(picture.getbands())
    stride = (picture.width * bits // 8 + 3) // 4 * 4
    rows = picture.tobytes('raw', 'BGRA' if bits == 32 else 'BGR', stride, -1)  # the last row first
    mask = b''
    if icon:
        clear = ImageChops.invert(picture.getchannel('A')).point(lambda value: 255 if value == 255 else 0).convert('1')
        plain = clear.transpose(Image.FLIP_TOP_BOTTOM).tobytes()
        stride = (picture.width + 7) // 8
        mask = b''.join(plain[i:i + stride].ljust((stride + 3) // 4 * 4, b'\0') for i in range(0, len(plain), stride))
    height = picture.height * (2 if icon else 1)
    return struct.pack('<3I2H6I', 40, picture.width, height, 1, bits, 0, len(rows) + len(mask), 0, 0, 0, 0) + rows + mask


def write_bitmap(path, picture):
    data = dib(picture)
    with open(path, 'wb') as out:
        out.write(struct.pack('<2sI2HI', b'BM', 14 + len(data), 0, 0, 54) + data)


def write_icon(path, pictures, hot_spot=None):
    images = [dib(picture, icon=True) for picture in pictures]
    offset = 6 + 16 * len(images)
    with open(path, 'wb') as out:
        out.write(struct.pack('<3H', 0, 2 if hot_spot else 1, len(images)))
        for picture, image in zip(pictures, images):
            out.write(struct.pack('<4B2H2I', picture.width % 256, picture.height % 256, 0, 0,
                                  *(hot_spot or (1, 32)), len(image), offset))
            offset += len(image)
        out.write(b''.join(images))


def size_of(text):
    width, _, height = text.partition('x')
    return int(width), int(height or width)


def read_table(path):
    pictures = {}
    with open(path, encoding='utf-8') as lines:
        next(lines)
        for number, line in enumerate(lines, 2):
            kind, name, size, place, icon, _ = line.rstrip('\n').split('\t')
            pictures.setdefault((kind, name, size), []).append((place, icon, number))
    return pictures


def make(kind, size, cells):
    """The pictures of one resource and, for a cursor, its hot spot."""
    if kind == 'bitmap':
        width, height = size_of(size)
        strip = Image.new('RGBA', ((max(int(place or 0) for place, _, _ in cells) + 1) * width, height))
        for place, icon, _ in cells:
            strip.paste(fit(icon, width, height), (int(place or 0) * width, 0))
        return [strip], None
    (place, icon, _), = cells
    if kind == 'image':
        image = Image.new('RGBA', size_of(size), place or DIALOG_COLOUR)
        image.alpha_composite(fit(icon, *image.size))
        return [image.convert('RGB')], None
    if kind == 'icon':
        return [fit(icon, *size_of(one)) for one in size.split(',')], None
    canvas = Image.new('RGBA', (32, 32))  # the size that every display takes
    canvas.paste(draw(icon, *size_of(size)), (1, 1))
    x, y = place.split(',')
    return [with_outline(canvas)], (int(x) + 1, int(y) + 1)


def main(table, svgs, out, rc):
    global svg_folder
    svg_folder = svgs
    os.makedirs(out, exist_ok=True)
    pictures = read_table(table)

    def job(item):
        (kind, name, size), cells = item
        try:
            images, hot_spot = make(kind, size, cells)
        except (ValueError, subprocess.CalledProcessError) as fault:
            sys.exit(f'{table}:{cells[0][2]}: {fault}')
        kind = 'bitmap' if kind == 'image' else kind
        path = f'{out}/{kind}_{re.sub("[^A-Za-z0-9_]", "-", name)}'
        if kind == 'bitmap':
            write_bitmap(path, images[0])
        else:
            write_icon(path, images, hot_spot)
        # A quoted name needs something between it and the path before it, which would swallow it
        resource = name if re.fullmatch(r'\w+', name) else f'LANGUAGE 9, 1\n"{name}"'
        return f'{resource} {kind.upper()} "{path}"\n'

    with ThreadPoolExecutor(os.cpu_count()) as pool:
        lines = list(pool.map(job, pictures.items()))
    with open(rc, 'w', encoding='utf-8') as resources:
        resources.writelines(lines)


main(*sys.argv[1:])
