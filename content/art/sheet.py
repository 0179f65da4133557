"""Contact sheet of what was drawn, to look at: sheet.py DRAWN SHEET.png [set | set/first-last ...] [x2]"""
import pathlib
import re
import sys
from PIL import Image
import px
from build import table
from panel import label

BACK = px.RGBA[px.C['grass3']]


def wants(word, r):
    """Whether `word`, as set or set/first-last, names this picture."""
    first, _, last = word.removeprefix(r.set + '/').replace('i', '').partition('-')
    return word == r.set or word.startswith(r.set + '/') and first.isdigit() and int(first) <= r.image % 1000 <= int(last or first)


def main(drawn, path, *wanted):
    scale = next((int(w[1:]) for w in wanted if w[0] == 'x'), 1)
    wanted = [w for w in wanted if w[0] != 'x']
    cells = []
    for r in table():
        for w in wanted or [r.set]:
            if wants(w, r) and (drawn / r.set / r.file).exists():
                im = Image.open(drawn / r.set / r.file).convert('RGBA')
                if im.width > 1100 // scale or im.height > 900 // scale:
                    im = im.crop((0, 0, min(im.width, 1100 // scale), min(im.height, 900 // scale)))
                cells.append((f'{r.name if not wanted else r.name.split()[1]}', im))
    x = y = line = 0
    places = []
    for text, im in cells:
        w = max(im.width, len(text) * 5) + 4
        if x + w > 1150 // scale:
            x, y, line = 0, y + line, 0
        places.append((x, y))
        x, line = x + w, max(line, im.height + 10)
    out = Image.new('RGBA', (1150 // scale, y + line), tuple(BACK))
    for (x, y), (text, im) in zip(places, cells):
        out.alpha_composite(px.rgba(label(re.sub(r'[^0-9A-Za-z.]', ' ', text))), (x, y + 1))
        out.alpha_composite(im, (x, y + 8))
    out.resize((out.width * scale, out.height * scale), 0).save(path)


if __name__ == '__main__':
    main(pathlib.Path(sys.argv[1]), *sys.argv[2:])
