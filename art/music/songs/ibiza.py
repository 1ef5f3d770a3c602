"""TWILIGHT LAP: C minor, 128 beats a minute. Warm and late: four on the floor, a piano, and a tune that someone whistles on the way home."""
from parts import (BONGO, CLAP, CONGA, CRASH, CRASH_RIDE, HALF_OPEN, HAT, KICK, SHAKER, SLAP, SNARE, TAMBOURINE, TUMBA, arpeggio, bass, build, groove,
                   phrase, power, riff, stabs)
from score import Note, Song

ROOT = 36                                                                               # C2
RIFF = [0, None, None, 0, None, None, 3, None, 0, None, None, 10, None, None, 8, None]  # riff and lead phrase are the synthesised track's
LEAD = [27, 26, 24, 24, 22, 24, 20, 20]
STRUT = [0, None, None, 3, None, None, 5, None, 6, None, None, 5, None, None, 3, None]  # the game's motif
HOUSE_PIANO = "X..x..X.x..x..x."

CLUB = {KICK: "X...X...X...X...", CLAP: "....X.......X...", HALF_OPEN: "..X...X...X...X.", SHAKER: "xoXoxoXoxoXoxoXo"}
BEACH = {KICK: "X...X...X...X...", SNARE: "....x.......x..o", HAT: "..X...X...X...X.", SHAKER: "xoXoxoXoxoXoxoXo",
         CONGA: "..x...xx..x...x.", TUMBA: "...x.......xx...", SLAP: "....x.......x..."}
SUNSET = {**CLUB, SNARE: "....X.......X...", CONGA: "..x...xx..x...x.", TUMBA: "...x.......xx...", TAMBOURINE: "..x...x...x...x."}
LAST_DANCE = {KICK: "X...X...X...X.x.", CLAP: "....X.......X...", SNARE: "....X..o.o..X..o", HALF_OPEN: "..X...X...X...X.", CRASH_RIDE: "X...X...X...X...",
              SHAKER: "xoXoxoXoxoXoxoXo", TAMBOURINE: "..x...x...x...x.", CONGA: "..x...xx..x...x."}

VERSE = "Cm Ab Eb Bb Cm Ab Eb Bb"
CHORUS = "Ab Bb Cm Eb Ab Bb Cm Eb"
CHORUS_HOME = "Ab Bb Cm Eb Ab Bb G Cm"
TUNE = "!Eb5:2.5 C5:.5 Eb5:1 | F5:3 Eb5:.5 C5:.5 | "
ANSWER = "!Ab5:2.5 Eb5:.5 Ab5:1 | Bb5:2 Ab5:.5 F5:1.5 | G5:2.5 Eb5:.5 C5:1 | Bb4:1 Eb5:3 |"
HOME = "!Ab5:2.5 Eb5:.5 Ab5:1 | Bb5:2 D6:2 | !D6:1.5 B5:.5 G5:2 | C6:3 -:1 |"
GUITAR = ("-:1 G4:.5 C5:.5 Eb5:1.5 D5:.5 | C5:2 -:2 | -:1 G4:.5 Bb4:.5 Eb5:1 F5:1 | D5:3 -:1 | "
          "-:1 G4:.5 C5:.5 Eb5:1 G5:1 | Eb5:.5 D5:.5 ^C5:3 | -:1 Bb4:.5 Eb5:.5 G5:1 F5:.5 Eb5:.5 | F5:1.5 D5:.5 Bb4:2 |")


def chorus(song, bar, big):
    """The same two bars of melody four times, and never over the same chords."""
    for half, symbols, ending in ((0, CHORUS, ANSWER), (8, CHORUS_HOME, HOME)):
        at = bar + half
        song.melody("whistle", at, TUNE + TUNE + ending, shift=12)
        song.melody("synthlead", at, TUNE + TUNE + ending, velocity=0.7)
        stabs(song, "keys", at, symbols, HOUSE_PIANO, low=58, high=79, size=5, length=0.6)
        bass(song, at, symbols, "..r...r...r...ro" if not big else "r.r...r.r.r...ro", lane="synthbass")
        bass(song, at, symbols, "r..r..r.r..r..r.")
        song.chords("pad", at, symbols, velocity=0.85)
        power(song, at, symbols, "C..C..C.C..C..C." if big else "C...............", low=36, level=0.85)
        arpeggio(song, "arp", at, symbols, shape=(0, 2, 4, 3, 1, 3, 2, 4), low=63, level=0.5)
        if big:
            power(song, at, symbols, "C...............", low=36, lane="wall")
            song.melody("crowd", at, TUNE + TUNE + ending, shift=-12, velocity=0.9)
            song.melody("lead", at, TUNE + TUNE + ending, velocity=0.8)
            song.melody("strings", at, "C6:4 | Bb5:4 | G5:4 | Bb5:4 | C6:4 | D6:4 | D6:4 | Eb6:4 |" if half else "C5:4 | D5:4 | Eb5:4 | G5:4 | C6:4 | Bb5:4 | G5:4 | G5:4 |",
                        velocity=0.75)


