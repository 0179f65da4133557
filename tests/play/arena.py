"""Two games at one service: their rulers fight each other's teams, and the best score of the day wins: arena.py PROGRAM CONTENT SERVICE."""
import sys
import tempfile
import urllib.request

from game import expect, play
from service import Service

REGISTER = 'expect shows "Before we begin"\ntap "Tap here"\ntype {name}\nanswer ok\nwait 3\ntap "I agree. Let me in!"\nwait 3\ntown village\n'
CONTINUE = 'tap "Continue"\nexpect form 1\n'
LEAVE = 'expect clean\nclose\nexpect end\n'
FIGHT = 'tap "Team 0/2"\ntap "Auto"\nwait 5\ntap "Confirm"\nwait 5\ntap "Fight"\nwait 1500\n'

with tempfile.TemporaryDirectory() as ada, tempfile.TemporaryDirectory() as bee, tempfile.TemporaryDirectory() as place, \
        Service(sys.argv[3], place, '--clock') as service:
    def pass_time(seconds):
        with urllib.request.urlopen(f'{service.address}/clock?add={seconds}') as answer:
            return int(answer.read()) // 1000

    online = ('--service', service.address)
    pass_time(86400 + 12 * 3600 - pass_time(0) % 86400)  # noon: nobody registers a score around midnight

    # Ada is the first in the arena, so she waits there for others.
    expect(play(ada, REGISTER.format(name='Ada') + 'open arena select\nexpect shows "Nobody is at the arena"\npicture a1.png\ntap "Got it"\n' + LEAVE, online))
    expect(play(bee, REGISTER.format(name='Bee') + 'open arena select\nexpect shows "Ada"\nwait 20\npicture b1.png\n' + FIGHT + 'picture b2.png\n' + LEAVE, online))
