"""What hashtags stick on things, with their backs at y = 0, and the hats that he can wear."""
from kit import (CREAM, FRONT, GREEN, INK, RED, SKIN, YELLOW, circle, cloth, models_in, moved, satin, scaled, shiny, star_outline,
                 turned)

part = models_in('parts', on_floor=False)
headwear = models_in('hats', on_floor=False)


@part
def eye(m, fine=1):
    m.ball((.075, .055, .085), shiny('fbf8f0'), (0, -.02, 0), sides=14 * fine)
    m.ball((.036, .018, .04), shiny('3a2a40'), (0, -.064, -.008), sides=10 * fine)
    m.ball(.011, shiny('fbf8f0'), (-.013, -.079, .008), sides=6 * fine)


@part
def eye_from_near(m):
    """Or on something huge."""
    eye(m, 3)


@part
def eyes(m):
    for side in (-1, 1):
        m.include(eye, moved(side * .075, 0, 0) @ turned(y=side * 6) @ scaled(1 + side * .06))


@part
def bow(m):
    m.ball(.04, cloth('b8402f'), (0, -.035, 0), sides=10)
    for side in (-1, 1):
        m.turnery([(0, 0), (.025, .01), (.085, .14), (0, .155)], cloth(RED), (0, -.03, 0), scaled(1, .45, 1) @ turned(y=side * 90), sides=12, round=.03)


@part
def moustache(m):
    for side in (-1, 1):
        way = [(side * x, -.025, z) for x, z in ((.025, .01), (.07, -.012), (.125, -.01), (.15, .035))]
        m.tube(way, [.028, .036, .022, .01], cloth('5a3828'), sides=8, smooth=3)


@part
def leg(m):
    """Hangs from the origin."""
    m.tube([(0, 0, 0), (0, -.012, -.1), (0, 0, -.2)], .026, satin(SKIN), sides=8, smooth=2)
    m.drum(.034, .06, cloth(CREAM), (0, 0, -.21), sides=8, round=.008)
    m.ball((.046, .08, .038), shiny(RED), (0, -.03, -.225), sides=10)


@part
def legs(m):
    for side in (-1, 1):
        m.include(leg, moved(side * .085, 0, 0) @ turned(z=side * 15))


@headwear
def tea_cosy(m):
    for i in range(5):
        m.ball((.24, .24, .34), cloth(CREAM if i % 2 else RED), (0, 0, .02), sides=20, part=(.5 + i / 10, .6 + i / 10))
    m.hoop(.225, .035, cloth(YELLOW), (0, 0, .03))
    m.ball(.07, cloth(YELLOW), (0, 0, .4), sides=10)


@headwear
def colander(m):
    enamel = shiny('9fd3bd')
    m.ball((.23, .23, .27), enamel, (0, 0, .02), sides=20, part=(.5, 1))
    m.hoop(.23, .022, shiny(CREAM), (0, 0, .02))
    m.hoop(.09, .022, shiny(CREAM), (0, 0, .28), sides=12)
    for side in (-1, 1):
        m.hoop(.055, .016, enamel, (side * .28, 0, .02), sides=10)
    for tilt, first in ((68, 0), (46, 15)):
        for angle, _, _ in circle(12, first=first):
            m.ball(.233, satin(INK), (0, 0, .02), scaled(1, 1, 1.174) @ turned(z=angle) @ turned(x=tilt), sides=6, part=(.977, 1))


@headwear
def flowerpot(m):
    m.turnery([(0, .02), (.25, 0), (.245, .09), (.22, .09), (.16, .36), (0, .36)], satin('c8693f'), sides=18, round=.015)
    m.tube([(0, 0, .35), (.02, 0, .45), (.06, -.02, .53)], .014, cloth(GREEN), sides=5, smooth=2)
    m.biscuit(star_outline(.09, .05, 7), .03, cloth(CREAM), (.06, -.03, .55), turned(x=65), round=.008)
    m.ball(.032, cloth(YELLOW), (.06, -.045, .557), sides=8)


@headwear
def paper_crown(m):
    m.turnery([(.22, 0), (.24, 0), (.245, .13), (.225, .13), (.22, 0)], cloth('f2c14e'), sides=16, round=0)
    for angle, x, y in circle(8, .228, 22.5):
        m.biscuit([(.095, -.05), (0, .12), (-.095, -.05)], .026, cloth('f2c14e'), (x, y, .165), turned(z=angle + 90) @ FRONT, round=.008)
        m.ball(.025, cloth(RED), (x, y, .285), sides=6)
