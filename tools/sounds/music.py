"""Loops and melodies: small, soft, a little behind the beat. Notes are written as pitch:beats, a rest as _:beats."""
from collections import namedtuple

import numpy as np

from instruments import bassoon, bell, clarinet, felt_piano, frequency, kazoo, marimba, music_box, pluck, tuba, vibes, woodblock
from synth import RATE, contour, faded, filtered_loop, glide, highpass, in_room, lowpass, mixed, sounds_in, swell, wobble

title, loop, melody, thing = map(sounds_in, ('', 'music', 'melodies', 'things'))

Tune = namedtuple('Tune', 'beat metre melody chords')

LULLABY = Tune(.86, 3, '''
C5:2 A4:1 | D5:1.5 C5:.5 A4:1 | G4:2 A4:1 | G4:3
C5:2 A4:1 | F5:1.5 E5:.5 C5:1 | D5:1 C5:1 G4:1 | A4:3
A4:1 B-4:1 C5:1 | D5:2 F5:1 | E5:1.5 D5:.5 C5:1 | A4:3
B-4:1 A4:1 G4:1 | C5:2 A4:1 | G4:1.5 A4:.5 G4:1 | F4:3''', '''
F2 C4 A3 | D3 A3 F3 | G2 B-3 D4 | C3 B-3 E4
F2 C4 A3 | D3 A3 F4 | C3 G3 B-3 | F2 C4 A3
F2 C4 A3 | B-2 F3 D4 | C3 G3 E4 | D3 A3 F3
G2 B-3 D4 | F2 C4 A3 | C3 B-3 E4 | F2 A3 C4''')

BEDROOM = Tune(.8, 4, '''
A4:.5 C5:.5 F5:2 E5:1 | D5:1.5 C5:.5 A4:2 | B-4:.5 D5:.5 G5:2 F5:1 | E5:1 D5:1 C5:2
A4:.5 C5:.5 F5:2 E5:1 | D5:1 F5:1 D5:1 B-4:1 | A4:1.5 B-4:.5 G4:2 | F4:3 _:1
D5:1.5 C5:.5 B-4:1 D5:1 | C5:1.5 B-4:.5 A4:2 | B-4:1 A4:1 G4:1 D5:1 | C5:3 _:1''', '''
F2 C3 A3 | D3 A2 F3 | G2 D3 B-3 | C3 G2 E3
F2 C3 A3 | B-2 F3 D3 | C3 G2 E3 | F2 C3 A3
B-2 F3 D3 | A2 C3 F3 | G2 D3 B-3 | C3 G2 E3''')

SHOPPING = Tune(.5, 4, '''
E4:.67 G4:.33 C5:1 G4:1 _:1 | A4:.67 C5:.33 E5:1 C5:1 _:1 | D5:1 C5:.67 A4:.33 F4:1 A4:1 | G4:2 _:2
E4:.67 G4:.33 C5:1 G4:1 _:1 | A4:.67 C5:.33 E5:1 C5:1 _:1 | D5:1 F5:1 D5:1 B4:1 | C5:2 _:2
A4:1 A4:.67 C5:.33 F5:1 C5:1 | G4:1 G4:.67 C5:.33 E5:1 C5:1 | F4:1 A4:1 D5:1 C5:1 | B4:1 D5:1 G4:1 _:1
E4:.67 G4:.33 C5:1 G4:1 _:1 | A4:.67 C5:.33 F5:1 E5:1 D5:1 | G4:1 _:1 B4:1 D5:1 | C5:2 _:2''', '''
C3 G2 E4 G3 | A2 E3 C4 E4 | F2 C3 A3 C4 | G2 D3 B3 D4
C3 G2 E4 G3 | A2 E3 C4 E4 | G2 D3 B3 F4 | C3 G2 E4 G3
F2 C3 A3 C4 | C3 G2 E4 G3 | D3 A2 F3 A3 | G2 D3 B3 D4
C3 G2 E4 G3 | F2 C3 A3 C4 | G2 D3 B3 F4 | C3 G2 E4 G3''')

