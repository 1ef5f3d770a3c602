"""The body, from joints: move the joints and skin, fur and clothes follow."""
import numpy as np

from .maths import basis, coat, F, lerp, noise, rgb, smooth_line, sstep, unit
from .shapes import capsule, chain_sdf, ellipsoid, limb, smax, smin
from .meshes import solid
from .materials import material
from .fur import fluff, groom, point_tufts, scatter, strands

# One arm chain is mirrored; two are left and right of the picture.
BUST = dict(neck=(0, 0.20, -0.60), collar=(0, 0.24, -1.28), chest=(0, 0.26, -2.75), girth=(0.80, 0.56, 1.70),
            arms=[[(0.97, 0.24, -1.68), (1.46, 0.04, -3.20)]])
STAND = dict(BUST, chest=(0, 0.26, -2.05), girth=(0.76, 0.54, 0.95), hips=(0, 0.28, -2.90),
             arms=[[(-0.97, 0.24, -1.68), (-1.55, 0.34, -2.32), (-0.98, -0.12, -2.86)],
                   [(0.97, 0.24, -1.68), (1.40, 0.16, -2.36), (1.62, -0.30, -2.86)]],
             legs=[[(-0.36, 0.28, -3.05), (-0.44, 0.14, -3.80), (-0.46, 0.30, -4.55)],
                   [(0.36, 0.28, -3.05), (0.56, 0.02, -3.80), (0.78, 0.24, -4.55)]])
DRIVE = dict(BUST, chest=(0, 0.26, -2.05), girth=(0.76, 0.54, 0.95), hips=(0, 0.28, -2.90),
             arms=[[(0.97, 0.24, -1.68), (1.25, -0.45, -2.35), (0.74, -1.25, -2.05)]])
NECK_UP = 0.36       # the body sits this much higher under the head


