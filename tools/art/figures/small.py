"""Small things that grow too: what a companion carries, rides and flies with, the child from its egg on, and footmarks."""
import math
from extras import feather
from rides import cloud, lick, tufts
from treasures import GOLD, firefly, glints, rays
import people


def light(art, color, r=54, y=-58):
    art.oval(0, y, r, fill=art.glow("#fff", color, clear=(.8, 0)), edge="")


# ---- a companion's weapons, about (0, -58)

def claws(art):
    light(art, "#cfe0ee")
    for s in (-1, 1):
        art.group(12 * s, move=(26 * s, -46))
        for x in (-11, 0, 11):
            art.path(f"M{x - 4}-14Q{x - 5}-38 {x + 7 * s}-52Q{x + 6}-32 {x + 5}-14z", art.shade("#ffffff", "#9fb8c8"), line=1.8)
        art.shape([(-18, -18, True), (18, -18, True), (20, 4), (10, 16), (-10, 16), (-20, 4)], art.shade("#e0a070", "#8a4b33"))
        art.path("M-18-6H18", edge="#ffd25c", line=3.4)
        art.end()


def bell_mallet(art):
    light(art, "#ffe0a0")
    art.group(38, move=(0, -54))
    art.path("M0-6V50", line=10)
    art.path("M0-6V50", edge="#c98f45", line=6)
    art.path("M-30-34H30V-4H-30z", art.shade("#fff0a8", "#e8a83c", "#a8602a"))
    for x in (-30, 30):
        art.oval(x, -19, 7, 15, art.shade("#ff9a6a", "#d8412f"), line=1.9)
    art.path("M-14-34V-4M14-34V-4", edge="#a8602a", line=2.4)
    art.end()


def star_wand(art):
    light(art, "#d8c0ff", 58)
    art.path("M-24-12L8-62", line=9)
    art.path("M-24-12L8-62", edge="#ff9fc0", line=5.4)
    art.group(16, move=(14, -74))
    art.path("M0-30L8-10L29-9L12 4L18 25L0 13L-18 25L-12 4L-29-9L-8-10z", art.shade("#fffbd0", "#f6c64a"))
    art.oval(0, 0, 6, fill="#ff9fc0", line=1.6)
    art.end()
    glints(art, [(-34, -76, 8), (46, -40, 9), (-8, -112, 7)])


def shell_shield(art):
    light(art, "#a6eef2", 62)
    for k in range(7):
        art.group((k - 3) * 24, move=(0, -30))
        art.shape([(-7, 0, True), (-13, -46), (0, -62), (13, -46), (7, 0, True)], art.shade("#ffffff", "#8fe0e0", "#3f93b0"), line=1.8)
        art.end()
    art.oval(0, -28, 14, fill=art.shade(*GOLD))
    art.oval(0, -28, 7, fill=art.shade("#fff", "#ff9fc0"), line=1.6)


def sun_moon_rings(art):
    light(art, "#ffd98a", 64)
    rays(art, 0, -58, 58, 66, 18, "#ffe08a", 3.4)
    for x, y, r in ((-18, -50, 30), (20, -68, 26)):
        art.oval(x, y, r, line=13)
        art.oval(x, y, r, edge="#f0b445", line=8.6)
        art.oval(x, y, r, edge="#fff6c8", line=2)
        for k in range(6):
            a = math.radians(k * 60 + r)
            art.shape(lick(x + (r + 4) * math.cos(a), y + (r + 4) * math.sin(a), 12, 9, k * 60 + r), "#ff8a5a", line=1.4)


# ---- what a companion rides

def lotus_leaf(art):
    light(art, "#c9f0a8")
    art.path("M0-44L10-52L52-34Q44-8 0-8T-52-34Q-40-60 0-58z", art.shade("#c6f2a0", "#5fb86a", "#2f7f5c"))
    art.path("M4-48Q-24-44-42-34M4-48Q-16-32-18-14M4-48Q10-28 16-12M4-48Q30-38 44-30", edge="#e6ffd0", line=2)
    for a in (-130, -108, -90, -72, -50):
        feather(art, (-34, -34), a, 24, 6, art.shade("#fff4fa", "#f58fb4"), line=1.5)


