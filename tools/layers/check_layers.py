#!/usr/bin/env python3
"""Folders of src/ include only themselves and those above them; window, drawing and network
libraries stay in src/host/desktop, the header of all components in src/game/ecs.
The rooms of src/game have an order, too, which their headers keep. Their sources need not: systems
call each other.

    check_layers.py [ROOT]     prints what is wrong as FILE:LINE: WHY and ends with 1"""

import pathlib
import re
import sys

LAYERS = ["base", "host", "io", "language", "graphics", "app", "service", "script", "game"]
ROOMS = ["common", "data", "ecs", "view", "online", "town", "map", "economy", "progress", "combat",
         "ai", "program", "screens", "debug"]
DESKTOP_ONLY = re.compile(r"SDL|GL|EGL|curl")
INCLUDE = re.compile(r'^\s*#\s*include\s*([<"])([^>"]+)', re.M)


def problems(root):
    for file in sorted((root / "src").rglob("*.[ch]*")):
        layer, *folders = file.relative_to(root / "src").parts
        if layer not in LAYERS:
            continue  # main.cpp sees everything
        text = file.read_text(encoding="utf-8")
        for match in INCLUDE.finditer(text):
            included = match[2].split("/")[0]
            where = f"{file.relative_to(root)}:{text.count(chr(10), 0, match.start(1)) + 1}"
            if match[1] == "<":
                if DESKTOP_ONLY.match(included) and (layer, folders[0]) != ("host", "desktop"):
                    yield f"{where}: only src/host/desktop includes <{match[2]}>"
            elif included not in LAYERS:
                yield f'{where}: "{match[2]}" does not begin with a folder of src/'
            elif match[2] == "game/ecs/components.h" and folders[0] != "ecs":
                yield f"{where}: only src/game/ecs includes all components, others those they use"
            elif LAYERS.index(included) > LAYERS.index(layer):
                yield f"{where}: {layer} lies above {included}"
            elif layer == "game" and file.suffix == ".h" and folders[0] in ROOMS:
                room = match[2].split("/")[1]
                if room in ROOMS and ROOMS.index(room) > ROOMS.index(folders[0]):
                    yield f"{where}: headers of {folders[0]} do not include {room}, which lies below"


if __name__ == "__main__":
    found = list(problems(pathlib.Path(sys.argv[1] if len(sys.argv) > 1 else ".")))
    print("\n".join(found) or "all layers are in order")
    sys.exit(bool(found))
