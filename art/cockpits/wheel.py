"""The six steering wheels, seen from the front. 1 unit = 100 pixels of the finished picture; the origin is the turning point.

    blender -b --python wheel.py -- muzzo [samples]
"""
import math
import os
import sys

sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
import kit
from kit import Kit, even, lathe, mirror, rounded, smooth, stitches, tube
import bpy
import numpy as np
import light
import tables as T
from character import LOOK, palette
from solids import poly, smax

# rim: middle line of the right half from its upper end; thick: radius at the hand, elsewhere; split: where the cover changes; plate: right half from the top; window: room for the fingers
STYLE = dict(
    muzzo=dict(rim=[(3.40, 2.40), (3.82, 2.06), (3.95, 1.55), (3.92, .8), (3.92, -.6), (3.86, -1.15), (3.45, -1.85), (2.7, -2.32), (1.4, -2.46), (0, -2.46)], thick=(.38, .36),
               split=(1.50, -1.05),
               plate=[(0, 1.98), (1.78, 1.98, .1), (2.35, 1.72, .2), (3.9, 1.52, .1), (3.9, -1.05, .1), (2.95, -1.2, .3), (2.42, -1.5, .3), (1.9, -2.5), (0, -2.5)],
               window=[(2.68, .98, .15), (3.66, 1.10, .15), (3.66, -.62, .2), (2.95, -.66, .2), (2.68, -.30, .15)],
               hole=[(.95, -1.72, .08), (1.55, -1.72, .1), (1.25, -2.18, .08), (.75, -2.18, .08)]),
    whale=dict(rim=[(0, 2.50), (2.2, 2.46), (3.45, 2.16), (3.90, 1.45), (3.92, .7), (3.92, -.7), (3.86, -1.35), (3.35, -2.12), (2.2, -2.46), (0, -2.50)], thick=(.38, .32),
               split=(1.45, -1.05),
               plate=[(0, 1.98), (1.75, 1.98, .3), (2.4, 1.62, .4), (3.9, 1.46, .2), (3.9, -.95, .2), (2.7, -1.05, .5), (1.6, -1.35, .5), (1.15, -2.45), (0, -2.45)],
               window=[(2.66, .92, .25), (3.66, .98, .2), (3.66, -.52, .25), (2.9, -.54, .3), (2.66, -.2, .2)]),
    mev=dict(rim=[(3.22, 2.26), (3.90, 1.86), (3.98, 1.40), (3.92, .8), (3.92, -.5), (3.84, -1.1), (3.50, -1.8), (3.02, -2.20)], thick=(.38, .35), split=(1.45, -.95),
             plate=[(0, 2.16), (1.9, 2.16, .05), (2.5, 1.86, .05), (3.95, 1.62, .05), (3.95, -.95, .05), (2.85, -1.0, .05), (2.1, -1.7, .05), (1.2, -2.1, .05), (0, -2.1)],
             window=[(2.70, 1.16, .05), (3.66, 1.24, .05), (3.66, -.50, .05), (3.0, -.50, .05), (2.70, -.1, .05)], hole=[(.5, -1.45), (1.35, -1.45), (1.0, -1.85), (.5, -1.85)]),
    luna=dict(rim=[(2.95, 2.26), (3.60, 2.08), (3.94, 1.5), (3.92, .7), (3.92, -.5), (3.78, -1.15), (3.15, -1.86), (2.1, -2.24), (0, -2.32)], thick=(.38, .31), split=(1.45, -1.0),
              plate=[(0, 2.16), (1.7, 2.16, .5), (2.7, 1.80, .6), (3.9, 1.58, .2), (3.9, -.86, .2), (2.7, -.95, .7), (1.7, -1.4, .6), (1.1, -2.3), (0, -2.3)],
              window=[(2.84, 1.14, .25), (3.66, 1.18, .2), (3.66, -.42, .3), (2.95, -.44, .4), (2.76, .1, .2)]),
    ronin=dict(rim=[(3.15, 2.26), (3.84, 1.90), (3.96, 1.45), (3.92, .8), (3.92, -.6), (3.82, -1.3), (3.15, -2.14), (2.2, -2.3), (0, -2.3)], thick=(.38, .33), split=(1.45, -1.0),
               plate=[(0, 2.16), (1.8, 2.16, .1), (2.6, 1.80, .1), (3.9, 1.60, .1), (3.9, -.90, .1), (2.8, -.98, .2), (1.9, -1.5, .2), (1.6, -2.35), (0, -2.35)],
               window=[(2.70, 1.14, .1), (3.66, 1.20, .1), (3.66, -.45, .1), (2.9, -.45, .1), (2.70, -.1, .1)]),
    paws=dict(rim=[(2.88, 2.24), (3.56, 2.06), (3.92, 1.45), (3.92, .7), (3.92, -.5), (3.80, -1.2), (3.2, -1.92), (2.1, -2.27), (0, -2.34)], thick=(.38, .30), split=(1.45, -1.0),
              plate=[(0, 2.16), (1.75, 2.16, .35), (2.5, 1.78, .5), (3.9, 1.56, .2), (3.9, -.88, .2), (2.7, -.96, .6), (1.5, -1.3, .5), (.95, -2.3), (0, -2.3)],
              window=[(2.74, 1.10, .25), (3.66, 1.16, .2), (3.66, -.42, .3), (2.95, -.44, .4), (2.72, 0, .2)]))
