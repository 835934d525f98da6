"""What models are built from: rounded shapes, paints, soft shades, and the way into a .glb file.

Metres; x to the right, y away from the viewer, z up. Fronts look along -y, which becomes +z in glTF.
"""
import math
import posixpath
import random
import zlib

import bpy
import numpy as np
from mathutils import Euler, Matrix, Vector

import textures
from shading import shades

RED, YELLOW, GREEN, BLUE, TEAL = 'd8543f', 'e9a23b', '6b8f4e', '5b86b8', '4f7f86'
CREAM, WALNUT, OAK, INK = 'f4ead6', '8a5232', 'b9794a', '54444c'
PLUM, PINK, SKIN, BRASS, NIGHT = '8a4a94', 'eba3a6', 'f0b592', 'e2ac45', '2f3468'

MOST_PAINTS = 4

makers = {}


def model(make):
    """Marks a function that fills a Model; its name is the file's name."""
    makers[make.__name__] = make
    return make


def models_in(folder='', on_floor=True):
    """The same for the models of a folder. What doesn't stand on the floor gets no shade from below."""
    def mark(make, name=None):
        def made(m):
            m.on_floor = on_floor
            return make(m)
        makers[posixpath.join(folder, name or make.__name__)] = made
        return make
    return mark


loose = models_in(on_floor=False)


def linear(colour):
    """The light that a colour "rrggbb", given as seen on screen, stands for."""
    parts = [int(colour[i:i + 2], 16) / 255 for i in (0, 2, 4)]
    return np.array([c / 12.92 if c <= .04045 else ((c + .055) / 1.055) ** 2.4 for c in parts])


class Paint:
    """A surface: becomes one material, shared by all parts that have an equal one."""

    def __init__(self, name, colour, roughness, glow=0, texture=None, metallic=0, tile=None):
        self.key = (name, colour, roughness, glow, texture, metallic)
        self.name, self.colour, self.glow, self.texture, self.tile = name, colour, glow, texture, tile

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
def printed(pattern, tile, colour='ffffff', glow=0): return Paint(pattern.title(), colour, .85, glow, pattern, tile=tile)


def turned(x=0, y=0, z=0):
    """A rotation by degrees."""
    return Euler([math.radians(a) for a in (x, y, z)]).to_matrix().to_4x4()


def moved(x, y, z):
    return Matrix.Translation((x, y, z))


def scaled(*factors):
    return Matrix.Diagonal((*np.broadcast_to(factors, 3), 1))


FRONT = turned(x=90)  # Lets what comes from the lathe look at the viewer.


def circle(count, radius=1, first=0):
    """Evenly spread: degrees, x and y."""
    angles = [first + 360 * i / count for i in range(count)]
    return [(a, radius * math.cos(math.radians(a)), radius * math.sin(math.radians(a))) for a in angles]


def star_outline(outer, inner, points=5):
    return [(x * r, y * r) for (_, x, y), r in zip(circle(2 * points, first=90), [outer, inner] * points)]


