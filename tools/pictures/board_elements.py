#!/usr/bin/env python3
"""Draws the sample game's board elements, the editor's markers and its tool icons, as atlases in content/.

Everything is drawn in a box of 100 by 100. Markers keep to an edge or a corner, and covers have gaps, so that the
element of the same cell stays visible.
"""

import json
import math
from pathlib import Path

from drawing import Picture, circle, rounded_box as box, stroke

CONTENT = Path(__file__).resolve().parents[2] / "content"
SIZE, GAP = 100, 4

WHITE, INK, GREY, PALE = (255, 255, 255), (44, 52, 66), (140, 150, 164), (226, 231, 238)
BLUE, YELLOW, GREEN, RED = (59, 130, 246), (250, 200, 40), (52, 180, 90), (232, 66, 66)
PURPLE, ORANGE, PINK, TEAL = (156, 92, 230), (249, 140, 40), (240, 120, 170), (30, 176, 176)
WOOD, BARK, ICE = (206, 154, 92), (128, 86, 48), (170, 220, 248)
# By the colour numbers of the level format; the last stands for "random".
COLORS = [BLUE, YELLOW, GREEN, RED, PURPLE, ORANGE, GREY]

# Strokes through a grid of 3 by 5 points, each written as column and row.
GLYPHS = {
    "1": "011014 0424", "2": "0110210424", "3": "00102112231404", "?": "0110211213", 
    "B": "000414231202 00102112", "C": "201001031424", "E": "20000424 0212", "F": "200004 0212", "L": "000424",
    "P": "0400102122 2202", "H": "0004 2024 0222", "O": "10010314232110",
}  # fmt: skip


def line(width, *xy):
    return stroke(list(zip(xy[::2], xy[1::2])), width)


def polygon(*xy):
    points = list(zip(xy[::2], xy[1::2]))
    outline = stroke(points + points[:1], 0)

    def distance(x, y):
        edges = zip(points, points[1:] + points[:1])
        inside = sum((ay > y) != (by > y) and x < ax + (y - ay) * (bx - ax) / (by - ay) for (ax, ay), (bx, by) in edges)
        return (-outline(x, y) if inside % 2 else outline(x, y)) - 1.5

    return distance


def star(points, outer, inner, x=50, y=50):
    corners = []
    for i in range(2 * points):
        radius, angle = inner if i % 2 else outer, math.pi * i / points
        corners += [x + radius * math.sin(angle), y - radius * math.cos(angle)]
    return polygon(*corners)


def union(*shapes):
    return lambda x, y: min(shape(x, y) for shape in shapes)


def ring(shape, width):
    return lambda x, y: abs(shape(x, y)) - width / 2


def oval(x, y, rx, ry):
    return lambda px, py: (math.hypot((px - x) / rx, (py - y) / ry) - 1) * min(rx, ry)


def turned(layers):
    return [(lambda x, y, shape=shape: shape(SIZE - y, x), color) for shape, color in layers]


def shrunk(layers, scale):
    def smaller(shape):
        return lambda x, y: shape(50 + (x - 50) / scale, 50 + (y - 50) / scale) * scale

    return [(smaller(shape), color) for shape, color in layers]


def letter(character, x, y, height, color=WHITE):
    unit = height / 4
    paths = [[(x + (int(c) - 1) * unit * 1.2, y + (int(r) - 2) * unit) for c, r in zip(p[::2], p[1::2])]
             for p in GLYPHS[character].split()]  # fmt: skip
    dot = [circle(x, y + 2.2 * unit, height / 8)] if character == "?" else []
    return [(union(*(stroke(path, height / 4.6) for path in paths), *dot), color)]


def solid(shape, color):
    """With a darker edge, which keeps it apart from whatever lies below."""
    return [(lambda x, y: shape(x, y) - 3, tuple(c * 0.62 for c in color)), (shape, color)]


def tile(color, *pictures):
    return solid(box(7, 7, 86, 86, 12), color) + [layer for picture in pictures for layer in picture]


def target(picture):
    return [(circle(50, 50, 47), RED), (circle(50, 50, 42), WHITE)] + shrunk(picture, 0.68)


def badge(x, y, color, character):
    return [(circle(x, y, 24), WHITE), (circle(x, y, 22), color)] + letter(character, x, y, 23)


def fruit(shape, color):
    return [(line(6, 50, 30, 54, 12), BARK)] + solid(shape, color) + [(oval(67, 17, 11, 6), GREEN)]


