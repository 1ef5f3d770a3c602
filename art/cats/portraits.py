"""Render the six driver portraits.

    blender -b --factory-startup --python portraits.py -- OUT_FOLDER [ids] [quick] [sheet] [poses]

Writes <id>.webp (760 x 1000). `quick` is a draft in half a minute each. `sheet` only shows the
portraits that lie there at the sizes and crops of the game, in cats-sheet.png in the temporary folder;
`poses` renders cats-poses.png: all six standing, and one from behind.
"""
import math
import os
import sys
import tempfile
import time

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path.insert(0, HERE)
import catlib as cat             # noqa: E402
import numpy as np               # noqa: E402
from wardrobe import CAST        # noqa: E402


def crop(img, w, h, top):
    """Cover-fit into w x h; `top` is the share of the surplus height cut above."""
    H, W = img.shape[:2]
    k = max(w / W, h / H)
    x, y = int((W - w / k) / 2), int((H - h / k) * top)
    return cat.shrink(img[y:y + int(h / k), x:x + int(w / k)], (w, h))


def sheet(folder, out):
    """Contact sheet: card 190 x 205, gate 120 x 150, seat 64 x 64."""
    img = np.full((459, 10 + 200 * len(CAST), 3), 0.03, np.float32)
    for i, name in enumerate(CAST):
        p = cat.load(os.path.join(folder, name + ".webp"))[..., :3]
        for y, w, h, top in ((10, 190, 205, 0.18), (225, 120, 150, 0.0), (385, 64, 64, 0.18)):
            x = 10 + 200 * i
            img[y:y + h, x:x + w] = crop(p, w, h, top)
    cat.save(img, out, 92)


def poses(out, samples=6):
    """Proof of the standing pose for all, and of the cockpit pose from behind."""
    size, tiles = (300, 420), []
    tile = os.path.join(tempfile.gettempdir(), f"pose-{os.getpid()}.png")
    for name, joints in [(n, cat.STAND) for n in CAST] + [("muzzo", cat.DRIVE)]:
        look = CAST[name]
        cat.reset()
        behind = joints is cat.DRIVE
        c = cat.Cat(look, hair=200_000, joints=joints, behind=behind)
        if behind:
            c.root.rotation_euler[2] = math.radians(198)
        cat.studio(cat.rgb(look["color"]), width=4.0 if behind else 4.8, top=2.2 if behind else 1.9, size=size)
        cat.finish(cat.shoot(samples, 200), tile, look, size=size)
        tiles.append(cat.load(tile)[..., :3])
    cat.save(np.concatenate(tiles, 1), out, 88)
    os.remove(tile)


def main(folder, *args):
    if "sheet" in args:
        return sheet(folder, os.path.join(tempfile.gettempdir(), "cats-sheet.png"))
    quick = "quick" in args
    cat.meshes.DETAIL = 1.4 if quick or "poses" in args else 1
    if "poses" in args:
        return poses(os.path.join(tempfile.gettempdir(), "cats-poses.png"))
    for name in [a for a in args if a in CAST] or CAST:
        t = time.time()
        cat.portrait(CAST[name], os.path.join(folder, name + ".webp"), **(dict(samples=4, percent=80) if quick else {}))
        print(f"{name}: {time.time() - t:.0f} s", flush=True)


if __name__ == "__main__":
    main(*sys.argv[sys.argv.index("--") + 1:])
