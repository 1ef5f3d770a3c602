"""Paint what lies around each circuit as its drivers see it far off: horizonte_<track id>.webp, half a turn of horizon, clear above.

    blender -b --factory-startup --python horizon.py -- OUT_FOLDER [track ids] [quick]

The land is that of the postcards, seen from the ground and by plain daylight: the game lays its own weather over it.
"""
import math
import os
import sys
import tempfile
import time

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path += [HERE, os.path.join(HERE, "..", "cats")]
import bpy                                                  # noqa: E402
import numpy as np                                          # noqa: E402
import catlib as cat                                        # noqa: E402
from catlib import F, lerp, load, noise, shrink, sstep, tone  # noqa: E402
from cities import CITIES                                   # noqa: E402
from land import Land                                       # noqa: E402

WIDE, HIGH = 4096, 9.2                      # pixels for half a turn; degrees above the horizon: a wall hides what is lower
SEAM = 14                                   # degrees in which one end melts into the other
FREE = 330                                  # metres around the eye without anything
HAZE = "#C4D2E0"
# back: metres from the middle of the postcard's land to the eye, as its camera looks; up: metres above the ground there;
# clear: metres of haze, if not the postcard's; wood: more trees between the two: kind, count, heights, colours
EYES = {
    "los-angeles": dict(back=520, up=12, wood=("round", 1500, (6, 12), ("#4F5A26", "#6B6A2C", "#3E4A22"))),
    "sao-paulo": dict(back=560, up=19, wood=("round", 2600, (9, 16), ("#1F4A1C", "#2F6A24", "#47802C"))),
    "new-york": dict(back=420, up=22, clear=2600),
    "london": dict(back=360, up=11, wood=("round", 2600, (9, 18), ("#2F4F22", "#3F6228", "#56782F"))),
    "tokyo": dict(back=430, up=8, clear=14000, wood=("round", 700, (3, 7), ("#5C6A34", "#6F7438", "#4A5C30"))),
    "seoul": dict(back=430, up=18),
    "hong-kong": dict(back=470, up=12, wood=("palm", 500, (9, 14), ("#3A5A2A", "#4A6A30"))),
    "ibiza": dict(back=560, up=14),
}


class Around(Land):
    """The land without its road, and with nothing close to the eye."""

    def __init__(self, k, back):
        super().__init__(k)
        a = math.radians(90 - k["look"])
        self.eye = self.line.mean(0) - back * np.array([math.cos(a), math.sin(a)])

    def far(self, p):
        return np.hypot(*(np.asarray(p, float).reshape(-1, 2) - self.eye).T) > FREE

    def road(self):
        pass

    def stand(self, *_, **__):
        pass

    def ridge(self, toward, *rest, **more):
        """Sinks to nothing at both ends."""
        o = super().ridge(toward, *rest, **more)
        v = np.empty(len(o.data.vertices) * 3, F)
        o.data.vertices.foreach_get("co", v)
        v = v.reshape(-1, 3)
        x, y = (v[:, :2] - self.line.mean(0)).T
        side = (np.degrees(np.arctan2(x, y)) - toward + 180) % 360 - 180
        v[:, 2] = lerp(-60, v[:, 2], sstep(76, 40, np.abs(side)))
        o.data.vertices.foreach_set("co", v.ravel())
        return o

    def water(self, level, color="", rough=0.3, **more):
        """As blue as the game's own: seen so flat it would only mirror the sky."""
        o = super().water(level, "#2A5D86", 0.5, **more)
        o.active_material.node_tree.nodes["Principled BSDF"].inputs["Specular"].default_value = 0.15
        return o

    def trees(self, where, count, *rest, **more):
        return super().trees(lambda p, z, d: where(p, z, d) & self.far(p), count, *rest, **more)


def stage(name):
    at = EYES[name]
    k = {**CITIES[name], "haze": HAZE, "haze_power": 0.8, "glow": "#FFF4E0"}
    k["clear"] = at.get("clear", k["clear"])
    land = Around(k, at["back"])
    k["sight"](land)
    if "wood" in at:
        kind, count, size, colors = at["wood"]
        land.trees(lambda p, z, d: (z > -3) & (noise(np.column_stack([p, 0 * p[:, 0]]), 0.012, 11, 3) > 0), count, 12, kind, size, colors)
    s = bpy.context.scene
    cam = bpy.data.cameras.new("cam")
    o = bpy.data.objects.new("cam", cam)
    s.collection.objects.link(o)
    s.camera = o
    cam.type, cam.clip_end = "PANO", 14000
    c = cam.cycles
    c.panorama_type = "EQUIRECTANGULAR"
    half = math.radians(90 + SEAM / 2)
    c.longitude_min, c.longitude_max = -half, half
    c.latitude_min, c.latitude_max = 0, math.radians(HIGH)
    o.location = (*land.eye, float(land.height([land.eye])[0][0]) + at["up"])
    o.rotation_euler = (math.pi / 2, 0, -math.radians(k["look"]))
    s.render.resolution_x = round(WIDE * (180 + SEAM) / 180)
    s.render.resolution_y = round(WIDE * HIGH / 180)
    sun = bpy.data.lights.new("sun", "SUN")
    sun.energy, sun.color, sun.angle = 4.2, (1, 0.95, 0.86), math.radians(2)
    q = bpy.data.objects.new("sun", sun)
    q.rotation_euler = (math.radians(48), 0, math.radians(180 - k["look"] + 35))
    s.collection.objects.link(q)
    w = bpy.data.worlds.new("sky")
    s.world = w
    w.use_nodes = True
    w.node_tree.nodes["Background"].inputs[0].default_value = (0.50, 0.66, 0.95, 1)
    w.node_tree.nodes["Background"].inputs[1].default_value = 0.8


def finish(exr):
    """Display colours with their opacity, and both ends joined."""
    a = load(exr)
    alpha = a[..., 3:]
    img = tone(a[..., :3] / np.maximum(alpha, 1e-3))
    a = np.concatenate([img * alpha, alpha], -1)
    over = round(a.shape[1] * SEAM / (180 + SEAM))
    t = sstep(0, 1, np.linspace(0, 1, over, dtype=F))[None, :, None]
    a = np.concatenate([lerp(a[:, -over:], a[:, :over], t), a[:, over:-over]], 1)
    a = shrink(a, (WIDE, round(WIDE * HIGH / 180)))
    alpha = a[..., 3:]
    a[..., :3] /= np.maximum(alpha, 1e-3)
    a = np.clip(a, 0, 1)
    return a[np.argmax(a[..., 3].max(1) > 0.02):]           # no clear rows above: each costs time in every frame


def save(img, out, quality):
    h, w = img.shape[:2]
    im = bpy.data.images.new("out", w, h, alpha=True)
    im.alpha_mode = "CHANNEL_PACKED"
    im.pixels.foreach_set(np.ascontiguousarray(img[::-1]).ravel())
    im.filepath_raw, im.file_format = out, "WEBP"
    im.save(quality=quality)


def main(out, *args):
    quick = "quick" in args
    exr = os.path.join(tempfile.gettempdir(), f"horizon-{os.getpid()}.exr")
    for name in [a for a in args if a in EYES] or EYES:
        t = time.time()
        cat.reset()
        stage(name)
        cat.render(exr, 4 if quick else 20, 30 if quick else 100)
        save(finish(exr), os.path.join(out, f"horizonte_{name}.webp"), 80)
        print(f"{name}: {time.time() - t:.0f} s", flush=True)
    os.remove(exr)


if __name__ == "__main__":
    main(*sys.argv[sys.argv.index("--") + 1:])
