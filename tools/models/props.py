"""Loose things to hold, throw and eat. Their origin is their middle."""
import numpy as np
from mathutils import Matrix

from kit import BLUE, CREAM, GREEN, INK, OAK, RED, YELLOW, Model, cloth, curve, model, moved, satin, shiny, turned, wood
from soft import Soft


def loose(make):
    """A model that doesn't lie on the floor, so that no shade darkens its underside."""
    def made(m):
        m.on_floor = False
        return make(m)
    made.__name__ = make.__name__
    return model(made)


@loose
def cushion(m):
    case = Model('case')
    case.box((.62, .07, .62), cloth(YELLOW), round=.033, cell=.07, puff=.095)
    x, y, z = np.array(case.vertices).T
    pinch = .13
    points = np.stack([x * (1 - pinch * np.cos(z * 5)), y, z * (1 - pinch * np.cos(x * 5))], 1)
    m.add(points, case.faces, cloth(YELLOW))
    m.ball((.03, .016, .03), cloth('c97f2a'), (0, -.128, 0), sides=10)
    m.ball((.03, .016, .03), cloth('c97f2a'), (0, .128, 0), sides=10)


@loose
def books(m):
    x = -.33
    for colour, height, deep in ((RED, .4, .25), ('3f6f8a', .33, .23), (YELLOW, .44, .26), (GREEN, .31, .22), ('7a4f7d', .38, .24)):
        book(m, (x, 0, height / 2 - .22), .115, height, deep, colour)
        x += .125
    book(m, (x + .045, 0, -.043), .1, .36, .24, 'c98a6a', turned(y=-14))


def book(m, at, thick, height, deep, colour, turn=Matrix()):
    """A book that shows its back."""
    cover, place = satin('ffffff'), moved(*at) @ turn
    m.box((thick, deep, height), cover, round=.022, turn=place, tint=colour)
    m.box((thick * .72, .03, height - .05), cover, round=.01, turn=place @ moved(0, deep / 2 - .005, 0), steps=1, tint='f1e3c6')
    for z in (-.3, .3):
        m.box((thick + .004, deep * .4, .02), cover, round=.008, turn=place @ moved(0, -deep * .3 - .004, z * height), steps=1, tint='f3cf84')


@loose
def book_single(m):
    book(m, (0, 0, 0), .115, .4, .27, BLUE)


@loose
def plate(m):
    m.turnery([(0, -.03), (.13, -.03), (.15, -.015), (.26, .028), (.27, .036), (.255, .04), (.15, .003), (0, -.002)],
              shiny('f4f0e6'), sides=36, round=.008)
    m.turnery([(.2255, .0325), (.215, .0282)], shiny(BLUE), sides=36, round=0)


@loose
def mug(m):
    m.turnery([(0, -.13), (.115, -.13), (.13, -.1), (.13, .13), (.108, .13), (.108, -.09), (0, -.1)], shiny(RED), sides=28, round=.018)
    m.tube([(.12, 0, .07), (.2, 0, .06), (.21, 0, -.03), (.12, 0, -.07)], .026, shiny(RED), smooth=6, sides=14)
    m.turnery([(.11, .085), (0, .085)], satin('6d4630'), sides=28, round=0)


@loose
def apple(m):
    profile = [(0, -.075), (.035, -.098), (.075, -.085), (.112, -.02), (.115, .035), (.085, .085), (.04, .092), (0, .06)]
    points, _ = curve([(0, r, z) for r, z in profile], np.zeros(len(profile)), 2)
    m.turnery([(max(p[1], 0), p[2]) for p in points], shiny('d3402f'), sides=20, round=0)
    m.tube([(0, 0, .05), (.012, 0, .13)], .01, cloth('6b4a34'), sides=6, smooth=2)
    m.ball((.05, .026, .008), cloth(GREEN), (.055, 0, .118), turned(y=-24), sides=10)


def block(colour, letter):
    def make(m):
        m.on_floor = False
        m.box((.44, .44, .44), satin(colour), round=.055, steps=3, cell=.12)
        for turn in (turned(), turned(z=90), turned(z=180), turned(z=270), turned(x=90), turned(x=-90)):
            sign(m, letter, turn)
    return make


def sign(m, shape, turn):
    """A raised shape on one side of a toy block."""
    paint, out = satin('f7ead0'), moved(0, -.218, 0) @ turned(x=90)
    if shape == 'ring':
        m.turnery([(.125, -.01), (.125, .013), (.07, .013), (.07, -.01)], paint, turn=turn @ out, sides=24, round=.008)
    if shape == 'disc':
        m.turnery([(.12, -.01), (.12, .013), (0, .013)], paint, turn=turn @ out, sides=24, round=.008)
    if shape == 'cross':
        m.box((.24, .08, .03), paint, round=.012, turn=turn @ out, steps=1)
        m.box((.08, .24, .026), paint, round=.012, turn=turn @ out, steps=1)
    if shape == 'square':
        m.box((.2, .2, .03), paint, round=.013, turn=turn @ out, steps=1)


