"""What one fights. Each stands, strikes, is hit and falls."""
import beasts
import draw
import people
from draw import Art, bend, turned

FRAMES = ("stand-1", "stand-2", "strike-1", "strike-2", "hit-1", "fallen-1")
STEPS = ("step-1", "step-2")  # of those who walk; others hop or float


def towering(make):
    """Frames of a large boss, who falls over as a whole."""
    for name in (*FRAMES, *STEPS):
        draw.digits = 0
        art = Art(420, 330, line=2.4)
        if name == "fallen-1":
            art.group(-84, move=(130, -92))
        make(art, name)
        if name == "fallen-1":
            art.end()
        draw.digits = 1
        yield name, art


def upright(size, make, tall, fall=-84, rest=-22):
    """Frames of one that stands on its feet: hit leans back, fallen lies."""
    for name in (*FRAMES, *STEPS) if make is ape else FRAMES:
        art = Art(*size)
        turn, move = {"hit-1": (-13, (-5, -3)), "fallen-1": (fall, (tall / 2, rest))}.get(name, (0, (0, 0)))
        if make is stone and name == "fallen-1":
            turn = 0
        if turn:
            art.group(turn, move=move)
        make(art, name)
        if turn:
            art.end()
        yield name, art


def eyes(art, name, spots, color, size=3, pupil="#1f1d2b"):
    for x, y in spots:
        if name in ("hit-1", "fallen-1"):
            art.path(f"M{x - size} {y - size}l{2 * size} {2 * size}M{x + size} {y - size}l{-2 * size} {2 * size}",
                line=1.9)
        else:
            art.oval(x, y, size, fill=color, line=1.5)
            art.oval(x + size * .25, y, size * .42, size * .55, pupil, edge="")


def ape(art, name):
    fur = art.shade("#b98a5e", "#7d5440", "#5a3a33", y=(-125, 0))
    low = {"stand-2": 2, "strike-2": 8}.get(name, 0)
    near, far = {"strike-1": ((-42, -132), (34, -136)), "strike-2": ((52, -18), (66, -26)), "hit-1": ((-58, -60),
    (52, -70)), "step-1": ((-2, -14), (66, -20)), "step-2": ((-60, -16), (24, -14)),
                 "fallen-1": ((-40, -14), (52, -40))}.get(name, ((-38, -8), (44, -12)))
    legs = {"step-1": ((16, 0), (-13, -7)), "step-2": ((-11, -7), (15, 0))}.get(name, ((0, 0), (0, 0)))

    def arm(top, hand, side):
        elbow, hand = bend(top, hand, 44, 42, side)
        art.limb([(top[0] * .3, top[1] - 5), (top[0] * .9, top[1]), elbow, hand], [12, 29, 25, 21], fur)
        art.oval(*hand, 11, 9.5, "#d9b394")
        x, y = hand
        art.path(f"M{x - 3:.0f} {y:.0f}v7M{x + 3:.0f} {y:.0f}v7", line=1.4)
    for hip, (ahead, up) in zip((14, -14), legs):
        x = hip + ahead
        art.limb([(hip, -40), (hip + ahead * .6 + 5, -20 + up / 2), (x + 1, -6 + up)], [26, 21, 17], fur)
        art.shape([(x - 8, up, True), (x - 7, up - 8), (x + 4, up - 9), (x + 15, up - 5), (x + 16, up, True)], "#d9b394")
    y = low
    arm((26, -84 + y), far, -1 if name != "strike-1" else 1)
    art.shape([(-24, -28), (-32, -56 + y), (-36, -84 + y), (-22, -104 + y), (4, -108 + y), (28, -100 + y), (35,
        -80 + y), (29, -54 + y),
               (24, -28), (0, -22)], fur)
    art.shape([(-8, -72 + y), (8, -78 + y), (24, -70 + y), (22, -46), (8, -36), (-8, -46)], "#d9b394", line=1.5)
    art.path(f"M8{-74 + y}v12M-3{-60 + y}q11 7 23 0", edge="#a97d62", line=1.8)
    art.group(0, move=(10 + (6 if name == "strike-2" else 0), -106 + y))
    art.shape([(-22, 2), (-22, -14), (-9, -27), (2, -33, True), (7, -27), (19, -22), (25, -6), (21, 12), (4, 19), (-14,
        14)],
              art.shade("#b98a5e", "#8a6046"))
    art.oval(-21, -2, 5.5, 6.5, "#d9b394")
    art.shape([(-13, -6), (-8, -14), (4, -11), (16, -14), (21, -6), (19, 6), (14, 15), (2, 17), (-9, 14), (-13, 4)],
        "#ecc9a8", line=1.6)
    eyes(art, name, ((-3, -4), (12, -4)), "#ffe27a", 3.2)
    art.path("M-10-10L1-7.5M19-10L8-7.5", line=3)
    art.path("M3 1.5l1.5 2M8 1.5l-1.5 2", line=1.4)
    if name.startswith("str") or name == "hit-1":
        art.path("M-5 7Q4 4 14 7Q12 15 4 15T-5 7z", "#8e2f3c", line=1.5)
        art.path("M-3 7l2 4l2-4M9 6.5l2 4l1.5-4z", "#fff", line=.8)
    else:
        art.path("M-4 9Q4 6 13 9", line=1.8)
    art.end()
    arm((-27, -84 + y), near, 1 if name != "strike-1" else -1)


