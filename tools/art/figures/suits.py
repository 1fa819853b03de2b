"""Finer clothes for man and woman: each suit has colours and what it adds to a head, a breast, shoulders, a back and a hem."""
import math
from extras import feather, star
from rides import lick, tufts
import people


def cape(colors, trim, mark=None):
    def put(art, length, sway):
        low = length
        art.shape([(-13, -43, True), (13, -43, True), (21, -20), (25 - sway * .5, low * .5), (27 - sway * 1.1, low, True), (10 - sway * 1.3, low + 3),
                   (-8 - sway * 1.4, low - 1), (-27 - sway * 1.5, low + 1, True), (-25 - sway * .6, low * .5), (-20, -20)], art.shade(*colors, y=(-44, 48)))
        art.stroke([(26 - sway * 1.1, low - 4), (10 - sway * 1.3, low - 1), (-8 - sway * 1.4, low - 5), (-26 - sway * 1.5, low - 3)], trim, 2.8)
        if mark:
            for x, y, r in ((-10, -14, 4), (10, -2, 3.4), (-6, 16, 4), (8, 26, 3)):
                if y < low - 8:
                    art.group(move=(x - sway * y / 60, y))
                    art.path(star(r, r * .3, 4), mark, edge="")
                    art.end()
    return put


def curl(color):
    return lambda art: art.path("M-7 4q-1-8 6-8q6 1 4 6q-3 3-5-1", edge=color, line=2)


def blossom(color, core="#ffe28a", r=3.2):
    def put(art):
        for k in range(5):
            a = math.radians(k * 72 - 90)
            art.oval(r * math.cos(a), r * math.sin(a), r * .78, fill=color, line=.9)
        art.oval(0, 0, r * .5, fill=core, edge="")
    return put


def bamboo_leaf(art):
    art.path("M-6 4Q-2-6 7-7Q4 2-6 4zM-7-3Q-2-5 2 1Q-4 3-7-3z", "#3f7f66", edge="")


def tongue(art):
    art.shape(lick(0, 4, 13, 8, -98), "#ffb04a", line=1.2)


def small_star(art):
    art.path(star(5, 1.4, 4), "#ffe9a0", edge="")


def fluff(art):
    art.oval(0, 5, 6.6, 4.6, "#ffffff", line=1.3)


def coins(art):
    art.path("M-6-3h12M-4 1h8", edge="#ffd98a", line=2)


def feather_collar(art, back):
    for side in (-1, 1):
        for a, length in ((64, 17), (40, 20), (14, 21), (-10, 18)):
            feather(art, (4, -42), a, length, 4.4, art.shade("#ffffff", "#b9dcf4"), side, line=1.3)
    if not back:
        art.oval(0, -40, 4, fill="#63b7a6", line=1.4)


def plate(art, back):
    art.shape([(-14, -42, True), (14, -42, True), (16, -30), (13, -12, True), (-13, -12, True), (-16, -30)], art.shade("#fff0a8", "#e2a53c", "#a8662c"), line=1.7)
    if back:
        art.path("M0-42V-12M-14-30H14M-13-20H13", line=1.3, opacity=.5)
        return
    art.path("M-14-34Q0-28 14-34M-13-18H13", line=1.4, opacity=.55)
    art.oval(0, -27, 6.4, fill=art.shade("#ff9a7a", "#c8302f"), line=1.6)
    art.path("M-3-28q3-4 6 0M-2-25h4", edge="#ffe9a8", line=1.4)


def pauldron(colors, spike=None):
    def put(art, side):
        if spike:
            art.shape(lick(3 * side, -5, 13, 7, -90 + 40 * side), spike, line=1.3)
        art.shape([(-9, 3, True), (-9, -5), (0, -10), (9, -5), (9, 3, True), (0, 7)], art.shade(*colors), line=1.6)
        art.path("M-8 0Q0 5 8 0", line=1.2, opacity=.6)
    return put


def shawl(color, end):
    def put(art, back):
        art.path("M-17-36Q0-20 17-36", line=9)
        art.path("M-17-36Q0-20 17-36", edge=color, line=5.6)
        if not back:
            art.path("M-2-27L-7-6M3-27L9-8", line=6)
            art.path("M-2-27L-7-6M3-27L9-8", edge=end, line=3.2)
            art.oval(0, -28, 4.4, fill="#ff9fc0", line=1.4)
    return put


def fur_collar(art, back):
    for x, y in ((-15, -36), (-10, -42), (-13, -30), (15, -36), (10, -42), (13, -30), (-6, -26), (6, -26), (0, -22)) if not back else \
            ((-15, -36), (15, -36), (-9, -41), (9, -41), (0, -42), (-10, -32), (10, -32), (0, -31)):
        art.oval(x, y, 5.6, fill="#ffffff", line=1.3)


