"""What one carries or wears and what grows with him: wings, treasures that float beside him, and weapons."""
import math
from extras import feather, star
from rides import cloud, dragon_face, lick, tufts, GOLD_DRAGON

GOLD = ("#fff3b5", "#f0b445", "#b9742c")


def rays(art, x, y, inner, outer, n, color, wide=3, turn=0, **more):
    d = ""
    for k in range(n):
        a = math.radians(turn + 360 * k / n)
        d += f"M{x + inner * math.cos(a):.1f} {y + inner * math.sin(a):.1f}L{x + outer * math.cos(a):.1f} {y + outer * math.sin(a):.1f}"
    art.path(d, edge=color, line=wide, **more)


def glints(art, places, color="#fff"):
    for x, y, r in places:
        art.group(move=(x, y))
        art.path(star(r, r * .22, 4), color, edge="")
        art.end()


# ---- wings, at the shoulders of one who stands on (0, 0)

ROOT = (6, -92)


def plumes(art, k, rows, colors, tip=None, eye=None):
    """rows: (first angle, last angle, n, shortest, longest, width); the outer rows lie behind."""
    for row, (first, last, n, short, long, width) in enumerate(rows):
        fill = art.shade(*colors[row])
        for side in (-1, 1):
            for j in range(n):
                t = j / max(1, n - 1)
                angle, length = first + (last - first) * t, short + (long - short) * math.sin(t * math.pi * .62)
                angle = 20 + (angle - 20) * k
                feather(art, ROOT, angle, length, width, fill, side, line=1.7)
                if tip and row == 0:
                    a = math.radians(angle)
                    art.oval((ROOT[0] + (length - width) * math.cos(a)) * side, ROOT[1] + (length - width) * math.sin(a), width * .42, fill=tip, edge="" if not eye else None,
                             line=1.2 if eye else None)


def halo(art, r, color, core="#fff", n=0):
    art.oval(0, -100, r, fill=art.glow(core, color, clear=(.85, 0)), edge="")
    if n:
        art.oval(0, -100, r * .6, edge=color, line=3)
        rays(art, 0, -100, r * .66, r * .8, n, color, 3)


def frost(art, k):
    plumes(art, k, [(40, -40, 5, 50, 84, 9)], [("#f2fdff", "#9bd8f2", "#4a93cf")])


def firefly(art, k):
    high, low = art.shade("#f6ffc0", "#a5dc6a", "#3f9a6c", clear=(.95, .92, .92)), art.shade("#fff2a0", "#f2b34a", clear=(.95, .9))
    for side in (-1, 1):
        s = side * (1 if k == 1 else .8)
        art.shape([(4 * side, -88, True), (30 * s, -78), (56 * s, -66), (58 * s, -44), (40 * s, -24, True), (30 * s, -44), (14 * s, -62)], low)
        art.shape([(4 * side, -94, True), (22 * s, -128), (58 * s, -154), (92 * s, -150), (94 * s, -122), (76 * s, -94), (44 * s, -78), (20 * s, -82)], high)
        art.path(f"M{6 * side}-93Q{36 * s:.0f}-108 {78 * s:.0f}-140M{6 * side}-92Q{40 * s:.0f}-96 {74 * s:.0f}-108M{6 * side}-86Q{28 * s:.0f}-66 {44 * s:.0f}-44", edge="#fffbe0", line=1.8)
        for x, y, r in ((70, -138, 5), (76, -116, 4), (46, -52, 4)):
            art.oval(x * s, y, r * 2.6, fill=art.glow("#fffbe0", "#ffe97a", clear=(.9, 0)), edge="")
            art.oval(x * s, y, r, fill="#fffbd0", line=1.3)


def crimson(art, k):  # a phoenix's
    for side in (-1, 1):
        for x, y in ((26, -14), (48, -26)):
            d = f"M{6 * side}-88Q{x * side * k:.0f}-60 {x * side * k:.0f} {y}"
            art.path(d, line=7)
            art.path(d, edge="#f58a3a", line=3.8)
            art.oval(x * side * k, y, 7, 10, art.shade("#ffe27a", "#e2453a"), line=1.6)
            art.oval(x * side * k, y + 1, 3, fill="#7fe0d0", line=1.1)
    plumes(art, k, [(44, -52, 7, 62, 112, 10), (34, -50, 5, 40, 80, 9)], [("#ffe27a", "#f2733a", "#b8302f"), ("#fff3b0", "#ffb259")])


def galaxy(art, k):
    high, low = art.shade("#d8c6ff", "#6f5fd0", "#241f6b", clear=(.97, .95, .95)), art.shade("#8fc4ff", "#3a5cb8", "#2b2f80", clear=(.96, .95, .95))
    for side in (-1, 1):
        s = side * (1 if k == 1 else .8)
        for x, y in ((38, -6), (54, -16)):
            art.path(f"M{20 * s:.0f}-60Q{x * s:.0f}-40 {x * s:.0f} {y}", edge="#b9a6ff", line=3)
            art.oval(x * s, y, 4, fill="#fff3b0", line=1.3)
        art.shape([(4 * side, -90, True), (34 * s, -82), (70 * s, -72), (76 * s, -46), (60 * s, -28), (52 * s, -8, True), (38 * s, -32), (14 * s, -58)], low)
        art.shape([(4 * side, -94, True), (24 * s, -142), (62 * s, -178), (86 * s, -172), (110 * s, -186, True), (106 * s, -140), (92 * s, -102), (62 * s, -80), (24 * s, -80)], high)
        art.path(f"M{6 * side}-93Q{40 * s:.0f}-116 {92 * s:.0f}-162M{6 * side}-92Q{46 * s:.0f}-100 {88 * s:.0f}-116M{6 * side}-86Q{36 * s:.0f}-66 {56 * s:.0f}-42", edge="#e6dcff", line=1.7)
        glints(art, [(x * s, y, r) for x, y, r in ((80, -150, 9), (58, -142, 5), (88, -122, 6), (60, -104, 6), (40, -122, 4), (54, -56, 7), (34, -72, 4))], "#fff6c8")


