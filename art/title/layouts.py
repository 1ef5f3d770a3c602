"""The two pictures of the scene: what each shows, and where cats and cars stand in it."""
from typing import NamedTuple

FOCAL = 1640            # units that a metre is long, a metre away


class Layout(NamedTuple):
    size: tuple         # units; a finished pixel is 2/3 of one
    horizon: float      # units from the top
    eye: float          # metres above the road
    box: tuple          # where cats and cars are: left, right, top, bottom
    logo: tuple         # its middle, in units from the picture's middle and from the top, and its width
    # From front to back. Places are units from the picture's middle.
    # driver: (middle of the cat, distance, metres per unit, turn), (middle of the car, distance of its centre, turn, scale)
    places: dict
    sky: float = 1      # below 1 its colours reach higher
    step: tuple = ()    # a stage behind the first row: distance, height
    on_step: tuple = ()


# The page lays a hit area over each cat: their middles stay where they are.
WIDE = Layout((2360, 1326), 609, 3.3, (360, 1900, 440, 920), (0, 399.5, 339.2), dict(
    muzzo=((0, 23.3, 1.02, 0), (0, 21.6, 0, 1)),
    luna=((-165, 24.8, 1.02, 0), (-202, 23.2, 9, 1)),
    paws=((172, 24.8, 0.98, 0), (205, 23.2, -9, 0.95)),
    mev=((-310, 27.0, 0.94, 0), (-330, 25.4, 14, 1)),
    ronin=((384, 26.6, 1.04, 0), (410, 25.0, -16, 1)),
    whale=((-445, 27.2, 0.93, 0), (-490, 26.8, 20, 0.76))))

# For a phone held upright, like a team's photo: three in front, three on a stage behind them.
UPRIGHT = Layout((960, 1600), 705, 4.3, (0, 960, 460, 1110), (0, 366, 600), dict(
    muzzo=((0, 23.3, 1.02, 0), (0, 21.6, 0, 1)),
    luna=((-172, 24.8, 1.02, 0), (-202, 23.2, 9, 1)),
    paws=((176, 24.8, 0.98, 0), (205, 23.2, -9, 0.95)),
    ronin=((0, 30.6, 1.12, 12), (0, 29.2, 0, 0.9)),
    mev=((-222, 30.6, 1.12, 0), (-232, 29.6, 8, 0.9)),
    whale=((222, 30.6, 1.12, -24), (232, 29.6, -8, 0.8))), 0.5, (25.6, 3.0), ("mev", "ronin", "whale"))
LAYOUTS = dict(wide=WIDE, upright=UPRIGHT)
