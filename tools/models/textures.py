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
