"""His voice, which has no words: a buzz and a breath, shaped by the formants of a mouth."""
import numpy as np

from synth import RATE, contour, formants, harmonics, in_room, lowpass, mixed, noise, sawtooth, sounds_in, swell, wobble

sound = sounds_in('voice')

VOWELS = {
    'a': ((720, 1), (1150, .55), (2500, .1)), 'o': ((480, 1), (820, .5), (2400, .04)), 'u': ((320, 1), (760, .3), (2300, .02)),
    'e': ((540, 1), (1400, .4), (2450, .1)), 'm': ((240, 1), (1000, .07), (2200, .02)),
}


def mouth(source, vowels):
    """Goes from one vowel to the next in even steps."""
    seconds = len(source) / RATE
    return lowpass(sum(formants(source, *VOWELS[vowel]) * contour(seconds, np.eye(len(vowels))[i]) for i, vowel in enumerate(vowels)), 2800)


def uttered(seconds, pitches, vowels, levels, breath=.08, rasp=0):
    pitch = contour(seconds, pitches) * (1 + .025 * noise(seconds, 4, 30))
    source = harmonics(pitch, sawtooth(30, 1.1)) * wobble(seconds, 31, rasp) + breath * noise(seconds, 300, 2500)
    return mouth(source, vowels) * contour(seconds, levels)


@sound(-9)
def snore():
    flutter = np.maximum(harmonics(contour(1.3, (24, 31, 34, 27)), [1]), 0) ** 3
    inward = mouth((noise(1.3, 90, 1200) + harmonics(contour(1.3, (72, 93, 102, 81)), sawtooth(12))) * flutter, 'uoao') * contour(1.3, (0, .5, 1, .9, 0))
    outward = swell(1.1, 350, 1100, (0, .07, .04, 0)) + .025 * harmonics(contour(1.1, (760, 700, 520)), [1]) * contour(1.1, (0, 1, .6, 0))
    return mixed((0, inward), (1.55, outward))


@sound(-7)
def snore_pipe():
    breath = snore()
    return in_room(lowpass(mixed(*((i / 98, breath * .88 ** i) for i in range(24))), 700), 1.8, 2)


@sound(-8)
def yawn():
    return mixed((0, swell(.55, 500, 1500, (0, .03, .05, 0))), (.4, uttered(1.6, (170, 235, 225, 170, 125, 98), 'eaaaoum', (0, .7, 1, .9, .7, .4, 0), .25)))


for number, (pitches, vowels) in enumerate((((125, 135, 100), 'mem'), ((110, 128, 118), 'mme'), ((140, 118, 92), 'eom')), 1):
    sound(-9, name=f'grunt_{number}')(lambda pitches=pitches, vowels=vowels: uttered(.3, pitches, vowels, (0, 1, .9, .5, 0), .15, .45))

for number, pitches in enumerate(((175, 150, 100), (150, 160, 105)), 1):
    sound(-7, name=f'oof_{number}')(lambda pitches=pitches: mixed(
        (0, uttered(.24, pitches, 'ouu', (0, 1, 1, .9, .7, .5, .3, 0), .2)), (.18, swell(.2, 700, 2200, (0, .07, .03, 0)))))


@sound(-9)
def heave():
    """As long as he gathers himself for a full lunge."""
    return uttered(.95, (95, 105, 125, 160, 205), 'mmme', (0, .4, .6, .8, 1, 1, 0), .12, .4)


@sound(-11)
def pant():
    return mixed((0, uttered(.22, (150, 140, 118), 'aa', (0, 1, .7, .3, 0), 2.2)), (.3, swell(.22, 500, 1500, (0, .1, .14, 0))))


@sound(-8)
def dazed():
    """A knock, and a moan that goes round with the stars."""
    return mixed((0, uttered(.2, (190, 160, 110), 'ou', (0, 1, 1, .6, 0), .2)),
                 (.3, uttered(1.4, (150, 190, 135, 175, 120, 155, 105, 125, 88), 'uauauou', (0, .7, .7, .6, .5, .3, 0), .1)))


@sound(-6)
def sneeze():
    return mixed((0, uttered(.3, (160, 200, 250), 'ea', (0, .3, .5, 0), .5)), (.36, swell(.14, 1200, 2800, (0, .5, .3, .2, 0))),
                 (.44, uttered(.36, (270, 210, 120), 'uuo', (0, 1, .8, .6, .4, .2, 0), .3)))


@sound(-7)
def pleased():
    return mixed((0, uttered(.16, (135, 128), 'mm', (0, .7, .6, 0), .3)), (.2, uttered(.3, (150, 205, 215), 'mm', (0, 1, .9, .6, 0))))


@sound(-8)
def disappointed():
    return uttered(1.3, (140, 150, 125, 105, 88), 'mmm', (0, 1, .9, .8, .6, .4, 0), .12, .15)
