"""What belongs in a kitchen, and what can be eaten."""
import numpy as np

from kit import (BLUE, CREAM, GREEN, OAK, RED, TEAL, circle, cloth, curve, fillet, loose, moved, satin, scaled, shiny, star_outline,
                 turned)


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


@loose
def can(m):
    m.turnery([(0, -.24), (.165, -.24), (.19, -.215), (.19, .215), (.165, .24), (.155, .225), (0, .225)], shiny('b9c6c8'), sides=28, round=.012)
    m.turnery([(.19, -.17), (.1955, -.165), (.1955, .165), (.19, .17)], satin('7fb6c4'), sides=28, round=0)
    m.turnery([(.1955, -.06), (.1975, -.055), (.1975, .055), (.1955, .06)], satin(CREAM), sides=28, round=0)


@loose
def bottle(m):
    m.turnery([(0, -.27), (.1, -.27), (.11, -.24), (.11, .02), (.085, .1), (.042, .16), (.038, .25), (.05, .255), (.05, .285), (0, .285)],
              shiny('4d7f5a'), sides=24, round=.02)
    m.turnery([(.11, -.17), (.1145, -.165), (.1145, -.03), (.11, -.025)], satin(CREAM), sides=24, round=0)
    m.turnery([(0, .28), (.034, .28), (.037, .33), (0, .33)], cloth(OAK), sides=16, round=.01)


@loose
def ladle(m):
    enamel = shiny(BLUE)
    m.turnery([(0, -.13), (.08, -.11), (.115, 0), (.09, 0), (.06, -.08), (0, -.095)], enamel, (0, 0, -.24), sides=16, round=.03)
    m.tube([(0, .095, -.26), (0, .09, 0), (0, .06, .28), (0, .03, .34)], [.024, .026, .036, .036], enamel, sides=8, smooth=2)
    m.hoop(.103, .014, shiny(CREAM), (0, 0, -.24), sides=16)
    m.fit(.22, .75, .22)


@loose
def cabbage(m):
    m.ball(.16, satin('b9d48a'), (0, 0, .02), sides=14)
    for i, (angle, _, _) in enumerate(circle(5)):
        leaf = turned(z=angle) @ moved(0, -.085, -.02) @ turned(x=16 + 5 * (i % 2))
        m.ball((.15, .105, .17), satin(GREEN if i % 2 else '7ba35a'), turn=leaf, sides=12)
        m.tube([(0, -.055, -.145), (0, -.103, -.02), (0, -.08, .11)], [.016, .012, .006], satin('b9d48a'), turn=leaf, sides=5, smooth=2)
    m.fit(.4, .38, .4)


@loose
def mushroom(m):
    m.turnery([(0, -.19), (.085, -.19), (.09, -.12), (.06, .03), (.16, .02)], cloth(CREAM), sides=14, round=.03)
    m.ball((.175, .175, .16), satin(RED), (0, 0, .03), sides=20, part=(.45, 1))
    m.turnery([(.05, .02), (.173, .005)], cloth(CREAM), sides=20, round=0)
    for i in range(8):
        m.ball((.18, .18, .18), cloth(CREAM), (0, 0, .03), scaled(1, 1, .915) @ turned(z=i * 137) @ turned(x=12 + 62 * (i / 7) ** .6), sides=10, part=(.94, 1))
    m.fit(.35, .38, .35)


TEAPOT = shiny('9a5a38')


@loose
def teapot(m):
    m.turnery([(0, -.2), (.12, -.2), (.19, -.11), (.19, .01), (.115, .11), (.09, .11), (.09, .05), (0, .05)], TEAPOT, sides=22, round=.05)
    m.turnery([(.186, -.075), (.194, -.07), (.194, -.03), (.186, -.025)], shiny(CREAM), sides=22, round=0)
    m.tube([(-.15, 0, -.1), (-.23, 0, -.04), (-.25, 0, .04), (-.28, 0, .08)], [.05, .04, .03, .026], TEAPOT, smooth=2)
    m.tube([(.14, 0, .04), (.25, 0, .05), (.27, 0, -.05), (.16, 0, -.12)], .026, TEAPOT, sides=8, smooth=3)


@loose
def teapot_lid(m):
    """Its hinge at the origin."""
    m.turnery([(0, -.005), (.112, -.005), (.1, .025), (0, .045)], TEAPOT, (0, -.11, 0), sides=18, round=.015)
    m.ball(.03, shiny(CREAM), (0, -.11, .062), sides=10)


@loose
def biscuit(m):
    m.biscuit(star_outline(.18, .166, 14), .08, cloth('e0a850'), round=.022)
    for _, x, y in [(0, 0, 0), *circle(6, .095)]:
        m.ball((.017, .017, .005), cloth('a86a30'), (x, y, .04), sides=8, part=(.5, 1))


@loose
def cheese(m):
    m.biscuit(fillet([(.2, 0), (.19, .175), (-.27, 0), (.19, -.175), (.2, 0)], .04, 2)[:-1], .25, satin('f2c14e'), round=.02)
    hole = satin('cf922e')
    for x, y, size in ((.08, .04, .04), (-.06, -.01, .028), (.12, -.07, .022)):
        m.ball((size, size, .004), hole, (x, y, .125), sides=10, part=(.5, 1))
    for side in (-1, 1):
        for x, z, size in ((.08, -.03, .045), (-.04, .05, .03), (-.13, -.05, .026)):
            m.ball((size, .006, size), hole, (x, side * (x + .27) * .38, z), turned(z=side * 21), sides=10)
    m.fit(.45, .25, .35)


@loose
def coffee(m):
    m.turnery([(0, -.15), (.075, -.15), (.07, -.12), (.115, -.03), (.12, .15), (.1, .15), (.1, .1)], shiny(CREAM), sides=20, round=.02)
    m.turnery([(.102, .11), (0, .11)], satin('5a3828'), sides=20, round=0)
    m.turnery([(.118, .06), (.122, .065), (.122, .09), (.119, .095)], shiny(TEAL), sides=20, round=0)
    m.tube([(.11, 0, .08), (.17, 0, .07), (.17, 0, -.01), (.1, 0, -.05)], .021, shiny(CREAM), sides=8, smooth=3)
    m.fit(.3, .3, .24)
