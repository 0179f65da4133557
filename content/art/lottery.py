"""The trade centre: a ship comes in, and glass floats with something in each are rolled ashore."""
import numpy as np
from px import C, art, blank, col, dice, outline, put, shift, tone
from grow import blob
import title

W, DECK = title.W, 50                                         # height of the pier's floor


def sea():
    return title.backdrop()


def pier():
    """The floor, seen from above, and what stands on it. As wide as any window."""
    a = blank(W, 104)
    top = a.shape[0] - DECK
    a[top:] = C['wood3']
    y, x = np.mgrid[0:a.shape[0], 0:W]
    a[(y > top) & ((y - top) % 10 == 0)] = C['wood2']
    a[(y > top) & ((x + 37 * ((y - top) // 10)) % 96 == 0)] = C['wood2']
    a[top] = C['wood4']
    a[top - 1] = C['ink0']
    r = dice(3)
    for i, left in enumerate(range(-8, W, 52)):               # bollards, and between them the day's goods
        post = blank(12, 22)
        post[4:, 2:10] = C['wood1']
        post[4:, 2:5] = C['wood2']
        post[2:5, 1:11] = C['wood3']
        put(a, outline(post), left, top - 14)
        for k in range(3 if i % 3 else 0):
            thing = outline(np.pad(art(('crate', 'barrel', 'pot')[int(r() * 3)]), 1))
            put(a, thing, left + 15 + 11 * k, top - thing.shape[0] + 8 + k % 2 * 3)
        if i % 3 == 0:
            lamp = outline(np.pad(art('lamppost'), 1))
            put(a, lamp, left + 24, top - lamp.shape[0] + 6)
    return a


RANKS = 'stone', 'grass', 'sea', 'heath', 'gold'


def glass_float(ramp, open_):
    """A ball of glass in its net; open, its upper half hangs in the air."""
    a = blank(64, 80)
    ball = blob(blank(64, 80), 32, 42, 21, 21, ramp, 1, 4)
    y, x = np.mgrid[0:80, 0:64]
    net = (ball > 0) & ((np.abs(np.abs(x - 32) - np.sqrt(np.clip(441 - (y - 42) ** 2, 0, None)) * .5) < 1) | (np.abs(y - 42) < 1))
    ball[net] = C['wood4']
    ball[net & (x + y > 76)] = C['wood3']
    put(ball, art('spark'), 20, 27)
    if not open_:
        return outline(ball)
    low, up = ball.copy(), ball.copy()
    low[:44] = 0
    up[42:] = 0
    inside = ((x - 32) / 20) ** 2 + ((y - 44) / 6) ** 2 < 1
    put(a, low, 0, 6)
    a[6:][inside[:-6]] = tone(ramp, 0)
    put(a, up, 0, -17)
    return outline(a)


def floats():
    """Closed and open, from the plainest rank to the best."""
    return [glass_float(ramp, open_) for ramp in RANKS for open_ in (False, True)]
