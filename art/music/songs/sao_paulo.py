"""INTERLAGOS: B minor, 156 beats a minute. A samba school marches through a rock concert: call, answer, and the whole street sings."""
from parts import (AGOGO, CLAVE, CRASH, CUICA, DAMPED_SURDO, FLOOR, HALF_OPEN, HAT, KICK, LONG_WHISTLE, LOW_AGOGO, LOW_CUICA, LOW_TIMBALE, PEA_WHISTLE,
                   SHAKER, SNARE, SURDO, TAMBOURINE, TIMBALE, arpeggio, bass, build, groove, phrase, power, riff, stabs)
from score import Note, Song

ROOT = 35                                                         # B1
RIFF = [0, 0, 0, 7, 0, 0, 10, 0, 0, 12, 0, 0, 15, 0, 14, 12]      # riff and lead phrase are the synthesised track's
LEAD = [19, 24, 27, 26, 24, 22, 24, 19]
CLIMB = [0, 0, 0, 7, 0, 0, 10, 0, 0, 12, 0, 14, 15, 14, 17, 19]
STRUT = [0, None, None, 3, None, None, 5, None, None, None, 6, None, None, 5, None, 3]     # the game's motif on the samba's accents

BATUCADA = {
    DAMPED_SURDO: "X.......X.......", SURDO: "....X.......X.x.", SHAKER: "XooxXooxXooxXoox", CLAVE: "x.x.xx.x.x.xx.x.",
    AGOGO: "x.x....x.x.x....", LOW_AGOGO: "....x.x......xx.", TIMBALE: "......x...x..x.x",
}
SAMBA = {KICK: "X..xX..xX..xX..x", SNARE: "o.ooX.ooo.ooX.oo", HAT: "x.X.x.X.x.X.x.X.", SHAKER: "XooxXooxXooxXoox", AGOGO: "x.x....x.x.x....",
         LOW_AGOGO: "....x.x......xx.", SURDO: "....X.......X.x."}
STREET = {KICK: "X..x..X.X..xX...", SNARE: "....X..o..o.X..o", HALF_OPEN: "x.X.x.X.x.X.x.X.", SHAKER: "XooxXooxXooxXoox", CLAVE: "x.x.xx.x.x.xx.x.",
          SURDO: "....X.......X.x.", AGOGO: "x.x....x.x.x....", LOW_AGOGO: "....x.x......xx."}

VERSE = "Bm Bm G F#7 Bm Em G F#7"
CHORUS = "G A Bm F#7 G A Bm F#7"
CHORUS_HOME = "G A Bm F#7 G F#7 Bm Bm"
CALL = "B4:.75 D5:.75 !G5:1 F#5:.5 E5:.5 D5:.5 | E5:.75 C#5:.75 A4:.5 E5:2 |"
ANSWER = "!F#5:.75 F#5:.75 D5:.5 B4:1 D5:.5 E5:.5 | C#5:1.5 A#4:1.5 F#4:1 |"
CALL_HIGH = "B4:.75 D5:.75 !G5:1 A5:.5 B5:1 | C#6:.75 B5:.75 A5:.5 ^E5:2 |"
ANSWER_HIGH = "!F#5:.75 F#5:.75 B5:.5 A5:.75 F#5:.75 D5:.5 | E5:1.5 C#5:1.5 -:1 |"
HOME = "B4:.75 D5:.75 !G5:1 A5:.5 B5:1 | ^C#6:1.5 A#5:1.5 F#5:1 | !D6:2 C#6:.75 B5:.75 F#5:.5 | A5:.75 A5:.75 B5:2.5 |"
VERSE_CALL = "-:.5 F#4:.5 B4:.75 C#5:.25 D5:1 C#5:.5 B4:.5 | A4:.75 B4:.75 F#4:2.5 |"
VERSE_CLIMB = "-:.5 F#4:.5 B4:.75 C#5:.25 D5:1 E5:.5 F#5:.5 | !G5:.75 F#5:.75 E5:1.5 D5:.5 B4:.5 | D5:.75 B4:.75 G4:1 A4:.5 B4:1 | C#5:1.5 A#4:.5 F#4:2 |"
VERSE_BRASS = "-:1 D5:.75 B4:.75 G4:.5 B4:1 | C#5:.75 A#4:.75 F#4:1.5 -:1 |"
SONG_OF_THE_STREET = "F#4:1.5 B4:1.5 D5:1 | C#5:.75 B4:.75 A4:2 -:.5 | F#4:1.5 B4:1.5 E5:1 | D5:.75 C#5:.75 B4:2 -:.5 |"
SOLO = ("E5:.5 G5:.25 F#5:.25 E5:.5 D5:.5 B4:.75 C#5:.75 D5:.5 | E5:.75 G5:.75 B5:1 A5:.25 G5:.25 F#5:.5 E5:.5 | "
        "F#5:.5 B5:.25 A5:.25 F#5:.5 D5:.5 B4:.25 C#5:.25 D5:.25 F#5:.25 B5:1 | A5:.75 F#5:.75 D5:.5 F#5:2 | "
        "G5:.25 F#5:.25 G5:.25 B5:.25 D6:1 B5:.5 G5:.5 D5:1 | E5:.25 D5:.25 E5:.25 G5:.25 B5:1 G5:.5 E5:.5 B4:1 | "
        "A#4:.25 C#5:.25 E5:.25 F#5:.25 G5:.25 F#5:.25 E5:.25 C#5:.25 A#4:.25 C#5:.25 E5:.25 F#5:.25 A#5:1 | C#6:.75 A#5:.75 F#5:2.5 |")


