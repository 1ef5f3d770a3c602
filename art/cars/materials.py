"""Paint, glass, metal and lamps as Cycles materials."""
import math
import bpy

SHAPES = "front right", "rear right", "front left", "rear left"         # extra passes: where each wheel shows
TWILL = 95.0            # how fine the carbon is woven; coarse enough for the race's small pictures

def rgb(hexa):
    c = [int(hexa[i:i + 2], 16) / 255 for i in (1, 3, 5)]
    return tuple(v / 12.92 if v <= 0.04045 else ((v + 0.055) / 1.055) ** 2.4 for v in c)


def mix(a, b, t):
    return tuple(p + (q - p) * t for p, q in zip(a, b))


def gold(c):
    """Metal wants a deeper, warmer tone than the flat colour that it stands for."""
    return c[0] * 0.92, c[1] * 0.80, c[2] * 0.75


class Nodes:
    """Small helper that wires the shader nodes of a new material, or of a given world or lamp."""

    def __init__(self, name, owner=None, output="ShaderNodeOutputMaterial"):
        self.mat = owner or bpy.data.materials.new(name)
        self.mat.use_nodes = True
        self.t = self.mat.node_tree
        self.t.nodes.clear()
        self.out = self(output)

    def __call__(self, kind, inputs=None, **props):
        n = self.t.nodes.new(kind)
        for k, v in props.items():
            setattr(n, k, v)
        for k, v in (inputs or {}).items():
            s = n.inputs[k]
            if isinstance(v, bpy.types.NodeSocket):
                self.t.links.new(v, s)
            else:
                s.default_value = (*v, 1) if s.type == "RGBA" and len(v) == 3 else v
        return n

    def math(self, op, a, b=0.0, clamp=False):
        return self("ShaderNodeMath", {0: a, 1: b}, operation=op, use_clamp=clamp).outputs[0]

    def edge(self, attribute, width=0.006, offset=0.0):
        """1 where the mesh attribute is below `offset`, with a soft edge: crisp borders on any mesh."""
        a = self("ShaderNodeAttribute", attribute_name=attribute).outputs["Fac"]
        return self("ShaderNodeMapRange", {0: a, 1: offset + width, 2: offset - width, 3: 0.0, 4: 1.0}).outputs[0]

    def blend(self, fac, a, b):
        return self("ShaderNodeMixRGB", {0: fac, 1: a, 2: b}).outputs[0]

    def surface(self, shader):
        if isinstance(self.mat, bpy.types.Material):
            wheel = self("ShaderNodeObjectInfo").outputs["Object Index"]     # 1 to 4 on the wheels' parts
            for i, name in enumerate(SHAPES):
                value = self.math("COMPARE", wheel, i + 1)
                value.node.inputs[2].default_value = 0.5
                self("ShaderNodeOutputAOV", {"Value": value}, name=name)
        self.t.links.new(shader.outputs[0], self.out.inputs[0])
        return self.mat

    def principled(self, **k):
        return self("ShaderNodeBsdfPrincipled", {a.replace("_", " "): v for a, v in k.items()})


def coat(n, body, accent):
    """Clear-coated flake paint. Mesh attributes: deep (below the skin), seal (window rubber), accent, carbon."""
    co = n("ShaderNodeTexCoord").outputs["Object"]
    v = n("ShaderNodeTexVoronoi", {"Vector": co, "Scale": 70.0})
    spark = n("ShaderNodeMapRange", {0: v.outputs["Color"], 3: 0.96, 4: 1.04}).outputs[0]
    acc, carb = n.edge("accent"), n.edge("carbon")
    deep = n.math("MAXIMUM", n.edge("deep", 0.006, -0.014), n.edge("seal"))
    col = n("ShaderNodeMixRGB", {0: 1.0, 1: n.blend(acc, n.blend(carb, body, weave(n, co)), accent), 2: spark}, blend_type="MULTIPLY").outputs[0]
    col = n.blend(deep, col, (0.004, 0.004, 0.005))
    lacquer = n.math("SUBTRACT", 1.0, deep)

    def metal(c):                                   # dark paints stay deep, light ones shimmer
        return 0.55 * min(1.0, max(c) * 3)
    m = n("ShaderNodeMapRange", {0: acc, 3: metal(body), 4: metal(accent)}).outputs[0]
    m = n.math("MULTIPLY", m, lacquer)
    return n.principled(Base_Color=col, Metallic=m, Roughness=0.28, Specular=0.0, Clearcoat=lacquer, Clearcoat_Roughness=0.02)


