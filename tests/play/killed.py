"""Kills the game many times while it saves. Each time the realm must still exist."""
# times: 200 long
import pathlib
import random
import sys
import tempfile
import time

from parts.game import expect, play

times = int(sys.argv[4])
CONTINUE = 'tap "Start"\nexpect form 1\n'
SAVE = 'open save\nexpect shows "Game saved"\ntap "Got it"\nexpect form 1\n'


def version(folder):
    """Of the saved realm; each save is a new file."""
    try:
        return pathlib.Path(folder, 'rs', '0001').stat().st_mtime_ns
    except FileNotFoundError:  # it is being replaced
        return None


with tempfile.TemporaryDirectory() as folder:
    expect(play(folder, 'town\n' + SAVE + 'expect clean\n'))
    for i in range(times):                                        # each game continues with the save of the last one
        last = version(folder)
        game = play(folder, CONTINUE + 'expect clean\n' + SAVE * 200)
        while version(folder) == last and game.poll() is None:    # most of the time the game only starts
            time.sleep(.01)
        time.sleep(random.uniform(0, .3))                         # a few more saves
        if game.poll() is not None:
            sys.exit(f'the game ended by itself: {game.communicate()[1]}')
        game.kill()
        game.communicate()
    expect(play(folder, CONTINUE + 'expect clean\n'))
print(f'killed {times} times, the realm was always there')
