"""Signs of what a player has reached: realms, affinity, soul, flower, rings, runes, achievements, places; and small things that fall over the screen."""
import math
from kit import *
import people
from draw import Art
from rides import cloud, tufts
from treasures import glints, rays
from extras import feather, star
from suits import all_suits

METALS = {"bronze": ("#f3c79a", "#a8623a"), "silver": ("#ffffff", "#9fb4c0"), "gold": ("#fff3b5", "#d8912f"), "jade": ("#e6fff4", "#3fa68f"), "purple": ("#e8d6ff", "#7a4fc4"),
          "red": ("#ffb09a", "#b8242f"), "sky": ("#e6f8ff", "#4f9ad0")}


def disc(a, r, metal, teeth=0, tooth=0):
    top, low = METALS[metal]
    if teeth:
        pts = []
        for k in range(teeth * 2):
            t = math.radians(180 * k / teeth - 90)
            q = r + (tooth if k % 2 == 0 else 0)
            pts.append((q * math.cos(t), q * math.sin(t)))
        a.path("M" + "L".join(join(q) for q in pts) + "z", a.shade(top, low), line=3)
    else:
        a.oval(0, 0, r, fill=a.shade(top, low), line=3)
    a.oval(0, 0, r * .8, fill=a.shade(low, top), line=1.6)
    a.oval(0, 0, r * .72, fill=a.shade(top, low), line=1.8)


def realm(n):
    """From a plain stone to a sun with wings."""
    metal = ("bronze", "bronze", "silver", "jade", "sky", "purple", "gold", "gold", "red")[n - 1]

    def make(a):
        if n > 5:
            a.oval(0, 0, 84, fill=a.glow("#fff", METALS[metal][0], clear=(.9, 0)), edge="")
            rays(a, 0, 0, 60, 72 + n, 12 + n, "#ffe9a0", 3.4)
        if n > 3:
            for s in (-1, 1):
                for k in range(min(6, n - 1)):
                    feather(a, (20, 20), 30 - k * 18, 58 + 4 * n - abs(k - 2) * 5, 9, a.shade("#ffffff", METALS[metal][1]), s, line=2)
        if n > 7:
            tufts(a, [(x, -40, 26 - abs(x) * .3, 13, -90 + x) for x in (-22, 22, -11, 11, 0)], "#f0612f", "#ffe27a", line=1.8)
        disc(a, 46, metal, 0 if n < 3 else 8 + n, 7)
        if n < 3:
            a.path("M-22 16L-8-14L2 2L10-10L24 16z", "#fff8e6", line=2.4)
            if n > 1:
                a.oval(12, -18, 5, fill="#ffd25c", line=1.8)
        elif n < 5:
            cloud(a, 0, 14, 50, 30, "#ffffff", line=2.4)
            a.path("M-8 6q0-9 8-8q7 1 5 7", edge=METALS[metal][1], line=3)
        elif n < 7:
            for k in (0, 4, 1, 3, 2):
                feather(a, (0, 18), -90 + (k - 2) * 34, 36, 9, a.shade("#ffffff", "#ff9fc0"), line=2)
        else:
            a.oval(0, 0, 18, fill=a.shade("#fffbe0", "#ff9a3a"), line=2.4)
            rays(a, 0, 0, 23, 29, 12, "#fffbe0", 4)
        for k in range(min(n, 5)):
            a.oval((k - (min(n, 5) - 1) / 2) * 13, 50, 5.6, fill="#ffe08a", line=1.8)
    return make


def affinity(n):
    """A crane's medal; the ribbon and the stars tell the step."""
    metal = ("bronze", "silver", "jade", "sky", "purple", "gold", "red")[n - 1]

    def make(a):
        for s in (-1, 1):
            a.path(f"M{s * 8} 26L{s * 26} 64L{s * 12} 58L{s * 2} 68L{-s * 4} 28z", a.shade(*METALS["red" if n < 7 else "gold"]), line=2.4)
        disc(a, 42, metal, 16, 5)
        a.path("M-26 10Q-12 8-4-2Q-16-14-24-24Q0-22 8-4Q14-10 12-18Q16-26 23-20L30-18L22-15Q24-2 12 8Q0 18-26 10z", "#ffffff", line=2.2)
        a.path("M13-20q4-6 9-2", edge="#e2453a", line=3.4)
        for k in range(n):
            t = math.radians(-90 + (k - (n - 1) / 2) * 20)
            a.group(move=(54 * math.cos(t), 54 * math.sin(t) + 2))
            a.path(star(7, 3, 5, -90), "#ffe27a", line=1.5)
            a.end()
    return make


