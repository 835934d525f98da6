"""Visitors, welcome or not."""
import numpy as np

from kit import (BLUE, BRASS, CREAM, FRONT, GREEN, INK, OAK, PINK, PLUM, RED, SKIN, YELLOW, Paint, circle, cloth, loose, model, moved,
                 satin, shiny, star_outline, turned, wood)
from soft import Soft


def beady_eyes(m, apart, y, z, size=.02):
    for side in (-1, 1):
        m.ball(size, shiny(INK), (side * apart, y, z), sides=8)


def eye_on_stalk(m, paint, root, tip, size):
    m.tube([root, tip], size * .45, paint, sides=6, smooth=1)
    m.ball(size, shiny(CREAM), tip, sides=10)
    m.ball(size * .5, shiny(INK), (tip[0], tip[1] - size * .7, tip[2]), sides=8)


@loose
def dog(m):
    fur, dark = satin('b06a38'), satin('6d4028')
    m.tube([(0, -.15, -.02), (0, .24, -.02)], .095, fur, sides=12, smooth=1)
    m.ball((.085, .095, .085), fur, (0, -.23, .1), sides=12)
    m.tube([(0, -.27, .085), (0, -.36, .07)], [.052, .036], fur, sides=8, smooth=1)
    m.ball(.024, shiny(INK), (0, -.395, .082), sides=8)
    m.hoop(.08, .018, satin(RED), (0, -.19, .04), turned(x=35), sides=12)
    m.tube([(0, .3, .02), (0, .37, .12)], [.026, .014], fur, sides=6, smooth=1)
    beady_eyes(m, .042, -.3, .135, .015)
    for side in (-1, 1):
        m.ball((.022, .05, .085), dark, (side * .095, -.21, .07), turned(y=-side * 12), sides=8)
        for y in (-.12, .22):
            m.drum(.07, .05, satin(RED), (side * .085, y, -.11), turned(y=side * 90), sides=12)
    m.fit(.28, .35, .8)


def aunts_hat(m):
    m.turnery([(0, 0), (.39, -.01), (.4, .025), (.2, .04), (.19, .2), (0, .23)], cloth(PLUM), sides=22, round=.04)
    m.turnery([(.212, .04), (.205, .11), (.19, .115)], cloth(PINK), sides=22, round=0)
    m.biscuit(star_outline(.1, .06, 6), .04, cloth(CREAM), (-.1, -.2, .11), turned(z=-25) @ FRONT, round=.012)
    m.ball(.035, cloth(YELLOW), (-.11, -.222, .11), sides=8)
    m.ball((.05, .025, .17), cloth(GREEN), (.17, 0, .24), turned(y=20), sides=8)


@model
def aunt(m):
    m.turnery([(0, 0), (.3, 0), (.42, .3), (.3, .75), (.12, .98), (0, .98)], cloth('a35fb8'), sides=20, round=.14, steps=3)
    m.ball((.2, .19, .22), satin(SKIN), (0, 0, 1.15), sides=16)
    m.ball((.235, .19, .17), cloth('c9c4d4'), (0, .07, 1.22), sides=12)
    m.ball((.035, .06, .04), satin('e8907a'), (0, -.2, 1.14), sides=8)
    m.tube([(-.05, -.165, 1.045), (0, -.175, 1.06), (.05, -.165, 1.045)], .013, satin(RED), sides=5, smooth=2)
    beady_eyes(m, .075, -.17, 1.2)
    for side in (-1, 1):
        m.hoop(.052, .008, shiny(BRASS), (side * .075, -.19, 1.2), FRONT, sides=12, around=4)
        m.tube([(side * .24, -.04, .76), (side * .3, -.2, .58), (side * .1, -.35, .52)], [.07, .065, .055], cloth(PLUM), sides=8, smooth=2)
        m.ball(.06, satin(SKIN), (side * .045, -.37, .52), sides=8)
    for _, x, y in circle(12, .19):
        m.ball(.036, shiny(CREAM), (x, y, .92 + y * .15), sides=6)
    m.include(aunts_hat, moved(0, 0, 1.3) @ turned(y=-5))
    m.fit(.8, 1.7, .8, stands=True)


