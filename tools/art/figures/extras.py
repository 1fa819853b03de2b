"""What goes with people: mounts, small companions, wings, and what blows and spells look like."""
import math
from draw import Art, curve
import beasts


def feather(art, root, angle, length, width, fill, side=1, **more):
    a = math.radians(angle)
    pts = []
    for x, y in ((0, 0), (.5, -1), (.86, -.85), (1, 0), (.86, .85), (.5, 1)):
        x, y = x * length, y * width
        pts.append(((root[0] + x * math.cos(a) - y * math.sin(a)) * side, root[1] + x * math.sin(a) + y * math.cos(a),
        (x, y) == (0, 0)))
    art.shape(pts, fill, **more)


def crane(art, i):
    white, wing, black = art.shade("#ffffff", "#dfe9ee", "#b9cdd6", y=(-150, -50)), art.shade("#ffffff",
    "#d5e3ea"), "#37404f"
    up = i == 1
    legs = "M-10-58L-14-30L-8-1h12M2-58L6-32L8-4h12" if up else "M-10-58L-6-30L-12-4h12M2-58L0-32L6-1h12"
    art.path(legs, line=6)
    art.path(legs, edge="#7b8491", line=2.8)
    angles = (-164, -153, -142, -131, -120) if up else (-193, -187, -181, -175, -169)

    def fan(root, size):
        for k, a in enumerate(angles):
            feather(art, root, a, size * (.84, .96, 1, .97, .8)[k], 7.5, black if k < 3 else wing, line=1.8)
        for a in angles[::2] if size > 90 else ():
            feather(art, root, a + 5, size * .6, 10, wing, line=1.6)
    fan((26, -84), 88)
    for a in (155, 168, 181):
        feather(art, (-36, -68), a, 38, 7, black)
    # the neck reaches forward, or its rider's wings would hide the head
    art.shape([(-50, -72), (-24, -92), (10, -92), (36, -92), (56, -104), (74, -111), (86, -111), (88, -101), (76, -97),
        (62, -86), (44, -70), (18, -58), (-20, -54)], white)
    art.shape([(56, -104), (74, -111), (84, -111, True), (86, -102, True), (76, -97), (64, -88)], black, line=1.6)
    art.shape([(80, -112), (86, -119), (97, -119), (103, -110), (98, -101), (87, -99)], white)
    art.path("M101-113L119-104L101-103z", "#e9b65a")
    art.shape([(83, -114, True), (88, -121), (97, -121), (100, -115, True), (90, -113)], "#d8433f", line=1.6)
    art.oval(96, -109, 2.4, fill="#2a2433", edge="")
    fan((4, -76), 104)
    art.shape([(-15, -92), (-10, -97), (2, -92), (14, -98), (19, -92), (15, -72, True), (2, -67), (-13, -71, True)],
        "#3f8f8c", line=1.6)
    art.path("M-13-76q14 7 28-1", edge="#ecd091", line=2.4)


def spirit_bird(art, i):
    body, wing = art.shade("#c9fff1", "#57c7bd", "#2f8595"), art.shade("#fff1b8", "#63cdbf", "#2f8595")
    y = -58 - (4 if i == 1 else 0)
    art.oval(0, y, 46, fill=art.glow("#e6fff4", "#a6f2df", clear=(.7, 0)), edge="")
    art.group(move=(0, y))
    lift = -1 if i == 1 else .35
    for a, b in ((12, 26), (22, 12), (30, -2)):
        art.path(f"M-12 6Q-34 {a}-46 {a + b * .3:.0f}", line=7)
        art.path(f"M-12 6Q-34 {a}-46 {a + b * .3:.0f}", edge="#f3cf7c", line=3.8)
        art.oval(-47, a + b * .3, 4.6, fill="#63cdbf", line=1.6)
    art.shape([(4, -4, True), (-2, 30 * lift), (6, 44 * lift, True), (14, 30 * lift), (20, 36 * lift, True), (20, 0,
        True)], "#2f8595")
    art.shape([(-18, 6), (-10, -10), (4, -14), (10, -26), (24, -26), (30, -14), (26, 4), (10, 16), (-8, 15)], body)
    art.path("M17-27Q10-42 18-46M20-27Q20-40 28-42", line=3)
    art.oval(18, -47, 3, fill="#f3cf7c", line=1.5)
    art.oval(29, -43, 3, fill="#f3cf7c", line=1.5)
    art.path("M29-17L41-11L28-8z", "#f0a04b")
    art.oval(22, -15, 3.4, 4.2, "#2a2433", edge="")
    art.oval(23, -16.5, 1.4, fill="#fff", edge="")
    art.oval(16, -8, 3, 2, "#ee8c80", edge="", opacity=.6)
    art.shape([(8, -3, True), (-6, 14 * lift), (-24, 40 * lift, True), (-14, 34 * lift), (-12, 46 * lift, True), (-2,
        34 * lift), (2, 42 * lift, True), (10, 22 * lift),
               (14, 4, True)], wing)
    art.end()


