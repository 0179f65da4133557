"""Screens that only the developers' menu opens, with a service."""
import contextlib
import sqlite3
import sys
import tempfile

from parts.game import expect, play
from parts.service import Service

REGISTER = 'expect shows "Before we begin"\ntap "Tap here"\ntype {name}\nanswer ok\nwait 3\ntap "I agree. Let me in!"\nwait 3\n'
LEAVE = 'expect clean\nclose\nexpect end\n'

with tempfile.TemporaryDirectory() as ada, tempfile.TemporaryDirectory() as bee, tempfile.TemporaryDirectory() as place, \
        Service(sys.argv[3], place) as service:
    with contextlib.closing(sqlite3.connect(service.folder / 'players.db')) as tables:
        tables.execute("INSERT INTO settings VALUES ('news', '#The herring is in#Feast at the harbour#https://brindle.example')")
        tables.commit()
    online = ('--service', service.address, '--dev')

    # Ada uploads her village, and is the first in the ranking.
    expect(play(ada, REGISTER.format(name='Ada') + 'town village\ntool Other realms\nwait 10\ntap "Show my realm"\nwait 10\ntap "Ranking"\n'
                     'expect shows "No. 1"\npicture match1.png\ntap "Back"\nwait 10\ntool High scores\nwait 200\nkey Return 20\nwait 30\nkey Escape\nwait 10\n'
                     'tool Score ranking\nexpect shows "1 of 1"\npicture rank1.png\ntap "Show the ranking"\nexpect shows "No. 1"\nexpect shows "Ada"\npicture rank2.png\n' + LEAVE, online))
    # Bee becomes her friend without a request, reads the news, and continues with Ada's village.
    expect(play(bee, REGISTER.format(name='Bee') + 'town\nkey 0\nwait 5\nkey Down 100\nkey Return\nwait 5\ntap "Check"\nexpect shows "Ada"\npicture friend.png\n'
                     'tap "Ada"\ntap "Ada"\nwait 3\ntap "Become friends"\nexpect shows "You are friends now."\ntap "Got it"\ntap "Back"\nwait 3\ntap "Back"\n'
                     'wait 5\ntool News\nexpect shows "The herring is in"\npicture news.png\ntap "Back"\nwait 10\n'
                     'tool Language packs\nwait 10\npicture language.png\ntap "Send a file for translators"\nexpect shows "was sent"\ntap "Got it"\ntap "Back"\nwait 10\n'
                     'tool Other realms\nwait 15\npicture match2.png\ntap "visits"\nexpect shows "Yours is put aside"\ntap "Yes"\nwait 40\nexpect form 1\npicture visit.png\n' + LEAVE, online))
    if service.ask('SELECT count(*) FROM friends') != [(2,)]:
        sys.exit('they are no friends')
    if b'"Set sail"' not in service.ask("SELECT data FROM house_files WHERE name LIKE '%.csv'")[0][0]:
        sys.exit('translators get no texts')
