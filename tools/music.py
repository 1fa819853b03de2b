#!/usr/bin/python3
"""Composes the music of the game into res/sound: tools/music.py, with numpy and oggenc.

A piece is written as degrees of the five-tone scale (1 2 3 5 6, with ' an octave up, with , one down, 0 rests) and
their lengths in beats. It ends where it begins, so that it can go round."""
import subprocess
import wave
from pathlib import Path

import numpy as np

RATE = 32000
STEPS = {1: 0, 2: 2, 3: 4, 5: 7, 6: 9}

PIECES = {
    101: dict(name="town", bpm=76, do=392.0, flute=.5, zither=.5, drums=0, chords="1 1 6, 5, 2 6, 1 1 1 5, 6, 5, 1 6, 2 1",
              melody="""3:1.5 5:.5 6:1 5:1 | 3:1 2:.5 3:.5 5:2 | 6:1.5 1':.5 6:1 5:1 | 3:1 5:1 2:2
                        2:1.5 3:.5 5:1 3:1 | 2:.5 3:.5 2:.5 1:.5 6,:2 | 1:1 2:1 3:1 5:1 | 2:.5 3:.5 1:2 0:1
                        5:1.5 6:.5 1':1 6:1 | 5:1 3:1 5:2 | 6:1 5:.5 6:.5 1':1 2':1 | 6:1 1':1 5:2
                        3:1.5 5:.5 3:1 2:1 | 1:1 2:1 6,:2 | 2:1 3:.5 5:.5 3:.5 2:.5 1:1 | 1:2 0:2"""),
    102: dict(name="wild", bpm=92, do=349.2, flute=.45, zither=.55, drums=.25, chords="6, 6, 1 5, 6, 2 5, 6, 1 1 5, 6, 2 1 5, 6,",
              melody="""6,:1 1:.5 2:.5 3:2 | 5:1 3:.5 2:.5 3:2 | 5:.5 6:.5 1':1 6:1 5:1 | 3:1 2:1 5:2
                        6:1 5:.5 3:.5 5:1 3:1 | 2:1.5 3:.5 2:1 1:1 | 2:1 3:1 5:1 2:1 | 6,:2 0:2
                        1':1.5 6:.5 5:1 6:1 | 1':.5 2':.5 1':1 6:2 | 5:1 6:.5 5:.5 3:1 2:1 | 3:2 6,:2
                        2:1 2:.5 3:.5 5:1 6:1 | 5:1 3:1 1:2 | 2:.5 3:.5 5:1 3:.5 2:.5 1:1 | 6,:2 0:2"""),
    103: dict(name="fight", bpm=132, do=293.7, flute=.4, zither=.6, drums=.9, chords="6, 6, 5, 6, 1 5, 2 6, 6, 5, 1 2 6, 5, 5, 6,",
              melody="""6:.5 6:.5 5:.5 6:.5 1':1 6:1 | 5:.5 3:.5 5:1 6:2 | 3:.5 5:.5 3:.5 2:.5 3:1 5:1 | 6,:1 1:1 6,:2
                        1':.5 1':.5 6:.5 5:.5 6:1 3:1 | 5:.5 6:.5 5:1 2:2 | 2:.5 3:.5 5:1 3:.5 2:.5 1:1 | 6,:3 0:1
                        6:1 1':.5 2':.5 3':1 2':1 | 1':.5 6:.5 5:1 6:2 | 1':1 6:.5 5:.5 3:1 5:1 | 2:1 3:1 5:2
                        6:.5 5:.5 6:.5 1':.5 6:1 5:1 | 3:.5 2:.5 3:1 5:2 | 5:.5 3:.5 2:1 3:.5 2:.5 1:1 | 6,:3 0:1"""),
    104: dict(name="gate", bpm=60, do=329.6, flute=.6, zither=.45, drums=0, chords="1 6, 5, 1 2 6, 5, 1",
              melody="""5:2 6:1 1':1 | 6:1.5 5:.5 3:2 | 2:1 3:1 5:1 6:1 | 5:3 0:1
                        1':1.5 2':.5 1':1 6:1 | 5:1 6:.5 5:.5 3:2 | 2:1 5:1 3:1 2:1 | 1:3 0:1"""),
}


