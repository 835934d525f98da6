"""Draws the asked pictures of the interface, or all, and lists the shapes as sprites. Run through `make`."""
import re
import sys
from pathlib import Path

from glyphs import GLYPHS
from shapes import SHAPES, Shape
from vector import CONTENT, INK, render, stroke

PIXELS = 3  # For each unit of a shape or glyph: two for each unit of the canvas.
MARGIN = 8  # Pixels around a shape, so that filtering doesn't fetch its opposite edge. Patterns want just that.
PATTERNS = 'stripes', 'hatch', 'dashes', 'quilt'
SHEET = (Path(__file__).parent / 'icons.svg').read_text()
ICONS = re.findall(r'^<g id="(\w+)" transform="translate\((\d+) (\d+)\)">(.*)</g>$', SHEET, re.M)
SHAPES['logo'] = Shape(660, 160, '<g transform="translate(-30 -430)">' + re.search(r'^<g id="logo">.*$', SHEET, re.M)[0] + '</g>')


unknown = set(sys.argv[1:]) - {icon[0] for icon in ICONS} - set(GLYPHS) - set(SHAPES)
if unknown:
    sys.exit(f'There is no {", ".join(sorted(unknown))}. There are: {" ".join([icon[0] for icon in ICONS] + [*GLYPHS, *SHAPES])}')


def is_asked(name):
    return name in sys.argv[1:] or len(sys.argv) == 1


for name, _, _, drawing in ICONS:
    if is_asked(name):
        render(f'ui/icons/{name}', f'<g {stroke(INK, 3.5)}>{drawing}</g>', (-2, -2, 68, 68), 160 / 68)
for name, (width, drawing) in GLYPHS.items():
    if is_asked(name):
        render(f'ui/glyphs/{name}', drawing, (-width / 2, -17, width, 34), PIXELS)

sprites = ['# Written by tools/ui/make. Border: left, bottom, right, top, in pixels of the picture.', '$type: Sprite', '$assets:']
for name, each in SHAPES.items():
    margin = 0 if name in PATTERNS else MARGIN
    if is_asked(name):
        render(f'ui/shapes/{name}', each.drawing, (0, 0, each.width, each.height), PIXELS, margin)
    rect = [margin, margin, each.width * PIXELS, each.height * PIXELS]
    border = f', border: {[side * PIXELS for side in each.border]}' if each.border else ''
    sprites.append(f'  {name}: {{texture: ui/shapes/{name}, rect: {rect}{border}}}')
(CONTENT / 'ui' / 'sprites.yaml').write_text('\n'.join(sprites) + '\n')
