"""Build one cat or car of the title scene and keep it as a .blend file.

    blender -b --factory-startup --python parts.py -- FOLDER cat-muzzo [quick]

Models take longer to build than to render, so the scene is composed from these files.
"""
import os
import sys

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path += [os.path.join(HERE, "..", "cats"), os.path.join(HERE, "..", "cars")]
import bpy                       # noqa: E402

# Arms in the body's own space: shoulder, elbow, wrist; left and right of the picture.
HIP_L = [(-0.97, 0.24, -1.68), (-1.62, 0.30, -2.30), (-0.98, -0.12, -2.82)]
HIP_R = [(0.97, 0.24, -1.68), (1.62, 0.30, -2.30), (0.98, -0.12, -2.82)]
ROOF_L = [(-0.97, 0.24, -1.68), (-1.50, -0.10, -2.45), (-1.25, -1.05, -2.62)]
ROOF_R = [(0.97, 0.24, -1.68), (1.50, -0.10, -2.45), (1.25, -1.05, -2.62)]
FOLD_L = [(-0.97, 0.20, -1.68), (-1.38, -0.34, -2.42), (-0.30, -0.98, -2.28)]
FOLD_R = [(0.97, 0.20, -1.68), (1.38, -0.30, -2.48), (0.36, -0.86, -2.50)]
POINT_L = [(-0.97, 0.24, -1.68), (-1.42, -0.35, -2.30), (-0.92, -1.25, -1.75)]
POSES = dict(muzzo=(FOLD_L, FOLD_R), whale=(HIP_L, ROOF_R), mev=(POINT_L, HIP_R), luna=(HIP_L, ROOF_R), paws=(HIP_L, HIP_R), ronin=(FOLD_L, FOLD_R))
TURNS = dict(muzzo=dict(turn=(-2, 4, 4), stance=(0, 0, 0)), whale=dict(turn=(-4, -4, 12), stance=(0, 2, 14)),
             mev=dict(turn=(-2, 4, 14), stance=(0, -2, 10)), luna=dict(turn=(-2, -6, 10), stance=(0, 3, 12)),
             paws=dict(turn=(-4, 6, -10), stance=(0, -3, -12)), ronin=dict(turn=(0, 4, -12), stance=(0, -2, -14)))


def cat(name, quick):
    import catlib
    from wardrobe import CAST
    catlib.DETAIL = 1.8 if quick else 1.2
    joints = dict(catlib.STAND, arms=list(POSES[name]))
    catlib.Cat(CAST[name], hair=260_000, joints=joints, **TURNS[name])


def car(name, quick):
    import cabin
    from car import Car
    from models import CARS
    cabin.driver = lambda *_: None                # he stands outside
    Car(CARS[name], 0.02 if quick else 0.016).build(3)


def main(folder, what, *more):
    bpy.ops.wm.read_factory_settings(use_empty=True)
    kind, name = what.split("-")
    (cat if kind == "cat" else car)(name, "quick" in more)
    bpy.data.libraries.write(os.path.join(folder, what + ".blend"), set(bpy.context.scene.collection.objects), compress=False)
    print(what, "kept", flush=True)
    sys.stdout.flush()
    os._exit(0)                                   # Blender 3.4 stumbles over its own clean-up after worker processes


main(*sys.argv[sys.argv.index("--") + 1:])
