"""Turns the rendered pictures into the game's files.

    python3 pack.py RENDERS REPOSITORY
"""
import os
import sys
from glob import glob

import numpy as np
from PIL import Image, ImageFilter

VIEW, ICON, BLAST = 192, 176, 512          # pixels a side
INK = (9, 8, 14)


def fit(picture, size):
    """Reduces a picture without dark seams around what is clear."""
    flat = np.asarray(picture.convert("RGBA"), np.float32) / 255
    flat[..., :3] *= flat[..., 3:]
    out = np.dstack([np.asarray(Image.fromarray(flat[..., c]).resize(size, Image.LANCZOS)) for c in range(4)]).clip(0, 1)
    out[..., :3] = (out[..., :3] / np.maximum(out[..., 3:], 1e-4)).clip(0, 1)
    return Image.fromarray((out * 255 + 0.5).astype(np.uint8), "RGBA")


def outlined(picture, width):
    """With a dark line around it, so that it stands out on a sunlit road too."""
    line = picture.getchannel("A").filter(ImageFilter.GaussianBlur(width)).point(lambda v: min(255, int(v * 2.4)))
    back = Image.new("RGBA", picture.size, (*INK, 0))
    back.putalpha(line.point(lambda v: int(v * 0.85)))
    return Image.alpha_composite(back, picture)


def main(renders, home):
    def files(pattern):
        return ((os.path.splitext(os.path.relpath(f, renders))[0], Image.open(f)) for f in sorted(glob(f"{renders}/{pattern}.png")))

    def save(picture, path, quality):
        path = f"{home}/{path}.webp"
        os.makedirs(os.path.dirname(path), exist_ok=True)
        picture.save(path, quality=quality, alpha_quality=90, method=6, exact=False)

    os.makedirs(f"{renders}/outlined", exist_ok=True)                    # for sheets.py: the game has them in one file for each item
    for name, picture in files("views/*"):
        outlined(fit(picture, (VIEW, VIEW)), 2.2).save(f"{renders}/outlined/{name[6:]}.png")
    for name, picture in files("icons/*"):
        save(outlined(fit(picture, (ICON, ICON)), 2), "public/assets/icones/" + name[6:], 86)
    for name, picture in files("missil3d/*"):
        save(fit(picture, (440, 300)), "public/assets/fx/" + name, 84)
    for name, picture in files("missil"):
        save(picture.crop(picture.getchannel("A").point(lambda v: 255 * (v > 8)).getbbox()), "public/assets/fx/" + name, 84)
    for name, picture in files("explosao_*"):
        save(fit(picture, (BLAST, BLAST)), "public/assets/fx/" + name, 78)


if __name__ == "__main__":
    main(*sys.argv[1:3])
