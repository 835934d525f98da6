"""Soft shapes: balls and limbs that melt into each other, and the skin around them."""
import numpy as np


class Soft:
    """A field that is negative inside. Parts melt into what was added before over the width `melt`."""

    def __init__(self, melt=.05):
        self.melt, self.parts, self.corners = melt, [], []

    def egg(self, centre, radii, turn=None, melt=None):
        """An ellipsoid; `turn` is a 3 x 3 matrix whose columns are its axes."""
        centre, radii = np.array(centre, float), np.broadcast_to(np.array(radii, float), 3)
        axes = np.eye(3) if turn is None else np.array(turn)

        def distance(p):
            q = (p - centre) @ axes
            far, steep = np.linalg.norm(q / radii, axis=-1), np.linalg.norm(q / radii ** 2, axis=-1)
            return far * (far - 1) / np.maximum(steep, 1e-9)
        self.corners += [centre - radii.max(), centre + radii.max()]
        return self.part(distance, melt)

    def limb(self, points, radii, melt=None):
        """A round bar through points, thicker and thinner as the radii say."""
        points = [np.array(p, float) for p in points]
        for a, b, ra, rb in zip(points, points[1:], radii, radii[1:]):
            def distance(p, a=a, b=b, ra=ra, rb=rb):
                way = b - a
                t = np.clip((p - a) @ way / (way @ way), 0, 1)
                return np.linalg.norm(p - a - t[..., None] * way, axis=-1) - (ra + (rb - ra) * t)
            self.part(distance, melt)
            self.corners += [a - ra, a + ra, b - rb, b + rb]
        return self

    def part(self, distance, melt=None):
        self.parts.append((distance, self.melt if melt is None else melt))
        return self

    def __call__(self, points):
        field = None
        for distance, melt in self.parts:
            d = distance(points)
            if field is None:
                field = d
            else:
                h = np.maximum(melt - abs(field - d), 0) / max(melt, 1e-9)
                field = np.minimum(field, d) - h ** 3 * melt / 6
        return field

    def slope(self, points, e=1e-4):
        return np.stack([(self(points + e * a) - self(points - e * a)) / (2 * e) for a in np.eye(3)], -1)

    def skin(self, step, smooth=6):
        """Vertices and four-sided faces around the shape, about `step` wide and evenly spread."""
        low, high = np.min(self.corners, 0), np.max(self.corners, 0)
        axes = [np.arange(a - 2 * step, b + 3 * step, step) for a, b in zip(low, high)]
        grid = np.stack(np.meshgrid(*axes, indexing='ij'), -1)
        field = self(grid)
        inside = field < 0
        cells = np.full(np.array(inside.shape) - 1, -1)
        mixed = np.zeros(cells.shape, int)
        for x in (0, 1):
            for y in (0, 1):
                for z in (0, 1):
                    mixed += inside[x:x + cells.shape[0], y:y + cells.shape[1], z:z + cells.shape[2]]
        where = (mixed > 0) & (mixed < 8)
        cells[where] = np.arange(where.sum())
        total, count = np.zeros((where.sum(), 3)), np.zeros(where.sum())
        faces = []
        for axis in range(3):
            u, v = (axis + 1) % 3, (axis + 2) % 3
            ahead = np.take(inside, range(1, inside.shape[axis]), axis)
            here = np.take(inside, range(inside.shape[axis] - 1), axis)
            for flip, crossing in ((False, here & ~ahead), (True, ~here & ahead)):
                edge = np.argwhere(crossing)
                near, far = field[tuple(edge.T)], field[tuple((edge + np.eye(3, dtype=int)[axis]).T)]
                cuts = grid[tuple(edge.T)] + np.outer(near / (near - far) * step, np.eye(3)[axis])
                around = []
                for du, dv in ((1, 1), (0, 1), (0, 0), (1, 0)):
                    c = edge.copy()
                    c[:, u] -= du
                    c[:, v] -= dv
                    around.append(cells[tuple(c.T)])
                quads = np.stack(around, 1)
                for corner in quads.T:
                    np.add.at(total, corner, cuts)
                    np.add.at(count, corner, 1)
                faces.append(quads[:, ::-1] if flip else quads)
        faces = np.concatenate(faces)
        return self.settle(total / count[:, None], faces, smooth), faces.tolist()

    def settle(self, vertices, faces, rounds):
        """Spreads the vertices evenly and pulls them onto the surface."""
        a = np.concatenate([faces[:, i] for i in range(4)])
        b = np.concatenate([faces[:, (i + 1) % 4] for i in range(4)])
        for i in range(rounds + 3):
            slope = self.slope(vertices)
            steep = np.maximum((slope ** 2).sum(1), .2)[:, None]
            if i < rounds:
                total, count = np.zeros_like(vertices), np.zeros(len(vertices))
                np.add.at(total, a, vertices[b])
                np.add.at(count, a, 1)
                way = total / count[:, None] - vertices
                vertices = vertices + .5 * (way - (way * slope).sum(1)[:, None] * slope / steep)
            vertices = vertices - self(vertices)[:, None] * slope / steep
        return vertices
