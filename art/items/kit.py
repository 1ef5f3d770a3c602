"""Solids, materials, light and camera for small things that are looked at from close by and seen from far away."""
import math

import bmesh
import bpy
from mathutils import Matrix, Vector


def rgb(text):
    """Linear light of a colour written "#RRGGBB"."""
    return tuple(((v + 0.055) / 1.055) ** 2.4 if v > 0.04045 else v / 12.92
                 for v in (int(text[i:i + 2], 16) / 255 for i in (1, 3, 5)))


def material(color, metal=0.0, rough=0.35, glow=0.0, coat=0.0):
    m = bpy.data.materials.new(color)
    m.use_nodes = True
    b = m.node_tree.nodes["Principled BSDF"].inputs
    b["Base Color"].default_value = (*rgb(color), 1)
    b["Metallic"].default_value = metal
    b["Roughness"].default_value = rough
    b["Clearcoat"].default_value = coat
    b["Emission"].default_value = (*rgb(color), 1)
    b["Emission Strength"].default_value = glow
    return m


def film(color, middle=0.05, rim=1.0, power=2.2, glow=2.0):
    """A bubble: clear where one looks straight through it, bright at its rim."""
    m = bpy.data.materials.new("film")
    m.use_nodes = True
    t = m.node_tree
    n = t.nodes
    n.clear()
    facing = n.new("ShaderNodeLayerWeight")
    curve = n.new("ShaderNodeMath")
    curve.operation = "POWER"
    curve.inputs[1].default_value = power
    reach = n.new("ShaderNodeMapRange")
    reach.inputs[3].default_value, reach.inputs[4].default_value = middle, rim
    light, clear, both, out = (n.new("ShaderNode" + k) for k in ("Emission", "BsdfTransparent", "MixShader", "OutputMaterial"))
    light.inputs[0].default_value = (*rgb(color), 1)
    light.inputs[1].default_value = glow
    for a, b in ((facing.outputs["Facing"], curve.inputs[0]), (curve.outputs[0], reach.inputs[0]), (reach.outputs[0], both.inputs[0]),
                 (clear.outputs[0], both.inputs[1]), (light.outputs[0], both.inputs[2]), (both.outputs[0], out.inputs[0])):
        t.links.new(a, b)
    return m


def thing(mesh, mat, bevel=0.0, smooth=True, parts=3):
    o = bpy.data.objects.new("part", mesh)
    bpy.context.scene.collection.objects.link(o)
    mesh.materials.append(mat)
    mesh.polygons.foreach_set("use_smooth", [smooth] * len(mesh.polygons))
    mesh.use_auto_smooth = True
    mesh.auto_smooth_angle = math.radians(38)
    if bevel:
        b = o.modifiers.new("bevel", "BEVEL")
        b.width, b.segments, b.limit_method, b.harden_normals = bevel, parts, "ANGLE", True
    return o


def finish(bm):
    me = bpy.data.meshes.new("part")
    bmesh.ops.recalc_face_normals(bm, faces=bm.faces)
    bm.to_mesh(me)
    bm.free()
    return me


def lathe(profile, mat, axis="Z", steps=72, bevel=0.0):
    """Turns the line through (radius, height) about an axis."""
    bm = bmesh.new()
    verts = [bm.verts.new((r, 0, h)) for r, h in profile]
    edges = [bm.edges.new(p) for p in zip(verts, verts[1:])]
    bmesh.ops.spin(bm, geom=verts + edges, cent=(0, 0, 0), axis=(0, 0, 1), angle=2 * math.pi, steps=steps)
    bmesh.ops.remove_doubles(bm, verts=bm.verts, dist=1e-5)
    if axis == "X":
        bmesh.ops.rotate(bm, verts=bm.verts, matrix=Matrix.Rotation(math.pi / 2, 3, "Y"))
    return thing(finish(bm), mat, bevel)


def slab(outline, depth, mat, bevel=0.03, at=(0, 0, 0), parts=3):
    """Cuts the outline in x and z out of a plate that is `depth` thick in y."""
    bm = bmesh.new()
    face = bm.faces.new([bm.verts.new((x, -depth / 2, z)) for x, z in outline])
    new = bmesh.ops.extrude_face_region(bm, geom=[face])["geom"]
    bmesh.ops.translate(bm, verts=[v for v in new if isinstance(v, bmesh.types.BMVert)], vec=(0, depth, 0))
    bmesh.ops.translate(bm, verts=bm.verts, vec=at)
    return thing(finish(bm), mat, bevel, parts=parts)