def chorus(song, bar, big):
    """The lead calls, brass and street answer."""
    for half, symbols in ((0, CHORUS), (8, CHORUS_HOME)):
        at = bar + half
        power(song, at, symbols, "C..mC.mmC..mC.mm" if big else "C..m..C..mm.C.m.", low=35)
        if big:
            power(song, at, symbols, "C.......C.......", low=35, lane="wall")
            song.chords("choir", at, symbols, low=57, high=78, velocity=0.75)
        bass(song, at, symbols, "r..rf..fr..rf.ra")
        song.chords("pad", at, symbols, velocity=0.7)
        stabs(song, "pluck", at, symbols, "x.x.xx.x.x.xx.x.", low=59, high=78, level=0.7)
        song.melody("lead", at, CALL + ANSWER)
        song.melody("lead", at + 4, CALL_HIGH + ANSWER_HIGH if half == 0 else HOME)
        song.melody("synthlead", at, CALL)
        song.melody("crowd", at + 2, ANSWER, shift=-12)
        song.melody("brass", at + 2, ANSWER)
        song.melody("synthlead", at + 4, CALL_HIGH if half == 0 else HOME, shift=12 if big and half == 0 else 0)
        if half == 0:
            song.melody("crowd", at + 6, ANSWER_HIGH, shift=-12)
            song.melody("brass", at + 6, ANSWER_HIGH)
        elif big:
            song.melody("brass", at + 4, HOME, shift=-12)


