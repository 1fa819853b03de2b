"""A player's home as it grows: its wall, spring, tree and beast garden in five levels, and the tables of a banquet in four grades."""
import math
import town
from kit import *

TILES = (("#c9a070", "#7f5a3c"), ("#6f8f98", "#33505c"), ("#5f9aa6", "#1f4250"), ("#7fb4a2", "#2a5f5c"), ("#f3cf7c", "#b5763a"))


def home_four(a):
    a.shadow(170, 15)
    a.p(a.shade(*STONE), "M", -168, 2, "l", 6, -20, "H", 162, "l", 6, 20, "z")
    a.path("M-30 2l5-20M30 2l-5-20M-28-5h56M-26-12h52", line=1.4, opacity=.6)
    for s in (-1, 1):
        a.box(s * 118, -18, 70, 60, a.shade(*WALL))
        a.window(s * 118, -34, 34, 28)
        a.roof(s * 118, -76, 54, 30, 28, ribs=4, tile=("#7fb4a2", "#2a5f5c"))
    a.box(0, -18, 168, 80, a.shade(*WALL))
    for x in (-78, -28, 28, 78):
        a.box(x, -18, 11, 80, a.shade(*RED))
    a.door(0, -18, 44, 62)
    for x in (-53, 53):
        a.window(x, -38, 28, 36)
    for y, w, low, tall in ((-96, 128, 62, 34), (-158, 96, 44, 32), (-214, 70, 20, 44)):
        a.roof(0, y, w, w * .66, tall, ribs=9, tile=("#7fb4a2", "#2a5f5c"))
        if y > -200:
            a.box(0, y - tall + 2, w * 1.02, 32, a.shade(*WALL))
            for x in (-w * .4, 0, w * .4):
                a.window(x, y - tall - 3, 20, 20)
    a.oval(0, -266, 8, fill=a.shade("#fff1b8", "#e0a84a"))
    for x in (-112, 112, -72, 72):
        a.lamp(x, -92, 8, 4)


def home_five(a):
    a.light(0, -140, 210, "#fff2b8", .7)
    for x, w in ((-150, 150), (150, 150), (0, 190)):
        a.path(bank(x, 8, w, 46), "#ffffff", line=1.8)
    a.p(a.shade("#ffffff", "#b9cdd6"), "M", -176, -6, "l", 8, -22, "H", 168, "l", 8, 22, "z")
    for s in (-1, 1):
        a.box(s * 130, -28, 58, 92, a.shade("#fff6e0", "#e6cfa0"))
        a.window(s * 130, -46, 30, 30)
        a.roof(s * 130, -118, 48, 26, 26, ribs=4, tile=TILES[4])
        a.box(s * 130, -142, 34, 30, a.shade("#fff6e0", "#e6cfa0"))
        a.roof(s * 130, -170, 36, 8, 36, ribs=3, tile=TILES[4])
        a.oval(s * 130, -214, 5, fill="#fff1b8")
    a.box(0, -28, 176, 84, a.shade("#fff6e0", "#e6cfa0"))
    for x in (-82, -30, 30, 82):
        a.box(x, -28, 12, 84, a.shade("#f08a6a", "#a83a38"))
    a.door(0, -28, 46, 66, "#b8323a")
    for x in (-56, 56):
        a.window(x, -48, 30, 38)
    for y, w, tall in ((-110, 134, 36), (-176, 102, 34), (-238, 76, 48)):
        a.roof(0, y, w, w * .64, tall, ribs=9, tile=TILES[4], gold="#fff3c8")
        if y > -230:
            a.box(0, y - tall + 2, w * 1.02, 34, a.shade("#fff6e0", "#e6cfa0"))
            for x in (-w * .42, 0, w * .42):
                a.window(x, y - tall - 4, 22, 22)
    a.oval(0, -296, 10, fill=a.shade("#ffffff", "#4fc9c0"))
    a.path(bank(-60, 12, 120, 30) + bank(70, 13, 130, 30), "#f4fbff", line=1.8)
    for x in (-108, 108, -70, 70):
        a.lamp(x, -106, 8, 4)


