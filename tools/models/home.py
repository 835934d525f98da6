"""The shelf of toy boxes from which a story is chosen."""
import numpy as np

from kit import CREAM, FRONT, NIGHT, YELLOW, cloth, fillet, glowing, models_in, moved, printed, satin, scaled, turned, wood
from props.creatures import aunts_hat, sheet
from props.household import alarm, rosette

standing = models_in('home')
hanging = models_in('home', on_floor=False)

WIDE, HIGH, DEEP = 1.6, 1.1, 1.1


def toy_box(m, paper, emblem=None, size=1):
    """Open at the top; the upper half of the front is left for the title. Without an emblem it may be made flatter."""
    m.is_shaded = False
    for side in (-1, 1):
        m.box((WIDE, .07, HIGH), paper, (0, side * (DEEP / 2 - .035), HIGH / 2), .03, steps=1, cell=.5)
        m.box((.07, DEEP - .04, HIGH - .004), paper, (side * (WIDE / 2 - .037), 0, HIGH / 2), .03, steps=1, cell=.5)
    m.box((WIDE - .1, DEEP - .1, .1), cloth('4a3a58'), (0, 0, .55), .01, steps=1, cell=1)
    front = moved(0, -DEEP / 2 - .003, 0)
    for x in np.linspace(-.66, .66, 16):
        for z in (.07, .93):
            m.sheet([x - .026, x + .026], [z - .007, z + .007], cloth(CREAM), turn=front)
    for z in np.linspace(.12, .88, 10):
        for x in (-.72, .72):
            m.sheet([x - .007, x + .007], [z - .026, z + .026], cloth(CREAM), turn=front)
    if not emblem:
        return
    m.drum(.22, .012, cloth(NIGHT if emblem == sheet else CREAM), turn=front @ moved(0, 0, .31) @ FRONT, sides=28, round=.004)
    m.include(emblem, front @ moved(0, -.02, .31 if emblem != aunts_hat else .25) @ scaled(1, .3, 1) @ turned(x=12) @ scaled(size))


def lid(m, colour):
    """Its hinge at the origin."""
    m.box((WIDE + .08, DEEP + .08, .07), cloth(colour), (0, -DEEP / 2, .04), .03, cell=.6)
    m.box((WIDE - .1, DEEP - .1, .02), cloth('ecd9b4'), (0, -DEEP / 2, .005), .008, steps=1, cell=.6)
    m.box((WIDE + .09, .05, .18), cloth(colour), (0, -DEEP - .03, -.03), .024, steps=1, cell=.6)
    for side in (-1, 1):
        m.box((.05, DEEP + .06, .178), cloth(colour), (side * (WIDE / 2 + .025), -DEEP / 2, -.03), .024, steps=1, cell=.6)


for story, pattern, colour, dark, emblem, size in (
        ('morning', 'pinstripes', '5f97dc', '3f72b4', alarm, .7), ('aunt', 'dots', 'b45cb4', '8a3f8f', aunts_hat, .48),
        ('marrow', 'gingham', '7fbc58', '4a8238', rosette, .65), ('attic', 'dots', '3a7480', '2a5660', sheet, .3),
        ('seaside', 'pinstripes', 'f0cc7a', 'd9a040', None, 1)):
    standing(lambda m, looks=(printed(pattern, .16, colour), emblem, size): toy_box(m, *looks), f'box_{story}')
    hanging(lambda m, dark=dark: lid(m, dark), f'lid_{story}')
hanging(aunts_hat, 'hat')


@hanging
def string(m):
    twine, x, y, top = cloth('e2c294'), WIDE / 2 + .02, DEEP / 2 + .02, HIGH + .09
    for side in (-.66, .66):
        way = fillet([(-y, 0), (-y, .9), (-y - .05, .97), (-y - .05, top), (y + .03, top), (y, 0)], .04, 2)
        m.tube([(side, a, z) for a, z in way], .022, twine, sides=6, smooth=1)
    way = fillet([(-x, y), (-x, -y - .03), (x, -y - .03), (x, y)], .04, 2)
    m.tube([(a, b, .26 + a * .1) for a, b in way], .022, twine, sides=6, smooth=1)


@hanging
def ribbon(m):
    silk, top = satin('f2c14e'), HIGH + .08
    m.box((.18, DEEP + .14, .22), silk, (0, 0, top - .1), .02, steps=1, cell=1)
    m.box((WIDE + .13, .18, .215), silk, (0, 0, top - .1), .02, steps=1, cell=1)
    m.ball(.09, satin(YELLOW), (0, -.2, top + .06), sides=10)
    for side in (-1, 1):
        m.ball((.24, .09, .12), silk, (side * .25, -.2, top + .15), turned(y=-side * 22), sides=12)


@hanging
def shelf(m):
    m.box((9, 2, .2), wood('c4814e'), (0, 0, -.1), .06, cell=1.5)
    for x in (-3, 3):
        m.biscuit([(.4, .25), (-.9, .25), (.4, -.7)], .22, wood('a56a3c'), (x, .6, -.45), turned(z=90) @ FRONT, round=.05)


@hanging
def wall(m):
    m.is_shaded = False
    m.sheet([-8, 8], [-4.5, 4.5], printed('night', 3.6))


@hanging
def window(m):
    frame = satin('d9cfd6')
    for side in (-1, 1):
        m.box((.13, .14, 1.2), frame, (side * .62, -.05, 0), .04, cell=1)
        m.box((1.38, .15, .13), frame, (0, -.05, side * .56), .04, cell=1)
    m.box((1.54, .26, .08), frame, (0, -.1, -.66), .035, cell=1)
    m.box((.055, .09, 1.1), frame, (0, -.04, 0), .02, steps=1, cell=1)
    m.box((1.2, .08, .055), frame, (0, -.04, .03), .02, steps=1, cell=1)
    m.sheet([-.6, .6], [-.55, .55], glowing('3a48a0', .6), (0, -.01, 0))
    m.ball((.12, .006, .12), glowing('fff0b8', 1), (-.3, -.015, .28), sides=16)
    for x, high, wide in ((.22, .24, .36), (-.2, .32, .36)):
        m.ball((wide, .006, high), glowing('2a5660', .5), (x, -.015, -.52), sides=20, part=(.5, 1))
    for x, z, size in ((.2, .26, .07), (.3, .29, .095), (.41, .26, .07)):
        m.ball((size, .006, size * .8), glowing('8a8cd0', .6), (x, -.015, z), sides=12)