AUNT = Tune(.42, 3, '''
D4:1 G4:1 B4:1 | D5:2 B4:1 | C5:1 _:1 A4:1 | F#4:2 _:1 | D4:1 F#4:1 A4:1 | C5:2 A4:1 | B4:1 _:1 G4:1 | D4:2 _:1
E4:1 G4:1 C5:1 | E5:2 C5:1 | D5:1 B4:1 G4:1 | B4:2 _:1 | A4:1 B4:1 C5:1 | F#4:2 A4:1 | G4:3 | _:3
B4:1 _:1 B4:1 | G4:1 _:1 G4:1 | A4:.5 B4:.5 C5:1 E5:1 | A4:2 _:1 | G4:1 B4:1 D5:1 | C5:1.5 B4:.5 A4:1 | G4:3 | _:3''', '''
G2 B3 D4 | D3 B3 D4 | A2 C4 F#3 | D3 C4 F#3 | A2 C4 F#3 | D3 C4 F#3 | G2 B3 D4 | D3 B3 G3
C3 G3 E4 | G2 G3 E4 | G2 B3 D4 | E3 B3 G3 | A2 C4 E4 | D3 C4 F#3 | G2 B3 D4 | D3 B3 G3
E3 B3 G3 | B2 B3 G3 | A2 C4 E4 | D3 C4 F#3 | D3 B3 G3 | D3 C4 F#3 | G2 B3 D4 | D3 C4 F#3''')

MARROW = Tune(.56, 4, '''
B-2:1 _:.5 B-2:.5 D3:1 F3:1 | G3:1.5 F3:.5 D3:2 | E-3:1 _:.5 E-3:.5 G3:1 E-3:1 | F3:2 F2:1 _:1
B-2:1 _:.5 B-2:.5 D3:1 F3:1 | G3:1.5 A3:.5 B-3:2 | C3:1 E-3:1 F3:1 A2:1 | B-2:2 _:2
E-3:1.5 F3:.5 G3:1 E-3:1 | D3:1.5 E-3:.5 F3:2 | C3:1 D3:1 E-3:1 E3:1 | F3:1 C3:1 F2:1 _:1
B-2:1 _:.5 B-2:.5 D3:1 F3:1 | G3:1.5 F3:.5 E-3:2 | F3:1 F2:1 G2:1 A2:1 | B-2:2 _:2''', '''
D4 F4 B-4 | D4 G4 B-4 | E-4 G4 B-4 | C4 F4 A4
D4 F4 B-4 | D4 G4 B-4 | C4 E-4 A4 | D4 F4 B-4
E-4 G4 B-4 | D4 F4 B-4 | C4 G4 B-4 | C4 F4 A4
D4 F4 B-4 | E-4 G4 B-4 | C4 E-4 A4 | D4 F4 B-4''')

ATTIC = Tune(.6, 4, '''
D4:.5 _:.5 F4:.5 _:.5 A4:.5 _:.5 G#4:1 | A4:2 _:2 | G4:.5 _:.5 B-4:.5 _:.5 D5:.5 _:.5 C#5:1 | D5:2 _:2
F5:.5 _:.5 D5:.5 _:.5 B-4:1 D5:1 | A4:.5 _:.5 F4:.5 _:.5 D4:2 | E4:.5 F4:.5 G4:.5 _:.5 B-4:1 G4:1 | A4:3 _:1
D4:.5 _:.5 F4:.5 _:.5 A4:.5 _:.5 G#4:1 | A4:1 D5:1 _:2 | B-4:.5 _:.5 G4:.5 _:.5 E5:1 D5:1 | C#5:2 _:2
D5:.5 _:.5 A4:.5 _:.5 F4:1 A4:1 | B-4:.5 _:.5 G4:.5 _:.5 E4:2 | A4:.5 _:1.5 C#4:.5 _:1.5 | D4:2 _:2''', '''
D3 A2 | D3 F3 | G2 D3 | G2 B-2 | B-2 F3 | D3 A2 | G2 E3 | A2 E3
D3 A2 | D3 F3 | G2 B-2 | A2 E3 | D3 A2 | G2 B-2 | A2 E3 | D3 A2''')


