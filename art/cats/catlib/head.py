"""The shape, colours and groom of a head."""
import numpy as np

from .maths import basis, coat, F, lerp, noise, rgb, smooth_line, sstep, unit
from .shapes import capsule, chain_sdf, ellipsoid, smax, smin
from .meshes import solid
from .materials import material
from .fur import groom, point_tufts, scatter, strands

EYE = np.array([0.375, -0.56, 0.03], F)     # centre of the right-hand eye
EYE_R = 0.36
NOSE = np.array([0.0, -1.10, -0.17], F)
EAR = dict(base=(0.60, 0.12, 0.58), up=(0.50, 0.06, 1.0), face=(0.42, -1.0, 0.10), h=0.92, w=0.44)
CHEEK_TUFTS = [((0.82, -0.10, -0.04), (1.08, 0.00, -0.10), 0.12),
               ((0.82, -0.14, -0.25), (1.18, -0.04, -0.36), 0.13),
               ((0.76, -0.15, -0.43), (1.08, -0.05, -0.62), 0.13),
               ((0.60, -0.18, -0.55), (0.82, -0.10, -0.83), 0.13)]


class Head:
    """Shape, masks and groom of one head; `look` is a row of CAST."""

    def __init__(self, look):
        self.k = look
        self.lids = look["lids"]         # per side: open, slant, lower
        self.brows = look["brows"]       # per side: inner height, outer height
        self.smirk = look["smirk"]
        fluffy = look.get("fluffy", 1.0)
        self.tufts = [(a, tuple(lerp(np.array(a), np.array(b), fluffy)), r) for a, b, r in CHEEK_TUFTS]
        self.jaw = None                  # lower lip of a laughing mouth
        self.mouth = self._mouth()
        if look.get("laugh"):
            self.jaw = self._drop_jaw(look["laugh"])
        self.on_brow = [self.on_front(self.brow_line(i), self.base) for i in (0, 1)]

    # shape
    def ear(self, P, s):
        """Outer shell, bowl and height (0 base, 1 tip) of the ear on side s."""
        m = np.array([s, 1, 1], F)
        up = unit(np.array(EAR["up"], F) * m)
        fw = np.array(EAR["face"], F) * m
        fw = unit(fw - up * (fw @ up))
        ac = np.cross(up, fw)
        q = P - np.array(EAR["base"], F) * m
        t = (q @ up) / EAR["h"]
        a = q @ ac * -s + 0.05 * t * t      # tip leans outwards
        n = q @ fw + 0.14 * np.clip(t, 0, 2) ** 2
        c = np.clip(1 - t, 0.001, 2)
        w = EAR["w"] * np.minimum(c, 1.0) ** 0.72 + 0.012
        th = 0.19 * np.minimum(c, 1.0) ** 0.5 + 0.02
        k = np.sqrt((a / w) ** 2 + (n / th) ** 2)
        outer = np.maximum((k - 1) * np.minimum(w, th), np.maximum(t - 1.0, -0.22 - t) * EAR["h"])
        w2, th2 = w * 0.80, th * 0.95
        k = np.sqrt((a / w2) ** 2 + ((n - 0.13) / th2) ** 2)
        bowl = np.maximum((k - 1) * np.minimum(w2, th2), (0.02 - t) * 0.5)
        return outer, bowl, t

    def eye_frame(self, s):
        c = EYE * np.array([s, 1, 1], F)
        a, b, f = basis((0.20 * s, -1, 0.02))
        return c, a * (1 if a[0] * s > 0 else -1), b, f

    def aperture(self, P, s):
        """Signed distance (about) to the opening between the lids, and depth."""
        c, a, b, f = self.eye_frame(s)
        q = P - c
        x, y, z = q @ a, q @ b, q @ f
        op, slant, low = self.lids[0 if s < 0 else 1]
        u = np.clip(np.abs(x) / 0.325, 0, 1.4)
        arc = np.sign(1 - u) * np.abs(1 - u * u) ** 0.62
        top = np.minimum(0.30 * arc, op + slant * x) + 0.06 * x
        bot = -0.25 * arc
        bot = np.maximum(bot, low - 0.25 * arc * 0.2) + 0.06 * x
        d = smax(y - top, bot - y, 0.05) * 0.85
        return np.where(z > 0, d, np.maximum(d, -z)), z

    def base(self, P):
        """Skull, cheeks and muzzle without eyes, ears and mouth."""
        x = np.abs(P[..., 0])
        Q = np.stack([x, P[..., 1], P[..., 2]], -1)
        d = ellipsoid(P, (0, 0.05, 0.12), (0.97, 0.86, 0.82))
        j = self.k.get("jaw", 1.0)            # below 1 a fine face, above 1 a heavy one
        d = smin(d, ellipsoid(Q, (0.50 * j, -0.20, -0.30 - 0.04 * (j - 1)), (0.50, 0.50, 0.38 * j)), 0.22)
        for a, b, r in self.tufts:
            d = smin(d, capsule(Q, a, b, r, 0.015), 0.09)
        m = self.k.get("muzzle", 1.0)
        d = smin(d, ellipsoid(P, (0, -0.62, -0.10), (0.21 * m, 0.44, 0.22)), 0.20)
        d = smin(d, ellipsoid(Q, (0.165 * m, -0.84, -0.34), (0.235 * m, 0.22, 0.18 * m)), 0.10)
        d = smin(d, ellipsoid(P, (0, -0.72, -0.58 + 0.25 * (1 - m)), (0.22 * m, 0.22, 0.15 * m)), 0.10)
        if self.jaw is not None:
            d = smin(d, ellipsoid(P, (0, -0.54, self.jaw[7][2]), (0.24, 0.34, 0.12)), 0.20)
            d = smin(d, ellipsoid(P, (0, -0.25, self.jaw[7][2] + 0.18), (0.46, 0.46, 0.24)), 0.15)
            d = smin(d, ellipsoid(Q, (0.36, -0.48, -0.56), (0.18, 0.27, 0.24)), 0.15)
            d = smin(d, chain_sdf(P, self.jaw, 0.075), 0.18)
        for i, s in enumerate((-1, 1)):       # smile lifts the cheek
            lift = self.smirk[i]
            d = smin(d, ellipsoid(P, (s * 0.50, -0.66, -0.34 + 0.25 * lift), (0.20, 0.18, 0.15)), 0.16)
        return d

    def brow_line(self, i):
        s = (-1, 1)[i]
        inner, outer = self.brows[i]
        return [(s * 0.13, inner), (s * 0.34, lerp(inner, outer, 0.62) + 0.05), (s * 0.62, outer)]

    def on_front(self, pts, field, out=0.0):
        """Drop (x, z) points onto the front of a field."""
        pts = np.array(pts, F)
        ys = np.linspace(-1.5, 0.2, 600, dtype=F)
        P = np.stack([np.repeat(pts[:, :1], 600, 1), np.repeat(ys[None], len(pts), 0), np.repeat(pts[:, 1:], 600, 1)], -1)
        i = (field(P) < out).argmax(1)
        return np.stack([pts[:, 0], ys[i], pts[:, 1]], -1)

    def _mouth(self):
        """Polylines of the mouth on the surface: middle, left and right."""
        lines = [[(0, -0.27), (0, -0.36), (0, -0.455)]]
        for i, s in enumerate((-1, 1)):
            k = self.smirk[i]
            m = self.k.get("muzzle", 1.0)
            s *= m
            c = [(0, -0.455), (s * 0.09, -0.515), (s * 0.20, -0.525), (s * 0.31, -0.49 + 0.09 * k),
                 (s * (0.40 + 0.06 * k), -0.44 + 0.24 * k), (s * (0.45 + 0.12 * k), -0.40 + 0.42 * k)]
            lines.append(smooth_line(c, 14))
        return [self.on_front(l, self.base) for l in lines]

    def _drop_jaw(self, wide):
        """Lower lip from corner to corner: a deep, round bow."""
        a, b = self.mouth[1][-1], self.mouth[2][-1]
        t = np.linspace(0, 1, 15, dtype=F)
        bow = np.maximum(np.sin(np.pi * t), 0)
        line = lerp(a, b, t[:, None])
        line[:, 0] *= 1 - 0.12 * bow
        line[:, 1] = lerp(line[:, 1], -0.80, bow)
        line[:, 2] = lerp(line[:, 2], -0.52 - 0.42 * wide, bow ** 0.48)
        return line

    def cavity(self, P):
        """The open mouth: between the lips, and never as far as the eyes."""
        if self.jaw is None:
            return np.full(P.shape[:-1], 9, F)
        x, z = P[..., 0], P[..., 2]
        top = np.concatenate([self.mouth[1][::-1], self.mouth[2][1:]])
        up, low = (np.interp(x, l[:, 0], l[:, 2]).astype(F) for l in (top, self.jaw))
        d = smax(z - up, low + 0.03 + np.maximum(P[..., 1] + 0.66, 0) - z, 0.03) * 0.75       # the floor rises inwards
        d = np.maximum(d, np.maximum(top[0, 0] - x, x - top[-1, 0]) + np.maximum(P[..., 1] + 0.78, 0))
        ball = np.minimum(*(np.linalg.norm(P - EYE * np.array([s, 1, 1], F), axis=-1) for s in (-1, 1)))
        return np.maximum(np.maximum(d, P[..., 1] + 0.36), EYE_R + 0.05 - ball)

    def field(self, P):
        d = self.base(P)
        for line in self.on_brow:
            d = smin(d, chain_sdf(P, line, np.array([0.07, 0.095, 0.04]) * self.k.get("brow_w", 1)), 0.10)
        for s in (-1, 1):
            outer, bowl, _ = self.ear(P, s)
            d = smin(d, outer, 0.14)
            d = smax(d, -bowl, 0.03)
            c = EYE * np.array([s, 1, 1], F)
            ball = np.linalg.norm(P - c, axis=-1)
            d = smin(d, ball - EYE_R - 0.045, 0.07)
            ap, z = self.aperture(P, s)
            d = smax(d, -np.maximum(ap, EYE_R * 0.5 - z), 0.015)
            d = np.maximum(d, EYE_R + 0.004 - ball)
        for l, r in zip(self.mouth, np.array([0.016, 0.032, 0.032]) * self.k.get("muzzle", 1.0) ** 2):
            d = smax(d, -(chain_sdf(P, l, r)), 0.035)
        return d if self.jaw is None else smax(d, -self.cavity(P), 0.04)

    # masks and groom, all functions of the root position
    def masks(self, p):
        eye = np.minimum(*(np.where(z > 0.1, d, 1) for d, z in (self.aperture(p, s) for s in (-1, 1))))
        inside = self.cavity(p)
        lips = self.mouth if self.jaw is None else [*self.mouth, self.jaw]
        lip = np.where(inside < 0, 0, np.minimum.reduce([chain_sdf(p, l, 0) for l in lips]))
        ears = [self.ear(p, s) for s in (-1, 1)]
        bowl = np.minimum(ears[0][1], ears[1][1])
        ear = np.minimum(ears[0][0], ears[1][0])
        tip = np.where(p[:, 0] < 0, ears[0][2], ears[1][2])
        flat = p * np.array([1, 0, 1], F)
        brow = np.minimum.reduce([chain_sdf(flat, l * np.array([1, 0, 1], F), np.array([0.030, 0.062, 0.008]) * self.k.get("brow_w", 1)) for l in self.on_brow])
        brow = np.where(p[:, 1] < -0.2, brow, 1)
        nose = np.linalg.norm((p - NOSE) / np.array([1.25, 1, 1], F), axis=1)
        muzzle = ellipsoid(np.stack([np.abs(p[:, 0]), p[:, 1], p[:, 2]], -1), (0.13, -0.90, -0.42), (0.30, 0.30, 0.24))
        if self.jaw is not None:
            muzzle = np.minimum(muzzle, ellipsoid(p, self.jaw[7], (0.26, 0.30, 0.16)))
        scar = np.full(len(p), 1, F)
        if "scar" in self.k:
            scar = np.where(p[:, 1] < -0.2, chain_sdf(flat, [(x, 0, z) for x, z in self.k["scar"]], 0.0), 1)
        return dict(inside=inside, scar=scar, eye=eye, lip=lip, bowl=bowl, ear=ear, tip=tip, brow=brow, nose=nose, muzzle=muzzle)

    def color(self, p, m=None):
        m = m or self.masks(p)
        fur, dark, pale = (coat(self.k[c]) for c in ("fur", "furDark", "belly"))
        brow, mark = rgb(self.k.get("brow", "#2B1407")), dark * 0.55
        x, z = np.abs(p[:, 0]), p[:, 2]
        w = 0.05 * noise(p, 5, 3)
        c = np.broadcast_to(fur, p.shape).copy()
        put = lambda c, to, a: lerp(c, to, a[:, None])
        front = sstep(0.25, -0.15, p[:, 1])
        # tabby marks, as tapered lines in the front view
        q = np.stack([x + w * 0.6, 0 * x, z + w], -1)
        marks = [((0.0, 0.50), (0.0, 0.98), 0.030, 0.05), ((0.13, 0.56), (0.20, 0.98), 0.024, 0.045),
                 ((0.30, 0.62), (0.42, 0.90), 0.018, 0.04),
                 ((0.74, 0.02), (1.10, 0.14), 0.015, 0.05), ((0.76, -0.18), (1.15, -0.14), 0.015, 0.055),
                 ((0.72, -0.38), (1.10, -0.44), 0.012, 0.05)]
        d = np.minimum.reduce([capsule(q, (a[0], 0, a[1]), (b[0], 0, b[1]), r0, r1) for a, b, r0, r1 in marks])
        c = put(c, mark, sstep(0.03, -0.010, d) * front * self.k.get("tabby", 0.9))
        back = sstep(0.45, 0.8, np.sin(z * 9 + w * 20)) * (1 - front) * (m["ear"] > 0.05)
        c = put(c, mark, back * 0.7 * self.k.get("tabby", 0.9))
        c = put(c, pale, sstep(0.10, -0.06, m["muzzle"] + w * 0.5))
        lid = rgb(self.k["makeup"]) if "makeup" in self.k else pale
        c = put(c, lid, sstep(0.17, 0.07, m["eye"] + w) * 0.75)
        c = put(c, dark * 0.06, sstep(0.062, 0.040, m["eye"]))
        c = put(c, brow, sstep(0.020, -0.010, m["brow"] + w * 0.2))
        c = put(c, mark, sstep(0.55, 0.95, m["tip"]) * (m["ear"] < 0.05))
        c = put(c, rgb(self.k.get("ear", "#6B2F33")), sstep(0.02, -0.01, m["bowl"]))
        c = put(c, rgb("#1c0d0d"), sstep(0.055, 0.035, m["lip"] / self.k.get("muzzle", 1.0) ** 2))
        c = put(c, rgb("#6E1420") * sstep(-0.25, -0.85, p[:, 1])[:, None], sstep(0.035, 0.010, m["inside"]))
        c = put(c, rgb("#C4665E"), sstep(0.034, 0.018, m["scar"]) * (m["eye"] > 0.03))
        return c

    def skin_mesh(self, parent):
        mat = material("skin", tint=True, rough=0.75)
        return solid("head", self.field, (-1.75, -1.25, -1.2), (1.75, 1.05, 1.75), 0.0165, mat, parent, self.color)

    def fur(self, skin, parent, count, rng, mat):
        """The coat: short on the face, tufts on cheeks, brows and ears."""
        def weight(p):
            m = self.masks(p)
            w = np.where((p[:, 1] < 0.35) | self.k.get("behind", False), 1.0, 0.35)
            w = w * (m["eye"] > 0.040) * (m["lip"] > 0.040 * self.k.get("muzzle", 1.0) ** 2) * (m["nose"] > 0.125) * (m["scar"] > 0.022)
            inner = np.abs(p[:, 0]) < 0.66 + 0.30 * m["tip"]
            return w * np.where(m["bowl"] < 0.012, np.where(inner, 0.06, 0.004), 1)
        p, n = scatter(skin, count, weight, rng)
        m = self.masks(p)
        x, y, z = p.T
        ax = np.abs(x)
        side = np.sign(x)[:, None]
        flow = unit(p - np.array([0, -1.05, -0.08], F)) + np.array([0, 0.35, 0], F)
        cheek = sstep(0.45, 0.95, ax) * sstep(0.30, -0.15, z) * sstep(0.5, -0.1, y)
        flow += cheek[:, None] * (side * np.array([1.0, 0, 0], F) + np.array([0, 0, -0.85], F))
        isear = (m["ear"] < 0.03) & (m["tip"] > 0.08)
        up = unit(np.stack([side[:, 0] * EAR["up"][0], np.full_like(x, 0.1), np.ones_like(x)], -1))
        flow = np.where(isear[:, None], up, flow)
        bowl = m["bowl"] < 0.012
        flow = np.where(bowl[:, None], up * 0.8 - side * np.array([0.5, 0, 0], F), flow)
        flow += 0.25 * np.stack([noise(p, 4, 5), noise(p, 4, 6), noise(p, 4, 7)], -1)
        L = 0.085 + 0.05 * sstep(-0.3, 0.5, y) + 0.16 * cheek
        L = L * lerp(0.35, 1, sstep(0.02, 0.22, m["eye"]))
        L = L * lerp(0.40, 1, sstep(0.0, 0.25, m["muzzle"])) * lerp(0.4, 1, sstep(0.12, 0.32, m["nose"]))
        L = L * lerp(0.3, 1, sstep(0.03, 0.14, m["lip"]))
        L = np.where(isear, 0.055, L)
        L = np.where(bowl, 0.34 * sstep(0.85, 0.1, m["tip"]) + 0.05, L)
        brow = sstep(0.02, -0.01, m["brow"])
        L = L + 0.06 * brow
        lift = lerp(0.32, 0.5, cheek)
        lift = np.where(bowl, 0.55, lift)
        P, shade = groom(p, n, flow, L, lift, rng, clump=lerp(0.45, 0.80, cheek), lock=0.042, jitter=0.13, border=self.k.get("locks", 0.72))
        for s in (-1, 1):
            P = point_tufts(P, [(np.array(a) * (s, 1, 1), np.array(b) * (s, 1, 1), r) for a, b, r in self.tufts])
        base = self.color(p, m)
        base = np.where(bowl[:, None], rgb(self.k["belly"]), base)
        base = base * shade[:, None]
        t = np.linspace(0, 1, P.shape[1])[None, :, None]
        col = base[:, None] * lerp(0.78, 1.12, t ** 0.7)
        return strands("coat", P, np.clip(col, 0, 1), np.where(bowl, 0.0026, 0.0036) * rng.uniform(0.7, 1.2, len(p)), mat, parent, n, shadow=0.12)
