"""Three more bosses: the nine-tailed fox on the skeleton of beasts, the eagle king and the ice dragon. They look to the right."""
from kit import *
import beasts
from draw import taper

FRAMES = ("stand-1", "stand-2", "strike-1", "strike-2", "hit-1", "fallen-1")


def fox(a, pose):
    fur = a.shade("#ffffff", "#fff2e4", "#efc0a2", y=(-95, 0))
    tip = a.shade("#ffd76a", "#f0705c")

    def tail(a, at, p):
        x, y = at
        low = p.get("low")
        for i in (0, 8, 1, 7, 2, 6, 3, 5, 4):
            lean = (-86 + i * 15 if not low else -88 + i * 8) + p["tail"] * (1 - i / 10)
            long = 1 + (.16 if i in (3, 4, 5) else 0)
            a.group(lean, move=(x + 7, y + 4), scale=f"{long:.2f}")
            a.path("M3 3C-16-10-24-34-15-58Q-12-72 3-84Q9-66 8-48Q5-22 8-4z", fur)
            a.path("M-16-56Q-12-72 3-84Q9-66 8-50L2-58L-4-48L-8-58z", tip, line=1.4)
            a.end()

    def ruff(a, r, c, h, p):
        x, y = c[0] * .5 + h[0] * .5, c[1] * .5 + h[1] * .5
        a.shape([(x - 13, y - 5, True), (x - 14, y + 8), (x - 18, y + 16, True), (x - 7, y + 14), (x - 4, y + 27, True), (x + 4, y + 15),
                 (x + 10, y + 21, True), (x + 12, y + 6), (x + 12, y - 2, True)], "#fff", closed=False, line=1.5)
        a.path(p_("M", x - 10, y - 2, "Q", x, y + 8, x + 13, y + 1), edge=GOLD, line=3.6)
        a.oval(x + 2, y + 7, 4, fill="#63d6c0", line=1.4)

    head = beasts.canine(a.shade("#ffffff", "#f3cdb2"), "#fff", "#e2604f", 21, "#ffd34d", tuft=True)

    def face(a, p):
        head(a, p)
        a.path("M1-14q-4-8 2-15q1 4 4 6q1-5 0-9q8 7 4 17q-5 5-10 1z", a.shade("#ffe27a", "#f0604c"), line=1.3)
        a.path("M15 2l9 0M-6 2l-8 2M-5 6l-7 4", edge="#e2604f", line=1.8)
    beasts.beast(a, dict(fur=fur, far="#c98a74", sock="#e2604f", wide=7.5, rump=12, chest=13, neck=9, tail=tail, over=ruff, face=face), pose)


p_ = p


def feather(x, y, degrees, long, wide):
    t = math.radians(degrees)
    c, s = math.cos(t), math.sin(t)

    def at(u, v):
        return u * c - v * s, u * s + v * c
    return p("M", x, y, "c", *at(long * .3, -wide * .75), *at(long * .8, -wide * .7), *at(long, 0), "c", *at(-long * .1, wide * .6),
             *at(-long * .6, wide * .6), *at(-long, 0), "z")


def wing(a, side, shoulder, arm, first, last, big=1.0):
    """arm: where the wrist is from the shoulder, in degrees as for the right wing; the feathers fan out from first to last."""
    sx, sy = shoulder
    t = math.radians(arm)
    wx, wy = sx + 66 * big * math.cos(t), sy + 66 * big * math.sin(t)

    def turn(d):
        return d if side > 0 else 180 - d
    mx = (lambda x: x) if side > 0 else (lambda x: 2 * sx - x)
    long, short = "", ""
    for i in range(5):  # along the arm
        k = i / 5
        long += feather(mx(sx + (wx - sx) * k), sy + (wy - sy) * k, turn(last + 14 - i * 3), (64 + i * 7) * big, 22 * big)
    for i in range(8):
        k = i / 7
        long += feather(mx(wx), wy, turn(last + (first - last) * k), (100 + 26 * math.sin(k * 2.4)) * big, 24 * big)
        short += feather(mx(wx), wy, turn(last + (first - last) * k), 56 * big, 20 * big)
    for i in range(4):
        k = i / 4
        short += feather(mx(sx + (wx - sx) * k), sy + (wy - sy) * k, turn(last + 12 - i * 3), 40 * big, 20 * big)
    a.path(long, a.shade("#ffe28a", "#d98f32", "#8a4b2c", y=(sy - 120, sy + 90)))
    a.path(short, "#b5673a")
    a.limb([(sx, sy), (mx((sx + wx) / 2), (sy + wy) / 2 - 7), (mx(wx), wy)], [30 * big, 25 * big, 15 * big], "#8a4b34")


