"""Who and what moves on screens of festivals, of the home and of the tutorial."""
import math
from draw import Art
from extras import feather, star
from rides import CLOUD, FIRE, lion
from treasures import glints, rays
import beasts
import people
import suits


def turtle(art, i):
    """All of gold, with a coin on its shell."""
    b = 0 if i == 1 else 3
    gold = art.shade("#fff6c8", "#f5c24a", "#c9802c")
    art.oval(0, -60, 110, 66, art.glow("#fffbe0", "#ffd98a", clear=(.9, 0)), edge="")
    for x, dx in ((-54, 6), (46, -6)):
        art.limb([(x, -28), (x + dx, -12), (x + dx + 6, -5)], [26, 24, 22], "#b5742a", tip=False)
    art.shape([(58, -50, True), (78, -74 - b), (92, -90 - b), (114, -92 - b), (126, -78 - b), (120, -62 - b), (98, -56), (74, -26, True)], gold)
    art.oval(112, -78 - b, 4.6, 5.6, "#2a2433", edge="")
    art.oval(113.6, -80 - b, 1.8, fill="#fff", edge="")
    art.path(f"M108{-66 - b}q7 4 13-2", line=2.2)
    art.path(f"M96{-92 - b}q2-16 14-18M106{-93 - b}q4-11 14-10", edge="#d8913a", line=3)
    art.limb([(-66, -28), (-88, -22), (-104, -30)], [16, 11, 4], gold)
    art.shape([(-82, -26, True), (-74, -78 - b), (-36, -112 - b), (18, -112 - b), (60, -78 - b), (74, -26, True), (0, -14)], art.shade("#ffe88f", "#e09a35", "#a8602a"), line=2.4)
    art.path(f"M-24{-98 - b}H12L32{-70 - b}L12{-44 - b}H-24L-44{-70 - b}zM-24{-98 - b}l-9-11M12{-98 - b}l10-10M32{-70 - b}l32-4M12{-44 - b}l10 26M-24{-44 - b}l-12 25M-44{-70 - b}l-32-2", edge="#fff3b5", line=3)
    art.oval(-6, -71 - b, 19, fill=art.shade("#fffbe0", "#f0a03c"), line=2.2)
    art.path(f"M-12{-77 - b}h12v12h-12z", "#8a5a20", line=1.6)
    art.path("M-82-26Q0-8 74-26", line=12)
    art.path("M-82-26Q0-8 74-26", edge="#fff0a8", line=7.4)
    for x in (-44, 50):
        art.limb([(x, -26), (x + 2, -12), (x + 7, -4)], [30, 28, 26], gold, tip=False)
    glints(art, [(-96, -96, 12), (62, -124, 11), (-30, -134, 9)], "#fffbe0")


def rabbit(fur, bib, mallet):
    """It pounds in its mortar."""
    def draw(art, i):
        up = i == 1
        art.oval(30, -8, 26, 7, "#20403a", edge="", opacity=.2)
        art.shape([(-40, -4, True), (-42, -34), (-24, -52), (0, -48), (8, -26), (2, -4, True)], art.shade(*fur))
        art.oval(-44, -18, 9, fill="#ffffff", line=1.8)
        art.oval(-8, -4, 15, 7, art.shade(*fur), line=1.8)
        art.shape([(-28, -46, True), (2, -44, True), (2, -28), (-14, -18), (-28, -28)], bib, line=1.7)
        for x, lean in ((-22, -10), (-8, 4)):
            art.shape([(x - 6, -76, True), (x - 8 + lean, -102), (x + lean, -116), (x + 8 + lean, -100), (x + 7, -76, True)], art.shade(*fur))
            art.path(f"M{x}-80Q{x - 1 + lean}-94 {x + lean}-106", edge="#ff9fb0", line=4)
        art.shape([(-36, -66), (-28, -84), (-10, -88), (8, -80), (14, -64), (4, -50), (-16, -46), (-32, -52)], art.shade(*fur))
        art.oval(0, -68, 3.6, 4.4, "#c8303a", edge="")
        art.oval(1.2, -69.6, 1.4, fill="#fff", edge="")
        art.oval(-6, -58, 4.4, 3, "#ff9a8a", edge="", opacity=.6)
        art.path("M11-62h4l-2 3zM12-59q-3 4-7 2", line=1.6)
        art.path("M18-30H54L48-2H24z", art.shade("#f0d0a0", "#9a6238"), line=2)
        art.oval(36, -30, 18, 5, "#ffe9c8", line=1.8)
        y = -78 if up else -52
        art.path(f"M30{y}L38{y + 38}", line=8)
        art.path(f"M30{y}L38{y + 38}", edge="#c98f55", line=4.4)
        art.path(f"M28{y + 28}h20v14h-20z", mallet, line=1.9)
        art.limb([(-6, -40), (12, -36), (31, y + 12)], [11, 10, 9], art.shade(*fur))
        if not up:
            glints(art, [(20, -46, 7), (58, -42, 8)], "#ffe27a")
    return draw


