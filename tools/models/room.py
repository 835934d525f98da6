"""The room itself: 8 m wide, 4 m high, 6 m deep, open to the viewer."""
import numpy as np

from kit import CREAM, OAK, YELLOW, Model, cloth, glowing, model, satin, turned, wood

WIDE, HIGH, DEEP = 8, 4, 6


def slab(low, high):
    """A plain box that only throws its shade."""
    corners = [(x, y, z) for x in (low[0], high[0]) for y in (low[1], high[1]) for z in (low[2], high[2])]
    return corners, [[0, 1, 3, 2], [4, 6, 7, 5], [0, 4, 5, 1], [2, 3, 7, 6], [0, 2, 6, 4], [1, 5, 7, 3]]


BACK = slab((-WIDE / 2, DEEP / 2, 0), (WIDE / 2, DEEP / 2 + .2, HIGH))
LEFT = slab((-WIDE / 2 - .2, -DEEP / 2, 0), (-WIDE / 2, DEEP / 2, HIGH))
RIGHT = slab((WIDE / 2, -DEEP / 2, 0), (WIDE / 2 + .2, DEEP / 2, HIGH))


@model
def floor(m):
    m.on_floor = False
    m.surroundings = [BACK, LEFT, RIGHT]
    for i in range(16):
        tint = m.random.choice(['ffffff', 'f2ece6', 'fff6ea', 'e9dfd6'])
        m.box((.494, DEEP, .2), wood(OAK), (-WIDE / 2 + .25 + i * .5, 0, -.1), .014, steps=1, cell=.4, tint=tint)


def striped(m, width, first=0):
    """A wall of broad stripes with a skirting, its face at y = 0, from x = -width / 2."""
    paper, trim = cloth('ffffff'), satin('f6ead6')
    for i in range(round(width * 2)):
        colour = 'e9c9a6' if (i + first) % 2 else 'e2bd95'
        x = -width / 2 + .25 + i * .5
        sheet(m, paper, x - .25, x + .25, HIGH, colour)
    m.box((width, .2, HIGH), satin('e3cfae'), (0, .103, HIGH / 2), .02, steps=1, cell=9)
    m.box((width, .08, .26), trim, (0, -.02, .13), .03, steps=2, cell=.5)


def sheet(m, paint, left, right, height, colour):
    levels = [0, .2, .32, .5, .8, 1.2, 1.7, 2.3, 2.9, 3.4, 3.7, height]
    across = [left, (left + right) / 2, right]
    vertices = [(x, 0, z) for z in levels for x in across]
    faces = [[j * 3 + i, j * 3 + i + 1, j * 3 + i + 4, j * 3 + i + 3] for j in range(len(levels) - 1) for i in range(2)]
    m.add(vertices, faces, paint, tint=colour)


def around(depth, slabs):
    """Slabs as seen by a wall whose face lies at y = 0 of its own space."""
    return [([(x, y - depth, z) for x, y, z in vertices], faces) for vertices, faces in slabs]


@model
def wall_back(m):
    m.surroundings = around(DEEP / 2, [LEFT, RIGHT])
    striped(m, WIDE)


@model
def wall_side(m):
    """Either side wall: turn it by 90 degrees."""
    striped(m, DEEP, 1)


@model
def wall(m):
    """Two metres of wall, to build other rooms."""
    striped(m, 2)


@model
def skirting(m):
    m.box((2, .08, .26), satin('f6ead6'), (0, -.02, .13), .03, steps=2, cell=.5)


@model
def window(m):
    """Hangs on a wall, its middle at the origin."""
    m.on_floor = False
    frame, glass = satin('f6ead6'), glowing('bfe3f2', 1)
    for x in (-.82, .82):
        m.box((.16, .16, 1.6), frame, (x, -.04, 0), .045, cell=.3)
    for z in (-.74, .74):
        m.box((1.81, .17, .16), frame, (0, -.04, z), .045, cell=.3)
    m.box((2.0, .3, .1), frame, (0, -.1, -.86), .04)
    m.box((.07, .1, 1.4), frame, (0, -.03, 0), .025)
    m.box((1.6, .09, .07), frame, (0, -.03, .04), .025)
    m.box((1.6, .04, 1.42), glass, (0, 0, 0), .01, steps=1, cell=.1)
    for x, high, wide, colour in ((.22, .4, .54, 'b4d1a6'), (-.26, .5, .5, '9fc48c')):
        m.ball((wide, .006, high), glowing(colour, .7), (x, -.02, -.74), sides=28, part=(.5, 1))
    for x, z, size in ((.22, .36, .1), (.36, .41, .14), (.52, .36, .1)):
        m.ball((size, .006, size * .8), glowing('fbf8f0', 1), (x, -.021, z), sides=18)


@model
def steps(m):
    """Four steps up, each 0.2 m."""
    for i in range(4):
        height = .2 * (i + 1)
        m.box((1.3, .34, height), wood(OAK if i % 2 else 'c08a55'), (0, -.51 + i * .34, height / 2), .035, cell=.2)


@model
def ramp(m):
    """Rises 0.8 m over 2 m."""
    body = Model('wedge')
    body.box((1.3, 2, .8), satin(YELLOW), (0, 0, .4), .04, cell=.2)
    points = np.array(body.vertices)
    points[:, 2] *= np.clip((points[:, 1] + 1) / 2, 0, 1) * .93 + .07
    m.add(points, body.faces, satin(YELLOW))
    for i in range(5):
        y = -.75 + i * .36
        m.box((1.1, .07, .03), satin(CREAM), (0, y, ((y + 1) / 2 * .93 + .07) * .8), .012, turned(x=20.5), steps=1, cell=.3)