HAND, FOOT = dict(ronin="soft", paws="soft"), dict(whale="hide", ronin="hide", paws="hide")


def height(key):
    return T.WHEEL[key][0][1] / 100


def button(key, name):
    """Centre x, z, radius and top of a button: mine, missile or nitro."""
    x, y, r = T.WHEEL[key][("mine", "missile", "nitro").index(name) + 2]
    return (x - .5) * 9, (.5 - y) * height(key), r * 9, -.50


def line(key):
    """Middle line of the rim, from its right end round the foot to its left end."""
    half = STYLE[key]["rim"]
    if half[0][0] == 0:
        return smooth(mirror(half)[:-1] if half[-1][0] else half + [(-x, z) for x, z in half[-2:0:-1]], closed=True), True
    if half[-1][0] == 0:
        return smooth(half + [(-x, z) for x, z in half[-2::-1]]), False
    return smooth(half), False


def radius(key, z):
    a, b = STYLE[key]["thick"]
    hi, lo = STYLE[key]["split"]
    t = np.clip((z - lo + .5) / 1.0, 0, 1)
    swell = .022 * np.cos((z - (hi + lo) / 2) * 4.2) * np.clip(1.5 - np.abs(z - (hi + lo) / 2), 0, 1)
    return b + (a - b) * t * t * (3 - 2 * t) + swell


def grip(key):
    """Where the left hand holds the rim: x and thickness."""
    p, _ = line(key)
    x, z = min(p[p[:, 0] > 1.5], key=lambda q: abs(q[1] - .3))
    return -x, float(radius(key, z))


def build(key):
    k = Kit("wheel_" + key, palette(key, 1.5), .028)
    hh = height(key) / 2
    rim(k, key)
    plate(k, key, hh)
    screen(k, key)
    for n in ("mine", "missile", "nitro"):
        push(k, *button(key, n), n)
    extras(k, key, hh)
    return k.finish()


def rim(k, key):
    s = STYLE[key]
    path, closed = line(key)
    D = poly([tuple(p) for p in path], .02, 1.2, closed=False)
    if closed:
        near = poly([tuple(p) for p in path], .02, 1.2)
        D = lambda u, v, g=near: np.abs(g(u, v))                        # noqa: E731
    hi, lo = s["split"]
    twin = path[-1][0] > .5                                             # two separate grips

    def body(x, y, z):
        a = np.abs(x) if twin else x
        return np.hypot(D(a, z), y / 1.08) - radius(key, z)
    box = (-4.7, -.75, -3), (4.7, .75, 3)
    zones = dict(tip=lambda x, y, z: smax(body(x, y, z), hi + .035 - z, .05), hand=lambda x, y, z: smax(smax(body(x, y, z), z - hi + .035, .05), lo + .035 - z, .05),
                 foot=lambda x, y, z: smax(body(x, y, z), z - lo + .035, .05))
    for name, mat in (("tip", FOOT.get(key, "soft")), ("hand", HAND.get(key, "hide")), ("foot", FOOT.get(key, "soft"))):
        k.add("rim_" + name, mat, zones[name], *box)
    k.add("rim_core", "metal", lambda x, y, z: np.maximum(body(x, y, z) - .012, np.minimum(np.abs(z - hi), np.abs(z - lo)) - .045), *box, h=.02)
    # a seam runs along the inside, where the thumbs rest
    side = path if not twin else path
    for sgn in (1, -1):
        P, d = even(side * (sgn, 1), .02)
        n = np.stack([d[:, 1], -d[:, 0]], 1)
        n *= -np.sign((n * P).sum(1))[:, None] if not closed else np.where((n * P).sum(1) > 0, -1, 1)[:, None]
        r = radius(key, P[:, 1])[:, None]
        N = np.column_stack([n[:, 0] * .72, np.full(len(P), -.70), n[:, 1] * .72])
        Q = np.column_stack([P[:, 0], np.zeros(len(P)), P[:, 1]]) + N * r * (1, 1.08, 1)
        keep = np.minimum(np.abs(P[:, 1] - hi), np.abs(P[:, 1] - lo)) > .09
        if not twin and sgn < 0:
            break
        for run in np.split(np.arange(len(P)), np.flatnonzero(np.diff(keep.astype(int))) + 1):
            if keep[run[0]] and len(run) > 8:
                k.raw("thread", "stitch", *stitches(Q[run], N[run], .085, .105, .014, .55))
                k.raw("seam", "black", *tube(Q[run] - N[run] * .004, .011, 6))