def wrath(art, k):
    plumes(art, k, [(46, -60, 8, 62, 118, 10), (36, -56, 6, 44, 84, 9)], [("#b9a2ff", "#5b4a9c", "#2b2547"), ("#ffe27a", "#8a6ad0", "#3a3160")])
    for side in (-1, 1):
        art.group(scale=f"{side * k} 1")
        for d in ("M24-112L52-140L48-146L88-186", "M30-90L70-94L68-102L128-110", "M24-74L54-48L58-56L96-24"):
            art.path(d, edge="#7c6cf0", line=9, opacity=.45)
            art.path(d, edge="#fffbe0", line=3.2)
        art.end()


def membrane(art, k):  # a dragon's
    skin = art.shade("#ffb259", "#e2453a", "#8f2230")
    for side in (-1, 1):
        s = side * (1 if k == 1 else .82)
        tips = [(104, -176), (124, -124), (112, -76), (84, -36), (44, -30)]
        at = [(x * s, y) for x, y in tips]
        d = f"M{6 * side}-92L{44 * s:.0f}-150L{at[0][0]:.0f} {at[0][1]}"
        for (ax, ay), (bx, by) in zip(at, at[1:]):
            d += f"Q{(ax + bx) / 2 * .82:.0f} {(ay + by) / 2 + 4:.0f} {bx:.0f} {by}"
        art.path(d + f"Q{20 * s:.0f}-52 {6 * side}-80z", skin)
        bones = f"M{6 * side}-90L{44 * s:.0f}-150" + "".join(f"M{44 * s:.0f}-150L{x:.0f} {y}" for x, y in at[:4])
        art.path(bones, line=7)
        art.path(bones, edge="#ffd98a", line=3.6)
        art.shape(lick(44 * s, -150, 22, 10, -100), "#fff1c0", line=1.5)
        for x, y in at[:4]:
            art.oval(x, y, 3.6, fill="#fff1c0", line=1.4)


def lotus_petals(art, k):
    for row, (colors, n, length, width) in enumerate(((("#ffffff", "#ff9fc0", "#d04f8c"), 7, 116, 17), (("#ffffff", "#ffc9dc", "#f07fa8"), 6, 88, 15), (("#f4fff0", "#a5ecd0", "#3fa68f"), 4, 58, 13))):
        fill = art.shade(*colors)
        for side in (-1, 1):
            for j in range(n):
                a = 20 + (50 - j * (112 / (n - 1)) - 20) * k
                feather(art, ROOT, a, length * (.72 + .28 * math.sin(j / (n - 1) * 2.2)), width, fill, side, line=1.7)
    for side in (-1, 1):
        art.oval(12 * side, -94, 7, fill=art.shade(*GOLD), line=1.7)


def heavens(art, k):
    halo(art, 98, "#ffe08a", n=24)
    for side in (-1, 1):
        cloud(art, 62 * side * k, -30, 70, 24, "#f4fbff", line=1.5)
    plumes(art, k, [(48, -66, 9, 70, 124, 10), (40, -62, 7, 52, 96, 10), (30, -56, 5, 36, 66, 9)],
           [("#ffffff", "#a9d4f7", "#5a8fd0"), ("#ffffff", "#e2f1ff", "#a9c8ee"), ("#fff8d8", "#f3c65a", "#c98f35")], tip="#ffe9a0")


def vermilion(art, k):
    halo(art, 104, "#ff9a4a", "#fff0b0")
    for side in (-1, 1):
        rows = []
        for j in range(9):
            a = 66 - j * 17
            a = 20 + (a - 20) * k
            rows.append((ROOT[0], ROOT[1], 78 + 52 * math.sin(j / 8 * 2.4), 30, a))
        art.group(scale=f"{side} 1" if side < 0 else None)
        tufts(art, rows, art.shade("#ffd25c", "#f0512f", "#a8202c"), "#ffe27a", line=1.8)
        tufts(art, [(x, y, length * .56, 24, a + 6) for x, y, length, w, a in rows[1:8]], art.shade("#fff6c8", "#ffb23a"), line=1.5)
        art.end()
    plumes(art, k, [(30, -50, 5, 34, 62, 9)], [("#fffbe0", "#ffd25c", "#f08a3a")])


def creation(art, k):
    halo(art, 112, "#ffe08a", n=32)
    art.oval(0, -100, 88, edge="#fff6c8", line=2, opacity=.8)
    plumes(art, k, [(74, -74, 11, 74, 136, 11), (62, -70, 9, 58, 106, 11), (46, -62, 7, 42, 78, 10)],
           [("#ffffff", "#c9b6ff", "#7f6ad8", "#f08fc0"), ("#ffffff", "#a6f2e6", "#4fb8d0"), ("#fffbe0", "#ffd25c", "#e08a35")], tip="#fff3b0", eye=True)
    for j in range(6):
        a = math.radians(-130 + j * 16)
        x, y, c = 92 * math.cos(a), -104 + 92 * math.sin(a), ("#ff8a7a", "#ffd25c", "#8fe08a", "#7fd8f0", "#9f9cff", "#f08fd0")[j]
        art.oval(x, y, 7, fill=art.shade("#fff", c), line=1.6)


