"""A save moves from one device to another, also if one of the games is killed in between."""
# times: 2
# times: 60 long
import pathlib
import random
import sys
import tempfile
import time

from parts.game import expect, play
from parts.service import Service

service_program, times = sys.argv[3], int(sys.argv[4])
NOT_NOW = 'expect shows "Before we begin"\ntap "Back"\nwait 5\n'  # no name among friends yet
REGISTER = 'expect shows "Before we begin"\ntap "Tap here"\ntype Ada\nanswer ok\nwait 3\ntap "I agree. Let me in!"\nwait 3\n'
MOVE = 'expect shows "Quit"\nwait 5\ntap 218 22\n'  # the button beside the title
SEND = MOVE + 'tap "Send"\ntap "Yes"\nexpect shows "type this code"\nexpect clean\n'
TAKE_BACK = 'wait 130\ntap "Cancel"\ntap "Yes"\nexpect form 0\nwait 40\n'
CONTINUE = 'tap "Start"\nexpect form 1\n'


def state(service, code):
    return service.ask('SELECT state FROM moves WHERE code = ?', code)[0][0]


def forget_answer(folder):
    """The state of a game that was killed before it got the confirmation that it has the save now."""
    preferences = pathlib.Path(folder, 'preferences')
    lines = preferences.read_text().splitlines(keepends=True)
    rest = [line for line in lines if '\tmove done\t' not in line]
    assert len(rest) == len(lines) - 1
    preferences.write_text(''.join(rest))


def kill(game, after):
    time.sleep(after)
    game.kill()
    game.communicate()


def die_while_sending(folder, online, after):
    """The old device continues normally, or can cancel the move."""
    kill(play(folder, SEND, online), after)
    game = play(folder, CONTINUE + 'expect clean\n', online)
    game.communicate()
    if game.returncode:
        expect(play(folder, TAKE_BACK + CONTINUE + 'expect clean\n'))


def move(kill_after, kill_sender_after=None):
    with tempfile.TemporaryDirectory() as old, tempfile.TemporaryDirectory() as new, tempfile.TemporaryDirectory() as folder, \
            Service(service_program, folder) as service:
        online = ('--service', service.address)
        expect(play(old, REGISTER + 'town\nexpect clean\nclose\nexpect end\n', online))
        if kill_sender_after is not None:
            die_while_sending(old, online, kill_sender_after)
        begin = time.monotonic()
        expect(play(old, SEND, online))
        sending = time.monotonic() - begin
        if kill_sender_after is None:  # without a service, no other device can play this realm
            expect(play(old, 'tap "Start"\nexpect form 3\nexpect clean\n', ('--service', 'none')))  # because it is another day
            expect(play(old, 'wait 20\nexpect shows "type this code"\nexpect clean\n', online))
        code = service.ask('SELECT code FROM moves ORDER BY time DESC, state DESC')[0][0]
        receive = NOT_NOW + MOVE + f'tap "Receive"\ntype {code}\nanswer ok\nexpect shows "has arrived"\ntap "Got it"\nexpect end\n'
        begin = time.monotonic()
        game = play(new, receive, online)
        if kill_after is None:
            expect(game)
            forget_answer(new)
            expect(play(new, 'expect shows "has arrived"\ntap "Got it"\nexpect end\n'))
        else:
            kill(game, kill_after)
        took = time.monotonic() - begin

        # A game that was killed before the confirmation sends its request again, and then starts with the received save.
        # Its last request may reach the service only now.
        known = None
        while known != (known := state(service, code)):
            expect(play(new, 'wait 200\nquit\n'))
        if known == 1:
            expect(play(new, CONTINUE + 'expect clean\n'))
            expect(play(old, 'wait 400\nexpect shows "has moved"\nexpect clean\n'))
        else:
            expect(play(old, TAKE_BACK + CONTINUE + 'expect clean\n'))
        return sending, took, state(service, code)


sending, once, _ = move(None)
results = [move(random.uniform(.2, 1.1) * once, random.uniform(.2, 1.1) * sending) for _ in range(times)]
print(f'moved; both killed {times} times on the way: {sum(state == 1 for *_, state in results)} arrived, the others stayed')
