"""Backdrop, bloom and tone curve with numpy: no noise, no banding."""
import bpy
import numpy as np

from .maths import F, lerp, rgb, sstep
from .meshes import rgba


def load(path):
    im = bpy.data.images.load(path)
    w, h = im.size
    a = np.empty(w * h * 4, F)
    im.pixels.foreach_get(a)
    bpy.data.images.remove(im)
    return a.reshape(h, w, 4)[::-1]


def blur(a, r, ry=None):
    """Gaussian blur of an image (h, w, c) through the Fourier transform."""
    ry = r if ry is None else ry
    p = int(max(r, ry) * 3)
    a = np.pad(a, ((p, p), (p, p), (0, 0)))
    fy, fx = np.fft.fftfreq(a.shape[0])[:, None, None], np.fft.rfftfreq(a.shape[1])[None, :, None]
    g = np.exp(-2 * np.pi ** 2 * ((r * fx) ** 2 + (ry * fy) ** 2))
    b = np.fft.irfft2(np.fft.rfft2(a, axes=(0, 1)) * g, a.shape[:2], axes=(0, 1))
    return b[p:-p, p:-p].astype(F)


def backdrop(w, h, look):
    """Near black, a soft halo and a neon ring in the driver's colour."""
    main, second, dark = (rgb(look[c]) for c in ("glow", "glow2", "night"))
    y, x = np.mgrid[0:1:h * 1j, 0:1:w * 1j].astype(F)
    x = (x - 0.5) * w / h
    bg = (dark * 0.9 + np.array([0.0035, 0.003, 0.007])) * lerp(1.5, 0.5, y)[..., None]
    halo = np.exp(-((x / 0.36) ** 2 + ((y - 0.43) / 0.33) ** 2))
    bg = bg + (main * 0.030 + second * 0.030 + 0.006) * halo[..., None]
    t = np.zeros((h, w, 3), F)
    r = np.hypot(x, (y - 0.385) * 0.98)
    ring = np.exp(-((r - 0.335) / 0.0022) ** 2) + 0.35 * np.exp(-((r - 0.352) / 0.0010) ** 2)
    t += (ring * lerp(1.0, 0.10, sstep(0.25, 0.62, y)))[..., None] * main
    bg = bg + blur(t, w * 0.007) * 0.6 + blur(t, w * 0.06) * 0.7
    return bg.astype(F)


def tone(x):
    """Filmic curve that keeps hues (linear in, display out)."""
    x = np.maximum(x, 0)
    c = lambda v: np.clip(v * (2.51 * v + 0.03) / (v * (2.43 * v + 0.59) + 0.14), 0, 1)
    top = x.max(-1, keepdims=True)
    y = lerp(c(x), x / np.maximum(top, 1e-6) * c(top), 0.55)
    return np.where(y <= 0.0031308, y * 12.92, 1.055 * y ** (1 / 2.4) - 0.055)


def finish(a, out, look, exposure=0.9, size=(760, 1000), quality=90):
    """Composite the rendered cat over its backdrop and write the picture."""
    h, w = a.shape[:2]
    rng = np.random.default_rng(7)
    c, alpha = a[..., :3], a[..., 3:]
    bg = backdrop(w, h, look)
    img = c + bg * (1 - alpha)
    top = np.maximum(img.max(-1, keepdims=True), 1e-6)
    over = lambda level, most: img * np.clip(top - level, 0, most) / top      # keeps the hue
    hot = over(1.6, 3)
    spark = over(5, 6)                              # small stars on gold and stones
    spark = np.maximum(spark - 3 * blur(spark, w * 0.012), 0)    # not on broad highlights
    img = (img + blur(hot, w * 0.008) * 0.35 + blur(hot, w * 0.035) * 0.30
           + (blur(spark, w * 0.022, w * 0.0008) + blur(spark, w * 0.0008, w * 0.022)) * 0.4)
    y, x = np.mgrid[0:1:h * 1j, -1:1:w * 1j].astype(F)
    img *= (1 - 0.45 * sstep(0.72, 1.02, y))[..., None]
    luma = img @ np.array([0.21, 0.72, 0.07], F)
    img = np.maximum(lerp(luma[..., None], img, 1.08), 0)
    img = tone(img * exposure)
    img = shrink(img, size)
    img = np.clip(img + rng.normal(size=img.shape) * 0.004, 0, 1)
    save(img, out, quality)


def shrink(img, size):
    """Area reduction to (width, height), after the tone curve: smooth edges."""
    for ax, n in ((1, size[0]), (0, size[1])):
        m = img.shape[ax]
        if m != n:
            edge = np.linspace(0, m, n + 1)
            c = np.concatenate([np.zeros_like(img.take([0], ax)), img.cumsum(ax, dtype=np.float64)], ax)
            i = np.minimum(edge.astype(int), m - 1)
            f = (edge - i).reshape([-1 if a == ax else 1 for a in range(3)])
            at = c.take(i, ax) * (1 - f) + c.take(i + 1, ax) * f
            img = (np.diff(at, axis=ax) * n / m).astype(F)
    return img


def save(img, out, quality=90):
    h, w = img.shape[:2]
    im = bpy.data.images.new("out", w, h)
    im.pixels.foreach_set(rgba(img)[::-1].ravel())
    s = bpy.context.scene
    s.view_settings.view_transform, s.view_settings.look = "Standard", "None"
    s.view_settings.exposure, s.view_settings.gamma = 0, 1
    s.render.image_settings.file_format = "PNG" if out.endswith("png") else "WEBP"
    s.render.image_settings.color_mode = "RGB"
    s.render.image_settings.color_depth = "8"
    s.render.image_settings.quality = quality
    im.save_render(out, scene=s)
    bpy.data.images.remove(im)