def shards(art, k):  # of crystal
    for side in (-1, 1):
        for row, (n, length, width) in enumerate(((7, 112, 11), (5, 74, 10))):
            for j in range(n):
                a = math.radians(20 + (46 - j * 108 / (n - 1) - 20) * k)
                far = length * (.66 + .34 * math.sin(j / (n - 1) * 2.3))
                c, s = math.cos(a), math.sin(a)
                pts = [((ROOT[0] + u * c - v * s) * side, ROOT[1] + u * s + v * c, True) for u, v in ((4, 0), (far * .66, -width), (far, 0), (far * .66, width))]
                art.shape(pts, art.shade("#ffffff", "#a9f0f0", "#b58fe8", clear=(.95, .85, .95)), line=1.6)
                art.path(f"M{pts[0][0]:.0f} {pts[0][1]:.0f}L{pts[2][0]:.0f} {pts[2][1]:.0f}", edge="#fff", line=1.5, opacity=.9)


WINGS = {"frost": frost, "firefly": firefly, "phoenix": crimson, "stars": galaxy, "wrath": wrath, "dragon": membrane, "lotus": lotus_petals, "heaven": heavens,
         "vermilion": vermilion, "creation": creation, "crystal": shards}


# ---- capes, spread out as they hang from the shoulders

CAPES = {"jade": ("#b9f0dc", "#4fb39a", "#2b6f72", "#f4e6b0", 4), "cloud": ("#f4fbff", "#9cc9ee", "#4a78b8", "#ffffff", 6),
         "flame": ("#ffc46a", "#e0483c", "#8a1f34", "#ffe08a", 8), "stars": ("#b7a2ff", "#5b45b8", "#261c66", "#ffe9a0", 5),
         "dragon": ("#fff3b5", "#f0b445", "#a8452f", "#ffffff", 12)}


def cape(art, k, colors):
    """k is 1 at rest and less in the wind, which takes its hem along."""
    high, middle, low, trim, points = colors
    wind = 0 if k == 1 else 9
    hem = [(-92, -16), (-62, -4), (-32, -14), (0, -3), (32, -14), (62, -4), (92, -16)]
    hem = [(x + wind, y) for x, y in hem]
    art.oval(0, -100, 108, 100, art.glow("#fff", middle, clear=(.55, 0)), edge="")
    art.shape([(16, -186), (-16, -186), (-48, -172), (-60, -120), (-76, -62), (*hem[0], True), *hem[1:-1], (*hem[-1], True), (76, -62), (60, -120), (48, -172)],
              art.shade(high, middle, low, y=(-186, 0)))
    art.path("".join(f"M{x}-166Q{x * 1.7:.0f}-90 {to + wind}-16" for x, to in ((-30, -62), (-12, -32), (12, 32), (30, 62))), edge=low, line=1.8)
    art.path("M" + "L".join(f"{x:.0f} {y - 13}" for x, y in hem), edge=trim, line=3.4)
    art.group(move=(wind / 3, -100))
    art.oval(0, 0, 27, edge=trim, line=2.6)
    art.path(star(22, 10, points), trim, line=1.5)
    art.end()
    art.shape([(-24, -180, True), (-36, -202, True), (0, -193), (36, -202, True), (24, -180, True), (0, -171)], art.shade(trim, middle))
    art.oval(0, -180, 7, fill=art.shade(*GOLD))


# ---- treasures, about (0, 0)

def pagoda(art):
    y, w = 38, 34
    art.shape([(-40, 40, True), (40, 40, True), (34, 50, True), (-34, 50, True)], art.shade("#8fd8cc", "#2f7f80"))
    for i in range(5):
        art.shape([(-w * .62, y - 15, True), (w * .62, y - 15, True), (w * .62, y, True), (-w * .62, y, True)], art.shade("#fff0b8", "#f0b86a"), line=1.7)
        art.path(f"M-4 {y}v-10h8v10", "#a8452f", line=1.3)
        art.path(f"M{-w - 4} {y - 13}Q{-w * .7:.0f} {y - 15} {-w * .55:.0f} {y - 25}H{w * .55:.0f}Q{w * .7:.0f} {y - 15} {w + 4} {y - 13}Q0 {y - 8} {-w - 4} {y - 13}z", art.shade("#7fe0d0", "#2f8a92"))
        y, w = y - 21, w - 4.4
    art.path(f"M0 {y - 2}v-14", line=6)
    art.path(f"M0 {y - 2}v-14", edge="#f0b445", line=3)
    art.oval(0, y - 16, 5, fill="#ff7a5a", line=1.6)


def trigrams(art):
    art.path("M0-54L38-38L54 0L38 38L0 54L-38 38L-54 0L-38-38z", art.shade(*GOLD))
    art.path("M0-46L32-32L46 0L32 32L0 46L-32 32L-46 0L-32-32z", art.shade("#5f6f9c", "#2b3560"), line=1.6)
    for k in range(8):
        art.group(k * 45)
        bars = (0b111, 0b110, 0b101, 0b100, 0b011, 0b010, 0b001, 0b000)[k]
        art.path("".join(f"M-8 {-30 - r * 4.6:.1f}" + ("h16" if bars >> r & 1 else "h6m4 0h6") for r in range(3)), edge="#ffe08a", line=2.2)
        art.end()
    art.oval(0, 0, 22, fill="#fffbee", line=2)
    art.path("M0-22A22 22 0 0 1 0 22A11 11 0 0 1 0 0A11 11 0 0 0 0-22z", "#2b3560", edge="")
    art.oval(0, -11, 3.6, fill="#2b3560", edge="")
    art.oval(0, 11, 3.6, fill="#fffbee", edge="")