# The beast of a home: a cub that grows a mane, a horn, wings and fire.
CUB = dict(fur=("#ffffff", "#f3e3cf", "#d2b391"), far="#b5906c", mane="#e8c8a0", core="#fff6e6")
FORMS = (("1.1", CUB), ("1.4", dict(CUB, mane="#f0a04b", core="#ffe9a8", sign="#d8433f")),
         ("1.7", dict(CUB, fur=("#ffffff", "#d8ecf7", "#93b8d8"), far="#6f93b8", mane="#5f9fd8", core="#e6f7ff", horn="#ffe08a", steps=CLOUD, sign="#63d6c6")),
         ("1.95", dict(CUB, fur=("#ffffff", "#e6dcf7", "#ab98d8"), far="#8070b5", mane="#8a6fd8", core="#f0e6ff", horn="#ffe08a", steps=CLOUD, sign="#ff8a7a",
                       wings=(("#ffffff", "#c4b0f5", "#7a62c8"), ("#ffffff", "#ffe0a0")))),
         ("2.2", dict(CUB, fur=("#fffbe0", "#ffd25c", "#d88a2c"), far="#b5642a", mane="#e2453a", core="#ffe27a", horn="#ffffff", steps=FIRE, sign="#63d6c6",
                      wings=(("#fff3b5", "#ff9a4a", "#c8302f"), ("#ffffff", "#ffd98a")))))


def spirit_beast(scale, coat):
    def draw(art, i):
        art.line = 2.2 / (float(scale) * .8)
        art.group(move=(0, 0), scale=scale)
        lion(art, dict(beasts.POSES[f"stand-{i}"]), coat)
        art.end()
    return draw


