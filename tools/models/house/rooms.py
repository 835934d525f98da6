"""The shells of the rooms, 8 m wide and 6 m deep, open to the viewer, and the doll's house around them.

Walls have their face at y = 0; floors and ceilings have their surface at z = 0.
"""
from collections import namedtuple

import numpy as np

from kit import BRASS, CREAM, FRONT, INK, RED, TEAL, YELLOW, Paint, circle, cloth, glowing, models_in, moved, printed, satin, shiny, star_outline, turned, wood

from .fixtures import COPPER

room = models_in('rooms')
hanging = models_in('rooms', on_floor=False)

WIDE, DEEP = 8, 6
DOOR_WIDE, DOOR_HIGH = 1.8, 2.5
HATCH_AT, HATCH_WIDE = (2.2, 1), 1.6
DOWN, UP = turned(x=90), turned(x=-90)  # Turn a sheet to look that way.

Style = namedtuple('Style', 'height paper trim boards ceiling motif relief')


def slab(low, high):
    """A plain box that only throws its shade."""
    corners = [(x, y, z) for x in (low[0], high[0]) for y in (low[1], high[1]) for z in (low[2], high[2])]
    return corners, [[0, 1, 3, 2], [4, 6, 7, 5], [0, 4, 5, 1], [2, 3, 7, 6], [0, 2, 6, 4], [1, 5, 7, 3]]


def walls(y=0):
    """The back and both sides, as seen from so far behind the middle of the room."""
    x, back, front = WIDE / 2 + .01, DEEP / 2 - y + .01, -DEEP / 2 - y
    return [slab((-x, back, -5), (x, back + .2, 5)), slab((-x - .2, front, -5), (-x, back, 5)), slab((x, front, -5), (x + .2, back, 5))]


def cuts(low, high, *also):
    """Where a surface needs vertices: about every half metre, and at the edges of its openings."""
    return sorted({round(float(x), 3) for x in [*np.linspace(low, high, round((high - low) * 2) + 1), *also]})


def hatch_edges(axis):
    return HATCH_AT[axis] - HATCH_WIDE / 2, HATCH_AT[axis] + HATCH_WIDE / 2


def is_in_hatch(x, y, margin=0):
    return max(abs(x - HATCH_AT[0]), abs(y - HATCH_AT[1])) < HATCH_WIDE / 2 + margin


def hatch_frame(m, z, height):
    for angle, x, y in circle(4, HATCH_WIDE / 2 + .05):
        m.box((.14, HATCH_WIDE + .23, height + angle % 180 / 9000), wood(), (HATCH_AT[0] + x, HATCH_AT[1] + y, z), .03, turned(z=angle), steps=1, cell=1)


def room_below(m, z):
    """Boards and a rug, small as from far above; all of one paint, so that it is one draw call."""
    white, low, board = satin('ffffff'), -HATCH_WIDE / 2, HATCH_WIDE / 7
    for i in range(7):
        m.sheet([low + i * board, low + (i + .96) * board], np.linspace(low, -low, 5), white, (*HATCH_AT, z), UP, tint=('c98a4a', 'bd7f42', 'd19455')[i * 2 % 3])
    for i, colour in enumerate((RED, CREAM, RED)):
        m.turnery([(.72 - i * .2, 0), (0, 0)], white, (HATCH_AT[0] - .4, HATCH_AT[1] + .45, z + .003 * (i + 1)), round=0, tint=colour)


def tile_border(m, width, has_door):
    half = DOOR_WIDE / 2
    m.sheet(cuts(-width / 2, width / 2, -half, half), [1, 1.5], printed('diamonds', .5), (0, -.004, 0), skip=lambda x, z: has_door and abs(x) < half)


