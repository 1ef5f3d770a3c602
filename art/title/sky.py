"""The dusk sky of the title scene, as a function of direction."""
import math

import numpy as np

from catlib import lerp, noise, rgb, sstep

SUN = (0.0, math.cos(0.02), math.sin(0.02))     # right behind the winner


def sky(d):
    """Linear colour for unit directions (..., 3): x right, y away, z up.

    The camera sees only the lowest eleven degrees, so all colours lie there."""
    up = d[..., 2]
    t = np.clip(up, 0, 1)[..., None]
    near = np.clip(d @ np.array(SUN, np.float32), -1, 1)
    sunny = sstep(0.80, 1.0, near)[..., None]
    c = lerp(rgb("#4A2A6E"), rgb("#FF7A35"), sunny)
    c = lerp(c, lerp(rgb("#2A2266"), rgb("#A82F78"), sunny), sstep(0.012, 0.065, t))
    c = lerp(c, lerp(rgb("#14143C"), rgb("#35206E"), sunny), sstep(0.055, 0.125, t))
    c = lerp(c, rgb("#070920"), sstep(0.11, 0.24, t))
    p = np.stack([d[..., 0] * 3.2, 0 * up, up * 22 + 1.1 * d[..., 0] ** 2], -1)
    veil = sstep(0.10, 0.85, noise(p, 2.1, 4, 4)) * sstep(0.005, 0.04, up) * sstep(0.26, 0.10, up)
    lit = lerp(rgb("#3A2A78"), rgb("#FF6A4A"), (sunny[..., 0] * sstep(0.15, 0.03, up))[..., None])
    c = lerp(c, lit, (veil * 0.42)[..., None])
    halo = np.exp(-(1 - near) * 1500)[..., None] * np.array([2.6, 1.25, 0.5]) + np.exp(-(1 - near) * 190)[..., None] * np.array([0.42, 0.13, 0.09])
    ground = sstep(0.0, -0.03, up)[..., None]
    return lerp(c * 0.62 + halo, np.array([0.010, 0.010, 0.016]), ground).astype(np.float32)
