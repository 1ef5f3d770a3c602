"""Parametric cat drivers for Blender 3.4 (Cycles, CPU).

Everything is made by program: no model, picture or font is loaded.

How it works
  shapes   solid parts are signed distance fields on a numpy grid, turned into
           a mesh by surface nets (`solid`); smooth unions give organic forms
  fur      explicit strands computed with numpy (`strands`) and handed to Cycles
           as real hair curves, so groom, colour and length are plain functions
  parts    head, outfit and props are built apart and hang on two empties
           ("body" and "head"), so any part can be swapped, moved or animated

Head space: the head is about 2 units wide around the origin, +Z up, the face
looks along -Y, and +X is the right side of the picture.
"""
import math
import os
import shutil
import sys
import tempfile

import bpy
import numpy as np
from mathutils import Vector, kdtree

sys.path.append(os.path.join(os.path.dirname(os.path.abspath(__file__)), "..", "cars"))
from grain import smooth         # noqa: E402

# Small maths
F = np.float32


def lerp(a, b, t):
    return a + (b - a) * t


def sstep(a, b, x):
    t = np.clip((x - a) / (b - a), 0, 1)
    return t * t * (3 - 2 * t)


def unit(v):
    v = np.asarray(v, F)
    return v / np.maximum(np.linalg.norm(v, axis=-1, keepdims=True), 1e-9)


def basis(forward, up=(0, 0, 1)):
    """Columns: across, up, forward."""
    f = unit(np.array(forward, F))
    a = unit(np.cross(np.array(up, F), f))
    return a, np.cross(f, a), f


def rgb(hexa):
    """'#RRGGBB' to linear RGB."""
    c = np.array([int(hexa[i:i + 2], 16) / 255 for i in (1, 3, 5)])
    return np.where(c <= 0.04045, c / 12.92, ((c + 0.055) / 1.055) ** 2.4)


def coat(hexa, s=1.12):
    """A fur colour, a little richer, so that it holds under white light."""
    c = rgb(hexa)
    return np.clip(lerp(c @ np.array([0.21, 0.72, 0.07]), c, s), 0.002, 1)


def noise(p, scale, seed=0, octaves=2):
    """Cheap smooth noise in about -1..1 for points (..., 3)."""
    r = np.random.default_rng(seed)
    out, amp = 0, 1.0
    for _ in range(octaves):
        for _ in range(3):
            d = unit(r.normal(size=3)) * scale
            e = unit(r.normal(size=3)) * scale * 0.7
            out = out + amp / 3 * np.sin(p @ d + r.uniform(0, 6.3) + 1.5 * np.sin(p @ e + r.uniform(0, 6.3)))
        scale, amp = scale * 2.1, amp * 0.5
    return out


def smooth_line(pts, n):
    """Catmull-Rom through the points."""
    p = np.array(pts, F)
    p = np.concatenate([2 * p[:1] - p[1:2], p, 2 * p[-1:] - p[-2:-1]])
    u = np.linspace(0, len(p) - 3 - 1e-4, n)
    i = u.astype(int)
    t = (u - i)[:, None]
    a, b, c, d = p[i], p[i + 1], p[i + 2], p[i + 3]
    return (0.5 * (2 * b + (c - a) * t + (2 * a - 5 * b + 4 * c - d) * t ** 2 + (3 * b - a - 3 * c + d) * t ** 3)).astype(F)


# Signed distance fields: functions of points P (..., 3)
def ellipsoid(P, c, r):
    q = P - np.asarray(c, F)
    r = np.asarray(r, F)
    k0 = np.linalg.norm(q / r, axis=-1)
    k1 = np.linalg.norm(q / (r * r), axis=-1)
    return k0 * (k0 - 1) / np.maximum(k1, 1e-6)


def capsule(P, a, b, ra, rb=None):
    a, b = np.asarray(a, F), np.asarray(b, F)
    ab = b - a
    t = np.clip(((P - a) @ ab) / (ab @ ab), 0, 1)
    rad = ra if rb is None else ra + (rb - ra) * t
    return np.linalg.norm(P - a - t[..., None] * ab, axis=-1) - rad


def chain_sdf(P, pts, r):
    """Distance to a tube along a polyline; r is one radius or one per point."""
    r = np.broadcast_to(r, (len(pts),))
    d = None
    for i in range(len(pts) - 1):
        e = capsule(P, pts[i], pts[i + 1], r[i], r[i + 1])
        d = e if d is None else np.minimum(d, e)
    return d


def limb(P, chain, radii):
    return np.minimum.reduce([capsule(P, a, b, r, q) for a, b, r, q in zip(chain, chain[1:], radii, radii[1:])])


def smin(a, b, k):
    h = np.maximum(k - np.abs(a - b), 0) / k
    return np.minimum(a, b) - h * h * k * 0.25


def smax(a, b, k):
    return -smin(-a, -b, k)


# Meshes
DETAIL = 1.0        # 1 = final; larger is coarser and faster


def surface_nets(f, lo, h):
    """Quads of the zero level of a grid of values."""
    ins = f < 0
    n = np.array(f.shape)
    corners = [(i, j, k) for i in (0, 1) for j in (0, 1) for k in (0, 1)]
    cut = lambda a, o: a[o[0]:n[0] - 1 + o[0], o[1]:n[1] - 1 + o[1], o[2]:n[2] - 1 + o[2]]
    s = sum(cut(ins, o).astype(np.int8) for o in corners)
    cells = np.argwhere((s > 0) & (s < 8))
    ids = np.full(n - 1, -1, np.int32)
    ids[tuple(cells.T)] = np.arange(len(cells))
    val = {o: f[tuple((cells + o).T)] for o in corners}
    acc, cnt = np.zeros((len(cells), 3), F), np.zeros(len(cells), F)
    for a in corners:
        for ax in range(3):
            if a[ax]:
                continue
            b = tuple(1 if i == ax else a[i] for i in range(3))
            m = (val[a] < 0) != (val[b] < 0)
            t = np.where(m, val[a] / np.where(m, val[a] - val[b], 1), 0)
            p = np.broadcast_to(np.array(a, F), (len(cells), 3)).copy()
            p[:, ax] = t
            acc += p * m[:, None]
            cnt += m
    verts = (cells + acc / cnt[:, None]) * h + lo
    quads = []
    for ax in range(3):
        u, v = (ax + 1) % 3, (ax + 2) % 3
        a = [slice(None)] * 3
        b = [slice(None)] * 3
        a[ax], b[ax] = slice(0, -1), slice(1, None)
        e = np.argwhere(ins[tuple(a)] != ins[tuple(b)])
        e = e[(e[:, u] > 0) & (e[:, v] > 0) & (e[:, u] < n[u] - 1) & (e[:, v] < n[v] - 1)]
        up = ins[tuple(e.T)]
        q = []
        for du, dv in ((1, 1), (0, 1), (0, 0), (1, 0)):
            c = e.copy()
            c[:, u] -= du
            c[:, v] -= dv
            q.append(ids[tuple(c.T)])
        q = np.stack(q, 1)
        quads.append(np.where(up[:, None], q, q[:, ::-1]))
    return verts.astype(F), np.concatenate(quads)


def solid(name, field, lo, hi, h=0.016, mat=None, parent=None, color=None):
    """Mesh object of a field inside the box lo..hi with cells of size h."""
    h = h * DETAIL
    lo, hi = np.array(lo, F), np.array(hi, F)
    ax = [np.arange(lo[i], hi[i] + h, h, dtype=F) for i in range(3)]
    f = np.empty([len(a) for a in ax], F)
    step = max(1, int(4e5 / (len(ax[1]) * len(ax[2]))))
    for i in range(0, len(ax[0]), step):      # slabs keep the memory small
        P = np.stack(np.meshgrid(ax[0][i:i + step], ax[1], ax[2], indexing="ij"), -1)
        f[i:i + step] = field(P)
    v, q = surface_nets(f, lo, F(h))
    return mesh(name, v, q, mat, parent, color)


def mesh(name, v, q, mat=None, parent=None, color=None, smooth=True):
    me = bpy.data.meshes.new(name)
    q = np.asarray(q, np.int32)
    me.vertices.add(len(v))
    me.vertices.foreach_set("co", np.asarray(v, F).ravel())
    me.loops.add(q.size)
    me.loops.foreach_set("vertex_index", q.ravel())
    me.polygons.add(len(q))
    me.polygons.foreach_set("loop_start", np.arange(0, q.size, q.shape[1], dtype=np.int32))
    me.polygons.foreach_set("loop_total", np.full(len(q), q.shape[1], np.int32))
    me.polygons.foreach_set("use_smooth", np.full(len(q), smooth))
    me.update(calc_edges=True)
    if color is not None:
        a = me.attributes.new("tint", "FLOAT_COLOR", "POINT")
        a.data.foreach_set("color", rgba(color(np.asarray(v, F))).ravel())
    ob = bpy.data.objects.new(name, me)
    bpy.context.scene.collection.objects.link(ob)
    if mat:
        me.materials.append(mat)
    if parent:
        ob.parent = parent
    return ob


def rgba(c):
    return np.concatenate([c, np.ones((*c.shape[:-1], 1))], -1).astype(F)


def mesh_data(ob):
    me = ob.data
    v = np.empty(len(me.vertices) * 3, F)
    me.vertices.foreach_get("co", v)
    nrm = np.empty_like(v)
    me.vertices.foreach_get("normal", nrm)
    q = np.empty(len(me.loops), np.int32)
    me.loops.foreach_get("vertex_index", q)
    return v.reshape(-1, 3), nrm.reshape(-1, 3), q.reshape(-1, 4)


