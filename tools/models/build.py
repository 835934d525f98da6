"""Makes the asked models, or all. Run through `make`."""
import fnmatch
import os
import sys
import time

import bpy

here = os.path.dirname(os.path.abspath(__file__))
sys.path.insert(0, here)
sys.dont_write_bytecode = True

import dreams  # noqa: E402,F401
import home  # noqa: E402,F401
import house  # noqa: E402,F401
import kit  # noqa: E402
import look  # noqa: E402
import man  # noqa: E402,F401
import markers  # noqa: E402,F401
import parts  # noqa: E402,F401
import portraits  # noqa: E402
import props  # noqa: E402,F401

target = os.path.join(here, '..', '..', 'content', 'models')


def export(path):
    bpy.ops.export_scene.gltf(
        filepath=path, export_format='GLB', export_texcoords=True, export_normals=True, export_colors=True,
        export_apply=False, export_extras=True, export_yup=True, export_animations=True, export_optimize_animation_size=True,
        export_nla_strips=True, export_force_sampling=False, export_def_bones=False)


def stand_up(model):
    """One root, and below it an object for each paint."""
    root = bpy.data.objects.new(os.path.basename(model.name), None)
    bpy.context.scene.collection.objects.link(root)
    for mesh in model.meshes():
        part = bpy.data.objects.new(mesh.name, mesh)
        part.parent = root
        if not model.throws_shadow:
            part['throwsNoShadow'] = 1
        bpy.context.scene.collection.objects.link(part)


def build(name):
    began = time.time()
    bpy.ops.wm.read_factory_settings(use_empty=True)
    model = kit.Model(name)
    finish = kit.makers[name](model)
    if finish:
        finish(model.mesh())
    else:
        stand_up(model)
    path = os.path.join(target, name + '.glb')
    os.makedirs(os.path.dirname(path), exist_ok=True)
    export(path)
    triangles = sum(len(face) - 2 for face in model.faces)
    print(f'{name:28} {os.path.getsize(path) / 1000:7.1f} kB {triangles:6} triangles {time.time() - began:5.1f} s', flush=True)
    return path


words = sys.argv[sys.argv.index('--') + 1:]
pictures = words[1] if words[:1] == ['--look'] else None
wants_portraits = words[:1] == ['--portraits']
patterns = words[2 if pictures else 1 if wants_portraits else 0:] or ['*']
unknown = [pattern for pattern in patterns if not fnmatch.filter(kit.makers, pattern)]
if unknown:
    sys.exit(f'No such model: {", ".join(unknown)}. There are: {", ".join(kit.makers)}')
for name in dict.fromkeys(name for pattern in patterns for name in fnmatch.filter(kit.makers, pattern)):
    if wants_portraits:
        if not os.path.exists(os.path.join(target, name + '.glb')):
            sys.exit(f'{name} has not been made yet: run tools/models/make {name} first.')
        if portraits.is_wanted(name):
            portraits.draw(name, target)
        continue
    path = build(name)
    if pictures:
        look.picture([path], os.path.join(pictures, name + '.png'))
