"""What festivals and games are played with: eggs, cards, wheels, dice, chests, lanterns, hammers. Each lies around (0, 0)."""
import math
import random
from kit import *
import extras
from treasures import glints, rays

CHESTS = (("#d9a56a", "#8a5230", "#c9d3d6"), ("#f4f8fa", "#8fa6b4", "#6fa8d8"), ("#ffe88f", "#d08a2c", "#e2453a"), ("#d8c0ff", "#6f4ab8", "#ffd25c"), ("#ff9a7a", "#b8242f", "#ffe08a"))


def egg_shape(top=-70, low=58, half=48):
    return [(0, top), (half * .66, top * .68), (half, low * .16), (half * .72, low * .78), (0, low), (-half * .72, low * .78), (-half, low * .16), (-half * .66, top * .68)]


def egg(colors, marks):
    def make(a):
        a.oval(0, 56, 44, 8, "#20403a", edge="", opacity=.25)
        a.shape(egg_shape(), a.shade(*colors), line=3)
        for y, c in ((-30, marks[0]), (4, marks[1]), (34, marks[0])):
            w = 42 * math.sqrt(1 - ((y - 4) / 76) ** 2)
            a.path(f"M{-w:.0f} {y}" + "".join(f"l{w / 4:.1f} {(-9, 9)[k % 2]}" for k in range(8)), edge=c, line=5)
        for x, y in ((-20, -13), (4, -15), (26, -10), (-26, 19), (0, 21), (25, 18)):
            a.oval(x, y, 4.4, fill=marks[2], line=1.4)
        a.path("M-26-36Q-34-20-36-6", edge="#fff", line=5, opacity=.75)
    return make


def cracked(whole):
    def make(a):
        whole(a)
        d = "M-44-2L-28-14L-20 2L-6-16L4 4L16-14L26 0L44-10M4 4L-4 22L8 34M-20 2L-28 18"
        a.path(d, line=5)
        a.path(d, edge="#fff3c8", line=2)
    return make


def opened(colors):
    def make(a):
        a.oval(0, -20, 76, fill=a.glow("#fffbe0", "#ffd98a", clear=(1, 0)), edge="")
        rays(a, 0, -20, 40, 72, 14, "#fff0b0", 5)
        a.oval(0, 56, 44, 8, "#20403a", edge="", opacity=.25)
        for x, y, c in ((-20, -8, "#ffe08a"), (16, -12, "#ff9fc0"), (0, -22, "#8fe0d0")):
            a.oval(x, y, 15, fill=a.shade("#fff", c), line=2.4)
        a.path("M-48 6L-34-8L-22 8L-8-10L6 8L20-8L34 8L48-4Q50 58 0 58T-48 6z", a.shade(*colors), line=3)
        a.group(28, move=(58, 34))
        a.path("M-24 12Q-20-30 4-30T26 6L14-2L4 10L-8 0z", a.shade(*colors), line=2.8)
        a.end()
    return make


PLAIN, BRIGHT = ("#fffdf2", "#ffe9b0", "#e8b070"), ("#ffd0e0", "#ff7fa0", "#c8407f")


def card(frame, ground, back):
    def make(a):
        a.path("M-58-72q0-8 8-8H50q8 0 8 8V72q0 8-8 8H-50q-8 0-8-8z", a.shade(*frame), line=3)
        a.path("M-48-62q0-6 6-6H42q6 0 6 6V62q0 6-6 6H-42q-6 0-6-6z", a.shade(*ground), line=2)
        if back:
            for k in range(8):
                a.group(k * 45)
                a.shape([(0, -12, True), (-10, -30), (0, -42), (10, -30)], a.shade("#ffe9a8", "#e2a040"), line=1.8)
                a.end()
            a.oval(0, 0, 15, fill=a.shade("#ffffff", "#4fc9c0"), line=2)
            for x in (-1, 1):
                for y in (-1, 1):
                    a.path(f"M{40 * x} {40 * y}q{-4 * x} {14 * y} {-18 * x} {18 * y}", edge="#ffe08a", line=3)
        else:
            a.oval(0, -6, 42, fill=a.glow("#ffffff", "#ffe9a8", clear=(1, 0)), edge="")
            rays(a, 0, -6, 38, 46, 16, "#ffe08a", 2.6)
            for x in (-1, 1):
                for y in (-1, 1):
                    a.path(f"M{42 * x} {50 * y}v{12 * y}h{-12 * x}", edge="#e2a040", line=3)
    return make


