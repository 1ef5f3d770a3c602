"""BIG SKY RUN: C sharp minor, 148 beats a minute. Texas at full speed: pedal riff, banjo rolls, an anthem over A - E - B."""
from parts import CRASH, HALF_OPEN, KICK, SNARE, arpeggio, bass, build, groove, phrase, power, riff
from score import Note, Song

ROOT = 37                                                        # C#2
RIFF = [0, 0, 12, 0, 0, 10, 0, 7, 0, 0, 12, 0, 15, 14, 12, 10]   # riff and lead phrase are the synthesised track's
LEAD = [24, 22, 19, 22, 24, 27, 26, 24]
CLIMB = [0, 0, 12, 0, 0, 10, 0, 12, 0, 0, 15, 0, 17, 15, 14, 12]
ANSWER = [0, 0, 7, 0, 0, 10, 0, 12, 14, 15, 14, 12, 10, 7, 10, 12]
STRUT = [0, None, 3, 5, None, 6, 5, None, 3, None, 0, None, -2, None, 0, None]   # the game's own motif: 1 b3 4 b5 4 b3

VERSE = "C#m C#m A B C#m C#m E B/D#"
CHORUS = "A E B C#m A E B G#"
CHORUS_HOME = "A E B C#m A B C#m C#m"
THEME = [
    "!C#5:3 B4:.5 C#5:.5  E5:2.5 D#5:.5 C#5:.5 B4:.5  !D#5:3 C#5:.5 D#5:.5  E5:1 D#5:1 C#5:1.5 -:.5",
    "!C#5:1.5 E5:1.5 ^A5:1  G#5:3 F#5:.5 E5:.5  F#5:1.5 D#5:1.5 B4:1  D#5:2 C5:1.5 -:.5",
    "!C#5:1.5 E5:1.5 ^A5:1  B5:3 A5:.5 G#5:.5  G#5:1 E5:1 F#5:1 G#5:1  ^E5:1 D#5:1 C#5:2",
]
CALL = ("-:1 G#4:.5 B4:.5 ^C#5:1.5 B4:.5  G#4:1.5 F#4:.5 E4:1 -:1  -:1 E4:.5 F#4:.5 A4:1.5 G#4:.5  F#4:2 D#4:1 -:1  "
        "-:1 G#4:.5 B4:.5 ^C#5:1.5 D#5:.5  E5:1.5 D#5:.5 C#5:1 B4:1  B4:1.5 G#4:1.5 E4:1  F#4:2.5 -:1.5")
ANSWERED = ("-:1 G#4:.5 B4:.5 ^C#5:1 D#5:.5 E5:.5  D#5:.5 C#5:.5 B4:1 G#4:1 -:1  -:.5 A4:.5 B4:.5 C#5:.5 ^E5:1.5 C#5:.5  D#5:2 B4:1 -:1  "
            "-:1 G#4:.5 B4:.5 ^C#5:1 D#5:.5 E5:.5  G#5:1.5 F#5:.5 E5:1 D#5:1  ^E5:1.5 B4:1.5 G#4:1  D#5:2.5 -:1.5")
SOLO = ("C#5:.5 A4:.5 F#4:.5 A4:.5 C#5:.5 E5:.5 ^F#5:1  E5:.5 C#5:.5 A4:.5 C#5:.5 E5:.5 F#5:.5 ^A5:1  "
        "G#5:.25 F#5:.25 E5:.5 G#5:.25 F#5:.25 E5:.5 D#5:.25 E5:.25 D#5:.5 C#5:1  ^E5:2 D#5:.5 C#5:.5 B4:1  "
        "A4:.25 B4:.25 C#5:.25 E5:.25 B4:.25 C#5:.25 E5:.25 F#5:.25 C#5:.25 E5:.25 F#5:.25 A5:.25 ^B5:1  "
        "!A5:1 G#5:.5 F#5:.5 ^G#5:2  F#5:.5 D#5:.5 B4:.5 D#5:.5 F#5:.5 G#5:.5 A5:1  ^B5:1.5 A5:.5 G#5:2")
