"""The one sight of each place, and what grows and stands around its circuit."""
import math

import numpy as np

from land import ROAD, lerp, mesh, noise, rgb, sstep, unit


def flat(p, z=0.0):
    return np.column_stack([p, np.broadcast_to(z, (len(p),))])


def soil(p, dist, colors, scale=0.03, seed=1, verge="#4E7A34"):
    """Patches of the given colours, mown grass beside the road."""
    n = noise(flat(p), scale, seed, 4)
    a, b, c = (rgb(x) for x in colors)
    out = lerp(lerp(a, b, sstep(-0.5, 0.3, n)[:, None]), c, sstep(0.3, 1.0, n)[:, None])
    return lerp(out, rgb(verge) * (1 + 0.10 * np.sign(np.sin(dist * 0.9)))[:, None], sstep(26, 16, dist)[:, None])


# Texas: the tower under its red veil
def cota(L):
    L.ground(lambda p, z, d: soil(p, d, ("#9A8F42", "#6A7F36", "#C2A050"), 0.02, 3, "#5F9438"))
    L.road()
    at = np.array([98.0, 40.0])
    z = float(L.height([at])[0][0])
    H = 78
    white, red = L.mat("white", (0.75, 0.74, 0.72), 0.6), L.mat("red", rgb("#E0180C"), 0.35)
    turn = math.radians(205)
    M = np.array([(math.cos(turn), -math.sin(turn)), (math.sin(turn), math.cos(turn))])
    put = lambda q: np.concatenate([np.asarray(q, float)[..., :2] @ M.T + at, np.asarray(q, float)[..., 2:] + z], -1)
    for x in (-3.4, 3.4):
        L.tube("leg", put([(x, 0, -2), (x, 0, H + 2)]), 0.9, white)
    steps = [[(-3.4 if i % 2 else 3.4, 0, i * 6.0), (3.4 if i % 2 else -3.4, 0, i * 6.0 + 6)] for i in range(13)]
    L.tube("steps", put(steps), 0.5, white)
    veil = []
    for u in np.linspace(-1, 1, 19):
        pts = [(u * 2.0, -6, H + 13), (u * 4.2, -3.4, H + 10), (u * 5.4, 3, H + 2), (u * 5.6, 7, H * 0.72), (u * 6.2, 11, H * 0.42), (u * 10, 20, H * 0.20), (u * 17, 36, H * 0.13), (u * 22, 50, H * 0.05)]
        t = np.linspace(0, len(pts) - 1, 40)
        veil.append(np.stack([np.interp(t, np.arange(len(pts)), np.array(pts)[:, i]) for i in range(3)], -1))
    L.tube("veil", put(veil), 0.42, red)
    L.boxes("deck", at, (13, 11, 3.2), turn, white, z=z + H - 1)
    L.boxes("glass", at, (14, 12, 0.8), turn, L.mat("lamp", (1, .8, .5), glow=(1, .75, .4), power=4), z=z + H - 1.6)
    L.stand(0.02, -22, 50)
    L.stand(0.55, -24, 50)
    L.trees(lambda p, z, d: noise(flat(p), 0.03, 5) > 0.25, 1500, 2, "round", (3, 6), ("#4F5A26", "#6B6A2C", "#3E4A22"))
    L.ridge(L.k["look"], 1500, 60, "#8A6A4A", wide=80, seed=4)


