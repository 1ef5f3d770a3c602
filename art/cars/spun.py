"""How a wheel looks that turns fast: soft metal that is dark in its depth, in a plain tyre."""
import math
import numpy as np
from PIL import Image
from scipy.ndimage import gaussian_filter1d, map_coordinates

RINGS, STEPS = 120, 720                 # a wheel as rings from its hub, and steps around each
BLUR = 45               # degrees over which a rim is smeared: its light stays where it is
SKY = 1, 0.35           # whence a wheel is lit: up and forward
RUBBER = 0.03           # the most light that a tyre gives back
REACH = 1.03            # of a rim's radius: its cell still shows the tyre's coloured ring
PARTS = dict(pneu=2, disco=0.12, pinca=0.6, aro=1.4)    # how strongly each is lit, from the back: the arch will shade them all


def light(a):
    return np.where(a <= 0.04045, a / 12.92, ((a + 0.055) / 1.055) ** 2.4)


def screen(a):
    return np.where(a <= 0.0031308, a * 12.92, 1.055 * np.maximum(a, 0) ** (1 / 2.4) - 0.055)


def smear(rings, degrees):
    return gaussian_filter1d(rings, degrees / 360 * STEPS, axis=1, mode="wrap")


def sheen(t):
    """How bright a spun cone of metal is around its axis: two soft wedges, the one towards the sky the brighter, wherever its spokes are."""
    a = np.cos(t - math.atan2(*SKY))
    return (0.42 + 0.12 * a + 1.5 * np.maximum(a, 0) ** 9 + 0.7 * np.maximum(-a, 0) ** 9)[None, :, None]


def streaks():
    """What the edges of spokes draw: thin arcs around the hub."""
    arcs = gaussian_filter1d(smear(np.random.default_rng(7).standard_normal((RINGS, STEPS)), 16), 1.3, axis=0)
    return (1 + 0.22 * arcs / arcs.std())[..., None]


def at_speed(colour, seen, q, t, rho):
    """Rings of a wheel as they look when it turns: a rim of soft metal that is dark in its depth, its lip and hub, and a plain tyre."""
    share, shine = (q / rho)[:, None, None], sheen(t)
    smeared = smear(colour, BLUR) / (smear(seen, BLUR) + 1e-3)
    metal = gaussian_filter1d(smeared, 0.035 * RINGS, axis=0, mode="nearest")
    rim = metal * shine * streaks() * (0.26 + 0.62 * np.clip(1.25 * share, 0, 1) ** 1.5)
    for weight, part in (
        (np.exp(-((share - 0.965) / 0.028) ** 2), metal * (0.7 + 0.5 * shine)),
        (np.clip((0.17 - share) / 0.04, 0, 1), smeared * (0.5 + 0.3 * shine)),
    ):
        rim = rim * (1 - weight) + part * weight
    # The rubber is all one: its letters leave nothing.
    rubber = np.stack([np.median(a[s[:, 0] > 0], 0) if s.any() else a[0] for a, s in zip(colour, seen)])[:, None]
    rubber = np.minimum(gaussian_filter1d(rubber, 2, axis=0, mode="nearest"), RUBBER) * (0.75 + 0.3 * shine)
    wall = np.clip((q - rho - 0.02) / 0.03, 0, 1)[:, None, None]
    return rim * (1 - wall) + rubber * wall


def layer(cell, radius, q, t):
    """Rings of a cell of the wheel texture, on which a part's radius is so many pixels: its light, and how much it covers."""
    a = np.asarray(cell.convert("RGBA"), float) / 255
    a = np.concatenate([light(a[..., :3]) * a[..., 3:], a[..., 3:]], -1)
    x, y = ((len(a) - 1) / 2 + radius * np.outer(q, way) for way in (np.cos(t), -np.sin(t)))
    return np.stack([map_coordinates(a[..., i], [y, x], order=1) for i in range(4)], -1)


def rim(cells, radius, rho):
    """The rim's cell at speed, from those of a wheel's parts: nothing behind it is seen."""
    q, t = (np.arange(RINGS) + 0.5) / RINGS, np.arange(STEPS) * 2 * math.pi / STEPS
    colour = np.zeros((RINGS, STEPS, 3))
    for part, lit in PARTS.items():
        a = layer(cells[part], radius, q if part == "pneu" else q / rho, t)
        colour = colour * (1 - a[..., 3:]) + lit * a[..., :3]
    rings = at_speed(colour, np.ones((RINGS, STEPS, 1)), q, t, rho)

    size = cells["aro"].width
    y, x = (size - 1) / 2 - np.mgrid[:size, :size]
    share = np.hypot(x, y) / radius
    around = np.arctan2(y, -x) % (2 * math.pi) / (2 * math.pi) * STEPS
    rings = np.concatenate([rings, rings[:, :1]], 1)
    face = np.stack([map_coordinates(rings[..., i], [np.clip(share * REACH * rho * RINGS - 0.5, 0, RINGS - 1), around], order=1) for i in range(3)], -1)
    cell = np.concatenate([screen(face), np.clip((1 - share) * radius + 1, 0, 1)[..., None]], -1)
    return Image.fromarray((np.clip(cell, 0, 1) * 255).round().astype(np.uint8))
