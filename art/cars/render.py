"""Renders one car: 36 pictures from the race camera, 23 from eye level, the parts of its wheels, and a table row for each.

blender -b --python render.py -- muzzo --out FOLDER                     everything; pictures that lie there already are kept
blender -b --python render.py -- muzzo --out look --headings 40 130 --detail 0.02 --samples 16 --over 1       a quick look
blender -b --python render.py -- muzzo --out poster --headings 128 --floor --scale 1.6
"""
import argparse
import json
import os
import sys
import time
sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
import bpy  # noqa: E402
import studio  # noqa: E402
import wheels  # noqa: E402
from car import Car, outline  # noqa: E402
from measure import measure  # noqa: E402
from models import CARS, poses  # noqa: E402

a = argparse.ArgumentParser()
a.add_argument("car", choices=CARS)
a.add_argument("--out", default=".")
a.add_argument("--headings", type=float, nargs="*", help="free headings in degrees; without it the two sets of poses")
a.add_argument("--eye", action="store_true", help="free headings from eye level")
a.add_argument("--floor", action="store_true", help="on a glossy floor, with a margin")
a.add_argument("--scale", type=float, default=1, help="times the catalogue's size")
a.add_argument("--samples", type=int, default=12, help="per rendered pixel; the picture is reduced")
a.add_argument("--over", type=int, default=2)
a.add_argument("--detail", type=float, default=0.012, help="mesh size in metres: 0.02 for a quick look")
o = a.parse_args(sys.argv[sys.argv.index("--") + 1:])


def picture(name, heading, elevation):
    """Renders one picture and returns its table row."""
    t = time.time()
    path = os.path.join(o.out, name)
    frame = studio.aim(stage, points, heading, ppm, elevation, o.over, int(60 * o.scale) if o.floor else 2)
    row = dict(measure(car, heading, frame, ppm, elevation), file=name + ".png")
    note = path + ".json"
    if not o.headings and os.path.exists(note):
        with open(note) as f:
            return json.load(f)
    _, visible = studio.render(path + ".png", o.samples, o.over, files)
    row["shapes"] = wheels.shapes(heading, visible, path) if elevation == studio.ELEVATION else {}
    with open(note, "w") as f:
        json.dump(row, f)
    print("%s %d x %d, %.0f s" % (name, frame["w"], frame["h"], time.time() - t), flush=True)
    return row


bpy.ops.wm.read_factory_settings(use_empty=True)
start = time.time()
spec = CARS[o.car]
car = Car(spec, o.detail)
car.build()
stage = studio.studio(spec["look"])
files = studio.passes()
points = outline(car.root)
print("built in %.0f s, hull %s" % (time.time() - start, (points.max(0) - points.min(0)).round(2)), flush=True)
os.makedirs(o.out, exist_ok=True)
ppm = spec["ppm"] * o.scale
if o.headings:
    if o.floor:
        studio.floor_on()
    for h in o.headings:
        picture("%s_h%03.0f" % (o.car, h), h, studio.EYE_LEVEL if o.eye else studio.ELEVATION)
else:
    rows = {}
    for level, elevation in (("", studio.ELEVATION), ("b", studio.EYE_LEVEL)):
        rows[level] = [picture("%s_%02d%s" % (o.car, i, level), h, elevation) for i, h in enumerate(poses(o.car, level == "b"))]
    wheels.cells(car, stage, files, os.path.join(o.out, "wheel_" + o.car))
    with open(os.path.join(o.out, o.car + ".json"), "w") as f:
        json.dump(rows, f)
sys.stdout.flush()
os._exit(0)             # Blender 3.4 stumbles over its own clean-up after worker processes