def escort_cart(n):
    """Drawn by an ox; the finer, the higher its load."""
    cloth = (("#c9e8a8", "#5f9f5c"), ("#a9d8f5", "#3f7fb8"), ("#dcc0ff", "#7a4fc0"), ("#fff0a0", "#e09a35"))[n - 1]

    def draw(art, i):
        b = 0 if i == 1 else 1.5
        art.oval(10, -4, 130, 9, "#20403a", edge="", opacity=.2)
        hide = art.shade("#d9a983", "#9a6548")
        for x, dx in ((64, 7 if i == 1 else -5), (104, -6 if i == 1 else 6)):
            art.limb([(x, -40), (x + dx * .4, -20), (x + dx, -4)], [15, 11, 10], "#7f5240", tip=False)
        art.shape([(48, -40), (52, -62), (76, -70), (104, -68), (120, -78), (134, -72), (142, -56), (134, -46), (120, -44), (112, -32), (80, -28), (56, -30)], hide)
        art.path("M118-76q-4-14 6-20M128-76q4-12 14-13", line=6)
        art.path("M118-76q-4-14 6-20M128-76q4-12 14-13", edge="#fff3d8", line=3)
        art.oval(129, -62, 2.4, fill="#2a2433", edge="")
        for x, dx in ((74, -7 if i == 1 else 6), (112, 7 if i == 1 else -5)):
            art.limb([(x, -38), (x + dx * .4, -20), (x + dx, -4)], [16, 12, 11], hide, tip=False)
        art.path("M-70-34H92", line=9)
        art.path("M-70-34H92", edge="#c98f55", line=5)
        art.path(f"M-104{-66 - b}H26L20{-32 - b}H-96z", art.shade("#e0b27a", "#8a5230"))
        art.path(f"M-100{-50 - b}H23", line=1.6, opacity=.6)
        for k in range(n + 1):
            x, y = (-76, -42, -8, -60, -24)[k], (-66, -66, -66, -92, -92)[k] - b
            art.path(f"M{x - 16} {y}v-26h32v26z", art.shade(*cloth), line=1.9)
            art.path(f"M{x} {y}v-26M{x - 16} {y - 13}h32", edge="#fff3c8", line=3)
        if n > 2:
            art.path(f"M-108{-66 - b}V-156M26{-66 - b}V-156", line=6)
            art.path(f"M-108{-66 - b}V-156M26{-66 - b}V-156", edge="#f0c25a", line=3)
            art.path("M-122-146Q-42-190 40-146L30-138H-112z", art.shade(*cloth), line=2.2)
            art.path("M-112-138q10 10 20 0t20 0t20 0t20 0t20 0t20 0t20 0", edge="#fff3c8", line=3)
        art.path(f"M-100{-66 - b}V{-118 if n < 3 else -186}", line=5)
        art.path(f"M-98{-116 if n < 3 else -184}q16-8 28 2q12 6 22-2l-8 14l8 12q-12 6-24-2q-12-8-26 0z", art.shade("#ff8a6a", "#c8302f"), line=1.8)
        for x in (-70, -6):
            art.oval(x, -22, 22, fill="#8a5230", line=2.2)
            art.oval(x, -22, 14, edge="#f0c25a", line=4)
            rays(art, x, -22, 3, 18, 8, "#f0c25a", 3, 0 if i == 1 else 22)
            art.oval(x, -22, 5, fill="#ffe08a", line=1.8)
    return draw

def chariot(is_ballista):
    """What a player of the territory war turns into; it looks to the right."""
    wood, light, dark = "#7b5138", "#c0915f", "#5b3a2a"

    def draw(art, pose, i):
        art.oval(0, -4, 84, 9, "#20403a", edge="", opacity=.2)
        if pose in ("hit", "fallen"):
            art.group(turn=-8 if pose == "hit" else 24, move=(0, 0 if pose == "hit" else 8))
        back = -14 if pose == "strike" and i == 1 else 0
        if is_ballista:
            for color, line in ((None, 15), (light, 10)):
                art.path("M-52-58L78-84", edge=color, line=line)
            for color, line in ((None, 11), ("#8a332e", 7)):
                art.path("M28-126Q70-108 58-76T54-26", edge=color, line=line)
            art.path(f"M28-126L{-26 + back}-62L54-26", edge="#fff3d8", line=2.4)
            if pose != "strike" or i == 1:
                art.path(f"M{-26 + back}-63L{96 + back}-88", edge="#e8eef0", line=4.6)
                art.path(f"M{114 + back}-92l-24-4l5 16z", "#dfe7e8")
        else:
            x, y = (52, -118) if pose == "strike" and i == 2 else (-70 + back, -112)
            for color, line in ((None, 14), (light, 9)):
                art.path(f"M-4-36L{x} {y}", edge=color, line=line)
            art.path(f"M{x - 22} {y - 4}q20 22 44 0l-4-9h-36z", art.shade(light, wood))
            if pose != "strike" or i == 1:
                art.oval(x, y - 14, 17, fill=art.shade("#a9b8bf", "#61727d"))
            for at in (-6, 32):
                art.path(f"M{at - 20}-26L14-86L{at + 24}-26", line=13)
                art.path(f"M{at - 20}-26L14-86L{at + 24}-26", edge="#a87a4c", line=8)
        art.path("M-78-44H74l8 18H-86z", art.shade(light, wood))
        art.path("M-66-35h26M-26-35h26M16-35h44", edge=dark, line=2, opacity=.6)
        for x in (-52, 48):
            art.oval(x, -20, 20, fill=wood, line=2.2)
            art.oval(x, -20, 13, fill="#d9b98a")
            rays(art, x, -20, 3, 17, 8, wood, 3, 22 if pose == "step" and i == 2 else 0)
            art.oval(x, -20, 5, fill="#8698a3", line=1.8)
        if pose in ("hit", "fallen"):
            art.end()
    return draw


