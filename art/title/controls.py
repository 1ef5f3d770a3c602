"""Paint the title's controls where the page lays its hit areas."""
import math
import os

from PIL import Image, ImageDraw, ImageFilter, ImageFont

FONTS = os.path.join(os.path.dirname(os.path.abspath(__file__)), "..", "..", "node_modules", "@fontsource", "chakra-petch", "files")
SLANT = math.tan(math.radians(10))
AMBER, INK, PLATE, TEXT, DIM = (255, 197, 61), (10, 10, 15), (18, 20, 29), (245, 247, 255), (146, 152, 172)
OVER = 2
# per cent of the picture: left, middle line, width, height
AREAS = dict(start=(51.0, 92.1, 21.0, 6.4), connect=(28.2, 92.1, 21.0, 6.4), tour=(78.0, 93.5, 20.2, 5.4),
             buy=(76.8, 6.25, 22.6, 9.3), social=(2.4, 92.0, 23.6, 7.7), keys=(28.2, 97.8, 43.8, 2.6))
KEYS = [("W", "GAS"), ("S", "BRAKE"), ("A D", "STEER"), ("SPACE", "DRIFT"), ("SHIFT", "NITRO"), ("E", "MISSILE"), ("R", "MINE"), ("ESC", "PAUSE")]


class Painter:
    def __init__(self, img):
        self.w, self.h = img.width * OVER, img.height * OVER
        self.layer = Image.new("RGBA", (self.w, self.h))
        self.draw = ImageDraw.Draw(self.layer)

    def box(self, area):
        l, mid, w, h = AREAS[area]
        return l * self.w / 100, (mid - h / 2) * self.h / 100, (l + w) * self.w / 100, (mid + h / 2) * self.h / 100

    def font(self, size, weight=700):
        return ImageFont.truetype(os.path.join(FONTS, f"chakra-petch-latin-{weight}-normal.woff"), round(size * self.w / 100))

    def plate(self, area, fill, line=None, inset=0.0):
        """Leaning plate over an area."""
        x0, y0, x1, y1 = self.box(area)
        y0, y1 = y0 + inset * self.h / 100, y1 - inset * self.h / 100
        s = (y1 - y0) * SLANT / 2
        p = [(x0 + s, y0), (x1 + s, y0), (x1 - s, y1), (x0 - s, y1)]
        self.draw.polygon(p, fill=fill)
        if line:
            self.draw.line(p + p[:2], fill=line, width=round(self.w / 1400), joint="curve")

    def text(self, x, y, text, size, fill, weight=700, track=0.06, anchor="lm"):
        """Spaced text; returns its width."""
        f = self.font(size, weight)
        gap = track * f.size
        width = sum(f.getlength(c) + gap for c in text) - gap
        x -= {"l": 0, "m": width / 2, "r": width}[anchor[0]]
        for c in text:
            self.draw.text((x, y), c, font=f, fill=fill, anchor="l" + anchor[1])
            x += f.getlength(c) + gap
        return width


def label(p, area, text, icon, fill, size=1.22):
    """Icon and text in the middle of an area."""
    x0, y0, x1, y1 = p.box(area)
    f = p.font(size)
    r = f.size * 0.58
    width = sum(f.getlength(c) + 0.06 * f.size for c in text)
    x, y = (x0 + x1 - width - 3 * r) / 2 + r, (y0 + y1) / 2
    line = max(2, round(f.size * 0.1))
    if icon == "play":
        p.draw.polygon([(x - r * .6, y - r * .9), (x - r * .6, y + r * .9), (x + r, y)], fill=fill)
    elif icon == "wallet":
        p.draw.rounded_rectangle((x - r, y - r * .75, x + r, y + r * .85), r * .25, outline=fill, width=line)
        p.draw.line((x - r, y - r * .35, x + r, y - r * .35), fill=fill, width=line)
        p.draw.ellipse((x + r * .35, y + r * .1, x + r * .65, y + r * .4), fill=fill)
    else:
        for k in (1.0, 0.42):
            p.draw.ellipse((x - r * k, y - r, x + r * k, y + r), outline=fill, width=line)
        p.draw.line((x - r, y, x + r, y), fill=fill, width=line)
    p.text(x + 2 * r, y, text, size, fill)


def paint(img, store=False):
    """Paint all controls; the store build has no wallet, tour, token or social control."""
    p = Painter(img)
    glow = Painter(img)
    glow.plate("start", (*AMBER, 130))
    p.plate("start", AMBER)
    label(p, "start", "START MATCH", "play", INK)
    if not store:
        p.plate("connect", (*PLATE, 235), (226, 232, 255, 90))
        label(p, "connect", "CONNECT WALLET", "wallet", TEXT)
        label(p, "tour", "ZINKO WORLD TOUR", "globe", TEXT)
        x0, y0, x1, y1 = p.box("buy")
        edge = x1 - p.w * 0.032
        p.text(edge, y0 + (y1 - y0) * .42, "$MUZZO TOKEN", 1.25, TEXT, anchor="rm")
        p.text(edge, y0 + (y1 - y0) * .74, "LIVE ON SOLANA", 0.86, AMBER, 500, anchor="rm")
        x0, y0, x1, y1 = p.box("social")
        p.text(x0 + p.w * 0.018, (y0 + y1) / 2, "@ZINKO ON X", 1.16, TEXT)
    x0, y0, x1, y1 = p.box("keys")
    p.draw.rectangle((x0 - p.w * .008, y0, x1 + p.w * .008, y1), fill=(5, 6, 10, 170))
    f, g = p.font(0.8), p.font(0.8, 500)
    widths = [f.getlength(a) + g.getlength(b) + (len(a + b) * 0.05 + 0.35) * f.size for a, b in KEYS]
    gap = (x1 - x0 - sum(widths)) / (len(KEYS) - 1)
    for (a, b), w in zip(KEYS, widths):
        k = p.text(x0, (y0 + y1) / 2, a, 0.8, TEXT, track=0.05)
        p.text(x0 + k + 0.35 * f.size, (y0 + y1) / 2, b, 0.8, DIM, 500, 0.05)
        x0 += w + gap
    out = img.convert("RGBA")
    soft = glow.layer.resize(img.size, Image.LANCZOS).filter(ImageFilter.GaussianBlur(img.width * 0.008))
    for layer in (soft, p.layer.resize(img.size, Image.LANCZOS)):
        out.alpha_composite(layer)
    return out.convert("RGB")