def pitch(word, do):
    octave = word.count("'") - word.count(",")
    return do * 2 ** (STEPS[int(word[0])] / 12 + octave)


def pluck(hertz, seconds=2.2):
    t = np.arange(int(seconds * RATE)) / RATE
    tone = sum(np.sin(2 * np.pi * hertz * k * (1 + .0004 * k * k) * t) * np.exp(-t * (1.4 + .9 * k)) / k ** 1.1
               for k in range(1, 9))
    return tone * np.minimum(1, t * 900) * np.minimum(1, (seconds - t) * 20)


def flute(hertz, seconds, noise):
    seconds += .12
    t = np.arange(int(seconds * RATE)) / RATE
    sway = .005 * np.sin(2 * np.pi * 5.2 * t) * np.clip((t - .25) * 3, 0, 1)
    turn = 2 * np.pi * hertz * (t + np.cumsum(sway) / RATE)
    breath = np.convolve(noise.standard_normal(len(t)), np.ones(9) / 9, "same") * .05
    tone = np.sin(turn) + .28 * np.sin(2 * turn) + .1 * np.sin(3 * turn) + breath
    return tone * np.minimum(1, t * 14) * np.clip((seconds - t) * 9, 0, 1)


def drum(deep, noise):
    t = np.arange(int(.7 * RATE)) / RATE
    hertz = (62 if deep else 130) * (1 + 1.3 * np.exp(-t * 30))
    skin = noise.standard_normal(len(t)) * np.exp(-t * 60) * .3
    return (np.sin(2 * np.pi * np.cumsum(hertz) / RATE) * np.exp(-t * (6 if deep else 12)) + skin)


def compose(piece):
    noise = np.random.default_rng(7)
    beat, do = 60 / piece["bpm"], piece["do"]
    notes = [word.split(":") for word in piece["melody"].replace("|", " ").split()]
    beats = sum(float(length) for _, length in notes)
    sides = np.zeros((2, int(beats * beat * RATE)))

    def add(sound, at, loudness, side=.5):
        start = int(at * RATE) % sides.shape[1]
        fits = min(len(sound), sides.shape[1] - start)
        for ear, share in enumerate((1 - side, side)):
            sides[ear, start:start + fits] += sound[:fits] * loudness * share * 1.4
            sides[ear, :len(sound) - fits] += sound[fits:] * loudness * share * 1.4  # rings into the beginning

    at = 0
    for word, length in notes:
        long = float(length) * beat
        if word != "0":
            add(flute(pitch(word, do), long * .96, noise), at, piece["flute"] * .5, .42)
            add(pluck(pitch(word, do)), at, piece["zither"] * .3, .6)
        at += long
    for bar, root in enumerate(piece["chords"].split()):
        low = pitch(root, do / 2)
        for eighth, step in enumerate((1, 1.5, 2, 3, 2, 1.5, 2, 1.5)):
            add(pluck(low * step), (bar * 4 + eighth / 2) * beat + noise.uniform(0, .012), piece["zither"] * .34, .66)
        for place, deep in ((0, True), (1.5, False), (2, True), (3, False), (3.5, False)):
            if piece["drums"]:
                add(drum(deep, noise), (bar * 4 + place) * beat, piece["drums"] * (.5 if deep else .25))
    # A hall around it, in a circle as well.
    hall = noise.standard_normal((2, int(1.8 * RATE))) * np.exp(-np.arange(int(1.8 * RATE)) / RATE * 3.4)
    for ear in range(2):
        wet = np.fft.irfft(np.fft.rfft(sides[ear]) * np.fft.rfft(hall[ear], sides.shape[1]), sides.shape[1])
        sides[ear] += wet * (.22 * np.std(sides[ear]) / np.std(wet))
    return sides / np.max(np.abs(sides)) * .55


for number, piece in PIECES.items():
    file = Path(__file__).resolve().parent.parent / "res/sound" / f"{number}.wav"
    with wave.open(str(file), "wb") as out:
        out.setnchannels(2), out.setsampwidth(2), out.setframerate(RATE)
        out.writeframes((compose(piece).T * 32767).astype("<i2").tobytes())
    subprocess.run(["oggenc", "-Q", "-q", "0", str(file)], check=True)
    file.unlink()
    print(piece["name"], file.with_suffix(".ogg"))