def compose():
    song = Song("ibiza", "TWILIGHT LAP", "IBIZA — SUNSET CLUB.ogg", 1.144, bpm=128, bars=80, seed=83)
    song.tone = dict(gain=7, cab=121, bright=-0.5, root=ROOT, keys="piano", pluck="steel guitar", kit="machine", pump=9, width=1.2)
    song.balance = dict(keys=-4, pad=-6, pluck=-4, rhythm=-7, whistle=-2, synthlead=-10, lead=-5, hands=-10, hats=-11, arp=-10, synthbass=-2, bass=-6, snare=-3,
                        clap=-5, kick=0, crowd=-7, room=-15)
    at = song.form(("intro", 5), ("terrace", 8), ("verse", 8), ("rise", 4), ("chorus", 16), ("sea", 8), ("second theme", 8), ("lift", 4),
                   ("last chorus", 16), ("turn", 3))

    # Intro: steel guitar and someone whistling far off; the kick comes with the cars.
    arpeggio(song, "pluck", 0, "Cm Ab Eb Bb G", shape=(0, 2, 4, 3, 5, 4, 2, 3), low=55, rate=0.5, level=0.85)
    song.melody("whistle", 0, "-:1 G5:.5 C6:.5 Eb6:2 | -:4 |", velocity=0.6)
    song.chords("pad", 0, "Cm Ab Eb Bb G", velocity=0.6)
    song.steps("drums", 2, "X...X...X...X..." * 3, KICK, 0.9)
    song.steps("hands", 2, "xoXoxoXoxoXoxoXo" * 3, SHAKER, 0.8)
    song.steps("drums", 3, "..x...x...x...x." * 2, HAT, 0.8)
    song.steps("drums", 4, "....X...X.X.XXXX", CLAP, 0.8)
    bass(song, 2, "Eb Bb G", "..r...r...r...r.", lane="synthbass", level=0.75)

    # Terrace: the riff on piano, bass and guitar.
    g = at["terrace"]
    line = "Cm Cm Cm Cm Cm Cm Ab Bb"
    for b in range(8):
        riff(song, "rhythm", g + b, RIFF, ROOT, 0.9, fifth=True, open_from=-9)
        phrase(song, "pluck", g + b, RIFF, ROOT + 24, 0.8, 0.25)
        if b % 4 == 3:
            phrase(song, "whistle", g + b, LEAD, ROOT + 24, 0.8)
    stabs(song, "keys", g, line, HOUSE_PIANO, low=58, high=77, size=4, length=0.5)
    bass(song, g, line, "..r...r...r...ro", lane="synthbass")
    bass(song, g, line, "r..r..r.r..r..r.")
    song.chords("pad", g, line, velocity=0.6)
    groove(song, g, 8, CLUB, fill="short")

    # Verse: steel guitar sings, congas talk.
    v = at["verse"]
    song.melody("pluck", v, GUITAR, velocity=1.0)
    song.melody("clean", v, GUITAR, velocity=0.7)
    arpeggio(song, "keys", v, VERSE, shape=(0, 2, 4, 2), low=57, rate=0.5, level=0.55)
    bass(song, v, VERSE, "r.....r...r...r.", lane="synthbass", level=0.8)
    song.chords("pad", v, VERSE, velocity=0.55)
    groove(song, v, 8, BEACH, level=0.85, fill="short", crash=False)

    r = at["rise"]
    line = "Fm Fm G7sus4 G7"
    song.chords("pad", r, line, velocity=0.85)
    stabs(song, "keys", r, line, "X...X...X...X...", low=60, high=81, size=5)
    song.melody("whistle", r, "C6:2 Ab5:1 C6:1 | Eb6:3 C6:1 | D6:2 C6:1 D6:1 | F6:3 -:1 |", velocity=0.7)
    bass(song, r, line, "r...r...r...r...", lane="synthbass")
    build(song, r, 4, 0.4)

    c = at["chorus"]
    chorus(song, c, big=False)
    groove(song, c, 8, CLUB, fill="short")
    groove(song, c + 8, 8, SUNSET, fill="stop")

    # Sea: no kick, piano and whistle, waves of pad.
    k = at["sea"]
    line = "Abmaj7 Abmaj7 Eb/G Eb/G Fm9 Fm9 G7sus4 G7"
    arpeggio(song, "keys", k, line, shape=(0, 2, 3, 4, 5, 4, 3, 2), low=55, rate=0.5, level=0.7)
    song.chords("pad", k, line, velocity=0.7)
    song.chords("choir", k, line, low=50, high=70, size=3, velocity=0.5)
    song.melody("whistle", k, "-:1 Eb5:1 G5:1 C6:1 | Bb5:3 G5:1 | -:1 Eb5:1 G5:1 Bb5:1 | Eb6:3 D6:1 | C6:3 Ab5:1 | G5:2 F5:2 | C6:4 | B5:3 -:1 |", velocity=0.8)
    song.melody("pluck", k, "Ab2:8 | G2:8 | F2:8 | G2:8 |", velocity=0.8)
    song.steps("hands", k + 4, "..x...xx..x...x." * 4, CONGA, 0.7)
    song.steps("hands", k + 4, "...x.......xx..." * 4, TUMBA, 0.7)
    song.steps("hands", k + 4, "o..o..o.o..o..o." * 4, BONGO, 0.7)
    song.steps("drums", k + 6, "X...X...X...X..." "X...X...X.X.XXXX", KICK, 0.8)

    # Second theme: the motif in the piano's rhythm, guitars out of the shadow.
    s = at["second theme"]
    for b in range(8):
        shift = (0, 0, 5, 0, 0, 0, -4, -5)[b]
        riff(song, "rhythm", s + b, STRUT, ROOT + shift, 0.95, fifth=True, open_from=-9)
        riff(song, "synthbass", s + b, STRUT, ROOT + shift, 0.9, open_from=-9)
    stabs(song, "keys", s, "Cm Cm Fm Cm Cm Cm Ab G", "......X.......X.", low=60, high=81, size=5)
    song.melody("lead", s, "-:4 | -:2 G4:.5 C5:.5 ^Eb5:1 | !F5:1.5 Ab5:1.5 F5:1 | ^G5:3 -:1 | -:4 | -:2 C5:.5 Eb5:.5 ^G5:1 | !Ab5:1.5 C6:1.5 Ab5:1 | ^B5:3 -:1 |", velocity=0.9)
    song.chords("pad", s, "Cm Cm Fm Cm Cm Cm Ab G", velocity=0.6)
    groove(song, s, 8, SUNSET, fill="toms")

    f = at["lift"]
    line = "Fm Ab G7sus4 G7"
    song.chords("pad", f, line, velocity=0.9)
    song.chords("choir", f, line, velocity=0.7)
    stabs(song, "keys", f, line, "X..X..X.X..X..X.", low=60, high=81, size=5)
    power(song, f, line, "C...............", low=36)
    song.melody("whistle", f, "Ab5:2 C6:2 | Eb6:3 C6:1 | D6:2 F6:2 | !G6:3 -:1 |", velocity=0.8)
    bass(song, f, line, "r...r...r...r...", lane="synthbass")
    build(song, f, 4, 0.4)

    z = at["last chorus"]
    chorus(song, z, big=True)
    groove(song, z, 8, SUNSET, level=1.0, fill="toms")
    groove(song, z + 8, 8, LAST_DANCE, level=1.0, fill="short")

    t = at["turn"]
    for b in range(2):
        phrase(song, "pluck", t + b, RIFF, ROOT + 24, 0.9, 0.25)
        riff(song, "rhythm", t + b, RIFF, ROOT, 0.8, fifth=True, open_from=-9)
    phrase(song, "whistle", t + 1, LEAD, ROOT + 24, 0.75)
    stabs(song, "keys", t, "Cm Cm G7", HOUSE_PIANO, low=58, high=77, size=4)
    bass(song, t, "Cm Cm G", "..r...r...r...ro", lane="synthbass")
    song.chords("pad", t, "Cm Cm G7", velocity=0.6)
    groove(song, t, 2, CLUB)
    song.add("drums", Note((t + 2) * 4, 3, CRASH, 0.8), Note((t + 2) * 4, 1, KICK, 1.0))

    song.curve("pad", (0, 600), (4.9, 3000), (g, 1500), (v, 2500), (r, 900), (c - 0.01, 9000), (c, 6000), (k, 900), (k + 7.9, 3500), (s, 2500), (f, 1000), (z - 0.01, 11000),
               (z, 8000), (80, 600))
    song.curve("pluck.level", (v - 0.01, 0), (v, 3), (r - 0.01, 3), (r, 0))
    song.curve("mix", (0, -3.5), (4.9, -2), (g, -1), (v, -2.5), (r, -2), (c - 0.01, -1), (c, 0), (k - 0.01, 0), (k, -3), (s - 0.01, -2), (s, -0.8), (f, -1.8),
               (z - 0.01, -0.5), (z, 0.8), (t - 0.01, 0.8), (t, -1), (80, -3.5))
    song.effects = [("riser", g, 2), ("impact", g, 1), ("fall", g, 2), ("riser", c, 4), ("impact", c, 1), ("fall", c, 3), ("impact", k, 1), ("fall", k, 3), ("riser", s, 2),
                    ("impact", s, 1), ("riser", z, 4), ("impact", z, 1), ("fall", z, 3), ("impact", z + 8, 1), ("fall", t + 2, 1)]
    return song
