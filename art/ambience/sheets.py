"""Every picture that is rendered, the most visible first."""
import math
from dataclasses import dataclass, field
from functools import partial
from typing import Callable

import birds
import cat
import people
import props


@dataclass(frozen=True)
class Sheet:
    """A net of things. Names stand in rows as the things do."""
    group: str
    name: str
    names: list
    paint: Callable                             # () -> rows of functions that make a figure
    share: str = "height"                       # what the pictures of a row have in common, since the game scales by it: height, box or "".
                                                # A net is left whole
    ref: float = 0                              # metres of the median cat; 0 leaves the game's own values
    cell: tuple = (2.40, 2.45)                  # metres of the picture for each
    foot: float = 0.28                          # metres from the place on the ground to the cell's lower edge
    metre: float = 140                          # pixels of a metre of height
    full: bool = True                           # whether the game gets it in full size too, not only halved
    apart: float = 11                           # metres of depth between neighbours, so that no shadow reaches the next
    raised: dict = field(default_factory=dict)  # name -> share of the height at which the game puts the middle of its footprint


HEIGHTS = {1: 1.74, 0.885: 1.55, 0.665: 1.2}     # by size


def painters(paint):
    return [[partial(cat.draw, *frame) for frame in row] for row in paint()]


def cats(group, prefix, paint, names=None, ref=0):
    names = names or [["%s%02d" % (prefix, 4 * i + k) for k in range(4)] for i in range(6)]
    return Sheet(group, prefix, names, partial(painters, paint), ref=ref, full=group == "povo")


def crowd(code, number):
    return cats("povo_" + code, "%s%02d_" % (code, number), partial(people.crowd, code, number), ref=HEIGHTS[people.AGES[number]["size"]])


def backs(code):
    """Without a height of their own, the game takes them for no crowd of its stands."""
    for name, front in (("b0_", partial(people.crowd, code, 0)), ("b1_", partial(people.crowd, code, 1)), ("b9_", partial(people.uniforms, code))):
        yield cats("povo_" + code, code + name, lambda front=front: people.from_behind(front()))


def roadside(code):
    """Cells of 64 x 96 pixels once halved, with the feet six above the lower edge."""
    metre = 88
    cell = [p * math.cos(math.asin(0.52)) / metre for p in (128, 192)]
    name = "roadside_" + code
    return Sheet(name, name, [[""] * 6] * 12, partial(painters, partial(people.bystanders, code)), "net", cell=cell, foot=cell[1] / 16, metre=metre, full=False)


def sheets():
    yield cats("povo", "anJ_", people.marshals_and_press)
    for code in people.CITIES:
        yield cats("povo_" + code, code + "90_", partial(people.uniforms, code), ref=HEIGHTS[1])
        yield cats("povo_" + code, code + "08_", partial(people.pit_crew, code), ref=HEIGHTS[1])
        yield from (crowd(code, k) for k in (0, 1))
        yield from backs(code)
    yield cats("povo", "anL_", people.crews)
    yield cats("povo", "anK_", people.officers)
    yield cats("povo", "serv_", people.singles, [["serv_06"], ["serv_09"], ["staff_14"]])
    yield cats("povo_bn", "bn_", people.mascot, ref=HEIGHTS[1])
    yield from map(roadside, people.CITIES)
    yield from (crowd(code, k) for k in range(2, len(people.AGES)) for code in people.CITIES)

    names = list(props.PROPS)
    yield Sheet("props", "props", [names[i:i + 4] for i in range(0, len(names), 4)],
                lambda: [[partial(props.stand, n) for n in names[i:i + 4]] for i in range(0, len(names), 4)],
                share="", cell=(7.2, 8.5), foot=1.9, metre=72, apart=40, raised={n: p[2] for n, p in props.PROPS.items()})
    fly = dict(share="box", apart=40)
    yield Sheet("aves", "ave_00", [birds.NAMES[:8], birds.NAMES[8:16]], lambda: [birds.FLIGHTS[:8], birds.FLIGHTS[8:]], cell=(1.5, 1.6), foot=0.2, metre=100, **fly)
    yield Sheet("aves", "ave_16", [birds.NAMES[16:20], birds.NAMES[20:]], lambda: [birds.WALKS[:4], birds.WALKS[4:]], cell=(1.5, 1.2), foot=0.4, metre=100)
    yield Sheet("aves", "voo_00", [["voo_00"]], lambda: [[birds.DRONE]], cell=(1.4, 1.2), foot=0.4, metre=110, **fly)
    machines = list(birds.MACHINES)
    yield Sheet("aves", "voo_06", [machines[:2], machines[2:]], lambda: [birds.HELICOPTERS[:2], birds.HELICOPTERS[2:]], cell=(9.2, 6.4), foot=1.8, metre=48, **fly)
