"""Logging and saving must not change the course of a realm: same_again.py RULER."""
import subprocess
import sys
import tempfile

RULE = [sys.argv[1], '--lang', 'en', '--temper', 'greedy', '--days', '20', '--until', 'lamp 2']


def rule(*options):
    report = subprocess.run([*RULE, *options], check=True, capture_output=True, text=True).stdout
    # Before a save, diamonds for victories are paid at once. Then they can count as another kind of income.
    return '\n'.join(line for line in report.splitlines() if not line.startswith('income of diamonds'))


with tempfile.TemporaryDirectory() as folder:
    plain, watched = rule(), rule('--log', '--save', folder)
if plain != watched:
    sys.exit(f'{plain}\nbecame\n{watched}')