def bottle(color):
    return solid(union(box(32, 38, 36, 50, 9), box(43, 14, 14, 30, 3)), color) + [(box(36, 54, 28, 16, 2), WHITE)]


def crate(color):
    return tile(color, [(union(ring(box(19, 19, 62, 62, 2), 5), line(6, 21, 21, 79, 79)),
        tuple(c * 0.7 for c in color))])


def pot(color):
    return [(ring(circle(50, 40, 25), 5), GREY)] + solid(polygon(20, 38, 80, 38, 73, 88, 27, 88), PALE) + [
        (union(box(20, 36, 60, 20, 4), line(12, 40, 50, 40, 70)), color)
    ]


def mower(color):
    wheels = union(*(box(x, y, 14, 18, 4) for x in (10, 76) for y in (14, 50)))
    return [(wheels, INK), (line(6, 32, 66, 32, 92, 68, 92, 68, 66), INK)] + solid(box(22, 8, 56, 64, 16), color) + [
        (polygon(50, 22, 64, 46, 36, 46), WHITE)
    ]


def face(color, *extra):
    return list(extra) + solid(circle(50, 52, 32), color) + [(union(circle(39, 46, 4.5), circle(61, 46, 4.5)), INK)]


def cow(color):
    ears = (union(oval(16, 34, 13, 8), oval(84, 34, 13, 8)), color)
    return face(WHITE, ears) + [(oval(50, 68, 20, 13), color), (union(circle(43, 68, 3), circle(57, 68, 3)), INK)]


GEM_SHAPES = [circle(50, 50, 34), star(5, 39, 20, y=53), polygon(50, 15, 85, 80, 15, 80), box(19, 19, 62, 62, 12),
              polygon(50, 11, 85, 50, 50, 89, 15, 50), star(3, 37, 37)]  # fmt: skip
ROCKET = solid(polygon(8, 50, 30, 31, 70, 31, 92, 50, 70, 69, 30, 69), PINK) + [(box(42, 31, 16, 38, 1), WHITE)]
COIN = solid(circle(50, 50, 33), YELLOW) + [(union(ring(circle(50, 50, 23), 4), line(7, 50, 39, 50, 61)),
    (196, 140, 20))]
APPLE = fruit(union(circle(39, 56, 26), circle(61, 56, 26)), RED)
ACORN = solid(oval(50, 58, 24, 30), WOOD) + solid(union(oval(50, 36, 31, 14), line(6, 50, 26, 52, 12)), BARK)
FISH = solid(union(oval(42, 50, 28, 18), polygon(62, 50, 86, 32, 86, 68)), ORANGE) + [(circle(29, 46, 4), INK)]
CUP = [(ring(circle(72, 50, 14), 7), TEAL)] + solid(polygon(18, 26, 72, 26, 64, 80, 26, 80), TEAL)
BARREL = solid(box(7, 20, 86, 60, 22), WOOD) + [(union(line(6, 30, 22, 30, 78), line(6, 70, 22, 70, 78)), INK)]
BULB = solid(box(39, 62, 22, 22, 4), GREY) + solid(circle(50, 42, 25), YELLOW)
BRUSH = [(line(9, 50, 12, 50, 52), BARK)] + solid(polygon(30, 52, 70, 52, 80, 86, 20, 86), YELLOW)
SLICE = solid(polygon(16, 22, 84, 22, 50, 90),
    YELLOW) + [(union(circle(40, 36, 7), circle(61, 38, 6), circle(50, 58, 6)), RED)]
SEEDLING = [(line(7, 50, 62, 50, 28), GREEN)] + solid(union(oval(33, 27, 16, 10), oval(67, 22, 16, 10)), GREEN) + solid(
    polygon(26, 56, 74, 56, 66, 90, 34, 90), (200, 100, 60)
)
HORSESHOE = [(line(14, 32, 16, 22, 54, 34, 79, 50, 84, 66, 79, 78, 54, 68, 16), GREY)]
PLATE = solid(circle(50, 50, 38), WHITE) + [(ring(circle(50, 50, 23), 4), BLUE)]
RACK = [(box(19 + 17 * i, 26, 11, 48, 5), color) for i, color in enumerate(COLORS[:4])]
BARS = [line(5, x, 7, x, 93) for x in (29, 50, 71)]
NOTE = [(union(circle(41, 66, 11), line(6, 49, 66, 49, 26, 68, 35)), WHITE)]