def eagle(a, name):
    turn, move, arm, first, last, legs = {
        "stand-1": (0, (0, 0), -50, -62, 66, 0), "stand-2": (0, (0, 2), -44, -54, 70, 0), "strike-1": (-8, (-14, -26), -58, -80, 34, 1),
        "strike-2": (28, (6, -42), -52, -84, 20, 2), "hit-1": (-20, (-18, -24), -24, -40, 60, 0), "fallen-1": (0, (0, 0), 0, 0, 0, 0)}[name]
    down = name == "fallen-1"
    if down:
        turn, move, arm, first, last = -84, (118, -44), 48, 54, 108
    body = a.shade("#b5673a", "#7d412f", "#4f2a2b")
    a.group(scale=.9)
    a.group(turn, move=move)
    if not down:  # he lies on the other one
        wing(a, -1, (-26, -142), arm, first, last)
    wing(a, 1, (24, -142), arm, first, last)
    long = 46 if legs == 0 and not down else 76
    a.path(feather(-6, -50, 118, long, 30) + feather(0, -50, 98, long, 30) + feather(6, -50, 78, long, 30), "#8a4b34")
    for x in (-20, 22):
        fx, fy = (x, -13 - move[1]) if legs < 1 else (x + 14 * legs + 10, -16 - 12 * legs)
        a.limb([(x, -66), (x + (fx - x) * .4, -42)], [34, 22], "#8a4b34")
        d = p("M", x + (fx - x) * .4, -38, "L", fx, fy)
        a.path(d, line=14)
        a.path(d, edge="#f0b445", line=9)
        claws = p("M", fx, fy, "q", 14, -5, 22, 6, "M", fx, fy, "q", 4, 2, 7, 8, "M", fx, fy, "q", -12, -4, -17, 6)
        a.path(claws, line=11)
        a.path(claws, edge="#f0b445", line=6)
    a.shape([(0, -46), (-28, -66), (-36, -104), (-30, -142), (-12, -164), (14, -164), (31, -142), (36, -104), (28, -66)], body)
    d = ""
    for row, (y, n) in enumerate(((-134, 3), (-114, 4), (-94, 3), (-74, 2))):
        for i in range(n):
            x = (i - (n - 1) / 2) * 16 + 2
            d += p("M", x - 7, y, "q", 1, 13, 7, 14, "q", 6, -1, 7, -14)
    a.path(d, edge="#f3c56a", line=2.6)
    a.p(a.shade("#ffe9a6", "#d39a45"), "M", -26, -154, "q", 26, 20, 53, 0, "l", 5, 12, "q", -31, 24, -62, 0, "z")
    a.oval(2, -136, 8, fill="#63d6c0", line=2)
    # The head.
    a.group(10 if down else -turn * .6, move=(6, -176))
    a.p(a.shade("#fff", "#f3dcb5"), "M", -26, 22, "l", -6, -10, "l", 4, -4, "l", -9, -11, "l", 9, -2, "q", -2, -28, 28, -30, "q", 26, 0, 30, 22, "l", -4, 18, "q",
        -4, 12, -14, 16, "l", -8, 10, "l", -8, -7, "l", -9, 8, "z")
    a.p(a.shade("#ffd76a", "#e08a2c"), "M", 24, -18, "q", 34, 2, 36, 30, "q", -8, -9, -18, -6, "q", -12, 2, -20, -2, "z")
    if "strike" in name or name == "hit-1":
        a.p("#8e2f3c", "M", 24, 5, "q", 10, 4, 19, 1, "q", -2, 12, -12, 14, "q", -8, -4, -7, -15, "z")
    a.path("M30-8q4 1 6 3", line=2)
    if name in ("hit-1", "fallen-1"):
        a.path("M4-12l10 10M14-12l-10 10", line=3)
    else:
        a.oval(11, -6, 6, fill="#ffe27a")
        a.oval(13, -6, 2.6, fill="#2a1626", edge="")
        a.path("M-2-17L20-9", line=5)
    a.p(a.shade("#fff0a8", "#e09a35"), "M", -18, -22, "l", -10, -26, "l", 15, 9, "l", 8, -20, "l", 11, 18, "l", 14, -12, "l", -2, 27, "q", -18, -7, -36, 4, "z")
    a.oval(0, -32, 4, fill="#e2604f", line=1.7)
    a.end()
    a.end()
    a.end()


