"""Finds pictures whose names say nothing. Run by lint.py.

Many recipes draw the sign that a word of the name asks for (symbols.art). Where it knows none of the words, chance chooses: a flask was a crown.
"""
import re
from pathlib import Path


def recipes():
    """The words that it knows, and each pattern with whether its recipe draws their sign."""
    words, patterns, section, heads = set(), {}, "", []
    for file in sorted(Path("res/art").glob("*.art")):
        for line in file.read_text(encoding="utf-8").splitlines():
            parts = line.split("//")[0].split()
            if parts and line[0] != "\t":
                section = parts[0]
                heads = [part for part in parts if section != "part" and not part[0].isdigit()]
                patterns.update(dict.fromkeys(heads, False))
            elif section in ("words", "families"):
                words.update(parts if section == "words" else parts[:1])
            elif "symbol" in re.findall(r"\w+", " ".join(parts)):
                patterns.update(dict.fromkeys(heads, True))
    return words, patterns


def nameless():
    """Pictures of tables and layouts whose sign chance would choose, each once."""
    words, patterns = recipes()
    begins = "|".join({re.escape(pattern.split("*")[0]) for pattern, isSign in patterns.items() if isSign})
    asked = re.compile(rf'(?:icture=|(?<!"name": )")#?((?:{begins})\w*)')  # a name in a table is a node's
    problems = {}
    for file in (*Path("res/tables").rglob("*.json"), *Path("res/layouts").rglob("*.layout*"), *Path("res/styles").glob("*.style")):
        text = file.read_text(encoding="utf-8")
        for found in asked.finditer(text):
            name = re.sub(r"_\d+x\d+$", "", found[1])
            if name in words or words.intersection(word.lower() for word in re.findall(r"[A-Z]+[a-z]*|[a-z]+", name)):
                continue
            fitting = [pattern for pattern in patterns if "*" in pattern and name.startswith(pattern.split("*")[0]) and name.endswith(pattern.split("*")[1])]
            if patterns.get(name if name in patterns else max(fitting, key=len, default="")):
                line = text.count("\n", 0, found.start()) + 1
                problems.setdefault(name, f"{file}:{line}: no word of {name} is known to res/art/symbols.art; take one that is, or add it there")
    return list(problems.values())
