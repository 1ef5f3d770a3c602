"""Takes the grain out of rendered pictures and reduces them: Debian's Blender has no denoiser."""
import numpy as np


def smooth(a, guide, reach=3, noise=0.1, brightest=6.0):
    """Mean over neighbours that look alike, lie on the same surface and have the same paint: removes grain, keeps edges.

    a: linear light, multiplied by opacity; guide: any values that change at edges."""
    alpha = a[..., 3]
    rgb = np.minimum(a[..., :3] / np.maximum(alpha, 1e-4)[..., None], brightest)
    look = np.log1p(rgb * 8) / 2.2                  # roughly what the eye sees
    total, weight = rgb * alpha[..., None], alpha.copy()
    h, w = alpha.shape
    for dy in range(reach + 1):
        for dx in range(-reach, reach + 1):
            if dy == 0 and dx <= 0:
                continue
            p = slice(0, h - dy), slice(max(0, -dx), w - max(0, dx))
            q = slice(dy, h), slice(max(0, dx), w + min(0, dx))
            d = ((look[p] - look[q])**2).sum(-1)
            for axis in (0, 1):                     # compare small patches, not single pixels
                e = np.pad(d, [(1, 1) if k == axis else (0, 0) for k in (0, 1)], mode="edge")
                d = (e[:-2] + e[1:-1] + e[2:] if axis == 0 else e[:, :-2] + e[:, 1:-1] + e[:, 2:]) / 3
            k = np.exp(-1.5 * np.maximum(d / (6 * noise**2) - 1, 0) - ((guide[p] - guide[q])**2).sum(-1))
            total[p] += (k * alpha[q])[..., None] * rgb[q]
            total[q] += (k * alpha[p])[..., None] * rgb[p]
            weight[p] += k * alpha[q]
            weight[q] += k * alpha[p]
    return np.concatenate([total / np.maximum(weight, 1e-6)[..., None] * alpha[..., None], a[..., 3:]], -1)


def reduce(a, over):
    h, w, _ = a.shape
    return average(a.reshape(h // over, over, w // over, over, 4), (1, 3))


def average(layers, axis):
    """Mean of pictures, weighted by opacity: bright edges stay smooth."""
    al = layers[..., 3:]
    m = al.mean(axis)
    return np.concatenate([(layers[..., :3] * al).mean(axis) / np.maximum(m, 1e-6), m], -1)
