"""Joins the rendered pictures and table rows of cars into the game's files.

python3 pack.py FOLDER muzzo whale     only the named cars change; the other cars' files and rows stay
"""
import json
import math
import os
import shutil
import subprocess
import sys
from concurrent.futures import ThreadPoolExecutor
import numpy as np
from PIL import Image
import relief
import spun
from measure import rim_share
from models import CARS, HEADINGS

KEYS = tuple(CARS)
HERE = os.path.dirname(os.path.abspath(__file__))
OUT = os.path.join(HERE, "../../public/assets/cars")
WIDTH = dict(muzzo=585, whale=697.5, mev=562.5, luna=675, ronin=595.5, paws=582)        # catalogue's maxW
FIRST = len(HEADINGS)                   # poses with which a race begins; the shapes of the others' wheels lie in a second image
SHAPES = "rodas2d-furo.png", "rodas2d-between.png"
CELLS = ("aro", "arob", "pinca", "disco", "discob", "pneu")
CELL, PITCH, MARGIN, RADIUS = 256, 260, 2, 126
STEER = 0.6                             # largest painted steer angle, radians; also the front tread's share of the axis
FLAME = 1.25                            # metres of plume behind an outlet: further inside the picture no flame shows
QUALITY = 86


def read(name):
    path = os.path.join(OUT, name)
    if not os.path.exists(path):
        return {}
    with open(path) as f:
        return json.load(f)


def write(name, table, cars):
    """One line for each car, in the catalogue's order."""
    order = [k for k in (*KEYS, *(k + "_b" for k in KEYS)) if k in cars]
    rest = {k: v for k, v in table.items() if k not in ("carros",)} if "carros" in table else {}
    rows = ",\n".join("%s:%s" % (json.dumps(k), json.dumps(cars[k], separators=(",", ":"))) for k in order)
    text = "{\n%s\n}\n" % rows
    if "carros" in table:
        text = json.dumps(rest, separators=(",", ":"))[:-1] + ',"carros":{\n%s\n}}\n' % rows
    with open(os.path.join(OUT, name), "w") as f:
        f.write(text)


def webp(source, name, quality=QUALITY, alpha=90):
    subprocess.run(["cwebp", "-quiet", "-q", str(quality), "-alpha_q", str(alpha), "-m", "6", "-sharp_yuv", source, "-o", os.path.join(OUT, name)],
                   check=True)


def exits(row, alpha):
    """Exhaust outlets on the picture. Seen from the side they lie where the body's outline ends behind them; from the front they are hidden."""
    points, turn = row["outlets"], math.radians(row["heading"])
    if math.cos(turn) > 0.4:
        return points
    if abs(math.sin(turn)) < 0.8:
        return []
    step = np.array(row["back"]) / np.hypot(*row["back"])
    h, w = alpha.shape
    out = []
    for p in points:
        for n in range(int(FLAME * row["ppm"])):
            x, y = np.rint(np.array(p) + n * step).astype(int)
            if not (0 <= x < w and 0 <= y < h) or alpha[y, x] < 128:
                out.append([round(float(v), 1) for v in np.array(p) + (n - 3) * step])
                break
    return out


def catalogue(key, rows, folder, level=""):
    frames = []
    for row in rows:
        frame = dict(file=row["file"].replace("png", "webp"), **row["frame"])
        if not level:
            alpha = np.array(Image.open(os.path.join(folder, row["file"])))[..., 3]
            points = exits(row, alpha)
            if points:
                frame["bocais"] = points
        frames.append(frame)
    out = dict(maxW=WIDTH[key], cell=[313, 313], nose=8 if key == "muzzo" else 10, poses2026=True)
    if level:
        out["nivel"] = level
    else:
        out["first"] = FIRST
    own = HEADINGS[:8] + [180.5] + HEADINGS[9:] if key == "whale" else HEADINGS
    real = [row["heading"] for row in rows]
    return dict(out, headings=own + real[len(own):], headReal=real, frames=frames)


def outline(wheel, steers):
    """Screen points of the tyre at some steer angles, as the game paints them."""
    F, Z, N, c = (np.array(wheel[k]) for k in "FZNc")
    t = np.linspace(0, 2 * math.pi, 60)[:, None]
    out = []
    for d in steers:
        f = F * math.cos(d) + wheel["k"] * wheel["W"] / STEER * math.sin(d) * N
        tread = wheel["W"] * N * math.cos(d) - STEER * wheel["k"] * F * math.sin(d)
        face = c + f * np.cos(t) + Z * np.sin(t)
        out += [face, face + tread]
    return np.concatenate(out)


