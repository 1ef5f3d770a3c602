"""Synthesised instruments: each voice turns one note into a stereo clip."""
import numpy as np
from scipy.signal import lfilter

from score import humanise
from sound import RATE, band, drive, envelope, hz, pan, pulse, put, saw, seconds, stereo, supersaw, sweep

VOWELS = {"a": (760, 1200, 2650, 3500), "o": (480, 880, 2550, 3300), "e": (520, 1850, 2550, 3500), "i": (310, 2150, 2950, 3600)}


def voices(notes, song, n, make, salt):
    """Plays a synthesiser lane: `make(note, dice)` gives a stereo clip for each note."""
    out, dice = np.zeros((2, n)), np.random.default_rng(song.seed * 77 + salt)
    for note in humanise(notes, song.beat, song.swing, song.seed + salt, 0.002):
        put(out, make(note, dice), note.at)
    return out


def wobble(note, t, rate=5.5, scoop=0.0):
    """Frequency factor over time: the note's bend, its vibrato, and a scoop into the pitch (semitones)."""
    deep = note.vibrato * np.sin(2 * np.pi * rate * t) * np.clip((t - 0.2) * 4, 0, 1)
    return 2 ** ((deep - note.bend * np.exp(-(t / 0.05) ** 2) - scoop * np.exp(-t / 0.035)) / 12)


def pad_voice(note, dice):
    n = int((note.length + 0.9) * RATE)
    return supersaw(hz(note.pitch), n, dice, 16) * envelope(n, 0.06, 1.0, 0.9, 0.25, note.length) * note.velocity


def arp_voice(note, dice):
    n = int((note.length + 0.35) * RATE)
    body = saw(hz(note.pitch), n) * 0.6 + pulse(hz(note.pitch + 12) * 1.003, n, 0.3) * 0.35
    bright = 700 + 5200 * note.velocity * np.exp(-seconds(n) / 0.09)
    return pan(sweep(body, bright, 1.6, 64)[0] * envelope(n, 0.002, 0.16, 0.25, 0.06, note.length), dice.uniform(-0.5, 0.5))


def square_voice(note, dice):
    """A hollow, quick pluck with a second one answering an octave below: sand on glass."""
    n = int((note.length + 0.25) * RATE)
    t = seconds(n)
    body = pulse(hz(note.pitch), n, 0.5 - 0.2 * np.exp(-t / 0.1)) + pulse(hz(note.pitch - 12) * 1.002, n, 0.25) * 0.35
    return pan(sweep(body, 1100 + 6500 * note.velocity * np.exp(-t / 0.06), 1.3, 64)[0] * envelope(n, 0.002, 0.12, 0.3, 0.05, note.length),
               dice.uniform(-0.4, 0.4)) * note.velocity


def lead_voice(note, dice):
    n = int((note.length + 0.25) * RATE)
    t = seconds(n)
    freq = hz(note.pitch) * wobble(note, t)
    body = supersaw(freq, n, dice, 11) + stereo(pulse(freq, n, 0.42)) * 0.45
    return sweep(body, 2600 + 5200 * np.exp(-t / 0.25), 1.1, 128) * envelope(n, 0.008, 0.4, 0.75, 0.07, note.length) * note.velocity


def whistle_voice(note, dice):
    """Pursed lips: nearly a sine, a little late vibrato, breath around the pitch."""
    n = int((note.length + 0.12) * RATE)
    t = seconds(n)
    freq = hz(note.pitch) * wobble(note, t, 5.2, dice.uniform(0.3, 1.1)) * (1 + 0.0012 * np.cumsum(dice.standard_normal(n)) / np.sqrt(n))
    phase = 2 * np.pi * np.cumsum(freq) / RATE
    breath = band(dice.standard_normal(n), "bandpass", (hz(note.pitch) * 0.85, min(hz(note.pitch) * 1.25, 18000)), 1)
    tone = np.sin(phase) + 0.035 * np.sin(2 * phase) + 0.012 * np.sin(3 * phase) + breath * (0.1 + 0.25 * np.exp(-t / 0.03))
    return stereo(tone * envelope(n, 0.035, 0.5, 0.85, 0.03, note.length)) * note.velocity


def crowd_voice(note, dice, singers=9, start="o", end="a", size=1.0):
    """A street full of people on one note: every throat late, sharp or flat by itself, all through the same open vowel."""
    n = int((note.length + 0.3) * RATE)
    t, out = seconds(n), np.zeros((2, n))
    for i in range(singers):
        late = int(dice.uniform(0, 0.04) * RATE)
        cents = dice.normal(0, 14) + 16 * np.sin(2 * np.pi * dice.uniform(4.6, 6.2) * t + dice.uniform(0, 6)) * np.clip(t * 3 - 0.5, 0, 1)
        freq = hz(note.pitch) * 2 ** (cents / 1200) * wobble(note, t, scoop=dice.uniform(0.5, 2.5))
        throat = band(saw(freq, n, dice.random()), "lowpass", 900, 1) * (0.8 + 0.4 * dice.random())
        out += np.pad(pan(throat, dice.uniform(-0.9, 0.9)), ((0, 0), (late, 0)))[:, :n]
    out += dice.standard_normal((2, n)) * 0.05 * (1 + 3 * np.exp(-t / 0.04))
    mouth = np.clip(t / min(0.25, note.length), 0, 1)
    sung = formants(out, VOWELS[start], size) * (1 - mouth) + formants(out, VOWELS[end], size) * mouth
    return sung * envelope(n, 0.03, 0.6, 0.8, 0.08, note.length) * note.velocity / np.sqrt(singers) * 2


