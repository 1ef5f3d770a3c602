"""Draws the sixteen frames of an explosion: a cloud of hot gas on a grid that faces the viewer, lit by itself and by the sky.

    python3 explosion.py OUT [size=400] [frames=0,4,8]

Lengths are half frames: the picture reaches from -1 to 1, the road lies at GROUND.
"""
import os
import sys

import numpy as np
from PIL import Image
from scipy.ndimage import gaussian_filter

FRAMES = 16
GROUND = -0.24
REACH = 0.24                # how far the folds carry gas out of a puff
DEEP = 0.55                 # the grid's depth against its width
rng = np.random.default_rng(5)
CELLS, WAVE = 96, 12        # the noise repeats after CELLS points; WAVE of them make one lobe
TURN = np.pi * (3 - 5 ** 0.5)       # spreads puffs evenly over a ball: with gaps it looks like a box
PUFFS = [(np.array([(1 - h * h) ** 0.5 * np.cos(i * TURN), h, (1 - h * h) ** 0.5 * np.sin(i * TURN)]),
          0.25 + 0.75 * rng.random() ** 0.6, 0.17 + 0.2 * rng.random(), rng.random()) for i, h in enumerate(np.linspace(-0.95, 0.95, 60))]
STREAKS = [(rng.random() * 3.9 - 0.4, 0.7 + 0.5 * rng.random(), rng.random()) for _ in range(26)]


def ease(a, b, x):
    t = np.clip((x - a) / (b - a), 0, 1)
    return t * t * (3 - 2 * t)


def lobes():
    """Noise of one wavelength, the same in every direction."""
    f = np.fft.fftfreq(CELLS)
    far = np.sqrt(f[:, None, None] ** 2 + f[None, :, None] ** 2 + f[None, None, :] ** 2)
    band = np.exp(-(((far - 1 / WAVE / 1.6) * WAVE / 0.45) ** 2))
    out = np.fft.ifftn(np.fft.fftn(rng.standard_normal((CELLS,) * 3)) * band).real
    return (out / out.std()).astype(np.float32)


LOBES = lobes()
SHIFT = 3.0, 0.7, 5.3       # where the folds begin: others give the cloud a straight side


def noise(axes, count, shift):
    """The noise stretched over a grid, one axis after the other; `count` lobes in half a frame."""
    out = LOBES
    for axis, (line, move) in enumerate(zip(axes, shift)):
        at = (line * count + move) * WAVE % CELLS
        i = np.floor(at).astype(int)
        t = (at - i).astype(np.float32).reshape([-1 if a == axis else 1 for a in range(3)])
        out = np.take(out, i, axis) * (1 - t) + np.take(out, (i + 1) % CELLS, axis) * t
    return out


def heat(t):
    """Light of burning gas, from black over red and orange to white."""
    t = np.clip(t, 0, 1.4)
    return np.stack([4.4 * ease(0.10, 0.55, t) * t, 2.9 * ease(0.28, 1.0, t) * t ** 1.8, 2.4 * ease(0.75, 1.35, t) * t ** 2], -1)


