#!/usr/bin/env python3
"""Draws the pictures of the widgets sample: a small emoji sheet, a coin, a dot and a fade."""

import json
import math
from pathlib import Path

from drawing import Picture, circle, rounded_box, stroke

SIZE = 64
GAP = 2
WHITE, INK, YELLOW, GOLD = (255, 255, 255), (70, 50, 40), (255, 205, 60), (225, 150, 20)
RED, BLUE, GREEN = (230, 60, 75), (47, 111, 222), (60, 170, 90)


def draw(*layers, size=SIZE):
    picture = Picture(size, size)
    for shape, color in layers:
        picture.fill(shape, color)
    return picture


def person(x, top, radius, shirt):
    body = rounded_box(x - radius, top + 2 * radius, 2 * radius, 61 - top - 2 * radius, radius * 0.7)
    return [(body, shirt), (circle(x, top + radius, radius), YELLOW)]


SMILE = [(32 + 17 * math.cos(turn / 10), 34 + 15 * math.sin(turn / 10)) for turn in range(4, 29, 3)]

# The name of each sequence, and its picture.
EMOJI = {
    "1f600": draw((circle(32, 32, 30), YELLOW), (circle(22, 24, 4), INK), (circle(42, 24, 4), INK), (stroke(SMILE, 4), INK)),
    "2764": draw((stroke([(20, 22), (32, 42), (44, 22)], 30), RED), (stroke([(12, 33), (32, 56), (52, 33)], 8), RED)),
    "1f44d": draw(
        (rounded_box(18, 26, 40, 32, 10), YELLOW),
        (stroke([(26, 32), (33, 11)], 14), YELLOW),
        (rounded_box(5, 28, 12, 32, 3), BLUE),
    ),
    "1f468-1f469-1f467": draw(*person(17, 4, 12, BLUE), *person(47, 6, 12, RED), *person(32, 28, 9, GREEN)),
    "1f1ef-1f1f5": draw(
        (rounded_box(2, 11, 60, 42, 5), (190, 198, 210)), (rounded_box(4, 13, 56, 38, 3), WHITE), (circle(32, 32, 12), RED)
    ),
}


def save_emoji(folder):
    sheet = Picture(len(EMOJI) * (SIZE + GAP) + GAP, SIZE + 2 * GAP)
    entries = []
    for index, (name, picture) in enumerate(EMOJI.items()):
        x = GAP + index * (SIZE + GAP)
        sheet.paste(picture, x, GAP)
        entry = {"Name": name} | ({} if "-" in name else {"Unicode": name}) | {"Rect": [x, GAP, SIZE, SIZE], "BearingY": 58}
        entries.append("    " + json.dumps(entry))
    sheet.save(folder / "emoji.png")
    (folder / "emoji.sheet.json").write_text('{\n  "Sprites": [\n' + ",\n".join(entries) + "\n  ]\n}\n")


def main():
    folder = Path(__file__).resolve().parents[2] / "content" / "samples" / "widgets"
    save_emoji(folder)
    coin = draw((circle(48, 48, 46), GOLD), (circle(48, 48, 38), YELLOW), (stroke([(48, 30), (48, 66)], 12), GOLD), size=96)
    coin.save(folder / "coin.png")
    draw((stroke([(5, 10), (15, 10)], 7), WHITE), size=20).save(folder / "dash.png")
    fade = Picture(32, 1)
    fade.rows[0] = [(*WHITE, x / 31) for x in range(32)]
    fade.save(folder / "fade.png")


if __name__ == "__main__":
    main()
