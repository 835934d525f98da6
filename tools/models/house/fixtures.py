"""What is built into the rooms. What hangs on a wall has its back at y = 0, what hangs from the ceiling its top at z = 0."""
import math

from kit import (BLUE, BRASS, CREAM, FRONT, INK, OAK, RED, TEAL, circle, cloth, fillet, glowing, models_in, moved, satin, scaled,
                 shiny, turned, wood)

standing = models_in('fixtures')
hanging = models_in('fixtures', on_floor=False)


@hanging
def ledge(m):
    """Its top at z = 0."""
    m.box((1.4, .7, .12), satin(BLUE), (0, -.35, -.06), .05, cell=.4)
    for x in (-.45, .45):
        m.biscuit([(.12, .1), (-.3, .1), (-.08, -.06), (.12, -.24)], .1, satin(CREAM), (x, -.12, -.21), turned(z=90) @ FRONT, round=.025)


@hanging
def hook(m):
    m.box((.2, .06, .35), wood(), (0, -.03, 0), .03)
    m.tube([(0, -.05, .02), (0, -.1, -.09), (0, -.2, -.08), (0, -.24, .04)], .032, shiny(BRASS), sides=8, smooth=3)
    m.ball(.052, shiny(BRASS), (0, -.24, .06), sides=14)


@hanging
def peg(m):
    m.turnery([(0, 0), (.15, 0), (.14, .05), (.05, .06), (.045, .2), (0, .2)], wood(OAK), turn=FRONT, sides=24, round=.02)
    m.ball(.085, satin(RED), (0, -.22, 0), sides=20)


@hanging
def switch(m):
    m.box((.35, .08, .35), satin(CREAM), (0, -.03, 0), .04)
    m.drum(.1, .1, shiny(BRASS), turn=FRONT)
    m.tube([(0, -.08, 0), (0, -.15, .04)], [.03, .045], shiny(RED), sides=10, smooth=1)


def rose(m, paint, drop):
    m.throws_shadow = False
    m.turnery([(0, -drop), (.025, -drop), (.025, -.1), (.15, -.07), (.17, 0)], paint, sides=14, round=.02)


@hanging
def pendant(m):
    shade = glowing('f2b85a', .45)  # One paint, so that all of it goes out with the light.
    rose(m, satin(CREAM), .7)
    m.turnery([(.27, -1.02), (.3, -1.03), (.27, -.8), (.08, -.66), (0, -.66)], shade, round=.08, steps=3)
    m.turnery([(0, -.8), (.27, -1.02)], shade, round=0)
    m.hoop(.295, .025, satin(CREAM), (0, 0, -1.02), sides=24)
    m.ball(.1, shade, (0, 0, -.94), sides=12)  # Below the rim it would be a second moon in a window.


@hanging
def chandelier(m):
    brass = shiny(BRASS)
    rose(m, brass, .98)
    m.ball((.2, .2, .15), brass, (0, 0, -1.13), sides=14)
    m.ball((.055, .055, .085), shiny(RED), (0, 0, -1.35), sides=8)
    for angle, x, y in circle(5, .58, -90):
        m.tube([(.12, 0, -1.16), (.35, 0, -1.28), (.55, 0, -1.21), (.58, 0, -.98)], .032, brass, turn=turned(z=angle), sides=6, smooth=3)
        m.turnery([(0, -.98), (.17, -.98), (.1, -.72), (0, -.72)], glowing('ffc877', .6), (x, y, 0), sides=12, round=.015, steps=1)
        m.ball((.03, .03, .05), shiny('bfe3f2'), (x * .7, y * .7, -1.36), sides=6)


