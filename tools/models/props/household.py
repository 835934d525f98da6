"""What lies about in a house."""
import math

import numpy as np
from mathutils import Matrix

from kit import (BLUE, BRASS, CREAM, FRONT, GREEN, INK, OAK, RED, TEAL, YELLOW, Model, circle, cloth, glowing, loose, moved, printed,
                 satin, scaled, shiny, star_outline, turned, wood)


@loose
def cushion(m):
    case = Model('case')
    case.box((.62, .08, .62), cloth(YELLOW), round=.038, cell=.07, puff=.07)
    x, y, z = np.array(case.vertices).T
    pinch = .13
    # Flat in the middle, where it lies on the floor: on a button it would seem to balance.
    y = np.clip(y, -.1, .1) * np.where(np.hypot(x, z) < .03, .85, 1)
    points = np.stack([x * (1 - pinch * np.cos(z * 5)), y, z * (1 - pinch * np.cos(x * 5))], 1)
    m.add(points, case.faces, cloth(YELLOW))
    for side in (-1, 1):
        m.ball((.03, .012, .03), cloth('c97f2a'), (0, side * .089, 0), sides=10)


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
    m.box((thick, deep, height), cover, round=.022, turn=place, steps=1, cell=.5, tint=colour)
    m.box((thick * .72, .03, height - .05), cover, round=.01, turn=place @ moved(0, deep / 2 - .005, 0), steps=1, tint='f1e3c6')
    for z in (-.3, .3):
        m.box((thick + .004, deep * .4, .02), cover, round=.008, turn=place @ moved(0, -deep * .3 - .004, z * height), steps=1, tint='f3cf84')


@loose
def book_single(m):
    book(m, (0, 0, 0), .115, .4, .27, BLUE)


@loose
def box(m):
    """A cardboard box, closed, with tape along its lid."""
    m.box((.72, .52, .46), cloth('c29460'), round=.022, cell=.3)
    m.box((.735, .09, .492), satin('dfc08c'), round=.024, cell=.3)
    for y in (-.135, .135):
        m.box((.7, .245, .016), cloth('cda06c'), (0, y, .232), .007, steps=1, cell=.2)


@loose
def crate(m):
    plank = wood('c08d55')
    m.box((.6, .6, .56), wood('8f6238'), round=.01, steps=1)
    for i in range(4):
        z = -.235 + i * .157
        for turn in (0, 90, 180, 270):
            m.box((.6, .045, .135), plank, turn=turned(z=turn) @ moved(0, -.305, z), round=.016, cell=1, steps=1)
        m.box((.62, .135, .045), plank, (0, z, .29), .016, cell=1, steps=1)
    for x in (-1, 1):
        for y in (-1, 1):
            m.box((.1, .1, .66), wood('9c6a3c'), (x * .3, y * .3, 0), .025, cell=1, steps=1)


@loose
def sock(m):
    m.tube([(0, .06, .17), (0, .06, 0), (0, .05, -.12), (0, -.03, -.15), (0, -.1, -.15)], [.078, .072, .08, .074, .07], cloth(GREEN), sides=12, smooth=2)
    m.turnery([(.07, 0), (.092, 0), (.095, .11), (.068, .115), (.06, .07)], cloth(CREAM), (0, .06, .15), sides=14, round=.015)
    m.ball(.062, cloth(CREAM), (0, .085, -.155), sides=12)
    m.ball(.066, cloth(CREAM), (0, -.118, -.15), sides=12)
    m.fit(.2, .45, .3)


@loose
def slipper(m):
    tartan = printed('gingham', .12, RED)
    m.box((.22, .5, .05), cloth(CREAM), (0, 0, -.065), .025, cell=.5)
    m.ball((.11, .17, .125), tartan, (0, -.08, -.05), sides=16, part=(.5, 1))
    m.hoop(.085, .026, tartan, (0, .11, -.025), scaled(1, 1.45, 1.3), sides=14)
    m.ball(.048, cloth(YELLOW), (0, -.15, .07), sides=10)
    m.fit(.22, .18, .5)


@loose
def broom(m):
    m.tube([(0, 0, -.35), (0, 0, .62)], .036, wood(OAK), sides=8, smooth=1)
    m.box((.36, .14, .1), satin(RED), (0, 0, -.36), .04)
    for i in range(-2, 3):
        m.tube([(i * .06, 0, -.42), (i * .08, 0, -.61)], [.04, .046], cloth('f0c050'), turn=scaled(1, 1.6, 1), sides=8, smooth=1)
    m.fit(.4, 1.3, .16)


