"""Two games at one service: their rulers become friends, and one helps the other against a boss."""
# label: patient
import sys
import tempfile

from parts.game import expect, play
from parts.service import Service

REGISTER = 'expect shows "Before we begin"\ntap "Tap here"\ntype {name}\nanswer ok\nwait 3\ntap "I agree. Let me in!"\nwait 3\n'
EXPLAINED = 'expect shows "Rulers from everywhere"\ntap "Got it"\n'  # once
CONTINUE = 'tap "Start"\nexpect form 1\n'
FIGHT = '''
until 8:30
tool A boss in sight
wait 60
tap 240 95
tap "Choose the party"
wait 20
tap "Blacksmith"
wait 5
tap "Porter"
wait 5
tap "Confirm"
tap "Call a friend"
wait 10
picture call.png
tap "Ada"
wait 5
picture called.png
tap "Confirm"
expect shows "1 / 1"
picture party.png
tap "Set out"
wait 80
picture departure.png
tap 240 160
wait 900
expect shows "Leave"
picture fight.png
wait 900
tap 240 160
wait 5
tap 240 160
wait 20
key Return
wait 60
key Return
wait 60
picture thanks.png
tap "Say thank you"
expect shows "you are grateful"
expect clean
'''

with tempfile.TemporaryDirectory() as ada, tempfile.TemporaryDirectory() as bee, tempfile.TemporaryDirectory() as place, \
        Service(sys.argv[3], place) as service:
    for folder, name in ((ada, 'Ada'), (bee, 'Bee')):
        expect(play(folder, REGISTER.format(name=name) + 'town frontier\nexpect clean\nclose\nexpect end\n', ('--service', service.address)))
    ids = dict(service.ask('SELECT name, friendid FROM players'))

    def befriend(explained=''):
        expect(play(ada, CONTINUE + f'open friend search\ntap "Type it here"\ntype {ids["Bee"]}\nanswer ok\ntap "Search"\n'
                                    'expect shows "Be friends?"\ntap "Ask"\nexpect shows "Now it is up to them"\nexpect clean\n'))
        expect(play(bee, CONTINUE + 'open friend list\n' + explained + 'tap "Requests: 1"\ntap "Ada"\nexpect shows "A wish to be friends!"\ntap "Gladly"\n'
                                    'expect shows "your friend now!"\nexpect clean\n'))

    befriend(EXPLAINED)
    if sorted(service.ask('SELECT friendid, other FROM friends')) != sorted([(ids['Ada'], ids['Bee']), (ids['Bee'], ids['Ada'])]):
        sys.exit('they are no friends')
    expect(play(ada, CONTINUE + 'open friend list\n' + EXPLAINED + 'tap "Bee"\ntap "No longer"\nwait 5\nexpect shows "friends no longer?"\ntap "No longer"\n'
                                'expect shows "Friends 1/2"\nexpect clean\n'))
    if service.ask('SELECT friendid FROM friends'):
        sys.exit('they are still friends')

    # Both players send a helper, because only then they can call friends. Ada's helper joins Bee's party against a boss.
    befriend()
    for folder in (ada, bee):
        expect(play(folder, CONTINUE + 'open friend menu\nexpect shows "First choose who shall help"\ntap "Choose one"\nwait 5\n'
                                       'tap "Confirm"\nexpect shows "Done!"\nexpect clean\nclose\nexpect end\n'))
    expect(play(bee, CONTINUE + FIGHT, ('--dev', '--size', '960x640')))
    expect(play(ada, 'tap "Start"\nexpect shows "Friends say thank you"\nexpect shows "1 new"\nexpect clean\n'))