# São Paulo: lakes, towers and the crossed bridge
def interlagos(L):
    lake = lambda p: sstep(0.0, 30.0, 150 - np.hypot((p[:, 0] + 175) * 0.72, (p[:, 1] - 190) * 0.8))
    hills = L.hills
    L.hills = lambda p: hills(p) * (1 - lake(p)) - 34 * lake(p)
    L.ground(lambda p, z, d: soil(p, d, ("#3F7A2C", "#2F6426", "#5E8F36"), 0.03, 2, "#5C9A3A"))
    L.water(-24, "#1C4A5E", 0.06)
    L.road()
    rng = np.random.default_rng(4)
    walls = [L.mat("wall%d" % i, rgb(c), 0.7, glow=rgb("#FFB668"), power=g) for i, (c, g) in enumerate((("#D8CFC4", .05), ("#A9A6B2", .10), ("#C4A890", .03), ("#8C93A8", .16)))]
    n = 1500
    a = np.radians(90 - L.k["look"]) + rng.normal(0, 0.36, n)
    r = rng.uniform(430, 1050, n)
    p = L.line.mean(0) + np.stack([np.cos(a) * r, np.sin(a) * r], 1)
    core = np.exp(-((a - np.radians(90 - L.k["look"]) + 0.10) / 0.22) ** 2) * sstep(400, 620, r)
    h = 10 + rng.gamma(2.0, 10, n) * (0.5 + 2.4 * core)
    ok = L.height(p)[0] > -20
    for i, m in enumerate(walls):
        w = ok & (np.arange(n) % 4 == i)
        L.boxes("tower", p[w], np.column_stack([rng.uniform(9, 17, (w.sum(), 2)), h[w]]), rng.uniform(0, 0.5, w.sum()), m, 8)
    roofs = [L.mat("house%d" % i, rgb(c), 0.8) for i, c in enumerate(("#C4673E", "#D9B48A", "#B85A3A"))]
    q = rng.uniform((-260, -160), (460, 420), (2600, 2))
    z, d = L.height(q)
    q = q[(d > 62) & (z > -18) & (noise(flat(q), 0.02, 8) > -0.15)]
    for i, m in enumerate(roofs):
        L.boxes("house", q[i::3], np.column_stack([rng.uniform(4, 9, (len(q[i::3]), 2)), rng.uniform(4, 9, len(q[i::3]))]), rng.uniform(0, 3, len(q[i::3])), m, 2)
    # the bridge: one crossed pylon, two curved decks, yellow cables
    at, z0, H = np.array([-28.0, 262.0]), -24.0, 112
    stone, cable = L.mat("stone", (0.80, 0.78, 0.74), 0.6), L.mat("cable", rgb("#FFC21A"), 0.4, glow=rgb("#FFB000"), power=0.5)
    P = lambda x, y, z: (at[0] + x, at[1] + y, z0 + z)
    for s in (-1, 1):
        L.tube("pylon", [P(-s * 30, 0, -5), P(-s * 9, 0, H * .42), P(s * 9, 0, H * .58), P(s * 24, 0, H)], 3.6, stone, 4)
    L.tube("brace", [P(-11, 0, H * .38), P(11, 0, H * .38)], 2.6, stone, 4)
    L.tube("brace", [P(-11, 0, H * .62), P(11, 0, H * .62)], 2.6, stone, 4)
    for s in (-1, 1):
        deck = [P(s * x, 30 * math.sin(x / 60) * s, 26) for x in np.linspace(-150, 150, 40)]
        L.tube("deck", deck, 2.4, stone, 4)
        L.tube("cables", [[P(s * 24, 0, H * (0.62 + 0.36 * k / 12)), P(s * x, 30 * math.sin(x / 60) * s, 27)] for k, x in enumerate(np.linspace(16, 140, 13))], 0.40, cable, 4)
        L.tube("cables", [[P(s * 24, 0, H * (0.62 + 0.36 * k / 12)), P(s * -x, 30 * math.sin(-x / 60) * s, 27)] for k, x in enumerate(np.linspace(16, 140, 13))], 0.40, cable, 4)
    L.stand(0.93, -20, 80, 7)
    L.trees(lambda p, z, d: (z > -18) & (noise(flat(p), 0.04, 5) > 0.0), 3200, 2, "round", (5, 10), ("#1F4A1C", "#2F6A24", "#47802C"))


