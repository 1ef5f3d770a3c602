"""Everything that the game knows about a picture, read from the model."""
import math
import numpy as np

def project(points, heading, elevation):
    """Car points (N, 3) to metres on the picture plane: right, up."""
    a = math.radians(90 - heading)
    x, y, z = np.asarray(points, float).T
    r, d = x * math.cos(a) - y * math.sin(a), x * math.sin(a) + y * math.cos(a)
    return np.stack([r, d * math.sin(elevation) + z * math.cos(elevation)], 1)


def rim_share(w):
    """Outer rim radius over tyre radius."""
    return w.get("rim", 0.74) + 0.02 / w["r"]


def measure(car, heading, fr, ppm, elevation):
    """The catalogue frame and the rows of the wheel, emblem, outlet and bay tables for one picture."""
    s = car.s
    hd = math.radians(heading)

    def at(x, y, z):                                # car point -> picture pixel
        r, u = project([(x, y, z)], heading, elevation)[0] * ppm
        return [round(fr["x0"] + r, 2), round(fr["y0"] - u, 2)]

    def way(x, y, z):                               # car vector -> picture vector
        r, u = project([(x, y, z)], heading, elevation)[0] * ppm
        return [round(r, 3), round(-u, 3)]
    a = sum(abs(w["x"]) for w in s["wheels"]) / 2
    b = sum(w["y"] for w in s["wheels"]) / 2
    near = a * abs(math.cos(hd)) + b * abs(math.sin(hd))                # the wheel nearest to the camera
    row = round(fr["y0"] + near * math.sin(elevation) * ppm, 2)
    frame = dict(w=fr["w"], h=fr["h"], ax=fr["x0"], ay=row, cx=fr["x0"], cy=row, bw=fr["w"], cw=round(0.3 * fr["w"]), k=1,
                 apx=0, apy=round(0.52 * ppm * near, 2))
    right = 0 < heading % 360 < 180                 # the flank that faces the camera
    sd = -1 if right else 1
    wheels = {}
    for name, w in zip("fr", s["wheels"]):
        R = w["r"]
        q = dict(c=at(w["x"], sd * (w["y"] + w["w"] / 2), R), F=way(R, 0, 0), Z=way(0, 0, R), N=way(0, -sd * R, 0),
                 W=0.6 if name == "f" else round(w["w"] / R, 3), k=1 if right else -1, rho=round(rim_share(w), 3))
        q["ground"] = at(w["x"], sd * w["y"], 0)
        wheels[name] = q
    _, _, tp, tl = car.ends
    L = s["length"] / 2
    ez = s.get("emblem", 1.03)
    c = math.cos(hd)
    out = dict(heading=heading, ppm=ppm, frame=frame, wheels=wheels, back=way(-1, 0, 0),
               outlets=[at(-L + 0.05, k * y, z) for y, z, _ in s["exhausts"] for k in (-1, 1)])
    if c > 0.4:
        out["emblem"] = [*at(float(tp(0) + tl(ez)) - 0.02, 0, ez), round(c, 4), 1]
    elif 90 <= heading % 360 <= 270:
        x0, x1 = s["bay"]
        half = 0.62 * max(0.62, 0.53 * 1.18 * s["km"])                  # half-length of the opening in bay units
        U = (x1 - x0) / 2 / half
        x = (x0 + x1) / 2
        z0, z, z1 = (float(car.top(np.array([v]), np.array([0.0]))[0]) for v in (x0, x, x1))
        o = at(x, 0, z)
        out["bay"] = dict(o=[round(o[0] - frame["ax"], 2), round(o[1] - row, 2)], f=way(U, 0, U * (z1 - z0) / (x1 - x0)), r=way(0, -U, 0),
                          u=way(0, 0, U), U=round(U * ppm, 2))
    return out