def from_the_end(heading, degrees):
    """Whether a car is seen from behind or from the front, give or take so many degrees."""
    return abs(math.sin(math.radians(heading))) < math.sin(math.radians(degrees))


def wheels(key, rows, folder, pieces):
    """The car's wheel rows. Adds the cut-out pictures that they still need a place for, those of the first poses and those of the others."""
    poses = {}
    for i, row in enumerate(rows):
        if from_the_end(row["heading"], 1):
            continue                    # the wheels show no face
        narrow = from_the_end(row["heading"], 10.5) and math.cos(math.radians(row["heading"])) > 0
        w, h = row["frame"]["w"], row["frame"]["h"]
        pose = {}
        for name in "rf":
            q = {k: row["wheels"][name][k] for k in ("c", "F", "Z", "N", "W", "k", "rho")}
            if name == "f":
                q["L"] = [0.01, 0.01] if narrow else [1, 1]             # steered, its rim would leave the tyre
            if narrow or from_the_end(row["heading"] + 90, 12):
                q["so"] = 1             # seen square, or hardly at all: the picture's own tyre stays, only the rim turns
            else:
                x, y, sw, sh = row["shapes"][name]
                p = np.concatenate([outline(q, (-STEER, 0, STEER) if name == "f" else (0,)), [(x, y), (x + sw, y + sh)]])
                lo = np.maximum(np.floor(p.min(0)) - 2, 0).astype(int)
                hi = np.minimum(np.ceil(p.max(0)) + 2, (w, h)).astype(int)
                q.update(o=[x, y], b=[int(v) for v in (*lo, *(hi - lo))], m=None)
                pieces[i >= FIRST].append((q, Image.open(os.path.join(folder, "%s_%02d_%s.png" % (key, i, name))).convert("RGBA")))
            pose[name] = q
        poses[str(i)] = pose
    return poses


def stored(cars, late):
    """The cut-outs of the cars that stay, taken from the image as it is."""
    kept = [q for poses in cars.values() for i, pose in poses.items() if (int(i) >= FIRST) == late for q in pose.values() if "m" in q]
    picture = kept and Image.open(os.path.join(OUT, SHAPES[late]))
    return [(q, picture.crop((q["m"][0], q["m"][1], q["m"][0] + q["m"][2], q["m"][1] + q["m"][3]))) for q in kept]


def shelves(pieces, width=1536, gap=2):
    """Packs the cut-outs, tallest first, and notes each one's place."""
    x = y = row = 0
    for q, im in sorted(pieces, key=lambda p: -p[1].height):
        if x + im.width > width:
            x, y = 0, y + row + gap
            row = 0
        q["m"] = [x, y, im.width, im.height]
        x, row = x + im.width + gap, max(row, im.height)
    sheet = Image.new("RGBA", (width, y + row))
    for q, im in pieces:
        sheet.paste(im, tuple(q["m"][:2]))
    return sheet


def texture(keys, folder):
    """The wheel texture: a row for each car, a column for each part."""
    path = os.path.join(OUT, "rodas2d-tex.webp")
    side = 2 * MARGIN + PITCH * len(KEYS)
    sheet = Image.open(path).convert("RGBA") if os.path.exists(path) else Image.new("RGBA", (side, side))
    for key in keys:
        cells = {c: Image.open(os.path.join(folder, "wheel_%s_%s.png" % (key, c))).convert("RGBA") for c in CELLS if c != "arob"}
        cells["arob"] = spun.rim(cells, RADIUS, rim_share(CARS[key]["wheels"][0]))
        for i, cell in enumerate(CELLS):
            sheet.paste(cells[cell], (MARGIN + PITCH * i, MARGIN + PITCH * KEYS.index(key)))
    sheet.save(os.path.join(folder, "texture.png"))
    webp(os.path.join(folder, "texture.png"), "rodas2d-tex.webp", 60, 50)  # never shown larger than half its size
    return {k: {c: [MARGIN + PITCH * i, MARGIN + PITCH * KEYS.index(k)] for i, c in enumerate(CELLS)} for k in KEYS}


