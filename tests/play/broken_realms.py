"""Continues after the game could not read a realm, with as many cases as the argument says.
In each case the player can continue, and the damaged save stays on the disk."""
# times: 3
# times: 14 long
import pathlib
import shutil
import subprocess
import sys
import tempfile

program, content, service, count = sys.argv[1:]
break_save = pathlib.Path(service).with_name('break_save')
saves = pathlib.Path(__file__).parents[1] / 'saves'

# The names of the rulers: in the last save, in the one before it, and in a new realm. A typed name ends with a mark.
ADA, BERTA, NEW = 'Ada\b', 'Berta\b', 'King Wilf'

START = 'tap "Start"\n'
BACK = 'expect shows "Go back to the one before it?"\ntap "Yes"\n'
NOT_BACK = BACK.replace('Yes', 'No')
BEGIN = 'expect shows "Begin a new realm instead?"\ntap "Yes"\ntap "Set sail"\ntap "Welcome"\ntown\n'
NOT_BEGIN = 'expect shows "Begin a new realm instead?"\ntap "No"\n'
UPDATE = 'expect shows "Please update"\ntap "Got it"\n'
TOWN = 'expect form 1\nwait 20\ntown\nexpect form 1\nexpect clean\n'

# The damage of the last save and of the one before it, the actions of the player, and the ruler after that
CASES = [
    ('no area', 'sound', BACK, BERTA),
    ('missing', 'sound', BACK, BERTA),
    ('cut', 'territory', BACK + NOT_BEGIN + START + BACK + BEGIN, NEW),
    ('cut', 'sound', BACK, BERTA),
    ('shifted', 'sound', BACK, BERTA),
    ('longer', 'sound', BACK, BERTA),
    ('territory', 'sound', BACK, BERTA),
    ('no size', 'sound', BACK, BERTA),
    ('huge', 'sound', BACK, BERTA),
    ('no tables', 'sound', BACK, BERTA),
    ('newer', 'sound', UPDATE + BACK, BERTA),
    ('sound', 'cut', '', ADA),
    ('territory', 'sound', NOT_BACK + BEGIN, NEW),
    ('cut', 'checksum', BEGIN, NEW),
][:int(count)]


def run(*command):
    done = subprocess.run(command, capture_output=True, text=True)
    if done.returncode:
        sys.exit(f'{" ".join(map(str, command))}\n{done.stdout}{done.stderr}')
    return done.stdout.strip('\n')


def play(folder, script):
    path = folder / 'script.txt'
    path.write_text(script)
    run(program, '--lang', 'en', '--size', '240x427', '--content', content, '--data', folder, '--play', path)


def damage(file, how):
    if how == 'missing':
        file.unlink()
    elif how == 'checksum':
        file.write_bytes(file.read_bytes()[:-1])
    elif how != 'sound':
        run(break_save, how, file)


for last, before, answers, ruler in CASES:
    with tempfile.TemporaryDirectory() as name:
        folder = pathlib.Path(name)
        records = folder / 'rs'
        shutil.copytree(f'{saves}/164/young/rs', records)
        shutil.copy(f'{saves}/164/grown/rs/0001', records / 'previous.0001')
        damage(records / '0001', last)
        damage(records / 'previous.0001', before)
        given_up = {ADA: [], BERTA: ['0001'], NEW: ['0001', 'previous.0001']}[ruler]
        given_up = [(records / file).read_bytes() for file in given_up if (records / file).exists()]

        play(folder, START + answers + TOWN)
        case = f'the last save: {last}, the one before it: {before}'
        if (found := run(break_save, 'ruler', records / '0001')) != ruler:
            sys.exit(f'{case}: {found} rules')
        kept = [file.read_bytes() for file in records.iterdir()]
        if not all(file in kept for file in given_up):
            sys.exit(f'{case}: one is lost')
print(f'{len(CASES)} realms went on')
