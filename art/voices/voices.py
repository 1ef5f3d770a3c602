"""Speaks the drivers' lines: npm run art -- voices [driver ...] [--to FOLDER]
Without a driver, those that ship; --check also asks a speech recogniser what it hears."""
import argparse
import json
import os
import re
import subprocess
import sys
import tempfile

import numpy as np
from scipy.io import wavfile

HERE = os.path.dirname(os.path.abspath(__file__))
VOZ = os.path.join(HERE, "..", "..", "public", "assets", "voz")
sys.path.insert(0, os.path.join(HERE, "..", "music"))
from cat import cat_sound  # noqa: E402
from sound import RATE, band, bell, compress, db, drive, limit, reverb, seconds, shelf, stereo  # noqa: E402

# speaker of the synthesiser (rms, awb: flite; hts: festival's "slt"); pitch in Hz; size: formants against the speaker's (above 1 a smaller head); swing: pitch
# movement; pace: length of the words; grit: saturation; room: seconds and share of reverberation; cat: sound and where.
CAST = {
    "muzzo": dict(speaker="rms", pitch=178, size=1.15, swing=1.5, pace=0.88, grit=1.8, room=(0.35, 0.08), cat=("mrow", "after")),
    "whale": dict(speaker="rms", pitch=84, size=0.88, swing=1.5, pace=0.98, grit=1.6, room=(0.9, 0.14), cat=("purr", "under")),
    "mev":   dict(speaker="hts", pitch=150, size=0.97, swing=0.0, pace=1.0, grit=1.2, room=(0.25, 0.06), cat=("chirp", "before"), machine=True),
    "luna":  dict(speaker="hts", pitch=228, size=1.05, swing=1.7, pace=0.96, grit=1.1, room=(0.7, 0.12), cat=("purr", "after")),
    "ronin": dict(speaker="awb", pitch=92, size=0.93, swing=1.2, pace=0.9, grit=2.6, room=(0.4, 0.07), cat=("hiss", "after")),
    "paws":  dict(speaker="awb", pitch=138, size=1.07, swing=1.6, pace=1.0, grit=1.1, room=(0.8, 0.11), cat=("chirp", "after")),
}

SPOKEN = {"418.": "four one eight.", "Hmpf.": "Hmmf."}      # what the synthesisers would misread


# How the pitch moves over the line (x from 0 to 1), by its last mark: a shout arches, a question climbs, a verdict falls.
MELODY = {"!": "0.95 + 0.35 * sin (pi * x ^ 0.8) + 0.3 * x", "?": "0.95 + 0.45 * x ^ 3", ".": "1.12 - 0.24 * x"}


def say(text, voice, folder, seed):
    """Synthesises a line, then moves pitch, formants and pace; returns mono at the common rate."""
    raw, shaped, final = (os.path.join(folder, name) for name in ("raw.wav", "shaped.wav", "final.wav"))
    text = " ".join(SPOKEN.get(word, word) for word in text.split())
    if voice["speaker"] == "hts":
        subprocess.run(["text2wave", "-o", raw, "-eval", "(voice_cmu_us_slt_arctic_hts)"], input=text, text=True, check=True)
    else:
        subprocess.run(["flite", "-voice", voice["speaker"], "-t", text, "-o", raw], check=True)
    script = os.path.join(folder, "shape.praat")
    with open(script, "w") as file:
        file.write(f'random_initializeWithSeedUnsafelyButPredictably ({seed})\nsound = Read from file: "{raw}"\n'
                   'end = Get total duration\n'
                   'work = To Manipulation: 0.01, 60, 400\n'
                   'tier = Extract pitch tier\n'
                   f'Formula: "self * ({MELODY[text[-1]].replace("x", "(x / end)")})"\n'
                   'selectObject: work, tier\nReplace pitch tier\nselectObject: work\nGet resynthesis (overlap-add)\n'
                   f'Change gender: 60, 400, {voice["size"]}, {voice["pitch"]}, {voice["swing"]}, {voice["pace"]}\n'
                   f'Save as WAV file: "{shaped}"\n')
    subprocess.run(["praat", "--run", script], check=True, capture_output=True)
    subprocess.run(["sox", "-V1", shaped, "-r", str(RATE), "-b", "24", final, "gain", "-3", "silence", "1", "0.01", "0.5%", "reverse",
                    "silence", "1", "0.01", "0.5%", "reverse"], check=True)
    x = wavfile.read(final)[1].astype(float)
    return x / np.abs(x).max()


