#!/usr/bin/env python3
"""make_backdrop.py SVG OUT: a picture of 256 colours that fills the screen behind a window or lies below a label; a
bitmap file where the name says so, else packed."""
import io
import subprocess
import sys

from PIL import Image

svg, out = sys.argv[1:]
png = subprocess.run(['rsvg-convert', '-w', '1280', svg], check=True, stdout=subprocess.PIPE).stdout
Image.open(io.BytesIO(png)).convert('RGB').quantize(256).save(out, 'BMP' if out.lower().endswith('.bmp') else 'PNG')
