"""Plays lanes on sampled instruments: writes a MIDI file and lets fluidsynth render it."""
import os
import struct
import subprocess
import tempfile
import warnings

import numpy as np
from scipy.io import wavfile

from score import humanise
from sound import RATE

BANK = "/usr/share/sounds/sf2/MuseScore_General_Full.sf2"
TICKS = 960      # per beat of the MIDI file, which runs at 60 beats a minute
DRUMS = 128      # the bank that holds the kits

# Bank and program of every instrument that a song may name.
INSTRUMENTS = {
    "piano": (0, 0), "tine piano": (0, 4), "dulcimer": (0, 15), "rock organ": (0, 18), "nylon guitar": (0, 24), "steel guitar": (0, 25),
    "twelve strings": (8, 25), "picked bass": (0, 34), "violins": (20, 48), "second violins": (25, 48), "violas": (30, 48), "celli": (40, 48),
    "slow violins": (20, 49), "slow violas": (30, 49), "slow celli": (40, 49), "tremolo strings": (0, 44), "pizzicato": (0, 45), "harp": (0, 46),
    "choir": (0, 52), "oohs": (0, 53), "trumpet": (0, 56), "horns": (0, 60), "brass": (0, 61), "music box": (0, 10), "marimba": (0, 12),
    "koto": (0, 107), "shamisen": (0, 106), "kalimba": (0, 108), "bells": (0, 14), "vibraphone": (0, 11), "clavinet": (0, 7), "accordion": (0, 21), "banjo": (0, 105), "suona": (0, 111),
}


def variable(n):
    out = [n & 127]
    while n := n >> 7:
        out.insert(0, n & 127 | 128)
    return bytes(out)


def midi(notes, bank, program, cents, early):
    channel = 9 if bank == DRUMS else 0
    wheel = 8192 + int(round(cents * 8192 / 200))
    setup = [] if bank == DRUMS else [bytes([0xB0, 0, bank])]
    events = [(0, 0, data) for data in setup + [bytes([0xC0 | channel, program]), bytes([0xE0 | channel, wheel & 127, wheel >> 7])]]
    for note in notes:
        start = int(max(0, note.at - early) * TICKS)
        events.append((start, 2, bytes([0x90 | channel, note.pitch, max(1, int(note.velocity * 127))])))
        events.append((max(start + 8, int((note.at + note.length) * TICKS)), 1, bytes([0x80 | channel, note.pitch, 0])))
    body, now = b"\0\xff\x51\x03" + (1000000).to_bytes(3, "big"), 0
    for at, _, data in sorted(events, key=lambda event: event[:2]):
        body += variable(at - now) + data
        now = at
    body += b"\0\xff\x2f\0"
    return b"MThd" + struct.pack(">IHHH", 6, 0, 1, TICKS) + b"MTrk" + struct.pack(">I", len(body)) + body


def sampled(notes, song, length, instrument, timing=0.004, salt=0, cents=0, early=0.0):
    """A stereo track of the given length in samples; `instrument` is a name from the table or a bank and program.
    Slow instruments start `early` seconds ahead, so that they speak on the beat."""
    out = np.zeros((2, length))
    if not notes:
        return out
    bank, program = INSTRUMENTS.get(instrument, instrument)
    with tempfile.TemporaryDirectory() as folder:
        score, wave = os.path.join(folder, "a.mid"), os.path.join(folder, "a.wav")
        with open(score, "wb") as file:
            file.write(midi(humanise(notes, song.beat, song.swing, song.seed + salt, timing), bank, program, cents, early))
        subprocess.run(["fluidsynth", "-niq", "-R", "0", "-C", "0", "-g", "0.8", "-r", str(RATE), "-o", "synth.polyphony=512",
                        "-o", "synth.dynamic-sample-loading=1", "-O", "float", "-T", "wav", "-F", wave, BANK, score],
                       check=True, capture_output=True)
        with warnings.catch_warnings():          # fluidsynth adds a chunk that the reader does not know
            warnings.simplefilter("ignore")
            data = wavfile.read(wave)[1].astype(float).T
    n = min(length, data.shape[1])
    out[:, :n] = data[:, :n]
    return out
