"""Who stands around the tracks: sheets of six cats, each a list of four frames (look, pose)."""
import random
from dataclasses import dataclass, replace

import wardrobe as w
from acts import ACTS, HIPS
from cat import FURS, INK, WHITE, Fur, Look, Pose

GROWN, TEEN, CHILD = dict(size=1), dict(size=0.885, head=1.05), dict(size=0.665, head=1.16)


def act(name, look, turn=0):
    return [(look, Pose(turn=turn, **change)) for change in ACTS[name]]


# ---------------------------------------------------------------- crowds
@dataclass(frozen=True)
class City:
    tops: tuple
    bottoms: tuple
    hats: tuple                                 # painters; None is a bare head
    flag: tuple                                 # colours, and whether they lie on each other
    colors: tuple                               # of scarves, banners and foam paws
    warm: float = 0.7                           # share of bare arms and legs
    robes: float = 0.0


BLUE_JEANS, SAND, GREY = "#3D5E94", "#C9AE83", "#6A6F7A"
CITIES = dict(
    sp=City(
        tops=("#FFD21F", "#FFD21F", "#22A552", "#1B57C4", WHITE, "#FF7A00", "#E23B3B", "#7ED957"),
        bottoms=(BLUE_JEANS, WHITE, "#1B3FA0", "#2A2F3A", SAND),
        hats=(None, None, w.cap("#22A552", "#FFD21F"), w.cap("#FFD21F", "#22A552"), w.cap("#1B57C4"), w.bucket("#FFD21F", "#22A552"), w.shades()),
        flag=(("#22A552", "#FFD21F", "#1B57C4"), True),
        colors=("#FFD21F", "#22A552"),
    ),
    lb=City(
        tops=("#D9323A", WHITE, "#2F5FC4", "#7FB2E5", "#E8A33D", "#2B2F3B", "#C65A3A", "#5AA17F"),
        bottoms=(BLUE_JEANS, BLUE_JEANS, "#2C4068", SAND, GREY),
        hats=(None, w.cowboy("#B98350"), w.cowboy("#E9DCC3", "#8A2F2F"), w.cowboy("#4A3428", "#D8B46A"), w.cap("#2F5FC4", "#D9323A"), w.cap("#D9323A"), w.shades()),
        flag=(("#D9323A", WHITE, "#2F5FC4"), True),
        colors=("#D9323A", "#2F5FC4"),
    ),
    ex=City(
        tops=("#0F6B4A", "#23407F", "#F2C230", "#C8313A", "#E9E4D8", "#E8722B", "#7A4FA3", "#5C9CC9"),
        bottoms=(BLUE_JEANS, "#2A2F3A", GREY, "#4B5A3C", "#23407F"),
        hats=(None, w.beanie("#C8313A", WHITE), w.beanie("#23407F", "#F2C230"), w.bucket("#0F6B4A"), w.bucket("#E9E4D8", "#23407F"), w.cap("#23407F"),
              w.headset("#F2C230", False)),
        flag=(("#23407F", WHITE, "#C8313A"), True),
        colors=("#C8313A", "#23407F"),
        warm=0.3,
    ),
    rh=City(
        tops=("#FF7A0F", "#FF7A0F", "#FF8C26", "#FF6A00", WHITE, "#2B5DB8", "#FF9A3D", "#E2483C"),
        bottoms=(BLUE_JEANS, "#2A2F3A", WHITE, "#FF7A0F", SAND),
        hats=(None, w.cap("#FF7A0F", WHITE), w.bucket("#FF7A0F", WHITE), w.cowboy("#FF7A0F", "#2B5DB8"), w.beanie("#FF7A0F", WHITE),
              w.shades("#FF5A00"), w.cap("#2B5DB8", "#FF7A0F")),
        flag=(("#C8313A", WHITE, "#2B5DB8"), True),
        colors=("#FF7A0F", WHITE),
        warm=0.6,
    ),
    ib=City(
        tops=("#E0222B", "#E0222B", "#C81520", "#F03A3A", WHITE, "#FFD21F", "#2B2F3B", "#2E8B57"),
        bottoms=(BLUE_JEANS, "#2A2F3A", WHITE, SAND, "#7A1820"),
        hats=(None, w.cap("#E0222B", "#FFD21F"), w.cap("#E0222B"), w.cap("#FFD21F", "#E0222B"), w.straw(), w.bucket("#E0222B", WHITE), w.shades()),
        flag=(("#1E9A50", WHITE, "#D6303A"), False),
        colors=("#E0222B", "#FFD21F"),
    ),
    hk=City(
        tops=(WHITE, "#7FD0C9", "#F6C6A8", "#4A7FC1", "#F2D16B", "#B65C9B", "#E3584F", "#3FA07A"),
        bottoms=(SAND, WHITE, BLUE_JEANS, "#39406B", GREY),
        hats=(None, w.straw(), w.cap(WHITE, "#4A7FC1"), w.bucket(SAND), w.bucket("#B65C9B", WHITE), w.cap("#7FD0C9", WHITE), w.shades()),
        flag=(("#1E8A4C", WHITE, "#26262C"), True),
        colors=("#D6303A", "#1E8A4C"),
        warm=0.5, robes=0.30,
    ),
)
# Sheets of a city's crowd: grown-ups, then the young, then children.
AGES = (GROWN, GROWN, GROWN, GROWN, GROWN, GROWN, TEEN, CHILD)
FUN = ["wave", "clap", "cheer", "hips", "cross", "point", "film", "drink", "flag", "foam", "banner", "glasses", "munch", "shout", "cheer", "wave", "flag", "clap"]