def sea_pearl(art):
    for side in (-1, 1):
        art.shape([(0, 46, True), (30 * side, 44), (54 * side, 24), (48 * side, 6, True), (40 * side, 18), (30 * side, 6, True), (22 * side, 22), (10 * side, 14, True), (0, 30)],
                  art.shade("#a6f2f0", "#3f93c4", "#275a9c"))
    art.oval(0, -8, 46, fill=art.glow("#fff", "#8ff0f0", clear=(.9, 0)), edge="")
    art.oval(0, -8, 31, fill=art.shade("#ffffff", "#a6eef2", "#3f8fd0"))
    art.path("M-22-2Q-10-14 0-4T22-4M-18 8Q-6-2 4 7T20 6", edge="#fff", line=3, opacity=.8)
    art.oval(-11, -22, 7, 5, "#fff", edge="", opacity=.9)


def sky_mirror(art):
    art.path("M-6 34h12l3 26h-18z", art.shade(*GOLD))
    art.oval(0, 60, 7, fill="#d8433f", line=1.7)
    for k in range(12):
        a = math.radians(k * 30)
        art.oval(40 * math.cos(a), -8 + 40 * math.sin(a), 7, fill=art.shade(*GOLD), line=1.7)
    art.oval(0, -8, 41, fill=art.shade(*GOLD))
    art.oval(0, -8, 31, fill=art.shade("#e6fffb", "#8fd8e6", "#4f86b8"), line=1.8)
    art.path("M-22-2q8-10 16-4q4-10 14-4q10-4 14 8q-18 12-44 0z", "#fff", edge="", opacity=.75)
    art.path("M-18-24L-4-34M-22-14L6-34", edge="#fff", line=3, opacity=.8)
    for x in (-40, 40):
        art.path(f"M{x} 2v14", line=2)
        art.oval(x, 20, 5, 7, "#63b7a6", line=1.5)


def great_bell(art):
    art.path("M-10-44q0-16 10-16t10 16", line=9)
    art.path("M-10-44q0-16 10-16t10 16", edge="#f0b445", line=4.8)
    art.shape([(-20, -44, True), (0, -50), (20, -44, True), (32, -20), (34, 16), (48, 42, True), (0, 52), (-48, 42, True), (-34, 16), (-32, -20)], art.shade("#fff0a8", "#e8a83c", "#8f5a2c"))
    art.path("M-31-18Q0-10 31-18M-34 12Q0 22 34 12M-46 36Q0 48 46 36", edge="#8f4a2c", line=2.6)
    for x, y in ((-18, -32), (0, -30), (18, -32)):
        art.oval(x, y, 4, fill="#fff6c8", line=1.4)
    art.path("M-18 4q-6-12 6-12q10 0 8 9q-6 6-10 0M12 4q-6-12 6-12q10 0 8 9q-6 6-10 0", edge="#7a3f2c", line=2.6)
    art.oval(0, 2, 7, fill="#63d6c6", line=1.6)
    art.path("M-24-26Q-28-6-26 8", edge="#fff", line=4, opacity=.6)


def parasol(art):
    art.path("M0-50V60", line=8)
    art.path("M0-50V60", edge="#c98f45", line=4.4)
    art.path("M0 60q0 8 9 6", line=7)
    art.path("M0 60q0 8 9 6", edge="#c98f45", line=3.6)
    parts = ("#e2453a", "#ffd98a", "#e2453a", "#ffd98a", "#e2453a")
    xs = (-58, -36, -13, 13, 36, 58)
    for k, c in enumerate(parts):
        a, b = xs[k], xs[k + 1]
        art.path(f"M0-50Q{a * .8:.0f}-40 {a} {-2 if abs(a) > 50 else 4}Q{(a + b) / 2:.0f} {10 if k == 2 else 8} {b} {-2 if abs(b) > 50 else 4}Q{b * .8:.0f}-40 0-50z", art.shade("#fff0c8" if c != "#e2453a" else "#ff8a6a", c), line=1.8)
    for x, y in zip(xs, (-2, 4, 6, 6, 4, -2)):
        art.path(f"M{x} {y}v9", line=1.8)
        art.oval(x, y + 12, 4, fill="#63d6c6", line=1.4)
    art.oval(0, -54, 6, fill="#ffe08a", line=1.7)


def purple_gourd(art):
    art.path("M0-46q4-14 18-12", line=7)
    art.path("M0-46q4-14 18-12", edge="#8fbf5a", line=3.6)
    art.shape([(-5, -47, True), (5, -47, True), (20, -38), (21, -20), (11, -9), (32, 4), (38, 28), (22, 50), (0, 54), (-22, 50), (-38, 28), (-32, 4), (-11, -9), (-21, -20), (-20, -38)],
              art.shade("#e6b8ff", "#9a4fd0", "#4f2480"))
    art.path("M-16-8Q0 0 16-8", line=9)
    art.path("M-16-8Q0 0 16-8", edge="#ffd25c", line=5.4)
    art.path("M10-4q14 10 8 26M14-4q14 6 14 22", edge="#ffd25c", line=3)
    art.path("M-14 34q-12-18 4-20q12 0 12 10q-6 10-13 3M8 38q10 0 14-8", edge="#ffe9a8", line=3)
    art.path("M-12-36q-5 6-3 14M-25 8q-6 10-3 20", edge="#fff", line=4, opacity=.75)


def lotus_seat(art):
    art.oval(0, 6, 58, fill=art.glow("#fff6c8", "#ffd98a", clear=(.9, 0)), edge="")
    for n, y, length, width, colors in ((9, 14, 60, 15, ("#ffffff", "#ff9fc0", "#c9437f")), (7, 14, 48, 14, ("#ffffff", "#ffc4da", "#ef7fa8")), (5, 16, 36, 13, ("#fffbe8", "#ffe0b0", "#f2a04a"))):
        for j in sorted(range(n), key=lambda j: -abs(j - (n - 1) / 2)):
            a = -90 + (j - (n - 1) / 2) * (172 / (n - 1))
            feather(art, (0, y), a, length * (1 if abs(j - (n - 1) / 2) < 2 else .9), width, art.shade(*colors), line=1.7)
    art.shape([(-40, 14, True), (40, 14, True), (26, 34), (0, 40), (-26, 34)], art.shade("#8fe0b0", "#2f8f7c"))
    art.path("M-24 18q4 12 12 16M0 18v20M24 18q-4 12-12 16", line=1.6, opacity=.6)
    art.oval(0, -26, 12, fill=art.shade("#ffffff", "#ffd25c"), line=1.8)


