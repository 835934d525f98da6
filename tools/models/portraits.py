"""Draws finished models into content/ui/things, for cards and tabs. Run through `make --portraits`."""
import os
import subprocess

import bpy
from mathutils import Vector

import look

PIXELS = 256
VIEW = Vector((.4, -1, .35)).normalized()
HINGED = {'wardrobe': ('wardrobe_door', (.675, -.36, 1.12)), 'teapot': ('teapot_lid', (0, .11, .11))}
UNSEEN = {'man', 'ring', 'pointer', *(part for part, _ in HINGED.values())}


def is_wanted(name):
    return name not in UNSEEN and os.path.dirname(name) in ('', 'fixtures', 'hats', 'parts')


def draw(name, models):
    scene = look.stage()
    objects = look.place(os.path.join(models, name + '.glb'))
    if name in HINGED:
        part, hinge = HINGED[name]
        objects += look.place(os.path.join(models, part + '.glb'), hinge)
    bpy.context.view_layer.update()

    turn = VIEW.to_track_quat('Z', 'Y')
    seen = [turn.inverted() @ (o.matrix_world @ v.co) for o in objects if o.type == 'MESH' for v in o.data.vertices]
    low, high = (Vector(f(p[i] for p in seen) for i in range(3)) for f in (min, max))
    middle = turn @ ((low + high) / 2)
    look.camera(middle + VIEW * 10, middle)
    scene.camera.data.type, scene.camera.data.ortho_scale = 'ORTHO', 1.06 * max((high - low).xy)
    look.light(middle + Vector((-8, -14, 18)), 8, 3800, (1, .94, .84), middle)

    scene.world.node_tree.nodes['Background'].inputs[0].default_value = (1, .97, 1, 1)
    scene.view_settings.view_transform, scene.view_settings.look, scene.view_settings.exposure = 'Standard', 'None', 0
    scene.cycles.max_bounces = 1
    scene.render.film_transparent = True
    scene.render.resolution_x = scene.render.resolution_y = PIXELS
    file = os.path.join(models, '..', 'ui', 'things', os.path.basename(name) + '.png')
    look.draw(file, samples=20)
    subprocess.run(['pngquant', '--force', '--strip', '--nofs', '--output', file, file], check=True)