def wheel(count):
    lively = ("#ff8a6a", "#ffd25c", "#7fd8c8", "#c9a6f5", "#8fc4ff")

    def make(a):
        a.oval(0, 0, 194, fill=a.shade("#ff8a6a", "#b8242f"), line=4)
        a.oval(0, 0, 172, fill="#ffe08a", line=3)
        for k in range(count):
            t, u = (math.radians((k + side) * 360 / count - 90) for side in (-.5, .5))
            a.path(f"M0 0L{164 * math.cos(t):.1f} {164 * math.sin(t):.1f}A164 164 0 0 1 {164 * math.cos(u):.1f} {164 * math.sin(u):.1f}z",
                   "#fff3d8" if k % 2 else lively[k // 2], line=2.4)
        for k in range(24):
            t = math.radians(k * 15)
            a.oval(183 * math.cos(t), 183 * math.sin(t), 5.4, fill="#fffbe0" if k % 2 else "#ffd25c", line=1.6)
    return make


def pointer(a):
    a.path("M0-88L22-30L-22-30z", a.shade("#ff8a6a", "#c8242f"), line=3)
    a.oval(0, 0, 44, fill=a.shade("#fff3b5", "#e09a35"), line=3)
    a.oval(0, 0, 33, fill=a.shade("#ff8a6a", "#b8242f"), line=2.4)
    a.path("M-18-4Q-10-22 6-22", edge="#fff", line=4, opacity=.7)


def die(n):
    """0 is red, with its eyes in the corners, and a number is written between them."""
    places = ("acgi", "e", "ai", "aei", "acgi", "acegi", "adgcfi")[n]

    def make(a):
        a.path("M-34-24q0-10 10-10H24q10 0 10 10V24q0 10-10 10H-24q-10 0-10-10z", a.shade("#ffffff", "#e2e9ec") if n else a.shade("#ff9a7a", "#c8302f"), line=3)
        a.path("M-28-24q2-5 7-5h30", edge="#fff", line=3)
        for c in places:
            i = "abcdefghi".index(c)
            x, y = (i % 3 - 1) * (18 if n else 21), (i // 3 - 1) * (18 if n else 21)
            a.oval(x, y, 12 if n == 1 else 7 if n else 5.5, fill="#fff" if not n else "#d8302f" if n in (1, 4) else "#2f4a6c", edge="")
    return make


def board(a):
    """A lawn with clouds in a golden frame, on which the cells of a game lie."""
    w, h = 390, 215
    a.path(f"M{-w + 3}{-h + 15}q0-12 12-12H{w - 15}q12 0 12 12V{h - 15}q0 12-12 12H{-w + 15}q-12 0-12-12z", a.shade("#fff0b8", "#d29a45"), line=3)
    a.path(f"M{-w + 15}{-h + 23}q0-8 8-8H{w - 23}q8 0 8 8V{h - 23}q0 8-8 8H{-w + 23}q-8 0-8-8z", a.shade("#c9efd8", "#6fb8a0", "#3f8a86"), line=2.4)
    for x, y, s in ((-250, 60, 120), (240, -50, 140), (0, 20, 190), (-140, -90, 90), (180, 110, 100)):
        a.path(bank(x, y, s, s * .3), "#ffffff", edge="", opacity=.4)
    for s in (-1, 1):
        for u in (-1, 1):
            a.path(f"M{s * (w - 22)} {u * (h - 74)}q{-s * 4} {u * 46} {-s * 52} {u * 52}", edge="#fff0b8", line=4)
            a.oval(s * (w - 46), u * (h - 46), 7, fill="#e2453a", line=2)


def slot_machine(a):
    a.path("M-140 110V-62Q-140-104 0-104T140-62V110z", a.shade("#ff9a7a", "#c8302f", "#7a1a2c"), line=4)
    a.path("M-112-60Q0-92 112-60V-44H-112z", a.shade("#fff0b8", "#e2a040"), line=2.6)
    for k in range(9):
        x = -96 + k * 24
        a.oval(x, -54 - 14 * math.cos(x / 80), 5, fill="#fffbe0" if k % 2 else "#ff8a6a", line=1.5)
    a.path("M-118-30H118V46H-118z", a.shade("#ffe9a0", "#d8913a"), line=3)
    for x in (-76, 0, 76):
        a.path(f"M{x - 33}-22h66v60h-66z", a.shade("#ffffff", "#e6eef2"), line=2.4)
    a.path("M-96 62H96V92H-96z", a.shade("#4a2030", "#2a1020"), line=2.6)
    a.path("M142 10h22V-52", line=13)
    a.path("M142 10h22V-52", edge="#c9d3d6", line=8)
    a.oval(164, -62, 15, fill=a.shade("#ff9a7a", "#c8242f"), line=2.8)


def scratch_card(a):
    a.path("M-190-108q0-12 12-12H178q12 0 12 12V108q0 12-12 12H-178q-12 0-12-12z", a.shade("#e9eef2", "#a9b8c4"), line=3)
    a.path("".join(f"M{x}-118L{x - 90} 118" for x in range(-90, 280, 34)), edge="#ffffff", line=7, opacity=.4)
    for x, y in ((-120, -50), (0, -64), (120, -50), (-60, 20), (62, 20), (-130, 70), (130, 70), (0, 84)):
        ingot(a, x, y, .8)
    a.path("M-178-96q0-10 10-10H168q10 0 10 10V96q0 10-10 10H-168q-10 0-10-10z", edge="#6f8494", line=2.4)


def scratch_cover(a):
    a.path("M-222-38H222V38H-222z", a.shade("#eef3f6", "#a9b8c4"), line=3)
    a.path("".join(f"M{x}-36L{x - 30} 36" for x in range(-190, 250, 34)), edge="#ffffff", line=7, opacity=.35)
    for x in (-184, 184):
        ingot(a, x, 14, 1.1)
    a.path("M-214-30H214V30H-214z", edge="#6f8494", line=1.8)


def ingot(a, x, y, s=1):
    a.group(move=(x, y), scale=s)
    a.oval(0, -13, 12, 9, a.shade("#fff3b5", "#f0b445"), line=1.7)
    a.p(a.shade("#ffe88f", "#e09a35"), "M", -27, -18, "q", 27, 17, 54, 0, "q", -1, 19, -14, 20, "h", -26, "q", -13, -1, -14, -20, "z", line=1.7)
    a.end()


def chest(colors, is_open):
    top, low, trim = colors

    def make(a):
        wood, metal = a.shade(top, low), a.shade("#fff3b5", "#e09a35") if trim[1:3] != "c9" else a.shade("#ffffff", "#9fb0b8")
        a.oval(0, 54, 66, 9, "#20403a", edge="", opacity=.25)
        if is_open:
            a.oval(0, -16, 84, fill=a.glow("#fffbe0", "#ffd25c", clear=(1, 0)), edge="")
            rays(a, 0, -8, 46, 82, 14, "#fff0b0", 5)
            a.path("M-58-16Q-60-70-30-72H30Q60-70 58-16z", a.shade(low, "#3a2020"), line=3)
            a.path("M-58-18Q-58-64-30-66H30Q58-64 58-18", edge=trim, line=4)
            for x, y, c in ((-30, -14, "#ffe08a"), (28, -14, "#ffe08a"), (0, -22, "#ff8a7a"), (-12, -12, "#8fe0d0"), (14, -10, "#c9a6f5")):
                a.oval(x, y, 14, fill=a.shade("#fff", c), line=2.2)
        else:
            a.path("M-60 0Q-62-48-34-52H34Q62-48 60 0z", wood, line=3)
            a.path("M-36-50Q-44-30-44 0M36-50Q44-30 44 0", line=12)
            a.path("M-36-50Q-44-30-44 0M36-50Q44-30 44 0", edge=trim, line=7)
        a.path("M-60-4H60V44q0 8-8 8H-52q-8 0-8-8z", wood, line=3)
        a.path("M-44 0V48M44 0V48", line=12)
        a.path("M-44 0V48M44 0V48", edge=trim, line=7)
        a.path("M-63-10H63V4H-63z", metal, line=2.6)
        a.path("M-15-15H15V15Q0 26-15 15z", metal, line=2.8)
        a.oval(0, 0, 4.4, fill="#3a2020", edge="")
        a.path("M0 2v8", edge="#3a2020", line=4)
    return make


def mallet(metal):
    def make(a):
        a.group(38)
        a.path("M-6-10H6V74q0 6-6 6t-6-6z", a.shade("#e0a070", "#8a4b33"), line=3)
        a.path("M-44-52H44V-8H-44z", a.shade(*metal), line=3)
        for x in (-44, 44):
            a.path(f"M{x - 8}-58h16v56h-16z", a.shade("#fff8d8", metal[1]), line=2.8)
        a.path("M-28-44H28", edge="#fff", line=5, opacity=.8)
        a.oval(0, -30, 8, fill=a.shade("#ff9a7a", "#c8242f"), line=2.2)
        a.end()
    return make


def lantern(kind):
    def make(a):
        a.oval(0, 0, 70, fill=a.glow("#fff6c8", "#ffc25a", clear=(.85, 0)), edge="")
        if kind == "palace":
            a.path("M0-74v24", line=3)
            a.path("M-34-44Q0-60 34-44L26-34H-26z", a.shade("#fff0a8", "#d8913a"), line=2.6)
            a.shape([(-28, -34, True), (28, -34, True), (44, 0), (28, 34, True), (-28, 34, True), (-44, 0)], a.shade("#ff9a62", "#d8302f"), line=3)
            a.path("M-10-34Q-18 0-10 34M10-34Q18 0 10 34", edge="#ffd98a", line=2.6)
            a.path("M-26 34H26L20 44H-20z", a.shade("#fff0a8", "#d8913a"), line=2.4)
            a.path("M-12 46v22M0 46v28M12 46v22", edge="#e2453a", line=4)
        elif kind == "sky":
            a.shape([(-26, 44, True), (-40, -20), (-22, -60), (22, -60), (40, -20), (26, 44, True), (0, 50)], a.shade("#fff3c8", "#ffb04a", "#e2603a"), line=3)
            a.path("M-10-62Q-20-10-9 48M10-62Q20-10 9 48", edge="#fffbe0", line=2, opacity=.8)
            a.path("M-14-18h28M0-30v34M-12-4h24M-10 8l-6 10M10 8l6 10", edge="#b8302f", line=4)
        elif kind == "lotus":
            for k in (0, 6, 1, 5, 2, 4, 3):
                extras.feather(a, (0, 34), -90 + (k - 3) * 26, 76, 19, a.shade("#ffffff", "#ff9fc0", "#d8508c"), line=2.4)
            a.path(curve([(0, -14), (10, 4), (7, 16), (0, 18), (-7, 16), (-9, 4)]), a.shade("#fffbe0", "#ffa03c"), line=2)
            a.oval(0, 40, 62, 11, a.shade("#a9e0a0", "#3f9a72"), line=2.6)
        else:  # a rabbit
            a.path("M0-84v16", line=3)
            for s in (-1, 1):
                a.path(f"M{s * 8}-36Q{s * 2}-74 {s * 18}-76Q{s * 30}-66 {s * 22}-34z", a.shade("#ffffff", "#ffe0c8"), line=2.6)
                a.path(f"M{s * 13}-40Q{s * 10}-62 {s * 18}-66Q{s * 23}-58 {s * 19}-38z", "#ff9fb0", edge="")
            a.oval(0, 22, 40, 32, a.shade("#fffdf2", "#ffd9a8"), line=3)
            a.oval(0, -18, 32, 27, a.shade("#ffffff", "#ffe6c8"), line=3)
            for s in (-1, 1):
                a.oval(s * 12, -20, 4.4, 5.4, "#d8303a", edge="")
                a.oval(s * 20, -8, 6, 4, "#ff9a8a", edge="", opacity=.6)
            a.path("M-4-8h8l-4 4zM0-4v5M0 1q-4 4-8 1M0 1q4 4 8 1", line=2)
            a.path("M-20 22h.1M0 30h.1M20 22h.1", edge="#e2603a", line=9)
    return make


def magpie(a, x, y, s, flip=1):
    a.group(move=(x, y), scale=f"{s * flip:.2f} {s:.2f}")
    a.shape([(-12, 2), (-44, 8, True), (-42, 14, True), (-10, 10)], "#2f4a7c", line=1.8)
    a.shape([(-14, 4), (0, -8), (18, -12), (26, -6), (22, 4), (4, 14), (-10, 12)], "#26324c", line=1.8)
    a.shape([(0, 6), (14, 0), (18, 4), (4, 13)], "#ffffff", edge="")
    a.shape([(2, -2, True), (-8, -30), (-24, -40, True), (-14, -14), (-6, 2, True)], a.shade("#5f86c8", "#26324c"), line=1.8)
    a.path("M26-7l10 3l-10 3z", "#f0a03c", line=1.4)
    a.oval(20, -6, 2, fill="#fff", edge="")
    a.end()


def magpie_bridge(a):
    """It spans 620; its two ends stand on clouds."""
    for x in (-286, 286):
        a.path(bank(x, 84, 210, 60), a.shade("#ffffff", "#c9d8f0"), line=2)
    d = "M-268 46Q0-96 268 46"
    a.path(d, line=34)
    a.path(d, edge="#8f7ad8", line=28)
    a.path(d, edge="#c9b6ff", line=14)
    a.path(d, edge="#fff3c8", line=3)
    for k in range(13):
        t = k / 12
        magpie(a, -262 + 524 * t, 50 - 4 * t * (1 - t) * 71 + k % 2 * 18 - 6, 1.12, 1 if k % 3 else -1)
    glints(a, [(-200, -70, 10), (-60, -88, 7), (90, -80, 11), (210, -52, 8), (0, -60, 6)], "#fff6c8")


def magpie_night(a):
    """The sky over the bridge: lovers stand on the clouds at its two ends."""
    a.path("M-421-232H421V232H-421z", a.shade("#131d47", "#3d3f86", "#b9799f"), edge="")
    r = random.Random(7)
    for size, count in ((1.2, 90), (2, 34)):
        a.path("".join(f"M{r.uniform(-416, 416):.0f} {r.uniform(-228, 60):.0f}h.1" for _ in range(count)), edge="#fff", line=size * 2, opacity=.75)
    a.path("M-421 40Q-160-190 120-150T421-232V-120Q200-90 60-70T-421 150z", "#e6dcff", edge="", opacity=.13)
    a.oval(330, -150, 74, fill=a.glow("#fffbe0", "#fff0c0", clear=(1, 0)), edge="")
    a.oval(330, -150, 34, fill="#fffbe2", edge="")
    for x, y, w, h, o in ((-250, 226, 420, 90, .5), (120, 236, 520, 100, .5), (380, 220, 300, 90, .55), (-402, 60, 170, 54, .95), (206, -62, 210, 60, .95)):
        a.path(bank(x, y, w, h), a.shade("#ffffff", "#d9d2f4", "#c9c4ea", clear=(1, .9, 0)), edge="", opacity=o)
    glints(a, [(-300, -150, 9), (-90, -190, 11), (120, -200, 8), (240, -90, 7)], "#fff6c8")


GAMES = {
    "egg-plain": (130, 150, egg(PLAIN, ("#f0a03c", "#e2603a", "#ffd25c"))), "egg-bright": (130, 150, egg(BRIGHT, ("#ffe08a", "#8fe0d0", "#ffffff"))),
    "egg-plain-cracked": (130, 150, cracked(egg(PLAIN, ("#f0a03c", "#e2603a", "#ffd25c")))),
    "egg-bright-cracked": (130, 150, cracked(egg(BRIGHT, ("#ffe08a", "#8fe0d0", "#ffffff")))),
    "egg-plain-open": (180, 170, opened(PLAIN)), "egg-bright-open": (180, 170, opened(BRIGHT)),
    "card-back": (122, 164, card(("#ffe9a0", "#d8913a"), ("#7a5ac0", "#3f2f80"), True)), "card-front": (122, 164, card(("#ffe9a0", "#d8913a"), ("#fffbee", "#ffe6b8"), False)),
    "card-back-red": (122, 164, card(("#ffe9a0", "#d8913a"), ("#e2604a", "#8f1f34"), True)),
    "lucky-wheel": (396, 396, wheel(8)), "lucky-wheel-ten": (396, 396, wheel(10)), "wheel-pointer": (100, 182, pointer), "game-board": (786, 436, board), "slot-machine": (370, 226, slot_machine),
    "scratch-cover": (450, 84, scratch_cover), "mallet-gold": (190, 190, mallet(("#ffe88f", "#d8913a"))), "mallet-silver": (190, 190, mallet(("#f4f8fa", "#9fb0b8"))),
    "magpie-bridge": (790, 220, magpie_bridge), "magpie": (92, 76, lambda a: magpie(a, 6, 10, 1)), "magpie-night": (842, 464, magpie_night),
    **{f"die-{n}": (74, 74, die(n)) for n in range(7)},
    **{f"lantern-{kind}": (150, 176, lantern(kind)) for kind in ("palace", "sky", "lotus", "rabbit")},
    **{f"chest-{k}{'-open' if is_open else ''}": (176 if is_open else 136, 150 if is_open else 122, chest(colors, is_open))
       for k, colors in enumerate(CHESTS, 1) for is_open in (False, True)},
}
