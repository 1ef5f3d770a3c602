"""Paint the eight postcards of the season: <track id>.webp, 1200 x 800, no text.

    blender -b --factory-startup --python cities.py -- OUT_FOLDER [track ids] [quick]

look: compass direction of the view; eye: metres back from the circuit's middle, to the right and above it;
sun: degrees beside the view and above the horizon. The horizon lies at HORIZON of the picture's height.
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
from mathutils import Vector                                # noqa: E402
import catlib as cat                                        # noqa: E402
import sights                                               # noqa: E402
from land import Land, noise                                # noqa: E402
from painting import finish, sky                            # noqa: E402

rolling = lambda size, scale, seed: lambda p: size * noise(np.column_stack([p, 0 * p[:, 0]]), scale, seed, 3)
CITIES = {
    "los-angeles": dict(circuit="cota", sight=sights.cota, look=300, eye=(262, -22, 62), sun=(-46, 13), steep=1.7, hills=rolling(5, 0.012, 2),
                        sky=("#FFB98A", "#C88AAE", "#2454B0", "#FFA890"), glow="#FFB070", haze="#C89AA0", clear=5200, clouds=0.55),
    "sao-paulo": dict(circuit="interlagos", sight=sights.interlagos, look=352, eye=(345, 0, 92), sun=(-58, 14), hills=rolling(8, 0.012, 4),
                      sky=("#F8A0B0", "#9A78C8", "#2C4A9A", "#F49AB8"), glow="#FFB070", haze="#C08AB0", clear=3600, clouds=0.75),
    "new-york": dict(circuit="spa", sight=sights.spa, look=141, eye=(197, -63, 46), sun=(-30, 15), steep=1.6, hills=rolling(10, 0.010, 4),
                     sky=("#F4EBC4", "#8FB4B0", "#3A6474", "#D8E0D4"), glow="#FFE09A", haze="#A9C4B4", clear=1500, clouds=0.8, exposure=1.3),
    "london": dict(circuit="silverstone", sight=sights.silverstone, look=222, eye=(250, 20, 70), sun=(48, 17), hills=rolling(2, 0.008, 4),
                   sky=("#D8E4E4", "#6FA8DC", "#2A68B4", "#F4F2EC"), glow="#FFF0C8", haze="#B8D0DC", clear=4200, clouds=0.9),
    "tokyo": dict(circuit="zandvoort", sight=sights.zandvoort, look=276, eye=(290, 10, 74), sun=(-40, 14),
                  sky=("#FFD8A0", "#8CBCE0", "#2468B8", "#FFD0B0"), glow="#FFC060", haze="#C8CCC8", clear=4600, clouds=0.5, rich=1.4, streak=(1, 3, 1)),
    "seoul": dict(circuit="monza", sight=sights.monza, look=14, eye=(330, 0, 98), sun=(-56, 13), hills=rolling(2, 0.01, 4),
                  sky=("#FFC898", "#C8A0C8", "#3F64B0", "#FFC0B0"), glow="#FFB860", haze="#C8A8BC", clear=10000, clouds=0.35),
    "hong-kong": dict(circuit="yas-marina", sight=sights.yas_marina, look=24, eye=(270, 0, 76), sun=(-34, 9),
                      sky=("#FF8A48", "#C0508C", "#1C2C78", "#8A4A90"), glow="#FF8848", haze="#8A4E88", haze_power=0.5, clear=3600, clouds=0.35, day=0.55, air=1.3, exposure=1.25),
    "ibiza": dict(circuit="imola", sight=sights.imola, look=176, eye=(290, 0, 84), sun=(56, 15), steep=1.2,
                  sky=("#FFE0A0", "#A8C8C8", "#3F88C0", "#FFF0D0"), glow="#FFCC70", haze="#D8CC98", clear=3600, clouds=0.45),
}
SIZE, FOV, HORIZON = (1200, 800), 48, 0.27


def stage(k):
    """Build the land, the light and the camera. Returns the sun's direction and the view function for the sky."""
    land = Land(k)
    k["sight"](land)
    mid = land.line.mean(0)
    base = float(land.level.mean())
    compass = lambda deg: Vector((math.sin(math.radians(deg)), math.cos(math.radians(deg)), 0))
    back, right, up = k["eye"]
    eye = Vector((*mid, base + up)) - compass(k["look"]) * back + compass(k["look"] + 90) * right
    s = bpy.context.scene
    cam = bpy.data.cameras.new("cam")
    o = bpy.data.objects.new("cam", cam)
    s.collection.objects.link(o)
    s.camera = o
    cam.angle, cam.clip_end = math.radians(k.get("fov", FOV)), 12000
    o.location, o.rotation_euler = eye, compass(k["look"]).to_track_quat("-Z", "Y").to_euler()
    cam.shift_y = (HORIZON - 0.5) * SIZE[1] / SIZE[0]       # no converging lines
    s.render.resolution_x, s.render.resolution_y = SIZE
    side, high = k["sun"]
    sun = compass(k["look"] + side) * math.cos(math.radians(high)) + Vector((0, 0, math.sin(math.radians(high))))
    lamp = bpy.data.lights.new("sun", "SUN")
    day = k.get("day", 1.0)
    lamp.energy, lamp.color, lamp.angle = 7.5 * day, cat.lerp(cat.rgb(k["glow"]), 1, 0.35), math.radians(1.5)
    q = bpy.data.objects.new("sun", lamp)
    q.rotation_euler = (-sun).to_track_quat("-Z", "Y").to_euler()
    s.collection.objects.link(q)
    w = bpy.data.worlds.new("sky")
    s.world = w
    w.use_nodes = True
    t = w.node_tree
    lat, lon = np.mgrid[-math.pi / 2:math.pi / 2:256j, math.pi:-math.pi:512j].astype(np.float32)
    d = np.stack([np.cos(lon) * np.cos(lat), np.sin(lon) * np.cos(lat), np.sin(lat)], -1)
    img = bpy.data.images.new("sky", 512, 256, float_buffer=True)
    img.pixels.foreach_set(cat.rgba(np.minimum(sky(d, k, sun), 2.5)).ravel())
    tex = t.nodes.new("ShaderNodeTexEnvironment")
    tex.image = img
    t.links.new(tex.outputs[0], t.nodes["Background"].inputs[0])
    t.nodes["Background"].inputs[1].default_value = k.get("air", 0.42)
    R = np.array(o.rotation_euler.to_matrix(), np.float32)

    def view(w, h):
        y, x = np.mgrid[0:h, 0:w].astype(np.float32)
        f = w / 2 / math.tan(cam.angle / 2)
        d = np.stack([x + .5 - w / 2, h * HORIZON - y - .5, np.full_like(x, -f)], -1)
        return (d / np.linalg.norm(d, axis=-1, keepdims=True)) @ R.T
    return tuple(sun), view


def main(out, *args):
    quick = "quick" in args
    exr = os.path.join(tempfile.gettempdir(), f"city-{os.getpid()}.exr")
    for name in [a for a in args if a in CITIES] or CITIES:
        t = time.time()
        cat.reset()
        sun, view = stage(CITIES[name])
        cat.render(exr, 8 if quick else 12, 50 if quick else 100)
        cat.save(finish(exr, CITIES[name], view, sun), os.path.join(out, name + ".webp"), 84)
        print(f"{name}: {time.time() - t:.0f} s", flush=True)
    os.remove(exr)


if __name__ == "__main__":
    main(*sys.argv[sys.argv.index("--") + 1:])
