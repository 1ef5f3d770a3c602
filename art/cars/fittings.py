"""Small parts that sit on the skin: lamp lenses, bolts, wipers, letters."""
import numpy as np
from letters import text
from solids import segment, smax

VIEW = {"side": (0, 2), "top": (0, 1), "front": (1, 2), "rear": (1, 2)}       # the two axes that a view shows


def build(car):
    domes(car)
    wipers(car)
    for d in car.s["details"]:
        if d[0] == "text":
            letters(car, *d[1:])


def domes(car):
    """("dome", material, view, u, v, radius, lift, limit): a ball half sunk into the skin; a "ring" lies around one."""
    groups = {}
    for d in car.s["details"]:
        if d[0] in ("dome", "ring"):
            groups.setdefault((d[0], d[1], d[2]), []).append(d[3:])
    for (kind, mat, view), items in groups.items():
        i, j = VIEW[view]
        lo, hi = list(car.lo), list(car.hi)
        reach = max(r for _, _, r, _, _ in items) * 2
        for axis, k in ((i, 0), (j, 1)):
            lo[axis] = max(lo[axis], min(it[k] for it in items) - reach)
            hi[axis] = min(hi[axis], max(it[k] for it in items) + reach)
        limit = items[0][4]
        axis, side = {"side": (1, lo), "top": (2, lo), "front": (0, lo), "rear": (0, hi)}[view]
        side[axis] = limit

        def f(x, y, z, kind=kind, items=items, i=i, j=j):
            p, f0, out = (x, y, z), car.outer(x, y, z), np.ones_like(x)
            for u, v, r, lift, _ in items:
                q = np.hypot(p[i] - u, p[j] - v)
                q = np.hypot(q - r, f0 - lift) - r * 0.16 if kind == "ring" else np.hypot(q, f0 - lift) - r
                out = np.minimum(out, q)
            return out
        car.add(kind + "_" + mat, f, lo, hi, mat, h=min(car.h, 0.009))


def wipers(car):
    """("wiper", from, to, limit): an arm on the windscreen, seen from the top."""
    for _, a, b, limit in [d for d in car.s["details"] if d[0] == "wiper"]:
        def f(x, y, z, a=a, b=b):
            f0, flat = car.outer(x, y, z), np.zeros_like(x)
            blade = smax(segment(x, y, flat, (*a, 0), (*b, 0), 0.016), np.abs(f0 - 0.022) - 0.014, 0.008)
            return np.minimum(blade, np.sqrt((x - a[0])**2 + (y - a[1])**2 + (f0 - 0.01)**2) - 0.04)
        lo, hi = np.minimum(a, b) - 0.08, np.maximum(a, b) + 0.08
        car.add("wiper", f, (lo[0], max(lo[1], 0), limit), (hi[0], hi[1], car.hi[2]), "satin", h=0.01)


def letters(car, mat, view, word, u, v, height, limit):
    """Raised letters: readable from outside on both flanks, from behind on the tail, from the front on the nose."""
    field, half = text(word, height)
    i, j = VIEW[view]
    for flank in (1, -1) if view == "side" else (1,):
        across = {"side": (0, -flank), "front": (1, 1), "rear": (1, -1), "top": (1, -1)}[view]      # world axis and direction of reading

        def f(x, y, z, across=across, flank=flank):
            p = x, y, z
            f0 = car.outer(x, np.abs(y), z)
            flat = field((p[across[0]] - (u if view == "side" else 0)) * across[1], (x if view == "top" else z) - v)
            f = smax(smax(flat, f0 - 0.016, 0.006), -f0 - 0.02)
            return np.maximum(f, limit - y * flank) if view == "side" else f
        reach = half + height
        lo, hi = list(car.lo), list(car.hi)
        lo[across[0]], hi[across[0]] = (u if view == "side" else 0) - reach, (u if view == "side" else 0) + reach
        k = 0 if view == "top" else 2
        lo[k], hi[k] = v - height, v + height
        if view == "side":
            lo[1], hi[1] = (limit, car.hi[1]) if flank > 0 else (-car.hi[1], -limit)
        elif view == "top":
            lo[2] = limit
        else:
            (lo if view == "front" else hi)[0] = limit
        car.add("text", f, lo, hi, mat, even=False, h=0.008)
