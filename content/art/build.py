"""Draws every row of pictures.tsv whose drawing has changed: build.py OUT. Each set becomes a folder of OUT with
pictures, sprites and their lists; tools/pack makes the archives."""
import csv
import hashlib
import json
import multiprocessing
import os
import pathlib
import re
import struct
import sys
import traceback
import numpy as np
from PIL import Image
import px

HERE = pathlib.Path(__file__).parent
MODULES = [f.stem for f in sorted(HERE.glob('*.py')) if f.stem not in ('build', 'sheet')]
BY_RECORD = set('chip furniture nature wall building material vehicle gadget'.split())
WIDEST = 2048                                                 # of a sheet


class Row:
    """A line of the table, or picture n of a line for many. Sprite n shows picture n where tables name both, otherwise
    picture 1000 + n."""

    def __init__(self, line, cells, n):
        self.line, self.what, self.drawing, self.n = line, cells['what'], cells['drawing'], n
        self.set, _, self.part = cells['set'].partition('/')       # an archive may hold a second pair of lists
        self.sprite = None if not cells['id'][0].isdigit() else n
        self.image = n + (1000 if self.sprite is not None and self.set not in BY_RECORD else 0)
        self.w, self.h = map(int, cells['size'].split('x')) if cells['size'] else (None, None)
        self.at = cells['at']                                 # middle, foot, cell (buildings: front cell) or x,y
        layers, pictures, hold = re.fullmatch(r'(?:(\d+)\*)?(\d+)(?:x(\d+))?', cells['frames'] or '0').groups('1')
        self.layers, self.pictures, self.hold = int(layers), int(pictures), int(hold)  # no pictures: as many as are drawn
        self.name = f'{cells["set"]} {"" if self.sprite is not None else "i"}{n}'
        self.file = f'{"" if self.drawing else "missing-"}{self.part}{self.image}.png'
        if cells['id'].endswith('.png'):                      # a picture that is asked for by its name
            self.name, self.file = f'{self.set} {cells["id"]}', cells['id']


def table(path=HERE / 'pictures.tsv'):
    lines = [(n, line) for n, line in enumerate(path.read_text().splitlines(), 1) if line and line[0] != '#']
    rows, seen = [], {}
    for (n, _), cells in zip(lines[1:], csv.DictReader((line for _, line in lines), delimiter='\t', restval='')):
        try:
            first, _, last = (str(10000 + n) if cells['id'].endswith('.png') else cells['id'].lstrip('i')).partition('-')
            more = [Row(n, cells, i) for i in range(int(first), int(last or first) + 1)]
        except (ValueError, AttributeError):
            sys.exit(f'pictures.tsv, row {n}: cannot read number, size, place or frames: {cells}')
        for r in more:
            if seen.setdefault((r.set, r.part, r.image), n) != n:
                sys.exit(f'pictures.tsv, row {n}: {r.name} shares its picture with row {seen[r.set, r.part, r.image]}')
        rows += more
    return rows


def box(r, text):
    """Stands in for a picture that nobody drew yet."""
    import panel
    a = np.full((r.h, r.w), px.C['heath3'])
    a[[0, -1]] = px.C['heath1']
    a[:, [0, -1]] = px.C['heath1']
    for i, word in enumerate((r.set.replace('_', ''), str(r.image % 1000), text)):
        t = panel.label(word)
        if 7 * i + 8 <= r.h and t.shape[1] + 2 <= r.w:
            px.put(a, t, 2, 2 + 7 * i)
    return a


def draw(r):
    """The layers of a row, each a px.Layer."""
    if not r.drawing:
        drawn = [[box(r, str(layer * r.pictures + i)) for i in range(r.pictures)] for layer in range(r.layers)]
    else:
        modules = {name: __import__(name) for name in MODULES}
        # The names of interface are used plainly, those of other modules stand behind their own.
        drawn = eval(r.drawing, vars(modules['interface']) | modules | dict(n=r.n))
    if isinstance(drawn, np.ndarray):
        drawn = [drawn]
    if isinstance(drawn[0], np.ndarray):
        drawn = [drawn] if r.layers == 1 else [[a] for a in drawn]
    if not r.pictures:
        r.layers, r.pictures = len(drawn), len(drawn[0].pictures) * drawn[0].hold if isinstance(drawn[0],
            px.Layer) else len(drawn[0])
    if len(drawn) != r.layers:
        raise ValueError(f'{len(drawn)} layers drawn, {r.layers} expected')
    if isinstance(drawn[0], px.Layer):
        return drawn
    if any(len(a) != r.pictures for a in drawn):
        raise ValueError(f'{[len(a) for a in drawn]} pictures drawn, {r.pictures} expected')
    return [px.Layer(*place(r, layer[0]), [fit(a, r) for a in layer], r.hold) for layer in drawn]