def wall(level):
    """Wattle, boards, plaster, stone, and stone with towers."""
    def make(a):
        a.shadow(118, 7)
        if level == 1:
            for x in range(-108, 109, 18):
                a.box(x, 0, 9, 56 + x % 4 * 2, a.shade(*WOOD), line=1.8)
            for y in (-16, -38):
                a.path(f"M-114{y}q19-8 38 0t38 0t38 0t38 0t38 0t38 0", line=7)
                a.path(f"M-114{y}q19-8 38 0t38 0t38 0t38 0t38 0t38 0", edge="#d9b078", line=3.6)
            return
        face = (WOOD, WALL, STONE, ("#fff6e0", "#d8c096"))[level - 2]
        tall = 52 + level * 6
        a.box(0, 0, 228, tall, a.shade(*face))
        if level == 2:
            a.path("".join(f"M{x} 0v{-tall}" for x in range(-92, 93, 22)), line=1.6, opacity=.6)
        if level == 4:
            a.path("".join(f"M-114{-y}H114" + "".join(f"M{x + (y // 18) % 2 * 16}{-y}v-18" for x in range(-98, 100, 32)) for y in (0, 18, 36, 54)), line=1.5, opacity=.45)
        if level != 4:
            a.box(0, 1, 232, 13, a.shade(*STONE))
        if level in (3, 5):
            for x in (-62, 62):
                a.oval(x, -tall * .56, 15, fill="#4b7c78" if level == 3 else "#b8323a")
                a.path(f"M{x - 15}{-tall * .56:.0f}h30M{x}{-tall * .56 - 15:.0f}v30M{x - 10}{-tall * .56 - 10:.0f}l20 20M{x + 10}{-tall * .56 - 10:.0f}l-20 20", edge="#ffe9b8", line=2)
        a.p(a.shade(*TILES[level - 1]), "M", -124, -tall + 2, "q", 9, -2, 13, -17, "H", 111, "q", 4, 15, 13, 17, "q", -124, 8, -248, 0, "z")
        a.path("".join(f"M{x}{-tall - 13}v14" for x in range(-100, 101, 20)), edge="#fff0c8", line=1.6, opacity=.5)
        if level > 3:
            for s in (-1, 1):
                a.box(s * 104, 2, 38, tall + 20, a.shade(*face))
                a.window(s * 104, -tall * .5, 16, 20)
                a.roof(s * 104, -tall - 16, 32, 6, 28, ribs=3, tile=TILES[level - 1])
                if level == 5:
                    a.oval(s * 104, -tall - 50, 5, fill="#fff1b8")
    return make


