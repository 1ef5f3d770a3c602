"""Strands: scattered, groomed into locks and drawn as hair curves."""
import bpy
import numpy as np
from mathutils import kdtree

from . import meshes
from .maths import F, lerp, noise, sstep, unit
from .meshes import mesh_data, rgba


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
    p, n = scatter(ob, int(count / meshes.DETAIL ** 2), weight, rng)
    f = np.array(flow, F) + 0.6 * np.stack([noise(p, 5, k) for k in (1, 2, 3)], -1)
    P, shade = groom(p, n, f, length, lift, rng, clump=0.75, lock=0.07, jitter=0.2, border=0.82)
    t = np.linspace(0, 1, P.shape[1])[None, :, None]
    col = (color(p) * shade[:, None])[:, None] * lerp(0.7, 1.1, t ** 0.7)
    return strands(ob.name + ".fur", P, np.clip(col, 0, 1), 0.0038, mat, parent, n, shadow=0.15)
