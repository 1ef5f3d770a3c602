"""Writes music down: notes on lanes, chord symbols, voice leading, step patterns, human timing."""
import random
import re
from collections import defaultdict
from dataclasses import dataclass, field, replace

NAMES = {"C": 0, "D": 2, "E": 4, "F": 5, "G": 7, "A": 9, "B": 11}
QUALITIES = {
    "": (0, 4, 7), "m": (0, 3, 7), "5": (0, 7), "7": (0, 4, 7, 10), "m7": (0, 3, 7, 10), "maj7": (0, 4, 7, 11),
    "sus2": (0, 2, 7), "sus4": (0, 5, 7), "add9": (0, 4, 7, 14), "m9": (0, 3, 7, 10, 14), "maj9": (0, 4, 7, 11, 14),
    "madd9": (0, 3, 7, 14), "dim": (0, 3, 6), "m7b5": (0, 3, 6, 10), "7b9": (0, 4, 7, 10, 13), "7#5": (0, 4, 8, 10),
    "6": (0, 4, 7, 9), "m6": (0, 3, 7, 9), "7sus4": (0, 5, 7, 10),
}
# Velocity of each letter in a step pattern: X accent, x normal, o soft, . rest.
STEPS = {"X": 1.0, "x": 0.78, "o": 0.42, ".": 0.0}


def pitch(text):
    """'C#4' -> 61."""
    letter, accidental, octave = re.fullmatch(r"([A-G])([#b]?)(-?\d)", text).groups()
    return NAMES[letter] + {"#": 1, "b": -1, "": 0}[accidental] + 12 * (int(octave) + 1)


@dataclass(frozen=True)
class Chord:
    root: int
    tones: tuple
    bass: int

    @staticmethod
    def of(symbol):
        head, _, slash = symbol.partition("/")
        root, quality = re.fullmatch(r"([A-G][#b]?)(.*)", head).groups()
        pc = pitch(root + "4") % 12
        return Chord(pc, QUALITIES[quality], pitch(slash + "4") % 12 if slash else pc)


def near(pc, low):
    """The lowest pitch of that class at or above `low`."""
    return low + (pc - low) % 12


def voicing(chord, before, low=55, high=76, size=4):
    """Picks the chord's tones in the register that moves the voices least from the chord before.
    Chords with a seventh leave the root to the bass, which keeps semitone rubs out of the middle."""
    classes = [(chord.root + t) % 12 for t in chord.tones][1 if len(chord.tones) > 3 else 0:]
    options = []
    for turn in range(len(classes)):
        for base in range(low, low + 12, 3):
            notes, floor = [], base
            for i in range(size):
                notes.append(near(classes[(turn + i) % len(classes)], floor))
                floor = notes[-1] + 1
            options.append(notes)
    target = before or [low + 4, low + 8, low + 12, low + 17]

    def cost(notes):
        gaps = [b - a for i, a in enumerate(notes) for b in notes[i + 1:]]
        return (sum(abs(a - b) for a, b in zip(notes, target)) + 2 * max(0, notes[-1] - high)
                + 8 * gaps.count(13) + 3 * gaps.count(1))
    return min(options, key=cost)


@dataclass(frozen=True)
class Note:
    at: float                 # beats from the start of the song
    length: float             # beats
    pitch: int                # MIDI number; on drum lanes the key of the sample
    velocity: float = 0.8     # 0..1
    mute: bool = False        # palm mute
    bend: float = 0.0         # semitones below the note from which it is bent up
    vibrato: float = 0.0      # depth in semitones


