"""Panels, pillows, tags and patterns. A unit here is 1.5 units of the canvas; white ones take their colour from the scene."""
import math
from collections import namedtuple

from vector import DARK_GOLD, EDGE, FELT, GOLD, INK, NIGHT, PAPER, STITCH, box, disc, line, placed, shape, stroke

# The border (left, bottom, right, top) keeps its size when the shape is sliced or tiled.
Shape = namedtuple('Shape', 'width height drawing border', defaults=[None])

PAD, LIP, STITCH_STEP = 6, 4, 13


def shadow(drawing):
    return ('<filter id="shadow" x="-30%" y="-30%" width="160%" height="160%"><feFlood flood-color="#1B1D40" flood-opacity=".38"/>'
            '<feComposite in2="SourceAlpha" operator="in"/><feGaussianBlur stdDeviation="1.3"/><feOffset dy="2.5"/></filter>'
            f'<g filter="url(#shadow)">{drawing}</g>{drawing}')


def stitches(x, y, width, height, radius, colour, thick=1.8):
    """Whole stitches in each corner and along each side, so that the sides can be repeated."""
    def dashes(way, length):
        if length <= 0:
            return ''
        step = length / max(1, round(length / STITCH_STEP))
        return line(way, colour, thick, f'stroke-dasharray="{step * .5} {step * .5}" stroke-dashoffset="{-step * .25}"')
    across, down, arc = width - 2 * radius, height - 2 * radius, radius * math.pi / 2
    drawing = ''
    for turn, (cx, cy), length in zip((0, 90, 180, 270), ((x, y), (x + width, y), (x + width, y + height), (x, y + height)), (across, down) * 2):
        drawing += placed(dashes(f'M0 {radius}A{radius} {radius} 0 0 1 {radius} 0', arc) + dashes(f'M{radius} 0h{length}', length), cx, cy, turn)
    return drawing


def panel(radius, fill, edge, across=52, down=26, thread=None, inset=6):
    """A slab with a lip and a shadow; `across` and `down` are the lengths of its straight sides."""
    width, height = 2 * radius + across, 2 * radius + down
    drawing = shadow(box(PAD, PAD + LIP, width, height, radius, edge) + box(PAD, PAD, width, height, radius, fill))
    if thread:
        drawing += stitches(PAD + inset, PAD + inset, width - 2 * inset, height - 2 * inset, radius - inset, thread)
    side = PAD + radius
    return Shape(width + 2 * PAD, height + 2 * PAD + LIP, drawing, (side, side + LIP, side, side))


def plain(radius, more='', margin=1):
    size, side = 2 * (radius + margin) + 2, radius + margin
    return Shape(size, size, box(margin, margin, size - 2 * margin, size - 2 * margin, radius, '#fff', more), (side,) * 4)


def medal(rim, middle, ribbon, edge):
    """A rosette with room for a picture."""
    tails = shape('M30 70L18 108l16-5 10 11 9-36ZM70 70l12 38-16-5-10 11-9-36Z', ribbon, stroke(edge, 3))
    return Shape(100, 118, tails + shape(star(50, 50, 47, 42, 18), rim, stroke(edge, 3)) + disc(50, 50, 35, middle))


def pillow(fill, edge):
    outline = ('M-93-28C-62-38 62-38 93-28Q114-38 105-18Q113 0 105 18Q114 38 93 28C62 38-62 38-93 28'
               'Q-114 38-105 18Q-113 0-105-18Q-114-38-93-28Z')
    seam = 'M-91-20C-60-30 60-30 91-20Q98-18 100 0Q98 18 91 20C60 30-60 30-91 20Q-98 18-100 0Q-98-18-91-20Z'
    paints = ('<linearGradient id="gold" x2="0" y2="1"><stop stop-color="#FFE084"/><stop offset=".55" stop-color="#FFCB4D"/>'
              '<stop offset="1" stop-color="#FBB93A"/></linearGradient><pattern id="pyjama" width="16" height="16" '
              f'patternUnits="userSpaceOnUse">{box(0, 0, 16, 16, 0, "#C5D9F7")}{box(0, 0, 8, 16, 0, "#EEF3FF")}</pattern>')
    body = shadow(placed(shape(outline, INK, stroke(INK, 5)), y=6) + shape(outline, INK, stroke(INK, 5)))
    body += placed(shape(outline, edge), y=6) + shape(outline, fill) + line(seam, edge, 1.8, 'stroke-dasharray="7 6"')
    return Shape(232, 92, paints + placed(body, 116, 41), (50, 0, 50, 0))


def header():
    scallops = ''.join(disc(x, 40, 9, '#fff') for x in range(9, 72, 18))
    return Shape(72, 50, shape('M0 12Q0 0 12 0h48q12 0 12 12v28H0Z', '#fff') + scallops, (18, 14, 18, 14))