def wall(m, style, width, has_door=False):
    m.throws_shadow = False  # Or the daylight would leave a third of the room dark.
    half, trim = DOOR_WIDE / 2, satin(style.trim)
    m.sheet(cuts(-width / 2, width / 2, -half, half), cuts(0, style.height, .3), style.paper,
            skip=lambda x, z: has_door and abs(x) < half and z < DOOR_HIGH)
    for left, right in ((-width / 2, -half), (half, width / 2)) if has_door else ((-width / 2, width / 2),):
        middle = (left + right) / 2
        m.box((right - left, .2, style.height), satin('e3cfae'), (middle, .103, style.height / 2), .02, steps=1, cell=9)
        m.box((right - left, .08, .26), trim, (middle, .016, .13), .02, cell=1)  # What lies against the solid wall would be sunk in thicker trim.
    m.box((width, .12, .16), trim, (0, -.01, style.height - .08), .05, cell=1)
    if not style.boards:
        tile_border(m, width, has_door)
    if style.height < 4:
        for x in np.arange(1 - width / 2, width / 2, 2):
            if not has_door or abs(x) > 1.2:
                m.box((.24, .08, style.height - .3), wood('7a4a62'), (x, .014, style.height / 2 + .05), .03, steps=1, cell=.7)
    if has_door:
        above = style.height - DOOR_HIGH
        m.box((DOOR_WIDE + .04, .196, above), satin('e3cfae'), (0, .103, DOOR_HIGH + above / 2), .02, steps=1, cell=9)
        for x in (-half - .07, half + .07):
            m.box((.18, .26, DOOR_HIGH), trim, (x, .1, DOOR_HIGH / 2), .03, cell=1)
        m.box((DOOR_WIDE + .44, .32, .2), trim, (0, .08, DOOR_HIGH + .08), .05, cell=1)
        m.box((DOOR_WIDE, .3, .2), wood(), (0, .15, -.1), .01, steps=1, cell=1)


def back_wall(m, style):
    m.surroundings = walls(DEEP / 2)[1:]
    wall(m, style, WIDE)
    style.relief(m)


def pipe_to_the_bed(m):
    """It comes from the tank in the attic, and ends in a horn above his pillow."""
    x = -WIDE / 2 + .1
    m.tube([(x, -.09, 4), (x, -.09, 2.6), (x, -.09, 1.85), (x + .01, -.1, 1.7), (x + .08, -.17, 1.62)], .065, COPPER, sides=10, smooth=3)
    for z in (2.1, 2.9, 3.7):
        m.hoop(.07, .025, shiny(BRASS), (x, -.09, z), sides=12)
    mouth = moved(x + .06, -.15, 1.63) @ turned(z=40) @ turned(x=110)
    m.turnery([(.066, 0), (.08, .1), (.16, .2), (.13, .2), (0, .06)], shiny(BRASS), turn=mouth, sides=22)


def fireplace(m):
    """Behind the hearth, and so shallow that he can crawl over it."""
    stone = satin('f3e6cf')
    m.box((1.6, .13, 1.45), printed('bricks', .8), (0, 0, .725), .01, steps=1, cell=.15)
    arch = [(.52, -.4), *((x, y + .12) for _, x, y in circle(20, .52)[:11]), (-.52, -.4)]
    m.biscuit(arch, .02, cloth('4a2c34'), (0, -.07, .58), FRONT, round=.005)
    flame = [(x * (1 - max(y, 0) ** 2 * .75), y * (2.1 if y > 0 else 1)) for _, x, y in circle(16)]
    for i, (x, size, colour) in enumerate(((-.22, .14, RED), (.22, .16, RED), (0, .22, YELLOW), (0, .12, 'ffe49a'))):
        m.biscuit([(a * size, b * size) for a, b in flame], .01, glowing(colour, .7), (x, -.085 - i * .004, .3 + size), FRONT, round=.004)
    for side in (-1, 1):
        m.box((.62, .04 + side * .004, .13), satin('8a5232'), (side * .1, -.11, .3), .05, turned(y=side * 12), steps=1)
        m.box((.24, .2, 1.45), stone, (side * .88, -.01, .725), .04, cell=1)
    m.box((2.2, .24, .18), stone, (0, -.01, 1.52), .05, cell=1)