def pile(n, of_coins):
    """What a tree has brought in."""
    def draw(art, i):
        if i == 2:
            glints(art, [(-30 * n, -30 - 14 * n, 9), (26 * n, -24 - 12 * n, 8)], "#fffbe0")
        rows = n + 1
        for row in range(rows):
            count = rows - row + n
            for k in range(count):
                x, y = (k - (count - 1) / 2) * 22, -9 - row * 13 - (k % 2) * 3
                if of_coins:
                    art.oval(x, y, 14, 9, art.shade("#fff3b5", "#e09a35"), line=1.8)
                    art.path(f"M{x - 4:.0f} {y - 2.5:.1f}h8v5h-8z", "#8a5a20", line=1)
                else:
                    art.path(f"M{x:.0f} {y - 13:.0f}l12 10l-5 13h-14l-5-13z", art.shade("#ffffff", ("#8fe08a", "#7fd8f0", "#c9a6f5")[k % 3]), line=1.8)
    return draw


def pair(art, i):
    """Bride and groom under a great heart."""
    art.oval(0, -96, 132, 104, art.glow("#fff0f0", "#ff9a9a", clear=(.9, 0)), edge="")
    art.path("M0-30Q-118-96-84-160Q-46-206 0-156Q46-206 84-160Q118-96 0-30z", "#ff6a6a", edge="#fff0c8", line=4, opacity=.55)
    own = dict(suits.all_suits())
    for who, x in (("man-wedding", -36), ("woman-wedding", 36)):
        pose = dict(people.FRONT["stand"][i - 1], sword=False, hand=(-24, -64), other=(26, -72))
        person = people.person(own[who], pose)
        names = {value: value.replace("url(#", f"url(#{who[0]}") for value in person.known.values()}
        art.defs += [d.replace('id="', f'id="{who[0]}', 1) for d in person.defs]
        art.group(move=(x, 0))
        for part in person.body:
            for old, new in names.items():
                part = part.replace(f'"{old}"', f'"{new}"')
            art.body.append(part)
        art.end()
    glints(art, [(-92, -140, 11), (96, -120, 10), (0, -190, 12)], "#fff6c8")


# ---- three pictures each, played once or around

def fireworks(art, i):
    """Light without outlines."""
    r = (34, 104, 132)[i - 1]
    art.oval(0, -150, r, fill=art.glow("#fff", "#ffb04a", clear=((1, 0), (.7, 0), (.35, 0))[i - 1]), edge="")
    for ring, (color, far) in enumerate((("#ffd25c", 1), ("#ff7a9a", .7), ("#7fe0ff", .42))):
        d, dots = "", ""
        for k in range(16 - ring * 4):
            t = math.radians(k * 360 / (16 - ring * 4) + ring * 9)
            inner = (.1, .4, .74)[i - 1]
            drop = (0, 4, 16)[i - 1]
            d += f"M{r * far * inner * math.cos(t):.0f} {-150 + r * far * inner * math.sin(t):.0f}L{r * far * math.cos(t):.0f} {-150 + r * far * math.sin(t) + drop:.0f}"
            dots += f"M{r * far * math.cos(t):.0f} {-150 + r * far * math.sin(t) + drop:.0f}h.1"
        art.path(d, edge=color, line=(6, 4.4, 2.6)[i - 1], opacity=(1, .95, .7)[i - 1])
        art.path(dots, edge="#fffbe0", line=(7, 8, 6)[i - 1])
    if i == 1:
        art.path("M0-20Q6-70 0-128", edge="#ffe9a0", line=5, opacity=.8)


def bomb(art, i):
    r = (46, 96, 118)[i - 1]
    art.oval(0, -96, r, fill=art.glow("#fffbe0", "#ff9a3d", "#c8302f", clear=((1, .9, 0), (1, .7, 0), (.4, .3, 0))[i - 1]), edge="")
    art.group(move=(0, -96))
    if i < 3:
        art.path(star(r, r * .5, 9, 10), "#ff8a3a", edge="", opacity=.9)
        art.path(star(r * .72, r * .4, 9, 30), "#ffd25c", edge="")
        art.path(star(r * .42, r * .24, 9, 10), "#ffffff", edge="")
    else:
        for x, y, q in ((-60, -20, 34), (52, -32, 38), (-10, -66, 34), (20, 36, 34), (-44, 44, 28)):
            art.oval(x, y, q, fill="#c9a08a", edge="", opacity=.35)
    art.end()


