"""The sounds of menus, cards and counters: wood, paper and a few notes in the key of the lullaby."""
from instruments import bell, felt_piano, frequency, marimba, woodblock
from music import played
from synth import burst, in_room, mixed, sounds_in, struck, swell, wobble
from things import pop, thud

sound = sounds_in('ui')

KNOCK = [(1, 1, 1), (2.7, .3, 2.5)]


def run(pitches, step, instrument=marimba):
    return mixed(*played(instrument, [f'{pitch}:1' for pitch in pitches.split()], step))


@sound(-14)
def select():
    return struck(620, .12, KNOCK, 45)


@sound(-9)
def press():
    return struck(330, .25, KNOCK, 22)


for name, decibels, pitches, step in (
        ('open', -10, 'F4 A4 C5', .08), ('close', -11, 'C5 A4 F4', .08), ('back', -11, 'A4 F4', .07), ('refuse', -9, 'E3 E-3', .11),
        ('tick', -9, 'C5 F5', .09), ('tip', -13, 'G4 C5', .12)):
    sound(decibels, name=name)(lambda pitches=pitches, step=step: run(pitches, step))


@sound(-10)
def card_flip():
    return mixed((0, swell(.11, 700, 2200, (0, .2, .6, 0))), (.09, burst(.05, 400, 2000, 90)), (.09, .3 * woodblock(420)))


@sound(-13)
def deal():
    return mixed((0, swell(.14, 600, 2000, (0, .7, .3, 0))), (.1, .4 * thud('cloth', .4)))


@sound(-13)
def page():
    return mixed((0, swell(.32, 600, 2100, (0, .4, .25, .8, 0)) * wobble(.32, 23, .3)), (.28, .5 * burst(.08, 200, 900, 50)))


@sound(-12)
def point():
    return struck(frequency('A5'), .3, [(1, 1, 1), (.5, .5, 1.3)], 16)


@sound(-8)
def buy():
    return mixed((0, woodblock(520)), (.07, .7 * run('A4 F5', .08, bell)))


@sound(-6)
def place():
    return mixed((0, thud('wood', 1.2)), (.02, .7 * pop()))


@sound(-8, name='bin')
def throw_away():
    return mixed((0, swell(.2, 400, 1500, (0, .3, 0))), (.16, thud('metal', 1.3)), (.3, .4 * thud('metal', 1)))


@sound(-20, name='type')
def letter():
    return struck(480, .05, KNOCK, 90)


@sound(-9)
def untie():
    return mixed((0, swell(.45, 500, 1600, (0, .15, .3, 0)) * wobble(.45, 34, .7)), (.42, pop()), (.5, .5 * run('F4 A4 C5 F5', .07, bell)))


@sound(-7)
def win():
    return in_room(run('F4 A4 C5 F5', .07, bell))


@sound(-6)
def fanfare():
    chord = [part for pitch in ('F3', 'C4', 'A4') for part in played(felt_piano, [f'{pitch}:1'], .7, .6, .8)]
    return in_room(mixed(*played(bell, 'C5:1 C5:1 C5:1 D5:1.5 E5:1.5 F5:1'.split(), .133), *chord), 1, .4)
