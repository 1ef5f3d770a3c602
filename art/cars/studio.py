"""Lights and camera, fixed to the screen, and the way from a rendered picture to a file."""
import math
import os
import shutil
import bpy
import numpy as np
from mathutils import Vector
from grain import THREADS, clean, reduce
from materials import SHAPES, Nodes, mix, rgb, simple
from measure import project

ELEVATION = 0.36        # classic pictures
EYE_LEVEL = 0.03        # the _b sets


def studio(look):
    """Lights and camera on one turntable: they circle the car, so the light stays fixed to the screen."""
    sc = bpy.context.scene
    rig = bpy.data.objects.new("rig", None)
    sc.collection.objects.link(rig)
    sc.world = sky()
    lights(rig, mix((1, 1, 1), rgb(look["rim"]), 1.0))
    me = bpy.data.meshes.new("road")                                     # seen only in reflections
    me.from_pydata([(-30, -30, 0), (30, -30, 0), (30, 30, 0), (-30, 30, 0)], [], [(0, 1, 2, 3)])
    me.materials.append(simple("road", (0.20, 0.20, 0.21), 0.8))
    road = bpy.data.objects.new("road", me)
    road.visible_camera = False
    sc.collection.objects.link(road)
    cam = bpy.data.objects.new("camera", bpy.data.cameras.new("camera"))
    cam.data.type = "ORTHO"
    sc.collection.objects.link(cam)
    sc.camera = cam
    cam.parent = rig
    settings(sc)
    return rig, cam


def settings(sc):
    r, c, v = sc.render, sc.cycles, sc.view_settings
    r.engine = "CYCLES"
    r.film_transparent = r.use_persistent_data = True
    r.threads_mode, r.threads = "FIXED", THREADS
    r.image_settings.color_mode = "RGBA"
    c.use_denoising = c.use_adaptive_sampling = False
    c.max_bounces, c.diffuse_bounces, c.glossy_bounces, c.transparent_max_bounces = 6, 2, 4, 12
    c.sample_clamp_indirect = 4
    c.caustics_reflective = c.caustics_refractive = False
    v.view_transform, v.look, v.exposure = "Filmic", "Very High Contrast", 0.65


def sky():
    """A dim room that is brightest at the horizon."""
    w = bpy.data.worlds.new("studio")
    n = Nodes("", w, "ShaderNodeOutputWorld")
    up = n("ShaderNodeSeparateXYZ", {0: n("ShaderNodeTexCoord").outputs["Generated"]}).outputs[2]
    ramp = n("ShaderNodeValToRGB", {0: n("ShaderNodeMapRange", {0: up, 1: -1, 2: 1}).outputs[0]})
    e = ramp.color_ramp.elements
    for i, (p, v) in enumerate([(0, .03), (.44, .05), (.495, .22), (.525, .55), (.62, .45), (.74, .20), (1, .16)]):
        q = e[i] if i < 2 else e.new(p)
        q.position, q.color = p, (v, v * 1.01, v * 1.06, 1)
    n.surface(n("ShaderNodeBackground", {0: ramp.outputs[0], 1: 0.55}))
    return w


def lights(rig, rim):
    def panel(loc, size, power, col=(1, 1, 1), mirror=True):
        li = bpy.data.lights.new("panel", "AREA")
        li.shape, li.size, li.size_y, li.energy, li.color = "RECTANGLE", *size, power * 1.95, col
        n = Nodes("", li, "ShaderNodeOutputLight")                       # bright middle, soft border: no hard reflections
        uv = n("ShaderNodeSeparateXYZ", {0: n("ShaderNodeNewGeometry").outputs["Parametric"]}).outputs
        fade = [n.math("MULTIPLY", n.math("MULTIPLY", u, n.math("SUBTRACT", 1, u)), 10, clamp=True) for u in uv[:2]]
        n.surface(n("ShaderNodeEmission", {1: n.math("MULTIPLY", *fade)}))
        o = bpy.data.objects.new("panel", li)
        bpy.context.scene.collection.objects.link(o)
        o.parent = rig
        o.visible_glossy = mirror
        o.location = loc
        o.rotation_euler = (Vector((0, 0, 0.7)) - Vector(loc)).to_track_quat("-Z", "Y").to_euler()
    panel((0.0, 4.5, 9.0), (11, 3.0), 1500)                              # key: from above, beyond the car
    panel((-7.5, -7.0, 5.5), (3.0, 6.0), 600, mirror=False)              # fill, left of the camera
    panel((8.0, -6.0, 3.0), (1.2, 5.0), 200, mirror=False)
    panel((0.0, -9.0, 6.5), (16, 1.6), 420)                              # long glint on shoulders and flanks
    panel((0.0, 13.0, 4.6), (18, 0.7), 260)                              # tubes: their mirror image runs over hood and roof
    panel((0.0, 12.0, 7.6), (16, 0.9), 260)
    panel((-8.0, 7.0, 2.6), (1.5, 5.0), 520, rim)
    panel((8.0, 7.5, 2.6), (1.5, 5.0), 620, rim)


