"""What models are built from: rounded shapes, paints, soft shades, and the way into a .glb file.

Metres; x to the right, y away from the viewer, z up. Fronts look along -y, which becomes +z in glTF.
"""
import math
import random
import zlib

import bpy
import numpy as np
from mathutils import Euler, Matrix, Vector
from mathutils.bvhtree import BVHTree

import textures

RED, YELLOW, GREEN, BLUE, TEAL = 'd8543f', 'e9a23b', '6b8f4e', '5b86b8', '4f7f86'
CREAM, WALNUT, OAK, INK = 'f4ead6', '8a5232', 'b9794a', '54444c'

makers = {}


def model(make):
    """Marks a function that fills a Model; its name is the file's name."""
    makers[make.__name__] = make
    return make


def linear(colour):
    """The light that a colour "rrggbb", given as seen on screen, stands for."""
    parts = [int(colour[i:i + 2], 16) / 255 for i in (0, 2, 4)]
    return np.array([c / 12.92 if c <= .04045 else ((c + .055) / 1.055) ** 2.4 for c in parts])


class Paint:
    """A surface: becomes one material, shared by all parts that have an equal one."""

    def __init__(self, name, colour, roughness, glow=0, texture=None, metallic=0):
        self.key = (name, colour, roughness, glow, texture, metallic)
        self.texture = texture

    def material(self):
        name, colour, roughness, glow, texture, metallic = self.key
        title = f'{name} {colour}'
        if title in bpy.data.materials:
            return bpy.data.materials[title]
        material = bpy.data.materials.new(title)
        material.use_nodes = True
        material.use_backface_culling = True
        nodes, links = material.node_tree.nodes, material.node_tree.links
        shader = nodes['Principled BSDF']
        rgba = [*linear(colour), 1]
        shader.inputs['Base Color'].default_value = rgba
        shader.inputs['Roughness'].default_value = roughness
        shader.inputs['Metallic'].default_value = metallic
        if glow:
            shader.inputs['Emission'].default_value = [c * glow for c in rgba[:3]] + [1]
        if texture:
            picture = nodes.new('ShaderNodeTexImage')
            picture.image = textures.load(texture)
            multiply = nodes.new('ShaderNodeMix')
            multiply.data_type, multiply.blend_type = 'RGBA', 'MULTIPLY'
            multiply.inputs[0].default_value = 1
            multiply.inputs[7].default_value = rgba
            links.new(picture.outputs['Color'], multiply.inputs[6])
            links.new(multiply.outputs[2], shader.inputs['Base Color'])
        return material


def cloth(colour): return Paint('Cloth', colour, .95)
def wood(colour=WALNUT): return Paint('Wood', colour, .45, texture='grain')
def satin(colour): return Paint('Satin', colour, .5)
def shiny(colour): return Paint('Shiny', colour, .25)
def glowing(colour, strength=1): return Paint('Glow', colour, .8, glow=strength)


def turned(x=0, y=0, z=0):
    """A rotation by degrees."""
    return Euler([math.radians(a) for a in (x, y, z)]).to_matrix().to_4x4()


def moved(x, y, z):
    return Matrix.Translation((x, y, z))