def soul(a):
    a.oval(0, 0, 108, 140, a.glow("#ffffff", "#8fe8ff", clear=(.9, 0)), edge="")
    a.shape([(0, -134, True), (40, -70), (66, -10), (56, 62), (26, 96), (38, 124, True), (0, 108), (-30, 128, True), (-26, 96), (-56, 62), (-66, -10), (-30, -62)],
            a.shade("#f4ffff", "#8fdcf5", "#4f7fd8", clear=(.95, .9, .8)), line=3)
    a.shape([(0, -74, True), (24, -30), (36, 16), (20, 58), (0, 68), (-20, 58), (-36, 16), (-20, -30)], "#ffffff", edge="", opacity=.7)
    for s in (-1, 1):
        a.oval(s * 17, 2, 7, 11, "#2a3f70", edge="")
        a.oval(s * 17 + 2, -3, 2.8, fill="#fff", edge="")
        a.oval(s * 30, 20, 8, 5, "#ff9fc0", edge="", opacity=.6)
    a.path("M-7 24q7 7 14 0", edge="#2a3f70", line=3.4)
    for x, y, r in ((-72, -60, 11), (76, -36, 13), (62, 92, 9), (-78, 46, 8), (36, -112, 8)):
        a.oval(x, y, r * .5, fill="#d8f8ff", line=1.6)
    glints(a, [(-46, -104, 13), (84, 34, 11)], "#fff")


