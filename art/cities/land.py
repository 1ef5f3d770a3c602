"""A circuit in its landscape: terrain, road, trees and buildings, as Blender meshes.

World axes: x east, y north, z up, in the circuit record's metres. Every material fades
into the haze with distance, so that pictures have depth without a fog volume.
"""
import json
import math
import os
import sys

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path.append(os.path.join(HERE, "..", "cats"))
import bpy                                                              # noqa: E402
import numpy as np                                                      # noqa: E402
from catlib import F, lerp, mesh, noise, rgb, sstep, unit               # noqa: E402,F401

RECORDS = os.path.join(HERE, "..", "..", "content", "circuits")
ROAD = 6.5              # half-width of the asphalt as painted


class Land:
    """The ground of one circuit. `look` is a row of cities.CITIES."""

    def __init__(self, look):
        self.k = look
        d = json.load(open(os.path.join(RECORDS, look["circuit"], "line.json")))
        c = np.array([(p["z"], -p["x"]) for p in d["control"]], float)  # record: x south, z east
        step = np.linalg.norm(np.roll(c, -1, 0) - c, axis=1)
        s = np.concatenate([[0], np.cumsum(step)])
        u = np.linspace(0, s[-1], 601)[:-1]
        wrap = np.vstack([c, c[:1]])
        self.line = np.stack([np.interp(u, s, wrap[:, i]) for i in (0, 1)], 1)
        for _ in range(3):
            self.line = (np.roll(self.line, 1, 0) + 2 * self.line + np.roll(self.line, -1, 0)) / 4
        e = np.array(d["elev"] + d["elev"][:1], float) * look.get("steep", 1.0)
        self.level = np.interp(u / s[-1] * (len(e) - 1), np.arange(len(e)), e)
        self.hills = look.get("hills", lambda p: np.zeros(len(p)))
        self.mats = {}

    def near(self, p):
        """Distance to the road and the road's height there, for points (N, 2)."""
        dist, level = np.empty(len(p)), np.empty(len(p))
        for i in range(0, len(p), 20000):
            q = ((p[i:i + 20000, None] - self.line[None]) ** 2).sum(-1)
            w = 1 / (q + 40) ** 2
            dist[i:i + 20000] = np.sqrt(q.min(1))
            level[i:i + 20000] = (w * self.level).sum(1) / w.sum(1)
        return dist, level

    def height(self, p):
        p = np.asarray(p, float).reshape(-1, 2)
        dist, level = self.near(p)
        far = sstep(12, 90, dist)
        return level + self.hills(p) * far, dist

    # materials
    def mat(self, name, color=None, rough=0.8, metal=0.0, glow=None, power=1.0):
        """Named material; without a colour it takes the mesh's own."""
        if name in self.mats:
            return self.mats[name]
        m = self.mats[name] = bpy.data.materials.new(name)
        m.use_nodes = True
        t = m.node_tree
        new, link = t.nodes.new, t.links.new
        b = t.nodes["Principled BSDF"]
        b.inputs["Roughness"].default_value, b.inputs["Metallic"].default_value = rough, metal
        b.inputs["Specular"].default_value = 0.15
        if color is None:
            a = new("ShaderNodeAttribute")
            a.attribute_name = "tint"
            link(a.outputs["Color"], b.inputs["Base Color"])
        else:
            b.inputs["Base Color"].default_value = (*color, 1)
        if glow is not None:
            b.inputs["Emission"].default_value, b.inputs["Emission Strength"].default_value = (*glow, 1), power
        m.cycles.sample_as_light = False
        cam, f, ex, inv, mix, e = (new(x) for x in ("ShaderNodeCameraData", "ShaderNodeMath", "ShaderNodeMath", "ShaderNodeMath", "ShaderNodeMixShader", "ShaderNodeEmission"))
        f.operation, ex.operation, inv.operation = "DIVIDE", "EXPONENT", "SUBTRACT"
        f.inputs[1].default_value = -self.k["clear"]
        inv.inputs[0].default_value = 1
        e.inputs[0].default_value = (*rgb(self.k["haze"]), 1)
        e.inputs[1].default_value = self.k.get("haze_power", 0.8)
        link(cam.outputs["View Distance"], f.inputs[0])
        link(f.outputs[0], ex.inputs[0])
        link(ex.outputs[0], inv.inputs[1])
        link(inv.outputs[0], mix.inputs[0])
        link(b.outputs[0], mix.inputs[1])
        link(e.outputs[0], mix.inputs[2])
        link(mix.outputs[0], t.nodes["Material Output"].inputs[0])
        return m

    # ground
    def ground(self, paint, size=3600, middle=None, cells=560):
        """Terrain, denser near the circuit; paint(p, z, dist) gives its colours."""
        mid = self.line.mean(0) if middle is None else np.array(middle, float)
        t = np.linspace(-1, 1, cells)
        t = np.sign(t) * (0.14 * np.abs(t) + 0.86 * np.abs(t) ** 4) * size
        x, y = np.meshgrid(mid[0] + t, mid[1] + t, indexing="ij")
        p = np.stack([x.ravel(), y.ravel()], 1)
        z, dist = self.height(p)
        z = z - 0.5 * sstep(ROAD + 5, ROAD + 1, dist)
        i = np.arange(cells * cells).reshape(cells, cells)
        q = np.stack([i[:-1, :-1], i[1:, :-1], i[1:, 1:], i[:-1, 1:]], -1).reshape(-1, 4)
        v = np.column_stack([p, z])
        return mesh("ground", v, q, self.mat("ground"), None, lambda _: np.clip(paint(p, z, dist), 0, 1))

    def strip(self, name, a, b, lift, mat, part=None):
        """Ribbon along the road between two offsets to the left; part: share of the lap (from, to)."""
        L = self.line
        tan = unit(np.roll(L, -1, 0) - np.roll(L, 1, 0)).astype(float)
        side = np.stack([-tan[:, 1], tan[:, 0]], 1)
        n = len(L)
        pick = np.arange(n + 1) if part is None else np.arange(int(part[0] * n), int(part[1] * n) + 1)
        pick = pick % n
        v = np.concatenate([np.column_stack([L[pick] + side[pick] * o, self.level[pick] + lift]) for o in (a, b)])
        m = len(pick)
        i = np.arange(m - 1)
        return mesh(name, v, np.stack([i, i + 1, i + 1 + m, i + m], 1), mat)

    def road(self):
        """Asphalt with white edges, kerbs in the corners and a start line."""
        L = self.line
        tan = unit(np.roll(L, -1, 0) - np.roll(L, 1, 0))
        turn = np.abs(np.cross(np.roll(tan, 4, 0), np.roll(tan, -4, 0)))
        self.strip("asphalt", -ROAD, ROAD, 0.10, self.mat("asphalt", rgb("#3B3A42"), 0.75, glow=rgb("#B8B4C8"), power=self.k.get("asphalt_glow", 0)))
        white = self.mat("white", (0.75, 0.74, 0.72), 0.6)
        for s in (-1, 1):
            self.strip("edge", s * (ROAD - 0.3), s * (ROAD - 0.9), 0.16, white)
        kerb = [self.mat("kerb0", rgb(self.k.get("kerb", "#D02020")), 0.6), white]
        bend = np.where(turn > 0.16)[0]
        for s in (-1, 1):
            for c in (0, 1):
                for i in bend[bend % 4 // 2 == c]:
                    self.strip("kerb", s * (ROAD - 0.2), s * (ROAD + 1.8), 0.2, kerb[c], (i / len(L) + 1e-6, (i + 1) / len(L) + 1e-6))
        self.strip("start", -ROAD, ROAD, 0.2, white, (1e-6, 2 / len(L)))

    # things
    def trees(self, where, count, seed=1, kind="round", size=(4, 8), colors=("#2E4A1E", "#4C6A2A"), keep=14):
        """Scatter trees where(p) allows; kind: round, fir, cypress or palm."""
        rng = np.random.default_rng(seed)
        lo, hi = self.line.min(0) - 500, self.line.max(0) + 500
        p = rng.uniform(lo, hi, (count * 4, 2))
        z, dist = self.height(p)
        ok = np.where((dist > keep) & where(p, z, dist))[0][:count]
        p, z, n = p[ok], z[ok], len(ok)
        a = np.arange(7) * 2 * np.pi / 7
        rows = dict(round=[(.35, .0), (.62, .22), (.66, .45), (.50, .72), (.22, .95), (.02, 1.02)],
                    fir=[(.34, .06), (.30, .12), (.22, .40), (.13, .70), (.05, .92), (.005, 1.1)],
                    cypress=[(.08, .0), (.15, .15), (.16, .45), (.12, .75), (.05, .98), (.005, 1.1)],
                    palm=[(.03, .0), (.03, .70), (.42, .66), (.34, .80), (.12, .92), (.01, .95)])[kind]
        ring = np.array([[(r * math.cos(t + .3 * j), r * math.sin(t + .3 * j), h) for t in a] for j, (r, h) in enumerate(rows)]).reshape(-1, 3)
        h = rng.uniform(*size, n)
        v = ring[None] * h[:, None, None] * rng.uniform(0.85, 1.2, (n, 1, 1))
        v = v * (1 + 0.11 * rng.normal(size=(n, len(ring), 1)) * np.array([1, 1, .3])) + np.column_stack([p, z - 0.3])[:, None]
        j, m = len(rows), 7
        i = np.arange(j * m).reshape(j, m)
        q = np.stack([i[:-1], np.roll(i[:-1], -1, 1), np.roll(i[1:], -1, 1), i[1:]], -1).reshape(-1, 4)
        q = (q[None] + len(ring) * np.arange(n)[:, None, None]).reshape(-1, 4)
        c = np.array([rgb(x) for x in colors])[rng.integers(0, len(colors), n)] * rng.uniform(0.7, 1.25, (n, 1))
        tint = (c[:, None] * lerp(0.45, 1.2, ring[:, 2] / 1.1)[None, :, None]).reshape(-1, 3)
        return mesh("trees", v.reshape(-1, 3), q, self.mat("leaves"), None, lambda _: np.clip(tint, 0, 1))

    def boxes(self, name, at, size, turn=0.0, mat=None, sink=1.0, z=None):
        """Boxes at (N, 2) with sizes (N, 3), turned in radians, standing on the ground."""
        at, size = np.atleast_2d(np.array(at, float)), np.atleast_2d(np.array(size, float))
        n = len(at)
        base = self.height(at)[0] - sink if z is None else np.broadcast_to(z, (n,))
        t = np.broadcast_to(turn, (n,))[:, None]
        k = np.array([(x, y, h) for x in (-.5, .5) for y in (-.5, .5) for h in (0, 1)])
        q = k[None] * size[:, None]
        x, y = q[..., 0] * np.cos(t) - q[..., 1] * np.sin(t), q[..., 0] * np.sin(t) + q[..., 1] * np.cos(t)
        v = np.stack([x + at[:, :1], y + at[:, 1:], q[..., 2] + base[:, None]], -1)
        f = np.array([(0, 1, 3, 2), (4, 6, 7, 5), (0, 4, 5, 1), (2, 3, 7, 6), (0, 2, 6, 4), (1, 5, 7, 3)])
        return mesh(name, v.reshape(-1, 3), (f[None] + 8 * np.arange(n)[:, None, None]).reshape(-1, 4), mat, smooth=False)

    def along(self, u, off):
        """Point beside the road at lap share u, `off` metres to the left, and the road's heading."""
        n = len(self.line)
        i = int(u * n) % n
        t = unit(self.line[(i + 2) % n] - self.line[i - 2]).astype(float)
        return self.line[i] + off * np.array([-t[1], t[0]]), math.atan2(t[1], t[0])

    def stand(self, u, off, length, rows=7, color="#8A8F9C"):
        """Stepped grandstand with a roof and a crowd, facing the road."""
        at, a = self.along(u, off)
        s = 1 if off > 0 else -1
        side = s * np.array([-math.sin(a), math.cos(a)])
        m = self.mat("stand" + color, rgb(color), 0.7)
        z = float(self.height([at])[0][0])
        for i in range(rows):
            self.boxes("row", at + side * 1.7 * i, (length, 1.8, 2.0 + 1.3 * i), a, m)
        self.boxes("roof", at + side * 1.7 * (rows - 3), (length * 1.02, 1.7 * rows, 0.5), a, self.mat("roof", (0.7, 0.7, 0.72), 0.5), z=z + 1.3 * rows + 5)
        rng = np.random.default_rng(int(u * 1000))
        n = int(length * rows * 0.8)
        i = rng.integers(0, rows, n)
        p = at + side * (1.7 * i + 0.2)[:, None] + np.array([math.cos(a), math.sin(a)]) * rng.uniform(-.48, .48, n)[:, None] * length
        fans = [self.mat("fan%d" % k, rgb(c), 0.8) for k, c in enumerate(("#E0483A", "#F2C14E", "#E8E6E0", "#3C6FB4"))]
        for k, f in enumerate(fans):
            w = np.where(np.arange(n) % 4 == k)[0]
            self.boxes("fans", p[w], np.tile((0.7, 0.7, 0.9), (len(w), 1)), a, f, z=z + 0.9 + 1.3 * i[w])

    def tube(self, name, lines, radius, mat, sides=6):
        """Round bars along polylines of equal length (N, K, 3)."""
        c = np.asarray(lines, float)
        if c.ndim == 2:
            c = c[None]
        t = unit(np.gradient(c, axis=1)).astype(float)
        a = np.cross(t, (0.31, 0.17, 0.93))
        a /= np.linalg.norm(a, axis=-1, keepdims=True)
        b = np.cross(t, a)
        w = np.arange(sides) * 2 * np.pi / sides
        v = c[:, :, None] + radius * (a[:, :, None] * np.cos(w)[:, None] + b[:, :, None] * np.sin(w)[:, None])
        n, k = c.shape[:2]
        i = np.arange(n * k * sides).reshape(n, k, sides)
        q = np.stack([i[:, :-1], np.roll(i[:, :-1], -1, 2), np.roll(i[:, 1:], -1, 2), i[:, 1:]], -1).reshape(-1, 4)
        return mesh(name, v.reshape(-1, 3), q, mat)

    def water(self, level, color="#123040", rough=0.08, size=6000):
        """A sheet of water under everything that lies lower."""
        m = self.mat("water", rgb(color), rough)
        t = m.node_tree
        n, b = t.nodes.new("ShaderNodeTexNoise"), t.nodes.new("ShaderNodeBump")
        n.inputs["Scale"].default_value, n.inputs["Detail"].default_value = 0.12, 4
        co = t.nodes.new("ShaderNodeNewGeometry")
        t.links.new(co.outputs["Position"], n.inputs["Vector"])
        b.inputs["Distance"].default_value, b.inputs["Strength"].default_value = 1.2, 0.25
        t.links.new(n.outputs["Fac"], b.inputs["Height"])
        p = t.nodes["Principled BSDF"]
        p.inputs["Specular"].default_value = 0.9
        t.links.new(b.outputs[0], p.inputs["Normal"])
        v = np.array([(-size, -size, level), (size, -size, level), (size, size, level), (-size, size, level)], float)
        return mesh("water", v, [(0, 1, 2, 3)], m)

    def ridge(self, toward, far, height, color, snow=None, wide=70, seed=1, base=-10, rough=1.0):
        """Mountains on the horizon: toward (compass degrees), `far` metres away."""
        n, k = 500, 24
        a = np.radians(90 - toward + np.linspace(wide, -wide, n))
        mid = self.line.mean(0)
        u = np.linspace(0, 1, k)
        P = np.stack([np.cos(a), np.sin(a), 0 * a], -1)
        crest = 0.62 + 0.38 * noise(P, 9 * rough, seed, 5)
        fold = noise(P[:, None] * (1 + 0.5 * u[None, :, None] ** 1.5), 30 * rough, seed + 1, 4)
        z = base + height * np.clip(crest, 0.12, 2)[:, None] * (u + 0.10 * fold * u * (1.05 - u) * 4)
        r = far * (1 + 0.35 * u[None] + 0.02 * fold)
        v = np.stack([mid[0] + np.cos(a)[:, None] * r, mid[1] + np.sin(a)[:, None] * r, z], -1).reshape(-1, 3)
        i = np.arange(n * k).reshape(n, k)
        q = np.stack([i[:-1, :-1], i[1:, :-1], i[1:, 1:], i[:-1, 1:]], -1).reshape(-1, 4)
        c = np.broadcast_to(rgb(color), (n * k, 3)) * (1 + 0.25 * fold.reshape(-1, 1))
        if snow:
            c = lerp(c, np.array([0.85, 0.86, 0.92]), sstep(snow - 0.08, snow + 0.08, (z + 0.10 * height * fold).reshape(-1) / height)[:, None])
        return mesh("ridge", v, q, self.mat("ground"), None, lambda _: np.clip(c, 0, 1))
