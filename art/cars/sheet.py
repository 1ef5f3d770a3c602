"""Contact sheet: every pose with its wheels, ground points, outlets, badge and hatch drawn over it, as the game will place them.

python3 sheet.py SHEET.png muzzo whale
"""
import json
import math
import os
import sys
from PIL import Image, ImageDraw
from pack import KEYS, OUT

WIDTH, SCALE = 2100, 0.7


def load(name):
    with open(os.path.join(OUT, name)) as f:
        return json.load(f)


def corner(bay, km, a, b):
    half = 0.62 * max(0.62, 0.53 * 1.18 * km)
    return [bay["o"][i] + a * half * bay["f"][i] + b * half / 3.08 * bay["r"][i] for i in (0, 1)]


def pose(key, i, tables):
    atlas, contacts, wheels, emblems, bays = tables
    f = atlas[key]["frames"][i]
    im = Image.open(os.path.join(OUT, f["file"])).convert("RGBA")
    assert im.size == (f["w"], f["h"]), f["file"]
    back = Image.new("RGBA", im.size, (88, 90, 98, 255))
    back.alpha_composite(im)
    d = ImageDraw.Draw(back)
    for name, q in wheels["carros"][key].get(str(i), {}).items():
        ring = [tuple(q["c"][j] + q["F"][j] * math.cos(t) + q["Z"][j] * math.sin(t) for j in (0, 1)) for t in [k * math.pi / 24 for k in range(49)]]
        d.line(ring, "#00ff6a" if name == "r" else "#ffe500", 2)
    for q in contacts["carros"][key].get(str(i), {}).values():
        d.ellipse([q[7] - 4, q[8] - 4, q[7] + 4, q[8] + 4], outline="#ff2bd6", width=2)
    d.line([0, f["ay"], f["w"], f["ay"]], "#ff00e5")
    d.line([f["ax"], f["ay"] - 12, f["ax"], f["ay"] + 2], "#ff00e5", 2)
    y = f["ay"] - f["apy"]                      # the car's centre on the road
    d.line([f["ax"] - 9, y, f["ax"] + 9, y], "#2bf3ff", 2)
    for x, y in f.get("bocais", []):
        d.ellipse([x - 5, y - 5, x + 5, y + 5], outline="#ff7a00", width=3)
    if str(i) in emblems[key]["poses"]:
        x, y, sx, sy = emblems[key]["poses"][str(i)]
        w, h = emblems[key]["tpl"]
        badge = Image.open(os.path.join(OUT, "emblema-%s.webp" % key)).convert("RGBA").resize((max(1, round(w * sx)), round(h * sy)), Image.LANCZOS)
        back.alpha_composite(badge, (max(0, round(x - w * sx / 2)), round(y - h * sy / 2)))
    if str(i) in bays[key]["poses"]:
        b = bays[key]["poses"][str(i)]
        d.polygon([(p[0] + f["ax"], p[1] + f["ay"]) for p in (corner(b, bays[key]["km"], *c) for c in ((1, 1), (1, -1), (-1, -1), (-1, 1)))], outline="#ffffff")
    d.text((4, 4), "%s %d: %g" % (key, i, atlas[key]["headReal"][i]), "#ffffff")
    return back


def main(path, keys):
    tables = [load(n) for n in ("atlas.json", "rodas.json", "rodas2d.json", "emblemas.json", "baias.json")]
    places, x, y, row = [], 0, 0, 0
    for key in keys:
        for i in range(len(tables[0][key]["frames"])):
            im = pose(key, i, tables)
            im = im.resize([round(v * SCALE) for v in im.size], Image.LANCZOS).convert("RGB")
            if x + im.width > WIDTH:
                x, y, row = 0, y + row + 6, 0
            places.append((im, (x, y)))
            x, row = x + im.width + 6, max(row, im.height)
    sheet = Image.new("RGB", (WIDTH, y + row), "#33343a")
    for im, place in places:
        sheet.paste(im, place)
    sheet.save(path)


if __name__ == "__main__":
    main(sys.argv[1], sys.argv[2:] or KEYS)