def bars(text):
    return [bar.split() for bar in text.strip().replace('\n', '|').split('|')]


def played(instrument, notes, beat, loudness=1, start=0):
    """The parts for `mixed`."""
    parts = []
    for note in notes:
        pitch, beats = note.split(':')
        if pitch != '_':
            parts.append((start, loudness * instrument(frequency(pitch), float(beats) * beat)))
        start += float(beats) * beat
    return parts


def arranged(tune, lead, *accompaniment):
    """The lead is an instrument and its loudness. Each of the others plays in every bar: instrument, loudness, which
    note of the chord, on which beat, and for how many."""
    parts, bar_seconds = [], tune.metre * tune.beat
    assert len(bars(tune.melody)) == len(bars(tune.chords))
    for number, (notes, chord) in enumerate(zip(bars(tune.melody), bars(tune.chords))):
        assert abs(sum(float(note.split(':')[1]) for note in notes) - tune.metre) < .01, f'bar {number + 1}'
        parts += played(lead[0], notes, tune.beat, lead[1], number * bar_seconds + .025)  # He is always a little late.
        for instrument, loudness, which, on, beats in accompaniment:
            parts += played(instrument, [f'{chord[which]}:{beats}'], tune.beat, loudness, number * bar_seconds + on * tune.beat)
    return in_room(mixed(*parts, loop=len(bars(tune.melody)) * bar_seconds), 1.4, .5, loops=True)


def rocking(tune):
    return arranged(tune, (music_box, .17), (felt_piano, .2, 0, 0, 2), (felt_piano, .1, 1, 1, 2), (felt_piano, .1, 2, 2, 2))


def waltzing(tune):
    return arranged(tune, (clarinet, .2), (pluck, .25, 0, 0, 1), *((felt_piano, .08, which, on, .6) for which in (1, 2) for on in (1, 2)))


@title(-4, loops=True)
def lullaby():
    return rocking(LULLABY)


@loop(-5, loops=True)
def boss():
    return np.tile(rocking(LULLABY._replace(beat=LULLABY.beat / 2)), 2)


@loop(-5, loops=True)
def shopping():
    return arranged(SHOPPING, (pluck, .25), (pluck, .22, 0, 0, 1), (pluck, .18, 1, 2, 1), *((marimba, .06, which, on, 1) for which in (2, 3) for on in (1, 3)))


def bedroom():
    return arranged(BEDROOM, (music_box, .17), (bassoon, .12, 0, 0, 1.6), (bassoon, .1, 1, 2, .7), (bassoon, .09, 2, 3, .7))


def aunt():
    return waltzing(AUNT)


def marrow():
    return arranged(MARROW, (tuba, .2), *((pluck, .07, which, on + which * .03, 1) for which in range(3) for on in (1, 3)))


def attic():
    return arranged(ATTIC, (vibes, .22), (pluck, .2, 0, 0, 1), (pluck, .15, 1, 2, 1), (marimba, .06, 1, 3.5, 1))


def with_ticking(music, beat):
    seconds = len(music) / RATE
    ticks = [(i * beat, abs(music).max() * .3 * woodblock(820 if i % 2 else 1040)) for i in range(round(seconds / beat))]
    return mixed((0, music), *ticks, loop=seconds)


for make, tune in ((bedroom, BEDROOM), (aunt, AUNT), (marrow, MARROW), (attic, ATTIC)):
    loop(-5, loops=True)(make)
    loop(-4.5, loops=True, name=f'{make.__name__}_late')(lambda make=make, tune=tune: with_ticking(make(), tune.beat))