def spring(level):
    """A puddle among stones that becomes a steaming pool of jade with a fountain."""
    def make(a):
        w = 62 + level * 13
        a.group(move=(0, -9))
        a.shadow(w + 12, 10)
        if level == 5:
            a.light(0, -50, 130, "#fff2a8", .6)
        rim = (("#c9bdb0", "#7d716c"), ("#c9bdb0", "#7d716c"), STONE, ("#d8f5e2", "#6fb89c"), ("#fff0b8", "#d29a45"))[level - 1]
        a.oval(0, -20, w + 10, (w + 10) * .27, a.shade(*rim))
        a.oval(0, -21, w - 4, (w - 4) * .23, a.shade("#d8fbf4", "#5fb9bd"))
        a.path(f"M{-w * .5:.0f}-23q14-6 28 0M{w * .08:.0f}-14q16 6 32 0M{w * .22:.0f}-28q12-4 24 0", edge="#fff", line=2.4, opacity=.75)
        if level < 4:
            for i in range(11):
                t = i / 11 * math.tau + .2
                a.rock(w * 1.04 * math.cos(t), -16 + w * .27 * math.sin(t) + 8, 26 + i % 3 * 6, 17 + i % 2 * 5, rim, seed=i)
        for i in range(level + 1):
            x = (i - level / 2) * w * .4
            a.path(f"M{x:.0f}-38q-9-11 0-22t0-{18 + i % 2 * 8}", edge="#fff", line=5.5, opacity=.55)
        if level > 1:
            for s in (-1, 1):
                a.p(a.shade(*LEAF), "M", s * (w + 2), -8, "q", s * 16, -34, s * 4, -52, "q", -s * 14, 22, -s * 10, 50, "z", line=1.6)
        if level > 2:
            for x, y in ((-w * .45, -16), (w * .4, -22)):
                for k in range(5):
                    t = -math.pi / 2 + (k - 2) * .5
                    a.oval(x + 8 * math.cos(t), y + 7 * math.sin(t), 5, 4, "#ff9fc0", line=1.2)
        if level > 3:
            a.p(a.shade("#ffffff", "#9fc4c8"), "M", -11, -20, "l", 5, -34, "h", 12, "l", 5, 34, "z")
            a.oval(0, -56, 24, 7, a.shade("#ffffff", "#8fd8c8"))
            a.path("M0-60q-4-30-26-18q-10 8-10 32M0-60q4-30 26-18q10 8 10 32M0-60v-22", edge="#bff4f4", line=4.4)
        if level > 4:
            for s in (-1, 1):
                a.box(s * (w + 4), -2, 6, 82, a.shade(*RED), line=1.6)
                a.lamp(s * (w + 4), -84, 9, 5)
        a.end()
    return make


def tree(level):
    """The home's spirit tree, from a sapling in its bed to one full of coins."""
    def make(a):
        if level == 1:
            a.shadow(46)
            a.oval(0, -6, 44, 12, a.shade("#a5734e", "#6e4734"))
            a.path("M0-8Q2-40-2-62", line=10)
            a.path("M0-8Q2-40-2-62", edge="#a9764c", line=6)
            for x, y, s in ((-2, -62, 1), (-4, -48, -1), (0, -74, 1), (-3, -70, -1)):
                a.p(a.shade("#d6f0a0", "#68b783"), "M", x, y, "q", s * 8, -22, s * 30, -20, "q", -s * 6, 22, -s * 30, 20, "z")
            return
        grown = .5 + level * .14
        a.group(scale=f"{grown:.2f}")
        town.spirit_tree(a)
        for i in range(level * 2 - 3 if level > 2 else 0):
            t = i * 2.4
            x, y = 52 * math.cos(t) * (.5 + i % 3 * .2), -112 + 34 * math.sin(t)
            a.oval(x, y, 8, fill=a.shade("#fff3b5", "#f0a03c"), line=1.7)
            a.path(f"M{x - 2.5:.0f} {y - 2.5:.0f}h5v5h-5z", "#a8662c", edge="")
        a.end()
        if level > 3:
            a.path("M-52-4V-26H52V-4M-30-26v22M-10-26v22M10-26v22M30-26v22M-56-4H56", line=6)
            a.path("M-52-4V-26H52V-4M-30-26v22M-10-26v22M10-26v22M30-26v22M-56-4H56", edge="#ffe9c8" if level == 4 else "#f3cf7c", line=3.2)
        if level > 4:
            for x, y in ((-62, -86), (62, -92), (-30, -70), (34, -74)):
                a.lamp(x, y, 7, 6)
    return make


