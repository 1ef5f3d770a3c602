"""Long hair from panels."""
import numpy as np

from . import meshes
from .maths import F, lerp, rgb, smooth_line, sstep, unit
from .materials import fur_material
from .fur import strands


def hug(c, field, gap, until):
    """Move the first part of a curve to the distance `gap` from a field."""
    e = 0.02
    t = np.linspace(0, 1, len(c), dtype=F)
    w = sstep(until + 0.15, until, t)[:, None]
    for _ in range(4):
        d = field(c)
        g = unit(np.stack([field(c + np.eye(3, dtype=F)[i] * e) - d for i in range(3)], -1))
        move = g * (gap - d)[:, None]
        c = c + np.where((d < gap)[:, None], move, move * w)
    return c


def hair(cat, panels, rng, count=34_000, keys=20, streak=None):
    """Styled hair from panels. A panel is a sheet between guide curves:
    dict(guides=[points, ...], locks, thick, gap, until, wave, turns, share, gather, even).
    Each is laid twice: a darker, slightly longer layer fills what shows between the locks on top."""
    head, base, P, C, N = cat.face, rgb(cat.k["hair"]), [], [], []
    t = np.linspace(0, 1, keys, dtype=F)
    M4 = np.array(cat.body.matrix_world.inverted() @ cat.head.matrix_world, F)
    clothes = lambda p: cat.torso.core(p @ M4[:3, :3].T + M4[:3, 3]) - cat.k.get("padding", 0.16)
    for q in panels:
        gap = q.get("gap", 0.09) * lerp(0.35, 1.0, np.sin(np.pi * np.clip(t * 1.6, 0, 0.5)))
        G = np.stack([hug(smooth_line(g, keys), head.base, gap, q.get("until", 0.5)) for g in q["guides"]])
        G = np.stack([hug(g, clothes, q.get("thick", 0.07) * 0.6, -1) for g in G])      # rests on the shoulders
        for _ in range(2):
            G[:, 1:-1] = (G[:, :-2] + 2 * G[:, 1:-1] + G[:, 2:]) / 4
        M = 48
        G = np.stack([smooth_line(G[:, k], M) for k in range(keys)], 1)             # (M, keys, 3)
        tan = unit(np.gradient(G, axis=1))
        side = unit(np.gradient(G, axis=0))
        out = unit(np.cross(tan, side))
        out *= np.sign((out * (G - np.array([0, 0.1, -0.1], F))).sum(-1, keepdims=True).mean())
        for under in (True, False):
            n = int(count * q.get("share", 1.0) / meshes.DETAIL ** 2 * (0.45 if under else 1.0))
            m = int(q.get("locks", 9) * (1.3 if under else 2.2))
            u = rng.random(n)
            cut = np.cumsum(rng.uniform(0.45, 1.55, m))                                  # locks of unequal width
            cut = np.concatenate([[0], cut / cut[-1]])
            k = np.clip(np.searchsorted(cut, u, "right") - 1, 0, m - 1)
            width = cut[k + 1] - cut[k]
            w = (u - cut[k]) / width - 0.5                                               # place inside the lock
            size = rng.uniform(q.get("even", 0.80) - 0.04, 1.0, m)[k] * rng.uniform(0.86, 1.0, n) * (1 - 0.24 * np.abs(2 * w) ** 1.6) * (1.03 if under else 1.0)
            size = np.minimum(size, 1)[:, None]
            at = size * t[None]
            uu = np.clip(u[:, None] - (w * width)[:, None] * q.get("gather", 0.92) * sstep(0.45, 1.0, t)[None] ** 1.3, 0, 1) * (M - 1)
            i0 = np.minimum(uu.astype(int), M - 2)
            f0 = (uu - i0)[..., None]
            j = at * (keys - 1)
            j0 = np.minimum(j.astype(int), keys - 2)
            g0 = (j - j0)[..., None]
            pick = lambda a: lerp(lerp(a[i0, j0], a[i0, j0 + 1], g0), lerp(a[i0 + 1, j0], a[i0 + 1, j0 + 1], g0), f0)
            c, o, sd = pick(G), unit(pick(out)), unit(pick(side))
            deep = rng.random(n) ** 2.5                                                  # 0 on top of the lock
            dome = np.sqrt(np.clip(1 - (1.85 * w) ** 2, 0, 1))
            thick = q.get("thick", 0.07) * (0.35 + 0.65 * np.sin(np.pi * np.clip(at * 0.85 + 0.12, 0, 1)))
            lift = rng.normal(size=m)[k]                                                 # some locks lie over others
            c = c + o * (thick * ((0.15 if under else 0.55 * dome * (1 - 0.8 * deep) + 0.34) + 0.22 * lift)[:, None])[..., None]
            ph = q.get("turns", 1.6) * 2 * np.pi * at + 0.5 * u[:, None] + rng.normal(size=m)[k][:, None] * (q.get("loose", 0.15) + 0.12)
            amp = q.get("wave", 0.0) * sstep(0.15, 0.55, at)
            c = c + o * (amp * np.sin(ph))[..., None] + sd * (0.6 * amp * np.cos(ph))[..., None]
            stray = np.where(rng.random(n) < 0.03, 0.055, 0.010)[:, None, None]          # a few hairs go their own way
            c = c + stray * rng.normal(size=(n, 1, 3)) * t[None, :, None] ** 2
            nn = unit(o + sd * (1.1 * w)[:, None, None] + pick(tan) * (-0.9 * amp * 9 * np.cos(ph) * 0.5)[..., None])
            nn[..., 1] = np.minimum(nn[..., 1], 0.1)                                     # hair behind the neck still takes light from the front
            P.append(c)
            N.append(unit(nn))
            b = np.broadcast_to(base, (n, 3))
            if streak:                                # a few thin coloured strands
                b = np.where((rng.random(m * 4) < streak[0])[np.minimum((u * m * 4).astype(int), m * 4 - 1)][:, None], rgb(streak[1]), b)
            fine = rng.normal(size=m * 9)[np.minimum((u * m * 9).astype(int), m * 9 - 1)]
            tone = (1 + 0.10 * rng.normal(size=m))[k] * lerp(0.55, 1.10, dome) * (1 - 0.5 * deep) * (1 + 0.13 * fine) * (1 + 0.08 * rng.normal(size=n)) * (0.42 if under else 1.0)
            C.append((b * np.maximum(tone, 0.1)[:, None])[:, None] * lerp(0.62, 1.2, sstep(0, 0.6, t))[None, :, None])
    m = fur_material("hair", soft=0.80, sheen=0.34, white=0.08)
    return strands("hair", np.concatenate(P), np.clip(np.concatenate(C), 0, 1), 0.0046, m, cat.head, np.concatenate(N), taper=0.6, shadow=0.18)