def arrows(art, i):
    for k in range(9):
        x, y = -110 + k * 27, -220 + (k * 67) % 110 + (i - 1) * 54
        art.path(f"M{x + 26} {y - 62}L{x} {y}", edge="#ffe9c0", line=4)
        art.path(f"M{x - 6} {y + 14}l-2-18l13 5z", "#ffffff", edge="")
        art.path(f"M{x + 26} {y - 62}l10-4M{x + 23} {y - 55}l10-4", edge="#ff8a6a", line=4)
        art.path(f"M{x + 26} {y - 62}L{x + 48} {y - 114}", edge="#ffd98a", line=3, opacity=.35)


def smashed(shell, band):
    def draw(art, i):
        art.oval(0, -64, (50, 88, 96)[i - 1], fill=art.glow("#fff", "#ffd98a", clear=((.6, 0), (1, 0), (.9, 0))[i - 1]), edge="")
        if i == 1:
            art.shape([(0, -124), (30, -100), (44, -58), (32, -18), (0, -6), (-32, -18), (-44, -58), (-30, -100)], art.shade(*shell), line=2.6)
            art.path("M-41-70l13-9l14 9l14-9l14 9l14-9l13 9M-36-34l12-8l12 8l12-8l12 8l12-8l12 8", edge=band, line=5)
        else:
            rays(art, 0, -60, 44, (84, 94)[i - 2], 16, "#fff3b5", 5, i * 9)
            art.path("M-44-48L-30-62L-18-46L-6-66L8-46L20-62L32-46L44-54Q46-6 0-6T-44-48z", art.shade(*shell), line=2.6)
            for x, y, a in ((-52, -88, 20), (50, -96, 70), (-26, -122, 110), (30, -130, 40))[:2 * i - 2]:
                art.group(a, move=(x, y))
                art.path("M-12-8L11-11L6 11z", art.shade(*shell), line=2)
                art.end()
        art.group((-30, 18, 6)[i - 1], move=((62, 40, 70)[i - 1], (-124, -104, -140)[i - 1]))
        art.path("M-5 4H5V66H-5z", art.shade("#e0a070", "#8a4b33"), line=2.2)
        art.path("M-30-22H30V10H-30z", art.shade("#fff3b5", "#d8913a"), line=2.4)
        art.path("M-36-26h10v40h-10zM26-26h10v40h-10z", "#ffe9a0", line=2)
        art.end()
    return draw


def tap(art, i):
    """A finger that taps."""
    d = (0, 8, 3)[i - 1]
    art.oval(-18, -72, (14, 26, 36)[i - 1], edge="#ffe27a", line=(5, 4, 3)[i - 1], opacity=(.9, .8, .45)[i - 1])
    if i == 2:
        rays(art, -18, -72, 30, 42, 8, "#fff3b5", 4)
    art.group(-18, move=(-6 - d * .6, -62 - d))
    art.shape([(-9, -8), (-2, -16), (7, -10), (12, 14, True), (26, 12), (32, 20, True), (42, 20), (46, 32), (42, 54), (30, 66, True), (4, 66, True), (-8, 50), (-22, 34), (-20, 26), (-10, 28),
               (0, 36, True)], art.shade("#fff0e2", "#f5c4a4"), line=2.4)
    art.path("M12 14l3 16M26 13l2 16M38 20l1 12", line=1.9)
    art.path("M2 64H32V80H2z", art.shade("#7fb4e8", "#3f6fb0"), line=2.3)
    art.path("M2 68H32", edge="#ffe08a", line=3.4)
    art.end()


