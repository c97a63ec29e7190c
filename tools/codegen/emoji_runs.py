#!/usr/bin/env python3
"""Usage: emoji_runs.py emoji-data.txt OUTPUT

Writes the table of ui/emoji/emoji_property.cpp: the runs of code points that have the same flags, in ascending order.
"""

import re
import sys
from collections import defaultdict
from itertools import groupby
from pathlib import Path

VERSION = 14.0

FLAG_OF_PROPERTY = {
    "Emoji": "Emoji",
    "Emoji_Presentation": "Presentation",
    "Emoji_Modifier": "Modifier",
    "Emoji_Modifier_Base": "Modifier_Base",
    "Emoji_Component": "Component",
    "Extended_Pictographic": "Extended_Pictographic",
}

# The code points that give a sequence its structure.
ROLES = [
    (0x200D, 0x200D, "ZWJ"),
    (0x20E3, 0x20E3, "Key_Cap"),
    (0xFE0E, 0xFE0F, "Variation"),
    (0x1F1E6, 0x1F1FF, "RegionalIndicator"),
    (0xE0020, 0xE007F, "TagSpace"),
]

ROW = re.compile(r"^([0-9A-F]+)(?:\.\.([0-9A-F]+))?\s*;\s*(\w+)\s*#\s*E([\d.]+)", re.MULTILINE)


def ranges_in(data):
    for first, last, name, version in ROW.findall(data):
        # Later emoji take code points that Extended_Pictographic had reserved already.
        if float(version) <= VERSION or name == "Extended_Pictographic":
            yield int(first, 16), int(last or first, 16), FLAG_OF_PROPERTY[name]


def main(source, output):
    flags = defaultdict(list)
    for first, last, flag in [*ranges_in(source.read_text(encoding="utf-8")), *ROLES]:
        for code in range(first, last + 1):
            flags[code].append(flag)
    lines = []
    for (_, shared), run in groupby(enumerate(sorted(flags)), lambda item: (item[1] - item[0], flags[item[1]])):
        codes = [code for _, code in run]
        lines.append(f"{{{codes[0]:#x}, {codes[-1]:#x}, {' | '.join(shared)}}},\n")
    output.parent.mkdir(parents=True, exist_ok=True)
    output.write_text("".join(lines))


if __name__ == "__main__":
    main(*map(Path, sys.argv[1:]))
