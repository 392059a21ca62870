/*
 * Reads the description of a form into a tree of lines, where deeper indentation puts a line
 * inside the one above it. ReadForm finds each line's parent, ReadLine sorts its words into kind,
 * name, title and options, and TakeWord splits them off. Errors are thrown as runtime errors, with
 * the line number added on the way out. Numbers in options are only read when they are asked for.
 */
#include "Host/dialogs/FormText.h"

#include "Platform/text/Unicode.h"

#include <algorithm>
#include <charconv>
#include <stdexcept>

namespace host {

// Also gives the other value when the option is there but doesn't start with a number.
int32_t FormLine::Number(const std::string& option, int32_t otherwise) const {
    const std::vector<int32_t> numbers = Numbers(option);
    return numbers.empty() ? otherwise : numbers.front();
}

std::vector<int32_t> FormLine::Numbers(const std::string& option) const {
    std::vector<int32_t> numbers;
    const auto found = options.find(option);
    if (found == options.end()) return numbers;
    const char *next = found->second.data(), *end = next + found->second.size();
    // from_chars stops behind the number, and the loop's step then skips one character, whatever
    // it is: "10,20" gives 10 and 20. At something that isn't a number it stops and keeps those
    // before it.
    for (int32_t number; next < end; next++) {
        const auto [after, error] = std::from_chars(next, end, number);
        if (error != std::errc()) break;
        numbers.push_back(number);
        next = after;
    }
    return numbers;
}

// A word up to the next space; quotes keep spaces, and belong to it.
static std::string_view TakeWord(std::string_view& text) {
    text.remove_prefix(std::min(text.find_first_not_of(" \r"), text.size()));
    // Only at the start of a word does this begin a comment. The empty word it leads to ends the
    // loop in ReadLine.
    if (text.starts_with('#')) text = {};
    bool quoted = false;
    size_t end = 0;
    for (; end < text.size() && (quoted || (text[end] != ' ' && text[end] != '\r')); end++)
        if (text[end] == '"') quoted = !quoted;
    if (quoted) throw std::runtime_error("a quote is missing");
    const std::string_view word = text.substr(0, end);
    text.remove_prefix(end);
    return word;
}

static FormLine ReadLine(std::string_view text) {
    FormLine line;
    line.kind = TakeWord(text);
    bool named = false;
    // For example, field size "Size:" width=60 hidden gives the kind field, the name size, a
    // title, width with the value 60, and hidden with an empty value. A plain word is a name only
    // directly after the kind.
    for (std::string_view word = TakeWord(text); !word.empty(); word = TakeWord(text)) {
        const size_t equals = word.find('=');
        // Asked before the equals sign, since a title may contain one.
        if (word.starts_with('"'))
            line.title = platform::ToUTF16(word.substr(1, word.size() - 2));
        else if (equals != word.npos)
            line.options[std::string(word.substr(0, equals))] = word.substr(equals + 1);
        else if (!named && line.title.empty() && line.options.empty())
            line.name = word;
        else
            line.options[std::string(word)];
        named = true;
    }
    return line;
}

FormLine ReadForm(std::string_view text) {
    FormLine top;
    // The pointers lead into the vectors of lines above. They stay valid because only the last
    // line of a vector is ever open, and it is closed before another is added beside it.
    std::vector<std::pair<size_t, FormLine*>> open{{0, &top}}; // with the depth of the lines in them
    for (int32_t number = 1; !text.empty(); number++) {
        const std::string_view line = text.substr(0, text.find('\n'));
        text.remove_prefix(std::min(line.size() + 1, text.size()));
        const size_t depth = line.find_first_not_of(" \r");
        if (depth == line.npos || line[depth] == '#') continue;
        try {
            // The first line inside sets the depth for all its siblings. After depths 0 and 4, a
            // line at 3 closes the inner level, doesn't match 0, and is refused. The entry at 0 is
            // never closed, so back() stays valid.
            if (depth > open.back().first && !open.back().second->lines.empty())
                open.emplace_back(depth, &open.back().second->lines.back());
            while (depth < open.back().first) open.pop_back();
            if (depth != open.back().first) throw std::runtime_error("it is indented like no line above it");
            open.back().second->lines.push_back(ReadLine(line));
        } catch (const std::runtime_error& error) {
            throw std::runtime_error("line " + std::to_string(number) + ": " + error.what());
        }
    }
    if (top.lines.size() != 1 || top.lines[0].kind != "form") throw std::runtime_error("a file describes one form");
    return std::move(top.lines[0]);
}

} // namespace host
