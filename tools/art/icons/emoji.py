"""The faces and signs of the chat, and what stands on its buttons. A new face is a line in FACES: eyes, mouth, more."""
from draw import *

ROSY = F("M11 39a6 4 0 1 0 12 0a6 4 0 1 0-12 0zM41 39a6 4 0 1 0 12 0a6 4 0 1 0-12 0z", "#ff8d7a", .55)
TEAR = lambda x, y, s=1: at(P("M0-8c5 7 6 9 6 12a6 6 0 0 1-12 0c0-3 1-5 6-12z", "b"), x, y, s)
HEART = lambda x, y, s=1.0, f="r": at(P("M0 10c-9-6-13-10-13-16a7 7 0 0 1 13-4a7 7 0 0 1 13 4c0 6-4 10-13 16z", f), x, y, s)
BOTH = lambda one: one(22) + one(42)

EYES = {
    "dots": BOTH(lambda x: E(x, 28, 3, 4.5, EDGE, stroke="none")),
    "wide": BOTH(lambda x: C(x, 27, 6.5, "w") + dot(x, 27, 2.8, EDGE)),
    "happy": L("M16 30q6-8 12 0M36 30q6-8 12 0", EDGE, 3.4),
    "shut": L("M16 28q6 6 12 0M36 28q6 6 12 0", EDGE, 3.4),
    "tight": L("M17 23l10 5l-10 5M47 23l-10 5l10 5", EDGE, 3.4),
    "wink": E(22, 28, 3, 4.5, EDGE, stroke="none") + L("M36 28h12", EDGE, 3.4),
    "hearts": HEART(21, 27, .62) + HEART(43, 27, .62),
    "stars": star(21, 27, 9, "o") + star(43, 27, 9, "o"),
    "cross": L("M17 23l9 9M26 23l-9 9M38 23l9 9M47 23l-9 9", EDGE, 3.2),
    "angry": L("M15 21l12 6M49 21l-12 6", EDGE, 3.4) + BOTH(lambda x: dot(x, 31, 3.4, EDGE)),
    "sad": L("M15 25l10-5M49 25l-10-5", EDGE, 2.8) + BOTH(lambda x: dot(x, 30, 3.4, EDGE)),
    "up": BOTH(lambda x: C(x, 27, 6.5, "w") + dot(x + 1.5, 23.5, 2.8, EDGE)),
    "glasses": P("M11 21h19v6c0 9-16 9-17 0zM34 21h19l-2 6c-1 9-17 9-17 0z", "k") + L("M30 23h4", EDGE, 3),
    "bored": L("M16 26h12M36 26h12", EDGE, 3) + BOTH(lambda x: dot(x + 2, 29.5, 2.8, EDGE)),
}
MOUTHS = {
    "smile": L("M20 41q12 11 24 0", EDGE, 3.4), "grin": P("M18 39h28c0 16-28 16-28 0z", "w") + L("M19 44h26", EDGE, 1.6),
    "laugh": P("M17 38h30c0 19-30 19-30 0z", "#8c2f2a") + F("M24 50q8-6 16 0q-8 6-16 0z", "#ff8d7a"),
    "flat": L("M23 44h18", EDGE, 3.4), "frown": L("M21 47q11-10 22 0", EDGE, 3.4), "oh": E(32, 46, 5, 7, "#8c2f2a"),
    "kiss": L("M30 39q7 2 0 5q7 2 0 5", EDGE, 3), "tongue": L("M20 40q12 8 24 0", EDGE, 3.4) + P("M29 44h11v6a5.500 5.500 0 0 1-11 0z", "p"),
    "wave": L("M20 45q4-6 8 0t8 0t8 0", EDGE, 3), "smirk": L("M24 45q12 2 19-6", EDGE, 3.4),
    "wail": P("M20 52c0-17 24-17 24 0z", "#8c2f2a"), "mask": P("M14 38q18-8 36 0l-3 14q-15 8-30 0z", "w") + L("M20 43h24M21 48h22", "#9fb7bf", 1.8),
}
FACES = {
    "smile": ("dots", "smile", ""), "grin": ("happy", "grin", ""), "laugh": ("happy", "laugh", TEAR(9, 32, .7) + TEAR(55, 32, .7)),
    "wink": ("wink", "smile", ""), "shy": ("shut", "smile", ROSY), "love": ("hearts", "laugh", ""), "kiss": ("wink", "kiss", HEART(51, 42, .5)),
    "tongue": ("tight", "tongue", ""), "cool": ("glasses", "smirk", ""), "think": ("up", "flat", at(P("M-9 3l6-6l12-2l3 4l-6 4v8h-13z", "c"), 24, 54, .9)),
    "speechless": ("bored", "flat", ""), "sweat": ("dots", "wave", TEAR(50, 14)), "sad": ("sad", "frown", ""), "cry": ("sad", "wail", TEAR(18, 41, .9) + TEAR(46, 41, .9)),
    "wail": ("shut", "wail", L("M20 33v18M44 33v18", "#7cc4f2", 6)), "angry": ("angry", "frown", ""), "rage": ("angry", "wail", L("M47 9l4 4l5-2M52 19l0-5l5-1", "#b5302f", 3)),
    "shock": ("wide", "oh", ""), "dizzy": ("cross", "wave", ""), "sleep": ("shut", "oh", L("M44 8h9l-9 10h9", "#2a6aa9", 3.4)),
    "sick": ("sad", "mask", ""), "sly": ("wink", "smirk", ROSY), "proud": ("happy", "smirk", at(P("M-16 4l-3-15l10 7l9-12l9 12l10-7l-3 15z", "g"), 32, 11, .9)),
    "stars": ("stars", "grin", ""),
}
HAND = P("M14 30h11l7-16c8-2 9 6 6 14h13c6 0 6 7 2 8c3 2 2 7-2 8c2 3 0 7-4 7c1 4-2 6-6 6h-16l-11-5z", "y") + R(6, 29, 10, 27, "b", 2)
SIGNS = {
    "thumb": HAND, "fists": P("M8 30c0-10 12-14 18-10l14-2c10-1 17 6 16 14s-8 16-18 16h-16c-8 0-14-8-14-18z", "y") + L("M26 20l-4 12h10M36 20l8 12M28 33l6 14", EDGE, 2.2),
    "flower": L("M32 34v24", "#2f8f4a", 5) + P("M32 50c6-8 12-8 17-6c-3 7-10 10-17 8z", "t") + "".join(C(*around(32, 23, 11, 72 * i - 90), 8, "r") for i in range(5)) + C(32, 23, 6, "y"),
    "heart": HEART(32, 33, 1.9), "broken": HEART(32, 33, 1.9, "m") + L("M33 16l-6 12l10 6l-6 14", "#fff", 3.4),
    "wine": P("M16 12h32c0 20-6 26-13 27v12h10v5h-26v-5h10v-12c-7-1-13-7-13-27z", "s") + F("M19 20h26c-1 10-5 15-13 15s-12-5-13-15z", "#d95a6c"),
    "cake": R(12, 32, 40, 22, "p", 4) + P("M12 36c5 8 8 0 13 0s8 8 13 0s9 8 14 0v-5a4 4 0 0 0-4-4h-32a4 4 0 0 0-4 4z", "w") + R(30, 14, 4, 13, "b") + P("M32 5c4 5 3 8 0 9c-3-1-4-4 0-9z", "o"),
    "fire": P("M33 5c3 11 19 17 16 34a17 17 0 0 1-34 0c0-9 6-11 7-19c4 2 6 5 6 9c4-6 6-14 5-24z", "o") + P("M32 34c2 6 9 8 8 14a8 8 0 0 1-16 0c0-5 6-8 8-14z", "y"),
}
EMOJI = {name: C(32, 33, 27, "y") + EYES[eyes] + MOUTHS[mouth] + more for name, (eyes, mouth, more) in FACES.items()} | SIGNS