# Ardennes: the climb through the firs
def spa(L):
    L.ground(lambda p, z, d: soil(p, d, ("#2C4A24", "#3D5C2A", "#25401F"), 0.03, 2, "#4F7F38"))
    L.road()
    L.trees(lambda p, z, d: d > 21, 15000, 2, "fir", (9, 18), ("#1A4028", "#24502C", "#2F5C30", "#16382A"), 21)
    L.trees(lambda p, z, d: (d < 34) & (noise(flat(p), 0.05, 4) > 0.5), 500, 5, "round", (6, 10), ("#7A7A24", "#A0701E", "#5C7028"), 18)
    for u in (0.235,):
        at, a = L.along(u, 0)
        z = float(np.interp(u, np.arange(len(L.level)) / len(L.level), L.level))
        m = L.mat("gantry", rgb("#D8202A"), 0.5)
        L.boxes("gantry", at, (1.6, 2 * ROAD + 8, 2.2), a, m, z=z + 9)
        for s in (-1, 1):
            L.boxes("leg", at + s * (ROAD + 3.4) * np.array([-math.sin(a), math.cos(a)]), (1.2, 1.2, 10), a, m, z=z - 1)
    L.ridge(L.k["look"], 700, 120, "#2A4A34", wide=80, seed=7, base=0)


# England: the Wing on its old airfield
def silverstone(L):
    mid = L.line.mean(0)

    def paint(p, z, d):
        g = np.floor((p @ np.array([(0.94, -0.34), (0.34, 0.94)])) / np.array([120, 85]) + 0.35 * noise(flat(p), 0.004, 3)[:, None])
        k = (np.sin(g[:, 0] * 12.9 + g[:, 1] * 78.2) * 43758.5) % 1
        field = np.array([rgb(c) for c in ("#6F8F3C", "#8EA24A", "#C2AE5A", "#587F38", "#A89A50")])[(k * 5).astype(int)]
        c = lerp(field, rgb("#5E8F3C") * (1 + 0.08 * np.sign(np.sin(p[:, 0] * 0.3)))[:, None], sstep(150, 120, np.hypot(*(p - mid).T))[:, None])
        for a, off in ((0.35, 10), (1.45, -30), (2.45, 20)):                # the three old runways
            u = (p - mid) @ np.array([math.cos(a), math.sin(a)])
            v = (p - mid) @ np.array([-math.sin(a), math.cos(a)]) - off
            c = lerp(c, rgb("#8F8E88"), ((np.abs(v) < 7) & (np.abs(u) < 190) & (d > 12))[:, None] * 0.9)
        return lerp(c, rgb("#5C9440"), sstep(22, 13, d)[:, None])
    L.ground(paint)
    L.road()
    at, a = L.along(0.545, 30)
    z = float(L.height([at])[0][0])
    t, s = np.array([math.cos(a), math.sin(a)]), np.array([-math.sin(a), math.cos(a)])
    white, glass = L.mat("wing", (0.86, 0.87, 0.90), 0.25), L.mat("glass", (0.05, 0.09, 0.13), 0.08, glow=(1, .78, .5), power=0.10)
    L.boxes("hall", at, (150, 20, 15), a, glass, z=z)
    L.boxes("base", at, (153, 23, 4.5), a, white, z=z)
    for i in range(6):                                                      # roof blades that fold up and reach over the pit lane
        x0, x1 = -82 + 27.5 * i, -82 + 27.5 * (i + 1)
        rows = [(-21, 24 + 6 * (i % 2)), (-3, 19), (6, 17.5), (19, 26 - 5 * (i % 2))]
        v = [np.append(at + t * x + s * y, z + h + lift) for lift in (0, 1.1) for x, k in ((x0, -1.5), (x1, 1.5)) for y, h in [(r[0], r[1] + k) for r in rows]]
        q = [(j, j + 1, j + 5, j + 4) for j in range(3)] + [(j + 8, j + 9, j + 13, j + 12) for j in range(3)] + [(0, 4, 12, 8), (3, 7, 15, 11)]
        q += [(j, j + 1, j + 9, j + 8) for j in (0, 1, 2, 4, 5, 6)]
        mesh("blade", np.array(v), q, white, smooth=False)
    L.stand(0.25, -20, 50, 6)
    L.stand(0.45, 22, 40, 6)
    hedge = lambda p, z, d: (np.abs(((p @ np.array([(0.94, -0.34), (0.34, 0.94)])) / np.array([120, 85]) + 0.35 * noise(flat(p), 0.004, 3)[:, None]) % 1 - 0.0) < 0.035).any(1) & (np.hypot(*(p - mid).T) > 150)
    L.trees(hedge, 3000, 2, "round", (4, 8), ("#2F4F22", "#3F6228", "#4B6A2E"))
    L.ridge(L.k["look"], 2200, 70, "#5F7A58", wide=80, seed=5)