def rock(art, x, y, rx, ry, fill, turn=0, light="#b9c6c2"):
    pts = [turned((x + rx * a, y + ry * b), turn, (x, y)) for a, b in
           ((-1, .15), (-.72, -.72), (-.05, -1), (.7, -.75), (1, -.05), (.74, .8), (-.1, 1), (-.78, .78))]
    art.path("M" + "L".join(f"{a:.0f} {b:.0f}" for a, b in pts) + "z", fill)
    a, b, c = pts[1], pts[2], pts[3]
    art.path(f"M{a[0]:.0f} {a[1]:.0f}L{x - rx * .15:.0f} {y - ry * .4:.0f}L{c[0]:.0f} {c[1]:.0f}L{b[0]:.0f} {b[1]:.0f}z", light, edge="")
    art.path(f"M{a[0]:.0f} {a[1]:.0f}L{b[0]:.0f} {b[1]:.0f}L{c[0]:.0f} {c[1]:.0f}")


def stone(art, name):
    fill = art.shade("#8fa09f", "#5d6d73", "#414f59")
    if name == "fallen-1":
        for x, y, rx, ry, turn in ((40, -38, 15, 14, 20), (-34, -34, 16, 15, 0), (4, -32, 36, 30, 24), (64, -13, 18,
            14, 10), (-66, -13, 19, 14, -8),
                                   (-38, -9, 13, 10, 5), (30, -11, 15, 12, 0)):
            rock(art, x, y, rx, ry, fill, turn)
        art.shape([(-24, -52, True), (-8, -64), (12, -64), (30, -50, True), (16, -52), (8, -44), (-4, -53)], "#7fb069",
            line=1.6)
        rock(art, -6, -17, 22, 18, fill, -14)
        art.path("M-20-20l8 1M-2-23l8-1M-14-8l5-3l5 2l5-4", line=2.2)
        return
    y = {"stand-2": 2, "strike-2": 5}.get(name, 0)
    near, far = {"strike-1": ((-52, -118), (56, -46)), "strike-2": ((58, -34), (48, -72)), "hit-1": ((-62, -70),
    (58, -82))}.get(name, ((-54, -30 + y), (56, -34 + y)))
    rock(art, 18, -12, 15, 13, fill)
    rock(art, -18, -12, 16, 13, fill, 8)
    rock(art, (36 + far[0]) / 2, (-80 + far[1]) / 2, 12, 12, fill, 20)
    rock(art, *far, 18, 17, fill, 10)
    rock(art, 0, -56 + y, 41, 38, fill)
    art.shape([(-35, -76 + y, True), (-20, -92 + y), (0, -95 + y), (30, -86 + y, True), (24, -77 + y), (12, -82 + y),
        (4, -72 + y), (-8, -82 + y),
               (-20, -73 + y)], "#7fb069", line=1.6)
    art.oval(4, -50 + y, 17, fill=art.glow("#d8fff2", "#53d6c0", "#53d6c0", clear=(1, .8, 0)), edge="")
    art.path(f"M4{-61 + y}v21M-6{-53 + y}q10-5 20 0M-3{-44 + y}h14", edge="#eafff8", line=2.6)
    rock(art, 8, -104 + y, 24, 20, fill, 5)
    art.path(f"M-14{-112 + y}L5{-107 + y}L30{-112 + y}", line=4)
    if name in ("hit-1", "fallen-1"):
        art.path(f"M-5{-102 + y}h9M13{-102 + y}h9", edge="#53d6c0", line=2.5)
    else:
        art.path(f"M-6{-106 + y}l10 3l-2 5h-7zM24{-106 + y}l-10 3l2 5h6z", "#7ff3de", line=1.6)
    art.path(f"M0{-92 + y}l5-3l5 3l5-3l5 3", line=2)
    rock(art, (-38 + near[0]) / 2, (-82 + near[1]) / 2, 13, 13, fill, 30)
    rock(art, *near, 20, 19, fill, -10)


def tree(art, name):
    bark = art.shade("#a9825a", "#7a5640", "#553b34", y=(-110, 0))
    y = {"stand-2": 1.5, "strike-2": 3}.get(name, 0)
    tilt = {"strike-1": -7, "strike-2": 12}.get(name, 0)
    near, far = {"strike-1": ((-64, -112), (48, -122)), "strike-2": ((-62, -92), (84, -50)), "hit-1": ((-66, -44),
    (58, -100)),
                 "fallen-1": ((-50, -40), (50, -70))}.get(name, ((-56, -50 + y * 2), (60, -54 + y * 2)))

    def arm(top, hand, side):
        elbow, hand = bend(top, hand, 34, 36, side)
        x, y = hand
        dx, dy = (x - elbow[0]) / 36, (y - elbow[1]) / 36
        for a in (-38, 0, 38):
            fx, fy = turned((dx * 17, dy * 17), a)
            art.limb([(x - dx * 5, y - dy * 5), (x + fx, y + fy)], [6, 2], bark, line=1.7)
        art.limb([top, elbow, hand], [16, 11, 8], bark)
        art.oval(elbow[0], elbow[1] - 4, 7, 5, "#8cc16b", line=1.6)
    art.shape([(-16, -26, True), (-24, -12), (-40, -5), (-46, 0, True), (-24, -1), (-12, -4), (-6, 0, True), (6, -5),
        (14, 0, True), (24, -4),
               (44, 0, True), (36, -6), (24, -13), (17, -26, True)], bark, closed=False)
    art.group(tilt, about=(0, -20)) if tilt else art.group()
    arm((20, -68), far, -1)
    leaf = art.shade("#b5dc86", "#6fae62", "#3f7d55", y=(-165, -85))
    art.shape([(-14, -92), (-46, -90 + y), (-56, -108 + y), (-44, -126 + y), (-36, -146 + y), (-10, -152 + y), (4,
        -164 + y), (30, -156 + y),
               (40, -140 + y), (58, -126 + y), (56, -102 + y), (34, -90 + y)], leaf)
    art.shape([(-19, -22, True), (-17, -50), (-24, -84), (-30, -100, True), (-12, -94), (-4, -108, True), (6, -95),
        (24, -104, True), (22, -82),
               (18, -50), (20, -22, True)], bark, closed=False)
    art.stroke([(-38, -112 + y), (-28, -108 + y), (-20, -116 + y)], "#d7efaa", 2.2)
    art.stroke([(14, -136 + y), (24, -131 + y), (34, -138 + y)], "#d7efaa", 2.2)
    for x, z in ((-30, -132), (40, -116), (2, -146)):
        art.oval(x, z + y, 4, fill="#f08a6b", line=1.5)
    if name in ("hit-1", "fallen-1"):
        art.path("M-10-74l9 4l-9 4M19-74l-9 4l9 4", line=2.2)
    else:
        art.path("M-12-78L0-71Q-2-62-8-64T-12-78zM21-78L9-71Q11-62 17-64T21-78z", "#33222a")
        art.oval(-5, -69, 2.4, fill="#ffd84f", edge="")
        art.oval(14, -69, 2.4, fill="#ffd84f", edge="")
    deep = -40 if name.startswith("strike") else -47
    art.path(f"M-8-55L-2-52L4-55L10-52L17-55Q15{deep} 4{deep}T-8-55z", "#33222a")
    art.stroke([(-10, -36), (-9, -28), (-12, -22)], None, 1.5)
    art.stroke([(10, -38), (9, -30), (11, -24)], None, 1.5)
    arm((-21, -68), near, 1)
    art.end()


