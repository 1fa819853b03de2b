"""Four-legged animals on one skeleton: monsters, mounts and small companions."""
from draw import Art

# Where rump, chest and head are, and the feet: near front, near hind, far front, far hind.
POSES = {
    "stand-1": dict(rump=(-27, -43), chest=(20, -46), head=(43, -71, 0), feet=((22, 0), (-30, 0), (34, -4), (-17, -4)),
    tail=0),
    "stand-2": dict(rump=(-27, -42), chest=(20, -44.5), head=(43, -68, 2), feet=((22, 0), (-30, 0), (34, -4),
    (-17, -4)), tail=5),
    "strike-1": dict(rump=(-34, -42), chest=(8, -33), head=(32, -45, 6), feet=((24, 0), (-36, 0), (36, -4), (-23, -4)),
    tail=9,
                     eye="fierce", jaw=.4),
    "strike-2": dict(rump=(-24, -50), chest=(24, -67), head=(55, -84, -4), feet=((60, -42), (-42, 0), (68, -58),
    (-28, -4)),
                     tail=-9, eye="fierce", jaw=1),
    "hit-1": dict(rump=(-30, -38), chest=(12, -50), head=(22, -80, -24), feet=((30, -6), (-26, 0), (38, -14),
    (-12, -4)), tail=-6,
                  eye="shut", jaw=.6),
    "fallen-1": dict(rump=(-28, -17), chest=(18, -18), head=(50, -19, 12), feet=((50, 0), (-56, 0), (66, -2),
    (-46, -3)),
                     tail=12, eye="shut", jaw=0, low=True),
    "step-1": dict(rump=(-27, -44), chest=(20, -47), head=(43, -73, 0), feet=((8, 0), (-40, 0), (44, -5), (-8, -3)),
    tail=3),
    "step-2": dict(rump=(-27, -46), chest=(20, -49), head=(43, -74, 2), feet=((38, -4), (-16, 0), (18, -4), (-36, -7)),
    tail=-3),
}


def leg(art, top, foot, hind, width, fill, sock, low, hoof=False):
    x, y = foot
    tx, ty = top
    if low:
        art.limb([top, ((tx + x) / 2, -7), (x, -4)], [width * 1.5, width, width * .9], fill)
        return
    if hind:
        middle = [(tx + (x - tx) * .25 + 4, ty + (y - ty) * .4), (x - 4, y - (y - ty) * .3)]
        widths = [width * 2, width * 1.5, width * .8, width * .8]
    else:
        middle = [(tx + (x - tx) * .45 + 1, ty + (y - ty) * .5)]
        widths = [width * 1.7, width * 1.05, width * .85]
    art.limb([top, *middle, (x, y - 4)], widths, fill, tip=False)
    w = width * .55
    if hoof:
        art.shape([(x - w, y - 8, True), (x + w, y - 8, True), (x + w + 3, y, True), (x - w - 1, y, True)], sock)
    else:
        art.shape([(x - w, y, True), (x - w - .5, y - 6), (x + 1, y - 9), (x + w + 4, y - 5), (x + w + 5, y, True)],
            sock)


def beast(art, kind, p):
    """kind: fur and far (colours or fills), sock, wide (of a leg), rump and chest (how thick), tail and face (to draw)."""
    rx, ry = p["rump"]
    cx, cy = p["chest"]
    hx, hy, angle = p["head"]
    low, hoof, neck = p.get("low"), kind.get("hoof"), kind.get("neck", 11)
    r, c, fur = kind["rump"], kind["chest"], kind["fur"]
    if low:
        ry, cy = -r, -c
    kind["tail"](art, (rx - r * .7, ry - r * .35), p)
    nf, nh, ff, fh = p["feet"]
    for top, foot, hind in (((rx + 8, ry), fh, True), ((cx + 8, cy), ff, False)):
        leg(art, top, foot, hind, kind["wide"], kind["far"], kind["far"], low, hoof)
    dx, dy = hx - cx, hy - cy
    length = (dx * dx + dy * dy) ** .5
    nx, ny = -dy / length * neck, dx / length * neck
    art.shape([(rx - r, ry + 2), (rx - r * .5, ry - r * .85), ((rx + cx) / 2, (ry + cy) / 2 - (r + c) * .43),
               (cx - 6, cy - c * .95), (hx - dx * .25 - abs(nx) * .6, hy - dy * .25 - abs(ny)),
               (hx, hy, True), (hx - dx * .3 + abs(nx), hy - dy * .3 + abs(ny)), (cx + c * .95, cy + 1), (cx + c * .2,
               cy + c),
               ((rx + cx) / 2, (ry + cy) / 2 + (r + c) * .38), (rx + r * .2, ry + r * .9)], fur)
    if kind.get("marks"):
        kind["marks"](art, (rx, ry), (cx, cy), r, c)
    for top, foot, hind in (((rx, ry + 2), nh, True), ((cx, cy + 3), nf, False)):
        leg(art, top, foot, hind, kind["wide"], fur, kind["sock"], low, hoof)
    if kind.get("over"):
        kind["over"](art, (rx, ry), (cx, cy), (hx, hy), p)
    art.group(angle, move=(hx, hy), scale=kind.get("big"))
    kind["face"](art, p)
    art.end()


