#!/usr/bin/env python3
"""Draws the launch picture, and the board's cell that the launch preloads."""

from pathlib import Path

from drawing import Picture, circle, rounded_box

SKY, HILL, FAR_HILL, SUN = (190, 223, 247), (112, 184, 96), (150, 205, 130), (255, 214, 92)
TILES = [(232, 84, 84), (247, 184, 56), (72, 140, 232)]
PLATE = (44, 62, 90)


def launch_picture():
    picture = Picture(480, 270).fill(rounded_box(-1, -1, 482, 272, 0), SKY).fill(circle(400, 52, 26), SUN)
    picture.fill(circle(380, 560, 380), FAR_HILL).fill(circle(110, 620, 420), HILL)
    for index, color in enumerate(TILES):
        picture.fill(rounded_box(156 + 58 * index, 60, 52, 52, 12), color)
    # The host writes its messages, in white, across the middle of the screen.
    return picture.fill(rounded_box(156, 123, 168, 24, 8), PLATE)


def main():
    content = Path(__file__).resolve().parents[2] / "content"
    launch_picture().save(content / "launch" / "picture.png")
    Picture(64, 64).fill(rounded_box(1, 1, 62, 62, 6), (203, 219, 235)).save(content / "atlastp" / "play_under.png")


if __name__ == "__main__":
    main()