class Body:
    def __init__(self, look, joints=BUST, build=1.0):
        self.k, self.j, self.b = look, joints, build

    def core(self, P):
        """The body without fur tufts: clothes are cut on this."""
        j, b = self.j, self.b
        Q = np.stack([np.abs(P[..., 0]), P[..., 1], P[..., 2]], -1)
        d = capsule(P, j["neck"], j["collar"], 0.40 * b, 0.46 * b)
        gx, gy, gz = j["girth"]
        d = smin(d, ellipsoid(P, j["chest"], (gx * b, gy * b, gz)), 0.25)
        d = smin(d, capsule(Q, (0.25, 0.24, -1.50), np.array(j["arms"][-1][0], F), 0.28, 0.29 * b), 0.20)
        if "hips" in j:
            d = smin(d, ellipsoid(P, j["hips"], (0.66 * b, 0.52 * b, 0.50)), 0.25)
        for arm in j["arms"]:
            X = Q if len(j["arms"]) == 1 else P
            d = smin(d, limb(X, arm, np.array((0.29, 0.23, 0.17)) * b), 0.07)
            if len(arm) > 2:
                d = smin(d, self.paw(X, arm), 0.04)
        for leg in j.get("legs", ()):
            d = smin(d, limb(P, leg, np.array((0.36, 0.28, 0.20)) * b), 0.10)
        return d

    def toes(self, arm):
        """Four toes past the wrist: (from, to) each."""
        w = np.array(arm[2], F)
        f = unit(w - np.array(arm[1], F))
        a, u, _ = basis(f, (0, 0.3, 1))
        return [(w + f * 0.26 + a * 0.09 * k, w + f * (0.43 - 0.022 * k * k) + a * 0.118 * k - u * 0.05) for k in (-1.5, -0.5, 0.5, 1.5)]

    def paw(self, P, arm):
        """Broad palm and round toes with clear gaps."""
        w = np.array(arm[2], F)
        f = unit(w - np.array(arm[1], F))
        toes = np.minimum.reduce([capsule(P, a, b, 0.085, 0.098) for a, b in self.toes(arm)])
        return smin(capsule(P, w + f * 0.02, w + f * 0.20, 0.17, 0.20), toes, 0.05)

    def gap(self, p):
        """1 in the gaps between the toes, 0 elsewhere."""
        out = np.zeros(len(p), F)
        for arm in self.j["arms"]:
            if len(arm) > 2:
                w, d = np.array(arm[2], F), np.sort([capsule(p, a, b, 0) for a, b in self.toes(arm)], 0)
                past = (p - w) @ unit(w - np.array(arm[1], F))
                out = np.maximum(out, sstep(0.030, 0.008, d[1] - d[0]) * sstep(0.24, 0.34, past) * (d[0] < 0.25))
        return out

    def sleeve(self, P):
        """Across and outward place on the sleeves, for stripes and seams."""
        best = np.full(P.shape[:-1], 9, F)
        off, out = best.copy(), best.copy()
        arms = self.j["arms"]
        arms = [[np.array(p) * (s, 1, 1) for p in arms[0]] for s in (-1, 1)] if len(arms) == 1 else arms
        for arm in arms:
            s = np.sign(arm[0][0])
            pts = [np.array((s * 0.36, 0.20, -1.36))] + [np.array(p, float) for p in arm]
            for i in range(len(pts) - 1):
                d = unit(pts[i + 1] - pts[i])
                o = np.array((0, -0.35, 1.0) if i == 0 else (s, -0.95, 0.45), F)
                o = unit(o - d * (o @ d))
                q = P - pts[i].astype(F)
                along = np.clip(q @ d, 0, np.linalg.norm(pts[i + 1] - pts[i]))
                r = np.linalg.norm(q - along[..., None] * d, axis=-1)
                m = r < best
                best = np.where(m, r, best)
                off = np.where(m, np.abs(q @ np.cross(d, o)), off)
                out = np.where(m, q @ o, out)
        return off, out

    def ends(self, P):
        """Above 0 past the wrists and ankles, where clothes stop."""
        d = np.full(P.shape[:-1], -9, F)
        arms = self.j["arms"]
        for arm in arms:
            if len(arm) > 2:
                X = P if len(arms) > 1 else np.stack([np.abs(P[..., 0]), P[..., 1], P[..., 2]], -1)
                w = np.array(arm[2], F)
                q = X - w
                f = unit(w - np.array(arm[1], F))
                along = q @ f
                d = np.maximum(d, np.minimum(along - 0.01, np.minimum(0.66 - along, 0.42 - np.linalg.norm(q - along[..., None] * f, axis=-1))))
        if self.j.get("legs"):
            d = np.maximum(d, self.j["legs"][0][2][2] - 0.07 - P[..., 2])
        return d

    @property
    def box(self):
        """Room for the clothes of this pose."""
        return ((-2.1, -1.8, -5.1), (2.1, 1.2, -0.7)) if "hips" in self.j else ((-1.85, -1.0, -3.5), (1.85, 1.1, -0.7))

    def field(self, P):
        return smin(self.core(P), self.ruff(P), 0.10) if self.k.get("ruff", True) else self.core(P)

    def ruff_tufts(self):
        """Pointed tufts down the throat and chest: (from, to, radius)."""
        out = []
        for z, xs, r in ((-0.98, (-0.34, 0.0, 0.34), 0.20), (-1.28, (-0.22, 0.20), 0.20), (-1.58, (-0.02,), 0.20), (-1.90, (0.03,), 0.17)):
            for x in xs:
                y = -0.16 + 0.50 * x * x + 0.12 * (z + 0.98)
                out.append(((x, y, z), (x * 1.15 + 0.02, y - 0.20, z - 0.44), r))
        return out

    def ruff(self, P):
        return np.minimum.reduce([capsule(P, a, b, r, 0.015) for a, b, r in self.ruff_tufts()])

    def front(self, pts, out=0.0, field=None):
        pts = np.array(pts, F)
        ys = np.linspace(-1.6, 0.4, 500, dtype=F)
        P = np.stack([np.repeat(pts[:, :1], 500, 1), np.repeat(ys[None], len(pts), 0), np.repeat(pts[:, 1:], 500, 1)], -1)
        i = ((field or self.core)(P) < out).argmax(1)
        return np.stack([pts[:, 0], ys[i], pts[:, 1]], -1)

    def folds(self, P, size=0.03):
        """Cloth pulled from the armpits across the chest, and gathered on the sleeves."""
        side = np.clip(P[..., 0] * 3, -1, 1)
        x, y, z = np.abs(P[..., 0]), P[..., 1], P[..., 2]
        n = noise(P * np.array([1, 1, 0.6], F), 1.5, 11, 1) + 0.5 * side
        ridge = lambda a: (0.5 + 0.5 * np.cos(a)) ** 2.5
        u, v = 0.86 * self.b - x, z + 1.72
        r = np.hypot(u, v)
        fan = ridge(11 * np.arctan2(-v, u + 0.12) + 1.0 * n + 0.8 * r - 0.8) * sstep(0.10, 0.42, r) * sstep(1.35, 0.5, r) * sstep(-0.06, -0.30, v + 0.25 * u)
        a, b = (np.array(p, F) for p in self.j["arms"][-1][:2])
        d = unit(b - a)
        q = np.stack([x, y, z], -1) - a
        along = q @ d
        across = q @ unit(np.array([d[2], 0, -d[0]], F))           # -: to the body, +: outwards
        slant = along * 10 + 1.3 * n
        left, right = ridge(slant + 6.5 * across), ridge(slant - 6.5 * across + 2.5)
        sleeve = (left * sstep(0.16, -0.12, across) + right * sstep(-0.12, 0.16, across)) * sstep(0.22, 0.55, along) * sstep(0.70, 0.90, x)
        return size * (np.maximum(1.4 * fan * sstep(0.95, 0.74, x) * sstep(0.02, 0.25, x), 1.1 * sleeve) - 0.2)

    def fur(self, parent, cover, count, rng, mat):
        """Skin and coat of whatever the clothes leave bare (cover > 0)."""
        pale, fur = coat(self.k["belly"]), coat(self.k["fur"])

        def color(p):
            a = sstep(0.55, 0.25, np.abs(p[:, 0]) + 0.06 * noise(p, 5, 2)) * sstep(0.2, -0.1, p[:, 1])
            c = lerp(np.broadcast_to(fur, p.shape), pale, a[:, None]) * (1 - 0.8 * self.gap(p))[:, None]
            deep = np.minimum.reduce([np.where((p - np.array(s, F)) @ (np.array(e, F) - s) < 0, 1, capsule(p, s, e, r, 0.015))
                                      for s, e, r in self.ruff_tufts()])
            return c * lerp(1.0, 0.74, sstep(0.0, 0.09, deep))[:, None] if self.k.get("ruff", True) else c
        lo, hi = self.box
        ob = solid("body", self.field, lo, (hi[0], hi[1], -0.55), 0.03, material("skin", tint=True, rough=0.8), parent, color)
        p, n = scatter(ob, count, lambda p: (cover(p) > -0.03) * np.where(p[:, 1] < 0.3, 1, 0.2), rng)
        flow = np.array([0, -0.15, -1.0], F) + 0.35 * np.stack([noise(p, 3, 5) + p[:, 0] * 0.8, noise(p, 4, 6), 0 * p[:, 0]], -1)
        L = np.where(self.ends(p) > 0, 0.035, 0.19 if self.k.get("ruff", True) else 0.10)
        P, shade = groom(p, n, flow, L, 0.28, rng, clump=0.8, lock=0.045, stretch=(1, 1, 0.35), jitter=0.10, border=self.k.get("locks", 0.72))
        if self.k.get("ruff", True):
            P = point_tufts(P, self.ruff_tufts(), 0.7)
        col = color(p) * shade[:, None]
        t = np.linspace(0, 1, P.shape[1])[None, :, None]
        return strands("chest", P, np.clip(col[:, None] * lerp(0.75, 1.12, t ** 0.7), 0, 1), 0.0036, mat, parent, n, shadow=0.12)