for colour, name, shape in ((RED, 'red', 'disc'), (YELLOW, 'yellow', 'ring'), (GREEN, 'green', 'cross'), (BLUE, 'blue', 'square')):
    make = block(colour, shape)
    make.__name__ = 'block_' + name
    model(make)


@loose
def ball(m):
    for low, high, colour in ((0, .08, CREAM), (.08, .42, RED), (.42, .58, CREAM), (.58, .92, RED), (.92, 1, CREAM)):
        m.ball(.26, shiny('ffffff'), turn=turned(x=24, y=18), sides=32, part=(low, high), tint=colour)


@loose
def can(m):
    m.turnery([(0, -.24), (.165, -.24), (.19, -.215), (.19, .215), (.165, .24), (.155, .225), (0, .225)], shiny('b9c6c8'), sides=28, round=.012)
    m.turnery([(.19, -.17), (.1955, -.165), (.1955, .165), (.19, .17)], satin('7fb6c4'), sides=28, round=0)
    m.turnery([(.1955, -.06), (.1975, -.055), (.1975, .055), (.1955, .06)], satin(CREAM), sides=28, round=0)


@loose
def box(m):
    """A cardboard box, closed, with tape along its lid."""
    m.box((.72, .52, .46), cloth('c29460'), round=.022, cell=.15)
    m.box((.735, .09, .492), satin('dfc08c'), round=.024, cell=.15)
    for y in (-.135, .135):
        m.box((.7, .245, .016), cloth('cda06c'), (0, y, .232), .007, steps=1, cell=.2)


@loose
def crate(m):
    plank = wood('c08d55')
    m.box((.6, .6, .56), wood('8f6238'), round=.01, cell=.2)
    for i in range(4):
        z = -.235 + i * .157
        for turn in (0, 90, 180, 270):
            m.box((.6, .045, .135), plank, turn=turned(z=turn) @ moved(0, -.305, z), round=.016, cell=.25, steps=1)
        m.box((.62, .135, .045), plank, (0, z, .29), .016, cell=.25, steps=1)
    for x in (-1, 1):
        for y in (-1, 1):
            m.box((.1, .1, .66), wood('9c6a3c'), (x * .3, y * .3, 0), .025, cell=.4, steps=1)


@loose
def bottle(m):
    m.turnery([(0, -.27), (.1, -.27), (.11, -.24), (.11, .02), (.085, .1), (.042, .16), (.038, .25), (.05, .255), (.05, .285), (0, .285)],
              shiny('4d7f5a'), sides=24, round=.02)
    m.turnery([(.11, -.17), (.1145, -.165), (.1145, -.03), (.11, -.025)], satin(CREAM), sides=24, round=0)
    m.turnery([(0, .28), (.034, .28), (.037, .33), (0, .33)], cloth(OAK), sides=16, round=.01)


@loose
def duck(m):
    body = Soft(.06).egg((0, .02, -.06), (.155, .2, .115)).egg((0, .2, .0), (.06, .085, .05), melt=.1)
    body.egg((0, -.085, .115), (.108, .11, .105), melt=.05)
    m.blob(body, shiny('f2b632'), .024)
    beak = Soft(.02).egg((0, -.2, .1), (.06, .06, .018)).egg((0, -.185, .118), (.04, .045, .025))
    m.blob(beak, shiny('dd6a35'), .013)
    for side in (-1, 1):
        wing = turned(x=18, z=-side * 8)
        m.ball((.035, .11, .065), shiny('e9a23b'), (side * .15, .05, -.03), wing, sides=14)
        m.ball((.014, .018, .022), shiny(INK), (side * .062, -.168, .15), turned(z=side * 28), sides=10)


@loose
def teddy(m):
    fur, pale = cloth('b07a4a'), cloth('e2bd8c')
    bear = Soft(.03).egg((0, .0, -.08), (.125, .11, .15)).egg((0, -.02, .15), (.125, .11, .11))
    for side in (-1, 1):
        bear.egg((side * .1, .0, .245), (.048, .03, .048))
        bear.limb([(side * .1, -.01, .0), (side * .19, -.07, -.09)], [.05, .052])
        bear.limb([(side * .075, -.03, -.18), (side * .125, -.17, -.2)], [.062, .06])
    m.blob(bear, fur, .023)
    m.ball((.06, .05, .045), pale, (0, -.125, .125), sides=16)
    m.ball((.022, .016, .016), shiny(INK), (0, -.172, .145), sides=10)
    m.ball((.085, .03, .1), pale, (0, -.092, -.08), sides=16)
    for side in (-1, 1):
        m.ball(.015, shiny(INK), (side * .048, -.118, .185), sides=10)
        m.ball((.03, .014, .03), pale, (side * .1, -.024, .245), sides=10)
        m.ball((.036, .014, .036), pale, (side * .142, -.222, -.202), turned(z=side * 18), sides=12)
