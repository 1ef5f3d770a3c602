"""Lights, cameras and the way from light to a file."""
import math
import os
import shutil
import time
import bpy
import numpy as np
from mathutils import Vector
from PIL import Image
from grain import THREADS, clean
from nodes import Nodes, mix, rgb
from tables import FOLDER


def settings(w, h, samples, scale):
    sc = bpy.context.scene
    r, c, v = sc.render, sc.cycles, sc.view_settings
    r.engine, r.film_transparent, r.use_persistent_data = "CYCLES", True, True
    r.resolution_x, r.resolution_y, r.resolution_percentage = int(w), int(h), int(100 * scale)
    r.threads_mode, r.threads = "FIXED", THREADS
    r.image_settings.color_mode = "RGBA"
    c.samples, c.use_denoising, c.use_adaptive_sampling = samples, False, False
    c.max_bounces, c.diffuse_bounces, c.glossy_bounces, c.transparent_max_bounces = 4, 2, 2, 8
    c.sample_clamp_indirect, c.sample_clamp_direct, c.blur_glossy = .5, 12, 1
    c.caustics_reflective = c.caustics_refractive = False
    c.pixel_filter_type, c.filter_width = "BLACKMAN_HARRIS", 1.5
    v.view_transform, v.look, v.exposure = "Filmic", "Very High Contrast", .80
    return sc


def panel(loc, aim, size, power, color=(1, 1, 1), mirror=True, soft=True):
    """A softbox: bright middle, soft border."""
    li = bpy.data.lights.new("panel", "AREA")
    li.shape, li.size, li.size_y, li.energy, li.color = "RECTANGLE", *size, power, color
    if soft:
        n = Nodes("", li, "ShaderNodeOutputLight")
        uv = n("ShaderNodeSeparateXYZ", {0: n("ShaderNodeNewGeometry").outputs["Parametric"]}).outputs
        f = [n.math("MULTIPLY", n.math("MULTIPLY", u, n.math("SUBTRACT", 1, u)), 9, clamp=True) for u in uv[:2]]
        n.surface(n("ShaderNodeEmission", {1: n.math("MULTIPLY", *f)}))
    o = bpy.data.objects.new("panel", li)
    bpy.context.scene.collection.objects.link(o)
    o.location, o.visible_glossy = loc, mirror
    o.rotation_euler = (Vector(aim) - Vector(loc)).to_track_quat("-Z", "Y").to_euler()
    return o


def sun(aim, power, color, soft=.08):
    li = bpy.data.lights.new("sun", "SUN")
    li.energy, li.color, li.angle = power, color, soft
    o = bpy.data.objects.new("sun", li)
    bpy.context.scene.collection.objects.link(o)
    o.rotation_euler = Vector(aim).to_track_quat("-Z", "Y").to_euler()


def shade(x0, x1, y0, y1, z):
    """A roof that the camera does not see."""
    me = bpy.data.meshes.new("shade")
    me.from_pydata([(x0, y0, z), (x1, y0, z), (x1, y1, z), (x0, y1, z)], [], [(0, 1, 2, 3)])
    o = bpy.data.objects.new("shade", me)
    bpy.context.scene.collection.objects.link(o)
    o.visible_camera = False


def world(stops, power):
    """Surroundings as a ramp from below (0) to above (1)."""
    w = bpy.data.worlds.new("room")
    n = Nodes("", w, "ShaderNodeOutputWorld")
    up = n("ShaderNodeSeparateXYZ", {0: n("ShaderNodeTexCoord").outputs["Generated"]}).outputs[2]
    ramp = n("ShaderNodeValToRGB", {0: n("ShaderNodeMapRange", {0: up, 1: -1, 2: 1}).outputs[0]})
    e = ramp.color_ramp.elements
    for i, (p, v) in enumerate(stops):
        q = e[i] if i < 2 else e.new(p)
        q.position, q.color = p, (v * .96, v, v * 1.06, 1)
    n.surface(n("ShaderNodeBackground", {0: ramp.outputs[0], 1: power}))
    bpy.context.scene.world = w


def camera(kind="ORTHO"):
    cam = bpy.data.objects.new("camera", bpy.data.cameras.new("camera"))
    cam.data.type = kind
    cam.data.clip_start, cam.data.clip_end = .05, 500
    cam.rotation_euler = (math.pi / 2, 0, 0)
    bpy.context.scene.collection.objects.link(cam)
    bpy.context.scene.camera = cam
    return cam


