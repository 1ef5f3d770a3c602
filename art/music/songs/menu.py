"""ZINKO AFTER DARK: D minor, 110 beats a minute, lightly swung. A slow strut through a lit city at night."""
from parts import COWBELL, HAT, KICK, SIDE, SNARE, CRASH, arpeggio, bass, build, groove, power, riff, stabs
from score import Note, Song

ROOT = 38                                                           # D2
# The game's motif, 1 b3 4 b5 4 b3, which every song quotes somewhere.
STRUT = [0, None, None, 0, None, 3, None, 5, 6, None, 5, 3, None, 0, None, -2]
STRUT_END = [0, None, None, 0, None, 3, None, 5, 6, None, 5, None, 8, None, 7, None]

NIGHT = "Dm9 Dm9/C Bbmaj7 A7b9"
VERSE = "Dm Dm/C Bbmaj7 A7 Dm F/C Gm7 A7"
CHORUS = "Bb C Dm Dm/C Bb C Gm A"
CHORUS_HOME = "Bb C Dm F/C Bb C Dm Dm"
WHISTLE = ("!A4:1.5 D5:1.5 F5:1  E5:2.5 D5:.5 C5:.5 D5:.5  F5:1.5 D5:1.5 A4:1  C#5:3 -:1 | "
           "!A4:1.5 D5:1.5 F5:1  ^A5:2.5 G5:.5 F5:.5 G5:.5  Ab5:.5 G5:1 F5:.5 D5:2  E5:1.5 C#5:1.5 -:1")
ANTHEM = [
    "!D5:1.5 F5:1.5 ^Bb5:1  A5:.5 G5:1 E5:2.5  F5:3 E5:.5 F5:.5  E5:1 D5:1 A4:2",
    "!D5:1.5 F5:1.5 ^Bb5:1  C6:1.5 Bb5:.5 G5:2  Bb5:1 A5:.5 G5:1.5 D5:1  E5:2 C#5:1.5 -:.5",
    "!D5:1.5 F5:1.5 ^Bb5:1  C6:1.5 Bb5:.5 G5:1 C6:1  ^D6:3 C6:.5 A5:.5  F5:1 E5:1 D5:2",
]
COUNTER = "F4:4 E4:4 D4:2 F4:2 A4:4 Bb4:4 G4:4 F4:2 D4:2 E4:2 C#4:2"
COUNTER_HOME = "F4:4 E4:4 D4:2 F4:2 A4:4 Bb4:4 G4:4 A4:2 F4:2 A4:3 -:1"


def chorus(song, bar, symbols, melodies, big):
    power(song, bar, symbols, "C..m..C..mC.m.mm" if big else "C.....C...m.m.mm", low=38)
    if big:
        power(song, bar, symbols, "C.......C.......", low=38, lane="wall")
    bass(song, bar, symbols, "r..r..r..or.r.ra" if big else "r..r..r...r.r.ra")
    song.chords("pad", bar, symbols, velocity=0.8)
    for i, text in enumerate(melodies):
        song.melody("synthlead", bar + 4 * i, text)
        song.melody("lead", bar + 4 * i, text, shift=0 if big else -12)
    arpeggio(song, "arp", bar, symbols, shape=(0, 2, 1, 3, 2, 4, 3, 1), low=62, level=0.6)