def kitchen_window(m):
    """Over the sink, with a blind, and beside it the good plates."""
    x, z, frame = .5, 2.45, satin('f6ead6')
    m.box((1.6, .024, 1.2), glowing('bfe0f2', .55), (x, 0, z), .005, steps=1, cell=.2)
    for along, radius, depth in ((-.3, .48, .016), (.36, .4, .02)):
        hill = [(a * radius, b * radius * .85 - .1) for _, a, b in circle(24)[:13]]
        m.biscuit(hill, .004, glowing('8fbf62', .4), (x + along, -depth, z - .5), FRONT, round=.001)
    for side in (-1, 1):
        m.box((.12, .12, 1.3), frame, (x + side * .82, -.01, z), .04, steps=1, cell=1)
    m.box((.07, .08, 1.2), frame, (x, -.01, z), .025, steps=1, cell=1)
    m.box((1.9, .17, .13), frame, (x, -.01, z - .64), .05, cell=1)
    for i in range(7):
        m.box((.27, .15 + i % 2 * .004, .42), cloth(CREAM if i % 2 else RED), (x + (i - 3) * .262, -.01, z + .56), .07, cell=1)
    for along, height, colour in ((2.2, 3.05, RED), (2.85, 3.2, TEAL), (3.5, 3.05, RED)):
        m.drum(.25, .04, satin(colour), (along, 0, height), FRONT, sides=20)
        m.drum(.17, .05, frame, (along, 0, height), FRONT, sides=20)


def attic_wall(m):
    x = -WIDE / 2 + .1
    m.tube([(-3.2, -.7, 1.15), (-3.6, -.35, 1.15), (x, -.12, 1.05), (x, -.12, .7), (x, -.12, 0)], .065, COPPER, sides=10, smooth=3)
    m.hoop(.07, .025, shiny(BRASS), (x, -.12, .4), sides=12)
    round_window(m)


def round_window(m):
    """Pictures of the hour lie over its glass."""
    place = moved(2, 0, 1.85) @ FRONT
    m.turnery([(.62, .06), (0, .06)], glowing('bfe0f2', .55), turn=place, round=0)
    m.hoop(.65, .07, satin('e8c4c0'), turn=place @ moved(0, 0, .04), sides=28)
    for angle in (0, 90):
        m.box((1.26, .06, .04 + angle / 9000), satin('e8c4c0'), round=.018, turn=place @ moved(0, 0, .075) @ turned(z=angle), steps=1, cell=.5)


def floor(m, style, has_hatch=False):
    m.surroundings = walls()
    if not style.boards:
        m.sheet(cuts(-WIDE / 2, WIDE / 2), cuts(-DEEP / 2, DEEP / 2), printed('chequer', 2), turn=UP)
        m.box((WIDE, DEEP, .19), satin(TEAL), (0, 0, -.105), .014, steps=1, cell=9)
        return
    boards = Paint('Wood', style.boards, .57, texture='grain')  # Trodden: a lamp in them would be a white stain at what stands below it.
    for x in np.arange(-WIDE / 2 + .25, WIDE / 2, .5):
        tint = m.random.choice(['ffffff', 'f2ece6', 'fff6ea', 'e9dfd6'])
        is_cut = has_hatch and is_in_hatch(x, HATCH_AT[1])
        for front, back in zip((-DEEP / 2, hatch_edges(1)[1]), (hatch_edges(1)[0], DEEP / 2)) if is_cut else [(-DEEP / 2, DEEP / 2)]:
            m.box((.494, back - front, .2), boards, (x, (front + back) / 2, -.1), .014, steps=1, cell=.6, tint=tint, grain=1)
    # Only a little of the cracks is seen, and nothing from below.
    m.drop([np.mean([m.vertices[v].z for v in face]) < -.05 for face in m.faces])
    edges = [-DEEP / 2, *(hatch_edges(1) if has_hatch else ()), DEEP / 2]
    m.sheet(cuts(-WIDE / 2, WIDE / 2, *hatch_edges(0)), edges, boards, (0, 0, -.018), UP, tint='7a6a60',
            skip=lambda x, y: has_hatch and is_in_hatch(x, y))
    if has_hatch:
        m.box((.22, HATCH_WIDE, .2), boards, (3.1, HATCH_AT[1], -.102), .014, steps=1, cell=1)
        hatch_frame(m, -.09, .22)
        room_below(m, -.19)


