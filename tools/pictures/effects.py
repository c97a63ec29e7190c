#!/usr/bin/env python3
"""Draws the pictures of the effects sample: a board, the carpet with the rim of its cap, and a rainbow."""

import colorsys
import math
from pathlib import Path

from drawing import Picture

SIZE = 64
RED, CREAM, GOLD = (214, 48, 72), (255, 240, 235), (245, 190, 60)


def painted(width, height, color_at):
    picture = Picture(width, height)
    picture.rows = [[color_at(x, y) for x in range(width)] for y in range(height)]
    return picture


def chevrons(x, y):
    """The distance from the light band of a pattern that repeats from top to bottom."""
    return abs((y + 0.6 * abs(x - SIZE / 2)) % SIZE - SIZE / 2) - 10


def cap_rim(x, y):
    """The cap's half disc lies below the middle, and its tip is 0.45 of the height away."""
    return (0.84 - math.hypot(2 * x / SIZE - 1, (y / SIZE - 0.5) / 0.45)) * SIZE / 2


def main():
    folder = Path(__file__).resolve().parents[2] / "content" / "samples" / "effects"
    painted(5, 4, lambda x, y: (*((58, 78, 112) if (x + y) % 2 else (70, 92, 128)), 1)).save(folder / "board.png")
    carpet = painted(SIZE, SIZE, lambda x, y: (*RED, 1)).fill(chevrons, CREAM)
    carpet.fill(lambda x, y: 0.42 * SIZE - abs(x - SIZE / 2), GOLD).save(folder / "carpet.png")
    Picture(SIZE, SIZE).fill(cap_rim, GOLD).save(folder / "rim.png")
    rainbow = painted(4, SIZE, lambda x, y: (*(255 * part for part in colorsys.hsv_to_rgb(y / SIZE, 0.6, 1)), 1))
    rainbow.save(folder / "rainbow.png")


if __name__ == "__main__":
    main()
