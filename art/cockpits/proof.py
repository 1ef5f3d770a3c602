"""Lays all pictures together as the game does, in front of a plain road.

    python3 proof.py [muzzo ...]        # writes cockpits.webp into the temporary folder; FONT=… for the dials' own typeface
"""
import math
import os
import sys
import tempfile
import numpy as np
from PIL import Image
import dials
import tables as T

W, H = 1920, 1080                                   # the frame
KEPT = {}


def art(name):
    """A finished picture as premultiplied floats, or None."""
    path = os.path.join(T.FOLDER, name + ".webp")
    if path not in KEPT:
        KEPT[path] = dials.premultiplied(Image.open(path).convert("RGBA")) if os.path.exists(path) else None
    return KEPT[path]


def road(w, h, focal, horizon, aside=.75, seed=1):
    """A plain evening circuit: sky, hills, grass, kerbs, asphalt."""
    rng = np.random.default_rng(seed)
    x, y = np.meshgrid(np.arange(w) + .5, np.arange(h) + .5)
    up = np.clip((horizon - y) / horizon, 0, 1)
    im = np.array([.99, .72, .46]) * (1 - up[..., None]) ** 3 + np.array([.27, .43, .68]) * (1 - (1 - up[..., None]) ** 3)
    im = im + np.array([1, .75, .45]) * .5 * np.exp(-np.hypot(x - .36 * w, 1.6 * (y - .86 * horizon)) / (.11 * w))[..., None]

    def lay(c, mask):
        nonlocal im
        im = im + (np.array(c) - im) * np.clip(mask, 0, 1)[..., None]
    for high, rough, c in ((.075, 2, (.60, .52, .55)), (.045, 3, (.38, .38, .44)), (.020, 14, (.13, .17, .15))):
        line = sum(np.sin(x[0] / focal * a * rough + rng.uniform(0, 6)) / a ** .8 for a in (1, 2.3, 5.1, 11, 23))
        lay(c, y - horizon + focal * high * (1 + .35 * line) + .5)
    z = focal * 1.9 / np.maximum(y - horizon, .4)                       # distance, and metres from the middle of the road
    q = (x - w / 2) * z / focal - aside - .0007 * z ** 2
    soft, near = np.clip(z / focal * 1.2, .004, 9), np.clip(1 - z / 150, 0, 1)
    grain = rng.normal(size=(h, w)) * near
    ground = y > horizon

    def strip(a, b, c, k=1.0):
        lay(c, ground * k * np.clip((q - a) / soft + .5, 0, 1) * np.clip((b - q) / soft + .5, 0, 1))
    lay((.20, .25, .12), ground)
    lay((.10, .14, .06), ground * (.25 + .10 * grain) * (np.sin(z * .35) > 0))
    strip(-7.4, 7.4, (.42, .41, .39))
    for s in (-1, 1):
        strip(*sorted((s * 6, s * 7)), (.80, .77, .72))
        strip(*sorted((s * 6, s * 7)), (.66, .08, .06), np.clip(np.sin(z * 1.6) * 6 / np.maximum(soft * 12, 1) + .5, 0, 1))
    strip(-6, 6, (.19, .19, .205))
    strip(-6, 6, (.26, .25, .25), .22 * np.abs(grain))
    for a in (-2.6, .9):
        strip(a, a + 1.4, (.10, .10, .11), .45)     # rubber
    for a in (-5.8, 5.6):
        strip(a, a + .2, (.85, .83, .78))
    lay((.80, .62, .47), ground * np.clip(z / 260, 0, 1) ** 1.5 * .75)
    return np.clip(im, 0, 1).astype(np.float32)