def cushion_cloud(art):
    light(art, "#cfe6ff", 60)
    cloud(art, 0, -10, 116, 48, art.shade("#ffffff", "#b9d6ee"))
    art.path("M-34-26q-2-14 12-12q12 2 8 12q-6 6-10 0M12-22q-2-14 12-12q12 2 8 12q-6 6-10 0", edge="#7fb0d8", line=2.8)
    art.path("M-30-46Q0-62 30-46Q34-32 0-32T-30-46z", art.shade("#ff9a7a", "#c8342f"))
    art.path("M-26-44Q0-54 26-44", edge="#ffe08a", line=2.6)


def gourd_boat(art):
    light(art, "#ffd98a", 60)
    art.shape([(-58, -44), (-40, -30), (10, -32), (30, -40), (46, -60, True), (56, -52), (58, -36), (40, -14), (0, -4), (-44, -10), (-62, -28)], art.shade("#ffd98a", "#e88a3a", "#a8502a"))
    art.path("M-52-26Q-4-12 50-36", edge="#fff0b8", line=3)
    art.path("M-6-30V-104", line=7)
    art.path("M-6-30V-104", edge="#c98f45", line=3.6)
    art.path("M-2-100Q44-84 40-44Q18-50-2-42z", art.shade("#fffbe8", "#f7c9a0"))
    art.path("M2-80Q24-74 38-62M2-60Q22-58 38-52", edge="#e2683a", line=2)


def jade_carriage(art):
    light(art, "#a6f2df", 64)
    art.path("M-44-84Q0-118 44-84L52-76H-52z", art.shade("#7fe0d0", "#2f8a92"))
    art.path("M-34-76V-34M34-76V-34", line=8)
    art.path("M-34-76V-34M34-76V-34", edge="#f0c25a", line=4.4)
    art.path("M-30-74Q-16-60-26-42M30-74Q16-60 26-42", edge="#ff9a8a", line=7)
    art.shape([(-46, -44, True), (46, -44, True), (38, -18), (-38, -18)], art.shade("#f4fff8", "#8fe0b8", "#3f9a7c"))
    for x in (-26, 26):
        art.oval(x, -16, 15, fill="#8a4b33")
        art.oval(x, -16, 9, edge="#f0c25a", line=3)
        rays(art, x, -16, 0, 9, 6, "#f0c25a", 2.2)
    art.oval(0, -104, 6, fill="#ff8a6a", line=1.7)


def flying_sword(art):
    light(art, "#c9b6ff", 66)
    art.group(-14, move=(0, -34))
    art.path("M-30-9H44L70 0L44 9H-30z", art.shade("#ffffff", "#a9c8f0", "#5f80c8"))
    art.path("M-26 0H58", edge="#fff", line=2.4)
    art.shape([(-34, -20, True), (-24, -10), (-24, 10), (-34, 20, True), (-38, 0)], art.shade(*GOLD))
    art.path("M-62-5H-38V5H-62z", "#c23a3a")
    art.oval(-30, 0, 5, fill="#63d6c6", line=1.5)
    art.end()
    for x, y, w in ((-40, -6, 50), (20, -2, 66), (52, -14, 36)):
        cloud(art, x, y, w, 16, "#f4fbff", line=1.5, opacity=.95)
    glints(art, [(54, -66, 9), (-16, -70, 7)])


# ---- its wings, with the root at (0, -52)

