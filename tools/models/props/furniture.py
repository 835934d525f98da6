"""What stands in the rooms. A little too big, thick, round."""
import math

import numpy as np

from kit import (BLUE, CREAM, FRONT, INK, OAK, RED, TEAL, WALNUT, YELLOW, Model, circle, cloth, glowing, loose, model, moved, satin, scaled,
                 shiny, star_outline, turned, wood)


def legs(m, places, height, paint, thick=.055, **more):
    for x, y in places:
        m.turnery([(0, 0), (thick * .8, 0), (thick, height * .5), (thick, height), (0, height)], paint, (x, y, 0), sides=10, steps=1, **more)


def corners(x, y):
    return [(a, b) for a in (-x, x) for b in (-y, y)]


def seat(m, width, paint, light):
    """A sofa of any width: the seats, back and arms."""
    places = round((width - .7) / .9)
    legs(m, corners(width / 2 - .25, .35), .14, wood(), .06)
    m.box((width - .1, 1.1, .42), paint, (0, 0, .33), .13, cell=.45)
    m.box((width - .1, .42, .95), paint, (0, .42, .72), .18, turned(x=-6), cell=.45, puff=.02)
    for side in (-1, 1):
        m.box((.36, 1.16, .62), paint, (side * (width / 2 - .16), -.01, .48), .17, turned(y=side * 3), cell=.45)
    each = (width - .72) / places
    for i in range(places):
        x = (i - (places - 1) / 2) * each
        m.box((each - .01, .86, .2), light, (x, -.1, .61), .09, cell=.24, puff=.045)
        m.box((each - .03, .2, .46), light, (x, .21, .9), .09, turned(x=-12), cell=.24, puff=.05)


@model
def sofa(m):
    seat(m, 2.5, cloth(TEAL), cloth('5d929a'))


@model
def armchair(m):
    seat(m, 1.45, cloth('c8674a'), cloth('d98461'))


@model
def table(m):
    m.box((2, 1.1, .11), wood(), (0, 0, .87), .05, cell=.4)
    m.box((1.66, .78, .1), wood(), (0, 0, .79), .02)
    legs(m, corners(.84, .4), .84, wood(), .062)


@model
def stool(m):
    m.turnery([(0, .46), (.23, .46), (.25, .52), (.23, .57), (0, .57)], cloth(RED), round=.04, steps=3)
    m.turnery([(0, .41), (.235, .41), (.235, .47), (0, .47)], wood(OAK), round=.015)
    for i in range(4):
        a = math.pi / 4 + i * math.pi / 2
        x, y = math.cos(a), math.sin(a)
        m.tube([(x * .15, y * .15, .44), (x * .22, y * .22, .035)], [.04, .033], wood(OAK), smooth=2)


@model
def bed(m):
    frame, sheet = wood('9a6238'), cloth(CREAM)
    m.box((1.5, 2.25, .2), frame, (0, 0, .3), .05)
    m.box((1.62, .14, 1.2), frame, (0, 1.12, .6), .07)
    m.box((1.62, .14, .72), frame, (0, -1.12, .36), .07)
    for side in (-1, 1):
        for y, top in ((1.12, 1.26), (-1.12, .78)):
            m.turnery([(0, 0), (.065, 0), (.07, top - .08), (.045, top - .03), (.05, top)], frame, (side * .8, y, 0), sides=12, steps=1)
            m.ball(.085, frame, (side * .8, y, top + .03), sides=18)
    m.box((1.42, 2.08, .26), sheet, (0, 0, .5), .11)
    m.box((1.56, 1.5, .2), cloth(BLUE), (0, -.28, .58), .1, cell=.3, puff=.05)
    m.box((1.58, .26, .1), sheet, (0, .42, .68), .05, cell=.3, puff=.02)
    m.box((.95, .5, .16), cloth('f3dfc0'), (.03, .76, .7), .075, turned(x=9, z=-4), cell=.16, puff=.07)


@model
def wardrobe(m):
    body = wood('a56a3c')
    legs(m, corners(.62, .24), .12, wood(WALNUT), .07)
    m.box((1.5, .72, 2), body, (0, 0, 1.1), .06)
    m.box((1.64, .84, .12), body, (0, 0, 2.12), .055, steps=3)
    m.include(wardrobe_door, moved(-.675, -.36, 1.12) @ turned(y=180))
    m.box((.58, .02, 1.58), cloth('4a3028'), (.345, -.355, 1.12), .009, steps=1, cell=1)
    m.box((.3, .02, .7), cloth(BLUE), (.345, -.365, 1.4), .009, steps=1, cell=1)


