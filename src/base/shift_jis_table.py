#!/usr/bin/env python3
"""Writes shift_jis_table.inc: a row of 189 characters for each lead byte, by trail byte from 0x40.

    ./shift_jis_table.py > shift_jis_table.inc

Codes that mean nothing are "\\0"."""

for lead in [*range(0x81, 0xA0), *range(0xE0, 0xEB)]:
    row = ""
    for trail in range(0x40, 0xFD):
        try:
            character = bytes([lead, trail]).decode("cp932")
        except UnicodeDecodeError:
            character = ""
        row += {"": r"\0", "\\": r"\\", '"': r"\""}.get(character, character)
    print(f'u"{row}"')
