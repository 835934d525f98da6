"""Draws finished .glb files under the light of a doll's house, to judge them by eye."""
import math

import bpy
import numpy as np
from mathutils import Vector

np.bool = bool  # Debian's importer still uses the name that its numpy dropped


def stage():
    bpy.ops.wm.read_factory_settings(use_empty=True)
    scene = bpy.context.scene
    world = scene.world = bpy.data.worlds.new('sky')
    world.use_nodes = True
    sky = world.node_tree.nodes['Background'].inputs
    sky[0].default_value, sky[1].default_value = (.48, .62, .79, 1), .6
    scene.render.engine = 'CYCLES'
    scene.cycles.use_denoising = False
    scene.cycles.max_bounces = 4
    scene.view_settings.view_transform = 'Filmic'
    scene.view_settings.look = 'Medium High Contrast'
    scene.view_settings.exposure = .35
    scene.render.resolution_x, scene.render.resolution_y = 480, 400
    return scene


def place(path, at=(0, 0, 0), turn=0):
    """Brings a file in, standing or hanging at a place."""
    before = set(bpy.data.objects)
    bpy.ops.import_scene.gltf(filepath=path)
    fresh = [o for o in bpy.data.objects if o not in before]
    for o in fresh:
        if o.parent is None:
            o.rotation_mode = 'XYZ'
            o.location, o.rotation_euler = Vector(at), (0, 0, math.radians(turn))
    return fresh


def light(at, size, energy, colour, target=(0, 0, 0)):
    lamp = bpy.data.lights.new('light', 'AREA')
    lamp.energy, lamp.size, lamp.color = energy, size, colour
    o = bpy.data.objects.new('light', lamp)
    o.location = at
    o.rotation_euler = (Vector(target) - Vector(at)).to_track_quat('-Z', 'Y').to_euler()
    bpy.context.scene.collection.objects.link(o)


def camera(at, target, lens=50):
    scene = bpy.context.scene
    data = bpy.data.cameras.new('camera')
    data.lens = lens
    scene.camera = bpy.data.objects.new('camera', data)
    scene.camera.location = at
    scene.camera.rotation_euler = (Vector(target) - Vector(at)).to_track_quat('-Z', 'Y').to_euler()
    scene.collection.objects.link(scene.camera)


def ground(z=0):
    bpy.ops.mesh.primitive_plane_add(size=60, location=(0, 0, z))
    material = bpy.data.materials.new('ground')
    material.use_nodes = True
    material.node_tree.nodes['Principled BSDF'].inputs['Base Color'].default_value = (.62, .45, .3, 1)
    bpy.context.object.data.materials.append(material)


def draw(path, samples=24):
    scene = bpy.context.scene
    scene.cycles.samples = samples
    scene.render.filepath = path
    bpy.ops.render.render(write_still=True)


def picture(paths, out, view=(.55, -1, .55), samples=12):
    """One picture that shows the models whole, side by side."""
    stage()
    meshes = [o for path in paths for o in place(path) if o.type == 'MESH']
    bpy.context.view_layer.update()
    corners = [o.matrix_world @ Vector(c) for o in meshes for c in o.bound_box]
    low, high = (Vector(f(c[i] for c in corners) for i in range(3)) for f in (min, max))
    middle, size = (low + high) / 2, (high - low).length
    ground(low.z)
    light(middle + Vector((.9, -1.4, 2.2)) * size, size * .9, 75 * size ** 2, (1, .88, .7), middle)
    camera(middle + Vector(view).normalized() * size * 1.8, middle, 55)
    draw(out, samples)