def place(r, a):
    """Corner seen from the drawing point."""
    h, w, *_ = (r.h, r.w) if r.w else a.shape
    return dict(middle=(-w // 2, -h // 2), foot=(-w // 2, -h),
                cell=(-w // 2, 12 - h)).get(r.at) or tuple(map(int, (r.at or '0,0').split(',')))


def fit(a, r):
    """Pictures for the screen may be stored larger, by a whole number."""
    if not r.w:
        return a
    k = r.w // a.shape[1]
    if k * a.shape[1] != r.w or k * a.shape[0] != r.h:
        raise ValueError(f'{a.shape[1]}x{a.shape[0]} drawn, {r.w}x{r.h} expected')
    return a.repeat(k, 0).repeat(k, 1)


def sheet(pictures, grid):
    """All pictures on one, in lines. Returns it with the corner of each. Equal ones lie there once, but not on a grid:
    there other pictures with the same grid may stand in for this one."""
    corners, places, x, y, line = {}, [], 0, 0, 0
    for i, a in enumerate(pictures):
        key = i if grid else (a.shape, a.tobytes())
        if key not in corners:
            if x + a.shape[1] > WIDEST:
                x, y, line = 0, y + line, 0
            corners[key] = (x, y)
            x, line = x + a.shape[1], max(line, a.shape[0])
        places.append(corners[key])
    out = np.zeros((max(v + a.shape[0] for (_, v), a in zip(places, pictures)),
                    max(u + a.shape[1] for (u, _), a in zip(places, pictures)), 4), np.uint8)
    for (u, v), a in zip(places, pictures):
        out[v:v + a.shape[0], u:u + a.shape[1]] = px.colours(a)
    return out, places


def seb(r, layers, places):
    """Sprite file: layers of keys, each showing a piece of a picture from its frame on, until the layer's last key."""
    frames, places = r.pictures * r.hold, iter(places)
    out = struct.pack('>Bhh', 255, len(layers), frames)
    for layer in layers:
        pieces = [a if isinstance(a, px.Cell) else px.Cell(r.image, *next(places), a.shape[1], a.shape[0]) for a in layer.pictures]
        keys = []
        for i in range(0, frames, layer.hold):                # shorter layers start again
            x, y = layer.path[i // layer.hold] if layer.path else (layer.x, layer.y)
            piece = pieces[i // layer.hold % len(pieces)]
            if keys and keys[-1][1:3] != (x, y) and keys[-1][0] < i - 1:
                keys.append((i - 1, *keys[-1][1:]))           # jump, do not glide
            keys.append((i, x, y, piece))
        if keys[-1][0] < frames - 1:
            keys.append((frames - 1, *keys[-1][1:]))
        out += struct.pack('>h', len(keys))
        for frame, x, y, piece in keys:
            out += struct.pack('>hhhhB', frame, piece.image, x, y, 0)
            if piece.image >= 0:
                out += struct.pack('>hhhhB', piece.u, piece.v, piece.w, piece.h, piece.flip)
            else:
                out += struct.pack('>hh', piece.w, piece.h)
    return out


def work(job):
    r, folder = job
    try:
        layers, picture = draw(r), folder / r.set / r.file
        own = [a for layer in layers for a in layer.pictures if not isinstance(a, px.Cell)]
        picture.unlink(missing_ok=True)
        places = []
        if own:
            a, places = sheet(own, len({a.shape for a in own}) == 1)
            Image.fromarray(a, 'RGBA').save(picture)
        if r.sprite is not None:
            (folder / r.set / f'{r.part}{r.sprite}.seb').write_bytes(seb(r, layers, places))
    except Exception as e:                                    # the table's row helps more than our own stack
        return f'pictures.tsv, row {r.line} ({r.name}, {r.what}): {e}\n{traceback.format_exc(limit=-3)}'


def main(out):
    rows, book = table(), out / 'drawn.json'
    code = hashlib.sha1(b''.join(f.read_bytes() for p in ('*.py', 'text/*.txt') for f in sorted(HERE.glob(p)))).hexdigest()
    known = json.loads(book.read_text()) if book.exists() else {}
    keys = {r.name: hashlib.sha1(f'{code} {vars(r) | dict(line=0)}'.encode()).hexdigest() for r in rows}
    todo = [r for r in rows if known.get(r.name) != keys[r.name]]
    sets = {}
    for r in rows:
        sets.setdefault(r.set, []).append(r)
    for name in [*sets, 'image_atlas']:
        (out / name).mkdir(parents=True, exist_ok=True)
    with multiprocessing.Pool(int(os.environ.get('JOBS') or os.cpu_count())) as pool:
        faults = [f for f in pool.imap_unordered(work, [(r, out) for r in todo], 4) if f]
    if faults:
        sys.exit('\n'.join(faults))

    for name, here in sets.items():
        lists = {}
        for r in here:
            img, sprites = (lists.setdefault(f'{kind}{"_" * bool(r.part)}{r.part}.inf', []) for kind in ('img', 'seb'))
            if r.image < 10000 and (out / name / r.file).exists():
                img.append(f'{r.image}\t{r.file},bin' + ',box' * (not r.drawing))
            if r.sprite is not None:
                sprites.append(f'{r.sprite}\t{r.part}{r.sprite}.seb')
        for file, lines in lists.items():
            (out / name / file).write_text('\n'.join(lines))  # no line break at the end: it would be one more entry
        for file in (out / name).iterdir():
            if file.name not in lists and not any(file.name in (r.file, f'{r.part}{r.sprite}.seb') for r in here):
                file.unlink()
    (out / 'image_atlas/scr.inf').write_text('')              # the renderer finds places for pictures by itself
    book.write_text(json.dumps(keys))
    print(f'{len(todo)} of {len(rows)} pictures drawn, {sum(not r.drawing for r in rows)} are still boxes')


if __name__ == '__main__':
    main(pathlib.Path(sys.argv[1]))