def tube(art, pts, width, color, belly=None):
    art.stroke(pts, None, width + 4)
    art.stroke(pts, color, width)
    if belly:
        art.stroke(pts, belly, width * .3)


def snake(art, name):
    green, dark, pale = "#57b07c", "#2f7a63", "#e9efb0"
    hx, hy, turn = {"stand-1": (20, -96, 0), "stand-2": (23, -93, 3), "strike-1": (-6, -104, -12),
                    "strike-2": (64, -62, 10), "hit-1": (-18, -94, -38), "fallen-1": (62, -10, 8)}[name]
    down = name == "fallen-1"
    art.group(move=(0, -2))
    art.limb([(-38, -8), (-58, -10), (-70, -22), (-80, -20)], [14, 10, 6, 2], dark)
    tube(art, [(-44, -14), (-20, -25), (20, -25), (44, -14), (20, -9), (-20, -9), (-44, -14)], 17, green)
    art.path("M-30-9q4 4 0 7M-10-7q4 4 0 7M8-7q4 4 0 7M27-9q4 4 0 7", edge=dark, line=4)
    if not down:
        tube(art, [(-31, -30), (-12, -39), (14, -39), (31, -30), (12, -24), (-12, -24), (-31, -30)], 16, green)
        art.path("M-20-23q4 5 0 9M-2-20q4 5 0 9M16-22q4 5 0 9", edge=dark, line=4)
        neck = [(-12, -40), (-22, -62), (hx * .5 - 14, hy * .6 - 28), (hx, hy)] if name != "strike-2" else [(-12, -40),
        (-10, -70), (24, -82), (hx, hy)]
    else:
        neck = [(10, -24), (34, -30), (46, -14), (hx, hy)]
    art.limb(neck, [20, 19, 19, 17], green)
    art.stroke([(x + 4, y + 1) for x, y in neck], pale, 6)
    art.group(turn, move=(hx, hy))
    if not down:
        art.shape([(-8, -16), (-23, -4), (-22, 14), (-8, 26), (2, 16), (10, 26), (20, 12), (14, -8)], dark)
        art.shape([(-4, -8), (-12, 4), (-6, 18), (2, 12), (8, 18), (12, 4)], pale, line=1.5)
    wide = name in ("strike-2", "hit-1")
    if wide:
        art.path("M4 4L30 20Q14 22 0 10z", "#e9efb0")
        art.path("M6 2L32 4L26 18L6 8z", "#a83a4a", line=1.5)
    art.path("M26 5q8 0 12 4l5-3M38 9l3 5", edge="#d8433f", line=2.2)
    art.shape([(-15, -4), (-8, -15), (6, -16), (20, -9), (31, -3), (31, 4), (18, 8), (0, 10), (-12, 7)], green)
    if wide:
        art.path("M27 5l-1 9l-4-8z", "#fff", line=1.2)
    art.path("M31 3Q18 7 6 4", line=1.6)
    art.path("M-6-12l6-8l4 6l7-5l1 8", "#f0c95c", line=1.6)
    if name in ("hit-1", "fallen-1"):
        art.path("M6-8l7 3l-7 3", line=2)
    else:
        art.path("M5-9Q12-10 17-4Q8-1 5-9z", "#ffd34d", line=1.5)
        art.oval(11, -6, 1.2, 2.4, "#1f1d2b", edge="")
    art.end()
    art.end()