def paint(name, body, accent):
    n = Nodes(name)
    return n.surface(coat(n, body, accent))


def weave(n, co):
    """Carbon twill, as a colour: woven on flanks and lids alike."""
    s = n("ShaderNodeSeparateXYZ", {0: co})
    a = n.math("ADD", n.math("ADD", s.outputs[0], s.outputs[1]), s.outputs[2])
    b = n.math("SUBTRACT", n.math("SUBTRACT", s.outputs[0], s.outputs[1]), s.outputs[2])
    q = n.math("MULTIPLY", n.math("SINE", n.math("MULTIPLY", a, TWILL)), n.math("SINE", n.math("MULTIPLY", b, TWILL)))
    return n.blend(n("ShaderNodeMapRange", {0: q, 1: -0.3, 2: 0.3}).outputs[0], (0.008, 0.008, 0.009), (0.026, 0.026, 0.03))


def simple(name, color, rough=0.4, metal=0.0, coat=0.0, glow=0.0, glow_color=None, specular=0.5, ribs=0.0):
    """Plain material. ribs: width of the light segments of a lamp."""
    n = Nodes(name)
    if ribs:
        y = n("ShaderNodeSeparateXYZ", {0: n("ShaderNodeTexCoord").outputs["Object"]}).outputs[1]
        wave = n.math("SINE", n.math("MULTIPLY", y, 2 * math.pi / ribs))
        glow = n("ShaderNodeMapRange", {0: wave, 1: -0.9, 2: 0.2, 3: 0.25 * glow, 4: glow}).outputs[0]
    n.mat.cycles.sample_as_light = False            # keep the light samples for the studio lights
    return n.surface(n.principled(Base_Color=color, Roughness=rough, Metallic=metal, Specular=specular, Clearcoat=coat, Clearcoat_Roughness=0.03,
                                  Emission=glow_color or color, Emission_Strength=glow))


def carbon(name="carbon"):
    n = Nodes(name)
    co = n("ShaderNodeTexCoord").outputs["Object"]
    return n.surface(n.principled(Base_Color=weave(n, co), Roughness=0.4, Specular=0.08, Clearcoat=0.4, Clearcoat_Roughness=0.05))


def glass(name, tint, body, accent):
    """Cabin shell: paint, and see-through tinted glass where the attribute `glass` is negative."""
    n = Nodes(name)
    light = n("ShaderNodeLightPath").outputs["Is Shadow Ray"]          # light enters freely, so the cabin stays readable
    see = n("ShaderNodeBsdfTransparent", {0: n.blend(light, mix((0.62, 0.62, 0.62), tint, 0.35), (0.95, 0.95, 0.95))})
    gloss = n("ShaderNodeBsdfGlossy", {"Color": (0.06, 0.06, 0.07), "Roughness": 0.015})
    pane = n("ShaderNodeMixShader", {0: n("ShaderNodeFresnel", {"IOR": 1.5}).outputs[0], 1: see.outputs[0], 2: gloss.outputs[0]})
    lining = n("ShaderNodeBsdfDiffuse", {0: (0.012, 0.012, 0.015)})
    inner = n("ShaderNodeMixShader", {0: light, 1: lining.outputs[0], 2: see.outputs[0]})
    back = n("ShaderNodeNewGeometry").outputs["Backfacing"]
    pane = n("ShaderNodeMixShader", {0: back, 1: pane.outputs[0], 2: inner.outputs[0]})
    return n.surface(n("ShaderNodeMixShader", {0: n.edge("glass"), 1: coat(n, body, accent).outputs[0], 2: pane.outputs[0]}))


def cover(name, tint=(0.94, 0.94, 0.94)):
    """Clear cap of a lamp: see-through, with its own reflections."""
    n = Nodes(name)
    see = n("ShaderNodeBsdfTransparent", {0: tint})
    gloss = n("ShaderNodeBsdfGlossy", {"Color": (0.55, 0.55, 0.55), "Roughness": 0.01})
    return n.surface(n("ShaderNodeMixShader", {0: n("ShaderNodeFresnel", {"IOR": 1.45}).outputs[0], 1: see.outputs[0], 2: gloss.outputs[0]}))


