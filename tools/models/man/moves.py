"""The clips of the man: he lies on hands and feet, and he crawls. He looks along -y, the floor is z = 0."""
import math

import bpy
from mathutils import Matrix, Vector

from .skeleton import bones

FACE = ('Jaw', 'Lid', 'Eye', 'Mouth')  # left to whoever moves the face


class Pose:
    """Bones placed one after the other, parents first; each follows its parent until it is turned."""

    def __init__(self, rig):
        self.rest = {bone.name: bone.matrix_local for bone in rig.data.bones}
        self.now = {}

    def follow(self, name):
        parent = bones[name][0]
        if name not in self.now:
            self.now[name] = self.carry(parent) @ self.rest[name] if parent else self.rest[name].copy()
        return self.now[name]

    def carry(self, name):
        """What the pose does to the space around a bone."""
        return self.follow(name) @ self.rest[name].inverted()

    def turn(self, name, x=0, y=0, z=0):
        """Turns a bone by degrees about the axes of the standing man."""
        about = self.carry(bones[name][0]).to_quaternion() if bones[name][0] else Matrix.Identity(3).to_quaternion()
        spin = about.to_matrix().to_4x4()
        for angle, axis in ((x, 'X'), (y, 'Y'), (z, 'Z')):
            spin = spin @ Matrix.Rotation(math.radians(angle), 4, axis)
        self.apply(name, spin @ about.to_matrix().to_4x4().inverted())

    def apply(self, name, spin):
        head = self.follow(name).translation.copy()
        self.now[name] = Matrix.Translation(head) @ spin @ Matrix.Translation(-head) @ self.now[name]

    def aim(self, name, target):
        """Turns a bone toward a point without twisting it."""
        matrix = self.follow(name)
        along, wanted = matrix.to_3x3() @ Vector((0, 1, 0)), Vector(target) - matrix.translation
        self.apply(name, along.rotation_difference(wanted).to_matrix().to_4x4())

    def reach(self, upper, lower, target, elbow):
        """Bends a limb so that its end meets the target, its joint toward `elbow`."""
        start, target = self.follow(upper).translation.copy(), Vector(target)
        a, b = ((Vector(bones[n][2]) - Vector(bones[n][1])).length for n in (upper, lower))
        way = target - start
        far = min(way.length, (a + b) * .995)
        way.normalize()
        along = (a * a + far * far - b * b) / (2 * far)
        out = Vector(elbow) - start
        out = (out - way * out.dot(way)).normalized()
        self.aim(upper, start + way * along + out * math.sqrt(max(a * a - along * along, 0)))
        self.aim(lower, start + way * far)

    def lay(self, name, along, up, rest_up):
        """Lays a hand or foot flat."""
        def frame(y, z):
            y = Vector(y).normalized()
            x = y.cross(Vector(z)).normalized()
            return Matrix((x, y, x.cross(y))).transposed()
        rest = frame(Vector(bones[name][2]) - Vector(bones[name][1]), rest_up)
        spin = frame(along, up) @ rest.inverted()
        head = self.follow(name).translation.copy()
        self.now[name] = Matrix.Translation(head) @ spin.to_4x4() @ self.rest[name].to_3x3().to_4x4()

    def key(self, rig, frame):
        for name, (parent, *_) in bones.items():
            if name.startswith(FACE):
                continue
            bone = rig.pose.bones[name]
            if parent:
                local = (self.follow(parent) @ self.rest[parent].inverted() @ self.rest[name]).inverted() @ self.follow(name)
            else:
                local = self.rest[name].inverted() @ self.follow(name)
            before = bone.rotation_quaternion.copy()
            bone.location, bone.rotation_quaternion = local.to_translation(), local.to_quaternion()
            if bone.rotation_quaternion.dot(before) < 0:
                bone.rotation_quaternion.negate()
            bone.keyframe_insert('rotation_quaternion', frame=frame)
            if not parent:
                bone.keyframe_insert('location', frame=frame)


def wave(t, late=0):
    return math.sin(2 * math.pi * (t - late))


def down(pose, height, sway, pitch, nod, breath):
    """On all fours, belly low, head hanging."""
    pose.now['Hips'] = Matrix.Translation((0, .3, height)) @ Matrix.Rotation(math.radians(88), 4, 'X') @ pose.rest['Hips'].to_3x3().to_4x4()
    pose.turn('Hips', z=sway, y=sway * .5)
    pose.turn('Spine', x=-4 + pitch, z=-sway)
    pose.turn('Chest', x=-6 + breath, z=-sway)
    pose.turn('Neck', x=-20 - breath * .5)
    pose.turn('Head', x=-34 + nod, y=sway * .5, z=sway * .4)
    pose.turn('Cap', x=18 + nod * .6)
    pose.turn('CapTip', x=20 + nod * 1.5, y=sway)


def limbs(pose, steps):
    """`steps` gives for each hand and foot how far ahead and how high it is."""
    for side, s in (('.L', 1), ('.R', -1)):
        ahead, high = steps['Hand' + side]
        wrist = Vector((s * .44, -.42 - ahead, .075 + high))
        pose.reach('UpperArm' + side, 'ForeArm' + side, wrist, (s * .8, -.1, .55))
        pose.lay('Hand' + side, (s * .35, -1, -.12 - high * 3), (0, 0, 1), (s, 0, 1))
        ahead, high = steps['Foot' + side]
        ankle = Vector((s * .36, .53 - ahead, .09 + high))
        pose.reach('UpperLeg' + side, 'LowerLeg' + side, ankle, (s * .9, .1, .4))
        pose.lay('Foot' + side, (s * 1, .45, -.12 - high * 2), (0, 0, 1), (0, 0, 1))


def crawl(pose, t):
    """Left hand and right foot, then the others."""
    down(pose, .3 + .012 * wave(2 * t), 7 * wave(t), 2 * wave(2 * t, .1), 5 * wave(2 * t, .2), 0)

    def step(t):
        t %= 1
        if t < .6:
            return .13 * (1 - 2 * t / .6), 0
        lift = (t - .6) / .4
        return -.13 * math.cos(math.pi * lift), .075 * math.sin(math.pi * lift)
    limbs(pose, {'Hand.L': step(t), 'Foot.R': step(t + .08), 'Hand.R': step(t + .5), 'Foot.L': step(t + .58)})


def idle(pose, t):
    """He lies on hands and feet and breathes."""
    breath = .5 - .5 * math.cos(2 * math.pi * t)
    down(pose, .262 + .008 * breath, 0, 1.5 * breath, 7 - 4 * breath, -3.5 * breath)
    still = (0, 0)
    limbs(pose, {'Hand.L': (.03, 0), 'Hand.R': (-.05, 0), 'Foot.L': still, 'Foot.R': (.05, 0)})


def act(rig):
    """Records the clips; each becomes an animation of the file."""
    rate = bpy.context.scene.render.fps
    rig.animation_data_create()
    for name, move, seconds, keys in (('Crawl', crawl, 1, 20), ('Idle', idle, 3, 12)):
        rig.animation_data.action = action = bpy.data.actions.new(name)
        for i in range(keys + 1):
            pose = Pose(rig)
            move(pose, i / keys)
            pose.key(rig, i / keys * seconds * rate)
        for track in action.fcurves:
            for key in track.keyframe_points:
                key.interpolation = 'LINEAR'
        rig.animation_data.action = None
        track = rig.animation_data.nla_tracks.new()
        track.name = name
        track.strips.new(name, 0, action)
    for bone in rig.pose.bones:
        bone.matrix_basis.identity()