def ghost(art, name):
    cloth = art.shade("#f6fbff", "#cfe2f0", "#8fb5d6", "#8fb5d6", y=(-105, -6), at=(0, .45, .8, 1), clear=(1, 1, .9,
    .15))
    y = {"stand-2": -3, "strike-1": -6, "fallen-1": 6}.get(name, 0)
    s = {"stand-2": 4, "strike-2": -10, "hit-1": 8}.get(name, 0)
    lean = {"strike-1": -8, "strike-2": 14}.get(name, 0)
    hand, other = {"strike-1": ((-40, -112), (30, -96)), "strike-2": ((38, -66), (54, -94)), "hit-1": ((-44, -60),
    (34, -92)), "fallen-1": ((8, -52), (34, -92))}.get(
        name, ((-36, -72 + y), (32, -66 + y)))
    art.group(lean, about=(0, -40)) if lean else art.group()
    art.oval(0, -60, 56, 66, art.glow("#d9f4ff", "#a9dcf5", clear=(.55, 0)), edge="")
    art.shape([(-20, -100 + y), (20, -100 + y), (25, -60), (22, -34 + y), (12, -20 + y, True), (8, -34 + y), (0,
        -28 + y), (-24, -16 + y), (-52 - s, -22 + y + s, True), (-36, -38),
               (-27, -62)], "#2b2a40")
    art.limb([(12, -84 + y), (24, -76 + y), other], [14, 18, 22], cloth, tip=False)
    x, z = other
    art.path(f"M{x - 2:.0f} {z - 5:.0f}l12-3M{x:.0f} {z:.0f}l13 1M{x - 1:.0f} {z + 5:.0f}l11 5", edge="#eaf4fa", line=3)
    art.shape([(-14, -92 + y), (12, -92 + y), (19, -66 + y), (27, -34 + y), (22, -16 + y), (30, -4 + y, True), (8,
        -12 + y), (-2 - s, -3 + y, True), (-12, -14 + y),
               (-32 - s, -6 + y + s * .3, True), (-24, -26), (-20, -58 + y)], cloth)
    art.path(f"M-8{-86 + y}L4{-66 + y}L13{-88 + y}", edge="#6f93bf", line=3.4)
    art.path(f"M-17{-58 + y}Q2{-52 + y} 20{-60 + y}", edge="#6f93bf", line=6)
    # The face under long hair.
    art.group(0, move=(3, -108 + y))
    art.shape([(-17, -4), (-10, 12), (3, 17), (14, 10), (17, -4), (6, -15), (-8, -14)], "#eef3f7")
    if name in ("hit-1", "fallen-1"):
        art.path("M2 1l8 3l-8 3", line=2)
    else:
        art.oval(7, 2, 3.6, 4.6, "#2b2a40", edge="")
        art.oval(7.5, 2, 1.6, 2.2, "#e2525c", edge="")
        art.oval(-6, 3, 3, 4, "#2b2a40", edge="")
    art.oval(4, 11, 2 if not name.startswith("strike") else 4, 2.2 if not name.startswith("strike") else 4.4,
        "#5b3a55", edge="")
    art.shape([(-15, 14, True), (-21, -6), (-12, -20), (3, -23), (17, -17), (22, -2), (20, 18, True), (15, 4), (9, -8),
        (5, -12, True), (1, -2),
               (-2, 14), (-6, 30, True), (-12, 24)], "#2b2a40")
    art.end()
    # The lantern hangs from its stick.
    x, z = hand
    art.limb([(-14, -84 + y), (-26, -80 + y), hand], [14, 18, 22], cloth, tip=False)
    art.path(f"M{x + 8:.0f} {z + 5:.0f}L{x - 26:.0f} {z - 14:.0f}", line=4)
    art.oval(x, z, 4.6, fill="#eef3f7", line=1.5)
    art.group(-lean, move=(x - 26, z - 14))
    big = 34 if not name.startswith("strike") else 44
    art.path("M0 0v9", line=1.6)
    art.oval(0, 22, big, fill=art.glow("#ffe9a0", "#ffb648", clear=(.75, 0)), edge="")
    art.oval(0, 22, 13, 14, art.shade("#ffdf86", "#ee7a45"))
    art.path("M-5 9q-6 13 0 26M5 9q6 13 0 26", edge="#b34a35", line=1.3)
    art.path("M-7 9H7M-7 35H7", line=5)
    art.path("M-7 9H7M-7 35H7", edge="#ecd091", line=2.4)
    art.path("M0 38v9", edge="#d8433f", line=3)
    art.end()
    art.end()


