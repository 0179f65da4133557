#!/usr/bin/env python3
"""Writes normalization_table.inc: what characters consist of, and the order of accents.

    ./normalization_table.py > normalization_table.inc

Each entry is a character and its parts. In the last table it is the number of a class, from U+0100,
and its characters. Every entry ends with a tab."""

from unicodedata import combining, decomposition, normalize

joined, separate, similar, classes = [], [], [], {}
for character in map(chr, range(0x110000)):
    parts = decomposition(character).split()
    if combining(character):
        classes.setdefault(combining(character), []).append(character)
    if not parts:
        continue
    table = similar if parts[0][0] == "<" else joined if normalize("NFC", character) == character else separate
    table.append(character + "".join(chr(int(part, 16)) for part in parts if part[0] != "<"))


def write(name, entries):
    print(f"constexpr const char* {name} =")
    row = ""
    for entry in [*entries, None]:
        if entry is None or len(row) > 90:
            print(f'    "{row}"' + (";" if entry is None else ""))
            row = ""
        row += (entry or "").replace("\\", r"\\").replace('"', r"\"") + r"\t"


write("kJoined", joined)  # the parts become this character again
write("kSeparate", separate)
write("kSimilar", similar)  # looks different but means the same
write("kClasses", [chr(0x100 + number) + "".join(characters) for number, characters in classes.items()])
