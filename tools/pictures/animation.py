#!/usr/bin/env python3
"""Draws the pictures of the sample screen "Animation"."""

from pathlib import Path

from drawing import circle, draw, rounded_box, stroke

WHITE, RED, BLUE, GOLD, WOOD = (255, 255, 255), (226, 78, 70), (62, 124, 222), (250, 190, 50), (150, 104, 66)

PICTURES = {
    "tile": draw(90, 90, (rounded_box(2, 2, 86, 86, 20), WHITE)),
    "dot": draw(40, 40, (circle(20, 20, 18), WHITE)),
    "plane": draw(
        100, 90,
        (stroke([(38, 10), (60, 45), (38, 80)], 16), BLUE),
        (stroke([(10, 32), (17, 45), (10, 58)], 9), BLUE),
        (stroke([(18, 45), (86, 45)], 20), RED),
    ),
    "rocket": draw(
        56, 100,
        (stroke([(8, 90), (28, 62), (48, 90)], 12), GOLD),
        (stroke([(28, 18), (28, 72)], 28), RED),
        (circle(28, 30, 7), WHITE),
    ),
    "tower": draw(70, 130, (rounded_box(4, 2, 62, 126, 14), WOOD), (rounded_box(24, 92, 22, 36, 6), (84, 56, 36))),
    "sails": draw(
        140, 140,
        (stroke([(10, 70), (130, 70)], 16), WHITE),
        (stroke([(70, 10), (70, 130)], 16), WHITE),
        (circle(70, 70, 11), RED),
    ),
}


def main():
    folder = Path(__file__).resolve().parents[2] / "content" / "samples" / "animation"
    for name, picture in PICTURES.items():
        picture.save(folder / f"{name}.png")


if __name__ == "__main__":
    main()
