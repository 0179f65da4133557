"""The title appears at once, whatever the service does."""
import contextlib
import socket
import subprocess
import sys
import tempfile
import threading
import time

from parts.game import expect, play
from parts.service import Service

TITLE = 'workers on\nawait shows "Start"\nexpect clean\nquit\n'
PATIENCE = 50  # seconds; a game that waits for the service needs more


@contextlib.contextmanager
def listener(answer=None):
    """A service that accepts every connection but does not answer, or answers much later."""
    with socket.create_server(('127.0.0.1', 0)) as server:
        calls = []

        def take():
            with contextlib.suppress(OSError):
                while True:
                    calls.append(server.accept()[0])
                    if answer:
                        threading.Timer(3, calls[-1].sendall, [answer]).start()

        threading.Thread(target=take, daemon=True).start()
        yield f'http://127.0.0.1:{server.getsockname()[1]}'


def start(address):
    with tempfile.TemporaryDirectory() as folder:
        begin = time.monotonic()
        game = play(folder, TITLE, ('--service', address))
        try:
            game.wait(PATIENCE)
        except subprocess.TimeoutExpired:
            game.kill()
            sys.exit(f'the title waits for {address}')
        expect(game)
        return time.monotonic() - begin


with tempfile.TemporaryDirectory() as place, Service(sys.argv[3], place) as service, listener() as silent, \
        listener(b'HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n') as slow:
    times = {'none': start('none'), 'sound': start(service.address), 'off': start('http://127.0.0.1:1'),
             'silent': start(silent), 'slow': start(slow)}
    service.command('maintenance', 'Back at noon')
    times['in maintenance'] = start(service.address)
print('title after', ', '.join(f'{seconds:.2f} s ({name})' for name, seconds in times.items()))