def panda(art, i):
    black, white = "#2f3140", art.shade("#ffffff", "#dfe3e4")
    y = 1 if i == 2 else 0
    art.shape([(-30, -12), (-29, -36 + y), (-14, -50 + y), (12, -50 + y), (28, -36 + y), (31, -12), (16, 0), (-16, 0)],
        white)
    art.shape([(-29, -36 + y, True), (-14, -52 + y), (12, -52 + y), (28, -36 + y, True), (0, -30 + y)], black)
    for x in (-24, 26):
        art.oval(x, -10, 12, 11, black)
        art.oval(x + 1, -8, 5, 4.6, "#e9b7a6", edge="")
    art.group(4 if i == 2 else -2, move=(2, -62 + y))
    for x in (-22, 23):
        art.oval(x, -19, 9, fill=black)
    art.shape([(-30, 2), (-24, -17), (0, -25), (25, -17), (31, 2), (20, 17), (0, 21), (-20, 17)], white)
    art.path("M-18-6q8-6 13 1q0 11-8 12q-9-2-5-13zM24-6q-8-6-13 1q0 11 8 12q9-2 5-13z", black, edge="")
    for x in (-10, 16):
        art.oval(x, 0, 3.2, 3.6, "#fff", edge="")
        art.oval(x + .6, .4, 1.9, 2.4, "#1f1d2b", edge="")
    art.oval(3, 7, 3.6, 2.6, "#1f1d2b", edge="")
    art.path("M3 9.5v2q-3 4-6 1M3 11.5q3 4 6 1" if i == 1 else "M-1 12q4 5 8 0z", "none" if i == 1 else "#a83a4a",
        line=1.7)
    art.oval(-19, 9, 4, 2.6, "#ee8c80", edge="", opacity=.5)
    art.oval(24, 9, 4, 2.6, "#ee8c80", edge="", opacity=.5)
    art.end()
    k = 4 if i == 2 else 0  # the bamboo
    art.group(14 + k, move=(14, -32 - k))
    art.path("M0 16V-30", line=8)
    art.path("M0 16V-30", edge="#86bd62", line=4.6)
    art.path("M-3-4h6M-3-18h6", line=1.6)
    art.path("M2-24q14-12 22-4q-12 8-22 4zM-2-14q-14-6-20 4q12 4 20-4z", "#a6d477", line=1.6)
    art.end()
    art.limb([(-20, -36 + y), (-12, -24 + y), (8, -25 - k)], [15, 14, 13], black)


GOLDEN = (("#fff8e0", "#f0cd84", "#c98f45"), ("#ffffff", "#d8ecea"))  # long feathers, and short ones above them


def feather_wings(art, i, colors=GOLDEN):
    gold, white = art.shade(*colors[0]), art.shade(*colors[1])
    k = 1 if i == 1 else .72  # how far they are spread
    for side in (-1, 1):
        for a, length in ((44, 58), (24, 76), (4, 92), (-15, 106), (-34, 114), (-52, 108)):
            feather(art, (6, -92), 20 + (a - 20) * k, length, 10, gold, side, line=1.8)
        for a, length in ((34, 38), (12, 52), (-10, 66), (-32, 76), (-54, 78)):
            feather(art, (6, -92), 20 + (a - 20) * k, length, 9, white, side, line=1.6)


MORNING = (("#b9fff0", "#4fc3c0", "#3878b0"), ("#ffd6ec", "#c77fc9"))  # upper wings, and lower ones


