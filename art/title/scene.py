"""Compose and render one layer of the title scene from the parts that parts.py keeps.

    blender -b --factory-startup --python scene.py -- PARTS OUT.npy LAYER [layout=upright] [scale=2] [samples=12] [box=360,1900,440,920] [bald]

Layers: `back` (stands), `road` (with all that it mirrors), `cast` (cats and cars, cut to `box`: left, right, top
and bottom), or one driver alone, by name, for a third of the memory. `scale` is pixels per unit of the layout. OUT.npy
holds smoothed linear light with opacity. `bald` leaves the fur out, for a quick look at a composition.
"""
import math
import os
import sys

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path += [HERE, os.path.join(HERE, "..", "cats"), os.path.join(HERE, "..", "cars")]
import bmesh                                                # noqa: E402
import bpy                                                  # noqa: E402
import numpy as np                                          # noqa: E402
from mathutils import Vector                                # noqa: E402
import catlib as cat                                        # noqa: E402
from car import curve                                       # noqa: E402
from catlib import area, lerp, material, rgb, sstep         # noqa: E402
from layouts import FOCAL, LAYOUTS                          # noqa: E402
from models import CARS                                     # noqa: E402
from sky import sky                                         # noqa: E402

LEAN = 1.70             # units from the roof, where the paws rest, to the middle of the head
ROAD = 0.012, 0.012, 0.016
BOX_FACES = [(0, 1, 3, 2), (4, 6, 7, 5), (0, 4, 5, 1), (2, 3, 7, 6), (0, 2, 6, 4), (1, 5, 7, 3)]
GLOW = dict(whale="#00B4FF", mev="#00E5FF", luna="#FF27D8", muzzo="#FFB020", paws="#FFE2A0", ronin="#FF2840")


def across(place, dist):
    """Metres to the side, for a place in the picture `dist` metres from the camera."""
    return place * dist / FOCAL


def load(path, fur=True):
    """Append a kept part; returns its root."""
    with bpy.data.libraries.load(path) as (src, dst):
        dst.objects = src.objects
    kept = [o for o in dst.objects if fur or o.type != "CURVES"]
    for o in kept:
        bpy.context.scene.collection.objects.link(o)
    return next(o for o in kept if o.parent is None and o.type == "EMPTY")


def make_room(car, front):
    """Cut away what would stand inside a car further in front."""
    inside = front.matrix_world.inverted()
    for o in car.children_recursive:
        to = inside @ o.matrix_world
        if o.type != "MESH" or min(abs((to @ Vector(c)).y) for c in o.bound_box) > 3:          # far aside
            continue
        v = np.empty(len(o.data.vertices) * 3, np.float32)
        o.data.vertices.foreach_get("co", v)
        m = np.array(to, np.float32)
        v = v.reshape(-1, 3) @ m[:3, :3].T + m[:3, 3]
        gone = np.flatnonzero((np.abs(v[:, 0]) < 3.5) & (np.abs(v[:, 1]) < 2.0))
        if len(gone):
            b = bmesh.new()
            b.from_mesh(o.data)
            b.verts.ensure_lookup_table()
            bmesh.ops.delete(b, geom=[b.verts[i] for i in gone], context="VERTS")
            b.to_mesh(o.data)
            b.free()


def bulkhead(car, name):
    """A wall behind the seats: the cats do not fit inside, and nobody needs to see that."""
    s = CARS[name]
    x = s["seat"][0] - 0.45
    low, top = s["cockpit"][2], float(curve(s["roof"])(x)) - 0.10
    wide = float(curve(s["cabin"])(x)) - 0.12
    slim = wide - s.get("tumble", 0.42) * (top - 1.1)
    v = np.array([(x, -wide, low), (x, wide, low), (x, wide, 1.1), (x, slim, top), (x, -slim, top), (x, -wide, 1.1)], float)
    cat.mesh("bulkhead", v, [tuple(range(6))], material("bulkhead", (0.02, 0.02, 0.024), 0.8), smooth=False).parent = car


def stage(dist, height):
    """A step of black lacquer with a strip of light along its edge."""
    def box(near, far, low, high, m):
        v = [(x, y, z) for x in (-30, 30) for y in (near, far) for z in (low, high)]
        return cat.mesh("stage", np.array(v, float), BOX_FACES, m, smooth=False)
    return [box(dist, dist + 12, 0, height, material("stage", (0.012, 0.012, 0.016), 0.2)),
            box(dist - 0.05, dist, height - 0.14, height - 0.04, material("edge", (0, 0, 0), glow=rgb("#FFB020"), glow_power=6))]


