"""Packs pictures that a race shows together into one file, as small as it shows them: a request for each would cost more than the picture.

    python3 sheets.py cars muzzo whale …      each car from the headings with which a race begins, from those between them, and from eye level
    python3 sheets.py items                   each item as it turns
    python3 sheets.py portraits               the drivers on their cards: those that DRIVERS names, as `npm run art` does
    python3 sheets.py effects                 the rocket from all sides, and the explosion

The game finds a picture by its number. Run it after the pictures have been rendered anew; for the items with the folder of their renders.
"""
import json
import math
import os
import subprocess
import sys
import tempfile
from glob import glob
from PIL import Image

ASSETS = os.path.join(os.path.dirname(os.path.abspath(__file__)), "../public/assets")


def small(file, size):
    return Image.open(os.path.join(ASSETS, file)).convert("RGBA").convert("RGBa").resize(size, Image.LANCZOS).convert("RGBA")


def pack(name, pictures, cell, across, quality, alpha=70):
    sheet = Image.new("RGBA", (across * cell[0], -(-len(pictures) // across) * cell[1]))
    for i, picture in enumerate(pictures):
        sheet.paste(picture, (i % across * cell[0], i // across * cell[1]))
    with tempfile.NamedTemporaryFile(suffix=".png") as file:
        sheet.save(file.name)
        subprocess.run(["cwebp", "-quiet", "-q", str(quality), "-alpha_q", str(alpha), "-m", "6", "-sharp_yuv", file.name, "-o", os.path.join(ASSETS, name + ".webp")],
                       check=True)


def cars(keys):
    """Pictures in a row, gap and shares: SHEET and SIZES in render/cars/art.ts."""
    across, gap = 6, 2
    with open(os.path.join(ASSETS, "cars/atlas.json")) as file:
        atlas = json.load(file)
    for key in keys:
        frames, first = atlas[key]["frames"], atlas[key]["first"]
        for name, shown in (key, frames[:first]), (key + "_between", frames[first:]), (key + "_b", atlas[key + "_b"]["frames"]):
            for size, share in (("small", 0.3), ("race", 0.45))[:1 if name.endswith("_b") else 2]:
                pictures = [small("cars/" + f["file"], (math.ceil(f["w"] * share), math.ceil(f["h"] * share))) for f in shown]
                cell = max(p.width for p in pictures) + gap, max(p.height for p in pictures) + gap
                pack("cars/%s_%s" % (name, size), pictures, cell, across, 80)


def items(renders):
    """Side and pictures in a row: SIDE and ACROSS in render/items/spin.ts."""
    side, across = 96, 8
    for kind in ("ammo", "drop", "nitro", "repair", "armor", "shield"):
        view = os.path.abspath(os.path.join(renders[0], "outlined", kind + "_%s.png"))
        pack("itens3d/%s_race" % kind, [small(view % i, (side, side)) for i in range(len(glob(view % "*")))], (side, side), across, 82)


def portraits(_):
    """In the order of the drivers. SIZE in screens/drivers/portraits.ts."""
    size = 380, 500
    ids = os.environ["DRIVERS"].split()
    pack("drivers/cards", [small("drivers/%s.webp" % key, size) for key in ids], size, len(ids), 82)


def effects(_):
    """Cells and pictures in a row: SHEETS in render/effects/fx-images.ts."""
    across = 4
    for name, files, cell, *quality in (
        ("rocket", ["missil3d/p_%02d" % i for i in range(0, 32, 2)], (154, 105), 70),
        ("blast", ["explosao_%d" % i for i in range(16)], (320, 320), 40, 74),       # with fewer steps of opacity its glow falls into rings
    ):
        pack("fx/%s_race" % name, [small("fx/%s.webp" % file, cell) for file in files], cell, across, *quality)


dict(cars=cars, items=items, portraits=portraits, effects=effects)[sys.argv[1]](sys.argv[2:])
