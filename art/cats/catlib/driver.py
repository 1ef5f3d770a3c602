"""The whole cat."""
import math

import bpy
import numpy as np
from mathutils import Vector

from . import meshes
from .maths import rgb
from .meshes import empty
from .materials import fur_material
from .head import Head
from .features import add_eyes, add_laugh, add_nose, add_whiskers
from .body import Body, BUST, NECK_UP, shoes, tail
from .long_hair import hair
from .photo import reset, shoot, studio
from .picture import finish


class Cat:
    """One driver: cat.root carries cat.body and cat.head (move, turn or animate them)."""

    def __init__(self, look, hair=420_000, seed=1, joints=BUST, **change):
        """look: a row of wardrobe.CAST; change: any of its values, for this cat only;
        joints: BUST, STAND, DRIVE or your own."""
        self.k = look = {**look, **change}
        hair = int(hair / meshes.DETAIL ** 2)
        rng = np.random.default_rng(seed)
        self.root = empty("cat")
        self.body = empty("body", (0, 0, look.get("neck_up", NECK_UP)), self.root)
        self.head = empty("head", (0, 0, 0), self.root)
        rad = lambda v: [math.radians(a) for a in v]
        self.head.rotation_euler, self.body.rotation_euler = rad(look["turn"]), rad(look["stance"])
        bpy.context.view_layer.update()
        fur = fur_material(sheen=look.get("gloss", 0.10))
        self.face = Head(look)
        self.face.fur(self.face.skin_mesh(self.head), self.head, hair, rng, fur)
        add_eyes(look, self.head, self.head.matrix_world.inverted() @ Vector(look.get("gaze", (0, -12, -0.4))))
        add_nose(look, self.head)
        add_whiskers(self.head, rng)
        if look.get("laugh"):
            add_laugh(self.face, self.head)
        self.torso = Body(look, joints, look.get("build", 1.0))
        cover = look["outfit"](self.torso, look, self.body, rng)
        self.torso.fur(self.body, lambda P: np.maximum(cover(P), self.torso.ends(P)), hair // 3, rng, fur)
        look["props"](self)
        if joints.get("legs"):
            tail(self.torso, self.body, rng, fur)
            shoes(self.torso, self.body)


def portrait(look, out, samples=12, percent=125):
    """Build, render and finish one portrait."""
    reset()
    Cat(look)
    studio(rgb(look["color"]))
    finish(shoot(samples, percent), out, look)
