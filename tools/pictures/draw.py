#!/usr/bin/env python3
"""Draws the small pictures that no camera can take: python3 tools/pictures/draw.py"""
import math
import random
import struct
import zlib
from pathlib import Path

FOLDER = Path(__file__).resolve().parents[2] / 'content' / 'pictures'


def save(name, width, height, colour):
    """`colour` gives red, green, blue and alpha, 0 to 1, for a place from the upper left, 0 to 1."""
    rows = bytearray()
    for y in range(height):
        rows += b'\0'
        for x in range(width):
            rows += bytes(round(255 * min(max(c, 0), 1)) for c in colour((x + .5) / width, (y + .5) / height))

    def chunk(kind, data):
        return struct.pack('>I', len(data)) + kind + data + struct.pack('>I', zlib.crc32(kind + data))

    FOLDER.mkdir(parents=True, exist_ok=True)
    header = struct.pack('>IIBBBBB', width, height, 8, 6, 0, 0, 0)
    (FOLDER / (name + '.png')).write_bytes(b'\x89PNG\r\n\x1a\n' + chunk(b'IHDR', header) +
                                           chunk(b'IDAT', zlib.compress(rows, 9)) + chunk(b'IEND', b''))


def mix(a, b, t):
    return [x + (y - x) * min(max(t, 0), 1) for x, y in zip(a, b)]


def puff(x, y):
    """A soft round cloud, for steam and dust."""
    far = math.hypot(x - .5, y - .5) * 2
    return 1, 1, 1, max(0, 1 - far) ** 1.5


def star(x, y):
    """Five round points."""
    angle, far = math.atan2(x - .5, .5 - y), math.hypot(x - .5, y - .5) * 2
    edge = .66 + .24 * math.cos(5 * angle)
    return 1, 1, 1, (edge - far) * 24 + .5


def stroked(x, y, corners, thick):
    """A line with round ends."""
    far = 1
    for (ax, ay), (bx, by) in zip(corners, corners[1:]):
        t = min(max(((x - ax) * (bx - ax) + (y - ay) * (by - ay)) / ((bx - ax) ** 2 + (by - ay) ** 2), 0), 1)
        far = min(far, math.hypot(x - ax - t * (bx - ax), y - ay - t * (by - ay)))
    return 1, 1, 1, (thick - far) * 48 + .5


def snore(x, y):
    """A fat letter z."""
    return stroked(x, y, ((.24, .24), (.76, .24), (.24, .76), (.76, .76)), .1)


def zigzag(x, y):
    return stroked(x, y, [(.38 + .24 * (i % 2), .12 + .152 * i) for i in range(6)], .06)


def wave(x, y):
    """A rising wisp of steam."""
    return stroked(x, y, [(.5 + .12 * math.sin(i * .5), .12 + .04 * i) for i in range(20)], .065)


def heart(x, y):
    return stroked(abs(x - .5), y, ((.18, .36), (.01, .6)), .24 - .2 * max(y - .45, 0))


def sweat(x, y):
    """A drop."""
    return stroked(x, y, ((.5, .14), (.5, .66)), .02 + .24 * min(max((y - .12) / .52, 0), 1))


def glory(x, y):
    """Rays from a bright middle."""
    angle, far = math.atan2(x - .5, .5 - y), math.hypot(x - .5, y - .5) * 2
    rays = min(max(math.cos(12 * angle) * 3 + .5, 0), 1)
    return 1, 1, 1, max(0, 1 - far) * (rays * .8 + max(0, 1 - 2 * far))


def sparkle(x, y):
    """Four sharp points."""
    return 1, 1, 1, (.6 - abs(x - .5) ** .65 - abs(y - .5) ** .65) * 30 + .5


def bubble(x, y):
    far = math.hypot(x - .5, y - .5) * 2
    gleam = (.08 - math.hypot(x - .34, y - .32)) * 48
    return 1, 1, 1, max(min((.92 - far) * 32, .12 + far ** 6 * 1.2), gleam)


def confetti(x, y):
    return 1, 1, 1, (.08 - math.hypot(max(abs(x - .5) - .12, 0), max(abs(y - .5) - .3, 0))) * 32 + .5