COMMON = {
    **{f"gem_{i + 1}": solid(shape, COLORS[i]) for i, shape in enumerate(GEM_SHAPES)},
    "gem_7": [(circle(50, 50, 30), (176, 186, 200))] + letter("?", 50, 48, 26),
    "rocket-row": ROCKET,
    "rocket-column": turned(ROCKET),
    "bomb": [(line(7, 56, 34, 72, 17), BARK), (circle(75, 15, 9), ORANGE), (circle(47, 57, 33), INK),
        (circle(36, 46, 7), GREY)],
    "plane": solid(polygon(10, 48, 88, 14, 66, 86, 46, 62), ICE) + [(line(4, 46, 62, 86, 16), BLUE)],
    "color-ball": [(circle(50, 50, 41), INK)]
    + [(circle(50 + 23 * math.sin(i * math.pi / 3), 50 + 23 * math.cos(i * math.pi / 3), 10), COLORS[i])
        for i in range(6)],
    "apple": APPLE,
    "acorn": ACORN,
    "pear": fruit(union(circle(50, 64, 25), circle(50, 40, 15)), (180, 206, 70)),
    "coin": COIN,
    "coin-bag": solid(union(circle(50, 60, 30), polygon(34, 13, 66, 13, 50, 42)), WOOD)
        + solid(circle(50, 61, 14), YELLOW),
    "egg": solid(oval(50, 52, 29, 37), (252, 240, 218)) + [(line(4, 25, 52, 38, 44, 50, 56, 62, 44, 75, 52), BARK)],
    "gift": solid(box(17, 30, 66, 56, 5), PURPLE)
    + [(union(line(11, 50, 32, 50, 81), ring(circle(39, 21, 9), 6), ring(circle(61, 21, 9), 6)), YELLOW)],
    "cup": CUP,
    "barrel-wide": BARREL,
    "barrel-tall": turned(BARREL),
    "crate": crate(WOOD),
    **{f"color-crate_{i + 1}": crate(color) for i, color in enumerate(COLORS)},
    **{f"paint-pot_{i + 1}": pot(color) for i, color in enumerate(COLORS)},
    **{f"bottle_{i + 1}": bottle(color) for i, color in enumerate(COLORS[:4])},
    **{f"stone-{n}": solid(polygon(10, 66, 24, 22, 60, 11, 90, 40, 84, 86, 28, 89), (200 - 36 * n,) * 3)
        for n in (1, 2, 3)},
    # These three are pale, since the editor tints them green.
    "sprout": [(line(7, 50, 86, 50, 50), GREY)] + solid(union(oval(31, 44, 20, 12), oval(69, 36, 20, 12)), PALE),
    "bush": solid(union(circle(30, 62, 20), circle(70, 62, 20), circle(50, 44, 26), box(30, 56, 40, 26, 2)), PALE),
    "hedge": tile(PALE, [(union(*(circle(x, y, 7) for x in (28, 50, 72) for y in (36, 64))), GREY)]),
    "mailbox": tile(BLUE, [(box(21, 30, 58, 40, 4), WHITE), (line(4, 24, 33, 50, 54, 76, 33), BLUE)]),
    "apple-tree": [(line(14, 50, 56, 50, 87), BARK)] + solid(circle(50, 39, 31), GREEN)
    + [(union(circle(37, 34, 7), circle(60, 27, 7), circle(58, 50, 7)), RED)],
    "chameleon": tile(TEAL, [(ring(circle(50, 50, 22), 9), YELLOW), (circle(50, 50, 8), PINK)]),
    "basket": [(ring(circle(50, 46, 27), 7), BARK)] + solid(polygon(12, 48, 88, 48, 76, 86, 24, 86), WOOD),
    "pony": tile(PINK, shrunk([(shape, WHITE) for shape, _ in HORSESHOE], 0.7)),
    "cleaner": tile(ICE, shrunk(BRUSH, 0.8)),
    "cupboard": tile(BARK, [(union(box(17, 17, 31, 66, 3), box(52, 17, 31, 66, 3)), WOOD),
        (union(circle(41, 50, 4), circle(59, 50, 4)), INK)]),
    "bottle-rack": tile(WOOD, RACK),
    "bottle-safe": tile(INK, RACK),
    "lantern": [(line(6, 50, 6, 50, 94), YELLOW)] + solid(oval(50, 50, 39, 31), RED)
        + [(ring(oval(50, 50, 17, 30), 3), YELLOW)],
    "cat-bowl": shrunk(FISH, 0.75) + solid(polygon(18, 58, 82, 58, 91, 88, 9, 88), PURPLE),
    "fish-tank": tile(ICE, shrunk(FISH, 0.8)),
    "pizza": solid(circle(50, 50, 43), WOOD) + [(circle(50, 50, 36), YELLOW)]
    + [(union(*(circle(x, y, 7) for x, y in ((36, 35), (63, 33), (50, 52), (32, 62), (66, 66)))), RED)],
    "light-box": tile(INK, shrunk(BULB, 0.85)),
    "radish": [(union(oval(38, 20, 8, 15), oval(60, 19, 8, 15)), GREEN)]
        + solid(union(circle(50, 54, 24), polygon(38, 70, 62, 70, 50, 92)), PINK),
    "snake-target": [(union(ring(circle(50, 50, 28), 7), circle(50, 50, 9)), PINK)],
    "carpet-spawner": tile(RED, [(union(ring(circle(50, 50, 24), 7), circle(50, 50, 9)), YELLOW)]),
    "plant-tm_pen_11": SEEDLING,
    # The parts of a chain point to the right.
    "beaver-wood_3": face(WOOD, (box(50, 30, 60, 40, 0), BARK)) + [(box(43, 60, 14, 15, 2), WHITE)],
    "beaver-wood_2": [(box(-9, 30, 118, 40, 0), BARK), (line(4, 18, 50, 70, 50), WOOD)],
    "beaver-wood_1": [(box(-20, 30, 105, 40, 16), BARK), (oval(70, 50, 9, 14), WOOD)],
    "bayinhe-music_box": [(box(50, 32, 60, 36, 0), PALE)] + tile(PURPLE, NOTE),
    "bayinhe-music_box1": [(box(-9, 32, 118, 36, 0), PURPLE), (union(circle(25, 50, 7), circle(75, 50, 7)), WHITE)],
    "bayinhe-music_box2": [(box(-20, 32, 100, 36, 18), PURPLE), (circle(25, 50, 7), WHITE)],
    "sheep-sheep": solid(union(*(circle(50 + 24 * math.sin(i), 50 + 24 * math.cos(i), 17) for i in range(7))), WHITE)
    + [(oval(50, 52, 18, 22), INK), (union(circle(43, 47, 3.5), circle(57, 47, 3.5)), WHITE)],
    "carpet": [(box(2, 2, 96, 96, 6), (244, 168, 168)), (ring(box(9, 9, 82, 82, 3), 3), (255, 226, 170))],
    "ice": [(box(2, 2, 96, 96, 6), ICE), (union(line(4, 10, 28, 28, 10), line(4, 72, 90, 90, 72)), WHITE)],
    "cage": [(union(ring(box(7, 7, 86, 86, 8), 6), *BARS), INK)],
    "conveyor": [(box(0, 0, 100, 100, 4), (96, 106, 122)),
        (union(*(line(4, x, 6, x, 94) for x in (12, 37, 62, 87))), GREY)],
    "fence": [(union(line(7, 6, 74, 94, 74), line(7, 6, 88, 94, 88),
        *(line(9, x, 64, x, 94) for x in (14, 38, 62, 86))), BARK)],
    "curtain": [(union(polygon(2, 2, 48, 2, 18, 52, 16, 98, 2, 98), polygon(98, 2, 52, 2, 82, 52, 84, 98, 98, 98)),
        (170, 40, 80))],
    **{
        f"target-{element}": target(picture)
        for element, picture in {72: FISH, 96: HORSESHOE, 10006: RACK, 10007: ACORN, 10008: PLATE, 10011: pot(BLUE),
                                 10012: SLICE, 10014: SEEDLING, 10015: BULB, 10016: BRUSH, 10017: CUP,
                                     10018: BARREL}.items()
    },
}  # fmt: skip

