"""Splitter, skirts, diffuser, wing, exhausts and mirrors."""
import numpy as np
from letters import text
from solids import box, poly, segment, smax, smin


def build(car):
    s = car.s
    L = s["length"] / 2

    def outline(x, y, grow):                    # the body's plan at bumper height
        return car.skin0(x, y, np.full_like(x, 0.42)) - grow

    def floor(x, y, z):
        f = smax(outline(x, y, s.get("skirt", 0.05)), np.abs(z - 0.17) - 0.035, 0.02)
        return car.arches(f, x, y, z)
    car.add("floor", floor, car.lo, (L + 0.1, car.hi[1], 0.4), "carbon")

    def line(x, y, z):
        f = smax(smax(outline(x, y, s.get("skirt", 0.05) + 0.012), -outline(x, y, -0.03)), np.abs(z - 0.185) - 0.014)
        return car.arches(f, x, y, z, 0.02)
    car.add("glowline", line, car.lo, (L + 0.1, car.hi[1], 0.4), "neon")

    def fins(x, y, z):
        d = np.abs((y / 0.30) % 1 - 0.5) * 0.30 - 0.020
        r = np.maximum(car.skin0(x, y, np.maximum(z, 0.40)) - 0.01, x + L - 0.9)
        return np.maximum(np.maximum(d, r), np.maximum(y - 1.34, np.abs(z - 0.34) - 0.16))
    car.add("fins", fins, (-L - 0.1, 0, 0.08), (-L + 1.0, 1.5, 0.6), s.get("fins", "carbon"))

    def lips(x, y, z):
        f0, out = car.skin0(x, y, z), np.ones_like(x)
        for w in s["wheels"]:
            q = np.hypot(x - w["x"], z - w["r"]) - w["r"] - w.get("gap", 0.06)
            g = smax(smax(np.abs(q - 0.035) - 0.035, np.abs(f0 + 0.01) - 0.045, 0.02), w["y"] - y)
            out = np.minimum(out, g)
        return smax(out, 0.2 - z)
    car.add("lips", lips, car.lo, car.hi, s.get("lips", "carbon"))

    if s.get("wing"):
        wing(car, s["wing"])
    if s.get("fin"):
        blade = poly(s["fin"])
        car.add("fin", lambda x, y, z: smax(blade(x, z), np.abs(y) - 0.035, 0.02), (car.lo[0], 0, 0.8), (1.0, 0.1, car.hi[2]), "paint")

    for ey, ez, er in s.get("exhausts", []):
        ex = -L + s.get("exhaust_in", 0.12)

        def pipe(x, y, z, ey=ey, ez=ez, er=er):
            q = np.hypot(y - ey, z - ez)
            return smax(np.abs(q - er + 0.02) - 0.022, np.abs(x - ex - 0.15) - 0.2, 0.02)
        box3 = (ex - 0.1, 0, ez - er - 0.05), (ex + 0.4, ey + er + 0.05, ez + er + 0.05)
        car.add("pipe", pipe, *box3, s.get("pipe_mat", "trim"))
        car.add("hot", lambda x, y, z, ey=ey, ez=ez, er=er: smax(np.hypot(y - ey, z - ez) - er + 0.02, np.abs(x - ex - 0.2) - 0.03),
                 *box3, "dark")

    mx, my, mz = s["mirror"]

    def mirror(x, y, z):
        f = box(x + 0.25 * (y - my), y, z, (mx, my, mz), (0.12, 0.20, 0.095), 0.085)
        return smin(f, segment(x, y, z, (mx + 0.1, my - 0.30, mz - 0.26), (mx, my - 0.05, mz - 0.02), 0.045), 0.08)
    car.add("mirror", mirror, (mx - 0.4, my - 0.6, mz - 0.4), (mx + 0.4, my + 0.3, mz + 0.2), s.get("mirror_mat", "trim"))


def wing(car, w):
    x0, z0, half, chord = w["x"], w["z"], w["half"], w["chord"]
    ends = w.get("ends", "trim")
    lo, hi = (x0 - chord, 0, z0 - 0.4), (x0 + chord, half + 0.1, z0 + 0.25)

    def above(x, y, z):                             # height over the curved middle of the blade
        u = x - x0
        return z - z0 + 0.16 * u + 0.25 * u * u + w.get("dip", 0) * np.clip(1 - np.abs(y) / half, 0, 1)

    def blade(x, y, z):
        u = np.abs(x - x0)
        return smax(smax(u - chord / 2, np.abs(above(x, y, z)) - 0.055 + 0.05 * u / chord, 0.03), np.abs(y) - half, 0.02)
    car.add("wing", blade, lo, hi, w.get("mat", "matt"))
    name, _ = text(w["name"], 0.46 * chord, 0.22)
    car.add("name", lambda x, y, z: smax(smax(name(y, x0 - x + 0.02), blade(x, y, z) - 0.012, 0.004), -above(x, y, z)),
            (lo[0], -half, lo[2]), hi, ends, even=False, h=0.010)

    def flap(x, y, z):
        return smax(smax(np.abs(x - x0 + chord / 2) - 0.025, np.abs(above(x, y, z) - 0.03) - 0.045, 0.015), y - half)
    car.add("flap", flap, lo, hi, ends)
    plan = poly([(x0 - chord * 0.62, z0 + 0.09, .04), (x0 + chord * 0.35, z0 + 0.06, .05), (x0 + chord * 0.62, z0 - 0.12, .05),
                 (x0 + chord * 0.2, z0 - 0.28, .06), (x0 - chord * 0.55, z0 - 0.20, .04)])
    car.add("ends", lambda x, y, z: smax(plan(x, z), np.abs(y - half) - 0.035, 0.02), (lo[0], half - 0.1, z0 - 0.45), hi, ends)
    neck = poly([(x0 - 0.12, z0), (x0 + 0.14, z0), (x0 + 0.42, z0 - 0.55), (x0 + 0.08, z0 - 0.55)])
    ys = w.get("strut", 0.75)
    car.add("neck", lambda x, y, z: smax(neck(x, z), np.abs(y - ys) - 0.03, 0.015), (x0 - 0.4, ys - 0.1, z0 - 0.6), (x0 + 0.6, ys + 0.1, z0 + 0.05),
            w.get("necks", "carbon"))
