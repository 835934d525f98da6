"""The toys that are built into the rooms. Loose ones have their origin in the middle, standing ones at the base."""
import numpy as np

from kit import (BLUE, BRASS, CREAM, FRONT, INK, OAK, PINK, RED, YELLOW, circle, cloth, fillet, glowing, models_in, moved, printed,
                 satin, scaled, shiny, star_outline, turned, wood)
from props.creatures import beady_eyes

standing = models_in('fittings')
hanging = models_in('fittings', on_floor=False)


@hanging
def pillow(m):
    m.box((.95, .6, .14), printed('pinstripes', .12, 'f4f0e8'), round=.068, cell=.12, puff=.08, grain=0)


@hanging
def key(m):
    brass = shiny(BRASS)
    m.hoop(.1, .042, brass, (0, 0, .19), FRONT, sides=14, around=8)
    m.tube([(0, 0, .08), (0, 0, -.29)], .042, brass, sides=8, smooth=1)
    for z in (-.26, -.15):
        m.box((.14, .06, .07), brass, (.07, 0, z), .02, steps=1)


@hanging
def mirror(m):
    """An oval frame, 0.9 x 1.3, its back at y = 0; the glass is 0.03 in front of that. Not blue,
    or his cap would seem to grow into it."""
    oval = scaled(1, 1, 1.45) @ FRONT
    m.hoop(.4, .055, satin(RED), (0, -.04, 0), oval, sides=28, around=8)
    m.turnery([(.4, .03), (0, .03)], shiny('cfe4ee'), turn=oval, sides=28, round=0)
    m.ball((.1, .05, .08), satin(RED), (0, -.05, .67), sides=10)


@hanging
def bunting_flag(m):
    """Hangs from the origin, with half a metre of string."""
    m.biscuit([(.19, .14), (-.19, .14), (0, -.32)], .03, cloth('ffffff'), (0, 0, -.14), FRONT, round=.01)
    m.tube([(-.25, 0, 0), (.25, 0, 0)], .014, cloth(CREAM), sides=5, smooth=1)


@standing
def shy_lamp_base(m):
    m.turnery([(0, 0), (.3, 0), (.28, .08), (.07, .14), (.05, .25), (0, .25)], shiny(BRASS), sides=18, round=.03)


@hanging
def shy_lamp_shade(m):
    m.throws_shadow = False
    m.turnery([(0, -.2), (.38, -.22), (.2, .22), (0, .22)], glowing('f5b8a8', .6), sides=20, round=.03)
    for _, x, y in circle(12, .36):
        m.ball(.035, cloth(RED), (x, y, -.25), sides=6)


@hanging
def wallpaper_strip(m):
    """0.5 wide and 1 high, hanging from the origin."""
    m.is_shaded = False
    m.sheet([0, .5], [-1, 0], printed('sprigs', 1, 'e6e6e0'), (-.25, 0, 0))
    m.tube([(-.21, -.03, -1), (.21, -.03, -.97)], .04, cloth(CREAM), sides=8, smooth=1)
    m.sheet([-.25, .25], [-1, 0], cloth(CREAM), turn=turned(z=180))


@hanging
def cuckoo_clock(m):
    """Its back at y = 0; the bird's door is 0.25 up and 0.3 out."""
    m.biscuit([(.3, -.35), (.3, .25), (0, .52), (-.3, .25), (-.3, -.35)], .3, wood(OAK), (0, -.15, 0), FRONT, round=.025)
    for side in (-1, 1):
        m.box((.56, .4, .07), satin(RED), (side * .19, -.2 + side * .001, .39), .03, turned(y=side * 42), steps=1)
        m.tube([(side * .12, -.15, -.35), (side * .12, -.15, -.6 + side * .06)], .012, shiny(BRASS), sides=5, smooth=1)
        m.ball((.05, .05, .1), wood(), (side * .12, -.15, -.68 + side * .06), sides=8)
    m.drum(.1, .012, cloth('4a3028'), (0, -.3, .25), FRONT, round=.004)
    m.drum(.19, .025, satin(CREAM), (0, -.3, -.1), FRONT, sides=20)
    for x, z in ((0, .04), (.09, -.13)):
        m.tube([(0, -.33, -.1), (x, -.33, z)], .014, satin(INK), sides=5, smooth=1)


