"""The items of the race. Each is about two metres across and stands around the origin; its front looks south, at the camera."""
import math

from mathutils import Vector

from kit import ball, film, group, lathe, loft, material, ring, slab, tube

INK = "#14161F"
GOLD = "#FFC04A"


def gold():
    return material(GOLD, metal=0.8, rough=0.24, glow=0.28)


def steel(color="#8E97AC"):
    return material(color, metal=1, rough=0.28)


def round_outline(points, radius, steps=6):
    """The polygon with its corners rounded."""
    out = []
    for i, p in enumerate(points):
        p, a, b = Vector(p), Vector(points[i - 1]), Vector(points[(i + 1) % len(points)])
        r = min(radius, (a - p).length / 2, (b - p).length / 2)
        p0, p1 = p + (a - p).normalized() * r, p + (b - p).normalized() * r
        out += [tuple(p0.lerp(p, t).lerp(p.lerp(p1, t), t)) for t in (k / steps for k in range(steps + 1))]
    return out


def rocket(r=0.2, flame=False):
    """One metre from tail to nose along x, `r` the body's radius."""
    ivory, red, dark = material("#FFF3DE", rough=0.3, coat=1), material("#FF3A10", rough=0.45, glow=0.30), material(INK, metal=0.6, rough=0.35)
    nose = [(r * math.sqrt(max(0, 1 - t ** 2.2)), 0.16 + 0.34 * t) for t in (i / 24 for i in range(25))]
    parts = [
        lathe([(0, -0.42), (r * 0.86, -0.42), (r, -0.36), (r, 0.16)], ivory, "X"),
        lathe(nose, red, "X"),
        lathe([(r, 0.12), (r * 1.05, 0.125), (r * 1.05, 0.165), (r * 0.99, 0.17)], gold(), "X"),
        lathe([(r, -0.30), (r * 1.045, -0.295), (r * 1.045, -0.19), (r, -0.185)], dark, "X"),
        lathe([(0, -0.40), (r * 0.5, -0.40), (r * 0.78, -0.5), (r * 0.66, -0.5), (0, -0.44)], steel("#6A6F80"), "X"),
    ]
    fin = round_outline([(-0.20, r * 0.9), (-0.40, r * 2.15), (-0.53, r * 2.15), (-0.44, r * 0.9)], 0.03)
    for i in range(4):
        f = slab(fin, 0.05, red, bevel=0.015)
        f.rotation_euler = (math.pi / 4 + i * math.pi / 2, 0, 0)
        parts.append(f)
    if flame:
        for width, reach, color, power in ((0.74, 0.34, "#FF6A10", 3), (0.42, 0.20, "#FFE27A", 8)):
            line = [(r * width * math.sin(math.pi * min(1, 0.28 + 0.72 * t)) ** 0.8, -0.47 - reach * t) for t in (i / 16 for i in range(17))]
            parts.append(lathe([(0, -0.47)] + line, material(color, glow=power), "X"))
    return group(parts)


def ammo():
    """Nose up and to the right; it rolls about its own axis."""
    body = rocket(0.17, flame=True)
    body.scale = (2.05,) * 3
    body.location.x = 0.28                                              # the flame belongs to the middle too
    return group([body])


def drop():
    """A black cat's head of steel on the road, red hot where it will burst."""
    hull, hot, red = material("#454C63", metal=0.8, rough=0.3), material("#FF5A10", glow=3.5), material("#FF1E08", glow=2.2)
    dome = [(0.96 * math.cos(a), 0.10 + 0.74 * math.sin(a)) for a in (math.pi / 2 * i / 28 for i in range(29))]
    parts = [lathe([(0.9, 0.0), (0.98, 0.04)] + dome, hull), lathe([(0.94, -0.04), (1.1, -0.02), (1.12, 0.10), (0.94, 0.14)], gold(), bevel=0.01)]
    parts += [ring(0.925, 0.30, 0.075, hot),
              lathe([(0.50, 0.70), (0.52, 0.80), (0.42, 0.86), (0, 0.86)], gold(), bevel=0.01),
              ball(0.37, red, (0, 0, 0.84), (1, 1, 0.75))]
    for side in (-1, 1):
        ear = [(side * x, z) for x, z in ((0.26, 0.50), (0.80, 1.42), (0.97, 0.36))]
        pair = [slab(round_outline(ear, 0.08), 0.62, hull, bevel=0.05)]
        inner = [(side * x, z) for x, z in ((0.47, 0.64), (0.77, 1.14), (0.86, 0.56))]
        pair.append(slab(round_outline(inner, 0.05), 0.68, hot, bevel=0.01))
        for part in pair:
            for v in part.data.vertices:                                # thin towards the tip
                v.co.y *= max(0.12, 1.45 - v.co.z) / 1.1
        parts += pair
    return group(parts)


