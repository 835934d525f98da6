"""What stands for buttons, keys and fingers in hints. All are drawn around the origin, 34 high."""
import string

from vector import GOLD, INK, NIGHT, PAPER, STITCH, box, disc, letters, line, placed, shape, stroke

PRESSED = '#D8543F'
RIM = stroke(PAPER, 1.6)
FACE = disc(0, 0, 15, NIGHT, RIM)
ARROWS = shape('M-4-4.5v9L-10 0ZM4-4.5v9L10 0Z', '#fff', stroke('#fff', 1.5)) + line('M0-9v1.5M0 9v-1.5', STITCH, 4)


def face_button(which):
    places = {'south': (0, 7.5), 'east': (7.5, 0), 'north': (0, -7.5), 'west': (-7.5, 0)}
    return 34, FACE + ''.join(disc(*at, 4.6, '#fff') if name == which else disc(*at, 2.4, STITCH) for name, at in places.items())


def shoulder(name, radius):
    return 44, box(-20, -13, 40, 26, radius, NIGHT, RIM) + letters(name, 14, '#fff')


def stick(name):
    return 34, FACE + disc(0, 0, 10, '#fff') + letters(name, 13, NIGHT)


def pressed(name):
    return 34, FACE + disc(0, 3, 9, '#fff') + placed(letters(name, 12, NIGHT), y=3) + line('M0-13v4M-3-10.5l3 3 3-3', GOLD, 2.2)


def key(sign, width=28):
    cap = box(-width / 2, -14, width, 28, 7, '#B9B4D8', stroke(NIGHT, 1.8)) + box(-width / 2 + .9, -13.1, width - 1.8, 22.6, 6, PAPER)
    return width + 6, cap + placed(sign, y=-1.5)


def named(name, width=28):
    return key(letters(name, 16 if len(name) == 1 else 12.5, INK), width)


def arrow(turn):
    return key(placed(line('M-6 0H6M1-5l5 5-5 5', INK, 2.6), turn=turn))


def row(*keys, scale=1):
    step = 29 * scale
    return round(step * len(keys) + 5), ''.join(placed(each[1], (i - (len(keys) - 1) / 2) * step, scale=scale) for i, each in enumerate(keys))


def cluster(up, left, down, right):
    return 56, placed(up[1], y=-7.6, scale=.53) + placed(row(left, down, right, scale=.53)[1], y=7.6)


def mouse(mark, width=34):
    body = 'M-10.5-4a10.5 10.5 0 0 1 21 0v8a10.5 10.5 0 0 1-21 0Z'
    return width, shape(body, PAPER) + mark + line(body + 'M-10.5-1h21M0-14v13', NIGHT, 1.6)


def finger(mark):
    hand = 'M-3 6V-5a2.8 2.8 0 0 1 5.6 0v5l6.4 1.5q3 1 2.5 4.5l-1.5 8H-1l-7-7q-1-4 5-1Z'
    return 34, FACE + mark + placed(shape(hand, '#F5BC9A', stroke(NIGHT, 1.2)), y=.5, scale=.85)


GLYPHS = {
    **{f'pad_{name}': face_button(name) for name in ('south', 'east', 'north', 'west')},
    'pad_left_right': (34, FACE + ARROWS),
    'pad_up_down': (34, FACE + placed(ARROWS, turn=90)),
    'pad_start': (34, FACE + line('M-6-5h12M-6 0h12M-6 5h12', '#fff', 2.4)),
    'pad_select': (34, FACE + box(-6, -5, 12, 10, 2, 'none', stroke('#fff', 2.4))),
    'pad_lb': shoulder('LB', 8), 'pad_rb': shoulder('RB', 8), 'pad_lt': shoulder('LT', 13), 'pad_rt': shoulder('RT', 13),
    'pad_lb_left_right': (62, placed(FACE + ARROWS, x=14.5) + placed(box(-15, -12, 30, 24, 7, NIGHT, RIM) + letters('LB', 16, '#fff'), x=-14.5)),
    'pad_left_stick': stick('L'), 'pad_right_stick': stick('R'),
    'pad_left_stick_press': pressed('L'), 'pad_right_stick_press': pressed('R'),
    **{f'key_{letter.lower()}': named(letter) for letter in string.ascii_uppercase},
    'key_return': key(line('M7-6v4q0 4-4 4H-7M-3-2l-4 4 4 4', INK, 2.6)),
    'key_backspace': key(line('M-10 0l6-6.5H10v13H-4ZM0-2.5l5 5M5-2.5l-5 5', INK, 2), 34),
    'key_escape': named('Esc', 34), 'key_space': named('Space', 54), 'key_tab': named('Tab', 36), 'key_shift': named('Shift', 46),
    'key_wasd': cluster(*map(named, 'WASD')), 'key_ijkl': cluster(*map(named, 'IJKL')),
    'key_arrows': cluster(*map(arrow, (-90, 180, 90, 0))),
    'key_left_right': row(arrow(180), arrow(0), scale=.85),
    'key_up_down': row(arrow(-90), arrow(90), scale=.85),
    'key_q_e': row(named('Q'), named('E'), scale=.85), 'key_c_v': row(named('C'), named('V'), scale=.85),
    'key_t_g': row(named('T'), named('G'), scale=.85),
    'key_plus_minus': row(key(line('M-5 0H5M0-5V5', INK, 2.6)), key(line('M-5 0H5', INK, 2.6)), scale=.85),
    'mouse_left': mouse(shape('M-10.5-1v-3A10.5 10.5 0 0 1 0-14.5V-1Z', PRESSED)),
    'mouse_right': mouse(shape('M10.5-1v-3A10.5 10.5 0 0 0 0-14.5V-1Z', PRESSED)),
    'mouse_right_ijkl': (88, placed(mouse(shape('M10.5-1v-3A10.5 10.5 0 0 0 0-14.5V-1Z', PRESSED))[1], x=-31) + placed(cluster(*map(named, 'IJKL'))[1], x=15)),
    'mouse_wheel': (34, mouse('')[1] + box(-3, -11, 6, 11, 3, PRESSED)),
    'mouse_move': mouse(shape('M-15-4v8l-5-4ZM15-4v8l5-4Z', GOLD, stroke(NIGHT, 1)), 44),
    'touch_tap': finger(disc(0, -4.5, 6, 'none', stroke(GOLD, 1.8))),
    'touch_drag': finger(line('M-10-5h20M-7-8l-3 3 3 3M7-8l3 3-3 3', GOLD, 1.8)),
    'touch_pinch': (34, FACE + line('M-8 8l5-5M8-8L3-3M-8 2v6h6M8-2v-6H2', GOLD, 2.4)),
    'touch_stick': (34, FACE + disc(-2.5, -2.5, 8, PAPER) + line('M-5-5l5 5M0-5l-5 5', '#5B86B8', 1.8)),
}
