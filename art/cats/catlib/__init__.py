"""Parametric cat drivers for Blender 3.4 (Cycles, CPU); everything is made by program.

Head space: the head is about 2 units wide around the origin, +Z up, the face
looks along -Y, and +X is the right side of the picture.
"""
import os
import sys

sys.path.append(os.path.join(os.path.dirname(os.path.abspath(__file__)), "..", "..", "cars"))      # grain

from .maths import *             # noqa: E402,F401,F403
from .shapes import *            # noqa: E402,F401,F403
from .meshes import *            # noqa: E402,F401,F403
from .materials import *         # noqa: E402,F401,F403
from .fur import *               # noqa: E402,F401,F403
from .head import *              # noqa: E402,F401,F403
from .features import *          # noqa: E402,F401,F403
from .body import *              # noqa: E402,F401,F403
from .long_hair import *         # noqa: E402,F401,F403
from .picture import *           # noqa: E402,F401,F403
from .photo import *             # noqa: E402,F401,F403
from .driver import *            # noqa: E402,F401,F403