HIGH_LINE = "E5:4 B4:2 C#5:2 F#5:4 G#5:2 E5:2 A4:2 C#5:2 E5:4 D#5:2 F#5:2 F#5:2 D#5:2"
HIGH_LINE_HOME = "E5:4 B4:2 C#5:2 F#5:4 G#5:2 E5:2 A4:2 C#5:2 D#5:2 F#5:2 E5:2 G#5:2 G#5:3 -:1"


def chorus(song, bar, symbols, melodies, big):
    for half in (0, 1):
        at, line = bar + 8 * half, symbols[half]
        power(song, at, line, "C..mC.mmC.m.C.mm" if big else "C.....mmC..mC.mm")
        if big:
            power(song, at, line, "C...............", lane="wall")
        bass(song, at, line, "r.r.r.rrr.r.r.oa" if big else "r.r.r.r.r.r.r.oa")
        song.chords("pad", at, line, velocity=0.75)
        song.melody("lead", at, melodies[half][0])
        song.melody("lead", at + 4, melodies[half][1])
        song.melody("synthlead", at, melodies[half][0], shift=12 if big and half else 0)
        song.melody("synthlead", at + 4, melodies[half][1], shift=12 if big and half else 0)
        arpeggio(song, "arp", at, line, shape=(0, 2, 1, 3, 2, 4, 3, 1) if half else (0, 1, 2, 3, 4, 3, 2, 1), level=0.75)


