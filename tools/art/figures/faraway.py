"""Who lives beyond the valley: on the coast, in the snow and in the abyss. They move like their kin at home."""
import re

import beasts
import monsters
import people
from draw import Art
from monsters import FRAMES, STEPS


def repaint(art, colors):
    """The same drawing in other colours."""
    for parts in (art.defs, art.body):
        parts[:] = [re.sub(r"#[0-9a-f]{6}", lambda found: colors.get(found[0], found[0]), text) for text in parts]
    return art


SNOW = {"#b98a5e": "#fbfeff", "#7d5440": "#b7d3e8", "#5a3a33": "#7d9fc2", "#8a6046": "#cfe3f1", "#d9b394": "#7f9dbb",
        "#ecc9a8": "#bcd3e6", "#a97d62": "#5f7f9f", "#ffe27a": "#ff9a6b"}


def yeti(art, name):
    """An ape of the heights, with horns and a beard of ice."""
    monsters.ape(art, name)
    repaint(art, SNOW)
    y = {"stand-2": 2, "strike-2": 8}.get(name, 0)
    art.group(0, move=(10 + (6 if name == "strike-2" else 0), -106 + y))
    art.shape([(-20, -14, True), (-34, -20), (-40, -36, True), (-28, -32), (-12, -25, True)], "#f4e6c6")
    art.shape([(14, -24, True), (26, -34), (28, -48, True), (34, -34), (24, -17, True)], "#f4e6c6")
    art.path("M-10 16L-6 31L-1 18L4 36L9 18L13 30L16 15Q4 21-10 16z", "#e2f6ff", line=1.6)
    art.end()


ICE = {"#8fa09f": "#e9fbff", "#5d6d73": "#97d0ef", "#414f59": "#5c93c8", "#b9c6c2": "#ffffff", "#7fb069": "#f7fdff",
       "#d8fff2": "#fff2ff", "#53d6c0": "#b07cf0", "#eafff8": "#ffffff", "#7ff3de": "#d4a6ff"}


def frost(art, name):
    """Ice that woke up, crowned with crystals."""
    if name != "fallen-1":
        y = {"stand-2": 2, "strike-2": 5}.get(name, 0)
        for x, top, wide, lean in ((-34, -128, 9, -12), (36, -122, 9, 12), (-8, -142, 8, -6), (24, -144, 8, 6),
                                   (8, -152, 9, 0)):
            art.path(f"M{x - wide} {-86 + y}L{x + lean - wide / 2:.0f} {top + 10 + y}L{x + lean} {top + y}"
                     f"L{x + lean + wide / 2:.0f} {top + 10 + y}L{x + wide} {-86 + y}z", "#bfe9ff")
            art.path(f"M{x + lean} {top + y}L{x} {-92 + y}", edge="#ffffff", line=1.5)
    monsters.stone(art, name)
    repaint(art, ICE)


KELP = {"#a9825a": "#6f9f92", "#7a5640": "#44716f", "#553b34": "#2b4a59", "#b5dc86": "#8ef0c8", "#6fae62": "#2fa491",
        "#3f7d55": "#1c6675", "#d7efaa": "#dcfff2", "#f08a6b": "#ffd9e4", "#8cc16b": "#ff8b98", "#ffd84f": "#8dfff0"}


def kelp(art, name):
    """A sea vine in the shape of a tree, with the anchor of a ship that it has sunk."""
    monsters.tree(art, name)
    repaint(art, KELP)
    art.group(8 if name.startswith("strike") else 0, about=(0, -20))
    art.path("M20-40q10 5 14 14", line=4)
    art.path("M20-40q10 5 14 14", edge="#d9b35a", line=2)
    art.path("M34-24V2M26-16H42M22-8Q24 4 34 4Q44 4 46-8", line=7)
    art.path("M34-24V2M26-16H42M22-8Q24 4 34 4Q44 4 46-8", edge="#9fb3bd", line=3.4)
    art.end()


