"""Numbered things as the code itself knows them, with the remarks that stand beside them."""
import re
import sys
from typing import NamedTuple


class Row(NamedTuple):
    number: int
    name: str
    remark: str


def words(identifier):
    """kHeaderBodyTop and PROP_TEXT_COLOR as one says them."""
    if identifier.startswith("PROP_"):
        identifier = identifier[5:].lower().replace("_", " ")
    else:
        identifier = " ".join(re.findall(r"[A-Z]?[a-z]+|\d+", identifier[1:])).lower()
    return identifier.replace("color", "colour").replace("para ", "paragraph ")


def find_braces(path, head):
    """What stands between the braces behind a piece of code."""
    with open(path, encoding="utf-8") as file:
        text = file.read()
    found = text.find(head)
    if found < 0:
        sys.exit(f"{path}: there is no {head}")
    start = text.index("{", found) + 1
    depth, end = 1, start
    while depth:
        depth += {"{": 1, "}": -1}.get(text[end], 0)
        end += 1
    return text[start:end - 1]


def read_enum(path, head):
    """The enumerators, one a line, but for their count. A remark goes on in the lines below that hold nothing else."""
    rows, number = [], -1
    for line in find_braces(path, head).splitlines():
        code, _, remark = (part.strip() for part in line.partition("//"))
        found = re.fullmatch(r"(\w+)(?: = (-?\d+))?,?", code)
        if found and found[1] != "kCount":
            number = int(found[2]) if found[2] else number + 1
            rows.append(Row(number, words(found[1]), remark))
        elif remark and rows and not code:
            rows[-1] = rows[-1]._replace(remark=f"{rows[-1].remark} {remark}".strip())
        elif code and not found and code not in ("enum : int32_t {", "};"):
            sys.exit(f"{path}: an enumerator a line expected in {head}, got {code}")
    return rows


class Tables:
    """What the program code-tables prints."""
    def __init__(self, path):
        with open(path, encoding="utf-8") as file:
            rows = [line.rstrip("\n").split("\t") for line in file]
        self.commands = {int(number) for table, number in pick(rows, "command")}
        self.formats = {kind: (reads == "1", writes == "1") for table, kind, reads, writes in pick(rows, "format")}
        self.ranges = {int(number): write_range(*limits) for table, number, *limits in pick(rows, "property")}
        self.actions = sorted((int(action), int(command)) for table, action, command in pick(rows, "action"))


def pick(rows, table):
    return [row for row in rows if row[0] == table]


def write_range(form, low, high):
    if form != "number":
        return f"a {form}"
    return f"{low} to {high}" if (low, high) != ("0", "1") else ""


def read_file_kinds(names, formats):
    """Kind, remark, extension, and whether documents are read and written, for the kinds that have a name."""
    with open(names, encoding="utf-8") as file:
        found = re.findall(r"long '(.{4})' '.{4}' '(.{4})'  word \d+ +# (.*)", file.read())
    if missing := formats.keys() - {code for code, *_ in found} - {"ASCN", "DICO"}:  # by programs alone
        sys.exit(f"{names}: no remark says what {missing} is")
    return [(code, remark, "." + extension.strip().lower(), *formats[code]) for code, extension, remark in found]


def read_menu_commands(path):
    """The names of the commands of menus and tool bars, by number, those of a group behind its name."""
    commands, group = {}, ""
    with open(path, encoding="utf-8") as file:
        for line in file:
            if found := re.match(r"'XCOM' \S+(?: \"(.*)\")?", line):
                group = f"{found[1]}: " if found[1] else ""
            elif found := re.match(r' +long (\d+) text32 "(.*?)(?:\.\.\.)?"', line):
                commands[int(found[1])] = group + found[2]
    return dict(sorted(commands.items()))