BUTTONS = {
    "microphone": D("M17 30c0 20 30 20 30 0M32 45v10M22 57h20", "#f2cd7c", 4) + R(23, 6, 18, 34, "s", 9) + L("M27 17h10M27 24h10", "#88a6ad", 2),
    "place": P("M32 59c-13-17-19-25-19-35a19 19 0 0 1 38 0c0 10-6 18-19 35z", "r") + C(32, 24, 7.5, "w"),
    "career-1": C(32, 32, 29, "b") + sword(32, 35, .95, 45), "career-2": C(32, 32, 29, "p") + at(SIGNS["flower"], 7, 6, .8),
    "speaker": P("M8 24h11l15-13v42l-15-13h-11z", "b") + L("M42 22q7 10 0 20M49 15q12 17 0 34", "#118fee", 4.5),
}

# What moves: faces that nod, the trumpet that sounds, the red packet that opens.
MOVING = {f"face-{number}-{frame}": at(at(EMOJI[name], -32, -34), 32, 34 - frame, .92, -9 if frame == 1 else 9)
          for number, name in enumerate(("laugh", "love", "cry", "angry", "shock", "cool", "kiss", "thumb"), 1) for frame in (1, 2)}
HORN = P("M40 14c5 6 5 26 0 32c-8-7-14-10-22-11v-10c8-1 14-4 22-11z", "g") + P("M18 24h-6a5 5 0 0 0-5 5v2a5 5 0 0 0 5 5h6z", "r") + P("M14 37l3 11h6l-3-11z", "n")
MOVING |= {f"effect-trumpet-{i}": HORN + L(("M47 25q3 5 0 10", "M47 25q3 5 0 10M52 21q6 9 0 18", "M47 25q3 5 0 10M52 21q6 9 0 18M57 17q9 13 0 26")[i - 1], "#ffe08a", 3) for i in (1, 2, 3)}
PACKET = R(15, 10, 34, 46, "r", 4)
MOVING |= {
    "effect-packet-1": PACKET + P("M15 14a4 4 0 0 1 4-4h26a4 4 0 0 1 4 4v8q-17 12-34 0z", "o") + C(32, 28, 6, "g"),
    "effect-packet-2": rays(32, 33, 26, 31, 12) + at(at(PACKET + P("M15 14a4 4 0 0 1 4-4h26a4 4 0 0 1 4 4v8q-17 12-34 0z", "o") + C(32, 28, 7, "y"), -32, -33), 32, 33, 1, 8),
    "effect-packet-3": rays(32, 24, 22, 31, 14, "#fff0b8", 3) + coin(32, 16, 9) + coin(19, 22, 7) + coin(45, 22, 7) + P("M15 30L32 17L49 30z", "o") + P("M15 28q17 14 34 0v24a4 4 0 0 1-4 4h-26a4 4 0 0 1-4-4z", "r"),
}