def great_flower(art, back):
    art.path("M-13-42L12-10" if not back else "M13-42L-12-10", line=9)
    art.path("M-13-42L12-10" if not back else "M13-42L-12-10", edge="#ff6a5a", line=5.8)
    if not back:
        art.group(move=(-1, -27))
        for k in range(8):
            a = math.radians(k * 45)
            art.oval(6 * math.cos(a), 6 * math.sin(a), 4.2, fill="#ff5a4a", line=1.2)
        art.oval(0, 0, 3.4, fill="#ffe28a", line=1.2)
        art.end()


def bridal_collar(art, back):
    art.path("M-17-37Q0-22 17-37", line=11)
    art.path("M-17-37Q0-22 17-37", edge="#ffd25c", line=7.4)
    for x, y in ((-12, -32), (-6, -28.4), (0, -27), (6, -28.4), (12, -32)):
        art.oval(x, y, 2, fill="#e2453a", edge="")
        art.path(f"M{x} {y + 4}v5", edge="#ffd25c", line=2)


# ---- heads; the middle of the face is at (0, 0)

def feather_pin(art, back):
    for a in (-122, -104, -86):
        feather(art, (-9, -17), a, 23, 4.6, art.shade("#ffffff", "#9fd0f0"), line=1.4)
    art.oval(-9, -17, 3.6, fill="#63b7a6", line=1.4)


def war_crown(art, back):
    art.path("M2-28Q-14-46-30-34Q-18-34-14-24z", art.shade("#ff8a6a", "#c8302f"), line=1.6)
    art.path("M-17-9Q0-17 17-9L15-20L8-15L1-28L-6-15L-14-20z", art.shade("#fff0a8", "#e2a53c"), line=1.7)
    if not back:
        art.oval(1, -15, 3.2, fill="#e2453a", line=1.3)


def straw_hat(art, back):
    art.path("M-33-7Q-10-20 1-35Q12-20 35-7Q0 1-33-7z", art.shade("#f7dfa0", "#c9974f"))
    art.path("M1-34L-14-6M1-34L0-4M1-34L16-6M-22-12Q0-7 24-12M-12-21Q0-17 14-21", edge="#8f6430", line=1.3, opacity=.75)


def wreath(art, back):
    for x, y, c in ((-16, -10, "#ff9fc0"), (-11, -16, "#ffffff"), (-4, -19, "#ff9fc0"), (4, -19.5, "#ffd0e0"), (11, -16.5, "#ff9fc0"), (16, -10.5, "#ffffff")):
        art.group(move=(x, y))
        blossom(c, r=3)(art)
        art.end()


def flame_crown(art, back):
    tufts(art, [(-11, -14, 15, 8, -122), (12, -15, 15, 8, -58), (-5, -17, 19, 9, -104), (7, -17, 19, 9, -76), (1, -18, 25, 11, -90)], "#f0612f", "#ffe27a", line=1.4)
    art.path("M-16-10Q0-18 17-10", line=7)
    art.path("M-16-10Q0-18 17-10", edge="#ffd25c", line=3.8)


def moon_crown(art, back):
    art.path("M-16-10Q0-17 17-10", line=6.6)
    art.path("M-16-10Q0-17 17-10", edge="#cfd8ff", line=3.4)
    art.path("M-6-30A10 10 0 1 0 9-27A8 8 0 0 1-6-30z", "#fff0b0", line=1.6)
    art.oval(-13, -15, 2.6, fill="#8fc4ff", line=1.1)
    art.oval(14, -15, 2.6, fill="#8fc4ff", line=1.1)


def fox_ears(art, back):
    for s in (-1, 1):
        art.path(f"M{4 * s}-17Q{9 * s}-38 {20 * s}-40Q{25 * s}-22 {16 * s}-8z", "#ffffff", line=1.8)
        art.path(f"M{9 * s}-18Q{12 * s}-30 {18 * s}-33Q{20 * s}-22 {15 * s}-13z", "#ffb6c4" if not back else "#e3dcf2", edge="")


def grooms_hat(art, back):
    for s in (-1, 1):
        art.path(f"M{13 * s}-15Q{28 * s}-24 {39 * s}-17Q{28 * s}-9 {13 * s}-10z", art.shade("#ffd98a", "#d8913a"), line=1.6)
    art.path("M-17-8L-16-23Q-8-34 1-34T18-23L18-8Q0-16-17-8z", art.shade("#ff7a5a", "#a8242c"))
    art.path("M-16-20Q0-27 18-20", edge="#ffd98a", line=2.2)
    if not back:
        art.oval(1, -14, 3.8, fill="#ffe08a", line=1.4)


def brides_crown(art, back):
    art.path("M-17-9Q0-18 18-9L15-21L9-17L8-29L1-22L-6-29L-7-17L-14-21z", art.shade("#fff6c8", "#f0b23e"), line=1.7)
    for x, y, c in ((1, -15, "#e2453a"), (-9, -14, "#4fb8c4"), (11, -14, "#4fb8c4"), (8, -31, "#e2453a"), (-6, -31, "#e2453a")):
        art.oval(x, y, 2.6, fill=c, line=1.1)
    for s in (-1, 1):
        art.path(f"M{17 * s}-8v17M{14 * s}-7v12", edge="#ffd25c", line=1.8)
        art.oval(17 * s, 10, 2, fill="#e2453a", edge="")