@thing(-8, loops=True)
def waltz():
    """The aunt's tune, out of a small radio."""
    return filtered_loop(waltzing(AUNT), lambda music: np.tanh(3 * lowpass(highpass(music, 380), 1800)))


def jingle(*parts):
    """Two seconds."""
    return faded(np.resize(np.pad(in_room(mixed(*parts), .8, .4), (0, 2 * RATE)), 2 * RATE), .001, .3)


@melody(-7)
def normal():
    return jingle(*played(felt_piano, 'F4:1 G4:1 C5:2'.split(), .36))


@melody(-8)
def relax():
    sigh = glide(1.5, (520, 587, 523, 440, 349, 349), (1, .15, .05)) * contour(1.5, (0, 1, .8, .6, .4, 0))
    return jingle((0, sigh * .6), (0, swell(1.4, 400, 1200, (0, .07, .04, 0))), *played(vibes, ['F3:1'], 1, .5, .7), *played(vibes, ['A3:1'], 1, .4, .8))


@melody(-6)
def happy():
    return jingle(*played(bell, 'F4:1 A4:1 C5:1 F5:2 C5:1 F5:1 A5:1'.split(), .13), *played(felt_piano, ['F3:1'], 1, .9, .9))


@melody(-7)
def cheer():
    return jingle(*played(kazoo, 'C4:.67 C4:.33 F4:1 A4:.67 F4:.33 C5:2.6'.split(), .29), *played(tuba, 'F2:1 _:1 C3:1 F3:2'.split(), .29, .3))


@melody(-7)
def funny():
    gasp = kazoo(frequency('A4'), .9, (1, 1.1, 1.08, .9, .62))
    return jingle(*played(kazoo, 'C4:.67 C4:.33 F4:1 A4:.9'.split(), .29), (.92, gasp * np.linspace(.9, .15, len(gasp))), (1.5, swell(.35, 400, 1400, (0, .08, 0))))


@melody(-8)
def bad():
    air = glide(1.7, (330, 300, 250, 190, 130, 80), (1, .5, .3, .15, .08)) * wobble(1.7, 17, .45) * contour(1.7, (0, 1, .9, .8, .7, .6, .4, 0))
    return jingle((0, air), (0, swell(1.6, 700, 2000, (0, .25, .15, .1, 0))))


def last_words(lead, chords, beat, notes):
    """How the lullaby ends, for the end of a story."""
    parts = played(lead, notes.split(), beat, 1, .025)
    for number, chord in enumerate(bars(chords)):
        for i, pitch in enumerate(chord):
            parts += played(felt_piano, [f'{pitch}:2'], beat, (.6, .35, .35)[i], (number * 3 + i) * beat)
    return parts


@melody(-7)
def good_ending():
    parts = last_words(music_box, 'G2 B-3 D4 | F2 C4 A3 | C3 B-3 E4 | F2 A3 C4', .46, 'B-4:1 A4:1 G4:1 C5:2 A4:1 G4:1.5 A4:.5 G4:1 F4:3')
    return faded(in_room(mixed(*parts, *played(bell, 'A4:1 C5:1 F5:1'.split(), .23, .5, 10 * .46)), 1.4, .5), .001, .8)


@melody(-8)
def bad_ending():
    droop = bassoon(frequency('F3'), 1.6)
    droop = np.interp(np.linspace(0, 1, len(droop)) ** 1.25 * (len(droop) - 1), np.arange(len(droop)), droop)
    parts = last_words(bassoon, 'G2 B-3 D-4 | F2 C4 A-3 | C3 B-3 E4', .52, 'B-3:1 A-3:1 G3:1 C4:2 A-3:1 G3:1.5 A-3:.5 G3:1')
    return faded(in_room(mixed(*parts, (9 * .52, droop), *played(pluck, ['F2:1'], .52, .7, 11.4 * .52)), 1.2, .4), .001, .6)
