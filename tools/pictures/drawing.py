"""Just enough to draw smooth shapes and write them as PNG files, with no library but Python's own.

A shape is a function from a point to its distance from the shape's edge, negative inside. y runs down.
"""

import math
import struct
import zlib


def rounded_box(x, y, width, height, radius):
    def distance(px, py):
        dx = abs(px - x - width / 2) - width / 2 + radius
        dy = abs(py - y - height / 2) - height / 2 + radius
        return math.hypot(max(dx, 0), max(dy, 0)) + min(max(dx, dy), 0) - radius

    return distance


def circle(x, y, radius):
    return lambda px, py: math.hypot(px - x, py - y) - radius


def stroke(points, width):
    def to_segment(px, py, a, b):
        dx, dy = b[0] - a[0], b[1] - a[1]
        t = max(0, min(1, ((px - a[0]) * dx + (py - a[1]) * dy) / (dx * dx + dy * dy)))
        return math.hypot(px - a[0] - t * dx, py - a[1] - t * dy)

    return lambda px, py: min(to_segment(px, py, a, b) for a, b in zip(points, points[1:])) - width / 2


class Picture:
    def __init__(self, width, height):
        self.width, self.height = width, height
        self.rows = [[(255, 255, 255, 0.0)] * width for _ in range(height)]

    def fill(self, shape, color):
        """Paints over what is there. Clear pixels take the first colour too, so that filtering shows no fringe."""
        for y, row in enumerate(self.rows):
            for x, (*under, under_alpha) in enumerate(row):
                cover = max(0, min(1, 0.5 - shape(x + 0.5, y + 0.5)))
                alpha = cover + under_alpha * (1 - cover)
                if alpha > 0:
                    row[x] = (*(u + (c - u) * cover / alpha for u, c in zip(under, color)), alpha)
                elif shape(x + 0.5, y + 0.5) < 3:
                    row[x] = (*color, 0.0)
        return self

    def paste(self, other, x, y):
        for offset, row in enumerate(other.rows):
            self.rows[y + offset][x : x + other.width] = row

    def save(self, path):
        def chunk(kind, body):
            return struct.pack(">I", len(body)) + kind + body + struct.pack(">I", zlib.crc32(kind + body))

        lines = b"".join(
            b"\0" + bytes(round(v) for r, g, b, a in row for v in (r, g, b, a * 255)) for row in self.rows
        )
        header = struct.pack(">IIBBBBB", self.width, self.height, 8, 6, 0, 0, 0)
        chunks = chunk(b"IHDR", header) + chunk(b"IDAT", zlib.compress(lines, 9)) + chunk(b"IEND", b"")
        path.write_bytes(b"\x89PNG\r\n\x1a\n" + chunks)


def draw(width, height, *layers):
    picture = Picture(width, height)
    for shape, color in layers:
        picture.fill(shape, color)
    return picture
