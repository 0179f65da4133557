"""Furniture: one cell each, seen from four sides; the front is the 'left' wall."""
import numpy as np
from px import art, outline
from iso import Model, bricks, plain, planks, rubble, stripes

HIGH = 32                                                     # every picture is 48 x 56
WOOD, DARK, STONE = planks('wood3', 4), planks('wood2', 4), rubble('stone3', 5)


def bed(cloth, frame=WOOD, rich=0):
    m = Model(1, 1, HIGH)
    m.box(5, 19, 2, 22, 0, 4, frame)
    m.box(6, 18, 3, 21, 4, 7, plain('white0'))
    m.box(6, 18, 9, 21, 4, 8, stripes(f'{cloth}1', f'{cloth}2', 4))
    m.box(5, 19, 1, 3, 0, 12 + 3 * rich, frame)
    if rich > 1:
        for x in (5, 17):
            m.box(x, x + 2, 20, 22, 0, 24, plain('gold1'))
            m.box(x, x + 2, 1, 3, 0, 24, plain('gold1'))
        m.box(5, 19, 1, 22, 24, 26, plain(f'{cloth}1'))
    return m


def shelf(*things, back=True):
    """Two boards with goods."""
    m = Model(1, 1, HIGH)
    m.box(3, 21, 4, 14, 0, 4, DARK)
    m.box(3, 21, 4, 14, 10, 12, WOOD)
    m.box(3, 21, 3, 5, 0, 22, WOOD)
    for x in (3, 19):
        m.box(x, x + 2, 4, 14, 0, 12, WOOD)
    for i, thing in enumerate(things):
        m.prop(7 + 5 * (i % 3), 13, 4 if i < 3 else 12, art(thing)[:9, :9])
    return m


def table(top=WOOD, things=(), low=8):
    m = Model(1, 1, HIGH)
    for x in (4, 18):
        for y in (4, 18):
            m.box(x, x + 2, y, y + 2, 0, low, plain('wood1'))
    m.box(3, 21, 3, 21, low, low + 2, top)
    for i, thing in enumerate(things):
        m.prop(8 + 8 * i, 12 + 3 * i, low + 2, outline(np.pad(art(thing), 1)))
    return m


def bench(top, *things):
    """Somebody works here."""
    m = Model(1, 1, HIGH)
    m.box(2, 22, 4, 18, 0, 9, DARK)
    m.box(2, 22, 3, 19, 9, 11, top)
    for i, thing in enumerate(things):
        m.prop(7 + 9 * i, 13, 11, outline(np.pad(art(thing), 1)))
    return m


def chair(cloth='rose', soft=False):
    m = Model(1, 1, HIGH)
    m.box(7, 17, 7, 17, 0, 6, plain(f'{cloth}1') if soft else DARK)
    m.box(7, 17, 6, 8, 0, 15, plain(f'{cloth}2') if soft else WOOD)
    if soft:
        for x in (6, 16):
            m.box(x, x + 2, 7, 17, 0, 9, plain(f'{cloth}2'))
    return m


def block(x0, x1, y0, y1, z, mat, *things, top=None):
    m = Model(1, 1, HIGH)
    m.box(x0, x1, y0, y1, 0, z, mat, top)
    for i, thing in enumerate(things):
        m.prop(12 + 4 * i, (y0 + y1) / 2 + 2, z, thing if isinstance(thing, np.ndarray) else outline(np.pad(art(thing), 1)))
    return m


def standing(name, ramp=None, base=None):
    m = Model(1, 1, HIGH)
    if base:
        m.box(6, 18, 6, 18, 0, 4, base)
    m.prop(12, 13, 4 if base else 0, outline(np.pad(art(name, ramp), 1)))
    return m


def hearth(fire='gold'):
    m = Model(1, 1, HIGH)
    b = m.box(3, 21, 2, 14, 0, 16, STONE)
    m.box(7, 17, 3, 11, 16, 30, bricks('stone3'))
    m.decal(b, 'left', 4, 0, art('fire'))
    return m


def tank(thing, water='sea3'):
    m = Model(1, 1, HIGH)
    m.box(3, 21, 5, 19, 0, 5, DARK)
    m.box(3, 21, 5, 19, 5, 15, plain(water), plain('sea4'))
    m.prop(12, 20, 6, art(thing)[:8])
    return m


FURNITURE = {
    0: lambda: bed('sand', DARK), 1: lambda: bed('sea'), 2: lambda: bed('rose', WOOD, 1),
    3: lambda: bed('heath', plain('gold1'), 2),
    10: lambda: shelf('p_item', 'p_food', 'p_item'), 11: lambda: shelf('s_attack', 's_attack', 's_attack'),
    12: lambda: shelf('s_defense', 's_defense', 's_defense'), 13: lambda: shelf('p_item', 's_mp', 'p_item'),
    14: lambda: shelf('p_food', 'p_egg', 'p_food'), 15: lambda: shelf('tome', 'tome', 'tome', 'tome', 'tome', 'tome'),
    16: lambda: shelf('t_star', 'p_egg', 't_diamond'), 20: lambda: bench(WOOD, 's_money', 't_gold'),
    30: lambda: bench(WOOD, 's_skill', 'p_wood'), 31: lambda: bench(STONE, 'anvil'),
    32: lambda: bench(stripes('rose2', 'stone4', 2), 'tome'), 33: lambda: hearth(), 34: lambda: bench(WOOD, 'tome', 's_agility'),
    35: lambda: standing('cauldron', 'slate', STONE),
    36: lambda: bench(planks('wood4', 3), 's_skill'), 37: lambda: standing('easel'), 40: lambda: table(), 41: lambda: chair(),
    42: lambda: chair('sea', True), 43: lambda: block(5, 19, 4, 18, 12, plain('slate1'), 'cauldron'), 44: lambda: hearth(),
    45: lambda: block(3, 21, 5, 19, 9, planks('wood3', 3), top=plain('sea4')), 46: lambda: standing('plant'),
    47: lambda: standing('pot', 'rust', plain('wood3')), 48: lambda: standing('lamppost'), 49: lambda: standing('candle'),
    50: lambda: block(4, 20, 7, 17, 9, planks('wood2', 4, across=True), top=plain('wood3')),
    51: lambda: block(3, 21, 3, 12, 26, WOOD), 52: lambda: standing('mirror'), 53: lambda: standing('barrel'),
    54: lambda: standing('crate'),
    55: lambda: block(3, 21, 4, 13, 16, plain('ink1'), top=plain('wood1')), 56: lambda: standing('harp'),
    57: lambda: block(8, 16, 4, 12, 26, DARK, top=plain('gold1')), 58: lambda: standing('globe', None, DARK),
    59: lambda: standing('spyglass'),
    60: lambda: standing('suit', None, DARK), 61: lambda: tank('a_herring'), 62: lambda: tank('plant', 'grass4'),
    63: lambda: block(4, 20, 4, 20, 16, stripes('slate2', 'ink1', 2), top=plain('slate1')),
    64: lambda: standing('statue', None, STONE),
    65: lambda: block(3, 21, 5, 15, 11, STONE, 'candle', top=plain('white0')), 66: lambda: chair('wood'),
    67: lambda: block(3, 21, 4, 6, 20, plain('grass0')), 68: lambda: standing('trophy', None, DARK),
    69: lambda: block(3, 21, 3, 21, 3, planks('gold2', 3))}


def furniture(n):
    return FURNITURE[n]().facings()
