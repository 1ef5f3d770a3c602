"""Renders songs: python3 render.py [menu los-angeles ...] [--stems] [--rate 72k]"""
import argparse
import importlib
import os
import subprocess
import tempfile
import time

import numpy as np
from scipy.io import wavfile

from band import stems
from master import master
from sound import RATE

HERE = os.path.dirname(os.path.abspath(__file__))
TRACKS = os.path.join(HERE, "..", "..", "public", "assets", "tracks")
SONGS = sorted(f[:-3].replace("_", "-") for f in os.listdir(os.path.join(HERE, "songs")) if f[0] not in "_." and f.endswith(".py"))


def load(key):
    return importlib.import_module("songs." + key.replace("-", "_")).compose()


def main():
    options = argparse.ArgumentParser(description=__doc__)
    options.add_argument("songs", nargs="*", default=SONGS)
    options.add_argument("--stems", help="folder that also gets every stem as a WAV file")
    options.add_argument("--rate", default="72k", help="bits a second")
    options = options.parse_args()
    for key in options.songs:
        start, song = time.time(), load(key)
        found = stems(song)
        music, gap = master(song, found)
        if options.stems:
            os.makedirs(options.stems, exist_ok=True)
            for name, stem in found.items():
                wavfile.write(os.path.join(options.stems, f"{key}-{name}.wav"), RATE, stem.T.astype(np.float32))
        target = os.path.join(TRACKS, song.file)
        os.makedirs(os.path.dirname(target), exist_ok=True)
        with tempfile.TemporaryDirectory() as folder:
            wave = os.path.join(folder, "master.wav")
            wavfile.write(wave, RATE, music.T.astype(np.float32))
            subprocess.run(["ffmpeg", "-v", "error", "-y", "-i", wave, "-c:a", "libopus", "-b:a", options.rate, "-metadata", f"title={song.title}",
                            "-f", "ogg", target], check=True)
        print(f"{song.file}: {song.seconds:.1f} s, {os.path.getsize(target) / 1e6:.2f} MB, tone {np.round(gap, 1)}, {time.time() - start:.0f} s to render")


if __name__ == "__main__":
    main()