@hanging
def cuckoo(m):
    m.ball((.075, .1, .075), satin(BLUE), sides=10)
    m.ball(.06, satin(BLUE), (0, -.07, .07), sides=10)
    m.turnery([(.028, 0), (0, .07)], satin(YELLOW), (0, -.12, .065), FRONT, sides=6, round=0)
    m.ball((.04, .08, .015), satin(CREAM), (0, .12, .04), turned(x=30), sides=8)
    beady_eyes(m, .036, -.11, .095, .012)


@standing
def bread_bin(m):
    m.box((.9, .55, .5), shiny(CREAM), (0, 0, .25), .14, steps=3, cell=.5)
    m.box((.72, .4, .36), shiny(RED), (0, -.11, .35), .16, steps=3, cell=.5)
    m.tube([(-.12, -.33, .3), (.12, -.33, .3)], .028, wood(OAK), sides=6, smooth=1)


@hanging
def crust(m):
    outline = fillet([(0, -.17), (.15, -.17), (.15, .05), (.21, .12), (.1, .2), (-.1, .2), (-.21, .12), (-.15, .05), (-.15, -.17), (0, -.17)], .04, 2)[:-1]
    m.biscuit(outline, .07, cloth('b9793a'))
    m.biscuit(np.array(outline) * .84, .078, cloth('f3dfb0'), round=.006)


@hanging
def sandwich(m):
    for z in (-.06, .06):
        m.include(crust, moved(0, 0, z))
    m.biscuit(star_outline(.23, .19, 9), .03, satin('7ba35a'), (0, 0, .012), round=.008)
    m.biscuit(star_outline(.25, .175, 4), .03, satin('f2c14e'), (0, 0, -.014), turned(z=45), round=.008)


@standing
def pedal_bin(m):
    """Open, 0.7 wide and 0.8 high."""
    m.turnery([(0, 0), (.3, 0), (.35, .8), (.3, .8), (.29, .6)], shiny('9cc7c4'), sides=20, round=.025)
    m.turnery([(.295, .65), (0, .65)], cloth(INK), sides=20, round=0)
    m.drum(.35, .06, shiny(CREAM), turn=moved(0, .33, .8) @ turned(x=-70) @ moved(0, -.33, 0), sides=20)
    m.box((.2, .2, .06), satin(RED), (0, -.36, .07), .025, turned(x=-12), steps=1)


@standing
def hob(m):
    """1.4 x 1 x 0.9; the front third of its top is left for the knobs."""
    m.box((1.4, .9, 1), shiny(CREAM), (0, 0, .5), .07, cell=.6)
    m.box((1.1, .06, .6), shiny(RED), (0, -.45, .45), .03, steps=1, cell=.6)
    m.box((.7, .04, .3), glowing('f2a04a', .4), (0, -.47, .42), .018, steps=1, cell=.6)
    m.tube([(-.4, -.53, .68), (.4, -.53, .68)], .028, shiny(BRASS), sides=6, smooth=1)
    for x in (-.35, .35):
        m.drum(.22, .03, satin(INK), (x, .16, .99))


@standing
def hob_knob(m):
    m.drum(.11, .08, shiny(RED), sides=14, round=.025, steps=2)
    m.box((.04, .18, .05), shiny(CREAM), (0, 0, .09), .018, steps=1)


@standing
def kettle(m):
    m.turnery([(0, 0), (.24, 0), (.22, .22), (.1, .32), (0, .33)], shiny(BLUE), sides=18, round=.06)
    m.tube([(-.17, 0, .14), (-.31, 0, .29)], [.055, .034], shiny(BLUE), sides=8, smooth=1)
    m.ball(.045, shiny(RED), (-.33, 0, .31), sides=8)
    m.tube([(-.13, 0, .27), (-.1, 0, .45), (.1, 0, .45), (.15, 0, .25)], .026, satin(INK), sides=6, smooth=3)


@standing
def flour_sack(m):
    m.turnery([(0, 0), (.32, 0), (.36, .3), (.26, .58), (.08, .66), (.17, .8), (0, .76)], cloth('ecdcb8'), turn=scaled(1, .8, 1), sides=16, round=.09)
    m.hoop(.115, .024, cloth(RED), (0, 0, .66), scaled(1, .8, 1), sides=12)
    m.ball((.15, .03, .13), cloth(BLUE), (0, -.262, .3), sides=12)