def dressed(city, dice, fur, top, age, things=()):
    """A look in a city's colours. `things` are for the paws; a scarf or a bag may join them."""
    warm = dice.random() < city.warm
    first, second = city.colors
    if dice.random() < (0.12 if warm else 0.45):
        things = (*things, w.scarf(first, second))
    elif dice.random() < 0.15:
        things = (*things, w.strap("#6B4B32", "#8A5A3A"))
    hat = dice.choice((None, None, *city.hats))
    look = Look(
        FURS[fur], top, sleeves=("short" if dice.random() < 0.8 else "none") if warm else "long",
        print=(dice.choice(("", "", "band", "hoops", "badge", "badge", "stripes", "halves", "open")),
               dice.choice([c for c in (*city.colors, WHITE, INK) if c != top])),
        bottom=dice.choice(city.bottoms), legs=dice.choice(("short", "short", "long", "skirt")) if warm else dice.choice(("long", "long", "long", "skirt")),
        shoes=dice.choice((WHITE, "#E23B3B", INK, "#8A5A3A", "#3A86FF")), girth=dice.choice((0.92, 1.0, 1.0, 1.08, 1.18)),
        hats=(hat,) if hat else ((w.bow(first),) if dice.random() < 0.3 else ()), things=things, **age)
    if dice.random() < city.robes and age is GROWN:
        cloth = w.cloth_cap(*dice.choice(((WHITE, INK), ("#D6303A", INK), (WHITE, "#8A6A3A"))))
        look = replace(look, top=WHITE, bottom=WHITE, print=("", ""), sleeves="long", legs="robe", shoes="#8A5A3A", trim="", hats=(cloth,), things=things[:1])
    return look


def crowd(code, number):
    city = CITIES[code]
    dice = random.Random(code)                  # everything comes round before it comes again
    acts, furs, tops = ([v for _ in AGES for v in dice.sample(kinds, len(kinds))] for kinds in (FUN, list(FURS), city.tops))
    dice = random.Random("%s %d" % (code, number))
    first, second = city.colors
    cats = []
    for i in range(6 * number, 6 * number + 6):
        things = dict(film=w.phone, drink=w.cup(dice.choice(("#E33B3B", "#3A86FF", "#F4C430"))), munch=w.tub(dice.choice(("#E33B3B", "#3A86FF"))),
                      flag=w.flag(*city.flag), foam=w.foam(first), banner=w.banner(first, second), glasses=w.glasses)
        look = dressed(city, dice, furs[i], tops[i], AGES[number], tuple(things[a] for a in acts[i:i + 1] if a in things))
        cats.append(act(acts[i], look, dice.choice((-24, -14, -6, 8, 16, 26))))
    return cats


def from_behind(cats):
    """The same cats for the near side of the road, where they turn their backs to the viewer."""
    return [[(look, replace(pose, turn=pose.turn + 180)) for look, pose in cat] for cat in cats]


def bystanders(code):
    """Twelve spectators from the front, from behind and looking to the right; each stands, then cheers."""
    city, dice = CITIES[code], random.Random(code + " on foot")
    furs = dice.sample(list(FURS), len(FURS)) + dice.sample(list(FURS), 3)
    calm = [dict(), HIPS, ACTS["clap"][1], ACTS["cross"][0]]
    cats = []
    for i, fur in enumerate(furs):
        look = dressed(city, dice, fur, city.tops[i % len(city.tops)], GROWN if i % 6 else CHILD)
        poses = [dict(calm[i % 4], head=(0, 14, 0)), dict(ACTS["cheer"][1 + i % 2])]
        cats.append([(look, Pose(turn=turn + dice.choice((-14, 0, 14)), **pose)) for turn in (0, 180, 90) for pose in poses])
    return cats


