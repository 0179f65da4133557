"""Starts the game's service for a test, in a folder of its own."""
import contextlib
import pathlib
import sqlite3
import subprocess


class Service:
    def __init__(self, program, folder, *arguments):
        self.folder = pathlib.Path(folder)
        self.process = subprocess.Popen([program, '--data', folder, '--port', '0', *arguments], stdout=subprocess.PIPE, text=True)
        self.address = self.process.stdout.readline().strip()

    def ask(self, sql, *values):
        with contextlib.closing(sqlite3.connect(self.folder / 'players.db')) as tables:
            return tables.execute(sql, values).fetchall()

    def __enter__(self):
        return self

    def __exit__(self, *_):
        self.process.terminate()
        self.process.wait()
