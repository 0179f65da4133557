"""Creates and packs the content that has changed: build.py DRAWN PACK OUT. PACK is the program of tools/pack."""
import fcntl
import pathlib
import subprocess
import sys

here = pathlib.Path(__file__).parent
drawn, pack, out = sys.argv[1:]
pathlib.Path(drawn).mkdir(parents=True, exist_ok=True)
with open(pathlib.Path(drawn) / 'lock', 'w') as lock:         # the builds of all presets share the drawn files
    fcntl.flock(lock, fcntl.LOCK_EX)
    for step in ([sys.executable, here / 'art/build.py', drawn], [sys.executable, here / 'sound/build.py', f'{drawn}/sound'],
                 [pack, out, drawn, here / 'files']):
        if code := subprocess.run(step).returncode:
            sys.exit(code)