def dragon_head(a, at, turn, jaw, shut):
    a.group(turn, move=at)
    mane = a.shade("#ffffff", "#9fdcf0")
    a.path("M-8-28L-44-46L-34-30L-62-26L-40-14L-62 2L-38 4L-46 24L-22 18L-12 34L4 16z", mane)
    for d in ("M-2-26Q-14-56-40-68M-18-52Q-16-68-24-80", "M12-28Q8-60-10-78M4-58Q12-68 12-82"):
        a.path(d, line=12)
        a.path(d, edge="#fff0c0", line=7)
    if jaw:
        a.path(f"M8 14L{60 - jaw * 8} {20 + jaw * 16}Q36 {34 + jaw * 16} 6 28z", "#5aa8cf")
        a.path(f"M14 12L{58 - jaw * 8} {18 + jaw * 13}L60 8z", "#8e2f3c", edge="")
    a.path("M-22-8Q-18-32 10-32Q30-30 38-16Q58-20 72-8Q80 4 70 12Q40 10 26 18Q6 32-14 20Q-26 8-22-8z",
           a.shade("#dff8ff", "#7cc6e6", "#4a8fc0"))
    a.path("M32 14l4 9l5-10M48 11l3 9l5-9", "#fff", line=1.6)
    a.path("M70 12Q40 10 26 18", line=2.4)
    a.oval(66, -6, 3.4, 2.6, "#22405c", edge="")
    if shut:
        a.path("M6-14l14 8l-14 4", line=3)
    else:
        a.path("M4-16Q18-18 26-4Q8-2 4-16z", "#ffe27a")
        a.oval(16, -9, 2.4, 4, "#1f2d44", edge="")
        a.path("M0-22L28-10", line=5)
    for d in ("M66 6Q92 10 94 34T108 52", "M56 10Q70 34 60 52"):
        a.path(d, line=6)
        a.path(d, edge="#e9fbff", line=3)
    a.end()


ICE = ("#bfeaf7", "#5fb0d8", "#2f6da3")


def claw(a, top, foot):
    x, y = foot
    a.limb([top, ((top[0] + x) / 2 + 8, (top[1] + y) / 2 - 10), (x, y - 6)], [34, 26, 16], a.shade(*ICE, y=(-250, 0)))
    d = p("M", x, y - 6, "q", 16, -6, 22, 5, "M", x, y - 6, "q", 10, 2, 11, 9, "M", x, y - 6, "q", -12, 0, -12, 9)
    a.path(d, line=11)
    a.path(d, edge="#fff6d8", line=6)


