"""Wheels: tyre, rim, brake; and their pictures for the game, which turns them itself."""
import math
import bpy
import numpy as np
from grain import average
from letters import text
from measure import rim_share
from solids import smax, smin
from studio import render, save


def build(car):
    car.hubs = {}                              # (0 front or 1 rear, 1 left or -1 right) -> empty
    for i, w in enumerate(car.s["wheels"]):
        parts = wheel(car, w)
        for side in (1, -1):
            e = bpy.data.objects.new("wheel", None)
            bpy.context.scene.collection.objects.link(e)
            e.parent = car.root
            e.location = (w["x"], side * w["y"], w["r"])
            e.rotation_euler = (0, 0, 0 if side > 0 else math.pi)
            car.hubs[i, side] = e
            for p in parts:
                o = p if side > 0 else p.copy()
                if side < 0:
                    bpy.context.scene.collection.objects.link(o)
                o.parent = e
                o.pass_index = 1 + i + (0 if side < 0 else 2)


def wheel(car, w):
    R, hw = w["r"], w["w"] / 2
    rr = R * w.get("rim", 0.74)
    n = w.get("spokes", 5)
    lo, hi = (-R - 0.04, -hw - 0.04, -R - 0.04), (R + 0.04, hw + 0.05, R + 0.04)

    def tyre(x, Y, z):
        q, th = np.hypot(x, z), np.arctan2(z, x)
        f = smax(q - R, np.abs(Y) - hw + 0.25 * np.maximum(np.abs(q - (R + rr) / 2) - 0.06, 0), 0.10)
        f = smax(f, rr - 0.02 - q, 0.03)
        for c in (0.0, 0.36):
            f = smax(f, -smax(np.abs(np.abs(Y) - c * hw) - 0.016, -(q - R + 0.035)), 0.01)
        k = 26
        g = np.abs((th * k / (2 * np.pi) + 0.9 * np.abs(Y) / hw) % 1 - 0.5) * (2 * np.pi * R / k) - 0.018
        return smax(f, -smax(smax(g, 0.46 * hw - np.abs(Y)), -(q - R + 0.03)), 0.01)

    def fold(x, z, n):
        q, th = np.hypot(x, z), np.arctan2(x, z)
        a = np.abs((th * n / (2 * np.pi) + 0.5) % 1 - 0.5) * (2 * np.pi / n)
        return q, q * np.cos(a), q * np.sin(a)

    def seg(u, v, a, b):
        e = (b[0] - a[0], b[1] - a[1])
        t = np.clip(((u - a[0]) * e[0] + (v - a[1]) * e[1]) / (e[0]**2 + e[1]**2), 0, 1)
        return np.hypot(u - a[0] - t * e[0], v - a[1] - t * e[1])

    def rim(x, Y, z):
        q, u, v = fold(x, z, n)
        face = hw - 0.03 - 0.20 * np.clip(1 - q / rr, 0, 1) ** 1.3          # concave
        if w.get("style", "y") == "y":
            d = np.minimum(seg(u, v, (0, 0), (0.42 * rr, 0)) - 0.055, seg(u, v, (0.40 * rr, 0.0), (rr, 0.24 * rr)) - 0.040)
        elif w["style"] == "blade":
            d = seg(u, v, (0, 0), (rr, 0)) - 0.05 - 0.07 * q / rr
        elif w["style"] == "disc":                                            # closed, with slots
            d = smax(q - rr, 0.035 + 0.03 * q / rr - seg(u, v, (0.50 * rr, 0), (0.80 * rr, 0)), 0.02)
        else:                                                                 # many thin spokes
            d = seg(u, v, (0, 0), (rr, 0)) - 0.030
        f = smax(d, np.abs(Y - face + 0.05) - 0.05, 0.035)
        f = smin(f, smax(q - 0.15 * R / 0.7, np.abs(Y - hw + 0.22) - 0.07, 0.03), 0.04)
        lip = smax(np.abs(q - rr + 0.015) - 0.035, np.abs(Y - hw + 0.05) - 0.06, 0.03)
        barrel = smax(np.abs(q - rr + 0.02) - 0.018, np.abs(Y) - hw + 0.03)
        return smin(smin(smax(f, q - rr), lip, 0.03), barrel, 0.02)

    def disc(x, Y, z):
        q, u, v = fold(x, z, 20)
        f = smax(q - 0.76 * rr, np.abs(Y - hw + 0.34) - 0.022)
        f = np.maximum(f, 0.30 * rr - q)
        return np.maximum(f, 0.018 - np.minimum(np.hypot(u - 0.62 * rr, v), np.hypot(u - 0.48 * rr, v)))

    def caliper(x, Y, z):
        q, th = np.hypot(x, z), np.arctan2(z, x if w["x"] < 0 else -x)
        a = (np.abs(np.arctan2(np.sin(th - 0.35), np.cos(th - 0.35))) - 0.52) * q
        return smax(smax(np.abs(q - 0.70 * rr) - 0.13 * rr, a, 0.04), np.abs(Y - hw + 0.32) - 0.085, 0.04)

    def back(x, Y, z):
        return smax(np.hypot(x, z) - rr, np.abs(Y + hw - 0.12) - 0.03)

    def nut(x, Y, z):
        q, u, v = fold(x, z, 6)
        return smax(u - 0.065, np.abs(Y - hw + 0.15) - 0.04, 0.012)

    def ring(x, Y, z):
        q = np.hypot(x, z)
        return smax(np.abs(q - (rr + 0.028)) - 0.010, np.maximum(np.abs(tyre(x, Y, z)) - 0.008, -Y))
    word, _ = text("NINE LIVES", 0.36 * (R - rr), 0.20, 0)
    middle = 0.48 * rr + 0.52 * R

    def brand(x, Y, z):                             # raised letters, twice around the sidewall
        q, th = np.hypot(x, z), np.arctan2(-x * np.sign(z), np.abs(z))
        return smax(word(th * middle, (q - middle)), np.maximum(np.abs(tyre(x, Y, z)) - 0.010, -Y), 0.003)
    h = min(car.h, 0.012)
    return [car.add(name, f, lo, hi, m, even=False, h=h) for name, f, m in (
        ("tyre", tyre, "rubber"), ("rim", rim, "rim"), ("disc", disc, "steel"), ("caliper", caliper, "caliper"),
        ("back", back, "dark"), ("nut", nut, "neon"), ("ring", ring, "trim"), ("brand", brand, "mark"))]


