"""Own synthesis and effects on stereo or mono float arrays at 44.1 kHz."""
from functools import lru_cache

import numpy as np
from scipy import ndimage, signal

RATE = 44100


def hz(pitch):
    return 440.0 * 2 ** ((np.asarray(pitch, float) - 69) / 12)


def db(value):
    return 10 ** (value / 20)


def seconds(n):
    return np.arange(n) / RATE


def stereo(left, right=None):
    return np.stack([left, left if right is None else right])


def pan(mono, place):
    """Equal-power pan, -1 left to 1 right."""
    angle = (place + 1) * np.pi / 4
    return np.stack([mono * np.cos(angle), mono * np.sin(angle)]) * 1.2


def put(track, clip, at):
    """Adds a clip to a track, `at` seconds in; what runs over the end is dropped."""
    start = int(round(at * RATE))
    stop = min(track.shape[-1], start + clip.shape[-1])
    if stop > start:
        track[..., start:stop] += clip[..., : stop - start]


def saw(freq, n, phase=0.0):
    """Band-limited sawtooth; freq may be an array."""
    step = np.broadcast_to(np.asarray(freq, float) / RATE, n)
    p = (phase + np.cumsum(step)) % 1.0
    y = 2 * p - 1
    low, high = p < step, p > 1 - step
    t = p[low] / step[low]
    y[low] -= 2 * t - t * t - 1
    t = (p[high] - 1) / step[high]
    y[high] -= t * t + 2 * t + 1
    return y


def pulse(freq, n, width=0.5, phase=0.0):
    return (saw(freq, n, phase) - saw(freq, n, phase + width)) * 0.7


def supersaw(freq, n, dice, detune=14, voices=7):
    """Seven saws spread in pitch (cents) and across the stereo field."""
    out = np.zeros((2, n))
    for i, place in enumerate(np.linspace(-1, 1, voices)):
        bend = 2 ** (detune * place * (1 + 0.1 * dice.standard_normal()) / 1200)
        side = place * (1 if i % 2 else -1) * 0.8
        out += pan(saw(freq * bend, n, dice.random()), side) * (1.0 if place == 0 else 0.72)
    return out / 3.2


def envelope(n, attack, decay, sustain, release, gate):
    """Level over time; the release starts at `gate` seconds."""
    t = seconds(n)
    level = np.where(t < attack, t / max(attack, 1e-4), sustain + (1 - sustain) * np.exp(-(t - attack) / max(decay, 1e-3)))
    level *= np.where(t < gate, 1.0, np.exp(-(t - gate) / max(release, 1e-3)))
    return level * np.minimum(1, t[::-1] / 0.012)            # ends at zero, without a tick


def band(x, kind, freq, order=2):
    return signal.sosfilt(signal.butter(order, freq, kind, fs=RATE, output="sos"), x, axis=-1)


def bell(x, freq, gain, q=1.0):
    """Peaking equaliser, gain in dB."""
    a, w = 10 ** (gain / 40), 2 * np.pi * freq / RATE
    s, c = np.sin(w) / (2 * q), np.cos(w)
    return signal.lfilter(np.array([1 + s * a, -2 * c, 1 - s * a]) / (1 + s / a),
                          np.array([1 + s / a, -2 * c, 1 - s / a]) / (1 + s / a), x, axis=-1)


def shelf(x, freq, gain, high=True):
    """First-order shelf: the band beyond freq moved by gain dB."""
    part = band(x, "highpass" if high else "lowpass", freq, 1)
    return x + part * (db(gain) - 1)


def sweep(x, cutoff, q=0.9, block=256):
    """Low-pass whose cutoff (Hz, one value per sample) moves over time."""
    x = np.atleast_2d(x)
    out, state = np.empty_like(x), np.zeros((x.shape[0], 2))
    for i in range(0, x.shape[1], block):
        w = 2 * np.pi * min(max(cutoff[min(i, len(cutoff) - 1)], 30), 19000) / RATE
        s, c = np.sin(w) / (2 * q), np.cos(w)
        b = np.array([(1 - c) / 2, 1 - c, (1 - c) / 2]) / (1 + s)
        out[:, i:i + block], state = signal.lfilter(b, [1, -2 * c / (1 + s), (1 - s) / (1 + s)],
                                                    x[:, i:i + block], axis=-1, zi=state)
    return out


def drive(x, amount, bias=0.0):
    """Soft saturation with unity gain for small signals below `amount` 1."""
    return (np.tanh(x * amount + bias) - np.tanh(bias)) / max(amount, 1) ** 0.6


@lru_cache(maxsize=None)
def space(length, predelay=0.012, damp=5000, seed=1):
    """Stereo impulse response of a room: early reflections, then noise that dies faster at the top."""
    dice, n = np.random.default_rng(seed), int(length * 1.15 * RATE)
    t, tail = seconds(n), np.zeros((2, n))
    for low, high, share in ((120, 700, 1.0), (700, 2500, 0.85), (2500, damp, 0.6), (damp, 14000, 0.3)):
        noise = band(dice.standard_normal((2, n)), "bandpass", (low, high))
        tail += noise * np.exp(-6.9 * t / (length * share))
    tail *= np.minimum(1, t / 0.015)
    for _ in range(14):
        tail[dice.integers(2), int(dice.uniform(0.004, 0.05) * RATE)] += dice.choice([-1, 1]) * dice.uniform(2, 5)
    tail = np.pad(tail, ((0, 0), (int(predelay * RATE), 0)))
    return tail / np.sqrt((tail ** 2).sum(axis=1, keepdims=True))


