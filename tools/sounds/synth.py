"""What sounds are built from: oscillators, noise, envelopes and filters. A sound is an array of samples."""
import posixpath

import numpy as np
from scipy import signal

RATE = 32000

makers = {}
chance = np.random.RandomState()


def sounds_in(folder):
    """Gives a decorator that marks a function as the maker of the file of its name, with this peak in decibels."""
    def sound(decibels, loops=False, name=None):
        def mark(make):
            makers[posixpath.join(folder, name or make.__name__)] = make, decibels, loops
            return make
        return mark
    return sound


def times(seconds):
    return np.arange(round(seconds * RATE)) / RATE


def contour(seconds, values):
    """A smooth way through evenly spread values; one number stays as it is."""
    values = np.atleast_1d(values).astype(float)
    place = np.linspace(0, len(values) - 1, round(seconds * RATE))
    part = place % 1
    return np.interp(place - part + part * part * (3 - 2 * part), np.arange(len(values)), values)


def wobble(seconds, hertz, depth):
    return 1 + depth * np.sin(2 * np.pi * hertz * times(seconds))


def decay(seconds, rate):
    return np.exp(-rate * times(seconds))


def faded(samples, rise, fall):
    t = np.arange(len(samples)) / RATE
    return samples * (np.sin(np.minimum(t / rise, 1) * np.pi / 2) * np.sin(np.minimum(t[::-1] / fall, 1) * np.pi / 2)) ** 2


def harmonics(pitch, levels):
    """Additive synthesis; `pitch` has a frequency for each sample."""
    phase = 2 * np.pi * np.cumsum(pitch) / RATE
    return sum(level * np.sin(n * phase) for n, level in enumerate(levels, 1) if n * pitch.max() < RATE * .4)


def glide(seconds, pitches, levels=(1,)):
    return harmonics(contour(seconds, pitches), levels)


def sawtooth(count, slope=1):
    return [n ** -slope for n in range(1, count + 1)]


def struck(hertz, seconds, modes, rate, attack=.002):
    """Modal synthesis: each mode is a multiple of the pitch, a loudness, and how much faster it dies away."""
    t = times(seconds)
    ringing = sum(level * np.sin(2 * np.pi * hertz * multiple * t) * np.exp(-rate * haste * t) for multiple, level, haste in modes)
    return faded(ringing, attack, min(.05, seconds / 3))


def lowpass(samples, hertz):
    return signal.sosfilt(signal.butter(2, hertz, fs=RATE, output='sos'), samples)


def highpass(samples, hertz):
    return signal.sosfilt(signal.butter(2, hertz, 'high', fs=RATE, output='sos'), samples)


def formants(samples, *peaks):
    """Resonances side by side, each a frequency and a loudness."""
    return sum(level * signal.lfilter(*signal.iirpeak(hertz, 5, fs=RATE), samples) for hertz, level in peaks)


def noise(seconds, low, high):
    """Between two frequencies, about as loud as a sine. Its end goes on as its beginning."""
    count = round(seconds * RATE)
    hertz = np.maximum(np.fft.rfftfreq(count, 1 / RATE), 1)
    samples = np.fft.irfft(np.fft.rfft(chance.randn(count)) / (1 + (low / hertz) ** 4) / (1 + (hertz / high) ** 4), count)
    return samples / samples.std() / 2


def burst(seconds, low, high, rate):
    return faded(noise(seconds, low, high) * decay(seconds, rate), .002, seconds / 4)


def swell(seconds, low, high, levels=(0, 1, 0)):
    return noise(seconds, low, high) * contour(seconds, levels)


def mixed(*parts, loop=None):
    """Each part is a start in seconds and a sound. In a loop of so many seconds, what rings on past the end comes round."""
    total = np.zeros(round(loop * RATE) if loop else max(round(start * RATE) + len(part) for start, part in parts))
    for start, part in parts:
        np.add.at(total, (round(start * RATE) + np.arange(len(part))) % len(total), part)
    return total


def in_room(samples, seconds=.6, share=.25, loops=False):
    """Convolution reverb with decaying noise."""
    echo = np.concatenate([np.zeros(RATE // 60), noise(seconds, 150, 2500) * decay(seconds, 7 / seconds)])
    wet = signal.fftconvolve(samples, echo / np.sqrt((echo ** 2).sum())) * share * .4
    return mixed((0, samples), (0, wet), loop=len(samples) / RATE if loops else None)


def filtered_loop(samples, change):
    """Of two rounds the second is kept, which the filter enters as it left the first."""
    return change(np.tile(samples, 2))[len(samples):]