def canine(fur, cheek, inner, ear, eye, tuft=True):
    def face(art, p):
        jaw = p.get("jaw", 0)
        art.path(f"M4-13L{9 + ear * .2:.0f}{-14 - ear}L17-9z", inner)
        if jaw:
            art.path(f"M8 8L{26 - jaw * 5:.0f} {10 + jaw * 9:.0f}q-9 5-17-3z", "#8e2f3c")
            art.path(f"M{23 - jaw * 4:.0f} {9 + jaw * 7:.0f}l-2-5l-3 4z", "#fff", line=1)
        art.shape([(-15, -6), (-6, -16), (6, -16), (14, -9), (27, -3), (31, 2), (28, 7), (15, 10), (6, 14), (-5, 12),
                   (-12, 17, True), (-13, 10), (-20, 9, True), (-17, 1)] if tuft else
                  [(-15, -6), (-6, -16), (6, -16), (14, -9), (27, -2), (32, 2), (28, 6), (15, 9), (4, 13), (-8, 12),
                  (-16, 4)], fur)
        art.shape([(30, 2), (20, 1), (10, 3), (2, 9), (-4, 12, True), (6, 14), (15, 10), (28, 7)], cheek, edge="")
        art.path("M28 7Q20 11 11 8", line=1.6)
        if jaw:
            art.path("M25 7.5l-2 5.5l-3-4z", "#fff", line=1)
        art.oval(30, .5, 3.4, 2.8, "#1f1d2b", line=1)
        art.path(f"M-12-9L{-9 - ear * .1:.0f}{-14 - ear}L3-15z", fur)
        art.path(f"M-8-12L{-7 - ear * .1:.0f}{-8 - ear}L-1-14z", inner, edge="")
        if p.get("eye") == "shut":
            art.path("M4-5l7 3l-7 2", line=1.8)
        else:
            art.path("M3-7.5Q9-8 14-2.5Q6-1 3-7.5z", eye, line=1.5)
            art.oval(9.5, -4.6, 1.4, 2.1, "#1f1d2b", edge="")
    return face


def frame(size, make, pose, scale=None):
    art = Art(*size)
    if scale:
        art.group(scale=scale)
    make(art, pose)
    if scale:
        art.end()
    return art


def wolf(art, p):
    fur = art.shade("#a7b4c6", "#66758f", "#4a566e", y=(-90, 0))

    def tail(art, at, p):
        x, y = at
        t = p["tail"]
        art.shape([(x + 8, y - 6, True), (x - 10, y - 8 - t * .5), (x - 30, y + 4 - t), (x - 40, y + 22 - t * 1.6,
            True),
                   (x - 28, y + 19 - t), (x - 24, y + 25 - t, True), (x - 12, y + 14), (x + 6, y + 8, True)], fur)

    def ruff(art, r, c, h, p):
        x, y = c[0] * .45 + h[0] * .55, c[1] * .45 + h[1] * .55
        art.shape([(x - 16, y - 8, True), (x - 17, y + 4), (x - 21, y + 14, True), (x - 11, y + 13), (x - 9, y + 24,
            True),
                   (x, y + 15), (x + 5, y + 23, True), (x + 9, y + 10), (x + 12, y, True)], "#dfe5ea", closed=False,
                   line=1.6)
    beast(art, dict(fur=fur, far="#4a566e", sock="#dfe5ea", wide=10, rump=15, chest=19, neck=15, tail=tail, over=ruff,
                    face=canine(art.shade("#a7b4c6", "#6d7c95"), "#eef1f2", "#4a566e", 15, "#ffd34d")), p)


