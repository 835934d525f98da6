"""The man's shape: soft, round, tired, in striped pyjamas."""
import math

import numpy as np
from mathutils import Matrix, Vector

import kit
from kit import Model, Paint, turned
from soft import Soft

from . import skeleton
from .skeleton import ANKLE, ELBOW, EYE, HIP, KNEE, SHOULDER, WRIST, near, only, order, share, spread

PYJAMAS = Paint('Pyjamas', 'ffffff', .95, texture='stripes')
SKIN = Paint('Skin', 'f2b594', .55)
CAP = Paint('Cap', '5b86b8', .95)
EYES = Paint('Eyes', 'fbf8f2', .12)
WHITE, BLUE = (0, 0), (0, .5)
STRIPE = .125
ROSY, DARK, TIRED = (1, .74, .7), (.24, .07, .06), (.9, .74, .76)
INSIDE = (.06, .012, .01)  # Of his mouth, or it would look like thick lips.
FLAT = .1  # With the light from behind on their edges, shut eyes would seem to have white rims, and a stretched neck to be pale.
TORSO = ['Hips', 'Spine', 'Chest']
LIMBS = ['UpperArm', 'ForeArm', 'UpperLeg', 'LowerLeg']


def sided(point, side):
    return (point[0] * side, point[1], point[2])


def toward(point, other, way, side):
    """A point moved toward another, on either side of the body."""
    return Vector(sided(Vector(point) + (Vector(other) - Vector(point)).normalized() * way, side))


def dress(m):
    """Fills the model with the whole man but his eyes and the crown of his cap, which come back as models of their own."""
    m.name = 'Body'
    eyes, crown = Model('Eyes'), Model('Crown')
    for part in (m, eyes, crown):
        part.on_floor = part.is_stiff = False
        part.weights = []
    pyjamas(m)
    head = face(m)
    cap(m, crown)
    for side, name in ((1, '.L'), (-1, '.R')):
        hand(m, side, name)
        foot(m, side, name)
        eye(m, eyes, side, name)
    mouth(m, head)
    eyes.surroundings = crown.surroundings = [(m.vertices, m.faces)]
    m.surroundings = [(crown.vertices, crown.faces)]
    return eyes, crown


def carried(m, weights):
    """Notes the weights of the vertices added since the last call: a bone's name, or a function of the points."""
    start = sum(len(w) for w in m.weights)
    points = m.vertices[start:]
    m.weights.append(only(weights, len(points)) if isinstance(weights, str) else weights(np.array(points)))