def fox_egg(art, i, opens=False):
    """Of a spirit beast; its ears come out first."""
    art.oval(0, -60, 78, fill=art.glow("#fff", "#a6f2df", clear=(.95, 0)), edge="")
    lean = (0, 5, -5)[i - 1]
    art.group(0 if opens else lean)
    whole = [(0, -122), (30, -98), (44, -56), (32, -18), (0, -6), (-32, -18), (-44, -56), (-30, -98)]
    if opens and i > 1:
        y = (0, -46, -66)[i - 1]
        for s in (-1, 1):
            art.path(f"M{s * 8} {y - 18}Q{s * 12} {y - 50} {s * 28} {y - 54}Q{s * 34} {y - 28} {s * 26} {y - 6}z", "#ffffff", line=2.2)
            art.path(f"M{s * 14} {y - 20}Q{s * 17} {y - 38} {s * 25} {y - 44}Q{s * 28} {y - 26} {s * 23} {y - 12}z", "#ff9fb0", edge="")
        art.oval(0, y, 34, 29, art.shade("#ffffff", "#f3e0d3"), line=2.4)
        for s in (-1, 1):
            art.oval(s * 13, y, 4.4, 5.4, "#2a2433", edge="")
            art.oval(s * 13 + 1.6, y - 2, 1.8, fill="#fff", edge="")
        art.path(f"M-4 {y + 10}h8l-4 4z", "#2a2433", edge="")
        art.path("M-44-44L-30-58L-18-42L-6-60L8-42L20-58L32-42L44-50Q46-6 0-6T-44-44z", art.shade("#f4fff8", "#8fe0c8", "#3f9a8c"), line=2.6)
    else:
        art.shape(whole, art.shade("#f4fff8", "#8fe0c8", "#3f9a8c"), line=2.6)
        art.path("M-20-72q0-18 18-18q16 2 12 18q-8 10-16 0M14-40q2-12 12-10", edge="#ffe08a", line=5)
        art.path("M-26-92q-10 14-10 30", edge="#fff", line=4.6, opacity=.8)
        if opens:
            art.path("M-42-66L-26-78L-14-62L0-80L14-62L28-78L42-66", line=3)
    art.end()
    if opens:
        rays(art, 0, -64, 62, 78, 14, "#e6fff4", 4, i * 8)


def gain(of_coins):
    """It flies up."""
    def draw(art, i):
        art.oval(0, -50, 60, fill=art.glow("#fffbe0", "#ffe27a" if of_coins else "#8fe0ff", clear=(.8, 0)), edge="")
        for k in range(6):
            x, y = (k - 2.5) * 18, -24 - (0, 30, 12, 38, 20, 6)[k] - (i - 1) * 24
            if of_coins:
                art.oval(x, y, 11 - i, (11, 7, 10)[i - 1], art.shade("#fff3b5", "#e09a35"), line=1.8)
            else:
                art.group(move=(x, y))
                art.path(star(12 - i, 5, 5, -90), art.shade("#ffffff", "#7fd8a0"), line=1.7)
                art.end()
    return draw


def beating_heart(art, i):
    """Petals go round it."""
    size = (1, 1.1, 1.04)[i - 1]
    art.oval(0, -90, 96, fill=art.glow("#fff", "#ff9fb8", clear=(.9, 0)), edge="")
    art.group(move=(0, -88), scale=f"{size}")
    art.path("M0 62Q-92-4-66-50Q-36-82 0-38Q36-82 66-50Q92-4 0 62z", art.shade("#ffc0c8", "#f0506a", "#b81f48"), line=3)
    art.path("M-46-40Q-60-24-50-4", edge="#fff", line=7, opacity=.8)
    art.end()
    for k in range(7):
        t = math.radians(k * 360 / 7 + i * 17)
        x, y = 92 * math.cos(t), -88 + 76 * math.sin(t)
        feather(art, (x, y), math.degrees(t) + 110, 20, 7, art.shade("#fff4f8", "#ff8fb4"), line=1.6)


def shine(art, i):
    """Around something that waits to be taken."""
    art.oval(0, -60, 58, fill=art.glow("#fffbe0", "#ffd25c", clear=((.8, 0), (1, 0), (.9, 0))[i - 1]), edge="")
    rays(art, 0, -60, 30, 56, 10, "#fff3b5", 4.4, i * 12, opacity=.8)
    glints(art, [(44 * math.cos(k * 1.26 + i * .42), -60 + 44 * math.sin(k * 1.26 + i * .42), (13, 8, 11, 7, 10)[k]) for k in range(5)], "#ffffff")


