"""LIGHTS OUT: B flat minor, 160 beats a minute. Dusk in a harbour of raised thirds and flat seconds; then the floodlights come on."""
from parts import (BONGO, CHINA, CRASH, CRASH_RIDE, DAMPED_SURDO, FLOOR, HALF_OPEN, HAT, HIGH_BONGO, KICK, SNARE, SURDO, TAMBOURINE, TOM, TUMBA,
                   arpeggio, bass, build, groove, phrase, power, riff, run, stabs)
from score import Note, Song

ROOT = 34                                                            # Bb1
RIFF = [0, 0, 1, 0, 0, 4, 5, 4, 0, 0, 1, 0, 7, 5, 4, 1]              # riff and lead phrase are the synthesised track's
LEAD = [24, 25, 28, 29, 28, 25, 24, 19]
STRUT = [0, None, 3, None, 5, None, 6, 6, 5, None, 3, None, 0, 0, -2, None]     # the game's motif
DUSK_SCALE = (10, 11, 2, 3, 5, 6, 8)                                 # B flat, flat second, raised third
LIGHT_SCALE = (10, 0, 1, 3, 5, 6, 8)

HANDS_ONLY = {TUMBA: "X.......X.......", HIGH_BONGO: "..X...X.....X.x.", BONGO: "...ox..o.oxo...o", TAMBOURINE: "x.o.x.o.x.o.x.o."}
DUSK = {KICK: "X.......X..x....", SNARE: "............X...", **HANDS_ONLY, HAT: "x.X.x.X.x.X.x.X."}
LION = {SURDO: "X..X..X.X.X.X...", DAMPED_SURDO: "..x..x.....x.xxx", FLOOR: "X..X..X.X.X.X...", CHINA: "X.......X......."}
FLOODLIGHT = {KICK: "X..x..X.X.X..x..", SNARE: "....X.......X..o", CRASH_RIDE: "X...X...X...X...", HALF_OPEN: "..X...X...X...X.", SURDO: "X.......X......."}
FULL_HOUSE = {KICK: "X.X.X.X.X.X.X.xx", SNARE: "....X.......X...", CRASH_RIDE: "X...X...X...X...", HALF_OPEN: "..X...X...X...X.", SURDO: "X.....X.X.......",
              TAMBOURINE: "x.x.X.x.x.x.X.x."}

VERSE = "Bb Bb B Bb Bb Ebm B Bb"
CHORUS = "Gb Ab Bbm Db Gb Ab Bbm F7"
CHORUS_HOME = "Gb Ab Bbm Db Gb Ab Bbm Bbm"
DUSK_SONG = ("Bb4:1 B4:.25 Bb4:.25 D5:.5 Eb5:1 D5:1 | D5:.5 Eb5:.25 D5:.25 B4:.5 Bb4:2.5 | !Gb5:1.5 F5:.25 Eb5:.25 Eb5:1 B4:1 | D5:1.5 B4:.5 Bb4:2 | "
             "Bb4:1 D5:.5 F5:.5 !Ab5:1 F5:1 | Gb5:1.5 F5:.25 Eb5:.25 Bb4:2 | Eb5:.5 Gb5:.5 !B5:1 Gb5:1 Eb5:1 | D5:.5 Eb5:.25 D5:.25 B4:1 Bb4:2 |")
THEME = "!Db5:2 Bb4:1 Db5:1 | !Eb5:2 C5:1 Eb5:1 | !F5:2 Gb5:.25 F5:.25 Eb5:.5 Db5:1 | F5:1 ^Ab5:3 |"
RISING = "!Bb5:2 Ab5:.5 Gb5:.5 Db5:1 | !C6:2 Bb5:.5 Ab5:.5 Eb5:1 | !Db6:1.5 C6:.5 Bb5:1 F5:1 | ^A5:3 -:1 |"
HOME = "!Db6:1.5 Bb5:.5 Db6:2 | !C6:1.5 Ab5:.5 ^Eb6:2 | !F6:3 Eb6:.5 Db6:.5 | C6:1 Db6:1 Bb5:2 |"


