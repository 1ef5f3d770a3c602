"""FLAT OUT: G minor, 134 beats a minute. Punk rock with its collar up: three shouted notes, a rock organ, claps from the terraces."""
from parts import CLAP, CRASH, HALF_OPEN, HAT, KICK, SNARE, TAMBOURINE, bass, build, groove, phrase, power, riff, stabs
from score import Note, Song

ROOT = 43                                                        # G2
RIFF = [0, 0, 0, 3, 3, 3, 5, 5, 0, 0, 0, 3, 3, 3, 8, 10]         # riff and lead phrase are the synthesised track's
LEAD = [27, 27, 27, 24, 29, 29, 27, 24]
HOOK = "G4:.75 Bb4:.75 C5:.5 !Db5:.5 C5:.5 Bb4:1 |"              # the game's motif, here as a swaggering guitar hook

PUNK = {KICK: "X......xX.x.....", SNARE: "....X.......X...", HAT: "X.x.X.x.X.x.X.x."}
SKANK = {KICK: "X...X...X...X...", SNARE: "....X.......X..o", HAT: "..X...X...X...X."}
TERRACE = {KICK: "X.....x.X.x...x.", SNARE: "....X.......X...", HALF_OPEN: "X.x.X.x.X.x.X.x.", CLAP: "....X.......X...", TAMBOURINE: "x.x.X.x.x.x.X.x."}
POGO = {KICK: "X...X...X...X.x.", SNARE: "..X...X...X...X.", HALF_OPEN: "X...X...X...X..."}

VERSE = "Gm Gm Bb F Gm Gm Eb F"
CHORUS = "Eb F Gm Bb Eb F Gm Gm"
CHORUS_OPEN = "Eb F Gm Bb Eb F D D"
SHOUT = "!Bb4:1 !Bb4:1 !Eb5:2 | -:4 | !Bb4:1 !Bb4:1 !D5:2 | -:4 | !Bb4:1 !Eb5:1 !G5:2 | !F5:1 !G5:1 !A5:2 |"
SHOUT_HOME = SHOUT + "!Bb5:3 A5:.5 G5:.5 | F5:1 D5:1 !G5:2 |"
SHOUT_OPEN = SHOUT + "!F#5:1 !A5:1 !D5:2 | ^A5:3 -:1 |"
REPLY = "-:4 | C5:.5 D5:.5 Eb5:.5 C5:.5 A4:1 F4:1 | -:4 | F5:.5 Eb5:.5 D5:.5 C5:.5 ^Bb4:2 | -:4 | -:4 | -:4 | -:4 |"
HOOK_VERSE = HOOK + "G4:2 -:2 |" + "F4:.75 Bb4:.75 D5:.5 F5:.5 D5:.5 Bb4:1 | A4:2 C5:1 A4:1 |"
HOOK_END = HOOK + "Bb4:.5 G4:.5 F4:.5 D4:.5 G4:2 |" + "G4:.75 Bb4:.75 Eb5:.5 ^G5:1 Eb5:.5 Bb4:.5 | A4:1 C5:1 ^F5:1.5 -:.5 |"


def chorus(song, bar, symbols, shout, big):
    power(song, bar, symbols, "C.CCC.CCC.CCC.CC" if big else "C.C.C.C.C.C.C.CC", low=40)
    if big:
        power(song, bar, symbols, "C.......C.......", low=40, lane="wall")
    bass(song, bar, symbols, "r.r.r.r.r.r.r.ra")
    song.melody("crowd", bar, shout, velocity=0.95)
    song.melody("crowd", bar, shout, velocity=0.95, shift=-12)
    song.melody("synthlead", bar, shout, velocity=0.6)
    song.melody("lead", bar, REPLY, velocity=0.95)
    song.chords("keys", bar, symbols, low=58, high=77, velocity=0.75)


