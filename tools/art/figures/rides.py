"""Noble animals: qilins, lions, phoenixes and dragons, to ride or to keep. They go on the skeleton of the beasts, or fly."""
import math
import beasts
from extras import feather

FIRE, ICE, CLOUD = ("#ffb04a", "#fff0a8"), ("#9be4ff", "#f4feff"), ("#cfe3f2", "#ffffff")


def lick(x, y, length, width, angle):
    """A tongue of flame, or a tuft."""
    a = math.radians(angle)
    c, s = math.cos(a), math.sin(a)
    return [(x + u * c - v * s, y + u * s + v * c, corner) for u, v, corner in
            ((0, -width * .5, True), (length * .35, -width * .75, False), (length, width * .1, True), (length * .5, width * .35, False),
             (0, width * .5, True))]


def tufts(art, rows, fill, core=None, line=1.6):
    """Tongues behind each other, each (x, y, length, width, angle)."""
    for row in rows:
        art.shape(lick(*row), fill, line=line)
    for x, y, length, width, angle in rows if core else ():
        art.shape(lick(x, y, length * .6, width * .5, angle), core, edge="")


def steps(art, feet, colors):
    """What burns, freezes or drifts where it treads."""
    if colors is CLOUD:
        for x, y in feet:
            art.shape([(x - 12, y), (x - 14, y - 5), (x - 7, y - 9), (x + 1, y - 11), (x + 10, y - 9), (x + 17, y - 4), (x + 13, y), (x + 1, y - 1)],
                      "#f4fbff", line=1.3, opacity=.95)
        return
    for x, y in feet:
        tufts(art, [(x - 5, y - 3, 15, 7, -140), (x + 5, y - 3, 14, 7, -40), (x, y - 4, 17, 8, -95)], colors[0], colors[1], line=1.2)


def scales(art, a, b, color, rows=2, n=5, size=3.6):
    d = ""
    for row in range(rows):
        for i in range(n):
            t = (i + row % 2 * .5) / n
            x, y = a[0] + (b[0] - a[0]) * t, a[1] + (b[1] - a[1]) * t + row * size * 1.5
            d += f"M{x - size:.1f} {y:.1f}q{size:.1f} {size * 1.3:.1f} {size * 2:.1f} 0"
    art.path(d, edge=color, line=1.3, opacity=.75)


def wing(art, at, size, i, colors, side=1, n=6, low=0):
    """A spread wing at a shoulder, up and back."""
    long, short = art.shade(*colors[0]), art.shade(*colors[1])
    lift = 0 if i == 1 else 12
    art.group(move=at, scale=f"{side} 1" if side != 1 else None)
    for k in range(n):
        feather(art, (0, 0), 198 + k * 15 - lift - low, size * (.72, .9, 1, 1, .9, .74, .6)[k], size * .085, long, line=1.6)
    for k in range(n - 1):
        feather(art, (0, 0), 204 + k * 15 - lift - low, size * (.45, .56, .6, .58, .5, .4)[k], size * .08, short, line=1.4)
    art.end()


def dragon_face(coat):
    """Antlers, whiskers and a beard, looking to the right."""
    def face(art, p):
        fill, mane, horn = art.shade(*coat["fur"][:2]), coat["mane"], coat["horn"]
        for d in ("M3-11Q-6-25-21-31M-7-23Q-7-32-13-38", "M10-12Q6-27-7-37M2-27Q6-34 3-41"):
            art.path(d, line=6)
            art.path(d, edge=horn, line=3.2)
        art.shape([(0, -14, True), (-13, -17), (-28, -13, True), (-19, -6), (-32, 1, True), (-20, 4), (-27, 14, True), (-13, 13), (-12, 22, True), (0, 12)],
                  mane)
        art.path("M-3-8Q-13-10-19-20Q-6-21 3-13z", fill, line=1.6)
        jaw = 3 if p.get("jaw") else 0
        art.shape([(5, 8, True), (13, 13 + jaw), (24, 14 + jaw), (31, 10 + jaw), (22, 7)], "#fff1d6", line=1.6)
        art.path(f"M13 13Q17 23 9 30Q23 27 26 14z", mane, line=1.6)
        art.shape([(-13, 3), (-9, -11), (3, -15), (12, -12), (18, -5), (26, -9), (34, -7), (37, 0), (33, 7), (22, 8), (9, 9), (-4, 13)], fill)
        art.path("M33 6Q24 10 14 7M27 7.5l2.5 5l2.5-6", line=1.6)
        art.oval(32, -3, 1.7, fill="#2a2433", edge="")
        art.oval(13, -3, 4, 4.4, "#fffbe0", line=1.3)
        art.oval(14.4, -2.6, 2, 3, "#2a2433", edge="")
        art.path("M6-9Q13-12 19-7", edge=mane, line=3.4)
        for d in ("M34 1Q46-4 50 5T62 3", "M31 4Q42 6 43 14T52 20"):
            art.path(d, line=3.6)
            art.path(d, edge=horn, line=1.8)
        if coat.get("sign"):
            art.oval(2, -8, 2.8, fill=coat["sign"], line=1.1)
    return face