def chorus(song, bar, big):
    for half, symbols, ending in ((0, CHORUS, RISING), (8, CHORUS_HOME, HOME)):
        at = bar + half
        power(song, at, symbols, "C.....C.C...C.mm" if big else "C.......C.mm.mmm", low=34)
        if big:
            power(song, at, symbols, "C...............", low=34, lane="wall")
            song.chords("choir", at, symbols, low=57, high=79, velocity=0.8)
        bass(song, at, symbols, "r.r.r.r.r.r.r.oa" if big else "r..r..r.r.r.r.ra")
        song.melody("lead", at, THEME + ending, shift=0 if big else -12 * (half == 8))
        song.melody("synthlead", at, THEME + ending)
        song.chords("pad", at, symbols, velocity=0.7)
        stabs(song, "strings", at, symbols, "X..X..X.......x.", low=67, high=86, length=0.3, level=0.95)
        arpeggio(song, "pluck", at, symbols, shape=(0, 1, 2, 3, 4, 5, 6, 5), low=61, rate=0.25, level=0.7)


def compose():
    song = Song("hong-kong", "LIGHTS OUT", "HONG KONG — HARBOUR NEON.ogg", 1.141, bpm=160, bars=100, seed=73)
    song.tone = dict(gain=11, cab=109, bright=0.0, root=ROOT, pluck="harp", keys="vibraphone", brass="suona", kit="arena", pump=4, width=1.15)
    song.balance = dict(pluck=-6, hands=-5.5, brass=-10, strings=-6, keys=-7, pad=-9, toms=-3)
    at = song.form(("intro", 7), ("harbour", 8), ("verse", 16), ("dusk", 4), ("chorus", 16), ("water", 8), ("lion dance", 8), ("second theme", 8),
                   ("lift", 4), ("last chorus", 16), ("turn", 5))

    # Intro: harp and vibraphone over still water; hand drums leave with the cars.
    run(song, "pluck", 1, DUSK_SCALE, 82, 2)
    run(song, "pluck", 2, DUSK_SCALE, 86, 2)
    song.melody("keys", 0, "Bb4:2 D5:2 | Eb5:1 D5:1 B4:2 |", velocity=0.8)
    song.chords("pad", 0, "Bb Bb Bb B Bb B F7", velocity=0.5)
    for b in range(2, 7):
        phrase(song, "pluck", b, RIFF, ROOT + 24, 0.8, 0.25)
        for key, steps in HANDS_ONLY.items():
            song.steps("hands", b, steps, key, 0.9)
    song.melody("strings", 4, "Bb5:4 | B5:4 | C6:2 Eb6:2 |", velocity=0.7)
    bass(song, 2, "Bb B Bb B F", "r..r.r..r.r.r..r", level=0.8)
    song.steps("drums", 4, "X.......X......." "X...X...X...X..." "X.X.X.X.XXXXXXXX", FLOOR, 0.85)
    song.steps("drums", 6, "x.x.x.x.xxxxXXXX", SNARE, 0.8)

    h = at["harbour"]
    for b in range(8):
        riff(song, "rhythm", h + b, RIFF, ROOT, fifth=False)
        if b % 4 == 3:
            phrase(song, "lead", h + b, LEAD, ROOT + 12)
            phrase(song, "brass", h + b, LEAD, ROOT + 24, 0.9)
    bass(song, h, "Bb Bb Bb Bb Bb Bb B Bb", "r..r.r..r.r.r..r")
    stabs(song, "strings", h, "Bb Bb Bb B Bb Bb B F7", "X..............." "X.....X.........", low=67, high=86)
    groove(song, h, 8, {**FLOODLIGHT, HIGH_BONGO: "..X...X.....X.x."}, fill="toms")

    # Verse: hand drums, a reed over the roofs, then guitar with it.
    v = at["verse"]
    for half in (0, 8):
        bass(song, v + half, VERSE, "r..r.r..r.r.r..r")
        song.chords("pad", v + half, VERSE, velocity=0.45)
        power(song, v + half, VERSE, "m..m.m..m.m.m..m" if half == 0 else "C..m.m..C.m.m..m", low=34, level=0.75)
    song.melody("lead", v, DUSK_SONG, velocity=0.8)
    song.melody("keys", v, DUSK_SONG, velocity=0.8)
    song.melody("brass", v + 8, DUSK_SONG, velocity=0.9)
    song.melody("lead", v + 8, DUSK_SONG, velocity=0.9, shift=12)
    for b in (4, 8, 12):
        run(song, "pluck", v + b, DUSK_SCALE, 82 + b % 8, 2)
    arpeggio(song, "pluck", v + 8, VERSE, shape=(0, 2, 4, 2), low=61, rate=0.25, level=0.5)
    groove(song, v, 8, DUSK, level=0.85, fill="short", lean=False)
    groove(song, v + 8, 8, {**DUSK, SNARE: "....X.......X..o"}, level=0.92, fill="roll", lean=False)

    d = at["dusk"]
    line = "Ebm Gb F7 F7"
    power(song, d, line, "C...............", low=34)
    bass(song, d, line, "r.r.r.r.r.r.r.r.")
    song.chords("pad", d, line, velocity=0.8)
    song.melody("strings", d, "Gb5:4 | Bb5:4 | A5:4 | C6:3 -:1 |", velocity=0.85)
    run(song, "pluck", d + 4, LIGHT_SCALE, 94, 4)
    build(song, d, 4)

    c = at["chorus"]
    chorus(song, c, big=False)
    groove(song, c, 8, FLOODLIGHT, fill="toms")
    groove(song, c + 8, 8, FLOODLIGHT, fill="stop")

    # Water: neon on the harbour.
    k = at["water"]
    line = "Gbmaj7 Gbmaj7 Ebm9 Ebm9 Bbm9 Bbm9 F7sus4 F7"
    song.chords("keys", k, line, low=58, high=77, velocity=0.65)
    song.chords("pad", k, line, velocity=0.5)
    song.chords("choir", k, line, low=50, high=70, size=3, velocity=0.5)
    arpeggio(song, "pluck", k, line, shape=(0, 2, 4, 6, 5, 3, 4, 2), low=54, rate=0.5, level=0.75)
    song.melody("clean", k, "-:2 Bb4:1 Db5:1 | ^F5:3 Db5:1 | -:2 Bb4:1 Gb4:1 | ^Db5:3 Bb4:1 | -:2 F4:1 Bb4:1 | ^Db5:2 C5:1 Bb4:1 | C5:4 | ^Eb5:3 -:1 |", velocity=0.9)
    bass(song, k, line, "r.........r.....", lane="synthbass", level=0.7)
    song.steps("hands", k + 4, "X.......X......." * 4, TUMBA, 0.7)
    song.steps("hands", k + 4, "..X...X.....X.x." * 4, HIGH_BONGO, 0.6)

    # Lion dance: big drums, cymbals and the reed; the guitars only stamp.
    n = at["lion dance"]
    for b in range(8):
        for key, steps in LION.items():
            song.steps("hands" if key in (SURDO, DAMPED_SURDO) else "drums", n + b, steps, key, 0.95)
        song.steps("hands", n + b, "x.oxx.oxx.oxx.ox", BONGO, 0.7)
    song.melody("brass", n, "-:8 | Bb4:.5 B4:.5 D5:1 Eb5:.5 D5:.5 B4:1 | Bb4:4 | -:4 | F5:.5 Gb5:.5 F5:.5 Eb5:.5 D5:1 B4:1 | !Bb4:2 D5:2 | F5:4 |", velocity=0.95)
    power(song, n + 4, "Bb Bb B Bb", "C..C..C.C.C.C...", low=34)
    bass(song, n + 4, "Bb Bb B Bb", "r..r..r.r.r.r...")
    song.steps("drums", n + 7, "x.x.x.x.xxxxXXXX", SNARE, 0.9)

    s = at["second theme"]
    for b in range(8):
        shift = (0, 0, 1, 0, 0, 0, -4, -5)[b]
        riff(song, "rhythm", s + b, STRUT, ROOT + 12 + shift, 0.95, fifth=True, open_from=-9)
        riff(song, "bass", s + b, STRUT, ROOT + shift, 0.9, open_from=-9)
    song.melody("lead", s, "-:4 | -:2 F5:.5 Ab5:.5 ^Bb5:1 | !B5:2 Gb5:1 Eb5:1 | ^F5:3 -:1 | -:4 | -:2 Bb5:.5 Db6:.5 ^Eb6:1 | !Db6:2 Bb5:1 Gb5:1 | ^A5:3 -:1 |", velocity=0.9)
    stabs(song, "strings", s, "Bbm Bbm B Bbm Bbm Bbm Gb F", "X..............." "X...X...........", low=67, high=86)
    groove(song, s, 8, FLOODLIGHT, fill="toms")

    f = at["lift"]
    line = "Ebm Gb F7 F7"
    power(song, f, line, "C...............", low=34)
    bass(song, f, line, "r.r.r.r.r.r.r.r.")
    song.chords("pad", f, line, velocity=0.85)
    song.chords("choir", f, line, velocity=0.75)
    stabs(song, "strings", f, line, "X..X..X.X..X..X.", low=67, high=86)
    run(song, "pluck", f + 4, LIGHT_SCALE, 94, 4)
    build(song, f, 4)
    for b in range(4):
        song.steps("hands", f + b, "X..X..X.X.X.X...", SURDO, 0.9)

    z = at["last chorus"]
    chorus(song, z, big=True)
    groove(song, z, 8, FLOODLIGHT, level=1.0, fill="toms")
    groove(song, z + 8, 8, FULL_HOUSE, level=1.0, fill="long", lean=False)
    run(song, "pluck", z + 8, LIGHT_SCALE, 94, 2)

    # Turn: one lamp after the other goes out.
    t = at["turn"]
    for b in range(3):
        riff(song, "rhythm", t + b, RIFF, ROOT)
    phrase(song, "lead", t + 2, LEAD, ROOT + 12)
    bass(song, t, "Bb B Bb B F", "r..r.r..r.r.r..r")
    phrase(song, "pluck", t + 3, RIFF, ROOT + 24, 0.8, 0.25)
    song.chords("pad", t, "Bb B Bb B F7", velocity=0.55)
    groove(song, t, 3, FLOODLIGHT, fill="short")
    groove(song, t + 3, 2, HANDS_ONLY, crash=False, level=0.9)
    song.add("drums", Note((t + 3) * 4, 3, CRASH, 0.9), Note((t + 3) * 4, 1, KICK, 1.0), Note((t + 3) * 4, 1, TOM, 0.9))

    song.curve("pad", (0, 500), (6.9, 3500), (h, 1500), (d, 900), (c - 0.01, 10000), (c, 7000), (k, 900), (s, 2500), (f, 1200), (z - 0.01, 11000), (z, 8000), (100, 500))
    song.curve("hands.level", (0, 6), (6.99, 6), (h, 0), (v - 0.01, 0), (v, 7), (d - 0.01, 7), (d, 0), (k, 7), (n - 0.01, 7), (n, 0), (t + 2.99, 0), (t + 3, 6))
    song.curve("mix", (0, -3.5), (6.9, -1.5), (h, -1), (v, -2.5), (v + 8, -1.7), (d, -2), (c - 0.01, -0.8), (c, 0), (k - 0.01, 0), (k, -3), (n - 0.01, -2.5), (n, -1.2),
               (s, -0.7), (f, -1.5), (z - 0.01, -0.5), (z, 0.8), (t - 0.01, 0.8), (t, -1), (t + 3, -1.5), (100, -3.5))
    song.effects = [("impact", 2, 1), ("riser", h, 2), ("impact", h, 1), ("riser", c, 3), ("impact", c, 1), ("fall", c, 2), ("impact", k, 1), ("fall", k, 2),
                    ("impact", n, 1), ("impact", s, 1), ("riser", z, 4), ("impact", z, 1), ("fall", z, 2), ("impact", z + 8, 1), ("fall", t + 3, 2)]
    return song
