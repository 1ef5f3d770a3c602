"""Drawings on the car: outlines seen from the side, the top, the front or the rear."""
import math
import numpy as np
from solids import poly


def R(view, points, lim=None, line=False):
    """Drawing on the car, seen from `view`: side (x, z), top (x, y), front or rear (y, z).

    Points may carry a corner radius. A drawing that starts and ends on y = 0 is completed to the other side.
    lim keeps it to one face of the car: side y > lim, top z > lim, front x > lim, rear x < lim."""
    pts = [tuple(p) for p in points]
    k = {"top": 1, "front": 0, "rear": 0}.get(view)
    if k is not None and not line and pts[0][k] == 0 == pts[-1][k]:
        pts += [tuple(-v if i == k else v for i, v in enumerate(p)) for p in pts[-2:0:-1]]
    s = poly(pts, closed=not line)
    if view == "side":
        lim = 0.9 if lim is None else lim
        return lambda x, y, z: np.maximum(s(x, z), lim - y)
    if view == "top":
        lim = 0.5 if lim is None else lim
        return lambda x, y, z: np.maximum(s(x, y), lim - z)
    lim = 0.0 if lim is None else lim
    if view == "front":
        return lambda x, y, z: np.maximum(s(y, z), lim - x)
    return lambda x, y, z: np.maximum(s(y, z), x - lim)


def sections(heights, rows):
    """Side sections: rows (x, half-widths...) at fixed heights."""
    return [(x, *zip(heights, ys)) for x, ys in rows]


def band(r, inner, outer):
    """The band around the border of a region."""
    return lambda x, y, z: abs(r(x, y, z) - (inner + outer) / 2) - (outer - inner) / 2


def within(r, y1, z0):
    """The part of a region inside half-width y1 and above z0."""
    return lambda x, y, z: np.maximum(r(x, y, z), np.maximum(y - y1, z0 - z))


def grown(r, d):
    return lambda x, y, z: r(x, y, z) - d


def cat(u, v, s, lim=1.2):
    """The cat's head, a badge for the doors."""
    def half(pts):
        return R("side", [(u + a * s, v + b * s, *c) for a, b, *c in pts], lim)
    head = half([(-.50, .62), (-.24, .34), (.24, .34), (.50, .62), (.56, -.08, .25 * s), (.22, -.46, .2 * s), (-.22, -.46, .2 * s), (-.56, -.08, .25 * s)])
    eyes = [half([(k * .40, .12), (k * .10, -.04), (k * .16, -.14), (k * .36, -.08)]) for k in (-1, 1)]
    return lambda x, y, z: np.maximum(head(x, y, z), -np.minimum(eyes[0](x, y, z), eyes[1](x, y, z)))


def hatch(x0, x1, w=.25, lim=.5):
    """Outline of a closed missile bay on the hood."""
    return R("top", [(x1, 0), (x1, w, .05), (x0, w, .05), (x0, 0)], lim)


def oval(view, u, v, a, b, lim):
    return R(view, [(u + a * math.cos(t), v + b * math.sin(t)) for t in [i * math.pi / 12 for i in range(24)]], lim)


def crescent(view, u, v, r, lim, lean=.5, thick=.62):
    """A moon lying open towards (lean, up)."""
    a, b = oval(view, u, v, r, r, lim), oval(view, u + r * lean * .6, v + r * .34, r * (1.28 - thick * .5), r * (1.28 - thick * .5), lim)
    return lambda x, y, z: np.maximum(a(x, y, z), -b(x, y, z))


def lamps(view, boxes, lim, mat, hi, lo):
    """Rectangular lamps (y0, z0, y1, z1) with a slight slant."""
    return [("plate", mat, R(view, [(a, b, .02), (c, b + .01, .02), (c + .03, d, .02), (a + .03, d, .02)], lim), hi, lo) for a, b, c, d in boxes]


SILLS = [("carbon", R("side", [(5, .40), (-5, .40), (-5, 0), (5, 0)], 1.2)), ("carbon", R("rear", [(0, .56), (2.6, .56), (2.6, 0), (0, 0)], -2.9))]
TUNNEL = R("rear", [(0, .50), (1.18, .50, .06), (1.36, .1), (0, .1)], -2.4)


# ---------------------------------------------------------------- groups of table entries
def headlamp(outline, lenses, lim, depth=.12):
    """A dark recess with projector lenses (y, z, radius) in bright rings, under a clear cap."""
    out = [("carve", outline, depth)]
    for y, z, r in lenses:
        out += [("dome", "lens", "front", y, z, r, -depth + .05, lim), ("ring", "chrome", "front", y, z, r * 1.15, -depth + .075, lim)]
    return out + [("plate", "cover", grown(outline, -.005), -.002, -.03)]


def bolts(view, points, lim, r=.024):
    return [("dome", "steel", view, u, v, r, -.004, lim) for u, v in points]


def bar(view, u, v, length, height, lim, mat="trim", lift=.03):
    """A small raised bar: door handles, marker lamps."""
    a, b = length / 2, height / 2
    return ("plate", mat, R(view, [(u - a, v - b, b), (u + a, v - b, b), (u + a, v + b, b), (u - a, v + b, b)], lim), lift, -.03)


def cap(u, v, r=.10, lim=1.2):
    """The filler cap."""
    return [("plate", "steel", band(oval("side", u, v, r, r, lim), -.03, 0), .012, -.02), ("gap", oval("side", u, v, r * .55, r * .55, lim))]