def butterfly_wings(art, i, colors=MORNING):
    high, low = art.shade(*colors[0], clear=(.95, .9, .9)), art.shade(*colors[1], clear=(.95, .9))
    k = 1 if i == 1 else .78
    for side in (-1, 1):
        s = side * k
        art.shape([(4 * side, -90, True), (30 * s, -80), (62 * s, -72), (66 * s, -46), (52 * s, -30), (46 * s, -12,
            True), (34 * s, -34), (14 * s, -58)], low)
        art.shape([(4 * side, -94, True), (26 * s, -138), (66 * s, -168), (100 * s, -160), (98 * s, -130), (88 * s,
            -100), (60 * s, -80), (24 * s, -80)], high)
        art.path(f"M{6 * side}-93Q{40 * s:.0f}-112 {84 * s:.0f}-150M{6 * side}-92Q{44 * s:.0f}-98 {82 * s:.0f}-112M{6 * side}-86Q{34 * s:.0f}-66 {52 * s:.0f}-42", edge="#eafff8", line=2)
        for x, y, r in ((78, -146, 7), (76, -118, 5), (52, -54, 5)):
            art.oval(x * s, y, r * k, r, "#ffe9a6", line=1.5)


# ---- effects: light without outlines, which may be added to what is behind

def arc(art, i):
    """The way of the blade, around the shoulders of one who strikes to the right."""
    first, last = ((-150, -58), (-118, 22), (-52, 50))[i - 1]
    art.group(move=(10, -84))

    def sickle(r, back, a, b):  # between two circles through the same ends
        (x, y), (u, v) = [(r * math.cos(math.radians(t)), r * math.sin(math.radians(t))) for t in (a, b)]
        return f"M{x:.1f} {y:.1f}A{r} {r} 0 0 1 {u:.1f} {v:.1f}A{back} {back} 0 0 0 {x:.1f} {y:.1f}z"
    outer, middle, inner = ((150, 122, 107), (136, 114, 104), (150, 122, 107))[i - 1]
    art.path(sickle(98, outer, first, last), "#58cfc9", edge="", opacity=(.5, .55, .35)[i - 1])
    art.path(sickle(97, middle, first + 3, last), "#c4fff2", edge="", opacity=(.8, .9, .55)[i - 1])
    art.path(sickle(96, inner, first + 8, last - 1), "#ffffff", edge="", opacity=(.95, 1, .75)[i - 1])
    art.end()


def star(r, inner, n, turn=0):
    d = ""
    for k in range(n * 2):
        a = math.radians(turn + 180 * k / n)
        q = (r * (1 if k % 4 == 0 else .68) if k % 2 == 0 else inner)
        d += f"{'L' if d else 'M'}{q * math.cos(a):.1f} {q * math.sin(a):.1f}"
    return d + "z"


def spark(art, i):
    art.group(move=(0, -60))
    r = (26, 50, 56)[i - 1]
    art.oval(0, 0, r, fill=art.glow("#fff6cf", "#ffc25a", "#ff8a3c", clear=((1, .6, 0), (1, .55, 0),
        (.35, .2, 0))[i - 1]), edge="")
    if i < 3:
        art.path(star(r, r * .24, 6, 12), "#ffd971", edge="")
        art.path(star(r * .66, r * .2, 6, 12), "#ffffff", edge="")
    else:
        art.path(star(30, 5, 4, 30), "#fff0b0", edge="", opacity=.7)
    d = ""
    for k in range(8):
        a = math.radians(k * 45 + 20)
        p, q = ((16, 24), (36, 50), (46, 54))[i - 1]
        d += f"M{p * math.cos(a):.0f} {p * math.sin(a):.0f}L{q * math.cos(a):.0f} {q * math.sin(a):.0f}"
    art.path(d, edge="#fff3c4", line=(3, 3.4, 2.4)[i - 1])
    art.end()


def flame(x, h, w, lean=0):
    return curve([(x, 0), (x - w, -h * .2), (x - w * .8, -h * .48), (x - w * .25 + lean * .4, -h * .72), (x + lean, -h,
        True), (x + w * .55, -h * .62), (x + w * .75, -h * .42),
                  (x + w, -h * .18)])