def pyjamas(m):
    body = Soft(.1)
    body.egg((0, .015, .57), (.18, .15, .12))
    body.egg((0, -.055, .7), (.228, .215, .185))
    body.egg((0, .01, .82), (.165, .145, .12))
    body.egg((0, .005, .95), (.165, .135, .17))
    body.limb([(0, .01, 1.02), (0, .005, 1.06)], [.1, .075])
    for side in (1, -1):
        body.limb([(.1 * side, .005, 1.055), sided(SHOULDER, side), sided(ELBOW, side), toward(WRIST, ELBOW, .075, side)],
                  [.085, .085, .077, .088], melt=.1)
    for side in (1, -1):
        body.limb([sided(HIP, side), sided(KNEE, side), toward(ANKLE, KNEE, .09, side)], [.115, .094, .1], melt=.05)
    vertices, faces = body.skin(.0345)
    # What shows of it when his neck bends far out of the collar passes for neck.
    nape = (vertices[:, 2] > 1.09) & (np.hypot(vertices[:, 0], vertices[:, 1]) < .075)
    tints = np.where(nape[:, None], np.array(kit.linear(SKIN.colour)) * 2, 1)  # Out of the collar's shade.
    names = TORSO + [limb + side for limb in LIMBS for side in ('.L', '.R')]
    weights = spread(near(vertices, names), faces, 5)
    down = evened(from_shoulders(vertices), [vertices, crawling(vertices, weights)], np.array(faces))
    crotch = np.argmin(np.hypot(vertices[:, 0], vertices[:, 1]) + (vertices[:, 2] > .6))
    down = (down - down[crotch]) / STRIPE  # It is white: a blue stripe would be a blot there.
    m.add(vertices, faces, PYJAMAS, uvs=[(0, v) for v in np.where(nape, 0, down)], tint=np.column_stack([tints, np.where(nape, FLAT, 1)]))
    share(weights, 'Belly', 'Spine', 1.3 - (vertices[:, 2] - .73) ** 2 / .03)
    m.weights.append(weights)

    def same(points):
        """What lies on the cloth moves with it."""
        middle = points.mean(0)
        nearest = np.argmin(((vertices - middle) ** 2).sum(1))
        return np.repeat(weights[nearest][None], len(points), 0)
    for z in (.98, .86, .73, .6):
        y = front(body, 0, z)
        slope = body.slope(np.array([[0, y, z]]))[0]
        turn = Vector(slope).to_track_quat('Z', 'Y').to_matrix().to_4x4()
        m.ball((.022, .022, .011), PYJAMAS, (0, y - .004, z), turn, sides=8, uvs=WHITE, tint=kit.YELLOW)
        carried(m, same)
    for side, name in ((1, '.L'), (-1, '.R')):
        # Cuffs sit higher on the back of the hand, so that they don't sink into what it lies on.
        ring(m, toward(WRIST, ELBOW, .012, side) + Vector((side, 0, 1)) * .015, sided(ELBOW, side), .068, .024, BLUE)
        carried(m, 'ForeArm' + name)
        ring(m, toward(ANKLE, KNEE, .022, side), sided(KNEE, side), .09, .036, BLUE, around=10)  # His heel gets into it.
        carried(m, 'LowerLeg' + name)
    ring(m, (0, .0, 1.135), (0, .03, 1.0), .1, .032, BLUE)
    carried(m, lambda points: share(only('Chest', len(points)), 'Neck', 'Chest', .7))  # Or his jaw would sink into it.


def from_shoulders(points):
    """How far below the shoulders a point is: down the trunk and legs, along the arms. Where they meet, stripes bend into each other."""
    bend = .03  # In a sharper one each triangle would show.
    down = SHOULDER[2] - points[:, 2]
    along = [(points - sided(SHOULDER, side)) @ np.array([side * math.sqrt(.5), 0, -math.sqrt(.5)]) for side in (1, -1)]
    return np.logaddexp.reduce(np.array([down, *along]) / bend) * bend


def crawling(points, weights):
    """His skin with his knees drawn up beside him, as he is mostly seen."""
    moved = points.copy()
    for side, name in ((1, '.L'), (-1, '.R')):
        hip, knee = np.array(sided(HIP, side)), np.array(sided(KNEE, side))
        thigh, shin = (np.array(Matrix.Rotation(angle, 3, (x, y * side, z * side))) for angle, x, y, z in ((2, -.13, -.93, -.35), (1, 0, -.3, -.95)))
        for bone, turn, start, end in (('UpperLeg', thigh, hip, hip), ('LowerLeg', shin, knee, hip + thigh @ (knee - hip))):
            moved += weights[:, order.index(bone + name), None] * ((points - start) @ turn.T + end - points)
    return moved


def evened(field, shapes, faces):
    """The same field, but equally steep all over a skin, on average over its shapes: by height alone, stripes would spread to blots where it lies level."""
    corners = np.concatenate([faces[:, [0, 1, 2]], faces[:, [0, 2, 3]]])
    a, b, c = (np.mean([np.linalg.norm(shape[corners[:, j]] - shape[corners[:, i]], axis=1) for shape in shapes], 0) for i, j in ((0, 1), (0, 2), (1, 2)))
    x = (a * a + b * b - c * c) / (2 * a)  # Each triangle lies flat, with its corners at (0, 0), (a, 0) and (x, y).
    y = np.sqrt(np.maximum(b * b - x * x, 1e-6))
    slope = np.array([[-1 / a, 1 / a, 0 * a], [(x - a) / (a * y), -x / (a * y), 1 / y]]).transpose(2, 0, 1)
    area = (a * y / 2)[:, None, None]
    loose = 1e-6
    stiff, held = np.eye(len(field)) * loose, field * loose
    np.add.at(stiff, (corners[:, :, None], corners[:, None]), slope.transpose(0, 2, 1) @ slope * area)
    for _ in range(2):
        way = slope @ field[corners][..., None]
        way /= np.maximum(np.linalg.norm(way, axis=1, keepdims=True), .1)
        pull = held.copy()
        np.add.at(pull, corners, (slope.transpose(0, 2, 1) @ way * area)[..., 0])
        field = np.linalg.solve(stiff, pull)
    return spread(field[:, None], faces, 6)[:, 0]


