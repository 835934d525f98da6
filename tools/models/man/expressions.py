"""The clips of the man's face. A value is a number or a curve of (second, value); a pair of them is left and right."""
import os

FOLDER = os.path.join(os.path.dirname(os.path.abspath(__file__)), '..', '..', '..', 'content', 'player', 'face')
SHUT = 62
ROLLED = 120 # Up and back into his head, or his pupils show through shut lids when he is small in the picture.


def blink(lid):
    return [(0, lid), (3.7, lid), (3.8, SHUT), (4, lid)]


def swing(a, b, seconds):
    return [(0, a), (seconds / 2, b), (seconds, a)]


def circle(radius, seconds, start):
    return [(seconds * i / 4, radius * (0, 1, 0, -1)[(i + start) % 4]) for i in range(5)]


def eyes(lid, slant=0, brow=0, frown=0, up=0, aside=0):
    """Degrees: the lids down and their outer ends up, the brows up and their inner ends down, the pupils."""
    return [('Lid', 'rotation.x', lid, 1, 1), ('Lid', 'rotation.z', slant, -1, 1),
            ('Brow', 'rotation.x', brow, -1, -1), ('Brow', 'rotation.z', frown, -1, 1),
            ('Eye', 'rotation.x', up, -1, -1), ('Eye', 'rotation.y', aside, 1, 1)]


def mouth(corners, wide=1, jaw=0, gape=1, tall=.5):
    """The corners up in degrees (at 22 it is straight), its width, the jaw down, and how wide and tall the dark is."""
    return [('Mouth', 'rotation.z', corners, -1, 1), ('Mouth', 'scale.x', wide, 1, 1),
            ('Jaw', 'rotation.x', jaw), ('Gape', 'scale.x', gape), ('Gape', 'scale.y', tall)]


EYES = {
    'open': eyes(blink(-8), brow=1),
    'close': eyes(SHUT, brow=-2, up=ROLLED),
    'exhausted': eyes(swing(8, 22, 3), slant=-8, brow=-1, frown=-12, up=-10),
    'effort': eyes(10, slant=30, brow=-6, frown=48),
    'boring': eyes(blink(8), slant=13, brow=(-3, 3), frown=18, aside=20, up=-6),
    'wave': eyes(SHUT, slant=swing(-12, 20, .4), brow=2, frown=swing(-18, 6, .4), up=ROLLED),
    'eddy': eyes(-42, brow=(swing(6, -1, .8), swing(-1, 6, .8)), frown=-10,
                 up=(circle(24, .8, 0), circle(24, .8, 2)), aside=(circle(26, .8, 1), circle(26, .8, 1))),
    'smile': eyes(SHUT, slant=-6, brow=6, frown=8, up=ROLLED),
}
MOUTHS = {
    'happy': mouth(40, 1.15),
    'effort': mouth(4, 1.25, jaw=swing(6, 8, .3), gape=5, tall=1.8),
    'upset': mouth(-14, .85),
    'sad': mouth(0),
    'snore': mouth(8, swing(.9, .65, 3.6), jaw=swing(2, 17, 3.6), gape=4, tall=swing(.5, 3.4, 3.6)),
    'smile': mouth(40, 1.1),
    'close': mouth(21, .85),
    'talk': mouth(16, .8, jaw=swing(0, 11, .3), gape=4.6, tall=swing(.5, 2.4, .3)),
    'kiss': mouth(18, .35, jaw=3, gape=1.4, tall=1.4),
    'wow': mouth(4, .55, jaw=17, gape=3.5, tall=3.5),
    'wry': mouth((-4, 42)),
    'amazed': mouth(6, .75, jaw=22, gape=4.6, tall=4.2),
    'snicker': mouth((26, 46), 1.15, jaw=swing(0, 5, .24)),
}


def tracks(pose):
    for bone, field, value, *signs in pose:
        sides = zip(('.L', '.R'), value if isinstance(value, tuple) else (value, value), signs) if signs else [('', value, 1)]
        for side, own, sign in sides:
            yield bone + side, field, [[time, height * sign] for time, height in (own if isinstance(own, list) else [(0, own)])]


def write():
    for file, poses in (('eyes', EYES), ('mouths', MOUTHS)):
        lines = ['# Made by tools/models/man/expressions.py.', '$type: AnimationClip', '$assets:']
        for name, pose in poses.items():
            curves = list(tracks(pose))
            lines += [f'  {name}:', f'    length: {max(curve[-1][0] for _, _, curve in curves) or 1}', '    loop: true', '    curves:']
            lines += [f'    - {{path: {path}, field: {field}, curve: {curve}}}' for path, field, curve in curves]
        with open(os.path.join(FOLDER, file + '.yaml'), 'w') as out:
            out.write('\n'.join(lines) + '\n')