@loose
def wardrobe_door(m):
    """The right one, its hinge at the origin."""
    m.box((.66, .08, 1.68), wood('c48a52'), (-.33, 0, 0), .035, cell=.5)
    for z in (-.39, .39):
        m.box((.46, .05, .64), wood('a56a3c'), (-.33, -.035, z), .022, steps=1, cell=.5)
    m.ball(.042, shiny(YELLOW), (-.6, -.07, 0), sides=10)


@model
def television(m):
    shell, dark = satin('c9603f'), satin(INK)
    legs(m, corners(.34, .16), .16, wood(), .035)
    m.box((1.1, .62, .84), shell, (0, 0, .55), .12, steps=3, cell=.4)
    m.box((.76, .1, .64), satin(CREAM), (-.1, -.29, .56), .1, cell=.4)
    m.box((.64, .08, .52), glowing('6f9fa6', .35), (-.1, -.32, .56), .09, cell=.2, puff=.015)
    for z in (.74, .58):
        m.turnery([(0, 0), (.058, 0), (.05, .06), (0, .06)], satin(CREAM), (.41, -.3, z), turned(x=90), sides=16)
    for i in range(3):
        m.box((.13, .03, .022), dark, (.41, -.31, .42 - i * .05), .01, steps=1)
    for side in (-1, 1):
        m.tube([(0, .05, .96), (side * .135, .065, 1.17), (side * .27, .08, 1.38)], .016, dark, sides=8, smooth=1)
        m.ball(.032, dark, (side * .27, .08, 1.38), sides=12)
    m.ball((.1, .08, .05), dark, (0, .05, .965), sides=16)


@model
def lamp(m):
    m.turnery([(0, 0), (.28, 0), (.28, .05), (.08, .1), (.045, .14), (.045, 2.1), (0, 2.1)], wood(), round=.025)
    m.ball(.07, wood(OAK), (0, 0, 1.0), sides=14)
    shade = glowing('ffd9a0', .9)
    m.turnery([(.4, 2.06), (.42, 2.04), (.435, 2.06), (.275, 2.56), (.26, 2.575), (.245, 2.56), (.4, 2.06)], shade, sides=32, round=.006, steps=1)
    m.ball(.09, glowing('fff0cf', 1), (0, 0, 2.2), sides=14)


@model
def shelf(m):
    m.on_floor = False
    m.box((1.5, .34, .08), wood(), (0, -.17, 0), .035, cell=.4)
    for x in (-.5, .5):
        m.box((.07, .22, .16), wood(), (x, -.12, -.1), .03)


@model
def rug(m):
    m.surroundings = []
    for radius, height, within, colour in ((1.35, .034, 1, 'c8543f'), (1.05, .04, .7, 'f0d8b0'), (.75, .046, .25, 'c8543f'), (.28, .052, 0, YELLOW)):
        # Each ring ends below the next: whole layers would show through each other from afar.
        m.turnery([(radius, 0), (radius, height / 2), (radius - .02, height), (radius - .12, height), (within, height)],
                  cloth('ffffff'), sides=40, round=.012, steps=1, tint=colour)


@model
def plant(m):
    clay, leaf = satin('c8693f'), cloth('ffffff')
    m.turnery([(0, 0), (.17, 0), (.235, .33), (.265, .33), (.275, .42), (.235, .42), (.22, .36), (0, .36)], clay, round=.018)
    m.turnery([(.23, .37), (0, .385)], cloth('6b4a34'), round=0, sides=16)
    for i in range(11):
        turn = i * 137.5
        steep = 1 - i / 11
        reach, high = .16 + .36 * steep, .62 + .62 * (1 - steep) + .08 * math.sin(i * 2)
        leaf_shape(m, leaf, turn, reach, high, '5f8a48' if i % 3 else '7ba35a')


def leaf_shape(m, paint, turn, reach, high, colour):
    """A thick leaf on a stem that bows outward."""
    m.tube([(0, 0, .36), (reach * .25, 0, high * .75), (reach * .7, 0, high)], .013, paint, turn=turned(z=turn), sides=6, smooth=2, tint='6b8f4e')
    m.ball((.21, .11, .026), paint, turn=turned(z=turn) @ moved(reach * .7 + .13, 0, high - .03) @ turned(y=28), sides=10, tint=colour)


