"""Renders everything that lies on the road or flies over it.

    blender -b --factory-startup --python render.py -- OUT [--only ammo drop …] [--size 256] [--samples 48] [--threads 2]

OUT/views/KIND_N.png    the items turning, for the boxes on the track
OUT/icons/KIND.png      the same from their best side, the coin and the crowns
OUT/missil3d/p_NN.png   the rocket in flight, in the projection of the race, 100 pixels a metre
OUT/missil.png          its profile
Pictures that lie there already are kept.
"""
import argparse
import math
import os
import sys

sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
import bpy  # noqa: E402
import kit  # noqa: E402
from models import ITEMS, rocket  # noqa: E402

ROAD = math.degrees(math.asin(0.52))        # how steeply the race looks down on its road
HEIGHT = 0.86 / (math.sqrt(2) * math.cos(math.radians(ROAD)))            # it draws heights flatter than a true camera would
# views of a whole turn, degrees that the camera looks down, metres across, place of the origin from the top, turn of the icon
VIEWS = dict(ammo=(48, 12, 2.42, 0.5, 0), drop=(16, ROAD, 2.32, 0.68, 0), nitro=(16, 16, 2.24, 0.5, 0), repair=(16, 22, 2.26, 0.5, 24),
             armor=(16, 14, 2.36, 0.5, 0), shield=(16, 16, 2.06, 0.5, 0), muzzo=(0, 0, 2.02, 0.5, 0),
             crown=(0, 16, 2.20, 0.52, 0), crown2=(0, 16, 2.20, 0.52, 0), crown3=(0, 16, 2.20, 0.52, 0))
CLIMB = math.radians(42)                    # the ammunition's nose points up and to the right

a = argparse.ArgumentParser()
a.add_argument("out")
a.add_argument("--only", nargs="*", default=[*VIEWS, "rocket"])
a.add_argument("--size", type=int, default=256)
a.add_argument("--samples", type=int, default=48)
a.add_argument("--threads", type=int, default=2)
o = a.parse_args(sys.argv[sys.argv.index("--") + 1:])


def picture(name):
    path = os.path.join(o.out, name + ".png")
    if not os.path.exists(path):
        kit.render(path)


def item(kind):
    views, down, wide, middle, best = VIEWS[kind]
    cam = kit.studio(o.size, o.samples, o.threads)
    thing = ITEMS[kind]()
    kit.aim(cam, down, wide, middle)

    def turn(angle):
        thing.rotation_euler = (angle, -CLIMB, 0) if kind == "ammo" else (0, 0, angle)
    turn(math.radians(best))
    picture("icons/" + kind)
    for i in range(views):
        turn(2 * math.pi * i / views)
        picture("views/%s_%d" % (kind, i))


def flight():
    cam = kit.studio(440, o.samples, o.threads)
    size = bpy.context.scene.render
    body = rocket(0.1)
    body.scale = (2.5,) * 3
    flat = kit.group([body])
    flat.scale = (1, 1, HEIGHT)
    size.resolution_y = 300
    kit.aim(cam, ROAD, 4.40 / math.sqrt(2))
    for q in range(0, 32, 2):
        body.rotation_euler = (0, 0, -(2 * math.pi * q / 32 + math.pi / 4))
        picture("missil3d/p_%02d" % q)
    flat.scale = (1, 1, 1)
    body.rotation_euler = (0, 0, 0)
    size.resolution_x, size.resolution_y = 600, 200
    kit.aim(cam, 0, 2.62)
    picture("missil")


for kind in o.only:
    flight() if kind == "rocket" else item(kind)
sys.stdout.flush()
os._exit(0)                                 # skips Blender's slow clean-up