def paper_rain(x, y):
    """Pieces of coloured paper, which go on beyond each side."""
    result = 1, 1, 1, 0
    for i, colour in enumerate(((.96, .8, .35), (.94, .54, .46), (.56, .76, .94), (.65, .86, .49), (1, .97, .88)) * 5):
        dx, dy = ((c - place + .5) % 1 - .5 for c, place in ((x, i * .7549 % 1), (y, i * .5698 % 1)))
        a = i * 67
        along, across = abs(dx * math.cos(a) + dy * math.sin(a)), abs(dy * math.cos(a) - dx * math.sin(a))
        inside = (.006 - math.hypot(max(along - .019, 0), max(across - .009, 0))) * 384 + .5
        if inside > result[3]:
            result = *colour, inside
    return result


def ring(x, y):
    return 1, 1, 1, (.04 - abs(math.hypot(x - .5, y - .5) - .44)) * 128 + .5


def stripes(x, y):
    """His pyjamas, for anything else."""
    return *mix((1, .98, .93), (.36, .53, .76), (.25 - abs(y * 2 % 1 - .5)) * 32 + .5), 1


def pyjamas(width, count):
    """White cloth that takes dye in stripes."""
    return lambda x, y: (.94, .95, .94, (width / 2 - abs(y * count % 1 - .5)) * 64 / count + .5)


def spots(x, y):
    far = min(math.hypot(x - middle, y - middle) for middle in (.25, .75))
    return *mix((1, .98, .93), (.85, .33, .25), (.15 - far) * 128 + .5), 1


def sand(x, y):
    grain = random.Random(f'{x} {y}').random()
    return *mix((.95, .83, .58), (.76, .6, .36), grain ** 3), 1


def thread(x, y):
    """Ties a label to its thing: lilac with a dark rim, as the label."""
    far = abs(y - .5) * 16
    return *mix((.89, .784, .98), (.227, .165, .25), far - 3), 7 - far


def night_sky(x, y):
    """All directions around a dream, behind its stars."""
    colour = mix((.09, .1, .26), (.3, .27, .55), 1 - abs(y - .56) * 2.6)
    return *colour, 1


def splash(x, y):
    """Spilled paint with a few drops around it."""
    angle, far = math.atan2(x - .5, .5 - y), math.hypot(x - .5, y - .5) * 2
    edge = .52 + .1 * math.sin(3 * angle + 1) + .07 * math.sin(7 * angle) + .05 * math.sin(11 * angle + 2)
    depth = edge - far
    for a, r, size in ((.4, .86, .07), (1.9, .8, .1), (2.6, .9, .05), (4.1, .84, .08), (5.3, .78, .06)):
        depth = max(depth, size - math.hypot((x - .5) * 2 - r * math.sin(a), (.5 - y) * 2 - r * math.cos(a)))
    return 1, 1, 1, depth * 40 + .5


def sky(x, y):
    """All directions around the house: a mild afternoon with a few clouds."""
    colour = mix((.49, .63, .78), (.9, .87, .8), (y / .5) ** 2.2) if y < .5 else \
        mix((.72, .68, .58), (.42, .48, .36), (y - .5) * 5)
    if y < .5:
        a = x * 2 * math.pi
        cloud = math.sin(3 * a + 1) + math.sin(5 * a + 14 * y) * .6 + math.sin(9 * a - 20 * y) * .4
        colour = mix(colour, (.97, .95, .92), (cloud - .8) * .5 * math.sin(min(1, y * 3) * math.pi))
    return *colour, 1


