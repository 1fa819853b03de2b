"""Draws all icons into res/icon. A new item is one line in ITEMS of items.py."""
import pathlib

import emoji
import items
import main
import skills
from draw import svg

ICONS = pathlib.Path(__file__).resolve().parents[3] / "res/icon"


def write(folder, pictures, draw=svg):
    for name, body in pictures.items():
        (ICONS / folder / f"{name}.svg").write_text(draw(body))


write("main", main.PICTURES)
write("emoji", emoji.EMOJI)
write("chat", emoji.BUTTONS)
write("../figure", emoji.MOVING)
write("item", items.ITEMS)
write("equip", items.EQUIP)
write("rubbles", items.RUNES)
write("skill", skills.SKILLS, lambda one: skills.skill(*one))
write("buff", skills.BUFFS, lambda one: skills.buff(*one))
