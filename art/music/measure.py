"""Measures finished tracks: python3 measure.py [menu los-angeles ...] [--pictures FOLDER]
Prints one line for each check and a table of the sections; the exit code is 1 when a check fails."""
import argparse
import os
import re
import subprocess
import sys

import numpy as np
from scipy import signal

from master import OCTAVES, TARGET, octave_levels
from render import SONGS, TRACKS, load
from sound import RATE

CLASSES = 12


def decode(path):
    raw = subprocess.run(["ffmpeg", "-v", "error", "-i", path, "-f", "f32le", "-ac", "2", "-ar", str(RATE), "-"], check=True, capture_output=True)
    return np.frombuffer(raw.stdout, "<f4").reshape(-1, 2).T.astype(float)


def ebur128(path):
    log = subprocess.run(["ffmpeg", "-hide_banner", "-nostats", "-i", path, "-af", "ebur128=peak=true", "-f", "null", "-"], capture_output=True, text=True).stderr
    find = lambda word: float(re.findall(word + r":\s+(-?[\d.]+)", log)[-1])
    return find("I"), find("LRA"), find("Peak")


def rms(x):
    return 10 * np.log10((x ** 2).mean() + 1e-12)


def onsets(x):
    """Attacks a second, from the rise of the log spectrum."""
    _, _, s = signal.stft(x.mean(axis=0), RATE, nperseg=1024, noverlap=512)
    rise = np.maximum(0, np.diff(np.log1p(200 * np.abs(s)), axis=1)).mean(axis=0)
    peaks, _ = signal.find_peaks(rise, height=rise.mean() + 0.6 * rise.std(), distance=4)
    return len(peaks) / (x.shape[1] / RATE)


def chroma(x):
    """Share of each pitch class between 130 and 2000 Hz."""
    f, power = signal.welch(x.mean(axis=0), RATE, nperseg=16384)
    keep = (f > 130) & (f < 2000)
    classes = np.round(12 * np.log2(f[keep] / 440)).astype(int) % CLASSES
    share = np.array([power[keep][classes == c].sum() for c in range(CLASSES)])
    return share / (share.sum() + 1e-12)


def width(x):
    return rms((x[0] - x[1]) / 2) - rms((x[0] + x[1]) / 2)


def describe(x):
    return dict(level=rms(x), attacks=onsets(x), width=width(x), octaves=octave_levels(x) - rms(x), chroma=chroma(x))


def difference(a, b):
    """How unlike two sections are: 0 the same, about 1 clearly another part."""
    return (abs(a["level"] - b["level"]) / 6 + abs(a["attacks"] - b["attacks"]) / 5 + abs(a["width"] - b["width"]) / 8
            + np.abs(a["octaves"] - b["octaves"])[1:9].mean() / 5 + np.abs(a["chroma"] - b["chroma"]).sum() / 0.8)


