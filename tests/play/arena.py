"""Two games at one service: their rulers fight each other's teams, and the best score of the day wins."""
# label: patient
import sys
import tempfile

from parts.game import expect, play
from parts.service import DAY, Service

REGISTER = 'expect shows "Before we begin"\ntap "Tap here"\ntype {name}\nanswer ok\nwait 3\ntap "I agree. Let me in!"\nwait 3\ntown village\n'
CONTINUE = 'tap "Start"\n'
LEAVE = 'expect clean\nclose\nexpect end\n'
FIGHT = 'tap "Fight"\nwait 1200\nkey Return\nwait 5\nkey Return\nwait 5\n'

with tempfile.TemporaryDirectory() as ada, tempfile.TemporaryDirectory() as bee, tempfile.TemporaryDirectory() as place, \
        Service(sys.argv[3], place) as service:
    online = ('--service', service.address)

    # Ada is the first in the arena, so she waits there for others.
    expect(play(ada, REGISTER.format(name='Ada') + 'tool An arena at the hall\nkey Return 100\nwheel 120 200 -20\nwait 20\ndrag 30 330 170 330 10\nwait 20\ntap "Arena"\nexpect shows "Nobody else is at the arena"\npicture a1.png\ntap "Got it"\n' + LEAVE, online))
    # Bee beats her team and sends the score of the day.
    expect(play(bee, REGISTER.format(name='Bee') + 'tool All valuables +1\nopen battle score ranking send\nexpect shows "Nobody has been hit"\npicture c1.png\n'
                     'tap "Back"\nwait 5\nopen arena select\nexpect shows "Ada"\npicture b1.png\ntap "Team 0/3"\ntap "Auto"\nwait 5\n'
                     'tap "Confirm"\nwait 5\npicture b2.png\n' + FIGHT + 'expect shows "Won!"\nkey Return 60\ntap "Not now"\nwait 5\n'
                     'tool Make it night\ntool A raid now\nuntil 20:45\nopen battle score ranking send\nwait 5\npicture c2.png\ntap "Enter"\ntap "Yes"\n'
                     'expect shows "You are in!"\ntap "Got it"\nwait 5\npicture c3.png\ntap "History"\nwait 10\npicture c4.png\n' + LEAVE, online))
    # Ada sees the defeat and takes revenge.
    expect(play(ada, CONTINUE + 'expect shows "Challengers: 1, won 0, lost 1"\nwait 45\npicture a2.png\ntap "History"\nexpect shows "Revenge"\n'
                     'wait 5\npicture a3.png\ntap "Revenge"\nexpect shows "Team 2/2"\nwait 5\npicture a4.png\n'
                     + FIGHT + 'wait 50\npicture a5.png\n' + LEAVE, online))
    # A day later the game shows the ranking.
    service.pass_time(DAY)
    expect(play(bee, CONTINUE + 'expect shows "doorstep"\nkey Return 30\nwait 20\nexpect shows "of 1"\npicture c5.png\nkey Return\nexpect shows "For your place"\nwait 40\npicture c6.png\n' + LEAVE, online))