class Canvas:
    """As much of a browser's canvas as this needs."""

    def __init__(self, im):
        self.im, self.m, self.kept = im.copy(), np.eye(3), []

    def save(self):
        self.kept.append(self.m)

    def restore(self):
        self.m = self.kept.pop()

    def translate(self, x, y):
        self.m = self.m @ np.array([[1, 0, x], [0, 1, y], [0, 0, 1.]])

    def rotate(self, a):
        c, s = math.cos(a), math.sin(a)
        self.m = self.m @ np.array([[c, -s, 0], [s, c, 0], [0, 0, 1.]])

    def scale(self, x, y):
        self.m = self.m @ np.diag([x, y, 1.])

    def draw(self, im, x, y, w, h, rows=None, alpha=1.0):
        """im: premultiplied picture; rows: part of it, from row to row."""
        if im is None or alpha <= .01 or w <= 0 or h <= 0:
            return
        im = im[slice(*rows)] if rows else im
        size = np.sqrt(abs(np.linalg.det(self.m[:2, :2])) * w * h / (im.shape[0] * im.shape[1]))
        k = max(1, round(.75 / size))
        if k > 1:                                   # average first: no jagged edges
            im = np.pad(im, ((0, -im.shape[0] % k), (0, -im.shape[1] % k), (0, 0)), mode="edge")
            im = im.reshape(im.shape[0] // k, k, im.shape[1] // k, k, 4).mean((1, 3))
        b, a = im.shape[:2]
        M = self.m @ np.array([[w / a, 0, x], [0, h / b, y], [0, 0, 1.]])
        c = (M @ np.array([[0, a, 0, a], [0, 0, b, b], [1, 1, 1, 1.]]))[:2]
        lo, hi = np.maximum(np.floor(c.min(1)).astype(int) - 1, 0), np.minimum(np.ceil(c.max(1)).astype(int) + 1, self.im.shape[1::-1])
        if (hi <= lo).any():
            return
        px, py = np.meshgrid(np.arange(lo[0], hi[0]) + .5, np.arange(lo[1], hi[1]) + .5)
        I = np.linalg.inv(M)                        # noqa: E741
        u, v = I[0, 0] * px + I[0, 1] * py + I[0, 2], I[1, 0] * px + I[1, 1] * py + I[1, 2]
        inside = np.clip(np.minimum(u, a - u) / np.hypot(I[0, 0], I[0, 1]) + .5, 0, 1) * np.clip(np.minimum(v, b - v) / np.hypot(I[1, 0], I[1, 1]) + .5, 0, 1)
        u, v = np.clip(u - .5, 0, a - 1.001), np.clip(v - .5, 0, b - 1.001)
        i, j = u.astype(int), v.astype(int)
        p, q = (u - i)[..., None], (v - j)[..., None]
        i2, j2 = np.minimum(i + 1, a - 1), np.minimum(j + 1, b - 1)
        s = ((im[j, i] * (1 - p) + im[j, i2] * p) * (1 - q) + (im[j2, i] * (1 - p) + im[j2, i2] * p) * q) * (inside * alpha)[..., None]
        part = self.im[lo[1]:hi[1], lo[0]:hi[0]]
        part *= 1 - s[..., 3:]
        part += s[..., :3]


def turn(x, y, a):
    return x * math.cos(a) - y * math.sin(a), x * math.sin(a) + y * math.cos(a)


class Seat:
    """One frame of the cockpit camera."""

    def __init__(self, key):
        self.key, self.g = key, Canvas(VIEW[0])
        self.k = k = max(W / 1536, H / 1024)
        share, down = T.WHEEL_SIZE.get(key, (.26, 0))
        hub, (w, h) = T.HUB[key], T.WHEEL[key][0]
        self.vw, self.vh = 1536 * k * share, 1536 * k * share * h / w
        self.x, y = (W - 1536 * k) / 2, H - .56 * self.vh - hub[1] * 1024 * k - down * k
        self.y = min(0, max(H - 1024 * k, min(y, H - (T.LEVER[key][1][1] + 6) * k)))
        self.cx, self.cy = self.x + hub[0] * 1536 * k, self.y + hub[1] * 1024 * k + down * k

    def put(self, im, x0, y0, x1, y1):
        """Into a box of the cockpit picture."""
        k = self.k
        self.g.draw(im, self.x + x0 * k, self.y + y0 * k, (x1 - x0) * k, (y1 - y0) * k)

    def cabin(self):
        for b, shift in zip(T.MIRRORS[self.key], (900, 300)):
            h = int(700 * (b[3] - b[1]) / (b[2] - b[0]))
            y = int(330 - .46 * h)                  # the horizon lies there
            self.put(np.dstack([VIEW[1][y:y + h, shift:shift + 700][:, ::-1] * .85, np.ones((h, 700))]), *b)
        self.put(art("cabine-" + self.key), 0, 0, 1536, 1024)
        k, key = self.k, self.key
        for kind, x, y, r in T.GAUGES[key]:
            s = r * 1.03 + 1 / k
            self.put(dials.gauge(key, kind, r * 1.03 * k), x - s, y - s, x + s, y + s)
        n = T.NICHE[key]
        self.put(dials.console((n[2] - n[0]) * k, (n[3] - n[1]) * k, key == "whale"), *n)
        if key in T.SCREEN:
            b = T.SCREEN[key]
            self.put(dials.own((b[2] - b[0]) * k, (b[3] - b[1]) * k), *b)
        if key in T.CLUSTER:
            self.put(dials.cluster(T.CLUSTER[key]), 0, 0, 1536, 700)

    def lever(self):
        (x0, y0, x1, y1), (px, py), _, e = T.LEVER[self.key]
        self.put(art("manopla-" + self.key), px + (x0 - px) * e, py + (y0 - py) * e, px + (x1 - px) * e, py + (y1 - py) * e)

    def feet(self):
        clutch, _, gas, width, rest = T.PEDALS[self.key]
        for name, p in (("pe-e", rest or (clutch[0] - 92, clutch[1] + 22)), ("pe-d", gas)):
            (w, h), t, share = T.PIECES[self.key][name][:3]
            bw = width / share
            x, y = p[0] - t[0] * bw, p[1] - t[1] * bw * h / w
            self.put(art(f"piloto-{self.key}-{name}"), x, y, x + bw, y + bw * h / w)

    def shift(self):
        """The right hand on the gear knob."""
        (x0, y0, x1, _), (px, py), s, e = T.LEVER[self.key]
        (w, h), (u, v), share, lean = T.PIECES[self.key]["cambio"]
        im, k, g = art(f"piloto-{self.key}-cambio"), self.k * e, self.g
        G = np.array([self.x + px * self.k + ((x0 + x1) / 2 - px) * k, self.y + py * self.k + (s - py - .62 * (s - y0)) * k])
        sw = max(.16 * self.vw, 1.3 * (x1 - x0) * k) / share
        sh, cut, a = sw * h / w, min(.62, v + .3), -math.radians(lean)
        P = G + np.array([-math.sin(a), math.cos(a)]) * (cut - v) * sh                   # the wrist
        E = np.array([self.cx + .7 * self.vw + .5 * (G[0] - self.cx - .43 * self.vw), self.cy + self.vw])
        far, top = np.linalg.norm(E - P) + .15 * sw, cut - .06
        for at, turned, y, high, rows in ((P, -math.atan2(*(E - P)), -.06 * sh, max(far + .06 * sh, (1 - top) * sh), (int(top * h), h)), (G, a, -v * sh, cut * sh, (0, int(cut * h)))):
            g.save()
            g.translate(*at)
            g.rotate(turned)
            g.draw(im, -u * sw, y, sw, high, rows)
            g.restore()

    def forearms(self, giro, both=True):
        vw, vh, g = self.vw, self.vh, self.g
        for s, name, ((bx, by, bw, bh), wrist, elbow) in zip((-1, 1), ("ante-e", "ante-d"), T.ARMS[self.key]):
            im = art(f"maos-{self.key}-{name}")
            if im is None or s > 0 and not both:
                continue
            at = lambda p, a: np.add((self.cx, self.cy), turn((p[0] - .5) * vw, (p[1] - .5) * vh, a))     # noqa: E731
            W0, Wt, E0 = at(wrist, 0), at(wrist, giro), at(elbow, 0)
            E = E0 + (Wt - W0) * (.6, .55)
            lean = math.atan2(*(E0 - W0)) - math.atan2(*(E - Wt))
            far = np.linalg.norm(E - Wt)
            long = min(1.3, max(.85, far / np.linalg.norm(E0 - W0)))
            C = Wt + (E - Wt) / far * (by + bh - wrist[1]) * vh * long * .9
            S = np.array([self.cx + s * .62 * vw, H + .9 * vh])
            h = im.shape[0]
            g.save()                                # upper arm: the lower half of the sleeve once more
            g.translate(*C)
            g.rotate(-math.atan2(*(S - C)))
            g.draw(im, -(elbow[0] - bx) * vw, -.25 * vh, bw * vw, np.linalg.norm(S - C) + .4 * vh, (int(.55 * h), h))
            g.restore()
            g.save()
            g.translate(*Wt)
            g.rotate(lean)
            g.scale(1, long)
            g.draw(im * np.clip((h - np.arange(h)) / (.14 * h), 0, 1)[:, None, None].astype(np.float32), (bx - wrist[0]) * vw, (by - wrist[1]) * vh, bw * vw, bh * vh)
            g.restore()

    def wheel(self, giro, state):
        vw, vh, g, key = self.vw, self.vh, self.g, self.key
        g.save()
        g.translate(self.cx, self.cy)
        g.rotate(giro)
        x, y, w, h = T.HANDS[key]
        hands = art(f"maos-{key}-{state}")
        if hands is None:
            g.draw(art("volante-" + key), -vw / 2, -vh / 2, vw, vh)
        g.draw(hands, (x - .5) * vw, (y - .5) * vh, w * vw, h * vh)
        x0, y0, x1, y1 = T.WHEEL[key][1]
        w, h = (x1 - x0) * vw * 1.17, (y1 - y0) * vh * 1.15
        g.draw(dials.wheel(w, h), ((x0 + x1) / 2 - .5) * vw - w / 2, ((y0 + y1) / 2 - .5) * vh - h / 2, w, h)
        g.restore()

    def frame(self, giro=0.0, state="neutro"):
        """state: one of the wheel's pictures; semd shifts gear."""
        self.cabin()
        self.lever()
        self.feet()
        self.forearms(giro, state != "semd")
        self.wheel(giro, state)
        if state == "semd":
            self.shift()
        return Image.fromarray((np.clip(self.g.im, 0, 1) * 255 + .5).astype(np.uint8))


VIEW = road(W, H, 742 * W / 1536, 274 * W / 1536), road(1600, 900, 800, 330, -.75, 3)

if __name__ == "__main__":
    shots = dict(muzzo=(-.22,), whale=(.12,), mev=(0, "nitro"), luna=(.2, "missil"), ronin=(-.1, "semd"), paws=(.25,))         # the wheel's turn, what the hands do
    keys = sys.argv[1:] or T.KEYS
    wide = 2 if len(keys) > 1 else 1
    w, h = (1280, 720) if wide == 2 else (W, H)
    sheet = Image.new("RGB", (w * wide, h * -(-len(keys) // wide)))
    for i, key in enumerate(keys):
        sheet.paste(Seat(key).frame(*shots[key]).resize((w, h), Image.LANCZOS), (i % wide * w, i // wide * h))
    sheet.save(os.environ.get("OUT", os.path.join(tempfile.gettempdir(), "cockpits.webp")), quality=90, method=6)
