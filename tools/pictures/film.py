#!/usr/bin/env python3
"""Draws what is on television, a sheep that jumps over a fence for ever: python3 tools/pictures/film.py"""
import math
import subprocess
from pathlib import Path

ROOT = Path(__file__).resolve().parents[2]
WIDTH, HEIGHT, FPS, FRAMES = 160, 128, 12, 36
SKY, DUSK, GRASS, MOON, WOOD = (.16, .17, .36), (.37, .34, .6), (.3, .45, .3), (.98, .9, .66), (.72, .5, .32)
WOOL, FACE, EYE = (.97, .94, .88), (.32, .25, .3), (.98, .96, .9)
STARS = [(.15, .14), (.38, .3), (.57, .1), (.75, .24), (1.16, .4), (.25, .5)]


# Places are measured in heights of the picture, from the upper left.

def line(ax, ay, bx, by, thick):
    """How far inside a line with round ends a place is."""
    length = max((bx - ax) ** 2 + (by - ay) ** 2, 1e-9)

    def inside(x, y):
        t = min(max(((x - ax) * (bx - ax) + (y - ay) * (by - ay)) / length, 0), 1)
        return thick - math.hypot(x - ax - t * (bx - ax), y - ay - t * (by - ay))
    return inside


def sheep(t):
    """Its shapes at a time from 0 to 1, from the back to the front."""
    way = t * 1.25
    x = -.25 + 1.75 * min(way, 1)
    leap = max(0, 1 - ((way - .5) / .24) ** 2)
    y = .68 - .3 * leap - .012 * abs(math.sin(way * 26)) * (leap == 0)
    tilt = (way - .5) * 1.6 if leap else 0
    turn = lambda a, b: (x + a * math.cos(tilt) - b * math.sin(tilt), y + a * math.sin(tilt) + b * math.cos(tilt))
    for i, foot in enumerate((-.075, -.04, .04, .075)):
        swing = .05 * (foot > 0 or -1) if leap else .025 * math.sin(way * 26 + i * 2.2)
        yield FACE, line(*turn(foot, .04), *turn(foot + swing, .125), .012)
    for a, b, size in ((-.09, -.01, .06), (-.04, -.05, .065), (.03, -.055, .065), (.08, -.02, .055), (.05, .03, .06), (-.05, .03, .06), (0, 0, .08)):
        yield WOOL, line(*turn(a, b), *turn(a, b), size)
    yield FACE, line(*turn(.125, -.05), *turn(.15, -.02), .036)
    yield FACE, line(*turn(.105, -.08), *turn(.085, -.065), .013)
    yield EYE, line(*turn(.14, -.055), *turn(.14, -.055), .011)


def scene(t):
    yield MOON, line(1, .2, 1, .2, .085)
    for i, (x, y) in enumerate(STARS):
        yield MOON, line(x, y, x, y, .007 + .004 * math.sin(2 * math.pi * (t + i / 3)))
    yield GRASS, lambda x, y: y - .8 + .04 * math.sin(x * 4 + .6)
    for post in (.55, .7):
        yield WOOD, line(post, .6, post, .84, .016)
    for rail in (.66, .75):
        yield WOOD, line(.48, rail, .77, rail, .012)
    yield from sheep(t)


def picture(t):
    """The planes of brightness and colour of one picture, as video has them."""
    shapes = list(scene(t))
    rows = []
    for j in range(HEIGHT):
        y = (j + .5) / HEIGHT
        row = []
        for i in range(WIDTH):
            x = (i + .5) / HEIGHT
            colour = [a + (b - a) * y for a, b in zip(SKY, DUSK)]
            for paint, inside in shapes:
                cover = min(max(inside(x, y) * HEIGHT + .5, 0), 1)
                if cover:
                    colour = [a + (b - a) * cover for a, b in zip(colour, paint)]
            row.append(colour)
        rows.append(row)
    plane = lambda weights, base, size, step: bytes(
        round(base + size * sum(w * c for w, c in zip(weights, rows[j][i]))) for j in range(0, HEIGHT, step) for i in range(0, WIDTH, step))
    return plane((.299, .587, .114), 16, 219, 1) + plane((-.169, -.331, .5), 128, 224, 2) + plane((.5, -.419, -.081), 128, 224, 2)


if __name__ == '__main__':
    subprocess.run([ROOT / 'tools/need', 'vpx-tools'], check=True)
    film = f'YUV4MPEG2 W{WIDTH} H{HEIGHT} F{FPS}:1 Ip A1:1 C420jpeg\n'.encode()
    film += b''.join(b'FRAME\n' + picture(i / FRAMES) for i in range(FRAMES))
    subprocess.run(['vpxenc', '--quiet', '--codec=vp8', '--ivf', '--good', '--cpu-used=0', '--end-usage=q', '--cq-level=20', '--target-bitrate=200',
                    '--threads=1', '--auto-alt-ref=0', '-o', ROOT / 'content/pictures/sheep.ivf', '-'], input=film, check=True)