def cast(parts, layout, who, fur):
    """Each cat leans on the roof of its car. Returns all objects."""
    objs, cars = [], []
    for name, ((cx, far, size, spin), (x, dist, turn, scale)) in layout.places.items():
        if name not in who:
            continue
        floor = layout.step[1] if name in layout.on_step else 0
        car = load(os.path.join(parts, f"car-{name}.blend"))
        car.location = across(x, dist), dist, floor
        car.rotation_euler = (0, 0, math.radians(-90 + turn))
        car.scale = (scale,) * 3
        bpy.context.view_layer.update()
        bulkhead(car, name)
        for front in cars:
            if front.location.z == floor:
                make_room(car, front)
        cars.append(car)
        roof = scale * max(c[2] for o in car.children if o.name.startswith("cabin") for c in o.bound_box)
        c = load(os.path.join(parts, f"cat-{name}.blend"), fur)
        c.scale = (size,) * 3
        c.location = across(cx, far), far, floor + roof + LEAN * size
        c.rotation_euler.z += math.radians(spin)
        objs += [*car.children_recursive, *c.children_recursive]
        head = c.location + Vector((0, 0, 1.5 * size))
        glow = rgb(GLOW[name])
        rim = area("rim", head + Vector((0, 2.6, 2.0)), head - Vector((0, 0, 1.4)), (2.8, 1.2), 420, tuple(lerp(glow / glow.max(), 1, 0.12)))
        rim.data.spread = math.radians(60)                  # for this cat alone
    return objs


def road():
    """Wet asphalt with puddles: the near part, which mirrors the cars, and the rest."""
    m = bpy.data.materials.new("road")
    m.use_nodes = True
    t = m.node_tree
    new, link = t.nodes.new, t.links.new
    b = t.nodes["Principled BSDF"]
    b.inputs["Base Color"].default_value = (*ROAD, 1)
    b.inputs["Specular"].default_value = 0.6
    co = new("ShaderNodeTexCoord")

    def noise(scale, detail):
        n = new("ShaderNodeTexNoise")
        n.inputs["Scale"].default_value, n.inputs["Detail"].default_value = scale, detail
        link(co.outputs["Object"], n.inputs["Vector"])
        return n.outputs["Fac"]
    wet = new("ShaderNodeMapRange")
    for i, v in ((1, 0.42), (2, 0.58), (3, 0.07), (4, 0.34)):
        wet.inputs[i].default_value = v
    link(noise(0.16, 3), wet.inputs[0])
    link(wet.outputs[0], b.inputs["Roughness"])
    bump = new("ShaderNodeBump")
    bump.inputs["Distance"].default_value = 0.02
    grain = new("ShaderNodeMath")
    grain.operation = "MULTIPLY"
    link(wet.outputs[0], grain.inputs[0])
    grain.inputs[1].default_value = 0.9
    link(grain.outputs[0], bump.inputs["Strength"])
    link(noise(9, 4), bump.inputs["Height"])
    link(bump.outputs[0], b.inputs["Normal"])
    near, far = ([(-x, y0, 0), (x, y0, 0), (x, y1, 0), (-x, y1, 0)] for x, y0, y1 in ((25.4, -5, 60), (25.4, 60, 600)))
    return [cat.mesh("road", np.array(v, float), [(0, 1, 2, 3)], m) for v in (near, far)]


def stands():
    """Two long grandstands that run to the horizon, with lit rows and masts."""
    rng = np.random.default_rng(3)
    dark = material("stand", (0.02, 0.02, 0.03), 0.6)
    lights = [material("crowd", (0, 0, 0), glow=c, glow_power=p) for c, p in (((1, .62, .3), 1.6), ((1, .85, .7), 2.2), ((.4, .65, 1), 1.6), ((1, .25, .5), 1.4))]
    flood = material("flood", (0, 0, 0), glow=(1, .93, .82), glow_power=40)
    quad = [(0, 1, 2, 3)]
    objs = []

    def box(lo, hi, m):
        (a, b, c), (d, e, f) = lo, hi
        v = [(x, y, z) for x in (a, d) for y in (b, e) for z in (c, f)]
        objs.append(cat.mesh("box", np.array(v, float), BOX_FACES, m, smooth=False))
    for s in (-1, 1):
        x0 = s * 26
        v = np.array([(x0, 45, 2), (x0, 330, 2), (x0 + s * 20, 330, 14), (x0 + s * 20, 45, 14)], float)
        objs.append(cat.mesh("rake", v, quad, dark))
        box(sorted_pair(x0, x0 + s * 24, 45, 330, 19.5, 20.5)[0], sorted_pair(x0, x0 + s * 24, 45, 330, 19.5, 20.5)[1], dark)
        box(*sorted_pair(x0 - s * 0.4, x0, 45, 330, 0, 2.2), dark)
        box(*sorted_pair(x0 - s * 0.5, x0 - s * 0.42, 45, 330, 1.1, 1.5), lights[0 if s < 0 else 2])
        box(*sorted_pair(x0 + s * 0.1, x0 + s * 0.4, 45, 330, 19.4, 19.48), lights[1])
        for m in lights:                                    # crowd: small lights
            n = 900
            u, y = rng.random(n), rng.uniform(46, 320, n)
            r = rng.uniform(0.05, 0.13, n)[:, None, None]
            c = np.stack([x0 + s * 20 * u, y, 2.8 + 12 * u], -1)[:, None]
            sq = np.array([(-1, 0, -1), (1, 0, -1), (1, 0, 1), (-1, 0, 1)], float)[None] * r
            objs.append(cat.mesh("crowd", (c + sq).reshape(-1, 3), np.arange(4 * n).reshape(-1, 4), m, smooth=False))
        for y in range(60, 330, 45):
            box(*sorted_pair(x0 + s * 24.5, x0 + s * 25, y, y + 0.6, 0, 34), dark)
            for i in range(3):
                for j in range(4):
                    box(*sorted_pair(x0 + s * (22.6 + 1.3 * j), x0 + s * (23.5 + 1.3 * j), y - .2, y - .1, 33 + 1.2 * i, 33.8 + 1.2 * i), flood)
    return objs