@dataclass
class Song:
    key: str                  # the music table's key
    title: str
    file: str
    trim: float
    bpm: float
    bars: int
    seed: int = 1
    swing: float = 0.0        # how far every second sixteenth comes late, in sixteenths
    sections: list = field(default_factory=list)     # (name, first bar, bars)
    lanes: dict = field(default_factory=lambda: defaultdict(list))
    curves: dict = field(default_factory=lambda: defaultdict(list))   # automation: name -> [(bar, value)]
    effects: list = field(default_factory=list)      # (riser | impact | fall | rain | wind | cat, bar, length in bars); a riser ends at its bar
    tone: dict = field(default_factory=dict)         # sound of the instruments
    balance: dict = field(default_factory=dict)      # stem levels that differ from the usual ones

    @property
    def beat(self):
        return 60.0 / self.bpm

    @property
    def seconds(self):
        return self.bars * 4 * self.beat

    def form(self, *parts):
        """Lays the sections out one after the other and checks that they fill the song."""
        bar = 0
        for name, length in parts:
            self.sections.append((name, bar, length))
            bar += length
        assert bar == self.bars, f"the sections make {bar} bars, not {self.bars}"
        return {name: first for name, first, _ in self.sections}

    def add(self, lane, *notes):
        self.lanes[lane].extend(notes)

    def steps(self, lane, bar, pattern, key, level=1.0, length=0.25):
        """One letter for each sixteenth; spaces are ignored, so a pattern may run over several bars."""
        for i, letter in enumerate(pattern.replace(" ", "")):
            if STEPS[letter]:
                self.add(lane, Note(bar * 4 + i / 4, length, key, STEPS[letter] * level))

    def melody(self, lane, bar, text, velocity=0.85, shift=0, vibrato=0.25, long=1.5):
        """'C#5:1.5 -:.5 ^E5:2 |': pitch and beats; '-' rests, '^' bends in, '!' accents, '|' checks that a bar is full. Long notes get vibrato."""
        at = bar * 4.0
        for token in text.replace("|", " | ").split():
            if token == "|":
                assert abs(at / 4 - round(at / 4)) < 1e-6, f"{lane} at bar {at / 4 - bar:.2f}: {text}"
                continue
            name, _, beats = token.partition(":")
            beats = float(beats or 1)
            if name != "-":
                marks = name[: len(name) - len(name.lstrip("^!"))]
                self.add(lane, Note(at, beats * 0.96, pitch(name.lstrip("^!")) + shift,
                                    min(1.0, velocity + 0.12 * ("!" in marks)),
                                    bend=2.0 * ("^" in marks), vibrato=vibrato if beats >= long else 0.0))
            at += beats
        return at / 4

    def chords(self, lane, bar, symbols, beats=4.0, low=55, high=76, size=4, velocity=0.7, before=None, gate=1.0):
        """Held chords with smooth voice leading; returns the last voicing, to go on from."""
        for i, symbol in enumerate(symbols.split()):
            chord = Chord.of(symbol)
            if lane != "keys":                       # ninths are the keys' colour; held by everyone they would blur
                chord = replace(chord, tones=tuple(tone for tone in chord.tones if tone < 12))
            before = voicing(chord, before, low, high, size)
            self.add(lane, *(Note(bar * 4 + i * beats, beats * gate, p, velocity) for p in before))
        return before

    def curve(self, name, *points):
        self.curves[name].extend(points)


def humanise(notes, beat, swing, seed, timing=0.005, velocity=0.07):
    """Moves notes by a few milliseconds around a slow drift, as a player does; returns times in seconds."""
    dice, drift, played = random.Random(seed), 0.0, []
    for note in sorted(notes, key=lambda n: (n.at, n.pitch)):
        drift = 0.85 * drift + dice.gauss(0, timing * 0.5)
        late = swing * beat / 4 if round(note.at * 4) % 2 and abs(note.at * 4 - round(note.at * 4)) < 0.01 else 0.0
        at = max(0.0, note.at * beat + late + drift + dice.gauss(0, timing * 0.6))
        loud = min(1.0, max(0.05, note.velocity * (1 + dice.gauss(0, velocity))))
        played.append(replace(note, at=at, length=note.length * beat, velocity=loud))
    return played