# North Sea: dunes, beach and windmills at sea
def zandvoort(L):
    west = L.line[:, 0].min()

    def hills(p):
        shore = sstep(west - 95, west - 40, p[:, 0])
        dune = np.abs(noise(flat(p), 0.035, 6, 3))
        return lerp(-14.0, 2 + lerp(7, 15, sstep(west, west + 260, p[:, 0])) * (1 - dune) ** 2, shore)
    L.hills = hills

    def paint(p, z, d):
        grass = sstep(-0.2, 0.5, noise(flat(p), 0.09, 3, 3)) * sstep(-3, 6, z) * 0.85
        c = lerp(rgb("#E3C48A"), lerp(rgb("#6F8A42"), rgb("#9AA050"), sstep(4, 12, z)[:, None]), grass[:, None])
        c = lerp(c, rgb("#8A7350"), sstep(-4.5, -8, z)[:, None])
        return lerp(c, rgb("#7E9A48"), sstep(18, 11, d)[:, None])
    L.ground(paint)
    L.water(-8, "#27586E", 0.10)
    L.road()
    rng = np.random.default_rng(3)
    white = L.mat("mill", (0.92, 0.92, 0.92), 0.4)
    for i in range(16):
        x, y, H = west - 560 - 130 * (i % 3), L.line[:, 1].mean() - 430 + 58 * i, 92
        L.tube("mast", [(x, y, -8), (x, y, H)], 1.5, white, 5)
        w = rng.uniform(0, 2)
        L.tube("blade", [[(x + 2, y, H), (x + 2, y + 44 * math.sin(w + k * 2.094), H + 44 * math.cos(w + k * 2.094))] for k in range(3)], 1.2, white, 4)
    cabin = [L.mat("cabin%d" % i, rgb(c), 0.6) for i, c in enumerate(("#F07A1E", "#F4F1EA", "#2B66B0"))]
    y = np.arange(-170, 200, 7.0) + L.line[:, 1].mean()
    p = np.column_stack([np.full(len(y), west - 66), y])
    for i, m in enumerate(cabin):
        L.boxes("cabin", p[i::3], np.tile((5, 4.2, 5), (len(p[i::3]), 1)), 0, m)
    for u, off, n in ((0.985, 18, 50), (0.08, 18, 40)):
        L.stand(u, off, n, 6, "#E8731E")
    L.trees(lambda p, z, d: (z > 4) & (noise(flat(p), 0.05, 5) > 0.55), 900, 2, "round", (2, 4), ("#5C6A34", "#6F7438"))