WEDDING_VEIL = cape(("#ff8a7a", "#d8303a", "#8f1f34"), "#ffd98a")
SUITS = {  # colours of a man's and of a woman's, and what both add
    "cloud": (dict(robe=("#ffffff", "#bcdcf2", "#6fa3cf"), legs="#4f7fae", boot="#3f6590", gold="#f0d796", under="#8fc0e2"),
              dict(robe=("#ffffff", "#d8ecfa", "#8fb8e0"), boot="#6f9fcb", gold="#f0d796", under="#a9d0ee"),
              dict(hem=curl("#ffffff"), breast=feather_collar, crown=feather_pin)),
    "armour": (dict(robe=("#e8705a", "#a8323a", "#5f1f34"), legs="#4a2c3c", boot="#8a5a2c", under="#fff0c8", gold="#ffd25c"),
               dict(robe=("#ff9a80", "#c83f4a", "#7a2440"), boot="#8a5a2c", under="#fff0c8", gold="#ffd25c"),
               dict(breast=plate, shoulder=pauldron(("#fff0a8", "#e2a53c", "#a8662c")), crown=war_crown, cape=cape(("#ff7a5a", "#b5262f", "#7a1a30"), "#ffd98a"))),
    "bamboo": (dict(robe=("#ffffff", "#d3e8d0", "#6fa58a"), legs="#3f6f5f", boot="#2f4f4a", under="#3f7f66", gold="#8fbf7a"),
               dict(robe=("#ffffff", "#e0f2d8", "#8fc49a"), boot="#4f8a72", under="#5fa57c", gold="#9fcf8a"),
               dict(hem=bamboo_leaf, crown=straw_hat)),
    "blossom": (dict(robe=("#fff6f8", "#f7b9c8", "#c96f92"), legs="#8f4f72", boot="#7a3f62", under="#ffffff", gold="#ffe3a0"),
                dict(robe=("#ffffff", "#ffc4d6", "#e07aa4"), boot="#c9608c", under="#fff0f5", gold="#ffe3a0"),
                dict(hem=blossom("#ffffff"), breast=shawl("#d8f0c8", "#a9d89a"), crown=wreath)),
    "flame": (dict(robe=("#ffb04a", "#e2502f", "#6f1f2c"), legs="#4a1f2c", boot="#2f1a24", under="#ffe9a0", gold="#ffd25c"),
              dict(robe=("#ffd07a", "#f0653a", "#a82a34"), boot="#6f1f2c", under="#fff3c0", gold="#ffd25c"),
              dict(hem=tongue, crown=flame_crown, shoulder=pauldron(("#ff9a4a", "#a82a2c"), "#ffb04a"), cape=cape(("#7a2a3c", "#3f1a2c", "#f0612f"), "#ffb04a"))),
    "star": (dict(robe=("#7f8fe0", "#3f479c", "#1f2056"), legs="#2a2a5c", boot="#191a3c", under="#cfd8ff", gold="#ffe9a0"),
             dict(robe=("#b9a9f5", "#6a5ac4", "#2f2a78"), boot="#3a3280", under="#e6dcff", gold="#ffe9a0"),
             dict(hem=small_star, crown=moon_crown, cape=cape(("#4f5fc0", "#262a70", "#151640"), "#cfd8ff", "#fff0b0"))),
    "snow": (dict(robe=("#ffffff", "#dcd8f0", "#9a94c8"), legs="#6a6498", boot="#ffffff", under="#c9c0e8", gold="#f0c8d8"),
             dict(robe=("#ffffff", "#f0e0f5", "#c4a4d8"), boot="#ffffff", under="#e8d0f0", gold="#f7c0d0"),
             dict(hem=fluff, breast=fur_collar, crown=fox_ears, cape=cape(("#ffffff", "#e8e4f7", "#b9b0dc"), "#ffffff"))),
    "wedding": (dict(robe=("#ff8a6a", "#d2323a", "#8a1c30"), legs="#7a1a30", boot="#2f1a24", under="#ffd98a", gold="#ffd25c"),
                dict(robe=("#ff9a80", "#e03a44", "#a01f38"), boot="#a01f38", under="#ffd98a", gold="#ffd25c"),
                dict(hem=coins)),
}
MORE = {("wedding", "man"): dict(breast=great_flower, crown=grooms_hat), ("wedding", "woman"): dict(breast=bridal_collar, crown=brides_crown, cape=WEDDING_VEIL)}


def all_suits():
    """(name, what they wear)"""
    for suit, (man, woman, both) in SUITS.items():
        for who, base, own in (("man", people.MAN, man), ("woman", people.WOMAN, woman)):
            yield f"{who}-{suit}", dict(base, **own, **both, **MORE.get((suit, who), {}))