def plate(k, key, hh):
    s = STYLE[key]
    out = poly(mirror(s["plate"]), .02, 1.2)
    holes = [poly(s[n], .02, 1.2) for n in ("window", "hole") if n in s]

    def flat(x, z):
        f = out(x, z)
        for g in holes:
            f = smax(f, -g(np.abs(x), z), .06)
        return f
    box = (-4.3, -.6, -3), (4.3, .6, 3)
    k.add("plate", "plate", lambda x, y, z: smax(flat(x, z) + .05, np.abs(y + .10) - .13, .07), *box)
    k.add("frame", "metal", lambda x, y, z: smax(smax(flat(x, z), np.abs(y - .06) - .13, .04), -.10 - y), *box)
    if key in ("mev", "luna"):                                          # a thin light along the edge
        w = np.linspace(0, 2 * np.pi, 900)[:-1]
        r = np.full(len(w), 1.2)
        for _ in range(120):
            r += np.clip(-.10 - out(r * np.cos(w), r * np.sin(w)), -.1, .1) * .7
        k.raw("edge", "glow", *tube(np.stack([r * np.cos(w), 0 * w - .235, r * np.sin(w)], 1), .016, 6, closed=True))


def screen(k, key):
    """Dark recess and bezel for the display that the game draws."""
    x0, y0, x1, y1 = T.WHEEL[key][1]
    hh = height(key)
    w, h = (x1 - x0) * 9 * 1.17, (y1 - y0) * hh * 1.15
    w, h = (w, w / 1.66) if w / 1.66 <= h else (h * 1.66, h)
    cx, cz = ((x0 + x1) / 2 - .5) * 9, (.5 - (y0 + y1) / 2) * hh

    def rect(x, z, g, r=.20):
        p, q = np.abs(x - cx) - w / 2 - g + r, np.abs(z - cz) - h / 2 - g + r
        return np.hypot(np.maximum(p, 0), np.maximum(q, 0)) + np.minimum(np.maximum(p, q), 0) - r
    box = (cx - w, -.7, cz - h), (cx + w, .3, cz + h)
    k.add("housing", "shell", lambda x, y, z: smax(smax(rect(x, z, .15, .26), np.abs(y + .2) - .22, .08), -smax(rect(x, z, -.01), y + .34), .02), *box)
    k.add("bezel", "metal", lambda x, y, z: smax(np.abs(rect(x, z, .045, .22)) - .030, np.abs(y + .415) - .03, .02), *box, h=.018)
    k.add("glass", "gloss", lambda x, y, z: smax(rect(x, z, -.01), np.abs(y + .32) - .03, .02), *box)
    for a in (-1, 1):
        for b in (-1, 1):
            bolt(k, cx + a * (w / 2 + .02), cz + b * (h / 2 + .02), .055, -.47)


def push(k, x, z, r, top, name):
    """A painted button: guard ring, then a domed cap in its colour."""
    k.raw(name + "_ring", "metal", *lathe(rounded([(r * 1.03, -.02), (r * 1.06, .06), (r * 1.26, .06), (r * 1.34, -.06), (r * 1.36, -.25)], .03), (x, top + .06, z)))
    k.raw(name + "_seat", "black", *lathe(rounded([(0, 0), (r * 1.08, 0), (r * 1.08, -.2)], .02), (x, top + .10, z)))
    t = np.linspace(0, 1, 9)
    k.raw(name, name, *lathe([(r * .98 * math.sin(a), .075 * math.cos(a)) for a in t * math.pi / 2] + [(r * .98, -.12)], (x, top + .05, z)))


