"""If saving is impossible, the game shows a message, can still be closed, and does not change existing files.
If nobody reads its log any more, it goes on."""
import fcntl
import pathlib
import resource
import sys
import tempfile

from parts.game import expect, play


def files(folder):
    return {path: path.read_bytes() for path in (pathlib.Path(folder) / 'rs').iterdir() if path.stat().st_size}


def fill_disk():
    resource.setrlimit(resource.RLIMIT_FSIZE, (20000, 20000))


with tempfile.TemporaryDirectory() as folder:
    expect(play(folder, 'town\nclose\nexpect end\n'))
    before = files(folder)

    # The automatic save fails first, then the one at the end of the game.
    expect(play(folder, 'tap "Start"\nexpect shows "Your last save is safe"\ntap "Got it"\nuntil 9:00\nclose\nanswer Try again\n'
                        'answer Quit\nexpect end\n', preexec_fn=fill_disk))
    realm = pathlib.Path(folder) / 'rs/0001'
    if files(folder)[realm] != before[realm]:
        sys.exit('the full disk has cost the last save')

    # The address of a new service cannot be written either.
    with tempfile.TemporaryDirectory() as other:
        expect(play(other, 'expect shows "Start"\nquit\n', ('--service', 'http://127.0.0.1:1'),
                    preexec_fn=lambda: resource.setrlimit(resource.RLIMIT_FSIZE, (0, 0))))

    before = files(folder)
    with open(pathlib.Path(folder) / 'lock', 'w') as lock:
        fcntl.flock(lock, fcntl.LOCK_EX)  # like another running game
        if errors := expect(play(folder, 'answer ok\nquit\n'), code=1):
            sys.exit(errors)
    if files(folder) != before:
        sys.exit('a second game wrote into the folder of the first')

    game = play(folder, 'tap "Start"\nexpect form 1\ntool Force an error\nanswer ok\nexpect end\n', ('--dev',))
    game.stderr.close()
    if game.wait():
        sys.exit(f'without a reader of its log the game ended with {game.returncode}')