# Lombardy: the old banking in the royal park
def monza(L):
    L.ground(lambda p, z, d: soil(p, d, ("#6A7F30", "#56702C", "#8F8A3A"), 0.03, 2, "#5F9440"))
    L.road()
    c0, R = np.array([104.0, 92.0]), 84.0                                     # a steep concrete bowl that crosses the park
    a = np.radians(np.linspace(-28, 208, 90))
    rows = [(0, 0.4), (5, 1.6), (10, 5.5), (14, 11.5), (16.5, 18.5), (17.2, 18.5), (18.5, 0)]
    v = np.concatenate([[np.array([c0[0] + (R + r) * math.cos(t), c0[1] + (R + r) * math.sin(t) * 0.9, 1.0 + h]) for t in a] for r, h in rows])
    i = np.arange(len(a) - 1)
    q = np.concatenate([np.stack([i, i + 1, i + 1 + len(a), i + len(a)], 1) + k * len(a) for k in range(len(rows) - 1)])
    tint = lambda p: rgb("#B4AEA2") * (1 + 0.12 * noise(p, 0.25, 3, 3) - 0.10 * (np.sin(np.arctan2(p[:, 1] - c0[1], p[:, 0] - c0[0]) * 160) > 0.9))[:, None]
    mesh("bowl", v, q, L.mat("ground"), None, tint)
    rail = [(c0[0] + (R + 16.9) * math.cos(t), c0[1] + (R + 16.9) * math.sin(t) * 0.9, 21.5) for t in a]
    L.tube("rail", rail, 0.5, L.mat("rail", rgb("#D8D4CC"), 0.4))
    fins = np.array([(c0[0] + (R + 19) * math.cos(t), c0[1] + (R + 19) * math.sin(t) * 0.9) for t in a[::3]])
    L.boxes("fin", fins, np.tile((4.5, 1.2, 19), (len(fins), 1)), a[::3], L.mat("concrete", rgb("#A8A296"), 0.8))
    bowl = lambda p: np.hypot(p[:, 0] - c0[0], (p[:, 1] - c0[1]) / 0.9)
    free = lambda p: (np.abs(bowl(p) - R - 9) > 17) | (p[:, 1] < c0[1] - 50)
    L.trees(lambda p, z, d: free(p) & (noise(flat(p), 0.025, 5) > -0.25), 7500, 2, "round", (7, 13), ("#B5641C", "#D08A24", "#8F4A1C", "#6F7A28", "#4F6A26", "#C4A030"), 18)
    L.stand(0.02, 20, 70, 7, "#B8342A")
    L.ridge(L.k["look"], 3000, 620, "#5A6A8A", 0.52, 80, 8, -20, 1.0)