@standing
def hearth(m):
    m.box((1.96, .96, .16), cloth('d9c3a5'), (0, 0, .08), .03, steps=1, cell=1)
    for i in range(8):
        m.box((.48, .48, .18), satin('b8543f' if (i + i // 4) % 2 else 'c8694a'), ((i % 4 - 1.5) * .5, (i // 4 - .5) * .5, .11), .035, steps=1, cell=1)


@hanging
def frame(m):
    m.box((.86, .03, 1.06), cloth('d8cfae'), (0, -.015, 0), .01, steps=1)
    for side in (-1, 1):
        m.box((.14, .1, 1.1), shiny(BRASS), (side * .43, -.05, 0), .045, cell=1)
        m.box((.9, .098, .14), shiny(BRASS), (0, -.05, side * .53), .045, cell=1)
        for z in (-.52, .52):
            m.ball((.1, .07, .1), shiny(BRASS), (side * .42, -.06, z), sides=8)


@standing
def phone(m):
    """The screen is 1 x 1.8, its middle 1.2 up."""
    m.biscuit(fillet([(.6, 0), (.6, 1.15), (-.6, 1.15), (-.6, -1.15), (.6, -1.15), (.6, 0)], .22, 4)[:-1], .2, shiny(RED), (0, 0, 1.15), FRONT, round=.04)
    m.box((1, .02, 1.8), glowing('4a56a8', .7), (0, -.096, 1.2), .009, steps=1, cell=2)
    m.drum(.085, .025, satin(CREAM), (0, -.09, .16), FRONT)
    m.tube([(-.12, -.1, 2.19), (.12, -.1, 2.19)], .02, satin(INK), sides=6, smooth=1)


@standing
def sink(m):
    """The worktop is 1.1 up; the tap stands over it."""
    m.box((1.7, .8, 1), satin('7fb0ae'), (0, .03, .5), .04, steps=1, cell=.6)
    m.box((1.8, .9, .12), wood('d9a868'), (0, 0, 1.04), .045, cell=.6)
    for side in (-1, 1):
        m.box((.72, .06, .72), satin(TEAL), (side * .39, -.38, .52), .028, steps=1, cell=.5)
        m.ball(.045, shiny(CREAM), (side * .12, -.43, .72), sides=8)
        m.ball((.055, .055, .04), shiny(RED if side < 0 else BLUE), (-.35 + side * .18, .36, 1.13), sides=8)
    m.turnery([(.33, 1.09), (.32, 1.13), (.28, 1.13), (.26, 1.104)], shiny(CREAM), (-.35, -.05, 0), scaled(1.3, 1, 1), sides=20, round=.012, steps=1)
    m.turnery([(.265, 1.106), (0, 1.106)], shiny('9fcfe0'), (-.35, -.05, 0), scaled(1.3, 1, 1), sides=20, round=0)
    m.tube([(-.35, .36, 1.1), (-.35, .36, 1.36), (-.35, .24, 1.45), (-.35, .12, 1.35)], .04, shiny(BRASS), sides=8, smooth=3)


@standing
def marrow(m):
    """It grows until it fills the kitchen, so each of its ribs is round from near, too. Things lie on the box around it, so
    its back is flat and it leaves little of that empty."""
    ribs, across, along = 10, 5, 24

    def bulge(angle, plump):
        return (abs(math.cos(angle)) ** plump + abs(math.sin(angle)) ** plump) ** (-1 / plump)

    for rib in range(ribs):
        rings = []
        for i in range(along + 1):
            turn = math.pi * i / along
            for j in range(across + 1):
                angle = 2 * math.pi * (rib + j / across) / ribs
                radius = .125 * math.sin(turn) * bulge(turn, 2.5) * bulge(angle, 4) * (1 + .12 * math.sin(math.pi * j / across) ** .7)
                rings.append((-.27 * math.cos(turn) * bulge(turn, 2.5), radius * math.cos(angle), radius * math.sin(angle)))
        row = across + 1
        faces = [[i * row + j, i * row + j + 1, (i + 1) * row + j + 1, (i + 1) * row + j] for i in range(along) for j in range(across)]
        m.add(rings, faces, shiny('4d7f3a' if rib % 2 else 'a9c46c'))
    m.ball((.012, .026, .026), cloth('8a7a44'), (-.266, 0, 0), sides=12)
    m.tube([(.25, 0, 0), (.29, 0, .03), (.285, 0, .09)], .026, cloth('8a7a44'), sides=12, smooth=4)
    m.fit(.6, .3, .3, stands=True)


COPPER = shiny('c8784a')


@standing
def tank(m):
    m.turnery([(0, .15), (.66, .15), (.68, 1.35), (.3, 1.62), (.14, 1.62), (.14, 1.7), (0, 1.7)], COPPER, sides=24, round=.12, steps=3)
    for z in (.4, 1.15):
        m.hoop(.675, .035, shiny(BRASS), (0, 0, z), sides=24)
    for _, x, y in circle(4, .48, 45):
        m.drum(.1, .2, satin(INK), (x, y, 0), sides=8)
    m.drum(.17, .08, shiny(BRASS), (0, -.64, .78), FRONT)
    m.drum(.13, .09, satin(CREAM), (0, -.64, .78), FRONT)
    m.tube([(0, -.735, .78), (.07, -.735, .85)], .014, satin(RED), sides=5, smooth=1)
