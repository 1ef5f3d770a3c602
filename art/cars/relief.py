"""Small flat pieces, drawn as lit reliefs: the rear badges and the open missile bay seen from above."""
import math
import numpy as np
from PIL import Image
from solids import blur, poly, smin

LIGHT = np.array([-0.35, -0.62, 0.70])          # from the upper left, towards the viewer
BADGE = dict(muzzo=(28, 31), whale=(27, 29), mev=(26, 28), luna=(32, 35), ronin=(31, 34), paws=(26, 29))    # picture pixels
BAY = 160, 493                                  # the opening's proportions


def colour(hexa):
    return np.array([int(hexa[i:i + 2], 16) / 255 for i in (1, 3, 5)])


def shine(height, tint, rough=0.0):
    """Light on polished metal or enamel of the given height map (pixels)."""
    gy, gx = np.gradient(height)
    n = np.stack([-gx, -gy, np.ones_like(gx)], -1)
    n /= np.linalg.norm(n, axis=-1, keepdims=True)
    up = -n[..., 1]
    sky = np.interp(up, [-1, -0.35, -0.05, 0.05, 0.35, 0.7, 1], [0.10, 0.22, 0.55, 0.80, 1.0, 0.75, 0.95])     # a studio's bright and dark bands
    sky = sky * (1 - rough) + 0.62 * rough
    spot = np.clip(n @ (LIGHT / np.linalg.norm(LIGHT)), 0, 1) ** 40 * (1 - 0.6 * rough)
    return np.clip(tint * sky[..., None] * 1.15 + spot[..., None] * 0.5, 0, 1)


def lay(base, alpha, picture):
    return base + (picture - base) * alpha[..., None]


# ---------------------------------------------------------------- badges
def symbol(key, u, v):
    """Distance to the car's sign, in units of the badge's half-width; v grows upwards."""
    def part(*points):
        return poly(points, 0.01, 1.5)(u, v)

    def oval(a, b, r, s=1.0):
        return np.hypot(u - a, (v - b) / s) - r
    if key == "muzzo":
        head = part((-.56, .66), (-.26, .34), (.26, .34), (.56, .66), (.62, -.08, .25), (.24, -.50, .2), (-.24, -.50, .2), (-.62, -.08, .25))
        eyes = np.minimum(part((-.44, .14), (-.12, -.04), (-.18, -.16), (-.40, -.10)), part((.44, .14), (.12, -.04), (.18, -.16), (.40, -.10)))
        return np.maximum(head, -eyes)
    if key == "whale":                          # the fluke over a wave
        fluke = part((0, .22), (.24, .46, .1), (.66, .56), (.50, .16, .2), (.12, -.02, .1), (.10, -.34), (-.10, -.34), (-.12, -.02, .1), (-.50, .16, .2),
                     (-.66, .56), (-.24, .46, .1))
        return np.minimum(fluke, np.maximum(np.abs(v + 0.46 + 0.06 * np.cos(7 * u)) - 0.05, np.abs(u) - 0.56))
    if key == "mev":
        return part((.20, .74), (-.42, -.06), (-.06, -.06), (-.24, -.74), (.44, .14), (.08, .14))
    if key == "luna":
        return np.maximum(oval(-.06, -.06, .62), -oval(.20, .06, .50))
    if key == "ronin":                          # three claw marks
        return np.minimum.reduce([part((a + .24, .62), (a + .04, .06), (a - .22, -.62), (a - .10, .06)) for a in (-.38, 0, .38)])
    toes = [oval(a, b, .15, 1.3) for a, b in ((-.46, .14), (-.17, .42), (.17, .42), (.46, .14))]
    return np.minimum.reduce([smin(oval(0, -.26, .30, .85), smin(oval(-.16, -.40, .16), oval(.16, -.40, .16)), .15), *toes])


def badge(key, look, path, scale=6):
    """A shield: metal rim, enamel in the car's colour, raised sign."""
    w, h = (scale * 2 * v for v in BADGE[key])
    y, x = np.mgrid[:h, :w] + 0.5
    u, v = (x / w - 0.5) * 2.04, (0.5 - y / h) * 2.04 * h / w
    k = h / w
    shape = {"whale": [(-.98, .70 * k, .4), (0, .98 * k), (.98, .70 * k, .4), (.98, -.45 * k, .5), (0, -.98 * k), (-.98, -.45 * k, .5)],
             "mev": [(-.98, .55 * k), (-.5, .98 * k), (.5, .98 * k), (.98, .55 * k), (.62, -.60 * k), (0, -.98 * k), (-.62, -.60 * k)],
             "luna": [(math.sin(t), k * math.cos(t)) for t in np.linspace(0, 2 * math.pi, 40)[:-1]],
             }.get(key, [(-.96, .84 * k, .15), (0, .98 * k), (.96, .84 * k, .15), (.88, -.20 * k, .5), (0, -.98 * k), (-.88, -.20 * k, .5)])
    edge, sign = poly(shape, 0.01, 1.5)(u, v), symbol(key, u / 0.96, v / 0.96 - 0.06) * 0.96
    metal, enamel = colour(look["trim"]), colour(look["body"]) * 0.9 + 0.03
    if max(metal) < 0.3:
        metal = np.array([0.80, 0.82, 0.86])
    px = w / 2.04
    ridge = smin(np.clip(-edge * px, 0, 0.09 * px), np.clip((edge + 0.20) * px, 0, 0.09 * px), 2)       # a rounded rim
    rim = shine(blur(ridge, 2) * 1.3, metal)
    field = shine(blur(np.clip(-edge, 0, 1) * px * 0.25, 4), enamel * 1.4, 0.3)
    raised = shine(blur(np.clip(-sign * px, 0, 0.08 * px), 1.5) * 1.5, metal * 0.7 + 0.3)

    def cover(d):
        return np.clip(0.5 - d * px, 0, 1)
    pic = lay(field, np.clip(1 - (sign - 0.01) / 0.05, 0, 1) * 0.7, field * 0.15)                       # shadow around the sign
    pic = lay(pic, cover(sign), raised)
    pic = lay(pic, np.clip(0.5 + (edge + 0.21) * px, 0, 1), rim * np.clip((-edge) / 0.03, 0.35, 1)[..., None])
    save(np.concatenate([pic, cover(edge + 0.01)[..., None]], -1), path)


