"""Tests the messages for errors in content/tables: tables_test.py TABLES, the program of tools/tables."""
import pathlib
import shutil
import subprocess
import sys
import tempfile
import unittest

ROOT = pathlib.Path(__file__).resolve().parents[2]
TABLES = sys.argv.pop()


class Mistakes(unittest.TestCase):
    def told(self, sheet, key, column, cell):
        """Returns all messages after a change of one cell, and the row of this cell."""
        with tempfile.TemporaryDirectory() as folder:
            tables = pathlib.Path(folder) / 'tables'
            shutil.copytree(ROOT / 'content/tables', tables)
            (pathlib.Path(folder) / 'art').mkdir()
            shutil.copy(ROOT / 'content/art/pictures.tsv', pathlib.Path(folder) / 'art')
            path = tables / f'{sheet}.tsv'
            lines = path.read_text().split('\n')
            heads, row = None, None
            for i, line in enumerate(lines):
                cells = line.split('\t')
                if line.startswith('@'):
                    heads = None
                elif heads is None and cells[0] == 'id':
                    heads = cells
                elif heads and len(cells) > 1 and cells[1] == key and column in heads:
                    cells += [''] * (len(heads) - len(cells))
                    cells[heads.index(column)] = cell
                    lines[i], row = '\t'.join(cells), i + 1
                    break
            self.assertIsNotNone(row, f'{sheet} has no {key}')
            path.write_text('\n'.join(lines))
            run = subprocess.run([TABLES, 'check', tables], capture_output=True, text=True)
            self.assertEqual(run.returncode, 1 if run.stdout else 0, run.stderr)
            return run.stdout, row

    def test_each_mistake_names_its_place(self):
        for sheet, key, column, cell, words in (
                ('buildings', 'market_stall', 'prices.User', '3O', "prices of 'Herring stall' (buildings, row ROW): '3O' is not a number"),
                ('buildings', 'market_stall', 'prices.User', '3000000*1000', "prices of 'Herring stall' (buildings, row ROW): '3000000*1000' is too large"),
                ('buildings', 'plaza', 'flag', 'PLACEABLE', "flag of 'Plaza' (buildings, row ROW): 'PLACEABLE' is not one of its words"),
                ('buildings', 'town_hall', 'minCosts.Wood', '5', "minCosts of 'Town hall' (buildings, row ROW): nobody could pay for the first town hall"),
                ('people', 'cook', 'weapon', 'fryingpan', "weapon of 'Cook' (people, row ROW): there is no Equip 'fryingpan'"),
                ('people', 'cook', 'id', '8', "): Job 8 is 'Cook' already (people, row ROW)"),
                ('story', 'first_lab', 'termScript', 'Build lab 1', "termScript of 'first_lab' (story, row ROW): 3 words follow 'Build', not 2"),
                ('story', 'opening', 'onceLimit', 'no', "onceLimit of 'opening' (story, row ROW): the opening would begin again and again"),
                ('story', 'welcome', 'text.en', 'Welcome. ' * 30, "pixels, there are 192 x 68"),
                ('goods', 'herring_pie', 'name.en', '', "name of 'にしんパイ' (goods, row ROW): 'にしんパイ' has no English"),
                ('progress', 'plaza', 'effectScript', 'Building square 1 1', "effectScript of 'A ring of benches' (progress, row ROW): there is no MapChip 'square'"),
                ('skills', 'ember', 'img', '999', "img of 'Ember' (skills, row ROW): effect has no picture 999"),
                ('skills', 'not_here', 'type', 'EVATION_UP', "type of 'Not here' (skills, row ROW): no rule asks for it"),
                ('skills', 'ember', 'range', '', "range of 'Ember' (skills, row ROW): it strikes nobody"),
                ('buildings', 'mine', 'flag', 'PLACABLE INIT_FIND', "flag of 'Mine' (buildings, row ROW): nobody in the first land can work there"),
                ('story', 'lamp_hem', 'execScript', '', "towns end at rank 90"),
                ('goods', 'full_barns', 'group', '', "flag of 'Full barns' (goods, row ROW): there is no way to get it"),
                ('people', 'cook', 'saleCount', '3', "saleCount of 'Cook' (people, row ROW): the job office sells"),
                ('progress', 'old_friends', 'researchMax', '1', "who leaves is never replaced"),
                ('places', 'glove_box', 'valuableId', '', "flag of 'Ring of the well rested' (progress, row "),
                ('places', 'area0', 'treasureId', 'doorstep', "group of 'Parcel for Next Door' (places, row "),
                ('progress', 'wrapped_gift', 'buyTerm', 'Item evergreen 5 >=', "nobody ever has so many of 'Evergreen'"),
                ('story', 'no_herring', 'execScript', '', "text of 'no_herring' (story, row "),
                ('monsters', 'gale_ram', 'skillId', 'spectacles', "skillId of 'Gale ram' (monsters, row ROW): 'Spectacles' is of use to people only"),
                ('places', 'area12', 'boss', 'area12', "boss of 'area12' (places, row ROW): there is no Monster 'area12'")):
            with self.subTest(words):
                told, row = self.told(sheet, key, column, cell)
                self.assertIn(words.replace('ROW', str(row)), told)

    def test_the_sheets_as_they_stand_are_sound(self):
        self.assertEqual(self.told('people', 'cook', 'jobRank', '1')[0], '')


unittest.main()
