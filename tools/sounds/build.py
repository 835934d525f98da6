"""Makes the asked sounds, or all, and tells their length, level and brightness. Run through `make`."""
import fnmatch
import subprocess
import sys
import zlib
from pathlib import Path

import numpy as np

import interface  # noqa: F401
import music  # noqa: F401
import rooms  # noqa: F401
import synth
import things  # noqa: F401
import voice  # noqa: F401
from synth import RATE

FOLDER = Path(__file__).resolve().parents[2] / 'content' / 'sounds'


def build(name):
    make, decibels, loops = synth.makers[name]
    synth.chance.seed(zlib.crc32(name.encode()))
    samples = make()
    if not loops:
        samples = synth.faded(synth.highpass(samples, 30), .001, min(.03, len(samples) / RATE / 4))
    samples *= 10 ** (decibels / 20) / abs(samples).max()
    file = FOLDER / f'{name}.ogg'
    file.parent.mkdir(exist_ok=True)
    subprocess.run(['sox', '-R', '-t', 'f32', '-r', str(RATE), '-c', '1', '-', '-C', '2', file], input=samples.astype('f').tobytes(), check=True)
    power = abs(np.fft.rfft(samples)) ** 2
    centroid = power @ np.fft.rfftfreq(len(samples), 1 / RATE) / power.sum()
    print(f'{name:24} {len(samples) / RATE:6.2f} s  RMS {10 * np.log10(np.mean(samples ** 2)):4.0f} dB  centroid {centroid:5.0f} Hz')


patterns = sys.argv[1:] or ['*']
unknown = [pattern for pattern in patterns if not fnmatch.filter(synth.makers, pattern)]
if unknown:
    sys.exit(f'No such sound: {", ".join(unknown)}. There are: {", ".join(synth.makers)}')
for pattern in patterns:
    for name in fnmatch.filter(synth.makers, pattern):
        build(name)
