"""Draw the game's mark: muzzo-logo.webp, the page icons and the 512 px icon.

    python3 icons.py PUBLIC_FOLDER

The mark is a black cat's head with two slanted lights. Small icons get a larger head,
so that ears and eyes survive at 16 px.
"""
import sys

from PIL import Image, ImageChops, ImageDraw, ImageFilter

AMBER, ORANGE, DEEP, INK = (255, 197, 61), (255, 150, 24), (190, 110, 14), (10, 11, 18)
HEAD = [(12, 34), (12, 13), (20, 19), (28, 19), (36, 13), (36, 34), (31, 38), (17, 38)]
EYE = [(14.6, 24.2), (17.8, 23.4), (23.2, 29.4), (21, 30.8), (18.2, 30.1), (15.8, 28)]
SHINE = [(12, 13), (20, 19), (25, 19), (14.5, 38), (12, 34)]
OVER = 4                                    # drawn larger, then reduced


def shape(size, points, scale, mirror=False):
    """Mask of a drawing on the 48 unit grid, scaled about its middle."""
    k = size / 48
    at = [((24 + ((48 - x if mirror else x) - 24) * scale) * k, (24 + (y - 25 + (scale - 1) * 0.4) * scale) * k) for x, y in points]
    mask = Image.new("L", (size, size))
    ImageDraw.Draw(mask).polygon(at, fill=255)
    return mask


def ramp(size, top, low):
    """Diagonal from one colour to another."""
    line = Image.linear_gradient("L").resize((size * 2, size * 2)).rotate(-28).crop((size // 2, size // 2, size * 3 // 2, size * 3 // 2))
    return Image.composite(Image.new("RGB", (size, size), low), Image.new("RGB", (size, size), top), line)


def mark(size, head=1.0, coin=False, glow=True):
    """The head on an amber field, or on a coin with a rim."""
    n = size * OVER
    img = ramp(n, AMBER, ORANGE).convert("RGBA")
    if coin:
        disc = Image.new("L", (n, n))
        draw = ImageDraw.Draw(disc)
        draw.ellipse((n * .02, n * .02, n * .98, n * .98), fill=255)
        rim = Image.new("L", (n, n))
        ImageDraw.Draw(rim).ellipse((n * .075, n * .075, n * .925, n * .925), fill=255)
        img = Image.composite(img, ramp(n, (255, 226, 140), DEEP).convert("RGBA"), rim)
        img.putalpha(disc)
    face = shape(n, HEAD, head)
    img.paste(INK, (0, 0), face)
    if glow:
        img.paste((44, 47, 64), (0, 0), ImageChops.multiply(shape(n, SHINE, head), face))
    eyes = ImageChops.lighter(shape(n, EYE, head), shape(n, EYE, head, True))
    if glow:
        halo = ImageChops.multiply(eyes.filter(ImageFilter.GaussianBlur(n * .02)).point(lambda v: v * 0.6), face)
        img.paste(ORANGE, (0, 0), halo)
    img.paste((255, 214, 96), (0, 0), eyes)
    return img.resize((size, size), Image.LANCZOS)


def main(public):
    mark(256, 1.2, coin=True).save(f"{public}/assets/ui/muzzo-logo.webp", quality=92, method=6)
    mark(512, 1.42).convert("RGB").save(f"{public}/assets/ui/icon-512.png", optimize=True)
    mark(180, 1.42).convert("RGB").save(f"{public}/apple-touch-icon.png", optimize=True)
    small = [mark(s, 1.78, glow=False).convert("RGB") for s in (16, 32, 48)]
    small[2].save(f"{public}/favicon.ico", sizes=[(16, 16), (32, 32), (48, 48)], append_images=small[:2])


if __name__ == "__main__":
    main(sys.argv[1])