def compose():
    song = Song("menu", "ZINKO AFTER DARK", "MAIN MENU THEME — “ZINKO AFTER DARK”.ogg", 1.134, bpm=110, bars=72, seed=5, swing=0.16)
    song.tone = dict(gain=8, cab=60, bright=0.0, root=ROOT, pump=6, width=1.15, tremolo=True)
    song.balance = dict(rhythm=-3.5, keys=-6, clean=-5, synthbass=-2.5, snare=-3, whistle=-2.5, brass=-6)
    at = song.form(("intro", 8), ("strut", 8), ("theme", 8), ("build", 4), ("chorus", 8), ("break", 8), ("second theme", 8),
                   ("lift", 4), ("last chorus", 12), ("turn", 4))

    # Intro: pad, electric piano and a tremolo guitar; the strut appears in the bass.
    song.chords("pad", 0, NIGHT + " " + NIGHT, velocity=0.6)
    song.chords("keys", 0, NIGHT + " " + NIGHT, low=53, high=74, velocity=0.6, gate=0.9)
    bass(song, 0, NIGHT, "r...............", lane="synthbass", level=0.55)
    song.melody("clean", 0, "-:2 D4:.5 F4:.5 G4:.5 Ab4:.5  G4:1.5 F4:.5 D4:2 -:4 -:2 E4:1 C#4:1", velocity=0.85)
    song.melody("clean", 4, "-:2 D4:.5 F4:.5 G4:.5 Ab4:.5  G4:1.5 F4:.5 D4:2 -:2 A4:1 F4:1 E4:1.5 C#4:2.5", velocity=0.85)
    song.melody("whistle", 4, "-:2 D6:.5 F6:.5 G6:.5 Ab6:.5 | G6:1.5 F6:.5 D6:2 |", velocity=0.45)       # someone on the way home knows the tune
    song.steps("drums", 0, ("X..............." + "X.........x.....") * 2, KICK, 0.75)
    for b in range(4, 8):
        riff(song, "synthbass", b, (STRUT, STRUT, STRUT, STRUT_END)[b - 4], ROOT, 0.8, open_from=-5)
        song.steps("drums", b, "X..x......x..x..", KICK, 0.85)
        song.steps("drums", b, "x.ox.ox.x.oxx.o.", HAT, 0.5)
        song.steps("drums", b, "....X.......X...", SIDE, 0.8)
    song.steps("drums", 7, "............xxXX", SNARE, 0.8)

    # Strut: the motif as a guitar and bass riff, brass answers.
    s = at["strut"]
    for b in range(8):
        line = STRUT_END if b % 4 == 3 else STRUT
        riff(song, "synthbass", s + b, line, ROOT, 0.95, open_from=-5)
        riff(song, "rhythm", s + b, line, ROOT, 0.85, fifth=b % 4 == 3, open_from=1)
        if b % 2:
            stabs(song, "brass", s + b, "Dm7" if b % 4 == 1 else "A7b9", "..........X..X..", high=74)
    groove(song, s, 8, "strut", fill="short")
    song.steps("hands", s, "..x...x...x...x." * 8, COWBELL, 0.3)
    song.steps("snaps", 4, "....X.......X..." * 20, SNARE, 0.9)
    song.chords("pad", s, "Dm Dm Dm A7 Dm Dm Dm A7", velocity=0.45)

    # Theme: a whistled melody over the falling line.
    v = at["theme"]
    bass(song, v, VERSE, "r..r..r...r..r.a", lane="synthbass")
    power(song, v, VERSE, "m..m..s...m..m..", low=38, level=0.75)
    song.melody("whistle", v, WHISTLE, shift=12)
    song.melody("clean", v + 4, WHISTLE.split("|")[1], velocity=0.8)
    song.chords("keys", v, VERSE, low=53, high=74, velocity=0.65, gate=0.45)
    song.chords("pad", v, VERSE, velocity=0.5)
    groove(song, v, 8, "strut", fill="toms")

    # Build.
    b = at["build"]
    line = "Gm7 Gm7 A7sus4 A7"
    power(song, b, line, "C.......C.......", low=38)
    bass(song, b, line, "r.r.r.r.r.r.r.r.")
    song.chords("pad", b, line, velocity=0.85)
    song.melody("strings", b, "D5:2 F5:2 G5:2 Bb5:2 A5:2 G5:2 E5:2 C#5:1.5 -:.5", velocity=0.8)
    build(song, b, 4)

    # Chorus.
    c = at["chorus"]
    chorus(song, c, CHORUS, (ANTHEM[0], ANTHEM[1]), big=False)
    groove(song, c, 8, "anthem", fill="stop")

    # Break: the city from above. Electric piano alone, choir, a heartbeat.
    k = at["break"]
    line = "Dm9 Bbmaj7 Gm9 A7b9 Dm9 Fmaj7/C Bbmaj7 A7sus4"
    song.chords("keys", k, line, low=53, high=76, velocity=0.6, gate=0.95)
    song.chords("choir", k, line, low=50, high=70, size=3, velocity=0.55)
    song.chords("pad", k, line, velocity=0.45)
    song.melody("clean", k, "-:1 F4:.5 A4:.5 D5:2 C5:1.5 A4:.5 D4:2 -:1 D4:.5 F4:.5 Bb4:2 A4:1 G4:.5 E4:.5 C#4:2 "
                            "-:1 F4:.5 A4:.5 E5:2 C5:1.5 A4:.5 F4:2 -:1 D4:.5 F4:.5 A4:1 D5:1 E5:3 -:1", velocity=0.85)
    bass(song, k, line, "r.........r.....", lane="synthbass", level=0.7)
    song.steps("drums", k, "X..x............" * 6 + "X..x....X..x....X...X...X.X.XXXX", KICK, 0.75)
    song.steps("drums", k + 2, "....X.......X..." * 5 + "....X.......XXXX", SIDE, 0.6)

    # Second theme: half-time weight, the motif answered by brass and a high lead.
    d = at["second theme"]
    line = "Dm Dm Eb Dm Dm Dm Bb A"
    for i in range(8):
        root = ROOT + (0, 0, 1, 0, 0, 0, -4, -5)[i]
        riff(song, "rhythm", d + i, STRUT if i % 4 != 3 else STRUT_END, root, 0.95, fifth=True, open_from=-5)
        riff(song, "synthbass", d + i, STRUT if i % 4 != 3 else STRUT_END, root, 0.95, open_from=-5)
    song.melody("lead", d, "-:4 -:2 D5:.5 F5:.5 ^G5:1  !Ab5:1 G5:1 F5:.5 Eb5:.5 Bb4:1  D5:3 -:1 "
                           "-:4 -:2 D5:.5 F5:.5 ^A5:1  !Bb5:1.5 A5:.5 F5:1 D5:1  E5:1 G5:1 C#5:1.5 -:.5", velocity=0.9, long=1.0)
    stabs(song, "brass", d, "Dm Dm Eb Dm Dm Dm Bb A", "......X......X..", high=74)
    groove(song, d, 8, "half", level=1.0, fill="toms")
    song.chords("pad", d, line, velocity=0.55)

    # Lift and last chorus, twelve bars: everything, with a counter-melody in the strings.
    f = at["lift"]
    line = "Gm7 Bb A7sus4 A7"
    power(song, f, line, "C...............", low=38)
    bass(song, f, line, "r.r.r.r.r.r.....")
    song.chords("pad", f, line, velocity=0.85)
    song.chords("choir", f, line, velocity=0.75)
    arpeggio(song, "arp", f, line, shape=(0, 1, 2, 3), low=62, level=0.65)
    build(song, f, 3)
    song.steps("drums", f + 3, "XxxxXxxxXXXX....", SNARE, 0.95)
    z = at["last chorus"]
    chorus(song, z, CHORUS, (ANTHEM[0], ANTHEM[1]), big=True)
    chorus(song, z + 8, " ".join(CHORUS_HOME.split()[4:]), (ANTHEM[2],), big=True)
    song.chords("choir", z, CHORUS + " Bb C Dm Dm", low=57, high=79, velocity=0.8)
    song.melody("strings", z, COUNTER, velocity=0.8, shift=12)
    song.melody("strings", z + 8, "F5:4 E5:4 F5:2 A5:2 F5:3 -:1", velocity=0.85)
    stabs(song, "brass", z, CHORUS + " Bb C Dm Dm", "......X.........", high=74)
    groove(song, z, 8, "anthem", level=1.0, fill="toms")
    groove(song, z + 8, 4, "push", level=1.0, fill="long")

    # Turn: the strut again, then the dominant that opens the first bar.
    t = at["turn"]
    for i in range(3):
        riff(song, "synthbass", t + i, STRUT, ROOT, 0.9, open_from=-5)
        riff(song, "rhythm", t + i, STRUT, ROOT, 0.8, open_from=1)
    bass(song, t + 3, "A7", "r...............", lane="synthbass")
    power(song, t + 3, "A", "C...............", low=38, level=0.8)
    groove(song, t, 3, "strut", fill="short")
    song.add("drums", Note((t + 3) * 4, 3, CRASH, 0.8), Note((t + 3) * 4, 1, KICK, 1.0))
    song.chords("pad", t, "Dm Dm Bbmaj7 A7b9", velocity=0.55)
    song.chords("keys", t, "Dm9 Dm9 Bbmaj7 A7b9", low=53, high=74, velocity=0.6, gate=0.9)

    song.curve("pad", (0, 500), (7.9, 1800), (s, 1200), (v, 2000), (b, 1200), (c - 0.01, 9000), (c, 6000), (k - 0.01, 6000), (k, 800),
               (d, 2500), (f, 1200), (z - 0.01, 11000), (z, 8000), (t, 4000), (72, 500))
    song.curve("mix", (0, -3.5), (7.9, -3), (s, -1.5), (b, -1.5), (c - 0.01, -0.5), (c, 0), (k - 0.01, 0), (k, -3), (d - 0.01, -2), (d, -0.5),
               (f, -1.5), (z - 0.135, -0.5), (z - 0.125, -9), (z - 0.01, -9), (z, 0.8), (t - 0.01, 0.8), (t, -1.5), (72, -3.5))
    song.effects = [("cat", 3.5, 1), ("cat", k + 7.25, 1), ("riser", s, 2), ("impact", s, 1), ("riser", c, 3), ("impact", c, 1), ("fall", c, 2), ("impact", k, 1), ("fall", k, 2),
                    ("riser", d, 1), ("impact", d, 1), ("riser", z, 4), ("impact", z, 1), ("fall", z, 2), ("fall", t + 3, 1)]
    return song