def toad(art, name):
    skin = art.shade("#b58ad0", "#7f58a5", "#573c7d", y=(-85, 0))
    x, y, turn = {"stand-2": (0, 2, 0), "strike-1": (-8, 1, 4), "strike-2": (10, -14, -12), "hit-1": (-6, -4,
    -14)}.get(name, (0, 0, 0))
    wide = name in ("strike-2", "hit-1")
    if name == "fallen-1":
        art.group(scale="1.1 .68")
    for fx in (34, -14):
        art.shape([(fx - 6, 0, True), (fx - 4, -10), (fx + 8, -16), (fx + 16, -6), (fx + 23, 0, True)], "#573c7d")
    art.group(turn, about=(0, -20), move=(x, y)) if (x, y, turn) != (0, 0, 0) else art.group()
    art.shape([(-50, -10), (-54, -32), (-38, -56), (-14, -66), (12, -70), (40, -60), (54, -40), (52, -18), (34, -6),
        (-10, -3), (-36, -3)], skin)
    art.shape([(-4, -24), (20, -22), (51, -30), (50, -16), (34, -7), (10, -5), (-8, -10)], "#f1e3a4", line=1.6)
    for ex, ey, r in ((38, -66, 11), (8, -72, 13)):
        art.oval(ex, ey, r, fill=skin)
        if name in ("hit-1", "fallen-1"):
            art.path(f"M{ex - 6} {ey}q6 6 12 0", line=2.2)
        else:
            art.oval(ex + 1, ey - 1, r - 4, fill="#ffd34d", line=1.6)
            art.path(f"M{ex - 3} {ey - 1}h8", line=3.4)
    if wide:
        art.path("M-4-38Q24-48 53-42Q56-16 28-14T-4-38z", "#8e2f3c")
        if name == "strike-2":
            art.path("M30-24Q60-14 82-30Q90-36 94-28T82-18Q56-4 24-18z", "#ef7f8b")
        else:
            art.path("M12-20Q28-32 44-22Q30-12 12-20z", "#ef7f8b", line=1.4)
    else:
        art.path("M-6-38Q24-24 53-42", line=2.4)
        art.path("M44-52l2 2M36-53l1 2", line=2.4)
    if name == "fallen-1":
        art.path("M30-34Q48-38 58-24T74-6Q60 4 50-10T30-34z", "#ef7f8b")
    for wx, wy, r in ((-34, -44, 5), (-20, -56, 4), (-22, -38, 3.4), (-42, -30, 3.4), (-8, -58, 3)):
        art.oval(wx, wy, r, fill="#d9b3e6", line=1.5)
    art.shape([(-16, -14), (-20, -32), (-36, -36), (-50, -24), (-52, -8), (-40, -2), (-22, -2)], skin)
    art.end()
    art.shape([(-50, 0, True), (-44, -8), (-24, -9), (-10, -5), (-4, 0, True)], skin)
    if name not in ("strike-2", "hit-1"):
        art.limb([(8, -22), (4, -12), (10, -5)], [15, 12, 11], skin, tip=False)
    art.shape([(0, 0, True), (3, -8), (14, -9), (24, -4), (28, 0, True)], skin)
    if name == "fallen-1":
        art.end()


def bat(art, name):
    fur, skin = "#4b3b62", art.shade("#e0637a", "#8e3560", "#5b2a55")
    up = {"stand-1": 1, "stand-2": 0, "strike-1": 1.25, "strike-2": .25, "hit-1": .7, "fallen-1": -.15}[name]
    y = {"stand-1": -64, "stand-2": -70, "strike-1": -80, "strike-2": -52, "hit-1": -66, "fallen-1": -27}[name]
    art.group({"strike-2": 18, "hit-1": -20}.get(name, 0), move=(0, y))
    down = [(8, -6), (34, -16), (74, 6), (60, 10), (56, 28), (42, 18), (32, 30), (22, 18), (10, 14)]
    high = [(8, -6), (30, -40), (78, -58), (68, -36), (70, -16), (52, -18), (44, 2), (28, -2), (10, 14)]
    if name == "fallen-1":
        down = [(8, -6), (34, -8), (78, 8), (62, 8), (58, 16), (44, 10), (32, 16), (22, 10), (10, 14)]
    pts = [(a[0] + (b[0] - a[0]) * up, a[1] + (b[1] - a[1]) * up, i % 2 == 0 or i == 1) for i, (a,
    b) in enumerate(zip(down, high))]
    for side in (1, -1):
        wing = [(x * side, z, c) for x, z, c in pts]
        art.shape(wing, skin)
        w = wing[1]
        art.path(f"M{w[0]:.0f} {w[1]:.0f}L{wing[4][0]:.0f} {wing[4][1]:.0f}M{w[0]:.0f} {w[1]:.0f}L{wing[6][0]:.0f} {wing[6][1]:.0f}", line=1.8)
        art.path(f"M{8 * side}-6L{w[0]:.0f} {w[1]:.0f}L{wing[2][0]:.0f} {wing[2][1]:.0f}", edge=fur, line=4)
    art.path("M-6 20l-3 9M6 20l3 9", line=3)
    for side in (1, -1):
        art.path(f"M{4 * side}-16Q{10 * side}-38 {22 * side}-42Q{24 * side}-20 {15 * side}-6z", fur)
        art.path(f"M{10 * side}-17Q{13 * side}-30 {19 * side}-34Q{19 * side}-20 {14 * side}-11z", "#e0637a", edge="")
    art.shape([(-19, 0), (-14, -15), (0, -20), (14, -15), (19, 0), (15, 14), (6, 24), (0, 21), (-6, 24), (-15, 14)],
        fur)
    art.shape([(-9, 14), (0, 9), (9, 14), (4, 21), (-4, 21)], "#8c76a3", edge="")
    eyes(art, name, ((-6, -5), (9, -5)), "#ffe45c", 4.4)
    art.path("M-13-12L-2-8M16-12L5-8", line=2.4)
    if name in ("strike-1", "strike-2", "hit-1"):
        art.path("M-7 3Q2 0 11 3Q9 14 2 14T-7 3z", "#8e2f3c", line=1.5)
        art.path("M-5 3l2.5 6l2.5-6M5 3l2 6l2.5-6z", "#fff", line=1)
    else:
        art.path("M-6 4Q2 8 10 4", line=1.8)
        art.path("M-4 5l2 5l2-4zM5 6l2 4l1.5-5z", "#fff", line=1)
    art.end()


