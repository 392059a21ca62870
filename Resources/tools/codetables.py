"""Reads numbered things out of the tables that the code itself uses, with the remarks beside them."""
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
    return rows


def read_ranges(path, constants):
    """What the rows of document properties allow, by the enumerator's name."""
    with open(constants, encoding="utf-8") as file:
        limits = dict(re.findall(r"(k\w+) = (\d+)", file.read()))
    ranges = {}
    for name, form, numbers in re.findall(r"\{ID::(\w+), &\w+::\w+(?:, Property::(\w+))?(?:, ([^}]+))?\}",
                                          find_braces(path, "kProperties[] = ")):
        low, _, high = numbers.replace("UINT16_MAX", "65535").partition(", ")
        ranges[words(name)] = {"kLength": "a length", "kColor": "a colour"}.get(
            form, f"{low} to {limits.get(high.removeprefix('P::'), high)}" if high else "")
    return ranges


def read_file_kinds(formats, kinds, names):
    """Kind, remark, extension, and whether documents are read and written, for the kinds that have a name."""
    with open(kinds, encoding="utf-8") as file:
        constants = dict(re.findall(r'(k\w+Kind) =\s*oldpack::operator""_code\("(.{4})"', file.read()))
    abilities = {}
    for row in re.split(r"\n {4}(?=\{)", find_braces(formats, "kRows[] = "))[1:]:
        for kind in re.search(r"\.kinds = \{(.*?)\}", row)[1].split(", "):
            abilities[kind[1:5] if kind.startswith('"') else constants[kind]] = (".read =" in row, ".write =" in row)
    with open(names, encoding="utf-8") as file:
        found = re.findall(r"long '(.{4})' '.{4}' '(.{4})'  word \d+ +# (.*)", file.read())
    return [(code, remark, "." + extension.strip().lower(), *abilities[code])
            for code, extension, remark in found if code in abilities]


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


def read_actions(path):
    """The actions that stand for a command of menus and tool bars."""
    pairs = re.findall(r"\{(\d+), (\d+)\}", find_braces(path, "kCommandActions[] = "))
    return sorted((int(action), int(command)) for action, command in pairs)
