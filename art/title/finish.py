"""Join the layers of the title scene, grade them, add the logo, write the files.

    blender -b --factory-startup --python finish.py -- wide|upright LAYERS_FOLDER OUT_FOLDER
"""
import os
import sys

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path += [HERE, os.path.join(HERE, "..", "cats"), os.path.join(HERE, "..", "cars")]
import numpy as np                                          # noqa: E402
from PIL import Image                                       # noqa: E402
import catlib as cat                                        # noqa: E402
from catlib import blur, lerp, shrink, sstep                # noqa: E402
from layouts import FOCAL, LAYOUTS                          # noqa: E402
from sky import SUN, sky                                    # noqa: E402

SCALE = 1.5                     # pixels per unit, while it is worked on
REACH = 3540                    # pixels: what glow and softness are measured by
TITLE = 1919, 1080              # 1672 : 941


def directions(layout, w, h):
    """Where each pixel of the picture looks."""
    k = layout.size[0] / w
    y, x = np.mgrid[0:h, 0:w].astype(np.float32)
    x = (x + 0.5 - w / 2) * k
    z = -(y + 0.5 - h / 2) * k + layout.horizon - layout.size[1] / 2
    d = np.stack([x, np.full_like(x, FOCAL), z], -1)
    return d / np.linalg.norm(d, axis=-1, keepdims=True)


def fit(img, w, h):
    """Enlarge a layer that was rendered smaller."""
    if img.shape[1] == w:
        return img
    out = [np.asarray(Image.fromarray(np.ascontiguousarray(img[..., i], np.float32)).resize((w, h), Image.BICUBIC)) for i in range(img.shape[2])]
    return np.stack(out, -1)


def over(img, top):
    return top[..., :3] + img * (1 - top[..., 3:])