# ---------------------------------------------------------------- those on duty
VEST = ("vest", "#F4F4E8")                      # bright bands
SIGNAL, LIME, ORANGE, TEAM = "#FFD91F", "#D8F03A", "#FF6A13", "#16A9BE"


def duty(name, turn, fur, top, hats=(), things=(), **more):
    """Someone in long sleeves and dark shoes, if `more` doesn't say otherwise."""
    return act(name, Look(FURS[fur], top, hats=hats, things=things, **{"sleeves": "long", "shoes": INK, **more}), turn)


def signal_flag(color):
    return w.flag((color,), size=(0.46, 0.36), pole=0.58)


def paramedic(color):
    case = "#1FA36A" if color == "#E5402E" else "#E5402E"
    return duty("carry", -12, "calico", color, (w.cap(WHITE, color),), (w.case(case),), bottom="#2B4C8C", shoes=WHITE, print=("vest", "#F4F7F7"), gloves="#7FC9F2")


def uniforms(code):
    """Police, traffic, firefighter, paramedic, security, marshal: the game counts on this order."""
    police, hat = dict(
        sp=("#5E6F80", w.peaked("#4A5866")),
        lb=("#C7A876", w.cowboy("#8A6A42", INK)),
        ex=("#20263A", w.peaked("#20263A", WHITE)),
        rh=("#27406F", w.peaked("#27406F", "#F2C230")),
        ib=("#2D4E8F", w.peaked("#22386B", "#D6303A")),
        hk=("#6F8A5A", w.peaked("#5B7348", "#D6303A")),
    )[code]
    light = code in ("lb", "hk")
    suit = WHITE if light else ORANGE
    helmet, medic = (("#D6303A", "#F2C21F"), "#E5402E") if code in ("ib", "lb", "sp") else (("#F2C21F", "#D6303A"), "#1FA36A")
    fire = dict(bottom="#D1A45A", print=("vest", "#F6F27A"), trim="#F6F27A", girth=1.12)
    return [
        duty("talk", 10, "grey", police, (hat,), (w.radio, w.tie(INK)), bottom="#232838", girth=1.08),
        duty("steer", -10, "white", LIME, (w.peaked(WHITE),), arms=police, bottom="#232838", print=("vest", "#F7F7F7"), gloves="#FFFFFF"),
        duty("carry", 14, "ginger", "#D1A45A", (w.hard(*helmet, 0.03),), (w.bottle,), **fire),
        paramedic(medic),
        duty("cross", 6, "cream", SIGNAL, (w.shades(), w.headset(INK)), arms="#343A4C", bottom="#343A4C", print=VEST, girth=1.2),
        duty("marshal", -8, "brown", suit, (w.cap(ORANGE if light else WHITE), w.headset("#2F6FE0", False)), (signal_flag("#2478FF"),),
             bottom=suit, print=("vest", "#4D5560") if light else VEST, gloves=INK, trim=INK),
    ]


def marshals_and_press():
    suit = dict(bottom=ORANGE, print=VEST, gloves=INK, trim=INK)
    return [
        duty("marshal", -8, "grey", ORANGE, (w.cap(WHITE), w.headset("#F2C21F", False)), (signal_flag("#2478FF"),), **suit),
        duty("marshal", 10, "cream", ORANGE, (w.headset("#D6303A"),), (signal_flag("#1FB355"),), **suit),
        duty("carry", 6, "black", ORANGE, (w.hard(WHITE),), (w.bottle,), **suit),
        duty("shoot", 4, "ginger", LIME, (w.cap("#2F6FE0", back=True),), (w.camera,), arms="#3B4252", bottom="#5B5240", print=("vest", WHITE)),
        duty("shoot", 12, "white", SAND, (w.bucket(SAND),), (w.camera, w.strap(INK, "#3B3F4A")), arms="#8FB7DE", bottom=BLUE_JEANS, shoes=WHITE,
             print=("open", "#8FB7DE")),
        duty("shoot", -4, "calico", "#2F7FF0", (w.headset(INK, False),), (w.camera,), arms="#59606E", bottom="#59606E", shoes=WHITE, print=("vest", WHITE)),
    ]


