"""Band parts that every song shares: grooves, fills, power chords, bass lines, arpeggios."""
from dataclasses import replace

from score import STEPS, Chord, Note, near, voicing

# Keys of the drums lane; they follow the General MIDI kit, but for CRASH_RIDE, which strokes a crash softly in time.
KICK, SIDE, SNARE, CLAP, FLOOR, HAT, PEDAL, TOM, HALF_OPEN, HIGH_TOM = 36, 37, 38, 39, 41, 42, 44, 45, 46, 48
CRASH, RIDE, CHINA, BELL, SPLASH, CRASH_RIGHT, CRASH_RIDE = 49, 51, 52, 53, 55, 57, 90
# Keys of the hands lane: percussion beside the kit.
TAMBOURINE, COWBELL, VIBRASLAP, HIGH_BONGO, BONGO, SLAP, CONGA, TUMBA, TIMBALE, LOW_TIMBALE = 54, 56, 58, 60, 61, 62, 63, 64, 65, 66
AGOGO, LOW_AGOGO, CABASA, MARACAS, PEA_WHISTLE, LONG_WHISTLE, GUIRO, CLAVE, BLOCK, LOW_BLOCK = 67, 68, 69, 70, 71, 72, 73, 75, 76, 77
CUICA, LOW_CUICA, MUTE_TRIANGLE, TRIANGLE, SHAKER, JINGLE, DAMPED_SURDO, SURDO = 78, 79, 80, 81, 82, 83, 86, 87
HANDS = {TAMBOURINE, COWBELL, VIBRASLAP, *range(HIGH_BONGO, SURDO + 1)}

# One bar in sixteenths. Kick patterns are also what the bass locks to.
GROOVES = {
    "drive":  {KICK: "X.....x.X.x.....", SNARE: "....X.......X..o", HAT: "X.x.X.x.X.x.X.x."},
    "push":   {KICK: "X..x..x.X.x..x..", SNARE: "....X..o....X...", HAT: "X.x.X.x.X.x.X.x."},
    "anthem": {KICK: "X.....x.X.x...x.", SNARE: "....X.......X...", CRASH_RIDE: "X...x...X...x...",
               HALF_OPEN: "x.X.x.X.x.X.x.X.", TAMBOURINE: "....X.......X..."},
    "double": {KICK: "X...x...X...x.x.", SNARE: "..X...X...X...X.", CRASH_RIDE: "X...X...X...X...",
               HALF_OPEN: "x.X.x.X.x.X.x.X."},
    "half":   {KICK: "X.....x....x....", SNARE: "........X.......", HAT: "X.o.x.o.X.o.x.o."},
    "strut":  {KICK: "X..x......x..x..", SNARE: "....X..o.o..X...", HAT: "x.ox.ox.x.oxx.o."},
    "floor":  {KICK: "X...X...X...X...", CLAP: "....X.......X...", HALF_OPEN: "..x...x...x...x."},
    "toms":   {KICK: "X.......X.......", FLOOR: "X..x..x.X..x..x.", TOM: "..........x..x.x"},
}
FILLS = {   # what replaces the last beats of a bar: (key, pattern), counted from the end
    "short": [(SNARE, "x.xX"), (KICK, "X...")],
    "toms":  [(SNARE, "X.xx...."), (TOM, "....Xx.."), (FLOOR, "......XX"), (KICK, "X...X...")],
    "long":  [(SNARE, "X..xX.xx........"), (HIGH_TOM, "........XxX....."), (TOM, "...........xX..."),
              (FLOOR, ".............XxX"), (KICK, "X...X...X...X...")],
    "roll":  [(SNARE, "oooxoxxxxxxXxXXX"), (KICK, "X...X...X.X.X.X.")],
    "stop":  [(SNARE, "X..X............"), (KICK, "X..X............"), (FLOOR, "X..X............")],
}


def groove(song, bar, bars, pattern, level=0.9, crash=True, fill=None, without=(), ghost=True, lean=True):
    """Bars of a groove (a name from the table or a song's own), a crash on the first beat and a fill at the end."""
    length = len(FILLS[fill][0][1]) if fill else 0
    for b in range(bar, bar + bars):
        keep = 16 - length if b == bar + bars - 1 else 16
        for key, steps in (GROOVES[pattern] if isinstance(pattern, str) else pattern).items():
            if key in without:
                continue
            if key == KICK and b % 4 == 3 and lean and pattern not in ("floor", "half", "toms"):
                steps = steps[:13] + "x.."                # every fourth bar leans into the next
            if not ghost:
                steps = steps.replace("o", ".")
            song.steps("hands" if key in HANDS else "drums", b, steps[:keep], key,
                       level * (0.72 if key in (HAT, HALF_OPEN, RIDE, CRASH_RIDE) else 1))
    if crash:
        song.add("drums", Note(bar * 4, 2, CRASH if bar % 8 else CRASH_RIGHT, 0.95 * level))
    for key, pattern in FILLS[fill] if fill else ():
        song.steps("drums", bar + bars - 1, "." * (16 - length) + pattern, key, min(1, level * 1.08))


def moved(note, semitones):
    return replace(note, pitch=note.pitch + semitones)


def new_key(song, first, last, semitones):
    """Moves everything that has a pitch between two bars."""
    for lane, notes in song.lanes.items():
        if lane not in ("drums", "hands"):
            song.lanes[lane] = [moved(note, semitones) if first * 4 <= note.at < last * 4 else note for note in notes]