BOLT = [(0.14, 0.52), (-0.30, -0.06), (-0.04, -0.06), (-0.14, -0.52), (0.30, 0.10), (0.05, 0.10)]


def nitro():
    """A pressure bottle with a bolt on each of three sides."""
    violet, white = material("#8A1FFF", metal=0.35, rough=0.22, coat=1, glow=0.35), material("#FFF6B0", glow=1.6)
    r = 0.56
    line = [(0, -1.0), (r * 0.8, -1.0), (r, -0.9), (r, 0.34)]
    line += [(r * (0.26 + 0.74 * math.cos(a)), 0.34 + 0.34 * math.sin(a)) for a in (math.pi / 2 * i / 12 for i in range(13))]
    parts = [lathe(line + [(0, 0.68)], violet), lathe([(0.2, 0.62), (0.2, 0.86), (0.15, 0.88), (0, 0.88)], steel("#DCE2F0"), bevel=0.01)]
    parts += [lathe([(r, z), (r * 1.06, z + 0.02), (r * 1.06, z + 0.10), (r, z + 0.12)], steel("#DCE2F0"), bevel=0.01) for z in (-0.92, 0.26)]
    parts += [tube([(-0.30, 0, 0.95), (0.30, 0, 0.95)], 0.085, material("#FF3B4E", rough=0.3, coat=1)), ball(0.16, steel(), (0, 0, 0.95))]
    skin = lathe([(0, -1), (r * 1.05, -1), (r * 1.05, 0.5), (0, 0.5)], white)      # only gives the bolts their round face
    skin.hide_render = True
    for i in range(3):
        a = 2 * math.pi * i / 3
        bolt = slab([(x * 0.95, z * 1.02 - 0.27) for x, z in BOLT], 0.6, white, bevel=0, at=(0, -r, 0))
        bolt.rotation_euler = (0, 0, a)
        cut = bolt.modifiers.new("round", "BOOLEAN")
        cut.operation, cut.object = "INTERSECT", skin
        parts.append(bolt)
    return group([*parts, skin])


def repair():
    """A cross with arms to every side: a plus sign from wherever one looks."""
    green, white = material("#12D964", rough=0.28, coat=1, glow=0.45), material("#F2FFF6", rough=0.3, glow=0.7)
    w, reach = 0.32, 0.96
    plus = [(-w, reach), (w, reach), (w, w), (reach, w), (reach, -w), (w, -w), (w, -reach),
            (-w, -reach), (-w, -w), (-reach, -w), (-reach, w), (-w, w)]
    bar = [(-w, -w), (w, -w), (w, w), (-w, w)]
    parts = [slab(plus, 2 * w, green, bevel=0.09, parts=5), slab(bar, 2 * reach, green, bevel=0.09, parts=5)]
    for i in range(4):                                                  # a white plus on the end of each arm
        s = slab([(x * 0.2, z * 0.2) for x, z in plus], 0.05, white, bevel=0.01, at=(0, -reach - 0.01, 0))
        s.rotation_euler = (0, 0, i * math.pi / 2)
        parts.append(s)
    return group(parts)


HEATER = [(0, -0.62), (-0.30, -0.36), (-0.46, -0.02), (-0.48, 0.42), (0, 0.56), (0.48, 0.42), (0.46, -0.02), (0.30, -0.36)]


def shield():
    """A bubble around a small bright shield."""
    solid, light = material("#18C8F0", metal=0.2, rough=0.25, coat=1, glow=0.7), material("#E8FDFF", glow=1.8)
    bubble = ball(0.98, film("#3CE9FF", middle=0.10, rim=1.0, power=2.4, glow=1.6))
    cage = ball(0.985, material("#7FF0FF", glow=1.2), detail=1)
    w = cage.modifiers.new("wire", "WIREFRAME")
    w.thickness = 0.035
    parts = [bubble, cage]
    parts.append(slab(round_outline(HEATER, 0.06), 0.36, solid, bevel=0.05))
    parts.append(slab([(x * 0.52, z * 0.52) for x, z in HEATER], 0.42, light, bevel=0.02))
    return group(parts)


