"""What things sound like."""
import numpy as np

from instruments import bell, frequency, woodblock
from synth import (burst, chance, contour, decay, faded, formants, glide, harmonics, in_room, lowpass, mixed, noise,
                   sawtooth, sounds_in, struck, swell, wobble)

body, thuds, sound = map(sounds_in, ('', 'thuds', 'things'))

# For a middling thing: pitch, modes, how fast they die away, and the share and the upper end of the noise of contact.
MATERIALS = {
    'wood': (210, [(1, 1, 1), (2.1, .6, 1.4), (3.7, .3, 2)], 34, .5, 1600),
    'cloth': (115, [(1, 1, 1), (1.6, .4, 1.5)], 30, 1.1, 650),
    'china': (760, [(1, 1, 1), (2.3, .35, 1.5), (.37, .6, 2.5)], 24, .25, 2200),
    'metal': (370, [(1, 1, 1), (1.52, .6, 1.1), (2.74, .35, 1.5), (4.1, .12, 2.2)], 15, .35, 1800),
}


def thud(material, size):
    """Larger things sound lower and longer."""
    if material == 'rubber':
        seconds = .2 * size ** .6
        return glide(seconds, np.array((250, 170, 150, 155)) / size ** .7, (1, .25)) * decay(seconds, 5 / seconds)
    hertz, modes, rate, share, top = MATERIALS[material]
    rate /= size ** .6
    return mixed((0, struck(hertz / size ** .7, 6 / rate, modes, rate)), (0, share * burst(.15, 120, top / size ** .4, 55)))


for material in (*MATERIALS, 'rubber'):
    for name, size, decibels in (('small', .5, -9), ('medium', 1, -6), ('large', 2, -4)):
        thuds(decibels, name=f'{material}_{name}')(lambda material=material, size=size: thud(material, size))

for number, hertz in enumerate((118, 132, 105), 1):
    body(-6, name=f'pat_{number}')(lambda hertz=hertz: mixed(
        (0, struck(hertz, .16, [(1, 1, 1), (1.6, .4, 1.5)], 38, .004)), (0, .6 * burst(.16, 200, 1000, 60))))


@body(-6, loops=True)
def slide():
    return noise(1.5, 220, 1000)


@sound(-10, loops=True)
def ring():
    """Two small bells, with a breath between the bursts."""
    strokes = [(i / 17, chance.uniform(.7, 1) * struck(1047 if i % 2 else 880, .5, [(1, 1, 1), (2.4, .14, 2.5), (.5, .2, 2)], 10)) for i in range(15)]
    return mixed(*strokes, loop=1.5)


@sound(-16, loops=True)
def hum():
    return glide(2, 98, (1, .7, .3, .2, .06)) * wobble(2, 1.5, .12) + .3 * glide(2, 147) + .05 * noise(2, 100, 400)


@sound(-6, loops=True)
def knock():
    return in_room(mixed(*((start, thud('wood', 1.5 + start / 3)) for start in (.05, .33, .61)), loop=3), loops=True)


@sound(-8)
def click():
    return mixed((0, woodblock(1100)), (.045, .7 * woodblock(720)))


@sound(-6)
def slap():
    return mixed((0, burst(.12, 400, 2200, 50)), (0, .9 * thud('cloth', .6)), (.05, swell(.12, 900, 2000, (0, .12, 0))))


def creaking(seconds, rates):
    """Stick and slip: a train of clicks through the resonances of wood."""
    slips = harmonics(contour(seconds, rates) * (1 + .12 * noise(seconds, 3, 25)), [1] * 50)
    return lowpass(formants(slips, (330, 1), (610, .8), (1150, .4)), 1800) * contour(seconds, (0, .8, 1, 1, .7, 0))


@sound(-8)
def creak():
    return mixed((0, creaking(.7, (24, 40, 75, 110))), (.62, 5 * pop()))


@sound(-9)
def shrink():
    return glide(.5, (620, 520, 330, 240), (1, .2)) * wobble(.5, 16, .4) * contour(.5, (0, 1, .8, .6, 0))


@sound(-8)
def door():
    return mixed((0, creaking(.55, (70, 95, 60, 38))), (.52, 7 * thud('wood', 1.6)))


@sound(-8)
def unlock():
    return mixed((0, click()), (.16, thud('metal', .7)), (.34, .5 * bell(frequency('C5'))), (.44, .5 * bell(frequency('F5'))))


@sound(-7)
def camera():
    wind = noise(.3, 500, 1500) * wobble(.3, 42, .9) * contour(.3, (0, .14, .14, 0))
    return mixed((0, burst(.04, 900, 2800, 110)), (0, .6 * woodblock(900)), (.08, burst(.06, 600, 2200, 80)), (.08, .6 * woodblock(600)), (.22, wind))


