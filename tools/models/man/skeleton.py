"""The man's bones, and how his skin hangs on them."""
import bpy
import numpy as np
from mathutils import Vector

SHOULDER, ELBOW, WRIST, FINGERS = (.18, .005, 1.06), (.355, .01, .885), (.525, .005, .715), (.665, -.005, .575)
HIP, KNEE, ANKLE, TOES = (.108, .005, .52), (.134, -.015, .31), (.146, .02, .085), (.161, -.2, .04)
EYE = (.068, -.138, 1.372)

# name: (parent, head, tail, thickness of what it carries)
bones = {
    'Hips': (None, (0, .01, .56), (0, 0, .7), .17),
    'Spine': ('Hips', (0, 0, .7), (0, .005, .88), .19),
    'Chest': ('Spine', (0, .005, .88), (0, .01, 1.1), .15),
    'Neck': ('Chest', (0, .01, 1.1), (0, 0, 1.2), .08),
    'Skull': ('Neck', (0, 0, 1.2), (0, 0, 1.5), .18),  # Goes with the ragdoll; the head turns on it to look round.
    'Head': ('Skull', (0, 0, 1.2), (0, 0, 1.5), .18),
    'Cap': ('Head', (0, .03, 1.5), (.06, .055, 1.68), .1),
    'CapTip': ('Cap', (.06, .055, 1.68), (.285, .07, 1.47), .05),
    # What only swells, opens or looks about stands upright, so that clips are easily written.
    'Belly': ('Spine', (0, -.02, .73), (0, -.02, .78), .03),
    'Jaw': ('Head', (0, -.04, 1.27), (0, -.04, 1.32), .03),
    'Gape': ('Head', (0, -.17, 1.247), (0, -.17, 1.29), .02),
}
for side, s in (('.L', 1), ('.R', -1)):
    def at(p, s=s): return (p[0] * s, p[1], p[2])
    bones.update({
        'UpperArm' + side: ('Chest', at(SHOULDER), at(ELBOW), .075),
        'ForeArm' + side: ('UpperArm' + side, at(ELBOW), at(WRIST), .075),
        'Hand' + side: ('ForeArm' + side, at(WRIST), at(FINGERS), .05),
        'Fingers' + side: ('Hand' + side, at([w + (f - w) * .58 for w, f in zip(WRIST, FINGERS)]), at(FINGERS), .04),
        'UpperLeg' + side: ('Hips', at(HIP), at(KNEE), .1),
        'LowerLeg' + side: ('UpperLeg' + side, at(KNEE), at(ANKLE), .095),
        'Foot' + side: ('LowerLeg' + side, at(ANKLE), at(TOES), .06),
        'Lid' + side: ('Head', at(EYE), at((EYE[0], EYE[1], EYE[2] + .05)), .03),
        'Eye' + side: ('Head', at(EYE), at((EYE[0], EYE[1], EYE[2] + .05)), .03),
        'Brow' + side: ('Head', at((EYE[0], 0, 1.44)), at((EYE[0], 0, 1.48)), .02),
        'Mouth' + side: ('Head', (0, -.17, 1.245), (0, -.17, 1.285), .02),  # Swings its corner up and down.
    })

order = list(bones)


def only(name, count):
    """Weights that tie `count` vertices to one bone."""
    weights = np.zeros((count, len(order)))
    weights[:, order.index(name)] = 1
    return weights


def near(points, names, soft=.022):
    """Weights that let the nearest bones share each point."""
    points = np.asarray(points, float)
    depth = np.full((len(points), len(order)), np.inf)
    for name in names:
        _, head, tail, thickness = bones[name]
        head, way = np.array(head), np.array(tail) - np.array(head)
        t = np.clip((points - head) @ way / (way @ way), 0, 1)
        depth[:, order.index(name)] = np.linalg.norm(points - head - t[:, None] * way, axis=1) - thickness
    depth -= depth.min(1)[:, None]
    weights = np.exp(-depth / soft)
    return weights / weights.sum(1)[:, None]


def share(weights, taker, giver, how_much):
    """Lets one bone take over a share of what another carries, for each vertex."""
    taker, giver = order.index(taker), order.index(giver)
    taken = weights[:, giver] * np.clip(how_much, 0, 1)
    weights[:, taker] += taken
    weights[:, giver] -= taken
    return weights


def spread(weights, faces, rounds):
    """Evens weights out over the skin, so that nothing tears or folds sharply."""
    faces = np.array(faces)
    a = np.concatenate([faces[:, i] for i in range(4)] + [faces[:, (i + 1) % 4] for i in range(4)])
    b = np.concatenate([faces[:, (i + 1) % 4] for i in range(4)] + [faces[:, i] for i in range(4)])
    count = np.bincount(a, minlength=len(weights))[:, None]
    for _ in range(rounds):
        total = np.zeros_like(weights)
        np.add.at(total, a, weights[b])
        weights = weights * .4 + total / count * .6
    return weights


def raise_up():
    """The armature in its pose of rest: standing, arms half lifted."""
    data = bpy.data.armatures.new('Bones')
    rig = bpy.data.objects.new('Man', data)
    bpy.context.scene.collection.objects.link(rig)
    bpy.context.view_layer.objects.active = rig
    bpy.ops.object.mode_set(mode='EDIT')
    for name, (parent, head, tail, _) in bones.items():
        bone = data.edit_bones.new(name)
        bone.head, bone.tail = head, tail
        along = (bone.tail - bone.head).normalized()
        bone.align_roll(Vector((0, -1, 0)) if abs(along.y) < .7 else Vector((0, 0, 1)))
        if parent:
            bone.parent = data.edit_bones[parent]
    bpy.ops.object.mode_set(mode='OBJECT')
    return rig


def hang(mesh, model, rig):
    """Ties a mesh to the bones by the weights that its parts brought, the four greatest for each vertex."""
    o = bpy.data.objects.new(model.name, mesh)
    bpy.context.scene.collection.objects.link(o)
    o.parent = rig
    o.modifiers.new('Bones', 'ARMATURE').object = rig
    weights = np.concatenate(model.weights)
    least = np.sort(weights, axis=1)[:, -4][:, None]
    weights = np.where((weights >= least) & (weights > .01), weights, 0)
    weights /= weights.sum(1)[:, None]
    for i, name in enumerate(order):
        carried = np.nonzero(weights[:, i])[0]
        if len(carried):
            group = o.vertex_groups.new(name=name)
            for v in carried:
                group.add([int(v)], weights[v, i], 'REPLACE')