def heaven_scroll(art):
    art.path("M-52-26Q-20-42 8-26T52-30V30Q20 44-8 30T-52 34z", art.shade("#fffbee", "#efdcae"))
    art.path("M-40-24Q-18-34 6-20T42-22V22Q18 32-8 20T-40 24z", art.shade("#5a6fb0", "#26306b"), line=1.6)
    glints(art, [(-26, -10, 7), (-8, 6, 5), (20, -8, 8), (32, 10, 5), (-30, 12, 4), (4, -16, 4)], "#ffe9a0")
    art.path("M-26-10L-8 6L20-8L32 10", edge="#ffe9a0", line=1.5, opacity=.8)
    for x, y in ((-55, 4), (55, 0)):
        art.path(f"M{x} {y - 42}V{y + 42}", line=13)
        art.path(f"M{x} {y - 42}V{y + 42}", edge="#c23a3a", line=8.6)
        art.path(f"M{x} {y - 44}v6M{x} {y + 38}v6", edge="#ffd25c", line=9)


def jade_disc(art):
    for k in range(8):
        art.group(k * 45 + 22)
        art.shape(lick(38, 0, 28, 20, 0), art.shade("#fff3b5", "#f0a03c"), line=1.7)
        art.end()
    art.oval(0, 0, 44, fill=art.shade(*GOLD))
    art.oval(0, 0, 36, fill=art.shade("#e6fff4", "#7fe0c0", "#2f9a8c"), line=1.8)
    for k in range(6):
        a = math.radians(k * 60 - 90)
        art.oval(25 * math.cos(a), 25 * math.sin(a), 6, fill=art.shade("#fff", ("#ff8a7a", "#ffd25c", "#8fe08a", "#7fd8f0", "#9f9cff", "#f08fd0")[k]), line=1.5)
    art.oval(0, 0, 14, fill=art.shade("#ffffff", "#ffe08a"), line=1.9)
    art.path("M0-14A14 14 0 0 1 0 14A7 7 0 0 1 0 0A7 7 0 0 0 0-14z", "#c23a3a", edge="")


def great_axe(art):
    art.path("M0 62V-52", line=11)
    art.path("M0 62V-52", edge="#8a4b33", line=7)
    art.path("M0 50v-8M0 30v-8M0 10v-4", edge="#ffd25c", line=8)
    for s in (-1, 1):
        art.path(f"M{5 * s}-44Q{26 * s}-46 {44 * s}-60Q{58 * s}-28 {44 * s} 6Q{26 * s}-8 {5 * s}-8z", art.shade("#f4fbff", "#9fb8c8", "#4f6a80"))
        art.path(f"M{41 * s}-52Q{50 * s}-28 {41 * s}-2", edge="#fff", line=3.4)
        art.path(f"M{14 * s}-30q{10 * s}-8 {14 * s} 2q{-2 * s} 8 {-10 * s} 5", edge="#c98f35", line=2.8)
    art.oval(0, -26, 9, fill=art.shade("#ffb08a", "#d8412f"), line=1.9)
    art.path("M0-52l7-8l-7-10l-7 10z", "#ffd25c", line=1.7)


def tripod(art):
    for x in (-26, 26):
        art.path(f"M{x} 24L{x * 1.24:.0f} 54", line=13)
        art.path(f"M{x} 24L{x * 1.24:.0f} 54", edge="#c98f35", line=8)
    for s in (-1, 1):
        art.path(f"M{30 * s}-20q0-24 {16 * s}-22q{8 * s} 4 0 24", line=8)
        art.path(f"M{30 * s}-20q0-24 {16 * s}-22q{8 * s} 4 0 24", edge="#f0c25a", line=4.4)
    art.shape([(-46, -18, True), (46, -18, True), (42, 16), (20, 36), (-20, 36), (-42, 16)], art.shade("#9fe6c8", "#3f9a80", "#245a5c"))
    art.path("M-48-22H48", line=12)
    art.path("M-48-22H48", edge="#f0c25a", line=8)
    art.path("M-28 6q-8-16 8-16q12 0 10 12q-8 8-14 0M28 6q8-16-8-16q-12 0-10 12q8 8 14 0M-6 20q6 6 12 0", edge="#ffe9a8", line=3)
    art.path("M-12-32q-8-10 2-18t-2-18M10-32q-8-10 2-18t-2-14", edge="#e6fff4", line=4, opacity=.85)


def zither(art):
    art.group(-24)
    art.shape([(-60, -12, True), (50, -16, True), (62, -8), (62, 8), (50, 16, True), (-60, 12, True), (-66, 0)], art.shade("#d98a5a", "#8a3f2c", "#5a2430"))
    art.path("".join(f"M-56 {y}L54 {y * 1.2:.1f}" for y in (-7, -3.5, 0, 3.5, 7)), edge="#fff3c8", line=1.2)
    art.path("M38-15V15M-46-12V12", edge="#ffd25c", line=4)
    art.path("M-28-11h.1M-10-12h.1M8-13h.1M24-13h.1", edge="#8fe8d8", line=5)
    art.end()
    art.path("M30-44q0-12 12-14M20-40v14q-8-2-8 4t8 2M52-20v12q-8-2-8 4t8 2", edge="#63d6c6", line=3)