def armor():
    """A breastplate."""
    plate, trim = material("#8FB8F0", metal=0.6, rough=0.26, coat=0.6, glow=0.10), gold()
    rows = ((-0.92, 0.52, 0.34), (-0.62, 0.50, 0.36), (-0.25, 0.62, 0.44), (0.12, 0.76, 0.50),
            (0.42, 0.78, 0.46), (0.62, 0.60, 0.36), (0.74, 0.36, 0.28))
    turn = [2 * math.pi * i / 48 for i in range(48)]
    round_off = lambda v, power: math.copysign(abs(v) ** power, v)
    torso = loft([[(w * round_off(math.cos(a), 0.8), d * round_off(math.sin(a), 0.9), z) for a in turn] for z, w, d in rows], plate)
    smooth = torso.modifiers.new("smooth", "SUBSURF")
    smooth.levels = smooth.render_levels = 2
    parts = [torso, ring(0.37, 0.74, 0.055, trim, 0.78), ring(0.53, -0.92, 0.06, trim, 0.66)]
    for side in (-1, 1):
        parts.append(ball(0.34, plate, (side * 0.80, 0, 0.44), (1, 1.05, 0.8)))
        shoulder = ring(0.335, 0, 0.045, trim)
        shoulder.location, shoulder.rotation_euler = (side * 0.84, 0, 0.38), (0, side * 0.5, 0)
        parts.append(shoulder)
    glow = material("#CFE6FF", glow=1.6)
    for front in (-1, 1):
        for k in range(2):
            z = -0.02 - 0.28 * k
            y = front * (0.485 - 0.05 * k)
            parts.append(tube([(-0.34, y * 0.86, z - 0.16), (0, y * 1.02, z + 0.08), (0.34, y * 0.86, z - 0.16)], 0.055, glow))
    return group(parts)


HEAD = [(12, 34), (12, 13), (20, 19), (28, 19), (36, 13), (36, 34), (31, 38), (17, 38)]
EYE = [(14.6, 24.2), (17.8, 23.4), (23.2, 29.4), (21, 30.8), (18.2, 30.1), (15.8, 28)]


def muzzo():
    """The coin: a black cat with lit eyes on gold."""
    face, rim = material("#FFAE1F", metal=0.4, rough=0.35, glow=0.35), gold()
    parts = [lathe([(0, -0.1), (0.86, -0.1), (0.86, 0.06), (0, 0.06)], face),
             lathe([(0.80, -0.12), (0.98, -0.10), (0.98, 0.10), (0.94, 0.14), (0.84, 0.14), (0.80, 0.08)], rim, bevel=0.01)]
    for i in range(36):
        a = 2 * math.pi * i / 36
        parts.append(ball(0.026, rim, (0.74 * math.cos(a), 0.74 * math.sin(a), 0.07), detail=3))
    turned = group(parts, (math.pi / 2, 0, 0))
    scale = lambda pts: [((x - 24) / 21, (25.5 - y) / 21) for x, y in pts]
    head = slab(round_outline(scale(HEAD), 0.03), 0.12, material("#0B0C13", rough=0.25, coat=1), bevel=0.025, at=(0, -0.1, 0))
    eyes = [slab([(s * x, z) for x, z in scale(EYE)], 0.06, material("#FFC53D", glow=3), bevel=0.006, at=(0, -0.17, 0)) for s in (-1, 1)]
    return group([turned, head, *eyes])


def crown(metal, gem):
    """Five points, the middle one highest."""
    body, stone = material(metal, metal=0.85, rough=0.22, glow=0.22), material(gem, rough=0.1, coat=1, glow=0.6)
    points, low, high = 7, [], []
    for i in range(120):
        a = 2 * math.pi * i / 120
        tip = abs(((i * points / 120) % 1) - 0.5) * 2                    # 1 on a point, 0 between two
        z = -0.12 + 0.62 * tip ** 1.25
        low.append((0.80 * math.sin(a), -0.80 * math.cos(a), -0.55))
        high.append(((0.88 + 0.16 * z) * math.sin(a), -(0.88 + 0.16 * z) * math.cos(a), z))
    band = loft([low, high], body)
    parts = [band, ring(0.80, -0.52, 0.085, body), ring(0.82, -0.22, 0.045, body)]
    for i in range(points):
        a = 2 * math.pi * i / points
        x, y = math.sin(a), -math.cos(a)
        parts.append(ball(0.105, body, (0.97 * x, 0.97 * y, 0.56), detail=4))
        parts.append(ball(0.105, stone, (0.84 * x, 0.84 * y, -0.37), (1, 1, 1.1), detail=4))
    return group(parts)


ITEMS = dict(ammo=ammo, drop=drop, nitro=nitro, repair=repair, armor=armor, shield=shield, muzzo=muzzo,
             crown=lambda: crown("#FFC23A", "#FF2A4E"), crown2=lambda: crown("#DDE6F4", "#28C8FF"), crown3=lambda: crown("#E08A4E", "#39E07A"))
