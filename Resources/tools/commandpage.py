#!/usr/bin/env python3
"""commandpage.py SOURCE TABLES OUTPUT: the reference page of the commands, for who writes host programs. What it
says of numbers comes from the tables that the code uses; its programs are run by the tests."""
import re
import sys
from html import escape
from pathlib import Path

import codetables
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
pre {{ padding: .75rem; overflow-x: auto; font: .8125rem/1.5 ui-monospace, monospace; border: 1px solid #8886; }}
table {{ border-collapse: collapse; }}
td, th {{ padding: .125rem 1rem .125rem 0; text-align: left; vertical-align: top; border-bottom: 1px solid #8883; }}
td:not(:last-child) {{ white-space: pre; }}
td:first-child {{ text-align: right; font-variant-numeric: tabular-nums; }}
.names {{ columns: 17rem; font-size: .875rem; }}
.names div {{ padding-left: 3rem; text-indent: -3rem; break-inside: avoid; }}
.names b {{ display: inline-block; width: 3rem; text-indent: 0; font-weight: 400; opacity: .7; }}
dt {{ float: left; clear: left; font-weight: 600; }}
dd {{ margin-left: 4rem; }}
</style>
<h1>The commands</h1>
<p>Programs in the host's language call them as functions. What goes in stands in the brackets, with its kind. What comes
out stands behind the arrow, in the order in which it is answered.</p>
<p>An integer has 16 bits and a long 32. A date is a table with day, month and year. A handle is a text of bytes, and data
are that or a picture that carries them. A pointer is a table whose blob is such a text. Texts and a grid are tables.
A picture is what another command has answered, or a picture field of a table, which takes the bytes of an image file.</p>
<p>Most commands work on the document of an area, which <a href="#NewOffscreenArea">NewOffscreenArea</a> makes without a
window. Each leaves a code there, 0 when it did its work. <a href="#GetLastError">GetLastError</a> answers the code, and
the method of <a href="#SetErrorMethod">SetErrorMethod</a> hears of every other one. Who cancels a dialog makes no error:
the code is 0, and the host's variable OK is 0, too, where it is 1 otherwise. A reference that is no area leaves
<a href="#1022">1022</a>. Where area 0 stands for all, the method alone hears of codes.</p>
<p>An integer that switches something is 0 for off and 1 for on. Positions in a text count characters from 0; everything
else that is numbered begins with 1, where nothing else is said. Real lengths are in the document's unit, whole ones in
points. Colours are 0xRRGGBB, or -1 for none. In the tables, what has no values is 0 or 1.</p>
<h2>Contents</h2>
<nav>
{contents}
</nav>
<h2 id="programs">Programs to begin with</h2>
{programs}
<h2>Commands by name</h2>
<nav>
{index}
</nav>
<h2>Commands by number</h2>
{commands}
{tables}
<h2 id="codes">Codes</h2>
<dl>
{codes}
</dl>
</html>
"""

# What descriptions call each table, where it is, and what to know before reading it.
TABLES = {
    "file kind": ("file-kinds", "File kinds", ""),
    "property of text": ("text-properties", "Properties of text", ""),
    "property of the document": ("document-properties", "Properties of the document", ""),
    "option": ("options", "Options",
               "Area 0 has all but modified, fixed height, zoom, start drags and accept drops, and its idle interval is only "
               "kept."),
    "parameter of page and printer": ("print-parameters", "Parameters of page and printer", ""),
    "event": ("events", "Events",
              "The method of an event gets the value that stands here. When it answers 1 to a key, a click, a drop or an idle "
              "event, the area does nothing further about it."),
    "action": ("actions", "Actions",
               "These run commands of menus and tool bars. Others change the selected text themselves: 410 to 415 give it "
               "the size 9, 10, 12, 14, 18 or 24, 420 and 421 make it a point larger or smaller, 9905 and 9906 make it "
               "light blue or pink, 300 + n gives it the n-th font of GetFontList, and 9802 + n the n-th style sheet, "
               "where 1 is the default one."),
    "menu or tool bar command": ("menu-commands", "Commands of menus and tool bars",
                                 "Boxes 1000 to 1002 give the selected text what they show. Programs can't run them in "
                                 "areas without a window, where they show nothing, nor the other boxes, the titles of "
                                 "menus, and what the user does with a single bar, 31 to 33: these leave 1092. They can "
                                 "disable them."),
}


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


# ---- Commands ----

def describe(parameter):
    return parameter.name if parameter.kind == parameter.name else f"{parameter.kind} {parameter.name}"


def link_tables(text):
    """<event> leads to the table of events."""
    def link(found):
        name = found[1].removesuffix("s")
        if name not in TABLES:
            sys.exit(f"there is no table of <{name}>")
        return f'<a href="#{TABLES[name][0]}">{found[1]}</a>'
    return re.sub(r"&lt;(.*?)&gt;", link, escape(text, quote=False))


def write_command(number, command, codes, programs):
    def link(found):
        code = int(found[0])
        if code not in codes:
            sys.exit(f"{command.name}: no text says what {code} means")
        return f'<a href="#{code}" title="{escape(codes[code])}">{code}</a>'

    goes_in = ", ".join(describe(parameter) for parameter in command.parameters if parameter.direction != "out")
    comes_out = [command.result] if command.result else []
    comes_out += [describe(parameter) for parameter in command.parameters if parameter.direction]
    arrow = f" → {', '.join(comes_out)}" if comes_out else ""
    remarks = [f"Codes: {re.sub(r'[0-9]{4}', link, command.errors)}"] if command.errors else []
    used = [f'<a href="#{name}">{name}</a>' for name, text in programs.items() if f"{command.name}(" in text]
    remarks += [f"Used for {', '.join(used)}"] if used else []
    return (f'<h3 id="{command.name}">{command.name}<span>({goes_in}){arrow}</span></h3>\n'
            f"<p>{link_tables(command.description)} <small>{number}</small></p>"
            + (f"<p><small>{'. '.join(remarks)}</small></p>" if remarks else ""))


# ---- Tables ----

def write_rows(head, rows):
    cells = lambda tag, row: "".join(f"<{tag}>{cell}</{tag}>" for cell in row)
    lines = ([cells("th", head)] if head else []) + [cells("td", row) for row in rows]
    return "<table>\n" + "\n".join(f"<tr>{line}</tr>" for line in lines) + "\n</table>"


def write_names(names):
    return '<div class="names">\n' + "\n".join(f"<div><b>{n}</b>{escape(name)}</div>" for n, name in names) + "\n</div>"


def write_enum(source, path, head, values=lambda row: ""):
    return write_rows([], [(row.number, row.name, values(row), escape(row.remark, quote=False))
                           for row in codetables.read_enum(source / path, head)])


def text_values(row):
    return "a colour or -1" if row.name.endswith("colour") else ""


def write_tables(source, code):
    menu = codetables.read_menu_commands(source / "Resources/MenuCommands.txt")
    kinds = codetables.read_file_kinds(source / "Resources/Files.txt", code.formats)
    actions = [(action, menu[command]) for action, command in code.actions]
    properties = "Sources/document/xVergoDocumentProperties.h"
    tables = {
        "file kind": write_rows(["Kind", "What", "Extension", "Documents are"], [
            (kind, remark, extension, " and ".join(["opened"] * reads + ["saved"] * writes))
            for kind, remark, extension, reads, writes in kinds]),
        "property of text": write_enum(source, "Sources/text/xVergoProperties.h", "enum xVergoProperty", text_values),
        "property of the document": write_enum(source, properties, "struct xVergoDocumentProperty",
                                               lambda row: code.ranges.get(row.number, "")),
        "option": write_enum(source, properties, "struct xVergoOption"),
        "parameter of page and printer": write_enum(source, "Sources/document/xVergoDocumentOptions.cpp",
                                                    "enum PageParameter"),
        "event": write_enum(source, "Sources/document/xVergoOwner.h", "enum class xVergoHostEvent"),
        "action": write_names(actions),
        "menu or tool bar command": write_names(menu.items()),
    }

    def write(name, table):
        anchor, title, remark = TABLES[name]
        return f'<h2 id="{anchor}">{title}</h2>\n' + (f"<p>{escape(remark, quote=False)}</p>\n" if remark else "") + table
    return "\n".join(write(name, table) for name, table in tables.items())


# ---- The page ----

def write_program(name, text):
    remark, program = re.match(r"((?:--[^\n]*\n)+)(.*)", text, re.S).groups()
    title, _, rest = " ".join(line[3:] for line in remark.splitlines()).partition(": ")
    return f'<h3 id="{name}">{escape(title)}</h3>\n<p>{escape(rest[:1].upper() + rest[1:])}</p>\n<pre>{escape(program)}</pre>'


def main(source, tables, output):
    source = Path(source)
    all_commands = read_commands(source / "Resources/Commands.txt")
    commands = {number: command for number, command in all_commands.items() if command.description}
    code = codetables.Tables(tables)
    if lost := code.commands ^ commands.keys():
        sys.exit(f"Resources/Commands.txt and the tables in Sources/commands don't both have the commands {sorted(lost)}")
    codes = read_codes(source / "Resources/Errors.txt")
    programs = {path.stem: path.read_text("utf-8")
                for path in sorted((source / "Examples/commands").glob("*.lua"),
                                   key=lambda path: (path.stem != "text", path.stem))}  # the others build on that
    names = sorted(command.name for command in commands.values())
    contents = [("programs", "Programs to begin with"), *(table[:2] for table in TABLES.values()), ("codes", "Codes")]
    Path(output).write_text(PAGE.format(
        contents="\n".join(f'<a href="#{anchor}">{title}</a>' for anchor, title in contents),
        programs="\n".join(write_program(name, text) for name, text in programs.items()),
        index="\n".join(f'<a href="#{name}">{name}</a>' for name in names),
        commands="\n".join(write_command(number, command, codes, programs) for number, command in commands.items()),
        tables=write_tables(source, code),
        codes="\n".join(f'<dt id="{code}">{code}</dt><dd>{escape(text)}</dd>' for code, text in codes.items())),
        encoding="utf-8")


main(*sys.argv[1:])
