"""Draws people, monsters, mounts, pets, wings and effects into res/figure."""
import pathlib

import extras
import monsters
import people

FIGURES = pathlib.Path(__file__).resolve().parents[3] / "res/figure"


def everything():
    for name, wear in (("man", people.MAN), ("woman", people.WOMAN)):
        for frame, art in people.frames(wear):
            yield f"{name}-{frame}", art
    for monster, frame, art in monsters.all_monsters():
        yield f"{monster}-{frame}", art
    yield from extras.all_extras()


for name, art in everything():
    (FIGURES / f"{name}.svg").write_text(art.text())
