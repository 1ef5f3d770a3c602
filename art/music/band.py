"""Turns a song's lanes into stems and balances them by measured loudness."""
from concurrent.futures import ThreadPoolExecutor

import numpy as np
from scipy import ndimage

import parts
from cat import cat_sound
from guitar import amp, play
from kit import drums
from sampler import sampled
from sound import RATE, band, bell, compress, db, drive, echo, fall, impact, pan, put, rain, reverb, riser, seconds, shelf, stereo, sweep, wind
from synth import (arp_voice, bass_voice, crowd_voice, lead_voice, pad_voice, reese_voice, robot_voice, square_voice, stab_voice, sub_voice, voices,
                   whistle_voice)

TAIL = 7.0       # seconds rendered beyond the end and folded back onto the start, so that the loop has no seam
THREADS = 2

# Loudness of each stem while it plays, in dB against the drum kit's. A song may override any of them.
BALANCE = dict(kick=-1, snare=-1, toms=-4, room=-11, hats=-12, cymbals=-10, hands=-9, clap=-8, snaps=-9, bass=-3, synthbass=-4, rhythm=-2, lead=-1.5,
               clean=-7, pluck=-7, pad=-8, arp=-8, synthlead=-4, whistle=-4, keys=-8, choir=-11, crowd=-6, robot=-6, strings=-8, celli=-7,
               brass=-7, fx=-6)

# The sound of the instruments; a song names only what it wants otherwise. gain, bright: amplifier; cab: which loudspeaker; pump: dB that
# the kick takes from pads; width: of the master; keys, pluck, brass: from the sampler's table; arp may be square, synthbass reese.
TONE = dict(gain=9, bright=0.0, cab=21, root=40, pump=7, width=1.1, kit="street", keys="tine piano", pluck="harp", brass="brass",
            arp="saw", synthbass="pluck", tremolo=False)


