"""Build one cat or car of the title scene and keep it as a .blend file.

    blender -b --factory-startup --python parts.py -- FOLDER cat-muzzo [quick]

Models take longer to build than to render, so the scene is composed from these files.
"""
import os
import sys

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path += [os.path.join(HERE, "..", "cats"), os.path.join(HERE, "..", "cars")]
import bpy                       # noqa: E402

# Arms in the body's own space: shoulder, elbow, wrist. Both forearms lie on the roof, toes to the viewer.
LEAN = [[(s * 0.97, 0.24, -1.68), (s * 1.14, 0.06, -2.16), (s * 0.74, -0.80, -2.00)] for s in (-1, 1)]
TURNS = dict(muzzo=dict(turn=(-2, 4, 4), stance=(0, 0, 0)), whale=dict(turn=(-4, -4, 12), stance=(0, 2, 14)),
             mev=dict(turn=(-2, 4, 12), stance=(0, 0, 10)), luna=dict(turn=(-2, -6, 10), stance=(0, 0, 8)),
             paws=dict(turn=(-4, 6, -10), stance=(0, 0, -8)), ronin=dict(turn=(0, 4, -12), stance=(0, 0, -12), scarf_ends=False))


def cat(name, quick):
    import catlib
    from wardrobe import CAST
    catlib.meshes.DETAIL = 1.8 if quick else 1.2
    look = CAST[name]
    low = catlib.NECK_UP - look.get("neck_up", catlib.NECK_UP)          # a short neck has the roof nearer
    joints = dict(catlib.STAND, legs=[], arms=[[(x, y, z + low * (i > 0)) for i, (x, y, z) in enumerate(arm)] for arm in LEAN])
    catlib.Cat(look, hair=260_000, joints=joints, **TURNS[name])


def car(name, quick):
    import cabin
    from car import Car
    from models import CARS
    cabin.driver = lambda *_: None                # he stands outside
    Car(CARS[name], 0.02 if quick else 0.016).build()


def main(folder, what, *more):
    bpy.ops.wm.read_factory_settings(use_empty=True)
    kind, name = what.split("-")
    (cat if kind == "cat" else car)(name, "quick" in more)
    bpy.data.libraries.write(os.path.join(folder, what + ".blend"), set(bpy.context.scene.collection.objects), compress=False)
    print(what, "kept", flush=True)
    sys.stdout.flush()
    os._exit(0)                                   # Blender 3.4 stumbles over its own clean-up after worker processes


main(*sys.argv[sys.argv.index("--") + 1:])