def essence(art, i):
    """Runes melt into light."""
    art.oval(0, -70, 74, fill=art.glow("#ffffff", "#5fe0e0", clear=(.95, 0)), edge="")
    for k in range(6):
        t = k * math.tau / 6 + i * .35
        x, y = 50 * math.cos(t), -70 + 26 * math.sin(t)
        art.shape([(x, y - 18, True), (x + 9, y - 4, True), (x + 5, y + 11, True), (x - 5, y + 11, True), (x - 9, y - 4, True)], art.shade("#f0ffff", "#5fd8e0", "#3f86d0"), line=1.8)
    art.group(move=(0, -70))
    art.path(star((30, 38, 34)[i - 1], 10, 8, i * 10), "#ffffff", edge="")
    art.end()


def split_stone(art, i):
    """A rare stone shows what is in it."""
    art.oval(0, -52, (50, 76, 88)[i - 1], fill=art.glow("#fff", "#ffe08a", clear=((.5, 0), (.9, 0), (1, 0))[i - 1]), edge="")
    apart = (0, 14, 30)[i - 1]
    if i > 1:
        rays(art, 0, -52, 46, (64, 82)[i - 2], 14, "#fff3b5", 4, i * 9)
        art.path("M-18-66H18L32-50L0-16L-32-50z", art.shade("#ffffff", "#7fe0d0", "#2f9ac0"), line=2.2)
        art.path("M-32-50H32M-18-66L-8-50L0-16L8-50L18-66", edge="#fff", line=1.7)
    for s in (-1, 1):
        art.group(s * apart * .6, move=(s * apart, 0))
        art.path(f"M0-98L{s * 34}-88L{s * 54}-50L{s * 42}-12L0-4L{s * 8}-30L{-s * 6}-52L{s * 8}-76z", art.shade("#e8c08a", "#9a6a42", "#6f4830"), line=2.6)
        art.path(f"M{s * 34}-88L{s * 26}-52L{s * 42}-12M{s * 26}-52L{s * 54}-50", line=1.6, opacity=.5)
        art.end()


def dug_out(art, i):
    """A chest comes out of the ground."""
    art.oval(0, -50, (30, 70, 84)[i - 1], fill=art.glow("#fff", "#ffe08a", clear=(.95, 0)), edge="")
    y = (26, 4, -4)[i - 1]
    if i == 3:
        rays(art, 0, -58, 40, 76, 14, "#fff3b5", 4.4)
        art.path(f"M-44 {y - 42}Q-46-98-22-100H22Q46-98 44 {y - 42}z", art.shade("#a8623a", "#4a2a24"), line=2.4)
        for x, c in ((-22, "#ffe08a"), (0, "#8fe0d0"), (22, "#ffe08a")):
            art.oval(x, y - 42, 13, fill=art.shade("#fff", c), line=2)
    else:
        art.path(f"M-46 {y - 38}Q-46 {y - 72}-24 {y - 74}H24Q46 {y - 72} 46 {y - 38}z", art.shade("#e0a070", "#a8623a"), line=2.4)
    art.path(f"M-46 {y - 38}H46V{y}H-46z", art.shade("#e0a070", "#8a4b33"), line=2.4)
    art.path(f"M-48 {y - 42}H48V{y - 32}H-48z", art.shade("#fff3b5", "#e09a35"), line=2)
    art.path(f"M-9 {y - 44}H9V{y - 22}Q0 {y - 15}-9 {y - 22}z", art.shade("#fff3b5", "#e09a35"), line=2)
    art.shape([(-84, 0, True), (-62, -16), (-30, -11), (0, -18), (30, -11), (62, -16), (84, 0, True)], art.shade("#c9975f", "#7f5638"), line=2.4)
    for x, h in ((-60, 28), (-20, 40), (26, 36), (64, 26))[:(4, 4, 0)[i - 1]]:
        art.oval(x, -h, 5, fill="#a8764a", line=1.5)


TIMES = {2: "M6-24Q6-44 26-44Q47-44 47-25Q47-8 6 24H50", 3: "M8-42H46L24-13Q50-13 50 6Q50 26 26 26Q12 26 5 15", 5: "M46-42H13L9-10Q22-19 36-12Q50-5 50 6Q50 26 26 26Q12 26 5 15"}


