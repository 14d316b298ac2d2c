"""Finds codes for presents that nobody can type, and those that give nothing. Run by lint.py."""
import json
import re
from pathlib import Path


def unusable():
    problems = []
    for file in (Path("res/tables/server/redeem_code.json"), *sorted(Path("res/tables/server/redeem_code").glob("*.json"))):
        lines = file.read_text(encoding="utf-8").splitlines()
        for code, row in json.loads("\n".join("" if line.lstrip().startswith("//") else line for line in lines)).items():
            if not re.fullmatch("[0-9A-Z]{1,32}", code):
                problems.append(f'{file}: nobody can type "{code}": a code has capitals and digits, 32 at most')
            if not row.get("reward"):
                problems.append(f'{file}: "{code}" gives nothing: it needs a reward')
    return problems