@standing
def mouse(m):
    tin = shiny('a9a4c0')
    m.tube([(0, .08, .13), (0, -.04, .12), (0, -.19, .09)], [.125, .105, .035], tin, sides=12, smooth=2)
    m.ball(.03, shiny(PINK), (0, -.225, .09), sides=8)
    m.tube([(0, .19, .1), (.04, .3, .07), (-.02, .4, .12)], .014, satin(PINK), sides=5, smooth=3)
    m.tube([(0, .08, .24), (0, .08, .33)], .016, shiny(BRASS), sides=5, smooth=1)
    beady_eyes(m, .045, -.135, .15, .016)
    for side in (-1, 1):
        m.ball((.06, .018, .06), satin(PINK), (side * .085, -.06, .23), sides=10)
        m.hoop(.036, .014, shiny(BRASS), (side * .045, .08, .35), FRONT, sides=8, around=5)
        m.drum(.05, .03, satin(RED), (side * .1, .08, .05), turned(y=side * 90), sides=10)


@standing
def larder(m):
    """An open cupboard, 2 x 2.7 x 1.2, which a room's door closes."""
    paint = satin('7fb0ae')
    m.box((1.9, .08, 2.6), satin('3f6468'), (0, .55, 1.3), .02, steps=1, cell=.7)
    for side in (-1, 1):
        m.box((.1, 1.2, 2.6), paint, (side * .95, 0, 1.3), .04, steps=1, cell=.7)
    m.box((2.12, 1.3, .2), paint, (0, 0, 2.6), .06, cell=.7)
    m.box((1.82, .7, .07), wood(OAK), (0, .2, 1.9), .025, steps=1, cell=.7)


@hanging
def pea(m):
    m.ball((.6, .58, .56), satin('8fc050'), sides=24)
    m.ball((.1, .04, .05), satin('c9e08c'), (.2, -.44, .3), turned(x=-35, z=20), sides=8)


@standing
def lever_base(m):
    """The lever turns 0.15 up."""
    m.box((.6, .4, .1), wood(), (0, 0, .05), .035, steps=1)
    for y in (-.05, .13):
        m.drum(.15, .08, shiny(BRASS), (0, y, .15), FRONT)


@hanging
def lever(m):
    m.tube([(0, 0, 0), (0, 0, .7)], .04, shiny('a9a4c0'), sides=8, smooth=1)
    m.ball(.12, shiny(RED), (0, 0, .75), sides=14)


@hanging
def moth(m):
    m.ball((.035, .1, .035), cloth('8a6f62'), sides=8)
    for side in (-1, 1):
        m.ball((.11, .07, .012), cloth('e8d8bc'), (side * .11, -.03, .04), turned(y=-side * 22, z=-side * 18), sides=10)
        m.ball((.07, .05, .012), cloth('d0b8a8'), (side * .075, .06, .02), turned(y=-side * 16, z=side * 25), sides=8)
        m.tube([(side * .01, -.08, .02), (side * .05, -.15, .06)], .008, cloth('8a6f62'), sides=4, smooth=1)


@standing
def trunk(m):
    m.box((1.5, .85, .85), satin('6a4a86'), (0, 0, .425), .14, steps=3, cell=.5)
    m.box((1.52, .87, .05), shiny(BRASS), (0, 0, .56), .024, steps=1, cell=1)
    for x in (-.48, .48):
        m.box((.13, .88, .87), cloth('a56a3c'), (x, 0, .43), .06, cell=1)
    m.box((.16, .06, .2), shiny(BRASS), (0, -.43, .52), .025, steps=1)


@standing
def gong(m):
    for side in (-1, 1):
        m.tube([(side * .65, 0, .06), (side * .65, 0, 1.36)], .055, satin(RED), sides=8, smooth=1)
        m.box((.14, .6, .1), satin(RED), (side * .65, 0, .05), .04, steps=1, cell=1)
        m.tube([(side * .2, 0, 1.38), (side * .15, 0, 1.15)], .016, cloth(CREAM), sides=5, smooth=1)
    m.tube([(-.8, 0, 1.46), (0, 0, 1.38), (.8, 0, 1.46)], .06, satin(RED), sides=8, smooth=3)
    m.turnery([(0, -.03), (.5, -.04), (.5, .04), (.44, .02), (.16, .03), (.1, .08), (0, .09)], shiny(BRASS), (0, 0, .7), FRONT, round=.015, steps=1)
