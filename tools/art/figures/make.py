"""Draws people, monsters, mounts, pets, wings and effects into res/figure."""
import pathlib

import extras
import faraway
import festival
import growth
import monsters
import people
import suits

FIGURES = pathlib.Path(__file__).resolve().parents[3] / "res/figure"


def everything():
    hands = ""
    for name, wear in (("man", people.MAN), ("woman", people.WOMAN), *suits.all_suits()):
        for frame, art in people.frames(wear):
            yield f"{name}-{frame}", art
            if name == "man" and hasattr(art, "hand"):
                hands += f"{frame}\t{art.hand[0]:.1f}\t{art.hand[1]:.1f}\t{art.hand[2]:.0f}\n"
    (FIGURES / "hands.tsv").write_text(hands)  # women hold theirs alike
    for monster, frame, art in monsters.all_monsters():
        yield f"{monster}-{frame}", art
    for monster, frame, art in faraway.all_faraway():
        yield f"{monster}-{frame}", art
    yield from extras.all_extras()
    yield from growth.all_growth()
    yield from festival.all_festival()


for name, art in everything():
    (FIGURES / f"{name}.svg").write_text(art.text())