def compose():
    song = Song("sao-paulo", "INTERLAGOS", "sao paulo.ogg", 1.103, bpm=156, bars=95, seed=23)
    song.tone = dict(gain=8, cab=33, root=ROOT, pluck="nylon guitar", kit="street", pump=4, width=1.15)
    song.balance = dict(hands=-5.5, pluck=-5.5, brass=-5.5, crowd=-5, hats=-14, pad=-11)
    at = song.form(("intro", 7), ("parade", 8), ("verse", 16), ("chorus", 16), ("batucada", 8), ("second theme", 8), ("solo", 8),
                   ("lift", 4), ("last chorus", 16), ("turn", 4))

    # Intro: a whistle calls the school, surdos answer, the nylon guitar shows the riff. The band waits for bar 8.
    song.steps("hands", 0, "x.x.x...x.x.x...", PEA_WHISTLE, 0.8)
    song.steps("hands", 1, "x.xxx...", PEA_WHISTLE, 0.9)
    song.add("hands", Note(6, 1.6, LONG_WHISTLE, 0.9))
    song.steps("hands", 0, "X.......X..." "....X.......X...X.X.", DAMPED_SURDO, 0.9)
    for b in range(2, 7):
        riff(song, "pluck", b, RIFF if b % 2 == 0 else CLIMB, ROOT + 12, 0.85)
        for key, steps in BATUCADA.items():
            if b > 3 or key not in (AGOGO, LOW_AGOGO, TIMBALE):
                song.steps("hands", b, steps, key, 0.9)
        song.steps("drums", b, "X..xX..xX..xX..x", KICK, 0.8)
        song.steps("drums", b, "oooxooxoooxooxoX" if b < 6 else "x.xxx.xxxxxxXXXX", SNARE, 0.55 + 0.07 * b)
    bass(song, 2, "Bm Bm G A F#7", "r..rf..fr..rf..f", level=0.8)
    song.chords("pad", 0, "Bm Bm Bm Bm G A F#7", velocity=0.5)

    # Parade: riff, and the synthesised track's lead phrase in every fourth bar.
    p = at["parade"]
    for b in range(8):
        riff(song, "rhythm", p + b, CLIMB if b % 4 == 3 else RIFF, ROOT, fifth=True)
        if b % 4 == 3:
            phrase(song, "lead", p + b, LEAD, ROOT + 12)
            phrase(song, "brass", p + b, LEAD, ROOT + 12, 0.9)
    bass(song, p, "Bm Bm G A Bm Bm G F#7", "r..rf..fr..rf.ra")
    groove(song, p, 8, STREET, fill="toms")

    # Verse: guitar calls, brass answers, the nylon guitar keeps the tamborim's rhythm.
    v = at["verse"]
    for half in (0, 8):
        bass(song, v + half, VERSE, "r..rf..fr..rf..f")
        stabs(song, "pluck", v + half, VERSE, "x.x.xx.x.x.xx.x.", low=55, high=74, level=0.8)
        song.melody("lead", v + half, VERSE_CALL)
        song.melody("brass", v + half + 2, VERSE_BRASS, velocity=0.75)
        song.melody("lead", v + half + 4, VERSE_CLIMB)
        power(song, v + half, VERSE, "m..mm..mm..mm..m" if half == 0 else "m..mC..mm..mC..m", low=35, level=0.7)
    song.chords("pad", v + 8, VERSE, velocity=0.5)
    song.melody("strings", v + 8, "F#5:4 | D5:4 | B4:2 D5:2 | C#5:4 | D5:4 | E5:4 | G5:2 D5:2 | E5:2 C#5:2 |", velocity=0.7)
    groove(song, v, 8, SAMBA, level=0.8, fill="short")
    groove(song, v + 8, 8, STREET, level=0.88, fill="roll")

    c = at["chorus"]
    chorus(song, c, big=False)
    groove(song, c, 8, STREET, fill="toms")
    groove(song, c + 8, 8, STREET, fill="stop")

    # Batucada: only skins, bells and the street.
    k = at["batucada"]
    for b in range(8):
        for key, steps in BATUCADA.items():
            song.steps("hands", k + b, steps, key, 1.0)
        song.steps("drums", k + b, "o.ooX.ooo.ooX.oo", SNARE, 0.55)
        song.steps("drums", k + b, "X...X...X...X...", KICK, 0.75)
        song.steps("hands", k + b, ("x..x....x.x.....", "....x.x....x..x.")[b % 2], CUICA, 0.7)
        song.steps("hands", k + b, ("......x.......x.", "x.......x.......")[b % 2], LOW_CUICA, 0.7)
    song.melody("crowd", k, SONG_OF_THE_STREET, velocity=0.9)
    song.melody("crowd", k + 4, SONG_OF_THE_STREET, velocity=1.0)
    song.melody("crowd", k + 4, SONG_OF_THE_STREET, velocity=0.8, shift=-12)
    stabs(song, "pluck", k + 4, "Bm A G F#7", "x.x.xx.x.x.xx.x.", level=0.7)
    bass(song, k + 4, "Bm A G F#7", "r..rf..fr..rf..f", level=0.8)
    song.steps("drums", k + 7, "....xxxxXXXXXXXX", SNARE, 0.9)

    # Second theme: the motif with the samba's accents, brass shouting over it.
    s = at["second theme"]
    for b in range(8):
        shift = (0, 0, 1, 0, 0, 0, -4, -5)[b]
        riff(song, "rhythm", s + b, STRUT, ROOT + shift, 0.95, fifth=True, open_from=-9)
        riff(song, "bass", s + b, STRUT, ROOT + shift, 0.9, open_from=-9)
    song.melody("brass", s, "-:4 | -:1.5 F#5:.75 F#5:.75 B5:1 | !C6:1.5 G5:1.5 E5:1 | F#5:2 -:2 | -:4 | -:1.5 F#5:.75 A5:.75 B5:1 | !B5:1.5 D6:1.5 B5:1 | A#5:2.5 -:1.5 |")
    song.melody("lead", s + 4, "B4:1.5 D5:1.5 F#5:1 | ^A5:3 F#5:1 | G5:1.5 B5:1.5 D5:1 | ^C#6:3 -:1 |")
    groove(song, s, 8, {**STREET, SNARE: "....X.......X...", FLOOR: "X..x..x...x..x.."}, fill="toms")

    # Solo on the nylon guitar over a walking bass.
    n = at["solo"]
    line = "Em Em Bm Bm G Em F#7 F#7"
    song.melody("pluck", n, SOLO, velocity=0.95)
    bass(song, n, line, "r..rf..fr..rf.ra")
    power(song, n, line, "m..mm..mm..mm.s.", low=35, level=0.7)
    song.chords("pad", n, line, velocity=0.55)
    groove(song, n, 8, SAMBA, level=0.85, fill="roll")

    f = at["lift"]
    line = "G A F#7 F#7"
    power(song, f, line, "C..C..C...C..C..", low=35)
    bass(song, f, line, "r..r..r...r..r..")
    song.chords("pad", f, line, velocity=0.8)
    song.melody("crowd", f, "D5:1.5 D5:1.5 G4:1 | E5:1.5 E5:1.5 A4:1 | F#4:1.5 A#4:1.5 C#5:1 | E5:3 -:1 |", velocity=0.95)
    song.steps("hands", f, "XooxXooxXooxXoox" * 4, SHAKER, 0.9)
    build(song, f, 4)

    z = at["last chorus"]
    chorus(song, z, big=True)
    groove(song, z, 8, {**STREET, TAMBOURINE: "....X.......X..."}, level=1.0, fill="toms")
    groove(song, z + 8, 8, {**STREET, KICK: "X..xX..xX..xX..x", TAMBOURINE: "..x...x...x...x."}, level=1.0, fill="long")

    t = at["turn"]
    for b in range(3):
        riff(song, "rhythm", t + b, CLIMB if b == 1 else RIFF, ROOT, fifth=True)
    phrase(song, "lead", t + 1, LEAD, ROOT + 12)
    phrase(song, "pluck", t + 2, LEAD, ROOT + 12)
    power(song, t + 3, "F#", "C..C..C...C.....", low=35)
    bass(song, t, "Bm Bm G F#7", "r..rf..fr..rf..f")
    groove(song, t, 3, STREET, fill="short")
    song.steps("drums", t + 3, "X..X..X...X.....", KICK)
    song.steps("drums", t + 3, "X..X..X...X.....", SNARE, 0.9)
    song.steps("hands", t + 3, "X..X..X...X.....", LOW_TIMBALE, 0.9)
    song.add("drums", Note((t + 3) * 4 + 2.5, 2, CRASH, 0.9))
    arpeggio(song, "arp", t, "Bm Bm G F#7", level=0.5)

    song.curve("pad", (0, 600), (6.9, 4000), (v, 1500), (c, 6000), (k, 900), (s, 2500), (f, 1500), (z - 0.01, 9000), (z, 7000), (95, 800))
    song.curve("pluck.level", (n - 0.01, 0), (n, 5), (n + 7.99, 5), (n + 8, 0))
    song.curve("mix", (0, -3), (6.9, -1.5), (p, -1), (v, -2.5), (v + 8, -1.5), (c - 0.01, -1), (c, 0), (k - 0.01, 0), (k, -2), (s - 0.01, -1), (s, -0.8),
               (n, -1.8), (f, -1.5), (z - 0.01, -0.5), (z, 0.8), (t - 0.01, 0.8), (t, -0.8), (95, -2.5))
    song.effects = [("riser", p, 2), ("impact", p, 1), ("riser", c, 2), ("impact", c, 1), ("impact", k, 1), ("riser", s, 1), ("impact", s, 1),
                    ("riser", z, 4), ("impact", z, 1), ("fall", z, 2), ("impact", z + 8, 1)]
    return song