def loft(rings, mat):
    """A skin over closed rings of equally many points, open at both ends."""
    bm = bmesh.new()
    loops = [[bm.verts.new(p) for p in points] for points in rings]
    for low, high in zip(loops, loops[1:]):
        for i in range(len(low)):
            bm.faces.new((low[i - 1], low[i], high[i], high[i - 1]))
    o = thing(finish(bm), mat)
    o.modifiers.new("thick", "SOLIDIFY").thickness = 0.07
    return o


def ball(radius, mat, at=(0, 0, 0), scale=(1, 1, 1), detail=5):
    bm = bmesh.new()
    bmesh.ops.create_icosphere(bm, subdivisions=detail, radius=radius)
    bmesh.ops.scale(bm, verts=bm.verts, vec=scale)
    bmesh.ops.translate(bm, verts=bm.verts, vec=at)
    return thing(finish(bm), mat)


def tube(points, radius, mat, closed=False):
    """A round bar along a line of points."""
    c = bpy.data.curves.new("tube", "CURVE")
    c.dimensions, c.bevel_depth, c.bevel_resolution, c.use_fill_caps = "3D", radius, 5, True
    s = c.splines.new("POLY")
    s.points.add(len(points) - 1)
    for p, q in zip(s.points, points):
        p.co = (*q, 1)
    s.use_cyclic_u = closed
    c.materials.append(mat)
    o = bpy.data.objects.new("tube", c)
    bpy.context.scene.collection.objects.link(o)
    return o


def ring(radius, height, thick, mat, squash=1.0, steps=64):
    turn = [2 * math.pi * i / steps for i in range(steps)]
    return tube([(radius * math.cos(a), radius * squash * math.sin(a), height) for a in turn], thick, mat, True)


def group(parts, turn=None):
    """One handle for many parts."""
    root = bpy.data.objects.new("group", None)
    bpy.context.scene.collection.objects.link(root)
    for o in parts:
        o.parent = root
    if turn:
        root.rotation_euler = turn
    return root


def studio(size, samples, threads, rim="#FFFFFF"):
    """Light that stays with the screen: a key from the upper left, a hard rim from behind on both sides, a soft fill."""
    bpy.ops.wm.read_factory_settings(use_empty=True)
    sc = bpy.context.scene
    sc.render.engine = "CYCLES"
    sc.cycles.samples, sc.cycles.use_denoising, sc.cycles.use_adaptive_sampling = samples, False, False
    sc.cycles.max_bounces, sc.cycles.transparent_max_bounces, sc.cycles.sample_clamp_indirect = 5, 16, 3
    sc.render.threads_mode, sc.render.threads = "FIXED", threads
    sc.render.film_transparent = True
    sc.render.resolution_x = sc.render.resolution_y = size
    sc.render.image_settings.color_mode = "RGBA"
    sc.view_settings.view_transform = "Standard"
    sc.render.use_persistent_data = True
    w = sc.world = bpy.data.worlds.new("room")
    w.use_nodes = True
    w.node_tree.nodes["Background"].inputs[0].default_value = (0.55, 0.6, 0.75, 1)
    w.node_tree.nodes["Background"].inputs[1].default_value = 0.55
    cam = sc.camera = bpy.data.objects.new("camera", bpy.data.cameras.new("camera"))
    sc.collection.objects.link(cam)
    cam.data.type = "ORTHO"
    lamps = ((-4, -4, 6, 430, 3.5, "#FFF4E4"), (-5, 4.5, 3, 380, 1.6, rim), (5, 4.5, 3.5, 460, 1.6, rim), (5, -5, 1, 130, 4.0, "#DCE6FF"))
    for x, y, z, power, wide, color in lamps:
        li = bpy.data.lights.new("lamp", "AREA")
        li.energy, li.size, li.color = power, wide, rgb(color)
        o = bpy.data.objects.new("lamp", li)
        o.location = (x, y, z)
        o.rotation_euler = (-Vector((x, y, z))).to_track_quat("-Z", "Y").to_euler()
        o.parent = cam_rig(sc)
        sc.collection.objects.link(o)
    cam.parent = cam_rig(sc)
    return cam


def cam_rig(sc):
    """Camera and lamps hang on one turntable."""
    rig = sc.objects.get("rig")
    if not rig:
        rig = bpy.data.objects.new("rig", None)
        sc.collection.objects.link(rig)
    return rig


def aim(cam, elevation, wide, middle=0.5):
    """Looks north and down by `elevation` degrees at a frame `wide` metres across; the origin lies `middle` of its width from the top."""
    e = math.radians(elevation)
    cam.location = (0, -20 * math.cos(e), 20 * math.sin(e))
    cam.rotation_euler = (math.pi / 2 - e, 0, 0)
    cam.data.ortho_scale = wide
    cam.data.shift_y = middle - 0.5


def render(path):
    sc = bpy.context.scene
    sc.render.filepath = path
    bpy.ops.render.render(write_still=True)