class Model:
    """Collects parts into one mesh whose vertex colours carry tints and soft shades."""

    def __init__(self, name):
        self.name = name
        self.vertices, self.tints, self.faces, self.paints, self.uvs = [], [], [], [], []
        self.on_floor = self.is_stiff = True
        self.surroundings = []
        self.random = random.Random(zlib.crc32(name.encode()))

    def add(self, vertices, faces, paint, at=(0, 0, 0), turn=None, tint=None, grain=None, uvs=None):
        """Adds a part. `tint` is a colour that multiplies the paint, or one such for each vertex;
        `grain` is the axis of the wood; `uvs` gives texture coordinates for each vertex, or one pair for all."""
        vertices = np.asarray(vertices, float)
        start = len(self.vertices)
        if uvs is not None:
            uvs = np.broadcast_to(uvs, (len(vertices), 2))
            self.uvs += [[uvs[i] for i in face] for face in faces]
        elif paint.texture:
            self.uvs += self.grain(vertices, faces, grain)
        else:
            self.uvs += [[(0, 0)] * len(face) for face in faces]
        matrix = Matrix.Translation(at) @ (turn or Matrix())
        self.vertices += [matrix @ Vector(v) for v in vertices]
        if tint is None:
            tint = np.ones(3)
        elif isinstance(tint, str):
            tint = linear(tint)
        self.tints += list(np.broadcast_to(tint, (len(vertices), 3)))
        self.faces += [[start + i for i in face] for face in faces]
        self.paints += [paint] * len(faces)

    def grain(self, vertices, faces, axis):
        """Texture coordinates that let the wood's fibres run along an axis, the longest by default."""
        size = np.ptp(vertices, axis=0)
        along = int(np.argmax(size)) if axis is None else axis
        shift = np.array([self.random.random(), self.random.random()])
        uvs = []
        for face in faces:
            p = vertices[face]
            normal = abs(np.cross(p[2] - p[0], p[-1] - p[1]))
            side = int(np.argmax(normal))
            across = [a for a in range(3) if a not in (side, along)][0]
            up = along if side != along else [a for a in range(3) if a not in (side, across)][0]
            uvs.append([tuple(shift + (v[across] * 1.6, v[up] * .45)) for v in p])
        return uvs

    def box(self, size, paint, at=(0, 0, 0), round=.03, turn=None, steps=2, cell=.3, puff=0, **more):
        """A box with rounded edges; `cell` is the greatest length of a face, `puff` fills it like a cushion."""
        half = np.array(size) / 2
        round = min(round, *(half * .999))
        inner = half - round
        grid = []
        for h in inner:
            cuts = max(1, math.ceil(2 * h / cell))
            arc = [math.tan(math.pi / 4 * i / steps) for i in range(1, steps + 1)]
            grid.append([(-h, -a) for a in reversed(arc)] + [(-h + 2 * h * i / cuts, 0) for i in range(cuts + 1)] + [(h, a) for a in arc])
        index, vertices, faces = {}, [], []

        def corner(where):
            if where not in index:
                index[where] = len(vertices)
                picked = [grid[a][where[a]] for a in range(3)]
                bend = np.array([p[1] for p in picked])
                bend /= np.linalg.norm(bend)
                vertices.append(np.array([p[0] for p in picked]) + bend * round)
            return index[where]

        for axis in range(3):
            u, v = (axis + 1) % 3, (axis + 2) % 3
            for end in (0, len(grid[axis]) - 1):
                for i in range(len(grid[u]) - 1):
                    for j in range(len(grid[v]) - 1):
                        ring = []
                        for du, dv in ((0, 0), (1, 0), (1, 1), (0, 1)):
                            where = [0, 0, 0]
                            where[axis], where[u], where[v] = end, i + du, j + dv
                            ring.append(corner(tuple(where)))
                        faces.append(ring if end else ring[::-1])
        vertices = np.array(vertices)
        if puff:
            thin = int(np.argmin(half))
            flat = [a for a in range(3) if a != thin]
            fill = np.prod([np.cos(np.clip(vertices[:, a] / half[a], -1, 1) * math.pi / 2) ** .6 for a in flat], axis=0)
            vertices[:, thin] += np.sign(vertices[:, thin]) * fill * puff
        self.add(vertices, faces, paint, at, turn, **more)

    def turnery(self, profile, paint, at=(0, 0, 0), turn=None, sides=24, round=.01, steps=2, **more):
        """A thing from the lathe: `profile` lists (radius, height) up its outside, then inward over its top; corners are rounded."""
        points = fillet(profile, round, steps)
        vertices, rings, faces = [], [], []
        for radius, height in points:
            if radius < 1e-6:
                rings.append([len(vertices)] * sides)
                vertices.append((0, 0, height))
                continue
            rings.append([len(vertices) + i for i in range(sides)])
            vertices += [(radius * math.cos(a), radius * math.sin(a), height) for a in np.arange(sides) * 2 * math.pi / sides]
        for low, high in zip(rings, rings[1:]):
            for i in range(sides):
                j = (i + 1) % sides
                face = list(dict.fromkeys([low[i], low[j], high[j], high[i]]))
                if len(face) > 2:
                    faces.append(face)
        self.add(vertices, faces, paint, at, turn, **more)

    def ball(self, radius, paint, at=(0, 0, 0), turn=None, sides=20, part=(0, 1), **more):
        """A ball, or an egg when `radius` has three numbers; `part` cuts a slice out of it, from 0 below to 1 above."""
        rings = max(1, round(sides / 2 * (part[1] - part[0])))
        angles = [math.pi * (part[0] + (part[1] - part[0]) * i / rings) for i in range(rings + 1)]
        sphere = [(math.sin(a), -math.cos(a)) for a in angles]
        scale = Matrix.Diagonal((*np.broadcast_to(radius, 3), 1))
        self.turnery(sphere, paint, at, (turn or Matrix()) @ scale, sides, 0, **more)

    def tube(self, points, radius, paint, at=(0, 0, 0), turn=None, sides=10, smooth=4, **more):
        """A round bar along a smooth way through `points`, with one radius or one for each point, closed at its ends."""
        way, radii = curve(points, np.broadcast_to(radius, len(points)), smooth)
        vertices, faces = sweep(way, radii, sides)
        self.add(vertices, faces, paint, at, turn, **more)

    def blob(self, shape, paint, step, at=(0, 0, 0), turn=None, **more):
        """The skin of a soft shape (see soft.py)."""
        vertices, faces = shape.skin(step)
        self.add(vertices, faces, paint, at, turn, **more)

    def mesh(self):
        """The finished mesh: smooth, shaded, with its materials, without what nobody sees."""
        normals = self.normals()
        shade, hidden = shades(self, normals)
        if not self.is_stiff:
            shade = 1 - (1 - shade) * .6  # What bends takes its shades along to where they don't belong.
        self.drop(hidden)
        mesh = bpy.data.meshes.new(self.name)
        mesh.from_pydata(self.vertices, [], self.faces)
        paints = list({paint.key: paint for paint in self.paints}.values())
        slots = {paint.key: i for i, paint in enumerate(paints)}
        for paint in paints:
            mesh.materials.append(paint.material())
        mesh.polygons.foreach_set('material_index', [slots[paint.key] for paint in self.paints])
        mesh.polygons.foreach_set('use_smooth', [True] * len(self.faces))
        if any(paint.texture for paint in paints):
            mesh.uv_layers.new(name='UVMap').data.foreach_set('uv', np.array([c for face in self.uvs for c in face], 'f').ravel())
        colours = np.ones((len(self.vertices), 4), 'f')
        colours[:, :3] = np.array(self.tints) * shade[:, None]
        mesh.color_attributes.new('Color', 'BYTE_COLOR', 'POINT')
        mesh.color_attributes['Color'].data.foreach_set('color', colours.ravel())
        mesh.use_auto_smooth = True
        mesh.normals_split_custom_set_from_vertices(normals)
        return mesh

    def normals(self):
        """A normal for each vertex; large faces count more, so that flat sides look flat up to their rounded edges."""
        points = np.array(self.vertices)
        normals = np.zeros_like(points)
        for face in self.faces:
            p = points[face]
            normals[face] += np.cross(p[2] - p[0], p[-1] - p[1])
        return normals / np.maximum(np.linalg.norm(normals, axis=1), 1e-12)[:, None]

    def drop(self, hidden):
        kept = [i for i, unseen in enumerate(hidden) if not unseen]
        self.faces, self.paints, self.uvs = ([values[i] for i in kept] for values in (self.faces, self.paints, self.uvs))


