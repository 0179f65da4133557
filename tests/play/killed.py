"""Kills the game many times while it saves. Each time the realm must still exist."""
# times: 200 long
import random
import sys
import tempfile
import time

from parts.game import expect, play

times = int(sys.argv[4])
CONTINUE = 'tap "Continue"\nexpect form 1\n'
SAVE = 'open save\nexpect shows "Game saved"\ntap "Got it"\nexpect form 1\n'

with tempfile.TemporaryDirectory() as folder:
    expect(play(folder, 'town\n' + SAVE + 'expect clean\n'))
    begin = time.monotonic()
    expect(play(folder, CONTINUE + SAVE + 'expect clean\n'))
    once = time.monotonic() - begin
    for i in range(times):                                        # each game continues with the save of the last one
        game = play(folder, CONTINUE + 'expect clean\n' + SAVE * 200)
        time.sleep(once * random.uniform(.5, 2))                  # saving takes much longer than this
        if game.poll():                                           # after a busy moment the game may have ended normally
            sys.exit(f'the game ended by itself: {game.communicate()[1]}')
        game.kill()
        game.communicate()
    expect(play(folder, CONTINUE + 'expect clean\n'))
print(f'killed {times} times, the realm was always there')