# Abu Dhabi: the hotel over the track
def yas_marina(L):
    mid = L.line.mean(0)
    marina = lambda p: sstep(60, 20, np.abs(np.hypot(*(p - mid - (60, 40)).T) - 120) - 60)
    L.hills = lambda p: -7 * sstep(28, 40, L.near(p)[0]) * np.maximum(marina(p), sstep(200, 250, np.hypot(*(p - mid).T)))       # an island
    L.ground(lambda p, z, d: soil(p, d, ("#8F7B58", "#A08A62", "#6F6A4A"), 0.03, 2, "#4F6A3A"))
    L.water(-3.2, "#0A5E7A", 0.05)
    L.k["asphalt_glow"] = 0.05                                              # floodlit
    L.road()
    at, a = L.along(0.455, 0)
    t, s = np.array([math.cos(a), math.sin(a)]), np.array([-math.sin(a), math.cos(a)])
    P = lambda x, y, z: np.append(at + t * x + s * y, z)
    hull = L.mat("hotel", (0.42, 0.42, 0.50), 0.3, glow=(1, .66, .36), power=0.20)
    for y, ln in ((-38, 66), (38, 66)):
        for k in range(7):
            L.boxes("floor", at + s * y, (ln * (1 - 0.045 * k), 30 - 2 * k, 3.0), a + 1.2 * np.sign(y) * 0.12, hull, z=0.5 + 4.4 * k)
    L.boxes("link", at, (13, 60, 5), a, hull, z=15)
    grid = [L.mat("grid%d" % i, (.1, .1, .1), glow=rgb(c), power=p) for i, (c, p) in enumerate((("#7A3CFF", 1.5), ("#1E7BFF", 1.5), ("#E03CFF", 1.3)))]

    def skin(u, w):                                                         # u along both wings, w across
        y = u * 82
        r = math.sqrt(max(0.02, 1 - (abs(u) * 0.98) ** 4)) * (1 + 0.09 * math.cos(u * 7.5))
        return P(-27 * r * math.cos(w) + 6 * math.sin(u * 3), y, 3 + 30 * r * math.sin(w) ** 0.7)
    for k in range(64):
        u0 = -1.35 + 2.7 * k / 63
        for sgn in (-1, 1):
            line = [skin(u0 + sgn * 0.36 * (w / math.pi - 0.5), w) for w in np.linspace(0.14, math.pi - 0.14, 26) if abs(u0 + sgn * 0.36 * (w / math.pi - 0.5)) < 0.985]
            if len(line) > 4:
                L.tube("net", line, 0.34, grid[(k // 7) % 3], 3)
    rng = np.random.default_rng(2)
    white, lamp = L.mat("yacht", (0.9, 0.9, 0.92), 0.25, glow=(1, .85, .65), power=0.05), L.mat("lamp", (1, .9, .7), glow=(1, .80, .50), power=6)
    q = rng.uniform(mid - 190, mid + 190, (900, 2))
    z, d = L.height(q)
    q = q[(z < -5) & (d > 30) & (np.hypot(*(q - mid).T) < 230)][:36]
    for k, (w, h) in enumerate(((1.0, 2.6), (0.72, 4.6), (0.42, 6.4))):
        L.boxes("yacht", q, np.column_stack([np.full(len(q), 20 * w), np.full(len(q), 5 * w), np.full(len(q), h * 0.8)]), 0.5, white, z=-3.0)
    for u in np.arange(0, 1, 0.02):
        for off in (-ROAD - 6,):
            p, _ = L.along(u, off)
            L.tube("mast", [(*p, -1), (*p, 11)], 0.22, hull, 3)
            L.boxes("lamp", p, (1.8, 1.8, 0.6), 0, lamp, z=11)
    L.trees(lambda p, z, d: (z > -2) & (d < 40), 500, 2, "palm", (7, 11), ("#3A5A2A", "#4A6A30"), 12)
    towers = rng.uniform((-1, 0), (1, 1), (90, 2))
    b = np.radians(90 - L.k["look"]) + towers[:, 0] * 0.7
    r = 900 + 500 * towers[:, 1]
    p = mid + np.stack([np.cos(b) * r, np.sin(b) * r], 1)
    size = np.column_stack([rng.uniform(14, 30, (90, 2)), 14 + rng.gamma(1.6, 26, 90)])
    L.boxes("skyline", p, size, 0.3, L.mat("city", (0.05, 0.05, 0.09), 0.3))
    k = rng.integers(0, 90, 700)                                            # lit floors
    L.boxes("floors", p[k], np.column_stack([size[k, :2] * 1.02, np.full(700, 0.9)]), 0.3, L.mat("window", (0, 0, 0), glow=(1, .66, .36), power=0.55), z=rng.uniform(0, 1, 700) * size[k, 2] - 4)


# Emilia: the fortress above the river
def imola(L):
    mid = L.line.mean(0)
    rise = lambda p: sstep(mid[1] - 20, mid[1] - 420, p[:, 1])
    keep = np.array([mid[0] - 34, mid[1] - 178.0])
    knoll = lambda p: np.exp(-((p - keep) ** 2).sum(1) / 62 ** 2)
    river = lambda p: np.exp(-((p[:, 1] - (mid[1] + 118 + 16 * np.sin(p[:, 0] / 55))) / 13) ** 2)
    L.hills = lambda p: 64 * rise(p) * (0.75 + 0.45 * noise(flat(p), 0.012, 6, 3)) + 34 * knoll(p) - 13 * river(p)

    def paint(p, z, d):
        g = soil(p, d, ("#9A9440", "#7A8A38", "#B8A048"), 0.02, 4, "#6A9A40")
        rows = np.sin((p[:, 0] * 0.6 + p[:, 1] * 0.8) * 0.95) > 0
        vine = (noise(flat(p), 0.016, 9) > 0.1) & (z > 14) & (d > 30)
        return lerp(g, np.where(rows[:, None], rgb("#4F6A24"), rgb("#C29A5A")), vine[:, None] * 0.8)
    L.ground(paint)
    L.water(-5.5, "#3A5A4A", 0.08)
    L.road()
    brick, tile = L.mat("brick", rgb("#B4643A"), 0.85), L.mat("tile", rgb("#C4502C"), 0.8)
    z = float(L.height([keep])[0][0]) - 3

    def drum(x, y, r, h, m=brick, flare=1.0):
        t = np.arange(20) * 2 * np.pi / 20
        rows = [(r * 1.12, 0), (r, h * 0.35), (r, h * 0.80), (r * 1.14 * flare, h * 0.86), (r * 1.14 * flare, h), (r * 0.9, h), (r * 0.9, h - 1)]
        v = np.concatenate([np.column_stack([keep[0] + x + q * np.cos(t), keep[1] + y + q * np.sin(t), np.full(20, z + k)]) for q, k in rows])
        i = np.arange(len(rows) * 20).reshape(-1, 20)
        q = np.stack([i[:-1], np.roll(i[:-1], -1, 1), np.roll(i[1:], -1, 1), i[1:]], -1).reshape(-1, 4)
        mesh("drum", v, q, m)
    S = 27
    for x, y in ((-S, -S), (S, -S), (S, S), (-S, S)):
        drum(x, y, 9, 27)
        teeth = [(keep[0] + x + 9.7 * math.cos(t), keep[1] + y + 9.7 * math.sin(t)) for t in np.arange(12) * math.pi / 6]
        L.boxes("tooth", teeth, np.tile((2, 2, 3), (12, 1)), 0, brick, z=z + 26.5)
    for x, y, w, h in ((0, -S, 2 * S, 5), (0, S, 2 * S, 5), (-S, 0, 5, 2 * S), (S, 0, 5, 2 * S)):
        L.boxes("wall", keep + (x, y), (w, h, 19), 0, brick, z=z)
        n = 12
        along = np.linspace(-S + 8, S - 8, n)
        pts = np.array([(k, y) if w > h else (x, k) for k in along]) + keep
        L.boxes("tooth", pts, np.tile((2, 2, 2.4), (n, 1)), 0, brick, z=z + 19)
    L.boxes("keep", keep + (4, 4), (17, 17, 40), 0, brick, z=z)
    L.boxes("tooth", [keep + (4 + i * 7, 4 + j * 7) for i in (-1, 0, 1) for j in (-1, 0, 1) if i or j], np.tile((3, 3, 3.4), (8, 1)), 0, brick, z=z + 40)
    rng = np.random.default_rng(6)
    wall = L.mat("plaster", rgb("#E2C08C"), 0.8)
    p = keep + rng.normal(0, 1, (260, 2)) * (95, 40) + (10, 12)
    zz, d = L.height(p)
    p = p[(np.abs(p - keep).max(1) > 44) & (d > 26)]
    size, turn = rng.uniform(7, 13, (len(p), 2)), rng.uniform(-.3, .3, len(p))
    L.boxes("house", p, np.column_stack([size, np.full(len(p), 9)]), turn, wall, 2)
    top = L.height(p)[0] + 7
    L.boxes("roof", p, np.column_stack([size + 1.4, np.full(len(p), 2.2)]), turn, tile, z=top)
    bell = keep + (88, 24)
    L.boxes("bell", bell, (8, 8, 46), 0.2, wall, 2)
    L.boxes("bell", bell, (9.5, 9.5, 4), 0.2, tile, z=float(L.height([bell])[0][0]) + 43)
    L.trees(lambda p, z, d: (z > 8) & (np.abs(p - keep).max(1) > 42) & (noise(flat(p), 0.03, 3) > 0.35), 1500, 2, "cypress", (11, 19), ("#1E3A1E", "#2A4A24"))
    L.trees(lambda p, z, d: (z > -4) & (np.abs(p - keep).max(1) > 42) & (noise(flat(p), 0.035, 5) > 0.2), 2600, 3, "round", (5, 9), ("#5A7A2C", "#7A8A34", "#44682A"))
    L.ridge(L.k["look"], 1500, 230, "#6A7A6A", None, 80, 8, 0)
