"""Finds what is wrong with the translations in res/texts. Run by ./dev lint.

A text that is missing is shown in English. One that asks for other arguments than the English one shows the player a raw
mark, or keeps something from him. Texts for developers stay English.
"""
import json
import re
import sys
from pathlib import Path

texts = Path("res/texts")
mark = re.compile(r"%\{([^}|]*)")


def read(language):
    found = {}
    for file in sorted((texts / language).glob("*.json")):
        if file.name != "developer.json":
            lines = (line for line in file.read_text(encoding="utf-8").splitlines() if not line.lstrip().startswith("//"))
            found.update({key: (file, text) for key, text in json.loads("\n".join(lines)).items()})
    return found


def needs_translation(text):  # pictures' names and bare marks don't
    isName = "_" in text and " " not in text
    return not isName and re.search("[A-Za-z]{2}", re.sub(r"%\{[^}|]*\}|<[^>]*>", "", text))


english = read("en")
problems = []
for language in sorted(folder.name for folder in texts.iterdir() if folder.is_dir() and folder.name != "en"):
    mine = read(language)
    for key, (file, text) in english.items():
        if key not in mine:
            if needs_translation(text):
                problems.append(f'{texts / language / file.name}: "{key}" is missing: "{text}"')
        elif set(mark.findall(text)) != set(mark.findall(mine[key][1])):
            problems.append(f'{mine[key][0]}: "{key}" asks for other arguments than the English text: "{text}"')
    problems += [f'{file}: "{key}" has no English text' for key, (file, _) in mine.items() if key not in english]

print("\n".join(problems), end="\n" if problems else "")
sys.exit(bool(problems))