def front(shape, x, z):
    """Where the shape's front is, seen from the viewer."""
    y = np.linspace(-.5, 0, 501)
    points = np.stack([np.full_like(y, x), y, np.full_like(y, z)], -1)
    return y[np.argmax(shape(points) < 0)]


def ring(m, centre, toward, radius, thick, colour, sides=18, around=6):
    """A padded hem."""
    vertices, faces = [], []
    for i in range(sides):
        a = 2 * math.pi * i / sides
        for j in range(around):
            b = 2 * math.pi * j / around
            r = radius + thick * math.cos(b)
            vertices.append((r * math.cos(a), r * math.sin(a), thick * math.sin(b)))
            k, n = (i + 1) % sides, (j + 1) % around
            faces.append([i * around + j, k * around + j, k * around + n, i * around + n])
    turn = (Vector(toward) - Vector(centre)).to_track_quat('Z', 'Y').to_matrix().to_4x4()
    m.add(vertices, faces, PYJAMAS, centre, turn, uvs=colour)


def hand(m, side, name):
    """A big soft hand with three fingers and a thumb, in the space of the wrist: x along the fingers, y to the thumb, z out of its back."""
    shape = Soft(.025)
    shape.limb([(-.05, 0, 0), (.03, 0, 0)], [.05, .05])
    shape.egg((.082, 0, 0), (.08, .078, .048), melt=.04)
    for out, length, fan in ((.058, .1, .5), (0, .115, 0), (-.058, .095, -.5)):
        shape.limb([(.12, out, 0), (.12 + length * .55, out + fan * .05, .004), (.12 + length, out + fan * .085, -.016)], [.031, .031, .03], melt=.02)
    shape.limb([(.04, .04, -.005), (.08, .105, -.014), (.12, .135, -.024)], [.034, .033, .03], melt=.03)
    vertices, faces = shape.skin(.021, smooth=4)
    along = Vector((side * math.sqrt(.5), 0, -math.sqrt(.5)))
    thumb = Vector((0, -1, 0))
    back = Vector((side * math.sqrt(.5), 0, math.sqrt(.5)))
    turn = Matrix((along, thumb, back)).transposed().to_4x4()
    if turn.determinant() < 0:
        faces = [face[::-1] for face in faces]
    rosy = np.clip((vertices[:, 0] - .13) / .1, 0, 1)[:, None]
    m.add(vertices, faces, SKIN, sided(WRIST, side), turn, tint=1 - rosy * (1 - np.array(ROSY)) * .7)

    def flesh(points):
        out = (points - sided(WRIST, side)) @ along
        weights = share(only('Hand' + name, len(points)), 'ForeArm' + name, 'Hand' + name, .3 - out / .07)
        return share(weights, 'Fingers' + name, 'Hand' + name, (out - .1) / .07)
    carried(m, flesh)


