"""Starts the game's service for a test, in its own folder. For the test it is noon, so no day begins while it plays."""
import contextlib
import pathlib
import sqlite3
import subprocess
import urllib.request

DAY = 86400


class Service:
    def __init__(self, program, folder, *arguments):
        self.folder, self.program = pathlib.Path(folder), program
        self.process = subprocess.Popen([program, '--data', folder, '--port', '0', '--clock', *arguments], stdout=subprocess.PIPE, text=True)
        self.address = self.process.stdout.readline().strip()
        self.pass_time(DAY + DAY // 2 - self.pass_time(0) % DAY)

    def pass_time(self, seconds):
        with urllib.request.urlopen(f'{self.address}/clock?add={seconds}') as answer:
            return int(answer.read()) // 1000

    def ask(self, sql, *values, tables='players.db'):
        with contextlib.closing(sqlite3.connect(self.folder / tables)) as connection:
            return connection.execute(sql, values).fetchall()

    def command(self, *arguments):
        return subprocess.run([self.program, '--data', self.folder, *arguments], check=True, capture_output=True, text=True).stdout.strip()

    def __enter__(self):
        return self

    def __exit__(self, *_):
        self.process.terminate()
        self.process.wait()
