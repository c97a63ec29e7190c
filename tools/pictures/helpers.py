#!/usr/bin/env python3
"""Makes the sample sound bank's sounds, and the two small videos and the star of the helpers' sample screen."""

import math
import struct
import tempfile
from pathlib import Path

from drawing import Picture, circle, rounded_box, stroke
from sounds import RATE, save_sound, tune

CONTENT = Path(__file__).resolve().parents[2] / "content"
WIDTH, HEIGHT, FPS = 160, 90, 12
NIGHT, DAY, GRASS, SUN = (40, 50, 110), (150, 205, 245), (90, 170, 80), (255, 214, 92)


def frame(sky, sun_y):
    picture = Picture(WIDTH, HEIGHT).fill(rounded_box(-1, -1, WIDTH + 2, HEIGHT + 2, 0), sky)
    picture.fill(circle(80, sun_y, 14), SUN).fill(rounded_box(-1, 66, WIDTH + 2, 30, 0), GRASS)
    with tempfile.TemporaryDirectory() as folder:
        picture.save(Path(folder) / "frame.png")
        return (Path(folder) / "frame.png").read_bytes()


def chunk(kind, body):
    return kind + struct.pack("<I", len(body)) + body + b"\0" * (len(body) % 2)


def stream(kind, codec, rate, length, sample_size, layout):
    header = struct.pack("<4s4s8IiI8x", kind, codec, 0, 0, 0, 1, rate, 0, length, 0, -1, sample_size)
    return chunk(b"LIST", b"strl" + chunk(b"strh", header) + chunk(b"strf", layout))


def video(frames, samples=b""):
    """An AVI file of PNG frames, with a sound track if there are samples."""
    picture = struct.pack("<IiiHH4s20x", 40, WIDTH, HEIGHT, 1, 32, b"MPNG")
    streams = [stream(b"vids", b"MPNG", FPS, len(frames), 0, picture)]
    packets = [(b"00dc", png) for png in frames]
    if samples:
        streams.append(stream(b"auds", b"", RATE, len(samples) // 2, 2, struct.pack("<HHIIHH", 1, 1, RATE, RATE * 2, 2, 16)))
        packets.insert(1, (b"01wb", samples))
    body, index = b"movi", b""
    for kind, data in packets:
        index += struct.pack("<4sIII", kind, 0x10, len(body), len(data))
        body += chunk(kind, data)
    header = struct.pack("<10I16x", 1000000 // FPS, 0, 0, 0x10, len(frames), 0, len(streams), 0, WIDTH, HEIGHT)
    headers = chunk(b"LIST", b"hdrl" + chunk(b"avih", header) + b"".join(streams))
    return chunk(b"RIFF", b"AVI " + headers + chunk(b"LIST", body) + chunk(b"idx1", index))


def main():
    bank = CONTENT / "audio/Sample"
    save_sound(bank / "chime.wav", tune([784, 1047], 0.12))
    save_sound(bank / "thud.wav", tune([196], 0.2))
    save_sound(bank / "tune.wav", tune([262, 330, 392, 330], 0.3))

    folder = CONTENT / "samples/helpers"
    steps = [step / (FPS - 1) for step in range(FPS)]
    dawn = [frame(tuple(round(a + (b - a) * t) for a, b in zip(NIGHT, DAY)), 76 - 44 * t) for t in steps]
    noon = [frame(DAY, 32 + 5 * math.sin(2 * math.pi * step / FPS)) for step in range(FPS)]
    (folder / "intro.bytes").write_bytes(video(dawn, tune([262, 330, 392, 523], 0.25)))
    (folder / "loop.bytes").write_bytes(video(noon))

    tips = [(32 + 24 * math.sin(i * 0.8 * math.pi), 34 - 24 * math.cos(i * 0.8 * math.pi)) for i in range(6)]
    Picture(64, 64).fill(stroke(tips, 10), SUN).fill(circle(32, 34, 10), SUN).save(folder / "star.png")


if __name__ == "__main__":
    main()
