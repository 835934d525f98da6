#!/usr/bin/env python3
"""Draws the small pictures that no camera can take: python3 tools/pictures/draw.py"""
import math
import struct
import zlib
from pathlib import Path

FOLDER = Path(__file__).resolve().parents[2] / 'content' / 'pictures'


def save(name, width, height, colour):
    """`colour` gives red, green, blue and alpha, 0 to 1, for a place from the upper left, 0 to 1."""
    rows = b''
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


def snore(x, y):
    """A fat letter z."""
    corners = (.24, .24), (.76, .24), (.24, .76), (.76, .76)
    far = 1
    for (ax, ay), (bx, by) in zip(corners, corners[1:]):
        t = min(max(((x - ax) * (bx - ax) + (y - ay) * (by - ay)) / ((bx - ax) ** 2 + (by - ay) ** 2), 0), 1)
        far = min(far, math.hypot(x - ax - t * (bx - ax), y - ay - t * (by - ay)))
    return 1, 1, 1, (.1 - far) * 32 + .5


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


save('puff', 64, 64, puff)
save('star', 64, 64, star)
save('snore', 64, 64, snore)
save('splash', 128, 128, splash)
save('sky', 256, 128, sky)