def scenery(layout, back, w, h):
    """Sky, stands and haze, softly out of focus."""
    d = directions(layout, w, h)
    far = directions(layout, w // 4, h // 4)
    far[..., 2] *= layout.sky
    img = over(fit(sky(far), w, h), fit(back, w, h))      # nothing in the sky is sharp
    up = np.abs(d[..., 2])
    near = d @ np.array(SUN, np.float32)
    haze = np.exp(-up * 34) * (0.25 + 0.75 * sstep(0.80, 1.0, near))
    img = lerp(img, np.array([0.95, 0.36, 0.16], np.float32) * lerp(0.25, 1.0, sstep(0.85, 1.0, near))[..., None], (haze * 0.34)[..., None])
    return blur(img, REACH * 0.0016)


def damp(road):
    """A wet road mirrors nothing sharply. Its own edge stays."""
    light = blur(road, REACH * 0.6 / SCALE * 0.005)
    return np.concatenate([light[..., :3] / np.maximum(light[..., 3:], 1e-3) * road[..., 3:], road[..., 3:]], -1)


def ground(layout, road, w, h):
    """The road, and the stage on it: that one is sharp, and the strip along its edge lights its front."""
    soft = fit(damp(road), w, h)
    if not layout.step:
        return soft
    dist, height = layout.step
    edge, foot = (round((layout.horizon + (layout.eye - z) * FOCAL / dist) * SCALE) for z in (height, 0))
    soft[:foot] = fit(road, w, h)[:foot]
    down = np.arange(foot - edge, dtype=np.float32)[:, None, None] / SCALE
    soft[edge:foot, :, :3] += np.array([0.30, 0.13, 0.03]) * np.exp(-down / 45)
    return soft


def embers(w, h):
    """Sparks that drift through the light, a few of them close to the lens."""
    rng = np.random.default_rng(11)
    n = round(150 * w * h / (3540 * 1990))
    out = np.zeros((h, w, 3), np.float32)
    for size, count, power in ((0.0006, n, 5.0), (0.0014, n // 3, 3.0), (0.005, n // 12, 0.5)):
        layer = np.zeros((h, w, 3), np.float32)
        r = max(1, round(size * REACH))
        for x, y, k in zip(rng.random(count), rng.beta(1.6, 1.3, count), rng.uniform(0.3, 1, count)):
            i, j = int((0.30 + 0.70 * y) * (h - 2 * r - 1)) + r, int(x * (w - 2 * r - 1)) + r
            v, u = np.mgrid[-r:r + 1, -r:r + 1]
            layer[i - r:i + r + 1, j - r:j + r + 1] += (np.hypot(u, v) <= r + 0.3)[..., None] * np.array([1.0, 0.5, 0.16]) * k * power
        out += blur(layer, r * 0.35 + 0.3)
    return out


def grade(img, w):
    top = np.maximum(img.max(-1, keepdims=True), 1e-6)
    hot = img * np.clip(top - 1.3, 0, 5) / top
    img = img + blur(hot, REACH * 0.0022) * 0.30 + blur(hot, REACH * 0.010) * 0.22 + blur(hot, REACH * 0.034) * 0.16 + blur(hot, REACH * 0.045, REACH * 0.0006) * 0.08
    h = img.shape[0]
    y = np.linspace(-1, 1, h, dtype=np.float32)[:, None, None]
    x = np.linspace(-1, 1, w, dtype=np.float32)[None, :, None]
    img = img * (1 - 0.55 * sstep(0.42, 0.78, y)) * (1 - 0.45 * sstep(-0.45, -0.85, y)) * (1 - 0.35 * sstep(0.55, 1.1, np.abs(x)))
    luma = img @ np.array([0.21, 0.72, 0.07], np.float32)
    return cat.tone(np.maximum(lerp(luma[..., None], img, 1.12), 0) * 0.95)


def add_logo(img, logo, layout):
    """Lay the word mark over the graded picture, with a soft dark ground behind it."""
    h, w = img.shape[:2]
    x, y, lw = (v * SCALE for v in layout.logo)
    lw, lh = round(lw), round(lw * logo.shape[0] / logo.shape[1])
    a = np.concatenate([cat.tone(logo[..., :3] / np.maximum(logo[..., 3:], 1e-4)) * logo[..., 3:], logo[..., 3:]], -1)
    a = shrink(a, (lw, lh))
    x, y = round(w / 2 + x - lw / 2), round(y - lh / 2)
    full = np.zeros((h, w, 4), np.float32)
    full[y:y + lh, x:x + lw] = np.clip(a, 0, 1)
    shade = np.clip(blur(full[..., 3:], REACH * 0.012) * 0.75, 0, 0.7)
    return over(img * (1 - shade), full)


def place(cast, layout, w, h):
    """The cats and cars, reduced and at their place in the whole picture. Bright light is compressed
    meanwhile, so that lamps and chrome get smooth edges."""
    left, right, top, bottom = (round(v * SCALE) for v in layout.box)
    small = shrink(cast / (1 + cast[..., :3].max(-1, keepdims=True)), (right - left, bottom - top))
    alpha = shrink(cast[..., 3:], (right - left, bottom - top))
    img = np.zeros((h, w, 4), np.float32)
    img[top:bottom, left:right] = np.concatenate([small[..., :3] / (1 - small[..., :3].max(-1, keepdims=True)), alpha], -1)
    return img


def main(name, layers, out):
    layout = LAYOUTS[name]
    layer = lambda part: np.load(f"{layers}/{name}-{part}.npy").astype(np.float32)
    w, h = (-(-int(v * SCALE) // 2) * 2 for v in layout.size)
    img = over(scenery(layout, layer("back"), w, h), ground(layout, layer("road"), w, h))
    for part in [*reversed(layout.places)] if name == "upright" else ["cast"]:
        img = over(img, place(layer(part), layout, w, h))
    img = grade(img + embers(w, h) * 0.35, w)
    img = img + (img - blur(img, 1.3)) * 0.25                 # crisp fur and edges
    img = np.clip(add_logo(img, cat.load(f"{layers}/logo.exr"), layout), 0, 1)
    rng = np.random.default_rng(5)
    img = np.clip(img + rng.normal(size=img.shape[:2])[..., None] * 0.004, 0, 1)
    picture = lambda a: Image.fromarray((a.clip(0, 1) * 255 + 0.5).astype(np.uint8))
    if name == "upright":
        picture(img).save(f"{out}/title-alta.webp", quality=80, method=6)
    else:
        x, y = (w - 1920) // 2, (h - TITLE[1]) // 2
        picture(img[y:y + TITLE[1], x:x + TITLE[0]]).save(f"{out}/title.webp", quality=86, method=6)
        picture(shrink(img, (2360, 1326))).save(f"{out}/title-larga.webp", quality=72, method=6)
    print("written", flush=True)
    os._exit(0)                                             # Blender may fall over when it cleans up


if __name__ == "__main__":
    main(*sys.argv[sys.argv.index("--") + 1:])