def shades(model, normals):
    """How much of the sky each vertex sees, 0 to 1, and which faces nobody sees.

    Vertices buried in other parts take the shade of their neighbours.
    """
    points = np.array(model.vertices)
    tree = BVHTree.FromPolygons([*model.vertices, *(v for vertices, _ in model.surroundings for v in vertices)], surround(model))
    reach = min(1.2, max(.15, .6 * np.ptp(points, axis=0).max()))
    seen, inner = np.array([sky(tree, p, n, reach, model.on_floor) for p, n in zip(points, normals)]).T

    def unseen(face):
        if not all(inner[v] > .9 for v in face):
            return False
        p = points[face]
        return sky(tree, p.mean(0), normals[face].mean(0), reach, False)[1] > .9
    hidden = [model.is_stiff and unseen(face) for face in model.faces]
    return unbury(seen, inner > .35, model.faces), hidden


def dome(rays):
    """Directions over a half sphere, more of them near its top."""
    turn = np.arange(rays) * math.pi * (3 - math.sqrt(5))
    height = np.sqrt(1 - (np.arange(rays) + .5) / rays)
    flat = np.sqrt(1 - height ** 2)
    return np.stack([np.cos(turn) * flat, np.sin(turn) * flat, height], 1)


DOME = dome(64)


