"""What his daydreams are made of. White things take their colour from the scene."""
import math

from mathutils import Vector

from kit import BLUE, BRASS, CREAM, GREEN, INK, PINK, PLUM, RED, TEAL, circle, cloth, glowing, models_in, printed, satin, shiny, star_outline, turned
from props.creatures import beady_eyes
from soft import Soft

standing = models_in('dreams')
floating = models_in('dreams', on_floor=False)


@floating
def island(m):
    """Its top at z = 0."""
    m.turnery([(0, -2.2), (4.5, -1.7), (7, -.7), (7, 0), (6, 0), (3, 0), (0, 0)], printed('quilting', 3), sides=48, round=.35, steps=3)
    m.hoop(6.98, .14, cloth(CREAM), (0, 0, -.36), sides=48)
    for _, x, y in circle(24, 6.85):
        m.ball(.22, cloth(CREAM), (x, y, -.95), sides=8)


@floating
def dust_bunny(m):
    fluff = Soft(.04).egg((0, 0, 0), .17).egg((0, .19, -.05), .06)
    for i in range(12):
        fluff.egg(turned(z=i * 137) @ turned(x=50 + i * 8) @ Vector((0, 0, .13)), .07)
    m.blob(fluff, cloth('bdb4c8'), .04)
    for side in (-1, 1):
        m.ball((.042, .026, .12), cloth('bdb4c8'), (side * .08, 0, .25), turned(y=side * 14), sides=8)
    m.ball(.022, satin(PINK), (0, -.195, .01), sides=6)
    beady_eyes(m, .065, -.165, .06, .024)


@standing
def giant_cup(m):
    """Low enough to look into: 6 m across its floor, which lies 0.1 up, and 1.2 high."""
    m.turnery([(0, 0), (3.1, 0), (3.7, 1.2), (3.45, 1.2), (3, .1), (1.5, .1), (0, .1)], shiny(CREAM), sides=40, round=.15, steps=3)
    m.hoop(3.58, .14, shiny(BLUE), (0, 0, 1.16), sides=40)
    m.tube([(3.55, 0, 1), (4.4, 0, 1.1), (4.4, 0, .45), (3.3, 0, .3)], .17, shiny(CREAM), sides=10)


@floating
def drop(m):
    m.is_shaded = False
    m.ball(.15, shiny('ffffff'), sides=10)


@floating
def yawn(m):
    """What hangs about of one: it is still at it."""
    m.throws_shadow = m.is_shaded = False
    m.ball((.15, .13, .15), satin('a9c8ee'), sides=16)
    m.ball((.05, .02, .062), satin('6b3350'), (0, -.118, -.045), turned(x=20), sides=12)
    m.ball((.03, .015, .02), satin(PINK), (0, -.123, -.077), turned(x=30), sides=8)
    for side in (-1, 1):
        m.tube([(side * .095, -.102, .045), (side * .065, -.117, .03), (side * .035, -.122, .045)], .009, satin(INK), sides=5, smooth=2)


@floating
def crumb(m):
    """A leaf, its outer side up and its rib along the y axis."""
    m.is_shaded = False
    m.turnery([(0, -.01), (.2, -.04), (.36, -.14), (.39, -.11), (.22, .04), (0, .08)], satin('ffffff'), sides=10, round=.02, steps=1)
    m.tube([(0, -.33, -.06), (0, -.2, .05), (0, 0, .085), (0, .24, .025)], [.05, .045, .035, .02], satin('dfe8b8'), sides=5, smooth=1)


@floating
def cloud(m):
    m.throws_shadow = False
    puffs = Soft(.2)
    for x, z, size in ((-.9, 0, .45), (-.3, .25, .65), (.45, .15, .55), (1, -.03, .38)):
        puffs.egg((x, 0, z), (size, size * .9, size * .85))
    m.blob(puffs, glowing('c9cef5', .35), .17)


@floating
def moon(m):
    m.throws_shadow = False
    way = circle(40, .8, 80)[:29]
    m.tube([(x, 0, z) for _, x, z in way], [.03 + .34 * (1 - (i / 14 - 1) ** 2) for i in range(len(way))], glowing('ffe08a', .8), sides=16, smooth=2)