def qilin(art, p, coat):
    """On hoofs, with scales and a mane of flames. Saddled when the coat has a rug."""
    fur, mane, core = art.shade(*coat["fur"], y=(-100, 0)), coat["mane"], coat["core"]

    def tail(art, at, p):
        x, y = at
        t = p["tail"]
        if coat.get("wings"):
            wing(art, (x + 44, y - 4), 76, 1 if t > 0 else 2, coat["wings"], n=5)
        tufts(art, [(x + 2, y, 34, 13, 150 - t), (x + 1, y - 3, 46, 15, 182 - t), (x + 2, y - 6, 40, 13, 212 - t)], mane, core)

    def marks(art, rump, chest, r, c):
        scales(art, (rump[0] - 6, rump[1] - 5), (chest[0] + 8, chest[1] - 3), coat["far"], 3, 7)

    def over(art, r, c, h, p):
        if coat.get("rug"):
            beasts.rug(art, coat["rug"])(art, r, c, h, p)
        x, y = h
        tufts(art, [(x - 26, y + 34, 22, 12, 150), (x - 20, y + 22, 25, 13, 165), (x - 13, y + 11, 26, 13, 182), (x - 6, y, 24, 12, 200)], mane, core)
        if coat.get("bells"):
            art.stroke([(c[0] + 2, c[1] - 12), (c[0] + 14, c[1] - 2), (c[0] + 20, c[1] - 14)], None, 5)
            art.stroke([(c[0] + 2, c[1] - 12), (c[0] + 14, c[1] - 2), (c[0] + 20, c[1] - 14)], "#ecd091", 2.6)
            art.oval(c[0] + 14, c[1], 4.4, fill="#f0b445", line=1.5)
        if coat.get("wings"):
            wing(art, (c[0] - 3, c[1] - 8), 92, 1 if p["tail"] > 0 else 2, coat["wings"])
    if coat.get("steps"):
        steps(art, p["feet"][2:], coat["steps"])
    beasts.beast(art, dict(fur=fur, far=coat["far"], sock=coat["hoof"], wide=8, rump=14, chest=16, neck=11, hoof=True, tail=tail, marks=marks,
                           over=over, face=dragon_face(coat), big=coat.get("big")), p)
    if coat.get("steps"):
        steps(art, p["feet"][:2], coat["steps"])


