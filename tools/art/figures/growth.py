"""What grows with the player, step by step: mounts, companions, wings, treasures, weapons, and what belongs to the companion and the child."""
from draw import Art
import beasts
import rides
import small
import treasures


def pose(i, tall):
    """A step of one that goes on four legs, its head held high."""
    step = dict(beasts.POSES[f"step-{i}"])
    if tall:
        step["head"] = (46, -92 + i, 8)
        step["rump"], step["chest"] = ((x, y - 4) for x, y in (step["rump"], step["chest"]))
    return step


def walking(draw, coat, scale, line, x=6, tall=None):
    def make(art, i):
        art.line = line
        art.group(move=(x, 0), scale=scale)
        draw(art, pose(i, draw is rides.qilin if tall is None else tall), coat)
        art.end()
    return make


def ridden(draw, coat):
    qilin = draw is rides.qilin
    return walking(draw, coat, "1.45" if qilin else "1.35", 1.45 if qilin else 1.55, -8 if qilin else 4)


def kept(draw, coat):
    return walking(draw, coat, ".62", 2.6, -4)


def flying(coat, saddle, scale=None):
    def make(art, i):
        if scale:
            art.line = 3
            art.group(move=(12, 4), scale=scale)
        rides.phoenix(art, i, coat, saddle)
        if scale:
            art.end()
    return make


def spread(draw):
    return lambda art, i: draw(art, 1 if i == 1 else .78)


def shown(draw, make, step):
    return lambda art, i: draw(art, i, make, step)


def in_hand(make):
    """Smaller than it is shown, with the hand in the middle of the picture."""
    def put(art, i):
        art.group(move=(0, -52), scale=".84")
        make(art)
        art.end()
    return put


def still(make):
    """Bobs up and down."""
    def put(art, i):
        art.group(move=(0, -4 if i == 2 else 0))
        make(art)
        art.end()
    return put


def all_growth():
    """(name, art)"""
    drawn = {
        "mount-lion": ((250, 200), ridden(rides.lion, rides.GOLD_LION)), "mount-winged-tiger": ((260, 216), ridden(rides.lion, rides.WINGED_TIGER)),
        "mount-ice-qilin": ((286, 220), ridden(rides.qilin, rides.ICE_QILIN)), "mount-snow-qilin": ((286, 220), ridden(rides.qilin, rides.SNOW_QILIN)),
        "mount-ink-qilin": ((296, 236), ridden(rides.qilin, rides.INK_QILIN)), "mount-luan": ((310, 186), flying(rides.LUAN, True)),
        "mount-dragon": ((344, 228), rides.dragon), "pet-tortoise": ((140, 110), rides.tortoise), "pet-qilin": ((146, 112), kept(rides.qilin, rides.JADE_QILIN)),
        "pet-white-lion": ((140, 112), kept(rides.lion, rides.WHITE_LION)), "pet-pixiu": ((146, 112), kept(rides.qilin, rides.GOLD_PIXIU)),
        "pet-phoenix": ((160, 106), flying(rides.PHOENIX, False, ".54")), "pet-dragon": ((152, 143), rides.small_dragon),
    }
    drawn.update({f"wings-{name}": ((300, 236), spread(make)) for name, make in treasures.WINGS.items()})
    drawn.update({f"cape-{name}": ((236, 212), spread(lambda art, k, colors=colors: treasures.cape(art, k, colors))) for name, colors in treasures.CAPES.items()})
    for step, (name, make) in enumerate(treasures.TREASURES.items(), 1):
        drawn[f"treasure-{name}"] = (180, 164), shown(treasures.treasure, make, step)
    for name, make in treasures.ARTIFACTS.items():
        drawn[f"treasure-{name}"] = (180, 164), shown(treasures.treasure, make, 4)
    for step, (name, make) in enumerate(treasures.WEAPONS.items(), 1):
        drawn[f"weapon-{name}"] = (200, 226), shown(treasures.displayed, make, step)
    for name, make in treasures.FANCY.items():
        drawn[f"weapon-{name}"] = (200, 226), shown(treasures.displayed, make, 2)
    for group, makes in (("weapon", small.PET_WEAPONS), ("mount", small.PET_MOUNTS)):
        drawn.update({f"pet-{group}-{name}": ((150, 130), still(make)) for name, make in makes.items()})
    for kind, name in enumerate(("dragonfly", "leaf", "gold", "flame", "rainbow")):
        drawn[f"pet-wings-{name}"] = (150, 120), lambda art, i, kind=kind: small.small_wings(art, i, kind)
    drawn.update({f"child-{name}": ((190, 176), make) for name, make in small.CHILDREN.items()})
    drawn.update({f"footmark-{name}": ((136, 104), lambda art, i, make=make: small.trail(art, make, i)) for name, make in small.FOOTMARKS.items()})
    for name, (size, draw) in drawn.items():
        for i in (1, 2):
            art = Art(*size)
            draw(art, i)
            yield f"{name}-{i}", art
    for name, make in {**treasures.WEAPONS, **treasures.FANCY}.items():
        art = Art(190, 104, lift=0)
        in_hand(make)(art, 1)
        yield f"held-{name}", art
    for name, make in (("egg", small.egg), ("birth", small.birth)):
        for i in (1, 2, 3):
            art = Art(200, 170, lift=0)
            make(art, i)
            yield f"effect-{name}-{i}", art
