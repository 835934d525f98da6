"""What is heard of a room while nothing happens in it. All go round and round."""
import numpy as np

from synth import (burst, chance, contour, decay, faded, glide, harmonics, in_room, lowpass, mixed, noise, sounds_in, wobble)
from things import bubble

ambience = sounds_in('ambience')


def phrase(notes):
    """A whistled phrase: from pitch, to pitch, for so long."""
    parts, start = [], 0
    for low, high, seconds in notes:
        parts.append((start, faded(glide(seconds, (low, high), (1, .08)), .02, .04)))
        start += seconds + .03
    return mixed(*parts)


@ambience(-14, loops=True)
def birds():
    blackbird = [phrase([(1150, 1300, .16), (1300, 1240, .12), (1500, 1280, .22)]), phrase([(1240, 1240, .12), (1080, 1400, .2), (1400, 1180, .16), (1560, 1600, .08)])]
    tit = phrase([(1750, 1700, .1), (1400, 1380, .14)] * 3)
    calls = [(.6, blackbird[0]), (3.1, .35 * tit), (5.2, .8 * blackbird[1]), (8.4, .5 * blackbird[0]), (9.9, .3 * tit), (12.3, blackbird[1]), (14.6, .25 * tit)]
    return in_room(mixed(*calls, loop=17), 1.6, .8, loops=True) + .012 * noise(17, 200, 900)


@ambience(-14, loops=True)
def pigeon():
    """An afternoon when nobody is about."""
    def coo(seconds, hertz, loudness):
        return loudness * faded(glide(seconds, (hertz * .94, hertz, hertz * .97), (1, .12)) * wobble(seconds, 26, .25), .06, .1)
    call = mixed((0, coo(.3, 400, .7)), (.38, coo(.6, 450, 1)), (1.05, coo(.32, 415, .8)), (1.55, coo(.22, 410, .6)), (1.85, coo(.26, 405, .6)))
    return in_room(mixed((1, call), (3.6, call), (10.5, .5 * call), loop=18), 1.6, .8, loops=True) + .015 * noise(18, 150, 700)


def cricket(hertz, seconds, period):
    """Three quick strokes of the wings, again and again."""
    stroke = faded(glide(.022, hertz), .006, .01)
    chirp = mixed(*((i * .034, stroke) for i in range(3)))
    return [(i * period, chirp) for i in range(round(seconds / period))]


@ambience(-18, loops=True)
def crickets():
    near, far = cricket(1480, 12, .5), [(start + .21, .4 * chirp) for start, chirp in cricket(1350, 12, .75)]
    return in_room(mixed(*near, *far, loop=12), 1, .5, loops=True) + .01 * noise(12, 150, 700)


@ambience(-15, loops=True)
def owl():
    """Midnight: few crickets, and somebody else who is awake."""
    def hoo(seconds, loudness):
        return loudness * faded(glide(seconds, (330, 352, 340), (1, .1)) * wobble(seconds, 6, .1), .07, .15)
    call = mixed((0, hoo(.45, .8)), (1.5, hoo(.12, .5)), (1.72, hoo(.14, .6)), (1.98, hoo(.8, 1)))
    far = [(start, .07 * chirp) for start, chirp in cricket(1420, 20, 1)]
    return in_room(mixed((2, call), (13, .45 * call), *far, loop=20), 2, 1, loops=True) + .015 * noise(20, 100, 500)


@ambience(-13, loops=True)
def fire():
    glow = .16 * noise(9, 60, 260) * contour(9, (1, .7, 1.1, .8, 1.2, .9, 1))
    crackles = [(chance.uniform(0, 9), chance.uniform(.05, .5) ** 1.5 * burst(chance.uniform(.01, .04), 500, 2200, 160)) for _ in range(70)]
    return mixed((0, glow), *crackles, loop=9)


@ambience(-14, loops=True)
def drip():
    drops = [(start, loudness * bubble(hertz)) for start, loudness, hertz in ((.4, 1, 640), (2.9, .8, 600), (5.5, 1, 655), (5.68, .3, 820), (8.2, .9, 620))]
    return in_room(mixed(*drops, loop=10.4), .9, .9, loops=True)


@ambience(-14, loops=True)
def wind():
    """Round the corner of the roof."""
    gusts = contour(14, (.35, 1, .5, .8, .25, .9, .45, .35))
    howl = noise(14, 330, 420) * gusts ** 2
    return noise(14, 120, 450) * gusts + .5 * howl


body = sounds_in('')

for number, hertz in enumerate((92, 84, 100), 1):
    body(-8, name=f'pat_soft_{number}')(lambda hertz=hertz: lowpass(mixed(
        (0, glide(.18, (hertz * 1.15, hertz)) * decay(.18, 26)), (0, .5 * burst(.2, 120, 500, 30))), 700))
for number, hertz in enumerate((310, 345, 285), 1):
    body(-9, name=f'pat_smooth_{number}')(lambda hertz=hertz: mixed(
        (0, .7 * harmonics(contour(.12, (hertz * 1.1, hertz)), (1, .4, .15)) * decay(.12, 42)), (0, .7 * burst(.1, 400, 1800, 80))))


@body(-8, loops=True)
def scrape():
    """Pyjamas that brake."""
    return noise(1.2, 260, 1100) * (1 + .35 * np.sin(2 * np.pi * 30 * np.arange(round(1.2 * 32000)) / 32000))
