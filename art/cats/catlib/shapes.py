"""Signed distance fields: functions of points P (..., 3), joined with smin, cut with smax."""
import numpy as np

from .maths import F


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