def ceiling(m, style, has_hatch=False):
    """Seen only from below. It glows a little, as no lamp shines up at it, and lets the daylight through."""
    m.throws_shadow, m.surroundings = False, walls()
    m.sheet(cuts(-WIDE / 2, WIDE / 2, *hatch_edges(0)), cuts(-DEEP / 2, DEEP / 2, *(-y for y in hatch_edges(1))), glowing(style.ceiling, .3),
            turn=DOWN, skip=lambda x, y: has_hatch and is_in_hatch(x, -y))
    style.motif(m, lambda x, y, margin=.3: not (has_hatch and is_in_hatch(x, y, margin)))
    if has_hatch:
        hatch_frame(m, .06, .2)
        edges = [-HATCH_WIDE / 2, HATCH_WIDE / 2]
        m.sheet(edges, edges, glowing(STYLES['attic'].ceiling, .4), (*HATCH_AT, .15), DOWN)


def decal(m, outline, paint, x, y, angle=0, depth=.006):
    """A flat shape on the ceiling."""
    faces = [[0, i % len(outline) + 1, i] for i in range(1, len(outline) + 1)]
    m.add([(0, 0, 0), *((a, b, 0) for a, b in outline)], faces, paint, (x, y, -depth), turned(z=angle))


def round_outline(radius, sides=40):
    return [(x, y) for _, x, y in circle(sides, radius)]


def scalloped_outline(radius, lobes, depth, steps=6):
    """Round like a flower, with so many lobes."""
    outline = round_outline(1, lobes * steps)
    return [(x * r, y * r) for i, (x, y) in enumerate(outline) for r in [radius * (1 - depth + depth * abs(np.cos(np.pi * i / steps)) ** .7)]]


def crescent(m, radius, shadow, aside, paint, x, y, steps=24, depth=.006):
    """A disc from which another has taken its bite, whose middle lies so far aside."""
    away, way = np.hypot(*aside), np.arctan2(aside[1], aside[0])
    outside = np.arccos((radius ** 2 + away ** 2 - shadow ** 2) / (2 * radius * away))
    inside = np.arccos((radius ** 2 - away ** 2 - shadow ** 2) / (2 * shadow * away))
    edges = [[(x0 + r * np.cos(a), y0 + r * np.sin(a), 0) for a in way + np.linspace(cut, 2 * np.pi - cut, steps + 1)]
             for r, cut, x0, y0 in ((radius, outside, 0, 0), (shadow, inside, *aside))]
    faces = [[i, i + steps + 1, i + steps + 2, i + 1] for i in range(steps)]
    m.add(edges[0] + edges[1], faces, paint, (x, y, -depth))


