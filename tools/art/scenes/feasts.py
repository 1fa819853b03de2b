"""More banners, 607 x 108, with who and what the figures know: what grows, double gains, rare stones, fashions, drops, targets, games."""
from kit import *
import festival
import people
import rides
import suits
import treasures
from banners import H, W, base, chest, clouds, coin, gift, ingot, rays, sky
from draw import Art
from games import card, die, scratch_card
from pictures import stars
from signs import disc, place


def figure(a, x, y, s, draw, *told):
    """Somebody of the figures, with the feet on that place."""
    a.group(move=(x, y), scale=f"{s:.2f}")
    draw(a, *told)
    a.end()


def dressed(a, x, y, s, who, mark):
    """A person in a suit; mark keeps his colours apart from those of others."""
    kept, people.Art = people.Art, Art
    drawn = people.person(dict(suits.all_suits())[who], dict(people.FRONT["stand"][0], sword=False, hand=(-24, -66), other=(27, -74)))
    people.Art = kept
    a.defs += [text.replace('id="', f'id="{mark}', 1) for text in drawn.defs]
    a.group(move=(x, y), scale=f"{s:.2f}")
    for part in drawn.body:
        for fill in drawn.known.values():
            part = part.replace(f'"{fill}"', '"' + fill.replace("url(#", f"url(#{mark}") + '"')
        a.body.append(part)
    a.end()


def growth(a):
    base(a, "#2b4f7c", "#f0c08a", ("#3f6a90", "#e0b088"), (470, 50, "#fff3c0"))
    a.light(470, 50, 130, "#fff3c0", .9)
    figure(a, 366, 92, .52, treasures.crimson, 1)
    figure(a, 470, 100, .5, rides.dragon, 1)
    figure(a, 574, 100, .42, treasures.displayed, 1, treasures.first_emperor, 4)
    clouds(a, "#fff", .35, (90, 114, 240, 40), (280, 116, 180, 30))


def double(a):
    base(a, "#a8463f", "#ffd98a", ("#93403c", "#f0b878"), (470, 56, "#fffbe0"))
    a.light(470, 56, 130, "#fffbe0", .95)
    for x, y, s in ((376, 100, .9), (562, 100, .9), (402, 84, .8), (540, 84, .8)):
        ingot(a, x, y, s)
    for d, w, c in (("M430 26l40 58M470 26l-40 58M486 36q4-16 22-12t2 26l-26 34h36", 22, None), ("M430 26l40 58M470 26l-40 58M486 36q4-16 22-12t2 26l-26 34h36", 14, "#ffe27a"),
                    ("M430 26l40 58M470 26l-40 58M486 36q4-16 22-12t2 26l-26 34h36", 4, "#fffbe0")):
        a.path(d, edge=c, line=w)
    for x, y in ((344, 36), (398, 30), (560, 28), (592, 60)):
        coin(a, x, y, 8)


def stones(a):
    base(a, "#2a2f5c", "#9f8fd0", ("#3a3f78", "#8f80c0"), (470, 80, "#e6dcff"))
    stars(a, 26, 5, 80)
    a.light(470, 70, 120, "#d8f8ff", .8)
    for x, h, t, c in ((372, 40, -16, ("#d8fbff", "#6ed0e6", "#2f7fb0")), (408, 58, -8, ("#f3dcff", "#b98be0", "#7a4fae")), (470, 84, 0, ("#fff3b5", "#f0a83c", "#b8702a")),
                       (530, 60, 8, ("#d8ffd8", "#7fd88f", "#3f9a5c")), (568, 42, 16, ("#ffd8d8", "#f0807a", "#b8403f"))):
        a.crystal(x, 104, 26, h, t, c)


def fashion(a):
    base(a, "#c9608c", "#ffe3d0", ("#b8557f", "#f5c9c0"), (470, 60, "#fff"))
    a.light(470, 50, 130, "#fff", .8)
    for x, s, who, mark in ((372, .52, "man-star", "q"), (424, .52, "woman-cloud", "r"), (474, .58, "woman-blossom", "s"), (526, .52, "man-armour", "t"), (576, .52, "woman-flame", "u")):
        dressed(a, x, 104, s, who, mark)


def drops(a):
    base(a, "#2f6a60", "#d8e0a8", ("#3f7d70", "#c4d09c"), (470, 20, "#fffbe0"))
    a.light(470, 30, 130, "#fffbe0", .8)
    for x, y, make in ((372, 62, 0), (420, 40, 1), (470, 66, 2), (522, 38, 0), (572, 64, 1), (444, 92, 1), (500, 96, 0)):
        a.path(f"M{x + 8} {y - 46}L{x + 2} {y - 24}", edge="#fffbe0", line=4, opacity=.5)
        if make == 0:
            gift(a, x, y + 10, .62)
        elif make == 1:
            coin(a, x, y, 12)
        else:
            chest(a, x, y + 14, .62)


