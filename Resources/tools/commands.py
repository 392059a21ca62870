#!/usr/bin/env python3
"""commands.py COMMANDS OUTPUT: turns the table of commands into the resources by which the host knows them."""
import re
import sys

KINDS = {"area": "a", "integer": "i", "long": "l", "real": "r", "text": "t", "date": "d", "picture": "p", "data": "b",
         "handle": "h", "pointer": "v", "texts": "s", "grid": "g"}
DIRECTIONS = {None: "", "out": ">", "inout": "&"}
HEAD = re.compile(r"(\d+) (\w+)(?:\((.*)\)(?: -> (\w+))?)?")
PARAMETER = re.compile(r"(?:(out|inout) )?(\w+) \w+")


def read_commands(path):
    """The commands by number: name and signature."""
    commands = {}
    with open(path, encoding="utf-8") as file:
        lines = [(number, line.rstrip()) for number, line in enumerate(file, 1)
                 if line.strip() and not line.startswith("#")]
    while lines:
        place, head = lines.pop(0)
        while "(" in head and ")" not in head and lines:
            head += " " + lines.pop(0)[1].strip()
        while lines and lines[0][1].startswith(" "):
            lines.pop(0)
        try:
            number, name, parameters, result = HEAD.fullmatch(head).groups()
            signature = ""
            for parameter in (parameters or "").split(", ") if parameters else []:
                direction, kind = PARAMETER.fullmatch(parameter).groups()
                signature += DIRECTIONS[direction] + KINDS[kind]
            if result:
                signature += "=" + KINDS[result]
            if int(number) in commands:
                raise KeyError(number)
            commands[int(number)] = name, signature
        except (AttributeError, KeyError) as error:
            sys.exit(f"{path}:{place}: not a command, or one with an unknown kind or a number used twice: {error}")
    return commands


def main(source, output):
    commands = read_commands(source)
    names = [commands.get(number, ("-", ""))[0] for number in range(1, max(commands) + 1)]
    signatures = [f'"{commands.get(number, ("", ""))[1]}"' for number in range(1, max(commands) + 1)]
    indent = "\n        "
    with open(output, "w", encoding="utf-8") as file:
        file.write(f"'STR#' base \"Routines\"\n    texts{indent}{indent.join(names)}\n"
                   f"'QBNX' base \"Vergo\"\n    zeros 8\n    word base\n    texts{indent}{indent.join(signatures)}\n")


main(*sys.argv[1:])
