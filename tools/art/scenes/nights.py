"""Five nights over a village, 200 x 400: the moon reddens, the wolves come nearer and the lights go out."""
from kit import *
from pictures import pagoda

W, H, CARD = 200, 400, 302
NIGHTS = (("#ffe9b0", ("#16294f", "#3b5f8c", "#8fa9b8"), 6), ("#ffdb8f", ("#1c2550", "#4a5590", "#a593b4"), 5),
          ("#ffc078", ("#241f4c", "#5f4887", "#c08a9a"), 4), ("#ff9f6b", ("#2a1a3c", "#6d3a66", "#c4705f"), 3),
          ("#ff7a5c", ("#220f22", "#5e2038", "#b23f3a"), 1))


def wolf(a, x, y, size, color):
    """It sits and howls."""
    howls = ("51,1 57,8 48,20 49,38 47,68! 55,74! 41,74! 37,55 32,62 36,74! 12,74! 0,71 3,63 9,52 19,34 27,20 29,6! 37,9! "
             "43,6")
    a.group(move=(x, y), scale=size)
    a.path(curve(howls), color, edge="")
    a.end()


def night(a, moon, sky, lights):
    a.p(a.shade(*sky), "M", 0, 0, "H", W, "V", H, "H", 0, "z", edge="")
    r = random.Random(lights)
    a.path("".join(p("M", r.uniform(6, W - 6), r.uniform(6, 190), "h", .1) for _ in range(34)), edge="#fff", line=2,
           opacity=.7)
    a.light(112, 128, 110, moon, .75)
    a.oval(112, 128, 47, fill=a.shade("#fffbe9", moon), edge="")
    a.path(bank(58, 150, 120, 30) + bank(168, 116, 90, 22), sky[1], edge="", opacity=.55)
    a.path(peak(40, 300, 190, 90) + peak(170, 300, 180, 120), a.shade(sky[1], sky[2]), edge="", opacity=.8)
    a.path(crag(52, 320, 150, 132, 4), a.shade("#24344a", "#141f30"), edge="")
    wolf(a, 20, 124, .92, "#101a28")
    for i in range(5 - lights if lights < 5 else 0):
        wolf(a, 118 + i * 22, 232 - i * 9, .4, "#101a28")
    pagoda(a, 150, 352, 3, 54, 26, ("#2c4056", "#17232f"), "#1b2a39", "#ffdf95" if lights > 1 else "#3a3038")
    body = roofs = lit = ""
    for i, (x, y, w) in enumerate(((34, 372, 54), (92, 384, 62), (166, 388, 58))):
        body += p("M", x - w * .36, y + 20, "v", -38, "h", w * .72, "v", 38, "z")
        roofs += roof_line(x, y - 15, w * .62, w * .2, 22)
        for j in (-.18, .1):
            if i * 2 + (j > 0) < lights:
                lit += p("M", x + w * j, y + 2, "v", -11, "h", 8, "v", 11, "z")
    a.path(body, "#1d2c3a", edge="")
    a.path(lit, "#ffd777", edge="")
    a.path(roofs, a.shade("#3c5468", "#1a2734"), edge="")


def card(a):
    """The back of a card: the first night in a golden frame."""
    a.group(move=(0, -56))
    night(a, *NIGHTS[0])
    a.end()
    a.path(p("M", 0, 0, "H", W, "V", CARD, "H", 0, "z"), edge="#8a5a24", line=12)
    a.path(p("M", 4, 4, "H", W - 4, "V", CARD - 4, "H", 4, "z"), edge="#f0cf85", line=6)


def all_nights():
    back = Kit(W, CARD, picture=True)
    card(back)
    yield "wolf-card", back
    for number, (moon, sky, lights) in enumerate(NIGHTS, 1):
        art = Kit(W, H, picture=True)
        night(art, moon, sky, lights)
        yield f"wolf-night-{number}", art
