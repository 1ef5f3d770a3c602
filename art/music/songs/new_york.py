"""ARDENNES RUSH: A minor, 142 beats a minute. Through a dark forest in the rain: horns hold long notes over strings and guitars that gallop."""
from parts import (CHINA, CRASH, CRASH_RIDE, CRASH_RIGHT, FLOOR, HALF_OPEN, KICK, RIDE, SNARE, TOM, arpeggio, bass, build, groove, phrase, power, riff)
from score import Note, Song

ROOT = 33                                                                                 # A1
RIFF = [0, None, 0, 0, 8, None, 7, None, 0, None, 0, 0, 10, None, 8, None]                # riff and lead phrase are the synthesised track's
LEAD = [24, 24, 27, 26, 24, 24, 22, 20]
STRUT = [0, None, 0, 0, 3, None, 5, None, 6, None, 5, 5, 3, None, -1, None]               # the game's motif at a gallop

HOOVES = {FLOOR: "X.xxx.xxX.xxx.xx", KICK: "X.......X.......", TOM: "..........x..x.x", CHINA: "................"}
CANTER = {KICK: "X.xx..x.X.xx..x.", SNARE: "....X.......X..o", RIDE: "X.x.X.x.X.x.X.x."}
STORM = {KICK: "X.xx..xxX.xx..x.", SNARE: "........X.......", CRASH_RIDE: "X...X...X...X...", FLOOR: "............x.xx"}
FLIGHT = {KICK: "X.xxX.xxX.xxX.xx", SNARE: "....X.......X...", CRASH_RIDE: "X...X...X...X...", HALF_OPEN: "..X...X...X...X."}

VERSE = "Am Am F F Dm Dm E E"
CHORUS = "F C G Am F C E E"
CHORUS_HOME = "F C G Am Dm F E Am"
THEME = "!A4:3 C5:1 | E5:3 D5:.5 C5:.5 | !D5:3 B4:1 | C5:2 E5:2 |"
QUESTION = "!F5:3 E5:1 | G5:3 E5:1 | ^G#5:3 F5:.5 E5:.5 | !B5:3 -:1 |"
HOME = "!A5:3 F5:1 | ^C6:3 A5:1 | B5:2 G#5:2 | !A5:3.5 -:.5 |"
HORN_VERSE = "A4:3 B4:1 | C5:2 E5:2 | C5:3 B4:1 | A4:4 | F4:3 A4:1 | D5:3 C5:1 | B4:2 G#4:2 | E4:3 -:1 |"
GUITAR_VERSE = ("-:2 E5:.5 C5:.5 B4:.5 A4:.5 | ^E5:3 D5:.5 C5:.5 | -:2 C5:.5 A4:.5 F4:.5 A4:.5 | ^C5:3 -:1 | "
                "-:2 F5:.5 D5:.5 A4:.5 D5:.5 | ^F5:2 E5:1 D5:1 | ^E5:1.5 D5:.5 B4:1 G#4:1 | B4:2.5 -:1.5 |")


def ostinato(song, bar, symbols, level=0.8, shape=(0, 0, 2, 0, 1, 0, 2, 1)):
    """Low strings in eighths."""
    arpeggio(song, "celli", bar, symbols, shape=shape, low=45, rate=0.5, level=level)


def chorus(song, bar, big):
    for half, symbols, ending in ((0, CHORUS, QUESTION), (8, CHORUS_HOME, HOME)):
        at = bar + half
        power(song, at, symbols, "C.mmm.mmC.mmm.mm" if big else "C.......C.mmm.mm", low=33)
        if big:
            power(song, at, symbols, "C...............", low=33, lane="wall")
        bass(song, at, symbols, "r.rrr.rrr.rrr.ra" if big else "r.rr..r.r.rr..ra")
        ostinato(song, at, symbols, 0.9, (0, 2, 1, 2, 3, 2, 1, 2))
        arpeggio(song, "arp", at, symbols, shape=(0, 1, 2, 3, 4, 3, 2, 1), level=0.6)
        song.chords("pad", at, symbols, velocity=0.7)
        song.melody("brass", at, THEME + ending, shift=-12)
        song.melody("lead", at, THEME + ending)
        song.melody("strings", at, THEME + ending, shift=12 if half and big else 0)
        if big:
            song.chords("choir", at, symbols, low=57, high=79, velocity=0.8)


