"""Draws every row of pictures.tsv whose drawing has changed: build.py OUT. Each set becomes a folder of OUT with
pictures, sprites and their lists; tools/pack makes the archives."""
import csv
import hashlib
import io
import json
import multiprocessing
import os
import pathlib
import re
import struct
import sys
import traceback
import numpy as np
import px
from px import RGBA, blank, outline, put

HERE = pathlib.Path(__file__).parent
MODULES = 'px iso land grow folk town panel scene'.split()
BY_RECORD = set('chip furniture nature wall monster building weapon material vehicle gadget body_ex'.split())


class Row:
    """One line of the table. Sprite n shows picture n where tables name both, otherwise picture 1000 + n."""

    def __init__(self, line, cells):
        self.line, self.set, self.what, self.drawing = line, cells['set'], cells['what'], cells['drawing'] or ''
        self.sprite = None if cells['id'][0] == 'i' else int(cells['id'])
        self.image = int(cells['id'].lstrip('i')) + (1000 if self.sprite is not None and self.set not in BY_RECORD else 0)
        self.w, self.h = map(int, cells['size'].split('x'))
        self.x, self.y = map(int, (cells['at'] or '0,0').split(','))
        layers, self.pictures, self.hold = re.fullmatch(r'(?:(\d+)\*)?(\d+)(?:x(\d+))?', cells['frames']).groups('1')
        self.layers, self.pictures, self.hold = int(layers), int(self.pictures), int(self.hold)

    def __str__(self):
        return f'pictures.tsv, row {self.line} ({self.set} {self.sprite if self.sprite is not None else f"i{self.image}"}, {self.what})'


def table():
    lines = [(n, line) for n, line in enumerate((HERE / 'pictures.tsv').read_text().splitlines(), 1) if line and line[0] != '#']
    rows = [Row(n, cells) for (n, _), cells in zip(lines[1:], csv.DictReader((line for _, line in lines), delimiter='\t', restval=''))]
    for what, key in (('sprite', lambda r: r.sprite), ('picture', lambda r: r.image)):
        seen = {}
        for r in rows:
            if key(r) is not None and seen.setdefault((r.set, key(r)), r) is not r:
                sys.exit(f'{r}: {what} {key(r)} is there twice')
    return rows


def box(r, k):
    """Stands in for a picture that nobody drew yet."""
    import panel
    a = np.full((r.h, r.w), px.C['heath3'])
    a[0] = a[-1] = px.C['heath1']
    a[:, 0] = a[:, -1] = px.C['heath1']
    for i, text in enumerate((r.set.replace('_', ''), str(r.image % 1000), str(k))):
        t = panel.label(text)
        if 7 * i + 8 <= r.h and t.shape[1] + 2 <= r.w:
            put(a, t, 2, 2 + 7 * i)
    return a


def cells(r):
    """The pictures of a row: [layer][picture], all of the size that the table says."""
    if not r.drawing:
        return [[box(r, layer * r.pictures + i) for i in range(r.pictures)] for layer in range(r.layers)]
    names = {name: __import__(name) for name in MODULES}
    drawn = eval(r.drawing, {k: v for m in names.values() for k, v in vars(m).items()} | names)
    if isinstance(drawn, np.ndarray):
        drawn = [drawn]
    if isinstance(drawn[0], np.ndarray):
        drawn = [drawn] if r.layers == 1 else [[a] for a in drawn]
    if len(drawn) != r.layers or any(len(a) != r.pictures for a in drawn):
        raise ValueError(f'{len(drawn)} * {len(drawn[0])} pictures drawn, {r.layers} * {r.pictures} expected')
    return [[fit(a, r) for a in layer] for layer in drawn]


def fit(a, r):
    k = r.w // a.shape[1]
    if k * a.shape[1] != r.w or k * a.shape[0] != r.h:
        raise ValueError(f'{a.shape[1]}x{a.shape[0]} drawn, {r.w}x{r.h} expected')
    return a.repeat(k, 0).repeat(k, 1)