def times(number):
    """Somebody gets so many times as much."""
    def draw(art, i):
        art.oval(0, -80, 92, fill=art.glow("#fffbe0", "#ffd25c", clear=((.7, 0), (1, 0), (.9, 0))[i - 1]), edge="")
        rays(art, 0, -80, 52, (70, 88, 82)[i - 1], 12, "#fff3b5", 5, i * 10, opacity=.9)
        art.group(move=(0, -76), scale=(".9", "1.12", "1")[i - 1])
        for color, line in (("#7a2416", 22), ("#ffe27a", 11)):
            art.path("M-50-12L-22 16M-22-12L-50 16" + TIMES[number], edge=color, line=line)
        art.end()
    return draw


def marker(art, i):
    """Where the hero shall go."""
    for r, o in (((26, .9), (44, .5)), ((34, .8), (54, .4)), ((42, .7), (62, .25)))[i - 1]:
        art.oval(0, -24, r, r * .4, edge="#ffe27a", line=5, opacity=o)
    y = (-40, -50, -45)[i - 1]
    art.path(f"M0 {y}L-24 {y - 30}H-10V{y - 58}H10V{y - 30}H24z", art.shade("#fff3b5", "#f0903a"), line=2.6)


RABBITS = {"rabbit": rabbit(("#ffffff", "#e9e4ee", "#bdb4cc"), "#e2604f", "#c9d3d6"), "rabbit-gold": rabbit(("#fffbe0", "#ffd98a", "#e0a04a"), "#7a4fc0", "#ffd25c")}


def all_festival():
    """(name, art)"""
    drawn = {"golden-turtle": ((270, 160), turtle), **{name: ((130, 130), draw) for name, draw in RABBITS.items()},
             **{f"spirit-beast-{n}": ((int(160 * float(s)), int((136 if n > 3 else 106) * float(s))), spirit_beast(s, coat)) for n, (s, coat) in enumerate(FORMS, 1)},
             **{f"escort-cart-{n}": ((300, 200), escort_cart(n)) for n in range(1, 5)},
             **{f"pile-{what}-{n}": ((170, 96), pile(n, what == "coins")) for what in ("coins", "experience") for n in range(1, 4)},
             "wedding-pair": ((270, 216), pair)}
    for name, (size, draw) in drawn.items():
        for i in (1, 2):
            art = Art(*size)
            draw(art, i)
            yield f"{name}-{i}", art
    for name, draw in (("ballista", chariot(True)), ("catapult", chariot(False))):
        for pose, frames in (("stand", 1), ("step", 2), ("strike", 2), ("hit", 1), ("fallen", 1)):
            for i in range(1, frames + 1):
                art = Art(260, 190)
                draw(art, pose, i)
                yield f"chariot-{name}-{pose}-{i}", art
                if pose == "stand":
                    yield f"chariot-{name}-{pose}-2", art
    effects = {"fireworks": ((280, 290), fireworks), "bomb": ((250, 220), bomb), "arrows": ((280, 260), arrows), "tap": ((130, 130), tap),
               "smash": ((210, 180), smashed(("#fffdf2", "#ffe0a0", "#e0a05a"), "#e2703a")), "smash-bright": ((210, 180), smashed(("#ffd0e0", "#ff7fa0", "#c8407f"), "#ffe08a")),
               "fox-egg": ((170, 140), fox_egg), "fox-hatches": ((180, 150), lambda art, i: fox_egg(art, i, True)),
               "gain-coins": ((140, 140), gain(True)), "gain-experience": ((140, 140), gain(False)),
               "heart": ((230, 200), beating_heart), "shine": ((130, 130), shine), "essence": ((160, 150), essence), "stone": ((190, 150), split_stone),
               "found": ((190, 150), dug_out), "marker": ((140, 120), marker), **{f"times-{n}": ((190, 180), times(n)) for n in TIMES}}
    for name, (size, draw) in effects.items():
        for i in (1, 2, 3):
            art = Art(*size, lift=0)
            draw(art, i)
            yield f"effect-{name}-{i}", art