TOP = {
    "paper-Shredder_4": tile(INK, [(union(*(line(5, 24, y, 76, y) for y in (34, 50, 66))), WHITE)]),
    "paper-paper_dark_top": [(box(-2, 2, 104, 96, 0), (214, 196, 160))],
    "paper-paper_dark_bottom": [(box(-2, 2, 104, 96, 0), (196, 176, 138))],
    "paper-paper_dark_top_side": [(box(4, 2, 110, 96, 6), (214, 196, 160)), (line(6, 8, 6, 8, 94), BARK)],
}

EDIT = {
    "lost": tile(PINK, letter("?", 50, 47, 44)),
    "spawn_point": solid(polygon(28, 5, 72, 5, 50, 26), GREEN),
    "drop_exit": solid(polygon(28, 74, 72, 74, 50, 95), ORANGE),
    "delete_grid": [(box(-2, -2, 104, 104, 0), (70, 79, 95)),
        (union(line(5, 36, 36, 64, 64), line(5, 64, 36, 36, 64)), (104, 114, 132))],
    "pipe_grid": [(box(-2, -2, 104, 104, 0), (70, 79, 95)), (box(30, -9, 40, 118, 0), TEAL),
        (box(39, -9, 22, 118, 0), ICE)],
    "portal_entry": [(oval(50, 88, 42, 11), PURPLE), (oval(50, 88, 28, 5), WHITE)],
    "portal_exit": [(oval(50, 12, 42, 11), TEAL), (oval(50, 12, 28, 5), WHITE)],
    "ban_mark": [(union(ring(circle(50, 50, 22), 7), line(7, 35, 65, 65, 35)), RED)],
    "ban_mark_1": badge(25, 25, RED, "1"),
    "ban_mark_2": badge(25, 50, RED, "2"),
    "ban_mark_3": badge(25, 75, RED, "3"),
    "ban_mark_4": badge(75, 25, BLUE, "P"),
    "ban_mark_7": badge(75, 50, BLUE, "F"),
    "ban_mark_5": badge(75, 75, ORANGE, "B"),
    "ban_mark_6": badge(50, 75, PURPLE, "C"),
    "ban_mark_egg": badge(50, 25, TEAL, "E"),
    "ban_mark_8": badge(38, 38, GREEN, "O"),
    "ban_mark_9": badge(62, 38, INK, "L"),
    "ban_mark_pony": badge(50, 62, PINK, "H"),
    # The editor's own furniture. White pictures are tinted where they are used.
    "cursor": [(ring(box(5, 5, 90, 90, 10), 8), WHITE)],
    "direction": solid(polygon(50, 18, 88, 80, 12, 80), WHITE),
    "spinner": [(lambda x, y: max(ring(circle(50, 50, 38), 12)(x, y), min(x - 50, 50 - y)), WHITE)],
}  # fmt: skip