def small_wings(art, i, kind):
    k = 1 if i == 1 else .74
    light(art, ("#d8f2ff", "#d0f5b0", "#ffe0a0", "#ffc0a0", "#e0d0ff")[kind], 60)
    for s in (-1, 1):
        if kind == 0:  # a dragonfly's
            for a, length in ((-38, 60), (-6, 52)):
                feather(art, (5, -52), a * k, length, 10, art.shade("#f4fdff", "#a9e0f5", clear=(.92, .85)), s, line=1.9)
                t = math.radians(a * k)
                art.path(f"M{5 * s}-52L{(5 + length * .84 * math.cos(t)) * s:.0f} {-52 + length * .84 * math.sin(t):.0f}", edge="#5fa8cc", line=1.6)
        elif kind == 1:  # of leaves
            for a, length in ((34, 38), (4, 50), (-26, 58), (-54, 54)):
                feather(art, (5, -52), 10 + (a - 10) * k, length, 11, art.shade("#e0f7a8", "#6fb84f"), s, line=1.9)
        elif kind == 2:
            for a, length in ((44, 40), (22, 52), (0, 60), (-22, 62), (-44, 56)):
                feather(art, (5, -52), 10 + (a - 10) * k, length, 9, art.shade("#ffffff", "#ffe08a", "#e8a040"), s, line=1.8)
        elif kind == 3:
            art.group(scale=f"{s} 1" if s < 0 else None)
            tufts(art, [(5, -52, length, 22, 10 + (a - 10) * k) for a, length in ((46, 42), (22, 56), (-2, 64), (-26, 64), (-50, 56))], art.shade("#ffd25c", "#f0512f"), "#fff0a8", line=1.8)
            art.end()
        else:
            for row, (colors, size) in enumerate(((("#ffffff", "#b9a2ff", "#6a55c8"), 66), (("#ffffff", "#a6f2e6", "#4fb8d0"), 48), (("#fffbe0", "#ffc25a"), 30))):
                for a in (52, 28, 4, -20, -44, -66):
                    feather(art, (5, -52), 10 + (a - 10) * k, size * (1 - abs(a + 8) / 240), 9, art.shade(*colors), s, line=1.7)
    art.oval(0, -52, 8, fill=art.shade(*GOLD), line=1.8)


PET_WEAPONS = {"claws": claws, "mallet": bell_mallet, "wand": star_wand, "shell": shell_shield, "rings": sun_moon_rings}
PET_MOUNTS = {"leaf": lotus_leaf, "cloud": cushion_cloud, "gourd": gourd_boat, "carriage": jade_carriage, "sword": flying_sword}


# ---- the child

def lotus_bed(art, y=-5):
    for j in (0, 6, 1, 5, 2, 4, 3):
        feather(art, (0, y - 4), -90 + (j - 3) * 27, 46, 13, art.shade("#ffffff", "#ffb0cc", "#d8558f"), line=1.8)
    art.shape([(-38, y - 12, True), (38, y - 12, True), (24, y), (-24, y)], art.shade("#8fe0b0", "#2f8f7c"))


def small_face(art, x, y, r, hair="#2f2630", shut=False):
    art.oval(x, y, r, r * .94, art.shade("#fff0e2", "#fbd6bf"))
    art.shape([(x - r, y - r * .1, True), (x - r * .7, y - r * .86), (x, y - r * 1.06), (x + r * .7, y - r * .86), (x + r, y - r * .1, True), (x + r * .4, y - r * .56),
               (x, y - r * .46, True), (x - r * .4, y - r * .56)], hair, line=1.7)
    for s in (-1, 1):
        u = x + s * r * .4
        if shut:
            art.path(f"M{u - r * .17:.1f} {y + r * .12:.1f}q{r * .17:.1f} {r * .16:.1f} {r * .34:.1f} 0", line=1.9)
        else:
            art.oval(u, y + r * .1, r * .15, r * .2, "#2a2433", edge="")
            art.oval(u + r * .05, y + r * .02, r * .06, fill="#fff", edge="")
        art.oval(x + s * r * .62, y + r * .42, r * .2, r * .13, "#f0705c", edge="", opacity=.45)
    art.path(f"M{x - r * .14:.1f} {y + r * .46:.1f}q{r * .14:.1f} {r * .14:.1f} {r * .28:.1f} 0", edge="#b0503f", line=1.8)
    art.oval(x, y - r * .3, r * .1, fill="#e2453a", edge="")


