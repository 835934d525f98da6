"""What the game shows the player: goals, rewards, and the tools of the shop."""
from kit import CREAM, FRONT, INK, TEAL, circle, glowing, loose, satin, scaled, shiny, star_outline, turned
from soft import Soft


@loose
def ring(m):
    m.throws_shadow = m.is_shaded = False
    for angle, _, _ in circle(14):
        m.tube([(x, y, .02) for _, x, y in circle(56)[:3]], .05, glowing('fff6e2', .7), turn=scaled(1, 1, .5) @ turned(z=angle), sides=6, smooth=1)


@loose
def pointer(m):
    m.throws_shadow = False
    m.turnery([(0, 0), (.17, .22), (.07, .22), (.07, .42), (0, .42)], glowing('ffcb4d', .5), sides=14, round=.025)


@loose
def coin(m):
    m.turnery([(.11, -.02), (.115, -.035), (.15, -.035), (.15, .035), (.115, .035), (.11, .02)], shiny('ffc23d'), turn=FRONT, sides=28, round=.008, steps=1)
    m.turnery([(0, -.02), (.12, -.02), (.12, .02), (0, .02)], shiny('5fc0b8'), turn=FRONT, sides=20, round=0)
    m.tube([(x + .025, 0, z) for _, x, z in circle(16, .056, 67.5)[:11]], [.004, .018, .03, .038, .043, .045, .043, .038, .03, .018, .004], glowing('fff6e2', .5), turn=scaled(1, 1.1, 1), sides=8, smooth=2)


@loose
def star(m):
    m.biscuit(star_outline(.18, .11), .07, glowing('ff6fa8', .4), turn=FRONT, round=.03)
    m.biscuit(star_outline(.085, .05), .1, glowing('fff6e2', .5), turn=FRONT, round=.02)


@loose
def paint_blob(m):
    blob = Soft(.07).egg((0, 0, -.03), (.12, .12, .09)).egg((.01, 0, .08), (.035, .035, .07))
    for angle, x, y in circle(5, .12, 20):
        blob.egg((x, y, -.085), (.05, .05, .03))
    m.blob(blob, shiny('ffffff'), .025)


@loose
def sticker(m):
    m.biscuit([(.18, -.1), (.18, .1), (-.1, .1), (-.19, .03), (-.19, -.03), (-.1, -.1)], .04, satin('d3aef2'), turn=FRONT, round=.012)
    m.tube([(-.13, -.012, 0), (-.13, .012, 0)], .017, satin(INK), sides=8, smooth=1)
    for y in (-.02, .02):
        for step in (-.025, .025):
            m.tube([(.03 + step, y, -.06), (.05 + step, y, .06)], .01, satin(INK), sides=4, smooth=1)
            m.tube([(-.02, y, step), (.1, y, step)], .01, satin(INK), sides=4, smooth=1)


def waste_bin(m):
    m.turnery([(0, -.16), (.1, -.16), (.125, .09), (0, .09)], shiny('9cc7c4'), sides=16, round=.015)
    m.turnery([(0, .08), (.145, .08), (.14, .12), (0, .135)], shiny(CREAM), sides=16, round=.012)
    m.hoop(.035, .012, shiny(TEAL), (0, 0, .135), FRONT, sides=10)
    for angle, _, _ in circle(8):
        m.tube([(.104, 0, -.11), (.119, 0, .04)], .008, shiny(TEAL), turn=turned(z=angle), sides=4, smooth=1)


loose(waste_bin, 'bin')