def lion(art, p, coat):
    """A broad paw, a mane of curls, a bell at the neck."""
    fur, mane, core = art.shade(*coat["fur"], y=(-95, 0)), coat["mane"], coat["core"]

    def tail(art, at, p):
        x, y = at
        t = p["tail"]
        if coat.get("wings"):
            wing(art, (x + 46, y - 4), 80, 1 if t > 0 else 2, coat["wings"], n=5)
        art.limb([(x + 5, y + 2), (x - 14, y - 4 - t * .5), (x - 22, y - 22 - t)], [8, 7, 6], fur)
        tufts(art, [(x - 21, y - 18 - t, 24, 13, 230), (x - 21, y - 18 - t, 28, 14, 262), (x - 20, y - 18 - t, 22, 12, 296)], mane, core)

    def curls(art, x, y, r, n, size):
        for k in range(n):
            a = math.radians(70 + k * 250 / (n - 1))
            u, v = x + r * math.cos(a), y + r * .98 * math.sin(a)
            art.oval(u, v, size, fill=mane, line=1.6)
        for k in range(n):
            a = math.radians(70 + k * 250 / (n - 1))
            u, v = x + r * math.cos(a), y + r * .98 * math.sin(a)
            art.path(f"M{u - size * .4:.1f} {v:.1f}q{size * .5:.1f}{-size * .7:.1f} {size * .7:.1f} 0t{-size * .5:.1f} {size * .3:.1f}", edge=core, line=1.8)

    def over(art, r, c, h, p):
        if coat.get("rug"):
            beasts.rug(art, coat["rug"])(art, r, c, h, p)
        if coat.get("wings"):
            wing(art, (c[0] - 8, c[1] - 8), 96, 1 if p["tail"] > 0 else 2, coat["wings"])
        curls(art, h[0] - 5, h[1] + 5, 23, 9, 9)

    def face(art, p):
        fill = art.shade(*coat["fur"][:2])
        for x in (-12, 15):
            art.oval(x, -17, 6, fill=fill)
            art.oval(x, -16, 2.8, fill=core, edge="")
        if coat.get("horn"):
            art.path("M0-17Q2-33 12-38Q14-26 9-17z", coat["horn"], line=1.6)
        art.shape([(-20, -3), (-15, -16), (1, -20), (17, -16), (22, -3), (24, 9, True), (14, 15), (2, 18), (-11, 15), (-22, 10, True)], fill)
        art.shape([(-9, 8), (-3, 2), (4, 4), (11, 2), (18, 8), (13, 16), (4, 18), (-5, 16)], "#fff8e8", line=1.5)
        for x in (-7, 12):
            art.oval(x, -2, 3.6, 4.2, "#2a2433", edge="")
            art.oval(x + 1, -3.4, 1.4, fill="#fff", edge="")
        art.path("M-13-9q5-5 10-1M8-10q5-4 10 1", edge=core, line=3.4)
        art.path("M0 4.5h9l-4.5 4.5z", "#5a3a3c", line=1.3)
        art.path("M4.5 9q-2 4-7 3M4.5 9q2 4 7 3", line=1.6)
        if coat.get("sign"):
            art.oval(1, -12, 3, fill=coat["sign"], line=1.2)
        art.path("M-9 19h24", line=7)
        art.path("M-9 19h24", edge="#d8433f", line=4)
        art.oval(4, 24, 6, fill="#f0c04a", line=1.6)
        art.path("M4 24v5", line=1.8)
    if coat.get("steps"):
        steps(art, p["feet"][2:], coat["steps"])
    beasts.beast(art, dict(fur=fur, far=coat["far"], sock="#fff4df", wide=11, rump=15, chest=18, neck=15, tail=tail, over=over, face=face,
                           big=coat.get("big")), p)
    if coat.get("steps"):
        steps(art, p["feet"][:2], coat["steps"])


def spline(pts, n=6):
    """Points along a smooth line with their normals, n for each piece."""
    out = []
    every = [pts[0], *pts, pts[-1]]
    for a, b, c, d in zip(every, every[1:], every[2:], every[3:]):
        for k in range(n):
            t = k / n
            x, y = (0.5 * (2 * b[j] + (c[j] - a[j]) * t + (2 * a[j] - 5 * b[j] + 4 * c[j] - d[j]) * t * t
                           + (3 * b[j] - a[j] - 3 * c[j] + d[j]) * t ** 3) for j in (0, 1))
            out.append((x, y))
    out.append(pts[-1])
    normals = []
    for i, _ in enumerate(out):
        (ax, ay), (bx, by) = out[max(0, i - 1)], out[min(len(out) - 1, i + 1)]
        long = math.hypot(bx - ax, by - ay) or 1
        normals.append(((by - ay) / long, -(bx - ax) / long))
    return out, normals


