#!/usr/bin/env python3
"""commands.py COMMANDS OUTPUT: turns the table of commands into the resources by which the host knows them."""
import re
import sys
from typing import NamedTuple

KINDS = {"area": "a", "integer": "i", "long": "l", "real": "r", "text": "t", "date": "d", "picture": "p", "data": "b",
         "handle": "h", "pointer": "v", "texts": "s", "grid": "g"}
DIRECTIONS = {None: "", "out": ">", "inout": "&"}
HEAD = re.compile(r"(\d+) (\w+)(?:\((.*)\)(?: -> (\w+))?)?")
PARAMETER = re.compile(r"(?:(out|inout) )?(\w+) (\w+)")


class Parameter(NamedTuple):
    direction: str | None
    kind: str
    name: str


class Command(NamedTuple):
    name: str
    parameters: list[Parameter]
    result: str | None
    description: str
    errors: str

    def signature(self):
        letters = [DIRECTIONS[parameter.direction] + KINDS[parameter.kind] for parameter in self.parameters]
        return "".join(letters) + ("=" + KINDS[self.result] if self.result else "")


def read_commands(path):
    """The commands by number."""
    commands = {}
    with open(path, encoding="utf-8") as file:
        lines = [(number, line.rstrip()) for number, line in enumerate(file, 1)
                 if line.strip() and not line.startswith("#")]
    while lines:
        place, head = lines.pop(0)
        while "(" in head and ")" not in head and lines:
            head += " " + lines.pop(0)[1].strip()
        text = []
        while lines and lines[0][1].startswith(" "):
            text.append(lines.pop(0)[1].strip())
        description, _, errors = " ".join(text).partition("errors: ")
        try:
            number, name, parameters, result = HEAD.fullmatch(head).groups()
            parameters = [Parameter(*PARAMETER.fullmatch(parameter).groups())
                          for parameter in (parameters.split(", ") if parameters else [])]
            command = Command(name, parameters, result, description.strip(), errors)
            command.signature()
            if int(number) in commands:
                raise KeyError(number)
            commands[int(number)] = command
        except (AttributeError, KeyError) as error:
            sys.exit(f"{path}:{place}: not a command, or one with an unknown kind or a number used twice: {error}")
    return commands


def main(source, output):
    commands = read_commands(source)
    numbers = range(1, max(commands) + 1)
    names = [commands[number].name if number in commands else "-" for number in numbers]
    signatures = [f'"{commands[number].signature() if number in commands else ""}"' for number in numbers]
    indent = "\n        "
    with open(output, "w", encoding="utf-8") as file:
        file.write(f"'STR#' base \"Routines\"\n    texts{indent}{indent.join(names)}\n"
                   f"'QBNX' base \"Vergo\"\n    zeros 8\n    word base\n    texts{indent}{indent.join(signatures)}\n")


if __name__ == "__main__":
    main(*sys.argv[1:])
