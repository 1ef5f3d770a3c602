"""Electric guitar and bass from nothing: plucked strings, a valve amplifier, a loudspeaker cabinet."""
from functools import lru_cache

import numpy as np
from scipy import signal

from score import humanise
from sound import RATE, band, bell, hz, put, seconds, shelf


@lru_cache(maxsize=1500)
def string(pitch, mute, variant, neck):
    """One plucked string as the pickup hears it: a damped, slightly stiff comb solved in the frequency domain."""
    dice = np.random.default_rng(int(pitch * 100) * 16 + variant * 2 + mute)
    size = 2 ** 16 if mute else 2 ** 18
    f0 = hz(pitch) * 2 ** (dice.normal(0, 1.5) / 1200)
    f = np.fft.rfftfreq(size, 1 / RATE)
    turns = f / f0 / np.sqrt(1 + 8e-5 * (f / f0) ** 2)
    ring = (0.5 if mute else 5.0) / (1 + (f / (1300 if mute else 1500)) ** 1.4)
    loop = 10 ** (-3 / (f0 * ring)) * np.exp(-2j * np.pi * turns)
    pick, pickup = dice.uniform(0.09, 0.16), 0.24 if neck else 0.12
    pluck = (1 - np.exp(-2j * np.pi * turns * pick)) * (1 - np.exp(-2j * np.pi * turns * pickup))
    grit = 1 + 0.35 * np.interp(f, np.linspace(0, RATE / 2, 60), dice.standard_normal(60))
    coil = 1 / (1 - (f / 4200) ** 2 + 1j * f / 4200 / 1.4)
    spectrum = pluck / np.maximum(turns, 1) ** 0.85 * grit * coil / (1 + (f / 5200) ** 2) / (1 - loop)
    spectrum[f < 30] = 0
    y = np.fft.irfft(spectrum, size)
    y *= np.minimum(1, np.arange(size) / 20)
    y /= np.sqrt((y[: RATE // 10] ** 2).mean())
    scrape = band(dice.standard_normal(1500), "bandpass", (1400, 4800)) * np.exp(-np.arange(1500) / (260 if mute else 120))
    y[:1500] += scrape * (1.5 if mute else 0.7)           # the plectrum itself
    return (y * 0.1).astype(np.float32)


def pluck(note, variant, neck, slurred=False):
    """A note with its length, its bend and its vibrato; a slurred one sounds without the plectrum's attack."""
    y = string(note.pitch, note.mute, variant, neck)
    if slurred:
        y = y[900:] * np.minimum(1, np.arange(len(y) - 900) / 250) * 0.85
    n = min(len(y), int((note.length + (0.004 if neck else 0.03)) * RATE))
    if note.bend or note.vibrato:
        t = seconds(n)
        curve = -note.bend * np.exp(-(t / 0.07) ** 2) + note.vibrato * np.sin(2 * np.pi * 5.3 * t) * np.clip((t - 0.25) * 3, 0, 1)
        y = np.interp(np.cumsum(2 ** (curve / 12)), np.arange(len(y)), y)
    y = y[:n].copy()
    fade = min(n, int((0.012 if neck else 0.025) * RATE))
    y[-fade:] *= np.linspace(1, 0, fade)
    return y * (0.35 + 0.65 * note.velocity) * (1.7 if note.mute else 1.0)


def play(notes, song, length, take, timing=0.006, neck=False):
    """One performance of a lane, dry; chords are strummed, down and up in turn."""
    dice, out = np.random.default_rng(song.seed * 100 + take), np.zeros(length, np.float32)
    played, chord, stroke = humanise(notes, song.beat, song.swing, song.seed * 100 + take, timing), 0, 0
    for i, note in enumerate(played):
        together = i and note.at - played[i - 1].at < 0.012
        chord, stroke = (chord + 1, stroke) if together else (0, stroke + 1)
        late = chord * dice.uniform(0.002, 0.005) if stroke % 2 else (2 - min(chord, 2)) * 0.0025
        before = played[i - 1] if i else note
        slurred = (neck and stroke % 2 == 0 and not note.bend and note.length < 0.4 and 0 < abs(note.pitch - before.pitch) < 4
                   and note.at - before.at - before.length < 0.05)       # every second note of a run is hammered or pulled
        put(out, pluck(note, (stroke * 3 + take) % 5, neck, slurred), note.at + late)
    return out


@lru_cache(maxsize=None)
def cabinet(seed, bright=0.0):
    """Minimum-phase response of a closed 4x12 cabinet with a microphone near the cone."""
    size, dice = 4096, np.random.default_rng(seed)
    f = np.fft.rfftfreq(size, 1 / RATE)
    points = [(20, -40), (60, -12), (90, 3), (120, 5.5), (200, 3), (380, -3), (700, -5), (1200, -2), (2000, 4 + bright),
              (2900, 7 + bright), (3700, 6 + bright), (4600, 3 + bright), (5400, -2 + bright), (6500, -8), (9000, -18), (22050, -55)]
    curve = np.interp(np.log(f + 1), np.log([p[0] + 1 for p in points]), [p[1] for p in points])
    wobble = np.interp(np.log(f + 1), np.linspace(0, 10, 70), dice.normal(0, 1.6, 70))
    magnitude = 10 ** ((curve + wobble) / 20)
    cepstrum = np.fft.irfft(np.log(magnitude + 1e-6))
    cepstrum[1: size // 2] *= 2
    cepstrum[size // 2 + 1:] = 0
    return np.fft.irfft(np.exp(np.fft.rfft(cepstrum)))[:2048]


def amp(dry, gain=14.0, tight=110, bias=0.18, seed=1, bright=0.0):
    """Two valve stages at four times the rate, then the cabinet. More gain, more sustain."""
    x = shelf(bell(band(dry, "highpass", tight, 2), 750, 3, 0.7), 1800, 5)      # what goes in bright comes out with an edge, not with fizz
    out, block, edge = np.zeros(len(x)), RATE * 20, 2048
    for start in range(0, len(x), block):
        first = max(0, start - edge)
        part = x[first: start + block + edge]
        if np.abs(part).max() < 1e-6:
            continue
        up = signal.resample_poly(part, 4, 1)
        up = np.tanh(up * gain + bias) - np.tanh(bias)
        up = signal.sosfilt(signal.butter(1, (85, 9000), "bandpass", fs=RATE * 4, output="sos"), up)
        up = np.tanh(up * (1.5 + gain * 0.12) - bias * 0.6) + np.tanh(bias * 0.6)
        down = signal.resample_poly(up, 1, 4)[start - first:]
        down = down[: min(block, len(x) - start)]
        out[start: start + len(down)] = down
    return signal.oaconvolve(out, cabinet(seed, bright))[: len(out)] * 0.35
