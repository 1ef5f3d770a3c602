"""DUNE RUNNER: D sharp minor, 168 beats a minute. Wind, sand and an arcade at full tilt; the last chorus changes up a gear, and a key."""
from parts import (CHINA, CRASH, CRASH_RIDE, FLOOR, HALF_OPEN, HAT, KICK, RIDE, SHAKER, SNARE, arpeggio, bass, build, groove, new_key, phrase, power,
                   riff, run, stabs)
from score import Note, Song

ROOT = 39                                                            # D#2
RIFF = [0, 0, 0, 5, 0, 0, 0, 7, 0, 0, 0, 10, 12, 10, 7, 5]           # riff and lead phrase are the synthesised track's
LEAD = [24, 27, 29, 27, 24, 22, 19, 22]
STRUT = [0, 0, 0, 3, 3, 3, 5, 5, 6, 6, 5, 5, 3, 3, 0, 0]             # the game's motif
PENTATONIC = (3, 6, 8, 10, 1)

SPRINT = {KICK: "X..x..X.X.xx..x.", SNARE: "....X.......X..o", HAT: "X.x.X.x.X.x.X.x."}
SAND = {KICK: "X......x..X.....", SNARE: "........X.......", RIDE: "X...x...X...x...", SHAKER: "xoXoxoXoxoXoxoXo"}
OPENING = {KICK: "X.x...X.X.xX..x.", SNARE: "....X..o.o..X..x", CRASH_RIDE: "X...X...X...X...", HALF_OPEN: "..X...X...X...X."}
TURBO = {KICK: "X.x.X.x.X.x.X.xx", SNARE: "....X.......X...", CRASH_RIDE: "X...X...X...X...", HALF_OPEN: "..X...X...X...X.", SHAKER: "xoXoxoXoxoXoxoXo"}

VERSE = "D#m D#m B C# D#m D#m G#m A#m"
CHORUS = "B C# D#m F# B C# A#m D#m"
CHORUS_HOME = "B C# D#m F# B C# D#m D#m"
THEME = ("!F#5:1.5 G#5:.25 F#5:.25 D#5:1 F#5:1 | !G#5:1.5 A#5:.25 G#5:.25 E#5:1 C#5:1 | "
         "!A#5:1.5 C#6:.25 A#5:.25 G#5:1 F#5:1 | C#6:2 A#5:.5 G#5:.5 F#5:1 |")
TURN = "!F#5:1.5 G#5:.25 F#5:.25 D#5:1 F#5:1 | !G#5:1.5 A#5:.25 G#5:.25 C#6:2 | A#5:1.5 C#6:.5 G#5:1 E#5:1 | D#5:1 F#5:1 ^A#5:2 |"
HOME = "!F#5:1.5 G#5:.25 F#5:.25 B5:2 | !G#5:1.5 A#5:.25 G#5:.25 C#6:2 | !D#6:2 C#6:.5 A#5:.5 F#5:1 | G#5:1 F#5:1 D#5:2 |"
DULCIMER = ("A#4:.5 C#5:.25 A#4:.25 G#4:.5 F#4:.5 D#4:2 | F#4:.5 G#4:.25 F#4:.25 D#4:.5 C#4:.5 D#4:2 | B4:.5 C#5:.25 B4:.25 F#4:1 D#4:.5 F#4:.5 B4:1 | "
            "C#5:.5 D#5:.25 C#5:.25 G#4:1 C#5:2 | A#4:.5 C#5:.25 A#4:.25 G#4:.5 F#4:.5 D#5:2 | F#5:.5 D#5:.25 C#5:.25 A#4:.5 C#5:.5 D#5:2 | "
            "D#5:.5 F#5:.25 D#5:.25 B4:1 G#4:.5 B4:.5 D#5:1 | C#5:.5 D#5:.25 C#5:.25 A#4:1 E#4:1 -:1 |")
LOW_CALL = "D#4:1 F#4:.5 G#4:.5 A#4:2 | G#4:.5 F#4:.5 D#4:3 | F#4:1 G#4:.5 B4:.5 D#5:2 | C#5:2 G#4:2 |"
LOW_ANSWER = "D#4:1 F#4:.5 G#4:.5 ^A#4:2 | C#5:.5 A#4:.5 F#4:3 | ^D#5:1.5 C#5:.5 B4:1 G#4:1 | C#5:1.5 A#4:.5 ^E#5:2 |"