def red_fox(art, p, tails=3):
    fur = art.shade("#ffb259", "#ee7038", "#cf4a2d", y=(-95, 0))

    def tail(art, at, p):
        x, y = at
        t = p["tail"]
        low = p.get("low")
        for i in range(tails):
            lean = (-34, 4, -15)[i] if tails > 1 else -14
            art.group(lean + t - (34 if low else 0), move=(x + 6, y + 3))
            art.shape([(3, 3, True), (-12, -7), (-22, -28), (-17, -50), (0, -72, True), (7, -48), (4, -26), (8, -4,
                True)], fur)
            art.shape([(-18, -47, True), (0, -72, True), (6.5, -50, True), (0, -45), (-4, -52, True), (-10, -43)],
                "#fff0b8", line=1.5)
            art.end()

    def bib(art, r, c, h, p):
        x, y = c[0] * .5 + h[0] * .5, c[1] * .5 + h[1] * .5
        art.shape([(x - 3, y - 2, True), (x - 2, y + 13), (x + 2, y + 24, True), (x + 9, y + 14), (x + 11, y, True)],
            "#fff4df",
                  closed=False, line=1.5)
    beast(art, dict(fur=fur, far="#8f3527", sock="#4b2a33", wide=7.5, rump=12, chest=13, neck=9, tail=tail, over=bib,
                    face=canine(art.shade("#ffb259", "#ea6a36"), "#fff4df", "#4b2a33", 20, "#ffe27a", tuft=True)), p)


TIGER = dict(fur=("#ffd07a", "#f0a04b", "#d9783a"), far="#b5622f", stripe="#43303a", rug="#b8474a")
CLOUD_TIGER = dict(fur=("#ffffff", "#dcebf7", "#a9c6e4"), far="#88a8cc", stripe="#5f86b8", rug="#c98f45", clouds=True)


def tiger(art, p, coat=TIGER):
    fur = art.shade(*coat["fur"], y=(-90, 0))
    stripe = coat["stripe"]

    def tail(art, at, p):
        x, y = at
        t = p["tail"]
        pts = [(x + 5, y + 2), (x - 14, y + 2 - t * .5), (x - 24, y - 16 - t), (x - 20, y - 36 - t), (x - 30,
        y - 46 - t)]
        art.limb(pts, [9, 8, 7.5, 7.5, 8], fur)
        art.path(f"M{x - 27} {y - 20 - t}l7-2M{x - 25} {y - 31 - t}l7 2", line=3.5)

    def marks(art, rump, chest, r, c):
        d = ""
        for i in range(5):
            x = rump[0] + (chest[0] - rump[0]) * i / 4 - 4
            y = rump[1] + (chest[1] - rump[1]) * i / 4 - r * .86
            d += f"M{x:.0f} {y + 1:.0f}q5 6 1 {13 - i % 2 * 4}"
        art.path(d, edge=stripe, line=4)

    def face(art, p):
        fill = art.shade(*coat["fur"][:2])
        for x in (-13, 15):
            art.oval(x, -17, 6.5, fill=fill)
            art.oval(x, -17, 2.8, fill=stripe, edge="")
        art.shape([(-21, -2), (-16, -15), (0, -20), (17, -15), (23, -2), (25, 9, True), (15, 14), (2, 18), (-12, 14),
            (-24, 10, True)], fill)
        art.shape([(-8, 8), (-2, 2), (4, 4), (11, 2), (17, 8), (12, 15), (4, 17), (-4, 15)], "#fff4df", edge="")
        art.path("M-3-15h10M-2-11h8M2-15v9M-2-7h8M-21 0l7 1M-20 6l6-1M23 0l-6 1M23 6l-5-1", edge=stripe, line=2.2)
        for x in (-7, 12):
            art.oval(x, -1, 3.2, 3.8, "#2a2433", edge="")
            art.oval(x + 1, -2.2, 1.2, fill="#fff", edge="")
        art.path("M1 4.5h7l-3.5 4z", "#d8637b", line=1.3)
        art.path("M4.5 8.5q-2 4-6 3M4.5 8.5q2 4 6 3", line=1.5)
    beast(art, dict(fur=fur, far=coat["far"], sock="#fff4df", wide=11, rump=15, chest=17, neck=15, tail=tail,
        marks=marks, over=rug(art, coat["rug"]), face=face), p)
    for x, y in p["feet"] if coat.get("clouds") else ():
        art.shape([(x - 12, y), (x - 15, y - 5), (x - 8, y - 9), (x + 1, y - 12), (x + 10, y - 9), (x + 18, y - 5),
                   (x + 14, y), (x + 1, y - 1)], "#f4fbff", line=1.4, opacity=.92)


