"""SLIPSTREAM: D minor, 172 beats a minute. Sleek and electronic: a breakbeat, a growling saw bass, one phrase that climbs step by step."""
from parts import CLAP, CRASH, CRASH_RIDE, HALF_OPEN, HAT, KICK, RIDE, SHAKER, SNARE, TAMBOURINE, arpeggio, bass, build, groove, phrase, power, riff, stabs
from score import Note, Song

ROOT = 38                                                          # D2
RIFF = [0, 3, 0, 5, 0, 7, 0, 8, 0, 10, 0, 12, 0, 14, 0, 15]        # riff and lead phrase are the synthesised track's
LEAD = [15, 19, 17, 20, 19, 22, 24, 27]
STRUT = [0, None, 0, 3, None, 3, 5, None, 6, None, None, 5, None, 5, 3, None]     # the game's motif

TWO_STEP = {KICK: "X.........X.....", SNARE: "....X..o.o..X..o", HAT: "X.xxX.xxX.xxX.xx", SHAKER: "oxoxoxoxoxoxoxox"}
BREAK = {KICK: "X.X.......XX....", SNARE: "....X..o.o..X.oo", RIDE: "X...X...X...X...", HAT: "..x...x...x...x.", SHAKER: "oxoxoxoxoxoxoxox"}
HALF = {KICK: "X.....x.........", SNARE: "........X.......", HAT: "x.x.x.x.x.xxx.x.", SHAKER: "..x...x...x...x."}
DOUBLE = {KICK: "X...X...X...X.X.", SNARE: "..X...X...X...X.", CRASH_RIDE: "X...X...X...X...", HALF_OPEN: "..X...X...X...X.", TAMBOURINE: "..X...X...X...X."}

VERSE = "Dm Dm Bb Bb F F C C"
CHORUS = "Bb F C Dm Bb F C Dm"
STEPS_LOW = ("!D4:.75 C4:.75 D4:.5 F4:2 | !F4:.75 E4:.75 F4:.5 A4:2 | !G4:.75 F4:.75 G4:.5 C5:2 | !A4:.75 G4:.75 A4:.5 D5:2 | "
             "!Bb4:.75 A4:.75 Bb4:.5 D5:2 | !C5:.75 Bb4:.75 C5:.5 F5:2 | !E5:.75 D5:.75 E5:.5 G5:2 | !F5:.75 E5:.75 F5:.5 A5:2 |")
STEPS_HIGH = ("!D5:.75 C5:.75 D5:.5 F5:2 | !F5:.75 E5:.75 F5:.5 A5:2 | !G5:.75 F5:.75 G5:.5 C6:2 | !A5:.75 G5:.75 A5:.5 D6:2 | "
              "!Bb5:.75 A5:.75 Bb5:.5 D6:2 | !C6:.75 Bb5:.75 C6:.5 F6:2 | !E6:1.5 D6:.5 C6:1 G5:1 | !A5:.5 C6:.5 D6:3 |")
VERSE_LINE = ("-:2 A4:.5 C5:.5 D5:1 | F5:1.5 E5:.5 C5:2 | -:2 Bb4:.5 C5:.5 D5:1 | F5:1.5 G5:.5 D5:2 | "
              "-:2 A4:.5 C5:.5 F5:1 | A5:1.5 G5:.5 F5:2 | -:2 G5:.5 E5:.5 C5:1 | D5:1.5 E5:.5 G4:2 |")


def chorus(song, bar, big):
    for half, melody in ((0, STEPS_LOW), (8, STEPS_HIGH)):
        at = bar + half
        bass(song, at, CHORUS, "r.....r...r.r.oa" if big else "r.....r...r.....", lane="synthbass")
        song.chords("pad", at, CHORUS, velocity=0.8)
        song.melody("synthlead", at, melody)
        arpeggio(song, "arp", at, CHORUS, shape=(0, 2, 1, 3, 2, 4, 3, 5), low=62, level=0.65)
        stabs(song, "brass", at, CHORUS, "X.....X.........", size=4, level=0.7)
        song.chords("robot", at, CHORUS, low=50, high=69, size=3, velocity=0.75, gate=0.9)
        power(song, at, CHORUS, "C.....C...C.C..." if big else "C...............", low=38)
        if big:
            power(song, at, CHORUS, "C.......C.......", low=38, lane="wall")
            song.melody("lead", at, melody, shift=12 if half == 0 else 0)
            song.melody("strings", at, "D5:4 | C5:4 | E5:4 | F5:4 | F5:4 | A5:4 | G5:4 | A5:4 |", velocity=0.7)