def front(hexa, w, h, pixels, samples, scale):
    """A flat thing facing the driver, lit through the windscreen and by the cabin."""
    settings(*pixels, samples, scale)
    cam = camera()
    cam.location, cam.data.ortho_scale = (0, -30, 0), max(w, h)
    c = mix((1, 1, 1), rgb(hexa), .8)
    panel((-3.5, -11, 9.5), (0, 0, 0), (9, 7), 1500)                     # soft main light, above the driver's shoulder
    panel((0, 5, 9), (0, 0, .5), (14, 5), 1300)                         # the windscreen: bright upper edges
    panel((9.5, -5, -1), (0, 0, 0), (2.5, 8), 260, c)
    panel((-9.5, -4, -2), (0, 0, 0), (2.5, 8), 260, c)
    panel((2, -14, -4), (0, 0, 0), (16, 1.2), 240)                      # long glint on metal and lacquer
    world([(0, .05), (.38, .06), (.5, .30), (.56, .55), (.7, .25), (1, .12)], .5)


PASSES = dict(Image=None, Normal="normal", Emit="emit", DiffCol="diffuse_color")


def shoot(size=None, bloom=0.0):
    """Renders linear light, takes out the grain, applies the tone curve. Returns a picture with opacity, reduced to a size."""
    sc, t0 = bpy.context.scene, time.time()
    sc.use_nodes = True
    t = sc.node_tree
    t.nodes.clear()
    src, files = t.nodes.new("CompositorNodeRLayers"), t.nodes.new("CompositorNodeOutputFile")
    files.format.file_format, files.format.color_depth = "OPEN_EXR", "32"
    files.file_slots.clear()
    for n, flag in PASSES.items():
        if flag:
            setattr(sc.view_layers[0], "use_pass_" + flag, True)
        files.file_slots.new(n)
        t.links.new(src.outputs[n], files.inputs[n])
    files.base_path = os.path.join(bpy.app.tempdir, "passes")
    sc.cycles.samples //= 2
    halves = []
    for seed in (0, 1):
        sc.cycles.seed = seed
        bpy.ops.render.render()
        p = {f[:-8]: load(os.path.join(files.base_path, f)) for f in os.listdir(files.base_path)}
        p["Image"][..., :3] -= p["Emit"][..., :3]                         # lamps have no grain
        halves.append(p["Image"])
    shutil.rmtree(files.base_path)
    t1 = time.time()
    a = clean(halves, p["Normal"][..., :3], p["DiffCol"][..., :3])
    a[..., :3] += p["Emit"][..., :3]
    if bloom:                                       # a soft halo round lights, on what lies there; clear glass stays clear
        k = sc.render.resolution_percentage / 100
        halo = sum(blur(np.minimum(p["Emit"][..., :3], 4), round(r * k)) * w for r, w in ((2, .5), (6, .3), (18, .2)))
        a[..., :3] += bloom * halo * a[..., 3:]
    im = bpy.data.images.new("light", a.shape[1], a.shape[0], alpha=True, float_buffer=True)
    im.alpha_mode = "PREMUL"
    im.pixels.foreach_set(np.ascontiguousarray(a, np.float32).ravel())
    path = os.path.join(bpy.app.tempdir, "shot.png")
    im.save_render(path, scene=sc)
    bpy.data.images.remove(im)
    out = Image.open(path).convert("RGBA")
    print(f"{t1 - t0:.0f} s light, {time.time() - t1:.0f} s grain", flush=True)
    return out.convert("RGBa").resize(size, Image.LANCZOS).convert("RGBA") if size else out


def save(im, name, quality=90):
    os.makedirs(FOLDER, exist_ok=True)
    im.save(os.path.join(FOLDER, name + ".webp"), quality=quality, alpha_quality=95, method=6)


def spread(a, r=3):
    """Mean over a square."""
    for ax in (0, 1):
        p = np.pad(a, [(r + 1, r) if k == ax else (0, 0) for k in (0, 1)], mode="edge").cumsum(ax, dtype=np.float64)
        n = a.shape[ax]
        a = ((p.take(range(2 * r + 1, 2 * r + 1 + n), ax) - p.take(range(n), ax)) / (2 * r + 1)).astype(np.float32)
    return a


def blur(a, r):
    for _ in range(3):
        a = np.stack([spread(a[..., i], max(r, 1)) for i in range(3)], -1)
    return a


def load(path):
    im = bpy.data.images.load(path)
    im.colorspace_settings.name = "Raw"
    a = np.empty(im.size[0] * im.size[1] * 4, np.float32)
    im.pixels.foreach_get(a)
    a = a.reshape(im.size[1], im.size[0], 4)
    bpy.data.images.remove(im)
    return a