def reverb(x, **room):
    if not x.any():
        return x
    ir = space(**room)
    return signal.oaconvolve(x, ir, axes=-1)[:, : x.shape[1]]


def echo(x, delay, feedback=0.42, repeats=6, low=350, high=4200):
    """Ping-pong delay; each repeat is darker than the one before."""
    if not x.any():
        return x
    out, wet, gain = np.zeros_like(x), x.copy(), 1.0
    for i in range(repeats):
        wet = band(band(wet, "lowpass", high, 1), "highpass", low, 1)[::-1]
        shift = int((i + 1) * delay * RATE)
        if shift >= x.shape[1]:
            break
        out[:, shift:] += wet[:, :-shift] * gain
        gain *= feedback
    return out


def follow(level, attack, release, step):
    """One-pole follower with separate attack and release, on a control signal."""
    up, down, y = np.exp(-step / (attack * RATE)), np.exp(-step / (release * RATE)), 0.0
    out = np.empty(len(level))
    for i, v in enumerate(level.tolist()):
        k = up if v > y else down
        y = k * y + (1 - k) * v
        out[i] = y
    return out


def compress(x, threshold, ratio=3.0, attack=0.01, release=0.12, mix=1.0, listen=None):
    """Stereo-linked compressor; `listen` is an optional side-chain signal. Threshold in dB."""
    step, key = 32, np.abs(x if listen is None else listen).max(axis=0)
    key = np.pad(key, (0, -len(key) % step)).reshape(-1, step).max(axis=1)
    over = np.maximum(0, 20 * np.log10(key + 1e-6) - threshold) * (1 - 1 / ratio)
    gain = db(-follow(over, attack, release, step))
    gain = np.interp(np.arange(x.shape[1]), np.arange(len(gain)) * step, gain)
    return x * (1 - mix + mix * gain)


def limit(x, ceiling=-1.9, look=0.004):
    """Look-ahead limiter on the 4x oversampled peak: no clipping after decoding either."""
    peak = np.zeros(x.shape[1])
    for channel in x:
        up = np.abs(signal.resample_poly(channel, 4, 1)).reshape(-1, 4).max(axis=1)
        peak = np.maximum(peak, up[: len(peak)])
    width = int(look * RATE) | 1
    need = np.minimum(1.0, db(ceiling) / np.maximum(peak, 1e-9))
    gain = ndimage.minimum_filter1d(need, 2 * width + 1)
    gain = ndimage.uniform_filter1d(gain, width)
    slow = ndimage.minimum_filter1d(gain, int(0.03 * RATE))
    return x * np.minimum(gain, ndimage.uniform_filter1d(slow, int(0.03 * RATE)) * 0.5 + gain * 0.5)


# Effects that mark the form. Each returns a stereo clip.

def riser(length, dice, root=49):
    """Noise and a climbing saw chord that open towards the downbeat."""
    n = int(length * RATE)
    x = np.linspace(0, 1, n)
    noise = sweep(dice.standard_normal((2, n)) * 0.5, 300 * (45 ** x), q=2.2)
    tone = sum(supersaw(hz(root + p) * 2 ** (x ** 2), n, dice, 22) for p in (0, 7, 12))
    tone = band(tone, "highpass", 400) * 0.22
    return (noise + tone) * (x ** 2.2) * np.minimum(1, (1 - x) * 60)


def impact(dice, root=37):
    """A boom that falls to the key's root, with a burst of air above it."""
    n = int(3.2 * RATE)
    t = seconds(n)
    boom = np.sin(2 * np.pi * np.cumsum(hz(root - 12) * (1 + 2.2 * np.exp(-t * 16))) / RATE) * np.exp(-t * 1.9)
    air = sweep(dice.standard_normal((2, n)), 9000 * np.exp(-t * 2.4) + 200) * np.exp(-t * 3.0) * 0.45
    return stereo(drive(boom, 1.8)) * 0.9 + air * np.minimum(1, t * 300)


def fall(length, dice):
    """Noise that closes after a downbeat."""
    n = int(length * RATE)
    x = np.linspace(0, 1, n)
    return sweep(dice.standard_normal((2, n)) * 0.5, 11000 * (0.03 ** x), q=1.6) * (1 - x) ** 1.6


def rain(length, dice):
    """Steady rain with single drops on leaves."""
    n = int(length * RATE)
    out = band(dice.standard_normal((2, n)), "bandpass", (1800, 9000), 1) * 0.05
    for _ in range(int(length * 45)):
        freq, size = dice.uniform(1500, 6000), int(0.02 * RATE)
        drop = np.sin(2 * np.pi * freq * (1 + 8 * seconds(size)) * seconds(size)) * np.exp(-seconds(size) / dice.uniform(0.001, 0.005))
        put(out, pan(drop * dice.uniform(0.02, 0.3) ** 1.5, dice.uniform(-1, 1)), dice.uniform(0, length - 0.05))
    x = np.linspace(0, 1, n)
    return out * np.minimum(1, x * 12) * np.minimum(1, (1 - x) * 12)


def wind(length, dice):
    """Gusts that whistle around corners."""
    n = int(length * RATE)
    t = np.linspace(0, length, n)
    gust = 0.55 + 0.3 * np.sin(t * 0.9 + dice.uniform(0, 6)) + 0.15 * np.sin(t * 2.3)
    out = sweep(band(dice.standard_normal((2, n)), "highpass", 250, 1), 350 + 1900 * gust ** 2, q=7) * gust * 0.3
    return out * np.clip(t, 0, 1) * np.clip(length - t, 0, 1)