def chorus(song, bar, big):
    for half, symbols, ending in ((0, CHORUS, TURN), (8, CHORUS_HOME, HOME)):
        at = bar + half
        power(song, at, symbols, "C..C..C.C..C..C." if big else "C.....C.mm.mC.mm", low=37)
        if big:
            power(song, at, symbols, "C...............", low=37, lane="wall")
        bass(song, at, symbols, "r.rrr.rrr.rrr.ro" if big else "r..r..r.r..r..oa")
        song.melody("synthlead", at, THEME + ending)
        song.melody("lead", at, THEME + ending, shift=0 if big else -12)
        song.chords("pad", at, symbols, velocity=0.7)
        arpeggio(song, "arp", at, symbols, shape=(0, 2, 4, 2, 1, 3, 5, 3), low=63, level=0.7)
        if big:
            song.melody("keys", at, THEME + ending)
            song.chords("choir", at, symbols, low=57, high=79, velocity=0.7)
            song.melody("strings", at, "F#5:4 | E#5:4 | D#5:4 | A#5:4 | D#6:4 | C#6:4 | A#5:4 | F#5:4 |", velocity=0.7)


def compose():
    song = Song("tokyo", "DUNE RUNNER", "TOKYO — THE CROWN GATE.ogg", 1.162, bpm=168, bars=104, seed=59)
    song.tone = dict(gain=9, cab=85, bright=0.5, root=ROOT, arp="square", pluck="dulcimer", keys="koto", kit="street", pump=5, width=1.15)
    song.balance = dict(arp=-4, pluck=-3.5, keys=-7, pad=-10, choir=-12, hands=-14)
    at = song.form(("intro", 7), ("gallop", 8), ("verse", 16), ("wind", 8), ("chorus", 16), ("arcade", 8), ("second theme", 8), ("solo", 8),
                   ("lift", 4), ("last chorus", 16), ("turn", 5))

    # Intro: wind and a dulcimer; the square waves start to run with the cars.
    song.melody("pluck", 0, "D#5:.5 F#5:.5 G#5:.5 F#5:.5 D#5:2 | C#5:.5 A#4:.5 C#5:.5 D#5:.5 A#4:2 |", velocity=0.85)
    song.chords("pad", 0, "D#m D#m D#m D#m B C# A#", velocity=0.5)
    for b in range(2, 7):
        phrase(song, "arp", b, RIFF, ROOT + 24, 0.8, 0.25)
        song.steps("drums", b, "X...X...X...X...", KICK, 0.85)
        song.steps("hands", b, "xoXoxoXoxoXoxoXo", SHAKER, 0.8)
    song.melody("pluck", 4, "B4:.5 D#5:.25 B4:.25 F#4:.5 B4:.5 D#5:2 | C#5:.5 D#5:.25 C#5:.25 G#4:.5 C#5:.5 G#5:2 | A#4:.5 C#5:.5 D#5:.5 F#5:.5 ^E#5:2 |")
    bass(song, 2, "D#m D#m B C# A#", "r..r..r.r..r..r.", lane="synthbass", level=0.75)
    song.steps("drums", 4, "....X.......X..." "....X.......X...", SNARE, 0.75)
    song.steps("drums", 6, "x.x.x.x.xxxxXXXX", SNARE, 0.85)

    g = at["gallop"]
    for b in range(8):
        riff(song, "rhythm", g + b, RIFF, ROOT, fifth=True)
        phrase(song, "arp", g + b, RIFF, ROOT + 24, 0.7, 0.25)
        if b % 4 == 3:
            phrase(song, "lead", g + b, LEAD, ROOT + 12)
            phrase(song, "keys", g + b, LEAD, ROOT + 12, 0.9)
    bass(song, g, "D#m D#m D#m D#m D#m D#m B A#", "r.rrr.r.r.rrr.f.")
    groove(song, g, 8, SPRINT, fill="toms")

    # Verse: the dulcimer sings alone over bass and drums; then guitars, and a lead that answers below it.
    v = at["verse"]
    for half in (0, 8):
        bass(song, v + half, VERSE, "r.rrr.r.r.rrr.f.")
        if half:
            power(song, v + half, VERSE, "m.mmm.mmm.mmm.mm", low=37, level=0.8)
        song.chords("pad", v + half, VERSE, velocity=0.45)
    song.melody("pluck", v, DULCIMER, velocity=0.95)
    song.melody("lead", v + 8, LOW_CALL + LOW_ANSWER, velocity=0.9)
    song.melody("pluck", v + 8, DULCIMER, velocity=0.6, shift=12)
    stabs(song, "keys", v + 8, VERSE, "x.....x...x.....", low=63, high=82, level=0.75)
    groove(song, v, 8, SPRINT, level=0.85, fill="short")
    groove(song, v + 8, 8, SPRINT, level=0.92, fill="roll")

    # Wind: half the weight, twice the width; the koto runs up the dune.
    w = at["wind"]
    line = "B B C# C# D#m D#m A#m A#7"
    power(song, w, line, "C...............", low=37)
    bass(song, w, line, "r.......r.....r.")
    song.chords("pad", w, line, velocity=0.8)
    song.chords("choir", w, line, low=55, high=75, size=3, velocity=0.6)
    song.melody("synthlead", w, "D#5:3 C#5:.5 B4:.5 | F#5:4 | E#5:3 D#5:.5 C#5:.5 | G#5:4 | F#5:3 E#5:.5 D#5:.5 | A#5:4 | C#6:3 A#5:1 | ^D5:3 -:1 |", velocity=0.75)
    for b, top in ((2, 82), (4, 82), (6, 87), (8, 90)):
        run(song, "keys", w + b, PENTATONIC, top, 2)
    groove(song, w, 7, SAND, level=0.95)
    build(song, w + 7, 1, 0.7)

    c = at["chorus"]
    chorus(song, c, big=False)
    groove(song, c, 8, OPENING, fill="toms")
    groove(song, c + 8, 8, OPENING, fill="stop")

    # Arcade: square waves alone, a coin-slot melody, then hand claps of sand.
    k = at["arcade"]
    line = "D#m D#m B B C# C# A#m A#7"
    arpeggio(song, "arp", k, line, shape=(0, 1, 2, 3, 4, 3, 2, 1, 0, 2, 1, 3, 2, 4, 3, 5), low=63, level=0.85)
    bass(song, k, line, "r...r...r...r.o.", lane="synthbass")
    song.melody("keys", k, "D#5:1 F#5:.5 A#5:.5 G#5:1 F#5:1 | A#5:3 -:1 | B5:1 A#5:.5 G#5:.5 F#5:1 D#5:1 | F#5:3 -:1 | "
                           "G#5:1 A#5:.5 G#5:.5 C#5:1 E#5:1 | G#5:3 -:1 | A#5:1 C#6:.5 A#5:.5 E#5:1 C#5:1 | D5:3 -:1 |", velocity=0.9)
    song.steps("hands", k, "xoXoxoXoxoXoxoXo" * 8, SHAKER, 0.8)
    song.steps("drums", k + 2, "X.......X......." * 5 + "X...X...X.X.XXXX", KICK, 0.8)
    song.steps("drums", k + 4, "........X......." * 3 + "....x.x.x.x.xxXX", SNARE, 0.75)

    # Second theme: the motif at half the pace of the drums, heavy and in pairs, with a flat second.
    s = at["second theme"]
    for b in range(8):
        shift = (0, 0, 1, 0, 0, 0, -4, -5)[b]
        riff(song, "rhythm", s + b, STRUT, ROOT + shift, 0.95, fifth=True, open_from=3)
        riff(song, "bass", s + b, STRUT, ROOT + shift, 0.9, open_from=3)
    song.melody("lead", s, "-:4 | -:2 A#4:.5 D#5:.5 ^F#5:1 | !G5:1.5 E5:1.5 B4:1 | ^D#5:3 -:1 | -:4 | -:2 D#5:.5 F#5:.5 ^A#5:1 | !B5:1.5 F#5:1.5 D#5:1 | ^D5:3 -:1 |")
    groove(song, s, 8, {KICK: "X..x..x...X..x..", SNARE: "........X.......", CHINA: "X...X...X...X..."}, level=1.0, fill="toms", lean=False)

    # Solo: guitar and square wave race, two bars each, then together.
    n = at["solo"]
    line = "G#m G#m D#m D#m B C# A#m A#7"
    guitar = ("!D#6:.5 B5:.25 G#5:.25 F#5:.25 G#5:.25 B5:.5 D#6:1 ^F#6:1 | D#6:.25 C#6:.25 B5:.25 G#5:.25 F#5:.25 G#5:.25 B5:.25 C#6:.25 ^D#6:2 | ")
    square = ("D#6:.25 F#6:.25 D#6:.25 A#5:.25 D#6:.25 A#5:.25 F#5:.25 A#5:.25 F#5:.25 D#5:.25 F#5:.25 A#5:.25 D#6:1 | "
              "F#6:.25 D#6:.25 C#6:.25 A#5:.25 G#5:.25 A#5:.25 C#6:.25 D#6:.25 A#5:2 | ")
    both = ("B5:.5 F#5:.25 B5:.25 D#6:.5 B5:.5 F#5:.5 D#5:.5 F#5:1 | C#6:.5 G#5:.25 C#6:.25 E#6:.5 C#6:.5 G#5:.5 E#5:.5 G#5:1 | "
            "A#5:.25 C#6:.25 A#5:.25 G#5:.25 E#5:.25 G#5:.25 A#5:.25 C#6:.25 ^E#6:2 | !D6:1.5 A#5:1.5 -:1 |")
    song.melody("lead", n, guitar + "-:8 |" + both)
    song.melody("synthlead", n, "-:8 |" + square + both)
    power(song, n, line, "C..mm.mmC..mm.mm", low=37)
    bass(song, n, line, "r.rrr.r.r.rrr.oa")
    song.chords("pad", n, line, velocity=0.55)
    groove(song, n, 8, SPRINT, fill="long")

    f = at["lift"]
    line = "B C# C C7"                          # C is the dominant of the next key
    power(song, f, line, "C...............", low=37)
    bass(song, f, line, "r.r.r.r.r.r.....")
    song.chords("pad", f, line, velocity=0.85)
    arpeggio(song, "arp", f, line, shape=(0, 1, 2, 3), low=63, level=0.75)
    build(song, f, 3)
    song.steps("drums", f + 3, "XxxxXxxxXXXX....", SNARE, 0.95)

    z = at["last chorus"]
    chorus(song, z, big=True)
    new_key(song, z, z + 16, 2)
    groove(song, z, 8, TURBO, level=1.0, fill="toms", lean=False)
    groove(song, z + 8, 8, TURBO, level=1.0, fill="long", lean=False)

    # Turn: sand settles, the first key comes back with the riff.
    t = at["turn"]
    for b in range(4):
        riff(song, "rhythm", t + b, RIFF, ROOT, fifth=True)
        phrase(song, "arp", t + b, RIFF, ROOT + 24, 0.7, 0.25)
    phrase(song, "lead", t + 3, LEAD, ROOT + 12)
    power(song, t + 4, "A#", "C...............", low=34)
    bass(song, t, "D#m D#m B C# A#", "r.rrr.r.r.rrr.f.")
    song.chords("pad", t, "D#m D#m B C# A#7", velocity=0.6)
    groove(song, t, 4, SPRINT, fill="short")
    song.add("drums", Note((t + 4) * 4, 3, CRASH, 0.9), Note((t + 4) * 4, 1, KICK, 1.0), Note((t + 4) * 4, 1, FLOOR, 0.9))

    song.curve("pad", (0, 500), (6.9, 5000), (g, 1500), (w, 1500), (c - 0.01, 9000), (c, 6000), (k, 1000), (s, 2500), (f, 1500), (z - 0.01, 11000), (z, 8000), (104, 500))
    song.curve("arp", (2, 900), (6.9, 9000), (v, 3000), (c, 9000), (k, 1500), (k + 7.9, 10000), (t, 9000), (104, 1500))
    song.curve("mix", (0, -3), (6.9, -1.5), (g, -1), (v, -2), (w, -1.2), (c - 0.01, -0.8), (c, 0), (k - 0.01, 0), (k, -2.5), (s - 0.01, -1), (s, -0.7),
               (f, -1.5), (z - 0.01, -0.5), (z, 0.8), (t - 0.01, 0.8), (t, -0.8), (104, -3))
    song.effects = [("wind", 0, 7), ("riser", 2, 1), ("riser", g, 3), ("impact", g, 1), ("wind", w, 8), ("impact", w, 1), ("riser", c, 3), ("impact", c, 1),
                    ("fall", c, 2), ("impact", k, 1), ("fall", k, 2), ("riser", s, 2), ("impact", s, 1), ("riser", z, 4), ("impact", z, 1), ("fall", z, 2),
                    ("impact", t, 1), ("fall", t, 3), ("wind", t + 3, 2)]
    return song