# ---------------------------------------------------------------- missile bay
def bay(look, path):
    """The open compartment: top edge is the front, left edge the car's left side."""
    w, h = (2 * v for v in BAY)
    y, x = np.mgrid[:h, :w] + 0.5
    u, v = x - w / 2, y - h / 2                                         # pixels from the middle
    neon, steel = colour(look["neon"]), np.array([0.42, 0.45, 0.50])

    def rect(a, b, r):
        p, q = np.abs(u) - a + r, np.abs(v) - b + r
        return np.hypot(np.maximum(p, 0), np.maximum(q, 0)) + np.minimum(np.maximum(p, q), 0) - r
    outer, inner, floor = rect(w / 2, h / 2, 4), rect(w / 2 - 26, h / 2 - 30, 22), rect(w / 2 - 62, h / 2 - 74, 14)
    frame = shine(blur(np.minimum(np.clip(-outer, 0, 9), np.clip(inner, 0, 9)), 2) * 0.9, steel, 0.35)
    stripes = ((u + v) / 22 % 2 < 1)[..., None] * (np.array([0.95, 0.72, 0.05]) - 0.03) + 0.03
    frame = lay(frame, np.clip((np.abs(v) - h / 2 + 92) / 2, 0, 1) * np.clip(0.5 - np.abs(outer + 13) + 6, 0, 1), stripes * 0.85)
    for by in np.linspace(-h / 2 + 130, h / 2 - 130, 7):                # bolts
        d = np.hypot(np.abs(u) - w / 2 + 13, v - by)
        frame = lay(frame, np.clip(8.5 - d, 0, 1), frame * 0.2)
        frame = lay(frame, np.clip(6.5 - d, 0, 1), shine(np.clip(6.5 - d, 0, 2.5), steel * 1.7))
    depth = np.clip(-inner / 36, 0, 1)
    side = np.where(v < -h / 2 + 74, 1.0, np.where(v > h / 2 - 74, 0.35, np.where(u > 0, 0.75, 0.5)))   # the front wall faces the light
    wall = (steel * 0.55)[None, None] * ((1 - depth) ** 1.2 * side + 0.04)[..., None]
    wall *= (0.75 + 0.25 * (np.abs(v / 36 % 1 - 0.5) > 0.06))[..., None]                                # panel joints
    well = wall
    ribs = np.abs(v / 40 % 1 - 0.5) * 40
    deck = shine(blur(np.clip(ribs, 0, 7), 2) * 0.8, steel * 0.5, 0.4) * 0.55
    deck *= np.clip(-floor / 60, 0.25, 1)[..., None]
    well = lay(well, np.clip(0.5 - floor, 0, 1), deck)
    for a in (26, 42):                                                  # cradle rails
        d = np.abs(np.abs(u) - a)
        well = lay(well, np.clip(5 - d, 0, 1) * np.clip(0.5 - floor - 16, 0, 1), shine(np.clip(5 - d, 0, 4), steel * 1.3) * 0.9)
    lamp = np.abs(inner + 17)
    glow = np.exp(-(lamp / 15) ** 2)[..., None] * 0.75 * neon + np.clip(4.5 - lamp, 0, 1)[..., None] * (0.35 + 0.65 * neon)
    well = np.clip(well + glow * (np.abs(v) < h / 2 - 60)[..., None], 0, 1)
    shadow = np.clip(1 + (inner + 1) / 14, 0, 1) * 0.6
    pic = lay(frame, np.clip(0.5 - inner, 0, 1), well * (1 - shadow * (inner > -14))[..., None])
    save(np.concatenate([pic, np.ones((h, w, 1))], -1), path)


def save(a, path):
    """Drawn at twice the size."""
    h, w, _ = a.shape
    al = a[..., 3:].reshape(h // 2, 2, w // 2, 2, 1)
    c = a[..., :3].reshape(h // 2, 2, w // 2, 2, 3)
    m = al.mean((1, 3))
    out = np.concatenate([(c * al).mean((1, 3)) / np.maximum(m, 1e-6), m], -1)
    Image.fromarray((np.clip(out, 0, 1) * 255 + 0.5).astype(np.uint8)).save(path)
