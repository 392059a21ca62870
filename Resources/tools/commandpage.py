#!/usr/bin/env python3
"""commandpage.py COMMANDS ERRORS OUTPUT: the reference page of the commands, for who writes host programs."""
import re
import sys
from html import escape

from commands import read_commands

PAGE = """<!DOCTYPE html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>Vergo: the commands</title>
<style>
:root {{ color-scheme: light dark; }}
body {{ max-width: 60rem; margin: 2rem auto; padding: 0 1rem; font: 1rem/1.5 system-ui, sans-serif; }}
nav {{ columns: 14rem; font-size: .875rem; }}
nav a {{ display: block; }}
h3 {{ margin: 1.5rem 0 0; font: 600 1rem/1.5 ui-monospace, monospace; }}
h3 span, small {{ font-weight: 400; opacity: .7; }}
p {{ margin: .25rem 0; }}
dt {{ float: left; clear: left; font-weight: 600; }}
dd {{ margin-left: 4rem; }}
</style>
<h1>The commands</h1>
<p>Programs in the host's language call them as functions. What goes in stands in the brackets, with its kind. What comes
out stands behind the arrow, in the order in which it is answered. An integer that is a flag is 0 for off.</p>
<p>Most commands work on the document of an area, which <a href="#NewOffscreenArea">NewOffscreenArea</a> makes without a
window. Each leaves a code there, 0 when it did its work. <a href="#GetLastError">GetLastError</a> answers the code, and
the method of <a href="#SetErrorMethod">SetErrorMethod</a> hears of every other one. A reference that is no area leaves
<a href="#1022">1022</a>.</p>
<h2>By name</h2>
<nav>
{index}
</nav>
<h2>By number</h2>
{commands}
<h2>Codes</h2>
<dl>
{codes}
</dl>
</html>
"""


def read_codes(path):
    """What each code means."""
    codes = {}
    with open(path, encoding="utf-8") as file:
        for line in file:
            if found := re.match(r" {8}(\d{4}) (.*)", line):
                code = int(found[1])
                codes[code] = found[2]
            elif codes and line.startswith(" " * 12):
                codes[code] += " " + line.strip()
    return codes


def describe(parameter):
    return parameter.name if parameter.kind == parameter.name else f"{parameter.kind} {parameter.name}"


def write_command(number, command, codes):
    def link(found):
        code = int(found[0])
        if code not in codes:
            sys.exit(f"{command.name}: no text says what {code} means")
        return f'<a href="#{code}" title="{escape(codes[code])}">{code}</a>'

    goes_in = ", ".join(describe(parameter) for parameter in command.parameters if parameter.direction != "out")
    comes_out = [command.result] if command.result else []
    comes_out += [describe(parameter) for parameter in command.parameters if parameter.direction]
    arrow = f" → {', '.join(comes_out)}" if comes_out else ""
    errors = f"<p><small>Codes: {re.sub(r'[0-9]{4}', link, command.errors)}</small></p>" if command.errors else ""
    return (f'<h3 id="{command.name}">{command.name}<span>({goes_in}){arrow}</span></h3>\n'
            f"<p>{escape(command.description)} <small>{number}</small></p>{errors}")


def main(source, errors, output):
    commands = {number: command for number, command in read_commands(source).items() if command.description}
    codes = read_codes(errors)
    names = sorted(command.name for command in commands.values())
    with open(output, "w", encoding="utf-8") as file:
        file.write(PAGE.format(
            index="\n".join(f'<a href="#{name}">{name}</a>' for name in names),
            commands="\n".join(write_command(number, command, codes) for number, command in commands.items()),
            codes="\n".join(f'<dt id="{code}">{code}</dt><dd>{escape(text)}</dd>' for code, text in codes.items())))


main(*sys.argv[1:])