def floor_on():
    """Show a dark, glossy floor: for posters and the garage."""
    o = bpy.data.objects["road"]
    o.visible_camera = True
    o.data.materials[0] = simple("floor", (0.012, 0.013, 0.016), 0.2, specular=0.22)
    bpy.context.scene.render.film_transparent = False


def aim(stage, points, heading, ppm, elevation, over=2, pad=2):
    """Go round the car and crop the picture to it. Returns the frame: size, column and row of the car's origin."""
    rig, cam = stage
    p = project(points, heading, elevation) * ppm
    lo, hi = np.floor(p.min(0)) - pad, np.ceil(p.max(0)) + pad
    w, h = (int(v) for v in hi - lo)
    r = bpy.context.scene.render
    r.resolution_x, r.resolution_y = w * over, h * over
    cam.data.ortho_scale = max(w, h) / ppm
    u, v = (float(c) for c in (lo + hi) / 2 / ppm)
    e = elevation
    cam.location = Vector((u, 0, 0)) + v * Vector((0, math.sin(e), math.cos(e))) - 40 * Vector((0, math.cos(e), -math.sin(e)))
    cam.rotation_euler = (math.pi / 2 - e, 0, 0)
    rig.rotation_euler = (0, 0, math.radians(heading - 90))
    return dict(w=w, h=h, x0=float(-lo[0]), y0=float(hi[1]))


def passes():
    """Write each picture as linear light, with passes for its smoothing and for the wheels' shapes."""
    sc = bpy.context.scene
    layer = sc.view_layers[0]
    layer.use_pass_normal = layer.use_pass_diffuse_color = True
    for n in SHAPES:
        aov = layer.aovs.add()
        aov.name, aov.type = n, "VALUE"
    sc.use_nodes = True
    t = sc.node_tree
    t.nodes.clear()
    picture, files = t.nodes.new("CompositorNodeRLayers"), t.nodes.new("CompositorNodeOutputFile")
    files.format.file_format, files.format.color_depth = "OPEN_EXR", "16"
    files.file_slots.clear()
    for n in ("Image", "Normal", "DiffCol", *SHAPES):
        files.file_slots.new(n)
        t.links.new(picture.outputs[n], files.inputs[n])
    return files


def render(path, samples, over, files):
    """Render larger, take the grain out, apply the tone curve, then reduce. Returns the picture and the wheels' shapes, bottom row first."""
    sc = bpy.context.scene
    sc.cycles.samples = samples // 2
    files.base_path = path + ".passes"
    halves = []
    for seed in (0, 1):
        sc.cycles.seed = seed
        bpy.ops.render.render()
        p = {f[:-8]: load(os.path.join(files.base_path, f)) for f in os.listdir(files.base_path)}
        halves.append(p["Image"])
    shutil.rmtree(files.base_path)
    a = clean(halves, p["Normal"][..., :3], p["DiffCol"][..., :3])
    im = bpy.data.images.new("light", a.shape[1], a.shape[0], alpha=True, float_buffer=True)
    im.alpha_mode = "PREMUL"
    im.pixels.foreach_set(np.ascontiguousarray(a, np.float32).ravel())
    im.save_render(path, scene=sc)                  # through the scene's tone curve
    bpy.data.images.remove(im)
    a = reduce(load(path), over)
    save(a, path)
    return a, {k: reduce(p[k], over) for k in SHAPES}


def load(path):
    im = bpy.data.images.load(path)
    im.colorspace_settings.name = "Raw"
    a = np.empty(im.size[0] * im.size[1] * 4, np.float32)
    im.pixels.foreach_get(a)
    a = a.reshape(im.size[1], im.size[0], 4)
    bpy.data.images.remove(im)
    return a


def save(a, path, quality=90):
    h, w, _ = a.shape
    im = bpy.data.images.new("out", w, h, alpha=True)
    im.colorspace_settings.name = "Raw"
    im.pixels.foreach_set(np.ascontiguousarray(a, np.float32).ravel())
    im.filepath_raw, im.file_format = path, "WEBP" if path.endswith("webp") else "PNG"
    im.save(**({"quality": quality} if path.endswith("webp") else {}))
    bpy.data.images.remove(im)