def sky(tree, point, normal, reach, on_floor):
    """What a point sees of the sky, and for which share of its view it looks at surfaces from behind."""
    side = np.cross(normal, (1, 0, 0) if abs(normal[0]) < .7 else (0, 1, 0))
    side /= max(np.linalg.norm(side), 1e-9)
    origin = Vector(point + normal * .002)
    hidden, behind = 0, 0
    for way in DOME @ np.array([side, np.cross(normal, side), normal]):
        way = Vector(way)
        _, facing, _, distance = tree.ray_cast(origin, way, reach)
        if facing is not None and facing.dot(way) > 0:
            behind += 1
            continue
        if on_floor and way.z < -.01:
            floor = max(origin.z, 0) / -way.z
            distance = floor if distance is None else min(distance, floor)
        if distance is not None and distance < reach:
            hidden += (1 - distance / reach) ** .7
    return max(.2, 1 - .85 * hidden / max(len(DOME) - behind, 1)), behind / len(DOME)


def surround(model):
    """The model's faces, and those of what stands around it."""
    faces, start = list(model.faces), len(model.vertices)
    for vertices, others in model.surroundings:
        faces += [[start + i for i in face] for face in others]
        start += len(vertices)
    return faces


def unbury(seen, buried, faces):
    """Lets shades flow from the open vertices to the buried ones."""
    edges = np.array([(a, b) for face in faces for a, b in zip(face, [*face[1:], face[0]])])
    known = ~buried
    seen = np.where(known, seen, 0)
    for _ in range(12):
        total, count = np.zeros(len(seen)), np.zeros(len(seen))
        for a, b in (edges.T, edges.T[::-1]):
            np.add.at(total, a, seen[b] * known[b])
            np.add.at(count, a, known[b])
        fresh = ~known & (count > 0)
        if not fresh.any():
            break
        seen[fresh] = total[fresh] / count[fresh]
        known = known | fresh
    return np.where(known, seen, .5)


def fillet(profile, radius, steps):
    """Rounds the corners of a line in the plane."""
    points = [np.array(p, float) for p in profile]
    if not radius:
        return points
    result = [points[0]]
    for before, corner, after in zip(points, points[1:], points[2:]):
        a, b = before - corner, after - corner
        la, lb = np.linalg.norm(a), np.linalg.norm(b)
        cut = min(radius, la * .49, lb * .49)
        bend = math.acos(np.clip(np.dot(a, b) / (la * lb), -1, 1))
        if bend > math.radians(165):
            result.append(corner)
            continue
        a, b = corner + a / la * cut, corner + b / lb * cut
        for i in range(steps + 1):
            t = i / steps
            result.append(a * (1 - t) ** 2 + corner * 2 * t * (1 - t) + b * t * t)
    return [*result, points[-1]]


def curve(points, radii, smooth):
    """More points on the smooth way through the given ones, and their radii."""
    points = np.column_stack([np.array(points, float), radii])
    ends = [2 * points[0] - points[1], *points, 2 * points[-1] - points[-2]]
    way = []
    for a, b, c, d in zip(ends, ends[1:], ends[2:], ends[3:]):
        for t in np.arange(smooth) / smooth:
            way.append(.5 * (2 * b + (c - a) * t + (2 * a - 5 * b + 4 * c - d) * t ** 2 + (3 * b - a - 3 * c + d) * t ** 3))
    way = np.array([*way, points[-1]])
    return way[:, :3], way[:, 3]


def sweep(way, radii, sides, bulge=1):
    """A closed tube whose ends bulge, round or flat; its frame turns as little as it can."""
    tangents = np.gradient(way, axis=0)
    tangents /= np.linalg.norm(tangents, axis=1)[:, None]
    side = np.cross(tangents[0], (0, 0, 1) if abs(tangents[0][2]) < .9 else (1, 0, 0))
    first, last = tangents[0] * radii[0] * bulge, tangents[-1] * radii[-1] * bulge
    vertices, rings = [way[0] - first], []
    stations = [(way[0] - first * .7, radii[0] * .7, tangents[0]), *zip(way, radii, tangents), (way[-1] + last * .7, radii[-1] * .7, tangents[-1])]
    for point, radius, tangent in stations:
        side = side - tangent * np.dot(side, tangent)
        side /= np.linalg.norm(side)
        up = np.cross(tangent, side)
        rings.append(range(len(vertices), len(vertices) + sides))
        vertices += [point + (side * math.cos(a) + up * math.sin(a)) * radius for a in np.arange(sides) * 2 * math.pi / sides]
    vertices.append(way[-1] + last)
    faces = [[0, rings[0][(i + 1) % sides], rings[0][i]] for i in range(sides)]
    for low, high in zip(rings, rings[1:]):
        faces += [[low[i], low[(i + 1) % sides], high[(i + 1) % sides], high[i]] for i in range(sides)]
    faces += [[len(vertices) - 1, rings[-1][i], rings[-1][(i + 1) % sides]] for i in range(sides)]
    return vertices, faces