def sorted_pair(x0, x1, y0, y1, z0, z1):
    return (min(x0, x1), y0, z0), (max(x0, x1), y1, z1)


def light():
    """Dusk sky all round, a soft key on the faces."""
    s = bpy.context.scene
    w = bpy.data.worlds.new("dusk")
    s.world = w
    w.use_nodes = True
    t = w.node_tree
    img = bpy.data.images.new("dusk", 1024, 512, float_buffer=True)
    lat, lon = np.mgrid[-math.pi / 2:math.pi / 2:512j, -math.pi:math.pi:1024j].astype(np.float32)
    d = np.stack([np.sin(lon) * np.cos(lat), np.cos(lon) * np.cos(lat), np.sin(lat)], -1)
    behind = sstep(0.0, -0.4, d[..., 1]) * (0.4 * sstep(-0.15, 0.05, d[..., 2]) + 1.1 * sstep(0.28, 0.36, d[..., 2]) * sstep(0.62, 0.52, d[..., 2]))
    img.pixels.foreach_set(cat.rgba(sky(d) + behind[..., None] * np.array([1.0, 0.92, 0.86])).ravel())      # a lit pit wall behind the camera, for gold and paint
    tex, co, mp = t.nodes.new("ShaderNodeTexEnvironment"), t.nodes.new("ShaderNodeTexCoord"), t.nodes.new("ShaderNodeMapping")
    tex.image = img
    mp.inputs["Rotation"].default_value = (0, 0, math.radians(90))
    t.links.new(co.outputs["Generated"], mp.inputs[0])
    t.links.new(mp.outputs[0], tex.inputs[0])
    t.links.new(tex.outputs[0], t.nodes["Background"].inputs[0])
    t.nodes["Background"].inputs[1].default_value = 0.7
    area("key", (-9, -2, 13), (0, 25, 3.5), (9, 6), 12000, (1, 0.90, 0.80))
    area("fill", (14, 2, 7), (0, 25, 3), (7, 7), 3000, (0.70, 0.80, 1)).visible_glossy = False
    area("hood", (0, 12, 15), (0, 20, 0), (26, 1.2), 2200, (1, 0.95, 0.9))


def camera(layout, scale, box=None):
    width, height = layout.size
    s = bpy.context.scene
    cam = bpy.data.cameras.new("cam")
    o = bpy.data.objects.new("cam", cam)
    s.collection.objects.link(o)
    s.camera = o
    o.location, o.rotation_euler = (0, 0, layout.eye), (math.pi / 2, 0, 0)
    cam.sensor_fit, cam.sensor_width = "HORIZONTAL", 36
    cam.lens = 36 * FOCAL / width
    cam.shift_y = (layout.horizon - height / 2) / width
    cam.clip_end = 2000
    r = s.render
    r.resolution_x, r.resolution_y = round(width * scale), round(height * scale)
    if box:
        left, right, top, bottom = box
        r.use_border = r.use_crop_to_border = True
        hair = 0.01 / width                                 # whole pixels in spite of rounding
        r.border_min_x, r.border_max_x = left / width + hair, right / width + hair
        r.border_min_y, r.border_max_y = 1 - bottom / height + hair, 1 - top / height + hair


def main(parts, out, layer, *more):
    opt = dict(a.split("=") for a in more if a != "bald")
    cat.reset()
    shown = layer not in ("back", "road")
    layout = LAYOUTS[opt.get("layout", "wide")]
    box = [int(v) for v in opt["box"].split(",")] if "box" in opt else layout.box
    camera(layout, float(opt.get("scale", 2)), box if shown else None)
    light()
    near, *far = *road(), *stands()
    if layer == "road" and layout.step:
        stage(*layout.step)
    if layer != "back":
        for o in far:
            o.visible_camera = False
        near.is_holdout = shown
        who = [layer] if layer in layout.places else layout.places
        if layer == "road":                                 # a puddle mirrors neither fur nor who stands high up
            who = [name for name in who if name not in layout.on_step]
        for o in cast(parts, layout, who, shown and "bald" not in more):
            o.visible_camera = shown
    for m in bpy.data.materials:
        m.cycles.sample_as_light = False                    # lamps and neon only glow: fewer lights to sample, less noise
        if m.name.startswith("gold"):                       # a mirror would be black under this sky
            m.node_tree.nodes["Principled BSDF"].inputs["Roughness"].default_value = 0.38
    np.save(out, cat.shoot(int(opt.get("samples", 12)), clamp=3).astype(np.float16))
    print("rendered", out, flush=True)
    os._exit(0)


if __name__ == "__main__":
    main(*sys.argv[sys.argv.index("--") + 1:])
