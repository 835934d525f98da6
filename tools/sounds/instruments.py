"""The band. Each instrument plays a frequency for about so many seconds."""
import numpy as np

from synth import burst, contour, faded, formants, harmonics, lowpass, mixed, sawtooth, struck, wobble


def frequency(pitch):
    """Of a note such as C4, F#3 or B-4 (flat)."""
    step = {'C': 0, 'D': 2, 'E': 4, 'F': 5, 'G': 7, 'A': 9, 'B': 11}[pitch[0]] + pitch.count('#') - pitch.count('-')
    return 440 * 2 ** (int(pitch[-1]) - 4 + (step - 9) / 12)


def music_box(hertz, _):
    return struck(hertz, 3.2, [(1, 1, 1), (2, .22, 1.6), (4.02, .1, 4)], 1.5, .006)


def felt_piano(hertz, seconds):
    return struck(hertz, min(3.4, seconds * 3), [(1, 1, 1), (2, .3, 1.8), (3, .08, 3)], max(1.3, 1.1 / seconds), .03)


def pluck(hertz, _):
    return struck(hertz, 1, [(n, level, n ** .8) for n, level in enumerate((1, .5, .28, .12, .06), 1)], 5.5, .004)


def marimba(hertz, _=0):
    return struck(hertz, .6, [(1, 1, 1), (4, .12, 4)], 9, .003)


def bell(hertz, _=0):
    return struck(hertz, 1.4, [(1, 1, 1), (2, .25, 1.5), (3.01, .08, 2.5)], 3.5, .004)


def vibes(hertz, seconds):
    length = min(2.4, seconds * 2 + .2)
    return struck(hertz, length, [(1, 1, 1), (4, .1, 5)], 3.5 / length, .005) * wobble(length, 4.5, .25)


def blown(hertz, seconds, levels, attack, scoop):
    """A wind instrument, which finds its pitch from a little below."""
    seconds *= .88
    pitch = hertz * wobble(seconds, 4.8, .004)
    pitch *= 1 - scoop * np.exp(-np.linspace(0, 25 * seconds, len(pitch)))
    return faded(harmonics(pitch, levels) * contour(seconds, (1, .9, .7)), attack, min(.12, seconds / 2))


def bassoon(hertz, seconds):
    return 1.6 * formants(blown(hertz, seconds, sawtooth(14, .8), .05, .03), (480, 1), (1100, .3)) + blown(hertz, seconds, [.3], .05, .03)


def tuba(hertz, seconds):
    return .8 * lowpass(blown(hertz, seconds, [.7, 1, .7, .45, .3, .18, .1], .04, .06), 650)


def clarinet(hertz, seconds):
    return .7 * blown(hertz, seconds, [1, .04, .33, .03, .1], .04, .01)


def kazoo(hertz, seconds, bend=(1,)):
    pitch = contour(seconds * .9, bend) * hertz * wobble(seconds * .9, 6, .012)
    return faded(lowpass(formants(harmonics(pitch, sawtooth(14, .7)), (650, 1), (1300, .6), (2100, .25)), 2400), .02, .05)


def woodblock(hertz):
    return mixed((0, struck(hertz, .1, [(1, 1, 1), (2.4, .2, 2)], 60)), (0, .2 * burst(.03, 600, 1800, 150)))
