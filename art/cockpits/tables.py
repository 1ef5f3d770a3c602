"""Where the game draws things, per car, in pixels of the 1536 x 1024 picture. Every render is driven from these numbers.

The game has its numbers from here:

    python3 tables.py           # volante3.json, maos.json, piloto.json; cabins.json beside the cars' records
"""
import json
import os

W, H = 1536, 1024
# The game's own pictures, or a folder to try things in.
FOLDER = os.environ.get("PICTURES", os.path.join(os.path.dirname(os.path.abspath(__file__)), "..", "..", "public", "assets", "cars"))
CARS = os.path.join(os.path.dirname(os.path.abspath(__file__)), "../../content/cars")
HUB = dict(muzzo=(.345, .605), whale=(.363, .662), mev=(.358, .688), luna=(.374, .654), ronin=(.358, .659), paws=(.327, .576))
KEYS = tuple(HUB)
WHEEL_SIZE = dict(whale=(.212, 26))                 # width over the picture's width, pixels further down; else .26 and 0

GAUGES = dict(                                      # kind, x, y, radius of the face
    muzzo=[("vel", 440, 492, 44), ("tach", 545, 483, 50), ("turbo", 633, 460, 23), ("agua", 634, 513, 23)],
    whale=[],
    mev=[("vel", 429, 518, 53), ("tach", 565, 503, 65), ("turbo", 702, 519, 54)],
    luna=[("tach", 567, 488, 66), ("turbo", 451, 465, 29), ("oleo", 448, 535, 31), ("agua", 685, 464, 30), ("afr", 688, 534, 31)],
    ronin=[("tach", 551, 505, 61), ("agua", 429, 517, 42), ("turbo", 672, 518, 41)],
    paws=[("vel", 395, 460, 43), ("tach", 507, 446, 53), ("agua", 616, 461, 40), ("turbo", 747, 463, 28), ("oleo", 821, 465, 27), ("afr", 893, 467, 28)])
NICHE = dict(muzzo=(740, 505, 949, 653), whale=(806, 485, 1070, 602), mev=(785, 568, 1008, 728), luna=(839, 557, 1055, 707),
             ronin=(813, 528, 1027, 667), paws=(731, 524, 950, 673))
SCREEN = dict(muzzo=(752, 355, 866, 408))           # the car's own instrument screen
CLUSTER = dict(whale=dict(                          # the digital frame behind the wheel
    c=(564, 587), r=(85, 93), a=(-178, -4), vel=(537, 555, 595, 583), rpm=(545, 530, 585, 544), marcha=(633, 568, 652, 587),
    canais=[(436, 537, 465, 548), (432, 567, 460, 580), (690, 530, 750, 547), (693, 565, 728, 582)]))

MIRRORS = dict(                                     # door mirror, inner mirror: glass boxes
    muzzo=((14, 306, 125, 389), (820, 125, 1049, 177)), whale=((11, 357, 145, 460), (881, 145, 1181, 213)),
    mev=((0, 344, 126, 457), (873, 146, 1192, 224)), luna=((0, 330, 121, 430), (820, 116, 1145, 197)),
    ronin=((0, 336, 125, 446), (819, 101, 1149, 180)), paws=((0, 299, 109, 390), (787, 92, 1079, 167)))

LEVER = dict(                                       # crop, pivot, row where ball and stem meet, scale when drawn
    muzzo=((830, 708, 886, 791), (857, 789), 761, 1.5), whale=((896, 736, 968, 869), (941, 862), 826, 1),
    mev=((952, 752, 1021, 865), (987, 857), 818, 1), luna=((941, 771, 1014, 874), (976, 868), 838, 1),
    ronin=((940, 734, 1007, 831), (973, 822), 797, 1), paws=((866, 722, 927, 801), (896, 795), 780, 1))
SHARP = 3                                           # the lever is drawn large: so many pixels for each of the cockpit's
PEDALS = dict(                                      # clutch, brake, throttle, width of a boot, rest of the left foot
    muzzo=((395, 738), (520, 738), (620, 752), 92, None), whale=(None, (540, 812), (655, 828), 96, (420, 830)),
    mev=((385, 852), (510, 852), (630, 862), 92, None), luna=((425, 828), (555, 828), (675, 842), 92, None),
    ronin=((415, 822), (550, 822), (680, 830), 92, None), paws=((395, 712), (510, 712), (610, 724), 88, None))

