"""Blurs the wheels of the pictures from eye level: a car that drives wears these over the sharp ones.

python3 turning.py FOLDER muzzo whale     after pack.py. Its colours come from the pictures themselves
"""
import json
import math
import os
import sys
import numpy as np
from PIL import Image
from scipy.ndimage import map_coordinates
from models import CARS
from pack import OUT, read, shelves, webp, write
from spun import RINGS, STEPS, at_speed, light, screen

SIZE = 0.6              # of the pictures' own: TURNING in render/views/eye/on-road/turning-wheels.ts
NARROW = 8              # pixels: a wheel that is seen narrower shows no face


def depth(q, wheel, radius):
    """How far a ring of the face lies within the tyre's side, in tyre radii: rims are hollow, as wheels.py makes them."""
    return np.minimum(0.15, np.where(q < wheel["rho"], 0.03, 0) + 0.20 * np.clip(1 - q / wheel["rho"], 0, 1) ** 1.3) / radius


def turning(picture, shown, wheel, radius):
    """The face of one wheel as it looks at speed, on a clear picture of the same size."""
    F, Z, N, c = (np.array(wheel[k]) for k in "FZNc")
    q, t = (np.arange(RINGS) + 0.5) / RINGS, np.arange(STEPS) * 2 * math.pi / STEPS
    d = depth(q, wheel, radius)
    x, y = (c[i] + np.outer(q, np.cos(t)) * F[i] + np.outer(q, np.sin(t)) * Z[i] + d[:, None] * N[i] - 0.5 for i in (0, 1))
    rings = np.stack([map_coordinates(a, [y, x], order=1) for a in (*light(picture[..., :3]).transpose(2, 0, 1), shown * picture[..., 3])], -1)
    seen = (rings[..., 3:] > 0.95).astype(float)
    rings = at_speed(rings[..., :3] * seen, seen, q, t, wheel["rho"])

    v, u = np.mgrid[:shown.shape[0], :shown.shape[1]] + 0.5
    u, v = u - c[0], v - c[1]
    det = F[0] * Z[1] - F[1] * Z[0]
    r = np.ones_like(u)
    for _ in range(12):                 # which ring a pixel shows depends on how deep that ring lies
        d = depth(r, wheel, radius)
        a, b = u - d * N[0], v - d * N[1]
        a, b = (a * Z[1] - b * Z[0]) / det, (F[0] * b - F[1] * a) / det
        r = (r + np.hypot(a, b)) / 2
    around = np.arctan2(b, a) % (2 * math.pi) / (2 * math.pi) * STEPS
    rings = np.concatenate([rings, rings[:, :1]], 1)
    face = np.stack([map_coordinates(rings[..., i], [np.clip(r * RINGS - 0.5, 0, RINGS - 1), around], order=1) for i in range(3)], -1)
    edge = np.clip((0.985 - r) / np.maximum(np.hypot(*np.gradient(r)), 1e-6) + 0.5, 0, 1)
    return np.concatenate([screen(face), (edge * shown)[..., None]], -1)


def wheels(key, row, frame, folder):
    """Place and picture of each wheel that shows its face."""
    picture = np.asarray(Image.open(os.path.join(OUT, frame["file"])).convert("RGBA"), float) / 255
    for i, name in enumerate("fr"):
        wheel = row["wheels"][name]
        if name not in row["shapes"] or abs(wheel["F"][0]) * 2 < NARROW:
            continue
        x, y, w, h = row["shapes"][name]
        shown = np.zeros(picture.shape[:2])
        shown[y:y + h, x:x + w] = np.asarray(Image.open(os.path.join(folder, row["file"][:-4] + "_%s.png" % name)).convert("RGBA"), float)[:h, :w, 3] / 255
        face = Image.fromarray((np.clip(turning(picture, shown, wheel, CARS[key]["wheels"][i]["r"]), 0, 1) * 255).round().astype(np.uint8))
        left, top, right, bottom = face.getchannel("A").getbbox()
        size = [math.ceil((right - left) * SIZE), math.ceil((bottom - top) * SIZE)]
        box = left, top, left + size[0] / SIZE, top + size[1] / SIZE
        yield [left, top], face.convert("RGBa").resize(size, Image.LANCZOS, box=box if box[2] <= face.width and box[3] <= face.height else (left, top, right, bottom)).convert("RGBA")


def main(folder, keys):
    atlas, table = read("atlas.json"), read("turning.json")
    for key in keys:
        with open(os.path.join(folder, key + ".json")) as f:
            rows = json.load(f)["b"]
        pieces, poses = [], {}
        for i, row in enumerate(rows):
            faces = [(dict(at=at), face) for at, face in wheels(key, row, atlas[key + "_b"]["frames"][i], folder)]
            pieces += faces
            if faces:
                poses[i] = [q for q, _ in faces]
        path = os.path.join(folder, "turning.png")
        shelves(pieces, 512).save(path)
        webp(path, key + "_turning.webp", 80, 80)
        table[key] = {i: [[*q["m"], *q["at"]] for q in wheels] for i, wheels in poses.items()}
    write("turning.json", {}, table)


if __name__ == "__main__":
    main(sys.argv[1], sys.argv[2:] or list(CARS))
