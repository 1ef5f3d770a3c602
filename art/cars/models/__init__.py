"""The six cars as tables, and the headings of their pictures. Lengths in game metres; README.md explains the fields."""
from . import luna, mev, muzzo, paws, ronin, whale

CARS = {m.__name__.split(".")[-1]: m.CAR for m in (muzzo, whale, mev, luna, ronin, paws)}
HEADINGS = [0, 30, 50, 61.7, 90, 123.6, 134.5, 155.8, 170, 180, 213.2, 227.4, 236.5, 270, 298.3, 308.7, 330.5, 350]
OWN_HEADINGS = {"muzzo": {17: 20}, "whale": {8: 180.5}}     # poses that stand elsewhere, as the catalogue has them


def poses(key):
    return [OWN_HEADINGS.get(key, {}).get(i, h) for i, h in enumerate(HEADINGS)]
