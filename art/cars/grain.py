"""Takes the grain out of rendered pictures and reduces them: Debian's Blender has no denoiser."""
import ctypes
import os
import subprocess
import tempfile
import zlib
import numpy as np

THREADS = int(os.environ.get("THREADS", 3))


def clean(halves, normal, color, reach=5, strength=0.5, brightest=12.0):
    """The mean of two halves without their grain: the same picture rendered with two seeds, as linear light, multiplied by opacity.

    normal, color: the surfaces' directions and colours, which carry no grain and tell where the light may change."""
    a, b = (np.ascontiguousarray(np.minimum(half[..., :3], brightest), np.float32) for half in halves)
    alpha = (halves[0][..., 3:] + halves[1][..., 3:]) / 2
    guide = np.ascontiguousarray(np.concatenate([normal * 1.5, np.sqrt(np.maximum(color, 0)) * 4, alpha * 2], -1), np.float32)
    h, w, _ = guide.shape
    out = np.zeros_like(a)
    pointer = lambda array: array.ctypes.data_as(ctypes.c_void_p)
    library().clean(w, h, pointer(a), pointer(b), pointer(guide), ctypes.c_float(strength), reach, THREADS, pointer(out))
    return np.concatenate([out, alpha], -1)


def library():
    """clean.cpp, compiled for this machine when it is first needed."""
    source = os.path.join(os.path.dirname(os.path.abspath(__file__)), "clean.cpp")
    with open(source, "rb") as f:
        path = os.path.join(tempfile.gettempdir(), f"clean-{zlib.crc32(f.read()):08x}.so")
    if not os.path.exists(path):
        subprocess.run(["g++", "-O3", "-march=native", "-ffast-math", "-shared", "-fPIC", "-pthread", source, "-o", f"{path}.{os.getpid()}"], check=True)
        os.replace(f"{path}.{os.getpid()}", path)
    return ctypes.CDLL(path)


def reduce(a, over):
    h, w, _ = a.shape
    return average(a.reshape(h // over, over, w // over, over, 4), (1, 3))


def average(layers, axis):
    """Mean of pictures, weighted by opacity: bright edges stay smooth."""
    al = layers[..., 3:]
    m = al.mean(axis)
    return np.concatenate([(layers[..., :3] * al).mean(axis) / np.maximum(m, 1e-6), m], -1)
