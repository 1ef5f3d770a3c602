"""Surface and fur shaders."""
import bpy

GOLD = (1.0, 0.68, 0.27)


def material(name, color=(0.8, 0.8, 0.8), rough=0.5, metal=0.0, tint=False, glow=None, glow_power=1.0, bump=None, **more):
    """Principled material. tint: colour comes from the mesh; bump: (scale, strength) of fine noise."""
    m = bpy.data.materials.new(name)
    m.use_nodes = True
    t = m.node_tree
    b = t.nodes["Principled BSDF"]
    b.inputs["Base Color"].default_value = (*color, 1)
    b.inputs["Roughness"].default_value = rough
    b.inputs["Metallic"].default_value = metal
    for k, v in more.items():
        b.inputs[k.replace("_", " ")].default_value = v
    if glow is not None:
        b.inputs["Emission"].default_value = (*glow, 1)
        b.inputs["Emission Strength"].default_value = glow_power
    if tint:
        a = t.nodes.new("ShaderNodeAttribute")
        a.attribute_name = "tint"
        t.links.new(a.outputs["Color"], b.inputs["Base Color"])
    if bump:
        scale, strength = bump
        co, n = t.nodes.new("ShaderNodeTexCoord"), t.nodes.new("ShaderNodeTexNoise")
        n.inputs["Scale"].default_value = scale
        n.inputs["Detail"].default_value = 3
        u = t.nodes.new("ShaderNodeBump")
        u.inputs["Strength"].default_value = strength
        u.inputs["Distance"].default_value = 0.01
        t.links.new(co.outputs["Object"], n.inputs["Vector"])
        t.links.new(n.outputs["Fac"], u.inputs["Height"])
        t.links.new(u.outputs["Normal"], b.inputs["Normal"])
    return m


def fur_material(name="fur", soft=0.82, sheen=0.10, white=0.2):
    """Strand shader: diffuse lit by the normal of the skin below (clean, soft
    form) mixed with a hair highlight. Much less noise than a physical hair model."""
    m = bpy.data.materials.new(name)
    m.use_nodes = True
    t = m.node_tree
    t.nodes.clear()
    new, link = t.nodes.new, t.links.new
    tint, rn = new("ShaderNodeAttribute"), new("ShaderNodeAttribute")
    tint.attribute_name, rn.attribute_name = "tint", "rootn"
    geo, tr, mix = new("ShaderNodeNewGeometry"), new("ShaderNodeVectorTransform"), new("ShaderNodeMixRGB")
    tr.vector_type, tr.convert_from, tr.convert_to = "NORMAL", "OBJECT", "WORLD"
    mix.inputs[0].default_value = soft
    link(rn.outputs["Vector"], tr.inputs[0])
    link(geo.outputs["Normal"], mix.inputs[1])
    link(tr.outputs[0], mix.inputs[2])
    dif, hair, add = new("ShaderNodeBsdfDiffuse"), new("ShaderNodeBsdfHair"), new("ShaderNodeMixShader")
    link(tint.outputs["Color"], dif.inputs["Color"])
    link(mix.outputs[0], dif.inputs["Normal"])
    hair.component = "Reflection"
    hair.inputs["RoughnessU"].default_value = 0.35
    hair.inputs["RoughnessV"].default_value = 0.6
    gain = new("ShaderNodeMixRGB")
    gain.inputs[0].default_value = white
    gain.inputs[2].default_value = (1, 1, 1, 1)
    link(tint.outputs["Color"], gain.inputs[1])
    link(gain.outputs[0], hair.inputs["Color"])
    add.inputs[0].default_value = sheen
    link(dif.outputs[0], add.inputs[1])
    link(hair.outputs[0], add.inputs[2])
    out = new("ShaderNodeOutputMaterial")
    link(add.outputs[0], out.inputs[0])
    return m