def baby(art, i):
    """Wrapped up, in a lotus."""
    light(art, "#ffd0e0", 62, -54)
    b = 0 if i == 1 else 1.5
    lotus_bed(art)
    art.shape([(-30, -16 + b, True), (-28, -36 + b), (-12, -48 + b), (14, -48 + b), (30, -34 + b), (32, -16 + b, True), (0, -8 + b)], art.shade("#ff9a7a", "#d8403a"))
    art.path(f"M-26 {-34 + b}L22 {-14 + b}M28 {-34 + b}L-20 {-14 + b}", edge="#ffe08a", line=4)
    small_face(art, 0, -62 + b, 24, shut=i == 2)
    art.path(f"M0 {-87 + b}q-6-12 4-16q-2 8 4 14z", "#2f2630", line=1.7)
    feather(art, (-32, -8), -124, 30, 12, art.shade("#ffffff", "#ff9fc0"), line=1.8)
    feather(art, (32, -8), -56, 30, 12, art.shade("#ffffff", "#ff9fc0"), line=1.8)


def toddler(art, i):
    """Sits in a red bib and plays with a drum."""
    light(art, "#ffe0a0", 60, -50)
    skin = art.shade("#fff0e2", "#f7cdb4")
    for s in (-1, 1):
        art.limb([(8 * s, -14), (24 * s, -10), (36 * s, -6)], [20, 17, 13], skin)
    art.shape([(-20, -8, True), (-21, -34), (0, -44), (21, -34), (20, -8, True), (0, -3)], skin)
    art.path("M-13-42L13-42L21-18Q0 4-21-18z", art.shade("#ff8a6a", "#d0302f"))
    art.path("M-9-20q0-9 9-9t9 9q-9 9-18 0", "#ffe08a", line=1.7)
    up = 0 if i == 1 else 6
    art.limb([(-18, -34), (-32, -36), (-38, -50 - up)], [13, 11, 10], skin)
    art.limb([(18, -34), (30, -26), (26, -18)], [13, 11, 10], skin)
    art.path(f"M-38 {-46 - up}l-5-22", line=5)
    art.oval(-44, -74 - up, 11, 12, art.shade("#ffb08a", "#d8412f"), line=1.9)
    art.oval(-44, -74 - up, 6, 7, "#fff0c8", line=1.5)
    art.oval(-58, -74 - up, 2.8, fill="#ffe08a", line=1.2)
    art.oval(-30, -74 - up, 2.8, fill="#ffe08a", line=1.2)
    small_face(art, 0, -64, 25)
    for s in (-1, 1):
        art.oval(17 * s, -86, 8, fill="#2f2630")
        art.path(f"M{17 * s - 5}-80h10", edge="#e2453a", line=3.4)


def child(robe, legs, boot, gold, scale, more):
    """Upright, larger from age to age, with its own things."""
    def draw(art, i):
        wear = dict(people.MAN, robe=robe, legs=legs, boot=boot, hair="#2f2630", gold=gold)

        def top(art, p, wear, back, at):
            art.group(move=(at[0], at[1] + 3), scale=f"{1.5 - scale * .45:.2f}")
            people.head(art, dict(p, lean=0), dict(wear, long=False), False, (0, -4))
            for s in (-1, 1):
                art.oval(15 * s, -24, 7.4, fill=wear["hair"])
                art.path(f"M{15 * s - 5}-18h10", edge=wear["gold"], line=3.4)
            art.oval(1, -12, 2, fill="#e2453a", edge="")
            art.end()
        stand = dict(people.FRONT["stand"][i - 1], sword=False, hand=(-27, -60 - i), other=(27, -78 - i))
        person = people.person(wear, stand, top=top)
        more(art, i, "behind", scale)
        art.group(move=(0, -8 if more is wheels else 0), scale=f"{scale}")
        lookup = {}
        for key, value in person.known.items():  # its colours come along under names of their own
            art.known[("child", key)] = value.replace("url(#", "url(#k")
            lookup[value] = value.replace("url(#", "url(#k")
        art.defs += [d.replace('id="', 'id="k', 1) for d in person.defs]
        for part in person.body:
            for old, new in lookup.items():
                part = part.replace(f'"{old}"', f'"{new}"')
            art.body.append(part)
        art.end()
        more(art, i, "before", scale)
    return draw


def kite(art, i, layer, scale):
    if layer == "before":
        y = -88 if i == 1 else -92
        art.path(f"M-20 {-54}L-46 {y}", line=1.6)
        art.group(-24, move=(-50, y - 8))
        art.path("M0-20L15 0L0 22L-15 0z", art.shade("#ffe27a", "#f0703a"), line=1.8)
        art.path("M0-20V22M-15 0H15", line=1.3)
        art.path("M0 22q6 8 0 14t2 12", edge="#4fb8c4", line=3)
        art.end()


