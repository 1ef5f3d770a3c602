"""Lights, camera and rendering."""
import math
import os
import shutil
import tempfile

import bpy
import numpy as np
from mathutils import Vector

from .maths import lerp
from .picture import load
from grain import THREADS, clean          # from ../../cars, see __init__.py


def area(name, loc, target, size, power, color=(1, 1, 1), shape=None):
    l = bpy.data.lights.new(name, "AREA")
    l.energy, l.color, l.shape = power, color, shape or "RECTANGLE"
    l.size, l.size_y = size if isinstance(size, tuple) else (size, size)
    o = bpy.data.objects.new(name, l)
    o.location = loc
    o.rotation_euler = (Vector(target) - Vector(loc)).to_track_quat("-Z", "Y").to_euler()
    bpy.context.scene.collection.objects.link(o)
    return o


def studio(rim, key=(1.0, 0.93, 0.84), width=3.35, top=1.74, size=(760, 1000)):
    """Key, fill and two rims in the driver's colour; long lens from a little below."""
    s = bpy.context.scene
    cam = bpy.data.cameras.new("cam")
    co = bpy.data.objects.new("cam", cam)
    s.collection.objects.link(co)
    s.camera = co
    height = width * size[1] / size[0]
    cz = top - height / 2
    dist = 12.5
    cam.sensor_fit, cam.sensor_width = "HORIZONTAL", 36
    cam.lens = 36 * dist / width
    co.location = (0, -dist, cz - 0.9)
    co.rotation_euler = (math.radians(90), 0, 0)
    cam.shift_y = 0.9 / width                # looks up without converging lines
    rim = np.array(rim)
    soft = tuple(lerp(rim / rim.max(), 1, 0.25))
    area("key", (-3.2, -5.0, 3.6), (0, 0, 0), 2.4, 1150, key, "DISK")
    area("fill", (4.5, -5.0, -0.5), (0, 0, -0.3), 4.0, 240, tuple(lerp(rim / rim.max(), 1, 0.75))).visible_glossy = False
    area("rimR", (3.6, 2.6, 1.2), (0, 0, -0.2), (1.6, 4.0), 1200, soft)
    area("rimL", (-3.8, 2.8, 0.6), (0, 0, -0.3), (1.4, 4.0), 950, soft)
    area("top", (0, 2.4, 4.6), (0, 0, 0), 2.0, 330, (1, 1, 1))
    w = bpy.data.worlds.new("w")
    s.world = w
    w.use_nodes = True
    t = w.node_tree
    t.nodes["Background"].inputs[0].default_value = (0.035, 0.034, 0.045, 1)
    # only reflections see this striped studio; it gives gold and lenses their form
    co, sep, ramp, bg, lp, mix = (t.nodes.new(x) for x in ("ShaderNodeTexCoord", "ShaderNodeSeparateXYZ",
                                  "ShaderNodeValToRGB", "ShaderNodeBackground", "ShaderNodeLightPath", "ShaderNodeMixShader"))
    r = ramp.color_ramp
    for p, v in ((0.0, 0.02), (0.36, 0.10), (0.47, 0.55), (0.52, 0.05), (0.62, 0.10), (0.74, 1.0), (0.86, 0.9), (1.0, 0.1)):
        e = r.elements.new(p)
        e.color = (v, v * 0.95, v * 0.9, 1)
    r.elements.remove(r.elements[0])
    m = t.nodes.new("ShaderNodeMath")
    m.operation, m.inputs[1].default_value, m.inputs[2].default_value = "MULTIPLY_ADD", 0.5, 0.5
    link = t.links.new
    link(co.outputs["Generated"], sep.inputs[0])
    link(sep.outputs["Z"], m.inputs[0])
    link(m.outputs[0], ramp.inputs[0])
    link(ramp.outputs[0], bg.inputs[0])
    link(lp.outputs["Is Glossy Ray"], mix.inputs[0])
    link(t.nodes["Background"].outputs[0], mix.inputs[1])
    link(bg.outputs[0], mix.inputs[2])
    link(mix.outputs[0], t.nodes["World Output"].inputs[0])
    s.render.resolution_x, s.render.resolution_y = size