def tail(b, root, rng, mat):
    """Ringed tail for full figures."""
    pts = smooth_line([(0.0, 0.70, -3.05), (0.55, 1.15, -3.45), (1.35, 1.20, -3.25), (1.75, 1.05, -2.55), (1.60, 0.95, -1.90), (1.85, 0.90, -1.55)], 22)
    fur, dark = coat(b.k["fur"]), coat(b.k["furDark"]) * 0.55

    def color(p):
        i = np.linalg.norm(p[:, None] - pts[None], axis=-1).argmin(1)
        return lerp(fur, dark, ((i % 5 > 2) | (i > 18))[:, None] * 0.9 * b.k.get("tabby", 0.9))
    ob = solid("tail", lambda P: chain_sdf(P, pts, np.linspace(0.12, 0.17, 22)), pts.min(0) - 0.25, pts.max(0) + 0.25, 0.03, material("skin", tint=True), root, color)
    fluff(ob, 50_000, 0.12, color, rng, mat, root, (0.2, 0, 1), 0.5, lambda p: np.ones(len(p)))


def shoes(b, root):
    """Trainers for the standing poses."""
    if b.k.get("shoes", True) is None:       # hidden by a skirt
        return
    accent = material("shoe", rgb(b.k.get("shoes", b.k["outfitB"])), 0.4, Clearcoat=0.3)
    white = material("sole", (0.8, 0.8, 0.78), 0.5)
    for leg in b.j["legs"]:
        a = np.array(leg[2], F)
        out = np.array([0.30 * np.sign(a[0]), -1, 0], F)
        q = lambda P: (P - a) @ np.stack([unit(np.array([-out[1], out[0], 0], F)), -unit(out), np.array([0, 0, 1], F)], 1)
        upper = lambda P: smax(smin(ellipsoid(q(P), (0, -0.26, -0.28), (0.25, 0.50, 0.23)), ellipsoid(q(P), (0, 0.02, -0.10), (0.24, 0.26, 0.24)), 0.12), -0.40 - q(P)[..., 2], 0.03)
        sole = lambda P: smax(ellipsoid(q(P) * np.array([1, 1, 0.2], F), (0, -0.22, -0.08), (0.29, 0.58, 0.5)), np.abs(q(P)[..., 2] + 0.42) - 0.06, 0.04)
        solid("shoe", upper, a - np.array([0.7, 1.0, 0.6], F), a + np.array([0.7, 0.5, 0.3], F), 0.016, accent, root)
        solid("sole", sole, a - np.array([0.7, 1.0, 0.6], F), a + np.array([0.7, 0.5, 0.3], F), 0.016, white, root)
