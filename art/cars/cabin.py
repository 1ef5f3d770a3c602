"""Seats, dashboard and the cat at the wheel."""
import numpy as np
from solids import box, poly, segment, smax, smin

EAR = poly([(.015, .10), (.215, .06), (.205, .37, .03)], 0.005)
EAR_INSIDE = poly([(.055, .13), (.185, .11), (.19, .31, .03)], 0.005)


def build(car):
    s = car.s
    _, front, floor = s["cockpit"]
    seat = s.get("seat", (-0.35, 0.52, floor))
    wheel = front - 0.86, seat[1], seat[2] + 0.42
    seats(car, *seat)
    dashboard(car, front, seat[2], wheel)
    driver(car, seat, wheel)


def seats(car, sx, sy, sz):
    def f(x, y, z):
        v = np.abs(y - sy)
        g = box(x, y, z, (sx + 0.1, sy, sz + 0.14), (0.36, 0.29, 0.10), 0.08)
        g = smin(g, box(x, v, z, (sx + 0.12, 0.27, sz + 0.20), (0.32, 0.07, 0.11), 0.06), 0.05)          # side bolsters
        u = (x - sx + 0.22) + (z - sz) * 0.30
        g = smin(g, box(u, y, z, (0, sy, sz + 0.48), (0.08, 0.28, 0.42), 0.08), 0.05)
        g = smin(g, box(u, v, z, (0.07, 0.27, sz + 0.50), (0.12, 0.06, 0.30), 0.05), 0.05)
        return smin(g, box(u, y, z, (0.02, sy, sz + 0.98), (0.07, 0.15, 0.11), 0.07), 0.04)
    car.add("seats", f, (sx - 0.9, 0, sz - 0.1), (sx + 0.7, 1.2, sz + 1.3), "seat",
            attrs={"piping": lambda x, y, z: np.abs(np.abs(y - sy) - 0.17) - 0.012})


def dashboard(car, front, sz, wheel):
    def dash(x, y, z):
        f = box(x + 0.25 * (z - sz), y, z, (front - 0.45, 0, sz + 0.30), (0.22, 0.95, 0.16), 0.10)
        return smin(f, box(x, y, z, (wheel[0] + 0.2, wheel[1], wheel[2] + 0.06), (0.10, 0.22, 0.08), 0.06), 0.06)
    car.add("dash", dash, (front - 1.2, 0, sz - 0.1), (front + 0.2, 1.2, sz + 0.7), "dash")
    car.add("screen", lambda x, y, z: box(x, y, z, (front - 0.68, 0, sz + 0.42), (0.02, 0.30, 0.055), 0.01),
            (front - 0.8, 0, sz + 0.2), (front - 0.5, 0.8, sz + 0.6), "neon")

    def steer(x, y, z):
        a, b = x - wheel[0], z - wheel[2]
        u, v = a * 0.94 + b * 0.34, b * 0.94 - a * 0.34
        ring = np.hypot(np.hypot(y - wheel[1], v) - 0.19, u) - 0.026
        return np.minimum(ring, smax(np.abs(v) - 0.03, np.hypot(np.hypot(y - wheel[1], v), u * 3) - 0.19))
    car.add("steer", steer, (front - 1.2, wheel[1] - 0.3, sz), (front - 0.5, wheel[1] + 0.3, sz + 0.8), "black", even=False)


