"""Tests the messages for errors in the content: content_test.py PACK, where PACK is the program of tools/pack."""
import pathlib
import subprocess
import sys
import tempfile
import unittest

ROOT = pathlib.Path(__file__).resolve().parents[2]
sys.dont_write_bytecode = True
sys.path[:0] = [str(ROOT / 'content/art'), str(ROOT / 'content/sound')]
import build


PACK = sys.argv.pop()
HEAD = 'set\tid\tsize\tat\tframes\twhat\tdrawing\n'


class Pictures(unittest.TestCase):
    def setUp(self):
        folder = tempfile.TemporaryDirectory()
        self.addCleanup(folder.cleanup)
        self.folder = pathlib.Path(folder.name)

    def rows(self, *lines):
        path = self.folder / 'pictures.tsv'
        path.write_text('# a remark\n' + HEAD + '\n'.join(lines) + '\n')
        return build.table(path)

    def test_unreadable_rows_are_named(self):
        for lines, words in (
                (['com\t1\t8x\t\t1\tbox\t'], ('row 3', 'cannot read')),
                (['com\t1\t8x8\t\tfour\tbox\t'], ('row 3', 'cannot read')),
                (['com\t1\t8x8\t\t1\ta\t', 'com\t1\t8x8\t\t1\tb\t'], ('row 4', 'com 1', 'row 3'))):
            with self.subTest(lines), self.assertRaises(SystemExit) as stop:
                self.rows(*lines)
            for word in words:
                self.assertIn(word, str(stop.exception))

    def test_a_drawing_that_fails_names_its_row(self):
        for drawing, words in (('nobody()', ('row 3', 'com 1', 'nobody')), ('blank(5, 8)', ('row 3', '5x8 drawn, 8x8 expected')), ('[blank(8, 8)] * 3', ('3', '1 expected'))):
            row, = self.rows(f'com\t1\t8x8\t\t1\tbox\t{drawing}')
            (self.folder / 'com').mkdir(exist_ok=True)
            fault = build.work((row, self.folder))
            for word in words:
                self.assertIn(word, fault)

    def pack(self, *rows):
        (self.folder / 'drawn/com').mkdir(parents=True, exist_ok=True)
        for r in self.rows(*rows):
            self.assertIsNone(build.work((r, self.folder / 'drawn')))
        (self.folder / 'drawn/com/img.inf').write_text('1001\t1001.png,bin')
        (self.folder / 'drawn/com/seb.inf').write_text('1\t1.seb\n2\t2.seb')
        return subprocess.run([PACK, self.folder / 'out', self.folder / 'drawn'], capture_output=True, text=True)

    def test_packed_sprites_stay_within_their_pictures(self):
        good = 'com\t1\t8x8\t\t2*3\tbox\t[[blank(8, 8)] * 3] * 2'
        self.assertEqual(self.pack(good, 'com\t2\t\t\t\tpiece\t[Layer(0, 0, [Cell(1001, 40, 0, 8, 8)])]').returncode, 0)
        self.assertTrue((self.folder / 'out/com.dat').exists())
        told = self.pack(good, 'com\t2\t\t\t\tpiece\t[Layer(0, 0, [Cell(1001, 41, 0, 8, 8)])]')
        self.assertEqual(told.returncode, 1)
        self.assertIn('com 2: frame 0, layer 0 reaches out of picture 1001', told.stderr)

    def test_a_damaged_sprite_is_named(self):
        self.pack('com\t1\t8x8\t\t1\tbox\tblank(8, 8)', 'com\t2\t8x8\t\t1\tbox\tblank(8, 8)')
        (self.folder / 'drawn/com/2.seb').write_bytes(b'\xff\x00\x09')
        told = subprocess.run([PACK, self.folder / 'out', self.folder / 'drawn'], capture_output=True, text=True)
        self.assertEqual(told.returncode, 1)
        self.assertIn('com 2: not a sprite', told.stderr)


class Sounds(unittest.TestCase):
    def test_a_loop_ends_where_it_begins(self):
        """A note that is held over the end continues at the beginning without a click."""
        import importlib.util
        spec = importlib.util.spec_from_file_location('play', ROOT / 'content/sound/build.py')
        play = importlib.util.module_from_spec(spec)
        spec.loader.exec_module(play)
        a = play.render({'step': '0.1', 'loop': 'yes', 'lead': 'harp 0.5 0\n  a4 . . d5 - - -'})
        steps = abs(a[0, 1:] - a[0, :-1])
        self.assertLess(abs(a[0, 0] - a[0, -1]), steps.max())
        self.assertGreater(abs(a[0, -200:]).max(), .01)


if __name__ == '__main__':
    unittest.main()