def produce(text, voice, folder, seed):
    dice, x = np.random.default_rng(seed), say(text, voice, folder, seed)
    x *= np.minimum(1, np.arange(len(x)) / (0.012 * RATE)) * np.minimum(1, np.arange(len(x))[::-1] / (0.02 * RATE))
    x = np.pad(x, (0, int(0.05 * RATE)))
    if voice["speaker"] != "hts":
        x = band(x, "lowpass", 6400 * voice["size"], 8)              # a whine at the edge of flite's band
    # The synthesisers stop near 7 kHz; noise that follows the top of the speech gives consonants their air back.
    hiss = np.abs(band(x, "bandpass", (3800, 6500)))
    air = band(dice.standard_normal(len(x)), "bandpass", (6800, 13000)) * band(hiss, "lowpass", 60, 1).clip(0) * 1.1
    if text[-1] == "!":
        x = shelf(x, 1300, 4)                                        # a raised voice is brighter, not only louder
    x = bell(bell(band(x, "highpass", 95), 260, -3, 0.8), 2800, 6, 0.6) + air
    if voice.get("machine"):
        t, late = seconds(len(x)), int(0.0063 * RATE)
        comb = x + 0.6 * np.pad(x, (late, 0))[: len(x)]
        x = 0.75 * comb + 0.3 * x * np.sin(2 * np.pi * 64 * t)
    x = drive(x / np.abs(x).max() * 1.2, voice["grit"])
    if voice.get("machine"):                                         # its hum would drown its words in a race
        x = bell(band(x, "highpass", 300, 3), 2200, 8, 0.7)
    kind, place = voice["cat"]
    cat = cat_sound(kind, voice["pitch"], dice) * 0.42 * np.abs(x).max()
    if place == "under":
        x = np.pad(x, (0, len(cat) // 2))
        x[-len(cat):] += cat[-len(x):]
    else:
        gap = np.zeros(int(0.05 * RATE))
        x = np.concatenate([cat, gap, x] if place == "before" else [x, gap, cat])
    length, share = voice["room"]
    x = stereo(np.pad(x, (0, int(length * 0.6 * RATE))))
    x = compress(x, -16, 3.5, 0.004, 0.09)
    x = x + reverb(band(x, "highpass", 250), length=length, predelay=0.006, damp=6000, seed=50) * share * 2
    loud = x[:, np.abs(x).max(axis=0) > 0.05]
    x = limit(x * db(-13.5 - 10 * np.log10((loud ** 2).mean())), -1.5)
    return x * np.minimum(1, np.arange(x.shape[1])[::-1] / (0.05 * RATE))


def plain(text):
    """A line as the recogniser's dictionary spells it."""
    return re.sub(r"[^a-z' ]", "", text.lower().replace("418", "four one eight")).strip()


def heard(path, lines, folder):
    """Which of all the game's lines a speech recogniser takes this one for."""
    wave, grammar = os.path.join(folder, "heard.wav"), os.path.join(folder, "lines.jsgf")
    texts = [plain(t) for moments in lines.values() for m in moments.values() for t in m if t != "HMPF."]
    with open(grammar, "w") as file:
        file.write("#JSGF V1.0;\ngrammar lines;\npublic <line> = " + " | ".join(texts) + " ;\n")
    subprocess.run(["sox", "-V1", path, "-r", "16000", "-b", "16", "-c", "1", wave, "pad", "0.3", "0.3"], check=True)
    out = subprocess.run(["pocketsphinx_continuous", "-infile", wave, "-jsgf", grammar, "-logfn", os.devnull], capture_output=True, text=True).stdout
    return " ".join(out.split())


def main():
    options = argparse.ArgumentParser(description=__doc__)
    options.add_argument("drivers", nargs="*", default=os.environ["SPEAKERS"].split())
    options.add_argument("--to", default=VOZ)
    options.add_argument("--check", action="store_true")
    options = options.parse_args()
    lines = json.loads(os.environ["LINES"])                 # `npm run art` has them from the game
    os.makedirs(options.to, exist_ok=True)
    for driver in options.drivers:
        for moment, n, text in ((moment, n, text) for moment, texts in lines[driver].items() for n, text in enumerate(texts)):
            target = os.path.join(options.to, f"{driver}_{moment}_{n}.mp3")
            with tempfile.TemporaryDirectory() as folder:
                x = produce(text.capitalize(), CAST[driver], folder, n + 7)
                wave = os.path.join(folder, "line.wav")
                wavfile.write(wave, RATE, x.T.astype(np.float32))
                subprocess.run(["ffmpeg", "-v", "error", "-y", "-i", wave, "-c:a", "libmp3lame", "-q:a", "4", "-ac", "1", target], check=True)
                report = f"{os.path.basename(target):22} {x.shape[1] / RATE:4.1f} s  {text}"
                if options.check:
                    loud = x[:, np.abs(x).max(axis=0) > 0.05]
                    report += (f"   {'understood' if heard(wave, lines, folder) == plain(text) else 'NOT UNDERSTOOD'}, "
                               f"level {10 * np.log10((loud ** 2).mean()):.1f} dB, peak {20 * np.log10(np.abs(x).max()):.1f} dB")
            print(report)


if __name__ == "__main__":
    main()