@loose
def slug(m):
    skin = shiny('e8873a')
    body = Soft(.08).egg((0, .03, -.08), (.12, .25, .07)).egg((0, -.17, -.02), (.09, .09, .1)).egg((0, .25, -.11), (.045, .09, .03))
    m.blob(body, skin, .035)
    for side in (-1, 1):
        eye_on_stalk(m, skin, (side * .035, -.18, .05), (side * .07, -.21, .14), .036)
    m.tube([(-.035, -.25, -.01), (0, -.26, -.025), (.035, -.25, -.01)], .007, shiny(INK), sides=4, smooth=2)
    m.fit(.25, .28, .6)


@loose
def gnome(m):
    m.turnery([(0, -.33), (.15, -.33), (.175, -.2), (.1, .02), (0, .02)], satin(BLUE), sides=14, round=.06)
    m.ball(.1, satin(SKIN), (0, 0, .06), sides=12)
    m.turnery([(0, .1), (.12, .1), (.06, .24), (0, .37)], satin(RED), turn=turned(x=-5), sides=14, round=.02)
    m.ball((.095, .06, .13), cloth(CREAM), (0, -.1, -.06), turned(x=-15), sides=10)
    m.ball(.028, satin('e8907a'), (0, -.125, .03), sides=8)
    for side in (-1, 1):
        m.drum(.038, .1, satin(INK), (side * .042, -.08, .08), FRONT, sides=10)
        m.ball((.031, .012, .031), shiny('e0f5fd'), (side * .042, -.181, .08), sides=12)
        m.tube([(side * .12, 0, -.08), (side * .15, -.08, -.03), (side * .09, -.12, .06)], .032, satin(BLUE), sides=6, smooth=2)
        m.ball((.055, .08, .04), satin(INK), (side * .07, -.1, -.32), sides=8)
    m.fit(.35, .7, .35)


@loose
def sheet(m):
    """With arms held out below it, as it is to be known from behind, too; and a little brighter than a dark room."""
    white = Paint('Cloth', CREAM, .95, glow=.12)
    ghost = Soft(.1).limb([(0, 0, -.8), (0, 0, -.5), (0, 0, .08)], [.24, .35, .21]).egg((0, 0, .33), (.2, .2, .22))
    for side in (-1, 1):
        ghost.limb([(side * .12, 0, .02), (side * .31, -.05, .1), (side * .37, -.07, .1)], [.13, .075, .07])
        ghost.limb([(side * .37, -.07, .1), (side * .36, -.06, -.07)], [.065, .045])
    vertices, faces = ghost.skin(.066)
    x, y, z = vertices.T
    folds = 1 + .13 * np.cos(8 * np.arctan2(y, x)) * np.clip(-z, 0, .5)
    m.add(np.stack([x * folds, y * folds, np.maximum(z, -.58)], 1), faces, white)
    for side in (-1, 1):
        m.ball((.04, .02, .06), cloth(INK), (side * .08, -.186, .35), turned(z=side * 20), sides=12)
        m.box((.05, .06, .2), wood(OAK), (side * .12, 0, .56), .02, turned(y=side * 20), steps=1)
    m.fit(.8, 1.2, .8)


@loose
def crab(m):
    shell = shiny(RED)
    m.ball((.17, .13, .075), shell, sides=16)
    for side in (-1, 1):
        eye_on_stalk(m, shell, (side * .05, -.07, .04), (side * .06, -.085, .11), .03)
        for y in (-.02, .04, .1):
            m.tube([(side * .12, y * .6, -.01), (side * .22, y, .01), (side * .26, y * 1.4, -.09)], [.022, .02, .013], shell, sides=5, smooth=2)
        m.tube([(side * .11, -.06, -.01), (side * .19, -.13, 0)], .022, shell, sides=5, smooth=1)
        for z, tilt in ((.025, -18), (-.025, 22)):
            m.ball((.042, .07, .028), shiny('e8765a'), (side * .18, -.19, z), turned(x=tilt, z=-side * 15), sides=8)
    m.fit(.55, .25, .4)