def compose():
    song = Song("london", "FLAT OUT", "LONDON — CROWN COURT.ogg", 1.128, bpm=134, bars=86, seed=41)
    song.tone = dict(gain=7, cab=71, bright=1.0, root=ROOT - 12, keys="rock organ", kit="street", pump=1, width=1.2)
    song.balance = dict(keys=-7, crowd=-2, synthlead=-11, clap=-6, hats=-10.5, rhythm=-1, clean=-3, snare=0, hands=-12)
    at = song.form(("intro", 6), ("hook", 8), ("verse", 8), ("chorus", 8), ("second verse", 8), ("second chorus", 8), ("terrace", 8), ("second theme", 8),
                   ("lift", 4), ("last chorus", 16), ("turn", 4))

    # Intro: one guitar, then claps and a stamping foot; the rest falls in on bar 7.
    for b in range(6):
        riff(song, "rhythm" if b > 1 else "clean", b, RIFF, ROOT, 0.9, fifth=b > 1)
    song.steps("drums", 0, "........X...X...", SNARE, 0.6)
    song.steps("drums", 1, "X...X...X.X.XXXX", SNARE, 0.75)
    song.steps("drums", 2, "X...X...X...X..." * 4, KICK, 0.95)
    song.steps("drums", 2, "....X.......X..." * 4, CLAP, 0.9)
    song.steps("drums", 2, "..x...x...x...x." * 4, HAT, 0.7)
    song.melody("crowd", 4, "-:4 | -:1 !D5:1 !D5:1 !G5:1 |", velocity=0.95)
    song.steps("drums", 5, "....X...X...X.XX", SNARE, 0.9)
    bass(song, 4, "Gm Gm", "r.r.r.r.r.r.r.ra")

    h = at["hook"]
    for b in range(8):
        riff(song, "rhythm", h + b, RIFF, ROOT, fifth=True)
        if b % 4 == 3:
            phrase(song, "lead", h + b, LEAD, ROOT)
            phrase(song, "keys", h + b, LEAD, ROOT, 0.9)
    bass(song, h, "Gm Gm Gm Gm Gm Gm Gm Gm", "r..rr.f.r..rr.ta")
    groove(song, h, 8, PUNK, fill="short")
    stabs(song, "keys", h, "Gm Gm Gm F Gm Gm Gm F", "X.....X.........", low=58, high=77, size=4)

    # Verse: bass, drums and a guitar hook; chords only where they hurt.
    v = at["verse"]
    bass(song, v, VERSE, "r.r.r.r.r.r.r.ra")
    power(song, v, VERSE, "s.....s.........", low=40)
    song.melody("clean", v, HOOK_VERSE + HOOK_END, velocity=0.95)
    song.melody("lead", v, HOOK_VERSE + HOOK_END, velocity=0.8)
    groove(song, v, 8, PUNK, level=0.88, fill="toms")

    c = at["chorus"]
    chorus(song, c, CHORUS, SHOUT_HOME, big=False)
    groove(song, c, 8, TERRACE, fill="stop")

    # Second verse: the same street an hour later, off the beat, organ between the bars.
    w = at["second verse"]
    bass(song, w, VERSE, "r...f...o...f.a.")
    stabs(song, "keys", w, VERSE, "..X...X...X...X.", low=58, high=77, size=4, length=0.3)
    stabs(song, "clean", w, VERSE, "..x...x...x...x.", low=60, high=79, length=0.22)
    song.melody("lead", w, HOOK_VERSE + HOOK_END, shift=12, velocity=0.8)
    groove(song, w, 8, SKANK, level=0.85, fill="roll")
    song.melody("crowd", w + 3, "-:2 !C5:1 !C5:1 |", velocity=0.9)

    d = at["second chorus"]
    chorus(song, d, CHORUS_OPEN, SHOUT_OPEN, big=False)
    groove(song, d, 8, TERRACE, level=0.95, fill="toms")

    # Terrace: claps, feet and voices; the guitar comes back as if from the next pub.
    k = at["terrace"]
    chant = "!G4:1 !G4:1 !Bb4:2 | F4:1 F4:1 !A4:2 | !G4:1 !G4:1 !Bb4:1 C5:1 | !D5:3 -:1 |"
    song.melody("crowd", k, chant + chant, velocity=0.9)
    song.melody("crowd", k + 4, chant, velocity=0.9, shift=-12)
    song.chords("choir", k + 4, "Gm F Eb D", low=50, high=69, size=3, velocity=0.7)
    song.steps("drums", k, "X...X...X...X..." * 8, KICK, 0.9)
    song.steps("drums", k, "....X.......X.X." * 8, CLAP, 1.0)
    song.steps("hands", k + 4, "x.x.X.x.x.x.X.x." * 4, TAMBOURINE, 0.8)
    bass(song, k + 4, "Gm F Eb D", "r.r.r.r.r.r.r.rr")
    for b in range(4, 8):
        riff(song, "clean", k + b, RIFF, ROOT, 0.8)
    song.chords("keys", k + 4, "Gm F Eb D", low=58, high=77, velocity=0.55)
    song.steps("drums", k + 7, "x.x.x.x.xxxxXXXX", SNARE, 0.9)

    # Second theme: the hook grows teeth, then the organ takes a solo.
    s = at["second theme"]
    line = "Gm Gm Ab Gm Cm Cm D D"
    power(song, s, line, "C..C..C.mmmmC.C.", low=40)
    bass(song, s, line, "r..r..r.rrrrr.r.")
    song.melody("lead", s, HOOK + "^Bb4:2 -:2 |" + "Ab4:.75 C5:.75 Db5:.5 !D5:.5 Db5:.5 C5:1 | ^Bb4:3 -:1 |", velocity=0.95)
    song.melody("keys", s + 4, "G5:.25 F5:.25 Eb5:.5 G5:.25 F5:.25 Eb5:.5 C5:.5 Eb5:.5 G5:1 | C6:.5 Bb5:.25 G5:.25 F5:.5 Eb5:.5 G5:1 C5:1 | "
                               "D5:.25 F#5:.25 A5:.25 C6:.25 D6:1 C6:.5 A5:.5 F#5:1 | A5:.5 F#5:.5 C5:.5 A4:.5 D5:2 |", velocity=1.0)
    groove(song, s, 8, POGO, fill="toms", lean=False)

    f = at["lift"]
    power(song, f, "Eb F Gm D", "C...............", low=40)
    bass(song, f, "Eb F Gm D", "r.r.r.r.r.r.r.r.")
    song.chords("keys", f, "Eb F Gm D7", low=58, high=79, velocity=0.8)
    song.melody("crowd", f, "G4:4 | A4:4 | Bb4:4 | !D5:1 !D5:1 !D5:1 -:1 |", velocity=0.95)
    build(song, f, 4, 0.6)

    z = at["last chorus"]
    chorus(song, z, CHORUS_OPEN, SHOUT_OPEN, big=True)
    chorus(song, z + 8, CHORUS, SHOUT_HOME, big=True)
    song.melody("strings", z + 8, "Eb5:4 | F5:4 | G5:4 | F5:4 | G5:4 | A5:4 | Bb5:4 | G5:4 |", velocity=0.7)
    groove(song, z, 8, TERRACE, level=1.0, fill="toms")
    groove(song, z + 8, 8, {**POGO, CLAP: "..X...X...X...X."}, level=1.0, fill="long", lean=False)

    t = at["turn"]
    for b in range(3):
        riff(song, "rhythm", t + b, RIFF, ROOT, fifth=True)
    phrase(song, "lead", t + 2, LEAD, ROOT)
    song.melody("clean", t, HOOK + HOOK, velocity=0.95)
    power(song, t + 3, "D", "C...C...C.C.....", low=40)
    bass(song, t, "Gm Gm Gm D", "r..rr.f.r..rr.ta")
    groove(song, t, 3, PUNK, fill="short")
    song.steps("drums", t + 3, "X...X...X.X.....", KICK)
    song.steps("drums", t + 3, "X...X...X.X.....", SNARE, 0.95)
    song.add("drums", Note((t + 3) * 4 + 2.5, 2, CRASH, 0.9))

    song.curve("mix", (0, -4), (1.99, -4), (2, -2.5), (5.9, -1.5), (h, -1), (v, -2), (c - 0.01, -2), (c, -0.3), (w - 0.01, -0.3), (w, -2), (d - 0.01, -1.5),
               (d, 0), (k - 0.01, 0), (k, -2), (s - 0.01, -1), (s, -0.7), (f, -1.5), (z - 0.01, -0.5), (z, 0.8), (t - 0.01, 0.8), (t, -0.8), (86, -2))
    song.effects = [("impact", h, 1), ("impact", c, 1), ("impact", d, 1), ("fall", k, 2), ("impact", s, 1), ("riser", z, 2), ("impact", z, 1), ("impact", z + 8, 1)]
    return song