@sound(-9)
def coin():
    return mixed((0, bell(frequency('C5')) * decay(1.4, 12)), (.08, bell(frequency('G5'))), (.08, .25 * bell(frequency('C6'))))


@sound(-11)
def star():
    return mixed(*((i * .055, struck(frequency(pitch), .45, [(1, 1, 1), (2, .15, 2)], 11)) for i, pitch in enumerate(('F5', 'A5', 'C6'))))


@sound(-15)
def twinkle():
    return in_room(mixed(*((i * .09, .8 ** i * struck(frequency(pitch), .5, [(1, 1, 1)], 9)) for i, pitch in enumerate(('C6', 'A5', 'D6', 'F6')))))


@sound(-8)
def quack():
    return lowpass(formants(glide(.24, (250, 290, 260, 200), sawtooth(14, .4)), (950, 1), (1500, .6)), 2400) * contour(.24, (0, 1, 1, .8, .5, 0))


@sound(-8)
def honk():
    return faded(lowpass(glide(.45, (205, 233, 233, 235, 233, 215), sawtooth(10, .5)), 1300), .025, .08)


@sound(-8)
def munch():
    def bite():
        return mixed((0, .6 * thud('cloth', .8)), *((chance.uniform(0, .09), chance.uniform(.3, .7) * burst(.03, 600, 2200, 120)) for _ in range(7)))
    return mixed((0, bite()), (.22, .7 * bite()))


def bubble(hertz):
    return faded(glide(.07, (hertz, hertz * 1.7)) * decay(.07, 45), .003, .02)


@sound(-9)
def slurp():
    return mixed((0, swell(.5, 700, 1800, (0, .2, .3, 0)) * wobble(.5, 28, .8)), *((i * .04, .5 * bubble(chance.uniform(280, 400) + i * 28)) for i in range(11)))


@sound(-9)
def splash():
    return mixed((0, burst(.4, 400, 1900, 12)), *((chance.uniform(.03, .4), .6 * bubble(chance.uniform(300, 800))) for _ in range(9)))


@sound(-8)
def pop():
    return mixed((0, bubble(340)), (0, .25 * burst(.02, 500, 1800, 200)))


@sound(-8)
def burp():
    throat = harmonics(contour(.5, (72, 88, 80, 56)) * (1 + .2 * noise(.5, 15, 70)), sawtooth(24, .6))
    return lowpass(formants(throat, (450, 1), (900, .6)), 1500) * contour(.5, (0, 1, 1, .8, .6, 0))


@sound(-9)
def cuckoo():
    def pipe(pitch, seconds):
        return faded(glide(seconds, frequency(pitch), (1, .05, .12)) + .06 * noise(seconds, 500, 1500), .025, .09)
    return in_room(mixed((0, pipe('E5', .2)), (.29, pipe('C5', .36))))


@sound(-5)
def gong():
    modes = [(multiple, .85 ** i, 1 + i * .2) for i, multiple in enumerate((1, 1.02, 1.51, 2.03, 2.42, 2.97, 3.6, 4.3, 5.4, 6.8, 8.1))]
    return mixed((0, struck(104, 4, modes, 1.1, .012)), (0, thud('cloth', 1.5)))


@sound(-13)
def squeak():
    return glide(.16, (950, 1350, 1250), (1, .15)) * contour(.16, (0, 1, .8, 0))


@sound(-13)
def whistle():
    pitch = contour(1.8, (620, 880, 980, 990, 990, 900)) * wobble(1.8, 7, .01)
    return (harmonics(pitch, [1]) + .4 * harmonics(pitch * 1.26, [1]) + .2 * noise(1.8, 700, 1600)) * contour(1.8, (0, .6, 1, 1, .9, 0))


@sound(-7)
def boing():
    return harmonics(contour(.6, (110, 220, 260, 275)) * (1 + (wobble(.6, 15, .25) - 1) * decay(.6, 3)), (1, .4, .15)) * decay(.6, 6)


@sound(-12)
def whoosh():
    return swell(.4, 200, 500, (0, 1, .6, .3, 0)) + swell(.4, 600, 1300, (0, .1, .7, .2, 0))


@sound(-11)
def puff():
    return swell(.4, 200, 900, (0, 1, .6, .35, .2, .1, .04, 0))


@sound(-9)
def grab():
    return mixed((0, .6 * burst(.08, 300, 1300, 45)), (.01, faded(glide(.1, (220, 400)) * decay(.1, 22), .005, .03)))


@sound(-11)
def drop():
    return mixed((0, .4 * burst(.08, 300, 1100, 45)), (.01, faded(glide(.12, (380, 210)) * decay(.12, 20), .005, .03)))


@sound(-5)
def kick():
    return mixed((0, thud('rubber', 1.4)), (0, .7 * burst(.1, 250, 1400, 50)))
