"""Folds a song's tail onto its start and masters the loop as a circle, to the level that its trim asks for."""
import numpy as np
from scipy import signal

from band import automation
from sound import RATE, band, compress, db, drive, limit

OCTAVES = (31.5, 63, 125, 250, 500, 1000, 2000, 4000, 8000, 16000)
# Octave-band levels of a typical loud rock master with electronics, in dB against the 125 Hz band.
TARGET = np.array([-11, -0.5, 0, -2.5, -4.5, -6, -7.5, -9.5, -13.5, -23])


def octave_levels(x):
    """Mean level of each octave band in dB."""
    f, power = signal.welch(x, RATE, nperseg=8192, axis=-1)
    power = power.mean(axis=0)
    return np.array([10 * np.log10(power[(f >= c / 2 ** 0.5) & (f < c * 2 ** 0.5)].sum() + 1e-14) for c in OCTAVES])


def tone_match(x, strength=0.6, most=3.5):
    """A gentle linear-phase equaliser towards the target balance of the octaves."""
    have = octave_levels(x)
    gap = TARGET - have
    gap = np.clip((gap - gap[2:8].mean()) * strength, -most, most)
    f = np.linspace(0, RATE / 2, 2049)
    curve = np.interp(np.log2(f + 10), np.log2(np.array(OCTAVES)), gap)
    taps = signal.firwin2(4097, f, db(curve), fs=RATE)
    return signal.oaconvolve(x, taps[None], axes=-1)[:, 2048: 2048 + x.shape[1]], gap


def master(song, found):
    """Folds the tail onto the start, then equalises, glues and limits a stretch longer than the loop and cuts the loop out."""
    length, mix = int(round(song.seconds * RATE)), sum(found.values())
    loop = mix[:, :length].copy()
    tail = mix[:, length:]
    loop[:, : tail.shape[1]] += tail
    margin = 4 * RATE
    x = np.concatenate([loop[:, -margin:], loop, loop[:, :margin]], axis=1)
    x = band(x, "highpass", 28)
    x, gap = tone_match(x)
    width = song.tone["width"]
    side = band((x[0] - x[1]) / 2, "highpass", 130)      # the low end stays in the middle
    middle = (x[0] + x[1]) / 2
    x = np.stack([middle + side * width, middle - side * width])
    x = compress(x * db(-16 - 10 * np.log10((x ** 2).mean())), -9, 2.0, 0.025, 0.18)
    ride = db(automation(song, "mix", 0, length))          # the form's large dynamics, after the glue
    x *= np.concatenate([ride[-margin:], ride, ride[:margin]])
    wanted = -14.3 - 20 * np.log10(song.trim)
    rms = lambda y: 10 * np.log10((y[:, margin:-margin] ** 2).mean())
    gain = wanted - rms(x)
    for _ in range(4):                                     # the limiter takes a little level; give it back
        y = limit(drive(x * db(gain) * 0.8, 1.0) / 0.8)
        gain += wanted - rms(y)
    return y[:, margin:-margin], gap