WHEEL = dict(                                       # size; screen box; buttons (x, y, radius): mine, missile, nitro. Fractions
    muzzo=((900, 567), (.3446, .207, .6543, .5038), (.2653, .4146, .03), (.7339, .3704, .0312), (.7334, .5012, .0298)),
    whale=((900, 567), (.3456, .2086, .6544, .5022), (.2644, .418, .03), (.7308, .365, .0225), (.7311, .5115, .03)),
    mev=((900, 519), (.3293, .1341, .6718, .4671), (.2483, .3408, .0291), (.7479, .3085, .0282), (.7445, .4348, .0236)),
    luna=((900, 526), (.3251, .1286, .6727, .4588), (.245, .3255, .0292), (.7573, .3248, .0337), (.7566, .4472, .0263)),
    ronin=((900, 522), (.3282, .1296, .6696, .4624), (.2511, .3374, .0306), (.7478, .3123, .03), (.7488, .4458, .0257)),
    paws=((900, 524), (.3282, .1348, .6707, .4663), (.248, .3443, .0307), (.7516, .3162, .0309), (.752, .4545, .0301)))

HANDS = dict(                                       # box of the hands on the wheel; fractions of the wheel picture
    muzzo=(-.0444, -.0061, 1.0889, 1.0511), whale=(-.0378, -.0008, 1.0744, 1.0459), mev=(-.0278, .0007, 1.0556, 1.0443),
    luna=(-.0322, -.0002, 1.0644, 1.0437), ronin=(-.0311, -.0013, 1.06, 1.046), paws=(-.0311, .0031, 1.0611, 1.0401))
ARMS = dict(                                        # left and right forearm: box, wrist, elbow; the same fractions
    muzzo=(((-.0489, .9886, .3156, 1.425), (.0533, 1.0186), (.1083, 2.4101)), ((.7211, .9886, .3211, 1.425), (.9444, 1.0186), (.8789, 2.4101))),
    whale=(((-.0367, .9886, .28, 1.3986), (.0817, 1.0186), (.1033, 2.3837)), ((.7511, .9886, .2867, 1.3986), (.9167, 1.0186), (.8967, 2.3837))),
    mev=(((-.0322, .991, .2422, 1.5607), (.0756, 1.0199), (.0833, 2.5479)), ((.76, .991, .2711, 1.5607), (.9294, 1.0199), (.8983, 2.5479))),
    luna=(((-.0322, .9903, .3044, 1.5323), (.0894, 1.0188), (.1122, 2.5188)), ((.6767, .9903, .3556, 1.5323), (.9133, 1.0188), (.855, 2.5188))),
    ronin=(((-.0311, .991, .3256, 1.5421), (.0761, 1.0197), (.1256, 2.5293)), ((.66, .991, .3689, 1.5421), (.9194, 1.0197), (.8439, 2.5293))),
    paws=(((-.0311, .9897, .2689, 1.5401), (.0833, 1.0183), (.1, 2.526)), ((.7178, .9897, .3122, 1.5401), (.9061, 1.0183), (.8756, 2.526))))
PIECES = dict(                                      # size; point on wheel, knob or pedal; share of the width taken by hand or boot; a hand's lean in degrees
    muzzo=dict(braco=((283, 547), (.4501, .1229), .7314, -28.23), cambio=((583, 1321), (.5152, .1317), .8662, 10.18),
               **{"pe-d": ((250, 523), (.5432, .08), .86), "pe-e": ((250, 523), (.4503, .08), .86)}),
    whale=dict(braco=((278, 536), (.4837, .1344), .7122, -29.72), cambio=((677, 1316), (.5244, .1319), .7651, 6.83),
               **{"pe-d": ((272, 501), (.51, .08), .7904), "pe-e": ((272, 501), (.4688, .08), .7868)}),
    mev=dict(braco=((308, 574), (.4101, .1191), .6623, -35.53), cambio=((567, 1241), (.5394, .1297), .8907, 7.92),
             **{"pe-d": ((258, 492), (.5477, .08), .7558), "pe-e": ((258, 492), (.4428, .08), .7558)}),
    luna=dict(braco=((290, 597), (.4351, .1346), .6241, -36.23), cambio=((623, 1292), (.5256, .1319), .8491, 11.88),
              **{"pe-d": ((270, 506), (.5845, .08), .8222), "pe-e": ((270, 507), (.4116, .08), .8259)}),
    ronin=dict(braco=((272, 537), (.4352, .1382), .6801, -30.78), cambio=((675, 1283), (.5238, .1328), .8044, 10.25),
               **{"pe-d": ((254, 498), (.5801, .08), .7953), "pe-e": ((254, 498), (.4134, .08), .7953)}),
    paws=dict(braco=((264, 487), (.4473, .163), .8561, -23.29), cambio=((661, 1302), (.5413, .1313), .823, 5.44),
              **{"pe-d": ((212, 479), (.4878, .08), .9057), "pe-e": ((210, 479), (.5033, .08), .9143)}))