def officers():
    """Police, traffic, two firefighters, the screen's operator, the cook."""
    police, traffic, fire, *_ = uniforms("sp")
    chief = replace(fire[0][0], fur=FURS["blue"], hats=(w.hard("#F2C21F", "#D6303A", 0.03),), things=(w.radio,))
    return [
        police, traffic, fire, act("talk", chief, -8),
        duty("write", 8, "cream", "#3B4252", (w.headset("#7FD0C9"),), (w.slate,), sleeves="short", bottom=GREY, shoes=WHITE, print=("badge", "#7FD0C9")),
        duty("hold", -6, "ginger", WHITE, (w.bucket(WHITE, "#E33B3B"),), (w.apron("#E33B3B", WHITE), w.tray), bottom="#3B4252", girth=1.2),
    ]


def crews():
    """Camera and sound of the television truck, the tower's operator, a paramedic, two mechanics."""
    team = dict(bottom=TEAM, print=("vest", WHITE), trim=INK, gloves=INK)
    short = dict(sleeves="short", shoes=WHITE)
    return [
        duty("aim", -16, "grey", "#2B6CB0", (w.headset(INK), w.cap("#2B2F3B", back=True)), (w.film_camera,), bottom="#2B2F3B", print=("badge", WHITE), **short),
        duty("pole", 6, "calico", "#E8722B", (w.headset("#F2C21F", False),), (w.boom,), bottom=BLUE_JEANS, shoes=WHITE, print=("open", WHITE)),
        duty("glasses", 10, "brown", "#2B6CB0", (w.cap(WHITE, "#2B6CB0"),), (w.glasses,), bottom=SAND, **short),
        paramedic("#E5402E"),
        duty("hold", 12, "ginger", TEAM, (w.hard(WHITE), w.headset(INK)), (w.wheel,), **team),
        duty("wave", -12, "white", TEAM, (w.hard("#FFD21F", WHITE),), (w.gun,), **team),
    ]


def pit_crew(code):
    """A team in the city's colours: tyre, wheel gun, stop board, engineer, driver, chief."""
    top, trim = dict(
        sp=("#1F9D4A", "#FFD21F"), lb=("#2F5FC4", WHITE), ex=("#0E8F86", WHITE),
        rh=("#FF7A0F", "#23407F"), ib=("#E0222B", "#FFD21F"), hk=("#7A4FD0", "#7FE0D8"),
    )[code]
    suit = dict(bottom=top, print=("vest", trim), trim=trim, gloves=INK)
    return [
        duty("hold", 12, "grey", top, (w.hard(trim), w.headset(INK)), (w.wheel,), **suit),
        duty("wave", -12, "white", top, (w.hard(trim, top),), (w.gun,), **suit),
        duty("marshal", 8, "brown", top, (w.hard(trim), w.headset(INK)), (w.pit_board,), **suit),
        duty("write", -8, "cream", WHITE, (w.headset(trim),), (w.slate,), bottom="#343A4C", print=("band", top)),
        duty("cheer", 6, "ginger", top, (w.cap(trim, top),), bottom=top, print=("halves", trim), trim=trim, shoes=WHITE),
        duty("talk", -10, "bib", WHITE, (w.headset(INK), w.shades()), (w.radio,), bottom="#343A4C", print=("stripes", top), girth=1.18),
    ]


def singles():
    """Two cooks and a technician, who never move."""
    cook = dict(bottom="#3B4252")
    return [
        duty("hold", -8, "brown", WHITE, (w.cap("#22A552", WHITE),), (w.apron("#22A552", "#FFD21F"), w.tray), **cook)[1:2],
        duty("write", 8, "blue", "#F2C21F", (w.headset(INK),), (w.slate,), arms="#3B4252", shoes=WHITE, **cook)[2:3],
        duty("drink", 8, "cream", WHITE, (w.beanie(WHITE),), (w.apron("#3A86FF", WHITE), w.cup()), **cook)[3:4],
    ]


def mascot():
    """The game's own cat: a crown, black and gold."""
    black = "#2A2833"
    look = Look(Fur("#DDB36C", "#8A6E3C", "#F3E4C2", "#39E07A"), black, print=("vest", w.GOLD), bottom=black, shoes=w.GOLD,
                sleeves="long", trim=w.GOLD, gloves=WHITE, hats=(w.crown,), head=1.06)
    flag = replace(look, things=(w.flag((w.GOLD, black, w.GOLD), size=(0.46, 0.34), pole=0.58),))
    cool = replace(look, hats=(w.crown, w.shades()))
    return [act("cheer", look, 6), act("wave", look, -8), act("clap", look, 8), act("flag", flag, -6), act("shout", look, 10), act("hips", cool, -8)]
