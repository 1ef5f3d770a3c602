"""Eyes, nose, tooth and whiskers."""
import math

import bpy
import numpy as np
from mathutils import Vector

from .maths import F, lerp, rgb, sstep
from .shapes import capsule, ellipsoid, smax, smin
from .meshes import rgba, solid, sphere
from .materials import fur_material, material
from .fur import strands
from .head import EYE, EYE_R, NOSE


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


def add_laugh(head, parent):
    """Teeth and tongue of an open mouth."""
    tooth, tongue = material("tooth", (0.95, 0.92, 0.85), 0.2, Clearcoat=0.6), material("tongue", rgb("#DB5F70"), 0.35, Clearcoat=0.4)
    top = np.concatenate([head.mouth[1][::-1], head.mouth[2][1:]])
    at = lambda line, x: np.array([x, np.interp(x, line[:, 0], line[:, 1]) + 0.07, np.interp(x, line[:, 0], line[:, 2]) + 0.02], F)
    for x, long, r in ((0.21, 0.18, 0.042), (0.135, 0.07, 0.026), (0.085, 0.065, 0.026), (0.035, 0.06, 0.024)):
        for s in (-1, 1):
            p = at(top, s * x)
            solid("tooth", lambda P: capsule(P, p, p - np.array([0.03 * s * x, 0, long], F), r, r * 0.2), p - 0.25, p + 0.1, 0.007, tooth, parent)
    z = head.jaw[7][2] + 0.10
    halves = lambda P: smin(*(ellipsoid(P, (0.10 * s, -0.60, z), (0.17, 0.28, 0.12)) for s in (-1, 1)), 0.05)
    solid("tongue", halves, (-0.35, -1.0, z - 0.2), (0.35, -0.2, z + 0.2), 0.012, tongue, parent)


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
