"""The missile launcher of the hoods: the open bay, its well in each car's light, and the arm that lifts the missile.

blender -b --factory-startup --python launcher.py -- OUT [SAMPLES [muzzo …]]
"""
import json
import math
import os
import sys

here = os.path.dirname(os.path.abspath(__file__))
sys.path[:0] = [here, os.path.join(here, "../cars"), os.path.join(here, "../items")]
import bpy  # noqa: E402
import numpy as np  # noqa: E402
import hood_fit  # noqa: E402
import kit  # noqa: E402
from models import CARS  # noqa: E402

out, *rest = sys.argv[sys.argv.index("--") + 1:]
samples, threads = int((rest + ["64"])[0]), int(os.environ.get("WORKERS", "2"))
MODEL = "muzzo"                                 # its bay is fitted into all hoods
LAUNCHER = json.load(open(os.path.join(here, "../cars/lancador.json")))[MODEL]
BAY = dict(x=555, y=710, w=428, h=281)          # in pixels of the hood's picture; baia-capo.json has it too
OVER = 2


def shoot(name, wide, high, box=None):
    """Renders the frame, or a box of it."""
    sc = bpy.context.scene
    r = sc.render
    r.resolution_x, r.resolution_y = wide * OVER, high * OVER
    r.use_border = r.use_crop_to_border = box is not None
    if box:
        r.border_min_x, r.border_max_x = box["x"] / wide, (box["x"] + box["w"]) / wide
        r.border_min_y, r.border_max_y = 1 - (box["y"] + box["h"]) / high, 1 - box["y"] / high
    r.filepath = os.path.join(out, name + ".png")
    bpy.ops.render.render(write_still=True)
    print("done", name, flush=True)


def plate(points, depth, mat, bevel=0.02, at=(0, 0, 0)):
    return kit.slab(points, depth, mat, bevel, at)


def box(x0, x1, z0, z1, depth, mat, bevel=0.025, y=0.0):
    return plate([(x0, z0), (x1, z0), (x1, z1), (x0, z1)], depth, mat, bevel, (0, y, 0))


def arm(neon):
    """Seen from behind. A unit is 100 pixels; the origin is the missile's middle."""
    dark, steel = kit.material("#2A2E37", 0.85, 0.34), kit.material("#9AA3B2", 0.95, 0.22)
    edge, lamp = kit.material("#14161B", 0.6, 0.4), kit.material(neon, 0, 0.3, 2.2)
    foot = -3.4
    for s in (-1, 1):
        box(s * .42 - .11, s * .42 + .11, foot, -.95, .22, dark)
        box(s * .42 - .03, s * .42 + .03, foot, -1.25, .02, lamp, 0, -.125)
        kit.tube([(s * .16, -.05, foot), (s * .16, -.05, -1.15)], .055, steel)
        claw = [(.52, -1.30), (.95, -1.24), (1.30, -.86), (1.38, -.30), (1.30, .30), (1.06, .70), (.78, .82), (.70, .66), (.92, .46), (1.04, .14), (1.06, -.28),
                (.96, -.64), (.74, -.88), (.52, -.94)]
        plate([(s * x, z) for x, z in claw][::s], .26, dark, .045, (0, -.12, 0))
        line = [(.86, -1.10), (1.14, -.80), (1.22, -.28), (1.15, .24), (.96, .56)]
        kit.tube([(s * x, -.27, z) for x, z in line], .022, lamp)
        for x, z in ((.78, -1.10), (1.20, -.56), (1.18, .02)):
            kit.ball(.06, steel, (s * x, -.25, z), (1, .5, 1), 3)
        plate([(s * x, z) for x, z in ((.70, .66), (.78, .82), (.64, .74))][::s], .3, steel, .02, (0, -.12, 0))
    box(-.95, .95, -1.34, -1.06, .3, dark, .05)
    box(-.30, .30, -1.30, -1.10, .1, edge, .03, -.16)
    saddle = [math.radians(a) for a in range(205, 336, 5)]
    kit.tube([(.78 * math.cos(a), .02, .78 * math.sin(a)) for a in saddle], .085, steel)
    kit.tube([(.78 * math.cos(a), -.07, .78 * math.sin(a)) for a in saddle], .03, lamp)
    for s in (-1, 1):
        plate([(s * x, z) for x, z in ((.30, -1.12), (.52, -1.12), (.60, -.52), (.44, -.62))][::s], .16, dark, .02, (0, .04, 0))
    kit.tube([(0, .05, foot), (0, .05, -1.6)], .15, edge)
    kit.tube([(0, .05, -1.7), (0, .05, -1.05)], .095, steel)
    for z in (-1.75, -2.4, -3.05):
        box(-.5, .5, z - .06, z + .06, .16, edge, .02, .06)
        for s in (-1, 1):
            kit.ball(.045, steel, (s * .42, -.13, z), (1, .5, 1), 3)


