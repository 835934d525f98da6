"""Ambient occlusion, baked into the vertices."""
import math

import numpy as np
from mathutils import Vector
from mathutils.bvhtree import BVHTree


def shades(model, normals):
    """How much of the sky each vertex sees, 0 to 1, and which faces nobody sees.

    Vertices buried in other parts take the shade of their neighbours.
    """
    points = np.array(model.vertices)
    tree = BVHTree.FromPolygons([*model.vertices, *(v for vertices, _ in model.surroundings for v in vertices)], surround(model))
    reach = min(1.2, max(.15, .6 * np.ptp(points, axis=0).max()))
    seen, inner = np.array([sky(tree, p, n, reach, model.on_floor) for p, n in zip(points, normals)]).T

    def is_lost(point, normal, behind):
        return behind > .9 or is_enclosed(tree, point + normal * .002)
    lost = [model.is_stiff and is_lost(*vertex) for vertex in zip(points, normals, inner)]

    def unseen(face):
        if not all(lost[v] for v in face):
            return False
        # A crack between two cushions may show no more than a strip of it.
        for share in strewn(points[face]):
            point, normal = share @ points[face], share @ normals[face]
            if not is_enclosed(tree, point + normal * .002) and sky(tree, point, normal, reach, False)[1] <= .9:
                return False
        return True
    hidden = [unseen(face) for face in model.faces]
    return unbury(seen, inner > .35, model.faces), hidden


def strewn(corners, apart=.02):
    """Points all over a face, each by the shares that its corners have in it."""
    count = len(corners)
    middle, own = np.full(count, 1 / count), np.eye(count)
    yield middle
    rings = math.ceil(max(np.linalg.norm(corners - corners.mean(0), axis=1)) / apart)
    for i, edge in enumerate(corners - np.roll(corners, -1, 0)):
        steps = math.ceil(np.linalg.norm(edge) / apart)
        for ring in range(1, rings):
            for step in range(steps):
                rim = own[i] + (own[(i + 1) % count] - own[i]) * step / steps
                yield middle + (rim - middle) * ring / rings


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


CORNERS = [Vector((x, y + .1, z + .2)).normalized() for x in (-1, 1) for y in (-1, 1) for z in (-1, 1)]


def is_enclosed(tree, point):
    """Whether a point lies within something: whichever way one leaves, one comes out of more surfaces than one goes into."""
    def depth(way):
        at, inside = Vector(point), 0
        while True:
            at, facing, _, _ = tree.ray_cast(at, way)
            if at is None:
                return inside
            inside += 1 if facing.dot(way) > 0 else -1
            at = at + way * 1e-5
    return all(depth(way) > 0 for way in CORNERS)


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