def garden(level):
    """Where the spirit beast lives."""
    def make(a):
        a.group(move=(0, -8))
        a.shadow(140, 14)
        if level == 5:
            a.light(-30, -70, 120, "#fff2a8", .6)
        a.oval(0, -16, 138, 26, a.shade("#c4e29a", "#6fae72") if level > 1 else a.shade("#ead9a0", "#b99a60"))
        if level > 2:
            a.oval(74, -12, 38, 9, a.shade("#d8fbf4", "#5fb9bd"))
        wood = a.shade(*(WOOD if level < 4 else STONE))
        for x in range(-120, 121, 30):
            a.box(x, -24 - (120 - abs(x)) * .08, 8, 26, wood, line=1.7)
        a.path("M-122-36Q0-48 122-36", line=7)
        a.path("M-122-36Q0-48 122-36", edge="#c99b69" if level < 4 else "#f3cf7c", line=3.6)
        if level < 3:
            a.group(move=(-20, -8), scale=".9")
            a.box(-34, -12, 74, 48, "#5c3f33")
            a.shape([(-86, -54, True), (-60, -92), (-10, -92), (18, -54, True), (-34, -47)], a.shade("#f3d48a", "#b88545"))
            a.end()
        else:
            a.box(-30, -16, 96, 48, a.shade(*WALL))
            a.box(-30, -16, 44, 40, "#4a3a44")
            a.roof(-30, -62, 70, 44, 30, ribs=6, tile=TILES[level - 1])
            if level > 3:
                a.roof(-30, -92, 44, 18, 26, ribs=4, tile=TILES[level - 1])
        for x, y, s in ((96, -14, 1), (-106, -8, .9), (46, -2, .8))[:level]:
            a.crown(x, y - 18 * s, 20 * s, 15 * s, LEAF, 6, int(x) % 7 + 1, "#ff9fc0" if level > 2 else None)
        if level == 5:
            for x in (-92, 32, 110):
                a.lamp(x, -66, 8, 5)
        a.p(wood, "M", 16, -6, "h", 44, "l", -6, 13, "h", -32, "z")
        a.path("M20-7q18-10 36 0", edge="#8fce68" if level < 4 else "#ffd25c", line=5)
        a.end()
    return make


def dish(a, x, y, kind, s=1.0):
    a.group(move=(x, y), scale=f"{s:.2f}")
    a.oval(0, 0, 22, 8, a.shade("#ffffff", "#cfe0e6"), line=1.7)
    if kind == 0:
        a.p(a.shade("#ffd9a0", "#d8843a"), "M", -15, -2, "q", 2, -16, 15, -15, "t", 15, 15, "q", -15, 6, -30, 0, "z", line=1.6)
        a.path("M-8-9q4-4 8-4", edge="#fff", line=2)
    elif kind == 1:
        a.p(a.shade("#ffb08a", "#d8503a"), "M", -17, -3, "q", 12, -13, 25, -1, "l", 10, -6, "l", -2, 10, "l", -8, -3, "q", -12, 8, -25, 0, "z", line=1.6)
        a.oval(-11, -4, 1.6, fill="#2a2433", edge="")
    elif kind == 2:
        for u, v in ((-8, -3), (8, -3), (0, -6), (0, -13)):
            a.oval(u, v, 7.4, 6.4, "#fffaf0", line=1.5)
    else:
        for u, c in ((-9, "#ff8a7a"), (0, "#ffd25c"), (9, "#8fce68")):
            a.oval(u, -6, 7, fill=c, line=1.5)
        a.oval(0, -14, 6, fill="#ff9fc0", line=1.5)
    a.end()


def laid_table(a, grade, half):
    cloth = (("#f3d9a8", "#c9975f"), ("#ff9a7a", "#c23a3a"), ("#ffd98a", "#d8913a"), ("#ffffff", "#a9d4e8"))[grade - 1]
    a.p(a.shade(*cloth), "M", 150 - half, 116, "L", 150 - half - 6, 158, "q", half + 6, 14, 2 * half + 12, 0, "L", 150 + half, 116, "z")
    a.oval(150, 116, half, 19, a.shade(cloth[0], cloth[0]))
    a.path(f"M{150 - half - 4} 148Q150 166 {150 + half + 4} 148", edge="#fff3c8", line=3)
    for i in range(grade + 2):
        x = 150 + (i - (grade + 1) / 2) * (half * 1.64 / (grade + 1.6))
        dish(a, x, 116 + (6 if i % 2 else -3), i % 4, .92)


