#!/usr/bin/env python3
"""Runs clang-tidy over the .cpp files that stand on its input, but for those that have passed it as they are now.

A pass is kept in the user's cache folder, under a digest of all that it depends on: the tool and its settings, the
compiler's options, and the contents of the file and of every header that it includes. So all checkouts share it.
"""

import collections
import concurrent.futures
import functools
import hashlib
import json
import os
import pathlib
import re
import subprocess
import sys

# The version is named because 14, which goes by the plain name, cannot read our C++20.
TIDY = "clang-tidy-19"
SCAN = "clang-scan-deps-19"
KEPT_PASSES = 30000  # the last used, in 2 MB

# clang cannot read GCC's precompiled header, so it does without, and a file that leans on that header fails here.
ONLY_FOR_GCC = re.compile(r" -include \S*cmake_pch\.hxx| -fpch-preprocess| -Wno-(restrict|dangling-reference)| -Werror")

ROOT = pathlib.Path(__file__).resolve().parent.parent
BUILD = ROOT / "build/development"
PASSES = pathlib.Path(os.environ.get("XDG_CACHE_HOME") or pathlib.Path.home() / ".cache") / "varnholt/tidy"


def write_commands(folder, files):
    """Tells the tools how the build compiles these files, and returns that by file; it compiles some twice."""
    commands = json.loads((BUILD / "compile_commands.json").read_text())
    commands = [command for command in commands if command["file"] in files]
    of_files = collections.defaultdict(list)
    for command in commands:
        command["command"] = ONLY_FOR_GCC.sub("", command["command"])
        of_files[command["file"]].append(command["command"].replace(f"{ROOT}/", ""))
    folder.mkdir(exist_ok=True)
    (folder / "compile_commands.json").write_text(json.dumps(commands))
    return of_files


def scan_includes(folder):
    """The files that each source consists of, itself among them. One with a missing header is left out."""
    scan = subprocess.run([SCAN, "-compilation-database", folder / "compile_commands.json"],
                          stdout=subprocess.PIPE, stderr=subprocess.DEVNULL, text=True, check=False)
    includes = collections.defaultdict(set)
    for rule in scan.stdout.replace("\\\n", " ").splitlines():
        files = rule.split(": ", 1)[1].split()
        includes[files[0]].update(files)
    return includes


@functools.cache
def digest_of_file(path):
    return hashlib.sha256(pathlib.Path(path).read_bytes()).hexdigest()


def tidy(folder, file):
    run = subprocess.run([TIDY, "--quiet", "-p", folder, file],
                         stdout=subprocess.PIPE, stderr=subprocess.STDOUT, text=True, check=False)
    return run.returncode == 0, run.stdout


def keep(passes):
    """Puts these passes before those that have been kept, and forgets the least used."""
    kept = dict.fromkeys([*passes, *PASSES.read_text().split()])
    renewed = PASSES.with_suffix(f".{os.getpid()}")
    renewed.write_text("".join(f"{digest}\n" for digest in list(kept)[:KEPT_PASSES]))
    renewed.replace(PASSES)


def main():
    folder = BUILD / "tidy"
    commands = write_commands(folder, {str(ROOT / line) for line in sys.stdin.read().split()})
    includes = scan_includes(folder)
    version = subprocess.run([TIDY, "--version"], stdout=subprocess.PIPE, text=True, check=True).stdout
    tool = version + digest_of_file(ROOT / ".clang-tidy")

    def digest(file):
        contents = sorted(f"{path.removeprefix(f'{ROOT}/')} {digest_of_file(path)}" for path in includes[file])
        return hashlib.sha256("\n".join([tool, *commands[file], *contents]).encode()).hexdigest()

    digests = {file: digest(file) for file in commands if file in includes}
    PASSES.parent.mkdir(parents=True, exist_ok=True)
    PASSES.touch()
    known = set(PASSES.read_text().split())
    passes = [digest for digest in digests.values() if digest in known]
    wanted = [file for file in commands if digests.get(file) not in known]
    print(f"clang-tidy: {len(wanted)} files, besides {len(passes)} that have passed as they are", flush=True)

    is_clean = True
    with concurrent.futures.ThreadPoolExecutor(len(os.sched_getaffinity(0))) as pool, PASSES.open("a") as log:
        runs = {pool.submit(tidy, folder, file): file for file in wanted}
        for run in concurrent.futures.as_completed(runs):
            has_passed, report = run.result()
            if not has_passed:
                print(report, flush=True)
                is_clean = False
            elif digest_now := digests.get(runs[run]):
                passes.append(digest_now)
                print(digest_now, file=log, flush=True)  # for the next run, should this one be stopped
    keep(passes)
    return 0 if is_clean else 1


if __name__ == "__main__":
    sys.exit(main())
