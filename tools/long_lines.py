#!/usr/bin/env python3
"""Names the lines of the given C++ files that are too long, which clang-format lets pass where it cannot break them.

Lines with a raw string are left alone: what they hold is another language's text.
"""

import re
import sys

LIMIT = 120
RAW_STRING = re.compile(r'R"(\w*)\(.*?\)\1"', re.DOTALL)


def long_lines(text):
    raw = set()
    for match in RAW_STRING.finditer(text):
        first = text.count("\n", 0, match.start()) + 1
        raw.update(range(first, first + match.group().count("\n") + 1))
    return [(number, len(line)) for number, line in enumerate(text.split("\n"), 1)
            if len(line) > LIMIT and number not in raw]


def main(paths):
    is_clean = True
    for path in paths:
        with open(path, encoding="utf-8") as file:
            for number, length in long_lines(file.read()):
                print(f"{path}:{number}: {length} columns, at most {LIMIT} are allowed")
                is_clean = False
    return 0 if is_clean else 1


if __name__ == "__main__":
    sys.exit(main(sys.argv[1:]))