def foot(m, side, name):
    """A big bare foot."""
    shape = Soft(.03)
    shape.limb([(.13, .022, .11), (.13, .03, .08)], [.056, .062])
    shape.egg((.132, .05, .055), (.062, .065, .056))
    shape.egg((.146, -.085, .05), (.08, .13, .05), melt=.06)
    shape.limb([(.1, -.19, .044), (.098, -.225, .044)], [.041, .041], melt=.014)
    for i in range(3):
        x, y = .157 + i * .039, -.2 + i * .024
        shape.limb([(x, y + .02, .036), (x + .004, y - .014, .034)], [.0285 - i * .001] * 2, melt=.01)
    vertices, faces = shape.skin(.0235, smooth=4)
    vertices[:, 2] = np.maximum(vertices[:, 2], .004)
    rosy = np.clip((-.15 - vertices[:, 1]) / .08, 0, 1)[:, None]
    vertices[:, 0] += ANKLE[0] - .13
    if side < 0:
        vertices = vertices * (-1, 1, 1)
        faces = [face[::-1] for face in faces]
    m.add(vertices, faces, SKIN, tint=1 - rosy * (1 - np.array(ROSY)) * .6)
    carried(m, lambda points: share(only('Foot' + name, len(points)), 'LowerLeg' + name, 'Foot' + name, (points[:, 2] - .08) / .08))


def face(m):
    """Skull, jowls, ears and a nose that has seen better days."""
    head = Soft(.07)
    head.egg((0, .005, 1.37), (.182, .178, .19))
    head.egg((0, -.06, 1.265), (.125, .12, .095))
    for side in (1, -1):
        head.egg((.082 * side, -.065, 1.245), (.07, .085, .075), melt=.05)
        head.egg((.19 * side, .015, 1.345), (.03, .04, .055), melt=.02)
        # The cheek bears the eye, or from below one would see the ball under its bag, like a hole.
        head.egg((EYE[0] * side, EYE[1] + .008, EYE[2] - .06), (.064, .05, .045), melt=.07)
    head.limb([(0, .01, 1.24), (0, .01, 1.1)], [.085, .08])
    vertices, faces = head.skin(.0285)
    tints = np.ones((len(vertices), 3))
    for side in (1, -1):
        blush(tints, vertices, (.115 * side, -.14, 1.29), .075, ROSY, .75)
        blush(tints, vertices, (.205 * side, .01, 1.345), .05, ROSY, .6)
        blush(tints, vertices, (EYE[0] * side, EYE[1] - .035, EYE[2] - .05), .05, TIRED, .35)
    neck = vertices[:, 2] < 1.2
    tints[neck] *= 1.6  # Upside down it comes out of the collar's shade.
    m.add(vertices, faces, SKIN, tint=np.column_stack([tints, np.where(neck, FLAT, 1)]))

    def weigh(points):
        nape = np.clip((points[:, 1] + .12) / .05, 0, 1)
        weights = share(only('Head', len(points)), 'Neck', 'Head', (1.21 - points[:, 2]) / .05 * nape)
        share(weights, 'Chest', 'Neck', .3)  # As his collar hangs, so that his neck fills it however his head lies.
        jaw = np.clip((1.245 - points[:, 2]) / .05, 0, 1) * np.clip((points[:, 2] - 1.16) / .02, 0, 1) * np.clip((-.05 - points[:, 1]) / .08, 0, 1)
        weights *= 1 - jaw[:, None] * .9
        weights[:, skeleton.order.index('Jaw')] = jaw * .9
        return spread(weights, faces, 2)
    carried(m, weigh)
    m.blob(Soft(.03).egg((0, -.2, 1.325), (.04, .045, .04)).egg((0, -.222, 1.305), (.049, .048, .043)), SKIN, .019, tint=(1, .6, .54))
    carried(m, 'Head')
    return head


def blush(tints, points, centre, radius, colour, strength):
    close = np.exp(-((points - centre) ** 2).sum(1) / radius ** 2 * 1.5)[:, None] * strength
    tints *= 1 - close * (1 - np.array(colour))