class Model:
    """Collects parts into one mesh whose vertex colours carry tints and soft shades."""

    def __init__(self, name):
        self.name = name
        self.vertices, self.tints, self.faces, self.paints, self.uvs = [], [], [], [], []
        self.on_floor = self.is_stiff = self.throws_shadow = self.is_shaded = True
        self.surroundings = []
        self.random = random.Random(zlib.crc32(name.encode()))

    def add(self, vertices, faces, paint, at=(0, 0, 0), turn=None, tint=None, grain=None, uvs=None):
        """Adds a part. `tint` is a colour that multiplies the paint, or one such for each vertex; a fourth number
        says how much of a glow round the edges shows on it;
        `grain` is the axis of the wood, or along which a print runs over all edges; `uvs` gives texture coordinates for each vertex, or one pair for all."""
        vertices = np.asarray(vertices, float)
        start = len(self.vertices)
        if uvs is not None:
            uvs = np.broadcast_to(uvs, (len(vertices), 2))
            self.uvs += [[uvs[i] for i in face] for face in faces]
        elif paint.tile and grain is not None:
            size = np.ptp(vertices, axis=0)
            across = max((a for a in range(3) if a != grain), key=lambda a: size[a])
            self.uvs += [vertices[face][:, (across, grain)] / paint.tile for face in faces]
        elif paint.tile:
            self.uvs += [projected(vertices[face]) / paint.tile for face in faces]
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
        tint = np.asarray(tint, float)
        if tint.shape[-1] == 3:
            tint = np.concatenate([tint, np.ones((*tint.shape[:-1], 1))], -1)
        self.tints += list(np.broadcast_to(tint, (len(vertices), 4)))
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
        scale = scaled(*np.broadcast_to(radius, 3))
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

    def drum(self, radius, height, paint, at=(0, 0, 0), turn=None, sides=16, round=.015, steps=1, **more):
        """A cylinder that stands on `at`."""
        self.turnery([(0, 0), (radius, 0), (radius, height), (0, height)], paint, at, turn, sides, round, steps, **more)

    def hoop(self, radius, thick, paint, at=(0, 0, 0), turn=None, sides=20, around=6, **more):
        """A torus that lies flat."""
        profile = [(radius + x, z) for _, x, z in circle(around, thick, -180)]
        self.turnery(profile + profile[:1], paint, at, turn, sides, 0, **more)

    def biscuit(self, outline, thick, paint, at=(0, 0, 0), turn=None, round=.015, **more):
        """A flat shape with soft edges, as from a cutter. The outline goes anticlockwise and is all seen from the origin."""
        edge = np.array(outline, float)
        inner = edge * (1 - round / np.linalg.norm(edge, axis=1))[:, None]
        levels = (inner, -thick / 2), (edge, round - thick / 2), (edge, thick / 2 - round), (inner, thick / 2)
        vertices = [(x, y, z) for ring, z in levels for x, y in ring] + [(0, 0, -thick / 2), (0, 0, thick / 2)]
        n, faces = len(edge), []
        for i in range(n):
            j = (i + 1) % n
            faces += [[k + i, k + j, k + n + j, k + n + i] for k in (0, n, 2 * n)] + [[4 * n, j, i], [4 * n + 1, 3 * n + i, 3 * n + j]]
        self.add(vertices, faces, paint, at, turn, **more)

    def sheet(self, across, up, paint, at=(0, 0, 0), turn=None, skip=lambda x, z: False, **more):
        """An upright grid that is seen only from the front; `skip` leaves out cells by their middles."""
        n = len(across)
        faces = [[j * n + i, j * n + i + 1, j * n + n + i + 1, j * n + n + i] for j in range(len(up) - 1) for i in range(n - 1)
                 if not skip((across[i] + across[i + 1]) / 2, (up[j] + up[j + 1]) / 2)]
        self.add([(x, 0, z) for z in up for x in across], faces, paint, at, turn, **more)

    def include(self, make, place=Matrix()):
        """Adds all that another model's function makes."""
        other = Model(make.__name__)
        make(other)
        self.faces += [[len(self.vertices) + i for i in face] for face in other.faces]
        self.vertices += [place @ v for v in other.vertices]
        self.tints += other.tints
        self.paints += other.paints
        self.uvs += other.uvs

    def fit(self, width, height, depth, stands=False):
        """Stretches all to a size, around the origin or standing on it."""
        points = np.array(self.vertices)
        low, high = points.min(0), points.max(0)
        points = (points - (low + high) / 2) * (width, depth, height) / (high - low) + (0, 0, height / 2 * stands)
        self.vertices = [Vector(p) for p in points]

    def mesh(self):
        """The finished mesh: smooth, shaded, with its materials, without what nobody sees."""
        return self.to_mesh(self.name, *self.finish())

    def meshes(self):
        """The same as one mesh for each paint, so that the game can paint each anew."""
        self.merge_small_paints()
        normals, shade = self.finish()
        whole, meshes = list(zip(self.faces, self.paints, self.uvs)), []
        for paint in self.paints_by_area():
            own = [each for each in whole if each[1].key == paint.key]
            used = sorted({v for face, _, _ in own for v in face})
            index = {v: i for i, v in enumerate(used)}
            part = Model(self.name)
            part.vertices, part.tints = [self.vertices[v] for v in used], [self.tints[v] for v in used]
            part.faces = [[index[v] for v in face] for face, _, _ in own]
            part.paints, part.uvs = [paint] * len(own), [uvs for _, _, uvs in own]
            meshes.append(part.to_mesh(f'{paint.name} {paint.colour}', normals[used], shade[used]))
        return meshes

    def paints_by_area(self):
        points, areas, paints = np.array(self.vertices), {}, {}
        for face, paint in zip(self.faces, self.paints):
            p = points[face]
            paints[paint.key] = paint
            areas[paint.key] = areas.get(paint.key, 0) + np.linalg.norm(np.cross(p[2] - p[0], p[-1] - p[1]))
        return [paints[key] for key in sorted(areas, key=areas.get, reverse=True)]

    def merge_small_paints(self):
        """Each paint is a draw call: the smallest plain ones become tints of one white paint."""
        paints = self.paints_by_area()
        if len(paints) <= MOST_PAINTS:
            return
        plain = [paint for paint in paints if not paint.texture and not paint.glow]
        merged = {paint.key for paint in plain[max(MOST_PAINTS - 1 - (len(paints) - len(plain)), 0):]}
        white, tinted = satin('ffffff'), set()
        for i, (face, paint) in enumerate(zip(self.faces, self.paints)):
            if paint.key in merged:
                for v in set(face) - tinted:
                    self.tints[v] = self.tints[v] * [*linear(paint.colour), 1]
                tinted.update(face)
                self.paints[i] = white

    def finish(self):
        """Drops what nobody sees, and gives the normal and the shade of each vertex."""
        normals = self.normals()
        if not self.is_shaded:
            return normals, np.ones(len(normals))
        shade, hidden = shades(self, normals)
        if not self.is_stiff:
            shade = 1 - (1 - shade) * .6  # What bends takes its shades along to where they don't belong.
        self.drop(hidden)
        return normals, shade

    def to_mesh(self, name, normals, shade):
        mesh = bpy.data.meshes.new(name)
        mesh.from_pydata(self.vertices, [], self.faces)
        paints = list({paint.key: paint for paint in self.paints}.values())
        slots = {paint.key: i for i, paint in enumerate(paints)}
        for paint in paints:
            mesh.materials.append(paint.material())
        mesh.polygons.foreach_set('material_index', [slots[paint.key] for paint in self.paints])
        mesh.polygons.foreach_set('use_smooth', [True] * len(self.faces))
        if any(paint.texture for paint in paints):
            mesh.uv_layers.new(name='UVMap').data.foreach_set('uv', np.array([c for face in self.uvs for c in face], 'f').ravel())
        colours = np.array(self.tints, 'f')
        colours[:, :3] *= shade[:, None]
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


def projected(corners):
    """A face as seen along the axis that it looks along most."""
    side = int(np.argmax(abs(np.cross(corners[2] - corners[0], corners[-1] - corners[1]))))
    return np.delete(corners, side, axis=1)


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
