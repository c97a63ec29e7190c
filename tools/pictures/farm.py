#!/usr/bin/env python3
"""Makes the pictures and the sounds of the sample screen "Farm"."""

from pathlib import Path

from drawing import circle, draw, rounded_box, stroke
from sounds import save_sound, tune

CONTENT = Path(__file__).resolve().parents[2] / "content"
WHITE, RED, BLUE, GOLD, WOOD = (255, 255, 255), (200, 66, 58), (62, 110, 200), (245, 196, 70), (150, 104, 66)
DARK, GREY, SKIN, LEAF, WEED = (70, 50, 40), (138, 134, 126), (250, 208, 170), (52, 140, 66), (104, 108, 48)
SOIL, FURROW, ORANGE = (134, 94, 60), (112, 76, 48), (240, 134, 40)

HAT = [(stroke([(10, 27), (70, 27)], 8), GOLD), (rounded_box(24, 6, 32, 22, 9), GOLD)]
HEAD = (circle(40, 42, 18), SKIN)

PICTURES = {
    "dot": draw(100, 100, (circle(50, 50, 48), WHITE)),
    "spark": draw(32, 32, (stroke([(16, 4), (16, 28)], 6), WHITE), (stroke([(4, 16), (28, 16)], 6), WHITE)),
    "cloud": draw(
        260, 150,
        (rounded_box(4, 70, 252, 76, 38), (222, 232, 242)),
        (rounded_box(4, 62, 252, 74, 37), WHITE), (circle(104, 62, 56), WHITE), (circle(172, 70, 44), WHITE),
    ),
    "lawn": draw(330, 250, (rounded_box(2, 2, 326, 246, 50), (168, 218, 116))),
    "soil": draw(
        270, 170,
        (rounded_box(2, 2, 266, 166, 18), SOIL), *((stroke([(22, y), (248, y)], 12), FURROW) for y in (60, 130)),
    ),
    "weed": draw(80, 80, *((stroke([(40, 74), tip], 8), WEED) for tip in ((8, 34), (26, 10), (52, 6), (72, 30)))),
    "ruin": draw(
        220, 140,
        (rounded_box(10, 50, 70, 86, 6), GREY), (rounded_box(70, 96, 90, 40, 6), GREY),
        (rounded_box(156, 70, 54, 66, 6), GREY), (stroke([(40, 44), (150, 124)], 12), DARK),
    ),
    "barn": draw(
        260, 240,
        (rounded_box(30, 96, 200, 140, 4), RED), (circle(130, 104, 66), RED),
        (stroke([(44, 108), (130, 44), (216, 108)], 40), RED),
        (stroke([(14, 112), (130, 18), (246, 112)], 22), DARK), (circle(130, 92, 16), WHITE),
        (stroke([(92, 230), (92, 144), (168, 144), (168, 230), (92, 144), (92, 230), (168, 144)], 8), WHITE),
    ),
    "tree": draw(
        130, 170,
        (stroke([(65, 100), (65, 158)], 18), WOOD), (circle(65, 62, 58), LEAF),
        *((circle(x, y, 8), RED) for x, y in ((40, 52), (84, 38), (78, 84))),
    ),
    "carrot": draw(
        56, 80,
        *((stroke([(28, 46), tip], 8), LEAF) for tip in ((10, 14), (28, 6), (46, 14))),
        (stroke([(28, 54), (28, 66)], 22), ORANGE),
    ),
    "fence": draw(
        130, 70,
        *((stroke([(5, y), (125, y)], 8), WHITE) for y in (26, 48)),
        *((stroke([(x, 9), (x, 61)], 13), WHITE) for x in (22, 65, 108)),
    ),
    "hen": draw(
        80, 80,
        (stroke([(36, 60), (36, 76), (44, 76)], 4), ORANGE), (circle(56, 12, 7), RED),
        (stroke([(64, 26), (74, 28)], 7), ORANGE), (stroke([(10, 28), (30, 48)], 14), WHITE),
        (circle(38, 46, 21), WHITE), (circle(55, 26, 13), WHITE), (circle(59, 23, 2.5), DARK),
    ),
    "farmer_side": draw(
        80, 140,
        (stroke([(28, 132), (40, 100), (52, 132)], 13), BLUE), (rounded_box(25, 58, 30, 50, 10), BLUE),
        (stroke([(40, 70), (46, 94)], 10), RED), HEAD, (circle(58, 45, 4), SKIN), (circle(49, 40, 2.5), DARK), *HAT,
    ),
    "farmer_front": draw(
        80, 140,
        *((stroke([(x, 100), (x, 132)], 14), BLUE) for x in (30, 50)), (stroke([(22, 68), (14, 94)], 10), RED),
        (rounded_box(22, 58, 36, 50, 10), BLUE), HEAD, *((circle(x, 41, 2.5), DARK) for x in (33, 47)),
        (stroke([(34, 50), (40, 53), (46, 50)], 2), RED), *HAT,
    ),
    "farmer_arm": draw(16, 44, (stroke([(8, 7), (8, 30)], 10), RED), (circle(8, 36, 6), SKIN)),
}

SOUNDS = {
    "all/pop": tune([660], 0.08),
    "ui/build_complete": tune([523, 659, 784, 1047], 0.11),
    "area_sound/hello": tune([392, 494], 0.16),
}


def main():
    for name, picture in PICTURES.items():
        picture.save(CONTENT / f"samples/farm/{name}.png")
    for name, samples in SOUNDS.items():
        save_sound(CONTENT / f"audio/{name}.wav", samples)


if __name__ == "__main__":
    main()