def wheels(art, i, layer, scale):
    if layer == "behind":
        light(art, "#ffc08a", 70, -64)
        art.oval(0, -72, 44, line=9)
        art.oval(0, -72, 44, edge="#f0b445", line=5.4)
    else:
        for x in (-12, 12):
            tufts(art, [(x - 9, -6, 16, 8, -150 - i * 4), (x + 9, -6, 16, 8, -30 + i * 4)], "#ff8a3a", "#ffe27a", line=1.3)
            art.oval(x, -6, 10, 6, art.shade("#fff0a8", "#f0803a"), line=1.7)


def heir(art, i, layer, scale):
    if layer == "behind":
        light(art, "#ffe08a", 86, -78)
        rays(art, 0, -80, 76, 84, 20, "#ffe08a", 3.4, 0 if i == 1 else 9)
        art.path("M-22-92Q-74-120-62-70T-82-24M22-92Q74-120 62-70T82-24", line=11)
        art.path("M-22-92Q-74-120-62-70T-82-24M22-92Q74-120 62-70T82-24", edge="#f0604c", line=7)
    else:
        for x, w in ((-26, 64), (28, 66)):
            cloud(art, x, 0, w, 18, "#f4fbff", line=1.5)
        glints(art, [(-52, -134, 9), (56, -120, 8)])


def sprite(art, i, layer, scale):
    """Who guards a player."""
    if layer == "behind":
        light(art, "#c9f5a0", 78, -74)
        art.group(move=(0, 12), scale=".82")
        firefly(art, 1 if i == 1 else .8)
        art.end()
    else:
        glints(art, [(-58, -130, 9), (60, -112, 8), (44, -20, 7)], "#fffbd0")


CHILDREN = {
    "baby": baby, "toddler": toddler,
    "kite": child(("#ffe9a8", "#f5a94a", "#c9703a"), "#d8473d", "#8a332e", "#e2604f", .6, kite),
    "wheels": child(("#ff9a7a", "#d8403a", "#8f2430"), "#fff0d8", "#b5302f", "#ffd25c", .7, wheels),
    "sprite": child(("#f6ffd0", "#a5dc8a", "#4f9f6c"), "#fff4df", "#4f8a5c", "#ffd25c", .64, sprite),
    "heir": child(("#ffffff", "#a9d8f0", "#4f86c0"), "#2f5f8c", "#2f4a7c", "#ffd25c", .82, heir),
}


def egg(art, i):
    """Before it is born, in a lotus of light."""
    art.oval(0, -66, (70, 76, 82)[i - 1], fill=art.glow("#fff", "#ffd98a", clear=(.95, 0)), edge="")
    rays(art, 0, -66, 62, 72, 16, "#ffe9a8", 3, i * 8)
    lotus_bed(art)
    art.shape([(0, -112), (26, -92), (34, -58), (24, -30), (0, -20), (-24, -30), (-34, -58), (-26, -92)], art.shade("#fffbee", "#ffe0b0", "#f5a070", clear=(.97, .94, .95)))
    art.oval(4, -64, 18, 22, "#f7b08a", edge="", opacity=.75)
    art.oval(-2, -74, 10, fill="#fbd0b0", edge="", opacity=.95)
    art.path("M-16-92q-10 12-9 30", edge="#fff", line=4.4, opacity=.8)
    for x, a in ((-30, -122), (0, -90), (30, -58)):
        feather(art, (x, -6), a, 32, 12, art.shade("#ffffff", "#ff9fc0"), line=1.8)