def tortoise(art, name):
    skin = art.shade("#c3c98a", "#8b9a63", "#61754f", y=(-75, 0))
    shell = art.shade("#5fb3a6", "#33786f", "#1f4f55", y=(-92, -14))
    y = {"stand-2": 1.5, "strike-1": 4, "step-1": 1}.get(name, 0)
    stride = {"step-1": 8, "step-2": -8}.get(name, 0)
    down = name == "fallen-1"
    hx, hy, turn = {"stand-1": (62, -54, 0), "stand-2": (63, -50, 3), "step-1": (65, -53, 2),
    "step-2": (62, -55, -1), "strike-1": (50, -34, 4), "strike-2": (86, -56,
    -4), "hit-1": (48, -26, 12),
                    "fallen-1": (60, -40, -14)}[name]
    if down:
        art.path('M0 0', line=1)
        art.body.pop()
        art.body.append('<g transform="translate(0 -92)scale(1 -1)">')
    art.limb([(-44, -20), (-60, -14), (-68, -8)], [12, 7, 2], skin)
    for x, ahead in ((40, stride), (-20, -stride)):
        up = min(0, ahead) / 2
        art.limb([(x, -24), (x + 2 + ahead / 2, -12 + up), (x + 3 + ahead, -5 + up)], [20, 18, 18], "#61754f")
    art.limb([(30, -26), (hx * .5 + 20, -28 + (hy + 28) * .3), (hx - 4, hy + 4)], [24, 20, 17], skin)
    art.shape([(-56, -24, True), (-52, -52 + y), (-30, -80 + y), (0, -90 + y), (28, -80 + y), (46, -54 + y), (50, -26,
        True), (0, -18)], shell)
    # Plates.
    art.path(f"M-18{-72 + y}L6{-74 + y}L18{-54 + y}L6{-36 + y}L-20{-36 + y}L-32{-54 + y}z", "#86cdbb", line=1.8)
    art.path(f"M-11{-66 + y}H1L9{-54 + y}L1{-43 + y}H-13L-22{-54 + y}z", "#e9cf94", line=1.6)
    art.path(f"M-18{-72 + y}L-23{-84 + y}M6{-74 + y}L11{-88 + y}M18{-54 + y}H46M-32{-54 + y}H-52M6{-36 + y}L12-22M-20{-36 + y}L-25-22", line=1.8)
    art.shape([(-60, -22), (-50, -29), (0, -23), (46, -31), (56, -24), (48, -14), (0, -9), (-50, -13)], "#e9cf94")
    for x, ahead in ((26, -stride), (-36, stride)):
        up = min(0, ahead) / 2
        art.limb([(x, -18), (x + 2 + ahead / 2, -10 + up), (x + 3 + ahead, -7 + up)], [22, 20, 20], skin)
        art.path(f"M{x + 1 + ahead}{up - 1:+g}v-4M{x + 8 + ahead}{up - 1:+g}v-4", line=1.5)
    art.group(turn if not down else -turn, move=(hx, hy))
    if name == "strike-2":
        art.path("M2 6L20 16Q8 20-4 12z", skin)
        art.path("M2 4L22 5L17 14L2 10z", "#8e2f3c", line=1.4)
    art.shape([(-14, 0), (-10, -13), (4, -17), (18, -10), (25, 0), (21, 6), (6, 9), (-8, 9)], art.shade("#c3c98a",
        "#93a168"))
    art.path("M23 4Q14 7 6 3", line=1.7)
    if name in ("hit-1", "fallen-1"):
        art.path("M6-7l7 3l-7 3", line=2)
    else:
        art.oval(9, -5, 3.8, fill="#fff3bf", line=1.4)
        art.oval(10, -5, 1.8, fill="#1f1d2b", edge="")
    art.shape([(4, -12, True), (12, -13), (17, -9), (10, -10), (0, -6), (-10, -4, True)], "#fff", line=1.3)
    art.shape([(2, 8, True), (12, 6, True), (13, 16), (8, 28, True), (2, 18)], "#fff", line=1.5)
    art.end()
    if down:
        art.end()


BANDIT = dict(robe=("#a8635a", "#7a3d45", "#4d2a3a"), under="#d9c9a8", legs="#3b3442", boot="#2b2530", hair="#2a2228",
    skin="#dfae88",
              shade="#b98462", gold="#c9a55e", long=False)


def sabre(art, at, angle, wear):
    art.group(angle, move=at)
    art.shape([(8, -4, True), (34, -6), (56, -14), (66, -22, True), (66, -4), (52, 6), (30, 7), (8, 4, True)],
        art.shade("#f5fbfb", "#9db8c2"))
    art.stroke([(14, 2), (36, 1), (56, -6)], "#7f9fab", 1.2)
    art.path("M-13-2H7V2.5H-13z", "#7a3b35", line=1.5)
    art.path("M5-8h4.5v16H5z", "#c9a55e", line=1.5)
    art.path("M-13 0q-7 3-6 11", edge="#d8433f", line=3)
    art.end()


def bandit_head(art, p, wear, back, at):
    art.group(p["lean"] * .5 + p["nod"], move=at)
    art.shape([(-15, -4), (-14, 9), (-5, 17), (4, 18), (12, 14), (16, 5), (15, -8)], wear["skin"], line=1.7)
    if p["face"] in ("hurt", "shut"):
        art.path("M-7 0l5 2l-5 2M12 0l-5 2l5 2", line=1.7)
    else:
        art.path("M-8-1l7.5 3q-6 4-7.5-3zM13-1l-6 3q5 3.5 6-3z", "#fff", line=1.2)
        art.path("M-4 1.5v2M9.5 1.5v2", line=2.2)
        art.path("M-9-4L0 0M14-4L7 0", line=2.6)
    art.shape([(-16, 6, True), (0, 8.5), (16, 4, True), (15, 14), (6, 22), (-6, 21), (-15, 15)], "#c8453c")
    art.path("M-10 12q8 4 20 0", edge="#8e2f3c", line=1.5)
    art.shape([(-15, 10, True), (-26 - p["sway"], 14), (-31 - p["sway"], 24, True), (-21, 21), (-14, 16, True)],
        "#c8453c")
    # A hat of straw.
    art.shape([(-34, -2), (-24, -12), (0, -32, True), (26, -13), (38, -4), (22, -4), (0, -2), (-20, 0)],
        art.shade("#f1d894", "#c08f4e"))
    art.path("M0-32L-12-2M0-32L13-4M0-32L-26-3M0-32L29-6", edge="#8a6236", line=1.2)
    art.end()


