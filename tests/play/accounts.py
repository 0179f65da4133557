"""A save moves to another device through the player's account, without its code. There it replaces another realm."""
import re
import sys
import tempfile
import time
import urllib.parse
import urllib.request

from parts.game import expect, play
from parts.service import Service

NOT_NOW = 'expect shows "Before we begin"\ntap "Back"\nwait 5\n'
ACCOUNT, MOVE = 'tap 182 22\nwait 5\n', 'tap 218 22\n'  # the buttons beside the title


def page_that_opens(folder, address):
    """The button opens a page in the browser. The script fails at the next line, and its message contains the address.
    The service may need a moment."""
    errors = expect(play(folder, NOT_NOW + ACCOUNT + 'wait 60\nexpect opened nothing\n', ('--service', address)), 1)
    return re.search("the last page is '(.+)'", errors)[1]


def press(url, button, **fields):
    """Sends the form of a page like a browser."""
    form = dict(urllib.parse.parse_qsl(urllib.parse.urlsplit(url).query)) | fields | {'do': button}
    with urllib.request.urlopen(url.split('?')[0], urllib.parse.urlencode(form).encode()) as answer:
        return answer.read().decode()


def link(url, button):
    page = press(url, button, name='Granny', password='herring & rye')
    confirm = re.search('name=confirm value="(.+?)"', page)[1]
    assert 'Linked' in press(url, 'yes', confirm=confirm)


with tempfile.TemporaryDirectory() as old, tempfile.TemporaryDirectory() as new, tempfile.TemporaryDirectory() as place, \
        Service(sys.argv[3], place) as service:
    for folder in (old, new):
        expect(play(folder, 'town\nexpect clean\nclose\nexpect end\n'))
    for folder, button in ((old, 'new'), (new, 'login')):
        login = page_that_opens(folder, service.address)
        assert '/html/login.html?' in login, login
        link(login, button)
        assert '/mypage.php?' in page_that_opens(folder, service.address)  # the game knows the account now
    accounts = service.ask('SELECT DISTINCT account FROM links')
    assert len(accounts) == 1 and accounts[0][0] not in login

    online = ('--service', service.address)
    expect(play(old, NOT_NOW + MOVE + 'tap "Send"\ntap "Yes"\nexpect shows "type this code"\nexpect clean\n', online))
    day = time.strftime('%Y/%m/%d', time.gmtime(service.ask('SELECT time FROM moves')[0][0]))
    expect(play(new, NOT_NOW + MOVE + f'tap "Receive"\nexpect shows "from {day}"\npicture found.png\ntap "Yes"\n'
                            'expect shows "This will replace your realm"\ntap "Yes"\nexpect shows "has arrived"\ntap "Got it"\nexpect end\n', online))
    expect(play(new, 'tap "Start"\nexpect form 1\nexpect clean\n', ('--service', 'none')))
