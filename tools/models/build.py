"""Makes the asked models, or all. Run through `make`."""
import os
import sys
import time

import bpy

here = os.path.dirname(os.path.abspath(__file__))
sys.path.insert(0, here)
sys.dont_write_bytecode = True

import furniture  # noqa: E402,F401
import kit  # noqa: E402
import look  # noqa: E402
import man  # noqa: E402,F401
import props  # noqa: E402,F401
import room  # noqa: E402,F401

target = os.path.join(here, '..', '..', 'content', 'models')


def export(path):
    bpy.ops.export_scene.gltf(
        filepath=path, export_format='GLB', export_texcoords=True, export_normals=True, export_colors=True,
        export_apply=False, export_yup=True, export_animations=True, export_optimize_animation_size=True,
        export_nla_strips=True, export_force_sampling=False, export_def_bones=False)


def build(name):
    began = time.time()
    bpy.ops.wm.read_factory_settings(use_empty=True)
    model = kit.Model(name)
    finish = kit.makers[name](model) or (lambda mesh: bpy.context.scene.collection.objects.link(bpy.data.objects.new(name, mesh)))
    mesh = model.mesh()
    finish(mesh)
    path = os.path.join(target, name + '.glb')
    export(path)
    mesh.calc_loop_triangles()
    print(f'{name:12} {os.path.getsize(path) / 1000:7.1f} kB {len(mesh.loop_triangles):6} triangles {time.time() - began:5.1f} s', flush=True)
    return path


words = sys.argv[sys.argv.index('--') + 1:]
pictures = words[1] if words[:1] == ['--look'] else None
names = words[2:] if pictures else words
unknown = set(names) - set(kit.makers)
if unknown:
    sys.exit(f'No such model: {", ".join(sorted(unknown))}. There are: {", ".join(kit.makers)}')
os.makedirs(target, exist_ok=True)
for name in names or kit.makers:
    path = build(name)
    if pictures:
        look.picture([path], os.path.join(pictures, name + '.png'))