def night_window(x, y):
    """What the windows show after dark: the moon over two dark hills."""
    colour = mix((.17, .2, .47), (.36, .4, .72), y)
    for left, top, size in ((.1, .34, .009), (.3, .1, .012), (.42, .3, .008), (.56, .14, .01), (.9, .42, .01), (.18, .52, .008), (.62, .46, .009)):
        colour = mix(colour, (1, .95, .78), (size - math.hypot(x - left, (y - top) * .9)) * 128 + .5)
    far = math.hypot(x - .76, (y - .22) * .9)
    colour = mix(colour, (.62, .64, .86), (.17 - far) * 1.5)
    colour = mix(colour, (1, .94, .74), (.095 - far) * 128 + .5)
    for middle, high, wide, hill in ((.66, .3, .42, (.17, .33, .42)), (.3, .38, .42, (.13, .26, .36))):
        colour = mix(colour, hill, (1 - math.hypot((x - middle) / wide, (1 - y) / high)) * 48 + .5)
    return *colour, 1


def dusk_window(x, y):
    """The same hills before the moon is up: the afterglow, thin clouds in its light and the first star."""
    colour = mix((.29, .29, .58), (.78, .46, .55), y / .46) if y < .46 else mix((.78, .46, .55), (1, .72, .42), (y - .46) / .26)
    for left, top, long in ((.62, .3, .2), (.3, .42, .26), (.74, .52, .22)):
        colour = mix(colour, (1, .66, .52), (1 - math.hypot((x - left) / long, (y - top) / .022)) * 2)
    colour = mix(colour, (1, .95, .78), (.012 - math.hypot(x - .24, (y - .14) * .9)) * 128 + .5)
    for middle, high, wide, hill in ((.66, .3, .42, (.32, .3, .42)), (.3, .38, .42, (.24, .24, .36))):
        colour = mix(colour, hill, (1 - math.hypot((x - middle) / wide, (1 - y) / high)) * 48 + .5)
    return *colour, 1


def day_window(x, y):
    """The same hills and a cloud."""
    colour = mix((.56, .78, .92), (.8, .91, .95), y)
    for left, top, size in ((.66, .3, .05), (.74, .26, .07), (.83, .3, .05)):
        colour = mix(colour, (1, .98, .95), (size - math.hypot(x - left, (y - top) * .9)) * 128 + .5)
    for middle, high, wide, hill in ((.66, .3, .42, (.62, .77, .42)), (.3, .38, .42, (.54, .71, .36))):
        colour = mix(colour, hill, (1 - math.hypot((x - middle) / wide, (1 - y) / high)) * 48 + .5)
    return *colour, 1


def in_round_frame(colour, x, y):
    return *colour[:3], (.5 - math.hypot(x - .5, y - .5)) * 128 + .5


def round_night(x, y):
    return in_round_frame(night_window(x * .9 + .12, y), x, y)


def round_dusk(x, y):
    return in_round_frame(dusk_window(x * .9 + .12, y), x, y)


def round_day(x, y):
    return in_round_frame(day_window(x * .9 + .12, y), x, y)


def window_light(x, y):
    """The four panes of a window, as they fall on the floor."""
    return 1, 1, 1, min((min(abs(c - .5) - .035, .46 - abs(c - .5)) * 16) for c in (x, y))


def round_light(x, y):
    return 1, 1, 1, min((.46 - math.hypot(x - .5, y - .5)) * 16, *((abs(c - .5) - .03) * 16 for c in (x, y)))


for picture in (puff, star, snore, zigzag, wave, heart, sweat, sparkle, bubble, confetti, stripes, sand, window_light, round_light):
    save(picture.__name__, 64, 64, picture)
for picture in (splash, glory, ring, spots):
    save(picture.__name__, 128, 128, picture)
save('paper_rain', 384, 384, paper_rain)
save('zzz', 64, 64, lambda x, y: max(snore(x * 1.5, y * 1.5 - .5), snore(x * 2.2 - 1.2, y * 2.2)))
save('pyjamas_broad', 8, 64, pyjamas(.42, 1))
save('pyjamas_narrow', 8, 64, pyjamas(.36, 2))
save('thread', 4, 16, thread)
save('sky', 256, 128, sky)
save('night_sky', 8, 512, night_sky)
save('night_window', 256, 232, night_window)
save('dusk_window', 256, 232, dusk_window)
save('day_window', 256, 232, day_window)
save('round_night', 256, 256, round_night)
save('round_dusk', 256, 256, round_dusk)
save('round_day', 256, 256, round_day)
