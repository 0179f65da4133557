"""A save moves from one device to another, also when the new one dies on the way: moving.py PROGRAM CONTENT SERVICE TIMES."""
import random
import sys
import tempfile
import time

from game import expect, play
from service import Service

service_program, times = sys.argv[3], int(sys.argv[4])
NOT_NOW = 'expect shows "Before we begin"\ntap "Back"\nwait 5\n'  # no name among friends yet
MOVE = NOT_NOW + 'tap 218 22\n'  # the button beside the title
CONTINUE = 'tap "Continue"\nexpect form 1\n'


def state(service, code):
    return service.ask('SELECT state FROM moves WHERE code = ?', code)[0][0]


def move(kill_after):
    with tempfile.TemporaryDirectory() as old, tempfile.TemporaryDirectory() as new, tempfile.TemporaryDirectory() as folder, \
            Service(service_program, folder) as service:
        online = ('--service', service.address)
        expect(play(old, 'town\nexpect clean\nclose\nexpect end\n'))
        expect(play(old, MOVE + 'tap "Send"\ntap "Yes"\nexpect shows "type this code"\nexpect clean\n', online))
        code = service.ask('SELECT code FROM moves')[0][0]
        receive = MOVE + f'tap "Receive"\ntype {code}\nanswer ok\nexpect shows "has arrived"\ntap "Got it"\nexpect end\n'
        begin = time.monotonic()
        game = play(new, receive, online)
        if kill_after is None:
            expect(game)
        else:
            time.sleep(kill_after)
            game.kill()
            game.communicate()
        took = time.monotonic() - begin

        # Whoever died before he heard that he is the player asks again, and then starts with what he got.
        expect(play(new, 'wait 200\nquit\n'))
        if state(service, code) == 1:
            expect(play(new, CONTINUE + 'expect clean\n', ('--service', 'none')))
            expect(play(old, 'wait 400\nexpect shows "has moved"\nexpect clean\n'))
        else:
            expect(play(old, 'wait 130\ntap "Cancel"\ntap "Yes"\nexpect form 0\nwait 40\n' + CONTINUE + 'expect clean\n'))
        return took, state(service, code)


once, _ = move(None)
results = [move(random.uniform(.2, 1.1) * once) for _ in range(times)]
print(f'moved; killed {times} times on the way: {sum(state == 1 for _, state in results)} arrived, the others stayed')
