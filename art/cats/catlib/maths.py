"""Small maths, colours and smooth noise."""
import numpy as np

F = np.float32


def lerp(a, b, t):
    return a + (b - a) * t


def sstep(a, b, x):
    t = np.clip((x - a) / (b - a), 0, 1)
    return t * t * (3 - 2 * t)


def unit(v):
    v = np.asarray(v, F)
    return v / np.maximum(np.linalg.norm(v, axis=-1, keepdims=True), 1e-9)


def basis(forward, up=(0, 0, 1)):
    """Columns: across, up, forward."""
    f = unit(np.array(forward, F))
    a = unit(np.cross(np.array(up, F), f))
    return a, np.cross(f, a), f


def rgb(hexa):
    """'#RRGGBB' to linear RGB."""
    c = np.array([int(hexa[i:i + 2], 16) / 255 for i in (1, 3, 5)])
    return np.where(c <= 0.04045, c / 12.92, ((c + 0.055) / 1.055) ** 2.4)


def coat(hexa, s=1.12):
    """A fur colour, a little richer, so that it holds under white light."""
    c = rgb(hexa)
    return np.clip(lerp(c @ np.array([0.21, 0.72, 0.07]), c, s), 0.002, 1)


def noise(p, scale, seed=0, octaves=2):
    """Cheap smooth noise in about -1..1 for points (..., 3)."""
    r = np.random.default_rng(seed)
    out, amp = 0, 1.0
    for _ in range(octaves):
        for _ in range(3):
            d = unit(r.normal(size=3)) * scale
            e = unit(r.normal(size=3)) * scale * 0.7
            out = out + amp / 3 * np.sin(p @ d + r.uniform(0, 6.3) + 1.5 * np.sin(p @ e + r.uniform(0, 6.3)))
        scale, amp = scale * 2.1, amp * 0.5
    return out


def smooth_line(pts, n):
    """Catmull-Rom through the points."""
    p = np.array(pts, F)
    p = np.concatenate([2 * p[:1] - p[1:2], p, 2 * p[-1:] - p[-2:-1]])
    u = np.linspace(0, len(p) - 3 - 1e-4, n)
    i = u.astype(int)
    t = (u - i)[:, None]
    a, b, c, d = p[i], p[i + 1], p[i + 2], p[i + 3]
    return (0.5 * (2 * b + (c - a) * t + (2 * a - 5 * b + 4 * c - d) * t ** 2 + (3 * b - a - 3 * c + d) * t ** 3)).astype(F)
