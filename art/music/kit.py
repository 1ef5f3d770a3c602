"""The drum kit and the percussion: sampled hits in layers, a synthesised edge, and a room that they share."""
from dataclasses import replace

import numpy as np

import parts as p
from sampler import DRUMS, sampled
from sound import RATE, band, bell, compress, drive, reverb, seconds, stereo
from synth import kick_voice, snap_voice, snare_voice, voices

# Kit program and key of each layer. "street" is a studio rock kit, "arena" has longer tails, "machine" is electronic.
KITS = {
    "street":  {p.KICK: [(1, 36)], p.SNARE: [(2, 40), (10, 38)], "toms": 16, "edge": 0.55},
    "arena":   {p.KICK: [(17, 36)], p.SNARE: [(16, 40), (10, 38)], "toms": 16, "edge": 0.4},
    "machine": {p.KICK: [(24, 35)], p.SNARE: [(25, 40), (16, 38)], "toms": 24, "edge": 0.9},
}


def takes(notes, song, n, layers, salt):
    """Every second stroke comes from a copy tuned a little lower, so that no two in a row sound the same."""
    out = np.zeros((2, n))
    for i, (program, key) in enumerate(layers):
        for turn in (0, 1):
            chosen = notes[turn::2]
            part = [replace(note, pitch=key) for note in chosen] if key else chosen
            out += sampled(part, song, n, (DRUMS, program), 0.002, salt + turn, cents=-18 * turn) * (1.0 if i == 0 else 0.7)
    return out


def drums(song, n):
    kit = KITS[song.tone.get("kit", "street")]
    lane = sorted(song.lanes["drums"], key=lambda note: note.at)
    pick = lambda *keys: [note for note in lane if note.pitch in keys]
    kick, snare = pick(p.KICK), pick(p.SNARE)

    low = bell(bell(bell(takes(kick, song, n, kit[p.KICK], 1), 62, 4, 1.2), 380, -7, 0.9), 3800, 6, 0.8)
    layer = voices(kick, song, n, kick_voice, 1)
    layer *= np.sign((band(low, "lowpass", 120) * layer).sum() or 1)          # the two must push the same way
    t = seconds(int(0.5 * RATE))
    grip = stereo(np.exp(-np.maximum(0, t - 0.09) / 0.05) + 0.9 * np.exp(-t / 0.007))     # a harder edge, a shorter tail
    tight = voices(kick, song, n, lambda note, dice: grip, 1).clip(0, 1.9)
    low = drive(low / (np.abs(low).max() + 1e-9) * 1.4 + layer * 0.8, 1.3) * tight
    yield "kick", low

    hit = bell(bell(takes(snare, song, n, kit[p.SNARE], 2), 210, 3, 1.2), 4800, 3, 0.8)
    both = drive(hit / (np.abs(hit).max() + 1e-9) * 1.6 + voices(snare, song, n, snare_voice, 2) * kit["edge"], 1.4)
    yield "snare", both + reverb(band(both, "highpass", 250), length=0.75, predelay=0.008, damp=6500, seed=3) * 0.36

    toms = bell(bell(takes(pick(p.FLOOR, p.TOM, p.HIGH_TOM), song, n, [(kit["toms"], None)], 3), 95, 4), 450, -6)
    yield "toms", toms + reverb(toms, length=0.9, seed=4) * 0.3

    # The whole kit in a live room, squeezed until it breathes.
    room = reverb(band(low / (low.std() + 1e-9) * 0.6 + both / (both.std() + 1e-9) + toms / (toms.std() + 1e-9) * 0.5, "highpass", 110),
                  length=0.55, predelay=0.002, damp=7000, seed=33)
    yield "room", compress(room * 0.25 / (room.std() + 1e-9), -20, 8, 0.003, 0.14)

    hats = takes(pick(p.HAT, p.PEDAL, p.HALF_OPEN, p.SPLASH, p.SIDE), song, n, [(0, None)], 4)
    yield "hats", bell(band(hats, "highpass", 350), 3200, -2)
    wash = [replace(note, pitch=p.CRASH_RIGHT, velocity=note.velocity * 0.75) for note in pick(p.CRASH_RIDE)]
    yield "cymbals", band(takes(pick(p.CRASH, p.CRASH_RIGHT, p.RIDE, p.BELL, p.CHINA) + wash, song, n, [(0, None)], 5), "highpass", 320)
    clap = takes(pick(p.CLAP), song, n, [(0, None)], 6)
    yield "clap", clap + reverb(clap, length=1.1, seed=5) * 0.5
    hands = takes(sorted(song.lanes["hands"], key=lambda note: note.at), song, n, [(0, None)], 13)
    yield "hands", hands + reverb(hands, length=0.8, predelay=0.006, seed=34) * 0.28
    snaps = sum(voices(song.lanes["snaps"], song, n, snap_voice, 60 + i) for i in range(3))     # three people, nearly together
    yield "snaps", snaps + reverb(snaps, length=1.6, predelay=0.02, seed=38) * 0.5
