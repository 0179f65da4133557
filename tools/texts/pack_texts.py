#!/usr/bin/python3
"""Converts content/texts to the format of the game's English archive.

    pack_texts.py ROOT OUT     OUT/text.txt and OUT/softkey.txt, entries of English.lproj/xls.dat
"""
import pathlib
import sys

root, out = map(pathlib.Path, sys.argv[1:])
out.mkdir(parents=True, exist_ok=True)
rows = {"text.txt": {}, "softkey.txt": {}}
for path in sorted((root / "content/texts").glob("*.tsv")):
    entry = rows["softkey.txt" if path.name == "labels.tsv" else "text.txt"]
    for line in path.read_text("utf-8").split("\n"):
        if line and not line.startswith("#"):
            entry.setdefault(*line.split("\t"))
# If a realm began in Japanese and continues in English, its people get these names.
names = (root / "content/tables/people.tsv").read_text("utf-8").split("\n@Name\n")[1].split("\n@")[0]
names = [line.split("\t") for line in names.split("\n") if line and not line.startswith("#")]
for row in names[1:]:
    cells = dict(zip(names[0], row))
    rows["text.txt"].setdefault(cells["name"], cells["name.en"])
for name, entry in rows.items():  # no line break at the end, because it would start another row
    (out / name).write_text("\n".join(f"{a}\t{b}" for a, b in entry.items()), "utf-8")