def compose():
    song = Song("los-angeles", "BIG SKY RUN", "LOS ANGELES — SUNSET STRIP.ogg", 1.153, bpm=148, bars=96, seed=11)
    song.tone = dict(gain=9, cab=21, bright=0.5, root=ROOT, pluck="banjo", pump=7, width=1.15)
    at = song.form(("intro", 8), ("verse", 16), ("build", 8), ("chorus", 16), ("break", 8), ("second theme", 16),
                   ("lift", 4), ("last chorus", 16), ("turn", 4))

    # Intro: two bars of air for the countdown, a beat from bar 3, the whole band from bar 7.
    line = "C#m C#m/B A G#7sus4 C#m A C#5 B5"
    for b in range(6):
        riff(song, "arp", b, RIFF if b % 2 == 0 else CLIMB, ROOT + 24, 0.75)
    for b in range(2, 6):
        riff(song, "clean", b, RIFF if b % 2 == 0 else CLIMB, ROOT + 12, 0.8)
        song.steps("drums", b, "X...X...X...X...", KICK, 0.9)
        song.steps("drums", b, "..x...x...x...xo", HALF_OPEN, 0.6)
    song.steps("drums", 0, "X...........x..." + "X.......X...X.XX", KICK, 0.8)
    song.steps("drums", 4, "....X.......X...", SNARE, 0.7)
    song.steps("drums", 5, "X...X...X.X.XXXX", SNARE, 0.85)
    bass(song, 2, "A G#7sus4 C#m A", "r.rrr.rrr.rrr.rr", lane="synthbass", level=0.8)
    song.chords("pad", 0, line, velocity=0.6)
    for b in (6, 7):
        riff(song, "rhythm", b, RIFF if b == 6 else ANSWER, ROOT, fifth=True)
    phrase(song, "lead", 7, LEAD, ROOT + 12)
    bass(song, 6, "C#m B", "r..r..r.r.r.r.oa")
    groove(song, 6, 2, "push", fill="toms")

    # Verse: riff below, guitar call above; the second half answers higher and the arpeggio joins.
    v = at["verse"]
    for half in (0, 8):
        for b, pattern in enumerate((RIFF, CLIMB, None, None, RIFF, ANSWER, None, None)):
            if pattern:
                riff(song, "rhythm", v + half + b, pattern, ROOT, 0.85, fifth=True)
        power(song, v + half + 2, "A B", "C..mm.mmC.mmm.mm")
        power(song, v + half + 6, "E B/D#", "C..mm.mmC.mmC.C.")
        bass(song, v + half, VERSE, "r.r.r.r.r.r.r.ra" if half else "r...r.r.r...r.ra")
        song.melody("lead", v + half, ANSWERED if half else CALL, velocity=0.8)
        song.chords("pad", v + half, VERSE, velocity=0.45)
    groove(song, v, 8, "drive", fill="short")
    groove(song, v + 8, 8, "push", fill="toms")
    arpeggio(song, "arp", v + 8, VERSE, level=0.55)
    arpeggio(song, "pluck", v + 8, VERSE, shape=(0, 2, 4, 0, 2, 4, 1, 3), low=61, level=0.8)     # a banjo roll

    # Build: the bass climbs, drums gather, everything opens.
    b = at["build"]
    line = "F#m F#m A A B B G#7sus4 G#7"
    power(song, b, line, "C...............")
    power(song, b + 4, "B B G#7sus4 G#7", "m.m.m.m.m.m.m.m.", lane="rhythm")
    bass(song, b, line, "r.r.r.r.r.r.r.r.")
    song.chords("pad", b, line, velocity=0.8)
    arpeggio(song, "arp", b, line, shape=(0, 1, 2, 3), level=0.7)
    song.melody("synthlead", b, "C#5:4 A4:2 C#5:2 E5:4 C#5:2 E5:2 F#5:4 D#5:2 F#5:2 G#5:4 G#5:2 -:2", velocity=0.7)
    groove(song, b, 4, "toms")
    build(song, b + 4, 4)

    # Chorus.
    c = at["chorus"]
    chorus(song, c, (CHORUS, CHORUS_HOME), ((THEME[0], THEME[1]), (THEME[0], THEME[2])), big=False)
    groove(song, c, 8, "anthem", fill="toms")
    groove(song, c + 8, 8, "anthem", fill="stop")

    # Break: night air, half the weight; the theme's first notes on electric piano.
    k = at["break"]
    line = "Amaj7 Amaj7 E/G# E/G# F#m9 F#m9 G#7sus4 G#7"
    song.chords("pad", k, line, velocity=0.6)
    song.chords("choir", k, line, low=52, high=72, size=3, velocity=0.55)
    song.chords("keys", k, line, low=57, high=76, velocity=0.6, gate=0.95)
    arpeggio(song, "keys", k, line, shape=(0, 2, 3, 2, 4, 3, 2, 3), low=56, rate=0.5, level=0.6)
    song.melody("clean", k, "-:2 C#5:1 ^E5:1 G#5:3 ^E5:1 -:2 B4:1 ^E5:1 D#5:3 B4:1 -:2 A4:1 ^C#5:1 E5:3 C#5:1 ^D#5:4 C5:3 -:1",
                velocity=0.9, vibrato=0.35, long=1.0)                                               # bent notes like a pedal steel
    bass(song, k, line, "r...............", lane="synthbass")
    groove(song, k + 4, 4, "half", level=0.6, crash=False, fill="roll")
    song.steps("drums", k, "X..............." * 4, KICK, 0.7)

    # Second theme: the game's motif as a heavy riff with a flat second, then a solo over rising chords.
    s = at["second theme"]
    for b in range(8):
        shift = (0, 0, 1, 0, 0, 0, 1, -2)[b]
        riff(song, "rhythm", s + b, STRUT, ROOT + shift, 0.95, fifth=True, open_from=-5)
        riff(song, "bass", s + b, STRUT, ROOT + shift, 0.9, open_from=-5)
    song.melody("synthlead", s, "-:4 -:2 G#5:.5 B5:.5 ^C#6:1 -:4 -:2 B5:.5 G#5:.5 E5:1 -:4 -:2 G#5:.5 B5:.5 ^C#6:1 !D6:2 C#6:1 B5:1 G#5:3 -:1", velocity=0.8)
    groove(song, s, 8, "push", fill="toms")
    line = "F#m A C#m C#m F#m A B B"
    power(song, s + 8, line, "C..mm.mmC.mmm.mm")
    bass(song, s + 8, line, "r.rrr.rrr.rrr.oa")
    song.melody("lead", s + 8, SOLO, velocity=0.9, long=1.0)
    song.chords("pad", s + 8, line, velocity=0.6)
    arpeggio(song, "arp", s + 8, line, shape=(0, 1, 2, 3, 4, 3, 2, 1), level=0.55)
    groove(song, s + 8, 8, "push", fill="long")

    # Lift: four bars that hold their breath.
    f = at["lift"]
    line = "A B G#7sus4 G#7"
    power(song, f, "A B", "C...............")
    power(song, f + 2, "G#7sus4 G#7", "m.m.m.m.mmmmmmmm")
    song.lanes["rhythm"] = [n for n in song.lanes["rhythm"] if not f * 4 + 15 <= n.at < f * 4 + 16]
    bass(song, f, line, "r.r.r.r.r.r.....")
    song.chords("pad", f, line, velocity=0.85)
    song.chords("choir", f, line, velocity=0.75)
    build(song, f, 3)
    song.steps("drums", f + 3, "XxxxXxxxXXXX....", SNARE, 0.95)

    # Last chorus: double time, a second wall of guitars, choir, and a high line against the theme.
    z = at["last chorus"]
    chorus(song, z, (CHORUS, CHORUS_HOME), ((THEME[0], THEME[1]), (THEME[0], THEME[2])), big=True)
    for half, line in ((0, CHORUS), (8, CHORUS_HOME)):
        arpeggio(song, "pluck", z + half, line, shape=(0, 2, 4, 0, 2, 4, 1, 3), low=61, level=0.8)
        song.chords("choir", z + half, line, low=57, high=79, velocity=0.8)
        song.melody("strings", z + half, HIGH_LINE_HOME if half else HIGH_LINE, velocity=0.75, shift=12 if half else 0)
    groove(song, z, 8, "anthem", level=1.0, fill="toms")
    groove(song, z + 8, 8, "double", level=1.0, fill="long")

    # Turn: the riff in unison, stops, and the dominant that leads back to the first bar.
    t = at["turn"]
    for b, pattern in enumerate((RIFF, CLIMB, RIFF)):
        riff(song, "rhythm", t + b, pattern, ROOT, fifth=True)
    phrase(song, "lead", t + 2, LEAD, ROOT + 12)
    power(song, t + 3, "G#", "C.....C...C.....")
    bass(song, t, "C#m C#m C#m G#", "r..r..r.r.r.r.oa")
    song.chords("pad", t, "C#m C#m A G#7sus4", velocity=0.6)
    arpeggio(song, "arp", t, "C#m C#m C#m G#7", level=0.6)
    groove(song, t, 3, "push", fill="short")
    song.steps("drums", t + 3, "X.....X...X.....", KICK)
    song.steps("drums", t + 3, "X.....X...X.X.XX", SNARE, 0.9)
    song.add("drums", Note((t + 3) * 4, 3, CRASH, 0.9))

    song.curve("pad", (0, 500), (5.9, 5000), (6, 2500), (at["build"], 1200), (c - 0.01, 9000), (c, 6000), (k - 0.01, 6000), (k, 900), (k + 8, 3000),
               (f, 1500), (z - 0.01, 11000), (z, 8000), (t, 8000), (96, 600))
    song.curve("arp", (0, 700), (5.9, 8000), (v, 3000), (at["build"], 2500), (c, 9000), (t, 9000), (95.9, 900))
    song.curve("mix", (0, -3), (5.9, -2), (6, -1), (v, -2), (v + 8, -1.5), (at["build"], -2), (c - 0.01, -0.5), (c, 0), (k - 0.01, 0), (k, -1), (s - 0.01, -0.5),
               (s, -1), (f, -1.5), (z - 0.26, -0.5), (z - 0.25, -9), (z - 0.01, -9), (z, 0.8), (t - 0.01, 0.8), (t, -1), (96, -2.5))
    song.effects = [("riser", 2, 1), ("impact", 2, 1), ("riser", 6, 3), ("impact", 6, 1), ("riser", c, 4), ("impact", c, 1), ("fall", c, 2), ("impact", k, 1), ("fall", k, 3),
                    ("riser", s, 2), ("impact", s, 1), ("riser", z, 4), ("impact", z, 1), ("fall", z, 2), ("impact", z + 8, 1), ("fall", t + 3, 1)]
    return song