def dragon(a, name):
    tail = [(-196, -78), (-184, -40), (-132, -24), (-62, -26), (14, -27), (80, -40), (100, -82), (62, -116), (-10, -122)]
    neck, head, turn, jaw, shut = {
        "stand-1": ([(-66, -146), (-74, -196), (-34, -226)], (4, -226), 4, 0, False),
        "stand-2": ([(-66, -145), (-75, -193), (-36, -223)], (3, -221), 7, 0, False),
        "strike-1": ([(-72, -144), (-100, -190), (-72, -232)], (-36, -236), -14, 1, False),
        "strike-2": ([(-58, -150), (-40, -196), (18, -200)], (60, -186), 16, 2, False),
        "hit-1": ([(-74, -144), (-102, -188), (-92, -228)], (-62, -246), -34, 1, True),
        "fallen-1": ([], (122, -38), 8, 0, True)}[name]
    if name == "fallen-1":
        tail = [(-206, -16), (-166, -30), (-122, -24), (-78, -38), (-30, -30), (20, -36), (66, -28), (104, -36)]
        widths = [6, 20, 34, 46, 52, 50, 44, 36]
    else:
        widths = [5, 18, 32, 44, 50, 50, 50, 50, 48, 45, 40, 34]
    pts = tail + neck
    n = len(pts)
    # Crystals on the back.
    spikes = ""
    for i in range(1, n - 1):
        for k in (0, .5):
            if name != "fallen-1" and 4 < i + k < 8:  # the inner side of the bend
                continue
            x, y = pts[i][0] * (1 - k) + pts[i + 1][0] * k, pts[i][1] * (1 - k) + pts[i + 1][1] * k
            dx, dy = pts[i + 1][0] - pts[i - 1][0] * (1 - k) - pts[i][0] * k, pts[i + 1][1] - pts[i - 1][1] * (1 - k) - pts[i][1] * k
            long = math.hypot(dx, dy)
            dx, dy = dx / long, dy / long
            w = widths[i] / 2 - 4
            x, y = x + dy * w, y - dx * w
            spikes += p("M", x - dx * 11, y - dy * 11, "L", x + dy * 22 - dx * 9, y - dx * 22 - dy * 9, "L", x + dx * 11, y + dy * 11, "z")
    a.path(spikes, a.shade("#ffffff", "#a9e6f7"), line=1.8)
    x, y = pts[0]
    a.path(p("M", x + 3, y + 8, "q", -30, -10, -24, -40, "q", 12, 4, 14, 14, "q", 4, -16, 18, -22, "q", 10, 24, -4, 48, "z"), a.shade("#fff", "#9fdcf0"))
    if name != "fallen-1":
        claw(a, (64, -50), (118, -9))
    a.shape(taper(pts, widths), a.shade(*ICE, y=(-250, 0)))
    belly, lines = [], ""
    for i in range(1, n):
        ax, ay = pts[i - 1]
        bx, by = pts[min(n - 1, i + 1)]
        long = math.hypot(bx - ax, by - ay)
        dx, dy = (bx - ax) / long, (by - ay) / long
        w = widths[i]
        belly.append((pts[i][0] - dy * w * .27, pts[i][1] + dx * w * .27))
        lines += p("M", pts[i][0] - dy * w * .08, pts[i][1] + dx * w * .08, "L", pts[i][0] - dy * w * .44, pts[i][1] + dx * w * .44)
    a.shape(taper(belly, [w * .36 for w in widths[1:]]), "#f3fcff", edge="", opacity=.9)
    a.path(lines, edge="#5fa3c9", line=2.2)
    if name == "fallen-1":
        claw(a, (-60, -30), (-30, -9))
        claw(a, (50, -26), (76, -9))
    else:
        claw(a, (-20, -40), (-2, -9))
        foot = {"strike-1": (-10, -176), "strike-2": (40, -112), "hit-1": (-16, -182)}.get(name, (-6, -146))
        claw(a, (-62, -160), foot)
    if name == "strike-2":
        x, y = head[0] + 46, head[1] + 46
        a.light(x + 20, y + 16, 60, "#e9fcff", .9)
        for dx, dy, t, s in ((22, 4, 98, .9), (40, 34, 116, 1), (70, -4, 90, 1), (88, 30, 106, 1.2), (76, 70, 124, 1.1)):
            a.crystal(x + dx, y + dy, 15 * s, 40 * s, t, ("#fff", "#a9e6f7", "#5fb0d8"))
    dragon_head(a, head, turn, jaw, shut)


def all_bosses():
    draw.digits = 0
    for name in (*FRAMES, "step-1", "step-2"):
        art = Figure(500, 330, line=1.5)
        art.group(move=(30, 0), scale=1.9)
        draw.digits = 1
        fox(art, beasts.POSES[name])
        draw.digits = 0
        art.end()
        yield f"boss-fox-{name}", art
    for name in FRAMES:
        art = Figure(560, 360, line=2.4)
        eagle(art, name)
        yield f"boss-eagle-{name}", art
    for name in FRAMES:
        art = Figure(560, 340, line=2.4)
        dragon(art, name)
        yield f"boss-dragon-{name}", art
    draw.digits = 1
