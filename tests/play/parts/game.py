"""Starts the game with a script, for tests that need more than one script.

Those tests are called with PROGRAM CONTENT SERVICE, and with a number if they have a line "times"."""
import pathlib
import subprocess
import sys

program, content = sys.argv[1:3]


def play(folder, script, arguments=(), **options):
    path = pathlib.Path(folder) / 'script.txt'
    path.write_text(script)
    return subprocess.Popen([program, '--lang', 'en', '--size', '480x854', '--content', content, '--data', folder, '--play', path, *arguments],
                            stdout=subprocess.DEVNULL, stderr=subprocess.PIPE, text=True, **options)


def expect(process, code=0):
    errors = process.communicate()[1]
    # With sanitizers, the search for leaks follows when the game has ended. Sometimes the search itself crashes.
    looked = 'Tracer caught signal' not in errors or 'script.txt:' in errors
    if looked and process.returncode != code:
        sys.exit(f'{errors}\nexit code {process.returncode}')
    return errors