PIRATE = dict(robe=("#6fb3c9", "#2f6f95", "#23466b"), under="#f1e3c2", legs="#5b3f3a", boot="#2a2430", hair="#2a2228",
              skin="#c98f68", shade="#9d6a4b", gold="#e3b54f", long=False)


def pirate_head(art, p, wear, back, at):
    art.group(p["lean"] * .5 + p["nod"], move=at)
    art.shape([(-15, -4), (-14, 9), (-5, 17), (4, 18), (12, 14), (16, 5), (15, -8)], wear["skin"], line=1.7)
    if p["face"] in ("hurt", "shut"):
        art.path("M12 0l-5 2l5 2", line=1.7)
    else:
        art.path("M13-1l-6 3q5 3.5 6-3z", "#fff", line=1.2)
        art.path("M9.5 1.5v2", line=2.2)
    art.path("M14-5L6-1", line=2.6)
    art.path("M-14-6L16 2", line=1.6)
    art.oval(-4, 1, 5, 4.6, "#2b2530")
    art.shape([(-14, 8, True), (-4, 10), (4, 7), (13, 9, True), (12, 20), (4, 30, True), (-2, 22), (-10, 18)], "#3a2a2a")
    art.path("M-1 13q4 3 8 0", edge="#e9a38b", line=2)
    art.shape([(-18, -2, True), (-18, -15), (-4, -25), (12, -22), (19, -8), (18, -2, True), (0, -7)], "#d8433f")
    art.path("M-10-14h.1M0-18h.1M10-13h.1M4-10h.1", edge="#ffe9c8", line=4)
    art.shape([(-16, -6, True), (-28 - p["sway"], -2), (-32 - p["sway"], 10, True), (-22, 6), (-16, 1, True)], "#d8433f")
    art.end()


def trident(art, at, angle, wear):
    art.group(angle, move=at)
    art.path("M-46 0H58", line=7)
    art.path("M-46 0H58", edge="#9a6a45", line=3.6)
    art.path("M58-14V14M58-14H78M58 0H88M58 14H78", line=8)
    art.path("M58-14V14M58-14H78M58 0H88M58 14H78", edge="#d6e4ea", line=4)
    art.end()


def pirate():
    front = people.FRONT
    for name, p in (("stand-1", dict(front["stand"][0], blade=-96)), ("stand-2", dict(front["stand"][1], blade=-94)),
                    ("step-1", dict(people.walk(1, False), blade=-98)), ("step-2", dict(people.walk(4, False), blade=-92)),
                    ("strike-1", front["blow"][0]), ("strike-2", front["blow"][2]), ("hit-1", front["hit"][0]),
                    ("fallen-1", people.pose(near=(-9, -1), far=(9, -3), hand=(-25, -66), other=(30, -104),
                                             face="shut", blade=82, sway=-4, nod=7))):
        yield name, people.person(PIRATE, p, held=trident, top=pirate_head, down=name == "fallen-1")


DUSK = {"#f6fbff": "#b9a2e6", "#cfe2f0": "#7a63b8", "#8fb5d6": "#43347d", "#6f93bf": "#2d2258", "#d9f4ff": "#c7a8ff",
        "#a9dcf5": "#8d6be0", "#2b2a40": "#e9e4f7", "#eef3f7": "#cfd6e6", "#eaf4fa": "#b9a2e6", "#ffe9a0": "#d2fff4",
        "#ffb648": "#3fe0bd", "#ffdf86": "#b6ffec", "#ee7a45": "#1f9f90", "#b34a35": "#156a66", "#d8433f": "#8d6be0"}


def wraith(art, name):
    """A soul that has lost its way, with a cold light."""
    monsters.ghost(art, name)
    repaint(art, DUSK)


