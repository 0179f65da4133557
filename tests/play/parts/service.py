"""Starts the game's service for a test, in its own folder."""
import contextlib
import pathlib
import sqlite3
import subprocess


class Service:
    def __init__(self, program, folder, *arguments):
        self.folder, self.program = pathlib.Path(folder), program
        self.process = subprocess.Popen([program, '--data', folder, '--port', '0', *arguments], stdout=subprocess.PIPE, text=True)
        self.address = self.process.stdout.readline().strip()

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
