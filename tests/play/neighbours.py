"""Two games at one service: their rulers become friends: neighbours.py PROGRAM CONTENT SERVICE."""
import sys
import tempfile

from game import expect, play
from service import Service

REGISTER = 'expect shows "Before we begin"\ntap "Tap here"\ntype {name}\nanswer ok\nwait 3\ntap "I agree. Let me in!"\nwait 3\n'
CONTINUE = 'tap "Continue"\nexpect form 1\n'

with tempfile.TemporaryDirectory() as ada, tempfile.TemporaryDirectory() as bee, tempfile.TemporaryDirectory() as place, \
        Service(sys.argv[3], place) as service:
    for folder, name in ((ada, 'Ada'), (bee, 'Bee')):
        expect(play(folder, REGISTER.format(name=name) + 'town\nexpect clean\nclose\nexpect end\n', ('--service', service.address)))
    ids = dict(service.ask('SELECT name, friendid FROM players'))

    expect(play(ada, CONTINUE + f'open friend search\ntap "Type it here"\ntype {ids["Bee"]}\nanswer ok\ntap "Search"\n'
                                'expect shows "Ask Bee"\ntap "Ask"\nexpect shows "Now it is up to them"\nexpect clean\n'))
    expect(play(bee, CONTINUE + 'open friend list\ntap "Requests: 1"\ntap "Ada"\nexpect shows "Ada would like"\ntap "Gladly"\n'
                                'expect shows "Ada is your friend now!"\nexpect clean\n'))
    if sorted(service.ask('SELECT friendid, other FROM friends')) != sorted([(ids['Ada'], ids['Bee']), (ids['Bee'], ids['Ada'])]):
        sys.exit('they are no friends')
    expect(play(ada, CONTINUE + 'open friend list\ntap "Bee"\nexpect shows "friends no longer?"\ntap "No longer"\nwait 5\ntap "No longer"\n'
                                'expect shows "Friends 0/30"\nexpect clean\n'))