def lever_size(key):
    x0, y0, x1, y1 = LEVER[key][0]
    return SHARP * (x1 - x0), SHARP * (y1 - y0)


def wheel_box(key):
    """Width, height and centre of the steering wheel over the cockpit picture."""
    k, down = WHEEL_SIZE.get(key, (.26, 0))
    (w, h), vw = WHEEL[key][0], k * W
    return vw, vw * h / w, HUB[key][0] * W, HUB[key][1] * H + down


def units(key, x, y):
    """A point of the wheel picture in the model's units: 1 = 100 pixels, the origin is the hub."""
    w, h = WHEEL[key][0]
    return (x - .5) * w / 100, (.5 - y) * h / 100


def window(key, box):
    """A box as (left, bottom, right, top) in units, and its size in pixels."""
    (w, h), (x, y, bw, bh) = WHEEL[key][0], box
    (l, t), (r, b) = units(key, x, y), units(key, x + bw, y + bh)
    return (l, b, r, t), (round(bw * w), round(bh * h))


def states(key):
    """What the hands on the wheel can do; the whale's fingers also pull paddles."""
    return ["neutro", "mina", "missil", "nitro"] + (["sobe", "desce"] if key == "whale" else [])


def files():
    """The game's files: name and contents."""
    def box(b, **more):
        return dict(zip("xywh", b), **more)

    def piece(size, point, share, *lean):
        return dict(w=size[0], h=size[1], **{"m" if lean else "t": point}, lp=share, **({"a": lean[0]} if lean else {}))
    size = {k: dict(w=WHEEL[k][0][0], h=WHEEL[k][0][1]) for k in KEYS}
    yield "volante3", {k: dict(zip(("tela", "mina", "missil", "nitro"), WHEEL[k][1:]), **size[k]) for k in KEYS}
    yield "maos", {k: dict(size[k], bake=box(HANDS[k]), estados=states(k), **{n: box(b, pulso=p, cotovelo=e) for n, (b, p, e) in zip(("ante-e", "ante-d"), ARMS[k])})
                   for k in KEYS}
    yield "piloto", {k: {n: piece(*p) for n, p in PIECES[k].items()} for k in KEYS}


def cabin(key):
    """What the game draws into the cockpit, or moves in it."""
    r, p, s, e = LEVER[key]
    pedals = dict(zip(("emb", "freio", "acel", "bota", "descanso"), PEDALS[key]))
    esc, desce = WHEEL_SIZE.get(key, (.26, 0))
    wide = key in CLUSTER
    frame = {k: dict(CLUSTER[k], canais=[(name, *box) for name, box in zip(("agua", "oleo", "turbo", "afr"), CLUSTER[k]["canais"])]) for k in CLUSTER}
    parts = dict(hub=HUB[key], volante=dict(esc=esc, desce=desce), manopla=dict(r=r, p=p, s=s, e=e), pedals=pedals,
                 mirrors=dict(zip(("esq", "int"), MIRRORS[key])), g=GAUGES[key], ap=NICHE[key], plus=wide, tela=SCREEN.get(key), quadro=frame.get(key))
    return {name: value for name, value in parts.items() if value is not None}


def write(path, table):
    with open(path, "w") as f:
        f.write("{\n" + ",\n".join(f'"{k}": {json.dumps(v)}' for k, v in table.items()) + "\n}\n")


if __name__ == "__main__":
    for name, table in files():
        write(os.path.join(FOLDER, name + ".json"), table)
    write(os.path.join(CARS, "cabins.json"), {k: cabin(k) for k in KEYS})