def png(a):
    from PIL import Image
    out = io.BytesIO()
    Image.fromarray(RGBA[a], 'RGBA').save(out, 'png', compress_level=6)
    return out.getvalue()


def seb(r, places):
    """Sprite file: layers of keys, each showing a piece of the picture from its frame on, until the layer's last key."""
    out = struct.pack('>Bhh', 255, r.layers, r.pictures * r.hold)
    for layer in places:
        keys = [(i * r.hold, u, v) for i, (u, v) in enumerate(layer)]
        if r.pictures * r.hold - 1 > keys[-1][0]:
            keys.append((r.pictures * r.hold - 1, *keys[-1][1:]))
        out += struct.pack('>h', len(keys))
        for frame, u, v in keys:
            out += struct.pack('>hhhhBhhhhB', frame, r.image, r.x, r.y, 0, u, v, r.w, r.h, 0)
    return out


def render(r):
    """Files of a row: name -> bytes. The pictures lie in one line where they fit, otherwise a line for each layer."""
    a = cells(r)
    wrap = r.w * r.layers * r.pictures > 2048
    places = [[((0 if wrap else layer * r.pictures) * r.w + i * r.w, layer * r.h if wrap else 0) for i in range(r.pictures)]
              for layer in range(r.layers)]
    sheet = blank(max(u for p in places for u, _ in p) + r.w, max(v for p in places for _, v in p) + r.h)
    for p, pictures in zip(places, a):
        for (u, v), picture in zip(p, pictures):
            sheet[v:v + r.h, u:u + r.w] = picture
    files = {f'{"" if r.drawing else "missing-"}{r.image}.png': png(sheet)}
    if r.sprite is not None:
        files[f'{r.sprite}.seb'] = seb(r, places)
    return files


def work(job):
    r, folder = job
    try:
        for name, data in render(r).items():
            (folder / r.set / name).write_bytes(data)
    except Exception as e:                                    # the table's row helps more than our own stack
        return f'{r}: {e}\n{traceback.format_exc(limit=-3)}'


def main(out):
    out.mkdir(parents=True, exist_ok=True)
    rows, book = table(), out / 'drawn.json'
    code = hashlib.sha1(b''.join(f.read_bytes() for p in ('*.py', 'text/*.txt') for f in sorted(HERE.glob(p)))).hexdigest()
    known = json.loads(book.read_text()) if book.exists() else {}
    keys = {f'{r.set}/{r.image}': hashlib.sha1(f'{code if r.drawing else ""} {vars(r) | dict(line=0)}'.encode()).hexdigest() for r in rows}
    todo = [r for r in rows if known.get(f'{r.set}/{r.image}') != keys[f'{r.set}/{r.image}']]
    for name in {r.set for r in rows}:
        (out / name).mkdir(exist_ok=True)
    with multiprocessing.Pool(int(os.environ.get('JOBS', 4))) as pool:
        faults = [f for f in pool.imap_unordered(work, [(r, out) for r in todo], 4) if f]
    if faults:
        sys.exit('\n'.join(faults))

    for name in {r.set for r in rows}:
        here = sorted((r for r in rows if r.set == name), key=lambda r: r.image)
        lists = {'img.inf': [f'{r.image}\t{"" if r.drawing else "missing-"}{r.image}.png,bin' for r in here],
                 'seb.inf': [f'{r.sprite}\t{r.sprite}.seb' for r in here if r.sprite is not None]}
        for file, lines in lists.items():
            (out / name / file).write_text('\n'.join(lines))  # no line break at the end: it would be one more entry
        keep = {line.split('\t')[1].split(',')[0] for lines in lists.values() for line in lines} | set(lists)
        for file in (out / name).iterdir():
            if file.name not in keep:
                file.unlink()
    (out / 'image_atlas').mkdir(exist_ok=True)
    (out / 'image_atlas/scr.inf').write_text('')              # the renderer places pictures by itself
    book.write_text(json.dumps(keys))
    print(f'{len(todo)} of {len(rows)} pictures drawn, {sum(not r.drawing for r in rows)} are still boxes')


if __name__ == '__main__':
    main(pathlib.Path(sys.argv[1]))