def save_shapes(picture, path):
    """Shapes in one dark colour: sixteen steps of their edges are enough."""
    alpha = np.asarray(picture.convert("RGBA"))[..., 3]
    small = Image.fromarray(np.round(alpha / 17).astype(np.uint8), "P")
    small.putpalette([5, 5, 5] * 16)
    small.save(path, optimize=True, bits=4, transparency=bytes(17 * step for step in range(16)))


def pin(picture, badge, place, size):
    """Put the badge on a picture's tail."""
    if os.path.exists(picture + ".pinned"):
        return
    x, y, sx, sy = place
    w, h = (max(1, round(a * b)) for a, b in zip(size, (sx, sy)))
    im = Image.open(picture).convert("RGBA")
    im.alpha_composite(Image.open(badge).resize((w, h), Image.LANCZOS), (max(0, round(x - w / 2)), round(y - h / 2)))
    im.save(picture)
    open(picture + ".pinned", "w").close()


def contact(wheel):
    """A row of the contact table: hub, half-sizes of the rim, lean, rim centre, ground point."""
    (cx, cy), Z, F, g = wheel["c"], wheel["Z"], wheel["F"], wheel["ground"]
    return [cx, cy, round(wheel["rho"] * math.hypot(*Z), 2), round(wheel["rho"] * math.hypot(*F), 2), round(math.atan2(Z[1], Z[0]) + math.pi, 3),
            cx, cy, *g]


def main(folder, keys):
    os.makedirs(OUT, exist_ok=True)
    atlas, contacts, emblems, bays = read("atlas.json"), read("rodas.json").get("carros", {}), read("emblemas.json"), read("baias.json")
    turning = {k: v for k, v in read("rodas2d.json").get("carros", {}).items() if k not in keys}
    pieces = stored(turning, False), stored(turning, True)
    jobs = []                           # pictures to compress: source, name
    for key in keys:
        with open(os.path.join(folder, key + ".json")) as f:
            levels = json.load(f)
        rows, spec = levels[""], CARS[key]
        atlas[key], atlas[key + "_b"] = catalogue(key, rows, folder), catalogue(key, levels["b"], folder, "b")
        contacts[key] = {str(i): {n: contact(row["wheels"][n]) for n in "rf"} for i, row in enumerate(rows)
                         if i not in (0, 8, 9, 17) and not from_the_end(row["heading"], 12)}
        turning[key] = wheels(key, rows, folder, pieces)
        w, h = relief.BADGE[key]
        emblems[key] = dict(tpl=[w, h], c=[w / 2, h / 2], poses={str(i): row["emblem"] for i, row in enumerate(rows) if "emblem" in row})
        bays[key] = dict(km=spec["km"], poses={str(i): row["bay"] for i, row in enumerate(rows) if "bay" in row})
        relief.badge(key, spec["look"], os.path.join(folder, "emblem.png"))
        relief.bay(spec["look"], os.path.join(folder, "bay.png"))
        webp(os.path.join(folder, "emblem.png"), "emblema-%s.webp" % key)
        webp(os.path.join(folder, "bay.png"), "baia-faixa-muzzo%s.webp" % ("" if key == "muzzo" else "-" + key))
        for row in levels["b"]:         # the game adds the badge to the classic pictures only
            if "emblem" in row:
                pin(os.path.join(folder, row["file"]), os.path.join(folder, "emblem.png"), row["emblem"], (w, h))
        jobs += [(row["file"], row["file"].replace("png", "webp")) for level in levels.values() for row in level]
    with ThreadPoolExecutor(3) as pool:
        list(pool.map(lambda j: webp(os.path.join(folder, j[0]), j[1]), jobs))
    for cut, name in zip(pieces, SHAPES):
        save_shapes(shelves(cut), os.path.join(OUT, name))
    cells = texture(keys, folder)
    write("atlas.json", {}, atlas)
    write("emblemas.json", {}, emblems)
    write("baias.json", {}, bays)
    write("rodas.json", dict(versao=1, rh=0.2, rmax=0.97, carros=0), contacts)
    write("rodas2d.json", dict(v=1, Wp=STEER, steerMax=STEER, rt=RADIUS, ts=CELL, texFile="rodas2d-tex.webp", furoFile=SHAPES[0], furoBetween=SHAPES[1],
                               tex=cells, hd=1, carros=0), turning)
    shutil.copyfile(os.path.join(HERE, "lancador.json"), os.path.join(OUT, "lancador.json"))


if __name__ == "__main__":
    main(sys.argv[1], sys.argv[2:] or KEYS)
