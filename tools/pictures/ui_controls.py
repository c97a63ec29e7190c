#!/usr/bin/env python3
"""Draws content/ui/controls.png and its atlas file: the pictures of the standard controls.

They are white, or white with a grey edge, so that an image's colour tints them, and twice as large as they are shown.
"""

import json
from pathlib import Path

from drawing import Picture, circle, rounded_box, stroke

SIZE = 40
GAP = 4
WHITE = (255, 255, 255)
EDGE = (154, 165, 180)
# A thinner one vanishes in places on a canvas that is shrunk to half its size.
EDGE_WIDTH = 3
MIDDLE = SIZE / 2


def draw(*layers):
    picture = Picture(SIZE, SIZE)
    for shape, color in layers:
        picture.fill(shape, color)
    return picture


def box(inset, radius):
    return rounded_box(inset, inset, SIZE - 2 * inset, SIZE - 2 * inset, radius)


# Name, picture, nine-slice border.
SPRITES = [
    ("rounded", draw((box(0, 8), WHITE)), 10),
    ("frame", draw((box(0, 8), EDGE), (box(EDGE_WIDTH, 8 - EDGE_WIDTH), WHITE)), 10),
    ("circle", draw((circle(MIDDLE, MIDDLE, MIDDLE), WHITE)), 0),
    ("knob", draw((circle(MIDDLE, MIDDLE, MIDDLE), EDGE), (circle(MIDDLE, MIDDLE, MIDDLE - EDGE_WIDTH), WHITE)), 0),
    ("check", draw((stroke([(10, 21), (17, 28), (30, 12)], 5), WHITE)), 0),
    ("arrow", draw((stroke([(11, 16), (20, 25), (29, 16)], 4), WHITE)), 0),
    ("close", draw((stroke([(11, 11), (29, 29)], 4), WHITE), (stroke([(29, 11), (11, 29)], 4), WHITE)), 0),
]


def main():
    folder = Path(__file__).resolve().parents[2] / "content" / "ui"
    sheet = Picture(len(SPRITES) * (SIZE + GAP) + GAP, SIZE + 2 * GAP)
    entries = []
    for index, (name, picture, border) in enumerate(SPRITES):
        x = GAP + index * (SIZE + GAP)
        sheet.paste(picture, x, GAP)
        entry = {"Rect": [x, GAP, SIZE, SIZE]} | ({"Border": [border] * 4} if border else {})
        entries.append(f'    "{name}": {json.dumps(entry)}')
    sheet.save(folder / "controls.png")
    sprites = ",\n".join(entries)
    (folder / "controls.atlas.json").write_text(f'{{\n  "PixelsPerUnit": 200,\n  "Sprites": {{\n{sprites}\n  }}\n}}\n')


if __name__ == "__main__":
    main()