def targets(a):
    base(a, "#27536a", "#f0cf93", ("#3c6f80", "#e3c493"), (470, 56, "#fff6c8"))
    a.light(470, 56, 120, "#fff6c8", .9)
    for r, c in ((48, "#fffaf0"), (38, "#e2604f"), (27, "#fffaf0"), (16, "#e2604f"), (6, "#ffe27a")):
        a.oval(470, 56, r, fill=c, line=1.8)
    a.path("M380 18L466 54", line=9)
    a.path("M380 18L466 54", edge="#c98f55", line=5)
    a.path("M372 8l18 4l-4 12l-16 0z", "#5aa0a8", line=1.7)
    for x, n in ((560, 1), (388, 3)):
        figure(a, x, 74, .56, place(n))


def games_banner(a):
    base(a, "#3b2a63", "#c9738f", ("#4e3a78", "#bf7090"), (470, 60, "#ffe9c0"))
    stars(a, 24, 8, 80)
    a.light(470, 54, 120, "#ffe9c0", .8)
    for x, y, t, s, make in ((374, 62, -12, .56, card(("#ffe9a0", "#d8913a"), ("#7a5ac0", "#3f2f80"), True)), (424, 54, 6, .6, card(("#ffe9a0", "#d8913a"), ("#fffbee", "#ffe6b8"), False)),
                             (490, 62, -10, .8, die(5)), (548, 50, 14, .86, die(4))):
        a.group(t, move=(x, y), scale=f"{s}")
        make(a)
        a.end()
    coin(a, 588, 88, 10)
    coin(a, 454, 96, 9)


def scratching(a):
    base(a, "#5a4a8f", "#ffc8a0", ("#6f5aa0", "#f0b498"), (470, 60, "#fff6c8"))
    a.light(470, 54, 120, "#fff6c8", .8)
    a.group(-6, move=(460, 56), scale=".36")
    scratch_card(a)
    a.end()
    a.path("M420 62q14-16 24 0t24 0t24 0", edge="#ffe27a", line=15)
    coin(a, 520, 44, 20)
    ingot(a, 566, 104, .8)
    ingot(a, 372, 104, .7)


def turtle_banner(a):
    base(a, "#2f7f8c", "#ffe6b0", ("#4f98a0", "#f0d8a8"), (470, 60, "#fff6c8"))
    a.light(470, 60, 130, "#fff6c8", .9)
    figure(a, 466, 104, .64, festival.turtle, 1)
    for x, y in ((366, 40), (388, 76), (566, 30), (590, 70)):
        coin(a, x, y, 9)


def joined(a):
    """Two servers become one: two banners and a seal."""
    sky(a, "#7a2a3c", "#f0a060")
    rays(a, 470, 56, "#ffe9a0")
    clouds(a, "#ffdca0", .4)
    for s, c in ((-1, ("#ff8a6a", "#b8242f")), (1, ("#7fb8e8", "#2f5f9c"))):
        a.path(f"M{470 + s * 84} 104V8", line=8)
        a.path(f"M{470 + s * 84} 104V8", edge="#f0c25a", line=4.4)
        a.flag(470 + s * 84, 14, -s * 62, 62, c)
    a.group(move=(470, 62), scale=".84")
    disc(a, 46, "gold", 14, 7)
    a.path("M-22 4q0-16 14-16h14M22-4q0 16-14 16h-14", line=11)
    a.path("M-22 4q0-16 14-16h14M22-4q0 16-14 16h-14", edge="#e2453a", line=6)
    a.end()


def love(a):
    base(a, "#b8405f", "#ffd0c0", ("#a83a58", "#f5b8b0"), (470, 50, "#fff"))
    a.light(470, 50, 120, "#fff", .85)
    dressed(a, 446, 106, .6, "man-wedding", "q")
    dressed(a, 494, 106, .6, "woman-wedding", "r")
    for x, y, s in ((372, 44, 1), (402, 74, .7), (556, 40, .9), (584, 76, 1.1), (540, 76, .6)):
        a.group(move=(x, y), scale=f"{s}")
        a.path("M0 14q-20-13-14-24q9-9 14 2q5-11 14-2q6 11-14 24z", a.shade("#ff9a9a", "#e0303f"), line=1.8)
        a.end()


FEASTS = {"growth": growth, "double": double, "stones": stones, "fashion": fashion, "drops": drops, "targets": targets, "games": games_banner, "scratch": scratching,
          "turtle": turtle_banner, "joined": joined, "love": love}


def all_feasts():
    for name, make in FEASTS.items():
        art = Kit(W, H, picture=True)
        make(art)
        yield f"banner-{name}", art
