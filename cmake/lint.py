#!/usr/bin/env python3
"""Finds in the sources what neither compiler nor linker tells. Run by ./dev lint.

- An include against the arrows of the layout (docs/architecture.md).
- Two types of one name: each file compiles, the program links, and one runs with the memory of the other.
"""
import re
import subprocess
import sys
from collections import defaultdict

values, files, net = "engine/base/", "engine/files/", "engine/net/"
# what a folder may include, beside itself; the first that fits counts
arrows = {
    values: [],
    files: [values],
    net: [values, files],
    "engine/": [],
    "battle/": [values, files],
    "server/": [values, files, net, "battle/", "../../res/"],
    "app/": ["engine/", "battle/", "server/"],
}
space = re.compile(r"(?:inline )?namespace ?([\w:]*) \{")
type_ = re.compile(r"(?:template <.*> )?(?:class|struct|union|enum class|enum) ([\w:]+)(?: final)?(?: : [^;]*)?(?: \{.*)?$")

problems = []
types = defaultdict(list)
names = subprocess.check_output(["git", "ls-files", "-co", "--exclude-standard", "src/*.h", "src/*.cpp"], text=True).split()
for name in names:
    folder = next((f for f in arrows if name.startswith("src/" + f)), None)
    spaces = []
    for number, line in enumerate(open(name, encoding="utf-8"), 1):
        if found := re.match(r'#include "(.+)"', line):
            if folder and not found[1].startswith((folder, *arrows[folder])):
                problems.append(f"{name}:{number}: {folder} must not know {found[1]}")
        elif found := space.match(line):
            spaces.append(found[1])
        elif line.startswith("} // namespace"):
            spaces.pop()
        elif (found := type_.match(line)) and "" not in spaces:  # those of an unnamed namespace are the file's own
            types["::".join([*spaces, found[1]])].append(f"{name}:{number}")
for name, places in types.items():
    if len(places) > 1:
        problems.append(f"{places[1]}: {name} is also in {places[0]}; put one of them into an unnamed namespace")

print("\n".join(problems), end="\n" if problems else "")
sys.exit(bool(problems))