def fire(art, i):
    h = (60, 136, 112)[i - 1]
    art.oval(0, -h * .42, 76, h * .62, art.glow("#ffd36b", "#ff7a35", clear=(.65, 0)), edge="")
    art.oval(0, -9, (44, 62, 66)[i - 1], 9, "#ff8a3c", edge="", opacity=.55)
    art.group(move=(0, -5))
    side = (.45, .66, .9)[i - 1]
    for x, k, w, lean in ((-40, side * .62, 16, -6), (40, side * .7, 17, 8), (-20, side * .9, 20, 5), (22, side * .85,
        20, -4), (0, 1, 26, 4 if i == 2 else -8)):
        art.path(flame(x, h * k, w, lean), art.shade("#ff9a3d", "#f0512f", "#d63a2c"), edge="", opacity=.8)
    for x, k, w, lean in ((-20, side * .58, 11, 4), (22, side * .54, 11, -3), (0, .68, 16, 4 if i == 2 else -6)):
        art.path(flame(x, h * k, w, lean), "#ffd25c", edge="", opacity=.85)
    art.path(flame(0, h * .38, 9, 2), "#fffbe0", edge="")
    for x, y in ((-34, -.8), (30, -.95), (-10, -1.12), (48, -.6)):
        if i > 1:
            art.oval(x, h * y, 3, fill="#ffd25c", edge="")
    art.end()


def ice(art, i):
    k = (.45, 1, 1)[i - 1]
    art.oval(0, -50, 78, 62, art.glow("#e6fbff", "#86d9f5", clear=(.7, 0)), edge="")
    art.oval(0, -9, 66, 9, "#bdeefb", edge="", opacity=.7)
    for x, h, w, lean in ((-46, 48, 11, -18), (46, 52, 11, 20), (-26, 86, 14, -12), (28, 80, 14, 13), (0, 122, 18, 2),
        (-12, 40, 11, -8), (16, 36, 11, 9)):
        h *= k
        x0, y0 = x, -6
        tip = x + lean, -6 - h
        if i == 3:
            tip = x + lean * 1.3, -6 - h * .62
        s = y0 - h * (.72 if i < 3 else .5)
        art.path(f"M{x0 - w * .6:.0f} {y0}L{x0 + lean * .7 - w:.0f} {s:.0f}L{tip[0]:.0f} {tip[1]:.0f}L{x0 + lean * .7 + w:.0f} {s + 6:.0f}L{x0 + w * .6:.0f} {y0}z", art.shade("#f2fdff", "#7fcdf0", "#4a93cf", clear=(.9, .72, .8)),
                 edge="#e9fbff", line=1.6)
        art.path(f"M{x0 + 1:.0f} {y0}L{x0 + lean * .7:.0f} {s + 4:.0f}L{tip[0]:.0f} {tip[1]:.0f}L{x0 + lean * .7 + w:.0f} {s + 6:.0f}L{x0 + w * .6:.0f} {y0}z", "#ffffff", edge="", opacity=.35)
    if i == 3:
        for x, y, r in ((-52, -78, 7), (-22, -112, 8), (14, -122, 7), (44, -96, 8), (62, -58, 5), (-66, -44, 5)):
            art.path(f"M{x} {y - r}l{r * .7:.0f} {r}l{-r * .7:.0f} {r}l{-r * .7:.0f}{-r}z", "#dff7ff", edge="")


def lightning(art, i):
    bolts = (("M6-176L-8-128L8-130L-6-84",), ("M10-178L-14-120L6-124L-16-66L6-70L-4-6", "M4-124L36-92L28-84L50-48",
    "M-15-68L-44-44L-36-38L-54-16"),
             ("M-10-178L10-116L-8-112L12-58L-4-56L2-6", "M10-60L38-36L32-28L46-8"))[i - 1]
    d = "".join(bolts)
    if i > 1:
        art.oval(0, -12, 70, 12, art.glow("#fff", "#b6a2ff", clear=(.95, 0)), edge="")
        art.oval(0, -24, 40, 34, art.glow("#fff", "#9f8cff", clear=(.8, 0)), edge="")
    art.path(d, edge="#7c6cf0", line=(13, 17, 10)[i - 1], opacity=(.35, .4, .25)[i - 1])
    art.path(d, edge="#c9bcff", line=(7, 9, 5)[i - 1], opacity=.85)
    art.path(d, edge="#ffffff", line=(3, 4.4, 2.2)[i - 1])
    if i > 1:
        art.path("M-30-14l-16-10M28-12l20-8M-14-8l-26 4M18-6l26 2M-22-24l-6-14M24-24l8-12", edge="#efe9ff", line=2.6,
            opacity=.9 if i == 2 else .5)


