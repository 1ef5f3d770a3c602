"""One car: its skin, what is cut into it, and the parts that follow it.

Car axes, in game metres: x to the nose, y to the left, z up, ground at z = 0, origin under the hull's centre.
"""
import multiprocessing
import bpy
import numpy as np
import aero
import cabin
import fittings
import wheels
from grain import THREADS
from materials import palette
from solids import curve, cut, polygonise, skin, smax

JOBS = []               # what the worker processes mesh; they inherit it


def mesh_job(i):
    f, lo, hi, h, even, attrs = JOBS[i]
    V, Q, N = polygonise(f, lo, hi, h, even)
    at = {k: np.asarray(g(V[:, 0], np.abs(V[:, 1]), V[:, 2]), np.float32) for k, g in attrs.items()}
    return i, (V.astype(np.float32), Q.astype(np.int32), N.astype(np.float32), at)


class Car:
    """Builds one car from its table and collects the objects under one empty, `root`."""

    def __init__(self, spec, h=0.014):
        self.s, self.h, self.jobs, self.meshes = spec, h, [], []
        self.root = bpy.data.objects.new("car", None)
        bpy.context.scene.collection.objects.link(self.root)
        self.mats = palette(spec)
        self.shape()

    # -- meshes: add() notes the solids, finish() meshes them side by side
    def add(self, name, f, lo, hi, mat, even=True, h=None, attrs=None, parent=None):
        attrs = dict(attrs or {})
        if mat in ("paint", "glass"):               # masks that a part lacks
            for k, v in (("deep", 0), ("accent", 1), ("carbon", 1), ("seal", 1)):
                attrs.setdefault(k, lambda x, y, z, v=v: np.full_like(x, v))
        self.jobs.append((f, lo, hi, h or self.h, even, attrs))
        me = bpy.data.meshes.new(name)
        me.materials.append(self.mats[mat])
        o = bpy.data.objects.new(name, me)
        bpy.context.scene.collection.objects.link(o)
        o.parent = parent or self.root
        self.meshes.append(me)
        return o

    def finish(self):
        JOBS[:] = self.jobs
        order = sorted(range(len(JOBS)), key=lambda i: -np.prod(np.subtract(JOBS[i][2], JOBS[i][1])) / JOBS[i][3]**2)
        with multiprocessing.get_context("fork").Pool(THREADS) as pool:
            for i, (V, Q, N, attrs) in pool.imap_unordered(mesh_job, order, 1):
                me = self.meshes[i]
                me.vertices.add(len(V))
                me.vertices.foreach_set("co", V.ravel())
                me.loops.add(4 * len(Q))
                me.loops.foreach_set("vertex_index", Q.ravel())
                me.polygons.add(len(Q))
                me.polygons.foreach_set("loop_start", np.arange(0, 4 * len(Q), 4, dtype=np.int32))
                me.polygons.foreach_set("loop_total", np.full(len(Q), 4, np.int32))
                me.polygons.foreach_set("use_smooth", np.ones(len(Q), bool))
                me.update()
                me.use_auto_smooth = True
                me.normals_split_custom_set_from_vertices(N)
                for k, v in attrs.items():
                    me.attributes.new(k, "FLOAT", "POINT").data.foreach_set("value", v)
            pool.close()
            pool.join()

    # -- fields
    def shape(self):
        s = self.s
        L, W = s["length"] / 2, s["width"] / 2
        lo, hi = (-L - 0.2, 0), (L + 0.2, W + 0.2)
        self.lo, self.hi = (-L - 0.15, 0, 0.02), (L + 0.15, W + 0.12, s["height"] + 0.15)
        self.top = skin(s["top"], lo, hi, soft=s.get("soft", 0), radius=s.get("crease", 0.03))
        self.side = skin(s["side"], (lo[0], 0), (hi[0], s["height"] + 0.2), soft=s.get("soft", 0), radius=s.get("crease", 0.03))
        self.ends = [curve(s[k]) for k in ("nose_plan", "nose_lean", "tail_plan", "tail_lean")]
        self.roof, self.cabin = curve(s["roof"]), curve(s["cabin"])
        self.floor = s.get("floor", 0.2)

    def skin0(self, x, y, z):
        """The body without any cut."""
        nose, nl, tail, tl = self.ends
        r = self.s.get("edge", 0.09)
        f = smax((z - self.top(x, y)) * 0.85, y - self.side(x, z) + self.s.get("inset", 0.03), r)
        f = smax(f, (x - nose(y) + nl(z)) * 0.9, r)
        f = smax(f, (-x + tail(y) + tl(z)) * 0.95, r * 0.7)
        return smax(f, self.floor - z, 0.05)

    def arches(self, f, x, y, z, grow=0.0):
        """Cut the wheel wells."""
        for w in self.s["wheels"]:
            q = np.hypot(x - w["x"], z - w["r"]) - w["r"] - w.get("gap", 0.06) - grow
            f = cut(f, smax(q, w["y"] - w["w"] / 2 - 0.05 - y, 0.05), 0.015)
        return f

    def shell(self, x, y, z):
        """The cabin without windows."""
        s = self.s
        t = z - self.roof(x) + s.get("crown", 0.10) * y * y
        q = y - self.cabin(x) + s.get("tumble", 0.42) * (z - s.get("belt_ref", 1.1))
        f = smax(smax(t * 0.85, q * 0.9, s.get("cabin_edge", 0.14)), s.get("belt", 0.9) - z, 0.04)
        return np.maximum(f, np.maximum(x - s["roof"][0][0], s["roof"][-1][0] - x))

    def details(self, f0, f, x, y, z):
        """Carvings of the table, in order."""
        for d in self.s["details"]:
            if d[0] == "carve":
                f = smax(f, -smax(d[1](x, y, z), -(f0 + d[2]), 0.02), 0.015)
            elif d[0] == "gap":
                f = smax(f, -smax(np.abs(d[1](x, y, z)) - 0.015, -(f0 + 0.035)), 0.010)
        return f

    def body(self, x, y, z):
        """The body with all its cuts."""
        f0 = self.skin0(x, y, z)
        f = self.arches(self.details(f0, f0, x, y, z), x, y, z)
        a, b, c = self.s["cockpit"]                 # hollow under the glass
        return cut(f, smax(smax(self.shell(x, y, z) + 0.05, c - z), np.maximum(x - b, a - x)), 0.03)

    def outer(self, x, y, z):
        """Body and cabin together: the skin that plates and slats follow."""
        return np.minimum(self.skin0(x, y, z), self.shell(x, y, z))

    def mask(self, kind):
        """Field of all regions of one kind: accent, carbon or window."""
        rs = [d[1] for d in self.s["details"] if d[0] == kind]

        def g(x, y, z):
            out = np.ones_like(x)
            for r in rs:
                out = np.minimum(out, r(x, y, z))
            return out
        return g

    # -- parts
    def build(self):
        s = self.s
        win, masks = self.mask("window"), {k: self.mask(k) for k in ("accent", "carbon")}
        self.add("body", self.body, self.lo, self.hi, "paint", attrs={"deep": self.skin0, **masks})

        def canopy(x, y, z):
            f = self.shell(x, y, z)
            return self.details(f, f, x, y, z)
        self.add("cabin", canopy, (self.lo[0], 0, 0.7), (2.8, 1.8, s["height"] + 0.1), "glass",
                 attrs={"glass": lambda x, y, z: win(x, y, z) + 0.02, "seal": lambda x, y, z: win(x, y, z) - 0.03,
                        "deep": lambda x, y, z: np.where(win(x, y, z) < 0.04, 0, self.shell(x, y, z)), **masks})
        self.plates()
        fittings.build(self)
        cabin.build(self)
        wheels.build(self)
        aero.build(self)
        self.finish()
        return self.root

    def plates(self):
        """Sheets that follow the skin: trims, lamps, badges, slats."""
        groups = {}
        for d in self.s["details"]:
            if d[0] in ("plate", "slats"):
                groups.setdefault((d[0], d[1]), []).append(d[2:])
        for (kind, mat), items in groups.items():
            def f(x, y, z, kind=kind, items=items):
                f0, out = self.outer(x, y, z), np.ones_like(x)
                for it in items:
                    if kind == "slats":             # region, depth, pitch, axis (0 x, 1 y, 2 z), slant
                        r, depth, pitch, ax, slant = it
                        p = (x, y, z)[ax] + slant * f0
                        w = np.abs((p / pitch) % 1 - 0.5) * pitch - pitch * 0.2
                        g = smax(smax(smax(f0 + 0.012, -(f0 + depth)), r(x, y, z) - 0.01), w * 0.8, 0.01)
                    else:                           # region, top, bottom (over the skin)
                        r, hi, lo = it
                        g = smax(smax(f0 - hi, r(x, y, z), 0.012), lo - f0)
                    out = np.minimum(out, g)
                return self.arches(out, x, y, z)
            self.add(kind + "_" + mat, f, self.lo, self.hi, mat)


def outline(root):
    """All vertices in car axes."""
    out = []
    bpy.context.view_layer.update()
    for o in root.children_recursive:
        if o.type == "MESH":
            v = np.empty(3 * len(o.data.vertices), np.float32)
            o.data.vertices.foreach_get("co", v)
            m = np.array(o.matrix_world)
            out.append(v.reshape(-1, 3)[::7] @ m[:3, :3].T + m[:3, 3])
    return np.concatenate(out)
