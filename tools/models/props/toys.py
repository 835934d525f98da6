"""Things to play with."""
from kit import (BLUE, BRASS, CREAM, FRONT, GREEN, INK, PINK, RED, YELLOW, circle, cloth, loose, model, moved, satin, shiny, turned,
                 wood)
from soft import Soft


def block(colour, letter):
    def make(m):
        m.on_floor = False
        m.box((.44, .44, .44), satin(colour), round=.055, cell=.2)
        for turn in (turned(), turned(z=90), turned(z=180), turned(z=270), turned(x=90), turned(x=-90)):
            sign(m, letter, turn)
    return make


def sign(m, shape, turn):
    """A raised shape on one side of a toy block."""
    paint, out = satin('f7ead0'), moved(0, -.218, 0) @ turned(x=90)
    if shape == 'ring':
        m.turnery([(.125, -.01), (.125, .013), (.07, .013), (.07, -.01)], paint, turn=turn @ out, sides=16, round=.008, steps=1)
    if shape == 'disc':
        m.turnery([(.12, -.01), (.12, .013), (0, .013)], paint, turn=turn @ out, sides=16, round=.008, steps=1)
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
def duck(m):
    body = Soft(.06).egg((0, .02, -.06), (.155, .2, .115)).egg((0, .2, .0), (.06, .085, .05), melt=.1)
    body.egg((0, -.085, .115), (.108, .11, .105), melt=.05)
    m.blob(body, shiny('f2b632'), .034)
    beak = Soft(.02).egg((0, -.2, .1), (.06, .06, .018)).egg((0, -.185, .118), (.04, .045, .025))
    m.blob(beak, shiny('dd6a35'), .019)
    for side in (-1, 1):
        wing = turned(x=18, z=-side * 8)
        m.ball((.035, .11, .065), shiny('e9a23b'), (side * .15, .05, -.03), wing, sides=10)
        m.ball((.014, .018, .022), shiny(INK), (side * .062, -.168, .15), turned(z=side * 28), sides=10)


@loose
def teddy(m):
    fur, pale = cloth('b07a4a'), cloth('e2bd8c')
    bear = Soft(.03).egg((0, .0, -.08), (.125, .11, .15)).egg((0, -.02, .15), (.125, .11, .11))
    for side in (-1, 1):
        bear.limb([(side * .1, -.01, .0), (side * .2, -.06, -.065)], [.05, .05])
        bear.limb([(side * .075, -.03, -.18), (side * .125, -.17, -.2)], [.062, .06])
    m.blob(bear, fur, .032)
    m.ball((.06, .05, .045), pale, (0, -.125, .125), sides=16)
    m.ball((.022, .016, .016), shiny(INK), (0, -.172, .145), sides=10)
    m.ball((.085, .03, .1), pale, (0, -.092, -.08), sides=18)
    for side in (-1, 1):
        m.ball(.015, shiny(INK), (side * .048, -.118, .185), sides=8)
        m.ball((.05, .03, .05), fur, (side * .1, 0, .245), sides=14)
        m.ball((.03, .014, .03), pale, (side * .1, -.024, .248), sides=12)
        m.ball((.036, .014, .036), pale, (side * .142, -.222, -.202), turned(z=side * 18), sides=14)


@loose
def trumpet(m):
    brass = shiny(BRASS)
    m.turnery([(0, -.37), (.05, -.37), (.03, -.31), (.035, .05), (.06, .24), (.15, .36), (.15, .38), (.11, .36), (0, .22)], brass, turn=FRONT, sides=18, round=.02)
    m.tube([(0, .2, -.02), (0, .22, -.1), (0, .05, -.125), (0, -.1, -.1), (0, -.08, -.02)], .026, brass, sides=8, smooth=3)
    for y in (-.02, .06, .14):
        m.drum(.026, .2, brass, (0, y, -.11), sides=8)
        m.ball((.036, .036, .022), shiny(RED), (0, y, .11), sides=8)
    m.fit(.3, .3, .75)


@loose
def globe(m):
    tilt = moved(0, 0, .07) @ turned(y=20)
    m.ball(.215, shiny(BLUE), turn=tilt, sides=22)
    for east, north, size, colour in ((10, 25, .11, GREEN), (-25, 5, .07, GREEN), (50, -25, .09, YELLOW), (130, 30, .12, GREEN), (200, -10, .12, YELLOW), (275, 20, .09, PINK), (-30, -45, .05, PINK)):
        m.ball(.222, satin(colour), turn=tilt @ turned(z=east) @ turned(x=90 - north), sides=16, part=(1 - size * 1.5, 1))
    m.tube([(x, 0, z) for _, x, z in circle(12, .245, -90)[:7]], .018, shiny(BRASS), turn=tilt, sides=6, smooth=2)
    m.turnery([(0, -.31), (.17, -.31), (.16, -.27), (.04, -.24), (.035, -.17), (0, -.17)], wood(), sides=16, round=.015, steps=1)
    m.fit(.5, .62, .47)


@loose
def bucket(m):
    paint = shiny(YELLOW)
    m.turnery([(0, -.2), (.13, -.2), (.18, .12), (.15, .12), (.11, -.16), (0, -.16)], paint, sides=18, round=.012, steps=1)
    for angle, x, y in circle(6, .165):
        m.box((.045, .1, .12), paint, (x, y, .14), .016, turned(z=angle), steps=1)
    m.hoop(.168, .018, shiny(RED), (0, 0, .03))
    m.ball((.05, .015, .08), shiny(RED), (0, -.138, -.12), turned(x=9), sides=10)
    m.fit(.38, .4, .38)
