"""The word mark as polished relief letters, alone on transparency.

    blender -b --factory-startup --python logo.py -- OUT.exr [width] [samples]
"""
import math
import os
import re
import sys

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path += [HERE, os.path.join(HERE, "..", "cats")]
import bpy                                                  # noqa: E402
from mathutils import Matrix                                # noqa: E402
import catlib as cat                                        # noqa: E402
from catlib import area, material, rgb                      # noqa: E402

SOURCE = os.path.join(HERE, "..", "..", "public", "assets", "ui", "logo.svg")
BOX = (-52, -54, 536, 192)                                  # left, top, right, bottom in the drawing's units


def outlines(svg):
    """Polygons of the drawing: (colour, [[(x, y), ...], ...]) per path."""
    stack, out = [(Matrix(), None)], []
    for tag in re.findall(r"<[^>]+>", svg):
        if tag.startswith("</g"):
            stack.pop()
            continue
        m, color = stack[-1]
        f = re.search(r'fill="(#\w+)"', tag)
        color = f.group(1) if f else color
        for op, args in re.findall(r"(skewX|translate|scale)\(([^)]*)\)", tag):
            a = [float(v) for v in args.split()]
            if op == "skewX":
                step = Matrix(((1, math.tan(math.radians(a[0])), 0, 0), (0, 1, 0, 0), (0, 0, 1, 0), (0, 0, 0, 1)))
            elif op == "translate":
                step = Matrix.Translation((a[0], a[1], 0))
            else:
                step = Matrix.Diagonal((a[0], a[0], 1, 1))
            m = m @ step
        if tag.startswith("<g"):
            stack.append((m, color))
        elif tag.startswith("<path"):
            out.append((color, [[m @ cat.Vector((*p, 0)) for p in ring] for ring in rings(re.search(r' d="([^"]+)"', tag).group(1))]))
    return out


def rings(d):
    """Closed polygons of a path made of M, L, H, V, C and Z."""
    out, pen = [], (0, 0)
    for op, args in re.findall(r"([MLHVCZ])([^MLHVCZ]*)", d):
        a = [float(v) for v in re.findall(r"-?[\d.]+", args)]
        if op == "M":
            out.append([])
        if op in "ML":
            pts = list(zip(a[::2], a[1::2]))
        elif op == "H":
            pts = [(v, pen[1]) for v in a]
        elif op == "V":
            pts = [(pen[0], v) for v in a]
        elif op == "C":
            pts = []
            for i in range(0, len(a), 6):
                p = [pts[-1] if pts else pen] + list(zip(a[i:i + 6:2], a[i + 1:i + 6:2]))
                for k in range(1, 9):
                    t = k / 8
                    w = ((1 - t) ** 3, 3 * t * (1 - t) ** 2, 3 * t * t * (1 - t), t ** 3)
                    pts.append(tuple(sum(wi * q[j] for wi, q in zip(w, p)) for j in (0, 1)))
        else:
            pts = []
        out[-1] += pts
        pen = out[-1][-1]
    return out


def relief(polygons, mat, depth, lift=0.0, bevel=1.3, grow=0.0):
    cu = bpy.data.curves.new("letter", "CURVE")
    cu.dimensions, cu.fill_mode = "2D", "BOTH"
    cu.extrude, cu.bevel_depth, cu.bevel_resolution, cu.offset = depth, bevel, 3, grow - bevel
    for ring in polygons:
        s = cu.splines.new("POLY")
        s.points.add(len(ring) - 1)
        s.use_cyclic_u = True
        for p, q in zip(s.points, ring):
            p.co = (q.x, -q.y, 0, 1)
    cu.materials.append(mat)
    o = bpy.data.objects.new("letter", cu)
    o.location.z = lift
    bpy.context.scene.collection.objects.link(o)


def main(out, width="1600", samples="64"):
    cat.reset()
    s = bpy.context.scene
    face = material("face", (0.95, 0.96, 1.0), 0.25, glow=(1.0, 0.97, 0.93), glow_power=0.55, Clearcoat=1.0)
    lacquer = material("lacquer", (0.006, 0.006, 0.012), 0.12, Clearcoat=1.0)
    amber = material("amber", rgb("#FFC53D") * 0.4, 0.3, glow=rgb("#FFB020"), glow_power=4.5)
    for color, polygons in outlines(open(SOURCE).read()):
        eye = color == "#FFC53D"
        if eye:
            relief(polygons, lacquer, 1.0, 17.7, 0.4, 2.6)
            relief(polygons, amber, 1.0, 19.2, 0.4)
        else:                                               # bright letters on a thick black body
            relief(polygons, face, 3.0, 14.0)
            relief(polygons, lacquer, 12.0, 0.0, 1.6, 6.5)
    l, t, r, b = BOX
    cam = bpy.data.cameras.new("cam")
    o = bpy.data.objects.new("cam", cam)
    s.collection.objects.link(o)
    s.camera = o
    cam.lens, cam.clip_end = 36 * 1400 / (r - l), 5000
    cam.sensor_fit = "HORIZONTAL"
    o.location = ((l + r) / 2, -(t + b) / 2 - 160, 1400)
    cam.shift_y = 160 / (r - l)
    mid = ((l + r) / 2, -(t + b) / 2, 0)
    area("key", (mid[0] - 240, mid[1] + 420, 620), mid, (700, 160), 1.5e7, (1, 0.97, 0.93))
    area("low", (mid[0] + 100, mid[1] - 520, 300), mid, (900, 120), 0.5e7, (1, 0.50, 0.22))
    area("side", (mid[0] + 620, mid[1] + 60, 200), mid, (120, 500), 0.4e7, (0.45, 0.6, 1))
    w = bpy.data.worlds.new("w")
    s.world = w
    w.use_nodes = True
    w.node_tree.nodes["Background"].inputs[0].default_value = (0.16, 0.15, 0.26, 1)
    s.render.resolution_x, s.render.resolution_y = int(width), round(int(width) * (b - t) / (r - l))
    cat.render(out, int(samples))


main(*sys.argv[sys.argv.index("--") + 1:])
