"""Sky and brush: what turns a rendered landscape into a painting."""
import math

import numpy as np

from catlib import F, blur, lerp, load, noise, rgb, sstep, tone


def sky(d, k, sun):
    """Linear colour of the sky for unit directions; k: row of cities.CITIES with `sky` = (low, middle, high, cloud)."""
    low, mid, high, cloud = (rgb(c) for c in k["sky"])
    up = np.clip(d[..., 2], 0, 1)
    near = np.clip(d @ np.array(sun, F), -1, 1)
    t = up[..., None]
    c = lerp(low, mid, sstep(0.0, 0.14, t))
    c = lerp(c, high, sstep(0.08, 0.42, t))
    warm = rgb(k.get("glow", "#FFB060"))
    c = c + warm * (np.exp(-(1 - near) * 60)[..., None] * 0.32 + np.exp(-(1 - near) * 1400)[..., None] * 2.0) * k.get("sun_power", 1.0)
    p = np.stack([d[..., 0], d[..., 1], 0 * up], -1) / (up + 0.10)[..., None]
    n = noise(p * np.array(k.get("streak", (1, 1, 1)), F), 1.5, k.get("seed", 1), 5)
    cover = sstep(0.55 - k.get("clouds", 0.5), 1.0 - 0.5 * k.get("clouds", 0.5), n) * sstep(0.0, 0.05, up)
    lit = lerp(cloud, cloud * 0.45 + warm * 1.0, sstep(0.72, 1.0, near)[..., None])
    lit = lit * lerp(1.15, 0.62, sstep(0.2, 1.2, n))[..., None]
    return lerp(c, lit, (cover * 0.9)[..., None]).astype(F)


def brush(img, radius, sharp=7.0):
    """Generalised Kuwahara filter: every pixel takes the calmest of eight sectors around it, as a brush stroke would."""
    h, w = img.shape[:2]
    p = int(radius * 3)
    a = np.pad(img, ((p, p), (p, p), (0, 0)), mode="edge").astype(F)
    H, W = a.shape[:2]
    y, x = np.meshgrid(np.fft.fftfreq(H) * H, np.fft.fftfreq(W) * W, indexing="ij")
    r, th = np.hypot(x, y), np.arctan2(y, x)
    fa, fs = np.fft.rfft2(a, axes=(0, 1)), np.fft.rfft2((a * a).sum(-1), axes=(0, 1))
    out, total = np.zeros_like(a), np.zeros((H, W), F)
    for i in range(8):
        off = np.abs((th - i * math.pi / 4 + math.pi) % (2 * math.pi) - math.pi)
        k = np.exp(-(r / radius) ** 2) * np.exp(-(off / 0.45) ** 2)
        k[0, 0] = 1
        fk = np.fft.rfft2(k / k.sum())
        m = np.fft.irfft2(fa * fk[..., None], (H, W), axes=(0, 1))
        var = np.maximum(np.fft.irfft2(fs * fk, (H, W)) - (m * m).sum(-1), 1e-7)
        wgt = var ** (-sharp / 2)
        out += m * wgt[..., None]
        total += wgt
    return (out / total[..., None])[p:p + h, p:p + w].astype(F)


def canvas(h, w, seed=3):
    """Long soft bristle marks, about 1 in the middle."""
    rng = np.random.default_rng(seed)
    n = rng.normal(size=(h, w, 1)).astype(F)
    a, b = blur(n, 9, 0.7), blur(n[::-1], 0.8, 5)
    return 1 + 0.009 * a / a.std() + 0.006 * b / b.std()


def finish(exr, k, view, sun):
    """Rendered land over its sky, graded and painted. Returns display colours (h, w, 3)."""
    a = load(exr)
    h, w = a.shape[:2]
    img = a[..., :3] + sky(view(w, h), k, sun) * (1 - a[..., 3:])
    top = np.maximum(img.max(-1, keepdims=True), 1e-6)
    hot = img * np.clip(top - 1.1, 0, 4) / top
    img = img + blur(hot, w * 0.006) * 0.4 + blur(hot, w * 0.03) * 0.35
    luma = img @ np.array([0.21, 0.72, 0.07], F)
    img = tone(np.maximum(lerp(luma[..., None], img, k.get("rich", 1.18)), 0) * k.get("exposure", 1.0))
    img = lerp(img, sstep(0.0, 0.96, img), 0.45)                 # deeper shadows, brighter lights
    broad, fine = brush(img, w * 0.0062), brush(img, w * 0.0026)
    y = np.linspace(0, 1, h, dtype=F)[:, None, None]
    x = np.linspace(-1, 1, w, dtype=F)[None, :, None]
    focus = np.exp(-((y - 0.50) / 0.26) ** 2 - (x / 0.75) ** 2)
    img = lerp(broad, fine, focus) * canvas(h, w)
    img = img * (1 - 0.55 * sstep(0.24, -0.04, y)) * (1 - 0.70 * sstep(0.64, 1.0, y)) * (1 - 0.25 * sstep(0.6, 1.1, np.abs(x)))
    return np.clip(img, 0, 1)