def reset():
    bpy.ops.wm.read_factory_settings(use_empty=True)


def render(path, samples=96, percent=100, animation=False, clamp=12):
    """Render the cat alone (transparent, linear) to an OpenEXR file, or all frames to one each."""
    s = bpy.context.scene
    s.render.engine = "CYCLES"
    c = s.cycles
    c.samples, c.use_adaptive_sampling, c.use_denoising = samples, True, False
    c.adaptive_threshold = 0.015
    c.max_bounces, c.diffuse_bounces, c.glossy_bounces, c.transmission_bounces = 6, 2, 3, 4
    c.transparent_max_bounces = 8
    c.sample_clamp_direct, c.sample_clamp_indirect = clamp, 2.0
    c.caustics_reflective = c.caustics_refractive = False
    s.cycles_curves.shape = "RIBBONS"
    s.render.film_transparent = True
    s.render.threads_mode, s.render.threads = "FIXED", THREADS
    s.render.resolution_percentage = percent
    s.render.image_settings.file_format = "OPEN_EXR"
    s.render.image_settings.color_mode = "RGBA"
    s.render.image_settings.color_depth = "16"
    s.render.filepath = path
    bpy.ops.render.render(animation=animation, write_still=not animation)


def one_lamp_each_frame():
    """Give all that glows the first frame, and each lamp one of its own; then all of it once more. Returns the number of frames of one round.

    Light adds up, so the sum of a round is the picture; but none of its frames has the grain that comes from
    choosing a lamp for each ray."""
    s = bpy.context.scene
    lamps = [o.data for o in s.objects if o.type == "LIGHT"]
    trees = [m.node_tree for m in (s.world, *bpy.data.materials) if m and m.use_nodes]
    glows = [n.inputs[k] for t in trees for n in t.nodes for k in ("Emission Strength", "Strength")
             if k in n.inputs and (k != "Strength" or n.type in ("BACKGROUND", "EMISSION"))]
    once = len(lamps) + 1
    for owner, key, own in [(g, "default_value", 0) for g in glows] + [(l, "energy", 1 + i) for i, l in enumerate(lamps)]:
        power = getattr(owner, key)
        for frame in range(2 * once):
            setattr(owner, key, power if frame % once == own else 0)
            owner.keyframe_insert(key, frame=frame + 1)
    s.frame_start, s.frame_end = 1, 2 * once
    return once


def shoot(samples, percent=100, clamp=12, reach=5):
    """Render with so many samples for each lamp; returns linear light with opacity, without grain."""
    s = bpy.context.scene
    layer = s.view_layers[0]
    layer.use_pass_diffuse_color = layer.use_pass_normal = True
    s.use_nodes = True
    t = s.node_tree
    t.nodes.clear()
    folder = tempfile.mkdtemp()
    picture, files = t.nodes.new("CompositorNodeRLayers"), t.nodes.new("CompositorNodeOutputFile")
    files.format.file_format, files.format.color_depth, files.base_path = "OPEN_EXR", "16", folder
    files.file_slots.clear()
    names = "Image", "DiffCol", "Normal"
    for n in names:
        files.file_slots.new(n)
        t.links.new(picture.outputs[n], files.inputs[n])
    once = one_lamp_each_frame()
    s.render.use_persistent_data = s.cycles.use_animated_seed = True
    render(os.path.join(folder, "all"), max(1, samples // 2), percent, True, clamp)

    def total(name, frames):
        return sum(load(os.path.join(folder, f"{name}{i + 1:04}.exr")) for i in frames)
    halves = [total("Image", range(i, i + once)) for i in (0, once)]
    for half in halves:
        half[..., 3] /= once
    color, normal = (total(n, range(2 * once))[..., :3] / (2 * once) for n in ("DiffCol", "Normal"))
    shutil.rmtree(folder)
    return clean(halves, normal, color, reach, brightest=30.0)
