"""A saved realm has the same bytes after some time, whichever compiler built the game."""
# label: long
import pathlib
import shutil
import subprocess
import sys
import tempfile

program, content = sys.argv[1:3]
source = pathlib.Path(__file__).parents[2]
saves, other = source / 'tests/saves', source / 'build/clang/brindle-court'
DAY = 'tap "Start"\nexpect form 1\nwait 20\n' + 'key 9\n' * 20 + 'wait 400\nclose\nexpect end\n'


def go_on(game, kept):
    with tempfile.TemporaryDirectory() as folder:
        shutil.copytree(kept / 'rs', f'{folder}/rs')
        script = pathlib.Path(folder) / 'script.txt'
        script.write_text(DAY)
        subprocess.run([game, '--dev', '--lang', 'en', '--size', '240x427', '--seed', '5', '--content', content, '--data',
                        folder, '--play', script], check=True)
        return (pathlib.Path(folder) / 'rs/0001').read_bytes()


for kept in sorted(pathlib.Path(saves).glob('*/*')):
    before, ours, theirs = (kept / 'rs/0001').read_bytes(), go_on(program, kept), go_on(other, kept)
    if ours == before or ours != theirs:
        sys.exit(f'{kept}: {len(before)} bytes became {len(ours)} here and {len(theirs)} there')
