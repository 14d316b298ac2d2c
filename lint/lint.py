#!/usr/bin/env python3
"""Finds in the sources what neither compiler nor linker tells. Run by ./dev lint.

- An include against the arrows of the layout (docs/architecture.md).
- An include of another feature's insides: features meet in commonView, through a controller, or by opening a screen.
- A comment whose example the formatter has broken.
- Two types of one name: each file compiles, the program links, and one runs with the memory of the other.
- A layout or style whose last line has no end: an update that brings it is taken for cut off.
- A text that two files have: the game then reads none, and complains of each one that it misses.
- A misspelt column of a table, or field of a message (names.py).
- A picture whose name says nothing to its recipe (pictures.py).
- A code for a present that nobody can type (codes.py).
"""
import os
import re
import subprocess
import sys
from collections import defaultdict

from codes import unusable
from names import misread
from pictures import nameless

values, files, net = "engine/base/", "engine/files/", "engine/net/"
# what a folder may include, beside itself; the first that fits counts
arrows = {
    values: [],
    files: [values],
    net: [values, files],
    "engine/": [],
    "battle/": [values, files],
    "server/": [values, files, net, "battle/", "../../res/"],
    "month/": [values, files, "battle/", "server/"],
    "music/": ["engine/"],
    "app/": ["engine/", "battle/", "server/"],
}
# folders of src/app/game that every feature may use, and those that hold the whole together and may use every feature
common = ("commonView", "gameFlow", "mainBars", "battleView/result", "troopSelect")
hosts = ("gameFlow", "developer", "mainBars")
# src/app/common lies below src/app/game and knows nothing of it, but for these older files
above = {f"src/app/common/{file}" for file in (
    "button/HintButton.cpp", "helpers/olderServices.cpp", "helpers/olderServices.h", "helpers/olderTools.cpp", "helpers/power.cpp",
    "read/ResourceHelper.cpp", "read/bountyChestRead.cpp", "read/dispatchRead.cpp", "ui/UIUtil.cpp", "ui/baseView.cpp", "ui/boxShape.cpp",
    "ui/entryAnimations.cpp", "ui/msgTip.cpp", "ui/olderUtil.h", "ui/valueAnimations.cpp")}
feature = re.compile(r"app/game/(\w+)/")
space = re.compile(r"(?:inline )?namespace ?([\w:]*) \{")
type_ = re.compile(r"(?:template <.*> )?(?:class|struct|union|enum class|enum) ([\w:]+)(?: final)?(?: : [^;]*)?(?: \{.*)?$")

problems = []
knowing = set()  # those of common that include something of the game
types = defaultdict(list)
texts = defaultdict(list)
names = subprocess.check_output(["git", "ls-files", "-co", "--exclude-standard", "src/*.h", "src/*.cpp"], text=True).split()
names = [name for name in names if os.path.isfile(name)]  # git lists deleted ones, too
for name in names:
    folder = next((f for f in arrows if name.startswith("src/" + f)), None)
    spaces = []
    for number, line in enumerate(open(name, encoding="utf-8"), 1):
        if found := re.match(r'#include "(.+)"', line):
            if folder and not found[1].startswith((folder, *arrows[folder])):
                problems.append(f"{name}:{number}: {folder} must not know {found[1]}")
            if name.startswith("src/app/common/") and found[1].startswith("app/game/"):
                knowing.add(name)
                if name not in above:
                    problems.append(f"{name}:{number}: common must not know {found[1]}; call a function that Client sets, as settings.h does")
            mine, other = feature.match(name[4:]), feature.match(found[1])
            if (mine and other and mine[1] != other[1] and mine[1] not in hosts
                    and not found[1].startswith(tuple(f"app/game/{f}/" for f in common))
                    and not found[1].endswith("View.h")): # a screen that is opened
                problems.append(f"{name}:{number}: {mine[1]} must not know the insides of {other[1]}; what both show belongs into commonView")
        elif re.match(r"\s*//[^\s/]", line):
            problems.append(f"{name}:{number}: the formatter has broken this comment; wrap it by hand, below 130 columns")
        elif found := space.match(line):
            spaces.append(found[1])
        elif line.startswith("} // namespace"):
            spaces.pop()
        elif (found := type_.match(line)) and "" not in spaces:  # those of an unnamed namespace are the file's own
            types["::".join([*spaces, found[1]])].append(f"{name}:{number}")
problems += [f"lint/lint.py: {name} knows nothing of the game any more; take it out of above" for name in sorted(above - knowing)]
for name, places in types.items():
    if len(places) > 1:
        problems.append(f"{places[1]}: {name} is also in {places[0]}; put one of them into an unnamed namespace")
for name in subprocess.check_output(["git", "ls-files", "-co", "--exclude-standard", "res"], text=True).split("\n"):
    if name.endswith((".layout", ".layouts", ".style", ".sproto")) and os.path.isfile(name) and not open(name, "rb").read().endswith(b"\n"):
        problems.append(f"{name}: its last line has no end")
    if name.startswith("res/texts/") and os.path.isfile(name):
        for number, line in enumerate(open(name, encoding="utf-8"), 1):
            if found := re.match(r'\s*"(\w+)":', line):
                texts[name.split("/")[2], found[1]].append(f"{name}:{number}")
for (_, text), places in texts.items():
    if len(places) > 1:
        problems.append(f"{places[1]}: text {text} is also in {places[0]}; give one of them another id")
problems += misread(names) + nameless() + unusable()

print("\n".join(problems), end="\n" if problems else "")
sys.exit(bool(problems))