def love_flower(n):
    """From the bud in its pot to full bloom."""
    def make(a):
        if n > 3:
            a.oval(0, -60, 120, fill=a.glow("#fff", "#ffb0d0", clear=(.9, 0)), edge="")
        a.path("M0 70Q-4 20 0-20", line=12)
        a.path("M0 70Q-4 20 0-20", edge="#6fbf6a", line=7.6)
        for y, s in ((44, 1), (26, -1), (8, 1))[:1 + n // 2]:
            a.p(a.shade("#d6f5a0", "#4fa868"), "M", 0, y, "q", s * 12, -34, s * 54, -30, "q", -s * 8, 34, -s * 54, 30, "z", line=2.4)
        if n == 1:
            a.shape([(0, -66), (17, -42), (13, -18), (-13, -18), (-17, -42)], a.shade("#ffd0e0", "#f0709c"), line=2.6)
            a.path("M-14-16Q-20-40-4-48Q-4-28 0-16zM14-16Q20-40 4-48Q4-28 0-16z", "#6fbf6a", line=2)
        else:
            rings = ((5, 40, 15),) if n == 2 else ((7, 56, 17), (5, 36, 14)) if n == 3 else ((9, 70, 18), (7, 50, 16), (5, 30, 12)) if n == 4 else \
                ((12, 84, 19), (10, 64, 17), (8, 46, 15), (5, 28, 11))
            for k, (count, length, width) in enumerate(rings):
                for j in range(count):
                    full = n > 3
                    angle = (j * 360 / count + k * 15) if full else -90 + (j - (count - 1) / 2) * (150 / (count - 1))
                    feather(a, (0, -52 if full else -16), angle, length, width, a.shade("#ffffff", ("#ff8fb4", "#ffa6c4", "#ffc0d4", "#ffe0ea")[k]), line=2.2)
            if n > 3:
                a.oval(0, -52, 13, fill=a.shade("#fffbe0", "#ffc23a"), line=2.4)
        a.path("M-44 68H44L34 112H-34z", a.shade("#ffe9c8", "#d88a5a"), line=3)
        a.path("M-50 62H50V76H-50z", a.shade("#fff6e0", "#e8a878"), line=2.6)
        a.path("M0 90q-9-9-14-3t14 18q19-12 14-18t-14 3z", "#e2453a", line=1.8)
        if n == 5:
            glints(a, [(-84, -104, 13), (86, -88, 15), (74, -8, 10), (-82, -14, 9)], "#fff")
    return make


def ring(n):
    """Two rings that belong together; the stone grows."""
    metal = ("silver", "jade", "gold", "purple", "red")[n - 1]

    def make(a):
        a.oval(0, 0, 82, fill=a.glow("#fff", METALS[metal][0], clear=(.8, 0)), edge="")
        if n > 2:
            rays(a, 0, 0, 70, 78, 14 + n, "#ffe9a0", 3)
        for x, y, r in ((26, 18, 34), (-18, 14, 40)):
            a.oval(x, y, r, line=15)
            a.oval(x, y, r, edge=METALS["gold" if n != 1 else "silver"][1], line=10)
            a.oval(x, y, r, edge=METALS["gold" if n != 1 else "silver"][0], line=4)
        for x, y, s in ((-18, -32, .8 + n * .12), (26, -22, .5 + n * .08)):
            a.group(move=(x, y), scale=f"{s:.2f}")
            a.path("M-13-13H13L23-2L0 20L-23-2z", a.shade(*METALS[metal]), line=2.8)
            a.path("M-22-2H22M-13-13L-7-2L0 18L7-2L13-13M-7-2L0-13L7-2", edge="#fff", line=1.8, opacity=.85)
            a.end()
        if n > 3:
            for s in (-1, 1):
                for k in range(4):
                    feather(a, (30, -18), -10 - k * 20, 40 - k * 4, 7, a.shade("#ffffff", METALS[metal][0]), s, line=1.8)
        glints(a, [(-54, -46, 11), (56, -40, 9), (44, 54, 8)][:1 + n // 2])
    return make


def rune_disc(a):
    """Eight slots lie on it, 172 from its middle."""
    a.oval(0, 0, 226, fill=a.shade("#5f7fa8", "#26324f"), line=4)
    a.oval(0, 0, 214, edge="#ecd091", line=4)
    a.oval(0, 0, 128, fill=a.shade("#3f5f8c", "#1c2540"), edge="#ecd091", line=3)
    for k in range(8):
        t = math.radians(k * 45 - 90)
        x, y = 172 * math.cos(t), 172 * math.sin(t)
        a.oval(x, y, 41, fill=a.shade("#2b3a5c", "#16203a"), edge="#8fe8e0", line=3)
        u = math.radians(k * 45 - 67.5)
        a.group(k * 45 + 22.5, move=(172 * math.cos(u), 172 * math.sin(u)))
        a.path(("M-8-14V14M-8-14L8-4L-8 4", "M0-15V15M0-8L10-15M0 0L10-7", "M-9-14L9 14M9-14L-9 14", "M-9 14V-14L9 14V-14", "M0-15L10 0L0 15L-10 0z", "M-8 15V-15M8-15V15M-8 0H8",
                "M0 15V-15M-10-5L0-15L10-5", "M-9-14H9L-9 14H9")[k], edge="#7ff0e0", line=4)
        a.end()
    a.oval(0, 0, 112, fill=a.glow("#8ff0ff", "#4f86d8", clear=(.7, 0)), edge="")
    for k in range(4):
        a.group(k * 90 + 45)
        a.shape([(0, -24, True), (-17, -62), (0, -106, True), (17, -62)], a.shade("#c9fbff", "#4f9ad8", clear=(.9, .8)), line=2.4)
        a.end()
    a.oval(0, 0, 32, fill=a.shade("#ffffff", "#5fd8e0"), line=3)
    a.path("M0-18V18M0-12L12-18M0-12L-12-18M0 4L12 12M0 4L-12 12", edge="#26507c", line=4.4)


def rune_box(n):
    metal = ("bronze", "silver", "jade", "purple", "gold")[n - 1]

    def make(a):
        a.oval(0, 58, 62, 9, "#20403a", edge="", opacity=.25)
        if n > 2:
            a.oval(0, -4, 84, fill=a.glow("#fff", METALS[metal][0], clear=(.85, 0)), edge="")
        a.path("M-50-16H50L44 54H-44z", a.shade(*METALS[metal]), line=3)
        a.path("M-58-34L-46-52H46L58-34V-16H-58z", a.shade(*METALS[metal]), line=3)
        a.path("M-58-34H58", line=2)
        a.path("M-36-4H36L32 42H-32z", a.shade("#26324f", "#3f5f8c"), line=2.2)
        a.path("M0 0V36M0 8L14 0M0 8L-14 0M0 24L12 32M0 24L-12 32", edge="#7ff0e0", line=4.6)
        for k in range(n):
            a.oval((k - (n - 1) / 2) * 17, -25, 5, fill="#ffe27a" if n < 5 else "#ff7a5a", line=1.8)
    return make


def achievement(n):
    metal = ("bronze", "silver", "gold", "jade", "purple")[n - 1]

    def make(a):
        if n > 2:
            rays(a, 0, 0, 62, 72, 10 + n * 3, "#ffe9a0", 3)
        for s in (-1, 1):
            for k in range(6):  # a wreath
                t = math.radians(100 - k * 32)
                x, y = 52 * math.cos(t), 4 + 52 * math.sin(t)
                a.group(math.degrees(t) - 70, move=(x, y)) if s > 0 else a.group(110 - math.degrees(t) + 140, move=(-x, y))
                a.shape([(0, 0, True), (9, -7), (22, 0, True), (9, 7)], a.shade("#e6ffd0", "#5fae6a") if n < 3 else a.shade("#fff3b5", "#d8912f"), line=1.8)
                a.end()
        a.path("M0-46L36-28V8Q34 34 0 50Q-34 34-36 8V-28z", a.shade(*METALS[metal]), line=3)
        a.path("M0-34L26-22V8Q24 26 0 38Q-24 26-26 8V-22z", a.shade(METALS[metal][1], METALS[metal][0]), line=2)
        a.group(move=(0, 2))
        a.path(star(20, 9, 5, -90), "#fffbe0", line=2.2)
        a.end()
    return make


def place(n):
    """Of the first three in a ranking."""
    metal = ("gold", "silver", "bronze")[n - 1]

    def make(a):
        for s in (-1, 1):
            a.path(f"M{s * 6} 14L{s * 30} 46L{s * 14} 43L{s * 8} 56L{-s * 6} 20z", a.shade(*METALS[("red", "sky", "jade")[n - 1]]), line=2.4)
            for k in range(3 if n == 1 else 2):
                feather(a, (22, 2), 12 - k * 24, 34, 8, a.shade("#ffffff", METALS[metal][1]), s, line=1.8)
        disc(a, 32, metal)
        if n == 1:
            a.path("M-20-26L-24-50L-10-40L0-56L10-40L24-50L20-26z", a.shade("#fff3b5", "#e09a35"), line=2.6)
            a.oval(0, -36, 4.6, fill="#e2453a", line=1.6)
        d = ("M-5-9L2-14V14M-6 14H9", "M-9-6q0-9 9-9t9 8q0 7-18 21h19", "M-9-12q16-6 17 4q0 8-11 8q13 0 12 9q-2 9-20 4")[n - 1]
        a.path(d, line=11)
        a.path(d, edge="#fffbe0", line=5.6)
    return make


def petal(color):
    def make(a):
        a.shape([(0, 22, True), (-15, 4), (-10, -17), (0, -12, True), (10, -17), (15, 4)], a.shade("#ffffff", color), line=2)
        a.path("M0 16Q-1 2 0-8", edge="#fff", line=2, opacity=.8)
    return make


def coin(a):
    a.oval(0, 0, 26, fill=a.shade("#fff3b5", "#e09a35"), line=3)
    a.oval(0, 0, 19, edge="#fff8d8", line=2)
    a.path("M-8-8H8V8H-8z", "#8a5a20", line=2)


def person_of(suit, pose, scale):
    """Somebody in fine clothes, as large as a screen shows him."""
    def make(a):
        wear = dict(all_suits())[suit]
        held = people.Art
        people.Art = Art
        drawn = people.person(wear, dict(people.FRONT["stand"][0], sword=False, **pose))
        people.Art = held
        a.defs, a.known = list(drawn.defs), dict(drawn.known)
        a.group(move=(0, a.height / 2 - 8), scale=scale)
        a.body += drawn.body
        a.end()
    return make


def guide(a):
    """She shows newcomers around: a hand points to the right."""
    person_of("woman-cloud", dict(hand=(-24, -62), other=(48, -98), elbow2=1), "2.5")(a)


def blessing(kind):
    """A great picture for a card."""
    def make(a):
        w, h = 195, 240
        sky = ("#fff0c0", "#f5c25a", "#c9803a") if kind == "coins" else ("#d8f4ff", "#7fb8f0", "#4a68b8")
        a.path(f"M{-w}{-h}H{w}V{h}H{-w}z", a.shade(*sky), edge="")
        rays(a, 0, -20, 60, 300, 22, "#fffbe0", 12, opacity=.35)
        a.oval(0, -20, 150, fill=a.glow("#fffbe0", "#fff0b0", clear=(1, 0)), edge="")
        if kind == "coins":
            a.path("M-78 40Q-104-44-40-66H40Q104-44 78 40Q60 70 0 70T-78 40z", a.shade("#ff9a7a", "#b8242f"), line=4)
            a.path("M-44-64Q0-48 44-64Q60-96 30-102Q0-88-30-102Q-60-96-44-64z", a.shade("#ff9a7a", "#c8302f"), line=3.4)
            a.path("M-44-62Q0-46 44-62", edge="#ffe08a", line=9)
            a.group(move=(0, 4), scale="1.6")
            coin(a)
            a.end()
            spots = ((-96, 92, 1), (-40, 104, 1.1), (28, 100, 1), (90, 88, 1.1), (-120, -60, .7), (118, -80, .8), (98, 6, .6))
            for x, y, s in spots:
                a.group(x, move=(x, y), scale=f"{s}")
                coin(a)
                a.end()
        else:
            for k in range(9):
                feather(a, (0, 78), -90 + (k - 4) * 20, 116, 26, a.shade("#ffffff", "#a9d4ff", "#6f86e0"), line=3)
            a.group(move=(0, -24))
            a.path(star(62, 27, 5, -90), a.shade("#fffbe0", "#8fe08a"), line=4)
            a.path("M0-26L24 2H10V24H-10V2H-24z", "#ffffff", line=3)
            a.end()
            cloud(a, -80, 112, 190, 52, "#ffffff", line=2.6)
            cloud(a, 86, 118, 200, 56, "#f0f8ff", line=2.6)
            glints(a, [(-110, -90, 17), (116, -110, 20), (120, 10, 12), (-126, 20, 11)])
    return make


def city(n):
    """A territory's city, seen from afar."""
    def make(a):
        a.group(move=(0, 12))
        stone = a.shade(*(("#f0d9a8", "#b58a58"), ("#e9eef0", "#8fa3ac"), ("#fff3c8", "#d8a04a"))[n - 1])
        a.oval(0, 34, 62, 11, "#20403a", edge="", opacity=.3)
        a.path("M-54 34V4H-44V10H-34V4H-24V10H-14V4H14V10H24V4H34V10H44V4H54V34z", stone, line=2.4)
        a.path("M-10 34V20Q0 8 10 20V34z", "#4a3038", line=2)
        for k in range(n):
            a.roof(0, 4 - k * 22, 36 - k * 7, 20 - k * 5, 16, ribs=3, tile=(TILE, ("#d9705a", "#8a332e"), ("#f3cf7c", "#b5763a"))[n - 1])
            if k < n - 1:
                a.box(0, -12 - k * 22, 34 - k * 8, 10, "#fdf6e4", line=1.7)
        if n > 1:
            for s in (-1, 1):
                a.box(s * 46, 34, 20, 48, stone, line=2.2)
                a.roof(s * 46, -12, 16, 4, 15, ribs=2, tile=(TILE, ("#d9705a", "#8a332e"), ("#f3cf7c", "#b5763a"))[n - 1])
        a.end()
    return make


def ground_plate(a):
    """Grass on which a home's beast stands."""
    a.path("M-226 0Q-226-66 0-66T226 0Q226 34 150 52Q90 72 0 72T-150 52Q-226 34-226 0z", a.shade("#b58a5a", "#6e4734"), line=3)
    a.oval(0, -4, 226, 62, a.shade("#d6f0a0", "#7fbf72"), line=3)
    a.oval(0, -6, 150, 38, "#e6f7b8", edge="", opacity=.6)
    for x, y in ((-170, 2), (-120, 32), (140, 30), (178, -4), (60, 44), (-60, -46), (96, -40)):
        a.path(f"M{x - 7} {y}l3-13l4 9l5-13l2 17", edge="#4f9066", line=3)
    for x, y, c in ((-196, -14, "#ff9fc0"), (-88, 40, "#ffe27a"), (112, 42, "#ff9fc0"), (190, 16, "#ffffff"), (-140, -34, "#ffffff")):
        for k in range(5):
            t = math.radians(k * 72)
            a.oval(x + 5 * math.cos(t), y + 4 * math.sin(t), 3.6, fill=c, line=1)


def lotus_pedestal(a):
    """For a child."""
    for y, count, length, color in ((2, 13, 74, "#ff9fc0"), (8, 11, 62, "#ffc4d8")):
        for k in sorted(range(count), key=lambda k: abs(k - (count - 1) / 2), reverse=True):
            t = (k - (count - 1) / 2) / ((count - 1) / 2)
            feather(a, (t * 92, y - 8), 90 - t * 62, length * .62, 15, a.shade("#ffffff", color), line=2)
    a.oval(0, -10, 128, 34, a.shade("#c9f5c0", "#5fb88a"), line=3)
    a.oval(0, -13, 104, 25, "#e6ffd8", edge="", opacity=.6)
    for k in range(9):
        t = math.radians(k * 40)
        a.oval(84 * math.cos(t), -11 + 19 * math.sin(t), 5, 3, "#f5c25a", line=1.4)


def raw_stone(top, low, edge):
    def make(a):
        a.path("M-46 26L-54-8L-30-42L8-50L44-30L54 6L36 36L-8 48z", a.shade(top, low), line=3)
        a.path("M-54-8L-18-14L8-50M-18-14L-8 48M-18-14L20-4L54 6M20-4L36 36", edge=edge, line=2, opacity=.7)
        for x, y, c in ((-30, 16, "#7fe0c0"), (10, -26, "#ffd25c"), (26, 14, "#7fc4ff")):
            a.path(f"M{x - 10} {y}l10-12l11 10l-4 13l-12 2z", a.shade("#fff", c), line=2)
    return make


SIGNS = {
    **{f"realm-{n}": (226, 156, realm(n)) for n in range(1, 10)}, **{f"affinity-{n}": (128, 140, affinity(n)) for n in range(1, 8)},
    "soul": (220, 286, soul), **{f"love-flower-{n}": (250, 310, love_flower(n)) for n in range(1, 6)}, **{f"love-ring-{n}": (168, 168, ring(n)) for n in range(1, 6)},
    "rune-disc": (460, 460, rune_disc), **{f"rune-box-{n}": (170, 150, rune_box(n)) for n in range(1, 6)},
    **{f"achievement-{n}": (150, 150, achievement(n)) for n in range(1, 6)}, **{f"place-{n}": (124, 124, place(n)) for n in range(1, 4)},
    "petal-pink": (36, 48, petal("#ff8fb4")), "petal-red": (36, 48, petal("#e2453a")), "petal-gold": (36, 48, petal("#f5b03a")), "coin": (60, 60, coin),
    "guide": (270, 430, guide), "blessing-coins": (390, 480, blessing("coins")), "blessing-experience": (390, 480, blessing("experience")),
    **{f"escort-{n}": (200, 330, person_of(f"woman-{suit}", dict(hand=(-25, -64), other=(27, -78)), "1.95")) for n, suit in enumerate(("bamboo", "cloud", "star", "armour"), 1)},
    **{f"city-{n}": (134, 126, city(n)) for n in range(1, 4)}, "ground-plate": (460, 158, ground_plate), "raw-stone": (120, 110, raw_stone("#e8c08a", "#8a5a34", "#5f3a24")),
    "raw-stone-silver": (120, 110, raw_stone("#f2f7fa", "#8498a6", "#566875")), "raw-stone-gold": (120, 110, raw_stone("#fff0a8", "#d0892c", "#94601c")), "pedestal-lotus": (300, 104, lotus_pedestal),
}