EMBER = {"#ffb259": "#6b5263", "#ee7038": "#41303f", "#cf4a2d": "#231a28", "#ea6a36": "#4a3645", "#fff0b8": "#ff9a2e",
         "#8f3527": "#1d1521", "#4b2a33": "#ff6a2a", "#fff4df": "#ff8a3c", "#ffe27a": "#fff27a"}


def ember(art, p):
    """A fox of coal; what is pale on its kin burns."""
    rx, ry = p["rump"]
    if not p.get("low"):
        art.oval(rx - 14, ry - 44, 46, fill=art.glow("#ffcf6b", "#ff5a2a", clear=(.75, 0)), edge="")
    beasts.red_fox(art, p)
    repaint(art, EMBER)
    if not p.get("low"):
        cx, cy = p["chest"]
        for i in range(4):
            x, y = rx + (cx - rx) * i / 3, ry + (cy - ry) * i / 3 - 11
            art.path(f"M{x - 5:.0f} {y:.0f}q-3-9 3-17q1 6 5 8q1-3 0-6q6 8 1 15z", "#ffb02e", line=1.4)


def keeper(art, name):
    """The tortoise that sleeps on a seal and won't let go of it."""
    monsters.tortoise(art, name)
    repaint(art, {"#c3c98a": "#9fd6d0", "#93a168": "#4f9ba3"})
    x, y = (64, -14) if name == "fallen-1" else (2, -84)
    art.group(-6, move=(x, y))
    art.oval(0, -10, 34, fill=art.glow("#fff3b0", "#ffc53a", clear=(.8, 0)), edge="")
    art.path("M-15 4L-17-20L-8-28H9L17-19L15 4z", "#d7c9a4")
    art.path("M-15 4L-17-20L-8-28L-5-20V4z", "#f3e9cb", edge="")
    art.path("M-6-20H8M1-20V-3M-7-12H9M-6-3H8", edge="#c0392f", line=3)
    art.end()


ABYSS = {"#5d6480": "#5a3f7d", "#2b2c44": "#21163a", "#c73f3f": "#3fb8a6", "#5e1f35": "#133f52", "#ffe9a6": "#e6f7d2",
         "#d39a45": "#7fb07a", "#d9a850": "#8fc9a0", "#e0b662": "#8fc9a0", "#e9b65a": "#b6ffd6", "#8b93ad": "#a38bd0",
         "#ecd091": "#d6ffe6", "#d5503f": "#6f9f9a", "#c9493d": "#5f8f8a", "#ffe45c": "#9dffe0", "#f0723d": "#3fe0bd",
         "#d8433f": "#2fbfa6", "#7d1f2c": "#123a3f"}


def lord(art, name):
    """The general of the abyss burns cold."""
    monsters.general(art, name)
    repaint(art, ABYSS)


def all_faraway():
    """(monster, frame, art)"""
    for name in (*FRAMES, *STEPS):
        yield "ember-fox", name, beasts.frame((220, 150), ember, beasts.POSES[name])
    for monster, size, make, tall in (("yeti", (220, 180), yeti, 130), ("frost", (220, 180), frost, 130),
                                      ("kelp", (220, 180), kelp, 150), ("wraith", (240, 170), wraith, 120)):
        for name in (*FRAMES, *STEPS) if make is yeti else FRAMES:
            art = Art(*size)
            turn, move = {"hit-1": (-13, (-5, -3)), "fallen-1": (-84, (tall / 2, -68 if make is yeti else -60))}.get(
                name, (0, (0, 0)))
            if make is frost and name == "fallen-1":
                turn = 0
            if turn:
                art.group(turn, move=move)
            make(art, name)
            if turn:
                art.end()
            yield monster, name, art
    for name in (*FRAMES, *STEPS):
        art = Art(240, 150)
        keeper(art, name)
        yield "seal-tortoise", name, art
    for name, art in pirate():
        yield "pirate", name, art
    for name, art in monsters.towering(lord):
        yield "abyss-lord", name, art