def lens(name, color, glow):
    """A projector lens: bright where one looks into it, dark glass towards its rim."""
    n = Nodes(name)
    facing = n("ShaderNodeLayerWeight", {0: 0.5}).outputs["Facing"]
    core = n("ShaderNodeMapRange", {0: facing, 1: 0.16, 2: 0.02, 3: 0.04 * glow, 4: glow}).outputs[0]
    n.mat.cycles.sample_as_light = False
    return n.surface(n.principled(Base_Color=(0.03, 0.035, 0.045), Roughness=0.03, Specular=0.9, Emission=color, Emission_Strength=core))


def dyed(name, color, marks, rough=0.75, glow=0.3):
    """A soft colour with marks: mesh attribute -> colour."""
    n = Nodes(name)
    for attribute, c in marks.items():
        color = n.blend(n.edge(attribute, 0.004), color, c)
    return n.surface(n.principled(Base_Color=color, Roughness=rough, Specular=0.2, Emission=color, Emission_Strength=glow))


def palette(s):
    """All materials of a car, by the names that its table uses."""
    c = {k: rgb(v) for k, v in s["look"].items()}
    body, accent = s.get("paint_color", s["look"]["body"]), rgb(s.get("accent", s["look"]["trim"]))
    cat = {k: rgb(v) for k, v in s["driver"].items() if k != "wears"}
    white = mix((0.85, 0.93, 1), c["neon"], 0.05)
    return {
        "paint": paint("paint", rgb(body), accent),
        "glass": glass("glass", c["glass"], rgb(s.get("roof_color", body)), accent),
        "carbon": carbon(),
        "trim": simple("trim", gold(c["trim"]), 0.2, 1.0) if s.get("metal_trim", True) else simple("trim", c["trim"], 0.25, 0.1, 1.0),
        "black": simple("black", (0.008, 0.008, 0.01), 0.25, 0, 1.0),
        "matt": simple("matt", (0.010, 0.010, 0.012), 0.5, specular=0.03),
        "satin": simple("satin", (0.012, 0.012, 0.014), 0.55, specular=0.12),
        "dark": simple("dark", (0.03, 0.03, 0.035), 0.6),
        "grille": simple("grille", (0.012, 0.012, 0.014), 0.45, 0.6),
        "steel": simple("steel", (0.45, 0.45, 0.47), 0.28, 1.0),
        "chrome": simple("chrome", (0.62, 0.63, 0.66), 0.09, 1.0),
        "neon": simple("neon", c["neon"], 0.3, 0, 1, 1.0),
        "lamp": simple("lamp", (1, 1, 1), 0.2, 0, 1, 2.4, white),
        "lens": lens("lens", white, 5.0),
        "cover": cover("cover"),
        "tail": simple("tail", rgb(s.get("tail", "#FF1A10")), 0.3, 0, 1, 2.2, ribs=0.045),
        "rubber": simple("rubber", (0.016, 0.016, 0.018), 0.62),
        "mark": simple("mark", (0.30, 0.30, 0.31), 0.6),
        "rim": simple("rim", gold(rgb(s.get("rim_color", s["look"]["trim"]))), 0.26, 0.9, 0.5, 0.04),
        "caliper": simple("caliper", rgb(s.get("caliper", s["look"]["neon"])), 0.3, 0.1, 1.0),
        "seat": dyed("seat", mix(c["trim"], (0.04, 0.04, 0.045), 0.88), {"piping": mix(c["trim"], (0.1, 0.1, 0.1), 0.4)}, 0.55, 0.5),
        "dash": simple("dash", (0.05, 0.05, 0.06), 0.6, 0, 0, 0.8),
        "fur": dyed("fur", cat["fur"], {"pale": cat["pale"], "pink": (0.55, 0.16, 0.17), "mouth": (0.02, 0.01, 0.01)}, glow=0.4),
        "suit": simple("suit", cat["suit"], 0.6, 0, 0, 0.7),
        "eye": dyed("eye", (0.75, 0.75, 0.72), {"iris": cat["eye"], "pupil": (0, 0, 0)}, 0.1, 0.9),
        "worn": simple("worn", cat.get("worn", (0.01, 0.01, 0.012)), 0.35, 0, 0.5, 0.5),
    }