def sphere(name, c, r, mat, parent, n=48):
    th, ph = np.meshgrid(np.linspace(0, 2 * math.pi, n, endpoint=False), np.linspace(0, math.pi, n // 2 + 1), indexing="ij")
    v = np.stack([np.sin(ph) * np.cos(th), np.cos(ph), np.sin(ph) * np.sin(th)], -1) * r
    i = np.arange(v.shape[0] * v.shape[1]).reshape(v.shape[:2])
    j = np.roll(i, -1, 0)
    q = np.stack([i[:, :-1], i[:, 1:], j[:, 1:], j[:, :-1]], -1).reshape(-1, 4)
    ob = mesh(name, v.reshape(-1, 3), q, mat, parent)
    ob.location = c
    return ob


def empty(name, loc=(0, 0, 0), parent=None):
    e = bpy.data.objects.new(name, None)
    e.location = loc
    e.parent = parent
    bpy.context.scene.collection.objects.link(e)
    return e


# Materials
GOLD = (1.0, 0.68, 0.27)


def material(name, color=(0.8, 0.8, 0.8), rough=0.5, metal=0.0, tint=False, glow=None, glow_power=1.0, bump=None, **more):
    """Principled material. tint: colour comes from the mesh; bump: (scale, strength) of fine noise."""
    m = bpy.data.materials.new(name)
    m.use_nodes = True
    t = m.node_tree
    b = t.nodes["Principled BSDF"]
    b.inputs["Base Color"].default_value = (*color, 1)
    b.inputs["Roughness"].default_value = rough
    b.inputs["Metallic"].default_value = metal
    for k, v in more.items():
        b.inputs[k.replace("_", " ")].default_value = v
    if glow is not None:
        b.inputs["Emission"].default_value = (*glow, 1)
        b.inputs["Emission Strength"].default_value = glow_power
    if tint:
        a = t.nodes.new("ShaderNodeAttribute")
        a.attribute_name = "tint"
        t.links.new(a.outputs["Color"], b.inputs["Base Color"])
    if bump:
        scale, strength = bump
        co, n = t.nodes.new("ShaderNodeTexCoord"), t.nodes.new("ShaderNodeTexNoise")
        n.inputs["Scale"].default_value = scale
        n.inputs["Detail"].default_value = 3
        u = t.nodes.new("ShaderNodeBump")
        u.inputs["Strength"].default_value = strength
        u.inputs["Distance"].default_value = 0.01
        t.links.new(co.outputs["Object"], n.inputs["Vector"])
        t.links.new(n.outputs["Fac"], u.inputs["Height"])
        t.links.new(u.outputs["Normal"], b.inputs["Normal"])
    return m


def fur_material(name="fur", soft=0.82, sheen=0.10, white=0.2):
    """Strand shader: diffuse lit by the normal of the skin below (clean, soft
    form) mixed with a hair highlight. Much less noise than a physical hair model."""
    m = bpy.data.materials.new(name)
    m.use_nodes = True
    t = m.node_tree
    t.nodes.clear()
    new, link = t.nodes.new, t.links.new
    tint, rn = new("ShaderNodeAttribute"), new("ShaderNodeAttribute")
    tint.attribute_name, rn.attribute_name = "tint", "rootn"
    geo, tr, mix = new("ShaderNodeNewGeometry"), new("ShaderNodeVectorTransform"), new("ShaderNodeMixRGB")
    tr.vector_type, tr.convert_from, tr.convert_to = "NORMAL", "OBJECT", "WORLD"
    mix.inputs[0].default_value = soft
    link(rn.outputs["Vector"], tr.inputs[0])
    link(geo.outputs["Normal"], mix.inputs[1])
    link(tr.outputs[0], mix.inputs[2])
    dif, hair, add = new("ShaderNodeBsdfDiffuse"), new("ShaderNodeBsdfHair"), new("ShaderNodeMixShader")
    link(tint.outputs["Color"], dif.inputs["Color"])
    link(mix.outputs[0], dif.inputs["Normal"])
    hair.component = "Reflection"
    hair.inputs["RoughnessU"].default_value = 0.35
    hair.inputs["RoughnessV"].default_value = 0.6
    gain = new("ShaderNodeMixRGB")
    gain.inputs[0].default_value = white
    gain.inputs[2].default_value = (1, 1, 1, 1)
    link(tint.outputs["Color"], gain.inputs[1])
    link(gain.outputs[0], hair.inputs["Color"])
    add.inputs[0].default_value = sheen
    link(dif.outputs[0], add.inputs[1])
    link(hair.outputs[0], add.inputs[2])
    out = new("ShaderNodeOutputMaterial")
    link(add.outputs[0], out.inputs[0])
    return m


# Strands
def scatter(ob, count, weight, rng):
    """Random roots on a quad mesh: positions and normals, density by weight."""
    v, n, q = mesh_data(ob)
    a, b, c, d = (v[q[:, i]] for i in range(4))
    area = np.linalg.norm(np.cross(c - a, d - b), axis=1) / 2
    w = area * np.clip(weight(v[q].mean(1)), 0, None)
    pick = rng.choice(len(q), count, p=w / w.sum())
    s, t = rng.random((2, count, 1)).astype(F)
    mix = lambda x: lerp(lerp(x[q[pick, 0]], x[q[pick, 1]], s), lerp(x[q[pick, 3]], x[q[pick, 2]], s), t)
    return mix(v), unit(mix(n))


def groom(root, nrm, flow, length, lift=0.5, rng=None, keys=5, clump=0.5, lock=0.05, stretch=(1, 1, 1), jitter=0.2, border=0.72):
    """Strands that rise along the normal, bend into the flow and gather in locks.

    lock is the width of a lock, stretch squeezes the axes along which locks run.
    Returns the strands (N, keys, 3) and a shade (N,): locks differ a little and
    are darker at their borders, which is what makes fur read from afar.
    """
    N = len(root)
    flow = flow - nrm * (flow * nrm).sum(1, keepdims=True)
    flow = unit(unit(flow) + jitter * rng.normal(size=(N, 3)))
    t = np.linspace(0, 1, keys, dtype=F)[None, :, None]
    col = lambda a: np.broadcast_to(np.asarray(a, F), (N,)).reshape(-1, 1, 1)
    L = col(length) * rng.uniform(0.75, 1.1, (N, 1, 1))
    lift = col(lift)
    P = root[:, None] + L * (nrm[:, None] * lift * (t - 0.45 * t * t) + flow[:, None] * ((1 - lift) * t + 0.5 * lift * t * t))
    q = (root + 0.012 * rng.normal(size=(N, 3))) * np.asarray(stretch, F)
    area = len(np.unique(np.floor(q / 0.08), axis=0)) * 0.08 ** 2 / 1.5
    g = rng.choice(N, int(np.clip(area / lock ** 2, 8, N)), replace=False)
    tree = kdtree.KDTree(len(g))
    for i, k in enumerate(g):
        tree.insert(q[k], i)
    tree.balance()
    two = [tree.find_n(p, 2) for p in q]
    near = np.fromiter((a[0][1] for a in two), np.int64, N)
    edge = np.fromiter((a[0][2] / max(a[1][2], 1e-6) for a in two), F, N)
    P = lerp(P, P[g[near]], col(clump) * t ** 1.5 * rng.uniform(0.6, 1, (N, 1, 1)))
    shade = (1 + 0.09 * rng.normal(size=len(g)))[near] * lerp(1.05, border, sstep(0.55, 1.0, edge)) * (1 + 0.04 * rng.normal(size=N))
    return P.astype(F), np.clip(shade, 0.4, 1.3).astype(F)


def point_tufts(P, tufts, amount=0.75, reach=0.25):
    """Draw the strands near each tuft (from a to b, radius r) together into a point."""
    root = P[:, 0]
    t = np.linspace(0, 1, P.shape[1], dtype=F)[None, :, None]
    for a, b, r in tufts:
        a, b = np.array(a, F), np.array(b, F)
        ab = b - a
        u = ((root - a) @ ab) / (ab @ ab)
        d = np.linalg.norm(root - a - np.clip(u, 0, 1)[:, None] * ab, axis=1)
        w = sstep(-0.1, 0.75, u) * sstep(r * 1.7, r * 0.9, d) * amount
        goal = b + ab * reach
        P = lerp(P, root[:, None] + (goal - root)[:, None] * t * np.minimum(1, 0.36 / np.linalg.norm(goal - root, axis=1))[:, None, None], w[:, None, None] * t)
    return P


def strands(name, P, color, radius, mat, parent=None, normal=None, taper=0.75, shadow=1.0):
    """Hair curves object. P (N, K, 3); color (N, 3) or (N, K, 3); radius scalar or (N,).
    shadow: share of the strands that cast shadows; less is softer and cleaner."""
    N, K = P.shape[:2]
    if shadow < 1:
        n = int(N * shadow)
        radius = np.broadcast_to(np.asarray(radius, F), (N,))
        cut = lambda a, s: None if a is None else a[s]
        a, b = (strands(name, P[s], color[s], radius[s], mat, parent, cut(normal, s), taper) for s in (slice(0, n), slice(n, N)))
        b.visible_shadow = False
        return a
    t = np.linspace(0, 1, K, dtype=F)
    rad = np.broadcast_to(np.asarray(radius, F), (N,))[:, None] * (1 - taper * t ** 1.5)
    if color.ndim == 2:
        color = np.repeat(color[:, None], K, 1)
    me = bpy.data.meshes.new(name + ".src")
    me.vertices.add(N * K)
    me.vertices.foreach_set("co", P.astype(F).ravel())
    i = np.arange(N * K, dtype=np.int32).reshape(N, K)
    e = np.stack([i[:, :-1], i[:, 1:]], -1).reshape(-1, 2)
    me.edges.add(len(e))
    me.edges.foreach_set("vertices", e.ravel())
    me.attributes.new("rad", "FLOAT", "POINT").data.foreach_set("value", rad.astype(F).ravel())
    me.attributes.new("tint", "FLOAT_COLOR", "POINT").data.foreach_set("color", rgba(color).ravel())
    if normal is not None:
        nn = (normal if normal.ndim == 3 else np.repeat(normal[:, None], K, 1)).astype(F)
        me.attributes.new("rootn", "FLOAT_VECTOR", "POINT").data.foreach_set("vector", nn.ravel())
    col = bpy.context.scene.collection.objects
    src = bpy.data.objects.new(name + ".src", me)
    col.link(src)
    src.hide_render = True
    cu = bpy.data.hair_curves.new(name)
    ob = bpy.data.objects.new(name, cu)
    col.link(ob)
    g = bpy.data.node_groups.new(name, "GeometryNodeTree")
    g.outputs.new("NodeSocketGeometry", "Geometry")
    info, to, sr, na, sm, out = (g.nodes.new(x) for x in (
        "GeometryNodeObjectInfo", "GeometryNodeMeshToCurve", "GeometryNodeSetCurveRadius",
        "GeometryNodeInputNamedAttribute", "GeometryNodeSetMaterial", "NodeGroupOutput"))
    info.inputs["Object"].default_value = src
    na.data_type = "FLOAT"
    na.inputs["Name"].default_value = "rad"
    sm.inputs["Material"].default_value = mat
    for a, b in ((info.outputs["Geometry"], to.inputs[0]), (to.outputs[0], sr.inputs["Curve"]),
                 (next(o for o in na.outputs if o.enabled and o.type == "VALUE"), sr.inputs["Radius"]),
                 (sr.outputs[0], sm.inputs[0]), (sm.outputs[0], out.inputs[0])):
        g.links.new(a, b)
    ob.modifiers.new("strands", "NODES").node_group = g
    cu.materials.append(mat)
    if parent:
        ob.parent = parent
    return ob


def fluff(ob, count, length, color, rng, mat, parent, flow=(0, 0, -1), lift=0.6, weight=lambda p: np.where(p[:, 1] < 0.4, 1, 0.2)):
    """Cover any mesh with soft fur."""
    p, n = scatter(ob, int(count / DETAIL ** 2), weight, rng)
    f = np.array(flow, F) + 0.6 * np.stack([noise(p, 5, k) for k in (1, 2, 3)], -1)
    P, shade = groom(p, n, f, length, lift, rng, clump=0.75, lock=0.07, jitter=0.2, border=0.82)
    t = np.linspace(0, 1, P.shape[1])[None, :, None]
    col = (color(p) * shade[:, None])[:, None] * lerp(0.7, 1.1, t ** 0.7)
    return strands(ob.name + ".fur", P, np.clip(col, 0, 1), 0.0038, mat, parent, n, shadow=0.15)


# The head
EYE = np.array([0.375, -0.56, 0.03], F)     # centre of the right-hand eye
EYE_R = 0.36
NOSE = np.array([0.0, -1.10, -0.17], F)
EAR = dict(base=(0.60, 0.12, 0.58), up=(0.50, 0.06, 1.0), face=(0.42, -1.0, 0.10), h=0.92, w=0.44)
CHEEK_TUFTS = [((0.82, -0.10, -0.04), (1.08, 0.00, -0.10), 0.12),
               ((0.82, -0.14, -0.25), (1.18, -0.04, -0.36), 0.13),
               ((0.76, -0.15, -0.43), (1.08, -0.05, -0.62), 0.13),
               ((0.60, -0.18, -0.55), (0.82, -0.10, -0.83), 0.13)]


class Head:
    """Shape, masks and groom of one head; `look` is a row of CAST."""

    def __init__(self, look):
        self.k = look
        self.lids = look["lids"]         # per side: open, slant, lower
        self.brows = look["brows"]       # per side: inner height, outer height
        self.smirk = look["smirk"]
        fluffy = look.get("fluffy", 1.0)
        self.tufts = [(a, tuple(lerp(np.array(a), np.array(b), fluffy)), r) for a, b, r in CHEEK_TUFTS]
        self.mouth = self._mouth()
        self.on_brow = [self.on_front(self.brow_line(i), self.base) for i in (0, 1)]

    # shape
    def ear(self, P, s):
        """Outer shell, bowl and height (0 base, 1 tip) of the ear on side s."""
        m = np.array([s, 1, 1], F)
        up = unit(np.array(EAR["up"], F) * m)
        fw = np.array(EAR["face"], F) * m
        fw = unit(fw - up * (fw @ up))
        ac = np.cross(up, fw)
        q = P - np.array(EAR["base"], F) * m
        t = (q @ up) / EAR["h"]
        a = q @ ac * -s + 0.05 * t * t      # tip leans outwards
        n = q @ fw + 0.14 * np.clip(t, 0, 2) ** 2
        c = np.clip(1 - t, 0.001, 2)
        w = EAR["w"] * np.minimum(c, 1.0) ** 0.72 + 0.012
        th = 0.19 * np.minimum(c, 1.0) ** 0.5 + 0.02
        k = np.sqrt((a / w) ** 2 + (n / th) ** 2)
        outer = np.maximum((k - 1) * np.minimum(w, th), np.maximum(t - 1.0, -0.22 - t) * EAR["h"])
        w2, th2 = w * 0.80, th * 0.95
        k = np.sqrt((a / w2) ** 2 + ((n - 0.13) / th2) ** 2)
        bowl = np.maximum((k - 1) * np.minimum(w2, th2), (0.02 - t) * 0.5)
        return outer, bowl, t

    def eye_frame(self, s):
        c = EYE * np.array([s, 1, 1], F)
        a, b, f = basis((0.20 * s, -1, 0.02))
        return c, a * (1 if a[0] * s > 0 else -1), b, f

    def aperture(self, P, s):
        """Signed distance (about) to the opening between the lids, and depth."""
        c, a, b, f = self.eye_frame(s)
        q = P - c
        x, y, z = q @ a, q @ b, q @ f
        op, slant, low = self.lids[0 if s < 0 else 1]
        u = np.clip(np.abs(x) / 0.325, 0, 1.4)
        arc = np.sign(1 - u) * np.abs(1 - u * u) ** 0.62
        top = np.minimum(0.30 * arc, op + slant * x) + 0.06 * x
        bot = -0.25 * arc
        bot = np.maximum(bot, low - 0.25 * arc * 0.2) + 0.06 * x
        d = smax(y - top, bot - y, 0.05) * 0.85
        return np.where(z > 0, d, np.maximum(d, -z)), z

    def base(self, P):
        """Skull, cheeks and muzzle without eyes, ears and mouth."""
        x = np.abs(P[..., 0])
        Q = np.stack([x, P[..., 1], P[..., 2]], -1)
        d = ellipsoid(P, (0, 0.05, 0.12), (0.97, 0.86, 0.82))
        j = self.k.get("jaw", 1.0)            # below 1 a fine face, above 1 a heavy one
        d = smin(d, ellipsoid(Q, (0.50 * j, -0.20, -0.30 - 0.04 * (j - 1)), (0.50, 0.50, 0.38 * j)), 0.22)
        for a, b, r in self.tufts:
            d = smin(d, capsule(Q, a, b, r, 0.015), 0.09)
        m = self.k.get("muzzle", 1.0)
        d = smin(d, ellipsoid(P, (0, -0.62, -0.10), (0.21 * m, 0.44, 0.22)), 0.20)
        d = smin(d, ellipsoid(Q, (0.165 * m, -0.84, -0.34), (0.235 * m, 0.22, 0.18 * m)), 0.10)
        d = smin(d, ellipsoid(P, (0, -0.72, -0.58 + 0.25 * (1 - m)), (0.22 * m, 0.22, 0.15 * m)), 0.10)
        for i, s in enumerate((-1, 1)):       # smile lifts the cheek
            lift = self.smirk[i]
            d = smin(d, ellipsoid(P, (s * 0.50, -0.66, -0.34 + 0.25 * lift), (0.20, 0.18, 0.15)), 0.16)
        return d

    def brow_line(self, i):
        s = (-1, 1)[i]
        inner, outer = self.brows[i]
        return [(s * 0.13, inner), (s * 0.34, lerp(inner, outer, 0.62) + 0.05), (s * 0.62, outer)]

    def on_front(self, pts, field, out=0.0):
        """Drop (x, z) points onto the front of a field."""
        pts = np.array(pts, F)
        ys = np.linspace(-1.5, 0.2, 600, dtype=F)
        P = np.stack([np.repeat(pts[:, :1], 600, 1), np.repeat(ys[None], len(pts), 0), np.repeat(pts[:, 1:], 600, 1)], -1)
        i = (field(P) < out).argmax(1)
        return np.stack([pts[:, 0], ys[i], pts[:, 1]], -1)

    def _mouth(self):
        """Polylines of the mouth on the surface: middle, left and right."""
        lines = [[(0, -0.27), (0, -0.36), (0, -0.455)]]
        for i, s in enumerate((-1, 1)):
            k = self.smirk[i]
            m = self.k.get("muzzle", 1.0)
            s *= m
            c = [(0, -0.455), (s * 0.09, -0.515), (s * 0.20, -0.525), (s * 0.31, -0.49 + 0.09 * k),
                 (s * (0.40 + 0.06 * k), -0.44 + 0.24 * k), (s * (0.45 + 0.12 * k), -0.40 + 0.42 * k)]
            lines.append(smooth_line(c, 14))
        return [self.on_front(l, self.base) for l in lines]

    def field(self, P):
        d = self.base(P)
        for line in self.on_brow:
            d = smin(d, chain_sdf(P, line, np.array([0.07, 0.095, 0.04]) * self.k.get("brow_w", 1)), 0.10)
        for s in (-1, 1):
            outer, bowl, _ = self.ear(P, s)
            d = smin(d, outer, 0.14)
            d = smax(d, -bowl, 0.03)
            c = EYE * np.array([s, 1, 1], F)
            ball = np.linalg.norm(P - c, axis=-1)
            d = smin(d, ball - EYE_R - 0.045, 0.07)
            ap, z = self.aperture(P, s)
            d = smax(d, -np.maximum(ap, EYE_R * 0.5 - z), 0.015)
            d = np.maximum(d, EYE_R + 0.004 - ball)
        for l, r in zip(self.mouth, np.array([0.016, 0.032, 0.032]) * self.k.get("muzzle", 1.0) ** 2):
            d = smax(d, -(chain_sdf(P, l, r)), 0.035)
        return d

    # masks and groom, all functions of the root position
    def masks(self, p):
        eye = np.minimum(*(np.where(z > 0.1, d, 1) for d, z in (self.aperture(p, s) for s in (-1, 1))))
        lip = np.minimum.reduce([chain_sdf(p, l, 0) for l in self.mouth])
        ears = [self.ear(p, s) for s in (-1, 1)]
        bowl = np.minimum(ears[0][1], ears[1][1])
        ear = np.minimum(ears[0][0], ears[1][0])
        tip = np.where(p[:, 0] < 0, ears[0][2], ears[1][2])
        flat = p * np.array([1, 0, 1], F)
        brow = np.minimum.reduce([chain_sdf(flat, l * np.array([1, 0, 1], F), np.array([0.030, 0.062, 0.008]) * self.k.get("brow_w", 1)) for l in self.on_brow])
        brow = np.where(p[:, 1] < -0.2, brow, 1)
        nose = np.linalg.norm((p - NOSE) / np.array([1.25, 1, 1], F), axis=1)
        muzzle = ellipsoid(np.stack([np.abs(p[:, 0]), p[:, 1], p[:, 2]], -1), (0.13, -0.90, -0.42), (0.30, 0.30, 0.24))
        scar = np.full(len(p), 1, F)
        if "scar" in self.k:
            scar = np.where(p[:, 1] < -0.2, chain_sdf(flat, [(x, 0, z) for x, z in self.k["scar"]], 0.0), 1)
        return dict(scar=scar, eye=eye, lip=lip, bowl=bowl, ear=ear, tip=tip, brow=brow, nose=nose, muzzle=muzzle)

    def color(self, p, m=None):
        m = m or self.masks(p)
        fur, dark, pale = (coat(self.k[c]) for c in ("fur", "furDark", "belly"))
        brow, mark = rgb(self.k.get("brow", "#2B1407")), dark * 0.55
        x, z = np.abs(p[:, 0]), p[:, 2]
        w = 0.05 * noise(p, 5, 3)
        c = np.broadcast_to(fur, p.shape).copy()
        put = lambda c, to, a: lerp(c, to, a[:, None])
        front = sstep(0.25, -0.15, p[:, 1])
        # tabby marks, as tapered lines in the front view
        q = np.stack([x + w * 0.6, 0 * x, z + w], -1)
        marks = [((0.0, 0.50), (0.0, 0.98), 0.030, 0.05), ((0.13, 0.56), (0.20, 0.98), 0.024, 0.045),
                 ((0.30, 0.62), (0.42, 0.90), 0.018, 0.04),
                 ((0.74, 0.02), (1.10, 0.14), 0.015, 0.05), ((0.76, -0.18), (1.15, -0.14), 0.015, 0.055),
                 ((0.72, -0.38), (1.10, -0.44), 0.012, 0.05)]
        d = np.minimum.reduce([capsule(q, (a[0], 0, a[1]), (b[0], 0, b[1]), r0, r1) for a, b, r0, r1 in marks])
        c = put(c, mark, sstep(0.03, -0.010, d) * front * self.k.get("tabby", 0.9))
        back = sstep(0.45, 0.8, np.sin(z * 9 + w * 20)) * (1 - front) * (m["ear"] > 0.05)
        c = put(c, mark, back * 0.7 * self.k.get("tabby", 0.9))
        c = put(c, pale, sstep(0.10, -0.06, m["muzzle"] + w * 0.5))
        lid = rgb(self.k["makeup"]) if "makeup" in self.k else pale
        c = put(c, lid, sstep(0.17, 0.07, m["eye"] + w) * 0.75)
        c = put(c, dark * 0.06, sstep(0.062, 0.040, m["eye"]))
        c = put(c, brow, sstep(0.020, -0.010, m["brow"] + w * 0.2))
        c = put(c, mark, sstep(0.55, 0.95, m["tip"]) * (m["ear"] < 0.05))
        c = put(c, rgb(self.k.get("ear", "#6B2F33")), sstep(0.02, -0.01, m["bowl"]))
        c = put(c, rgb("#1c0d0d"), sstep(0.055, 0.035, m["lip"] / self.k.get("muzzle", 1.0) ** 2))
        c = put(c, rgb("#C4665E"), sstep(0.034, 0.018, m["scar"]) * (m["eye"] > 0.03))
        return c

    def skin_mesh(self, parent):
        mat = material("skin", tint=True, rough=0.75)
        return solid("head", self.field, (-1.75, -1.25, -0.95), (1.75, 1.05, 1.75), 0.0165, mat, parent, self.color)

    def fur(self, skin, parent, count, rng, mat):
        """The coat: short on the face, tufts on cheeks, brows and ears."""
        def weight(p):
            m = self.masks(p)
            w = np.where((p[:, 1] < 0.35) | self.k.get("behind", False), 1.0, 0.35)
            w = w * (m["eye"] > 0.040) * (m["lip"] > 0.040 * self.k.get("muzzle", 1.0) ** 2) * (m["nose"] > 0.125) * (m["scar"] > 0.022)
            inner = np.abs(p[:, 0]) < 0.66 + 0.30 * m["tip"]
            return w * np.where(m["bowl"] < 0.012, np.where(inner, 0.06, 0.004), 1)
        p, n = scatter(skin, count, weight, rng)
        m = self.masks(p)
        x, y, z = p.T
        ax = np.abs(x)
        side = np.sign(x)[:, None]
        flow = unit(p - np.array([0, -1.05, -0.08], F)) + np.array([0, 0.35, 0], F)
        cheek = sstep(0.45, 0.95, ax) * sstep(0.30, -0.15, z) * sstep(0.5, -0.1, y)
        flow += cheek[:, None] * (side * np.array([1.0, 0, 0], F) + np.array([0, 0, -0.85], F))
        isear = (m["ear"] < 0.03) & (m["tip"] > 0.08)
        up = unit(np.stack([side[:, 0] * EAR["up"][0], np.full_like(x, 0.1), np.ones_like(x)], -1))
        flow = np.where(isear[:, None], up, flow)
        bowl = m["bowl"] < 0.012
        flow = np.where(bowl[:, None], up * 0.8 - side * np.array([0.5, 0, 0], F), flow)
        flow += 0.25 * np.stack([noise(p, 4, 5), noise(p, 4, 6), noise(p, 4, 7)], -1)
        L = 0.085 + 0.05 * sstep(-0.3, 0.5, y) + 0.16 * cheek
        L = L * lerp(0.35, 1, sstep(0.02, 0.22, m["eye"]))
        L = L * lerp(0.40, 1, sstep(0.0, 0.25, m["muzzle"])) * lerp(0.4, 1, sstep(0.12, 0.32, m["nose"]))
        L = L * lerp(0.3, 1, sstep(0.03, 0.14, m["lip"]))
        L = np.where(isear, 0.055, L)
        L = np.where(bowl, 0.34 * sstep(0.85, 0.1, m["tip"]) + 0.05, L)
        brow = sstep(0.02, -0.01, m["brow"])
        L = L + 0.06 * brow
        lift = lerp(0.32, 0.5, cheek)
        lift = np.where(bowl, 0.55, lift)
        P, shade = groom(p, n, flow, L, lift, rng, clump=lerp(0.45, 0.80, cheek), lock=0.042, jitter=0.13, border=self.k.get("locks", 0.72))
        for s in (-1, 1):
            P = point_tufts(P, [(np.array(a) * (s, 1, 1), np.array(b) * (s, 1, 1), r) for a, b, r in self.tufts])
        base = self.color(p, m)
        base = np.where(bowl[:, None], rgb(self.k["belly"]), base)
        base = base * shade[:, None]
        t = np.linspace(0, 1, P.shape[1])[None, :, None]
        col = base[:, None] * lerp(0.78, 1.12, t ** 0.7)
        return strands("coat", P, np.clip(col, 0, 1), np.where(bowl, 0.0026, 0.0036) * rng.uniform(0.7, 1.2, len(p)), mat, parent, n, shadow=0.12)


def eye_image(iris, pupil=0.5, size=768):
    """Painted eye seen from the front: white, dark ring, fibres, pupil."""
    v, u = np.mgrid[-1:1:size * 1j, -1:1:size * 1j].astype(F)
    r, th = np.hypot(u, v), np.arctan2(v, u)
    R = 0.66
    iris = rgb(iris)
    rng = np.random.default_rng(4)
    fib = sum(np.sin(th * k + rng.uniform(0, 6)) for k in rng.integers(18, 90, 12)) / 12
    k = np.clip(r / R, 0, 1)
    down = sstep(0.55, -0.75, v / R)
    c = iris * lerp(0.22, 1.0, down)[..., None] * (1 + 0.55 * fib * sstep(0.15, 0.6, k))[..., None]
    light = np.clip(iris * 1.2 + np.array([0.22, 0.20, 0.10]), 0, 1)
    c = lerp(c, light, (0.75 * sstep(0.95, 0.55, k) * sstep(0.30, 0.50, k) * down ** 2)[..., None])
    c = lerp(c, iris * 0.06, sstep(0.80, 0.98, k)[..., None])
    slit = np.hypot(u / (0.46 * pupil), v / 0.47) - 1
    c = lerp(c, np.array([0.004, 0.004, 0.006]), sstep(0.07, -0.07, slit)[..., None])
    white = np.array([0.74, 0.70, 0.65]) * (lerp(1, 0.55, sstep(0.7, 1.0, r)) * lerp(0.62, 1, sstep(0.75, 0.1, v)))[..., None]
    c = lerp(c, white, sstep(R - 0.008, R + 0.015, r)[..., None])
    im = bpy.data.images.new("eye", size, size, float_buffer=True)
    im.colorspace_settings.name = "Linear"
    im.pixels.foreach_set(rgba(c).ravel())
    im.pack()
    return im


def add_eyes(look, parent, gaze):
    """Eyeballs that look at `gaze` (a point in head space)."""
    im = eye_image(look["eye"], look.get("pupil", 0.5))
    m = material("eye", rough=0.09, Specular=0.35)
    t, b = m.node_tree, m.node_tree.nodes["Principled BSDF"]
    co, mp, tex = t.nodes.new("ShaderNodeTexCoord"), t.nodes.new("ShaderNodeMapping"), t.nodes.new("ShaderNodeTexImage")
    tex.image = im
    mp.inputs["Rotation"].default_value = (math.pi / 2, 0, 0)
    mp.inputs["Scale"].default_value = (0.5 / EYE_R,) * 3
    mp.inputs["Location"].default_value = (0.5, 0.5, 0)
    t.links.new(co.outputs["Object"], mp.inputs[0])
    t.links.new(mp.outputs[0], tex.inputs[0])
    t.links.new(tex.outputs[0], b.inputs["Base Color"])
    t.links.new(tex.outputs[0], b.inputs["Emission"])
    b.inputs["Emission Strength"].default_value = 0.18
    spark = material("spark", (0, 0, 0), glow=(1, 1, 1), glow_power=3.0)
    for s in (-1, 1):
        c = Vector(EYE * np.array([s, 1, 1], F))
        e = sphere("eye", c, EYE_R, m, parent)
        d = (Vector(gaze) - c).normalized()
        e.rotation_mode = "QUATERNION"
        e.rotation_quaternion = d.to_track_quat("-Y", "Z")
        for du, dv, r in ((-0.20, 0.27, 0.050), (0.20, -0.26, 0.020)):
            w = Vector((du, -math.sqrt(1 - du * du - dv * dv), dv)) * (EYE_R + 0.001)
            k = sphere("spark", (0, 0, 0), r, spark, e, 20)
            k.location = w
            k.rotation_mode = "QUATERNION"
            k.rotation_quaternion = w.to_track_quat("-Y", "Z")
            k.scale = (1, 0.12, 1)


def add_nose(look, parent):
    def f(P):
        q = P - NOSE
        x = np.abs(q[..., 0])
        d = ellipsoid(q, (0, 0.0, 0.035), (0.145, 0.085, 0.060))
        d = smin(d, ellipsoid(q, (0, 0.01, -0.035), (0.065, 0.07, 0.062)), 0.06)
        Q = np.stack([x, q[..., 1], q[..., 2]], -1)
        return smax(d, -ellipsoid(Q, (0.078, -0.075, -0.010), (0.032, 0.04, 0.020)), 0.02)
    m = material("nose", rgb(look.get("nose", "#B4505A")), 0.32, Clearcoat=0.5, Subsurface=0.0, bump=(60, 0.25))
    lo = NOSE - 0.2
    return solid("nose", f, lo, NOSE + 0.2, 0.008, m, parent)


def add_fang(head, parent, side=1, color=(1.0, 0.94, 0.82), metal=0.0):
    """One tooth that peeks out under the lip on the smirking side."""
    i = 2 if side > 0 else 1
    p = head.mouth[i][7] + np.array([0, -0.035, 0.02], F)
    f = lambda P: capsule(P, p, p + np.array([0.0, -0.012, -0.095], F), 0.034, 0.006)
    return solid("fang", f, p - 0.2, p + 0.2, 0.007, material("tooth", color, 0.18, metal, Clearcoat=0.6), parent)


def add_whiskers(parent, rng, color="#F4EEDF"):
    P = []
    t = np.linspace(0, 1, 12, dtype=F)[:, None]
    for s in (-1, 1):
        for i in range(6):
            a = lerp(0.28, -0.42, i / 5) + rng.normal() * 0.05
            r = np.array([s * (0.24 + 0.07 * (i % 3)), -1.0 + 0.05 * (i % 3), -0.30 - 0.035 * i], F)
            L = rng.uniform(0.75, 1.05)
            d = np.array([s * math.cos(a), -0.15, math.sin(a)], F)
            P.append(r + d * L * t + np.array([0, 0.25, -0.22 + 0.1 * a], F) * (t ** 2.2) * L)
    P = np.array(P)
    col = np.broadcast_to(rgb(color), (len(P), 3))
    return strands("whiskers", P, col, 0.0054, fur_material("whisker", soft=0), parent, taper=0.9)


# The body, from joints: move the joints and skin, fur and clothes follow.
# One arm chain is mirrored; two are left and right of the picture.
BUST = dict(neck=(0, 0.20, -0.60), collar=(0, 0.24, -1.28), chest=(0, 0.26, -2.75), girth=(0.80, 0.56, 1.70),
            arms=[[(0.97, 0.24, -1.68), (1.46, 0.04, -3.20)]])
STAND = dict(BUST, chest=(0, 0.26, -2.05), girth=(0.76, 0.54, 0.95), hips=(0, 0.28, -2.90),
             arms=[[(-0.97, 0.24, -1.68), (-1.55, 0.34, -2.32), (-0.98, -0.12, -2.86)],
                   [(0.97, 0.24, -1.68), (1.40, 0.16, -2.36), (1.62, -0.30, -2.86)]],
             legs=[[(-0.36, 0.28, -3.05), (-0.44, 0.14, -3.80), (-0.46, 0.30, -4.55)],
                   [(0.36, 0.28, -3.05), (0.56, 0.02, -3.80), (0.78, 0.24, -4.55)]])
DRIVE = dict(BUST, chest=(0, 0.26, -2.05), girth=(0.76, 0.54, 0.95), hips=(0, 0.28, -2.90),
             arms=[[(0.97, 0.24, -1.68), (1.25, -0.45, -2.35), (0.74, -1.25, -2.05)]])
NECK_UP = 0.36       # the body sits this much higher under the head


class Body:
    def __init__(self, look, joints=BUST, build=1.0):
        self.k, self.j, self.b = look, joints, build

    def core(self, P):
        """The body without fur tufts: clothes are cut on this."""
        j, b = self.j, self.b
        Q = np.stack([np.abs(P[..., 0]), P[..., 1], P[..., 2]], -1)
        d = capsule(P, j["neck"], j["collar"], 0.40 * b, 0.46 * b)
        gx, gy, gz = j["girth"]
        d = smin(d, ellipsoid(P, j["chest"], (gx * b, gy * b, gz)), 0.25)
        d = smin(d, capsule(Q, (0.25, 0.24, -1.50), np.array(j["arms"][-1][0], F), 0.28, 0.29 * b), 0.20)
        if "hips" in j:
            d = smin(d, ellipsoid(P, j["hips"], (0.66 * b, 0.52 * b, 0.50)), 0.25)
        for arm in j["arms"]:
            X = Q if len(j["arms"]) == 1 else P
            d = smin(d, limb(X, arm, np.array((0.29, 0.23, 0.17)) * b), 0.07)
            if len(arm) > 2:
                d = smin(d, self.paw(X, arm), 0.04)
        for leg in j.get("legs", ()):
            d = smin(d, limb(P, leg, np.array((0.36, 0.28, 0.20)) * b), 0.10)
        return d

    def paw(self, P, arm):
        """Mitten with four toes past the wrist."""
        w = np.array(arm[2], F)
        f = unit(w - np.array(arm[1], F))
        a, u, _ = basis(f, (0, 0.3, 1))
        d = capsule(P, w + f * 0.08, w + f * 0.22, 0.19, 0.20)
        for k in (-1.5, -0.5, 0.5, 1.5):
            c = w + f * (0.36 - 0.02 * k * k) + a * 0.085 * k
            d = smin(d, np.linalg.norm(P - c, axis=-1) - 0.085, 0.03)
        return smin(d, np.linalg.norm(P - (w + f * 0.18 + u * 0.17), axis=-1) - 0.075, 0.05)

    def sleeve(self, P):
        """Across and outward place on the sleeves, for stripes and seams."""
        best = np.full(P.shape[:-1], 9, F)
        off, out = best.copy(), best.copy()
        arms = self.j["arms"]
        arms = [[np.array(p) * (s, 1, 1) for p in arms[0]] for s in (-1, 1)] if len(arms) == 1 else arms
        for arm in arms:
            s = np.sign(arm[0][0])
            pts = [np.array((s * 0.36, 0.20, -1.36))] + [np.array(p, float) for p in arm]
            for i in range(len(pts) - 1):
                d = unit(pts[i + 1] - pts[i])
                o = np.array((0, -0.35, 1.0) if i == 0 else (s, -0.95, 0.45), F)
                o = unit(o - d * (o @ d))
                q = P - pts[i].astype(F)
                along = np.clip(q @ d, 0, np.linalg.norm(pts[i + 1] - pts[i]))
                r = np.linalg.norm(q - along[..., None] * d, axis=-1)
                m = r < best
                best = np.where(m, r, best)
                off = np.where(m, np.abs(q @ np.cross(d, o)), off)
                out = np.where(m, q @ o, out)
        return off, out

    def ends(self, P):
        """Above 0 past the wrists and ankles, where clothes stop."""
        d = np.full(P.shape[:-1], -9, F)
        arms = self.j["arms"]
        for arm in arms:
            if len(arm) > 2:
                X = P if len(arms) > 1 else np.stack([np.abs(P[..., 0]), P[..., 1], P[..., 2]], -1)
                w = np.array(arm[2], F)
                q = X - w
                f = unit(w - np.array(arm[1], F))
                along = q @ f
                d = np.maximum(d, np.minimum(along - 0.01, np.minimum(0.62 - along, 0.31 - np.linalg.norm(q - along[..., None] * f, axis=-1))))
        if "legs" in self.j:
            d = np.maximum(d, self.j["legs"][0][2][2] - 0.07 - P[..., 2])
        return d

    @property
    def box(self):
        """Room for the clothes of this pose."""
        return ((-2.1, -1.8, -5.1), (2.1, 1.2, -0.7)) if "hips" in self.j else ((-1.85, -1.0, -3.5), (1.85, 1.1, -0.7))

    def field(self, P):
        return smin(self.core(P), self.ruff(P), 0.10) if self.k.get("ruff", True) else self.core(P)

    def ruff_tufts(self):
        """Pointed tufts down the throat and chest: (from, to, radius)."""
        out = []
        for z, xs, r in ((-0.98, (-0.34, 0.0, 0.34), 0.20), (-1.28, (-0.22, 0.20), 0.20), (-1.58, (-0.02,), 0.20), (-1.90, (0.03,), 0.17)):
            for x in xs:
                y = -0.16 + 0.50 * x * x + 0.12 * (z + 0.98)
                out.append(((x, y, z), (x * 1.15 + 0.02, y - 0.20, z - 0.44), r))
        return out

    def ruff(self, P):
        return np.minimum.reduce([capsule(P, a, b, r, 0.015) for a, b, r in self.ruff_tufts()])

    def front(self, pts, out=0.0, field=None):
        pts = np.array(pts, F)
        ys = np.linspace(-1.6, 0.4, 500, dtype=F)
        P = np.stack([np.repeat(pts[:, :1], 500, 1), np.repeat(ys[None], len(pts), 0), np.repeat(pts[:, 1:], 500, 1)], -1)
        i = ((field or self.core)(P) < out).argmax(1)
        return np.stack([pts[:, 0], ys[i], pts[:, 1]], -1)

    def folds(self, P, size=0.03):
        """Soft ridges that fan out from the armpits, as on thin cloth."""
        x = np.abs(P[..., 0])
        a = np.stack([x * 1.3 - P[..., 2] * 0.4, P[..., 1], P[..., 2] * 2.4 + x * 1.6], -1)
        n = noise(a, 2.3, 11, 2) + 0.25 * np.sign(P[..., 0]) * noise(a, 1.7, 5, 1)
        return size * ((1 - np.minimum(np.abs(n), 1)) ** 2.2 - 0.3)

    def fur(self, parent, cover, count, rng, mat):
        """Skin and coat of whatever the clothes leave bare (cover > 0)."""
        pale, fur = coat(self.k["belly"]), coat(self.k["fur"])

        def color(p):
            a = sstep(0.55, 0.25, np.abs(p[:, 0]) + 0.06 * noise(p, 5, 2)) * sstep(0.2, -0.1, p[:, 1])
            c = lerp(np.broadcast_to(fur, p.shape), pale, a[:, None])
            deep = np.minimum.reduce([np.where((p - np.array(s, F)) @ (np.array(e, F) - s) < 0, 1, capsule(p, s, e, r, 0.015))
                                      for s, e, r in self.ruff_tufts()])
            return c * lerp(1.0, 0.74, sstep(0.0, 0.09, deep))[:, None] if self.k.get("ruff", True) else c
        lo, hi = self.box
        ob = solid("body", self.field, lo, (hi[0], hi[1], -0.55), 0.03, material("skin", tint=True, rough=0.8), parent, color)
        p, n = scatter(ob, count, lambda p: (cover(p) > -0.03) * np.where(p[:, 1] < 0.3, 1, 0.2), rng)
        flow = np.array([0, -0.15, -1.0], F) + 0.35 * np.stack([noise(p, 3, 5) + p[:, 0] * 0.8, noise(p, 4, 6), 0 * p[:, 0]], -1)
        L = np.full(len(p), 0.19 if self.k.get("ruff", True) else 0.10, F)
        P, shade = groom(p, n, flow, L, 0.28, rng, clump=0.8, lock=0.045, stretch=(1, 1, 0.35), jitter=0.10, border=self.k.get("locks", 0.72))
        if self.k.get("ruff", True):
            P = point_tufts(P, self.ruff_tufts(), 0.7)
        col = color(p) * shade[:, None]
        t = np.linspace(0, 1, P.shape[1])[None, :, None]
        return strands("chest", P, np.clip(col[:, None] * lerp(0.75, 1.12, t ** 0.7), 0, 1), 0.0036, mat, parent, n, shadow=0.12)


def tail(b, root, rng, mat):
    """Ringed tail for full figures."""
    pts = smooth_line([(0.0, 0.70, -3.05), (0.55, 1.15, -3.45), (1.35, 1.20, -3.25), (1.75, 1.05, -2.55), (1.60, 0.95, -1.90), (1.85, 0.90, -1.55)], 22)
    fur, dark = coat(b.k["fur"]), coat(b.k["furDark"]) * 0.55

    def color(p):
        i = np.linalg.norm(p[:, None] - pts[None], axis=-1).argmin(1)
        return lerp(fur, dark, ((i % 5 > 2) | (i > 18))[:, None] * 0.9 * b.k.get("tabby", 0.9))
    ob = solid("tail", lambda P: chain_sdf(P, pts, np.linspace(0.12, 0.17, 22)), pts.min(0) - 0.25, pts.max(0) + 0.25, 0.03, material("skin", tint=True), root, color)
    fluff(ob, 50_000, 0.12, color, rng, mat, root, (0.2, 0, 1), 0.5, lambda p: np.ones(len(p)))


def shoes(b, root):
    """Trainers for the standing poses."""
    if b.k.get("shoes", True) is None:       # hidden by a skirt
        return
    accent = material("shoe", rgb(b.k.get("shoes", b.k["outfitB"])), 0.4, Clearcoat=0.3)
    white = material("sole", (0.8, 0.8, 0.78), 0.5)
    for leg in b.j["legs"]:
        a = np.array(leg[2], F)
        out = np.array([0.30 * np.sign(a[0]), -1, 0], F)
        q = lambda P: (P - a) @ np.stack([unit(np.array([-out[1], out[0], 0], F)), -unit(out), np.array([0, 0, 1], F)], 1)
        upper = lambda P: smax(smin(ellipsoid(q(P), (0, -0.26, -0.28), (0.25, 0.50, 0.23)), ellipsoid(q(P), (0, 0.02, -0.10), (0.24, 0.26, 0.24)), 0.12), -0.40 - q(P)[..., 2], 0.03)
        sole = lambda P: smax(ellipsoid(q(P) * np.array([1, 1, 0.2], F), (0, -0.22, -0.08), (0.29, 0.58, 0.5)), np.abs(q(P)[..., 2] + 0.42) - 0.06, 0.04)
        solid("shoe", upper, a - np.array([0.7, 1.0, 0.6], F), a + np.array([0.7, 0.5, 0.3], F), 0.016, accent, root)
        solid("sole", sole, a - np.array([0.7, 1.0, 0.6], F), a + np.array([0.7, 0.5, 0.3], F), 0.016, white, root)


# Long hair
def hug(c, field, gap, until):
    """Move the first part of a curve to the distance `gap` from a field."""
    e = 0.02
    t = np.linspace(0, 1, len(c), dtype=F)
    w = sstep(until + 0.15, until, t)[:, None]
    for _ in range(4):
        d = field(c)
        g = unit(np.stack([field(c + np.eye(3, dtype=F)[i] * e) - d for i in range(3)], -1))
        move = g * (gap - d)[:, None]
        c = c + np.where((d < gap)[:, None], move, move * w)
    return c


def hair(cat, panels, rng, count=34_000, keys=20, streak=None):
    """Styled hair from panels. A panel is a sheet between guide curves:
    dict(guides=[points, ...], locks, thick, gap, until, wave, turns, share, gather, even).
    Each is laid twice: a darker, slightly longer layer fills what shows between the locks on top."""
    head, base, P, C, N = cat.face, rgb(cat.k["hair"]), [], [], []
    t = np.linspace(0, 1, keys, dtype=F)
    M4 = np.array(cat.body.matrix_world.inverted() @ cat.head.matrix_world, F)
    clothes = lambda p: cat.torso.core(p @ M4[:3, :3].T + M4[:3, 3]) - cat.k.get("padding", 0.16)
    for q in panels:
        gap = q.get("gap", 0.09) * lerp(0.35, 1.0, np.sin(np.pi * np.clip(t * 1.6, 0, 0.5)))
        G = np.stack([hug(smooth_line(g, keys), head.base, gap, q.get("until", 0.5)) for g in q["guides"]])
        G = np.stack([hug(g, clothes, q.get("thick", 0.07) * 0.6, -1) for g in G])      # rests on the shoulders
        for _ in range(2):
            G[:, 1:-1] = (G[:, :-2] + 2 * G[:, 1:-1] + G[:, 2:]) / 4
        M = 48
        G = np.stack([smooth_line(G[:, k], M) for k in range(keys)], 1)             # (M, keys, 3)
        tan = unit(np.gradient(G, axis=1))
        side = unit(np.gradient(G, axis=0))
        out = unit(np.cross(tan, side))
        out *= np.sign((out * (G - np.array([0, 0.1, -0.1], F))).sum(-1, keepdims=True).mean())
        for under in (True, False):
            n = int(count * q.get("share", 1.0) / DETAIL ** 2 * (0.45 if under else 1.0))
            m = int(q.get("locks", 9) * (1.3 if under else 2.2))
            u = rng.random(n)
            cut = np.cumsum(rng.uniform(0.45, 1.55, m))                                  # locks of unequal width
            cut = np.concatenate([[0], cut / cut[-1]])
            k = np.clip(np.searchsorted(cut, u, "right") - 1, 0, m - 1)
            width = cut[k + 1] - cut[k]
            w = (u - cut[k]) / width - 0.5                                               # place inside the lock
            size = rng.uniform(q.get("even", 0.80) - 0.04, 1.0, m)[k] * rng.uniform(0.86, 1.0, n) * (1 - 0.24 * np.abs(2 * w) ** 1.6) * (1.03 if under else 1.0)
            size = np.minimum(size, 1)[:, None]
            at = size * t[None]
            uu = np.clip(u[:, None] - (w * width)[:, None] * q.get("gather", 0.92) * sstep(0.45, 1.0, t)[None] ** 1.3, 0, 1) * (M - 1)
            i0 = np.minimum(uu.astype(int), M - 2)
            f0 = (uu - i0)[..., None]
            j = at * (keys - 1)
            j0 = np.minimum(j.astype(int), keys - 2)
            g0 = (j - j0)[..., None]
            pick = lambda a: lerp(lerp(a[i0, j0], a[i0, j0 + 1], g0), lerp(a[i0 + 1, j0], a[i0 + 1, j0 + 1], g0), f0)
            c, o, sd = pick(G), unit(pick(out)), unit(pick(side))
            deep = rng.random(n) ** 2.5                                                  # 0 on top of the lock
            dome = np.sqrt(np.clip(1 - (1.85 * w) ** 2, 0, 1))
            thick = q.get("thick", 0.07) * (0.35 + 0.65 * np.sin(np.pi * np.clip(at * 0.85 + 0.12, 0, 1)))
            lift = rng.normal(size=m)[k]                                                 # some locks lie over others
            c = c + o * (thick * ((0.15 if under else 0.55 * dome * (1 - 0.8 * deep) + 0.34) + 0.22 * lift)[:, None])[..., None]
            ph = q.get("turns", 1.6) * 2 * np.pi * at + 0.5 * u[:, None] + rng.normal(size=m)[k][:, None] * (q.get("loose", 0.15) + 0.12)
            amp = q.get("wave", 0.0) * sstep(0.15, 0.55, at)
            c = c + o * (amp * np.sin(ph))[..., None] + sd * (0.6 * amp * np.cos(ph))[..., None]
            stray = np.where(rng.random(n) < 0.03, 0.055, 0.010)[:, None, None]          # a few hairs go their own way
            c = c + stray * rng.normal(size=(n, 1, 3)) * t[None, :, None] ** 2
            nn = unit(o + sd * (1.1 * w)[:, None, None] + pick(tan) * (-0.9 * amp * 9 * np.cos(ph) * 0.5)[..., None])
            nn[..., 1] = np.minimum(nn[..., 1], 0.1)                                     # hair behind the neck still takes light from the front
            P.append(c)
            N.append(unit(nn))
            b = np.broadcast_to(base, (n, 3))
            if streak:                                # a few thin coloured strands
                b = np.where((rng.random(m * 4) < streak[0])[np.minimum((u * m * 4).astype(int), m * 4 - 1)][:, None], rgb(streak[1]), b)
            fine = rng.normal(size=m * 9)[np.minimum((u * m * 9).astype(int), m * 9 - 1)]
            tone = (1 + 0.10 * rng.normal(size=m))[k] * lerp(0.55, 1.10, dome) * (1 - 0.5 * deep) * (1 + 0.13 * fine) * (1 + 0.08 * rng.normal(size=n)) * (0.42 if under else 1.0)
            C.append((b * np.maximum(tone, 0.1)[:, None])[:, None] * lerp(0.62, 1.2, sstep(0, 0.6, t))[None, :, None])
    m = fur_material("hair", soft=0.80, sheen=0.34, white=0.08)
    return strands("hair", np.concatenate(P), np.clip(np.concatenate(C), 0, 1), 0.0046, m, cat.head, np.concatenate(N), taper=0.6, shadow=0.18)


# Studio
def area(name, loc, target, size, power, color=(1, 1, 1), shape=None):
    l = bpy.data.lights.new(name, "AREA")
    l.energy, l.color, l.shape = power, color, shape or "RECTANGLE"
    l.size, l.size_y = size if isinstance(size, tuple) else (size, size)
    o = bpy.data.objects.new(name, l)
    o.location = loc
    o.rotation_euler = (Vector(target) - Vector(loc)).to_track_quat("-Z", "Y").to_euler()
    bpy.context.scene.collection.objects.link(o)
    return o


def studio(rim, key=(1.0, 0.93, 0.84), width=3.35, top=1.74, size=(760, 1000)):
    """Key, fill and two rims in the driver's colour; long lens from a little below."""
    s = bpy.context.scene
    cam = bpy.data.cameras.new("cam")
    co = bpy.data.objects.new("cam", cam)
    s.collection.objects.link(co)
    s.camera = co
    height = width * size[1] / size[0]
    cz = top - height / 2
    dist = 12.5
    cam.sensor_fit, cam.sensor_width = "HORIZONTAL", 36
    cam.lens = 36 * dist / width
    co.location = (0, -dist, cz - 0.9)
    co.rotation_euler = (math.radians(90), 0, 0)
    cam.shift_y = 0.9 / width                # looks up without converging lines
    rim = np.array(rim)
    soft = tuple(lerp(rim / rim.max(), 1, 0.25))
    area("key", (-3.2, -5.0, 3.6), (0, 0, 0), 2.4, 1150, key, "DISK")
    area("fill", (4.5, -5.0, -0.5), (0, 0, -0.3), 4.0, 240, tuple(lerp(rim / rim.max(), 1, 0.75))).visible_glossy = False
    area("rimR", (3.6, 2.6, 1.2), (0, 0, -0.2), (1.6, 4.0), 1200, soft)
    area("rimL", (-3.8, 2.8, 0.6), (0, 0, -0.3), (1.4, 4.0), 950, soft)
    area("top", (0, 2.4, 4.6), (0, 0, 0), 2.0, 330, (1, 1, 1))
    w = bpy.data.worlds.new("w")
    s.world = w
    w.use_nodes = True
    t = w.node_tree
    t.nodes["Background"].inputs[0].default_value = (0.035, 0.034, 0.045, 1)
    # only reflections see this striped studio; it gives gold and lenses their form
    co, sep, ramp, bg, lp, mix = (t.nodes.new(x) for x in ("ShaderNodeTexCoord", "ShaderNodeSeparateXYZ",
                                  "ShaderNodeValToRGB", "ShaderNodeBackground", "ShaderNodeLightPath", "ShaderNodeMixShader"))
    r = ramp.color_ramp
    for p, v in ((0.0, 0.02), (0.36, 0.10), (0.47, 0.55), (0.52, 0.05), (0.62, 0.10), (0.74, 1.0), (0.86, 0.9), (1.0, 0.1)):
        e = r.elements.new(p)
        e.color = (v, v * 0.95, v * 0.9, 1)
    r.elements.remove(r.elements[0])
    m = t.nodes.new("ShaderNodeMath")
    m.operation, m.inputs[1].default_value, m.inputs[2].default_value = "MULTIPLY_ADD", 0.5, 0.5
    link = t.links.new
    link(co.outputs["Generated"], sep.inputs[0])
    link(sep.outputs["Z"], m.inputs[0])
    link(m.outputs[0], ramp.inputs[0])
    link(ramp.outputs[0], bg.inputs[0])
    link(lp.outputs["Is Glossy Ray"], mix.inputs[0])
    link(t.nodes["Background"].outputs[0], mix.inputs[1])
    link(bg.outputs[0], mix.inputs[2])
    link(mix.outputs[0], t.nodes["World Output"].inputs[0])
    s.render.resolution_x, s.render.resolution_y = size


def reset():
    bpy.ops.wm.read_factory_settings(use_empty=True)


def render(path, samples=96, percent=100, threads=3):
    """Render the cat alone (transparent, linear) to an OpenEXR file."""
    s = bpy.context.scene
    s.render.engine = "CYCLES"
    c = s.cycles
    c.samples, c.use_adaptive_sampling, c.use_denoising = samples, True, False
    c.adaptive_threshold = 0.015
    c.max_bounces, c.diffuse_bounces, c.glossy_bounces, c.transmission_bounces = 6, 2, 3, 4
    c.transparent_max_bounces = 8
    c.sample_clamp_direct, c.sample_clamp_indirect = 12.0, 2.0
    c.caustics_reflective = c.caustics_refractive = False
    s.cycles_curves.shape = "RIBBONS"
    s.render.film_transparent = True
    s.render.threads_mode, s.render.threads = "FIXED", threads
    s.render.resolution_percentage = percent
    s.render.image_settings.file_format = "OPEN_EXR"
    s.render.image_settings.color_mode = "RGBA"
    s.render.image_settings.color_depth = "16"
    s.render.filepath = path
    bpy.ops.render.render(write_still=True)


def shoot(samples, percent=100, threads=3):
    """Render; returns linear light with opacity, the surfaces' colours and their normals."""
    s = bpy.context.scene
    layer = s.view_layers[0]
    layer.use_pass_diffuse_color = layer.use_pass_normal = True
    s.use_nodes = True
    t = s.node_tree
    t.nodes.clear()
    folder = tempfile.mkdtemp()
    picture, files = t.nodes.new("CompositorNodeRLayers"), t.nodes.new("CompositorNodeOutputFile")
    files.format.file_format, files.format.color_depth, files.base_path = "OPEN_EXR", "16", folder
    files.file_slots.clear()
    names = "Image", "DiffCol", "Normal"
    for n in names:
        files.file_slots.new(n)
        t.links.new(picture.outputs[n], files.inputs[n])
    render(os.path.join(folder, "all.exr"), samples, percent, threads)
    image, color, normal = (load(os.path.join(folder, n + "0001.exr")) for n in names)
    shutil.rmtree(folder)
    return np.ascontiguousarray(image), color[..., :3], normal[..., :3]


def calm(image, color, normal, grain=0.05):
    """Take the grain out, but leave fur its strands."""
    return smooth(image, np.concatenate([color * 2.5, normal * 0.3], -1), noise=grain, brightest=30.0)


# Finish: backdrop, bloom and tone curve with numpy (no noise, no banding)
def load(path):
    im = bpy.data.images.load(path)
    w, h = im.size
    a = np.empty(w * h * 4, F)
    im.pixels.foreach_get(a)
    bpy.data.images.remove(im)
    return a.reshape(h, w, 4)[::-1]


def blur(a, r, ry=None):
    """Gaussian blur of an image (h, w, c) through the Fourier transform."""
    ry = r if ry is None else ry
    p = int(max(r, ry) * 3)
    a = np.pad(a, ((p, p), (p, p), (0, 0)))
    fy, fx = np.fft.fftfreq(a.shape[0])[:, None, None], np.fft.rfftfreq(a.shape[1])[None, :, None]
    g = np.exp(-2 * np.pi ** 2 * ((r * fx) ** 2 + (ry * fy) ** 2))
    b = np.fft.irfft2(np.fft.rfft2(a, axes=(0, 1)) * g, a.shape[:2], axes=(0, 1))
    return b[p:-p, p:-p].astype(F)


def backdrop(w, h, look):
    """Near black, a soft halo and a neon ring in the driver's colour."""
    main, second, dark = (rgb(look[c]) for c in ("glow", "glow2", "night"))
    y, x = np.mgrid[0:1:h * 1j, 0:1:w * 1j].astype(F)
    x = (x - 0.5) * w / h
    bg = (dark * 0.9 + np.array([0.0035, 0.003, 0.007])) * lerp(1.5, 0.5, y)[..., None]
    halo = np.exp(-((x / 0.36) ** 2 + ((y - 0.43) / 0.33) ** 2))
    bg = bg + (main * 0.030 + second * 0.030 + 0.006) * halo[..., None]
    t = np.zeros((h, w, 3), F)
    r = np.hypot(x, (y - 0.385) * 0.98)
    ring = np.exp(-((r - 0.335) / 0.0022) ** 2) + 0.35 * np.exp(-((r - 0.352) / 0.0010) ** 2)
    t += (ring * lerp(1.0, 0.10, sstep(0.25, 0.62, y)))[..., None] * main
    bg = bg + blur(t, w * 0.007) * 0.6 + blur(t, w * 0.06) * 0.7
    return bg.astype(F)


def tone(x):
    """Filmic curve that keeps hues (linear in, display out)."""
    x = np.maximum(x, 0)
    c = lambda v: np.clip(v * (2.51 * v + 0.03) / (v * (2.43 * v + 0.59) + 0.14), 0, 1)
    top = x.max(-1, keepdims=True)
    y = lerp(c(x), x / np.maximum(top, 1e-6) * c(top), 0.55)
    return np.where(y <= 0.0031308, y * 12.92, 1.055 * y ** (1 / 2.4) - 0.055)


def finish(a, out, look, exposure=0.9, size=(760, 1000), quality=90):
    """Composite the rendered cat over its backdrop and write the picture."""
    h, w = a.shape[:2]
    rng = np.random.default_rng(7)
    c, alpha = a[..., :3], a[..., 3:]
    bg = backdrop(w, h, look)
    img = c + bg * (1 - alpha)
    top = np.maximum(img.max(-1, keepdims=True), 1e-6)
    over = lambda level, most: img * np.clip(top - level, 0, most) / top      # keeps the hue
    hot = over(1.6, 3)
    spark = over(5, 6)                              # small stars on gold and stones
    spark = np.maximum(spark - 3 * blur(spark, w * 0.012), 0)    # not on broad highlights
    img = (img + blur(hot, w * 0.008) * 0.35 + blur(hot, w * 0.035) * 0.30
           + (blur(spark, w * 0.022, w * 0.0008) + blur(spark, w * 0.0008, w * 0.022)) * 0.4)
    y, x = np.mgrid[0:1:h * 1j, -1:1:w * 1j].astype(F)
    img *= (1 - 0.45 * sstep(0.72, 1.02, y))[..., None]
    luma = img @ np.array([0.21, 0.72, 0.07], F)
    img = np.maximum(lerp(luma[..., None], img, 1.08), 0)
    img = tone(img * exposure)
    img = shrink(img, size)
    img = np.clip(img + rng.normal(size=img.shape) * 0.004, 0, 1)
    save(img, out, quality)


def shrink(img, size):
    """Area reduction to (width, height), after the tone curve: smooth edges."""
    for ax, n in ((1, size[0]), (0, size[1])):
        m = img.shape[ax]
        if m != n:
            edge = np.linspace(0, m, n + 1)
            c = np.concatenate([np.zeros_like(img.take([0], ax)), img.cumsum(ax, dtype=np.float64)], ax)
            i = np.minimum(edge.astype(int), m - 1)
            f = (edge - i).reshape([-1 if a == ax else 1 for a in range(3)])
            at = c.take(i, ax) * (1 - f) + c.take(i + 1, ax) * f
            img = (np.diff(at, axis=ax) * n / m).astype(F)
    return img


def save(img, out, quality=90):
    h, w = img.shape[:2]
    im = bpy.data.images.new("out", w, h)
    im.pixels.foreach_set(rgba(img)[::-1].ravel())
    s = bpy.context.scene
    s.view_settings.view_transform, s.view_settings.look = "Standard", "None"
    s.view_settings.exposure, s.view_settings.gamma = 0, 1
    s.render.image_settings.file_format = "PNG" if out.endswith("png") else "WEBP"
    s.render.image_settings.color_mode = "RGB"
    s.render.image_settings.color_depth = "8"
    s.render.image_settings.quality = quality
    im.save_render(out, scene=s)
    bpy.data.images.remove(im)


# The whole cat
class Cat:
    """One driver: cat.root carries cat.body and cat.head (move, turn or animate them)."""

    def __init__(self, look, hair=420_000, seed=1, joints=BUST, **change):
        """look: a row of wardrobe.CAST; change: any of its values, for this cat only;
        joints: BUST, STAND, DRIVE or your own."""
        self.k = look = {**look, **change}
        hair = int(hair / DETAIL ** 2)
        rng = np.random.default_rng(seed)
        self.root = empty("cat")
        self.body = empty("body", (0, 0, look.get("neck_up", NECK_UP)), self.root)
        self.head = empty("head", (0, 0, 0), self.root)
        rad = lambda v: [math.radians(a) for a in v]
        self.head.rotation_euler, self.body.rotation_euler = rad(look["turn"]), rad(look["stance"])
        bpy.context.view_layer.update()
        fur = fur_material(sheen=look.get("gloss", 0.10))
        self.face = Head(look)
        self.face.fur(self.face.skin_mesh(self.head), self.head, hair, rng, fur)
        add_eyes(look, self.head, self.head.matrix_world.inverted() @ Vector(look.get("gaze", (0, -12, -0.4))))
        add_nose(look, self.head)
        add_whiskers(self.head, rng)
        self.torso = Body(look, joints, look.get("build", 1.0))
        cover = look["outfit"](self.torso, look, self.body, rng)
        self.torso.fur(self.body, lambda P: np.maximum(cover(P), self.torso.ends(P)), hair // 3, rng, fur)
        look["props"](self)
        if "legs" in joints:
            tail(self.torso, self.body, rng, fur)
            shoes(self.torso, self.body)


def portrait(look, out, samples=16, percent=125, threads=3):
    """Build, render and finish one portrait."""
    reset()
    Cat(look)
    studio(rgb(look["color"]))
    finish(calm(*shoot(samples, percent, threads)), out, look)