def birth(art, i):
    """The egg opens."""
    art.oval(0, -66, (60, 84, 96)[i - 1], fill=art.glow("#fff", "#ffe08a", clear=(1, 0)), edge="")
    rays(art, 0, -66, 52, (70, 86, 94)[i - 1], 20, "#fff3b5", 4)
    lotus_bed(art)
    up = (0, 18, 40)[i - 1]
    if i > 1:
        small_face(art, 0, -62 - i * 3, 22, shut=i == 2)
        art.path("M-3-94q-4-10 4-14q0 8 6 12z", "#2f2630", line=1.7)
    art.path("M-33-54L-20-46L-10-56L2-44L12-56L22-46L34-54Q32-20 0-20T-33-54z", art.shade("#fffbee", "#f5b080"))
    if i < 3:
        art.group((0, 14)[i - 1], move=(0, -up))
        art.path("M-33-56Q-28-110 0-112T34-56L22-48L12-58L2-46L-10-58L-20-48z", art.shade("#fffbee", "#ffd9a8"))
        art.end()
    else:
        for x, y, a in ((-58, -96, 30), (56, -104, 70), (-40, -128, 10), (34, -134, 50)):
            art.group(a, move=(x, y))
            art.path("M-9-6L8-9L5 8z", "#ffe9c8", line=1.6)
            art.end()


# ---- footmarks: what stays behind him, three steps long

def trail(art, one, i):
    art.oval(0, -40, 62, 30, art.glow("#fffbe0", "#ffe9c0", clear=(.55, 0)), edge="")
    for x, y, s in ((38, -66, .62), (-16, -46, .82), (22, -18, 1.06)):
        art.group(move=(x, y - (0 if i == 1 else 2)), scale=f"{s} {s * .8:.2f}")
        one(art, i)
        art.end()


def lotus_step(art, i):
    for j in range(8):
        feather(art, (0, 0), j * 45 + i * 6, 24, 8, art.shade("#fff4fa", "#f58fb4"), line=1.6)
    art.oval(0, 0, 6, fill="#ffe27a", line=1.4)


def flame_step(art, i):
    art.oval(0, 2, 18, 7, "#ff9a3d", edge="", opacity=.5)
    tufts(art, [(-8, 2, 24, 11, -108 - i * 4), (9, 2, 26, 11, -74 + i * 4), (0, 4, 36, 15, -92 + i * 3)], "#f0612f", "#ffe27a")


def ice_step(art, i):
    for a, h in ((-126, 20), (-54, 22), (-104, 30), (-78, 34)):
        c, s = math.cos(math.radians(a)), math.sin(math.radians(a))
        art.path(f"M{-5 * -s:.0f} 4L{h * c - 6:.0f} {h * s * .7:.0f}L{h * c * 1.2:.0f} {h * s * 1.2:.0f}L{h * c + 6:.0f} {h * s * .7:.0f}z", art.shade("#f4fdff", "#7fcdf0"), line=1.6)


def star_step(art, i):
    art.path("M0-24L6-8L23-7L10 4L14 20L0 11L-14 20L-10 4L-23-7L-6-8z", art.shade("#fffbd0", "#f6c64a"), line=1.8)
    glints(art, [(22, -20, 7 + i), (-22, 14, 8 - i)])


def coin_step(art, i):
    for x, y in ((-9, 7), (10, 4), (0, -7)):
        art.oval(x, y, 14, 11, art.shade("#fff0a0", "#e8a030"), line=1.8)
        art.path(f"M{x - 3.5} {y - 3}h7v6h-7z", "#8a5a20", line=1.1)


def cloud_step(art, i):
    cloud(art, i * 2 - 3, 12, 52, 26, art.shade("#ffffff", "#b9d6ee"))
    art.path("M-10 2q-2-10 8-8q8 2 5 8", edge="#7fb0d8", line=2.4)


def paw_step(art, i):
    art.oval(0, 6, 13, 11, art.shade("#ffb08a", "#d8603f"), line=1.7)
    for x, y in ((-15, -6), (-6, -15), (6, -15), (15, -6)):
        art.oval(x, y, 5, 6, "#e2754f", line=1.5)


def petal_step(art, i):
    for x, y, a in ((-16, -6, 20), (4, -16, 80), (18, 2, 140), (-4, 10, -30), (-20, 14, 60)):
        feather(art, (x, y), a + i * 12, 17, 6, art.shade("#fff0f5", "#ff9fb8"), line=1.5)


FOOTMARKS = {"lotus": lotus_step, "petal": petal_step, "cloud": cloud_step, "paw": paw_step, "coin": coin_step, "star": star_step, "ice": ice_step, "flame": flame_step}