def compose():
    song = Song("seoul", "SLIPSTREAM", "SEOUL — KIMCHI PREMIUM.ogg", 1.125, bpm=172, bars=108, seed=67)
    song.tone = dict(gain=10, cab=97, bright=0.5, root=ROOT, kit="machine", synthbass="reese", pump=8, width=1.2)
    song.balance = dict(rhythm=-7, synthbass=-1.5, pad=-6.5, arp=-6, robot=-7, synthlead=-2.5, brass=-10, hands=-13, hats=-11, room=-15)
    at = song.form(("intro", 7), ("roll out", 8), ("verse", 16), ("ascent", 8), ("chorus", 16), ("float", 8), ("second theme", 16), ("lift", 8),
                   ("last chorus", 16), ("turn", 5))

    # Intro: the riff's staircase behind a closed filter; a pulse from bar 3; everything from bar 8.
    for b in range(7):
        phrase(song, "arp", b, RIFF, ROOT + 24, 0.75, 0.25)
    song.chords("pad", 0, "Dm Dm Dm Dm Bb C A7sus4", velocity=0.6)
    song.steps("drums", 2, "X...X...X...X..." * 5, KICK, 0.85)
    song.steps("drums", 4, "..x...x...x...x." * 3, HAT, 0.8)
    song.steps("drums", 5, "....X.......X..." "X...X...X.X.XXXX", CLAP, 0.8)
    bass(song, 4, "Bb C A", "r.......r.......", lane="synthbass", level=0.7)

    r = at["roll out"]
    for b in range(8):
        phrase(song, "arp", r + b, RIFF, ROOT + 24, 0.8, 0.25)
        if b % 4 == 3:
            phrase(song, "synthlead", r + b, LEAD, ROOT + 12)
    bass(song, r, "Dm Dm Dm C Dm Dm Bb C", "r.....r...r..r.a", lane="synthbass")
    stabs(song, "brass", r, "Dm Dm Dm C Dm Dm Bb C", "X..............." "......X.........", size=4)
    groove(song, r, 8, TWO_STEP, fill="short", lean=False)

    # Verse: cool and close; a machine answers in the gaps.
    v = at["verse"]
    for half in (0, 8):
        bass(song, v + half, VERSE, "r.....r...r....." if half == 0 else "r.....r.o.r..r.a", lane="synthbass")
        song.chords("pad", v + half, VERSE, velocity=0.55)
        arpeggio(song, "arp", v + half, VERSE, shape=(0, 1, 2, 4, 3, 2, 1, 3), low=62, level=0.5 + 0.02 * half)
    song.melody("synthlead", v, VERSE_LINE, velocity=0.75)
    song.melody("clean", v + 8, VERSE_LINE, velocity=0.9)
    song.melody("synthlead", v + 8, VERSE_LINE, velocity=0.65, shift=12)
    for b in (1, 3, 5, 7, 9, 11, 13, 15):
        stabs(song, "robot", v + b, VERSE.split()[b % 8], "..........x.x.x.", low=50, high=69, length=0.45)
    groove(song, v, 8, TWO_STEP, level=0.88, fill="short", lean=False)
    groove(song, v + 8, 8, BREAK, level=0.92, fill="roll", lean=False)

    # Ascent: the phrase is only hinted at, one step higher every bar.
    a = at["ascent"]
    line = "Gm Gm Bb Bb C C A7sus4 A7"
    song.chords("pad", a, line, velocity=0.8)
    bass(song, a, line, "r...r...r...r...", lane="synthbass")
    song.melody("synthlead", a, "D5:.75 C5:.75 D5:2.5 | D5:.75 C5:.75 D5:2.5 | F5:.75 Eb5:.75 F5:2.5 | F5:.75 Eb5:.75 F5:2.5 | "
                                "G5:.75 F5:.75 G5:2.5 | G5:.75 F5:.75 G5:2.5 | A5:.75 G5:.75 A5:2.5 | A5:.5 A5:.5 A5:.5 A5:.5 A5:1 -:1 |", velocity=0.7)
    arpeggio(song, "arp", a, line, shape=(0, 1, 2, 3), low=62, level=0.7)
    song.steps("drums", a, "X...X...X...X..." * 4, KICK, 0.9)
    song.steps("drums", a, "....X.......X..." * 4, CLAP, 0.85)
    build(song, a + 4, 4)

    c = at["chorus"]
    chorus(song, c, big=False)
    groove(song, c, 8, BREAK, level=1.0, fill="toms", lean=False)
    groove(song, c + 8, 8, BREAK, level=1.0, fill="stop", lean=False)

    # Float: no ground under the wheels; a machine sings.
    k = at["float"]
    line = "Bbmaj7 Bbmaj7 F/A F/A Gm9 Gm9 A7sus4 A7"
    song.chords("robot", k, line, low=52, high=72, size=4, velocity=0.8)
    song.chords("pad", k, line, velocity=0.5)
    song.chords("keys", k, line, low=60, high=79, velocity=0.6)
    song.melody("clean", k, "-:2 D5:1 F5:1 | A5:3 F5:1 | -:2 C5:1 F5:1 | A5:2 G5:2 | -:2 D5:1 F5:1 | A5:3 F5:1 | G5:2 E5:2 | E5:2 C#5:2 |", velocity=0.85)
    arpeggio(song, "arp", k + 4, "Gm9 Gm9 A7sus4 A7", low=62, level=0.5)
    song.steps("hands", k + 4, "oxoxoxoxoxoxoxox" * 4, SHAKER, 0.7)
    song.steps("drums", k + 7, "X...X...X.X.XXXX", SNARE, 0.8)

    # Second theme: half the tempo, twice the weight: the motif on bass and guitars, then the break returns under it.
    s = at["second theme"]
    for b in range(16):
        shift = (0, 0, 1, 0, 0, 0, -4, -5)[b % 8]
        riff(song, "synthbass", s + b, STRUT, ROOT + shift, 0.95, open_from=-9)
        riff(song, "rhythm", s + b, STRUT, ROOT + shift, 0.9, fifth=True, open_from=-9)
    song.melody("synthlead", s, "-:8 | !Eb5:2 Bb4:1 G4:1 | A4:3 -:1 | -:8 | !F5:2 D5:1 Bb4:1 | E5:2 C#5:2 |", velocity=0.85)
    song.melody("synthlead", s + 8, "-:2 A5:.5 C6:.5 !D6:1 | -:2 D6:.5 C6:.5 A5:1 | !Bb5:1.5 G5:1.5 Eb5:1 | A5:3 -:1 | "
                                    "-:2 A5:.5 C6:.5 !D6:1 | -:2 F6:.5 D6:.5 C6:1 | !D6:1.5 Bb5:1.5 F5:1 | E5:1 G5:1 A5:2 |", velocity=0.9)
    arpeggio(song, "arp", s + 8, "Dm Dm Eb Dm Dm Dm Bb A", low=62, level=0.55)
    stabs(song, "robot", s, "Dm Dm Eb Dm Dm Dm Bb A", "X..............." "........X...X...", low=50, high=69, length=0.7)
    groove(song, s, 8, HALF, level=1.0, fill="roll", lean=False)
    groove(song, s + 8, 8, BREAK, level=1.0, fill="toms", lean=False)

    f = at["lift"]
    line = "Gm Gm Bb Bb C C A7sus4 A7"
    song.chords("pad", f, line, velocity=0.85)
    song.chords("choir", f, line, velocity=0.7)
    song.chords("robot", f, line, low=50, high=69, size=3, velocity=0.7)
    bass(song, f, line, "r...r...r...r...", lane="synthbass")
    phrase(song, "synthlead", f + 4, LEAD, ROOT + 12, 0.7)
    phrase(song, "synthlead", f + 5, LEAD, ROOT + 14, 0.75)
    song.melody("synthlead", f + 6, "A5:.5 A5:.5 A5:.5 A5:.5 A5:.5 A5:.5 A5:.5 A5:.5 | A5:.25 A5:.25 A5:.25 A5:.25 A5:.25 A5:.25 A5:.25 A5:.25 A5:1 -:1 |", velocity=0.8)
    arpeggio(song, "arp", f, line, shape=(0, 1, 2, 3, 4, 5, 4, 3), low=62, level=0.7)
    build(song, f, 7)
    song.steps("drums", f + 7, "XxxxXxxxXXXX....", SNARE, 0.95)

    z = at["last chorus"]
    chorus(song, z, big=True)
    groove(song, z, 8, {**BREAK, CRASH_RIDE: "X...X...X...X..."}, level=1.0, fill="toms", lean=False)
    groove(song, z + 8, 8, DOUBLE, level=1.0, fill="long", lean=False)

    t = at["turn"]
    for b in range(5):
        phrase(song, "arp", t + b, RIFF, ROOT + 24, 0.8, 0.25)
    phrase(song, "synthlead", t + 3, LEAD, ROOT + 12)
    bass(song, t, "Dm Dm Dm Bb A", "r.....r...r..r.a", lane="synthbass")
    song.chords("pad", t, "Dm Dm Dm Bb A7", velocity=0.6)
    groove(song, t, 4, TWO_STEP, fill="short", lean=False)
    song.add("drums", Note((t + 4) * 4, 3, CRASH, 0.9), Note((t + 4) * 4, 1, KICK, 1.0))

    song.curve("pad", (0, 400), (6.9, 5000), (r, 1500), (a, 900), (c - 0.01, 10000), (c, 7000), (k, 900), (s, 2500), (f, 900), (z - 0.01, 12000), (z, 9000), (108, 400))
    song.curve("arp", (0, 500), (6.9, 9000), (v, 2500), (a, 2000), (c, 9000), (k, 2500), (s + 8, 6000), (f, 2000), (z, 10000), (t, 9000), (107.9, 500))
    song.curve("mix", (0, -3.5), (6.9, -1.5), (r, -1), (v, -2.2), (v + 8, -1.6), (a, -2), (c - 0.01, -1), (c, 0), (k - 0.01, 0), (k, -3), (s - 0.01, -1.5),
               (s, -0.8), (f, -2), (z - 0.01, -0.5), (z, 0.8), (t - 0.01, 0.8), (t, -0.8), (108, -3.5))
    song.effects = [("riser", r, 4), ("impact", r, 1), ("fall", r, 2), ("riser", c, 4), ("impact", c, 1), ("fall", c, 2), ("impact", k, 1), ("fall", k, 4),
                    ("riser", s, 2), ("impact", s, 1), ("impact", s + 8, 1), ("riser", z, 6), ("impact", z, 1), ("fall", z, 2), ("impact", z + 8, 1),
                    ("impact", t + 4, 1), ("fall", t + 4, 1)]
    return song