def compose():
    song = Song("new-york", "ARDENNES RUSH", "NEW YORK — WALL STREET RUN.ogg", 1.132, bpm=142, bars=90, seed=37)
    song.tone = dict(gain=11, cab=47, bright=-0.5, root=ROOT, keys="piano", brass="horns", kit="arena", pump=3, width=1.15)
    song.balance = dict(celli=-4.5, brass=-4.5, strings=-6, toms=-2.5, arp=-12, keys=-7, lead=-3, pad=-10)
    at = song.form(("intro", 6), ("march", 8), ("verse", 16), ("storm", 4), ("chorus", 16), ("clearing", 8), ("second theme", 8),
                   ("climb", 4), ("last chorus", 16), ("turn", 4))

    # Intro: rain and two piano notes; the low strings set off with the cars, toms under them.
    song.melody("keys", 0, "E5:1 C5:1 B4:1 A4:1 | E5:1 C5:1 G#4:2 |", velocity=0.7)
    song.melody("celli", 0, "A2:4 | E2:4 |", velocity=0.7)
    ostinato(song, 2, "Am F Dm E", 0.9)
    song.melody("brass", 2, "E4:3 D4:1 | C4:4 | F4:2 A4:2 | G#4:3 -:1 |", velocity=0.8)
    song.chords("pad", 0, "Am E7 Am F Dm E7", velocity=0.45)
    groove(song, 2, 4, HOOVES, level=0.85, crash=False, fill="toms")

    # March: the riff alone with drums, then horns with the lead phrase.
    m = at["march"]
    for b in range(8):
        riff(song, "rhythm", m + b, RIFF, ROOT, 0.95, fifth=True)
        if b % 4 == 3:
            phrase(song, "brass", m + b, LEAD, ROOT + 12, 0.95)
            phrase(song, "strings", m + b, LEAD, ROOT + 24, 0.85)
    bass(song, m, "Am Am Am Am Am Am F E", "r.rr..r.r.rr..r.")
    ostinato(song, m, "Am Am Am Am Am Am F E", 0.7)
    groove(song, m, 8, CANTER, fill="long")

    # Verse: horns in the distance, then a lead guitar that looks over its shoulder.
    v = at["verse"]
    for half in (0, 8):
        ostinato(song, v + half, VERSE, 0.85)
        bass(song, v + half, VERSE, "r.rr..r.r.rr..r.")
        power(song, v + half, VERSE, "m.mmm.mmm.mmm.mm" if half == 0 else "C.mmm.mmm.mmm.mm", low=33, level=0.8)
    song.melody("brass", v, HORN_VERSE, velocity=0.85)
    song.melody("lead", v + 8, GUITAR_VERSE)
    song.chords("pad", v + 8, VERSE, velocity=0.5)
    arpeggio(song, "keys", v, VERSE, shape=(4, 2, 3, 1), low=69, rate=1, level=0.5)
    groove(song, v, 8, HOOVES, level=0.85, fill="short")
    groove(song, v + 8, 8, CANTER, fill="toms")

    # Storm: a climb in half steps under a pedal.
    b = at["storm"]
    line = "F Dm/F E7sus4 E7"
    power(song, b, line, "C...............", low=33)
    power(song, b, line, "..mmm.mmm.mmm.mm", low=33, level=0.8)
    bass(song, b, line, "r.rrr.rrr.rrr.rr")
    song.chords("pad", b, line, velocity=0.8)
    song.melody("strings", b, "A4:.5 B4:.5 C5:.5 D5:.5 C5:.5 D5:.5 E5:.5 F5:.5 | D5:.5 E5:.5 F5:.5 G5:.5 F5:.5 G5:.5 A5:.5 B5:.5 | A5:2 B5:2 | !G#5:3 -:1 |", velocity=0.9)
    song.melody("brass", b, "F4:4 | A4:4 | B4:4 | D5:3 -:1 |", velocity=0.9)
    build(song, b, 4)

    c = at["chorus"]
    chorus(song, c, big=False)
    groove(song, c, 8, STORM, level=1.0, fill="toms")
    groove(song, c + 8, 8, CANTER, level=0.95, fill="stop")

    # Clearing: rain, piano, one horn; far thunder.
    k = at["clearing"]
    line = "Fmaj7 Fmaj7 C/E C/E Dm9 Dm9 E7sus4 E7"
    arpeggio(song, "keys", k, line, shape=(0, 2, 4, 3, 5, 4, 3, 2), low=57, rate=0.5, level=0.65)
    song.chords("choir", k, line, low=50, high=70, size=3, velocity=0.5)
    song.chords("pad", k, line, velocity=0.4)
    song.melody("brass", k, "-:1 C4:1 E4:1 A4:1 | G4:3 E4:1 | -:1 C4:1 E4:1 G4:1 | C5:3 B4:1 | A4:3 F4:1 | E4:2 D4:2 | E4:4 | G#4:3 -:1 |", velocity=0.75)
    song.melody("celli", k, "F2:8 | E2:8 | D2:8 | E2:4 | E2:.5 E2:.5 E2:.5 E2:.5 E2:.5 E2:.5 E2:.5 E2:.5 |", velocity=0.75)
    song.steps("drums", k + 4, ("X..............." "........X.xx....") + "X.......X.......", FLOOR, 0.7)
    song.steps("drums", k + 7, "x.xxx.xxX.xxXXXX", FLOOR, 0.9)

    # Second theme: the motif at a gallop, half a step up and back.
    s = at["second theme"]
    for i in range(8):
        shift = (0, 0, 1, 0, 0, 0, 5, 7)[i]
        riff(song, "rhythm", s + i, STRUT, ROOT + shift, 0.95, fifth=True, open_from=3)
        riff(song, "bass", s + i, STRUT, ROOT + shift, 0.9, open_from=3)
        riff(song, "celli", s + i, STRUT, ROOT + 12 + shift, 0.85, open_from=-9)
    song.melody("lead", s, "-:4 | -:2 E5:.5 G5:.5 ^A5:1 | !Bb5:2 F5:1 D5:1 | ^E5:3 -:1 | -:4 | -:2 A5:.5 C6:.5 ^E6:1 | !D6:2 A5:1 F5:1 | E5:1 G#5:1 ^B5:2 |")
    groove(song, s, 8, FLIGHT, fill="toms", lean=False)

    f = at["climb"]
    line = "Dm F E7sus4 E7"
    power(song, f, line, "C...............", low=33)
    bass(song, f, line, "r.rrr.rrr.rrr.rr")
    ostinato(song, f, line, 0.9, (0, 1, 2, 3, 2, 3, 4, 3))
    song.chords("pad", f, line, velocity=0.85)
    song.chords("choir", f, line, velocity=0.8)
    song.melody("brass", f, "D4:2 F4:2 | A4:2 C5:2 | B4:2 E5:2 | !D5:3 -:1 |", velocity=0.95)
    build(song, f, 4)

    z = at["last chorus"]
    chorus(song, z, big=True)
    groove(song, z, 8, FLIGHT, level=1.0, fill="toms", lean=False)
    groove(song, z + 8, 8, FLIGHT, level=1.0, fill="long", lean=False)

    t = at["turn"]
    for i in range(3):
        riff(song, "rhythm", t + i, RIFF, ROOT, fifth=True)
    phrase(song, "lead", t + 1, LEAD, ROOT + 12)
    power(song, t + 3, "E", "C...............", low=33)
    bass(song, t, "Am Am F E", "r.rr..r.r.rr..r.")
    ostinato(song, t, "Am Am F E", 0.8)
    song.melody("brass", t + 2, "C5:2 A4:2 | G#4:4 |", velocity=0.8)
    groove(song, t, 3, CANTER, fill="short")
    song.add("drums", Note((t + 3) * 4, 3, CRASH, 0.95), Note((t + 3) * 4, 3, CRASH_RIGHT, 0.8), Note((t + 3) * 4, 1, KICK, 1.0))

    song.curve("pad", (0, 500), (6, 2500), (v, 1200), (b, 1200), (c - 0.01, 8000), (c, 5000), (k, 700), (s, 2500), (f, 1500), (z - 0.01, 9000), (z, 7000), (90, 500))
    song.curve("brass.level", (v - 0.01, 0), (v, 4), (v + 7.99, 4), (v + 8, 0))
    song.curve("mix", (0, -3), (5.9, -2), (m, -1), (v, -2.5), (v + 8, -1.5), (b, -1.5), (c - 0.01, -0.5), (c, 0), (k - 0.01, 0), (k, -2.5), (s - 0.01, -1.5),
               (s, -0.7), (f, -1.5), (z - 0.01, -0.5), (z, 0.9), (t - 0.01, 0.9), (t, -1), (90, -3))
    song.effects = [("rain", 0, 6), ("impact", 0, 1), ("impact", 2, 1), ("riser", m, 2), ("impact", m, 1), ("riser", c, 3), ("impact", c, 1), ("fall", c, 2),
                    ("rain", k, 8), ("impact", k, 1), ("impact", k + 4, 1), ("riser", s, 1), ("impact", s, 1), ("riser", z, 4), ("impact", z, 1),
                    ("fall", z, 2), ("impact", z + 8, 1), ("rain", t + 3, 1)]
    return song