def eye(m, eyes, side, name):
    """A ball with a pupil, a heavy lid above, a bag below, and a worried brow."""
    centre = Vector(sided(EYE, side))
    look = turned(x=6, z=-side * 3)
    eyes.ball(.054, EYES, centre, sides=16)
    eyes.ball((.029, .01, .029), EYES, centre + look @ Vector((0, -.0485, -.002)), look, sides=12, tint=(.022, .012, .01))
    eyes.ball((.008, .003, .008), EYES, centre + look @ Vector((.01, -.0563, -.004)), look, sides=6)
    carried(eyes, 'Eye' + name)
    arc = [(.062 * math.cos(a), .062 * math.sin(a)) for a in np.linspace(.1, math.pi / 2, 7)]
    slant = turned(y=side * 13) @ turned(x=3)
    m.turnery([(.053, .003), (.0605, -.003), *arc[:-1], (0, .062)], SKIN, centre, slant, sides=16, round=0, tint=(.93, .78, .76, FLAT))
    carried(m, 'Lid' + name)
    # Round the eye and into the cheek, or it would stick out like a pin when he is seen from the side.
    bag = [centre + Vector((.056 * math.sin(a), .012 - .065 * math.cos(a), -.03 - .018 * math.cos(a))) for a in np.linspace(-1.5, 1.5, 7)]
    m.tube(bag, [.004, .008, .011, .0125, .011, .008, .004], SKIN, smooth=1, sides=8, tint=(.94, .78, .76, FLAT))
    carried(m, 'Head')
    brow = [centre + Vector((side * x, y, z)) for x, y, z in ((-.036, -.05, .082), (0, -.052, .075), (.042, -.03, .055))]
    m.tube(brow, [.014, .018, .012], SKIN, smooth=2, sides=8, tint=(.26, .14, .1))
    carried(m, 'Brow' + name)


def mouth(m, head):
    """A sad arc over a full lower lip; corners and jaw have bones. Behind it hides the dark that grows when he gapes."""
    def arc(low, high, wide, out):
        return [(x * wide, front(head, x * wide, z) + out, z) for x in np.linspace(-1, 1, 7) for z in [high - (high - low) * x * x]]

    def weigh(points):
        weights = only('Head', len(points))
        jaw = np.clip((1.25 - points[:, 2] - .16 * points[:, 0] ** 2 / .06) / .012, 0, 1) * np.clip(1 - abs(points[:, 0]) / .075, 0, 1) ** .5
        weights[:, skeleton.order.index('Jaw')] = jaw
        for side, name in ((1, 'Mouth.L'), (-1, 'Mouth.R')):
            weights[:, skeleton.order.index(name)] = np.clip(points[:, 0] * side / .065, 0, 1)
        weights[:, skeleton.order.index('Jaw')] *= 1 - np.clip(abs(points[:, 0]) / .065, 0, 1) ** 3  # Round, not to a point.
        weights[:, 0] = 0
        total = weights.sum(1)
        weights[:, skeleton.order.index('Head')] = np.clip(1 - (total - 1), 0, 1)
        return weights / weights.sum(1)[:, None]
    m.ball((.012, .018, .008), SKIN, (0, front(head, 0, 1.24) + .003, 1.239), sides=14, tint=INSIDE)
    carried(m, 'Gape')
    m.tube(arc(1.222, 1.25, .074, -.002), [.011, .013, .014, .014, .014, .013, .011], SKIN, smooth=1, sides=8, tint=DARK)
    carried(m, weigh)
    m.tube(arc(1.206, 1.228, .05, -.001), [.008, .013, .016, .017, .016, .013, .008], SKIN, smooth=1, sides=8, tint=(1, .66, .6))
    carried(m, weigh)


def cap(m, crown):
    """A nightcap that has given up standing."""
    way, radii = kit.curve([(0, .02, 1.45), (0, .03, 1.5), (.008, .042, 1.59), (.06, .055, 1.675),
                            (.15, .065, 1.69), (.23, .07, 1.62), (.268, .07, 1.52)],
                           np.array([.186, .182, .148, .1, .074, .055, .036]), 3)
    vertices, faces = kit.sweep(way, radii, 20, bulge=.02)
    crown.add(vertices, faces, CAP)
    # The crown sits on the head; only from its fold on does the tail swing.
    carried(crown, lambda points: share(only('Head', len(points)), 'CapTip', 'Head', (np.linspace(0, 1, len(points)) - .38) / .28))
    ring(m, (0, .016, 1.452), (0, .05, 1.56), .18, .034, WHITE, sides=26)
    carried(m, 'Head')
    m.ball(.058, PYJAMAS, (.278, .07, 1.47), sides=14, uvs=WHITE)
    carried(m, 'CapTip')