def formants(x, centres, size=1.0):
    """Parallel resonances of a vowel; size above 1 is a smaller head."""
    out = np.zeros_like(x)
    for centre, gain, width in zip(centres, (1.0, 0.7, 0.35, 0.25), (90, 110, 170, 250)):
        w = 2 * np.pi * centre * size / RATE
        s = np.sin(w) * width / centre / 2
        out += lfilter([s / (1 + s), 0, -s / (1 + s)], [1, -2 * np.cos(w) / (1 + s), (1 - s) / (1 + s)], x, axis=-1) * gain
    return out


def robot_voice(note, dice):
    """A chord that speaks: saws through a vowel that changes with every beat of the note."""
    n = int((note.length + 0.1) * RATE)
    body = supersaw(hz(note.pitch), n, dice, 8, 5) + dice.standard_normal((2, n)) * 0.04
    t, out = seconds(n), np.zeros((2, n))
    places = np.linspace(0, max(note.length, 0.3), 4)
    for i, vowel in enumerate("oaei"):
        weight = np.clip(1 - np.abs(t - places[i]) / places[1], 0, 1)
        out += formants(body, VOWELS[vowel]) * (weight if i < 3 else np.maximum(weight, t > places[3]))
    return out * envelope(n, 0.008, 0.8, 0.85, 0.04, note.length) * note.velocity


def bass_voice(note, dice):
    n = int((note.length + 0.08) * RATE)
    body = saw(hz(note.pitch), n) * 0.7 + saw(hz(note.pitch + 12) * 1.004, n, 0.3) * 0.45
    growl = sweep(body, 160 + 2400 * note.velocity ** 2 * np.exp(-seconds(n) / 0.14), 2.0, 64)[0]
    return stereo(drive(growl, 1.7) * envelope(n, 0.003, 0.5, 0.8, 0.02, note.length) * note.velocity)


def reese_voice(note, dice):
    """Saws that beat against each other under a filter that breathes, on a steady sine."""
    n = int((note.length + 0.08) * RATE)
    t = seconds(n)
    body = sum(saw(hz(note.pitch + 12 * (i == 3)) * 2 ** (cents / 1200), n, dice.random()) for i, cents in enumerate((-13, 0, 12, 5))) * 0.4
    growl = sweep(body, 420 + 2000 * note.velocity * (0.25 + np.sin(np.pi * np.clip(t / max(note.length, 0.2), 0, 1)) ** 2), 1.8, 64)[0]
    return stereo((drive(growl, 2.2) * 1.1 + np.sin(2 * np.pi * hz(note.pitch) * t) * 0.45) * envelope(n, 0.004, 2, 0.9, 0.02, note.length) * note.velocity)


def stab_voice(note, dice):
    n = int((note.length + 0.2) * RATE)
    body = supersaw(hz(note.pitch), n, dice, 13)
    return sweep(body, 900 + 6500 * np.exp(-seconds(n) / 0.11), 1.2, 128) * envelope(n, 0.004, 0.2, 0.5, 0.06, note.length) * note.velocity


def sub_voice(note, dice):
    n = int((note.length + 0.05) * RATE)
    return stereo(np.sin(2 * np.pi * hz(note.pitch) * seconds(n)) * envelope(n, 0.006, 1, 0.9, 0.018, note.length))


def kick_voice(note, dice):
    n = int(0.32 * RATE)
    t = seconds(n)
    body = np.sin(2 * np.pi * np.cumsum(50 + 130 * np.exp(-t / 0.022)) / RATE) * np.exp(-t / 0.085)
    click = band(dice.standard_normal(n), "bandpass", (2500, 7000)) * np.exp(-t / 0.004)
    return stereo(drive(body * 1.3, 1.6) + click * 0.8) * note.velocity


def snare_voice(note, dice):
    n = int(0.3 * RATE)
    t = seconds(n)
    body = np.sin(2 * np.pi * np.cumsum(185 + 90 * np.exp(-t / 0.012)) / RATE) * np.exp(-t / 0.05)
    noise = band(dice.standard_normal((2, n)), "bandpass", (1500, 9500)) * np.exp(-t / 0.075)
    return (stereo(body) * 0.7 + noise * 0.6) * note.velocity ** 1.5


def snap_voice(note, dice):
    """Finger and thumb: a dull click and, a moment later, the palm."""
    n = int(0.16 * RATE)
    t = seconds(n)
    click = band(dice.standard_normal(n), "bandpass", (1500, 3600)) * (np.exp(-t / 0.006) + 0.8 * (t > 0.011) * np.exp(-np.maximum(0, t - 0.011) / 0.012))
    return pan(click + 0.5 * np.sin(2 * np.pi * 2150 * t) * np.exp(-t / 0.009), dice.uniform(-0.6, 0.6)) * note.velocity