def rubs(song):
    """Long melody notes a semitone away from a chord tone: fine on purpose, sour by accident."""
    names = "C C# D Eb E F F# G Ab A Bb B".split()
    chords = [n for lane in ("pad", "rhythm", "bass", "synthbass") for n in song.lanes[lane] if n.length >= 0.4]
    found = set()
    for lane in ("lead", "synthlead", "strings", "clean"):
        for note in song.lanes[lane]:
            for other in chords:
                together = min(note.at + note.length, other.at + other.length) - max(note.at, other.at)
                if together >= 0.8 and note.pitch - other.pitch in (-1, 1, 13):
                    found.add((int(note.at // 4) + 1, f"{lane} {names[note.pitch % 12]} over {names[other.pitch % 12]}"))
    return "; ".join(f"bar {bar} {text}" for bar, text in sorted(found)) or "none"


def measure(song, path):
    x, (lufs, span, peak) = decode(path), ebur128(path)
    wanted, size = -14.3 - 20 * np.log10(song.trim), os.path.getsize(path) / 1e6
    checks = [
        ("file below 2.5 MB", f"{size:.2f}", size < 2.5),
        ("length as written, seconds", f"{x.shape[1] / RATE:.3f} of {song.seconds:.3f}", abs(x.shape[1] / RATE - song.seconds) < 0.002),
        ("RMS against the trim, dB", f"{rms(x):.2f} of {wanted:.2f}", abs(rms(x) - wanted) < 0.15),
        ("loudness -17 to -12 LUFS", f"{lufs:.1f}", -17 <= lufs <= -12),
        ("loudness range 3 to 12 LU", f"{span:.1f}", 3 <= span <= 12),
        ("true peak below -0.3 dB", f"{peak:.1f}", peak < -0.3),
    ]
    gap = octave_levels(x) - octave_levels(x)[2:8].mean() - (TARGET - TARGET[2:8].mean())
    checks.append(("octaves within 4 dB of a typical master", " ".join(f"{int(c)}:{g:+.1f}" for c, g in zip(OCTAVES, gap)), np.abs(gap[1:9]).max() < 4))
    low = signal.sosfilt(signal.butter(4, 110, fs=RATE, output="sos"), x)
    checks.append(("width -14 to -4 dB, bass in the middle", f"{width(x):.1f}, bass {width(low):.1f}", -14 < width(x) < -4 and width(low) < -15))
    blocks = x[:, : x.shape[1] // 4410 * 4410].reshape(2, -1, 4410)
    quiet = 10 * np.log10((blocks ** 2).mean(axis=(0, 2)) + 1e-12) < -45
    longest = max((len(run) for run in "".join("1" if q else "0" for q in quiet).split("0")), default=0) / 10
    checks.append(("no silence over 0.5 s", f"{longest:.1f}", longest <= 0.5))
    jump = np.abs(x[:, 0] - x[:, -1]).max()
    usual = np.percentile(np.abs(np.diff(x[:, -RATE:])), 99.5)
    checks.append(("loop point no larger than a usual step", f"{jump:.3f} of {usual:.3f}", jump < usual * 1.5))

    parts = [(name, describe(x[:, int(first * 4 * song.beat * RATE): int((first + bars) * 4 * song.beat * RATE)])) for name, first, bars in song.sections]
    steps = [difference(a, b) for (_, a), (_, b) in zip(parts, parts[1:])]
    checks.append(("neighbouring sections differ (each over 0.6)", " ".join(f"{s:.1f}" for s in steps), min(steps) > 0.6))
    loudest = max(parts, key=lambda p: p[1]["level"])[0]
    checks.append(("the last chorus is the loudest part", loudest, loudest == "last chorus"))
    print(f"\n{song.title}  ({song.file})")
    for text, value, good in checks:
        print(f"  {'ok  ' if good else 'FAIL'} {text}: {value}")
    print(f"  semitone rubs to listen to: {rubs(song)}")
    print(f"  {'section':14} {'dB':>6} {'attacks/s':>9} {'width':>6}   octaves from 63 Hz to 8 kHz against the section's level")
    for name, part in parts:
        print(f"  {name:14} {part['level']:6.1f} {part['attacks']:9.1f} {part['width']:6.1f}   " + " ".join(f"{v:6.1f}" for v in part["octaves"][1:9]))
    return all(good for _, _, good in checks)


def compare(songs):
    """No two tracks may share their plan: key and tempo, the lengths of their parts, or their instruments."""
    good, sounds = True, [describe(decode(os.path.join(TRACKS, song.file))) for song in songs]
    plans = [(song, [bars for _, _, bars in song.sections], {lane for lane, notes in song.lanes.items() if notes}) for song in songs]
    for i, (a, form_a, lanes_a) in enumerate(plans):
        for b, form_b, lanes_b in plans[i + 1:]:
            same = [text for text, equal in (("key and tempo", a.tone["root"] % 12 == b.tone["root"] % 12 and abs(a.bpm - b.bpm) < 8),
                                             ("form", form_a == form_b), ("instruments", lanes_a == lanes_b)) if equal]
            if same:
                good = False
                print(f"  FAIL {a.key} and {b.key} share {' and '.join(same)}")
    apart, a, b = min((difference(x, y), a.key, b.key) for i, (a, x) in enumerate(zip(songs, sounds)) for b, y in zip(songs[i + 1:], sounds[i + 1:]))
    print(f"\n  {'ok  ' if good else 'FAIL'} no two tracks share their plan; on average {a} and {b} sound most alike ({apart:.1f} apart)")
    return good


def pictures(song, path, folder):
    os.makedirs(folder, exist_ok=True)
    for name, draw in (("spectrum", "showspectrumpic=s=1600x512:scale=log:legend=1"),
                       ("wave", "showwavespic=s=1600x300:split_channels=1")):
        subprocess.run(["ffmpeg", "-v", "error", "-y", "-i", path, "-lavfi", draw, "-frames:v", "1", os.path.join(folder, f"{song.key}-{name}.png")], check=True)


if __name__ == "__main__":
    options = argparse.ArgumentParser(description=__doc__)
    options.add_argument("songs", nargs="*", default=SONGS)
    options.add_argument("--pictures")
    options = options.parse_args()
    good = True
    for key in options.songs:
        song = load(key)
        path = os.path.join(TRACKS, song.file)
        good &= measure(song, path)
        if options.pictures:
            pictures(song, path, options.pictures)
    if options.songs == SONGS:
        good &= compare([load(key) for key in SONGS])
    sys.exit(0 if good else 1)