def driver(car, seat, wheel):
    """A cat with large ears, readable at fifty pixels; `wears` names what tells the drivers apart."""
    sx, sy, sz = seat
    k = car.s.get("head", 1.2)
    hx, hz = sx + 0.14, sz + 0.70 + 0.08 * k

    def local(f):                                   # u forwards, v aside, w up, in units of the head
        return lambda x, y, z: k * f((x - hx) / k, np.abs(y - sy) / k, (z - hz) / k)

    def ears(u, v, w):
        return smax(EAR(v, w), np.abs(u + 0.02) - 0.035 + 0.05 * w, 0.02)

    def skull(u, v, w):
        f = (np.sqrt((u / 0.92)**2 + (v / 1.16)**2 + (w / 0.98)**2) - 0.178)
        f = smin(f, np.sqrt((u - 0.05)**2 + (v - 0.115)**2 + (w + 0.075)**2) - 0.092, 0.05)              # cheeks
        f = smin(f, np.sqrt((u - 0.158)**2 + ((v - 0.036) / 1.2)**2 + (w + 0.068)**2) - 0.044, 0.03)     # muzzle
        return smin(f, np.sqrt((u - 0.135)**2 + v**2 + (w + 0.112)**2) - 0.042, 0.03)                    # chin

    def head(u, v, w):
        f = skull(u, v, w)
        return f if wears == "hat" else smin(f, ears(u, v, w), 0.03)
    wears = car.s["driver"]["wears"]
    here = (hx - 0.32 * k, sy - 0.32 * k, hz - 0.25 * k), (hx + 0.30 * k, sy + 0.32 * k, hz + 0.42 * k)

    def mark(f):
        return lambda x, y, z: f((x - hx) / k, np.abs(y - sy) / k, (z - hz) / k)
    car.add("head", local(head), *here, "fur", even=False, h=0.009, attrs={
        "pale": mark(lambda u, v, w: np.sqrt((u - 0.17)**2 + v**2 / 1.6 + (w + 0.09)**2) - 0.085),
        "pink": mark(lambda u, v, w: np.minimum(np.maximum(EAR_INSIDE(v, w), -u), np.maximum(np.hypot(v / 1.3, w + 0.028) - 0.022, 0.15 - u))),
        "mouth": mark(lambda u, v, w: np.maximum(np.abs(np.hypot(v - 0.032, w + 0.062) - 0.032) - 0.005, np.maximum(w + 0.07, 0.14 - u)))})
    if wears not in ("shades", "visor"):
        def eye(u, v, w):
            return np.sqrt((u - 0.115)**2 + (v - 0.082)**2 + ((w - 0.022) / 0.95)**2) - 0.062
        car.add("eyes", local(eye), *here, "eye", even=False, h=0.007, attrs={
            "iris": mark(lambda u, v, w: np.hypot(v - 0.078, w - 0.020) - 0.043),
            "pupil": mark(lambda u, v, w: np.hypot((v - 0.076) * 2.2, w - 0.020) - 0.034)})
    for name, f, mat in attire(wears, skull):
        car.add(name, local(f), (here[0][0] - 0.2, here[0][1] - 0.2, here[0][2] - 0.1), (here[1][0] + 0.2, here[1][1] + 0.2, here[1][2]), mat,
                even=False, h=0.009)

    def torso(x, y, z):
        f = box(x, y, z, (sx + 0.04, sy, sz + 0.38), (0.13, 0.24, 0.24), 0.12)
        for side in (-1, 1):
            elbow = sx + 0.28, sy + 0.31 * side, sz + 0.36
            f = smin(f, segment(x, y, z, (sx + 0.06, sy + 0.22 * side, sz + 0.52), elbow, 0.070), 0.05)
            f = smin(f, segment(x, y, z, elbow, (wheel[0] - 0.08, sy + 0.19 * side, wheel[2] + 0.04), 0.055), 0.04)
        return f
    body = (sx - 0.4, sy - 0.5, sz), (wheel[0] + 0.2, sy + 0.5, hz)
    car.add("torso", torso, *body, "suit", even=False)
    car.add("paws", lambda x, y, z: np.sqrt((x - wheel[0])**2 + (np.abs(y - sy) - 0.18)**2 + (z - wheel[2] - 0.05)**2) - 0.062, *body, "fur",
            even=False, attrs={n: lambda x, y, z: np.ones_like(x) for n in ("pale", "pink", "mouth")})


def attire(wears, skull):
    """What a driver wears on the head, as (name, field, material)."""
    if wears in ("shades", "visor"):
        def band(u, v, w):
            return smax(skull(u, v, w) - 0.022, np.maximum(np.abs(w - 0.03) - (0.05 if wears == "visor" else 0.042), 0.02 - u), 0.012)
        out = [("glasses", band, "black")]
        if wears == "visor":
            out.append(("glow", lambda u, v, w: smax(skull(u, v, w) - 0.030, np.maximum(np.abs(w - 0.03 - 0.1 * (v - 0.08)) - 0.013,
                                                                                       np.maximum(np.abs(v - 0.09) - 0.05, 0.03 - u))), "neon"))
        return out
    if wears == "crown":
        def crown(u, v, w):
            q = np.hypot(u + 0.01, v)
            tooth = 0.05 * np.abs((np.arctan2(v, u + 0.01) * 7 / (2 * np.pi)) % 1 - 0.5) * 2
            return smax(np.abs(q - 0.095 - 0.2 * (w - 0.17)) - 0.014, np.maximum(w - 0.21 - tooth, 0.13 - w), 0.005)
        return [("crown", crown, "trim")]
    if wears == "hat":
        def hat(u, v, w):
            q = np.hypot(u + 0.01, v)
            return smax(np.abs((w - 0.27) + 0.40 * q) * 0.9 - 0.014, q - 0.27, 0.01)
        return [("hat", hat, "worn")]

    def hair(u, v, w):                              # parted above the brow, down to the shoulders
        cap = smax(skull(u, v, w) - 0.030, 0.085 - 0.5 * v - w + 0.6 * np.maximum(u - 0.05, 0), 0.02)
        lock = np.sqrt((u + 0.02)**2 / 1.6 + (v - 0.215 - 0.03 * np.sin(14 * w))**2) - 0.055
        back = np.sqrt(((u + 0.15) / 0.6)**2 + (v / 1.4)**2) - 0.12
        return smin(cap, smax(smin(lock, back, 0.04), np.maximum(w - 0.08, -0.24 - w), 0.05), 0.04)
    return [("hair", hair, "worn")]
