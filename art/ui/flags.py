"""Draw the flags of the language menu: flag-<language id>.svg, all 60 x 40."""
import math
import sys


def star(x, y, r, turn=0.0):
    """Five-pointed star; turn in degrees, 0 points up."""
    pts = []
    for i in range(10):
        a = math.radians(turn + 36 * i)
        q = r if i % 2 == 0 else r * 0.382
        pts.append(f"{x + q * math.sin(a):.2f} {y - q * math.cos(a):.2f}")
    return "M" + "L".join(pts) + "Z"


def rect(x, y, w, h, fill):
    return f'<path fill="{fill}" d="M{x:g} {y:g}h{w:g}v{h:g}h{-w:g}z"/>'


def united_states():
    s = 40 / 13
    stripes = "".join(rect(0, round(2 * i * s, 3), 60, round(s, 3), "#B22234") for i in range(7))
    stars = "".join(star(24 * (c + 1) / 12, 7 * s * (r + 1) / 10, 1.05) for r in range(9) for c in range(11) if (r + c) % 2 == 0)
    return rect(0, 0, 60, 40, "#fff") + stripes + rect(0, 0, 24, round(7 * s, 3), "#3C3B6E") + f'<path fill="#fff" d="{stars}"/>'


def brazil():
    sky = [(25, 22, .7), (28, 25, .9), (31, 23.5, .6), (34, 26, .8), (30, 27.5, .6), (36, 22.5, .6), (26, 26, .5), (33, 15.5, .8)]
    return (rect(0, 0, 60, 40, "#009739") + '<path fill="#FEDD00" d="M30 4 55 20 30 36 5 20Z"/><circle cx="30" cy="20" r="9" fill="#012169"/>'
            '<path fill="none" stroke="#fff" stroke-width="1.7" d="M21.4 17.6A24 24 0 0 1 38.4 23.3"/>'
            f'<path fill="#fff" d="{"".join(star(*s) for s in sky)}"/>')


def spain():
    return rect(0, 0, 60, 40, "#C60B1E") + rect(0, 10, 60, 20, "#FFC400")


def russia():
    return rect(0, 0, 60, 40, "#fff") + rect(0, 13.333, 60, 13.334, "#0039A6") + rect(0, 26.667, 60, 13.333, "#D52B1E")


def china():
    small = [(20, 4), (24, 8), (24, 14), (20, 18)]
    stars = star(10, 10, 6) + "".join(star(x, y, 2, math.degrees(math.atan2(10 - x, y - 10))) for x, y in small)
    return rect(0, 0, 60, 40, "#DE2910") + f'<path fill="#FFDE00" d="{stars}"/>'


def korea():
    tilt = math.degrees(math.atan2(2, 3))
    bars = ""
    for x, y, code in ((-1, -1, "111"), (1, 1, "000"), (1, -1, "010"), (-1, 1, "101")):
        turn = math.degrees(math.atan2(2 * y, 3 * x)) + 90
        d = ""
        for i, whole in enumerate(code):
            v = (1 - i) * 2.5 - 18.33 - 0.83      # towards the centre first
            d += f"M-5 {v:.2f}h10v1.67h-10z" if whole == "1" else f"M-5 {v:.2f}h4.6v1.67h-4.6zM.4 {v:.2f}h4.6v1.67h-4.6z"
        bars += f'<path d="{d}" transform="translate(30 20) rotate({turn:.2f})"/>'
    return (rect(0, 0, 60, 40, "#fff") + bars + f'<g transform="translate(30 20) rotate({tilt:.2f})"><circle r="10" fill="#0047A0"/>'
            '<path fill="#CD2E3A" d="M-10 0A10 10 0 0 1 10 0A5 5 0 0 0 0 0A5 5 0 0 1-10 0"/></g>')


FLAGS = dict(en=united_states, pt=brazil, es=spain, ru=russia, zh=china, ko=korea)

if __name__ == "__main__":
    for name, draw in FLAGS.items():
        with open(f"{sys.argv[1]}/flag-{name}.svg", "w") as f:
            f.write(f'<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 60 40">{draw()}</svg>\n')