def tag():
    outline = shape('M26 6h80q7 0 7 7v30q0 7-7 7H26L7 35V21Z', '#fff', stroke(INK, 2.5))
    return Shape(120, 58, shadow(outline) + disc(23, 28, 4.4, INK), (32, 0, 16, 0))


def tape():
    outline = 'M4 1h96' + 'l3 4l-3 4' * 3 + 'h-96' + 'l-3-4l3-4' * 3 + 'Z'
    stripes = ''.join(box(x, 0, 7, 26, 0, '#fff', 'opacity=".62"') for x in range(8, 104, 16))
    return Shape(104, 26, f'<clipPath id="tape">{shape(outline, "#fff")}</clipPath>{shape(outline, "#5B86B8")}<g clip-path="url(#tape)">{stripes}</g>')


def star(x, y, outer, inner, points):
    corners = [((inner if i % 2 else outer), math.pi * i / points) for i in range(2 * points)]
    return 'M' + 'L'.join(f'{x + r * math.sin(a):.1f} {y - r * math.cos(a):.1f}' for r, a in corners) + 'Z'


def dashed_circle(x, y, radius, count, colour, thick):
    step = 2 * math.pi * radius / count
    return disc(x, y, radius, 'none', f'{stroke(colour, thick)} stroke-dasharray="{step * .52} {step * .48}"')


def gradient(kind, stops, more=''):
    stops = ''.join(f'<stop offset="{at}" stop-color="{colour}" stop-opacity="{alpha}"/>' for at, colour, alpha in stops)
    return f'<{kind}Gradient id="fade" {more}>{stops}</{kind}Gradient>'


FADE = 'url(#fade)'
GLOW = gradient('radial', [(0, '#fff', 1), (.35, '#fff', .55), (.7, '#fff', .13), (1, '#fff', 0)])


def card_ground(colour, pattern):
    """It stops short of its edge, which would show steps on a tilted card."""
    return Shape(172, 104, placed(box(0, 0, 168, 100, 8, colour) + pattern + GLOW + disc(84, 54, 46, FADE, 'opacity=".3"'), 2, 2))


def hatched(drawing, width):
    strokes = ''.join(f'M{x} 20l14-24' for x in range(-14, width, 10))
    return f'<mask id="hatching">{drawing}{line(strokes, "#606060", 3.6)}</mask><g mask="url(#hatching)">{drawing}</g>'


def clock_face():
    marks = ''.join(placed(disc(0, -28, 2.2 if hour % 3 == 0 else 1.4, INK), 44, 43, hour * 30) for hour in range(12))
    return Shape(88, 90, shadow(disc(44, 43, 39, GOLD, stroke(INK, 2.5))) + disc(44, 43, 34, PAPER) + marks)


def stick_knob():
    holes = ''.join(disc(46 + x, 44 + y, 4.5, NIGHT) for x in (-9, 9) for y in (-9, 9))
    return Shape(92, 96, shadow(disc(46, 48, 40, EDGE) + disc(46, 44, 40, PAPER)) + disc(46, 44, 29, 'none', stroke('#EBDDB8', 3)) +
                 holes + line('M37 35l18 18M55 35L37 53', '#5B86B8', 4))


STARS = ''.join(shape(star(14 + 35 * i + 17 * (j % 2), 14 + 24 * j, 4.5, 2, 5), STITCH) for i in range(5) for j in range(4) if i < 4 or j % 2 == 0)

