"""Two games side by side at one service, where each player sees the other one's actions at once."""
import sys
import tempfile

from parts.game import expect, play
from parts.service import Service

REGISTER = '''
expect shows "Before we begin"
tap "Tap here"
type {name}
answer ok
wait 3
tap "I agree. Let me in!"
wait 3
town village
open arena select
expect shows "Nobody else is at the arena"
meet alone
tap "Got it"
wait 5
expect clean
close
expect end
'''
ASK = '''
tap "Start"
expect form 1
open friend search
tap "Type it here"
type {id}
answer ok
tap "Search"
expect shows "Played"
picture ask.png
tap "Ask"
expect shows "Now it is up to them"
tap "Close"
meet asked
meet approved
open friend list
tap "Got it"
expect shows "Bee"
wait 10
picture friends.png
key Escape
wait 10
key Escape
'''
APPROVE = '''
tap "Start"
expect form 1
meet asked
open friend list
tap "Got it"
tap "Requests: 1"
wait 10
picture requests.png
tap "Ada"
tap "Gladly"
expect shows "your friend now!"
meet approved
tap "Got it"
wait 10
key Escape
'''
# Both players fight the other one's team at the same time.
FIGHT = '''
wait 10
meet ready
open arena select
expect shows "{other}"
picture opponent.png
tap "Fight"
meet fighting
wait 1200
key Return
wait 5
key Return
wait 5
meet over
picture over.png
expect clean
close
expect end
'''

with tempfile.TemporaryDirectory() as ada, tempfile.TemporaryDirectory() as bee, tempfile.TemporaryDirectory() as place, \
        tempfile.TemporaryDirectory() as first, tempfile.TemporaryDirectory() as second, Service(sys.argv[3], place) as service:

    def side_by_side(meeting, *scripts):
        games = [play(folder, script, ('--service', service.address, '--meet', meeting)) for folder, script in zip((ada, bee), scripts)]
        for game in games:
            expect(game)

    side_by_side(first, REGISTER.format(name='Ada'), REGISTER.format(name='Bee'))
    ids = dict(service.ask('SELECT name, friendid FROM players'))
    side_by_side(second, ASK.format(id=ids['Bee']) + FIGHT.format(other='Bee'), APPROVE + FIGHT.format(other='Ada'))
    fights = service.ask('SELECT attacker, defender FROM matches ORDER BY attacker')
    if sorted(fights) != sorted([(ids['Ada'], ids['Bee']), (ids['Bee'], ids['Ada'])]):
        sys.exit(f'they did not fight each other: {fights}')
