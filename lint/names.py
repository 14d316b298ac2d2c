"""Finds names that only one side knows. Run by lint.py.

Rows of tables and messages are read by names: row["unlockNeed"], content["posNum"], FIELDS(posNum). A misspelt one compiles, and reads as
nothing: a seat is free, a screen shows 0. Therefore

- a source reads each column of a table;
- what is read stands in a message, in a table, or in a source that writes it. A column that no row has yet is told of in its table's head;
- what the server is asked (asked["posNum"]), and what it tells a controller (content["posNum"], FIELDS), stands in a message; in that very one
  where the source names it: Answer academyBuyPos(...), or the handler given to request("academyBuyPos", ...) or push("heroSync", ...).

What is right all the same is listed below.
"""
import re
from pathlib import Path

# Tables of lists, without columns; and columns that are read in their order or by a name put together, or are kept for others.
lists = ("custom/sdk_def.json", "custom/soundDataList.json")
unread = re.compile(r"gear[ABC]|Projectile\w+Addition|ef_h10010_\w+|headS|passiveID")
# These read what comes from elsewhere: files, the device, the maker's services, whoever opens a box.
others = re.compile(r"src/(engine/|app/common/(?!read/)|app/game/(commonView|developer|TinyGame|gameFlow/(sdk|update))/|.*/(Community|GameAnnouncement)Ctrl)")
# What is read and may come, though nothing of today brings it:
unwritten = {
    # in rows
    "alarm", "achievementShow", "battleSection", "carryLimit", "efxCastEventTime", "heroUnable", "imageEffect", "instructionType", "matchable",
    "nameOffset", "rewardOffset", "tailorOffset", "textError", "timePos", "TimePos", "titlePos", "userInterface", "visitOffset",
    # in kingdoms: lords who are shut out or silenced, and files of the first versions
    "isSealed", "mutedUntil", "states",
    # from builds for testers, from who shows a skill or opens the map
    "deprecated", "getFactionId", "flipX", "flipY", "isMain", "srcollCompletedCallback",
}

word = re.compile(r"[A-Za-z]\w*")
text = re.compile(r'"(\w+)"')
read = re.compile(r'\["(\w+)"\](?! = )')
fields = re.compile(r"\bFIELDS(?:_AND\([\w:]+,|\()([^)]*)\)")
# An answer or a handler: the message that it reads, by which name, and all lines from there on that are indented deeper or close it.
# A handler may ask again: the whole looks ahead, so that the handlers within it are found as well.
reader = re.compile(
    r'^(?=(\t*)(?:Answer |\S*\b(?:request|push)\(\s*")(\w+)(?:(?!\brequest\()[^;])*?const Value &(asked|content)\)'
    r'(.*\n(?:\1[\t{}].*\n|\n)*))', re.M)
column = re.compile(r'^(?://)?\t"\w*": [{[]|"([A-Za-z]\w*)":', re.M)  # a row's own name begins its line; an example's stands in a comment


def contents(files):
    return {str(file): file.read_text(encoding="utf-8") for file in files}


def fields_by_message(protocol):
    """Those of a request are called "asked", those of its response or of a push "content", as in the sources."""
    record = re.compile(r"\.\w+ {[^{}]*}")  # inside a message: its fields aren't the message's own
    while record.search(protocol):
        protocol = record.sub("", protocol)
    messages = {}
    for name, half, field in re.findall(r"^(?:push )?(\w+) \d+ {|\b(request|response) {|(\w+) \d+ :", protocol, re.M):
        if name:
            message = messages[name] = {"asked": set(), "content": set()}
            current = message["content"]
        elif half:
            current = message["asked" if half == "request" else "content"]
        else:
            current.add(field)
    return messages


def misread(names):
    """What is wrong in these sources and in the tables, each name once a file."""
    sources = contents(map(Path, names))
    tables = contents([*Path("res/tables").rglob("*.json"), *Path("res/server").rglob("*.json")])
    protocol = re.sub("#.*", "", "".join(contents(Path("res/protocol").glob("*.sproto")).values()))
    messages = set(re.findall(r"(\w+) \d+ :", protocol))
    by_message = fields_by_message(protocol)
    problems = {}

    def refuse(name, place, field, why):
        line = (sources | tables)[name].count("\n", 0, place) + 1
        problems.setdefault((name, field), f'{name}:{line}: "{field}" {why}')

    known, written = set(), messages | unwritten
    for name, source in sources.items():
        structs = set(word.findall(" ".join(fields.findall(source))))
        known |= structs | set(text.findall(source))
        written |= structs | set(text.findall(read.sub("", source)))

    for name, table in tables.items():
        written |= set(word.findall(table))
        for found in column.finditer(table):
            if found[1] and found[1] not in known and not unread.fullmatch(found[1]) and not name.endswith(lists):
                refuse(name, found.start(), found[1], "is a column that no source reads: is it misspelt?")

    for name, source in sources.items():
        reads = {}  # by place; the innermost handler comes last
        for one in reader.finditer(source):
            message, called = one[2], one[3]
            for found in read.finditer(source, *one.span(4)):
                if source.endswith(called, 0, found.start()):
                    reads[found.start()] = message, called, found[1]
        for place, (message, called, field) in reads.items():
            if message in by_message and field not in by_message[message][called]:  # else a function that helps several answers
                refuse(name, place, field, f"is read, and {message} in res/protocol hasn't got it")
        if others.match(name):
            continue
        told = "asked" if name.startswith("src/server/") else "content" if "/ctrl/" in name else "\0"
        for found in read.finditer(source):
            if source.endswith(told, 0, found.start()):
                if found[1] not in messages:
                    refuse(name, found.start(), found[1], "is read, and no message in res/protocol has it: spell it as there")
            elif found[1] not in written and not source.endswith("data", 0, found.start()):  # what a screen is opened with, also by others
                refuse(name, found.start(), found[1], "is read, and no message, table or source writes it: is it misspelt? A column to come is told of in its table's head")
        for found in fields.finditer(source) if "/ctrl/" in name else ():  # controllers fill their structs from messages
            for field in set(word.findall(found[1])) - messages:
                refuse(name, found.start(), field, "is read, and no message in res/protocol has it: spell it as there")
    return list(problems.values())