@model
def clock(m):
    m.on_floor = False
    m.turnery([(0, 0), (.3, 0), (.32, .05), (.3, .1), (.25, .1), (.245, .07), (0, .07)], satin(RED), turn=turned(x=90), sides=28, round=.025)
    face = turned(x=90)
    m.turnery([(.25, .072), (.22, .072), (.15, .072), (.07, .072), (0, .072)], satin(CREAM), turn=face, sides=28, round=0)
    for hour in range(12):
        a = math.radians(hour * 30)
        r = .021 if hour % 3 == 0 else .012
        m.ball((r, .008, r), satin(INK), (.2 * math.sin(a), -.074, .2 * math.cos(a)), sides=6)
    for angle, length, thick in ((-52, .11, .026), (62, .165, .019)):
        m.box((thick, .014, length + .03), satin(INK), (0, -.085, 0), .006, turned(y=angle) @ moved(0, 0, length / 2), steps=1)
    m.ball((.026, .02, .026), satin(RED), (0, -.09, 0), sides=12)


@model
def window(m):
    """Hangs on a wall, its middle at the origin."""
    m.on_floor = False
    # The view is of dark paint that glows strongly, as the light of the room would bleach it.
    frame, sky = satin('f6ead6'), glowing('354f5f', 7)
    for x in (-.82, .82):
        m.box((.16, .16, 1.6), frame, (x, -.04, 0), .045, cell=.8)
    for z in (-.74, .74):
        m.box((1.81, .17, .16), frame, (0, -.04, z), .045, cell=.8)
    m.box((2.0, .3, .1), frame, (0, -.1, -.86), .04)
    m.box((.07, .1, 1.4), frame, (0, -.03, 0), .025)
    m.box((1.6, .09, .07), frame, (0, -.03, .04), .025)
    m.box((1.6, .04, 1.42), sky, (0, 0, 0), .01, steps=1, cell=.25)
    for x, depth, high, wide, colour in ((.22, .02, .4, .54, '405331'), (-.26, .028, .5, .5, '314a23')):
        hill = [(a * wide, b * high) for _, a, b in circle(48)[:25]]
        m.biscuit(hill, .004, glowing(colour, 6.7), (x, -depth, -.74), FRONT, round=.001)
    for x, z, size in ((.22, .36, .1), (.36, .41, .14), (.52, .36, .1)):
        m.ball((size, .006, size * .8), glowing('fbf8f0', 1), (x, -.021, z), sides=18)


@model
def steps(m):
    """Four steps up, each 0.2 m."""
    for i in range(4):
        height = .2 * (i + 1)
        m.box((1.3, .34, height), wood(OAK if i % 2 else 'c08a55'), (0, -.51 + i * .34, height / 2), .035, cell=.45)


@model
def ramp(m):
    """Rises 0.8 m over 2 m."""
    body = Model('wedge')
    body.box((1.3, 2, .8), satin(YELLOW), (0, 0, .4), .04, cell=.5)
    points = np.array(body.vertices)
    points[:, 2] *= np.clip((points[:, 1] + 1) / 2, 0, 1) * .93 + .07
    m.add(points, body.faces, satin(YELLOW))
    for i in range(5):
        y = -.75 + i * .36
        m.box((1.1, .07, .03), satin(CREAM), (0, y, ((y + 1) / 2 * .93 + .07) * .8), .012, turned(x=20.5), steps=1, cell=.3)


@model
def fridge(m):
    legs(m, corners(.33, .26), .1, satin(INK), .06)
    m.box((.95, .7, 1.72), shiny('9fd3bd'), (0, .06, .94), .12, steps=3, cell=.6)
    for z, height in ((.66, 1.08), (1.49, .52)):
        m.box((.88, .12, height), shiny('aee0ca'), (0, -.3, z), .058, cell=.6)
    for z in (.9, 1.36):
        m.tube([(-.3, -.395, z), (-.3, -.395, z + .18)], .03, shiny(CREAM), sides=8, smooth=1)
    m.biscuit(star_outline(.09, .045), .04, satin(YELLOW), (.18, -.365, 1.5), FRONT, round=.008)
    m.drum(.05, .03, satin(RED), (.1, -.355, .95), FRONT, sides=10)


@model
def deckchair(m):
    for x in (-.365, .365):
        for ends in (((-.56, .04), (.56, .96)), ((-.5, .42), (.56, .04)), ((.33, .76), (.45, .08))):
            m.tube([(x, y, z) for y, z in ends], .035, wood(OAK), sides=6, smooth=1)
    for y, z in ((.56, .96), (-.5, .42), (.56, .04)):
        m.tube([(-.36, y, z), (.36, y, z)], .035, wood(OAK), sides=6, smooth=1)
    for i in range(5):
        way = [(0, -.55, .42), (0, -.505, .47), (0, -.2, .3), (0, .12, .38), (0, .52, .98), (0, .6, .975)]  # Wholly over the rails, or these would come through.
        m.tube(way, .026, cloth(CREAM if i % 2 else RED), ((i - 2) * .125, 0, 0), scaled(2.9, 1, 1), sides=6, smooth=3)
