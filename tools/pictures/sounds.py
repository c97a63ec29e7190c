"""Just enough to make short tunes and write them as WAV files."""

import math
import struct
import wave

RATE = 11025


def tune(pitches, seconds_each):
    """Plucked notes as 16-bit mono samples."""
    count = int(RATE * seconds_each)
    levels = [
        9000 * min(1, i / 40) * (1 - i / count) ** 2 * math.sin(2 * math.pi * pitch * i / RATE)
        for pitch in pitches
        for i in range(count)
    ]
    return struct.pack(f"<{len(levels)}h", *map(int, levels))


def save_sound(path, samples):
    with wave.open(str(path), "wb") as file:
        file.setparams((1, 2, RATE, 0, "NONE", ""))
        file.writeframes(samples)