def banquet_table(grade):
    """A table as it stands in the world."""
    def make(a):
        a.shadow(72, 9)
        a.group(move=(-150, -164))
        laid_table(a, grade, 64)
        a.end()
    return make


def banquet(grade):
    """A tea table, a round one, one with a screen and lanterns, one by the sea."""
    def make(a):
        w, h = 300, 170
        sky = (("#fff0d8", "#f3cfa0"), ("#ffe0c8", "#e8a07a"), ("#7a3a52", "#c8584a"), ("#7fd0e8", "#ffe9c0"))[grade - 1]
        a.p(a.shade(*sky), "M", 0, 0, "H", w, "V", h, "H", 0, "z", edge="")
        if grade == 1:
            a.path("M24 0V70H92V0M58 0v70M24 36h68", edge="#c99b69", line=4)
            a.crown(244, 52, 34, 26, LEAF, 7, 2, "#ff9fc0")
        elif grade == 2:
            for x in (60, 150, 240):
                a.path(f"M{x - 34} 8h68v52h-68z", "#fffaf0", edge="#a84538", line=4)
                a.path(f"M{x - 18} 46q8-22 22-26M{x - 6} 30l14-2", edge="#6a4b3e", line=2.4)
        elif grade == 3:
            a.light(150, 40, 150, "#ffd98a", .9)
            a.path("M0 18Q75 48 150 20T300 18", line=2)
            for x, y in ((38, 29), (84, 33), (150, 20), (216, 12), (262, 14)):
                a.lamp(x, y, 12, 4)
        else:
            a.oval(244, 38, 20, fill="#fff8d8", edge="")
            a.p(a.shade("#5fc4d8", "#2f86b0"), "M", 0, 62, "H", w, "V", 110, "H", 0, "z", edge="")
            a.path("M20 74q12-6 24 0t24 0M120 82q12-6 24 0t24 0M220 72q12-6 24 0t24 0", edge="#eafffb", line=2.6)
            a.p("#fff3d8", "M", 96, 64, "q", 26, 20, 56, 0, "z", line=1.6)
            a.p("#ff8a6a", "M", 122, 60, "V", 22, "q", 26, 14, 24, 38, "z", line=1.6)
        a.p(a.shade(*((("#c9d8a0", "#8fae72"), ("#c98a63", "#8f5238"), ("#8a3a3c", "#4f1f30"), ("#ffe9b8", "#e0b878"))[grade - 1])), "M", 0, 104, "Q", 150, 94, 300, 104, "V", h, "H", 0, "z", edge="")
        half = 66 + grade * 14
        laid_table(a, grade, half)
        for s in (-1, 1)[:1 if grade == 1 else 2]:
            a.group(move=(150 + s * (half + 22), 156))
            a.p(a.shade("#d98a6a", "#7e4636"), "M", -7, -34, "h", 14, "v", 8, "q", 14, 6, 10, 26, "q", -17, 6, -34, 0, "q", -4, -20, 10, -26, "z")
            a.path("M-9-32h18", edge="#ffe08a", line=4)
            a.end()
    return make


def all_homes():
    for name, (w, h, make) in {"home-4": (370, 290, home_four), "home-5": (400, 320, home_five)}.items():
        yield "place", name, (w, h), make
    for level in range(1, 6):
        yield "place", f"home-wall-{level}", (270, 124 if level < 4 else 156), wall(level)
        yield "place", f"home-spring-{level}", (290, 170), spring(level)
        yield "place", f"home-tree-{level}", (270, 268) if level > 1 else (130, 120), tree(level)
        yield "place", f"home-garden-{level}", (300, 160), garden(level)
    for grade in range(1, 5):
        yield "art", f"banquet-{grade}", None, banquet(grade)
        yield "place", f"banquet-table-{grade}", (160, 86), banquet_table(grade)