def build(song, bar, bars, level=0.5):
    """Snare and floor tom from quarters to sixteenths, ever louder."""
    for b in range(bars):
        x = b / max(1, bars - 1)
        pattern = "X...X...X...X..." if x < 0.4 else "X.x.X.x.X.x.X.x." if x < 0.8 else "XxxxXxxxXxxxXXXX"
        song.steps("drums", bar + b, pattern, SNARE, level + (0.85 - level) * x)
        song.steps("drums", bar + b, "X...X...X...X...", KICK, 0.8)
        song.steps("drums", bar + b, "X.......X.......", FLOOR, level + (0.9 - level) * x)


def power(song, bar, symbols, pattern, low=37, lane="rhythm", level=0.9, beats=4.0):
    """Power chords: C rings until the next stroke, s is a stab, m a palm-muted root, M a muted chord."""
    pattern = pattern.replace(" ", "")
    for i, symbol in enumerate(symbols.split()):
        start = int(round(i * beats * 4))
        chord = Chord.of(symbol)
        root = near(chord.bass, low)
        fifth = () if (root + 7 - chord.root) % 12 not in {tone % 12 for tone in chord.tones} else (7,)      # none that the chord lacks
        cell = [pattern[(start + k) % len(pattern)] for k in range(int(beats * 4))]
        for k, letter in enumerate(cell):
            if letter == ".":
                continue
            ring = next((j - k for j in range(k + 1, len(cell)) if cell[j] != "."), len(cell) - k)
            length = {"C": ring, "s": 0.9, "m": 1.1, "M": 1.1}[letter] / 4
            tones = (0,) if letter == "m" else (0, *fifth) if letter == "M" else (0, *fifth, 12)
            loud = level * (1.0 if letter in "Cs" else 0.85 if k % 4 == 0 else 0.68)
            song.add(lane, *(Note(bar * 4 + (start + k) / 4, length, root + t, loud, mute=letter in "mM") for t in tones))


def riff(song, lane, bar, offsets, root, level=0.9, fifth=False, open_from=1, rate=0.25):
    """A line of semitone offsets, None for a rest. Root notes are palm-muted, the others ring."""
    for i, offset in enumerate(offsets):
        if offset is None:
            continue
        mute = offset < open_from
        accent = 0.78 if mute and i % 4 else 1.0
        tones = (0, 7) if fifth and not mute else (0,)
        song.add(lane, *(Note(bar * 4 + i * rate, rate * (1.05 if mute else 1.25), root + offset + t, level * accent, mute=mute)
                         for t in tones))


def bass(song, bar, symbols, pattern, low=28, beats=4.0, lane="bass", level=0.88):
    """r root, o octave, f fifth, t third below the octave, a a step towards the next root; each holds until the next."""
    pattern, roots = pattern.replace(" ", ""), [near(Chord.of(s).bass, low) for s in symbols.split()]
    for i, root in enumerate(roots):
        start, target = int(round(i * beats * 4)), roots[(i + 1) % len(roots)]
        cell = [pattern[(start + k) % len(pattern)] for k in range(int(beats * 4))]
        for k, letter in enumerate(cell):
            if letter == ".":
                continue
            ring = next((j - k for j in range(k + 1, len(cell)) if cell[j] != "."), len(cell) - k)
            step = {"r": 0, "o": 12, "f": 7, "t": 10, "a": target - root + (-1 if target > root else 2 if target < root else -2)}[letter]
            song.add(lane, Note(bar * 4 + (start + k) / 4, min(ring, 6) / 4 * 0.94, root + step, level * (1 if k % 4 == 0 else 0.85)))


def arpeggio(song, lane, bar, symbols, beats=4.0, shape=(0, 2, 1, 3, 2, 4, 3, 1), low=61, rate=0.25, level=0.7):
    """Chord tones in a fixed shape; numbers beyond the chord climb into the next octave."""
    for i, symbol in enumerate(symbols.split()):
        chord = Chord.of(symbol)
        tones = sorted(near((chord.root + t) % 12, low) for t in chord.tones)
        for k in range(int(round(beats / rate))):
            step = shape[k % len(shape)]
            note = tones[step % len(tones)] + 12 * (step // len(tones))
            song.add(lane, Note(bar * 4 + i * beats + k * rate, rate * 0.9, note, level * (1 if k % 4 == 0 else 0.75)))


def stabs(song, lane, bar, symbols, pattern, low=57, high=76, size=3, length=0.4, level=0.85):
    """Short chords on the steps of a pattern, which goes on over the bars."""
    pattern, before = pattern.replace(" ", ""), None
    for i, symbol in enumerate(symbols.split()):
        before = voicing(Chord.of(symbol), before, low, high, size)
        for step in range(16):
            loud = STEPS[pattern[(i * 16 + step) % len(pattern)]]
            if loud:
                song.add(lane, *(Note((bar + i) * 4 + step / 4, length, p, loud * level) for p in before))


def phrase(song, lane, bar, offsets, root, level=0.85, rate=0.5):
    """A line of semitone offsets in even steps, every note ringing; equal neighbours become one long note."""
    held = []
    for i, offset in enumerate(offsets):
        if held and offset == held[-1][1]:
            held[-1][2] += rate
        else:
            held.append([i * rate, offset, rate])
    song.add(lane, *(Note(bar * 4 + at, length * 0.95, root + offset, level, vibrato=0.25 if length > 1 else 0)
                     for at, offset, length in held if offset is not None))


def run(song, lane, bar, scale, top, beats=1.0, level=0.8, rate=0.125):
    """Climbs a scale, given as the semitones of an octave above C, and stops short of the bar: the downbeat is for others."""
    count = int(beats / rate)
    pitches = [pitch for pitch in range(top - 60, top + 1) if pitch % 12 in scale][-count:]
    song.add(lane, *(Note(bar * 4 - beats + i * rate, rate * 2.5, pitch, level * (0.55 + 0.45 * i / count)) for i, pitch in enumerate(pitches)))