def stuck_on_stars(m, is_free):
    for i in range(30):
        x, y = (i % 6 - 2.5) * 1.25 + m.random.uniform(-.35, .35), (i // 6 - 2) * 1.1 + m.random.uniform(-.3, .3)
        size = m.random.uniform(.16, .3)
        if is_free(x, y) and np.hypot(x + 2.2, y - .4) > .95:
            decal(m, star_outline(size, size * .5), glowing('ffd66b', .6), x, y, i * 50)
    crescent(m, .65, .54, (.28, .1), glowing('fff0cf', .6), -2.2, .4)


def plaster_rings(m, is_free):
    for i, radius in enumerate((1.5, 1.3, 1.15, .7)):
        decal(m, scalloped_outline(radius, 20, .07), glowing('a8503c' if i % 2 else 'c4b496', .15), -1.3, 0, depth=.004 * (i + 1))
    for x in np.arange(-3.3, 4, 1.1):
        for y in np.arange(-2.2, 3, 1.1):
            if np.hypot(x + 1.3, y) > 1.8:
                decal(m, scalloped_outline(.29, 8, .22, 5), glowing('f3e6cf', .15), x, y)
                decal(m, round_outline(.1, 16), glowing('d9836c', .15), x, y, depth=.01)


def beams(colour):
    def motif(m, is_free):
        for x in (-3, -1, 1, 3):
            decal(m, [(.16, -3), (.16, 3), (-.16, 3), (-.16, -3)], glowing(colour, .15), x, 0)
        decal(m, [(4, -.16), (4, .16), (-4, .16), (-4, -.16)], glowing(colour, .15), 0, 0, depth=.01)
    return motif


STYLES = {
    'bedroom': Style(4, printed('broad_stripes', 1), 'f6ead6', 'c98a4a', '8fb0dc', stuck_on_stars, pipe_to_the_bed),
    'lounge': Style(4, printed('sprigs', 1), 'f3e6cf', '8f5a38', 'a3b488', plaster_rings, fireplace),
    'kitchen': Style(4, printed('tiles', 1), '7fb0ae', None, 'f6ecd2', beams('6fa3a2'), kitchen_window),
    'attic': Style(3, printed('planks', 1), '8a5a78', 'b98a88', '7d5a86', beams('5a3a58'), attic_wall),
}


def glimpse(m, style):
    """What shows of a room through the door of the next: a bay behind the doorway."""
    m.throws_shadow = False
    half, near, far, high = DOOR_WIDE / 2 + .3, .2, 1.5, DOOR_HIGH + .3
    middle, outside = (near + far) / 2, satin('e3cfae')
    m.sheet(cuts(-half, half), cuts(0, high), style.paper, (0, far, 0))
    m.box((2 * half, .08, .26), satin(style.trim), (0, far - .02, .13), .03, cell=1)
    m.box((2 * half + .3, .15, high), outside, (0, far + .08, high / 2), .02, steps=1, cell=9)
    for side in (-1, 1):
        m.sheet(cuts(near - middle, far - middle), cuts(0, high), style.paper, (side * half, middle, 0), turned(z=-side * 90))
        m.box((.08, far - near, .258), satin(style.trim), (side * (half - .02), middle, .13), .03, cell=1)
        m.box((.14, far - near, high), outside, (side * (half + .075), middle, high / 2), .02, steps=1, cell=9)
    boards = wood(style.boards) if style.boards else printed('chequer', 2)
    m.sheet(cuts(-half, half), cuts(near, far), boards, (0, 0, -.004), UP)
    m.box((2 * half + .5, far + .1, .74), satin(TEAL), (0, middle + .15, -.385), .08, cell=9)
    m.box((2 * half + .6, far + .05, .2), satin(RED), (0, middle + .13, high + .1), .08, cell=9)


for name, style in STYLES.items():
    hanging(lambda m, style=style: floor(m, style), f'{name}_floor')
    hanging(lambda m, style=style: ceiling(m, style), f'{name}_ceiling')
    room(lambda m, style=style: back_wall(m, style), f'{name}_back')
    room(lambda m, style=style: wall(m, style, DEEP), f'{name}_side')
for name in ('bedroom', 'lounge', 'kitchen'):
    room(lambda m, style=STYLES[name]: wall(m, style, DEEP, has_door=True), f'{name}_doorway')
    room(lambda m, style=STYLES[name]: glimpse(m, style), f'{name}_glimpse')
hanging(lambda m: ceiling(m, STYLES['bedroom'], has_hatch=True), 'bedroom_ceiling_open')
hanging(lambda m: floor(m, STYLES['attic'], has_hatch=True), 'attic_floor_open')


@room
def door(m):
    """Its hinge at the origin."""
    m.box((DOOR_WIDE, .12, DOOR_HIGH), wood('c48a52'), (DOOR_WIDE / 2, 0, DOOR_HIGH / 2), .04, cell=1)
    for x in (.5, 1.3):
        for z, height in ((.62, .75), (1.75, 1.05)):
            m.box((.56, .16, height), wood('a56a3c'), (x, 0, z), .03, steps=1, cell=1)
    for y in (-.12, .12):
        m.ball(.08, shiny(BRASS), (1.66, y, 1.12), sides=10)


@hanging
def hatch(m):
    """Its hinge at the origin, along its back edge; the keyhole is below."""
    m.throws_shadow = False
    for i in range(4):
        m.box((.395, HATCH_WIDE, .1), wood('c48a52'), ((i - 1.5) * .4, -HATCH_WIDE / 2, 0), .02, steps=1, cell=1)
    m.drum(.2, .14, shiny(BRASS), (0, -1.2, -.07))
    m.drum(.06, .15, satin(INK), (0, -1.15, -.075), sides=10)
    m.box((.06, .16, .148), satin(INK), (0, -1.24, 0), .01, steps=1)


def front_door(m, side, height):
    """Half of the front of the doll's house, opened wide: what is seen beside the room from that end of it."""
    wide, boards = 3.6, round(height / .5)
    hinge = moved(side * (WIDE / 2 + .37), -DEEP / 2 + .02, 0) @ turned(z=side * -8)
    for i in range(boards):
        m.box((wide, .1, height / boards - .012), satin('b7cfcf' if i % 2 else 'aec8c9'), (0, 0, 0), .03,
              hinge @ moved(side * wide / 2, 0, (i + .5) * height / boards), steps=1, cell=9)
    for x in (.14, wide - .14):
        m.box((.24, .17, height + .1), satin('f6ead6'), (0, 0, 0), .05, hinge @ moved(side * x, 0, height / 2), steps=1, cell=9)
    for z in (.7, height - .7):
        m.drum(.06, .3, shiny(BRASS), (0, 0, 0), hinge @ moved(0, -.1, z), sides=12, round=.02)


def surround(m, height):
    """Nothing of it lies over the room, so that a high camera still looks in."""
    m.throws_shadow = m.is_shaded = False
    cream, tile, front = satin('f6ead6'), satin(RED), -DEEP / 2
    m.box((WIDE + 1, DEEP + .9, .55), satin(TEAL), (0, .1, -.48), .08, steps=1, cell=9)
    m.box((WIDE + .7, .2, .22), cream, (0, front - .08, -.115), .05, steps=1, cell=9)
    for x in (-WIDE / 2 - .17, WIDE / 2 + .17):
        m.box((.36, .3, height + .2), cream, (x, front - .04, height / 2), .07, steps=1, cell=9)
    m.box((WIDE + 1, .3, .2), cream, (0, front - .06, height + .1), .06, steps=1, cell=9)
    for x in np.linspace(-WIDE / 2 - .3, WIDE / 2 + .3, 25):
        m.drum(.18, .08, tile, (x, front - .19, height + .22), turned(x=65), sides=16, round=.03)
    m.box((WIDE + 1, .2, .2), tile, (0, front - .17, height + .32), .07, cell=9)
    m.biscuit([(4.2, -.6), (0, 1.7), (-4.2, -.6)], .2, satin('e9c9a6'), (0, DEEP / 2 + .12, height + .6), FRONT)
    for side in (-1, 1):
        front_door(m, side, height)
        m.box((5.4, .7, .26), tile, (side * 2.3, DEEP / 2, height + 1.2), .1, turned(y=side * 28.7), steps=1, cell=9)
    m.drum(24, .1, wood('7a4a34'), (0, 0, -.86), sides=8, grain=0)
    for angle, x, y in circle(8, 20):
        m.sheet([-8.3, 8.3], [-1, 24], printed('night', 4), (x, y, 0), turned(z=angle - 90))


hanging(lambda m: surround(m, 4), 'surround')
hanging(lambda m: surround(m, 3), 'surround_low')