def bay(neon, frame=True):
    """The well under the hatch, as the hood camera sees it. Metres; x to the nose, y to the left."""
    top = 0.9
    cx, cz, pitch, fx, fy, x0, x1, half = hood_fit.fit(lambda x, y: np.full_like(x, top), MODEL, (1.3, 2.3))
    wall, floor = kit.material("#5A626F", 0.7, 0.42), kit.material("#252931", 0.8, 0.4)
    steel, lamp, dark = kit.material("#AEB6C4", 0.95, 0.25), kit.material(neon, 0, 0.3, 3.2), kit.material("#15171C", 0.7, 0.35)
    deep, thick, rim = .42, .05 if frame else .004, .17 * half
    mid, long = (x0 + x1) / 2, x1 - x0

    def block(a, b, mat, bevel=.008):
        """A box between two corners."""
        (ax, ay, az), (bx, by, bz) = a, b
        o = kit.slab([(ax, az), (bx, az), (bx, bz), (ax, bz)], abs(by - ay), mat, bevel, (0, (ay + by) / 2, 0))
        return o
    block((x0, -half, top - deep - thick), (x1, half, top - deep), floor)
    block((x1, -half, top - deep), (x1 + thick, half, top), wall)
    block((x0 - thick, -half, top - deep), (x0, half, top), wall)
    for s in (-1, 1):
        block((x0, s * half, top - deep), (x1, s * (half + thick), top), wall)
        for z, r in ((top - .09, .013), (top - .30, .008)):
            kit.tube([(x0 + .04 * long, s * (half - .026), z), (x1 - .04 * long, s * (half - .026), z)], r, lamp)
        for x in np.linspace(x0 + .12 * long, x1 - .12 * long, 6):
            block((x - .012, s * (half - .02), top - deep), (x + .012, s * half, top - .03), dark, .004)
        kit.tube([(x0, s * .34 * half, top - deep + .05), (x1, s * .34 * half, top - deep + .05)], .022, steel)
    for x in np.linspace(x0 + .06 * long, x1 - .06 * long, 9):
        kit.tube([(x, -.9 * half, top - deep + .01), (x, .9 * half, top - deep + .01)], .014, dark)
    block((x1 - .02, -.55 * half, top - .30), (x1, .55 * half, top - .08), dark)
    kit.tube([(x1 - .024, -.45 * half, top - .19), (x1 - .024, .45 * half, top - .19)], .012, lamp)
    if frame:
        for s in (-1, 1):
            block((x0 - rim, s * half, top - .02), (x1 + rim, s * (half + rim), top + .012), dark, .01)
            for x in np.linspace(x0, x1, 7):
                kit.ball(.018, steel, (x, s * (half + .5 * rim), top + .012), (1, 1, .5), 3)
        for x, y in ((x1, x1 + rim), (x0 - rim, x0)):
            block((x, -half, top - .02), (y, half, top + .012), dark, .01)
        kit.tube([(x0, -half, top + .012), (x0, half, top + .012), (x1, half, top + .012), (x1, -half, top + .012)], .012, steel, True)
    cam = bpy.context.scene.camera
    cam.parent = None
    cam.data.type = "PERSP"
    cam.location = cx, 0, cz
    cam.rotation_euler = math.pi / 2 - pitch, 0, -math.pi / 2
    cam.data.sensor_fit, cam.data.sensor_width, cam.data.lens = "HORIZONTAL", 36, 36 * fx / hood_fit.WIDE
    r = bpy.context.scene.render
    r.pixel_aspect_x, r.pixel_aspect_y = max(1, fy / fx), max(1, fx / fy)
    sun = bpy.data.lights.new("day", "AREA")
    sun.energy, sun.size = 260, 3
    o = bpy.data.objects.new("day", sun)
    o.location = mid - 1, 2.4, 4.2
    o.rotation_euler = (kit.Vector((mid, 0, top)) - kit.Vector(o.location)).to_track_quat("-Z", "Y").to_euler()
    bpy.context.scene.collection.objects.link(o)


for key, car in CARS.items():
    if len(rest) > 1 and key not in rest[1:]:
        continue
    neon = car["look"]["neon"]
    name = "muzzo" if key == MODEL else "muzzo-" + key
    a, b = LAUNCHER["cima-vazio"], LAUNCHER["missil"]
    cam = kit.studio(100, samples, threads, rim="#FFE2B8")
    arm(neon)
    kit.aim(cam, 0, a["w"] / 100)
    cam.data.sensor_fit = "HORIZONTAL"
    # The missile's middle lies where the table has it.
    cam.location.z += ((b[1] - a["y"]) - a["h"] / 2) / 100
    cam.location.x += (a["x"] + a["w"] / 2 - b[0]) / 100
    shoot(name + "-vazio", a["w"], a["h"])
    kit.studio(100, samples, threads)
    bay(neon, frame=False)
    shoot(name + "-poco", hood_fit.WIDE, hood_fit.HIGH, LAUNCHER["poco"])
    if key == MODEL:
        kit.studio(100, samples, threads)
        bay(neon)
        shoot("baia-capo-muzzo", hood_fit.WIDE, hood_fit.HIGH, BAY)
sys.stdout.flush()
os._exit(0)
