"""Plays one day with the realms of every version."""
import pathlib
import shutil
import subprocess
import sys
import tempfile

program, content = sys.argv[1:3]
saves = pathlib.Path(__file__).parents[1] / 'saves'
# Events of that day can open talks.
DAY = 'tap "Start"\nexpect form 1\ntown\n' + 'key 9\ntown\n' * 14 + 'wait 20\nexpect form 1\nexpect clean\n'

for kept in sorted(saves.glob('*/*')):
    with tempfile.TemporaryDirectory() as folder:
        shutil.copytree(kept / 'rs', f'{folder}/rs')
        script = pathlib.Path(folder) / 'script.txt'
        script.write_text(DAY)
        if subprocess.run([program, '--dev', '--lang', 'en', '--size', '240x427', '--content', content, '--data', folder,
                           '--play', script]).returncode:
            sys.exit(f'in {kept}')