def cells(car, stage, files, path, samples=24, size=256, rt=126):
    """Cells of the wheel texture: parts of the right front wheel, seen square from the side."""
    (rig, cam), sc, w = stage, bpy.context.scene, car.s["wheels"][0]
    rim = w["r"] * rim_share(w)
    meshes = [o for o in car.root.children_recursive if o.type == "MESH"]
    rig.rotation_euler = (0, 0, 0)
    cam.rotation_euler = (math.pi / 2, 0, 0)
    cam.location = (w["x"], -40, w["r"])
    sc.render.resolution_x = sc.render.resolution_y = 2 * size
    for cell, parts, radius in (("aro", ("rim", "nut"), rim), ("pinca", ("caliper",), rim), ("disco", ("disc",), rim),
                                ("pneu", ("tyre", "ring", "brand"), w["r"])):
        for o in meshes:
            o.hide_render = o.parent != car.hubs[0, -1] or o.name.split(".")[0] not in parts
        cam.data.ortho_scale = size / rt * radius
        a, _ = render("%s_%s.png" % (path, cell), samples, 2, files)
        if cell == "disco":                         # the blurred twin: the mean of many turned copies
            save(average(np.stack([turned(a, t) for t in np.arange(180) * math.pi / 90]), 0), "%s_%sb.png" % (path, cell))
    for o in meshes:
        o.hide_render = False


def turned(a, t):
    size = len(a)
    v, u = np.mgrid[:size, :size] - (size - 1) / 2
    i = np.rint((size - 1) / 2 + v * math.cos(t) - u * math.sin(t)).astype(int)
    j = np.rint((size - 1) / 2 + v * math.sin(t) + u * math.cos(t)).astype(int)
    return a[np.clip(i, 0, size - 1), np.clip(j, 0, size - 1)]


def shapes(heading, visible, path):
    """Save the visible shapes of the two wheels on the camera side, for the cut-out image. Returns {f, r: place [x, y, w, h]}."""
    side, out = "right" if 0 < heading % 360 < 180 else "left", {}
    for name, axle in (("f", "front "), ("r", "rear ")):
        a = visible[axle + side][::-1]              # rows from the top
        cover = a[..., 0] * a[..., 3]
        ys, xs = np.where(cover > 0.02)
        if len(xs):
            x, y = int(xs.min()), int(ys.min())
            place = [x, y, int(xs.max()) + 1 - x, int(ys.max()) + 1 - y]
            cut = np.full((place[3], place[2], 4), 0.02, np.float32)
            cut[..., 3] = cover[y:y + place[3], x:x + place[2]]
            save(cut[::-1], "%s_%s.png" % (path, name))
            out[name] = place
    return out