def stone_seal(art):
    art.path("M-40 8L40 8L46 46L-46 46z", art.shade("#ffe9b0", "#e0a044", "#9a5f2c"))
    art.path("M-40 8L-26-6H26L40 8z", "#fff3c8")
    art.path("M-33 15h66l4 25h-74z", edge="#a8302f", line=2.4)
    art.path("M-17 24v10h34v-10M0 19v15", edge="#a8302f", line=4.4)
    art.group(move=(-4, -26), scale="1.05")
    dragon_face(GOLD_DRAGON)(art, {})
    art.end()


def five_stones(art):
    art.oval(0, 0, 60, fill=art.glow("#fff", "#ffe9a0", clear=(.8, 0)), edge="")
    for k, c in enumerate((("#ffb0a0", "#d8402f"), ("#fff0a0", "#e8a030"), ("#b8f0a0", "#3f9a50"), ("#a8e6ff", "#2f7fc4"), ("#e0c4ff", "#7a4fc4"))):
        a = math.radians(k * 72 - 90)
        art.group(move=(33 * math.cos(a), 33 * math.sin(a)))
        art.path("M-13-9L0-19L14-8L11 10L-2 18L-14 8z", art.shade(*c))
        art.path("M-13-9L-1-2L14-8M-1-2L-2 18", edge="#fff", line=1.6, opacity=.8)
        art.end()
    art.oval(0, 0, 13, fill=art.shade("#fff", "#ffe08a"), line=2)


TREASURES = {"pagoda": pagoda, "trigrams": trigrams, "sea-pearl": sea_pearl, "sky-mirror": sky_mirror, "great-bell": great_bell, "parasol": parasol,
             "purple-gourd": purple_gourd, "lotus-seat": lotus_seat, "heaven-scroll": heaven_scroll, "jade-disc": jade_disc}
ARTIFACTS = {"great-axe": great_axe, "tripod": tripod, "zither": zither, "stone-seal": stone_seal, "five-stones": five_stones}