def bandit():
    front = people.FRONT
    for name, p in (("stand-1", dict(front["stand"][0], blade=154)), ("stand-2", dict(front["stand"][1], blade=157)),
                    ("step-1", dict(people.walk(1, False), blade=150)), ("step-2", dict(people.walk(4, False), blade=158)),
                    ("strike-1", front["blow"][0]), ("strike-2", front["blow"][2]), ("hit-1", front["hit"][0]),
                    ("fallen-1", people.pose(near=(-9, -1), far=(9, -3), hand=(-25, -66), other=(30, -104),
                    face="shut", blade=82, sway=-4, nod=7))):
        yield name, people.person(BANDIT, p, held=sabre, top=bandit_head, down=name == "fallen-1")


def rim(art, d, fill, gold="#e0b662"):
    """Plates of armour with a golden border."""
    art.path(d, line=7)
    art.path(d, fill, edge=gold, line=3.4)


def rings(art, rows, color, width=7, gap=8.5):
    """Rows of scales."""
    d = "".join(f"M{a} {y}H{b}" for a, b, y in rows)
    art.body.append(f'<path d="{d}" stroke="{color}" stroke-width="{width}" stroke-dasharray=".1 {gap}"/>')


def general(art, name):
    plate, cape = art.shade("#5d6480", "#2b2c44"), art.shade("#c73f3f", "#5e1f35")
    gold, cloth, bone = art.shade("#ffe9a6", "#d39a45"), "#33283f", "#f4e6c6"
    lean, dx, dy, hand, angle, grip, far, s = {
        "stand-1": (0, 0, 0, (-84, -118), -88, 0, (66, -112), 0), "stand-2": (0, 0, 2, (-84, -116), -88, 0, (68, -109),
        6),
        "strike-1": (-9, -6, 3, (-72, -190), -122, 0, (70, -150), -8), "strike-2": (13, 16, 12, (44, -122), 14, -10,
        (66, -98), 16), "step-1": (3, 2, 2, (-82, -116), -88, 0, (68, -110), 8), "step-2": (3, 2, 0, (-86, -118), -86,
        0, (64, -113), 2),
        "hit-1": (-14, -8, 4, (-84, -124), -92, 0, (74, -170), -14), "fallen-1": (0, 0, 0, (-66, -96), -84, -30,
        (70, -130), -6)}[name]
    near, other = {"strike-2": ((-50, 0), (54, -4)), "step-1": ((22, 0), (-26, -14)),
                   "step-2": ((-52, -10), (50, -4))}.get(name, ((-34, 0), (32, -4)))
    art.group(lean, about=(0, -100), move=(dx, dy))
    # Flags at his back, and the cape.
    if name != "fallen-1":
        art.path("M-24-150L-92-262M-30-150L-122-222M28-150L92-262M32-150L118-222", line=4)
        k = s // 3
        art.path(f"M-92-262l{-34 - k} 22l48 26zM-122-222l{-34 - k} 22l48 26zM92-262l{34 - k} 22l-48 26zM118-222l{34 - k} 22l-48 26z", cape)
        art.path("M-97-248l-11 7l18 9zM-127-208l-11 7l18 9zM97-248l11 7l-18 9zM123-208l11 7l-18 9z", "#ecd091", edge="")
    art.path(f"M-36-180H36Q58-120 {74 - s}-18L{48 - s}-26L{26 - s}-8L{-6 - s}-22L{-38 - s}-6L{-60 - s}-24L{-90 - s}-14Q-58-110-36-180z", cape)
    art.end()
    shins = ""
    for (x, y), hip in ((other, 18), (near, -18)):
        knee = (x * .5 + hip + 4 * (1 if hip > 0 else 0) + dx * .5, -56)
        art.limb([(hip + dx, -100 + dy), knee, (x, y - 12)], [42, 34, 24], cloth)
        art.shape([(x - 15, y, True), (x - 14, y - 16), (x + 12, y - 16), (x + 22, y - 10), (x + 34, y - 14, True),
            (x + 30, y, True)], "#2a2233")
        k = knee[0]
        shins += f"M{x - 13} {y - 17}L{k - 15:.0f}-56L{k:.0f}-69L{k + 15:.0f}-56L{x + 12} {y - 17}z"
    rim(art, shins, plate)
    art.group(lean, about=(0, -100), move=(dx, dy))

    def arm(top, hand, side):
        elbow, hand = bend(top, hand, 44, 44, side)
        art.limb([top, elbow, hand], [34, 30, 22], cloth)
        a, b = [(elbow[0] * (1 - t) + hand[0] * t, elbow[1] * (1 - t) + hand[1] * t) for t in (.3, .75)]
        d = f"M{a[0]:.0f} {a[1]:.0f}L{b[0]:.0f} {b[1]:.0f}"
        art.path(d, line=27)
        art.path(d, edge="#d9a850", line=22)
        return hand
    hx, hy = arm((44, -164), far, -1)
    art.path(f"M{hx - 10:.0f} {hy - 6:.0f}q10-10 30 0l-9 6l9 6l-11 2l4 9q-20 2-23-23z", "#c9493d")
    # Skirt of scales, trunk and belt.
    rim(art, "M4-116H38L52-66L30-44L6-64zM-38-116H-2L-4-62L-28-40L-54-62z", plate)
    rings(art, [(-34, -6, -102), (-40, -6, -92), (-43, -8, -82), (-44, -8, -72), (10, 38, -102), (11, 42, -92), (11,
    46, -82), (12, 46, -72)], "#8b93ad")
    art.path("M-11-112H13L9-48L1-38L-7-48z", cape)
    rim(art, "M-33-114Q-46-144-40-174L-14-187H18L41-174Q46-144 32-114z", plate)
    rings(art, [(-26, 30, -126), (-32, 34, -136)], "#8b93ad")
    art.oval(2, -158, 15, fill=gold)
    art.oval(2, -158, 9, fill="#f0723d", line=1.5)
    art.path("M-35-115H34", line=17)
    art.path("M-35-115H34", edge="#d9a850", line=12)
    art.path("M-14-124Q1-134 16-124L12-106L1-99L-10-106z", gold)
    art.path("M-7-118l5 3M9-118l-5 3M-5-108l3 3l3-3l3 3l3-3", line=2)
    # The head.
    hurt = name in ("hit-1", "fallen-1")
    art.group(-lean * .6 + (-8 if hurt else 0), move=(5, -206))
    for d in ("M-10-36Q-30-96-84-78", "M14-36Q40-98 94-74"):
        art.path(d, line=8)
        art.path(d, edge="#e9b65a", line=4.6)
    art.shape([(-18, -14, True), (-42, -20), (-54, -42), (-46, -66, True), (-40, -46), (-28, -36), (-8, -30, True)],
        bone)
    art.shape([(20, -14, True), (42, -20), (53, -42), (47, -64, True), (40, -46), (30, -36), (12, -30, True)], bone)
    art.oval(1, 2, 25, 26, "#d5503f")
    art.path("M-25 2Q-12 18 4 9Q18 18 28 0Q34 30 22 46L16 40L6 68L-4 44L-16 58Q-30 30-25 2z", "#2b2236")
    art.path("M-10 17Q4 12 18 16Q14 26 4 26T-10 17z" if name.startswith("strike") else "M-8 18Q4 14 16 17L4 21z",
        "#7d1f2c")
    art.path("M-8 20l1-11l6 9zM17 19l-1-11l-6 9z", "#fff", line=1.5)
    if hurt:
        art.path("M-13-3l9 4l-9 3M20-3l-8 4l8 3", line=2.6)
    else:
        art.path("M-17-5L0 3Q-9 13-17-5zM25-5L9 3Q18 13 25-5z", "#ffe45c")
        art.path("M-7 2v2M16 2v2", line=3.5)
    art.path("M0 1L-13-9L-27-13L-19-5zM9 1L21-9L33-14L26-5z", "#fff", line=1.6)
    art.shape([(-27, -4, True), (-27, -24), (-12, -39), (4, -43), (21, -37), (30, -22), (29, -4, True), (16, -13), (5,
        -5, True), (-8, -13)], gold)
    art.path("M4-43V-20M-18-33Q-12-22-14-12M25-31Q20-22 21-12", line=1.6)
    art.oval(4, -20, 5.5, fill="#d8433f")
    art.path("M4-43Q-8-54 2-68Q16-56 4-43z", "#d8433f")
    art.end()
    # The weapon in the near hand, and the shoulders.
    x, y = bend((-46, -166), hand, 44, 44, 1)[1]
    art.group(angle, move=(x, y))
    a, b = -92 - grip, 84 - grip
    art.path(f"M{a} 0H{b}", line=9)
    art.path(f"M{a} 0H{b}", edge="#8a3f3a", line=5)
    art.shape([(b - 6, -8, True), (b + 18, -26), (b + 44, -30), (b + 68, -14, True), (b + 40, -8), (b + 22, 10),
        (b - 6, 8, True)], "#d3e6ea")
    art.path(f"M{b + 2} 6Q{b + 20} 0 {b + 34}-12", edge="#7fa0b0", line=2)
    art.path(f"M{b - 9}-9V9", edge="#d9a850", line=7)
    art.path(f"M{b - 12} 6q-12 6-10 20", edge="#d8433f", line=6)
    art.end()
    arm((-46, -166), hand, 1)
    art.oval(x, y, 12, 11, "#c9493d")
    art.path("M66-182L82-216L42-190zM-66-182L-82-216L-42-190z", bone)
    rim(art, "M28-188Q66-200 73-170L70-144L34-156zM-28-188Q-66-200-73-170L-70-144L-34-156z", plate)
    art.path("M64-162L36-170M-64-162L-36-170", edge="#d9a850", line=3)
    art.end()


def all_monsters():
    """(monster, frame, art)"""
    for monster, make in (("wolf", beasts.wolf), ("fox", beasts.red_fox)):
        for name in (*FRAMES, *STEPS):
            yield monster, name, beasts.frame((220, 150), make, beasts.POSES[name])
    for monster, size, make, tall in (("ape", (220, 170), ape, 130), ("stone", (220, 170), stone, 130), ("tree",
        (220, 180), tree, 150),
                                      ("ghost", (240, 170), ghost, 120)):
        for name, art in upright(size, make, tall, rest=-68 if make is ape else -60):
            yield monster, name, art
    for monster, size, make in (("snake", (220, 150), snake), ("toad", (220, 120), toad), ("bat", (200, 160), bat),
        ("tortoise", (240, 130), tortoise)):
        for name in (*FRAMES, *STEPS) if make is tortoise else FRAMES:
            art = Art(*size)
            make(art, name)
            yield monster, name, art
    for name, art in bandit():
        yield "bandit", name, art
    for name, art in towering(general):
        yield "general", name, art
