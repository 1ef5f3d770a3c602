"""Compose and render the title scene from the parts that parts.py keeps.

    blender -b --factory-startup --python scene.py -- PARTS OUT.npy [width=2360] [samples=24] [layer=front|back] [middle]

The picture is 2360 x 1326 units wide with the title's own 1280 x 720 in its middle;
`middle` renders only that part. OUT.npy holds smoothed linear light with opacity. All places below are per cent of the middle part.
"""
import math
import os
import sys

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path += [HERE, os.path.join(HERE, "..", "cats"), os.path.join(HERE, "..", "cars")]
import bpy                                                  # noqa: E402
import numpy as np                                          # noqa: E402
from mathutils import Vector                                # noqa: E402
import catlib as cat                                        # noqa: E402
from catlib import area, lerp, material, rgb, sstep         # noqa: E402
from grain import smooth                                    # noqa: E402
from sky import SUN, sky                                    # noqa: E402

FOCAL = 1640            # pixels of the 1280 wide middle
EYE_Z = 3.3             # metres above the road
HORIZON = 42.5          # per cent from the top
# driver: (middle of the cat, top of the ears, distance, metres per unit), (middle of the car, distance of its centre, turn)
PLACES = dict(
    whale=((15.2, 30.0, 23.6, 0.97), (5.5, 27.6, 26)),
    mev=((27.0, 28.2, 26.6, 1.10), (21.0, 25.0, 16)),
    luna=((37.0, 26.0, 25.0, 1.04), (34.0, 23.2, 9)),
    muzzo=((50.0, 24.0, 23.3, 1.02), (50.0, 21.6, 0)),
    paws=((63.0, 26.0, 25.0, 1.04), (66.0, 23.2, -9)),
    ronin=((79.0, 31.0, 27.6, 1.16), (82.0, 25.8, -19)))
ROAD = 0.012, 0.012, 0.016
GLOW = dict(whale="#00B4FF", mev="#00E5FF", luna="#FF27D8", muzzo="#FFB020", paws="#FFE2A0", ronin="#FF2840")


def at(px, py, dist):
    """World point at a place of the picture, `dist` metres from the camera."""
    m = dist / FOCAL
    return Vector(((px - 50) * 12.8 * m, dist, EYE_Z + (HORIZON - py) * 7.2 * m))


def load(path):
    """Append a kept part; returns its root."""
    with bpy.data.libraries.load(path) as (src, dst):
        dst.objects = src.objects
    for o in dst.objects:
        bpy.context.scene.collection.objects.link(o)
    return next(o for o in dst.objects if o.parent is None and o.type == "EMPTY")


def cast(parts):
    for name, ((cx, top, far, size), (x, dist, turn)) in PLACES.items():
        p = at(cx, top, far)
        c = load(os.path.join(parts, f"cat-{name}.blend"))
        c.scale = (size,) * 3
        c.location = p - Vector((0, 0, 1.5 * size))
        car = load(os.path.join(parts, f"car-{name}.blend"))
        car.location = (at(x, 0, dist).x, dist, 0)
        car.rotation_euler = (0, 0, math.radians(-90 + turn))
        back = p + Vector((0, 3.2, -0.6))
        glow = rgb(GLOW[name])
        area("rim", back + Vector((0, 0, 1.5)), p - Vector((0, 0, 1.6)), (5.5, 1.2), 1900, tuple(lerp(glow / glow.max(), 1, 0.12)))


def road():
    """Wet asphalt with puddles and a painted start line."""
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
    cat.mesh("road", np.array(near, float), [(0, 1, 2, 3)], m)
    return cat.mesh("road", np.array(far, float), [(0, 1, 2, 3)], m)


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
        q = [(0, 1, 3, 2), (4, 6, 7, 5), (0, 4, 5, 1), (2, 3, 7, 6), (0, 2, 6, 4), (1, 5, 7, 3)]
        objs.append(cat.mesh("box", np.array(v, float), q, m, smooth=False))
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


def light(parts):
    """Dusk sky all round, a soft key on the faces, the low sun behind."""
    s = bpy.context.scene
    w = bpy.data.worlds.new("dusk")
    s.world = w
    w.use_nodes = True
    t = w.node_tree
    img = bpy.data.images.new("dusk", 1024, 512, float_buffer=True)
    lat, lon = np.mgrid[-math.pi / 2:math.pi / 2:512j, -math.pi:math.pi:1024j].astype(np.float32)
    d = np.stack([np.sin(lon) * np.cos(lat), np.cos(lon) * np.cos(lat), np.sin(lat)], -1)
    img.pixels.foreach_set(cat.rgba(sky(d)).ravel())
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
    sun = bpy.data.lights.new("sun", "SUN")
    sun.energy, sun.color, sun.angle = 3.0, (1, 0.52, 0.22), math.radians(3)
    o = bpy.data.objects.new("sun", sun)
    o.rotation_euler = (-Vector(SUN)).to_track_quat("-Z", "Y").to_euler()
    s.collection.objects.link(o)


def camera(width, middle):
    s = bpy.context.scene
    cam = bpy.data.cameras.new("cam")
    o = bpy.data.objects.new("cam", cam)
    s.collection.objects.link(o)
    s.camera = o
    w, h = (1280, 720) if middle else (2360, 1326)
    o.location, o.rotation_euler = (0, 0, EYE_Z), (math.pi / 2, 0, 0)
    cam.sensor_fit, cam.sensor_width = "HORIZONTAL", 36
    cam.lens = 36 * FOCAL / w
    cam.shift_y = (HORIZON - 50) / 100 * 720 / w
    cam.clip_end = 2000
    s.render.resolution_x, s.render.resolution_y = width, round(width * h / w)


def calm(image, color, normal):
    """Take the grain out: gently from fur and cars, thoroughly from the wet road, whose reflections are soft anyway."""
    img = cat.calm(image, color, normal)
    wet = sstep(0.006, 0.002, np.abs(color - np.array(ROAD, np.float32)).max(-1))[..., None]
    soft = image
    for reach in (3, 5):
        soft = smooth(soft, 12 * wet, reach, 0.35, 12.0)
    return lerp(img, soft, wet)


def main(parts, out, *more):
    opt = dict(a.split("=") for a in more if "=" in a)
    cat.reset()
    camera(int(opt.get("width", 2360)), "middle" in more)
    light(parts)
    far = [road(), *stands()]
    back = opt.get("layer") == "back"
    if not back:
        cast(parts)
        for o in far:
            o.visible_camera = False
    for m in bpy.data.materials:                            # lamps and neon only glow: fewer lights to sample, less noise
        m.cycles.sample_as_light = False
    np.save(out, calm(*cat.shoot(int(opt.get("samples", 24)))).astype(np.float16))
    print("rendered", out, flush=True)
    os._exit(0)


if __name__ == "__main__":
    main(*sys.argv[sys.argv.index("--") + 1:])