CELL = [(box(-2, -2, 104, 104, 0), (205, 213, 224)), (box(1.5, 1.5, 97, 97, 5), (243, 246, 250))]


def draw(layers):
    picture = Picture(SIZE, SIZE)
    for shape, color in layers:
        picture.fill(shape, color)
    return picture


def save(location, picture):
    path = CONTENT / f"{location}.png"
    path.parent.mkdir(parents=True, exist_ok=True)
    picture.save(path)


def save_atlas(location, sprites):
    columns, step = math.ceil(math.sqrt(len(sprites))), SIZE + GAP
    sheet = Picture(columns * step, math.ceil(len(sprites) / columns) * step)
    entries = []
    for i, (name, layers) in enumerate(sprites.items()):
        x, y = i % columns * step + GAP // 2, i // columns * step + GAP // 2
        picture = draw(layers)
        # The edge is repeated round the sprite, so that pictures which fill their cell meet without a seam.
        for dx, dy in ((-1, -1), (1, 1), (-1, 1), (1, -1), (-1, 0), (1, 0), (0, -1), (0, 1), (0, 0)):
            sheet.paste(picture, x + dx, y + dy)
        entries.append(f'    "{name}": {json.dumps({"Rect": [x, y, SIZE, SIZE]})}')
    save(location, sheet)
    (CONTENT / f"{location}.atlas.json").write_text('{\n  "Sprites": {\n' + ",\n".join(entries) + "\n  }\n}\n")


save_atlas("atlastp/play_common", COMMON)
save_atlas("atlastp/play_top", TOP)
save_atlas("atlastp/edit", EDIT)
save("editor/cell", draw(CELL))
save("editor/selection", Picture(24, 24).fill(ring(box(1.5, 1.5, 21, 21, 5), 3), WHITE))
(CONTENT / "editor/selection.picture.json").write_text('{ "Border": [8, 8, 8, 8] }\n')

# The editor's painters name these by their places in the full game's content.
save_atlas("Assets/Art/atlastp/play_common", {f"weeder-mower_color_{i + 1}": mower(c) for i,
    c in enumerate(COLORS[:6])})
save("EGame/Prefabs/SheepEatGrass/Sprite/grass",
    draw(tile((150, 210, 120), [(line(6, 28, 40, 38, 68, 50, 32, 62, 68, 72, 40), GREEN)])))
for group, color in enumerate(COLORS[:4], 1):
    save(f"EGame/Prefabs/Qor/CowBalloon/group{group}/icon", draw(cow(color)))
