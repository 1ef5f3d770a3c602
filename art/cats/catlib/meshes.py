"""Fields and points turned into mesh objects."""
import math

import bpy
import numpy as np

from .maths import F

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