@loose
def umbrella(m):
    for angle, _, _ in circle(6):
        m.tube([(.01, 0, -.42), (.045, 0, -.05), (.068, 0, .2)], [.018, .04, .044], cloth(TEAL), turn=turned(z=angle), sides=7, smooth=2)
    m.hoop(.078, .018, cloth(CREAM), (0, 0, -.02), sides=12)
    m.tube([(0, 0, -.5), (0, 0, -.3)], .018, shiny(BRASS), sides=6, smooth=1)
    m.tube([(0, 0, .15), (0, 0, .33), (0, 0, .44), (-.05, 0, .5), (-.1, 0, .43)], .025, wood(), sides=8, smooth=3)
    m.fit(.22, 1.05, .22)


@loose
def radio(m):
    arch = [(.3, -.2), *[(x, z * .75 - .015) for _, x, z in circle(20, .3)[:11]], (-.3, -.2)]
    m.biscuit(arch, .25, wood('a56a3c'), turn=FRONT, round=.03)
    m.biscuit([(x * .72, z * .55 + .02) for x, z in [(.3, -.1), *arch[1:-1], (-.3, -.1)]], .04, cloth('f0d8b0'), (0, -.115, .02), FRONT)
    for x in (-.1, 0, .1):
        m.box((.028, .03, .17 - abs(x) * .25), wood(), (x, -.135, .06 - abs(x) * .12), .012, steps=1)
    for x in (-.19, .19):
        m.drum(.045, .045, shiny(RED), (x, -.12, -.11), FRONT, sides=12)
    m.box((.18, .02, .06), glowing('ffd9a0', .6), (0, -.125, -.11), .01, steps=1)
    m.fit(.6, .42, .28)


@loose
def alarm(m):
    m.turnery([(0, -.09), (.17, -.09), (.18, .09), (.145, .1), (.14, .075)], shiny(RED), turn=FRONT, sides=24, round=.03)
    m.turnery([(.145, .078), (.08, .078), (0, .078)], satin(CREAM), turn=FRONT, sides=24, round=0)
    for _, x, z in circle(4, .112):
        m.ball((.012, .006, .012), satin(INK), (x, -.079, z), sides=6)
    for angle, length in ((0, .1), (210, .07)):
        m.tube([(0, -.084, 0), (0, -.084, length)], .011, satin(INK), turn=turned(y=angle), sides=5, smooth=1)
    for side in (-1, 1):
        lean = turned(y=side * 33)
        m.turnery([(0, .185), (.088, .185), (.07, .25), (0, .265)], shiny(BRASS), turn=lean, sides=14, round=.03)
        m.tube([(0, 0, .16), (0, 0, .27)], .016, shiny(BRASS), turn=lean, sides=6, smooth=1)
        for y in (-.06, .06):
            m.tube([(side * .09, y, -.13), (side * .125, y * 1.3, -.2)], .024, shiny(BRASS), sides=6, smooth=1)
    m.fit(.4, .48, .22)


@loose
def sun(m):
    m.ball(.25, glowing('ffc94d', .12), sides=32)
    for z in (-.26, .225):
        m.drum(.085, .035, satin(RED), (0, 0, z), sides=12)
    for y in (-1, 1):  # It looks both ways: he carries it about.
        for side in (-1, 1):
            m.tube([(side * .05, y * .25, .05), (side * .085, y * .243, .03), (side * .12, y * .225, .05)], .01, satin('b8642a'), sides=5, smooth=2)
        m.tube([(-.06, y * .247, -.05), (0, y * .247, -.08), (.06, y * .247, -.05)], .01, satin('b8642a'), sides=5, smooth=2)


@loose
def rosette(m):
    m.biscuit(star_outline(.175, .15, 14), .06, cloth(RED), turn=FRONT)
    for way in (1, -1):  # From behind, too, one sees who has won.
        m.drum(.11, .045, satin(CREAM), turn=turned(z=90 - way * 90) @ FRONT, sides=18)
        m.tube([(way * -.03, way * -.05, .035), (way * .005, way * -.05, .06)], .016, shiny(BRASS), sides=6, smooth=1)
        m.tube([(way * .005, way * -.05, .06), (way * .005, way * -.05, -.06)], .018, shiny(BRASS), sides=6, smooth=1)
    for side in (-1, 1):
        m.biscuit([(.05, .14), (-.05, .14), (-.055, -.13), (0, -.08), (.055, -.13)], .035, cloth(RED), (side * .07, .015, -.24), turned(y=-side * 14) @ FRONT, round=.01)
    m.fit(.35, .55, .1)
