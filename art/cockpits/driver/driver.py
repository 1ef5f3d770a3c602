"""A driver's hands on the wheel, forearms, shifting hand and boots.

    blender -b --python driver/driver.py -- muzzo [hands arms shift boots] [calm]      # calm: only the hands at rest
"""
import os
import sys

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path[:0] = [HERE, os.path.join(HERE, "..")]
sys.path.append(os.path.join(HERE, "..", "..", "cats"))
import kit
import bpy
import boots
import gloves
import light
import stuff
import tables as T
import wheel
from character import LOOK
from PIL import Image

SAMPLES, CELL = int(os.environ.get("SAMPLES", 20)), .02
STATES = dict(neutro=("rest", "rest"), semd=("rest", None), mina=("mine", "rest"), missil=("rest", "missile"), nitro=("rest", "nitro"))       # left hand, right hand
PADDLES = dict(sobe=("rest", "paddle"), desce=("paddle", "rest"))


def shoot(window, pixels, half=None):
    """A window (left, bottom, right, top) of the picture plane, or its left (0) or right (1) half."""
    light.settings(*pixels, SAMPLES, 1)
    l, b, r, t = window
    cam = bpy.context.scene.camera
    cam.location, cam.data.ortho_scale = ((l + r) / 2, -30, (b + t) / 2), max(r - l, t - b)
    s = bpy.context.scene.render
    s.use_border = s.use_crop_to_border = half is not None
    if half is not None:
        m = pixels[0] // 2 / pixels[0]
        s.border_min_x, s.border_max_x, s.border_min_y, s.border_max_y = (0, m, 0, 1) if half == 0 else (m, 1, 0, 1)
    return light.shoot()


def wear(key, dress, *a):
    """Meshes what dress() puts into a kit."""
    k = kit.Kit("driver", stuff.materials(key), .03)
    g = dress(k, key, *a)
    k.finish()
    for f in g.later:
        f()
    return k.root


def wheel_hands(key, what, states):
    bpy.ops.wm.read_factory_settings(use_empty=True)
    wheel.build(key)
    wheel.stage(key)
    worn = {(n, s[n]): None for s in states.values() for n in (0, 1)}
    for n, s in worn:
        worn[n, s] = s and wear(key, gloves.dress, (1, -1)[n], s, CELL)

    def show(*now):
        for (n, s), root in worn.items():
            for o in root.children if root else ():
                o.hide_render = s != now[n]
    if "hands" in what:
        box, px = T.window(key, T.HANDS[key])
        half = {}
        for n, s in worn:                           # a hand never changes the other half
            show(*((s, None) if n == 0 else (None, s)))
            half[n, s] = shoot(box, px, n)
        for name, (a, b) in states.items():
            im = Image.new("RGBA", px)
            im.paste(half[0, a], (0, 0))
            im.paste(half[1, b], (px[0] // 2, 0))
            light.save(im, f"maos-{key}-{name}")
    if "arms" in what:                              # only a sleeve shows; hand and wheel still throw their shadows
        show("rest", "rest")
        for side, name, (box, *_) in zip((1, -1), ("ante-e", "ante-d"), T.ARMS[key]):
            for o in bpy.data.objects:
                o.visible_camera = o.get("arm") == side
            light.save(shoot(*T.window(key, box)), f"maos-{key}-{name}")


def piece(key, name, wide, dress, *a):
    """A picture of its own; the origin lies on the point that the game puts on wheel, knob or pedal. wide: width of hand or boot."""
    bpy.ops.wm.read_factory_settings(use_empty=True)
    (w, h), (u, v), share = T.PIECES[key][name][:3]
    wear(key, dress, *a)
    light.front(LOOK[key], 1, 1, (w, h), SAMPLES, 1)
    k = wide / share / w                            # units of a pixel
    light.save(shoot((-u * w * k, (v - 1) * h * k, (1 - u) * w * k, v * h * k), (w, h)), f"piloto-{key}-{name}")


if __name__ == "__main__":
    a = sys.argv[sys.argv.index("--") + 1:]
    key, what = a[0], set(a) & {"hands", "arms", "shift", "boots"} or {"hands", "arms", "shift", "boots"}
    states = STATES | (PADDLES if key == "whale" else {})
    if what & {"hands", "arms"}:
        wheel_hands(key, what, {n: states[n] for n in ("neutro", "semd")} if "calm" in a else states)
    if "shift" in what:
        for side, name in ((-1, "cambio"), (1, "braco")):
            piece(key, name, 2.9, gloves.fist, side, T.PIECES[key][name][3], CELL)
    if "boots" in what:
        for side, name in ((1, "pe-e"), (-1, "pe-d")):
            piece(key, name, 2.0, boots.dress, side)
    kit.leave()