def rug(art, color):
    def saddle(art, r, c, h, p):
        x, y = (r[0] + c[0]) / 2 - 1, (r[1] + c[1]) / 2 - 13
        art.shape([(x - 14, y - 1, True), (x, y + 1), (x + 14, y - 2, True), (x + 17, y + 17, True), (x, y + 21),
            (x - 16, y + 17, True)], color, line=1.6)
        art.stroke([(x - 14, y + 14), (x, y + 17.5), (x + 15, y + 14)], "#ecd091", 2.2)
        art.shape([(x - 17, y - 4), (x - 13, y - 8), (x, y - 2), (x + 12, y - 9), (x + 16, y - 4), (x, y + 4)],
            "#7a4a3c", line=1.6)
    return saddle


# Coats of those that one rides like a horse: fur from light to dark, the far legs, mane, hoofs, reins and rug.
HORSE = dict(fur=("#fbf5ea", "#d9cdbb", "#a99a8e"), far="#9b8c83", mane="#5a4a55", hoof="#5a4a55", rug="#3f8f8c")
FIRE_HORSE = dict(fur=("#ffb08a", "#dd5639", "#9c2f2a"), far="#7d2a28", mane="#ffc64a", hoof="#4b2a33", rug="#5b3a7a",
                  flames=True)
DEER = dict(fur=("#ffe9bd", "#e3ae6d", "#b97a46"), far="#9a6440", mane="#fff4df", hoof="#5b3a33", rug="#b8474a",
            antlers=True, spots=("#ff8f8f", "#ffd25c", "#8fe0a0", "#7fc4ff", "#c9a0ff"))

def horse(art, p, coat=HORSE):
    fur, mane = art.shade(*coat["fur"], y=(-100, 0)), coat["mane"]

    def tail(art, at, p):
        x, y = at
        t = p["tail"]
        art.shape([(x + 6, y - 4, True), (x - 12, y - 8), (x - 24 - t, y + 10), (x - 26 - t * 2, y + 38, True),
            (x - 14 - t, y + 27), (x - 6, y + 8), (x + 4, y + 4, True)], mane)
        if coat.get("flames"):
            art.shape([(x - 4, y - 2), (x - 15 - t, y + 10), (x - 20 - t * 2, y + 28, True), (x - 10 - t, y + 16)],
                      "#fff3b0", edge="")

    def marks(art, rump, chest, r, c):
        for i in range(7 if coat.get("spots") else 0):
            x = rump[0] - 8 + (chest[0] - rump[0] + 12) * i / 6
            y = (rump[1] + chest[1]) / 2 + (-7, 3, -4)[i % 3]
            art.oval(x, y, 2.6, fill=coat["spots"][i % len(coat["spots"])], edge="")

    def over(art, r, c, h, p):
        rug(art, coat["rug"])(art, r, c, h, p)
        x, y = h
        art.shape([(x + 2, y - 13, True), (x - 10, y - 14), (x - 22, y + 2), (x - 30, y + 16, True), (x - 28, y + 24),
            (x - 36, y + 32, True), (x - 22, y + 31),
                   (x - 15, y + 18), (x - 9, y + 4), (x - 2, y - 4, True)], mane)
        if coat.get("flames"):
            art.shape([(x - 8, y - 9), (x - 20, y + 6), (x - 30, y + 26, True), (x - 18, y + 18), (x - 9, y + 2)],
                      "#fff3b0", edge="")

    def face(art, p):
        fill = art.shade(*coat["fur"][:2])
        if coat.get("antlers"):
            for d in ("M6-10Q10-30 4-44M7-24Q16-28 18-38M7-33Q-2-38-3-46", "M-3-11Q-6-30-16-40M-6-25Q3-32 1-42"):
                art.path(d, line=6)
                art.path(d, edge="#ecd091", line=3)
        art.path("M4-10L8-24L13-9z", coat["fur"][2])
        art.shape([(-11, 2), (-7, -11), (4, -13), (15, -7), (29, 1), (34, 7), (31, 13), (22, 13), (9, 8), (-2, 12)],
            fill)
        art.path("M-5-10L-3-26L4-12z", fill)
        if not coat.get("antlers"):
            art.shape([(-4, -14, True), (6, -15), (16, -6, True), (8, -6), (2, -9, True)], mane, line=1.6)
        art.oval(9, -2, 2.6, 3.2, "#2a2433", edge="")
        art.oval(9.8, -3, 1, fill="#fff", edge="")
        art.path("M30 5l1 1M31 10q-4 1-7-1", line=1.6)
        art.path("M18-5L16 11M-5 8L17 4", edge=coat["rug"], line=2.4)
    beast(art, dict(fur=fur, far=coat["far"], sock=coat["hoof"], wide=7, rump=14, chest=15, neck=10, hoof=True,
        tail=tail, marks=marks, over=over, face=face), p)