def loudness(x):
    """Level of the parts that sound, weighted roughly as ears do, in dB."""
    heard = shelf(band(x, "highpass", 70, 1), 1800, 4)
    block = int(0.2 * RATE)
    power = (heard[:, : heard.shape[1] // block * block] ** 2).mean(axis=0).reshape(-1, block).mean(axis=1)
    loud = power[power > power.max() * 0.03] if power.max() > 0 else np.array([1e-12])
    return 10 * np.log10(loud.mean())


def even(x):
    """Brings a source to a common level before it is blended with others."""
    return x / (x.std() + 1e-9) * 0.1


def automation(song, name, default, n):
    points = sorted(song.curves.get(name, [(0, default)]))
    at = np.array([p[0] for p in points]) * 4 * song.beat * RATE
    return np.interp(np.arange(n), at, [p[1] for p in points])


def duck(song, n, depth, recover=0.16):
    """Side-chain curve: every kick pushes the level down by `depth` dB, then it swells back."""
    curve, clip = np.zeros(n), np.exp(-seconds(int(RATE * recover * 5)) / recover)
    for note in song.lanes["drums"]:
        if note.pitch == parts.KICK and note.velocity > 0.5:
            at = int(note.at * song.beat * RATE)
            part = curve[at: at + len(clip)]
            np.maximum(part, clip[: len(part)], out=part)
    return db(-depth * ndimage.uniform_filter1d(curve, int(0.004 * RATE)))


def guitars(song, n):
    tone = song.tone
    rhythm = song.lanes["rhythm"]
    left, right = (amp(play(rhythm, song, n, take), tone["gain"], 95, seed=tone["cab"] + take, bright=tone["bright"]) for take in (1, 2))
    wide = pan(left, -0.92) + pan(right, 0.92)
    wall = song.lanes["wall"]                       # a second pair of takes for the big choruses
    if wall:
        left, right = (amp(play(wall, song, n, take), tone["gain"] * 0.55, 90, seed=tone["cab"] + take, bright=1.5) for take in (3, 4))
        wide = wide + (pan(left, -0.62) + pan(right, 0.62)) * 0.7
    wide = wide + reverb(band(wide, "bandpass", (200, 4000)), length=0.45, predelay=0.004, seed=31) * 0.16
    yield "rhythm", wide * duck(song, n, 1.2, 0.06)
    solo = play(song.lanes["lead"], song, n, 5, 0.008, neck=True)
    solo = stereo(amp(solo, tone["gain"] * 1.5, 160, seed=tone["cab"] + 9, bright=-2.0))
    yield "lead", solo + echo(solo, song.beat * 0.75, 0.36) * 0.34 + reverb(solo, length=2.0, predelay=0.03, seed=6) * 0.26
    clean = play(song.lanes["clean"], song, n, 6, 0.006, neck=True)
    clean = shelf(band(drive(clean * 4, 1.3), "lowpass", 5200), 2500, 3)
    wet = pan(clean, -0.3)
    if tone["tremolo"]:
        wet = wet * (0.65 + 0.35 * np.sin(2 * np.pi * seconds(n) / (song.beat / 2)))
    yield "clean", wet + echo(wet, song.beat * 0.75, 0.45) * 0.45 + reverb(wet, length=2.4, predelay=0.02, seed=7) * 0.4


def low_end(song, n):
    lane = song.lanes["bass"]
    growl = band(amp(play(lane, song, n, 7, 0.003), 5.0, 60, seed=40, bright=-4), "highpass", 130)
    picked = band(sampled(lane, song, n, "picked bass", 0.003, 7)[0], "bandpass", (110, 2200))     # below that only the sub speaks,
    sub = band(voices(lane, song, n, sub_voice, 7)[0], "lowpass", 160)                               # so no note drops out
    yield "bass", compress(stereo(even(growl) * 0.9 + even(picked) + even(sub) * 1.3), -16, 4, 0.008, 0.1) * duck(song, n, 4.5, 0.07)
    yield "synthbass", voices(song.lanes["synthbass"], song, n, reese_voice if song.tone["synthbass"] == "reese" else bass_voice, 8) * duck(song, n, 6, 0.09)


def synthesisers(song, n):
    beat, pump = song.beat, duck(song, n, song.tone["pump"], 0.13)
    pad = voices(song.lanes["pad"], song, n, pad_voice, 9)
    pad = band(sweep(pad, automation(song, "pad", 3500, n)), "highpass", 180) * pump
    yield "pad", pad + reverb(pad, length=3.2, predelay=0.02, seed=8) * 0.45
    arp = voices(song.lanes["arp"], song, n, square_voice if song.tone["arp"] == "square" else arp_voice, 10)
    arp = band(sweep(arp, automation(song, "arp", 9000, n)), "highpass", 250) * pump ** 0.5
    yield "arp", arp + echo(arp, beat * 0.75, 0.5, 7) * 0.4 + reverb(arp, length=2.2, seed=9) * 0.22
    solo = band(voices(song.lanes["synthlead"], song, n, lead_voice, 11), "highpass", 220)
    yield "synthlead", solo + echo(solo, beat * 0.75, 0.4) * 0.3 + reverb(solo, length=2.4, predelay=0.03, seed=10) * 0.28
    robot = band(voices(song.lanes["robot"], song, n, robot_voice, 14), "highpass", 200) * pump ** 0.5
    yield "robot", robot + echo(robot, beat * 0.75, 0.35) * 0.2 + reverb(robot, length=1.8, seed=35) * 0.25


def mouths(song, n):
    """Whistling, shouting and singing. The choir is sampled twice, a little apart, over a few synthesised throats: neither passes alone."""
    whistle = voices(song.lanes["whistle"], song, n, whistle_voice, 15)
    yield "whistle", whistle + echo(whistle, song.beat * 0.75, 0.35) * 0.22 + reverb(whistle, length=2.2, predelay=0.035, seed=36) * 0.4
    crowd = voices(song.lanes["crowd"], song, n, crowd_voice, 16)
    crowd = band(compress(even(crowd), -18, 3), "highpass", 180)
    yield "crowd", crowd + reverb(crowd, length=1.5, predelay=0.015, seed=37) * 0.35
    lane = song.lanes["choir"]
    left, right = (even(sampled(lane, song, n, "choir", 0.012, 21 + i, cents=16 * i - 8, early=0.07)) for i in (0, 1))
    throats = even(voices(lane, song, n, lambda note, dice: crowd_voice(note, dice, 4, "a", "a", 1.08), 17))
    sung = band(left * [[1.0], [0.45]] + right * [[0.45], [1.0]] + throats * 0.45, "bandpass", (170, 7500), 1) * duck(song, n, 2.5, 0.13)
    yield "choir", sung * 0.6 + reverb(sung, length=3.2, predelay=0.03, damp=4500, seed=21) * 0.6


def orchestra(song, n):
    """String sections sit where an orchestra's do; violas double the violins an octave below."""
    high, low = song.lanes["strings"], song.lanes["celli"]
    desks = (("violins", high, 0, -0.6, 1.0), ("second violins", high, 0, 0.35, 0.8), ("violas", high, -12, 0.5, 0.55),
             ("celli", low, 0, 0.45, 1.0), ("violas", low, 12, -0.25, 0.6))
    parts_of = {"strings": np.zeros((2, n)), "celli": np.zeros((2, n))}
    for i, (section, lane, shift, place, share) in enumerate(desks):
        if lane:
            notes = [parts.moved(note, shift) for note in lane]
            dry = even(sampled(notes, song, n, section, 0.008, 40 + i, cents=5 - 2 * i, early=0.05))
            sides = np.array([[np.cos((place + 1) * np.pi / 4)], [np.sin((place + 1) * np.pi / 4)]])
            parts_of["strings" if lane is high else "celli"] += dry * sides * share
    for name, dry in parts_of.items():
        dry = shelf(band(dry, "highpass", 90 if name == "celli" else 190), 6500, -3) * duck(song, n, 2, 0.13)
        yield name, dry + reverb(dry, length=2.6, predelay=0.025, damp=5000, seed=22) * 0.5


def keyboards(song, n):
    for i, (name, wet, size) in enumerate((("keys", 0.3, 2.0), ("pluck", 0.35, 2.4), ("brass", 0.3, 1.8))):
        lane, instrument = song.lanes[name], song.tone[name]
        dry = band(sampled(lane, song, n, instrument, 0.006, 20 + i, early=0.03 if name == "brass" else 0), "highpass", 160)
        if instrument == "brass":               # sampled brass alone sounds cheap; a saw chord gives it gloss
            dry = even(dry) * 0.5 + even(voices(lane, song, n, stab_voice, 12)) * 0.7
        yield name, (dry + reverb(dry, length=size, predelay=0.02, seed=20 + i) * wet) * duck(song, n, song.tone["pump"] * 0.4, 0.13)


def far(call, beat):
    """A sound from the next street: dark, echoing, more room than voice."""
    x = stereo(np.pad(band(call, "lowpass", 2600), (0, int(4 * RATE))))
    return x * 0.3 + reverb(x, length=3.0, predelay=0.04, seed=32) * 0.8 + echo(x, beat * 0.75, 0.5) * 0.35


def effects(song, n):
    out, dice = np.zeros((2, n)), np.random.default_rng(song.seed)
    for kind, bar, length in song.effects:
        at, span = bar * 4 * song.beat, length * 4 * song.beat
        clip = {"riser": lambda: riser(span, dice, song.tone["root"] + 12), "impact": lambda: impact(dice, song.tone["root"]),
                "fall": lambda: fall(span, dice), "rain": lambda: rain(span, dice), "wind": lambda: wind(span, dice),
                "cat": lambda: far(cat_sound("mrow", 170, dice), song.beat)}[kind]()
        put(out, clip * {"riser": 0.8, "impact": 1.0, "fall": 0.5, "cat": 0.9, "rain": 0.5, "wind": 0.6}[kind], at - (span if kind == "riser" else 0))
    yield "fx", out + reverb(out, length=3.0, seed=30) * 0.3


def stems(song):
    """All stems at their balance, each reaching TAIL seconds beyond the end of the song."""
    song.tone = {**TONE, **song.tone}
    n = int(round((song.seconds + TAIL) * RATE))
    makers = (guitars, drums, synthesisers, orchestra, mouths, low_end, keyboards, effects)
    with ThreadPoolExecutor(THREADS) as pool:
        groups = pool.map(lambda make: [(name, stem.astype(np.float32)) for name, stem in make(song, n)], makers)
        found = {name: stem for group in groups for name, stem in group if np.abs(stem).max() > 1e-6}
    for name, stem in found.items():
        level = {**BALANCE, **song.balance}[name]
        stem *= db(level - 18 - loudness(stem)) * db(automation(song, name + ".level", 0, n))
    return found