def bolt(k, x, z, r, y, mat="steel"):
    k.raw("bolt", mat, *lathe(rounded([(0, -.6 * r), (.42 * r, -.6 * r), (.48 * r, 0), (.95 * r, 0), (r, -.12 * r), (r, -r)], .1 * r), (x, y, z), sides=24))
    k.raw("socket", "black", *lathe([(0, 0), (.42 * r, 0)], (x, y + .58 * r, z), sides=6))


def knob(k, x, z, r, y, turn=.6):
    """Knurled switch with a pointer."""
    k.raw("knob", "metal", *lathe(rounded([(0, .16), (.62 * r, .16), (.70 * r, .20), (.86 * r, .20), (r, .13), (r, -.12), (1.08 * r, -.16)], .035), (x, y, z), sides=180,
                                  wobble=lambda w: .022 * np.sign(np.sin(30 * w)) * np.abs(np.sin(30 * w)) ** .5))
    k.raw("base", "shell", *lathe(rounded([(0, -.05), (1.30 * r, -.05), (1.42 * r, -.16), (1.42 * r, -.3)], .05), (x, y, z)))
    d = np.array([math.sin(turn), 0, math.cos(turn)])
    k.raw("mark", "white", *tube(np.array([x, y - .205, z]) + d * np.array([[.25], [.82]]) * r, .022, 8))
    for a in np.linspace(-2.2, 2.2, 9):
        k.raw("tick", "white", *tube(np.array([x, y + .05, z]) + np.array([math.sin(a), 0, math.cos(a)]) * np.array([[1.18], [1.30]]) * r, .009, 6))


def extras(k, key, hh):
    """Switches, bolts, badge and paddles."""
    low = -1.02 if key in ("muzzo", "whale") else -.95
    bx = 1.55 if key != "whale" else 1.25
    if key not in ("whale", "paws"):
        knob(k, -bx, low, .30, -.32, -.7)
        knob(k, bx, low, .30, -.32, .5)
    low5 = key in ("muzzo", "whale")
    for x in (-2.85, 2.85):
        bolt(k, x, 1.32 if low5 else 1.46, .085, -.26)
        bolt(k, x, -.90 if low5 else -.70, .085, -.26)
    if key == "whale":
        paddles(k)
    badge(k, key, 0, low - (.42 if key == "whale" else .05), .40)


def paddles(k):
    """Blades behind the spokes, for the car that shifts by them."""
    blade = poly([(2.2, 1.0, .2), (3.42, 1.16, .2), (3.46, -.46, .25), (2.75, -.62, .25), (2.2, .2, .2)], .02, 1.2)
    k.add("paddle", "steel", lambda x, y, z: smax(blade(np.abs(x), z), np.abs(y - .60) - .05, .04), (-3.8, .4, -1), (3.8, .8, 1.5))


def badge(k, key, x, z, r):
    k.raw("hub", "metal", *lathe(rounded([(r * .86, .02), (r * .90, .08), (r * 1.05, .08), (r * 1.14, -.03), (r * 1.16, -.2)], .03), (x, -.30, z)))
    k.raw("face", "gloss", *lathe([(0, .03), (r * .5, .025), (r * .9, 0)], (x, -.30, z)))
    from signs import symbol
    k.add("sign", "metal", lambda a, y, c: smax(symbol(key, (a - x) / r * 1.35, (c - z) / r * 1.35) * r / 1.35, np.abs(y + .345) - .035, .015), (x - r, -.45, z - r),
          (x + r, -.25, z + r), h=.012)


def stage(key, samples=24, scale=1.0):
    """Camera, light and settings; the same for everything that lies on the wheel."""
    light.front(LOOK[key], 9, height(key), T.WHEEL[key][0], samples, scale)


if __name__ == "__main__":
    a = sys.argv[sys.argv.index("--") + 1:]
    bpy.ops.wm.read_factory_settings(use_empty=True)
    build(a[0])
    stage(a[0], int(a[1]) if len(a) > 1 else 16, 1.5)
    light.save(light.shoot(T.WHEEL[a[0]][0]), "volante-" + a[0])
    kit.leave()
