#!/usr/bin/env python3
"""Runs all benchmarks and prints a line for each: our time, the time for comparison, and the ratio (above 1: ours is
faster).

    bench_table.py BUILD [NAME]     only those whose name contains NAME

The benchmark NAMEPlain is for comparison with NAME. It does the same work with a simple solution or
with a library. First it checks that both have the same result."""

import json
import re
import subprocess
import sys


def show(nanoseconds):
    for unit, size in ("s", 1e9), ("ms", 1e6), ("µs", 1e3), ("ns", 1):
        if nanoseconds >= size or size == 1:
            return f"{nanoseconds / size:.3g} {unit}"


def run(program, *arguments):
    process = subprocess.run([program, *arguments], stdout=subprocess.PIPE, text=True, check=False)
    if process.returncode != 0:
        sys.exit("the benchmarks ended with an error")
    return process.stdout


def main(build, name=""):
    program = f"{build}/bench/bench"
    times, failed = {}, []
    # Each benchmark runs in its own process, so that it cannot make the next ones slower.
    for test in run(program, "--benchmark_list_tests", f"--benchmark_filter={name}").split():
        result, = json.loads(run(program, "--benchmark_format=json",
                                 f"--benchmark_filter=^{re.escape(test)}$"))["benchmarks"]
        if result.get("error_occurred"):
            failed.append(f'{result["name"]}: {result["error_message"]}')
        else:
            times[result["name"]] = result["real_time"] * {"ns": 1, "us": 1e3, "ms": 1e6, "s": 1e9}[
                result["time_unit"]]

    rows = [("", "ours", "plain", "ratio")]
    for test, ours in times.items():
        function, slash, arguments = test.partition("/")
        if function.endswith("Plain") and function[:-5] + slash + arguments in times:
            continue
        plain = times.get(function + "Plain" + slash + arguments)
        rows.append((test, show(ours), show(plain) if plain else "",
                     f"{plain / ours:.1f}" if plain else ""))
    width = max(len(row[0]) for row in rows)
    for test, ours, plain, ratio in rows:
        print(f"{test:{width}}  {ours:>9}  {plain:>9}  {ratio:>6}".rstrip())
    if failed:
        sys.exit("\n".join(failed))


if __name__ == "__main__":
    main(*sys.argv[1:])
