"""The six cars as tables, and the headings of their pictures. Lengths in game metres; README.md explains the fields."""
import math
from . import luna, mev, muzzo, paws, ronin, whale

CARS = {m.__name__.split(".")[-1]: m.CAR for m in (muzzo, whale, mev, luna, ronin, paws)}
HEADINGS = [0, 30, 50, 61.7, 90, 123.6, 134.5, 155.8, 170, 180, 213.2, 227.4, 236.5, 270, 298.3, 308.7, 330.5, 350]
OWN_HEADINGS = {"muzzo": {17: 20}, "whale": {8: 180.5}}     # poses that stand elsewhere, as the catalogue has them
FOLLOWED = [0, 10, 20, 30, 40, 50, 60, 300, 310, 320, 330, 340, 350]       # as drivers see the cars before them: from eye level a picture every ten degrees
STEP = 12.5             # the most that a car turns from one classic picture to the next


def poses(key, eye=False):
    """Headings of a car's pictures: first those with which a race begins, then those between them, which come while one drives."""
    own = [OWN_HEADINGS.get(key, {}).get(i, h) for i, h in enumerate(HEADINGS)]
    return own + ([h for h in FOLLOWED if all(abs(h - o) > 2 for o in own)] if eye else between(own))


def between(own):
    """Headings that fill the gaps between others."""
    ring = sorted(own)
    gaps = [(a, b - a, math.ceil((b - a) / STEP)) for a, b in zip(ring, ring[1:] + [ring[0] + 360])]
    return [round(a + gap * i / parts, 1) for a, gap, parts in gaps for i in range(1, parts)]