def cloud(age, n):
    """Colour (premultiplied) and cover of the gas at an age from 0 to 1."""
    half = np.linspace(-1, 1, n, dtype=np.float32)
    deep = np.linspace(-DEEP * 1.35, DEEP * 1.35, int(n * DEEP), dtype=np.float32)
    grow, thin = 1 - np.exp(-8.5 * (age + 0.075)), ease(0.22, 0.85, age)
    reach, rise = 0.36 * grow + 0.07 * age, 0.30 * age
    field = np.full((n, n, len(deep)), -1, np.float32)                  # up, right, towards the viewer
    for way, far, size, luck in PUFFS:
        y = way[1] * far * reach * 0.92 + rise * (0.5 + 0.8 * luck) + GROUND * 0.3
        x, z = way[0] * far * reach * 1.08, way[2] * far * reach * 1.1
        r = size * (0.42 + 0.62 * grow) * (1 - 0.45 * thin * (1 - luck))
        y = max(y, GROUND + 0.35 * r)
        cut = [slice(*np.searchsorted(line, (c - r - REACH, c + r + REACH))) for line, c in ((half, y), (half, x), (deep, z))]
        d = ((half[cut[0]] - y) ** 2)[:, None, None] + ((half[cut[1]] - x) ** 2)[None, :, None] + ((deep[cut[2]] - z) ** 2)[None, None, :]
        np.maximum(field[tuple(cut)], (1 - np.sqrt(d) / r) * r * 2.2, out=field[tuple(cut)])
    spread = 1 / (0.35 + 0.62 * grow + 0.12 * age)
    folds = np.zeros_like(field)                                        # round lobes with sharp creases between them
    for k, (count, part) in enumerate(((2.2, 0.30), (4.4, 0.42), (9.1, 0.17), (19, 0.07), (37, 0.03))):
        folds += part * np.abs(noise((half, half, deep), count * spread, (1.7 * k + SHIFT[0] - (0.5 + 0.4 * k) * age, 2.3 * k + SHIFT[1], 3.1 * k + SHIFT[2] + 0.6 * age)))
    gaps = noise((half, half, deep), 3.1 * spread, (0.4 - 0.5 * age, 0.9, 0.2 + 0.3 * age))
    inside = field + (folds - 0.62) * (0.44 + 0.3 * thin) - (0.24 + 0.2 * gaps) * thin
    density = np.clip(inside / (0.07 + 0.5 * thin), 0, 1) * (1 - 0.88 * thin)
    core = 1.55 * (1 - ease(-0.02, 0.6, age))
    cracks = 1.9 * ease(0.05, 0.3, age) * (1 - ease(0.3, 0.62, age)) * np.clip(0.66 - folds, 0, 0.4)
    glow = heat(core * (0.36 + 1.35 * np.clip(inside, 0, 0.5) + 0.34 * gaps * ease(0.08, 0.3, age)) + cracks)
    away = max(1, n // 45)                                              # how much freer the gas lies towards the light
    free = inside - np.roll(inside, (-away, away, -away), (0, 1, 2))
    lit = np.clip(0.30 + 2.2 * free, 0.05, 1.3)[..., None]
    soot = np.array([0.16, 0.14, 0.135]) * lit * ease(0.1, 0.5, age) + np.array([0.8, 0.17, 0.02]) * (1 - ease(0.2, 0.55, age)) * 0.2 * (0.3 + lit)
    shown = 68 / n * density[..., ::-1]
    through = np.exp(-np.cumsum(shown, -1))
    part = np.concatenate([np.ones_like(through[..., :1]), through[..., :-1]], -1) - through
    colour = ((glow + soot)[:, :, ::-1] * part[..., None]).sum(2)
    fade = 1 - ease(0.42, 0.98, age)                                    # nobody wants to drive blind
    return colour[::-1] * fade, (1 - through[::-1, :, -1]) * fade


def flying(age, n):
    """Streaks of burning pieces and the ring of dust that runs over the road."""
    y, x = np.mgrid[1:-1:n * 1j, -1:1:n * 1j].astype(np.float32)
    y -= GROUND * 0.3
    light = np.zeros((n, n), np.float32)
    for turn, speed, luck in STREAKS:
        head = speed * 0.98 * (1 - np.exp(-6.5 * (age + 0.05)))
        tail = head * (0.45 + 0.4 * ease(0, 0.4, age))
        along = x * np.cos(turn) + y * np.sin(turn)
        off = np.abs(-x * np.sin(turn) + (y + 0.9 * age * age) * np.cos(turn))
        t = np.clip((along - tail) / (head - tail), 0, 1)
        light += np.clip(1 - off / (0.007 + 0.008 * t), 0, 1) * (along > tail) * (along < head) * t * 1.7 * (1 - ease(0.1, 0.42, age))
    flat = np.hypot(x, (y - GROUND * 0.55) / 0.52)
    front = 0.25 + 0.68 * (1 - np.exp(-7 * age))                        # it must fade before it meets the picture's border
    light += np.exp(-(((flat - front) / (0.06 + 0.2 * age)) ** 2)) * 0.42 * (1 - ease(0.02, 0.30, age)) * (1 - ease(0.8, 1, flat))
    return light


def frame(k, n):
    age = (k + 0.3) / FRAMES
    colour, cover = cloud(age, n)
    sparks = flying(age, n)
    colour = colour + sparks[..., None] * np.array([3.0, 1.7, 0.6])
    shine = np.stack([gaussian_filter(np.clip(colour[..., c] - 0.5, 0, 4), n * 0.022) for c in range(3)], -1)
    flash = (1 - ease(0, 0.12, age)) * np.clip(1 - ((np.linspace(-1, 1, n)[:, None] - 0.05) ** 2 + np.linspace(-1, 1, n)[None] ** 2) / 0.30, 0, 1) ** 4
    colour = colour + 0.45 * shine + flash[..., None] * np.array([2.6, 2.2, 1.5])
    colour = 1 - np.exp(-1.5 * colour)
    alpha = np.maximum(cover, np.clip(colour.max(-1), 0, 1))
    border = 1 - ease(0.90, 0.995, np.maximum(np.abs(np.linspace(-1, 1, n))[:, None], np.abs(np.linspace(-1, 1, n))[None]))
    out = np.dstack([(colour / np.maximum(alpha, 1e-3)[..., None]).clip(0, 1) ** (1 / 1.3), alpha * border])
    return Image.fromarray((out * 255 + 0.5).astype(np.uint8), "RGBA")


if __name__ == "__main__":
    words = dict(w.split("=") for w in sys.argv[2:])
    os.makedirs(sys.argv[1], exist_ok=True)
    for k in [int(v) for v in words["frames"].split(",")] if "frames" in words else range(FRAMES):
        frame(k, int(words.get("size", 400))).save("%s/explosao_%d.png" % (sys.argv[1], k))