def serpent(art, pts, widths, coat, fins=True, belly=True):
    """The body of a dragon from its tail to its neck; widths at the points."""
    line, normals = spline(pts, 4)
    wide = [widths[min(i // 4, len(widths) - 1)] + (widths[min(i // 4 + 1, len(widths) - 1)] - widths[min(i // 4, len(widths) - 1)]) * (i % 4) / 4
            for i in range(len(line))]
    if fins:
        for i in range(1, len(line) - 1, 2):
            (x, y), (nx, ny), w = line[i], normals[i], wide[i]
            angle = math.degrees(math.atan2(ny, nx))
            art.shape(lick(x + nx * w * .36, y + ny * w * .36, 7 + w * .34, 7 + w * .16, angle - 24), coat["mane"], line=1.5)
    art.limb(line, wide, art.shade(*coat["fur"]), tip=False)
    if belly:
        low = [(x - nx * w * .26, y - ny * w * .26) for (x, y), (nx, ny), w in zip(line, normals, wide)]
        art.limb(low, [w * .42 for w in wide], "#fff0c8", tip=False, line=1.2)
        d = ""
        for i in range(2, len(low)):
            (x, y), (nx, ny), w = low[i], normals[i], wide[i]
            d += f"M{x + nx * w * .2:.1f} {y + ny * w * .2:.1f}L{x - nx * w * .21:.1f} {y - ny * w * .21:.1f}"
        art.path(d, line=1.1, opacity=.5)
    d = ""
    for i in range(2, len(line) - 1):
        (x, y), (nx, ny), w = line[i], normals[i], wide[i]
        if w > 14:
            u, v = x + nx * w * .2, y + ny * w * .2
            d += f"M{u - 3.4:.1f} {v:.1f}q3.4 4.4 6.8 0"
    if d:
        art.path(d, edge=coat["far"], line=1.3, opacity=.8)


def claw(art, at, knee, foot, fill, wide=9):
    art.limb([at, knee, foot], [wide * 1.5, wide, wide * .7], fill, tip=False)
    x, y = foot
    for dx, dy in ((7, 3), (4, 7), (-2, 8)):
        art.path(f"M{x:.0f} {y:.0f}l{dx} {dy}", line=4.6)
        art.path(f"M{x:.0f} {y:.0f}l{dx} {dy}", edge="#fff6df", line=2.2)


def cloud(art, x, y, w, h, fill="#f4fbff", **more):
    art.shape([(x - w / 2, y), (x - w * .52, y - h * .45), (x - w * .3, y - h * .62), (x - w * .2, y - h), (x + w * .06, y - h * .92), (x + w * .22, y - h * .66),
               (x + w * .42, y - h * .6), (x + w / 2, y - h * .2), (x + w * .42, y), (x, y + h * .06)], fill, **more)


GOLD_DRAGON = dict(fur=("#ffe89a", "#f0b23e", "#c9782c"), far="#b5642a", mane="#e2483a", horn="#fff1c0", sign="#63d6c6", core="#ffd25c")


def dragon(art, i, coat=GOLD_DRAGON):
    """It swims on clouds; one sits behind its neck."""
    b = 0 if i == 1 else 3
    art.oval(0, -78, 128, 74, art.glow("#fff6c8", "#ffd98a", clear=(.75, 0)), edge="")
    for x, y, w, h in ((-84, -4, 116, 32), (92, -2, 108, 30)):
        cloud(art, x, y, w, h, art.shade("#ffffff", "#cfe2f0"), line=1.6)
    fur = art.shade(*coat["fur"])
    claw(art, (-66, -58 + b), (-88, -34), (-66, -20 + b), coat["far"], 12)
    claw(art, (58, -60 - b), (80, -42), (70, -22 - b), coat["far"], 12)
    serpent(art, [(-112, -168 - b), (-142, -142), (-138, -104), (-104, -84 + b), (-72, -84 + b), (-42, -50 + b), (-2, -50), (30, -60 - b), (62, -62 - b),
                  (86, -88), (76, -124)], [5, 14, 23, 32, 40, 44, 44, 43, 40, 35, 26], coat)
    tufts(art, [(-112, -166 - b, 30, 14, 290), (-112, -166 - b, 36, 15, 326), (-112, -166 - b, 28, 13, 2)], coat["mane"], coat["core"])
    claw(art, (-40, -42 + b), (-48, -18), (-22, -10 + b), fur, 13)
    claw(art, (44, -48 - b), (68, -28), (50, -10 - b), fur, 13)
    art.shape([(-19, -76, True), (0, -73), (19, -78, True), (24, -46, True), (0, -39), (-22, -44, True)], "#b8323a", line=1.7)
    art.stroke([(-20, -50), (0, -45), (22, -52)], "#ffe08a", 2.8)
    art.oval(0, -58, 5.4, fill="#ffe08a", line=1.5)
    art.shape([(-22, -80), (-17, -87), (0, -78), (17, -88), (22, -81), (0, -69)], "#7a4a3c", line=1.7)
    tufts(art, [(72, -90, 38, 19, 178), (70, -106, 40, 19, 192), (72, -122, 36, 18, 208)], coat["mane"], coat["core"])
    art.group(6, move=(82, -140), scale="1.42")
    dragon_face(coat)(art, {"jaw": 1})
    art.end()
    art.oval(146, -82 - b, 26, fill=art.glow("#fff", "#8ff0dd", clear=(.9, 0)), edge="")
    art.oval(146, -82 - b, 10, fill=art.shade("#ffffff", "#4fc9c0"), line=1.7)
    for x, y, w, h in ((-26, 0, 96, 20), (44, 1, 90, 17)):
        cloud(art, x, y, w, h, art.shade("#ffffff", "#e4eff7"), line=1.6)


LUAN = dict(body=("#c9fff1", "#4fb8c4", "#2a6b94"), wing=(("#ffe9a0", "#56c4b4", "#2f7f9c"), ("#e6fff6", "#8fe0d0")), tail=("#8fe8d8", "#3a8fb0"),
            eye="#f3c65a", crest="#f3cf7c", rug="#b8474a")
PHOENIX = dict(body=("#fff0a8", "#f58a3a", "#c73a30"), wing=(("#ffe27a", "#f2733a", "#b8302f"), ("#fff6c8", "#ffb259")), tail=("#ffd25c", "#e2453a"),
               eye="#7fe0d0", crest="#ffe08a", rug="#5b3a7a")


def phoenix(art, i, coat, saddle=True):
    """A large bird in flight with plumes that end in eyes."""
    lift = 1 if i == 1 else .55
    tail = art.shade(*coat["tail"])
    art.oval(-10, -84, 112, 66, art.glow("#fffbe0", coat["tail"][0], clear=(.6, 0)), edge="")
    for k, (x, y) in enumerate(((-118, -18), (-134, -48), (-130, -82), (-112, -112))):
        y += 5 if i == 2 else 0
        d = f"M-26-70Q{x * .62:.0f}{-66 + (k - 1) * -12} {x} {y}"
        art.path(d, line=11)
        art.path(d, edge=coat["tail"][k % 2], line=7)
        art.group(math.degrees(math.atan2(y + 70, x + 26)), move=(x, y))
        art.shape([(-14, 0), (0, -10), (20, 0, True), (0, 10)], tail, line=1.7)
        art.oval(0, 0, 4.6, fill=coat["eye"], line=1.4)
        art.end()
    wing(art, (14, -84), 84, i, coat["wing"], n=6, low=-14)
    for x in (-2, 10):
        art.path(f"M{x}-52l-10 20l6 12M{x - 4}-20l12 0M{x - 4}-20l-4 5", line=5)
        art.path(f"M{x}-52l-10 20l6 12M{x - 4}-20l12 0M{x - 4}-20l-4 5", edge="#f0b445", line=2.4)
    art.shape([(-40, -74), (-22, -92), (10, -92), (28, -100), (34, -122), (46, -134), (58, -128), (58, -108), (48, -78), (22, -54), (-14, -54)],
              art.shade(*coat["body"], y=(-140, -50)))
    art.path("M-14-64q6 6 12 0M2-62q6 6 12 0M16-66q6 6 12 0M-8-74q6 6 12 0M8-74q6 6 12 0M24-78q6 6 12 0", edge=coat["body"][2], line=1.6, opacity=.7)
    for k, (x, y) in enumerate(((24, -162), (36, -170), (50, -168))):
        d = f"M44-136Q{x + 2}-148 {x} {y}"
        art.path(d, line=4.6)
        art.path(d, edge=coat["crest"], line=2.4)
        art.oval(x, y, 4, fill=coat["eye"], line=1.4)
    art.path("M58-128Q74-128 80-116Q68-116 58-116z", "#f0a04b", line=1.8)
    art.shape([(56, -116, True), (62, -108), (57, -98, True), (52, -108)], "#d8433f", line=1.4)
    art.oval(50, -124, 3.4, 4, "#2a2433", edge="")
    art.oval(51, -125.5, 1.4, fill="#fff", edge="")
    wing(art, (2, -80), 104, i, coat["wing"], low=-10 if lift == 1 else 8)
    if saddle:
        art.shape([(-19, -92), (-14, -97), (0, -90), (14, -98), (19, -92), (16, -72, True), (0, -67), (-17, -71, True)], coat["rug"], line=1.7)
        art.path("M-16-76q16 7 31-1", edge="#ffe08a", line=2.6)


ICE_QILIN = dict(fur=("#f4feff", "#93d8f2", "#4a8fc4"), far="#3c78a8", mane="#e9fbff", core="#8fdcf7", hoof="#2f5f8c", rug="#2f4f8c", horn="#dff4ff",
                 steps=ICE, sign="#7fe6ff")
SNOW_QILIN = dict(ICE_QILIN, fur=("#ffffff", "#e6e3f6", "#a9a4d4"), far="#8b86b8", mane="#ffd98a", core="#fff6d0", hoof="#7a6aa8", rug="#7a4fa0",
                  horn="#ffe9a8", steps=CLOUD, bells=True, sign="#c98fe8")
INK_QILIN = dict(fur=("#8f86c8", "#4b4488", "#272250"), far="#221d44", mane="#ff9a3d", core="#ffe27a", hoof="#ffcf6b", rug="#c23a3a", horn="#ffd25c",
                 steps=FIRE, bells=True, sign="#ff6a4a", wings=(("#b9a6ff", "#5b4aa8", "#2b2550"), ("#ffd98a", "#e08a3a")))
GOLD_LION = dict(fur=("#fff3c4", "#f5c453", "#cf8a34"), far="#b06c2c", mane="#e2683a", core="#ffe08a", rug="#2f7f7c", steps=FIRE, sign="#d8433f")
WINGED_TIGER = dict(fur=("#ffffff", "#e9eef6", "#b3c2da"), far="#8fa0bf", mane="#6f8fd0", core="#e2ecff", rug="#c23a3a", steps=CLOUD, sign="#f0b445",
                    horn="#ffe08a", wings=(("#ffffff", "#a9c8f0", "#5f86c8"), ("#fff6d8", "#f3cf7c")))
JADE_QILIN = dict(fur=("#e6ffd8", "#86cf8f", "#3f8f6f"), far="#2f6f5c", mane="#ffb45a", core="#fff0a8", hoof="#f3cf7c", horn="#ffe9a8", big="1.3", sign="#f0604c")
GOLD_PIXIU = dict(JADE_QILIN, fur=("#fff6c8", "#f5c24a", "#c9802c"), far="#a8602a", mane="#e2453a", core="#ffd98a", bells=True, steps=FIRE, sign="#63d6c6")
WHITE_LION = dict(fur=("#ffffff", "#eef2fb", "#b9c6e2"), far="#95a5c8", mane="#8fc4ff", core="#ffffff", steps=CLOUD, sign="#f0b445", horn="#ffe08a", big="1.22",
                  wings=(("#ffffff", "#bcd8f7", "#7fa6dc"), ("#ffffff", "#e4f0ff")))


def tortoise(art, i):
    """The black one of the north, with its snake."""
    b = 0 if i == 1 else 1.5
    green = art.shade("#b9e6b0", "#5f9f74")
    for x in (-26, 22):
        art.limb([(x, -14), (x + 2, -6), (x + 4, -3)], [15, 13, 12], "#3f7a62", tip=False)
    art.shape([(28, -26, True), (40, -40 - b), (47, -50 - b), (60, -50 - b), (66, -40 - b), (60, -31 - b), (50, -28), (40, -14, True)], green)
    art.oval(57, -42 - b, 2.6, 3.2, "#2a2433", edge="")
    art.oval(57.8, -43 - b, 1, fill="#fff", edge="")
    art.path(f"M56{-34 - b:.0f}q4 2 7-1", line=1.6)
    art.limb([(-34, -14), (-46, -10), (-56, -14)], [9, 6, 3], green)
    art.shape([(-42, -13, True), (-38, -40 - b), (-18, -58 - b), (8, -58 - b), (30, -40 - b), (38, -13, True), (0, -7)], art.shade("#5f86a0", "#2f4a6c", "#22304f"))
    art.path(f"M-12{-50 - b:.0f}L10{-50 - b:.0f}L18{-34 - b:.0f}L4{-22 - b:.0f}L-14{-24 - b:.0f}L-21{-38 - b:.0f}zM-12{-50 - b:.0f}l-6-7M10{-50 - b:.0f}l6-5M18{-34 - b:.0f}l14-2M4{-22 - b:.0f}l3 13M-14{-24 - b:.0f}l-8 13M-21{-38 - b:.0f}l-15 2",
             edge="#7ff0e0", line=2)
    art.path("M-42-13Q0-3 38-13", line=8)
    art.path("M-42-13Q0-3 38-13", edge="#ecd091", line=4.6)
    for x in (-20, 26):
        art.limb([(x, -13), (x + 1, -6), (x + 3, -2)], [16, 15, 14], green, tip=False)
    coat = dict(fur=("#ffb08a", "#d9503e", "#9c2f2a"), far="#7d2a28", mane="#ffc64a")
    serpent(art, [(-52, -26), (-34, -52 - b), (-8, -68 - b), (14, -62 - b), (20, -76 - b), (14, -88 - b)], [3, 7, 9, 9, 9, 8], coat, fins=False, belly=False)
    art.shape([(6, -90 - b), (12, -98 - b), (24, -96 - b), (32, -90 - b), (24, -84 - b), (10, -84 - b)], art.shade("#ffb08a", "#d9503e"))
    art.oval(19, -91 - b, 2, fill="#2a2433", edge="")
    art.path(f"M32{-89 - b:.0f}l7 1m-3-1l2-3", edge="#d8433f", line=1.7)


CUB = dict(GOLD_DRAGON, fur=("#fff2b0", "#f7be4a", "#d98a3a"))


def small_dragon(art, i):
    """It sits on its tail and holds a pearl."""
    b = 0 if i == 1 else 2
    art.group(move=(-3, -9))
    fur = art.shade(*CUB["fur"])
    art.oval(0, -50, 60, 52, art.glow("#fffbe0", "#ffd98a", clear=(.8, 0)), edge="")
    wing(art, (-8, -46), 50, i, (("#ffffff", "#ffd0a0", "#e2683a"), ("#fff6d8", "#ffd98a")), n=5)
    serpent(art, [(50, -38 - b), (54, -22), (30, -13), (-10, -14), (-30, -19), (-24, -38), (-2, -45), (8, -58 - b)], [3, 9, 15, 20, 23, 25, 26, 22], CUB)
    tufts(art, [(50, -36 - b, 16, 8, 250), (50, -36 - b, 18, 9, 290)], CUB["mane"], CUB["core"])
    claw(art, (4, -36), (20, -32), (26, -40 + b), fur, 8)
    art.oval(32, -48 + b, 8, fill=art.shade("#ffffff", "#4fc9c0"), line=1.8)
    art.group(-4, move=(4, -72 - b), scale="1.05")
    dragon_face(CUB)(art, {"jaw": 0})
    art.end()
    wing(art, (-16, -40), 56, i, (("#ffffff", "#ffd0a0", "#e2683a"), ("#fff6d8", "#ffd98a")), n=5)
    art.end()