def guild_banner(art, i):
    """Red cloth with a golden hem on its pole, in the wind."""
    sway = (0, 7, -5)[i - 1]
    art.oval(-52, -6, 46, 7, "#12313a", edge="", opacity=.3)
    art.path("M-52-4V-286", line=13)
    art.path("M-52-4V-286", edge="#b9793a", line=8)
    art.path("M-54-10V-280", edge="#f3cf7c", line=2)
    art.path("M-52-306l11 20-11 12-11-12z", "#f3cf7c")
    cloth = [(-48, -268, True), (0, -276 + sway), (52, -262 - sway), (104, -270 + sway, True), (92 + sway, -214),
        (100 - sway, -160), (92 + sway, -104, True), (66, -122 - sway), (40, -92 + sway, True), (14, -120),
        (-12, -88 - sway, True), (-30, -112), (-48, -96, True)]
    art.shape(cloth, art.shade("#f0604a", "#c9352f", "#8f1f2a"))
    art.shape([(x * .86 + 4, (y + 184) * .86 - 184, *c) for x, y, *c in cloth], "none", edge="#f3cf7c", line=3)
    art.oval(26, -190 + sway * .4, 36, fill=art.shade("#fff0b8", "#f0c25a", "#c98f35"))
    art.group(move=(26, -170 + sway * .4))
    art.path(flame(0, 46, 17, 4), "#c9352f", line=2)
    art.path(flame(1, 24, 8, -2), "#ffd36b", edge="")
    art.end()
    art.path("M-42-262Q-30-190-42-104", edge="#ffffff", line=3, opacity=.35)


def shadow(art):
    art.oval(0, -10.5, 44, 10.5, art.glow("#0f2a2c", "#0f2a2c", "#0f2a2c", clear=(.42, .3, 0), at=(0, .55, 1)), edge="")


# On four legs: box, who draws it, in which coat, how large and how high its head.
RIDDEN, FOXES = ((250, 200), beasts.horse, "1.45", 1.45), ((120, 100), beasts.small_fox, ".62", 2.6)
ON_FOUR_LEGS = {
    "mount-horse": ((240, 200), *RIDDEN[1:], beasts.HORSE), "mount-fire-horse": (*RIDDEN, beasts.FIRE_HORSE),
    "mount-deer": ((240, 236), *RIDDEN[1:], beasts.DEER),
    "mount-tiger": ((240, 180), beasts.tiger, "1.35", 1.55, beasts.TIGER),
    "mount-cloud-tiger": ((240, 180), beasts.tiger, "1.35", 1.55, beasts.CLOUD_TIGER),
    "pet-small-fox": (*FOXES, beasts.WHITE_FOX), "pet-fire-fox": (*FOXES, beasts.FIRE_FOX),
    "pet-nine-tails": (*FOXES, beasts.NINE_TAILS), "pet-moon-fox": (*FOXES, beasts.MOON_FOX),
}
BACK = (240, 220)  # a person's box
OTHERS = (("mount-crane", (240, 180), crane), ("pet-bird", (120, 120), spirit_bird), ("pet-panda", (100, 100), panda),
          ("wings-feather", BACK, feather_wings), ("wings-butterfly", BACK, butterfly_wings))


def all_extras():
    """(name, art)"""
    for i in (1, 2):
        for name, (size, draw, scale, line, coat) in ON_FOUR_LEGS.items():
            pose = dict(beasts.POSES[f"step-{i}"])
            if draw is beasts.horse:
                pose["head"] = (46, -92 + i, 18)
                pose["rump"], pose["chest"] = (pose["rump"][0], pose["rump"][1] - 4), (pose["chest"][0],
                pose["chest"][1] - 4)
            art = Art(*size, line=line)
            art.group(move=(6, 0), scale=scale)  # the saddle above the feet's middle
            draw(art, pose, coat)
            art.end()
            yield f"{name}-{i}", art
        for name, size, draw, *colors in OTHERS:
            art = Art(*size)
            draw(art, i, *colors)
            yield f"{name}-{i}", art
    for i in (1, 2, 3):
        for name, size, draw in (("arc", (240, 220), arc), ("spark", (120, 120), spark), ("fire", (160, 180), fire),
            ("ice", (160, 180), ice), ("lightning", (160, 180), lightning), ("banner", (240, 320), guild_banner)):
            art = Art(*size, lift=0)
            draw(art, i)
            yield f"effect-{name}-{i}", art
    art = Art(90, 22, lift=0)
    shadow(art)
    yield "shadow", art