SHAPES = {
    'felt': panel(20, FELT, NIGHT, thread=STITCH),
    'felt_pill': panel(22, FELT, NIGHT, down=0, thread=STITCH, inset=5),
    'felt_round': Shape(72, 76, shadow(disc(36, 39, 30, NIGHT) + disc(36, 36, 30, FELT)) + dashed_circle(36, 36, 24.5, 13, STITCH, 1.8)),
    'round_ring': Shape(72, 72, '<circle cx="36" cy="36" r="31.5" fill="none" stroke="#fff" stroke-width="3"/>'),
    'paper': panel(12, PAPER, EDGE, 8, 8),
    'paper_header': header(),
    'paper_tail': Shape(32, 24, shape('M2 4h28L16 22Z', EDGE) + shape('M0 0h32L16 18Z', PAPER)),
    'photo': panel(3, '#FFFDF8', '#FFFDF8', 8, 8),
    'frame': panel(18, '#fff', '#B9B0B8', thread='#3A2A4070'),
    'book_cover': panel(26, '#C8483A', '#8F2F28', thread='#F2A08E', inset=8),
    'book_fold': Shape(96, 8, gradient('linear', [(0, '#8A6238', 0), (.35, '#8A6238', .16), (.5, '#8A6238', .5), (.65, '#8A6238', .16), (1, '#8A6238', 0)]) + box(0, 0, 96, 8, 0, FADE)),
    'tab': Shape(34, 24, shape('M1 24V15Q1 1 15 1h4q14 0 14 14v9Z', '#fff'), (16, 2, 16, 16)),
    'pillow': pillow('url(#gold)', DARK_GOLD),
    'pillow_waiting': pillow('#B4B3D6', '#6F6E9E'),
    'pillow_stripes': pillow('url(#pyjama)', '#6F6E9E'),
    'tag': tag(),
    'tape': tape(),
    'bubble': Shape(56, 56, shadow(box(6, 6, 44, 44, 20, PAPER, stroke(INK, 2.5))), (27,) * 4),
    'bubble_tail': Shape(28, 20, shape('M2 0h24v4L14 17 2 4Z', PAPER) + line('M2.5 5L14 17 25.5 5', INK, 2.5)),
    'ring': Shape(62, 62, box(7, 7, 48, 48, 21, 'none', stroke(INK, 10.5)) + box(7, 7, 48, 48, 21, 'none', stroke('#fff', 7)), (30,) * 4),
    'pill': plain(21),
    'box': plain(12),
    'outlined': plain(12, stroke(INK, 2.5), 2),
    'dashed_box': Shape(94, 68, stitches(2, 2, 90, 64, 19, '#fff', 2), (21,) * 4),
    'disc': Shape(66, 66, disc(33, 33, 32, '#fff')),
    'dashed_ring': Shape(150, 150, dashed_circle(75, 75, 71, 16, '#fff', 5)),
    'knob': Shape(44, 46, shadow(disc(22, 21, 16, '#fff', stroke(INK, 2.5)))),
    'arrow': Shape(24, 24, shape('M5 8h14l-7 9Z', '#fff', stroke('#fff', 4))),
    'burst': Shape(92, 92, shape(star(46, 46, 42, 33, 14), '#D8543F', stroke(PAPER, 3))),
    'medal': medal(GOLD, '#BCD6F5', '#D8543F', INK),
    'medal_waiting': medal('#EBD9B4', '#F7ECD2', '#EBD9B4', EDGE),
    'glow': Shape(64, 64, GLOW + disc(32, 32, 32, FADE)),
    'shade': Shape(4, 64, gradient('linear', [(.02, '#fff', 0), (.5, '#fff', .45), (1, '#fff', 1)], 'x2="0" y2="1"') + box(0, 0, 4, 64, 0, FADE)),
    'clock_face': clock_face(),
    'clock_hand': Shape(88, 88, line('M44 44V20', INK, 4) + disc(44, 44, 5, '#D8543F')),
    'stick_base': Shape(168, 168, disc(84, 84, 81, '#1B1D4050', stroke(PAPER, 3)) + ''.join(placed(line('M-7-61l7-7 7 7', PAPER, 3.5), 84, 84, turn) for turn in (0, 90, 180, 270))),
    'stick_knob': stick_knob(),
    'mount': Shape(20, 20, box(3, 3, 14, 14, 2, 'none', stroke('#FFFDF8', 3)), (8,) * 4),
    'card_chore': card_ground('#454CA0', STARS),
    'card_rest': card_ground('#DDF0C4', ''.join(box(x, 0, 10, 100, 0, '#C6E6A4') for x in range(13, 160, 22))),
    'card_event': card_ground('#F8CFC0', ''.join(disc(14 + 28 * i, 14 + 24 * j, 4, '#F2A892') for i in range(6) for j in range(4))),
    'stripes': Shape(16, 16, box(0, 0, 16, 16, 0, '#5B86B8') + box(4, 0, 8, 16, 0, '#BCD6F5')),
    'gauge': Shape(150, 16, box(0, 0, 150, 16, 8, '#fff')),
    'gauge_hatched': Shape(150, 16, hatched(box(0, 0, 150, 16, 8, '#fff'), 150)),
    'hatch': Shape(10, 16, line('M-10 24L10-8M0 24L20-8', '#fff', 3.6)),
    'dashes': Shape(12, 4, line('M3 2h6', '#fff', 2)),
    'quilt': Shape(120, 120, gradient('radial', [(0, '#323873', 1), (1, '#252957', 1)]) + box(0, 0, 120, 120, 0, '#252957') +
                   ''.join(disc(x, y, 42, FADE) for x, y in ((60, 0), (0, 60), (120, 60), (60, 120))) +
                   line('M0 0l120 120M120 0L0 120', '#454C8C', 1.6, 'stroke-dasharray="7.07 7.07" stroke-dashoffset="3.5"')),
}
