"""Render the three podium blocks: podio-1.webp to podio-3.webp, 600 px high, transparent.

    blender -b --factory-startup --python podium.py -- OUT_FOLDER
"""
import os
import sys
import tempfile

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path.append(os.path.join(HERE, "..", "cats"))
import numpy as np                                          # noqa: E402
from PIL import Image, ImageDraw, ImageFilter, ImageFont    # noqa: E402
import bpy                                                  # noqa: E402
import catlib as cat                                        # noqa: E402
from catlib import area, material, rgb                      # noqa: E402

FONT = os.path.join(HERE, "..", "..", "node_modules", "@fontsource", "unbounded", "files", "unbounded-latin-800-normal.woff")
HEIGHT = 600
# place: width in pixels (the shapes in which the screens show them), metal, numeral
BLOCKS = {1: (1020, "#FFC53D", (255, 197, 61)), 2: (1090, "#C9D3E6", (222, 229, 244)), 3: (1240, "#D98A4E", (230, 152, 92))}


def rounded(P, lo, hi, r):
    c, s = (np.array(hi) + lo) / 2, (np.array(hi) - lo) / 2
    return np.linalg.norm(np.maximum(np.abs(P - c.astype(cat.F)) - s.astype(cat.F) + r, 0), axis=-1) - r


def block(width, metal, out):
    """A lacquered block with a lit metal edge, 6 units high."""
    cat.reset()
    s = bpy.context.scene
    w = width / 100
    glow = rgb(metal)
    lacquer = material("lacquer", tuple(0.10 * glow + 0.012), 0.34, metal=0.75, Clearcoat=1.0, Clearcoat_Roughness=0.05)     # it must stand out on dark panels
    top = material("top", tuple(0.30 * glow + 0.02), 0.30, metal=0.6, Clearcoat=0.6)
    edge = material("edge", glow * 0.5, 0.2, glow=glow, glow_power=2.6)
    x = w / 2 - 0.12
    cat.solid("body", lambda P: rounded(P, (-x, 0, -1), (x, 3.2, 5.02), 0.05), (-x - .1, -.1, -1.1), (x + .1, 3.3, 5.2), 0.05, lacquer)
    cat.solid("lid", lambda P: rounded(P, (-x - .04, -.04, 5.06), (x + .04, 3.2, 5.20), 0.03), (-x - .2, -.2, 4.95), (x + .2, 3.3, 5.3), 0.035, top)
    cat.solid("line", lambda P: rounded(P, (-x - .05, -.07, 4.965), (x + .05, .1, 5.07), 0.03), (-x - .2, -.2, 4.9), (x + .2, .2, 5.15), 0.02, edge)
    cam = bpy.data.cameras.new("cam")
    o = bpy.data.objects.new("cam", cam)
    s.collection.objects.link(o)
    s.camera = o
    cam.sensor_fit, cam.lens = "HORIZONTAL", 36 * 16 / w
    o.location, o.rotation_euler = (0, -16, 9.2), (np.pi / 2, 0, 0)
    cam.shift_y = (3.0 - 9.2) / w
    area("key", (-6, -7, 9), (0, 0, 3), (3, 9), 700, (1, 0.96, 0.92))
    area("slash", (w / 2 + 1.8, -9, 5), (0, 0, 3), (1.0, 12), 500, (0.65, 0.75, 1)).rotation_euler.rotate_axis("Z", 0.5)
    area("back", (0, 7, 9), (0, 1, 5), (w, 2), 500, tuple(glow))
    area("front", (0, -5, 7.5), (0, 0, 4.2), (w, 0.8), 900, tuple(0.6 * glow + 0.4))          # from above, so that the front fades downwards
    world = bpy.data.worlds.new("w")
    s.world = world
    world.use_nodes = True
    world.node_tree.nodes["Background"].inputs[0].default_value = (0.05, 0.055, 0.09, 1)
    s.render.resolution_x, s.render.resolution_y = width * 2, HEIGHT * 2
    cat.render(out, 48)


def main(folder):
    exr = os.path.join(tempfile.gettempdir(), f"podium-{os.getpid()}.exr")
    for place, (width, metal, color) in BLOCKS.items():
        block(width, metal, exr)
        a = cat.load(exr)
        a = np.concatenate([cat.tone(a[..., :3] / np.maximum(a[..., 3:], 1e-4)), a[..., 3:]], -1)
        y = np.linspace(0, 1, len(a))[:, None]
        a[..., 3] *= 1 - cat.sstep(0.72, 1.0, y)            # the foot melts into the panel
        img = Image.fromarray((a.clip(0, 1) * 255 + 0.5).astype(np.uint8), "RGBA")
        ink = Image.new("RGBA", img.size, (*color, 0))
        font = ImageFont.truetype(FONT, 560)
        ImageDraw.Draw(ink).text((img.width / 2, img.height * 0.585), str(place), font=font, fill=(*color, 255), anchor="mm")
        soft = ink.filter(ImageFilter.GaussianBlur(34))
        soft.putalpha(soft.getchannel("A").point(lambda v: v * 0.35))
        img.alpha_composite(soft)
        img.alpha_composite(ink)
        img.resize((width, HEIGHT), Image.LANCZOS).save(os.path.join(folder, f"podio-{place}.webp"), quality=88, method=6)
    os.remove(exr)


main(sys.argv[-1])
