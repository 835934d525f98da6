"""The few small pictures that models wear, painted here."""
import os
import tempfile

import bpy
import numpy as np

folder = tempfile.mkdtemp(prefix='textures')


def grain(size=256):
    """Wood fibres along v, almost white: the material's colour makes it oak or walnut."""
    chance = np.random.default_rng(3)

    def noise(across, along):
        coarse = chance.random((along, across))
        u, v = np.arange(size) * across / size, np.arange(size) * along / size
        iu, iv = u.astype(int), v.astype(int)
        fu, fv = ((3 - 2 * f) * f * f for f in (u - iu, v - iv))
        row = coarse[:, iu] * (1 - fu) + coarse[:, (iu + 1) % across] * fu
        return row[iv] * (1 - fv)[:, None] + row[(iv + 1) % along] * fv[:, None]
    rings = np.sin((noise(4, 2) * 5 + noise(16, 3) * 1.2) * 2 * np.pi) * .5 + .5
    light = .9 - .09 * rings ** 2 - .07 * noise(64, 4) - .05 * noise(128, 12) + .1 * noise(6, 3)
    return np.stack([light, light ** 1.12, light ** 1.3], -1)


def stripes(size=64):
    """Pyjama cloth: two stripes across v."""
    v = (np.arange(size) + .5) / size
    blue = np.clip((.21 - abs(v - .5)) * size + .5, 0, 1)[:, None]
    colours = np.array([0xee, 0xf0, 0xee]) * (1 - blue) + np.array([0x5b, 0x86, 0xb8]) * blue
    return np.broadcast_to(colours[:, None] / 255, (size, 8, 3))


def rgb(colour):
    return np.array([int(colour[i:i + 2], 16) / 255 for i in (0, 2, 4)])


def layers(ground, *coats, size=256):
    """A pattern that repeats. Each coat is a colour and a signed distance of (u, v), negative where it covers."""
    u, v = np.meshgrid(*[(np.arange(size) + .5) / size] * 2)
    pixels = np.broadcast_to(rgb(ground), (size, size, 3))
    for colour, distance in coats:
        cover = np.clip(.5 - distance(u, v) * size, 0, 1)[..., None]
        pixels = pixels * (1 - cover) + rgb(colour) * cover
    return pixels


def band(along, width, count=1):
    return (abs(along * count % 1 - .5) - width / 2) / count


def oval(x, y, long, short, angle=0):
    def distance(u, v):
        a, b, cos, sin = (u - x + .5) % 1 - .5, (v - y + .5) % 1 - .5, np.cos(angle), np.sin(angle)
        return (np.hypot((a * cos + b * sin) / long, (b * cos - a * sin) / short) - 1) * short
    return distance


def broad_stripes():
    return layers('e9c9a6', ('e2bd95', lambda u, v: band(u, .5)))


def sprigs():
    coats = []
    for x, y in ((.25, .25), (.75, .75)):
        coats.append(('8fa478', oval(x, y, .12, .006, np.pi / 2)))
        coats += [('8fa478', oval(x + side * .04, y + dy, .048, .019, side * .7)) for side in (-1, 1) for dy in (-.04, .035)]
        coats.append(('e0907a', oval(x, y + .125, .026, .026)))
    return layers('b7c49c', *coats)


def tiles():
    return layers('f0d49a', ('ecca88', lambda u, v: band(u + .25, .5) * np.sign(band(v + .25, .5))),
                  ('f8ecd0', lambda u, v: band(u + .25, .04, 2)), ('f8ecd0', lambda u, v: band(v + .25, .04, 2)))


def diamonds():
    def diamond(size):
        return lambda u, v: abs(u - .5) + abs(v - .5) - size
    return layers('f6ead6', ('5f9496', diamond(.34)), ('f6ead6', diamond(.12)), ('5f9496', lambda u, v: band(v + .5, .14)), size=128)


def bricks():
    def joints(u, v):
        return np.minimum(band(v + .125, .12, 4), band(u + np.floor(v * 4) / 4, .06, 2))
    return layers('c0604a', ('e0b89a', joints), size=128)


def chequer():
    return layers('efe4c8', ('5f9496', lambda u, v: np.maximum(band(u + .25, .5), band(v + .25, .5))),
                  ('5f9496', lambda u, v: np.maximum(band(u + .75, .5), band(v + .75, .5))))


def planks():
    return layers('a87f9c', ('b0879f', lambda u, v: band(v + .25, .5)), ('80587c', lambda u, v: band(v + .25, .03, 2)))


def night():
    stars = [('e8dcae', oval(x, y, size, size / 4, angle)) for x, y, size in ((.13, .2, .014), (.62, .43, .02), (.35, .8, .012), (.88, .9, .012)) for angle in (0, np.pi / 2)]
    return layers('3d3f80', ('46488c', lambda u, v: band(u, .5, 4)), *stars, size=512)


def pinstripes():
    return layers('ffffff', ('e4e8f0', lambda u, v: band(u, .5)), size=32)


def dots():
    return layers('eee6ee', ('ffffff', oval(.25, .25, .11, .11)), ('ffffff', oval(.75, .75, .11, .11)), size=64)


def gingham():
    return layers('ffffff', ('e4e4e4', lambda u, v: np.minimum(band(u, .5), band(v, .5))),
                  ('c8c8c8', lambda u, v: np.maximum(band(u, .5), band(v, .5))), size=32)


def quilting():
    return layers('ffffff', ('e6e2ea', lambda u, v: band(u, .5) * np.sign(band(v, .5))),
                  ('bdb4c8', lambda u, v: np.maximum(band(u + .25, .025, 2), band(v, .55, 12))),
                  ('bdb4c8', lambda u, v: np.maximum(band(v + .25, .025, 2), band(u, .55, 12))))


def load(name):
    if name in bpy.data.images:
        return bpy.data.images[name]
    pixels = globals()[name]()
    height, width, _ = pixels.shape
    image = bpy.data.images.new(name, width, height)
    image.pixels.foreach_set(np.dstack([pixels, np.ones((height, width))]).astype('f').ravel())
    image.file_format = 'JPEG' if width > 64 else 'PNG'
    image.filepath_raw = os.path.join(folder, name + ('.jpg' if width > 64 else '.png'))
    image.save()
    image.source = 'FILE'
    return image