WHITE_FOX = dict(fur=("#fffdf6", "#f3e3d3", "#dcbcae"), far="#cfa99c", tip="#f19a8c", sign="#d8433f")
FIRE_FOX = dict(fur=("#ffc06a", "#ee7038", "#c8452b"), far="#8f3527", tip="#fff0b8", sign="#ffe27a")
NINE_TAILS = dict(fur=("#fff8ff", "#ead9f7", "#bfa3dd"), far="#a98ccb", tip="#9f7fe0", sign="#7a4fd0", tails=5)
MOON_FOX = dict(fur=("#ffffff", "#e3f1fb", "#a9cbe6"), far="#8fb4d4", tip="#5fb6e8", sign="#2f86c9", tails=3)


def small_fox(art, p, coat=WHITE_FOX):
    fur, tip = art.shade(*coat["fur"], y=(-90, 0)), coat["tip"]

    def tail(art, at, p):
        x, y = at
        tails = coat.get("tails", 1)
        for i in range(tails):
            lean = (i - tails // 2) * 24 if tails > 1 else 0
            art.group(-24 + lean + p["tail"] * 1.6, move=(x + 6, y + 3))
            art.shape([(3, 3, True), (-15, -9), (-26, -30), (-18, -54), (2, -74, True), (9, -48), (6, -24),
                (8, -4, True)], fur)
            art.shape([(-24, -44, True), (-16, -58), (2, -74, True), (9, -50, True), (0, -45), (-6, -54, True), (-14,
                -41)], tip, line=1.6)
            art.end()

    def face(art, p):
        fill, pink = art.shade(*coat["fur"][:2]), tip
        for side in (-1, 1):
            x = 2 + 13 * side
            art.path(f"M{x - 9 * side}-14Q{x}-36 {x + 9 * side}-40Q{x + 12 * side}-20 {x + 6 * side}-4z", fill)
            art.path(f"M{x - 3 * side}-15Q{x + 2 * side}-28 {x + 6 * side}-32Q{x + 7 * side}-20 {x + 3 * side}-9z",
                pink, edge="")
        art.shape([(-20, -4), (-12, -17), (3, -20), (18, -16), (24, -4), (27, 7, True), (15, 13), (5, 18), (-8, 13),
            (-24, 8, True)], fill)
        for x in (-7, 13):
            art.oval(x, 0, 4.2, 5, "#2a2433", edge="")
            art.oval(x + 1.4, -1.8, 1.7, fill="#fff", edge="")
        art.oval(4, 8, 2.8, 2, "#2a2433", edge="")
        art.path("M-1 11q3 3 5 0q2 3 5 0", line=1.8)
        art.path("M3-17Q-3-10 3-6Q9-10 3-17z", coat["sign"], edge="")
        art.oval(-14, 6, 3.6, 2.4, pink, edge="", opacity=.6)
        art.oval(19, 6, 3, 2.4, pink, edge="", opacity=.6)
    beast(art, dict(fur=fur, far=coat["far"], sock=tip, wide=9, rump=13, chest=13, neck=10, tail=tail, big="1.25",
        face=face), p)
