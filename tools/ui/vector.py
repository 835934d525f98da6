"""Turns SVG drawings into the game's pictures, and the palette that they share."""
import io
import os
import subprocess
import tempfile
from pathlib import Path

import numpy as np
from PIL import Image
from scipy import ndimage

CONTENT = Path(__file__).resolve().parents[2] / 'content'

FELT, NIGHT, STITCH, QUIET = '#2F3468', '#1B1D40', '#7F88CC', '#C9CEF5'
PAPER, EDGE, INK = '#FFF6E2', '#D9BF92', '#3A2A40'
GOLD, DARK_GOLD = '#FFCB4D', '#D98E22'

fonts = tempfile.NamedTemporaryFile('w', suffix='.conf')
fonts.write(f'<fontconfig><dir>{CONTENT}/fonts</dir><cachedir>{tempfile.gettempdir()}/fonts</cachedir></fontconfig>')
fonts.flush()


def render(path, drawing, view, scale, margin=0):
    """Writes the part `view` (left, top, width, height) of a drawing to content/`path`.png, its edges repeated for `margin` pixels."""
    left, top, width, height = view
    svg = (f'<svg xmlns="http://www.w3.org/2000/svg" viewBox="{left} {top} {width} {height}" width="{round(width * scale)}" '
           f'height="{round(height * scale)}" stroke-linecap="round" stroke-linejoin="round">{drawing}</svg>')
    png = subprocess.run(['rsvg-convert'], input=svg.encode(), stdout=subprocess.PIPE, check=True,
                         env={**os.environ, 'FONTCONFIG_FILE': fonts.name}).stdout
    pixels = np.array(Image.open(io.BytesIO(png)).convert('RGBA'))
    save(path, np.pad(pixels, ((margin, margin), (margin, margin), (0, 0)), 'edge'))


def save(path, pixels):
    """Clear pixels take the colour of the nearest visible one, or filtering would draw dark fringes."""
    rows, columns = ndimage.distance_transform_edt(pixels[..., 3] < 8, return_distances=False, return_indices=True)
    pixels[..., :3] = pixels[rows, columns, :3]
    file = CONTENT / f'{path}.png'
    file.parent.mkdir(parents=True, exist_ok=True)
    Image.fromarray(pixels).save(file, optimize=True)


def box(x, y, width, height, radius, fill, more=''):
    return f'<rect x="{x}" y="{y}" width="{width}" height="{height}" rx="{radius}" fill="{fill}" {more}/>'


def disc(x, y, radius, fill, more=''):
    return f'<circle cx="{x}" cy="{y}" r="{radius}" fill="{fill}" {more}/>'


def shape(way, fill, more=''):
    return f'<path d="{way}" fill="{fill}" {more}/>'


def stroke(colour, width):
    return f'stroke="{colour}" stroke-width="{width}"'


def line(way, colour, width, more=''):
    return shape(way, 'none', f'{stroke(colour, width)} {more}')


def placed(drawing, x=0, y=0, turn=0, scale=1):
    return f'<g transform="translate({x} {y}) rotate({turn}) scale({scale})">{drawing}</g>'


def letters(text, size, colour, x=0, y=0):
    """Centred on x and y."""
    return (f'<text x="{x}" y="{y + size * .37}" font-family="Quillmoor Round" font-weight="bold" font-size="{size}" '
            f'text-anchor="middle" fill="{colour}" {stroke(colour, size * .05)}>{text}</text>')
