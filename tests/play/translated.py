"""A file for translators is sent to the service, translated, and loaded from another address."""
import functools
import http.server
import pathlib
import sys
import tempfile
import threading

from parts.game import expect, play
from parts.service import Service

REGISTER = 'expect shows "Before we begin"\ntap "Tap here"\ntype Ada\nanswer ok\nwait 3\ntap "I agree. Let me in!"\nwait 3\n'


class Quiet(http.server.SimpleHTTPRequestHandler):
    def log_message(self, *_):
        pass


with tempfile.TemporaryDirectory() as ada, tempfile.TemporaryDirectory() as place, tempfile.TemporaryDirectory() as web, \
        Service(sys.argv[3], place) as service:
    online = ('--service', service.address, '--dev')
    expect(play(ada, REGISTER + 'town\ntool Language packs\nwait 10\ntap "Send a file for translators"\nexpect shows "was sent"\nexpect clean\n', online))

    pack = service.ask("SELECT data FROM house_files WHERE name LIKE '%.csv'")[0][0].decode()
    for text, translation in {'English': 'Français', 'en-US': 'fr-FR', 'What shall we build?': 'Que bâtir ?', 'Timber store': 'Grange à bois'}.items():
        if f',"{text}"' not in pack:
            sys.exit(f'translators do not get "{text}"')
        pack = pack.replace(f',"{text}"', f',"{translation}"', 1)
    pathlib.Path(web, 'french.csv').write_text(pack)
    server = http.server.ThreadingHTTPServer(('127.0.0.1', 0), functools.partial(Quiet, directory=web))
    threading.Thread(target=server.serve_forever, daemon=True).start()

    # The translation is loaded during a game, and is still there after the next start.
    look = 'open build\ntap "Stores"\nexpect shows "Que bâtir ?"\nexpect shows "Grange à bois"\npicture build.png\nexpect clean\n'
    go_on = 'tap "Start"\nexpect form 1\ntown\n'
    expect(play(ada, go_on + f'tool Language packs\nwait 10\ntap "Load a translation"\ntype http://127.0.0.1:{server.server_port}/french.csv\nanswer ok\nwait 20\n'
                     'tool Language packs\nwait 10\nexpect shows "● Français@Your Name"\ntap "● Français@Your Name"\nwait 10\n' + look, online))
    expect(play(ada, go_on + look, online))
    server.shutdown()
