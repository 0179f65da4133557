"""Logging and saving must not change the course of a realm: same_again.py RULER."""
import subprocess
import sys
import tempfile

RULE = [sys.argv[1], '--lang', 'en', '--temper', 'greedy', '--days', '20', '--until', 'lamp 2']


def rule(*options):
    return subprocess.run([*RULE, *options], check=True, capture_output=True, text=True).stdout


with tempfile.TemporaryDirectory() as folder:
    plain, watched = rule(), rule('--log', '--save', folder)
if plain != watched:
    sys.exit(f'{plain}\nbecame\n{watched}')
