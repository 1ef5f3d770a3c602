"""A small stroke typeface for badges and tyres: square, slightly slanted capitals."""
import numpy as np
from solids import Sheet

WIDTH, GAP = 0.62, 0.30         # of the height
GLYPHS = {                      # strokes through (across, up) points
    "A": "0,0 0,7 2,10 4,10 6,7 6,0|0,4 6,4", "E": "6,0 0,0 0,10 6,10|0,5 5,5", "H": "0,0 0,10|6,0 6,10|0,5 6,5", "I": "3,0 3,10",
    "L": "0,10 0,0 6,0", "M": "0,0 0,10 3,5 6,10 6,0", "N": "0,0 0,10 6,0 6,10", "O": "0,2 0,8 2,10 4,10 6,8 6,2 4,0 2,0 0,2",
    "P": "0,0 0,10 5,10 6,9 6,6 5,5 0,5", "R": "0,0 0,10 5,10 6,9 6,6 5,5 0,5|3,5 6,0", "S": "0,0 5,0 6,1 6,4 5,5 1,5 0,6 0,9 1,10 6,10",
    "U": "0,10 0,2 2,0 4,0 6,2 6,10", "V": "0,10 3,0 6,10", "W": "0,10 1,0 3,6 5,0 6,10", "Z": "0,10 6,10 0,0 6,0", " ": "",
}


def text(word, height, weight=0.17, slant=0.18):
    """Distance to a word centred on the origin: a function of (across, up) in metres, and the word's half-length."""
    step, unit = (WIDTH + GAP) * height, height / 10
    length = step * len(word) - GAP * height
    lo, hi = (-length / 2 - height * 0.4, -height * 0.8), (length / 2 + height * 0.4, height * 0.8)
    u, v = np.meshgrid(*Sheet.axes(lo, hi, height / 40), indexing="ij")
    out = np.full(u.shape, 9.0)
    for i, glyph in enumerate(word):
        for stroke in filter(None, GLYPHS[glyph].split("|")):
            p = np.array([[float(c) for c in q.split(",")] for q in stroke.split()]) * unit
            p = p + (i * step - length / 2, -height / 2)
            p[:, 0] += slant * p[:, 1]
            for a, b in zip(p, p[1:]):
                e = b - a
                t = np.clip(((u - a[0]) * e[0] + (v - a[1]) * e[1]) / (e @ e), 0, 1)
                out = np.minimum(out, np.hypot(u - a[0] - t * e[0], v - a[1] - t * e[1]))
    return Sheet(lo, hi, height / 40, out - weight * height / 2), length / 2