@floating
def stars(m):
    """All around, a metre away, each with four points."""
    m.throws_shadow = m.is_shaded = False
    for i in range(700):
        height, size = 2 * (i + .5) / 700 - 1, .0035 + .008 * m.random.random() ** 3
        way = turned(z=i * 137.508 + m.random.uniform(-30, 30)) @ turned(x=math.degrees(math.asin(height)) + m.random.uniform(-3, 3))
        m.add([(0, 1, 0), *((x, 1, z) for x, z in star_outline(size, size * .36, 4))], [[0, j, j % 8 + 1] for j in range(1, 9)],
              glowing('fff2c7' if size > .0045 else 'a09ad0', 1), turn=way)


def doorstep(m, bricks, door, roof):
    """A house front, 3 m wide and 3.4 high, its face at y = 0; the step reaches 1 m out."""
    m.is_shaded = False
    m.box((3, .6, 3), printed('planks' if roof == PLUM else 'tiles', .7, bricks), (0, .3, 1.5), .04, steps=1, cell=1)
    m.box((3, 1.1, .22), satin(roof), (0, .2, 3.15), .08, turned(x=25), cell=2)
    m.box((1.3, .1, 2.15), satin(CREAM), (-.5, -.02, 1.2), .04, steps=1, cell=1)
    m.box((1.05, .12, 1.9), shiny(door), (-.5, -.05, 1.18), .05, steps=1, cell=1)
    m.ball(.07, shiny(BRASS), (-.15, -.15, 1.15), sides=8)
    m.box((1.3, 1, .2), cloth('d9c3a5'), (-.5, -.5, .1), .05, steps=1, cell=.6)
    m.box((.94, .1, 1.1), satin(CREAM), (.87, -.02, 1.7), .04, steps=1, cell=1)
    for x, z in ((-.2, -.24), (.2, -.24), (-.2, .24), (.2, .24)):
        m.box((.34, .04, .42), glowing('ffd9a0', .8), (.87 + x, -.06, 1.7 + z), .015, steps=1, cell=1)


for kind, looks in zip('abc', (('e08870', BLUE, TEAL), ('ffffff', RED, '8a5232'), ('ffffff', GREEN, PLUM))):
    standing(lambda m, looks=looks: doorstep(m, *looks), f'doorstep_{kind}')


@standing
def street_lamp(m):
    m.turnery([(0, 0), (.16, 0), (.16, .25), (.06, .4), (.05, 2.1), (.13, 2.2), (0, 2.2)], satin(TEAL), sides=10, round=.03, steps=1)
    m.ball(.22, glowing('ffe08a', .9), (0, 0, 2.38), sides=12)
    m.turnery([(0, 2.52), (.26, 2.52), (.04, 2.76), (0, 2.76)], satin(TEAL), sides=10, round=.03, steps=1)


def garden_wall(m, length):
    """As long as that to the right of its end stone, which stands in the middle. Low, as he crawls past behind it; the cacti tell him to."""
    m.is_shaded = False
    m.box((length, .24, .2), printed('tiles', .7, 'e08870'), (length / 2, 0, .1), .03, steps=1, cell=1)
    m.box((length, .32, .12), satin(CREAM), (length / 2 + .06, 0, .22), .06, steps=2, cell=1)
    m.box((.4, .4, .22), satin(CREAM), (0, 0, .11), .1, steps=3, cell=1)
    count = round(length / .33)
    for i in range(count + 1):
        cactus(m, Vector((i * length / count, 0, .2)), .75 if i % 2 else .55)


def cactus(m, at, height):
    m.turnery([(.08, 0), (.13, height * .4), (.12, height * .8), (0, height)], satin(GREEN), at, sides=8, round=.06, steps=1)
    m.ball(.065, satin(PINK), at + Vector((0, 0, height)), sides=6)
    for row in range(4):
        for angle, x, y in circle(6, .115, 30 * (row % 2)):
            spine = Vector((x, y, height * (.22 + .18 * row)))
            m.turnery([(.02, 0), (0, .11)], satin(CREAM), at + spine, turned(z=angle) @ turned(y=75), sides=3, round=0)


for kind, length in (('short', 1.7), ('long', 3.3)):
    standing(lambda m, length=length: garden_wall(m, length), f'garden_wall_{kind}')


@floating
def street(m):
    """3 m of pavement, 6 m deep, its top at z = 0."""
    for i in range(18):
        tint = m.random.choice(['ffffff', 'f0e6e0', 'e6dad6'])
        m.box((.98, .98, .3), cloth('c07a62'), (i % 3 - 1, i // 3 - 2.5, -.15), .04, steps=1, cell=1, tint=tint)
