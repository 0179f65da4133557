"""The realm is copied to the service, and support can give it back."""
import pathlib
import sys
import tempfile
import urllib.request

from parts.game import expect, play
from parts.service import Service

NOT_NOW = 'expect shows "Before we begin"\ntap "Back"\nwait 5\n'

with tempfile.TemporaryDirectory() as folder, tempfile.TemporaryDirectory() as place, Service(sys.argv[3], place) as service:
    (pathlib.Path(folder) / 'preferences').write_text('i\tBACKUP_RESERVE\t1\n')
    expect(play(folder, NOT_NOW + 'town\nopen save\nexpect shows "Game saved"\ntap "Got it"\nwait 20\nexpect clean\n', ('--service', service.address)))
    friend = service.ask('SELECT friendid FROM backups', tables='saves.db')[0][0]
    code = service.command('give-back', str(friend))
    size = int(urllib.request.urlopen(f'{service.address}/gm25/save.php?load={code}.bin&size=1').read())
    realm = (pathlib.Path(folder) / 'rs/0001').stat().st_size
    if not realm < size < realm + 10000:
        sys.exit(f'the backup has {size} bytes, the realm {realm}')

    # On another device: holding the key of the web site for five seconds opens the support screen.
    with tempfile.TemporaryDirectory() as other:
        expect(play(other, NOT_NOW + f'press 30 410\nwait 110\nrelease\ntap "I was told a code"\ntype {code}\nanswer ok\ntap "No"\n'
                           f'tap "I was told a code"\ntype {code}\nanswer ok\ntap "Yes"\ntap "Back"\n'  # nothing is replaced
                           f'tap "I was told a code"\ntype {code}\nanswer ok\ntap "Yes"\ntap "Yes"\nexpect end\n', ('--service', service.address)))
        expect(play(other, 'tap "Start"\nexpect form 1\nexpect clean\n'))
    # After an error that ends the game, the player can send a report.
    expect(play(folder, 'tap "Start"\nexpect form 1\ntool Force an error\ntap "Yes"\ntap "Send the report alone"\ntap "Got it"\nexpect end\n',
                ('--service', service.address, '--dev')))
    if not service.command('give-back', str(friend)):
        sys.exit('the backup is gone')
