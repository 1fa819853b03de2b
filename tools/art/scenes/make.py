"""Draws places with their grounds and things, homes, townsfolk, large bosses, banners of activities, and what festivals, games and ranks show."""
import pathlib

import banners
import bosses
import feasts
import folk
import games
import grounds
import home
import nights
import pictures
import signs
import town
import wild
from kit import Kit, Sign

RES = pathlib.Path(__file__).resolve().parents[3] / "res"


# People are 160 high: what they walk through or under is drawn larger than it was designed.
LARGE = {1.5: "archway bone-gate bridge cloud-gate gate-tower home-1 home-2 home-3 house-small house-thatch inn pavilion ruin-arch "
              "sea-gate smithy snow-hut tent tent-command watchtower arena-stage",
         1.3: "ballista beast-pen cart catapult notice-board prayer-flags ruin-pillars screen spring-pool stall-cloth stall-fruit "
              "stall-medicine wall well"}
ZOOM = {name: zoom for zoom, names in LARGE.items() for name in names.split()}


def things():
    for all_things in (town.THINGS, wild.THINGS):
        for name, (width, height, make) in all_things.items():
            zoom = ZOOM.get(name, 1)
            art = Kit(round(width * zoom), round(height * zoom), 2 if zoom == 1 else 1.6)
            art.zoom = zoom
            make(art)
            yield name, art
    yield from grounds.all_grounds()


def homes():
    for folder, name, size, make in home.all_homes():
        art = Kit(*size) if size else Kit(300, 170, picture=True)
        make(art)
        (RES / folder / f"{name}.svg").write_text(art.text())


def all_signs():
    for name, (width, height, make) in {**games.GAMES, **signs.SIGNS}.items():
        art = Sign(width, height)
        make(art)
        yield name, art


homes()
for folder, drawings in (("place", things()), ("art", pictures.all_pictures()), ("art", banners.all_banners()), ("art", feasts.all_feasts()),
                         ("art", nights.all_nights()), ("art", all_signs()),
                         ("figure", folk.all_folk()), ("figure", bosses.all_bosses())):
    for name, art in drawings:
        (RES / folder / f"{name}.svg").write_text(art.text())
