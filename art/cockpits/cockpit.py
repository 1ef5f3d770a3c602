"""Cockpits and gear levers.

    blender -b --python cockpit.py -- muzzo cabin|lever [samples] [scale]
"""
import os
import sys

sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
import kit
import bpy
import eye
import light
import tables as T
from character import LOOK
from interior import Cabin
from nodes import mix, rgb


def lamps(key):
    """Sun and sky through the windows; below, the cabin's own light."""
    c = mix((1, 1, 1), rgb(LOOK[key]), .85)
    light.shade(-9, 10, -8, 4.6, 2.3)
    light.sun((.62, -.38, -.80), 12, (1, .92, .80), .12)
    light.panel((0, 19, 11), (.7, 8, -2), (18, 8), 9000, (.82, .91, 1), mirror=False)
    light.panel((-13, 3, 3), (0, 8, -3), (9, 5), 2600, (.86, .93, 1))
    light.panel((14, 3, 3), (2, 8, -3), (9, 5), 2200, (.86, .93, 1))
    light.panel((0, -4, 1.9), (1, 8, -4), (10, 3), 900, mirror=False)
    light.panel((-2.6, 7.9, -4.5), (-2.6, 8.6, -7), (4.4, 1.2), 120, c, mirror=False, soft=False)
    light.panel((4.6, 7.9, -4.5), (4.6, 8.2, -7), (4.4, 1.2), 480, c, mirror=False, soft=False)
    light.world([(0, .10), (.4, .16), (.5, .5), (.6, .9), (.8, .6), (1, .4)], .6)


def show(lever):
    """The lever is a picture of its own."""
    for o in bpy.data.objects:
        if o.type == "MESH":
            o.visible_camera = o.name.startswith("lever") == lever and o.name != "shade"


def cabin(key, samples, scale):
    show(False)
    eye.view(samples, scale)
    light.save(light.shoot((T.W, T.H), .35), "cabine-" + key, 86)


def lever(key, samples):
    show(True)
    box = T.LEVER[key][0]
    eye.view(samples, 2 * T.SHARP, box)
    light.save(light.shoot(T.lever_size(key)), "manopla-" + key)


if __name__ == "__main__":
    a = sys.argv[sys.argv.index("--") + 1:]
    bpy.ops.wm.read_factory_settings(use_empty=True)
    Cabin(a[0]).build()
    lamps(a[0])
    samples = int(a[2]) if len(a) > 2 else 20
    if a[1] == "cabin":
        cabin(a[0], samples, float(a[3]) if len(a) > 3 else 1.5)
    lever(a[0], samples)
    kit.leave()