def treasure(art, i, make, step):
    """It floats; the higher its step, the more goes around it."""
    art.group(move=(0, -78 - (0 if i == 1 else 5)))
    light = ("#cfe9ff", "#a6f2df", "#ffe08a", "#ffb0d0", "#d8c0ff")[step % 5]
    art.oval(0, 0, 70 + step, fill=art.glow("#fff", light, clear=(.75, 0)), edge="")
    if step > 3:
        rays(art, 0, 0, 66, 72 + step * .8, 12 + step, light, 3, 0 if i == 1 else 8)
    if step > 6:  # a ring goes round it, its far half first
        art.path("M-76 14A76 20 0 0 1 76 14", edge="#f0b445", line=5)
    make(art)
    if step > 6:
        art.path("M-76 14A76 20 0 0 0 76 14", line=8.4)
        art.path("M-76 14A76 20 0 0 0 76 14", edge="#ffe08a", line=4.6)
        for x, y in ((-50, 29), (10, 34), (60, 26)):
            art.oval(x if i == 1 else -x, y, 5.6, fill=art.shade("#fff", light), line=1.5)
    glints(art, [(-58, -34, 8), (56, -40, 10), (48, 44, 7), (-50, 46, 6)][:min(4, 1 + step // 2)], "#fff")
    art.end()
    art.oval(0, -6, 34 if i == 1 else 30, 5, "#20403a", edge="", opacity=.22)


# ---- weapons, held at (0, 0) and pointing to the right. What is held already shows, a plain sword or staff, lies hidden under them.

def guard(art, fill, jewel=None, wide=9):
    art.shape([(4, -wide, True), (10, -wide * .7), (10, wide * .7), (4, wide, True), (7, 0)], fill, line=1.5)
    if jewel:
        art.oval(7.6, 0, 3, fill=jewel, line=1.2)


def grip(art, color="#7a3b35", end="#f0c25a"):
    """Hidden in the hand, but seen when it lies on its own."""
    art.path("M-16-2.6H7V2.6H-16z", color, line=1.5)
    art.path("M-12-2.6l4 5.2M-6-2.6l4 5.2M0-2.6l4 5.2", edge=end, line=1.3)
    art.oval(-18, 0, 4, fill=end, line=1.5)


def frost_sword(art):
    for x, y, a in ((14, -5, -40), (14, 5, 40), (30, -5, -32), (30, 5, 32)):
        art.shape(lick(x, y, 12, 6, a), "#dff7ff", line=1.3)
    art.path("M9-4.6L58-5.4L76 0L58 5.4L9 4.6z", art.shade("#ffffff", "#a9e6fa", "#5aa8dc"), line=1.7)
    art.path("M12 0H68", edge="#fff", line=1.4)
    guard(art, "#5a9fd0", "#ffffff")


def blaze_sabre(art):
    tufts(art, [(18, -5, 14, 7, -62), (32, -7, 15, 8, -58), (46, -9, 16, 8, -52), (60, -11, 15, 8, -42)], "#ffb04a", "#fff0a8", line=1.3)
    art.path("M9-4.4Q46-9 78-19Q74 4 50 7Q30 6 9 4.6z", art.shade("#fff0b0", "#f5793a", "#c23a30"), line=1.7)
    art.path("M14 2Q46 2 70-10", edge="#fffbe0", line=1.6)
    guard(art, "#8f2a2c", "#ffd25c")


def thunder_blade(art):
    art.path("M9-4.8L30-6L34-11L54-7L58-12L82 0L60 9L56 5L36 9L32 5L9 4.8z", art.shade("#fffbe0", "#b9a2ff", "#6a55c8"), line=1.7)
    art.path("M14 0L30-2L34 3L52-2L56 2L72 0", edge="#ffe27a", line=2.2)
    guard(art, "#4b3a90", "#ffe27a", 10)


def army_breaker(art):
    art.path("M9-5L24-7L30-15L70-14Q86-6 84 8L34 8L9 5z", art.shade("#ffffff", "#a9bcc8", "#5f7688"), line=1.8)
    art.path("M34 3.6H80", edge="#fff", line=2)
    for x in (38, 50, 62):
        art.oval(x, -10, 2.6, fill="#e9e0cc", line=1.3)
        art.oval(x, -16, 3.4, edge="#f0b445", line=2)
    art.path("M18-6v12M24-7v13", edge="#c23a3a", line=2.6)
    guard(art, "#f0b445", "#d8433f", 10)


def great_void(art):
    art.path("M9-5L60-4L86 0L60 4L9 5z", art.shade("#e6fff8", "#5fd6cc", "#2a7f9c"), line=1.7)
    art.path("M20-8L52-9L66-6M20 8L52 9L66 6", line=5.4)
    art.path("M20-8L52-9L66-6M20 8L52 9L66 6", edge="#d8c6ff", line=2.8)
    art.path("M12 0H74", edge="#fff", line=1.5)
    for x in (26, 40, 54):
        art.oval(x, 0, 2.3, fill="#2b2f70", edge="#fff", line=1)
    guard(art, art.shade("#b9a6ff", "#5a4ab0"), "#7ff0e0", 12)


def dragon_fang(art):
    art.path("M22-6Q52-15 88-10Q66-2 66 2Q60 10 22 6z", art.shade("#ffffff", "#cfe6dc", "#6faf9f"), line=1.7)
    art.path("M30 0Q54-5 76-7", edge="#fff", line=1.8)
    art.shape([(5, -7, True), (14, -11), (26, -10), (34, -5, True), (26, -1), (34, 4, True), (26, 9), (12, 9), (5, 6, True)], art.shade("#fff0a8", "#e8a83c", "#b06c2c"), line=1.6)
    art.path("M12-10Q6-18-2-18Q4-10 8-8z", "#e2453a", line=1.3)
    art.path("M20-9Q14-18 4-22Q10-12 15-9z", "#fff1c0", line=1.3)
    art.oval(20, -5, 2, fill="#d8342f", line=1)


def phoenix_song(art):
    for s in (-1, 1):
        for a, length in ((62, 20), (40, 25), (20, 24)):
            feather(art, (8, 0), a * s, length, 4.4, art.shade("#ffd25c", "#e2453a"), line=1.3)
    art.path("M9-4.4Q30-7 50-5Q70-8 90 0Q70 8 50 5Q30 7 9 4.4z", art.shade("#fffbe0", "#ffb259", "#d8433f"), line=1.7)
    art.path("M14 0H78", edge="#fffbe0", line=1.7)
    art.oval(9, 0, 5, fill=art.shade("#e6fff8", "#3fb8b0"), line=1.5)


def fallen_star(art):
    art.path("M9-6L20-10L74-11L92 0L74 11L20 10L9 6z", art.shade("#8f9cf0", "#3a3f9c", "#1f1f5c"), line=1.9)
    art.path("M20-6.6L72-7.4L85 0L72 7.4L20 6.6", edge="#b9c8ff", line=1.4)
    glints(art, [(30, -1, 6), (46, 2, 4.4), (60, -2, 6.4), (74, 1, 4)], "#fff0b0")
    guard(art, art.shade(*GOLD), "#7fd8f0", 13)


def slayer(art):
    art.path("M16 0H84", edge="#ff4a4a", line=20, opacity=.18)
    art.path("M9-5L22-8L26-4L40-8L44-4L58-7L62-3L92 0L62 5L58 8L44 5L40 9L26 5L22 8L9 5z", art.shade("#7a6a78", "#352a3c", "#17121f"), line=1.8)
    art.path("M18-2l4 4M28 2l4-4l3 4M42-2h6l-3 4M56 2l4-4", edge="#ff6a5a", line=2)
    art.path("M66 0H84", edge="#ff6a5a", line=2)
    guard(art, "#a8202c", "#ffd25c", 14)


def first_emperor(art):
    art.path("M16 0H86", edge="#ffe27a", line=24, opacity=.25)
    for s in (-1, 1):
        art.shape([(6, 0, True), (2, 9 * s), (8, 19 * s), (22, 20 * s, True), (17, 12 * s), (19, 6 * s)], art.shade(*GOLD), line=1.5)
        art.oval(9, 13 * s, 2.6, fill="#63d6c6", line=1.1)
    art.path("M10-6L70-7.4L98 0L70 7.4L10 6z", art.shade("#ffffff", "#ffe58a", "#e8a030"), line=1.9)
    art.path("M16-3H66M16 3H66", edge="#c9802c", line=1.3)
    for k, x in enumerate((24, 36, 48, 60)):
        art.oval(x, 0, 2.6, fill=("#e2453a", "#4fb8c4", "#8f6fd8", "#4fa860")[k], line=1)
    art.oval(12, 0, 6, fill=art.shade("#fff", "#ff7a5a"), line=1.6)
    glints(art, [(88, -6, 7), (74, 8, 5)], "#fff")


def peach_wood(art):
    art.path("M9-4.6L62-5L72 0L62 5L9 4.6z", art.shade("#f0c08a", "#b5763f"), line=1.7)
    art.path("M16 1.6Q34-3 60 1", edge="#8a5230", line=1.3)
    art.path("M28-9h16v18h-16z", "#ffe27a", line=1.5)
    art.path("M32-4h8M36-6v11M32 2q4 3 8 0", edge="#c8302f", line=1.7)
    guard(art, "#8a5230", "#ff9fc0")


def candied_haws(art):
    art.path("M6 0H76", line=6)
    art.path("M6 0H76", edge="#e6c48a", line=3)
    for x in (15, 28, 41, 54, 67):
        art.oval(x, 0, 8, fill=art.shade("#ff8a6a", "#c8242f"), line=1.7)
        art.path(f"M{x - 4}-3q2-3 5-2", edge="#fff", line=1.8)


def lotus_stalk(art):
    art.path("M5 0H62", line=9)
    art.path("M5 0H62", edge="#7fc46a", line=5.8)
    art.path("M26-3Q30-17 46-16Q44-4 26-3z", "#4fa860", line=1.5)
    for a in (62, -62, 40, -40, 18, -18, 0):
        feather(art, (58, 0), a, 27, 7, art.shade("#fff4fa", "#f58fb4"), line=1.4)
    art.oval(62, 0, 5, fill="#ffe27a", line=1.4)


def moon_glaive(art):
    art.path("M5 0H54", line=9)
    art.path("M5 0H54", edge="#2f8f7c", line=5.6)
    art.path("M48-6Q58-26 90-22Q76-14 77-2Q78 8 62 9L48 6z", art.shade("#ffffff", "#a9e0d8", "#4f9a98"), line=1.8)
    art.path("M56 2Q62-14 80-18", edge="#fff", line=1.8)
    art.path("M52 7q-2 12 8 16q-2-8 4-12", "#d8433f", line=1.4)
    art.oval(52, 0, 5, fill="#f0c25a", line=1.5)


def wish_sceptre(art):
    art.path("M5 0Q30 7 52 0", line=10)
    art.path("M5 0Q30 7 52 0", edge="#8fe0b8", line=6.6)
    art.path("M5 0H50", line=8)
    art.path("M5 0H50", edge="#8fe0b8", line=5)
    art.shape([(50, 0, True), (50, -13), (62, -17), (70, -9), (81, -10), (85, 0), (81, 10), (70, 9), (62, 17), (50, 13)], art.shade("#f0fff4", "#86d8ac", "#3f9a7c"), line=1.8)
    art.oval(66, 0, 6, fill="#ff9a8a", line=1.5)
    art.path("M8 3v12l-4 8M8 15l4 8", edge="#d8433f", line=2.2)


def bamboo_staff(art):
    art.path("M4 0H86", line=11)
    art.path("M4 0H86", edge="#9fd46a", line=7.6)
    art.path("M6-2H84", edge="#e0f7a8", line=1.7)
    art.path("M22-4.6v9.2M42-4.6v9.2M62-4.6v9.2", edge="#4f8a3f", line=2.4)
    for x, s in ((42, -1), (62, 1), (80, -1)):
        art.path(f"M{x} {4 * s}q4 {12 * s} 20 {12 * s}q-4 {-11 * s}-20 {-12 * s}z", "#6fb84f", line=1.4)


def golden_carp(art):
    art.shape([(14, 0), (6, -13, True), (2, -4), (4, 0, True), (2, 4), (6, 13, True)], art.shade("#ffe08a", "#f07a3a"), line=1.6)
    art.shape([(10, -3), (28, -11), (52, -12), (70, -6), (78, 0), (70, 7), (52, 12), (28, 10), (10, 3)], art.shade("#fff6d8", "#ff9a4a", "#d8433f"), line=1.8)
    art.path("M34-11Q42-22 56-18L54-12z", "#ffb04a", line=1.5)
    art.path("M26-4q5 4 0 8M36-6q5 6 0 11M46-6q5 6 0 11M30 0h.1", edge="#c8402f", line=1.8)
    art.path("M58-9Q52 0 58 9", line=1.7)
    art.oval(67, -2, 2.8, fill="#fff", line=1.3)
    art.oval(67.6, -2, 1.2, fill="#2a2433", edge="")


def cloud_feather(art):
    art.path("M5 0H90", line=5)
    art.path("M8-5Q40-18 92-8Q70 0 92 6Q50 15 8 5z", art.shade("#ffffff", "#c9e2ff", "#8fb4f0"), line=1.7)
    art.path("M10 0H80M24-8l8 7M38-10l9 9M52-10l9 9M28 8l8-7M44 9l8-8M58 8l8-7", edge="#7f9fd8", line=1.5)
    guard(art, "#f0c25a", "#63d6c6")


WEAPONS = {"frost": frost_sword, "blaze": blaze_sabre, "thunder": thunder_blade, "breaker": army_breaker, "void": great_void, "fang": dragon_fang,
           "phoenix": phoenix_song, "star": fallen_star, "slayer": slayer, "emperor": first_emperor}
FANCY = {"peach": peach_wood, "haws": candied_haws, "lotus": lotus_stalk, "glaive": moon_glaive, "sceptre": wish_sceptre, "bamboo": bamboo_staff,
         "carp": golden_carp, "feather": cloud_feather}


def displayed(art, i, make, step):
    """A weapon on its own: it stands upright in its light."""
    light = ("#a9e6fa", "#ffb04a", "#c9b6ff", "#ffe0a0", "#8ff0e0")[step % 5]
    art.oval(0, -108, 96, 112, art.glow("#fff", light, clear=(.75, 0)), edge="")
    if step > 4:
        rays(art, 0, -112, 84, 92 + step, 10 + step, light, 3.4, 0 if i == 1 else 9)
    art.group(-68, move=(-30, -42 - (0 if i == 1 else 4)), scale="1.9")
    grip(art)
    make(art)
    art.end()
    if step > 6:
        for x, w in ((-46, 56), (44, 60)):
            cloud(art, x, -4, w, 20, "#f4fbff", line=1.5)
    glints(art, [(-60, -150, 9), (64, -96, 10), (40, -190, 8), (-66, -84, 7)][:min(4, 1 + step // 2)])
    art.oval(0, -6, 40, 6, "#20403a", edge="", opacity=.22)
